// Pictures that come from outside: packed bitmaps and stored recordings.
#include <vector>

#include "platform/gdi/Gdi.h"

// Tries each input both as a packed bitmap and as a recording, and returns 0 even if neither
// reader accepts it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // Made at the first call and kept, so each input draws over what earlier ones left.
    static const HDC dc = [] {
        const HDC memory = CreateCompatibleDC(nullptr);
        SelectObject(memory, CreateBitmap(64, 64, 1, 32, nullptr));
        return memory;
    }();
    const std::vector<uint8_t> exact(data, data + size);  // so that reading past the end is seen
    const void* bits = nullptr;
    // The header is read through info only after this call has accepted the data and found the
    // pixels.
    if (FindPackedDibBits(exact.data(), size, &bits)) {
        const auto* info = reinterpret_cast<const BITMAPINFO*>(exact.data());
        DeleteObject(CreateDIBitmap(dc, &info->bmiHeader, CBM_INIT, bits, info, DIB_RGB_COLORS));
        StretchDIBits(dc, 0, 0, 64, 64, 0, 0, 64, 64, bits, info, DIB_RGB_COLORS, SRCCOPY);
    }
    if (const HENHMETAFILE metafile = SetEnhMetaFileBits(static_cast<UINT>(size), exact.data())) {
        const RECT all{0, 0, 64, 64};
        PlayEnhMetaFile(dc, metafile, &all);
        DeleteEnhMetaFile(metafile);
    }
    return 0;
}
