// Every number in the tables of ids means one thing.
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <regex>
#include <sstream>

namespace {

// Names by number, as the lines of a header give them. The groups of a pattern: name, number.
std::map<long, std::vector<std::string>> ReadTable(const std::string& header, const char* pattern) {
    std::ifstream file(std::string(VIEWER_SOURCE_DIR) + "/src/" + header);
    std::stringstream text;
    text << file.rdbuf();
    const std::string content = text.str();
    const std::regex line(pattern);
    std::map<long, std::vector<std::string>> names;
    for (std::sregex_iterator match(content.begin(), content.end(), line), end; match != end; ++match)
        names[std::stol((*match)[2], nullptr, 0)].push_back((*match)[1]);
    return names;
}

void ExpectOneNameEach(const std::map<long, std::vector<std::string>>& table, size_t least, const std::vector<std::string>& shared = {}) {
    EXPECT_GE(table.size(), least);
    for (const auto& [number, names] : table) {
        const bool isAllowed = std::find(shared.begin(), shared.end(), names.back()) != shared.end();
        EXPECT_TRUE(names.size() == 1 || isAllowed) << names[0] << " and " << names.back() << " are both " << number;
    }
}

}  // namespace

TEST(Ids, EachEventHasItsOwn) {
    ExpectOneNameEach(ReadTable("core/EventIds.h", "CEventType (EVT_\\w+)\\{(\\w+)\\}"), 100);
}

TEST(Ids, EachCommandHasItsOwn) {
    ExpectOneNameEach(ReadTable("core/CommandIds.h", "#define (CMD_\\w+) +(\\w+)"), 100);
}

TEST(Ids, EachMessageOfTheFrameHasItsOwn) {
    // The view's messages of a download have the numbers that others use towards the frame.
    ExpectOneNameEach(ReadTable("core/FrameMessages.h", "constexpr UINT (FRM_\\w+) = (\\w+)"), 60, {"FRM_VIEW_DOWNLOAD_FAILED"});
}
