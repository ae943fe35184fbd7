#include "libs/support/ByteText.h"

#include <gtest/gtest.h>

TEST(ByteText, ComesBackEqual) {
    std::vector<BYTE> bytes;
    for (int i = 0; i < 300; ++i) {
        std::vector<BYTE> back;
        EXPECT_TRUE(TextToBytes(BytesToText(bytes.data(), bytes.size()), &back));
        EXPECT_EQ(back, bytes);
        bytes.push_back(BYTE(i * 37));
    }
    const BYTE known[] = {'M', 'a', 'n', 'M'};
    EXPECT_EQ(BytesToText(known, 4), "TWFuTQ==");
}

TEST(ByteText, RefusesWhatItDoesNotWrite) {
    std::vector<BYTE> bytes{1};
    for (const char* text : {"TWF", "TW=u", "T===", "TQ==TQ==", "TR==", "TW-u", "TQ=", "===="})
        EXPECT_FALSE(TextToBytes(text, &bytes)) << text;
    EXPECT_EQ(bytes.size(), 1u);
    EXPECT_TRUE(TextToBytes("TW\r\nFu ", &bytes));
    EXPECT_EQ(bytes.size(), 3u);
}
