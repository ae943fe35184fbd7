// How an animation colours and fades an item with all below it. The item's own looks stay as they are.
#pragma once

#include <map>

#include "libs/store/StoreItem.h"

class CAnimationLook {
public:
    using Values = std::map<CTextString, CTextString>;  // by the names of styles

    explicit CAnimationLook(int item) : m_item(item) {}
    Values Get() const;
    void Set(const Values& values) const;  // none: the item looks as without an animation

private:
    CTextString GetPath() const;

    int m_item;
};
