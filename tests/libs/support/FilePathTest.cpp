#include "libs/support/FilePath.h"

#include <gtest/gtest.h>

TEST(FilePath, TakesPathsApart) {
    const struct {
        const char *path, *folder, *name, *title, *extension;
    } cases[] = {{"C:\\a.b\\Model.V2.STL", "C:\\a.b", "Model.V2.STL", "Model.V2", "stl"},
                 {"a/b\\c", "a/b", "c", "c", ""},
                 {"model.", "", "model.", "model", ""},
                 {"", "", "", "", ""}};
    for (const auto& each : cases) {
        const CFilePath path{CTextString(each.path)};
        EXPECT_EQ(path.GetFolder(), each.folder) << each.path;
        EXPECT_EQ(path.GetFileName(), each.name) << each.path;
        EXPECT_EQ(path.GetTitle(), each.title) << each.path;
        EXPECT_EQ(path.GetExtension(), each.extension) << each.path;
    }
}

TEST(FilePath, CleansNames) {
    EXPECT_EQ(CleanFileName("..\\..\\etc/passwd"), ".._.._etc_passwd");
    EXPECT_EQ(CleanFileName(" a<b>\n. . "), "a_b__");
    EXPECT_EQ(CleanFileName(".."), "");
}

TEST(FilePath, SplitsAddresses) {
    CUrlParts parts;
    ASSERT_TRUE(SplitUrl("HTTPS://user:word@Host.example:8080/a/b?c", &parts));
    EXPECT_EQ(parts.scheme, "https");
    EXPECT_EQ(parts.host, "host.example");
    EXPECT_EQ(parts.port, 8080);
    EXPECT_EQ(parts.path, "/a/b?c");
    EXPECT_FALSE(parts.isLocal);
    ASSERT_TRUE(SplitUrl("file:///tmp/my%20model.stl", &parts));
    EXPECT_TRUE(parts.isLocal);
    EXPECT_GE(parts.path.Find("my model.stl"), 0);
    for (const char* wrong : {"C:\\model.stl", "http://", "http://host:99999/", "file://other/share"})
        EXPECT_FALSE(SplitUrl(wrong, &parts)) << wrong;
}
