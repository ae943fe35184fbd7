// A wrong line in a resource script ends the build, and the message names it.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

// Feeds broken scripts to the built rescomp program and checks how it complains. Compile writes a
// script into the fixture's folder, runs the compiler on it through a shell and returns its
// output; the test then looks in that text for both the place and the reason. SetUp has to make
// the folder first, and TearDown removes it with all that the compiler left there.
class Compiler : public testing::Test {
protected:
    void SetUp() override { std::filesystem::create_directories(m_folder); }
    void TearDown() override { std::filesystem::remove_all(m_folder); }

    // What the compiler says about a script; empty when it takes it.
    std::string Compile(const std::string& script) {
        // The unnamed stream closes at the end of this statement, so the script is on disk before
        // the compiler starts.
        std::ofstream(m_folder / "a.rc") << script;
        const std::string out = (m_folder / "a").string();
        // Without 2>&1 the error stream would bypass the pipe and the message would be missed.
        FILE* run = popen(
            (VIEWER_BINARY_DIR "/bin/rescomp " + out + ".res " + out + ".d " + out + ".rc 2>&1").c_str(),
            "r");
        std::string said;
        // An int keeps EOF apart from the byte 0xFF.
        for (int c; (c = std::fgetc(run)) != EOF;)
            said += static_cast<char>(c);
        // Exit code and output must agree: silence with 0, or a message with a failure.
        EXPECT_EQ(pclose(run) == 0, said.empty()) << script;
        return said;
    }

    // The process number keeps test runs at the same time out of each other's folder.
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("rescomp-" + std::to_string(getpid()));
};

TEST_F(Compiler, NamesFileAndLineOfAnError) {
    const struct {
        const char *script, *place, *reason;
    } cases[] = {
        {"STRINGTABLE\nBEGIN\n 1 \"a\nEND", "a.rc:3:", "text without an end"},
        {"STRINGTABLE\nBEGIN\n 1 \"a\"\n", "a.rc:4:", "missing END"},
        {"STRINGTABLE BEGIN\n 1 \"a\"\n 1 \"b\"\nEND", "a.rc:3:", "taken"},
        {"STRINGTABLE BEGIN\n NAME \"a\"\nEND", "a.rc:2:", "unknown name NAME"},
        {"STRINGTABLE BEGIN\n 70000 \"a\"\nEND", "a.rc:2:", "out of range"},
        {"\n5 PICTURE \"a.png\"", "a.rc:2:", "unknown kind of resource PICTURE"},
        {"\n\n5 BITMAP \"a.png\"", "a.rc:3:", "cannot read a.png"},
        {"\n5 BITMAP \"a.rc\"", "a.rc:2:", "no PNG picture"},
        {"#include \"core/Missing.h\"", "a.rc:1:", "cannot read core/Missing.h"},
        {"1 MENU\nBEGIN\n MENUITEM \"a\", 1, GREEN\nEND", "a.rc:3:", "unknown menu flag GREEN"},
        {"1 DIALOG 0, 0, 9, 9\nBEGIN\n SLIDER 1, 0, 0, 9, 9\nEND", "a.rc:3:", "unknown control SLIDER"},
        {"1 DIALOG 0, 0, 9, 9\nBEGIN\n LTEXT \"a\", 1, 0, 0\nEND", "a.rc:4:", "END"},
        {"1 ACCELERATORS\nBEGIN\n \"A\", 1, META\nEND", "a.rc:3:", "unknown key flag META"},
        {"1 TOOLBAR 16, 16\nBEGIN\n 5\nEND", "a.rc:3:", "expected BUTTON"},
        {"1 TOOLBAR 16, 16\nBEGIN\n BUTTON (5\nEND", "a.rc:4:", "expected )"}};
    for (const auto& test : cases) {
        const std::string said = Compile(test.script);
        EXPECT_NE(said.find(test.place), std::string::npos) << test.script << "\n" << said;
        EXPECT_NE(said.find(test.reason), std::string::npos) << test.script << "\n" << said;
    }
}

}  // namespace
