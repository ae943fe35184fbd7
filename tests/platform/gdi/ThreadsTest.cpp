/*
 * Draws the same things on six threads at once with shared handles and checks that all get the
 * same pixels. The font, the image list and the recording are made before the threads start and
 * deleted after all are joined. Each thread has canvases of its own and writes only to its own
 * element of pictures, so the test itself needs no lock.
 */
#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "platform/gdi/Canvas.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"

namespace {

// Each viewer draws on its own thread, with fonts, brushes, images and recordings that others use as well.
TEST(Threads, DrawAtTheSameTimeAndAlike) {
    const HIMAGELIST images = ImageList_Create(16, 16, ILC_COLOR32, 0, 0);
    ImageList_AddIcon(images, LoadIconW(nullptr, IDI_WARNING));
    const LOGFONTW bold{-13, 0, 0, 0, FW_BOLD};
    const HFONT font = CreateFontIndirectW(&bold);
    const HDC recording = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
    TextOutW(recording, 0, 0, L"Recorded", 8);
    const HENHMETAFILE metafile = CloseEnhMetaFile(recording);

    // Has its full size from the start, since the threads hold references to elements that must
    // not move.
    std::vector<std::u32string> pictures(6);
    std::vector<std::thread> threads;
    for (std::u32string& picture : pictures)
        threads.emplace_back([&picture, images, font, metafile] {
            for (int round = 0; round < 20; ++round) {
                const CCanvas canvas(120, 60);
                SelectObject(canvas.dc, font);
                SetBkMode(canvas.dc, TRANSPARENT);
                RECT rect{2, 2, 118, 20};
                const std::wstring text = L"Item " + std::to_wstring(round);
                DrawTextW(canvas.dc, text.c_str(), -1, &rect, DT_SINGLELINE);
                ImageList_Draw(images, 0, canvas.dc, 2, 22, ILD_NORMAL);
                look::RoundBox(canvas.dc, {22, 22, 60, 40}, GetSysColor(COLOR_3DFACE), look::kBorder);
                DrawFocusRect(canvas.dc, &rect);
                const RECT place{62, 22, 118, 58};
                PlayEnhMetaFile(canvas.dc, metafile, &place);
                // Each round replaces the one before, so the pictures compared at the end show
                // "Item 19".
                picture = canvas.GetPixels();
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    for (const std::u32string& picture : pictures)
        EXPECT_EQ(picture, pictures[0]);
    DeleteEnhMetaFile(metafile);
    DeleteObject(font);
    ImageList_Destroy(images);
}

}  // namespace
