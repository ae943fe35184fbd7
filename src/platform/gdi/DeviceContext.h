// What all forms of a device context share: the selected objects and colours, the mapping of units to pixels,
// the clipping, and cairo to draw with. The forms differ in the surface below.
#pragma once

#include <cairo.h>

#include <memory>
#include <optional>
#include <vector>

#include "platform/gdi/JoinedPicture.h"
#include "platform/gdi/Objects.h"
#include "platform/gdi/Raster.h"

// Places farther out, in pixels, are drawn here: cairo counts with 24 bits.
constexpr int kFarthest = 1000000;

template <class T>
struct CSelected {
    HGDIOBJ handle = nullptr;
    std::shared_ptr<const T> object;
};

// From the units that callers draw in to the context's pixels.
struct CMapping {
    double xFactor = 1, yFactor = 1, dx = 0, dy = 0;

    bool IsPlain() const { return xFactor == 1 && yFactor == 1; }
    POINT ToPixels(double x, double y) const;
    RECT ToPixels(const RECT& rect) const;  // left of right, top above bottom
    RECT ToUnits(const RECT& rect) const;
};

// What SaveDC keeps.
struct CDrawingState {
    CDrawingState();

    CSelected<CPen> pen;
    CSelected<CBrush> brush;
    CSelected<CFont> font;
    COLORREF textColour = 0, backColour = RGB(255, 255, 255), penColour = 0, brushColour = RGB(255, 255, 255);
    int backMode = OPAQUE, rop2 = R2_COPYPEN, stretchMode = BLACKONWHITE, polyFillMode = ALTERNATE;
    UINT textAlign = TA_LEFT | TA_TOP;
    int mapMode = MM_TEXT;
    POINT windowOrigin{}, viewOrigin{}, brushOrigin{}, position{};
    SIZE windowExtent{1, 1}, viewExtent{1, 1};
    CMapping world;               // before all these; only recordings of other programs have one
    std::optional<CRegion> clip;  // in the context's pixels
};

class CDeviceContext : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Context;
    CDeviceContext() : CGdiObject(kKind) {}
    ~CDeviceContext() override;

    CDrawingState state;
    std::vector<CDrawingState> saved;

    virtual int GetCaps(int index) const = 0;

    // --- Only contexts with pixels ---
    // Null for recordings and pages. After writing, Drawn must be called.
    virtual CPixels GetPixels() { return {}; }
    virtual bool IsMono() const { return false; }
    virtual bool HasAlpha() const { return false; }
    virtual bool OwnsBitmap() const { return false; }  // a memory context
    int GetScale() const { return m_scale; }
    // A rectangle of the context's pixels in the pixels of the surface.
    RECT ToDevice(const RECT& pixels) const;

    // --- All ---
    CMapping GetMapping() const;
    // What may be drawn on, in the context's pixels; nothing when there is no limit.
    std::optional<CRegion> GetClip() const;
    void ClipChanged() { m_clipped = false; }
    // Ready to draw, clipped, with the given units; null when there is nothing to draw on. Rectangles, images
    // and paths then count in pixels of the context.
    cairo_t* BeginCairo();
    // The part (context's pixels) that a call has drawn on.
    virtual void Drawn(const RECT& pixels) {}
    // Contexts without pixels: takes an opaque picture that is not stretched, to paint it with its neighbours. False
    // when it has to be painted by itself.
    bool JoinPicture(const RECT& pixels, const CPixels& picture, int left, int top);
    // The factor from the context's pixels to the surface's.
    virtual double GetPixelSize() const { return m_scale; }
    // Text keeps its exact widths instead of being fitted to the pixels.
    virtual bool IsExact() const { return false; }

protected:
    // May change between two calls; the context then starts anew.
    virtual cairo_surface_t* GetSurface() = 0;
    void DropCairo();
    // Paints the pictures that wait for neighbours. Before the surface is closed.
    void PaintJoined();

    POINT m_origin{};  // of the context in its surface
    int m_scale = 1;
    std::optional<CRegion> m_visible;  // in the context's pixels

private:
    cairo_t* GetCairo();

    std::unique_ptr<CJoinedPicture> m_joined;
    cairo_t* m_cairo = nullptr;
    cairo_surface_t* m_surface = nullptr;
    bool m_clipped = false;
};

inline std::shared_ptr<CDeviceContext> FindContext(HDC dc) {
    return FindGdi<CDeviceContext>(dc);
}

// What a device is, for the answers of GetDeviceCaps.
struct CDeviceTraits {
    int technology, bitsPixel;
    int width, height;  // in pixels
    int dotsPerInch;

    int GetCaps(int index) const;
};
// For everything that is shown on the screen.
int GetScreenCaps(int index);

COLORREF GetPenColour(const CDeviceContext& context);
COLORREF GetBrushColour(const CDeviceContext& context, const CBrush& brush);
