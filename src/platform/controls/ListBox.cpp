/*
 * Shows a scrolling column of texts, of which at most one is chosen, and answers the list box
 * messages. Mouse, keys and typed letters all end in ChooseByPerson, which calls Select and, with
 * LBS_NOTIFY, tells the owner; the messages that set the choice call Select directly, so a program
 * hears nothing of its own changes. Rows share one height, so positions and indices are turned
 * into each other by multiplying or dividing, with the scroll offset taken into account.
 */
#include "platform/controls/ListBox.h"

#include <algorithm>

#include "platform/controls/ControlText.h"
#include "platform/controls/DialogControls.h"
#include "platform/controls/ListParts.h"
#include "platform/controls/ListTexts.h"
#include "platform/controls/ScrolledWindow.h"
#include "platform/controls/TypeAhead.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/gdi/Look.h"

namespace {

class CListBox : public CScrolledWindow {
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC dc, const RECT& client) override;
    SIZE GetContentSize() override { return {0, m_items.GetCount() * look::kRowHeight}; }
    bool OnKey(UINT key) override;
    void OnCharacter(wchar_t character) override;

    int FindRow(POINT point) const;
    void Select(int index);
    void ChooseByPerson(int index);

    CListTexts m_items;
    // Either -1 or the index of an existing item; whatever adds or removes items must shift it
    // along.
    int m_selected = -1;
    bool m_pressed = false;
    CTypeAhead m_typeAhead;
};

LRESULT CListBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const int index = static_cast<int>(wParam);
    const auto text = reinterpret_cast<LPCWSTR>(lParam);
    switch (message) {
        case WM_LBUTTONDOWN:
            SetFocus(m_window);
            // SetFocus can run the WM_SETFOCUS case, which tells the owner, so the owner's code
            // may have run before this line.
            if (IsAlive()) {
                SetCapture(m_window);
                m_pressed = true;
                ChooseByPerson(FindRow(point));
            }
            return 0;
        case WM_MOUSEMOVE:
            CScrolledWindow::OnMessage(message, wParam, lParam);
            if (m_pressed) {
                const int row = (point.y + GetScroll().y) / look::kRowHeight;
                ChooseByPerson(std::clamp(row, 0, m_items.GetCount() - 1));
            }
            return 0;
        case WM_LBUTTONUP:
            if (m_pressed) {
                ReleaseCapture();
            }
            return 0;
        // Ends the drag in one place: ReleaseCapture leads here, and so does another window taking
        // the capture.
        case WM_CAPTURECHANGED:
            m_pressed = false;
            return 0;
        case WM_LBUTTONDBLCLK:
            if (FindRow(point) >= 0 && HasStyle(LBS_NOTIFY)) {
                TellCommand(LBN_DBLCLK);
            }
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            CScrolledWindow::OnMessage(message, wParam, lParam);
            TellCommand(message == WM_SETFOCUS ? LBN_SETFOCUS : LBN_KILLFOCUS);
            return 0;

        case LB_ADDSTRING:
        case LB_INSERTSTRING: {
            const int place = message == LB_ADDSTRING ? m_items.Add(text ? text : L"", HasStyle(LBS_SORT))
                                                      : m_items.Insert(index, text ? text : L"");
            // With row 2 chosen, a text placed at 1 makes it row 3, and one placed at 5 leaves it
            // at 2.
            m_selected += m_selected >= place ? 1 : 0;
            OnContentChanged();
            return place;
        }
        case LB_RESETCONTENT:
            m_items.Clear();
            m_selected = -1;
            OnContentChanged();
            return LB_OKAY;
        case LB_GETCOUNT:
            return m_items.GetCount();
        case LB_GETCURSEL:
            return m_selected;
        case LB_SETCURSEL:
            // An index without an item, such as -1, clears the choice and still answers LB_ERR.
            Select(m_items.Exists(index) ? index : -1);
            return m_items.Exists(index) ? index : LB_ERR;
        case LB_FINDSTRING:
        case LB_FINDSTRINGEXACT:
            return m_items.Find(index, text ? text : L"", message == LB_FINDSTRINGEXACT);
        case LB_SELECTSTRING: {
            const int found = m_items.Find(index, text ? text : L"", false);
            if (found >= 0) {
                Select(found);
            }
            return found;
        }
        case LB_GETTOPINDEX:
            return GetScroll().y / look::kRowHeight;
        case LB_SETTOPINDEX:
            ScrollTo(0, index * look::kRowHeight);
            return LB_OKAY;
        case LB_GETITEMHEIGHT:
            return look::kRowHeight;
        case LB_ITEMFROMPOINT: {
            const int row = FindRow(point);
            // The inner maximum keeps the range valid for an empty list, which answers row 0
            // marked as outside.
            const int nearest = std::clamp((point.y + static_cast<int>(GetScroll().y)) / look::kRowHeight, 0,
                                           std::max(0, m_items.GetCount() - 1));
            return MAKELONG(static_cast<unsigned>(nearest), row < 0 ? 1 : 0);
        }
        case LB_GETTEXT:
        case LB_GETTEXTLEN:
        case LB_GETITEMDATA:
        case LB_SETITEMDATA:
        case LB_GETITEMRECT:
        case LB_DELETESTRING:
            // One check serves all six messages, so the second switch can use the index without
            // asking again.
            if (!m_items.Exists(index)) {
                return LB_ERR;
            }
            break;
        default:
            return CScrolledWindow::OnMessage(message, wParam, lParam);
    }
    // With an item that exists.
    switch (message) {
        case LB_GETTEXT:
            return static_cast<LRESULT>(CopyText(m_items.GetText(index), reinterpret_cast<LPWSTR>(lParam),
                                                 m_items.GetText(index).size() + 1));
        case LB_GETTEXTLEN:
            return static_cast<LRESULT>(m_items.GetText(index).size());
        case LB_GETITEMDATA:
            return m_items.GetData(index);
        case LB_SETITEMDATA:
            m_items.SetData(index, lParam);
            return LB_OKAY;
        case LB_GETITEMRECT:
            *reinterpret_cast<RECT*>(lParam) = GetRowRect(index);
            return LB_OKAY;
        case LB_DELETESTRING:
            m_items.Remove(index);
            // With row 3 chosen, removing 1 gives 2, removing 5 leaves 3, and removing 3 itself
            // leaves nothing chosen.
            m_selected = m_selected == index ? -1 : m_selected - (m_selected > index ? 1 : 0);
            OnContentChanged();
            return m_items.GetCount();
        default:
            return CScrolledWindow::OnMessage(message, wParam, lParam);
    }
}

int CListBox::FindRow(POINT point) const {
    const int row = FindRowAt(point);
    return m_items.Exists(row) ? row : -1;
}

void CListBox::Select(int index) {
    m_selected = index;
    if (index >= 0) {
        ShowRange(0, 0, index * look::kRowHeight, (index + 1) * look::kRowHeight);
    }
    Invalidate();
}

// A drag can bring the same row again and again; only a change is told. The -1 of a miss leaves
// the choice as it was.
void CListBox::ChooseByPerson(int index) {
    if (m_items.Exists(index) && index != m_selected) {
        Select(index);
        if (HasStyle(LBS_NOTIFY)) {
            TellCommand(LBN_SELCHANGE);
        }
    }
}

bool CListBox::OnKey(UINT key) {
    // One row less than fits, so a row of the former page stays in view: ten rows give a step of
    // 9. A very low window still moves by one.
    const int page = GetClient().bottom / look::kRowHeight - 1;
    const int row = FindRowByKey(key, m_selected, m_items.GetCount(), std::max(1, page));
    ChooseByPerson(row);
    return row >= 0;
}

void CListBox::OnCharacter(wchar_t character) {
    if (character >= L' ') {
        const bool next = m_typeAhead.Type(character, GetMessageTime());
        // Find looks behind the index it is given, so with row 4 chosen, 3 lets row 4 match again
        // as the typed text grows, and 4 moves on to a later match.
        ChooseByPerson(m_items.Find(next ? m_selected : m_selected - 1, m_typeAhead.GetTyped(), false));
    }
}

void CListBox::Paint(HDC dc, const RECT& client) {
    const bool enabled = IsWindowEnabled(m_window) != 0;
    SetTextColor(dc, look::kText);
    // The owner may change the text colour while it is asked for the brush, so the default is set
    // before and the result is read after; a disabled list overrides it.
    FillRect(dc, &client, AskColours(dc, WM_CTLCOLORLISTBOX));
    const COLORREF colour = enabled ? GetTextColor(dc) : look::kTextOff;
    CSelectedObject font(dc, GetFont());
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, colour);
    // Starts at the row under the top edge, so rows scrolled away cost nothing: with rows 20 high,
    // a scroll of 50 starts at row 2.
    for (int i = std::max<int>(0, GetScroll().y / look::kRowHeight); m_items.Exists(i); ++i) {
        const RECT row = GetRowRect(i);
        if (row.top >= client.bottom) {
            break;
        }
        const bool selected = i == m_selected;
        DrawTextRow(dc, row, m_items.GetText(i),
                    {selected, IsHotRow(i), IsFocused(), selected && ShowsFocusMark()});
    }
}

}  // namespace

void RegisterListBox() {
    CControlWindow::Register<CListBox>(WC_LISTBOXW);
}
