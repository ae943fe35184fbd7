// The calls that make, ask and draw icons and cursors.
#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/Blit.h"
#include "platform/gdi/Icon.h"
#include "platform/gdi/IconImage.h"

// The pictures must run from small to large, as the first one wide enough wins. With widths 16, 32
// and 48, asking for 20 gives 32, and asking for 64 gives 48. The pointer reaches into the icon's
// own vector, so callers hold on to the icon while they use it.
const CIconPicture* CIcon::Choose(int deviceWidth) const {
    const auto large = std::find_if(
        pictures.begin(), pictures.end(),
        [deviceWidth](const CIconPicture& picture) { return picture.GetDeviceWidth() >= deviceWidth; });
    return pictures.empty() ? nullptr : large != pictures.end() ? &*large : &pictures.back();
}

// Without a wanted width the first picture's logical size counts. With no pictures either, wanted
// comes back as it stands.
SIZE CIcon::GetSize() const {
    if (wanted.cx > 0 || pictures.empty())
        return wanted;
    return {pictures[0].bitmap->GetWidth(), pictures[0].bitmap->GetHeight()};
}

HICON AddIcon(std::shared_ptr<CIcon> icon) {
    return static_cast<HICON>(AddGdiObject(std::move(icon)));
}

bool GetIconImage(HICON handle, int size, CIconImage* out) {
    const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle);
    if (!icon || !out)
        return false;
    *out = {};
    out->systemCursor = icon->systemCursor;
    // No picture is expected to be INT32_MAX wide, so without a size Choose falls back to the
    // largest.
    const CIconPicture* picture = icon->Choose(size > 0 ? size : INT32_MAX);
    // The last match stays, and pictures run from small to large. With scales 1, 2 and 3 on a
    // display of scale 2, the one of scale 2 is taken. If none matches, the largest from above is
    // kept.
    if (icon->cursor && size <= 0)
        for (const CIconPicture& smaller : icon->pictures)
            if (smaller.bitmap->GetScale() <= GetDisplayScale())
                picture = &smaller;
    // A system cursor without pictures still succeeds; out then has its id but no pixels.
    if (!picture)
        return icon->systemCursor != 0;
    const CPixels pixels = picture->bitmap->GetPixels();
    out->width = pixels.width;
    out->height = pixels.height;
    out->scale = picture->bitmap->GetScale();
    // Hot spots are stored in logical pixels but handed out in device pixels: 5 at scale 2 becomes
    // 10.
    out->hotSpot = {picture->hotSpot.x * out->scale, picture->hotSpot.y * out->scale};
    out->pixels.reserve(size_t(pixels.width) * pixels.height);
    for (int y = 0; y < pixels.height; ++y)
        out->pixels.insert(out->pixels.end(), pixels.Row(y), pixels.Row(y) + pixels.width);
    return true;
}

HICON CreateIconIndirect(const ICONINFO* info) {
    if (!info)
        return nullptr;
    const std::shared_ptr<CBitmap> mask = FindGdi<CBitmap>(info->hbmMask),
                                   colour = FindGdi<CBitmap>(info->hbmColor);
    if (!mask && !colour)
        return nullptr;
    // Without colours the mask holds both: the screen shows through where its upper half is white; elsewhere
    // the lower half tells black from white.
    const int width = (colour ? colour : mask)->GetWidth();
    // A lone mask is twice as high as its icon: 32 by 64 makes an icon of 32 by 32.
    const int height = colour ? colour->GetHeight() : mask->GetHeight() / 2;
    if (height < 1 || (colour && mask && (mask->GetWidth() != width || mask->GetHeight() < height)))
        return nullptr;
    const int scale = colour ? colour->GetScale() : 1;
    const std::shared_ptr<CBitmap> picture = CBitmap::Create(width, height, scale);
    if (!picture)
        return nullptr;
    const CPixels to = picture->GetPixels();
    const CPixels from = colour ? colour->GetPixels() : CPixels{},
                  cover = mask ? mask->GetPixels() : CPixels{};
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x)
            to.Row(y)[x] = colour ? from.Row(y)[x] : cover.Row(y + height)[x];
    // This works on the new picture, so the caller's bitmap keeps its pixels. If the colours bring
    // their own opacity, the mask is not consulted.
    const bool alpha = colour && !colour->IsMono() && colour->HasAlpha() && NormaliseAlpha(to);
    if (!alpha)
        for (int y = 0; y < to.height; ++y)
            for (int x = 0; x < to.width; ++x) {
                const int maskScale = mask ? mask->GetScale() : 1;
                // Mask and picture may differ in scale: at picture scale 2 and mask scale 1, pixel
                // 5 looks at mask pixel 2. White in the mask gives 0, fully transparent; the rest
                // becomes opaque.
                const bool through = mask && (cover.Row(y * maskScale / scale)[x * maskScale / scale] & 1);
                to.Row(y)[x] = through ? 0 : to.Row(y)[x] | 0xFF000000;
            }
    picture->SetAlpha(true);

    auto icon = std::make_shared<CIcon>();
    icon->cursor = !info->fIcon;
    // The comparison is unsigned, so a negative value passed as a DWORD is huge and also ends at
    // the last pixel. Icons ignore these values and use their middle.
    const POINT hotSpot{static_cast<LONG>(std::min<DWORD>(info->xHotspot, width - 1)),
                        static_cast<LONG>(std::min<DWORD>(info->yHotspot, height - 1))};
    icon->pictures.push_back({picture, icon->cursor ? hotSpot : POINT{width / 2, height / 2}});
    return AddIcon(std::move(icon));
}

// On success the caller owns both new bitmaps and has to delete them. An icon without pictures
// fails.
BOOL GetIconInfo(HICON handle, ICONINFO* info) {
    const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle);
    const CIconPicture* picture = icon ? icon->Choose(icon->GetSize().cx) : nullptr;
    if (!picture || !info)
        return FALSE;
    const std::shared_ptr<CBitmap> colour = picture->bitmap->Copy();
    const std::shared_ptr<CBitmap> mask = CBitmap::CreateMono(colour->GetWidth(), colour->GetHeight());
    if (!colour || !mask)
        return FALSE;
    const CPixels from = colour->GetPixels(), to = mask->GetPixels();
    const int scale = colour->GetScale();
    // Each mask pixel stands for one logical pixel and is read from the top left device pixel of
    // its block. Opacity below 128 becomes white, which means transparent.
    for (int y = 0; y < to.height; ++y)
        for (int x = 0; x < to.width; ++x)
            to.Row(y)[x] = from.Row(y * scale)[x * scale] >> 24 < 128 ? 0xFFFFFFFF : 0xFF000000;
    *info = {!icon->cursor, static_cast<DWORD>(picture->hotSpot.x), static_cast<DWORD>(picture->hotSpot.y),
             static_cast<HBITMAP>(AddGdiObject(mask)), static_cast<HBITMAP>(AddGdiObject(colour))};
    return TRUE;
}

HICON CopyIcon(HICON handle) {
    const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle);
    if (!icon)
        return nullptr;
    // The bitmaps themselves are shared, which works because they are const. The stock mark is not
    // carried over.
    auto copy = std::make_shared<CIcon>();
    copy->pictures = icon->pictures;
    copy->wanted = icon->wanted;
    copy->systemCursor = icon->systemCursor;
    copy->cursor = icon->cursor;
    return AddIcon(std::move(copy));
}

BOOL DestroyIcon(HICON handle) {
    const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle);
    if (!icon)
        return FALSE;
    // A stock icon stays registered, yet the call reports success.
    if (!icon->stock)
        RemoveGdiObject(handle);
    return TRUE;
}

BOOL DestroyCursor(HCURSOR cursor) {
    return DestroyIcon(cursor);
}

BOOL DrawIcon(HDC dc, int x, int y, HICON icon) {
    return DrawIconEx(dc, x, y, icon, 0, 0, 0, nullptr, DI_NORMAL | DI_DEFAULTSIZE);
}

BOOL DrawIconEx(HDC dc, int x, int y, HICON handle, int width, int height, UINT, HBRUSH flickerFree,
                UINT flags) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle);
    if (!context || !icon || width < 0 || height < 0)
        return FALSE;
    const SIZE own = icon->GetSize();
    // Zero picks the icon's own side, whether or not DI_DEFAULTSIZE is set; each side is decided
    // alone.
    width = width ? width : own.cx;
    height = height ? height : own.cy;
    const RECT units{x, y, x + width, y + height}, rect = context->GetMapping().ToPixels(units);
    // The choice depends on device pixels: 32 units that map to 32 pixels at scale 2 ask for a
    // picture 64 wide.
    const CIconPicture* picture = icon->Choose((rect.right - rect.left) * context->GetScale());
    if (!picture)
        return FALSE;
    if (flickerFree)
        FillRect(dc, &units, flickerFree);
    // The background is painted by now, so without DI_IMAGE that is all that gets drawn.
    if (!(flags & DI_IMAGE))
        return TRUE;
    DrawPicture(*context, units, *picture->bitmap, 1);
    return TRUE;
}
