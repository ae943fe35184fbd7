/*
 * Copies toolbar pictures into bitmaps of their own and hangs them on menu entries with the same
 * command. LoadCommandImages fills the map, once for each toolbar, and AddTo reads it, so toolbars
 * must be loaded before the menus are treated.
 */
#include "frame/MenuPictures.h"

#include "libs/foundation/ResourceLibrary.h"
#include "platform/gdi/ImageList.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/user/Menu.h"

namespace {

// One picture of a list as a bitmap of its own, with its opacity.
HBITMAP TakePicture(HIMAGELIST images, int index, int width, int height) {
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = width;
    // A negative height makes the rows run from top to bottom.
    info.bmiHeader.biHeight = -height;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    void* bits = nullptr;
    const HBITMAP bitmap = CreateDIBSection(nullptr, &info, 0, &bits, nullptr, 0);
    const HDC dc = CreateCompatibleDC(nullptr);
    const HGDIOBJ old = SelectObject(dc, bitmap);
    ImageList_Draw(images, index, dc, 0, 0, ILD_TRANSPARENT);
    // The bitmap has to be out of the device context before a menu can draw with it.
    SelectObject(dc, old);
    DeleteDC(dc);
    return bitmap;
}

}  // namespace

CMenuPictures::~CMenuPictures() {
    for (const auto& [command, picture] : m_pictures)
        DeleteObject(picture);
}

void CMenuPictures::LoadCommandImages(UINT toolbar) {
    const HINSTANCE library = GetResourceLibrary();
    CToolbarTemplate bar;
    if (!ReadToolbarTemplate(library, MAKEINTRESOURCEW(toolbar), &bar))
        return;
    const HIMAGELIST images = ImageList_LoadImageW(library, MAKEINTRESOURCEW(toolbar), bar.width, 2, RGB(0xC0, 0xC0, 0xC0), IMAGE_BITMAP, 0);
    int index = 0;
    for (const WORD command : bar.commands)
        if (command && images) {
            // The first toolbar that has a command supplies its picture. Replacing it would leak
            // the bitmap already stored.
            if (!m_pictures.contains(command))
                m_pictures[command] = TakePicture(images, index, bar.width, bar.height);
            // Separators have command 0 and no picture, so the index moves for real commands only:
            // 100, 0, 101 use pictures 0 and 1. It also moves when the picture was already known.
            ++index;
        }
    ImageList_Destroy(images);
}

void CMenuPictures::AddTo(HMENU menu) const {
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        // An entry that opens a submenu has no command to look up, so just the entries below it
        // are treated.
        if (const HMENU below = GetSubMenu(menu, i)) {
            AddTo(below);
            continue;
        }
        const auto picture = m_pictures.find(GetMenuItemID(menu, i));
        if (picture == m_pictures.end())
            continue;
        MENUITEMINFOW info{};
        info.cbSize = sizeof info;
        info.fMask = MIIM_BITMAP;
        // The menu does not take over the bitmap, so this object must outlive the menus it has
        // treated.
        info.hbmpItem = picture->second;
        SetMenuItemInfoW(menu, static_cast<UINT>(i), TRUE, &info);
    }
}
