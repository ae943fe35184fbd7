// Pictures of the resources, and the system's own icons and cursors.
#include <algorithm>
#include <iterator>
#include <map>
#include <mutex>

#include "platform/display/Display.h"
#include "platform/gdi/Icon.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Png.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"

namespace {

// The result has no pictures, only its number. The range runs from IDC_ARROW to IDC_HELP; numbers
// between them that have no constant pass as well.
std::shared_ptr<CIcon> MakeSystemCursor(unsigned id) {
    if (id < 0x7F00 || id > 0x7F8B)
        return nullptr;
    auto icon = std::make_shared<CIcon>();
    icon->cursor = true;
    icon->systemCursor = id;
    return icon;
}

// Decoding stops at the first image that fails, because a cursor's scale is counted from the
// pictures already taken: going on would give the later images too small a scale. What was decoded
// before that is kept, and null comes back only when there is none.
std::shared_ptr<CIcon> LoadIconPictures(HINSTANCE module, LPCWSTR name, bool cursor) {
    CPictureTemplate stored;
    if (!ReadPicture(module, name, cursor ? RT_CURSOR : RT_ICON, &stored))
        return nullptr;
    auto icon = std::make_shared<CIcon>();
    icon->cursor = cursor;
    for (const std::string& image : stored.images) {
        // A cursor has one size, at several scales; an icon is chosen by its pixels.
        const std::shared_ptr<CBitmap> bitmap =
            DecodePng(image, cursor ? static_cast<int>(icon->pictures.size()) + 1 : 1);
        if (!bitmap)
            break;
        // These are the last column and row, so the hot spot stays inside the picture. With a
        // width of 32, a stored hotX of 40 becomes 31; an icon takes its middle, 15.
        const int right = bitmap->GetWidth() - 1, bottom = bitmap->GetHeight() - 1;
        const POINT hotSpot =
            cursor ? POINT{std::clamp(stored.hotX, 0, right), std::clamp(stored.hotY, 0, bottom)}
                   : POINT{right / 2, bottom / 2};
        icon->pictures.push_back({bitmap, hotSpot});
    }
    return icon->pictures.empty() ? nullptr : icon;
}

// The one that fits the display's scale best.
std::shared_ptr<CBitmap> LoadBitmapPicture(HINSTANCE module, LPCWSTR name) {
    CPictureTemplate stored;
    if (!ReadPicture(module, name, RT_BITMAP, &stored))
        return nullptr;
    // Images are stored by rising scale, starting at 1. A display scale of 3 with two images tries
    // images[1] at scale 2, then images[0] at scale 1.
    for (int scale = std::min(GetDisplayScale(), static_cast<int>(stored.images.size())); scale > 0; --scale)
        if (const std::shared_ptr<CBitmap> bitmap = DecodePng(stored.images[scale - 1], scale))
            return bitmap;
    return nullptr;
}

// Only pixels that match in all four bytes change, opacity included. The old colour is passed by
// value because a caller hands in the first pixel, which the replacement itself overwrites.
void ReplaceColour(const CPixels& pixels, uint32_t from, COLORREF to) {
    for (int y = 0; y < pixels.height; ++y)
        std::replace(pixels.Row(y), pixels.Row(y) + pixels.width, from, ToPixel(to));
}

void FitToColours(const CBitmap& bitmap, UINT flags) {
    const CPixels pixels = bitmap.GetPixels();
    if (flags & LR_LOADMAP3DCOLORS) {
        ReplaceColour(pixels, 0xFF808080, GetSysColor(COLOR_3DSHADOW));
        ReplaceColour(pixels, 0xFFC0C0C0, GetSysColor(COLOR_3DFACE));
        ReplaceColour(pixels, 0xFFDFDFDF, GetSysColor(COLOR_3DLIGHT));
    }
    // The first pixel is read after the greys have been mapped. With both flags, a first pixel of
    // 0xFFC0C0C0 has already become COLOR_3DFACE, and it is that colour which then turns into
    // COLOR_WINDOW.
    if ((flags & LR_LOADTRANSPARENT) && pixels.Row(0)[0] >> 24 == 0xFF)  // else it has an opacity of its own
        ReplaceColour(pixels, pixels.Row(0)[0], GetSysColor(COLOR_WINDOW));
}

// The one handle of an icon or a cursor that is shared by all who ask for it.
HICON LoadShared(HINSTANCE module, LPCWSTR name, bool cursor) {
    static std::mutex lock;
    // Allocated and never deleted, so the map stays usable while static objects are destroyed at
    // exit. Its key holds the number in the name, which is why string names are turned away below.
    static auto* shared = new std::map<std::tuple<HINSTANCE, uintptr_t, bool>, HICON>;
    if (!IS_INTRESOURCE(name))
        return nullptr;
    // Held during loading too, so that two threads asking for the same name at once cannot create
    // two handles.
    const std::lock_guard guard(lock);
    // The lookup inserts a null handle for a new key. When loading fails the null stays, and the
    // next call tries again.
    HICON& handle = (*shared)[{module, reinterpret_cast<uintptr_t>(name), cursor}];
    if (!handle) {
        handle = static_cast<HICON>(LoadImageW(module, name, cursor ? IMAGE_CURSOR : IMAGE_ICON, 0, 0, 0));
        if (const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle))
            icon->stock = true;
    }
    return handle;
}

// A bitmap in another size, or the same one again.
HBITMAP Resize(HBITMAP handle, int width, int height) {
    const std::shared_ptr<CBitmap> bitmap = FindGdi<CBitmap>(handle);
    if (!bitmap)
        return nullptr;
    // Each side is settled alone and proportions are not kept: a bitmap of 40 x 20 asked for 80 x
    // 0 becomes 80 x 20.
    width = width > 0 ? width : bitmap->GetWidth();
    height = height > 0 ? height : bitmap->GetHeight();
    if (width == bitmap->GetWidth() && height == bitmap->GetHeight())
        return static_cast<HBITMAP>(AddGdiObject(bitmap->Copy()));
    const std::shared_ptr<CBitmap> resized = CBitmap::Create(width, height, bitmap->GetScale());
    if (!resized)
        return nullptr;
    const CPixels pixels = resized->GetPixels();
    resized->SetAlpha(bitmap->HasAlpha());
    // AlphaBlend mixes with what is already in the target, so a picture with opacity must start on
    // fully transparent pixels.
    if (bitmap->HasAlpha())
        std::fill_n(pixels.data, size_t(pixels.width) * pixels.height, 0);
    const auto result = static_cast<HBITMAP>(AddGdiObject(resized));
    const HDC to = CreateCompatibleDC(nullptr), from = CreateCompatibleDC(nullptr);
    SelectObject(to, result);
    SelectObject(from, handle);
    AlphaBlend(to, 0, 0, width, height, from, 0, 0, bitmap->GetWidth(), bitmap->GetHeight(),
               {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
    DeleteDC(to);
    DeleteDC(from);
    return result;
}

}  // namespace

HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT flags) {
    if (type == IMAGE_BITMAP) {
        const std::shared_ptr<CBitmap> bitmap = LoadBitmapPicture(module, name);
        if (!bitmap)
            return nullptr;
        // Colours are replaced before any resizing, since they are matched exactly and scaling may
        // blend neighbouring pixels into other values.
        FitToColours(*bitmap, flags);
        const auto handle = static_cast<HBITMAP>(AddGdiObject(bitmap));
        if (width <= 0 && height <= 0)
            return handle;
        // Resize makes a second bitmap, so the first is deleted whether or not that worked. The
        // caller gets one handle to own, or null.
        const HBITMAP resized = Resize(handle, width, height);
        DeleteObject(handle);
        return resized;
    }
    // Every type other than IMAGE_BITMAP and IMAGE_CURSOR is treated as an icon.
    const bool cursor = type == IMAGE_CURSOR;
    std::shared_ptr<CIcon> icon;
    if (module)
        icon = LoadIconPictures(module, name, cursor);
    else if (IS_INTRESOURCE(name))
        icon = (cursor ? MakeSystemCursor
                       : MakeSystemIcon)(static_cast<unsigned>(reinterpret_cast<uintptr_t>(name)));
    constexpr SIZE kDefaultSize{32, 32};
    // A size counts only when both sides are given: 16 x 0 is ignored, and with LR_DEFAULTSIZE the
    // result is then 32 x 32. The pictures are not scaled here; the size is only noted in the
    // object.
    if (icon && width > 0 && height > 0)
        icon->wanted = {width, height};
    else if (icon && (flags & LR_DEFAULTSIZE))
        icon->wanted = kDefaultSize;
    return AddIcon(icon);
}

HBITMAP LoadBitmapW(HINSTANCE module, LPCWSTR name) {
    return static_cast<HBITMAP>(LoadImageW(module, name, IMAGE_BITMAP, 0, 0, 0));
}

HICON LoadIconW(HINSTANCE module, LPCWSTR name) {
    return LoadShared(module, name, false);
}

HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name) {
    return LoadShared(module, name, true);
}

HANDLE CopyImage(HANDLE image, UINT type, int width, int height, UINT flags) {
    HANDLE copy = nullptr;
    if (type == IMAGE_BITMAP) {
        copy = Resize(static_cast<HBITMAP>(image), width, height);
    } else {
        const HICON icon = CopyIcon(static_cast<HICON>(image));
        const std::shared_ptr<CIcon> object = FindGdi<CIcon>(icon);
        // The size is set on the object behind the new handle, and only when both sides are
        // positive; otherwise the copy is left as CopyIcon made it.
        if (object && width > 0 && height > 0)
            object->wanted = {width, height};
        copy = icon;
    }
    // The original goes only after a successful copy. On failure it still belongs to the caller.
    if (copy && (flags & LR_COPYDELETEORG))
        type == IMAGE_BITMAP ? DeleteObject(image) : DestroyIcon(static_cast<HICON>(image));
    return copy;
}
