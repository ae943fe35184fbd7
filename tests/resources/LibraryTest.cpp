// The library against the names that the program uses, and its parts against each other.
#include <gtest/gtest.h>

#include <algorithm>
#include <cwctype>
#include <map>
#include <set>

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Images.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Utf8.h"
#include "resources/Library.h"

namespace {

// Reads the header of resource names once and holds the compiled library against it. The tests
// pick names by their prefix, look up the resource under the same number and compare its content
// with other resources tied to it by number or by name. Menus are walked by VisitItems, and
// GetCommands gathers what menus and toolbars offer for the test of the help texts. The lower
// bounds on what was found keep a test from passing because nothing was read.
const std::vector<CResourceName>& GetNames() {
    static const std::vector<CResourceName> names = ReadNames("core/ResourceIds.h");
    return names;
}

bool Has(int id, LPCWSTR type) {
    return FindResourceW(GetLibrary(), MAKEINTRESOURCEW(id), type) != nullptr;
}

// compare stops at the end of a shorter text, which then counts as different.
bool StartsWith(const std::string& text, const std::string& start) {
    return text.compare(0, start.size(), start) == 0;
}

template <class Visit>
void VisitItems(const CMenuTemplate& menu, const Visit& visit) {
    for (const CMenuTemplate& item : menu.items) {
        // An entry comes before those of its submenu; the menu passed in is not visited itself.
        visit(item);
        VisitItems(item, visit);
    }
}

// What a person can choose.
std::set<int> GetCommands() {
    std::set<int> commands;
    for (const int id : GetIds(RT_MENU)) {
        CMenuTemplate menu;
        EXPECT_TRUE(ReadMenuTemplate(GetLibrary(), MAKEINTRESOURCEW(id), &menu));
        VisitItems(menu, [&](const CMenuTemplate& item) { commands.insert(item.id); });
    }
    for (const int id : GetIds(RT_TOOLBAR)) {
        CToolbarTemplate bar;
        EXPECT_TRUE(ReadToolbarTemplate(GetLibrary(), MAKEINTRESOURCEW(id), &bar));
        commands.insert(bar.commands.begin(), bar.commands.end());
    }
    // Zero is no command: in a toolbar it marks a gap between buttons, and it would otherwise need
    // a help text.
    commands.erase(0);
    return commands;
}

SIZE GetBitmapSize(int id) {
    const HBITMAP bitmap = LoadBitmapW(GetLibrary(), MAKEINTRESOURCEW(id));
    BITMAP data = {};
    GetObjectW(bitmap, sizeof data, &data);
    // The bitmap belongs to the caller of LoadBitmapW, so it is deleted once its measures are
    // copied.
    DeleteObject(bitmap);
    return {data.bmWidth, data.bmHeight};
}

TEST(Library, HoldsEverythingThatHasAName) {
    ASSERT_TRUE(GetLibrary());
    // One of the listed types is enough, so a name with IDR_ may stand for a menu or a toolbar.
    const std::map<std::string, std::vector<LPCWSTR>> kinds = {
        {"IDS_", {RT_STRING}}, {"IDD_", {RT_DIALOG}},        {"IDB_", {RT_BITMAP}},
        {"IDI_", {RT_ICON}},   {"IDC_CURSOR_", {RT_CURSOR}}, {"IDR_", {RT_MENU, RT_TOOLBAR}}};
    size_t found = 0;
    for (const CResourceName& name : GetNames())
        for (const auto& [start, types] : kinds)
            if (StartsWith(name.name, start)) {
                ++found;
                EXPECT_TRUE(std::any_of(types.begin(), types.end(), [&](LPCWSTR type) {
                    return Has(name.id, type);
                })) << name.name;
            }
    EXPECT_GT(found, 250u);
}

TEST(Library, HoldsTheControlsOfEachDialog) {
    CDialogTemplate dialog;
    std::string title;
    size_t found = 0;
    for (const CResourceName& name : GetNames()) {
        // This rests on the order of the header, which ReadNames keeps: the IDC_ names after an
        // IDD_ name belong to that dialog until the next one. Those before the first dialog are
        // passed over.
        if (StartsWith(name.name, "IDD_")) {
            title = name.name;
            ASSERT_TRUE(ReadDialogTemplate(GetLibrary(), MAKEINTRESOURCEW(name.id), &dialog)) << title;
        } else if (StartsWith(name.name, "IDC_") && !title.empty()) {
            ++found;
            // Exactly one, so a control that is missing fails as well as a number used twice.
            EXPECT_EQ(1, std::count_if(dialog.items.begin(), dialog.items.end(),
                                       [&](const CDialogItemTemplate& item) { return item.id == name.id; }))
                << title << " " << name.name;
        }
    }
    EXPECT_GT(found, 120u);
}

// The window classes of the frame and of documents find all these under one number.
TEST(Library, HasOneIdForEverythingOfAWindowClass) {
    for (const char* name : {"IDR_FRAME", "IDR_DOCUMENT"}) {
        const int id = FindId(GetNames(), name);
        EXPECT_TRUE(Has(id, RT_MENU) && Has(id, RT_ACCELERATOR) && Has(id, RT_ICON)) << name;
    }
}

TEST(Library, HasTextsOfUsableLength) {
    for (const int id : GetIds(RT_STRING)) {
        const std::wstring text = LoadStringResource(GetLibrary(), static_cast<UINT>(id));
        // What follows the first line break is the tip. In "abc\ndef" the break is at 3 and the
        // size is 7, so the tip has 7 - 3 - 1 = 3 characters.
        const size_t tip = text.find(L'\n');
        EXPECT_LE(text.size(), 255u) << std::hex << id;
        EXPECT_TRUE(tip == std::wstring::npos || text.size() - tip - 1 <= 79) << std::hex << id;
    }
}

TEST(Library, HasHelpForEveryCommand) {
    const std::set<int> commands = GetCommands();
    EXPECT_GT(commands.size(), 70u);
    // This number comes from the header of commands, not from the one that GetNames reads.
    const int recentFiles = FindId(ReadNames("core/CommandIds.h"), "CMD_FILE_MRU_FIRST");  // share one text
    for (const int command : commands)
        EXPECT_TRUE(command == recentFiles ||
                    LoadStringResource(GetLibrary(), static_cast<UINT>(command)).find(L'\n') !=
                        std::wstring::npos)
            << std::hex << command;
}

// A missing picture or label would shift all that follow.
TEST(Library, HasAPictureAndALabelForEveryButton) {
    size_t found = 0;
    for (const CResourceName& name : GetNames()) {
        if (!StartsWith(name.name, "IDR_BAR_"))
            continue;
        ++found;
        CToolbarTemplate bar;
        ASSERT_TRUE(ReadToolbarTemplate(GetLibrary(), MAKEINTRESOURCEW(name.id), &bar)) << name.name;
        // Gaps have no picture and no label. Commands 5, 0, 6 make two buttons, so with a width of
        // 16 the strip has to be 32 wide.
        const auto buttons = bar.commands.size() - std::count(bar.commands.begin(), bar.commands.end(), 0);
        const SIZE strip = GetBitmapSize(name.id);
        EXPECT_EQ(strip.cx, bar.width * static_cast<int>(buttons)) << name.name;
        EXPECT_EQ(strip.cy, bar.height) << name.name;

        // IDR_BAR_ has eight characters; the rest of the name leads to the large pictures and the
        // labels.
        const std::string part = name.name.substr(8);
        // The large strip is optional, since FindId gives 0 for an unknown name; the labels below
        // are required.
        if (const int large = FindId(GetNames(), "IDB_" + part + "_LARGE")) {
            EXPECT_EQ(GetBitmapSize(large).cx, 24 * static_cast<int>(buttons)) << name.name;
        }
        const int labels = FindId(GetNames(), "IDS_LABELS_" + part);
        ASSERT_TRUE(labels) << name.name;
        const std::wstring text = LoadStringResource(GetLibrary(), static_cast<UINT>(labels));
        // Bars stand between the labels, so there is one label more than bars: "a|b|c" has two
        // bars and three labels.
        EXPECT_EQ(std::count(text.begin(), text.end(), L'|') + 1, static_cast<ptrdiff_t>(buttons))
            << name.name;
    }
    // An exact count, so a toolbar added to or taken from the header has to be counted here too.
    EXPECT_EQ(found, 7u);
}

TEST(Library, NamesTheKeysInTheMenus) {
    for (const char* name : {"IDR_FRAME", "IDR_DOCUMENT"}) {
        const LPCWSTR id = MAKEINTRESOURCEW(FindId(GetNames(), name));
        std::vector<ACCEL> keys;
        CMenuTemplate menu;
        ASSERT_TRUE(ReadAccelerators(GetLibrary(), id, &keys) && ReadMenuTemplate(GetLibrary(), id, &menu));
        for (const ACCEL& key : keys) {
            // Builds the key as the menu has to spell it, with Ctrl before Shift. Key 0x74 with
            // both gives 0x74 - 0x6F = 5, thus "Ctrl+Shift+F5" after the tab; keys outside 0x70 to
            // 0x7B stand for their own character.
            std::wstring text = key.fVirt & FCONTROL ? L"\tCtrl+" : L"\t";
            text += key.fVirt & FSHIFT ? L"Shift+" : L"";
            text += key.key >= 0x70 && key.key < 0x7C ? L"F" + std::to_wstring(key.key - 0x6F)
                                                      : std::wstring(1, static_cast<wchar_t>(key.key));
            bool isNamed = false;
            VisitItems(menu, [&](const CMenuTemplate& item) {
                // The tab at the front makes the whole key count: "F5" is not found at the end of
                // an entry that says "Ctrl+F5". One matching entry is enough.
                isNamed = isNamed || (item.id == key.cmd && item.text.ends_with(text));
            });
            EXPECT_TRUE(isNamed) << name << " " << ToUtf8(text);
        }
    }
}

// Each level has its own set of letters, because only the entries of one open menu compete for a
// key; a submenu may use the letters of its parent again. The path in where grows with the depth,
// so a failure names the submenu.
void CheckMnemonics(const CMenuTemplate& menu, const std::string& where) {
    std::set<wchar_t> letters;
    for (const CMenuTemplate& item : menu.items) {
        const size_t mark = item.text.find(L'&');
        if (mark != std::wstring::npos) {
            EXPECT_TRUE(letters.insert(std::towlower(item.text[mark + 1])).second)
                << where << " has two entries for the letter of " << ToUtf8(item.text);
        }
        EXPECT_LE(item.text.size(), 99u);
        CheckMnemonics(item, where + " > " + ToUtf8(item.text));
    }
}

TEST(Library, HasEachLetterOnceInAMenu) {
    for (const int id : GetIds(RT_MENU)) {
        CMenuTemplate menu;
        ASSERT_TRUE(ReadMenuTemplate(GetLibrary(), MAKEINTRESOURCEW(id), &menu));
        CheckMnemonics(menu, "Menu " + std::to_string(id));
    }
}

}  // namespace
