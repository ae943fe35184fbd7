// What can be selected into a device context, and the table that turns handles into it.
#pragma once

#include <memory>

#include "platform/gdi/Gdi.h"
#include "platform/gdi/Region.h"

class CBitmap;

class CGdiObject {
public:
    enum class EKind { Pen, Brush, Font, Bitmap, Region, Context, Metafile, Icon, ImageList, Printer };

    explicit CGdiObject(EKind objectKind) : kind(objectKind) {}
    virtual ~CGdiObject() = default;
    CGdiObject(const CGdiObject&) = delete;
    CGdiObject& operator=(const CGdiObject&) = delete;

    const EKind kind;
    bool stock = false;  // DeleteObject leaves it alone
};

class CPen : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Pen;
    CPen(int penStyle, int penWidth, COLORREF penColour)
        : CGdiObject(kKind), style(penStyle), width(penWidth), colour(penColour) {}

    const int style, width;
    const COLORREF colour;
    bool followsContext = false;  // DC_PEN: the colour is the context's
};

class CBrush : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Brush;
    CBrush(UINT brushStyle, COLORREF brushColour)
        : CGdiObject(kKind), style(brushStyle), colour(brushColour) {}

    COLORREF GetColour() const { return systemColour < 0 ? colour : GetSysColor(systemColour); }

    const UINT style;
    const COLORREF colour;
    int hatch = 0;
    int systemColour = -1;        // follows the table of system colours
    bool followsContext = false;  // DC_BRUSH
    std::shared_ptr<const CBitmap> pattern;
};

class CFont : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Font;
    explicit CFont(const LOGFONTW& font);

    const LOGFONTW log;
    const uint32_t id;  // never used again, so that caches can hold on to it
};

class CRegionObject : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Region;
    explicit CRegionObject(CRegion area) : CGdiObject(kKind), region(std::move(area)) {}

    CRegion region;
};

// Null when the table is full or the object is null.
HGDIOBJ AddGdiObject(std::shared_ptr<CGdiObject> object);
std::shared_ptr<CGdiObject> FindGdiObject(const void* handle);
std::shared_ptr<CGdiObject> RemoveGdiObject(const void* handle);
size_t CountGdiObjects();

// Null when the handle is dead or names something else.
template <class T>
std::shared_ptr<T> FindGdi(const void* handle) {
    std::shared_ptr<CGdiObject> object = FindGdiObject(handle);
    return object && object->kind == T::kKind ? std::static_pointer_cast<T>(std::move(object)) : nullptr;
}

// Takes a system colour (COLOR_WINDOW + 1) as well.
std::shared_ptr<const CBrush> FindBrush(HBRUSH brush);
