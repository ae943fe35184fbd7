// The pictures of the toolbars, small, in front of the same commands in menus.
#pragma once

#include <map>

#include "platform/kernel/Types.h"

class CMenuPictures {
public:
    CMenuPictures() = default;
    ~CMenuPictures();
    CMenuPictures(const CMenuPictures&) = delete;
    CMenuPictures& operator=(const CMenuPictures&) = delete;

    // Of a toolbar in the resource library, which holds its pictures under the same id.
    void LoadCommandImages(UINT toolbar);
    // Also in the menus below it.
    void AddTo(HMENU menu) const;

private:
    std::map<UINT, HBITMAP> m_pictures;
};
