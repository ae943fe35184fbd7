/*
 * Turns GDI handles into shared objects through one table for the whole process, and creates,
 * describes and deletes pens, brushes and fonts. A creating call checks or corrects its input,
 * builds the object and hands it to AddGdiObject, which returns the handle. Lookups return shared
 * pointers, so an object in use outlives the removal of its handle. Stock objects are made
 * together when one is first asked for, and carry a mark that makes DeleteObject leave them alone.
 */
#include "platform/gdi/Objects.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <iterator>

#include "platform/gdi/Bitmap.h"
#include "platform/kernel/HandleTable.h"

namespace {

CHandleTable<CGdiObject, 3>& GetTable() {
    static auto* table = new CHandleTable<CGdiObject, 3>;  // outlives the last window of every thread
    return *table;
}

// The mark is set before the object gets a handle, so nobody can find it unmarked and delete it.
template <class T>
HGDIOBJ AddStock(std::shared_ptr<T> object) {
    object->stock = true;
    return AddGdiObject(std::move(object));
}

HGDIOBJ AddStockFont(LONG height, LONG weight, const wchar_t* face, BYTE pitch) {
    LOGFONTW font{};
    // A negative height asks for the height of the letters themselves, without the leading that a
    // positive one includes.
    font.lfHeight = height;
    font.lfWeight = weight;
    font.lfCharSet = DEFAULT_CHARSET;
    font.lfPitchAndFamily = pitch;
    std::wcsncpy(font.lfFaceName, face, LF_FACESIZE - 1);
    return AddStock(std::make_shared<CFont>(font));
}

// Numbers that are not filled in, 9 and 15, stay null, and GetStockObject answers null for them.
std::array<HGDIOBJ, 20> MakeStockObjects() {
    std::array<HGDIOBJ, 20> stock{};
    const auto brush = [](COLORREF colour) { return AddStock(std::make_shared<CBrush>(BS_SOLID, colour)); };
    stock[WHITE_BRUSH] = brush(RGB(255, 255, 255));
    stock[LTGRAY_BRUSH] = brush(RGB(192, 192, 192));
    stock[GRAY_BRUSH] = brush(RGB(128, 128, 128));
    stock[DKGRAY_BRUSH] = brush(RGB(64, 64, 64));
    stock[BLACK_BRUSH] = brush(RGB(0, 0, 0));
    stock[NULL_BRUSH] = AddStock(std::make_shared<CBrush>(BS_NULL, 0));
    stock[WHITE_PEN] = AddStock(std::make_shared<CPen>(PS_SOLID, 0, RGB(255, 255, 255)));
    stock[BLACK_PEN] = AddStock(std::make_shared<CPen>(PS_SOLID, 0, RGB(0, 0, 0)));
    stock[NULL_PEN] = AddStock(std::make_shared<CPen>(PS_NULL, 0, 0));
    auto contextBrush = std::make_shared<CBrush>(BS_SOLID, RGB(255, 255, 255));
    // Marks the brush as one that takes its colour from the device context; the white given here
    // is only the colour it starts with. The pen below works alike.
    contextBrush->followsContext = true;
    stock[DC_BRUSH] = AddStock(std::move(contextBrush));
    auto contextPen = std::make_shared<CPen>(PS_SOLID, 0, RGB(0, 0, 0));
    contextPen->followsContext = true;
    stock[DC_PEN] = AddStock(std::move(contextPen));

    const HGDIOBJ text = AddStockFont(-11, FW_NORMAL, L"DejaVu Sans", VARIABLE_PITCH | FF_SWISS);
    const HGDIOBJ fixed = AddStockFont(-11, FW_NORMAL, L"DejaVu Sans Mono", FIXED_PITCH | FF_MODERN);
    // Several numbers share one handle, so comparing the handles of SYSTEM_FONT and
    // DEFAULT_GUI_FONT finds them equal.
    for (const int index : {ANSI_VAR_FONT, SYSTEM_FONT, DEVICE_DEFAULT_FONT, DEFAULT_GUI_FONT})
        stock[index] = text;
    for (const int index : {OEM_FIXED_FONT, ANSI_FIXED_FONT, SYSTEM_FIXED_FONT})
        stock[index] = fixed;
    return stock;
}

// Atomic because fonts may be made in several threads at once; the first one gets 1.
std::atomic<uint32_t> lastFontId{0};

// Copies as much as the caller's buffer holds of a whole structure, or answers its size.
template <class T>
int GiveOut(const T& value, int size, void* buffer) {
    if (!buffer)
        return sizeof(T);
    // Nothing is copied in part: a buffer that is one byte short gets 0. The cast keeps the
    // comparison signed, as a size of -1 would otherwise count as huge.
    if (size < static_cast<int>(sizeof(T)))
        return 0;
    std::memcpy(buffer, &value, sizeof(T));
    return sizeof(T);
}

}  // namespace

CFont::CFont(const LOGFONTW& font) : CGdiObject(kKind), log(font), id(++lastFontId) {}

HGDIOBJ AddGdiObject(std::shared_ptr<CGdiObject> object) {
    return object ? reinterpret_cast<HGDIOBJ>(GetTable().Add(std::move(object))) : nullptr;
}

// The caller shares ownership: as long as it keeps the pointer, the object stays alive even if its
// handle is removed meanwhile.
std::shared_ptr<CGdiObject> FindGdiObject(const void* handle) {
    return GetTable().Find(reinterpret_cast<uintptr_t>(handle));
}

std::shared_ptr<CGdiObject> RemoveGdiObject(const void* handle) {
    return GetTable().Remove(reinterpret_cast<uintptr_t>(handle));
}

size_t CountGdiObjects() {
    return GetTable().GetCount();
}

// Windows lets callers pass a system colour number plus one in place of a brush. So 6 means colour
// 5 and becomes GetSysColorBrush(5); the one is added so that colour 0 differs from a null brush.
std::shared_ptr<const CBrush> FindBrush(HBRUSH brush) {
    const auto value = reinterpret_cast<uintptr_t>(brush);
    return FindGdi<CBrush>(value > 0 && value < 0x100 ? GetSysColorBrush(static_cast<int>(value) - 1)
                                                      : brush);
}

HGDIOBJ GetStockObject(int index) {
    // Filled by the first call; the language makes other threads wait until that is done.
    static const std::array<HGDIOBJ, 20> stock = MakeStockObjects();
    return index >= 0 && index < static_cast<int>(stock.size()) ? stock[index] : nullptr;
}

BOOL DeleteObject(HGDIOBJ object) {
    const std::shared_ptr<CGdiObject> found = FindGdiObject(object);
    // All others have calls of their own that end them.
    if (!found || found->kind > CGdiObject::EKind::Region)
        return FALSE;
    // Stock objects are shared by the whole program, so deleting one reports success and changes
    // nothing.
    if (!found->stock)
        RemoveGdiObject(object);
    return TRUE;
}

// The kind tells which class the object has, and this is what makes the casts below valid. A null
// buffer asks only for the size of the structure.
int GetObjectW(HGDIOBJ object, int size, void* buffer) {
    const std::shared_ptr<CGdiObject> found = FindGdiObject(object);
    if (!found)
        return 0;
    switch (found->kind) {
        case CGdiObject::EKind::Pen: {
            const auto& pen = static_cast<const CPen&>(*found);
            return GiveOut(LOGPEN{static_cast<UINT>(pen.style), {pen.width, 0}, pen.colour}, size, buffer);
        }
        case CGdiObject::EKind::Brush: {
            const auto& brush = static_cast<const CBrush&>(*found);
            return GiveOut(LOGBRUSH{brush.style, brush.GetColour(), static_cast<ULONG_PTR>(brush.hatch)},
                           size, buffer);
        }
        case CGdiObject::EKind::Font:
            return GiveOut(static_cast<const CFont&>(*found).log, size, buffer);
        case CGdiObject::EKind::Bitmap: {
            const DIBSECTION section = static_cast<const CBitmap&>(*found).Describe();
            // The longer DIBSECTION is given only for bitmaps with bits at hand and to a buffer
            // that holds it whole. Everyone else gets the BITMAP at its start, and a null buffer
            // is told the size of that one.
            if (section.dsBm.bmBits && buffer && size >= static_cast<int>(sizeof(DIBSECTION)))
                return GiveOut(section, size, buffer);
            return GiveOut(section.dsBm, size, buffer);
        }
        default:
            return 0;
    }
}

// Corrects instead of refusing: an unknown style becomes solid, a width of -3 becomes 0, and the
// top byte of the colour is dropped.
HPEN CreatePen(int style, int width, COLORREF colour) {
    return static_cast<HPEN>(
        AddGdiObject(std::make_shared<CPen>(style >= PS_SOLID && style <= PS_INSIDEFRAME ? style : PS_SOLID,
                                            std::max(width, 0), colour & 0xFFFFFF)));
}

HPEN CreatePenIndirect(const LOGPEN* pen) {
    return pen ? CreatePen(static_cast<int>(pen->lopnStyle), pen->lopnWidth.x, pen->lopnColor) : nullptr;
}

HBRUSH CreateSolidBrush(COLORREF colour) {
    return static_cast<HBRUSH>(AddGdiObject(std::make_shared<CBrush>(BS_SOLID, colour & 0xFFFFFF)));
}

HBRUSH CreateHatchBrush(int hatch, COLORREF colour) {
    // Unlike a pen's style, an unknown hatch is refused with null.
    if (hatch < HS_HORIZONTAL || hatch > HS_DIAGCROSS)
        return nullptr;
    auto brush = std::make_shared<CBrush>(BS_HATCHED, colour & 0xFFFFFF);
    brush->hatch = hatch;
    return static_cast<HBRUSH>(AddGdiObject(std::move(brush)));
}

HBRUSH CreatePatternBrush(HBITMAP bitmap) {
    const std::shared_ptr<CBitmap> pattern = FindGdi<CBitmap>(bitmap);
    if (!pattern)
        return nullptr;
    auto brush = std::make_shared<CBrush>(BS_PATTERN, 0);
    // The brush keeps what Copy returns and not the caller's bitmap, whose handle may be deleted
    // right afterwards. If the copy fails, no handle is made.
    brush->pattern = pattern->Copy();
    return brush->pattern ? static_cast<HBRUSH>(AddGdiObject(std::move(brush))) : nullptr;
}

HBRUSH CreateBrushIndirect(const LOGBRUSH* brush) {
    if (!brush)
        return nullptr;
    // lbHatch changes its meaning with the style: a hatch number for BS_HATCHED, a bitmap handle
    // for BS_PATTERN, unused for the others.
    switch (brush->lbStyle) {
        case BS_SOLID:
            return CreateSolidBrush(brush->lbColor);
        case BS_NULL:
            // A new object rather than the stock one, so the caller can delete it like any other
            // brush.
            return static_cast<HBRUSH>(AddGdiObject(std::make_shared<CBrush>(BS_NULL, 0)));
        case BS_HATCHED:
            return CreateHatchBrush(static_cast<int>(brush->lbHatch), brush->lbColor);
        case BS_PATTERN:
            return CreatePatternBrush(reinterpret_cast<HBITMAP>(brush->lbHatch));
        default:
            return nullptr;
    }
}

HFONT CreateFontIndirectW(const LOGFONTW* font) {
    if (!font)
        return nullptr;
    LOGFONTW copy = *font;
    // The caller's name may fill the whole array without a final 0, so one is set in the copy and
    // the caller's structure stays untouched.
    copy.lfFaceName[LF_FACESIZE - 1] = 0;
    return static_cast<HFONT>(AddGdiObject(std::make_shared<CFont>(copy)));
}

HFONT CreateFontW(int height, int width, int escapement, int orientation, int weight, DWORD italic,
                  DWORD underline, DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision,
                  DWORD quality, DWORD pitchAndFamily, LPCWSTR face) {
    // The three switches are compared with 0 before they are narrowed, as a plain cast to BYTE
    // would turn 0x100 into 0.
    LOGFONTW font{height,
                  width,
                  escapement,
                  orientation,
                  weight,
                  static_cast<BYTE>(italic != 0),
                  static_cast<BYTE>(underline != 0),
                  static_cast<BYTE>(strikeOut != 0),
                  static_cast<BYTE>(charSet),
                  static_cast<BYTE>(outPrecision),
                  static_cast<BYTE>(clipPrecision),
                  static_cast<BYTE>(quality),
                  static_cast<BYTE>(pitchAndFamily),
                  {}};
    // A null face leaves the name empty. At most LF_FACESIZE - 1 units are copied, so the final 0
    // from the initialisation remains.
    if (face)
        std::wcsncpy(font.lfFaceName, face, LF_FACESIZE - 1);
    return CreateFontIndirectW(&font);
}
