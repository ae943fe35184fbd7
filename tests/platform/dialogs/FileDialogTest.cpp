/*
 * Works the open and save dialogs by keyboard over a temporary folder with real files, then checks
 * the pattern and path functions by themselves. Choose queues each text and its Enter on the test
 * window's timer and enters the modal call, in whose message loop they run. Message boxes, and in
 * one test the file dialog itself, get answers that are set up beforehand.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "Hand.h"
#include "platform/dialogs/CommonDialogs.h"
#include "platform/dialogs/FolderContents.h"
#include "platform/kernel/Utf8.h"

namespace {

using testing::ElementsAre;

class FileDialogTest : public testing::Test {
protected:
    FileDialogTest() {
        for (const char* name : {"gear.stl", "Wheel.STL", "notes.txt", "inner/axle.stl"}) {
            // Makes the test folder itself as well as "inner", which have to exist before a file
            // can be written there.
            std::filesystem::create_directories((m_folder / name).parent_path());
            std::ofstream(m_folder / name) << name;
        }
        m_hand.SetPumping(false);
    }
    ~FileDialogTest() override { std::filesystem::remove_all(m_folder); }

    std::wstring GetPath(const char* name) const {
        std::wstring path = FromUtf8((m_folder / name).string());
        // The file system library gives slashes, while the dialogs return backslashes.
        std::replace(path.begin(), path.end(), L'/', L'\\');
        return path;
    }
    // Types and presses Enter; the empty path when the dialog was cancelled.
    std::wstring Choose(bool saves, std::vector<std::wstring> typed) {
        std::vector<std::function<void()>> steps;
        for (const std::wstring& text : typed) {
            steps.push_back([this, text] { m_hand.Type(text); });
            // Enter is a step of its own, so the typed characters are handled before it is
            // pressed.
            steps.push_back([this] { m_hand.Key(VK_RETURN); });
        }
        // Keeps a dialog that is still open from waiting forever. If the dialog ended earlier,
        // this step is left over until the next call of Then replaces it.
        steps.push_back([this] { m_hand.Key(VK_ESCAPE); });  // when it did not end
        m_window.Then(steps);
        wchar_t path[MAX_PATH] = L"";
        const std::wstring folder = GetPath("");
        OPENFILENAMEW data = {};
        data.hwndOwner = m_window.GetWindow();
        // The list has to end with two zeros; the literal adds the second one itself.
        data.lpstrFilter = L"Models\0*.stl\0All\0*.*\0";
        data.lpstrFile = path;
        data.nMaxFile = MAX_PATH;
        data.lpstrInitialDir = folder.c_str();
        data.lpstrDefExt = L"stl";
        data.Flags = OFN_FILEMUSTEXIST;
        const BOOL chosen = saves ? GetSaveFileNameW(&data) : GetOpenFileNameW(&data);
        return chosen ? path : L"";
    }

    // The process id keeps test programs running at the same time out of each other's folder.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("file-dialog-" + std::to_string(getpid()));
    CTestWindow m_window{900, 600};
    CHand m_hand{m_window.GetWindow()};
};

TEST_F(FileDialogTest, OpensWhatIsTyped) {
    EXPECT_EQ(Choose(false, {L"gear"}), GetPath("gear.stl")) << "with the usual extension";
    EXPECT_EQ(Choose(false, {L"inner/axle.stl"}), GetPath("inner/axle.stl"));
    // The first Enter only changes the folder and leaves the dialog open; the second text is then
    // looked up inside it.
    EXPECT_EQ(Choose(false, {L"inner", L"axle"}), GetPath("inner/axle.stl")) << "a folder is gone into";
}

TEST_F(FileDialogTest, SaysWhenThereIsNoSuchFile) {
    AnswerMessageBox(L"no file", IDOK);
    EXPECT_EQ(Choose(false, {L"missing"}), L"");
    // Zero answers left over shows that the message box did appear and used up the one prepared.
    EXPECT_EQ(ClearMessageBoxAnswers(), 0);
}

TEST_F(FileDialogTest, AsksBeforeItReplacesAFile) {
    EXPECT_EQ(Choose(true, {L"new part"}), GetPath("new part.stl"));
    AnswerMessageBox(L"gear.stl", IDNO);
    // After No the dialog stays open, and the last Escape gives the empty result.
    EXPECT_EQ(Choose(true, {L"gear"}), L"");
    AnswerMessageBox(L"gear.stl", IDYES);
    EXPECT_EQ(Choose(true, {L"gear"}), GetPath("gear.stl"));
}

TEST_F(FileDialogTest, AnswersTestsAtOnce) {
    // The first answer has exactly 8 characters, so it fills this buffer and leaves no room for
    // the zero.
    wchar_t path[8] = L"";
    OPENFILENAMEW data = {};
    data.lpstrFile = path;
    data.nMaxFile = 8;
    AnswerFileDialog(L"\\a\\b.stl");
    AnswerFileDialog(L"\\much\\too\\long.stl");
    AnswerFileDialog(L"");
    EXPECT_FALSE(GetOpenFileNameW(&data)) << "does not fit with its closing zero";
    EXPECT_EQ(CommDlgExtendedError(), FNERR_BUFFERTOOSMALL);
    wchar_t longer[32] = L"";
    data.lpstrFile = longer;
    data.nMaxFile = 32;
    EXPECT_TRUE(GetOpenFileNameW(&data));
    EXPECT_STREQ(longer, L"\\much\\too\\long.stl");
    // The name starts behind the last backslash, which is at 9.
    EXPECT_EQ(data.nFileOffset, 10);
    EXPECT_STREQ(longer + data.nFileExtension, L"stl");
    EXPECT_FALSE(GetOpenFileNameW(&data));
    // A cancelled dialog also returns FALSE; the error code 0 tells it from a failure and shows
    // that the earlier error is not kept.
    EXPECT_EQ(CommDlgExtendedError(), 0u);
}

TEST(FolderContents, MatchesPatternsWithoutCase) {
    const struct {
        const wchar_t *name, *patterns;
        bool matches;
    } cases[] = {{L"Wheel.STL", L"*.stl", true},
                 {L"a.obj", L"*.stl; *.obj", true},
                 {L"README", L"*.*", true},
                 {L"a.stl", L"", true},
                 {L"a.stlx", L"*.stl", false},
                 {L"part12.x", L"p*t??.x", true},
                 {L"x", L";", false},
                 {L"aab", L"*ab", true}};
    for (const auto& one : cases) {
        EXPECT_EQ(MatchesPatterns(one.name, one.patterns), one.matches) << one.name << L" " << one.patterns;
    }
}

TEST(FolderContents, UnderstandsTypedPaths) {
    // The ".." takes back "parts", so only "gear" is added to the folder.
    EXPECT_EQ(FromTypedPath(L"\\home\\ann", L"parts/../gear"), L"\\home\\ann\\gear");
    EXPECT_EQ(FromTypedPath(L"\\home\\ann", L"/usr//share/"), L"\\usr\\share");
    // Three steps up from a folder one level deep stop at the root.
    EXPECT_EQ(FromTypedPath(L"\\home", L"../../.."), L"\\");
    EXPECT_EQ(FromTypedPath(L"\\x", L"~/a"), JoinPath(GetHomeFolder(), L"a"));
}

}  // namespace
