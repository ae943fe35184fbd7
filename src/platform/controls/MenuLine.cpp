// The line of menus at the top of a window that has a menu.
#include "platform/controls/ControlWindow.h"
#include "platform/gdi/Look.h"
#include "platform/user/MenuRecord.h"
#include "platform/user/WindowRecord.h"

#include <cwctype>

namespace {

constexpr int kHeight = 26, kPadding = 9;
constexpr LPCWSTR kOpenItem = L"Viewer.OpenMenu", kHotItem = L"Viewer.HotMenu";  // their numbers + 1
constexpr LPCWSTR kDocument = L"Viewer.MaximisedDocument";
constexpr UINT_PTR kHotTimer = 0xFFFF0001;

// The marks hold the item's number plus 1, so a property that was never set reads as null and
// gives -1, no item. Item 0 is stored as 1.
int GetMark(HWND window, LPCWSTR mark) {
    return static_cast<int>(reinterpret_cast<intptr_t>(GetPropW(window, mark))) - 1;
}

// Lays the items out in rows, each as wide as its text plus padding on both sides. Painting, hit
// testing and the height all use these places, so they agree. The places come in the order of the
// items; there are none when the handle has no record.
std::vector<RECT> Layout(HMENU handle, int left, int top, int width) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(handle);
    std::vector<RECT> rects;
    if (!menu)
        return rects;
    const HDC dc = GetDC(nullptr);
    const CSelectedObject font(dc, GetStockObject(DEFAULT_GUI_FONT));
    int x = left, y = top;
    for (const CMenuItem& item : menu->items) {
        RECT text{};
        DrawTextW(dc, item.text.c_str(), -1, &text, DT_CALCRECT | DT_SINGLELINE);
        const int size = text.right + 2 * kPadding;
        // An item that would pass the right end starts a new row, unless it is the first of its
        // row; so one wider than the window gets no empty row above it. With a width of 200 and
        // sizes 90, 80 and 60, the third would end at 230, so it goes to x 0 and y 26, and the
        // line is 52 high.
        if (x > left && x + size > left + width) {
            x = left;
            y += kHeight;
        }
        rects.push_back({x, y, x + size, y + kHeight});
        x += size;
    }
    ReleaseDC(nullptr, dc);
    return rects;
}

// rect follows the line that was passed in: coordinates of the device context when painting, of
// the desktop when tracking. command is sent to the document as its system command.
struct CDocumentButton {
    look::EGlyph glyph;
    WPARAM command;
    RECT rect;
};

// line: the first row of the menu line.
std::vector<CDocumentButton> GetDocumentButtons(HWND frame, const RECT& line) {
    const auto document = static_cast<HWND>(GetPropW(frame, kDocument));
    // The property may outlast its window; a document that is gone yields no buttons.
    if (!IsWindow(document))
        return {};
    // Counts squares of kHeight from the right end: with line.right at 800, at(1) spans 774 to 800
    // and at(3) spans 722 to 748.
    const auto at = [&](int fromRight) { return RECT{line.right - fromRight * kHeight, line.top, line.right - (fromRight - 1) * kHeight, line.top + kHeight}; };
    return {{look::EGlyph::Minimise, SC_MINIMIZE, at(3)}, {look::EGlyph::Restore, SC_RESTORE, at(2)}, {look::EGlyph::Close, SC_CLOSE, at(1)}};
}

// On the desktop.
RECT GetLine(HWND handle) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return {};
    // GetClient counts from the corner of the window, and the line lies directly above the client
    // area. So the client's top becomes the line's bottom, and the offset at the end moves it to
    // the desktop.
    RECT line = window->GetClient(), place;
    line.bottom = line.top;
    line.top -= GetMenuLineHeight(handle, line.right - line.left);
    GetWindowRect(handle, &place);
    OffsetRect(&line, place.left, place.top);
    return line;
}

// As in a title bar, a button counts when the pointer is still on it at the end.
bool TrackDocumentButton(HWND frame, POINT desktop) {
    for (const CDocumentButton& button : GetDocumentButtons(frame, GetLine(frame))) {
        if (!PtInRect(&button.rect, desktop))
            continue;
        SetCapture(frame);
        bool isChosen = false;
        // Ends on the release, or when the capture goes elsewhere; then isChosen stays false.
        // Moves are swallowed, other messages still reach their windows.
        for (MSG message; GetCapture() == frame && GetDragMessage(&message);) {
            if (message.message == WM_LBUTTONUP) {
                isChosen = PtInRect(&button.rect, message.pt);
                break;
            }
            if (message.message != WM_MOUSEMOVE)
                DispatchMessageW(&message);
        }
        if (GetCapture() == frame)
            ReleaseCapture();
        if (isChosen)
            SendMessageW(static_cast<HWND>(GetPropW(frame, kDocument)), WM_SYSCOMMAND, button.command, 0);
        return true;
    }
    return false;
}

}  // namespace

void ShowDocumentButtons(HWND frame, HWND document) {
    if (GetPropW(frame, kDocument) == document)
        return;
    if (document)
        SetPropW(frame, kDocument, document);
    else
        RemovePropW(frame, kDocument);
    DrawMenuBar(frame);
}

int GetMenuLineHeight(HWND window, int width) {
    // The layout starts at 0, so the bottom of the last row is the whole height.
    const std::vector<RECT> rects = Layout(GetMenu(window), 0, 0, width);
    return rects.empty() ? 0 : rects.back().bottom;
}

void PaintMenuLine(HWND window, HDC dc, const RECT& rect) {
    const HBRUSH face = CreateSolidBrush(look::kFace);
    FillRect(dc, &rect, face);
    DeleteObject(face);
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(GetMenu(window));
    const std::vector<RECT> rects = Layout(GetMenu(window), rect.left, rect.top, rect.right - rect.left);
    const int open = GetMark(window, kOpenItem), hot = open < 0 ? GetMark(window, kHotItem) : -1;
    const CSelectedObject font(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    for (size_t i = 0; menu && i < rects.size(); ++i) {
        RECT place = rects[i];
        if (const int item = static_cast<int>(i); item == open || item == hot)
            look::RoundBox(dc, {place.left + 1, place.top + 2, place.right - 1, place.bottom - 2}, item == open ? look::kPressed : look::kHot, CLR_INVALID);
        SetTextColor(dc, menu->items[i].IsEnabled() ? look::kText : look::kTextOff);
        DrawTextW(dc, menu->items[i].text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_CENTER);
    }
    // In a narrow window the menus come first.
    for (const CDocumentButton& button : GetDocumentButtons(window, rect))
        if (rects.empty() || rects.back().top > rect.top || button.rect.left >= rects.back().right)
            look::Glyph(dc, button.rect, button.glyph, look::kText);
}

std::vector<RECT> GetMenuLineRects(HWND handle) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return {};
    const RECT client = window->GetClient();
    const int height = GetMenuLineHeight(handle, client.right - client.left);
    // The line ends where the client area begins. With a client top of 56 and a single row it
    // starts at 30, counted from the corner of the window.
    std::vector<RECT> rects = Layout(window->menu, client.left, client.top - height, client.right - client.left);
    RECT place;
    GetWindowRect(handle, &place);
    for (RECT& rect : rects)
        OffsetRect(&rect, place.left, place.top);
    return rects;
}

int FindMenuLineItem(HWND window, POINT desktop) {
    const std::vector<RECT> rects = GetMenuLineRects(window);
    for (size_t i = 0; i < rects.size(); ++i)
        if (PtInRect(&rects[i], desktop))
            return static_cast<int>(i);
    return -1;
}

void SetOpenLineItem(HWND window, int item) {
    if (!IsWindow(window))
        return;
    SetPropW(window, kOpenItem, reinterpret_cast<HANDLE>(static_cast<intptr_t>(item) + 1));
    DrawMenuBar(window);
}

namespace {

// Runs on the timer that HoverMenuLine sets. When the pointer is over another window, it passes a
// point that lies on no item, which clears the mark and stops the timer.
void CALLBACK WatchPointer(HWND window, UINT, UINT_PTR, DWORD) {
    POINT pointer;
    GetCursorPos(&pointer);
    HoverMenuLine(window, WindowFromPoint(pointer) == window ? pointer : POINT{-0x8000, -0x8000});
}

// Returns when the menus are closed. The command is posted, so the window handles it after the
// loop has ended; 0 means that nothing was chosen.
void Track(HWND window, int item, bool byKey) {
    CMenuStart start;
    start.menu = GetMenu(window);
    start.owner = start.line = window;
    start.lineItem = item;
    start.byKey = byKey;
    if (const UINT chosen = TrackMenus(start))
        PostMessageW(window, WM_COMMAND, MAKEWPARAM(chosen, 0), 0);
}

}  // namespace

void TrackMenuLine(HWND window, POINT desktop) {
    if (const int item = FindMenuLineItem(window, desktop); item >= 0)
        Track(window, item, false);
    else
        TrackDocumentButton(window, desktop);
}

void HoverMenuLine(HWND window, POINT desktop) {
    const int item = FindMenuLineItem(window, desktop);
    if (item == GetMark(window, kHotItem))
        return;
    // Stored before the repaint, since PaintMenuLine reads it. The 1 in WM_NCPAINT asks for the
    // whole frame.
    SetPropW(window, kHotItem, reinterpret_cast<HANDLE>(static_cast<intptr_t>(item) + 1));
    SendMessageW(window, WM_NCPAINT, 1, 0);
    // Nobody tells when the pointer leaves a frame.
    if (item >= 0)
        SetTimer(window, kHotTimer, 100, WatchPointer);
    else
        KillTimer(window, kHotTimer);
}

// A letter of 0 takes the first item; otherwise the first one with this mnemonic opens, whatever
// the case of the letter. False tells the caller that nothing fitted.
bool TrackMenuLineByKey(HWND window, wchar_t letter) {
    const std::shared_ptr<CMenuRecord> menu = FindMenuRecord(GetMenu(window));
    if (!menu || menu->items.empty())
        return false;
    const auto wanted = static_cast<wchar_t>(towlower(static_cast<wint_t>(letter)));
    for (size_t i = 0; i < menu->items.size(); ++i)
        if (!letter || menu->items[i].GetMnemonic() == wanted) {
            Track(window, static_cast<int>(i), true);
            return true;
        }
    return false;
}
