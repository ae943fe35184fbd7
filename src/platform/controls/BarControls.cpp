#include "platform/controls/BarControls.h"

#include "platform/controls/Controls.h"
#include "platform/controls/MenuPopup.h"
#include "platform/controls/Toolbar.h"

void RegisterBarControls() {
    CMenuPopup::Register();
    RegisterToolTip();
    RegisterToolbar();
    RegisterRebar();
    RegisterStatusBar();
    RegisterProgress();
    RegisterTab();
    RegisterMdiClient();
}

bool GetBarPlace(HWND bar, int height, RECT* place) {
    const auto style = static_cast<DWORD>(GetWindowLongW(bar, GWL_STYLE));
    const HWND parent = GetParent(bar);
    RECT client, own;
    if ((style & CCS_NORESIZE) || !GetClientRect(parent, &client) || !GetWindowRect(bar, &own))
        return false;
    MapWindowPoints(nullptr, parent, reinterpret_cast<POINT*>(&own), 2);
    if (style & CCS_VERT) {
        const bool isRight = (style & 3) == CCS_BOTTOM;
        const int left = style & CCS_NOPARENTALIGN ? own.left : isRight ? client.right - height : 0;
        *place = {left, own.top, left + height, own.bottom};
        return true;
    }
    const bool isBottom = (style & 3) == CCS_BOTTOM, keepsY = (style & CCS_NOPARENTALIGN) || (style & 3) == CCS_NOMOVEY;
    const int top = keepsY ? own.top : isBottom ? client.bottom - height : 0;
    *place = style & CCS_NOPARENTALIGN ? RECT{own.left, top, own.right, top + height} : RECT{0, top, client.right, top + height};
    return true;
}
