// Opens every dialog of the library and looks at it as a person does who reads it and walks through it with
// the keys.
#include <gtest/gtest.h>

#include <cwctype>
#include <set>

#include "platform/controls/Button.h"
#include "platform/controls/Static.h"
#include "platform/dialogs/Dialogs.h"
#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/User.h"
#include "resources/Library.h"

namespace {

// Creates the library's dialogs on a memory display, at scale 1 and 2, and checks where their
// controls lie, whether their texts fit, which letters they claim and how the Tab key walks them.
// VisitDialogs makes one dialog at a time, copies its visible children into CControl records and
// hands them to the test's check with the client rectangle. The dialog is destroyed right after
// the check, so the window in a record, which Describe and MeasureText use, is good only inside
// it.
struct CControl {
    std::wstring className, text;
    DWORD style;
    RECT place;
    HWND window;

    bool Is(LPCWSTR name) const { return wcscasecmp(className.c_str(), name) == 0; }
    // For a window that is no button the result is a value that no masked style can equal, so
    // comparisons with a BS_ type fail.
    DWORD GetButtonType() const { return Is(WC_BUTTONW) ? style & BS_TYPEMASK : ~0u; }
    bool IsGroup() const { return GetButtonType() == BS_GROUPBOX; }
    bool IsStatic() const { return Is(WC_STATICW); }
};

std::string Describe(const CControl& control) {
    return ToUtf8(control.className) + " \"" + ToUtf8(control.text) + "\" " +
           std::to_string(GetDlgCtrlID(control.window));
}

// Equal edges count as inside, so a rectangle contains itself.
bool Contains(const RECT& outer, const RECT& inner) {
    return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
           outer.bottom >= inner.bottom;
}

// The comparisons are strict, so neighbours that only share an edge do not meet: with a.right 50
// and b.left 50, 50 < 50 is false.
bool Meet(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

// True for WM_INITDIALOG lets the dialog manager set the first focus; false leaves the other
// messages to its default handling.
INT_PTR CALLBACK Ignore(HWND, UINT message, WPARAM, LPARAM) {
    return message == WM_INITDIALOG;
}

class DialogLayout : public testing::TestWithParam<int> {
protected:
    void SetUp() override {
        UseMemoryDisplay(1600, 1000, GetParam());
        m_parent = CreateWindowExW(0, WC_STATICW, L"", WS_POPUP | WS_VISIBLE, 0, 0, 1600, 1000, nullptr,
                                   nullptr, nullptr, nullptr);
    }
    void TearDown() override { DestroyWindow(m_parent); }

    // The visible controls of one dialog after the other, in the order of the Tab key.
    template <class Check>
    void VisitDialogs(const Check& check) {
        const std::vector<int> ids = GetIds(RT_DIALOG);
        // With no ids the loop would check nothing and the test would pass.
        EXPECT_GT(ids.size(), 20u);
        for (const int id : ids) {
            const HWND dialog = CreateDialogParamW(GetLibrary(), MAKEINTRESOURCEW(id), m_parent, Ignore, 0);
            // The assertion leaves VisitDialogs, so the dialogs after a failed one are not
            // visited.
            ASSERT_TRUE(dialog) << std::hex << id;
            char trace[32];
            std::snprintf(trace, sizeof trace, "dialog 0x%X", id);
            // Describe does not know the dialog, so the trace adds its number to each failure that
            // the check reports.
            SCOPED_TRACE(trace);
            std::vector<CControl> controls;
            // GW_CHILD starts at the top of the window order and GW_HWNDNEXT goes down, which is
            // the order in which the Tab key moves.
            for (HWND child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
                CControl control{{}, {}, static_cast<DWORD>(GetWindowLongPtrW(child, GWL_STYLE)), {}, child};
                wchar_t text[256];
                control.className.assign(text, static_cast<size_t>(GetClassNameW(child, text, 256)));
                control.text.assign(text, static_cast<size_t>(GetWindowTextW(child, text, 256)));
                GetWindowRect(child, &control.place);
                // GetWindowRect answers in screen coordinates; both corners are moved into those
                // of the dialog's client area, so they can be compared with client.
                MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&control.place), 2);
                // The style bit belongs to the control alone, whereas IsWindowVisible would also
                // depend on the dialog being shown.
                if (control.style & WS_VISIBLE)
                    controls.push_back(control);
            }
            RECT client;
            GetClientRect(dialog, &client);
            check(client, controls);
            DestroyWindow(dialog);
        }
    }

    HWND m_parent = nullptr;
};

// The room that the text needs when it is broken at the control's width.
SIZE MeasureText(const CControl& control, int width) {
    const HDC dc = GetDC(control.window);
    // A device context starts with a default font, which would give the wrong measures.
    SelectObject(dc, reinterpret_cast<HGDIOBJ>(SendMessageW(control.window, WM_GETFONT, 0, 0)));
    // A static text wraps at its width unless SS_CENTERIMAGE keeps it on one line; anything else
    // is measured as one line.
    const bool isOneLine = !control.IsStatic() || (control.style & SS_CENTERIMAGE);
    RECT rect{0, 0, width, 0};
    // DT_CALCRECT draws nothing and changes rect instead. A single line widens it to the whole
    // text, while wrapped text makes it taller, so the caller has to compare both measures.
    DrawTextW(dc, control.text.c_str(), -1, &rect, DT_CALCRECT | (isOneLine ? DT_SINGLELINE : DT_WORDBREAK));
    ReleaseDC(control.window, dc);
    return {rect.right, rect.bottom};
}

TEST_P(DialogLayout, GivesEveryTextItsRoom) {
    VisitDialogs([](const RECT& client, const std::vector<CControl>& controls) {
        for (const CControl& control : controls) {
            EXPECT_TRUE(Contains(client, control.place)) << Describe(control) << " reaches out of the dialog";
            // Only statics and buttons have their text measured, and of these not the ones whose
            // text is empty or starts with #.
            if (control.text.empty() || control.text[0] == L'#' ||
                (!control.IsStatic() && !control.Is(WC_BUTTONW)))
                continue;
            int width = control.place.right - control.place.left;
            const DWORD type = control.GetButtonType();
            // Push buttons and frames lose the padding on both sides, other buttons the mark and
            // one padding: a check box 100 wide has 84 less kPadding for its text. A static keeps
            // its full width.
            if (type == BS_PUSHBUTTON || type == BS_DEFPUSHBUTTON || type == BS_GROUPBOX)
                width -= 2 * look::kPadding;
            else if (!control.IsStatic())
                width -= 16 + look::kPadding;  // the mark
            const SIZE needed = MeasureText(control, width);
            EXPECT_LE(needed.cx, width) << Describe(control);
            EXPECT_LE(needed.cy, control.place.bottom - control.place.top) << Describe(control);
        }
    });
}

TEST_P(DialogLayout, PutsNothingOnTopOfAnother) {
    VisitDialogs([](const RECT&, const std::vector<CControl>& controls) {
        for (size_t i = 0; i < controls.size(); ++i)
            for (size_t k = i + 1; k < controls.size(); ++k) {
                const CControl &a = controls[i], &b = controls[k];
                // Only a partial overlap fails. A control wholly within another passes, because a
                // group box holds its controls that way.
                const bool isInside = Contains(a.place, b.place) || Contains(b.place, a.place);
                EXPECT_FALSE(Meet(a.place, b.place) && !isInside) << Describe(a) << " and " << Describe(b);
            }
    });
}

TEST_P(DialogLayout, HasEachLetterOnce) {
    VisitDialogs([](const RECT&, const std::vector<CControl>& controls) {
        std::set<wchar_t> letters;
        for (const CControl& control : controls) {
            const size_t mark = control.text.find(L'&');
            // With SS_NOPREFIX a static shows the & as it is, so it claims no letter. Lower case
            // makes "&Open" and "&over" clash, as the keyboard would.
            if (mark != std::wstring::npos && !(control.IsStatic() && (control.style & SS_NOPREFIX))) {
                EXPECT_TRUE(letters.insert(std::towlower(control.text[mark + 1])).second)
                    << Describe(control);
            }
        }
    });
}

// The outermost frame that holds one of the two controls but not the other stands for what is in it.
RECT FindFrame(const std::vector<CControl>& controls, const CControl& inside, const CControl& outside) {
    // The frame only grows, so nested groups may come in either order: an inner one is replaced by
    // the outer that contains it, and once the outer is taken the inner no longer contains it.
    RECT frame = inside.place;
    for (const CControl& group : controls)
        if (group.IsGroup() && Contains(group.place, frame) && !Contains(group.place, outside.place))
            frame = group.place;
    return frame;
}

TEST_P(DialogLayout, IsWalkedThroughInReadingOrder) {
    VisitDialogs([](const RECT&, const std::vector<CControl>& controls) {
        const CControl* last = nullptr;
        for (const CControl& control : controls) {
            if (!(control.style & WS_TABSTOP))
                continue;
            if (last) {
                // Controls in different groups are compared by their groups, so a whole group can
                // be walked before the next one beside it. Within the same group their own places
                // count.
                const RECT from = FindFrame(controls, *last, control),
                           to = FindFrame(controls, control, *last);
                // Overlapping heights make a row: 10 to 30 and 20 to 40 share one, so the left
                // edges decide. 10 to 30 and 40 to 60 do not, so the next one has to start lower.
                const bool isSameRow = from.top < to.bottom && to.top < from.bottom;
                EXPECT_TRUE(isSameRow ? from.left < to.left || from.bottom <= to.top : from.top < to.top)
                    << Describe(*last) << " comes before " << Describe(control);
            }
            last = &control;
        }
    });
}

// Each value reaches UseMemoryDisplay through GetParam, so every test above runs once per scale.
INSTANTIATE_TEST_SUITE_P(Scale, DialogLayout, testing::Values(1, 2));

}  // namespace
