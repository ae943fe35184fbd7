#include "platform/display/Composer.h"

#include <algorithm>

namespace {

RECT ToDevice(const RECT& rect, int scale, const CPixelView& target) {
    return {std::clamp<LONG>(rect.left * scale, 0, target.width),
            std::clamp<LONG>(rect.top * scale, 0, target.height),
            std::clamp<LONG>(rect.right * scale, 0, target.width),
            std::clamp<LONG>(rect.bottom * scale, 0, target.height)};
}

void Invert(const RECT& rect, const CPixelView& target) {
    for (LONG row = rect.top; row < rect.bottom; ++row) {
        uint32_t* pixels = target.pixels + size_t(row) * target.stride;
        for (LONG column = rect.left; column < rect.right; ++column)
            pixels[column] ^= 0x00FFFFFF;
    }
}

const CLayerPlace* FindPlace(const CTopLevelPicture& picture, const CLayer* layer) {
    for (const CLayerPlace& place : picture.layers)
        if (place.layer.get() == layer)
            return &place;
    return nullptr;
}

bool IsSamePlace(const CLayerPlace& a, const CLayerPlace& b) {
    return a.origin.x == b.origin.x && a.origin.y == b.origin.y;
}

}  // namespace

void ComposePicture(const CTopLevelPicture& picture, int scale, const CRegion& part,
                    const CPixelView& target) {
    for (const CLayerPlace& place : picture.layers) {
        CRegion visible = place.visible;
        visible.Intersect(part);
        for (const RECT& rect : visible.GetRects()) {
            const RECT device = ToDevice(rect, scale, target);
            if (device.right <= device.left || device.bottom <= device.top)
                continue;
            const LONG dx = place.origin.x * scale, dy = place.origin.y * scale;
            place.layer->CopyFront({device.left - dx, device.top - dy, device.right - dx, device.bottom - dy},
                                   target.pixels + size_t(device.top) * target.stride + device.left,
                                   target.stride);
        }
    }
    for (const RECT& mark : picture.inverted) {
        CRegion inside(mark);
        inside.Intersect(part);
        for (const RECT& rect : inside.GetRects())
            Invert(ToDevice(rect, scale, target), target);
    }
}

CRegion FindMovedParts(const CTopLevelPicture& before, const CTopLevelPicture& after) {
    CRegion parts;
    // What a layer shows now and did not show there before.
    const auto addNew = [&parts](const CTopLevelPicture& picture, const CTopLevelPicture& other) {
        for (const CLayerPlace& place : picture.layers) {
            const CLayerPlace* same = FindPlace(other, place.layer.get());
            CRegion shown = place.visible;
            if (same && IsSamePlace(*same, place))
                shown.Subtract(same->visible);
            parts.Add(shown);
        }
    };
    addNew(after, before);
    addNew(before, after);  // and what it has left
    // A mark that stays is put on again only where something below it is drawn.
    const auto addMissing = [&parts](const std::vector<RECT>& marks, const std::vector<RECT>& others) {
        for (const RECT& mark : marks)
            if (std::none_of(others.begin(), others.end(), [&mark](const RECT& other) {
                    return mark.left == other.left && mark.top == other.top && mark.right == other.right &&
                           mark.bottom == other.bottom;
                }))
                parts.Add(mark);
    };
    addMissing(before.inverted, after.inverted);
    addMissing(after.inverted, before.inverted);
    return parts;
}

CRegion TakePictureChanges(const CTopLevelPicture& picture) {
    CRegion changes;
    for (const CLayerPlace& place : picture.layers) {
        CRegion inside = place.layer->TakeChanges();
        if (inside.IsEmpty())
            continue;
        inside.Offset(place.origin.x, place.origin.y);
        inside.Intersect(place.visible);
        changes.Add(inside);
    }
    return changes;
}
