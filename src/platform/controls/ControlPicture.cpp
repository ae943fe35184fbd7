#include "platform/controls/ControlPicture.h"

#include <cwchar>

#include "platform/gdi/Images.h"

SIZE GetControlPictureSize(HGDIOBJ picture, UINT type) {
    SIZE size = {0, 0};
    const auto measure = [&size](HGDIOBJ bitmap) {
        BITMAP data = {};
        if (GetObjectW(bitmap, sizeof data, &data)) {
            size = {data.bmWidth, data.bmHeight};
        }
    };
    if (type == IMAGE_BITMAP) {
        measure(picture);
        return size;
    }
    ICONINFO info = {};
    if (GetIconInfo(static_cast<HICON>(picture), &info)) {
        measure(info.hbmColor ? info.hbmColor : info.hbmMask);
        size.cy /= info.hbmColor ? 1 : 2;
        DeleteObject(info.hbmColor);
        DeleteObject(info.hbmMask);
    }
    return size;
}

void DrawControlPicture(HDC dc, const RECT& rect, HGDIOBJ picture, UINT type, bool enabled) {
    const SIZE size = GetControlPictureSize(picture, type);
    if (size.cx <= 0 || size.cy <= 0) {
        return;
    }
    const int x = rect.left + (rect.right - rect.left - size.cx) / 2,
              y = rect.top + (rect.bottom - rect.top - size.cy) / 2;
    if (type == IMAGE_ICON) {
        DrawIconEx(dc, x, y, static_cast<HICON>(picture), size.cx, size.cy, 0, nullptr, DI_NORMAL);
        return;
    }
    const HDC source = CreateCompatibleDC(dc);
    const HGDIOBJ old = SelectObject(source, picture);
    constexpr BYTE kPale = 90;
    AlphaBlend(dc, x, y, size.cx, size.cy, source, 0, 0, size.cx, size.cy,
               {AC_SRC_OVER, 0, static_cast<BYTE>(enabled ? 0xFF : kPale), 0});
    SelectObject(source, old);
    DeleteDC(source);
}

unsigned GetResourceNumber(LPCWSTR text) {
    if (!text || IS_INTRESOURCE(text)) {
        return static_cast<unsigned>(reinterpret_cast<uintptr_t>(text));
    }
    return text[0] == L'#' ? static_cast<unsigned>(std::wcstoul(text + 1, nullptr, 10)) & 0xFFFF : 0;
}
