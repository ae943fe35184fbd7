/*
 * Checks that saving a container replaces the old file completely or leaves it as it was. The
 * fixture writes a container with a model entry and a foreign one into a fresh folder; the tests
 * then write to the same path and read it back through a new store. Counting the folder's files
 * shows whether a save left something beside the container. One test saves in a child process, so
 * that limits and signals strike there and the parent can look at the result.
 */
#include "libs/store/ContainerStore.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "platform/kernel/Files.h"

namespace {

using CBytes = std::vector<BYTE>;

struct Container : ::testing::Test {
    Container() {
        // mkdtemp writes the final name over the X characters, so this must be a writable array.
        char name[] = "/tmp/containerXXXXXX";
        folder = mkdtemp(name);
        path = FromNativePath(folder + "/model.vd2");
        CContainerStore store;
        // EXPECT is used because ASSERT returns from the function, which a constructor does not
        // allow. The entries are member initialisers and thus exist before this body runs.
        EXPECT_TRUE(store.BeginWrite(path) && store.WriteStream("doc/model", model) &&
                    store.WriteStream("other/foreign.bin", foreign) && store.Commit());
    }
    ~Container() override { std::filesystem::remove_all(folder); }
    CBytes Read(const char* entry) {
        CContainerStore store;
        CBytes bytes;
        EXPECT_TRUE(store.Open(path) && store.ReadStream(entry, &bytes)) << store.GetError().GetNarrowText();
        return bytes;
    }
    size_t CountFiles() {
        const std::filesystem::directory_iterator files(folder);
        return size_t(std::distance(begin(files), end(files)));
    }
    const CBytes model = CBytes(5000, 'm'), foreign = {0, 1, 2, 255, 0, 'x'};
    std::string folder;
    CTextString path;
};

}  // namespace

TEST_F(Container, KeepsForeignEntriesWhenItReplacesItsOwnSource) {
    CContainerStore source, target;
    ASSERT_TRUE(source.Open(path) && target.BeginWrite(path));
    ASSERT_TRUE(target.WriteStream("doc/model", {'n', 'e', 'w'}));
    for (const CTextString& name : source.ListEntries())
        if (!target.HasEntry(name)) {
            ASSERT_TRUE(target.AddEntry(name, source, name));
        }
    // A failed copy must not spoil the entries already written; the commit below still has to
    // succeed.
    EXPECT_FALSE(target.AddEntry("a", source, "missing"));
    ASSERT_TRUE(target.Commit()) << target.GetError().GetNarrowText();
    CBytes old;
    // The source was opened before the commit and must still deliver the old bytes, although its
    // path now leads to the new file.
    EXPECT_TRUE(source.ReadStream("doc/model", &old));
    EXPECT_EQ(old, model);
    EXPECT_EQ(Read("doc/model"), (CBytes{'n', 'e', 'w'}));
    EXPECT_EQ(Read("other/foreign.bin"), foreign);
    EXPECT_EQ(CountFiles(), 1u);
}

TEST_F(Container, WithoutCommitNothingChanges) {
    CContainerStore target;
    ASSERT_TRUE(target.BeginWrite(path) && target.WriteStream("doc/model", {'n'}));
    target.Close();
    EXPECT_EQ(Read("doc/model"), model);
    EXPECT_EQ(CountFiles(), 1u);
}

// A file size limit answers like a full disk; without a handler the same limit kills the process in the middle.
TEST_F(Container, FullDiskAndKillLeaveTheOldFile) {
    for (const bool isKilled : {false, true}) {
        const pid_t child = fork();
        if (child == 0) {
            // Ignored, the signal turns into a failing write; with the default action it ends the
            // process.
            signal(SIGXFSZ, isKilled ? SIG_DFL : SIG_IGN);
            const rlimit limit{20000, 20000}, noCore{0, 0};
            setrlimit(RLIMIT_CORE, &noCore);
            setrlimit(RLIMIT_FSIZE, &limit);
            // One megabyte of noise hardly compresses, so the file is bound to pass the limit of
            // 20000 bytes.
            CBytes noise(1 << 20);
            uint32_t seed = 1;
            for (BYTE& byte : noise)
                byte = BYTE((seed = seed * 1664525 + 1013904223) >> 24);
            CContainerStore target;
            // _exit skips exit handlers and the output buffers copied by fork. The child must not
            // return either, or the fixture's destructor would remove the folder. Status 1 means
            // that the save succeeded in spite of the limit.
            _exit(target.BeginWrite(path) && target.WriteStream("doc/model", noise) && target.Commit() ? 1
                                                                                                       : 0);
        }
        int status = 0;
        ASSERT_EQ(waitpid(child, &status, 0), child);
        EXPECT_EQ(WIFSIGNALED(status) != 0, isKilled);
        EXPECT_EQ(WIFEXITED(status) ? WEXITSTATUS(status) : 0, 0);
        EXPECT_EQ(Read("doc/model"), model);
    }
}
