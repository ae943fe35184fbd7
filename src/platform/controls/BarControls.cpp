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

void FitBarToParent(HWND bar, int height, bool* isPlacing) {
    const auto style = static_cast<DWORD>(GetWindowLongW(bar, GWL_STYLE));
    const HWND parent = GetParent(bar);
    RECT client, own;
    if (*isPlacing || (style & CCS_NORESIZE) || !GetClientRect(parent, &client) || !GetWindowRect(bar, &own))
        return;
    MapWindowPoints(nullptr, parent, reinterpret_cast<POINT*>(&own), 2);
    RECT place = own;
    const bool isAtEnd = (style & 3) == CCS_BOTTOM, isFree = (style & CCS_NOPARENTALIGN) != 0;
    if (style & CCS_VERT) {
        place.left = isFree ? own.left : isAtEnd ? client.right - height : 0;
        place.right = place.left + height;
    } else {
        if (!isFree) {
            place.left = 0;
            place.right = client.right;
        }
        place.top = isFree || (style & 3) == CCS_NOMOVEY ? own.top : isAtEnd ? client.bottom - height : 0;
        place.bottom = place.top + height;
    }
    if (EqualRect(&place, &own))
        return;
    *isPlacing = true;
    MoveWindow(bar, place.left, place.top, place.right - place.left, place.bottom - place.top, TRUE);
    *isPlacing = false;
}
