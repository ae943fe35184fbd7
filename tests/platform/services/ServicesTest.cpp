/*
 * Checks the registry, file, format and resource services against real files in temporary folders.
 * The registry's folder is named in the environment before main runs, so its tests write nowhere
 * else. Some tests fork, because locks and share modes must also hold between processes. A child
 * ends with _exit or a signal and never returns into the test run.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "platform/kernel/Files.h"
#include "platform/kernel/Format.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/Registry.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

std::wstring MakeFolder() {
    // An array and not a pointer to the literal, because mkdtemp writes the final name into it.
    char path[] = "/tmp/viewer-test-XXXXXX";
    return FromNativePath(mkdtemp(path));
}

// The registry of this program lies in a folder of its own.
const bool ready = setenv("VIEWER_REGISTRY", ToNativePath(MakeFolder()).c_str(), 1) == 0;

LONG SetNumber(LPCWSTR name, DWORD number) {
    HKEY key;
    RegCreateKeyExW(HKEY_CURRENT_USER, L"Software\\Test", 0, nullptr, 0, KEY_WRITE, nullptr, &key, nullptr);
    // The answer of the write is what the caller gets. The key is closed before that in either
    // case.
    const LONG error = RegSetValueExW(key, name, 0, REG_DWORD, reinterpret_cast<const BYTE*>(&number), sizeof(number));
    RegCloseKey(key);
    return error;
}

bool GetNumber(LPCWSTR name, DWORD* number) {
    HKEY key;
    // Written with another letter case and a forward slash than in SetNumber, so each read also
    // checks that both name the same key.
    if (RegOpenKeyExW(HKEY_CURRENT_USER, L"software/test", 0, KEY_READ, &key) != 0)
        return false;
    DWORD size = sizeof(*number);
    const LONG error = RegQueryValueExW(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(number), &size);
    RegCloseKey(key);
    return error == 0;
}

}  // namespace

TEST(Registry, KeepsTextsAndNumbers) {
    ASSERT_TRUE(ready);
    HKEY key;
    // Opening must not create a key that is missing.
    EXPECT_NE(RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\None", 0, KEY_READ, &key), 0);
    ASSERT_EQ(RegCreateKeyExW(HKEY_CURRENT_USER, L"Software\\Texts", 0, nullptr, 0, KEY_WRITE, nullptr, &key, nullptr), 0);
    // Holds what could upset a registry kept as text: quotes, a backslash, an equals sign,
    // brackets, a line break and a letter outside ASCII.
    const std::wstring text = L"a \"b\" \\ = [x]\nü";
    EXPECT_EQ(RegSetValueExW(key, L"na=me]", 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                             static_cast<DWORD>((text.size() + 1) * sizeof(wchar_t))),
              0);
    char narrow[64];
    DWORD size = sizeof(narrow), type = 0;
    EXPECT_EQ(RegQueryValueExA(key, "NA=ME]", nullptr, &type, reinterpret_cast<BYTE*>(narrow), &size), 0);
    EXPECT_EQ(FromUtf8(narrow), text);
    // The narrow text is UTF-8: the 15 characters take 16 bytes, as ü needs two, and the null
    // makes 17.
    EXPECT_EQ(size, ToUtf8(text).size() + 1);
    // Too small for the 17 bytes, which must be reported and not cut off in silence.
    size = 3;
    EXPECT_EQ(RegQueryValueExA(key, "NA=ME]", nullptr, &type, reinterpret_cast<BYTE*>(narrow), &size), ERROR_MORE_DATA);
    RegCloseKey(key);
    // The handle was given back above, so a second close has to fail.
    EXPECT_NE(RegCloseKey(key), 0);
}

TEST(Registry, ProcessesThatWriteAtOnceLoseNothing) {
    // 160 values in one key. A process that wrote back an old state of the key would lose values
    // of the others.
    constexpr int kProcesses = 4, kValues = 40;
    for (int process = 0; process < kProcesses; ++process)
        if (fork() == 0) {
            for (int i = 0; i < kValues; ++i)
                SetNumber((L"p" + std::to_wstring(process) + L"_" + std::to_wstring(i)).c_str(), static_cast<DWORD>(i));
            // Leaves without the exit handlers and buffered output that were copied from the
            // parent.
            _exit(0);
        }
    // Fails once no child is left, which ends the loop.
    while (wait(nullptr) > 0) {
    }
    for (int process = 0; process < kProcesses; ++process)
        for (int i = 0; i < kValues; ++i) {
            // No process writes 99, so a read that leaves the number alone is noticed.
            DWORD number = 99;
            ASSERT_TRUE(GetNumber((L"p" + std::to_wstring(process) + L"_" + std::to_wstring(i)).c_str(), &number));
            EXPECT_EQ(number, static_cast<DWORD>(i));
        }
}

TEST(Registry, SurvivesAWriterThatIsKilled) {
    SetNumber(L"old", 7);
    const pid_t writer = fork();
    // Writes without end, so the signal below is what stops this child.
    if (writer == 0)
        for (DWORD i = 0;; ++i)
            SetNumber(L"busy", i);
    usleep(30000);
    // SIGKILL cannot be caught, so the writer has no chance to tidy up, even in the middle of a
    // write.
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    DWORD number = 0;
    EXPECT_TRUE(GetNumber(L"old", &number));
    EXPECT_EQ(number, 7u);
    // Would fail if the dead writer left something locked or half written.
    EXPECT_EQ(SetNumber(L"new", 8), 0);
}

TEST(Files, AreFoundInAnyLetterCase) {
    const std::wstring folder = MakeFolder();
    CreateDirectoryW((folder + L"\\Parts").c_str(), nullptr);
    ASSERT_TRUE(WriteWholeFile(folder + L"\\Parts\\Bolt.STL", "x"));
    std::string content;
    // Differs from the real path in letter case and mixes both slashes.
    EXPECT_TRUE(ReadWholeFile(folder + L"/PARTS\\bolt.stl", &content));
    // Drive letters and server names lead nowhere here and must answer like a missing file.
    EXPECT_EQ(GetFileAttributesW(L"C:\\etc"), INVALID_FILE_ATTRIBUTES);
    EXPECT_EQ(GetFileAttributesW(L"\\\\server\\share"), INVALID_FILE_ATTRIBUTES);
    WIN32_FIND_DATAW data;
    const HANDLE search = FindFirstFileW((folder + L"\\parts\\*.stl").c_str(), &data);
    ASSERT_NE(search, INVALID_HANDLE_VALUE);
    // The search ignores case but gives the name as it is on the disk.
    EXPECT_STREQ(data.cFileName, L"Bolt.STL");
    EXPECT_FALSE(FindNextFileW(search, &data));
    FindClose(search);
}

TEST(Files, ShareModesHoldBetweenHandlesAndProcesses) {
    const std::wstring path = MakeFolder() + L"\\file";
    const auto open = [&](DWORD access, DWORD share) {
        // Creates the file at the first call and opens it from then on.
        return CreateFileW(path.c_str(), access, share, nullptr, OPEN_ALWAYS, 0, nullptr);
    };
    const HANDLE held = open(GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ);
    ASSERT_NE(held, INVALID_HANDLE_VALUE);
    // This handle would put up with the first one, but the first one shares reading alone, so
    // writing is refused.
    EXPECT_EQ(open(GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE), INVALID_HANDLE_VALUE);
    EXPECT_EQ(GetLastError(), ERROR_SHARING_VIOLATION);
    // A reader must also bear that the first one writes.
    EXPECT_EQ(open(GENERIC_READ, FILE_SHARE_READ), INVALID_HANDLE_VALUE);
    const HANDLE reader = open(GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE);
    EXPECT_NE(reader, INVALID_HANDLE_VALUE);
    const pid_t other = fork();
    // The child reports through its exit code: 0 when its write was refused, as it should be.
    if (other == 0)
        _exit(open(GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE) == INVALID_HANDLE_VALUE ? 0 : 1);
    // Starts as a failure, so a wait that goes wrong is not taken for success.
    int status = 1;
    waitpid(other, &status, 0);
    EXPECT_EQ(status, 0);
    CloseHandle(reader);
    CloseHandle(held);
    // Shares nothing, so it opens only if both handles above have really let go of the file.
    const HANDLE writer = open(GENERIC_WRITE, 0);
    EXPECT_NE(writer, INVALID_HANDLE_VALUE);
    CloseHandle(writer);
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    std::wstring path;
    // The closing backslash of the folder must not be doubled, and forward slashes are turned
    // round.
    EXPECT_TRUE(ResolveInside(L"\\data\\", L"a/b\\c.png", &path));
    EXPECT_EQ(path, L"\\data\\a\\b\\c.png");
    // Names that climb out, start at a root or a drive, name no file, or hold a line break. In
    // "a/../../x" the second step up is the one that leaves the folder.
    for (const wchar_t* name : {L"..\\x", L"a/../../x", L"/etc/passwd", L"\\x", L"C:\\x", L"", L".", L"a\nb"})
        EXPECT_FALSE(ResolveInside(L"\\data", name, &path)) << ToUtf8(name);
}

TEST(Format, FollowsItsRules) {
    // In %05.1f the 3.1 is filled with zeros to five places: 003.1.
    EXPECT_EQ(FormatWide(L"%s|%5d|%-5d|%05.1f|%x|%c|%%", L"ä", 42, -7, 3.14159, 255, L'q'), L"ä|   42|-7   |003.1|ff|q|%");
    // %n takes no argument and writes nothing, so the 5 is left for %d. A null text becomes
    // "(null)".
    EXPECT_EQ(FormatWide(L"%s %S %I64d %n%d", static_cast<const wchar_t*>(nullptr), "narrow", int64_t{1} << 40, 5),
              L"(null) narrow 1099511627776 5");
    // An argument that is missing gives an empty text.
    EXPECT_EQ(FormatWide(L"%d and %s", 1), L"1 and ");
    double value;
    for (const double number : {0.1, 1e-300, -123456789.125, 1.0 / 3})
        EXPECT_TRUE(TextToNumber(NumberToText(number), &value) && value == number);
    EXPECT_FALSE(TextToNumber(std::string_view("nan"), &value));
    size_t length;
    // The length counts the leading space as well: one and the five of 2.5e2 make 6, and the x
    // stays unread.
    EXPECT_TRUE(TextToNumber(std::string_view(" 2.5e2x"), &value, &length) && value == 250 && length == 6);
    EXPECT_EQ(TextToInt(L"  -17 apples"), -17);
}

TEST(Resources, ComeFromTheCompiledScript) {
    const HMODULE module = LoadLibraryW(FromNativePath(VIEWER_BINARY_DIR "/bin/sample.res").c_str());
    ASSERT_TRUE(module);
    EXPECT_EQ(LoadStringResource(module, 2), L"Line\nTab\tQuote \" Umlaut ä");
    // Just fits the five letters of "First" and the null. The answer counts the letters alone.
    wchar_t text[6];
    EXPECT_EQ(LoadStringW(module, 1, text, 6), 5);
    EXPECT_STREQ(text, L"First");
    EXPECT_EQ(LoadStringW(module, 77, text, 6), 0);
    CMenuTemplate menu;
    ASSERT_TRUE(ReadMenuTemplate(module, MAKEINTRESOURCEW(100), &menu));
    EXPECT_EQ(menu.items[0].items[0].text, L"&Open...\tCtrl+O");
    CDialogTemplate dialog;
    ASSERT_TRUE(ReadDialogTemplate(module, MAKEINTRESOURCEW(100), &dialog));
    EXPECT_EQ(dialog.items.size(), 8u);
    EXPECT_EQ(dialog.items.back().style & 0x10000, 0u);
    std::vector<ACCEL> keys;
    ASSERT_TRUE(ReadAccelerators(module, MAKEINTRESOURCEW(100), &keys));
    EXPECT_EQ(keys[1].key, 0x73);
    CToolbarTemplate toolbar;
    ASSERT_TRUE(ReadToolbarTemplate(module, MAKEINTRESOURCEW(100), &toolbar));
    EXPECT_EQ(toolbar.commands.size(), 3u);
    FreeLibrary(module);
    // Once the module is freed its handle must find nothing more.
    EXPECT_FALSE(FindResourceW(module, MAKEINTRESOURCEW(1), RT_STRING));
}
