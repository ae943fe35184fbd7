/*
 * Gives windows, the desktop and bitmaps the pixels and the cairo surface that drawing needs. The
 * surfaces are made on first use and kept; those of windows and bitmaps share memory with the
 * layer or bitmap, so what cairo draws lands there directly. Drawn then tells the layer or bitmap
 * which part has changed. The functions at the end connect these contexts with the table of
 * handles.
 */
#include "platform/gdi/PixelContext.h"

#include <utility>

#include "platform/display/Display.h"

CWindowContext::CWindowContext(std::shared_ptr<CLayer> layer, POINT origin, const CRegion& clip, HWND window)
    : m_layer(std::move(layer)), m_window(window) {
    m_origin = origin;
    m_scale = m_layer->GetScale();
    m_visible = clip;
    // The clip is cut while it still counts from the corner of the layer, then moved so that the
    // origin becomes 0, 0. With origin 10, 20 a clip of 10, 20, 110, 70 ends as 0, 0, 100, 50.
    m_visible->Intersect(RECT{0, 0, m_layer->GetWidth(), m_layer->GetHeight()});
    m_visible->Offset(-origin.x, -origin.y);
}

CWindowContext::~CWindowContext() {
    DropCairo();
    if (m_shared)
        cairo_surface_destroy(m_shared);
    if (m_back)
        cairo_surface_destroy(m_back);
}

cairo_surface_t* CWindowContext::GetSurface() {
    cairo_surface_t* back = m_layer->GetBack();
    if (back != m_back) {  // the layer has a new size
        DropCairo();
        if (m_shared)
            cairo_surface_destroy(m_shared);
        if (m_back)
            cairo_surface_destroy(m_back);
        // The reference keeps the address from being used for a new surface, on which the
        // comparison above relies.
        m_back = cairo_surface_reference(back);
        // Without the layer's scale: text and raster codes count in its pixels.
        m_shared = CreateSharedSurface(GetPixels(), CAIRO_FORMAT_RGB24);
    }
    return m_shared;
}

CPixels CWindowContext::GetPixels() {
    return GetSurfacePixels(m_layer->GetBack());
}

void CWindowContext::Drawn(const RECT& pixels) {
    const RECT clip = m_visible->GetBounds();
    RECT changed;
    // Cut to the bounds of the visible area, not to its exact form, so more may be marked than was
    // visible.
    if (IntersectRect(&changed, &pixels, &clip)) {
        OffsetRect(&changed, m_origin.x, m_origin.y);
        m_layer->MarkChanged(changed);
    }
}

CScreenContext::CScreenContext() {
    m_scale = GetDisplayScale();
}

CScreenContext::~CScreenContext() {
    DropCairo();
    if (m_picture)
        cairo_surface_destroy(m_picture);
}

cairo_surface_t* CScreenContext::GetSurface() {
    // Taken once: later changes of the desktop do not show in it.
    if (!m_picture)
        m_picture = CaptureDesktop(GetDesktopRect());
    return m_picture;
}

CPixels CScreenContext::GetPixels() {
    return GetSurfacePixels(GetSurface());
}

CMemoryContext::CMemoryContext(int scale) : m_wantedScale(scale) {
    // A bitmap is selected from the start, so the other methods use m_bitmap without a test for
    // null.
    SelectBitmap(nullptr, CBitmap::CreateMono(1, 1));
}

CMemoryContext::~CMemoryContext() {
    DropCairo();
    if (m_shared)
        cairo_surface_destroy(m_shared);
}

HBITMAP CMemoryContext::SelectBitmap(HBITMAP handle, std::shared_ptr<CBitmap> bitmap) {
    // The old surface shows the old bitmap's pixels, so it goes before that bitmap may be
    // released.
    DropCairo();
    if (m_shared)
        cairo_surface_destroy(m_shared);
    m_shared = nullptr;
    m_bitmap = std::move(bitmap);
    m_scale = m_bitmap->GetScale();
    m_visible = CRegion(RECT{0, 0, m_bitmap->GetWidth(), m_bitmap->GetHeight()});
    return std::exchange(m_handle, handle);
}

int CMemoryContext::GetCaps(int index) const {
    return index == BITSPIXEL ? m_bitmap->Describe().dsBm.bmBitsPixel : GetScreenCaps(index);
}

cairo_surface_t* CMemoryContext::GetSurface() {
    const CPixels pixels = m_bitmap->GetPixels();  // takes over what the caller wrote into a section
    if (!m_shared)
        m_shared =
            CreateSharedSurface(pixels, m_bitmap->HasAlpha() ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24);
    return m_shared;
}

void CMemoryContext::Drawn(const RECT& pixels) {
    m_bitmap->PixelsChanged(ToDevice(pixels));
}

HDC CreateSurfaceDC(std::shared_ptr<CLayer> layer, POINT origin, const CRegion& clip, HWND window) {
    if (!layer)
        return nullptr;
    return static_cast<HDC>(
        AddGdiObject(std::make_shared<CWindowContext>(std::move(layer), origin, clip, window)));
}

HDC CreateScreenDC() {
    return static_cast<HDC>(AddGdiObject(std::make_shared<CScreenContext>()));
}

void DeleteSurfaceDC(HDC dc) {
    // A handle of another kind is left in the table.
    if (const auto context = FindContext(dc); dynamic_cast<CWindowContext*>(context.get()))
        RemoveGdiObject(dc);
}

HWND GetWindowFromDC(HDC dc) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const auto* window = dynamic_cast<const CWindowContext*>(context.get());
    return window ? window->GetWindow() : nullptr;
}
