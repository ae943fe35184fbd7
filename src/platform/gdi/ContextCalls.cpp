// The calls that make, change and ask device contexts.
#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/PixelContext.h"

namespace {

// Changes a value of the state; answers the one before, or the failure value for a dead context.
template <class T>
T Exchange(HDC dc, T CDrawingState::*member, T value, T failure) {
    // Holding the shared pointer keeps the context alive until the call ends, even if its handle
    // is removed meanwhile.
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    // T is deduced from the member, the value and the failure value alike, so all three must have
    // exactly the same type or the call does not compile.
    return context ? std::exchange(context->state.*member, value) : failure;
}
// Reads a value of the state without changing it. The failure value should be one that the field
// cannot hold, or a dead context looks like a live one.
template <class T>
T Ask(HDC dc, T CDrawingState::*member, T failure) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    return context ? context->state.*member : failure;
}
// For values too large to be the answer itself. A null previous is allowed and only means that the
// old value is not wanted; on failure previous stays untouched.
template <class T>
BOOL ExchangeInto(HDC dc, T CDrawingState::*member, T value, T* previous) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return FALSE;
    const T old = std::exchange(context->state.*member, value);
    if (previous)
        *previous = old;
    return TRUE;
}
// Unlike in ExchangeInto, a null pointer is a failure here, as there would be nowhere to put the
// answer.
template <class T>
BOOL AskInto(HDC dc, T CDrawingState::*member, T* value) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !value)
        return FALSE;
    *value = context->state.*member;
    return TRUE;
}

// The cast is unchecked, so the caller must have matched the object's kind with T. The state then
// shares ownership of the object, which lives on while it is selected.
template <class T>
HGDIOBJ Select(CSelected<T>& selected, HGDIOBJ handle, const std::shared_ptr<CGdiObject>& object) {
    // Read before the assignment, which overwrites it.
    const HGDIOBJ previous = selected.handle;
    selected = {handle, std::static_pointer_cast<const T>(object)};
    return previous;
}

// The three answers stand for no rectangle, exactly one, and several.
int GetKind(const CRegion& region) {
    return region.IsEmpty() ? NULLREGION : region.GetRectCount() == 1 ? SIMPLEREGION : COMPLEXREGION;
}

// Judges the clip together with the visible part, so the answer can be NULLREGION although the
// region that the program set is not empty. No limit at all counts as one rectangle.
int GetClipKind(const CDeviceContext& context) {
    const std::optional<CRegion> clip = context.GetClip();
    return clip ? GetKind(*clip) : SIMPLEREGION;
}

// What a context without limits starts from.
constexpr RECT kEverything{-kFarthest, -kFarthest, kFarthest, kFarthest};

// Works on its own copy of a and returns that, so neither operand changes and the result may be
// assigned back to one of them.
CRegion Combine(CRegion a, const CRegion& b, int mode) {
    switch (mode) {
        case RGN_AND:
            a.Intersect(b);
            return a;
        case RGN_OR:
            a.Add(b);
            return a;
        case RGN_DIFF:
            a.Subtract(b);
            return a;
        // The common part has to be taken before b is added to a. With a from 0 to 10 and b from 5
        // to 15, common is 5 to 10 and the union 0 to 15, which leaves 0 to 5 and 10 to 15.
        case RGN_XOR: {
            CRegion common = a;
            common.Intersect(b);
            a.Add(b);
            a.Subtract(common);
            return a;
        }
        // RGN_COPY ends here, as does a mode that is not known.
        default:
            return b;
    }
}

// Combines the clipping of a context with a region in its pixels.
int Clip(CDeviceContext& context, const CRegion& region, int mode) {
    // Without a clip the combining starts from the widest rectangle, so that RGN_DIFF on a fresh
    // context leaves all but the region instead of nothing.
    context.state.clip = Combine(context.state.clip.value_or(CRegion(kEverything)), region, mode);
    // GetCairo does not set the clip again while it believes it current, so each change of
    // state.clip is followed by this call.
    context.ClipChanged();
    return GetClipKind(context);
}

}  // namespace

// --- Life and state ---

HDC CreateCompatibleDC(HDC dc) {
    // A null dc is allowed and asks for a context that suits the display; only a handle that is
    // given but not found fails.
    const std::shared_ptr<CDeviceContext> model = FindContext(dc);
    if (dc && !model)
        return nullptr;
    // The cast of a null model gives null too, so this needs no check. The new context inherits
    // the wanted scale of a memory context, the actual scale of another, or else the display's.
    const auto* memory = dynamic_cast<const CMemoryContext*>(model.get());
    const int scale = memory ? memory->GetWantedScale() : model ? model->GetScale() : GetDisplayScale();
    return static_cast<HDC>(AddGdiObject(std::make_shared<CMemoryContext>(scale)));
}

// Contexts of windows are refused. For others the handle goes at once, while the object lasts as
// long as someone still shares it.
BOOL DeleteDC(HDC dc) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || dynamic_cast<CWindowContext*>(context.get()))
        return FALSE;
    RemoveGdiObject(dc);
    return TRUE;
}

// Pushes a copy of the whole state and answers the new depth, so the first save gives 1 and 0 is
// left for failure. The copy also shares the selected objects and keeps them alive.
int SaveDC(HDC dc) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return 0;
    context->saved.push_back(context->state);
    return static_cast<int>(context->saved.size());
}

BOOL RestoreDC(HDC dc, int state) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return FALSE;
    const int count = static_cast<int>(context->saved.size());
    // A negative number counts back from the latest save: with three saved, -1 becomes 3 and -3
    // becomes 1.
    if (state < 0)
        state += count + 1;
    // Refuses 0 as well as numbers beyond either end; with three saved, -4 has become 0 by now.
    // Nothing has been changed yet at this point.
    if (state < 1 || state > count)
        return FALSE;
    // Levels count from 1, the vector from 0. The restored level and all saved after it are
    // dropped: restoring 2 of 3 leaves one.
    context->state = std::move(context->saved[state - 1]);
    context->saved.resize(state - 1);
    // The clip is a part of the state and may have come back different.
    context->ClipChanged();
    return TRUE;
}

int GetDeviceCaps(HDC dc, int index) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    return context ? context->GetCaps(index) : 0;
}

HGDIOBJ SelectObject(HDC dc, HGDIOBJ handle) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<CGdiObject> object = FindGdiObject(handle);
    if (!context || !object)
        return nullptr;
    // The kind decides which field of the state takes the object, and makes the unchecked casts
    // below valid.
    switch (object->kind) {
        case CGdiObject::EKind::Pen:
            return Select(context->state.pen, handle, object);
        case CGdiObject::EKind::Brush:
            return Select(context->state.brush, handle, object);
        case CGdiObject::EKind::Font:
            return Select(context->state.font, handle, object);
        // A region is not kept as a selected object but becomes the clip. The answer is the kind
        // of the resulting clip in the form of a handle, and REGION_ERROR, being 0, reads as null.
        case CGdiObject::EKind::Region:
            return reinterpret_cast<HGDIOBJ>(intptr_t{SelectClipRgn(dc, static_cast<HRGN>(handle))});
        case CGdiObject::EKind::Bitmap:
            // Only a memory context can take a bitmap; it does the exchange itself, as the bitmap
            // is not selected through the state.
            if (auto* memory = dynamic_cast<CMemoryContext*>(context.get()))
                return memory->SelectBitmap(static_cast<HBITMAP>(handle),
                                            std::static_pointer_cast<CBitmap>(object));
            return nullptr;
        default:
            return nullptr;
    }
}

HGDIOBJ GetCurrentObject(HDC dc, UINT type) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return nullptr;
    // The bitmap is asked from the memory context; the other kinds come from the drawing state.
    if (type == OBJ_BITMAP) {
        const auto* memory = dynamic_cast<const CMemoryContext*>(context.get());
        return memory ? memory->GetBitmapHandle() : nullptr;
    }
    const CDrawingState& state = context->state;
    return type == OBJ_PEN     ? state.pen.handle
           : type == OBJ_BRUSH ? state.brush.handle
           : type == OBJ_FONT  ? state.font.handle
                               : nullptr;
}

DWORD GetObjectType(HGDIOBJ handle) {
    const std::shared_ptr<CGdiObject> object = FindGdiObject(handle);
    if (!object)
        return 0;
    switch (object->kind) {
        case CGdiObject::EKind::Pen:
            return OBJ_PEN;
        case CGdiObject::EKind::Brush:
            return OBJ_BRUSH;
        case CGdiObject::EKind::Font:
            return OBJ_FONT;
        case CGdiObject::EKind::Bitmap:
            return OBJ_BITMAP;
        case CGdiObject::EKind::Region:
            return OBJ_REGION;
        case CGdiObject::EKind::Metafile:
            return OBJ_ENHMETAFILE;
        // Owning a bitmap is tested first, so such a context is OBJ_MEMDC whatever technology it
        // reports. The cast relies on the kind just matched.
        case CGdiObject::EKind::Context: {
            auto& context = static_cast<CDeviceContext&>(*object);
            return context.OwnsBitmap()                         ? OBJ_MEMDC
                   : context.GetCaps(TECHNOLOGY) == DT_METAFILE ? OBJ_ENHMETADC
                                                                : OBJ_DC;
        }
        default:
            return 0;
    }
}

// --- Colours and modes ---

COLORREF SetTextColor(HDC dc, COLORREF colour) {
    // The mask drops the upper byte, so a colour set here can never be read back as CLR_INVALID,
    // the sign of failure. The other colour setters do the same.
    return Exchange(dc, &CDrawingState::textColour, colour & 0xFFFFFF, CLR_INVALID);
}
COLORREF GetTextColor(HDC dc) {
    return Ask(dc, &CDrawingState::textColour, CLR_INVALID);
}
COLORREF SetBkColor(HDC dc, COLORREF colour) {
    return Exchange(dc, &CDrawingState::backColour, colour & 0xFFFFFF, CLR_INVALID);
}
COLORREF GetBkColor(HDC dc) {
    return Ask(dc, &CDrawingState::backColour, CLR_INVALID);
}
COLORREF SetDCBrushColor(HDC dc, COLORREF colour) {
    return Exchange(dc, &CDrawingState::brushColour, colour & 0xFFFFFF, CLR_INVALID);
}
COLORREF SetDCPenColor(HDC dc, COLORREF colour) {
    return Exchange(dc, &CDrawingState::penColour, colour & 0xFFFFFF, CLR_INVALID);
}
int SetBkMode(HDC dc, int mode) {
    // An unknown mode leaves the state as it was and answers 0, which is neither of the two valid
    // modes.
    return mode == OPAQUE || mode == TRANSPARENT ? Exchange(dc, &CDrawingState::backMode, mode, 0) : 0;
}
int GetBkMode(HDC dc) {
    return Ask(dc, &CDrawingState::backMode, 0);
}
int SetROP2(HDC dc, int mode) {
    // The valid codes run without gaps from R2_BLACK to R2_WHITE, starting at 1, so 0 is free to
    // mean failure.
    return mode >= R2_BLACK && mode <= R2_WHITE ? Exchange(dc, &CDrawingState::rop2, mode, 0) : 0;
}
int GetROP2(HDC dc) {
    return Ask(dc, &CDrawingState::rop2, 0);
}
int SetStretchBltMode(HDC dc, int mode) {
    return Exchange(dc, &CDrawingState::stretchMode, mode, 0);
}
int SetPolyFillMode(HDC dc, int mode) {
    return mode == ALTERNATE || mode == WINDING ? Exchange(dc, &CDrawingState::polyFillMode, mode, 0) : 0;
}
UINT SetTextAlign(HDC dc, UINT align) {
    // Failure cannot be 0 here, since that is a valid alignment: left and top.
    return Exchange(dc, &CDrawingState::textAlign, align, CLR_INVALID);
}
UINT GetTextAlign(HDC dc) {
    return Ask(dc, &CDrawingState::textAlign, CLR_INVALID);
}

// --- Places ---

int SetMapMode(HDC dc, int mode) {
    // Changes the mode alone. Origins and extents stay in the state, and GetMapping uses the
    // extents only for the isotropic and anisotropic modes.
    return mode >= MM_TEXT && mode <= MM_ANISOTROPIC ? Exchange(dc, &CDrawingState::mapMode, mode, 0) : 0;
}
int GetMapMode(HDC dc) {
    return Ask(dc, &CDrawingState::mapMode, 0);
}
BOOL SetViewportOrgEx(HDC dc, int x, int y, POINT* previous) {
    return ExchangeInto(dc, &CDrawingState::viewOrigin, POINT{x, y}, previous);
}
BOOL OffsetViewportOrgEx(HDC dc, int dx, int dy, POINT* previous) {
    POINT origin;
    // The origin is filled only if the first call succeeds, and the && keeps it from being read
    // otherwise. From (10, 20), an offset of (5, -5) sets (15, 15) and hands (10, 20) to previous.
    return GetViewportOrgEx(dc, &origin) && SetViewportOrgEx(dc, origin.x + dx, origin.y + dy, previous);
}
BOOL GetViewportOrgEx(HDC dc, POINT* origin) {
    return AskInto(dc, &CDrawingState::viewOrigin, origin);
}
BOOL SetWindowOrgEx(HDC dc, int x, int y, POINT* previous) {
    return ExchangeInto(dc, &CDrawingState::windowOrigin, POINT{x, y}, previous);
}
BOOL GetWindowOrgEx(HDC dc, POINT* origin) {
    return AskInto(dc, &CDrawingState::windowOrigin, origin);
}
BOOL SetViewportExtEx(HDC dc, int width, int height, SIZE* previous) {
    // A zero would make a factor of the mapping zero, and ToUnits divides by the factors. Negative
    // extents are valid and mirror the axis.
    return width && height && ExchangeInto(dc, &CDrawingState::viewExtent, SIZE{width, height}, previous);
}
BOOL GetViewportExtEx(HDC dc, SIZE* extent) {
    return AskInto(dc, &CDrawingState::viewExtent, extent);
}
BOOL SetWindowExtEx(HDC dc, int width, int height, SIZE* previous) {
    // GetMapping divides by these extents, so zero must never reach the state.
    return width && height && ExchangeInto(dc, &CDrawingState::windowExtent, SIZE{width, height}, previous);
}
BOOL GetWindowExtEx(HDC dc, SIZE* extent) {
    return AskInto(dc, &CDrawingState::windowExtent, extent);
}
BOOL SetBrushOrgEx(HDC dc, int x, int y, POINT* previous) {
    return ExchangeInto(dc, &CDrawingState::brushOrigin, POINT{x, y}, previous);
}
BOOL MoveToEx(HDC dc, int x, int y, POINT* previous) {
    // The position is stored as passed, not as a pixel.
    return ExchangeInto(dc, &CDrawingState::position, POINT{x, y}, previous);
}
BOOL GetCurrentPositionEx(HDC dc, POINT* position) {
    return AskInto(dc, &CDrawingState::position, position);
}

BOOL LPtoDP(HDC dc, POINT* points, int count) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !points)
        return FALSE;
    // Built once for all points, as GetMapping computes it anew at each call.
    const CMapping mapping = context->GetMapping();
    // Converts in place. A count of zero or less touches nothing and still succeeds.
    std::transform(points, points + std::max(count, 0), points,
                   [&](POINT p) { return mapping.ToPixels(p.x, p.y); });
    return TRUE;
}
BOOL DPtoLP(HDC dc, POINT* points, int count) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !points)
        return FALSE;
    const CMapping mapping = context->GetMapping();
    std::transform(points, points + std::max(count, 0), points, [&](POINT p) {
        // ToUnits takes rectangles, so the point goes in as one without size. Both corners give
        // the same result, and sorting them changes nothing.
        const RECT units = mapping.ToUnits({p.x, p.y, p.x, p.y});
        return POINT{units.left, units.top};
    });
    return TRUE;
}

// --- Clipping ---

int IntersectClipRect(HDC dc, int left, int top, int right, int bottom) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    // The rectangle comes in units, while the clip is kept in pixels. ToPixels also sorts the
    // edges, which a mapping that counts upwards would turn over.
    return context
               ? Clip(*context, CRegion(context->GetMapping().ToPixels({left, top, right, bottom})), RGN_AND)
               : REGION_ERROR;
}
int ExcludeClipRect(HDC dc, int left, int top, int right, int bottom) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    // On a context without a clip this cuts a hole into the widest rectangle, see Clip.
    return context
               ? Clip(*context, CRegion(context->GetMapping().ToPixels({left, top, right, bottom})), RGN_DIFF)
               : REGION_ERROR;
}
int SelectClipRgn(HDC dc, HRGN region) {
    return ExtSelectClipRgn(dc, region, RGN_COPY);
}
int ExtSelectClipRgn(HDC dc, HRGN region, int mode) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    // A null region is meaningful only with RGN_COPY, where it removes the clip. A handle that is
    // given but not found must fail and not be taken for null.
    if (!context || (region && !area) || (!region && mode != RGN_COPY))
        return REGION_ERROR;
    // A region is already in pixels and does not pass through the mapping, unlike the rectangles
    // above.
    if (area)
        return Clip(*context, area->region, mode);
    // Removes only the limit set by the program; the visible part still applies in GetClip.
    context->state.clip.reset();
    context->ClipChanged();
    return GetClipKind(*context);
}
int GetClipBox(HDC dc, RECT* box) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !box)
        return REGION_ERROR;
    const std::optional<CRegion> clip = context->GetClip();
    // Stands in when there is no limit: the whole area in pixels. Either box is turned into units
    // for the caller.
    const RECT all{0, 0, context->GetCaps(HORZRES), context->GetCaps(VERTRES)};
    *box = context->GetMapping().ToUnits(clip ? clip->GetBounds() : all);
    return GetClipKind(*context);
}
BOOL RectVisible(HDC dc, const RECT* rect) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !rect)
        return FALSE;
    const std::optional<CRegion> clip = context->GetClip();
    // Without a clip every rectangle counts as visible, even one outside the area of the context.
    return !clip || clip->Touches(context->GetMapping().ToPixels(*rect));
}
BOOL PtVisible(HDC dc, int x, int y) {
    // One unit wide and high, because RectVisible expects units: (5, 7) becomes 5, 7, 6, 8.
    const RECT pixel{x, y, x + 1, y + 1};
    return RectVisible(dc, &pixel);
}

// --- Regions ---

HRGN CreateRectRgn(int left, int top, int right, int bottom) {
    // The corners may come in any order and are sorted here.
    const RECT rect{std::min(left, right), std::min(top, bottom), std::max(left, right),
                    std::max(top, bottom)};
    return static_cast<HRGN>(AddGdiObject(std::make_shared<CRegionObject>(CRegion(rect))));
}
HRGN CreateRectRgnIndirect(const RECT* rect) {
    return rect ? CreateRectRgn(rect->left, rect->top, rect->right, rect->bottom) : nullptr;
}
int CombineRgn(HRGN to, HRGN a, HRGN b, int mode) {
    const auto target = FindGdi<CRegionObject>(to), first = FindGdi<CRegionObject>(a),
               second = FindGdi<CRegionObject>(b);
    // The target has to exist already, as its contents are replaced. The second region is not
    // looked at for RGN_COPY and may then be null.
    if (!target || !first || (!second && mode != RGN_COPY))
        return REGION_ERROR;
    // The target may be one of the sources, since the result is complete before it is assigned.
    target->region = mode == RGN_COPY ? first->region : Combine(first->region, second->region, mode);
    return GetKind(target->region);
}
BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    if (!area)
        return FALSE;
    area->region = CRegion(RECT{left, top, right, bottom});
    return TRUE;
}
int OffsetRgn(HRGN region, int dx, int dy) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    if (!area)
        return REGION_ERROR;
    // Changes the object behind the handle, so everyone who uses this handle sees the region
    // moved.
    area->region.Offset(dx, dy);
    return GetKind(area->region);
}
int GetRgnBox(HRGN region, RECT* box) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    if (!area || !box)
        return REGION_ERROR;
    *box = area->region.GetBounds();
    return GetKind(area->region);
}
BOOL PtInRegion(HRGN region, int x, int y) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    // A dead handle gives the same answer as a point outside.
    return area && area->region.Contains(x, y);
}
BOOL RectInRegion(HRGN region, const RECT* rect) {
    const std::shared_ptr<CRegionObject> area = FindGdi<CRegionObject>(region);
    return area && rect && area->region.Touches(*rect);
}
BOOL EqualRgn(HRGN a, HRGN b) {
    const auto first = FindGdi<CRegionObject>(a), second = FindGdi<CRegionObject>(b);
    // Two dead handles are not equal, even if they are the same.
    return first && second && first->region == second->region;
}
