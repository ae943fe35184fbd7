/*
 * Draws the static control: text, an icon, bitmap or metafile, a filled or framed box, an etched
 * line, or whatever the parent paints itself. One class serves them all, and the type bits of the
 * window style decide at each message and each paint which it is. Messages that bring a picture
 * end in SetPicture, which keeps the handle, may resize the window and asks for a repaint; Paint
 * then fills the background and draws by type, with PaintText for the rest. RegisterStatic has to
 * run before a window of this class can be created.
 */
#include "platform/controls/Static.h"

#include "platform/controls/ControlPicture.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"

namespace {

class CStatic : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;

    // The type is a number, not a set of flags, so it is masked out and compared whole. SS_ICON
    // (3) has the bits of SS_CENTER (1) and SS_RIGHT (2), and a bit test would mix them up. A
    // style of 0x203 gives 0x203 & 0x1F = 3, an icon, with SS_CENTERIMAGE beside it.
    DWORD GetType() const { return GetStyle() & SS_TYPEMASK; }
    bool IsPicture() const {
        return GetType() == SS_ICON || GetType() == SS_BITMAP || GetType() == SS_ENHMETAFILE;
    }
    void LoadPicture(const CREATESTRUCTW& data);
    HGDIOBJ SetPicture(HGDIOBJ picture);
    void PaintText(HDC dc, RECT rect);

    // Null while there is no picture. One field holds icon, bitmap or metafile, and nothing here
    // records which, so Paint relies on the style to pick the right cast.
    HGDIOBJ m_picture = nullptr;
};

LRESULT CStatic::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        // Only icons and bitmaps are loaded from the template; a metafile has to come by
        // STM_SETIMAGE. The answer 0 lets the creation go on.
        case WM_CREATE:
            if (GetType() == SS_ICON || GetType() == SS_BITMAP) {
                LoadPicture(*reinterpret_cast<const CREATESTRUCTW*>(lParam));
            }
            return 0;
        case WM_GETDLGCODE:
            // Holds none of the DLGC_WANT flags, so the dialog keeps the arrow keys, Tab and
            // letters for itself.
            return DLGC_STATIC;
        case WM_NCHITTEST:
            return HasStyle(SS_NOTIFY) ? HTCLIENT : HTTRANSPARENT;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            // Tested again although WM_NCHITTEST already turns the pointer away, because a button
            // message can also be sent straight to the window.
            if (HasStyle(SS_NOTIFY)) {
                TellCommand(message == WM_LBUTTONDOWN ? STN_CLICKED : STN_DBLCLK);
            }
            return 0;
        case WM_ENABLE:
            // PaintText uses another colour for a disabled window, so the change has to be painted
            // even when nobody is told of it.
            Invalidate();
            if (HasStyle(SS_NOTIFY)) {
                TellCommand(wParam ? STN_ENABLE : STN_DISABLE);
            }
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_MOUSEMOVE:
        case WM_MOUSELEAVE:
            return 0;  // looks the same
        case WM_SETTEXT: {
            const LRESULT result = CControlWindow::OnMessage(message, wParam, lParam);
            Invalidate();
            return result;
        }
        // STM_SETICON brings the handle in wParam, STM_SETIMAGE in lParam. The image type that
        // STM_SETIMAGE has in wParam is not looked at, as the style decides how the handle is
        // drawn.
        case STM_SETICON:
            return reinterpret_cast<LRESULT>(SetPicture(reinterpret_cast<HGDIOBJ>(wParam)));
        case STM_SETIMAGE:
            return reinterpret_cast<LRESULT>(SetPicture(reinterpret_cast<HGDIOBJ>(lParam)));
        case STM_GETICON:
        case STM_GETIMAGE:
            return reinterpret_cast<LRESULT>(m_picture);
        default:
            return CControlWindow::OnMessage(message, wParam, lParam);
    }
}

// Templates name the picture by number in place of a text.
void CStatic::LoadPicture(const CREATESTRUCTW& data) {
    // With 0 there is no number to load by, and the control starts without a picture.
    const unsigned id = GetResourceNumber(data.lpszName);
    if (id == 0) {
        return;
    }
    const LPCWSTR name = MAKEINTRESOURCEW(id);
    // The picture comes from the module that creates the window. If loading fails, SetPicture gets
    // null, which leaves the control empty and its size as it was.
    SetPicture(GetType() == SS_ICON ? static_cast<HGDIOBJ>(LoadIconW(data.hInstance, name))
                                    : static_cast<HGDIOBJ>(LoadBitmapW(data.hInstance, name)));
}

// Swaps the picture and hands back the old handle, so that the caller can dispose of it. Unless a
// style forbids it, the window takes the size of the picture: a 32 by 32 icon turns a control of
// 100 by 20 into one of 32 by 32, while with SS_CENTERIMAGE it stays 100 by 20. Null removes the
// picture and leaves the size alone.
HGDIOBJ CStatic::SetPicture(HGDIOBJ picture) {
    const HGDIOBJ old = m_picture;
    m_picture = picture;
    const bool keepsSize =
        (GetStyle() & (SS_CENTERIMAGE | SS_REALSIZECONTROL)) != 0 || GetType() == SS_ENHMETAFILE;
    if (picture && !keepsSize) {
        const SIZE size = GetControlPictureSize(picture, GetType() == SS_ICON ? IMAGE_ICON : IMAGE_BITMAP);
        SetWindowPos(m_window, nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    Invalidate();
    return old;
}

void CStatic::Paint(HDC dc, const RECT& client) {
    // Has to come before the drawing: PaintText sets a colour of its own only for a disabled
    // window and otherwise writes with the one the DC holds after this call. The brush is not
    // deleted here, since it belongs to whoever answered.
    const HBRUSH background = AskColours(dc, WM_CTLCOLORSTATIC);
    FillRect(dc, &client, background);
    switch (GetType()) {
        case SS_ICON:
            // The client area starts at 0, 0, so its right and bottom serve as the width and
            // height to stretch the icon to.
            if (HasStyle(SS_REALSIZECONTROL)) {
                DrawIconEx(dc, 0, 0, static_cast<HICON>(m_picture), client.right, client.bottom, 0, nullptr,
                           DI_NORMAL);
            } else {
                DrawControlPicture(dc, client, m_picture, IMAGE_ICON, true);
            }
            break;
        case SS_BITMAP:
            DrawControlPicture(dc, client, m_picture, IMAGE_BITMAP, true);
            break;
        case SS_ENHMETAFILE:
            if (m_picture) {
                PlayEnhMetaFile(dc, reinterpret_cast<HENHMETAFILE>(m_picture), &client);
            }
            break;
        case SS_BLACKRECT:
        case SS_GRAYRECT:
        case SS_WHITERECT: {
            // In the order of the style values, which follow one another, so a subtraction gives
            // the index: SS_GRAYRECT is 0x5 - 0x4 = 1, look::kBorder. The table and the values
            // have to change together.
            const COLORREF colours[] = {look::kText, look::kBorder, look::kSurface};
            look::RoundBox(dc, client, colours[GetType() - SS_BLACKRECT], CLR_NONE, 0);
            break;
        }
        case SS_BLACKFRAME:
        case SS_GRAYFRAME:
        case SS_WHITEFRAME: {
            // Same scheme, counted from SS_BLACKFRAME: SS_WHITEFRAME is 0x9 - 0x7 = 2,
            // look::kSurface. Here the colour goes to the outline and the inside stays unfilled.
            const COLORREF colours[] = {look::kText, look::kBorder, look::kSurface};
            look::RoundBox(dc, client, CLR_NONE, colours[GetType() - SS_BLACKFRAME], 0);
            break;
        }
        case SS_ETCHEDHORZ:
            look::HorizontalLine(dc, client.left, client.right, client.top, look::kDivider);
            break;
        case SS_ETCHEDVERT:
            look::VerticalLine(dc, client.left, client.top, client.bottom, look::kDivider);
            break;
        case SS_ETCHEDFRAME:
            look::RoundBox(dc, client, CLR_NONE, look::kDivider);
            break;
        case SS_OWNERDRAW: {
            // The parent draws over the background filled above. SendMessageW returns after the
            // parent is done, so the structure can live on the stack.
            DRAWITEMSTRUCT item = {};
            item.CtlType = ODT_STATIC;
            item.CtlID = static_cast<UINT>(GetId());
            item.itemAction = ODA_DRAWENTIRE;
            item.itemState = IsWindowEnabled(m_window) ? 0 : ODS_DISABLED;
            item.hwndItem = m_window;
            item.hDC = dc;
            item.rcItem = client;
            SendMessageW(GetParent(m_window), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
            break;
        }
        // The text types, and type values that have no case above.
        default:
            PaintText(dc, client);
    }
}

void CStatic::PaintText(HDC dc, RECT rect) {
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    if (!IsWindowEnabled(m_window)) {
        SetTextColor(dc, look::kTextOff);
    }
    const DWORD type = GetType();
    // Decides against word wrapping. SS_LEFTNOWORDWRAP belongs here but gets no DT_SINGLELINE
    // below, so line breaks within its text still begin new lines.
    const bool oneLine = type == SS_SIMPLE || type == SS_LEFTNOWORDWRAP || HasStyle(SS_CENTERIMAGE) ||
                         (GetStyle() & SS_ELLIPSISMASK) != 0;
    UINT format = type == SS_CENTER ? DT_CENTER : type == SS_RIGHT ? DT_RIGHT : DT_LEFT;
    format |= oneLine && type != SS_LEFTNOWORDWRAP ? DT_SINGLELINE : 0;
    format |= oneLine ? 0 : DT_WORDBREAK;
    // DT_VCENTER works only together with DT_SINGLELINE, which is why SS_CENTERIMAGE counts as one
    // line above.
    format |= HasStyle(SS_CENTERIMAGE) ? DT_VCENTER : 0;
    format |= (GetStyle() & SS_ELLIPSISMASK) ? DT_END_ELLIPSIS : 0;
    format |= HasStyle(SS_NOPREFIX) ? DT_NOPREFIX : GetLetterFormat();
    DrawTextW(dc, GetTextOf(m_window).c_str(), -1, &rect, format);
}

}  // namespace

void RegisterStatic() {
    CControlWindow::Register<CStatic>(WC_STATICW);
}
