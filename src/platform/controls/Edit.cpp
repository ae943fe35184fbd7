/*
 * Implements the edit control for one line or many: m_text keeps the characters, the selection and
 * the undo steps, m_layout their places, and m_scroll the part in view. Once the window exists,
 * the text changes through Insert, Erase, Undo or SetTextOf, and each leads to OnTextChanged,
 * which drops the layout, tells the parent and scrolls to the caret. GetLayout builds the layout
 * again when it is next asked for, so positions have to be read through it. Layout coordinates
 * turn into client coordinates by adding GetOrigin, and mouse positions go the other way by
 * subtracting it.
 */
#include "platform/controls/Edit.h"

#include <algorithm>
#include <cstring>
#include <cwctype>

#include "platform/controls/ControlText.h"
#include "platform/controls/ControlWindow.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/EditText.h"
#include "platform/controls/ListParts.h"
#include "platform/controls/ScrollSteps.h"
#include "platform/controls/TextLayout.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/display/Clipboard.h"
#include "platform/gdi/Look.h"
#include "platform/user/Menu.h"

namespace {

// WM_TIMER tells the two timers apart by these numbers. The periods are milliseconds: the caret
// changes about twice a second, and a drag is repeated 20 times a second.
constexpr UINT_PTR kBlinkTimer = 0x7C01, kDragTimer = 0x7C02;
constexpr UINT kBlinkPeriod = 530, kDragPeriod = 50;
constexpr int kMargin = 6, kLineMargin = 3;
constexpr size_t kLargestText = 0x7FFFFFFE;
constexpr wchar_t kDot = L'\u2022';

// Whether the control is multi-line, read-only or a password field is not stored here but read
// from the window style each time, so a changed style bit takes effect with the next question.
class CEdit : public CControlWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;
    void OnFontChanged() override { Relayout(); }
    // The base class would redraw here, but an edit looks the same with and without the pointer
    // over it.
    void OnHotChanged() override {}

    bool IsMultiline() const { return HasStyle(ES_MULTILINE); }
    bool IsReadOnly() const { return HasStyle(ES_READONLY); }
    // A multi-line edit shows its text openly even with ES_PASSWORD.
    bool IsPassword() const { return HasStyle(ES_PASSWORD) && !IsMultiline(); }
    LRESULT GetDialogCode(const MSG* message) const;

    // Layout
    void Relayout() { m_layoutValid = false; }
    const CTextLayout& GetLayout();
    RECT GetTextRect() const;
    POINT GetOrigin();
    RECT GetCaretRect();
    void ScrollTo(int x, int y);
    void ScrollToCaret();
    void UpdateScrollBar();
    void OnScroll(UINT code);

    // Changes
    void Insert(std::wstring text, CEditText::EStep step);
    void Erase(bool forwards, bool word);
    void OnTextChanged();
    void Select(size_t anchor, size_t caret);
    LRESULT SetTextOf(LPCWSTR text);
    bool Copy();
    void Cut();
    void ShowMenu(POINT screen);
    void Paste();
    void Undo(bool back);

    // Input
    bool OnKey(UINT key) override;
    void OnCharacter(wchar_t character) override;
    void MoveCaret(size_t position, bool extends);
    size_t GetPositionInLine(int lines);
    void OnPress(POINT point, bool isDouble);
    void OnDrag(POINT point);
    void RestartBlink();

    LRESULT OnEditMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT GetSelection(DWORD* start, DWORD* end) const;
    LRESULT CopyLine(size_t line, LPWSTR buffer);

    CEditText m_text;
    CTextLayout m_layout;
    // False after anything that moves characters: text, font, size, margins or the password
    // character. Only GetLayout sets it to true.
    bool m_layoutValid = false;
    // The most characters that Insert lets the text grow to. WM_CREATE raises it for multi-line
    // edits, and EM_LIMITTEXT changes it later. SetTextOf does not look at it.
    size_t m_limit = 0x7FFE;
    wchar_t m_passwordCharacter = kDot;
    int m_leftMargin = kMargin, m_rightMargin = kMargin;
    // In pixels, and kept within the text by ScrollTo; y stays 0 with a single line.
    POINT m_scroll = {0, 0};
    int m_wheelRest = 0;
    // A layout coordinate, or -1 when no movement up or down is going on. Select and OnTextChanged
    // reset it.
    int m_wantedX = -1;  // where the caret goes on moving up and down
    bool m_modified = false, m_caretOn = true;
    std::wstring m_cue;
    // A press that goes on: by characters, by words, or everything.
    enum class EDrag { None, Characters, Words } m_drag = EDrag::None;
    // What the press selected at first: an empty range at the pointer, a word or a whole line.
    // Dragging by words keeps all of it selected.
    std::pair<size_t, size_t> m_dragStart;
    // The last pointer position in client coordinates, which the drag timer uses again while the
    // mouse rests.
    POINT m_dragPoint = {0, 0};
    // The message time of the last double click, or 0 when the next press can't be a third one.
    DWORD m_lastDouble = 0;
    POINT m_doublePoint = {0, 0};
};

// --- Messages ---

LRESULT CEdit::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_CREATE: {
            const auto& data = *reinterpret_cast<const CREATESTRUCTW*>(lParam);
            m_limit = IsMultiline() ? kLargestText : m_limit;
            // The name may be a resource number instead of a pointer, and reading that as a string
            // would fail. The text goes straight into m_text, so the parent gets no notification
            // during creation.
            m_text.SetText(data.lpszName && !IS_INTRESOURCE(data.lpszName) ? data.lpszName : L"");
            return 0;
        }
        case WM_CONTEXTMENU:
            ShowMenu({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        case WM_GETDLGCODE:
            return GetDialogCode(reinterpret_cast<const MSG*>(lParam));
        // The text lives in m_text and not with the window, so setting it, measuring it and
        // fetching it are all answered here.
        case WM_SETTEXT:
            return SetTextOf(reinterpret_cast<LPCWSTR>(lParam));
        case WM_GETTEXTLENGTH:
            return static_cast<LRESULT>(m_text.GetText().size());
        case WM_GETTEXT:
            return static_cast<LRESULT>(CopyText(m_text.GetText(), reinterpret_cast<LPWSTR>(lParam), wParam));
        case WM_SIZE:
            // The layout has to be dropped first, because ScrollToCaret measures with it, and a
            // new width can wrap the lines elsewhere.
            Relayout();
            ScrollToCaret();
            Invalidate();
            return 0;
        case WM_SETCURSOR:
            if (LOWORD(static_cast<uintptr_t>(lParam)) == HTCLIENT) {
                SetCursor(LoadCursorW(nullptr, IDC_IBEAM));
                return TRUE;
            }
            break;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            // RestartBlink looks at IsFocused, so the base class handles the message first. The
            // parent hears of it last, since it may destroy the window.
            CControlWindow::OnMessage(message, wParam, lParam);
            RestartBlink();
            TellCommand(message == WM_SETFOCUS ? EN_SETFOCUS : EN_KILLFOCUS);
            return 0;
        case WM_TIMER:
            if (wParam == kBlinkTimer) {
                m_caretOn = !m_caretOn;
                Invalidate(GetCaretRect());
                return 0;
            }
            if (wParam == kDragTimer) {
                // The pointer may rest outside the window, where no more mouse messages come. Each
                // repetition scrolls to the caret, so the same point then lies over text further
                // on and the selection keeps growing.
                OnDrag(m_dragPoint);
                return 0;
            }
            break;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            OnPress(point, message == WM_LBUTTONDBLCLK);
            return 0;
        case WM_MOUSEMOVE:
            if (m_drag != EDrag::None) {
                OnDrag(point);
            }
            break;
        case WM_LBUTTONUP:
            if (m_drag != EDrag::None) {
                // This only gives up the capture. WM_CAPTURECHANGED ends the drag and stops its
                // timer, and so does the same when another window takes the capture away.
                ReleaseCapture();
            }
            return 0;
        case WM_CAPTURECHANGED:
            m_drag = EDrag::None;
            KillTimer(m_window, kDragTimer);
            return 0;
        case WM_MOUSEWHEEL:
            // Only a text taller than its view takes the wheel; otherwise the message goes on to
            // the base class. Positive steps lead towards the start of the text.
            if (IsMultiline() && GetLayout().GetSize().cy > GetTextRect().bottom - GetTextRect().top) {
                const int lines = TakeWheelSteps(&m_wheelRest, GET_WHEEL_DELTA_WPARAM(wParam));
                ScrollTo(m_scroll.x, m_scroll.y - lines * GetLayout().GetLineHeight());
                return 0;
            }
            break;
        case WM_VSCROLL:
            OnScroll(LOWORD(wParam));
            return 0;
        case WM_CUT:
            Cut();
            return 0;
        case WM_COPY:
            Copy();
            return 0;
        case WM_PASTE:
            Paste();
            return 0;
        case WM_CLEAR:
            if (m_text.HasSelection()) {
                Insert({}, CEditText::EStep::Other);
            }
            return 0;
        case WM_UNDO:
        case EM_UNDO:
            Undo(true);
            return TRUE;
        default:
            break;
    }
    return OnEditMessage(message, wParam, lParam);
}

LRESULT CEdit::OnEditMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const size_t length = m_text.GetText().size();
    switch (message) {
        case EM_GETSEL:
            return GetSelection(reinterpret_cast<DWORD*>(wParam), reinterpret_cast<DWORD*>(lParam));
        case EM_SETSEL: {
            const int start = static_cast<int>(wParam), end = static_cast<int>(lParam);
            // A negative start removes the selection and leaves the caret where it is. A negative
            // end stands for the end of the text, so 0 and -1 select everything.
            if (start < 0) {
                Select(m_text.GetCaret(), m_text.GetCaret());
            } else {
                Select(static_cast<size_t>(start), end < 0 ? length : static_cast<size_t>(end));
            }
            return 0;
        }
        case EM_SCROLLCARET:
            ScrollToCaret();
            return 0;
        case EM_REPLACESEL:
            Insert(lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"", CEditText::EStep::Other);
            // Without wParam the replacement can't be undone, and the earlier steps go with it.
            // Insert has notified the parent by then, so the window may be gone.
            if (IsAlive() && !wParam) {
                m_text.ForgetSteps();
            }
            return 0;
        case EM_LIMITTEXT:
            // Zero asks for the largest limit, not for an empty text. Text that is longer already
            // stays as it is.
            m_limit = wParam == 0 ? kLargestText : wParam;
            return 0;
        case EM_GETLIMITTEXT:
            return static_cast<LRESULT>(m_limit);
        case EM_GETMODIFY:
            return m_modified;
        case EM_SETMODIFY:
            m_modified = wParam != 0;
            return 0;
        case EM_CANUNDO:
            return m_text.CanUndo();
        case EM_EMPTYUNDOBUFFER:
            m_text.ForgetSteps();
            return 0;
        case EM_SETREADONLY: {
            const DWORD style = wParam ? GetStyle() | ES_READONLY : GetStyle() & ~ES_READONLY;
            SetWindowLongW(m_window, GWL_STYLE, static_cast<LONG>(style));
            Invalidate();
            return TRUE;
        }
        case EM_SETPASSWORDCHAR: {
            const DWORD style = wParam ? GetStyle() | ES_PASSWORD : GetStyle() & ~ES_PASSWORD;
            SetWindowLongW(m_window, GWL_STYLE, static_cast<LONG>(style));
            // An asterisk is shown as the dot, and so is a zero, which also takes the style away.
            // The characters differ in width, hence the new layout.
            m_passwordCharacter = wParam && wParam != '*' ? static_cast<wchar_t>(wParam) : kDot;
            Relayout();
            Invalidate();
            return 0;
        }
        case EM_GETPASSWORDCHAR:
            return IsPassword() ? m_passwordCharacter : 0;
        case EM_SETMARGINS:
            // Each margin changes only when its flag is set, and the other one keeps its value.
            m_leftMargin = wParam & EC_LEFTMARGIN ? LOWORD(static_cast<uintptr_t>(lParam)) : m_leftMargin;
            m_rightMargin = wParam & EC_RIGHTMARGIN ? HIWORD(static_cast<uintptr_t>(lParam)) : m_rightMargin;
            Relayout();
            Invalidate();
            return 0;
        case EM_GETMARGINS:
            return MAKELONG(static_cast<unsigned>(m_leftMargin), static_cast<unsigned>(m_rightMargin));
        case EM_GETRECT:
            *reinterpret_cast<RECT*>(lParam) = GetTextRect();
            return 0;
        case EM_SETCUEBANNER:
            m_cue = lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"";
            Invalidate();
            return TRUE;
        case EM_GETCUEBANNER:
            return CopyText(m_cue, reinterpret_cast<LPWSTR>(wParam), static_cast<size_t>(lParam)) > 0;
        case EM_GETLINECOUNT:
            return GetLayout().GetLineCount();
        case EM_LINEINDEX: {
            const int line = static_cast<int>(wParam);
            // Line -1 passes this test on purpose: it asks for the line that the caret is in. A
            // line past the last one gives -1.
            const bool exists = line < GetLayout().GetLineCount();
            return exists ? static_cast<LRESULT>(GetLayout().GetLineStart(
                                line < 0 ? GetLayout().GetLineAt(m_text.GetCaret()) : line))
                          : -1;
        }
        case EM_LINELENGTH: {
            const int line = GetLayout().GetLineAt(std::min<size_t>(wParam, length));
            return static_cast<LRESULT>(GetLayout().GetLineEnd(line) - GetLayout().GetLineStart(line));
        }
        case EM_GETLINE:
            return CopyLine(wParam, reinterpret_cast<LPWSTR>(lParam));
        case EM_LINEFROMCHAR:
            // Position -1 asks for the line where the selection starts. Positions past the end
            // count as the end.
            return GetLayout().GetLineAt(static_cast<int>(wParam) < 0 ? m_text.GetStart()
                                                                      : std::min<size_t>(wParam, length));
        case EM_GETFIRSTVISIBLELINE:
            // A line that is partly scrolled out still counts: with lines of 16 pixels and a
            // scroll position of 25 the answer is 1. The lower bound of 1 prevents a division by
            // zero.
            return IsMultiline() ? m_scroll.y / std::max(1, GetLayout().GetLineHeight()) : 0;
        case EM_LINESCROLL:
            ScrollTo(m_scroll.x, m_scroll.y + static_cast<int>(lParam) * GetLayout().GetLineHeight());
            return TRUE;
        case EM_POSFROMCHAR: {
            // The position just behind the last character is valid, since the caret can stand
            // there.
            if (wParam > length) {
                return -1;
            }
            const RECT caret = GetLayout().GetCaret(wParam);
            const POINT origin = GetOrigin();
            return MAKELPARAM(static_cast<unsigned>(origin.x + caret.left),
                              static_cast<unsigned>(origin.y + caret.top));
        }
        case EM_CHARFROMPOS: {
            const POINT origin = GetOrigin();
            const POINT at = {GET_X_LPARAM(lParam) - origin.x, GET_Y_LPARAM(lParam) - origin.y};
            const size_t position = GetLayout().GetPosition(at);
            return static_cast<LRESULT>(MAKELONG(static_cast<unsigned>(position),
                                                 static_cast<unsigned>(GetLayout().GetLineAt(position))));
        }
        default:
            return CControlWindow::OnMessage(message, wParam, lParam);
    }
}

LRESULT CEdit::GetDialogCode(const MSG* message) const {
    LRESULT code = DLGC_HASSETSEL | DLGC_WANTCHARS | DLGC_WANTARROWS;
    const bool isReturn = message && message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
    // Asking for the message keeps a dialog from using Return for its default button. A read-only
    // edit or one without ES_WANTRETURN leaves Return to the dialog.
    if (isReturn && IsMultiline() && HasStyle(ES_WANTRETURN) && !IsReadOnly()) {
        code |= DLGC_WANTMESSAGE;
    }
    return code;
}

LRESULT CEdit::GetSelection(DWORD* start, DWORD* end) const {
    if (start) {
        *start = static_cast<DWORD>(m_text.GetStart());
    }
    if (end) {
        *end = static_cast<DWORD>(m_text.GetEnd());
    }
    // The two variables get the full positions, but the answer has only 16 bits for each: a
    // selection from 10 to 70000 is returned as 10 and 65535.
    return MAKELONG(static_cast<unsigned>(std::min<size_t>(m_text.GetStart(), 0xFFFF)),
                    static_cast<unsigned>(std::min<size_t>(m_text.GetEnd(), 0xFFFF)));
}

// The buffer's first 16-bit word tells how much fits; the text gets no closing zero.
LRESULT CEdit::CopyLine(size_t line, LPWSTR buffer) {
    // The size has to be read before the copy writes over it. With room for 10 and a line of 25
    // characters, 10 are copied and 10 is returned.
    WORD size;
    memcpy(&size, buffer, sizeof size);
    if (line >= static_cast<size_t>(GetLayout().GetLineCount())) {
        return 0;
    }
    const size_t start = GetLayout().GetLineStart(static_cast<int>(line));
    const size_t length = std::min<size_t>(size, GetLayout().GetLineEnd(static_cast<int>(line)) - start);
    std::copy_n(m_text.GetText().data() + start, length, buffer);
    return static_cast<LRESULT>(length);
}

// --- Layout ---

const CTextLayout& CEdit::GetLayout() {
    // Callers get a reference to the member, so a later rebuild changes what they hold. Nothing is
    // measured while the layout is valid, which makes repeated calls cheap.
    if (!m_layoutValid) {
        const RECT rect = GetTextRect();
        const bool wraps = IsMultiline() && !HasStyle(ES_AUTOHSCROLL);
        const DWORD align = GetStyle() & (ES_CENTER | ES_RIGHT);
        const HDC dc = GetDC(m_window);
        {
            // The inner block puts the old font back before the context is released.
            CSelectedObject font(dc, GetFont());
            // A password is laid out as the same number of equal characters, so positions in the
            // layout still match those in m_text. Width 0 means that lines don't wrap. With both
            // alignment bits set the text goes left.
            m_layout.Set(
                dc,
                IsPassword() ? std::wstring(m_text.GetText().size(), m_passwordCharacter) : m_text.GetText(),
                wraps ? std::max<int>(1, rect.right - rect.left) : 0,
                align == ES_CENTER  ? CTextLayout::EAlign::Centre
                : align == ES_RIGHT ? CTextLayout::EAlign::Right
                                    : CTextLayout::EAlign::Left);
        }
        ReleaseDC(m_window, dc);
        // Set before the scroll bar is updated: if the bar appears or goes, the client area
        // changes, and WM_SIZE comes back here through ScrollToCaret. With the flag still false
        // that would build the layout again and again.
        m_layoutValid = true;
        UpdateScrollBar();
    }
    return m_layout;
}

RECT CEdit::GetTextRect() const {
    RECT rect = GetClient();
    rect.left += m_leftMargin;
    rect.right -= m_rightMargin;
    if (IsMultiline()) {
        rect.top += kLineMargin;
        rect.bottom -= kLineMargin;
    }
    return rect;
}

// Where the text's upper left lies in the client area.
POINT CEdit::GetOrigin() {
    const CTextLayout& layout = GetLayout();
    const RECT rect = GetTextRect();
    POINT origin = {rect.left - m_scroll.x, rect.top - m_scroll.y};
    if (!IsMultiline()) {
        // A single line is laid out without a width, so it is aligned here. In 200 pixels a text
        // of 60 leaves 140 free: centred it moves by 70, right-aligned by 139, which keeps one
        // pixel for the caret. A text too wide for the view starts at the left and scrolls.
        const LONG free = rect.right - rect.left - layout.GetSize().cx;
        const DWORD align = GetStyle() & (ES_CENTER | ES_RIGHT);
        origin.x += free <= 0 || !align ? 0 : align == ES_CENTER ? free / 2 : free - 1;
        // Centres the line in height: in 24 pixels a line of 16 starts 4 below the top.
        origin.y = rect.top + (rect.bottom - rect.top - layout.GetLineHeight()) / 2;
    }
    return origin;
}

RECT CEdit::GetCaretRect() {
    RECT caret = GetLayout().GetCaret(m_text.GetCaret());
    const POINT origin = GetOrigin();
    OffsetRect(&caret, origin.x, origin.y);
    caret.right = caret.left + 1;
    return caret;
}

void CEdit::ScrollTo(int x, int y) {
    const CTextLayout& layout = GetLayout();
    const RECT rect = GetTextRect();
    // The extra pixel makes room for the caret behind the last character: a text of 300 in a view
    // of 200 scrolls up to 101. A text that fits gives a negative number, which becomes 0.
    const int farthestX = static_cast<int>(layout.GetSize().cx + 1 - (rect.right - rect.left));
    const int farthestY = static_cast<int>(layout.GetSize().cy - (rect.bottom - rect.top));
    const POINT scroll = {std::clamp(x, 0, std::max(0, farthestX)),
                          IsMultiline() ? std::clamp(y, 0, std::max(0, farthestY)) : 0};
    // Does nothing when the position stays the same, so callers may ask freely without causing
    // notifications. Otherwise the parent is told last and may destroy the window. A move in both
    // directions is reported as a vertical one.
    if (scroll.x != m_scroll.x || scroll.y != m_scroll.y) {
        const bool vertical = scroll.y != m_scroll.y;
        m_scroll = scroll;
        UpdateScrollBar();
        Invalidate();
        TellCommand(vertical ? EN_VSCROLL : EN_HSCROLL);
    }
}

void CEdit::ScrollToCaret() {
    const RECT caret = GetLayout().GetCaret(m_text.GetCaret()), rect = GetTextRect();
    const int width = rect.right - rect.left, height = rect.bottom - rect.top;
    int x = m_scroll.x, y = m_scroll.y;
    // In a view of 200 scrolled to 150, a caret at 100 scrolls to 50. A caret at 349 scrolls just
    // far enough, to 150, so that its one pixel is the last one in view.
    if (caret.left < x) {
        x = caret.left - width / 4;  // some text before the caret shows where it stands
    } else if (caret.left + 1 > x + width) {
        x = caret.left + 1 - width;
    }
    // Moves up to the caret's top or down to its bottom, whichever is out of view: with a height
    // of 60 and a caret from 80 to 96, y goes from 0 to 36. Where the view is lower than the
    // caret, the bottom wins.
    y = std::max<int>(std::min<int>(y, caret.top), caret.bottom - height);
    ScrollTo(x, y);
}

void CEdit::UpdateScrollBar() {
    if (IsMultiline() && HasStyle(WS_VSCROLL)) {
        // Reads m_layout directly, because GetLayout calls this itself. Callers must have a valid
        // layout.
        const RECT rect = GetTextRect();
        SetBar(m_window, SB_VERT, m_layout.GetSize().cy, rect.bottom - rect.top, m_scroll.y);
    }
}

void CEdit::OnScroll(UINT code) {
    ScrollTo(m_scroll.x, GetScrollTarget(m_window, SB_VERT, code, GetLayout().GetLineHeight()));
}

// --- Changes ---

// What one line can't hold ends a pasted text.
void CEdit::Insert(std::wstring text, CEditText::EStep step) {
    // The read-only style is not looked at here, because EM_REPLACESEL works in spite of it.
    // Erase, Cut, Paste and OnCharacter ask before they call.
    if (!IsMultiline()) {
        // Without a line break the search gives the largest number, and the minimum keeps the
        // whole text. "ab\r\ncd" becomes "ab".
        text.resize(std::min(text.size(), text.find_first_of(L"\r\n")));
    }
    if (HasStyle(ES_UPPERCASE) || HasStyle(ES_LOWERCASE)) {
        for (wchar_t& c : text) {
            c = static_cast<wchar_t>(HasStyle(ES_UPPERCASE) ? std::towupper(static_cast<wint_t>(c))
                                                            : std::towlower(static_cast<wint_t>(c)));
        }
    }
    // The selection is going to be replaced, so its characters don't count. With a limit of 10, a
    // text of 8 and 3 selected, 5 others stay and 5 fit, and a text of 7 loses its last 2.
    const size_t others = m_text.GetText().size() - (m_text.GetEnd() - m_text.GetStart());
    const size_t room = m_limit > others ? m_limit - others : 0;
    const bool cut = text.size() > room;
    if (cut) {
        text.resize(room);
    }
    // An empty text deletes the selection, but only if it was empty from the start. When the limit
    // leaves no room at all, the selection stays instead of being lost for nothing.
    if (!text.empty() || (m_text.HasSelection() && !cut)) {
        m_text.Replace(text, step);
        m_modified = true;
        OnTextChanged();
    }
    if (cut && IsAlive()) {
        TellCommand(EN_MAXTEXT);
    }
}

void CEdit::OnTextChanged() {
    // The order matters: EN_UPDATE comes before the new text is drawn, then the view follows the
    // caret, RestartBlink has the window redrawn, and EN_CHANGE comes last. Scrolling notifies the
    // parent too, hence the second look at IsAlive. Callers set m_modified before, so the parent
    // finds it right.
    Relayout();
    m_wantedX = -1;
    TellCommand(EN_UPDATE);
    if (!IsAlive()) {
        return;
    }
    ScrollToCaret();
    if (IsAlive()) {
        RestartBlink();
        TellCommand(EN_CHANGE);
    }
}

LRESULT CEdit::SetTextOf(LPCWSTR text) {
    m_text.SetText(text ? text : L"");
    // Text set by the program counts as unmodified, and this has to be settled before
    // OnTextChanged tells the parent.
    m_modified = false;
    m_scroll = {0, 0};
    OnTextChanged();
    return TRUE;
}

void CEdit::Select(size_t anchor, size_t caret) {
    m_text.Select(anchor, caret);
    // Moving the caret any other way ends a movement up or down. OnKey puts the value back when
    // the movement goes on.
    m_wantedX = -1;
    RestartBlink();
}

void CEdit::Erase(bool forwards, bool word) {
    if (IsReadOnly()) {
        return;
    }
    // A selection is deleted as a whole, whatever the direction and whether or not a word was
    // asked for.
    if (m_text.HasSelection()) {
        Insert({}, CEditText::EStep::Other);
        return;
    }
    const size_t caret = m_text.GetCaret();
    const size_t end = forwards ? (word ? m_text.NextWord(caret) : m_text.NextCharacter(caret))
                                : (word ? m_text.PreviousWord(caret) : m_text.PreviousCharacter(caret));
    // At either end of the text there is nothing to erase, and the parent hears nothing.
    if (end != caret) {
        m_text.EraseTo(end);
        m_modified = true;
        OnTextChanged();
    }
}

bool CEdit::Copy() {
    // Cut deletes only after a true answer, so a password is neither copied nor lost by cutting.
    if (!m_text.HasSelection() || IsPassword()) {
        return false;
    }
    SetClipboardText(m_text.GetSelected());
    return true;
}

void CEdit::Cut() {
    if (!IsReadOnly() && Copy()) {
        Insert({}, CEditText::EStep::Other);
    }
}

void CEdit::Paste() {
    if (!IsReadOnly()) {
        Insert(GetClipboardText(), CEditText::EStep::Other);
    }
}

void CEdit::Undo(bool back) {
    if (!IsReadOnly() && (back ? m_text.Undo() : m_text.Redo())) {
        m_modified = true;
        OnTextChanged();
    }
}

// --- Keys ---

bool CEdit::OnKey(UINT key) {
    const bool shift = GetKeyState(VK_SHIFT) < 0, control = GetKeyState(VK_CONTROL) < 0;
    const size_t caret = m_text.GetCaret(), length = m_text.GetText().size();
    // Left and Right without Shift or Control first only drop the selection: with 5 to 9 selected,
    // Left puts the caret at 5 and Right at 9, not one character further.
    const bool collapses = m_text.HasSelection() && !shift && !control;
    const CTextLayout& layout = GetLayout();
    switch (key) {
        case VK_LEFT:
            MoveCaret(collapses ? m_text.GetStart()
                      : control ? m_text.PreviousWord(caret)
                                : m_text.PreviousCharacter(caret),
                      shift);
            return true;
        case VK_RIGHT:
            MoveCaret(collapses ? m_text.GetEnd()
                      : control ? m_text.NextWord(caret)
                                : m_text.NextCharacter(caret),
                      shift);
            return true;
        case VK_HOME:
            MoveCaret(control ? 0 : layout.GetLineStart(layout.GetLineAt(caret)), shift);
            return true;
        case VK_END:
            MoveCaret(control ? length : layout.GetLineEnd(layout.GetLineAt(caret)), shift);
            return true;
        case VK_UP:
        case VK_DOWN:
        case VK_PRIOR:
        case VK_NEXT: {
            if (!IsMultiline()) {
                return false;
            }
            const RECT rect = GetTextRect();
            const int page =
                std::max<int>(1, (rect.bottom - rect.top) / std::max(1, layout.GetLineHeight()) - 1);
            const int lines = key == VK_UP ? -1 : key == VK_DOWN ? 1 : key == VK_PRIOR ? -page : page;
            const size_t target = GetPositionInLine(lines);
            // GetPositionInLine may have just set m_wantedX, and MoveCaret clears it through
            // Select. Putting it back lets the caret return to its column after passing through a
            // shorter line.
            const int wanted = m_wantedX;
            MoveCaret(target, shift);
            m_wantedX = wanted;
            return true;
        }
        case VK_BACK:
            Erase(false, control);
            return true;
        case VK_DELETE:
            if (shift) {
                Cut();
            } else {
                Erase(true, control);
            }
            return true;
        case VK_INSERT:
            if (control) {
                Copy();
            } else if (shift) {
                Paste();
            }
            return true;
        default:
            break;
    }
    // Control together with Alt is how AltGr arrives, which types characters on many keyboards, so
    // it must not start a command.
    if (!control || GetKeyState(VK_MENU) < 0) {
        return false;
    }
    switch (key) {
        case 'A':
            Select(0, length);
            return true;
        case 'C':
            Copy();
            return true;
        case 'X':
            Cut();
            return true;
        case 'V':
            Paste();
            return true;
        case 'Z':
            Undo(!shift);
            return true;
        case 'Y':
            Undo(false);
            return true;
        default:
            return false;
    }
}

void CEdit::OnCharacter(wchar_t character) {
    const bool isReturn = character == L'\r' || character == L'\n';
    // Control with a letter also arrives as a character below the space, after OnKey has done its
    // work, and Control with Backspace as 0x7F. Without this test they would end up in the text.
    if (IsReadOnly() || (character < L' ' && !isReturn && character != L'\t') || character == 0x7F) {
        return;
    }
    if ((isReturn || character == L'\t') && !IsMultiline()) {
        return;
    }
    if (HasStyle(ES_NUMBER) && (character < L'0' || character > L'9')) {
        MessageBeep(0);
        return;
    }
    // Either kind of return is stored as the pair, and it counts as two characters against the
    // limit.
    Insert(isReturn ? L"\r\n" : std::wstring(1, character), CEditText::EStep::Typing);
}

void CEdit::MoveCaret(size_t position, bool extends) {
    Select(extends ? m_text.GetAnchor() : position, position);
    ScrollToCaret();
}

// So many lines further down, as near as possible to where the movement began.
size_t CEdit::GetPositionInLine(int lines) {
    const CTextLayout& layout = GetLayout();
    const RECT caret = layout.GetCaret(m_text.GetCaret());
    // Only the first step of a movement notes the column; later ones aim at the same one, even
    // from the end of a short line.
    if (m_wantedX < 0) {
        m_wantedX = caret.left;
    }
    const int line = layout.GetLineAt(m_text.GetCaret()) + lines;
    if (line < 0) {
        return 0;
    }
    if (line >= layout.GetLineCount()) {
        return m_text.GetText().size();
    }
    // Aims at the middle of the target line. From a caret between 32 and 48, two lines of 16
    // further down give 40 + 32 = 72, well inside the line from 64 to 80.
    return layout.GetPosition({m_wantedX, (caret.top + caret.bottom) / 2 + lines * layout.GetLineHeight()});
}

// --- Mouse ---

void CEdit::OnPress(POINT point, bool isDouble) {
    // Taking the focus notifies the parent, which may destroy the window. It can also scroll the
    // text, so the origin is read only afterwards.
    if (GetFocus() != m_window) {
        SetFocus(m_window);
        if (!IsAlive()) {
            return;
        }
    }
    const POINT origin = GetOrigin();
    const size_t position = GetLayout().GetPosition({point.x - origin.x, point.y - origin.y});
    const DWORD now = static_cast<DWORD>(GetMessageTime());
    SetCapture(m_window);
    // Capture and timer come before m_drag is set, because WM_CAPTURECHANGED sets it back to None.
    SetTimer(m_window, kDragTimer, kDragPeriod, nullptr);
    m_dragPoint = point;
    if (isDouble) {
        m_lastDouble = now;
        m_doublePoint = point;
        m_dragStart = m_text.GetWordAt(position);
        m_drag = EDrag::Words;
        Select(m_dragStart.first, m_dragStart.second);
    } else if (m_lastDouble && now - m_lastDouble < GetDoubleClickTime() &&
               !IsDragDistance(m_doublePoint, point)) {  // the third one: the whole line
        // Windows reports a third press as a plain one, so it is known by its time and distance
        // from the double click: 300 milliseconds later counts if the double click time is 500.
        // Clearing the time makes a fourth press an ordinary one.
        m_lastDouble = 0;
        const int line = GetLayout().GetLineAt(position);
        m_dragStart = {GetLayout().GetLineStart(line), GetLayout().GetLineEnd(line)};
        m_drag = EDrag::Words;
        Select(m_dragStart.first, m_dragStart.second);
    } else {
        m_dragStart = {position, position};
        m_drag = EDrag::Characters;
        // With Shift the old anchor stays, and the selection reaches from there to the pointer.
        Select(GetKeyState(VK_SHIFT) < 0 ? m_text.GetAnchor() : position, position);
    }
}

void CEdit::OnDrag(POINT point) {
    m_dragPoint = point;
    const POINT origin = GetOrigin();
    const size_t position = GetLayout().GetPosition({point.x - origin.x, point.y - origin.y});
    size_t anchor = m_text.GetAnchor(), caret = position;
    if (m_drag == EDrag::Words) {
        const auto word = m_text.GetWordAt(position);
        // Say the press selected 10 to 15. Over a word from 3 to 7 the anchor becomes 15 and the
        // caret 3; over one from 20 to 25 they are 10 and 25. Inside the first word the caret
        // stays at 15, so that word is always selected.
        const bool before = position < m_dragStart.first;
        anchor = before ? m_dragStart.second : m_dragStart.first;
        caret = before ? word.first
                       : std::max(m_dragStart.second, position > m_dragStart.second ? word.second : 0);
    }
    // The timer comes here even when nothing moves. Without this test each call would restart the
    // blinking and redraw the window.
    if (anchor != m_text.GetAnchor() || caret != m_text.GetCaret()) {
        Select(anchor, caret);
        ScrollToCaret();
    }
}

// --- Painting ---

void CEdit::RestartBlink() {
    m_caretOn = true;
    if (IsFocused()) {
        // Setting a timer that runs already starts its period anew, so the caret stays visible for
        // a full period after each movement or change.
        SetTimer(m_window, kBlinkTimer, kBlinkPeriod, nullptr);
    } else {
        KillTimer(m_window, kBlinkTimer);
    }
    Invalidate();
}

void CEdit::Paint(HDC dc, const RECT& client) {
    const bool enabled = IsWindowEnabled(m_window) != 0;
    // The usual colour is set before the parent is asked, so it holds if the parent chooses none.
    // A disabled edit ignores the parent's text colour and keeps only its brush.
    SetTextColor(dc, enabled ? look::kText : look::kTextOff);
    FillRect(dc, &client, AskColours(dc, enabled && !IsReadOnly() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC));
    const COLORREF colour = enabled ? GetTextColor(dc) : look::kTextOff;
    const CTextLayout& layout = GetLayout();
    const POINT origin = GetOrigin();
    const RECT inner = GetTextRect();
    const int saved = SaveDC(dc);
    // One pixel more on each side, so that a caret at the very edge is not cut off. Text scrolled
    // out of view stays out of the margins.
    IntersectClipRect(dc, inner.left - 1, inner.top, inner.right + 1, inner.bottom);
    // The marked areas go below the text and so have to be drawn first. Without the focus they
    // show only with ES_NOHIDESEL, in the idle colour.
    if (m_text.HasSelection() && (IsFocused() || HasStyle(ES_NOHIDESEL))) {
        for (RECT area : layout.GetAreas(m_text.GetStart(), m_text.GetEnd())) {
            OffsetRect(&area, origin.x, origin.y);
            look::RoundBox(dc, area, IsFocused() ? look::kSelected : look::kSelectedIdle, CLR_NONE, 0);
        }
    }
    CSelectedObject font(dc, GetFont());
    // The cue stands in only for an empty text, and it shows with the focus as well. It has a
    // layout of its own, so m_layout still gives the caret's place.
    const bool showsCue = m_text.GetText().empty() && !m_cue.empty();
    SetTextColor(dc, showsCue ? look::kTextOff : colour);
    if (showsCue) {
        CTextLayout cue;
        cue.Set(dc, m_cue, 0, CTextLayout::EAlign::Left);
        cue.Draw(dc, origin);
    } else {
        layout.Draw(dc, origin);
    }
    if (IsFocused() && m_caretOn) {
        const RECT caret = GetCaretRect();
        look::VerticalLine(dc, caret.left, caret.top, caret.bottom, look::kText);
    }
    RestoreDC(dc, saved);
}

void CEdit::ShowMenu(POINT screen) {
    // The numbers start at 1 because TrackPopupMenu returns 0 when nothing is chosen.
    enum { kUndo = 1, kRedo, kCut, kCopy, kPaste, kDelete, kAll };
    // The keyboard gives no position, so the menu opens just below the caret.
    if (screen.x == -1 && screen.y == -1) {  // the menu key
        const RECT caret = GetLayout().GetCaret(m_text.GetCaret());
        const POINT origin = GetOrigin();
        screen = {origin.x + caret.left, origin.y + caret.bottom};
        ClientToScreen(m_window, &screen);
    }
    const bool selected = m_text.HasSelection(), writable = !IsReadOnly();
    const struct {
        UINT id;
        LPCWSTR text;
        bool enabled;
    } entries[] = {
        {kUndo, L"&Undo\tCtrl+Z", writable && m_text.CanUndo()},
        {kRedo, L"&Redo\tCtrl+Y", writable && m_text.CanRedo()},
        {0, nullptr, true},
        {kCut, L"Cu&t\tCtrl+X", writable && selected && !IsPassword()},
        {kCopy, L"&Copy\tCtrl+C", selected && !IsPassword()},
        {kPaste, L"&Paste\tCtrl+V", writable && !GetClipboardText().empty()},
        {kDelete, L"&Delete\tDel", writable && selected},
        {0, nullptr, true},
        {kAll, L"Select &All\tCtrl+A", !m_text.GetText().empty()},
    };
    const HMENU menu = CreatePopupMenu();
    for (const auto& entry : entries) {
        AppendMenuW(menu, entry.text ? (entry.enabled ? 0 : MF_GRAYED) : MF_SEPARATOR, entry.id, entry.text);
    }
    const int chosen =
        TrackPopupMenu(menu, TPM_RETURNCMD | TPM_RIGHTBUTTON, screen.x, screen.y, 0, m_window, nullptr);
    // The menu runs its own message loop, in which the window may go. The menu is destroyed before
    // that is checked, so it is freed either way.
    DestroyMenu(menu);
    if (!IsAlive()) {
        return;
    }
    switch (chosen) {
        case kUndo:
        case kRedo:
            return Undo(chosen == kUndo);
        case kCut:
            return Cut();
        case kCopy:
            Copy();
            return;
        case kPaste:
            return Paste();
        case kDelete:
            return Insert({}, CEditText::EStep::Other);
        case kAll:
            return Select(0, m_text.GetText().size());
        default:
            return;
    }
}

}  // namespace

void RegisterEdit() {
    // The default class style CS_DBLCLKS is needed here: without it no WM_LBUTTONDBLCLK would
    // come, and neither words nor lines could be selected by clicking.
    CControlWindow::Register<CEdit>(WC_EDITW);
}
