// Pictures of the resources, and the system's own icons and cursors.
#include <map>
#include <mutex>

#include "platform/gdi/Icon.h"
#include "platform/gdi/ImageList.h"

namespace {

std::shared_ptr<CIcon> MakeSystemCursor(unsigned id) {
    if (id < 0x7F00 || id > 0x7F8B)
        return nullptr;
    auto icon = std::make_shared<CIcon>();
    icon->cursor = true;
    icon->systemCursor = id;
    return icon;
}

// The one handle of an icon or a cursor that is shared by all who ask for it.
HICON LoadShared(HINSTANCE module, LPCWSTR name, bool cursor) {
    static std::mutex lock;
    static auto* shared = new std::map<std::tuple<HINSTANCE, uintptr_t, bool>, HICON>;
    if (!IS_INTRESOURCE(name))
        return nullptr;
    const std::lock_guard guard(lock);
    HICON& handle = (*shared)[{module, reinterpret_cast<uintptr_t>(name), cursor}];
    if (!handle) {
        handle = static_cast<HICON>(LoadImageW(module, name, cursor ? IMAGE_CURSOR : IMAGE_ICON, 0, 0, 0));
        if (const std::shared_ptr<CIcon> icon = FindGdi<CIcon>(handle))
            icon->stock = true;
    }
    return handle;
}

}  // namespace

HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT flags) {
    const auto id = static_cast<unsigned>(reinterpret_cast<uintptr_t>(name));
    if (!module && IS_INTRESOURCE(name)) {
        const std::shared_ptr<CIcon> icon = type == IMAGE_CURSOR ? MakeSystemCursor(id)
                                            : type == IMAGE_ICON ? MakeSystemIcon(id)
                                                                 : nullptr;
        if (icon && width > 0 && height > 0)
            icon->wanted = {width, height};
        return AddIcon(icon);
    }
    return nullptr;
}

HBITMAP LoadBitmapW(HINSTANCE module, LPCWSTR name) {
    return static_cast<HBITMAP>(LoadImageW(module, name, IMAGE_BITMAP, 0, 0, 0));
}

HICON LoadIconW(HINSTANCE module, LPCWSTR name) {
    return LoadShared(module, name, false);
}

HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name) {
    return LoadShared(module, name, true);
}
