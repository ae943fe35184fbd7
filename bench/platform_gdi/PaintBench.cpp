// How long drawing takes. "of limit" is the share of the 8 ms that a full repaint of a frame may take; "of
// copy" the time against copying the same pixels once.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstring>
#include <string>
#include <vector>

#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"
#include "platform/gdi/SurfaceDC.h"

namespace {

using look::EGlyph;

// Draws a made-up program window and plain pixel combinations into a CLayer, through DCs from
// CreateSurfaceDC, and adds its own ratio to the library's figures. FrameRepaint makes its layer
// and image lists once, then lets DrawFrame fill a fresh DC in each iteration. RasterCode times a
// memcpy and a BitBlt of equal size side by side in one loop, so its ratio depends less on the
// speed of the machine.
constexpr int kWidth = 1280, kHeight = 800, kImages = 5;
constexpr double kLimit = 0.008;

// The caller owns the list and must destroy it. The icons need no such care: LoadIconW with a null
// instance gives shared system icons, and the list keeps its own copy of the picture.
HIMAGELIST MakeImages(int side) {
    const HIMAGELIST list = ImageList_Create(side, side, ILC_COLOR32, 0, 0);
    for (unsigned i = 0; i < kImages; ++i)
        ImageList_AddIcon(list, LoadIconW(nullptr, MAKEINTRESOURCEW(0x7F00 + i)));
    return list;
}

// The rectangle comes by value because DrawTextW takes a pointer it may write through. DT_VCENTER
// works only together with DT_SINGLELINE. Unless format holds DT_NOPREFIX, an & is not drawn but
// underlines the next letter, as the menu names need.
void DrawLabel(HDC dc, const std::wstring& text, RECT rect, UINT format = 0) {
    DrawTextW(dc, text.c_str(), static_cast<int>(text.size()), &rect, DT_SINGLELINE | DT_VCENTER | format);
}

// What a person sees: menu, two toolbars, a tree, tabs, a document and the status bar.
void DrawFrame(HDC dc, HIMAGELIST large, HIMAGELIST small, int firstItem) {
    const RECT all{0, 0, kWidth, kHeight};
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    // Otherwise each text would fill its background and spoil the boxes drawn beneath it.
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, look::kText);
    FillRect(dc, &all, GetSysColorBrush(COLOR_3DFACE));
    int x = 6;
    for (const wchar_t* menu : {L"&File", L"&Edit", L"&View", L"&Insert", L"&Tools", L"&Window", L"&Help"}) {
        DrawLabel(dc, menu, {x, 0, x + 54, 22}, DT_CENTER);
        x += 54;
    }
    for (int bar = 0; bar < 2; ++bar) {
        for (int i = 0; i < 34; ++i) {
            const int left = 8 + i * 30, top = 24 + bar * 32;
            if (i % 9 == 3)
                look::RoundBox(dc, {left, top, left + 28, top + 28}, look::kHot, look::kBorder);
            ImageList_Draw(large, i % kImages, dc, left + 2, top + 2, ILD_NORMAL);
        }
        look::HorizontalLine(dc, 0, kWidth, 55 + bar * 32, look::kDivider);
    }
    const RECT tree{4, 92, 264, 772}, document{268, 116, 1276, 772};
    FillRect(dc, &tree, GetSysColorBrush(COLOR_WINDOW));
    FrameRect(dc, &tree, GetSysColorBrush(COLOR_3DSHADOW));
    // The indent repeats after four rows: rows 0 to 3 start at x = 8, 24, 40 and 56, row 4 at 8
    // again.
    for (int i = 0; i < 30; ++i) {
        const int top = 94 + i * look::kRowHeight, bottom = top + look::kRowHeight, left = 8 + i % 4 * 16;
        if (i == 5)
            look::RoundBox(dc, {6, top, 262, bottom}, look::kSelected, CLR_NONE);
        look::Glyph(dc, {left, top, left + 16, bottom}, EGlyph::ChevronRight, look::kTextSoft);
        ImageList_Draw(small, i % kImages, dc, left + 18, top + 3, ILD_NORMAL);
        // The number makes the text depend on firstItem: 0 gives items 0 to 29, 30 gives 30 to 59,
        // so no name comes twice while the caller moves on by 30.
        DrawLabel(dc, L"Assembly item number " + std::to_wstring(firstItem + i),
                  {left + 38, top, 262, bottom}, DT_NOPREFIX | DT_END_ELLIPSIS);
    }
    for (int i = 0; i < 6; ++i) {
        const int left = 270 + i * 140, right = left + 138;
        look::RoundBox(dc, {left, 92, right, 116}, i ? look::kFace : look::kSurface, look::kBorder);
        DrawLabel(dc, L"Document " + std::to_wstring(i), {left + 8, 92, right - 20, 116}, DT_END_ELLIPSIS);
        look::Glyph(dc, {right - 20, 92, right, 116}, EGlyph::Close, look::kTextSoft);
        DrawLabel(dc, L"Ready: 12 items selected", {6 + i * 200, 776, 200 + i * 200, 798});
        look::VerticalLine(dc, i * 200, 778, 796, look::kDivider);
    }
    FillRect(dc, &document, GetSysColorBrush(COLOR_APPWORKSPACE));
}

// Seconds from an arbitrary start, so only the difference between two calls means something.
double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// scale; whether all names in the tree are new at each repaint, as while a person scrolls
void FrameRepaint(benchmark::State& state) {
    const auto layer = std::make_shared<CLayer>(kWidth, kHeight, static_cast<int>(state.range(0)));
    const HIMAGELIST large = MakeImages(24), small = MakeImages(16);
    int item = 0;
    const double start = Now();
    for (auto _ : state) {
        // Making and deleting the DC counts as part of a repaint and is timed with it.
        const HDC dc = CreateSurfaceDC(layer, {}, CRegion(RECT{0, 0, kWidth, kHeight}), nullptr);
        DrawFrame(dc, large, small, item);
        DeleteSurfaceDC(dc);
        item += state.range(1) ? 30 : 0;
    }
    // The mean over the whole loop: 100 repaints in 0.4 s are 4 ms each, which gives 0.5.
    state.counters["of limit"] = (Now() - start) / static_cast<double>(state.iterations()) / kLimit;
    ImageList_Destroy(large);
    ImageList_Destroy(small);
}
BENCHMARK(FrameRepaint)
    ->ArgNames({"scale", "new texts"})
    ->Args({1, 0})
    ->Args({1, 1})
    ->Args({2, 0})
    ->Args({2, 1})
    ->Unit(benchmark::kMillisecond);

void RasterCode(benchmark::State& state) {
    const HDC screen = CreateCompatibleDC(nullptr), from = CreateCompatibleDC(nullptr);
    const auto layer = std::make_shared<CLayer>(kWidth, kHeight, 1);
    const HDC window = CreateSurfaceDC(layer, {}, CRegion(RECT{0, 0, kWidth, kHeight}), nullptr);
    // Made to match the surface DC, because in GDI a bitmap compatible with a fresh memory DC
    // would be monochrome.
    const HBITMAP a = CreateCompatibleBitmap(window, kWidth, kHeight),
                  b = CreateCompatibleBitmap(window, kWidth, kHeight);
    SelectObject(screen, a);
    SelectObject(from, b);
    std::vector<uint32_t> source(size_t{kWidth} * kHeight), target(source.size());
    double copying = 0, combining = 0;
    for (auto _ : state) {
        const double start = Now();
        std::memcpy(target.data(), source.data(), source.size() * 4);
        // Nobody reads target, so without this the compiler could drop the copy.
        benchmark::ClobberMemory();
        const double middle = Now();
        BitBlt(screen, 0, 0, kWidth, kHeight, from, 0, 0, static_cast<DWORD>(state.range(0)));
        copying += middle - start;
        combining += Now() - middle;
    }
    state.counters["of copy"] = combining / copying;
    // The DCs go first: a bitmap must not be deleted while it is selected into one.
    for (const HDC dc : {screen, from})
        DeleteDC(dc);
    DeleteSurfaceDC(window);
    DeleteObject(a);
    DeleteObject(b);
}
BENCHMARK(RasterCode)
    ->ArgName("code")
    ->Arg(SRCCOPY)
    ->Arg(SRCAND)
    ->Arg(0x00B8074A)
    ->Unit(benchmark::kMillisecond);

}  // namespace
