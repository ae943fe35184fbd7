// The calls that make bitmaps and exchange their bits.
#include <algorithm>
#include <cstring>

#include "platform/gdi/Blit.h"
#include "platform/gdi/PixelContext.h"

namespace {

// Callers pass on what the Create functions gave them without a check, so null arrives here when a
// size was empty or too large.
HBITMAP AddBitmap(std::shared_ptr<CBitmap> bitmap) {
    return static_cast<HBITMAP>(AddGdiObject(std::move(bitmap)));
}

// Rows of a picture in bits, decoded; rows that the bits do not hold stay as they are.
void DecodeRows(const CDibFormat& format, const uint8_t* bits, UINT firstRow, UINT rows, const CPixels& to) {
    // The smaller width keeps Decode from writing past the end of a target row when the picture is
    // wider than the target.
    const int width = std::min(format.width, to.width);
    // The number i counts rows in the bits, while firstRow says where they belong in the picture.
    // With height 10 and firstRow 2, the first row in memory goes to row 2 of a top-down picture,
    // but to row 10 - 1 - 2 - 0 = 7 of a bottom-up one.
    for (UINT i = 0; i < rows && firstRow + i < static_cast<UINT>(format.height); ++i) {
        // Bits and row numbers begin with the row that comes first in memory.
        const int row = static_cast<int>(format.topDown ? firstRow + i : format.height - 1 - firstRow - i);
        // Rows below the target are skipped one at a time, because in a bottom-up picture they
        // come last and in memory they come first.
        if (row < to.height)
            format.Decode(bits + format.GetRowBytes() * i, 0, width, to.Row(row));
    }
}

// The picture at one pixel for a logical one, as bits have it.
std::vector<uint32_t> GetPlainRow(const CBitmap& bitmap, const CPixels& pixels, int row) {
    // The row is a logical one. At a higher scale every value is the average of a block of scale
    // by scale pixels, taken for each of the four channels apart.
    const int scale = bitmap.GetScale();
    std::vector<uint32_t> plain(bitmap.GetWidth());
    if (scale == 1) {
        std::copy_n(pixels.Row(row), plain.size(), plain.begin());
        return plain;
    }
    for (int x = 0; x < bitmap.GetWidth(); ++x) {
        uint32_t sums[4] = {};
        for (int dy = 0; dy < scale; ++dy)
            for (int dx = 0; dx < scale; ++dx) {
                const uint32_t pixel = pixels.Row(row * scale + dy)[x * scale + dx];
                for (int i = 0; i < 4; ++i)
                    sums[i] += pixel >> (8 * i) & 0xFF;
            }
        // Half the divisor is added so that the average is rounded. At scale 2, a channel with 10,
        // 11, 11 and 11 sums to 43, and (43 + 2) / 4 gives 11 where plain division would give 10.
        for (int i = 0; i < 4; ++i)
            plain[x] |= (sums[i] + scale * scale / 2) / (scale * scale) << (8 * i);
    }
    return plain;
}

// The first test also protects the subtraction, which is unsigned and would wrap around when first
// lies beyond the height. With height 10, first 8 and rows 5, the answer is 2.
int CountRows(UINT first, UINT rows, int height) {
    return first >= static_cast<UINT>(height) ? 0 : static_cast<int>(std::min(rows, height - first));
}

}  // namespace

// Only one plane with 1 or 32 bits is accepted. The bits are read from the top row down, as these
// calls define them, and the scale is 1, so pixels and units are the same here.
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPixel, const void* bits) {
    if (planes != 1 || (bitsPixel != 1 && bitsPixel != 32))
        return nullptr;
    const std::shared_ptr<CBitmap> bitmap =
        bitsPixel == 1 ? CBitmap::CreateMono(width, height) : CBitmap::Create(width, height, 1);
    // Without bits the picture stays black, as it was created.
    if (!bitmap || !bits)
        return AddBitmap(bitmap);
    const CPixels pixels = bitmap->GetPixels();
    const auto* row = static_cast<const uint8_t*>(bits);
    for (int y = 0; y < height; ++y)
        if (bitsPixel == 32) {
            std::memcpy(pixels.Row(y), row, size_t(width) * 4);
            row += size_t(width) * 4;
        } else {
            // The leftmost pixel is the highest bit of its byte. Pixel 10 is found in byte 1 at
            // bit 7 - 2 = 5, and a set bit becomes white.
            for (int x = 0; x < width; ++x)
                pixels.Row(y)[x] = row[x / 8] >> (7 - x % 8) & 1 ? 0xFFFFFFFF : 0xFF000000;
            // Rows of this call are padded to 16 bits, not to 32 as in a DIB. A width of 17 takes
            // (17 + 15) / 16 * 2 = 4 bytes.
            row += (size_t(width) + 15) / 16 * 2;
        }
    // The caller's upper 8 bits may mean nothing, so the pixels are looked through, and the bitmap
    // counts as having opacity only when one of them is not opaque.
    if (bitsPixel == 32)
        bitmap->SetAlpha(NormaliseAlpha(pixels));
    return AddBitmap(bitmap);
}

HBITMAP CreateBitmapIndirect(const BITMAP* bitmap) {
    return bitmap ? CreateBitmap(bitmap->bmWidth, bitmap->bmHeight, bitmap->bmPlanes, bitmap->bmBitsPixel,
                                 bitmap->bmBits)
                  : nullptr;
}

HBITMAP CreateCompatibleBitmap(HDC dc, int width, int height) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return nullptr;
    // For a context that is not in memory the cast gives null, and the scale is then asked of the
    // context itself.
    const auto* memory = dynamic_cast<const CMemoryContext*>(context.get());
    if (memory && memory->IsMono())
        return AddBitmap(CBitmap::CreateMono(width, height));
    return AddBitmap(CBitmap::Create(width, height, memory ? memory->GetScale() : context->GetScale()));
}

HBITMAP CreateDIBSection(HDC, const BITMAPINFO* info, UINT usage, void** bits, HANDLE section, DWORD) {
    // Cleared before anything can fail, so that the caller never keeps an old pointer after a null
    // answer.
    if (bits)
        *bits = nullptr;
    const std::optional<CDibFormat> format = CDibFormat::Read(info, usage);
    // Bits that would live in a section object of the caller are refused; they are always memory
    // of the bitmap.
    const std::shared_ptr<CBitmap> bitmap = format && !section ? CBitmap::CreateSection(*format) : nullptr;
    if (!bitmap)
        return nullptr;
    // The caller fills in the bits later, so there is nothing to examine yet and 32 bits are taken
    // to hold opacity from the start.
    bitmap->SetAlpha(format->bits == 32);
    // The bitmap still owns this memory, and the pointer ends with it.
    if (bits)
        *bits = bitmap->GetBits();
    return AddBitmap(bitmap);
}

HBITMAP CreateDIBitmap(HDC dc, const BITMAPINFOHEADER* header, DWORD init, const void* bits,
                       const BITMAPINFO* info, UINT usage) {
    if (!header)
        return nullptr;
    // Two colours are used only when no bits come along. Bits of 1 bit a pixel have a colour table
    // that need not be black and white, so they get a bitmap of all colours. A negative height
    // only marks the top row as first, hence the absolute value.
    const std::shared_ptr<CBitmap> bitmap =
        header->biBitCount == 1 && !(init & CBM_INIT)
            ? CBitmap::CreateMono(header->biWidth, std::abs(header->biHeight))
            : CBitmap::Create(header->biWidth, std::abs(header->biHeight), 1);
    const HBITMAP handle = AddBitmap(bitmap);
    // SetDIBits works on a handle, so the bitmap is registered before it is filled, and has to be
    // deleted again when no row could be set.
    if (handle && (init & CBM_INIT) &&
        !SetDIBits(dc, handle, 0, static_cast<UINT>(std::abs(header->biHeight)), bits, info, usage)) {
        DeleteObject(handle);
        return nullptr;
    }
    return handle;
}

HBITMAP CreateTurnedBitmap(HBITMAP handle, bool clockwise) {
    const std::shared_ptr<CBitmap> bitmap = FindGdi<CBitmap>(handle);
    // Width and height change places while the scale stays, so the loops below can go over device
    // pixels. The result holds all colours even when the original is black and white.
    const std::shared_ptr<CBitmap> turned =
        bitmap ? CBitmap::Create(bitmap->GetHeight(), bitmap->GetWidth(), bitmap->GetScale()) : nullptr;
    if (!turned)
        return nullptr;
    turned->SetAlpha(bitmap->HasAlpha());
    const CPixels from = bitmap->GetPixels(), to = turned->GetPixels();
    // Each target pixel fetches its origin. For a picture 3 wide and 2 high, the upper left target
    // pixel comes from row 1, column 0 when turning clockwise, which is the lower left corner, and
    // otherwise from row 0, column 2, the upper right one.
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x)
            to.Row(y)[x] = clockwise ? from.Row(from.height - 1 - x)[y] : from.Row(x)[from.width - 1 - y];
    return AddBitmap(turned);
}

// Finds where the pixels begin in a block that holds header, colours and pixels in a row. The
// answer points into the block, and bits is written only on success.
bool FindPackedDibBits(const void* block, size_t size, const void** bits) {
    BITMAPINFOHEADER header;
    if (!block || !bits || size < sizeof header)
        return false;
    std::memcpy(&header, block, sizeof header);
    // The header's own size is checked before the start of the pixels is worked out from it.
    if (header.biSize < sizeof header || header.biSize > size || header.biBitCount > 32)
        return false;
    const size_t start = GetDibHeaderBytes(header);
    // This has to come before size - start below, which is unsigned and would wrap around to a
    // huge number.
    if (start > size)
        return false;
    const std::optional<CDibFormat> format =
        CDibFormat::Read(static_cast<const BITMAPINFO*>(block), DIB_RGB_COLORS);
    if (!format || format->GetImageBytes() > size - start)
        return false;
    *bits = static_cast<const uint8_t*>(block) + start;
    return true;
}

// The header in info is both question and answer: the caller sets the wanted format, and colours
// and image size are written back.
int GetDIBits(HDC, HBITMAP handle, UINT firstRow, UINT rows, void* bits, BITMAPINFO* info, UINT usage) {
    const std::shared_ptr<CBitmap> bitmap = FindGdi<CBitmap>(handle);
    if (!bitmap || !info || info->bmiHeader.biSize < sizeof(BITMAPINFOHEADER))
        return 0;
    BITMAPINFOHEADER& header = info->bmiHeader;
    // A bit count of 0 without bits asks only for a description. The caller's biSize is put back,
    // since it tells how large the caller's header is and where its colours begin.
    if (!bits && header.biBitCount == 0) {
        const DIBSECTION section = bitmap->Describe();
        const DWORD size = header.biSize;
        header = section.dsBmih;
        header.biSize = size;
        return bitmap->GetHeight();
    }
    if (header.biWidth != bitmap->GetWidth() || header.biPlanes != 1)
        return 0;
    // The colours of up to 8 bits are answered, not asked.
    if (header.biBitCount <= 8 && header.biBitCount > 0) {
        // A section of the same depth answers with its own colours, so its pixel values keep their
        // meaning; otherwise the default colours are used.
        const CDibFormat* own = bitmap->GetFormat();
        const std::vector<uint32_t> palette =
            own && own->bits == header.biBitCount ? own->palette : GetDefaultPalette(header.biBitCount);
        auto* table = reinterpret_cast<uint8_t*>(info) + header.biSize;
        for (size_t i = 0; usage == DIB_RGB_COLORS && i < palette.size(); ++i)
            std::memcpy(table + 4 * i, &palette[i], 4);  // blue, green, red, and 0 for the last
        for (size_t i = 0; usage == DIB_RGB_COLORS && i < palette.size(); ++i)
            table[4 * i + 3] = 0;
        // 0 stands for a full table. At 8 bits, 256 colours are written as 0 but 16 colours as 16.
        header.biClrUsed =
            palette.size() == size_t{1} << header.biBitCount ? 0 : static_cast<DWORD>(palette.size());
    }
    // Read comes after the colours were filled in above, because it is given the same info that
    // now holds them.
    const std::optional<CDibFormat> format = CDibFormat::Read(info, usage);
    if (!format)
        return 0;
    // Set even when no bits are wanted, so a caller can ask for the size first and allocate
    // afterwards.
    header.biSizeImage = static_cast<DWORD>(format->GetImageBytes());
    const int height = bitmap->GetHeight();
    const int count = CountRows(firstRow, rows, std::min(height, format->height));
    if (!bits)
        return count;
    const CPixels pixels = bitmap->GetPixels();
    auto* out = static_cast<uint8_t*>(bits);
    for (int i = 0; i < count; ++i, out += format->GetRowBytes()) {
        const int place = static_cast<int>(firstRow) + i;
        // Bottom-up rows count from the lower edge of the bitmap. With height 10, place 0 is row
        // 9.
        const std::vector<uint32_t> row =
            GetPlainRow(*bitmap, pixels, format->topDown ? place : height - 1 - place);
        // Bytes that Encode may leave alone, such as the padding at the end of a row, come out as
        // 0.
        std::memset(out, 0, format->GetRowBytes());
        format->Encode(row.data(), 0, format->width, out);
    }
    return count;
}

int SetDIBits(HDC, HBITMAP handle, UINT firstRow, UINT rows, const void* bits, const BITMAPINFO* info,
              UINT usage) {
    const std::shared_ptr<CBitmap> bitmap = FindGdi<CBitmap>(handle);
    const std::optional<CDibFormat> format = CDibFormat::Read(info, usage);
    if (!bitmap || !format || !bits)
        return 0;
    const int count = CountRows(firstRow, rows, format->height);
    // The bits have one pixel for each logical one, so they are decoded into a picture of scale 1
    // and enlarged afterwards.
    const std::shared_ptr<CBitmap> plain = CBitmap::Create(bitmap->GetWidth(), bitmap->GetHeight(), 1);
    if (!plain)
        return 0;
    const CPixels from = plain->GetPixels(), to = bitmap->GetPixels();
    const int scale = bitmap->GetScale();
    // Rows that are not given stay.
    for (int y = 0; y < from.height; ++y)
        for (int x = 0; x < from.width; ++x)
            from.Row(y)[x] = to.Row(y * scale)[x * scale];
    DecodeRows(*format, static_cast<const uint8_t*>(bits), firstRow, static_cast<UINT>(count), from);
    // Opacity is judged over the whole picture, including the rows that were kept.
    if (format->bits == 32)
        bitmap->SetAlpha(NormaliseAlpha(from));
    // Every plain pixel is spread over a block. At scale 2, the device pixel in column 5 and row 3
    // takes column 2 and row 1.
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x)
            to.Row(y)[x] = from.Row(y / scale)[x / scale];
    // A section has bits in its own format, which must follow the new pixels.
    bitmap->PixelsChanged(to.GetRect());
    return count;
}

int SetDIBitsToDevice(HDC dc, int x, int y, DWORD width, DWORD height, int xSource, int ySource,
                      UINT firstRow, UINT rows, const void* bits, const BITMAPINFO* info, UINT usage) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::optional<CDibFormat> format = CDibFormat::Read(info, usage);
    // The limit keeps width and height positive when they are cast to int below.
    if (!context || !format || !bits || width > 0x7FFF || height > 0x7FFF)
        return 0;
    const std::shared_ptr<CBitmap> bitmap = CBitmap::Create(format->width, format->height, 1);
    if (!bitmap)
        return 0;
    const int count = CountRows(firstRow, rows, format->height);
    const CPixels pixels = bitmap->GetPixels();
    DecodeRows(*format, static_cast<const uint8_t*>(bits), firstRow, static_cast<UINT>(count), pixels);
    // ySource counts from the lower edge of the picture.
    const int top = format->height - ySource - static_cast<int>(height);
    // Only the corner goes through the mapping. Width and height count pixels already, so the
    // mapping does not stretch the picture.
    const POINT corner = context->GetMapping().ToPixels(x, y);
    // For a picture 100 high, ySource 10 and height 20 give a top of 70, so rows 70 to 89 are
    // taken.
    const CSource source{pixels, xSource, top, static_cast<int>(width), static_cast<int>(height)};
    const RECT rect{corner.x, corner.y, corner.x + source.width, corner.y + source.height};
    return Combine(*context, rect, SRCCOPY, &source) ? count : 0;
}

int StretchDIBits(HDC dc, int x, int y, int width, int height, int xSource, int ySource, int sourceWidth,
                  int sourceHeight, const void* bits, const BITMAPINFO* info, UINT usage, DWORD rop) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::optional<CDibFormat> format = CDibFormat::Read(info, usage);
    if (!context || !format || !bits)
        return 0;
    std::vector<uint32_t> memory;
    CSource source;
    source.left = xSource;
    // Bottom-up pictures count ySource from the lower edge: with 100 rows, ySource 10 and
    // sourceHeight 20 the part begins at row 70. In a top-down picture it begins at row 10.
    source.top = format->topDown ? ySource : format->height - ySource - sourceHeight;
    source.width = sourceWidth;
    source.height = sourceHeight;
    // The source only points to this memory, so it has to live until Combine is done.
    memory.resize(size_t(format->width) * format->height);
    source.pixels = {memory.data(), format->width, format->height, format->width};
    DecodeRows(*format, static_cast<const uint8_t*>(bits), 0, static_cast<UINT>(format->height),
               source.pixels);
    const CMapping mapping = context->GetMapping();
    // The far corner is added up as double, since the sum of two large ints could overflow.
    const POINT a = mapping.ToPixels(x, y), b = mapping.ToPixels(double(x) + width, double(y) + height);
    // A mirrored target is put in order and the source is turned instead: left 10 and width 30
    // become left 40 and width -30, which is read from column 39 down to 10.
    if (b.x < a.x) {
        source.left += source.width;
        source.width = -source.width;
    }
    if (b.y < a.y) {
        source.top += source.height;
        source.height = -source.height;
    }
    const RECT rect{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
    return Combine(*context, rect, rop, &source) ? format->height : 0;
}

UINT SetDIBColorTable(HDC dc, UINT first, UINT count, const RGBQUAD* colours) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    // The cast gives null for a missing context as well as for one of another kind, so one test
    // covers both.
    const auto* memory = dynamic_cast<const CMemoryContext*>(context.get());
    const CDibFormat* format = memory ? memory->GetBitmap()->GetFormat() : nullptr;
    if (!format || !colours || first >= format->palette.size())
        return 0;
    // Since first lies below the size, this cannot wrap around. With 16 colours, first 10 and
    // count 20, 6 are set.
    count = std::min<UINT>(count, static_cast<UINT>(format->palette.size()) - first);
    std::vector<uint32_t> palette(count);
    for (UINT i = 0; i < count; ++i)
        palette[i] = 0xFF000000u | colours[i].rgbRed << 16 | colours[i].rgbGreen << 8 | colours[i].rgbBlue;
    memory->GetBitmap()->SetPalette(first, palette);
    return count;
}

UINT GetDIBColorTable(HDC dc, UINT first, UINT count, RGBQUAD* colours) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const auto* memory = dynamic_cast<const CMemoryContext*>(context.get());
    const CDibFormat* format = memory ? memory->GetBitmap()->GetFormat() : nullptr;
    if (!format || !colours || first >= format->palette.size())
        return 0;
    count = std::min<UINT>(count, static_cast<UINT>(format->palette.size()) - first);
    for (UINT i = 0; i < count; ++i) {
        // Blue is in the lowest byte, then green and red. The opacity on top is not handed out;
        // the fourth byte is 0.
        const uint32_t colour = format->palette[first + i];
        colours[i] = {static_cast<BYTE>(colour), static_cast<BYTE>(colour >> 8),
                      static_cast<BYTE>(colour >> 16), 0};
    }
    return count;
}

// Callers use this before they touch the bits of a section. It does nothing and always succeeds.
BOOL GdiFlush() {
    return TRUE;
}
