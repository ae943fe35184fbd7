/*
 * Converts wide text to UTF-8 and back, and feeds in bytes that are no valid UTF-8.
 */
#include "platform/kernel/Utf8.h"

#include <gtest/gtest.h>

TEST(Utf8, GoesThereAndBack) {
    const std::wstring text = L"a\u00DF\u20AC\U0001F600\uFFFF";
    EXPECT_EQ(ToUtf8(text), "a\xC3\x9F\xE2\x82\xAC\xF0\x9F\x98\x80\xEF\xBF\xBF");
    EXPECT_EQ(FromUtf8(ToUtf8(text)), text);
}

TEST(Utf8, ReadsOtherBytesAsLatin1) {
    // The literal is split because \xDF would otherwise take the e as a further hex digit.
    EXPECT_EQ(FromUtf8("Gr\xF6\xDF"
                       "e"),
              L"Gr\u00F6\u00DFe");
    EXPECT_EQ(FromUtf8("\xC0\x80"), L"\u00C0\u0080") << "an overlong form is no character";
    EXPECT_EQ(FromUtf8("\xED\xA0\x80").size(), 3u) << "half a pair is no character";
    EXPECT_EQ(FromUtf8("\xE2\x82"), L"\u00E2\u0082") << "cut off";
    EXPECT_EQ(ToUtf8(std::wstring(1, wchar_t(0xD800))), "\xEF\xBF\xBD");
}
