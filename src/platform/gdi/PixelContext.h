// The forms of a device context that draw pixels: into the layer of a window, and into a bitmap.
#pragma once

#include "platform/gdi/Bitmap.h"
#include "platform/gdi/DeviceContext.h"
#include "platform/gdi/SurfaceDC.h"

class CWindowContext : public CDeviceContext {
public:
    CWindowContext(std::shared_ptr<CLayer> layer, POINT origin, const CRegion& clip, HWND window);
    ~CWindowContext() override;

    HWND GetWindow() const { return m_window; }
    int GetCaps(int index) const override { return GetScreenCaps(index); }
    CPixels GetPixels() override;
    void Drawn(const RECT& pixels) override;

protected:
    cairo_surface_t* GetSurface() override;

private:
    const std::shared_ptr<CLayer> m_layer;
    const HWND m_window;
    cairo_surface_t* m_back = nullptr;  // the layer's own, while m_shared shows its pixels
    cairo_surface_t* m_shared = nullptr;
};

// The whole desktop: to measure with, and to take a picture of. What is drawn stays in that picture.
class CScreenContext : public CDeviceContext {
public:
    CScreenContext();
    ~CScreenContext() override;

    int GetCaps(int index) const override { return GetScreenCaps(index); }
    CPixels GetPixels() override;

protected:
    cairo_surface_t* GetSurface() override;

private:
    cairo_surface_t* m_picture = nullptr;  // taken when it is first needed
};

class CMemoryContext : public CDeviceContext {
public:
    explicit CMemoryContext(int scale);
    ~CMemoryContext() override;

    // Answers the one before.
    HBITMAP SelectBitmap(HBITMAP handle, std::shared_ptr<CBitmap> bitmap);
    HBITMAP GetBitmapHandle() const { return m_handle; }
    const std::shared_ptr<CBitmap>& GetBitmap() const { return m_bitmap; }
    // Of the context that this one was made for.
    int GetWantedScale() const { return m_wantedScale; }

    int GetCaps(int index) const override;
    CPixels GetPixels() override { return m_bitmap->GetPixels(); }
    bool IsMono() const override { return m_bitmap->IsMono(); }
    bool HasAlpha() const override { return m_bitmap->HasAlpha(); }
    bool OwnsBitmap() const override { return true; }
    void Drawn(const RECT& pixels) override;

protected:
    cairo_surface_t* GetSurface() override;

private:
    const int m_wantedScale;
    HBITMAP m_handle = nullptr;
    std::shared_ptr<CBitmap> m_bitmap;
    cairo_surface_t* m_shared = nullptr;
};
