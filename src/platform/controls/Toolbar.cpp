/*
 * Implements the toolbar window class: a row of buttons that shows images and texts, follows mouse
 * and keyboard and reports to its parent. Messages change m_buttons or the settings and mark the
 * layout as stale; EnsureLayout computes the rectangles again once a hit test, a query or painting
 * needs them. OnMessage handles the window's own messages and passes the control's range to
 * OnButtonMessage, then to OnSetting. A press leads through OnPress and OnRelease to Click, or to
 * DropDown. The parent may change or destroy the toolbar while it answers a notification, so
 * values needed afterwards are copied or checked again.
 */
#include "platform/controls/Toolbar.h"

#include <algorithm>
#include <cwctype>

#include "platform/controls/BarControls.h"
#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/ToolTip.h"
#include "platform/controls/ToolbarButtons.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Resources.h"

namespace {

// Pixels of this colour in an added bitmap become transparent.
constexpr COLORREF kMaskColour = RGB(0xC0, 0xC0, 0xC0);

class CToolbar : public CControlWindow {
    // Destroys just the list made by AddImages. Lists set by message stay with whoever set them.
    ~CToolbar() override {
        if (m_ownImages)
            ImageList_Destroy(m_ownImages);
    }
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    LRESULT OnButtonMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnSetting(UINT message, WPARAM wParam, LPARAM lParam);
    void Paint(HDC dc, const RECT& client) override;
    void OnFontChanged() override { Relayout(); }
    bool OnKey(UINT key) override;
    void OnHotChanged() override {
        if (!IsHot())
            SetHotItem(-1, HICF_MOUSE);
    }

    // A window set with TB_SETPARENT comes before the real parent. It receives WM_COMMAND and the
    // questions of the tip.
    HWND GetTarget() const { return m_parent ? m_parent : GetParent(m_window); }
    int FindCommand(int command) const;
    int FindAt(POINT point);
    void Insert(size_t at, const TBBUTTON& source);
    void TakeNumberedText(CToolbarButton* button, int first) const;
    int AddStrings(HINSTANCE module, LPARAM text);
    int AddImages(int count, const TBADDBITMAP& source);
    // A list set by message comes before the one made from added bitmaps.
    HIMAGELIST GetImages() const { return m_images ? m_images : m_ownImages; }
    LRESULT SetState(int index, BYTE state);
    LRESULT ChangeState(int command, BYTE bit, bool on);
    void ReadInfo(int index, TBBUTTONINFOW* info) const;
    void TakeInfo(int index, const TBBUTTONINFOW& info);

    // Merely marks the layout, so a series of changes costs one computation, done at the next
    // EnsureLayout.
    void Relayout() {
        m_isLaidOut = false;
        Invalidate();
    }
    void EnsureLayout();
    void UpdateTips();
    void FitToParent();

    void SetHotItem(int index, DWORD reason);
    int FindNext(int from, int step) const;
    void OnPress(POINT point, bool isDouble);
    void OnRelease(POINT point);
    void Click(int index);
    bool DropDown(int index);
    LRESULT AskAboutDrawing(DWORD stage, HDC dc, const RECT& rect, int index) const;
    void PaintButton(HDC dc, const CToolbarButton& button, bool isHot, bool isPressed);

    std::vector<CToolbarButton> m_buttons;
    // Buttons refer to these by index. The list only grows, so a number once given out stays
    // valid.
    std::vector<std::wstring> m_strings;
    HIMAGELIST m_images = nullptr, m_hotImages = nullptr, m_disabledImages = nullptr, m_ownImages = nullptr;
    CToolbarMetrics m_metrics;
    // The first is the image size for bitmaps that don't tell it themselves, the second the extent
    // of all buttons after the layout.
    SIZE m_bitmapSize{16, 16}, m_all{};
    HWND m_parent = nullptr, m_tips = nullptr;
    // Indexes into m_buttons, -1 for none. Inserting or deleting a button resets them, as the
    // later buttons move.
    int m_hot = -1, m_pressed = -1;
    // m_isPlacing is up while the toolbar is being fitted to its parent, so that WM_SIZE doesn't
    // start that again. m_isIn tells whether the pointer is still over the pressed button.
    bool m_isLaidOut = false, m_isPlacing = false, m_isIn = false;
};

// Separators are passed over, so their number can't hide a button's. With equal commands the first
// button wins.
int CToolbar::FindCommand(int command) const {
    for (size_t i = 0; i < m_buttons.size(); ++i)
        if (m_buttons[i].command == command && !m_buttons[i].IsSeparator())
            return static_cast<int>(i);
    return -1;
}

// Rectangles don't include their right and bottom edge, so a point between two neighbours belongs
// to one of them.
int CToolbar::FindAt(POINT point) {
    EnsureLayout();
    for (size_t i = 0; i < m_buttons.size(); ++i)
        if (!m_buttons[i].IsSeparator() && PtInRect(&m_buttons[i].rect, point))
            return static_cast<int>(i);
    return -1;
}

void CToolbar::EnsureLayout() {
    if (m_isLaidOut)
        return;
    // Set before the work, so a call that comes back in through a message returns at once instead
    // of starting over.
    m_isLaidOut = true;
    m_metrics.style = GetStyle();
    m_metrics.font = GetFont();
    int width = m_bitmapSize.cx, height = m_bitmapSize.cy;
    if (GetImages())
        ImageList_GetIconSize(GetImages(), &width, &height);
    else
        width = height = 0;
    m_metrics.image = {width, height};
    m_metrics.room = GetClient().right;
    m_all = LayOutToolbar(m_metrics, &m_buttons);
    // The tools need the new rectangles, so this comes last.
    UpdateTips();
}

// Runs after each layout and adds all the buttons again. The tip replaces a tool that has the same
// window and number, so nothing is doubled and the rectangles stay current.
void CToolbar::UpdateTips() {
    if (!HasStyle(TBSTYLE_TOOLTIPS))
        return;
    if (!m_tips)
        m_tips = CreateWindowExW(WS_EX_TOPMOST, TOOLTIPS_CLASSW, L"", WS_POPUP, 0, 0, 0, 0, m_window, nullptr, nullptr, nullptr);
    for (const CToolbarButton& button : m_buttons) {
        if (button.IsSeparator())
            continue;
        TOOLINFOW tool{};
        tool.cbSize = sizeof tool;
        tool.hwnd = m_window;
        // The command, not the index, which changes when buttons are inserted. WM_NOTIFY finds the
        // button again by it.
        tool.uId = static_cast<UINT_PTR>(button.command);
        tool.rect = button.rect;
        // The tip asks for the text when it is about to show, and the question arrives in
        // OnMessage as WM_NOTIFY.
        tool.lpszText = LPSTR_TEXTCALLBACKW;
        SendMessageW(m_tips, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
}

void CToolbar::FitToParent() {
    // Computed anew in any case, since the style or the room may have changed without a Relayout.
    m_isLaidOut = false;
    EnsureLayout();
    // What is fitted is the thickness: the width of a vertical bar, the height of a horizontal
    // one. The divider adds 2, so buttons 28 high make a bar of 30.
    const int size = HasStyle(CCS_VERT) ? m_all.cx : m_all.cy;
    FitBarToParent(m_window, size + (HasStyle(CCS_NODIVIDER) ? 0 : 2), &m_isPlacing);
}

void CToolbar::Insert(size_t at, const TBBUTTON& source) {
    CToolbarButton button;
    button.image = source.iBitmap;
    button.command = source.idCommand;
    button.state = source.fsState;
    button.style = source.fsStyle;
    button.data = source.dwData;
    // A value above 0xFFFF is a pointer to a text, which is copied; 0 to 0xFFFF is an index into
    // m_strings; a negative one means no text.
    if (!button.IsSeparator() && source.iString > 0xFFFF)
        button.text = reinterpret_cast<LPCWSTR>(source.iString);
    else if (!button.IsSeparator() && source.iString >= 0)
        button.textNumber = static_cast<int>(source.iString);
    // If the string isn't there yet, the button keeps its number and AddStrings supplies the text
    // later.
    TakeNumberedText(&button, 0);
    // A place behind the end appends.
    m_buttons.insert(m_buttons.begin() + static_cast<std::ptrdiff_t>(std::min(at, m_buttons.size())), std::move(button));
    m_hot = m_pressed = -1;
    Relayout();
}

void CToolbar::TakeNumberedText(CToolbarButton* button, int first) const {
    // Looks at strings from first on, so adding strings doesn't overwrite the text of buttons
    // served earlier. With 3 strings present and 2 added, first is 3 and only the numbers 3 and 4
    // take a text.
    if (button->textNumber >= first && button->textNumber < static_cast<int>(m_strings.size()))
        button->text = m_strings[static_cast<size_t>(button->textNumber)];
}

// Returns the index of the first new string. The text is either the number of a string resource or
// a list in memory.
int CToolbar::AddStrings(HINSTANCE module, LPARAM text) {
    const auto first = static_cast<int>(m_strings.size());
    if (IS_INTRESOURCE(reinterpret_cast<const void*>(text))) {
        const std::wstring all = LoadStringResource(module, static_cast<UINT>(text));
        if (all.empty())
            return -1;
        // The first character parts the texts.
        for (size_t at = 1; at < all.size();) {
            // With "|Open|Save" the bar is the separator and two strings result. The last one has
            // no separator behind it, so the end of the text stands in; a separator at the very
            // end adds no empty string.
            const size_t end = std::min(all.find(all[0], at), all.size());
            m_strings.push_back(all.substr(at, end - at));
            at = end + 1;
        }
    } else {
        // The strings follow one another, each with its terminating null, and an empty one ends
        // the list. A single string therefore needs a second null behind it.
        for (auto at = reinterpret_cast<LPCWSTR>(text); *at; at += m_strings.back().size() + 1)
            m_strings.emplace_back(at);
    }
    for (CToolbarButton& button : m_buttons)
        TakeNumberedText(&button, first);
    Relayout();
    return first;
}

int CToolbar::AddImages(int count, const TBADDBITMAP& source) {
    // With a module, nID is a resource number and the bitmap is loaded and freed here. Without one
    // it is a bitmap handle that stays the caller's.
    const bool isOurs = source.hInst != nullptr;
    const HBITMAP bitmap = isOurs ? LoadBitmapW(source.hInst, MAKEINTRESOURCEW(static_cast<unsigned>(source.nID))) : reinterpret_cast<HBITMAP>(source.nID);
    if (!bitmap)
        return -1;
    if (!m_ownImages) {
        // The row of images tells their size; the toolbar may hear of it only later.
        BITMAP row{};
        GetObjectW(bitmap, sizeof row, &row);
        const bool isRow = count > 0 && row.bmWidth >= count && row.bmHeight > 0;
        // Four images in a bitmap of 96 by 24 are 24 by 24 each. This happens for the first
        // bitmap; later ones are cut to the same size.
        const SIZE size = isRow ? SIZE{row.bmWidth / count, row.bmHeight} : m_bitmapSize;
        m_ownImages = ImageList_Create(size.cx, size.cy, ILC_COLOR32 | ILC_MASK, count, 8);
    }
    // Gives the index of the first new image, or -1. The list copies the pixels, so the loaded
    // bitmap can go right after.
    const int first = ImageList_AddMasked(m_ownImages, bitmap, kMaskColour);
    if (isOurs)
        DeleteObject(bitmap);
    Relayout();
    return first;
}

LRESULT CToolbar::SetState(int index, BYTE state) {
    if (index < 0 || index >= static_cast<int>(m_buttons.size()))
        return FALSE;
    CToolbarButton& button = m_buttons[static_cast<size_t>(index)];
    // Holds the bits that differ. Hiding or wrapping a button moves others and needs a new layout;
    // for the rest it is enough to repaint this one.
    const BYTE changed = button.state ^ state;
    button.state = state;
    if (changed & (TBSTATE_HIDDEN | TBSTATE_WRAP))
        Relayout();
    else if (changed)
        Invalidate(button.rect);
    return TRUE;
}

// Used for messages that name a button by command and for clicks. Returns FALSE for an unknown
// command.
LRESULT CToolbar::ChangeState(int command, BYTE bit, bool on) {
    const int index = FindCommand(command);
    if (index < 0)
        return FALSE;
    const BYTE state = m_buttons[static_cast<size_t>(index)].state;
    // Checking one button of a group unchecks the rest. The walk goes both ways and ends at the
    // first button without BTNS_GROUP, so a group is an unbroken run: with B, C and D side by
    // side, checking C clears B and D.
    if (bit == TBSTATE_CHECKED && on && (m_buttons[static_cast<size_t>(index)].style & BTNS_GROUP))
        for (const int step : {-1, 1})
            for (int i = index + step; i >= 0 && i < static_cast<int>(m_buttons.size()) && (m_buttons[static_cast<size_t>(i)].style & BTNS_GROUP); i += step)
                SetState(i, m_buttons[static_cast<size_t>(i)].state & static_cast<BYTE>(~TBSTATE_CHECKED));
    return SetState(index, static_cast<BYTE>(on ? state | bit : state & ~bit));
}

// Fills just the fields named in dwMask. The size comes from the rectangle, so the caller makes
// sure of the layout first.
void CToolbar::ReadInfo(int index, TBBUTTONINFOW* info) const {
    const CToolbarButton& button = m_buttons[static_cast<size_t>(index)];
    if (info->dwMask & TBIF_IMAGE)
        info->iImage = button.image;
    if (info->dwMask & TBIF_TEXT && info->pszText)
        CopyText(button.text, info->pszText, static_cast<size_t>(std::max(info->cchText, 0)));
    if (info->dwMask & TBIF_STATE)
        info->fsState = button.state;
    if (info->dwMask & TBIF_STYLE)
        info->fsStyle = button.style;
    if (info->dwMask & TBIF_LPARAM)
        info->lParam = button.data;
    if (info->dwMask & TBIF_COMMAND)
        info->idCommand = button.command;
    if (info->dwMask & TBIF_SIZE)
        info->cx = static_cast<WORD>(button.rect.right - button.rect.left);
}

// The counterpart of ReadInfo. The width set here is a wish that the layout takes up, while
// ReadInfo reports the width that came out.
void CToolbar::TakeInfo(int index, const TBBUTTONINFOW& info) {
    CToolbarButton& button = m_buttons[static_cast<size_t>(index)];
    if (info.dwMask & TBIF_IMAGE)
        button.image = info.iImage;
    if (info.dwMask & TBIF_TEXT)
        button.text = info.pszText ? info.pszText : L"";
    if (info.dwMask & TBIF_STYLE)
        button.style = info.fsStyle;
    if (info.dwMask & TBIF_LPARAM)
        button.data = info.lParam;
    if (info.dwMask & TBIF_COMMAND)
        button.command = info.idCommand;
    if (info.dwMask & TBIF_SIZE)
        button.width = info.cx;
    if (info.dwMask & TBIF_STATE)
        button.state = info.fsState;
    // Text, image, style, width and state can all move the buttons, so the layout is renewed
    // whatever was set.
    Relayout();
}

LRESULT CToolbar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // UpdateTips adds the tools without TTF_SUBCLASS, so the tip doesn't watch this window and has
    // to be told of the mouse.
    if (m_tips && ((message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) || message == WM_MOUSELEAVE)) {
        MSG relayed{m_window, message, wParam, lParam, 0, {}};
        GetCursorPos(&relayed.pt);
        SendMessageW(m_tips, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&relayed));
    }
    // Has a meaning for mouse messages only, which carry client coordinates in lParam.
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_SIZE:
            if (!m_isPlacing)
                HasStyle(CCS_NORESIZE) ? Relayout() : FitToParent();
            return 0;
        case WM_MOUSEMOVE: {
            const LRESULT result = CControlWindow::OnMessage(message, wParam, lParam);
            // While a button is held, the pointer just decides whether it looks pressed; no other
            // button becomes hot.
            if (GetCapture() == m_window) {
                const bool isIn = FindAt(point) == m_pressed;
                if (isIn != m_isIn) {
                    m_isIn = isIn;
                    Invalidate();
                }
            } else {
                SetHotItem(FindAt(point), HICF_MOUSE);
            }
            return result;
        }
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnPress(point, message == WM_LBUTTONDBLCLK);
            return 0;
        case WM_LBUTTONUP:
            OnRelease(point);
            return 0;
        case WM_NCMOUSEMOVE:  // onto what a bar built on this one draws beside the buttons
            SetHotItem(-1, HICF_MOUSE);
            break;
        case WM_GETDLGCODE:
            // Makes a dialog leave the arrow keys to the toolbar, where OnKey uses them.
            return DLGC_WANTARROWS;
        case WM_SETFOCUS:
            // With the focus and no hot button the first usable one becomes hot, so that the
            // keyboard has a starting point.
            if (m_hot < 0)
                SetHotItem(FindNext(-1, 1), HICF_OTHER);
            break;
        case WM_KILLFOCUS:
            // While the pointer is over the toolbar the hot button belongs to the mouse and stays.
            if (!IsHot())
                SetHotItem(-1, HICF_OTHER);
            break;
        // Losing the capture in whatever way ends the press. ReleaseCapture in OnRelease leads
        // here as well.
        case WM_CAPTURECHANGED:
            m_pressed = -1;
            Invalidate();
            return 0;
        case WM_RBUTTONUP: {
            NMTOOLBARW notice{};
            const int index = FindAt(point);
            notice.iItem = index >= 0 ? m_buttons[static_cast<size_t>(index)].command : -1;
            // A nonzero answer means that the parent dealt with the click; otherwise the usual
            // handling follows.
            if (TellNotify(NM_RCLICK, &notice.hdr))
                return 0;
            break;
        }
        case WM_NOTIFY: {
            const auto* const header = reinterpret_cast<const NMHDR*>(lParam);
            if (!header || header->hwndFrom != m_tips)
                break;
            // The tip's owner is this window, so its notifications are passed on unchanged to the
            // one that knows the texts.
            const LRESULT result = SendMessageW(GetTarget(), message, wParam, lParam);
            // Nobody knew a text: the button's own one helps while it is not shown.
            if (header->code == TTN_GETDISPINFOW) {
                auto* const asked = reinterpret_cast<NMTTDISPINFOW*>(lParam);
                const int index = FindCommand(static_cast<int>(header->idFrom));
                // Needs an answer that is still an empty text, not a string number. A text already
                // visible on the button would only be repeated by the tip.
                if (!IS_INTRESOURCE(asked->lpszText) && !*asked->lpszText && index >= 0 && !m_metrics.ShowsText(m_buttons[static_cast<size_t>(index)]))
                    CopyText(m_buttons[static_cast<size_t>(index)].text, asked->szText, std::size(asked->szText));
            }
            return result;
        }
        default:
            break;
    }
    if (message >= 0x400 && message < 0x500) {
        // Zero and -1 are real answers, so the mark lies beyond 32 bits; this needs an LRESULT of
        // 64 bits.
        const LRESULT unknown = LRESULT(1) << 40;
        LRESULT result = OnButtonMessage(message, wParam, lParam);
        // Settings are tried after the buttons. What neither knows goes on to the base class, as
        // do messages outside the range.
        if (result == unknown)
            result = OnSetting(message, wParam, lParam);
        if (result != unknown)
            return result;
    }
    return CControlWindow::OnMessage(message, wParam, lParam);
}

// Answers a number that no message has for what it doesn't know.
LRESULT CToolbar::OnButtonMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Most messages here name a button by command, some by place. Both readings of wParam are
    // prepared, and each case picks its own.
    const int command = static_cast<int>(wParam), index = FindCommand(command);
    const auto has = [&](BYTE bit) { return index >= 0 && (m_buttons[static_cast<size_t>(index)].state & bit) != 0; };
    // The comparison is unsigned, so a negative place sent as a large number fails too.
    const bool isPlace = wParam < m_buttons.size();
    switch (message) {
        // On or off is in the low word alone; the upper half of lParam is ignored.
        case TB_ENABLEBUTTON: return ChangeState(command, TBSTATE_ENABLED, LOWORD(static_cast<uintptr_t>(lParam)) != 0);
        case TB_CHECKBUTTON: return ChangeState(command, TBSTATE_CHECKED, LOWORD(static_cast<uintptr_t>(lParam)) != 0);
        case TB_PRESSBUTTON: return ChangeState(command, TBSTATE_PRESSED, LOWORD(static_cast<uintptr_t>(lParam)) != 0);
        case TB_HIDEBUTTON: return ChangeState(command, TBSTATE_HIDDEN, LOWORD(static_cast<uintptr_t>(lParam)) != 0);
        case TB_ISBUTTONENABLED: return has(TBSTATE_ENABLED);
        case TB_ISBUTTONCHECKED: return has(TBSTATE_CHECKED);
        case TB_ISBUTTONPRESSED: return has(TBSTATE_PRESSED);
        case TB_ISBUTTONHIDDEN: return has(TBSTATE_HIDDEN);
        // An unknown command gives index -1, which SetState refuses.
        case TB_SETSTATE: return SetState(index, static_cast<BYTE>(lParam));
        case TB_GETSTATE: return index < 0 ? -1 : m_buttons[static_cast<size_t>(index)].state;
        case TB_COMMANDTOINDEX: return index;
        case TB_BUTTONCOUNT: return static_cast<LRESULT>(m_buttons.size());
        case TB_ADDBUTTONSW:
            // lParam points to wParam structs in a row, appended in their order.
            for (size_t i = 0; lParam && i < wParam; ++i)
                Insert(m_buttons.size(), reinterpret_cast<const TBBUTTON*>(lParam)[i]);
            return lParam != 0;
        case TB_INSERTBUTTONW:
            if (lParam)
                Insert(wParam, *reinterpret_cast<const TBBUTTON*>(lParam));
            return lParam != 0;
        case TB_DELETEBUTTON:
            if (!isPlace)
                return FALSE;
            // The tool is named by the command, which has to be read before the button is erased.
            if (m_tips) {
                TOOLINFOW tool{};
                tool.hwnd = m_window;
                tool.uId = static_cast<UINT_PTR>(m_buttons[wParam].command);
                SendMessageW(m_tips, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
            }
            m_buttons.erase(m_buttons.begin() + static_cast<std::ptrdiff_t>(wParam));
            m_hot = m_pressed = -1;
            Relayout();
            return TRUE;
        case TB_GETBUTTON: {
            if (!isPlace || !lParam)
                return FALSE;
            const CToolbarButton& button = m_buttons[wParam];
            *reinterpret_cast<TBBUTTON*>(lParam) = {button.image, button.command, button.state, button.style, button.data,
                                                    reinterpret_cast<INT_PTR>(button.text.c_str())};
            return TRUE;
        }
        case TB_GETITEMRECT:
        case TB_GETRECT: {
            // The two messages differ just in how they name the button: TB_GETRECT by command,
            // TB_GETITEMRECT by place.
            const int at = message == TB_GETRECT ? index : isPlace ? static_cast<int>(wParam) : -1;
            if (at < 0 || !lParam)
                return FALSE;
            EnsureLayout();
            *reinterpret_cast<RECT*>(lParam) = m_buttons[static_cast<size_t>(at)].rect;
            // For a hidden button the rectangle is written, yet the answer is FALSE.
            return !m_buttons[static_cast<size_t>(at)].IsHidden();
        }
        case TB_GETBUTTONINFOW:
        case TB_SETBUTTONINFOW: {
            auto* const info = reinterpret_cast<TBBUTTONINFOW*>(lParam);
            // TBIF_BYINDEX in the mask turns wParam from a command into a place.
            const int at = info && (info->dwMask & TBIF_BYINDEX) ? (isPlace ? static_cast<int>(wParam) : -1) : index;
            if (!info || at < 0)
                return message == TB_GETBUTTONINFOW ? -1 : FALSE;
            EnsureLayout();
            if (message == TB_GETBUTTONINFOW)
                ReadInfo(at, info);
            else
                TakeInfo(at, *info);
            // Reading answers with the index, where 0 is valid, so its failure is -1; setting
            // answers TRUE or FALSE.
            return message == TB_GETBUTTONINFOW ? at : TRUE;
        }
        case TB_GETBUTTONTEXTW:
            if (index < 0)
                return -1;
            // Callers ask without a buffer first to learn the length, which doesn't count the
            // terminating null. The buffer must have room for one character more.
            if (lParam)
                CopyText(m_buttons[static_cast<size_t>(index)].text, reinterpret_cast<LPWSTR>(lParam), m_buttons[static_cast<size_t>(index)].text.size() + 1);
            return static_cast<LRESULT>(m_buttons[static_cast<size_t>(index)].text.size());
        case TB_HITTEST:
            return lParam ? FindAt(*reinterpret_cast<const POINT*>(lParam)) : -1;
        case TB_GETHOTITEM:
            return m_hot;
        case TB_SETHOTITEM: {
            const int before = m_hot;
            // A place that doesn't exist, such as -1, makes no button hot.
            SetHotItem(isPlace ? static_cast<int>(wParam) : -1, HICF_OTHER);
            return before;
        }
        case TB_MAPACCELERATORW:
            for (const CToolbarButton& button : m_buttons) {
                // Without an ampersand find gives npos, and adding 1 wraps to 0, so the first
                // letter counts: "E&xit" answers to x, "Save" to s. An empty text fails the size
                // test.
                const size_t at = button.text.find(L'&');
                if (at + 1 < button.text.size() && towlower(static_cast<wint_t>(button.text[at + 1])) == towlower(static_cast<wint_t>(wParam)) && lParam) {
                    *reinterpret_cast<UINT*>(lParam) = static_cast<UINT>(button.command);
                    return TRUE;
                }
            }
            return FALSE;
        default:
            return LRESULT(1) << 40;
    }
}

LRESULT CToolbar::OnSetting(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto setImages = [&](HIMAGELIST* list) {
        // Answers with the former list, which remains the caller's to destroy.
        const HIMAGELIST before = std::exchange(*list, reinterpret_cast<HIMAGELIST>(lParam));
        Relayout();
        return reinterpret_cast<LRESULT>(before);
    };
    // Two values of 16 bits in one number: the low word is the width, the high word the height.
    const SIZE size{LOWORD(static_cast<uintptr_t>(lParam)), HIWORD(static_cast<uintptr_t>(lParam))};
    switch (message) {
        case TB_BUTTONSTRUCTSIZE: return 0;
        case TB_ADDBITMAP: return lParam ? AddImages(static_cast<int>(wParam), *reinterpret_cast<const TBADDBITMAP*>(lParam)) : -1;
        case TB_ADDSTRINGW: return lParam ? AddStrings(reinterpret_cast<HINSTANCE>(wParam), lParam) : -1;
        case TB_SETBITMAPSIZE: m_bitmapSize = size; Relayout(); return TRUE;
        case TB_SETBUTTONSIZE: m_metrics.least = size; Relayout(); return TRUE;
        case TB_GETBUTTONSIZE: {
            EnsureLayout();
            // The first visible button stands for all. Without one the answer is the least width
            // and the height of the whole layout.
            const auto button = std::find_if(m_buttons.begin(), m_buttons.end(), [](const CToolbarButton& b) { return !b.IsSeparator() && !b.IsHidden(); });
            const RECT rect = button == m_buttons.end() ? RECT{0, 0, m_metrics.least.cx, m_all.cy} : button->rect;
            return MAKELPARAM(static_cast<unsigned>(rect.right - rect.left), static_cast<unsigned>(rect.bottom - rect.top));
        }
        case TB_SETBUTTONWIDTH: m_metrics.least.cx = size.cx; Relayout(); return TRUE;
        case TB_SETMAXTEXTROWS: m_metrics.textRows = static_cast<int>(wParam); Relayout(); return TRUE;
        case TB_AUTOSIZE: FitToParent(); return 0;
        case TB_SETIMAGELIST: return setImages(&m_images);
        case TB_GETIMAGELIST: return reinterpret_cast<LRESULT>(GetImages());
        case TB_SETHOTIMAGELIST: return setImages(&m_hotImages);
        case TB_GETHOTIMAGELIST: return reinterpret_cast<LRESULT>(m_hotImages);
        case TB_SETDISABLEDIMAGELIST: return setImages(&m_disabledImages);
        // The upper 16 bits are the general window styles and are kept; the lower 16 belong to the
        // toolbar and are replaced. 0x56000800 with 0x1100 becomes 0x56001100.
        case TB_SETSTYLE: SetWindowLongW(m_window, GWL_STYLE, static_cast<LONG>((GetStyle() & 0xFFFF0000) | (static_cast<DWORD>(lParam) & 0xFFFF))); Relayout(); return 0;
        case TB_GETSTYLE: return static_cast<LRESULT>(GetStyle());
        case TB_SETEXTENDEDSTYLE: {
            // A mask of 0 stands for all bits. With 0x1 set, mask 0x8 and value 0x8 give 0x9.
            const DWORD before = m_metrics.exStyle, mask = wParam ? static_cast<DWORD>(wParam) : ~0u;
            m_metrics.exStyle = (before & ~mask) | (static_cast<DWORD>(lParam) & mask);
            Relayout();
            return static_cast<LRESULT>(before);
        }
        case TB_GETEXTENDEDSTYLE: return static_cast<LRESULT>(m_metrics.exStyle);
        case TB_SETPADDING: m_metrics.padding = size; Relayout(); return 0;
        case TB_GETPADDING: return MAKELPARAM(static_cast<unsigned>(m_metrics.padding.cx), static_cast<unsigned>(m_metrics.padding.cy));
        case TB_GETMAXSIZE:
            // The extent is a result of the layout and may be out of date until then.
            EnsureLayout();
            if (lParam)
                *reinterpret_cast<SIZE*>(lParam) = m_all;
            return TRUE;
        case TB_SETPARENT: return reinterpret_cast<LRESULT>(std::exchange(m_parent, reinterpret_cast<HWND>(wParam)));
        // The tip is created in the course of a layout, so one is made sure of before the handle
        // is given out.
        case TB_GETTOOLTIPS: EnsureLayout(); return reinterpret_cast<LRESULT>(m_tips);
        case TB_SETTOOLTIPS: m_tips = reinterpret_cast<HWND>(wParam); return 0;
        default: return LRESULT(1) << 40;
    }
}

// --- Mouse ---

void CToolbar::SetHotItem(int index, DWORD reason) {
    // A disabled button counts as none. Callers pass -1 or an index that exists.
    if (index >= 0 && !m_buttons[static_cast<size_t>(index)].IsEnabled())
        index = -1;
    if (index == m_hot)
        return;
    // Gives 0 for no button, and for an index that has fallen out of range.
    const auto getCommand = [&](int i) { return i >= 0 && i < static_cast<int>(m_buttons.size()) ? m_buttons[static_cast<size_t>(i)].command : 0; };
    NMTBHOTITEM notice{};
    notice.idOld = getCommand(m_hot);
    notice.idNew = getCommand(index);
    // Tells the parent whether the toolbar had no hot button before, or has none afterwards.
    notice.dwFlags = reason | (m_hot < 0 ? HICF_ENTERING : 0) | (index < 0 ? HICF_LEAVING : 0);
    // A nonzero answer forbids the change, and the old button stays hot.
    if (TellNotify(TBN_HOTITEMCHANGE, &notice.hdr) || !IsAlive())
        return;
    // Both buttons are painted again, the one that loses the highlight and the one that gets it.
    // The indexes are tested once more, since the parent may have removed buttons.
    for (const int changed : {m_hot, index})
        if (changed >= 0 && changed < static_cast<int>(m_buttons.size()))
            Invalidate(m_buttons[static_cast<size_t>(changed)].rect);
    m_hot = index < static_cast<int>(m_buttons.size()) ? index : -1;
}

// The next button that can be used, round and round; -1 for none.
int CToolbar::FindNext(int from, int step) const {
    const auto count = static_cast<int>(m_buttons.size());
    // Going back from no button starts behind the last one, so that the last is tried first.
    int at = from < 0 && step < 0 ? count : from;
    for (int tries = 0; tries < count; ++tries) {
        // Adding count keeps the sum from going negative: with 5 buttons, a step back from 0 gives
        // (0 - 1 + 5) % 5 = 4. The button started from is tried last, so the search ends after one
        // round.
        at = (at + step + count) % count;
        const CToolbarButton& button = m_buttons[static_cast<size_t>(at)];
        if (button.IsEnabled() && !button.IsHidden())
            return at;
    }
    return -1;
}

// Returns whether the key was used.
bool CToolbar::OnKey(UINT key) {
    const bool hasHot = m_hot >= 0 && m_hot < static_cast<int>(m_buttons.size());
    switch (key) {
        case VK_LEFT:
        case VK_UP:
            SetHotItem(FindNext(m_hot, -1), HICF_ARROWKEYS);
            return true;
        case VK_DOWN:
            // On a button with a menu, down opens it; on others it moves on like the right arrow.
            if (hasHot && (m_buttons[static_cast<size_t>(m_hot)].style & (BTNS_DROPDOWN | BTNS_WHOLEDROPDOWN))) {
                DropDown(m_hot);
                return true;
            }
            [[fallthrough]];
        case VK_RIGHT:
            SetHotItem(FindNext(m_hot, 1), HICF_ARROWKEYS);
            return true;
        case VK_SPACE:
        case VK_RETURN:
            if (hasHot)
                Click(m_hot);
            // Without a hot button the key is left for others to use.
            return hasHot;
        default:
            return false;
    }
}

void CToolbar::OnPress(POINT point, bool) {
    const int index = FindAt(point);
    if (index < 0 || !m_buttons[static_cast<size_t>(index)].IsEnabled())
        return;
    const CToolbarButton& button = m_buttons[static_cast<size_t>(index)];
    const RECT arrow = button.GetArrowRect();
    // The whole button opens the menu if its style says so or if no separate arrows are drawn.
    // Otherwise a press beside the arrow is an ordinary one.
    const bool isWhole = (button.style & BTNS_WHOLEDROPDOWN) || !(m_metrics.exStyle & TBSTYLE_EX_DRAWDDARROWS);
    if ((button.style & (BTNS_DROPDOWN | BTNS_WHOLEDROPDOWN)) && (isWhole || PtInRect(&arrow, point)) && DropDown(index))
        return;
    // The command is sent on release, not here. The capture brings the release to this window even
    // when the pointer has left it.
    m_pressed = index;
    m_isIn = true;
    SetCapture(m_window);
    Invalidate();
}

// The menu is up while the parent answers. False when the press is an ordinary one.
bool CToolbar::DropDown(int index) {
    // The index may be wrong by the time the parent has answered; the command finds the button
    // again, or finds none.
    const int command = m_buttons[static_cast<size_t>(index)].command;
    m_buttons[static_cast<size_t>(index)].state |= TBSTATE_PRESSED;
    Invalidate();
    // Paints the pressed look right away, as the notification may not return until the menu is
    // closed.
    UpdateWindow(m_window);
    NMTOOLBARW notice{};
    notice.iItem = command;
    notice.rcButton = m_buttons[static_cast<size_t>(index)].rect;
    const LRESULT answer = TellNotify(TBN_DROPDOWN, &notice.hdr);
    if (IsAlive())
        ChangeState(command, TBSTATE_PRESSED, false);
    // With TBDDRET_NODEFAULT the caller goes on as for a button without a menu.
    return answer != TBDDRET_NODEFAULT;
}

void CToolbar::OnRelease(POINT point) {
    // Without the capture the press began elsewhere or was broken off.
    if (GetCapture() != m_window)
        return;
    // Copied and cleared first, because ReleaseCapture sends WM_CAPTURECHANGED, which resets
    // m_pressed. Letting go over a different button is no click.
    const int pressed = m_pressed;
    const bool isClick = pressed >= 0 && FindAt(point) == pressed;
    m_pressed = -1;
    ReleaseCapture();
    if (isClick && IsAlive())
        Click(pressed);
}

// Shared by the mouse and the keyboard. The check mark changes first, so the parent already sees
// the new state when it is told.
void CToolbar::Click(int index) {
    const int command = m_buttons[static_cast<size_t>(index)].command;
    const BYTE style = m_buttons[static_cast<size_t>(index)].style;
    if (style & BTNS_CHECK)
        ChangeState(command, TBSTATE_CHECKED, (style & BTNS_GROUP) || !(m_buttons[static_cast<size_t>(index)].state & TBSTATE_CHECKED));
    Invalidate();
    // Fetched before NM_CLICK, whose receiver may destroy this toolbar. From there on just local
    // values are used, and WM_COMMAND still goes out.
    const HWND target = GetTarget(), window = m_window;
    NMTOOLBARW notice{};
    notice.iItem = command;
    TellNotify(NM_CLICK, &notice.hdr);
    SendMessageW(target, WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(command), 0), reinterpret_cast<LPARAM>(window));
}

// --- Painting ---

LRESULT CToolbar::AskAboutDrawing(DWORD stage, HDC dc, const RECT& rect, int index) const {
    // Asks the parent at one stage of the drawing and returns its CDRF flags. Index -1 stands for
    // the toolbar as a whole and leaves the item's fields zero.
    NMCUSTOMDRAW notice{};
    notice.dwDrawStage = stage;
    notice.hdc = dc;
    notice.rc = rect;
    if (index >= 0) {
        const CToolbarButton& button = m_buttons[static_cast<size_t>(index)];
        notice.dwItemSpec = static_cast<DWORD_PTR>(button.command);
        notice.lItemlParam = static_cast<LPARAM>(button.data);
        notice.uItemState = (index == m_hot ? CDIS_HOT : 0) | (button.state & TBSTATE_CHECKED ? CDIS_CHECKED : 0) |
                            (button.state & TBSTATE_PRESSED ? CDIS_SELECTED : 0) | (button.IsEnabled() ? 0 : CDIS_DISABLED);
    }
    return TellNotify(NM_CUSTOMDRAW, &notice.hdr);
}

void CToolbar::Paint(HDC dc, const RECT& client) {
    EnsureLayout();
    const HBRUSH face = CreateSolidBrush(look::kFace);
    // The background is filled before the parent is asked, so it can draw on top, and it is there
    // even if the parent skips the rest.
    FillRect(dc, &client, face);
    DeleteObject(face);
    const LRESULT wishes = AskAboutDrawing(CDDS_PREPAINT, dc, client, -1);
    if (wishes & CDRF_SKIPDEFAULT)
        return;
    const CSelectedObject font(dc, GetFont() ? GetFont() : GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    // The parent is asked between the buttons and may delete some or the whole toolbar, hence the
    // repeated tests here and before PaintButton.
    for (size_t i = 0; i < m_buttons.size() && IsAlive(); ++i) {
        if (m_buttons[i].IsHidden() || !RectVisible(dc, &m_buttons[i].rect))
            continue;
        const int index = static_cast<int>(i);
        // Single buttons are announced only if the first answer asked for it. A button that the
        // parent has drawn itself is skipped.
        if ((wishes & CDRF_NOTIFYITEMDRAW) && (AskAboutDrawing(CDDS_ITEMPREPAINT, dc, m_buttons[i].rect, index) & CDRF_SKIPDEFAULT))
            continue;
        if (i >= m_buttons.size())
            break;
        // A held button looks pressed just as long as the pointer is over it.
        PaintButton(dc, m_buttons[i], index == m_hot, index == m_pressed && m_isIn);
    }
}

// Draws from back to front: highlight, arrow, image, text. The arrow and the image each cut their
// part off rect, and the text gets what remains.
void CToolbar::PaintButton(HDC dc, const CToolbarButton& button, bool isHot, bool isPressed) {
    RECT rect = button.rect;
    if (button.IsSeparator()) {
        if (HasStyle(CCS_VERT))
            look::HorizontalLine(dc, rect.left + 4, rect.right - 4, (rect.top + rect.bottom) / 2, look::kDivider);
        else if (rect.right - rect.left <= 16)
            look::VerticalLine(dc, (rect.left + rect.right) / 2, rect.top + 4, rect.bottom - 4, look::kBorder);
        return;
    }
    const RECT mark{rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1};
    const bool isDown = isPressed || (button.state & TBSTATE_PRESSED), isOn = button.state & TBSTATE_CHECKED;
    // Pressed goes before checked, and checked before hot; a disabled button doesn't light up
    // under the pointer.
    if (isDown || isOn)
        look::RoundBox(dc, mark, isOn && !isDown ? look::kSelected : look::kPressed, CLR_INVALID);
    else if (isHot && button.IsEnabled())
        look::RoundBox(dc, mark, look::kHot, CLR_INVALID);
    const COLORREF colour = button.IsEnabled() ? look::kText : look::kTextOff;
    if (button.HasArrow(m_metrics.exStyle)) {
        look::Glyph(dc, button.GetArrowRect(), look::EGlyph::ChevronDown, colour);
        // Image and text are then centred in the part beside the arrow.
        rect.right -= CToolbarButton::kArrowWidth;
    }
    const bool hasText = m_metrics.ShowsText(button), isList = HasStyle(TBSTYLE_LIST);
    if (button.image >= 0 && GetImages()) {
        const SIZE size = m_metrics.image;
        // In list style the image stands at the left with the text beside it, otherwise above the
        // text. Without text it is centred: 16 wide in a button from 0 to 40 it starts at 12.
        const int x = hasText && isList ? rect.left + m_metrics.padding.cx / 2 : (rect.left + rect.right - size.cx) / 2;
        const int y = hasText && !isList ? rect.top + m_metrics.padding.cy / 2 : (rect.top + rect.bottom - size.cy) / 2;
        // Without a list for disabled buttons the normal image is drawn dimmed. The hot list is
        // used for an enabled button under the highlight, if there is one.
        if (!button.IsEnabled() && !m_disabledImages)
            ImageList_DrawDisabled(GetImages(), button.image, dc, x, y);
        else
            ImageList_Draw(!button.IsEnabled() ? m_disabledImages : isHot && m_hotImages ? m_hotImages : GetImages(), button.image, dc, x, y, ILD_NORMAL);
        // Moves the edge past the image: the left one in list style, the upper one otherwise.
        isList ? static_cast<void>(rect.left = x + size.cx + (hasText ? 1 : 0)) : static_cast<void>(rect.top = y + size.cy);
    }
    if (!hasText)
        return;
    SetTextColor(dc, colour);
    // Text too long for the button ends in an ellipsis. BTNS_NOPREFIX shows an ampersand as it is
    // instead of underlining the next letter.
    DrawTextW(dc, button.text.c_str(), -1, &rect,
              DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_END_ELLIPSIS | (button.style & BTNS_NOPREFIX ? DT_NOPREFIX : GetLetterFormat()));
}

}  // namespace

void RegisterToolbar() {
    // Has to run before the first toolbar window is created. Toolbars with tips need
    // RegisterToolTip as well.
    CControlWindow::Register<CToolbar>(TOOLBARCLASSNAMEW);
}
