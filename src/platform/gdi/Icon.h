// An icon or a cursor: one picture in several sizes. It never changes, so any thread may read it.
#pragma once

#include <memory>
#include <vector>

#include "platform/gdi/Bitmap.h"
#include "platform/gdi/Images.h"

struct CIconPicture {
    std::shared_ptr<const CBitmap> bitmap;  // with opacity
    POINT hotSpot{};                        // in logical pixels

    int GetDeviceWidth() const { return bitmap->GetWidth() * bitmap->GetScale(); }
};

class CIcon : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Icon;
    CIcon() : CGdiObject(kKind) {}

    // The smallest that has enough pixels, else the largest. Null for system cursors, which the desktop
    // draws.
    const CIconPicture* Choose(int deviceWidth) const;
    SIZE GetSize() const;

    std::vector<CIconPicture> pictures;  // the smallest first
    SIZE wanted{};                       // logical size when none is asked for; 0: that of the first picture
    unsigned systemCursor = 0;
    bool cursor = false;
};

HICON AddIcon(std::shared_ptr<CIcon> icon);
// The pictures of IDI_ERROR and so on; null for other ids.
std::shared_ptr<CIcon> MakeSystemIcon(unsigned id);
