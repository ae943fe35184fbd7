/*
 * Turns the state of a device context into what drawing needs: a mapping from units to pixels, a
 * clip, and a cairo context that works in pixels. GetCairo keeps one cairo context for as long as
 * the surface stays the same, renewing the matrix and path at each call but the clip only when
 * m_clipped is false. Pictures taken by JoinPicture wait in m_joined until PaintJoined, so drawing
 * that must come after them starts with BeginCairo.
 */
#include "platform/gdi/DeviceContext.h"

#include <algorithm>
#include <cmath>

#include "platform/display/Display.h"

namespace {

constexpr int kDotsPerInch = 96;  // of the screen

// Clamps first, because a value beyond the range of the integer could not be converted reliably.
// Halves go away from zero: 2.5 gives 3 and -2.5 gives -3.
int Round(double value) {
    return static_cast<int>(std::lround(std::clamp<double>(value, -kFarthest, kFarthest)));
}

template <class T>
CSelected<T> SelectStock(int index) {
    const HGDIOBJ handle = GetStockObject(index);
    return {handle, FindGdi<T>(handle)};
}

// An inch is 25.4 mm, so tenths of a millimetre make 254. 0 marks the modes without a fixed size.
double GetUnitsPerInch(int mapMode) {
    switch (mapMode) {
        case MM_LOMETRIC:
            return 254;
        case MM_HIMETRIC:
            return 2540;
        case MM_LOENGLISH:
            return 100;
        case MM_HIENGLISH:
            return 1000;
        case MM_TWIPS:
            return 1440;
        default:
            return 0;
    }
}

}  // namespace

POINT CMapping::ToPixels(double x, double y) const {
    return {Round(x * xFactor + dx), Round(y * yFactor + dy)};
}

// A negative factor swaps the edges, so they are sorted again: with a yFactor of -1 and dy 0, top
// 10 and bottom 20 become -20 and -10.
RECT CMapping::ToPixels(const RECT& rect) const {
    const POINT a = ToPixels(rect.left, rect.top), b = ToPixels(rect.right, rect.bottom);
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

// The reverse of ToPixels: the offset goes off before the division. Neither factor may be zero.
RECT CMapping::ToUnits(const RECT& rect) const {
    const double x1 = (rect.left - dx) / xFactor, x2 = (rect.right - dx) / xFactor;
    const double y1 = (rect.top - dy) / yFactor, y2 = (rect.bottom - dy) / yFactor;
    return {Round(std::min(x1, x2)), Round(std::min(y1, y2)), Round(std::max(x1, x2)),
            Round(std::max(y1, y2))};
}

CDrawingState::CDrawingState()
    : pen(SelectStock<CPen>(BLACK_PEN)),
      brush(SelectStock<CBrush>(WHITE_BRUSH)),
      font(SelectStock<CFont>(SYSTEM_FONT)) {}

CDeviceContext::~CDeviceContext() {
    DropCairo();
}

// Can be called repeatedly, as the pointers are cleared. The clip flag falls too, since a new
// cairo context starts without a clip.
void CDeviceContext::DropCairo() {
    if (m_cairo)
        cairo_destroy(m_cairo);
    m_cairo = nullptr;
    if (m_surface)
        cairo_surface_destroy(m_surface);
    m_surface = nullptr;
    m_clipped = false;
}

// The origin is in pixels and is added before scaling: left 10 with origin 5 and scale 2 gives 30.
RECT CDeviceContext::ToDevice(const RECT& pixels) const {
    return {(pixels.left + m_origin.x) * m_scale, (pixels.top + m_origin.y) * m_scale,
            (pixels.right + m_origin.x) * m_scale, (pixels.bottom + m_origin.y) * m_scale};
}

CMapping CDeviceContext::GetMapping() const {
    CMapping mapping;
    if (state.mapMode == MM_ISOTROPIC || state.mapMode == MM_ANISOTROPIC) {
        mapping.xFactor = double(state.viewExtent.cx) / state.windowExtent.cx;
        mapping.yFactor = double(state.viewExtent.cy) / state.windowExtent.cy;
        // Both axes get the smaller size but keep their own direction: factors of 2 and -1 become
        // 1 and -1.
        if (state.mapMode == MM_ISOTROPIC) {
            const double smaller = std::min(std::abs(mapping.xFactor), std::abs(mapping.yFactor));
            mapping.xFactor = std::copysign(smaller, mapping.xFactor);
            mapping.yFactor = std::copysign(smaller, mapping.yFactor);
        }
    } else if (const double units = GetUnitsPerInch(state.mapMode); units > 0) {
        // At 96 dots per inch, MM_LOENGLISH gives 96 / 100, or 0.96 pixels a unit.
        mapping.xFactor = GetCaps(LOGPIXELSX) / units;
        mapping.yFactor = -GetCaps(LOGPIXELSY) / units;  // these count upwards
    }
    // Chosen so that the window origin lands exactly on the viewport origin.
    mapping.dx = state.viewOrigin.x - state.windowOrigin.x * mapping.xFactor;
    mapping.dy = state.viewOrigin.y - state.windowOrigin.y * mapping.yFactor;
    // The world part applies to a point before the page part, so its offset is scaled by the page
    // factors. This has to happen before those are multiplied with the world factors below.
    mapping.dx += state.world.dx * mapping.xFactor;
    mapping.dy += state.world.dy * mapping.yFactor;
    mapping.xFactor *= state.world.xFactor;
    mapping.yFactor *= state.world.yFactor;
    return mapping;
}

std::optional<CRegion> CDeviceContext::GetClip() const {
    // With at most one limit present that one is the answer, and empty means no limit at all, not
    // an empty region.
    if (!m_visible || !state.clip)
        return m_visible ? m_visible : state.clip;
    CRegion both = *m_visible;
    both.Intersect(*state.clip);
    return both;
}

bool CDeviceContext::JoinPicture(const RECT& pixels, const CPixels& picture, int left, int top) {
    // PaintJoined paints with cairo's clip reset, so a picture that needs the program's clip
    // cannot be joined.
    if (state.clip || !GetSurface())
        return false;
    if (!m_joined)
        m_joined = std::make_unique<CJoinedPicture>(GetCaps(HORZRES), GetCaps(VERTRES));
    return m_joined->Add(pixels, picture, left, top);
}

void CDeviceContext::PaintJoined() {
    // Taken out of the member before painting, so the pictures are painted once at most.
    if (const std::unique_ptr<CJoinedPicture> joined = std::exchange(m_joined, nullptr))
        if (cairo_t* cairo = GetCairo()) {
            cairo_reset_clip(cairo);
            // Makes the next GetCairo set the clip again.
            m_clipped = false;
            joined->Paint(cairo);
        }
}

cairo_t* CDeviceContext::BeginCairo() {
    PaintJoined();
    return GetCairo();
}

cairo_t* CDeviceContext::GetCairo() {
    cairo_surface_t* surface = GetSurface();
    if (!surface)
        return nullptr;
    if (surface != m_surface) {
        DropCairo();
        // The reference keeps the surface alive, so its address cannot be reused by another and
        // fool the comparison above.
        m_surface = cairo_surface_reference(surface);
        m_cairo = cairo_create(surface);
    }
    const double size = GetPixelSize();
    // Rebuilt each time, as earlier drawing may have left another matrix. Translating after
    // scaling keeps the origin in pixels, as in ToDevice.
    cairo_identity_matrix(m_cairo);
    cairo_scale(m_cairo, size, size);
    cairo_translate(m_cairo, m_origin.x, m_origin.y);
    if (!m_clipped) {
        cairo_reset_clip(m_cairo);
        // A clip without rectangles leaves the path empty, and clipping to that lets nothing
        // through.
        if (const std::optional<CRegion> clip = GetClip()) {
            cairo_new_path(m_cairo);
            for (const RECT& rect : clip->GetRects())
                cairo_rectangle(m_cairo, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
            cairo_clip(m_cairo);
        }
        m_clipped = true;
    }
    cairo_new_path(m_cairo);
    return m_cairo;
}

int CDeviceTraits::GetCaps(int index) const {
    switch (index) {
        case TECHNOLOGY:
            return technology;
        case HORZRES:
            return width;
        case VERTRES:
            return height;
        case HORZSIZE:
            // Millimetres from pixels: 1920 at 96 dots per inch give 508.
            return Round(width * 25.4 / dotsPerInch);
        case VERTSIZE:
            return Round(height * 25.4 / dotsPerInch);
        case LOGPIXELSX:
        case LOGPIXELSY:
            return dotsPerInch;
        case BITSPIXEL:
            return bitsPixel;
        case PLANES:
        case CLIPCAPS:
            return 1;
        case NUMCOLORS:
            return -1;  // more than can be counted
        case RASTERCAPS:
            return RC_BITBLT | RC_STRETCHBLT | RC_STRETCHDIB;
        default:
            return 0;
    }
}

int GetScreenCaps(int index) {
    const RECT desktop = GetDesktopRect();
    return CDeviceTraits{DT_RASDISPLAY, 32, desktop.right - desktop.left, desktop.bottom - desktop.top,
                         kDotsPerInch}
        .GetCaps(index);
}

COLORREF GetPenColour(const CDeviceContext& context) {
    // Dereferenced without a check, so the state must always hold a pen.
    const CPen& pen = *context.state.pen.object;
    return pen.followsContext ? context.state.penColour : pen.colour;
}

// The brush is passed in because it need not be the selected one; the context only supplies the
// colour for a brush that follows it.
COLORREF GetBrushColour(const CDeviceContext& context, const CBrush& brush) {
    return brush.followsContext ? context.state.brushColour : brush.GetColour();
}
