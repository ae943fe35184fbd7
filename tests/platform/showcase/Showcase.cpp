// showcase: every control of the layer in one window, a page for each group.
//
//     showcase [--page NAME]                     opens the window
//     showcase --shot FILE [--page NAME] [--scale N] [--size WIDTHxHEIGHT]
//                                                takes a picture in memory
//     showcase --dialog ID ...                   with this dialog of the viewer's resource library
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>

#include "platform/dialogs/Dialogs.h"
#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/ImageList.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/Look.h"
#include "platform/kernel/Utf8.h"
#include "platform/user/Menu.h"
#include "platform/user/User.h"
#include "showcase/LibraryPage.h"
#include "showcase/Page.h"

namespace {

constexpr wchar_t kFrameClass[] = L"ShowcaseFrame", kListClass[] = L"ShowcaseList";
constexpr int kListWidth = 170, kRowHeight = 30;
// Ids of the menu. The page at index i has 100 + i, so fixed commands must stay below 100.
constexpr UINT kQuit = 1, kAbout = 2, kFirstPage = 100;

// What the command line asks for. An empty shot means no picture, an empty page means the first
// one.
struct COptions {
    std::wstring shot, page;
    int scale = 1, width = 1120, height = 720;
    bool isWrong = false;
};

// The window: names of the pages at the left, the chosen one beside them.
class CShowcase {
public:
    explicit CShowcase(const COptions& options);
    HWND GetWindow() const { return m_window; }
    HWND GetPage() const { return m_page; }
    void Select(size_t index);

private:
    static LRESULT CALLBACK FrameProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    static LRESULT CALLBACK ListProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    static CShowcase* Find(HWND window, UINT message, LPARAM lParam);
    HMENU MakeMenu() const;
    void OnCommand(UINT id);
    void Arrange();
    void PaintList();

    // Sorted once and then left as it is, because an index into it serves as the menu id, the row
    // in the list and m_selected alike.
    const std::vector<const CPage*> m_pages = CPage::GetAll();
    // The page is null until the first Select, and messages can arrive before that.
    HWND m_window = nullptr, m_list = nullptr, m_page = nullptr;
    size_t m_selected = 0;
};

void Register(const wchar_t* name, WNDPROC procedure) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.lpfnWndProc = procedure;
    entry.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    entry.lpszClassName = name;
    RegisterClassExW(&entry);
}

// The order matters: the frame is the parent of the list, and Select needs both, as it arranges
// them and repaints the list. Both windows are given this object as their creation parameter,
// which Find picks up.
CShowcase::CShowcase(const COptions& options) {
    Register(kFrameClass, FrameProcedure);
    Register(kListClass, ListProcedure);
    m_window = CreateWindowExW(0, kFrameClass, L"Showcase", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 60, 60,
                               options.width, options.height, nullptr, MakeMenu(), nullptr, this);
    m_list = CreateWindowExW(0, kListClass, L"", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, m_window, nullptr,
                             nullptr, this);
    // The title has to match exactly. With no name, or one that is not found, the first page is
    // taken.
    const auto wanted = std::find_if(m_pages.begin(), m_pages.end(),
                                     [&](const CPage* page) { return page->GetTitle() == options.page; });
    Select(wanted == m_pages.end() ? 0 : static_cast<size_t>(wanted - m_pages.begin()));
    ShowWindow(m_window, SW_SHOW);
}

// The menu is attached to the frame when that is created, and from then on it is destroyed along
// with it.
HMENU CShowcase::MakeMenu() const {
    const HMENU file = CreatePopupMenu(), pages = CreatePopupMenu(), help = CreatePopupMenu(),
                bar = CreateMenu();
    AppendMenuW(file, MF_STRING, kQuit, L"&Quit\tAlt+F4");
    for (size_t i = 0; i < m_pages.size(); ++i)
        AppendMenuW(pages, MF_STRING, kFirstPage + i, m_pages[i]->GetTitle().c_str());
    AppendMenuW(help, MF_STRING, kAbout, L"&About the showcase");
    AppendMenuW(bar, MF_POPUP, reinterpret_cast<UINT_PTR>(file), L"&File");
    AppendMenuW(bar, MF_POPUP, reinterpret_cast<UINT_PTR>(pages), L"&Pages");
    AppendMenuW(bar, MF_POPUP, reinterpret_cast<UINT_PTR>(help), L"&Help");
    return bar;
}

// Page commands turn back into an index: 102 selects page 2.
void CShowcase::OnCommand(UINT id) {
    if (id == kQuit)
        DestroyWindow(m_window);
    else if (id == kAbout)
        MessageBoxW(m_window, L"Every control of the layer, in its states.", L"Showcase",
                    MB_OK | MB_ICONINFORMATION);
    else if (id >= kFirstPage)
        Select(id - kFirstPage);
}

// Replaces the page by a newly made one, also when the same page is chosen again, so controls
// start over in their first state.
void CShowcase::Select(size_t index) {
    // A click below the last name in the list ends here.
    if (index >= m_pages.size())
        return;
    // The old page goes after the new one is in place, so the area is not left bare in between.
    const HWND old = m_page;
    CheckMenuRadioItem(GetMenu(m_window), kFirstPage, kFirstPage + static_cast<UINT>(m_pages.size()) - 1,
                       kFirstPage + static_cast<UINT>(index), MF_BYCOMMAND);
    m_selected = index;
    m_page = m_pages[index]->MakeWindow(m_window);
    // The page's window is made without a size, so it gets one before it is shown.
    Arrange();
    ShowWindow(m_page, SW_SHOW);
    if (old)
        DestroyWindow(old);
    // Moves the highlight to the new name. No erasing is asked for, since PaintList fills the
    // whole area.
    InvalidateRect(m_list, nullptr, FALSE);
}

void CShowcase::Arrange() {
    RECT rect;
    GetClientRect(m_window, &rect);
    MoveWindow(m_list, 0, 0, kListWidth, rect.bottom, TRUE);
    // In a window narrower than the list the difference is negative: 100 - 170 would be -70, and
    // the page gets the width 0.
    MoveWindow(m_page, kListWidth, 0, std::max(rect.right - kListWidth, 0), rect.bottom, TRUE);
}

void CShowcase::PaintList() {
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(m_list, &paint);
    RECT rect;
    GetClientRect(m_list, &rect);
    FillRect(dc, &rect, GetSysColorBrush(COLOR_WINDOW));
    look::VerticalLine(dc, rect.right - 1, rect.top, rect.bottom, look::kDivider);
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, look::kText);
    for (size_t i = 0; i < m_pages.size(); ++i) {
        // Row 2 goes from 68 to 96, with 2 pixels free before the next. ListProcedure finds the
        // row of a click with the same 8 and kRowHeight, so they have to change together.
        const int top = 8 + static_cast<int>(i) * kRowHeight;
        // The divider takes the last pixel column, and the 9 leaves 8 pixels between it and the
        // row, as many as at the left.
        RECT row{8, top, rect.right - 9, top + kRowHeight - 2};
        if (i == m_selected)
            look::RoundBox(dc, row, look::kSelected, CLR_NONE);
        row.left += 10;
        DrawTextW(dc, m_pages[i]->GetTitle().c_str(), -1, &row, DT_SINGLELINE | DT_VCENTER);
    }
    EndPaint(m_list, &paint);
}

// The object comes with WM_CREATE and is stored in the window for later messages. Some messages
// arrive earlier, and for them the result is null.
CShowcase* CShowcase::Find(HWND window, UINT message, LPARAM lParam) {
    if (message == WM_CREATE)
        SetWindowLongPtrW(
            window, GWLP_USERDATA,
            reinterpret_cast<LONG_PTR>(reinterpret_cast<CREATESTRUCTW*>(lParam)->lpCreateParams));
    return reinterpret_cast<CShowcase*>(GetWindowLongPtrW(window, GWLP_USERDATA));
}

LRESULT CALLBACK CShowcase::FrameProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    CShowcase* showcase = Find(window, message, lParam);
    switch (message) {
        case WM_SIZE:
            // The frame can get its size before it knows its object or has a page. There is
            // nothing to arrange then, and Select does it later.
            if (showcase && showcase->m_page)
                showcase->Arrange();
            return 0;
        case WM_COMMAND:
            showcase->OnCommand(LOWORD(wParam));
            return 0;
        case WM_DESTROY:
            // Ends the message loop in main.
            PostQuitMessage(0);
            return 0;
        default:
            return DefWindowProcW(window, message, wParam, lParam);
    }
}

LRESULT CALLBACK CShowcase::ListProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    CShowcase* showcase = Find(window, message, lParam);
    switch (message) {
        case WM_ERASEBKGND:
            // Claims the erasing as done, because PaintList covers the whole area. Erasing first
            // would only flicker.
            return 1;
        case WM_PAINT:
            showcase->PaintList();
            return 0;
        case WM_LBUTTONDOWN:
            // Clicks above the first row are dropped before the cast, which would turn a negative
            // number into a huge index. A click at 75 gives 67 / 30 = 2.
            if (GET_Y_LPARAM(lParam) >= 8)
                showcase->Select(static_cast<size_t>(GET_Y_LPARAM(lParam) - 8) / kRowHeight);
            return 0;
        default:
            return DefWindowProcW(window, message, wParam, lParam);
    }
}

// Reads pairs of a name and a value. An unknown name, a name without its value, or a size that is
// not two numbers with an x between them sets isWrong, and main then prints the usage.
COptions ReadOptions(int count, char** arguments) {
    COptions options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        // Null for the last argument, which makes an option without its value fail.
        const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
        if (name == "--shot" && value)
            options.shot = FromUtf8(value);
        else if (name == "--page" && value)
            options.page = FromUtf8(value);
        else if (name == "--dialog" && value) {
            // This must be the very title under which LibraryPage.cpp enters its page. A --page
            // that comes later on the line replaces it.
            options.page = L"Viewer dialogs";
            // Base 0 takes decimal numbers as well as hexadecimal ones with 0x, which is how the
            // page lists them.
            ChooseLibraryDialog(static_cast<int>(std::strtol(value, nullptr, 0)));
        } else if (name == "--scale" && value)
            options.scale = std::clamp(std::atoi(value), 1, 4);
        else if (name != "--size" || !value ||
                 std::sscanf(value, "%dx%d", &options.width, &options.height) != 2)
            options.isWrong = true;
        // Steps over the value, so that it is not read as a name.
        ++i;
    }
    return options;
}

// Tab, letters with "&" and so on work on the page as in a dialog.
void Dispatch(const CShowcase& showcase, MSG& message) {
    // A message that it has handled is already dispatched and must not be sent a second time.
    if (IsDialogMessageW(showcase.GetPage(), &message))
        return;
    TranslateMessage(&message);
    DispatchMessageW(&message);
}

// Lets the windows paint, and what they have started come to rest.
void RunUntilQuiet(const CShowcase& showcase) {
    // Twenty rounds with a pause of 5 ms give timers and delayed work at least 100 ms. The limit
    // of 1000 messages in a round keeps a window that posts to itself without end from holding up
    // the picture.
    constexpr int rounds = 20;
    for (int i = 0; i < rounds; ++i) {
        MSG message;
        for (int served = 0; served < 1000 && PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE); ++served)
            Dispatch(showcase, message);
        Sleep(5);
    }
}

bool TakePicture(const CShowcase& showcase, const std::wstring& path) {
    RunUntilQuiet(showcase);
    RECT rect;
    GetWindowRect(showcase.GetWindow(), &rect);
    // The picture reaches 16 pixels beyond the window at the sides and below, and 46 above it.
    constexpr int margin = 16, title = 30;
    return SaveDesktopPicture(
        {rect.left - margin, rect.top - title - margin, rect.right + margin, rect.bottom + margin}, path);
}

}  // namespace

// Returns 2 for a wrong command line, 1 if the picture could not be written, and otherwise 0 or
// the code given on quitting.
int main(int count, char** arguments) {
    COptions options = ReadOptions(count, arguments);
    if (options.isWrong) {
        std::fputs(
            "Usage: showcase [--page NAME] [--dialog ID] [--shot FILE [--scale N] [--size "
            "WIDTHxHEIGHT]]\nPages:",
            stderr);
        for (const CPage* page : CPage::GetAll())
            std::fprintf(stderr, " \"%s\"", ToUtf8(page->GetTitle()).c_str());
        std::fputs("\n", stderr);
        return 2;
    }
    if (!options.shot.empty()) {
        // Has to come before the first window is made. The window stands at 60, 60 and the picture
        // goes 16 beyond it: with a width of 1120 it ends at 1196, within the 1240 of the display.
        UseMemoryDisplay(options.width + 120, options.height + 120, options.scale);
    } else if (IsDisplayInMemory()) {
        // Without a display nobody could use the window, so the run turns into one that takes a
        // picture, in the folder for temporary files.
        options.shot = FromUtf8((std::filesystem::temp_directory_path() / "showcase.png").string());
        std::puts("There is no display. The window is drawn in memory; this is its picture:");
    }
    CShowcase showcase(options);
    if (!options.shot.empty()) {
        const bool isTaken = TakePicture(showcase, options.shot);
        std::fprintf(isTaken ? stdout : stderr, isTaken ? "%s\n" : "The picture could not be written: %s\n",
                     ToUtf8(options.shot).c_str());
        // The picture is all that was asked for, so the message loop is not entered.
        return isTaken ? 0 : 1;
    }
    MSG message;
    // Stops at 0, which is WM_QUIT, and also at -1, which reports an error.
    while (GetMessageW(&message, nullptr, 0, 0) > 0)
        Dispatch(showcase, message);
    return static_cast<int>(message.wParam);
}
