/*
 * Checks that text is measured and drawn alike: alignment, underlined letters, line breaks,
 * ellipsis, clipping, character columns, scales and the choice of faces. The fixture sets a font
 * and transparent mode on a white canvas; Measure asks for the size of a text and FindInk looks
 * for the pixels it really touched. Drawings add up within a test, since nothing clears the canvas
 * between them. MulDiv is tested at the end without the fixture.
 */
#include <gtest/gtest.h>

#include <string>

#include "platform/gdi/Canvas.h"
#include "platform/gdi/SurfaceDC.h"

namespace {

class Text : public testing::Test {
protected:
    Text() : canvas(200, 60) {
        SelectObject(canvas.dc, GetStockObject(DEFAULT_GUI_FONT));
        SetBkMode(canvas.dc, TRANSPARENT);
    }
    SIZE Measure(const std::wstring& text) const {
        SIZE size{};
        GetTextExtentPoint32W(canvas.dc, text.c_str(), static_cast<int>(text.size()), &size);
        return size;
    }
    // The smallest rectangle around all that is not white.
    RECT FindInk() const {
        // UnionRect ignores an empty rectangle, so the first inked pixel replaces this one;
        // without ink it stays all zero. Right and bottom lie one past the last pixel.
        RECT ink{};
        for (int y = 0; y < 60; ++y)
            for (int x = 0; x < 200; ++x) {
                const RECT pixel{x, y, x + 1, y + 1};
                if (canvas.Get(x, y) != RGB(255, 255, 255))
                    UnionRect(&ink, &ink, &pixel);
            }
        return ink;
    }

    const CCanvas canvas;
};

TEST_F(Text, StaysWhereItsMeasureSays) {
    const SIZE size = Measure(L"Hamburg");
    RECT rect{10, 5, 150, 45};
    DrawTextW(canvas.dc, L"Hamburg", -1, &rect, DT_SINGLELINE | DT_RIGHT | DT_BOTTOM);
    const RECT ink = FindInk();
    EXPECT_GE(ink.left, 150 - size.cx);
    EXPECT_LE(ink.right, 150);
    EXPECT_GE(ink.top, 45 - size.cy);
    EXPECT_LE(ink.bottom, 45);
    // Rules out text that stays within the box only because much of it is missing.
    EXPECT_GT(ink.right - ink.left, size.cx * 3 / 4);
}

TEST_F(Text, AmpersandsMarkLetters) {
    EXPECT_EQ(Measure(L"File").cx, [&] {
        RECT rect{};
        // DT_CALCRECT draws nothing and only sets the rectangle, in which the ampersand must take
        // no width.
        DrawTextW(canvas.dc, L"&File", -1, &rect, DT_CALCRECT | DT_SINGLELINE);
        return rect.right;
    }());
    RECT rect{0, 0, 200, 20};
    DrawTextW(canvas.dc, L"F&ii", -1, &rect, DT_SINGLELINE | DT_HIDEPREFIX);
    const RECT plain = FindInk();
    // Lands on the same letters as before, so only the line under the first i is new. None of the
    // letters reaches below the base line, hence the ink grows downwards.
    DrawTextW(canvas.dc, L"F&ii", -1, &rect, DT_SINGLELINE);
    EXPECT_GT(FindInk().bottom, plain.bottom);
    RECT both{}, one{};
    DrawTextW(canvas.dc, L"A&&B", -1, &both, DT_CALCRECT | DT_SINGLELINE);
    DrawTextW(canvas.dc, L"A&B", -1, &one, DT_CALCRECT | DT_SINGLELINE | DT_NOPREFIX);
    EXPECT_EQ(both.right, one.right);
}

TEST_F(Text, BreaksBetweenWordsAndAtLineEnds) {
    const int line = Measure(L"x").cy;
    const int width = Measure(L"one two").cx;
    // Spaces at the end and a final line break add no line, an empty line in the middle counts,
    // \r\n is one break, and a word wider than the rectangle stays whole.
    const struct {
        const wchar_t* text;
        int lines;
    } cases[] = {{L"one two", 1},
                 {L"one two three", 2},
                 {L"one two   ", 1},
                 {L"one\ntwo\r\nthree", 3},
                 {L"one\n\nthree\n", 3},
                 {L"", 1},
                 {L"unbreakablelongword", 1}};
    for (const auto& example : cases) {
        RECT rect{0, 0, width, 0};
        EXPECT_EQ(DrawTextW(canvas.dc, example.text, -1, &rect, DT_CALCRECT | DT_WORDBREAK),
                  example.lines * line)
            << testing::PrintToString(std::wstring(example.text));
        EXPECT_EQ(rect.bottom, example.lines * line);
    }
}

TEST_F(Text, IsCutWithAnEllipsis) {
    RECT rect{20, 10, 80, 30};
    // Without clipping, only the shortened text itself can keep the ink within 80.
    DrawTextW(canvas.dc, L"A very long name indeed", -1, &rect, DT_SINGLELINE | DT_END_ELLIPSIS | DT_NOCLIP);
    const RECT ink = FindInk();
    EXPECT_LE(ink.right, 80);
    EXPECT_GT(ink.right, 65);
}

TEST_F(Text, IsClippedUnlessToldOtherwise) {
    const RECT narrow{20, 10, 40, 30};
    RECT rect = narrow;
    DrawTextW(canvas.dc, L"WWWWWWWW", -1, &rect, DT_SINGLELINE);
    EXPECT_LE(FindInk().right, 40);
    DrawTextW(canvas.dc, L"WWWWWWWW", -1, &rect, DT_SINGLELINE | DT_NOCLIP);
    EXPECT_GT(FindInk().right, 40);
}

TEST_F(Text, ColumnsOfCharactersAddUp) {
    const wchar_t text[] = L"W\u00E4re \u0416\u4E2D";
    const int length = static_cast<int>(std::size(text)) - 1;
    int ends[16], fit = 0;
    SIZE size;
    // Each entry of ends is the width up to and including that character, so the last one is the
    // whole width.
    ASSERT_TRUE(GetTextExtentExPointW(canvas.dc, text, length, 1000, &fit, ends, &size));
    EXPECT_EQ(fit, length);
    EXPECT_EQ(ends[length - 1], size.cx);
    for (int i = 1; i < length; ++i)
        EXPECT_GT(ends[i], ends[i - 1]);
    // A limit equal to the end of the third character still lets that character fit.
    GetTextExtentExPointW(canvas.dc, text, length, ends[2], &fit, nullptr, nullptr);
    EXPECT_EQ(fit, 3);
}

TEST_F(Text, HasTheSameLinesAtEveryScale) {
    for (const int scale : {2, 3}) {
        const auto layer = std::make_shared<CLayer>(10, 10, scale);
        const HDC dc = CreateSurfaceDC(layer, {}, CRegion(RECT{0, 0, 10, 10}), nullptr);
        // Negative heights ask for the size of the letters rather than of the whole line. Metrics
        // come in units, not pixels, so a scaled layer has to report the same line height or lines
        // would be placed differently there.
        for (const LONG height : {-9, -11, -13, -16, -24}) {
            const LOGFONTW font{height};
            const HFONT handle = CreateFontIndirectW(&font);
            TEXTMETRICW here, there;
            SelectObject(canvas.dc, handle);
            SelectObject(dc, handle);
            GetTextMetricsW(canvas.dc, &here);
            GetTextMetricsW(dc, &there);
            EXPECT_EQ(here.tmHeight, there.tmHeight);
            DeleteObject(handle);
        }
        DeleteSurfaceDC(dc);
    }
}

TEST_F(Text, UnknownFacesBecomeSimilarOnes) {
    for (const auto& [face, pitch, expected] : {std::tuple{L"No Such Face", BYTE{0}, L"DejaVu Sans"},
                                                std::tuple{L"No Such Face", FIXED_PITCH, L"DejaVu Sans Mono"},
                                                std::tuple{L"Tahoma", BYTE{0}, L"DejaVu Sans"}}) {
        LOGFONTW font{-11};
        std::wcsncpy(font.lfFaceName, face, LF_FACESIZE);
        font.lfPitchAndFamily = pitch;
        const HFONT handle = CreateFontIndirectW(&font);
        SelectObject(canvas.dc, handle);
        wchar_t found[64];
        // Gives the face in use rather than the one asked for.
        GetTextFaceW(canvas.dc, 64, found);
        EXPECT_EQ(std::wstring(found), expected);
        DeleteObject(handle);
    }
}

TEST(Numbers, MulDivRoundsAndTellsOverflow) {
    EXPECT_EQ(MulDiv(9, 96, 72), 12);
    // Halves round away from zero: 2.5 becomes 3 and -2.5 becomes -3.
    EXPECT_EQ(MulDiv(5, 1, 2), 3);
    EXPECT_EQ(MulDiv(-5, 1, 2), -3);
    // The product 6000000000 exceeds 32 bits but the quotient fits. With the divisor 2 the
    // quotient 3000000000 does not, which gives -1 like a divisor of zero.
    EXPECT_EQ(MulDiv(2000000000, 3, 6), 1000000000);
    EXPECT_EQ(MulDiv(2000000000, 3, 2), -1);
    EXPECT_EQ(MulDiv(1, 1, 0), -1);
}

}  // namespace
