/*
 * Keeps lists of equally sized pictures and draws them by index. Bitmaps come in as strips: a
 * private copy gets its opacity, masked pixels are cleared, and the result is cut into one bitmap
 * per index. Icons are instead drawn into a fresh bitmap of the list's size. Stored bitmaps are
 * replaced but not altered, so duplicates of a list and icons made from it can share them, and
 * drawing effects work on copies. Pixels are premultiplied, which the masking and blending code
 * relies on.
 */
#include "platform/gdi/ImageList.h"

#include <algorithm>
#include <vector>

#include "platform/display/Display.h"
#include "platform/gdi/Blit.h"
#include "platform/gdi/Icon.h"

namespace {

// Bounds each side of a list's images, in logical pixels, and with it the memory for one: 4096 by
// 4096 at 4 bytes a pixel is 64 MiB at scale 1.
constexpr int kLargestSide = 4096;

// An entry of images can be null when its bitmap could not be made, so code that uses an entry
// tests it as well as the index.
class CImageList : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::ImageList;
    CImageList(int imageWidth, int imageHeight, UINT listFlags)
        : CGdiObject(kKind), width(imageWidth), height(imageHeight), flags(listFlags) {}

    // Above zero, as ImageList_Create refuses anything else; AddStrip divides by the width.
    const int width, height;  // in logical pixels
    const UINT flags;
    // CLR_NONE means that nothing is painted behind the images.
    COLORREF background = CLR_NONE;
    std::vector<std::shared_ptr<const CBitmap>> images;  // with opacity
};

std::shared_ptr<CImageList> FindList(HIMAGELIST list) {
    return FindGdi<CImageList>(list);
}

// Makes pixels transparent where a mask is white or where they have a colour.
void Mask(const CPixels& pixels, const CBitmap* mask, int scale) {
    // The caller makes sure that mask is not null. The scales may differ: at strip scale 2 and
    // mask scale 1, pixel 5 looks at mask pixel 2. Pixels beyond the edge of a smaller mask are
    // kept.
    const CPixels cover = mask->GetPixels();
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const int column = x * mask->GetScale() / scale, row = y * mask->GetScale() / scale;
            if (column < cover.width && row < cover.height && (cover.Row(row)[column] & 1))
                pixels.Row(y)[x] = 0;
        }
}
// The top byte of colour is ignored. Only fully opaque pixels can match, because premultiplying
// has changed the colour values of the others.
void Mask(const CPixels& pixels, uint32_t colour) {
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            if (((pixels.Row(y)[x] ^ colour) & 0xFFFFFF) == 0 && pixels.Row(y)[x] >> 24 == 0xFF)
                pixels.Row(y)[x] = 0;
}

// A strip as this list keeps it: with opacity, and a copy.
std::shared_ptr<CBitmap> TakeStrip(HBITMAP handle) {
    const std::shared_ptr<CBitmap> strip = FindGdi<CBitmap>(handle);
    const std::shared_ptr<CBitmap> copy = strip ? strip->Copy() : nullptr;
    if (!copy)
        return nullptr;
    const CPixels pixels = copy->GetPixels();
    // Without opacity the top byte means nothing, so it is set to opaque first; left at 0, the
    // pixels would count as transparent.
    if (!copy->HasAlpha())
        for (int y = 0; y < pixels.height; ++y)
            std::for_each(pixels.Row(y), pixels.Row(y) + pixels.width, [](uint32_t& p) { p |= 0xFF000000; });
    NormaliseAlpha(pixels);
    copy->SetAlpha(true);
    return copy;
}

// The index must be below the number of whole images in the strip, since columns are not checked
// here. The image takes over the strip's scale: with a list width of 16 at scale 2, image 3 starts
// at pixel 96.
std::shared_ptr<const CBitmap> Cut(const CBitmap& strip, int index, const CImageList& list) {
    const int scale = strip.GetScale();
    const std::shared_ptr<CBitmap> image = CBitmap::Create(list.width, list.height, scale);
    if (!image)
        return nullptr;
    const CPixels from = strip.GetPixels(), to = image->GetPixels();
    // If the strip is lower than the list's images, the rows below it stay transparent; if it is
    // higher, the surplus is cut off.
    std::fill_n(to.data, size_t(to.width) * to.height, 0);
    for (int y = 0; y < std::min(to.height, from.height); ++y)
        std::copy_n(from.Row(y) + index * to.width, to.width, to.Row(y));
    image->SetAlpha(true);
    return image;
}

// Only whole images count: a strip 70 wide gives four images of 16, and the last 6 columns are
// dropped. The result is the index of the first new image, or -1 if the strip is narrower than
// one. An image that could not be made still takes up its index, as null.
int AddStrip(CImageList& list, const CBitmap& strip) {
    const int first = static_cast<int>(list.images.size()), count = strip.GetWidth() / list.width;
    for (int i = 0; i < count; ++i)
        list.images.push_back(Cut(strip, i, list));
    return count ? first : -1;
}

// Opacity stays as it is. The other colour is first scaled by the pixel's alpha, so that the
// result remains premultiplied. For an opaque pixel with a channel of 200, another colour of 100
// and part 64: (200 * 192 + 100 * 64) / 256 = 175.
void Blend(const CPixels& pixels, COLORREF colour, uint32_t part) {  // of 256
    const uint32_t other = ToPixel(colour);
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            uint32_t& pixel = pixels.Row(y)[x];
            const uint32_t alpha = pixel >> 24;
            uint32_t mixed = alpha << 24;
            for (const int shift : {0, 8, 16})
                mixed |=
                    ((pixel >> shift & 0xFF) * (256 - part) + (other >> shift & 0xFF) * alpha / 255 * part) /
                        256
                    << shift;
            pixel = mixed;
        }
}

bool DrawImage(HDC dc, const CBitmap& image, const RECT& units, double opacity) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (context)
        DrawPicture(*context, units, image, opacity);
    return context != nullptr;
}

}  // namespace

// The list starts empty whatever initial says; a negative value is refused.
HIMAGELIST ImageList_Create(int width, int height, UINT flags, int initial, int) {
    if (width <= 0 || height <= 0 || width > kLargestSide || height > kLargestSide || initial < 0)
        return nullptr;
    return static_cast<HIMAGELIST>(AddGdiObject(std::make_shared<CImageList>(width, height, flags)));
}

// The lookup comes first, so a handle that is no image list fails before anything is removed.
BOOL ImageList_Destroy(HIMAGELIST list) {
    return FindList(list) && RemoveGdiObject(list);
}

HIMAGELIST ImageList_Duplicate(HIMAGELIST list) {
    const std::shared_ptr<CImageList> from = FindList(list);
    if (!from)
        return nullptr;
    // The copy has its own vector, so adding or removing images in one list leaves the other as it
    // was.
    auto copy = std::make_shared<CImageList>(from->width, from->height, from->flags);
    copy->background = from->background;
    copy->images = from->images;  // these never change
    return static_cast<HIMAGELIST>(AddGdiObject(std::move(copy)));
}

int ImageList_GetImageCount(HIMAGELIST list) {
    const std::shared_ptr<CImageList> found = FindList(list);
    return found ? static_cast<int>(found->images.size()) : 0;
}

BOOL ImageList_GetIconSize(HIMAGELIST list, int* width, int* height) {
    const std::shared_ptr<CImageList> found = FindList(list);
    if (!found || !width || !height)
        return FALSE;
    *width = found->width;
    *height = found->height;
    return TRUE;
}

int ImageList_Add(HIMAGELIST handle, HBITMAP strip, HBITMAP mask) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    // A null mask is allowed, but a mask handle that finds no bitmap makes the call fail.
    // TakeStrip returns a copy, so masking does not touch the caller's strip.
    const std::shared_ptr<CBitmap> images = TakeStrip(strip), cover = FindGdi<CBitmap>(mask);
    if (!list || !images || (mask && !cover))
        return -1;
    if (cover)
        Mask(images->GetPixels(), cover.get(), images->GetScale());
    return AddStrip(*list, *images);
}

int ImageList_AddMasked(HIMAGELIST handle, HBITMAP strip, COLORREF mask) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    const std::shared_ptr<CBitmap> images = TakeStrip(strip);
    if (!list || !images)
        return -1;
    const CPixels pixels = images->GetPixels();
    // CLR_NONE masks nothing, and CLR_DEFAULT takes the top left pixel as the transparent colour.
    if (mask != CLR_NONE)
        Mask(pixels, mask == CLR_DEFAULT ? pixels.Row(0)[0] : ToPixel(mask));
    return AddStrip(*list, *images);
}

// Index -1 appends; any other index must already exist. The icon is drawn at the display's scale,
// so it can use a picture with more pixels than the logical size.
int ImageList_ReplaceIcon(HIMAGELIST handle, int index, HICON icon) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    if (!list || !FindGdi<CIcon>(icon) || index < -1 || index >= static_cast<int>(list->images.size()))
        return -1;
    const std::shared_ptr<CBitmap> image = CBitmap::Create(list->width, list->height, GetDisplayScale());
    if (!image)
        return -1;
    const CPixels pixels = image->GetPixels();
    // DrawIconEx paints over what is there, so the bitmap has to start out transparent.
    std::fill_n(pixels.data, size_t(pixels.width) * pixels.height, 0);
    image->SetAlpha(true);
    const HGDIOBJ bitmap = AddGdiObject(image);
    const HDC dc = CreateCompatibleDC(nullptr);
    SelectObject(dc, bitmap);
    const BOOL drawn = DrawIconEx(dc, 0, 0, icon, list->width, list->height, 0, nullptr, DI_NORMAL);
    // The context goes first, as a bitmap cannot be deleted while it is selected into one. The
    // pixels outlive the handle because image still holds them.
    DeleteDC(dc);
    DeleteObject(bitmap);
    if (!drawn)
        return -1;
    if (index >= 0) {
        list->images[index] = image;
        return index;
    }
    list->images.push_back(image);
    return static_cast<int>(list->images.size()) - 1;
}

BOOL ImageList_Replace(HIMAGELIST handle, int index, HBITMAP image, HBITMAP mask) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    // Counted before ImageList_Add, which appends. With 5 images and index 2, the new one lands at
    // 5, moves to 2, and the resize cuts the list back to 5, along with further images from a wide
    // strip. The index is tested first, so a bad one adds nothing.
    const int count = ImageList_GetImageCount(handle);
    if (!list || index < 0 || index >= count || ImageList_Add(handle, image, mask) < 0)
        return FALSE;
    list->images[index] = list->images[count];
    list->images.resize(count);
    return TRUE;
}

BOOL ImageList_Remove(HIMAGELIST handle, int index) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    if (!list || index < -1 || index >= static_cast<int>(list->images.size()))
        return FALSE;
    // Index -1 empties the list. Otherwise later images move down: after removing 1, the former 2
    // is 1.
    if (index < 0)
        list->images.clear();
    else
        list->images.erase(list->images.begin() + index);
    return TRUE;
}

HIMAGELIST ImageList_LoadImageW(HINSTANCE module, LPCWSTR name, int width, int, COLORREF mask, UINT type,
                                UINT flags) {
    const auto strip = type == IMAGE_BITMAP
                           ? static_cast<HBITMAP>(LoadImageW(module, name, IMAGE_BITMAP, 0, 0, flags))
                           : nullptr;
    BITMAP size;
    // For types other than IMAGE_BITMAP, or when loading fails, strip is null and GetObjectW
    // returns 0.
    if (!GetObjectW(strip, sizeof size, &size))
        return nullptr;
    // Without a width the images are square: a strip of 96 by 16 makes six of 16 by 16.
    const HIMAGELIST list =
        ImageList_Create(width > 0 ? width : size.bmHeight, size.bmHeight, ILC_COLOR32 | ILC_MASK, 0, 0);
    ImageList_AddMasked(list, strip, mask);
    // The list keeps copies, so the strip can go, even if no list could be made.
    DeleteObject(strip);
    return list;
}

BOOL ImageList_Draw(HIMAGELIST list, int index, HDC dc, int x, int y, UINT style) {
    return ImageList_DrawEx(list, index, dc, x, y, 0, 0, CLR_DEFAULT, CLR_DEFAULT, style);
}

BOOL ImageList_DrawEx(HIMAGELIST handle, int index, HDC dc, int x, int y, int width, int height,
                      COLORREF background, COLORREF foreground, UINT style) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    if (!list || index < 0 || index >= static_cast<int>(list->images.size()) || !list->images[index])
        return FALSE;
    const RECT rect{x, y, x + (width > 0 ? width : list->width), y + (height > 0 ? height : list->height)};
    if (background == CLR_DEFAULT)
        background = list->background;
    // By now CLR_DEFAULT has become the list's own colour. ILD_TRANSPARENT prevents the filling
    // even if a colour is set.
    if (background != CLR_NONE && !(style & ILD_TRANSPARENT)) {
        const HBRUSH brush = CreateSolidBrush(background);
        FillRect(dc, &rect, brush);
        DeleteObject(brush);
    }
    const CBitmap& image = *list->images[index];
    // With CLR_NONE there is no colour to mix in, so a blended style draws the image at 0.6
    // opacity instead.
    if (!(style & (ILD_BLEND25 | ILD_BLEND50)) || foreground == CLR_NONE)
        return DrawImage(dc, image, rect, style & (ILD_BLEND25 | ILD_BLEND50) ? 0.6 : 1);
    const std::shared_ptr<CBitmap> mixed = image.Copy();
    if (!mixed)
        return FALSE;
    // Parts are of 256, so 128 is half and 64 a quarter; ILD_BLEND50 wins if both styles are set.
    Blend(mixed->GetPixels(), foreground == CLR_DEFAULT ? GetSysColor(COLOR_HIGHLIGHT) : foreground,
          style & ILD_BLEND50 ? 128 : 64);
    return DrawImage(dc, *mixed, rect, 1);
}

BOOL ImageList_DrawDisabled(HIMAGELIST handle, int index, HDC dc, int x, int y) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    if (!list || index < 0 || index >= static_cast<int>(list->images.size()) || !list->images[index])
        return FALSE;
    const std::shared_ptr<CBitmap> grey = list->images[index]->Copy();
    if (!grey)
        return FALSE;
    const CPixels pixels = grey->GetPixels();
    for (int row = 0; row < pixels.height; ++row)
        for (int column = 0; column < pixels.width; ++column) {
            uint32_t& pixel = pixels.Row(row)[column];
            // The weights add up to 256, so white stays 255, while pure red becomes 255 * 77 >> 8
            // = 76. A weighted mean of premultiplied channels does not exceed the alpha, so the
            // grey remains premultiplied.
            const uint32_t light =
                ((pixel >> 16 & 0xFF) * 77 + (pixel >> 8 & 0xFF) * 151 + (pixel & 0xFF) * 28) >> 8;
            pixel = (pixel & 0xFF000000) | light * 0x010101;
        }
    return DrawImage(dc, *grey, {x, y, x + list->width, y + list->height}, 0.35);
}

// Returns the previous colour. CLR_NONE can mean an unknown list or one that had no background.
COLORREF ImageList_SetBkColor(HIMAGELIST handle, COLORREF colour) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    return list ? std::exchange(list->background, colour) : CLR_NONE;
}

COLORREF ImageList_GetBkColor(HIMAGELIST handle) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    return list ? list->background : CLR_NONE;
}

HICON ImageList_GetIcon(HIMAGELIST handle, int index, UINT) {
    const std::shared_ptr<CImageList> list = FindList(handle);
    if (!list || index < 0 || index >= static_cast<int>(list->images.size()) || !list->images[index])
        return nullptr;
    auto icon = std::make_shared<CIcon>();
    // The icon shares the bitmap and so outlives the list. Its wanted size stays 0, which makes
    // GetSize use the picture's.
    icon->pictures.push_back({list->images[index], {list->width / 2, list->height / 2}});
    return AddIcon(std::move(icon));
}
