// How long an OpenGL picture of 1280 x 800 takes into its window: on the thread of the view on top of the drawing
// (limit 2 ms), and until the X server has it (limit 5 ms). And how long a whole frame of controls takes to paint
// (limit 8 ms).
#include <GL/gl.h>
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "platform/controls/ListBox.h"
#include "platform/controls/StatusBar.h"
#include "platform/controls/Tab.h"
#include "platform/controls/Toolbar.h"
#include "platform/controls/TreeView.h"
#include "platform/gdi/Gdi.h"
#include "platform/gl/Wgl.h"
#include "platform/user/Menu.h"
#include "platform/user/User.h"
#include "support/VirtualScreen.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr int kWidth = 1280, kHeight = 800;

// One screen for all benchmarks, started at the first call, which main makes before any window
// exists.
CVirtualScreen& GetScreen() {
    static CVirtualScreen screen(1400, 900);
    return screen;
}

// Returns as soon as the queue is empty, and does not wait for further messages.
void ServeMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
        DispatchMessageW(&message);
}

// A window that OpenGL draws into, on the screen.
class CView {
public:
    // The pixel format has to be set before the context is created. CS_OWNDC gives the window a
    // device context of its own, so the one fetched here stays good for the view's whole life. The
    // constructor waits until the screen has the window, so that its appearance is not part of a
    // measurement.
    CView() {
        WNDCLASSEXW entry{};
        entry.cbSize = sizeof entry;
        entry.style = CS_OWNDC;
        entry.lpfnWndProc = DefWindowProcW;
        entry.lpszClassName = L"BenchView";
        RegisterClassExW(&entry);
        m_window = CreateWindowExW(0, L"BenchView", L"View", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                   nullptr, nullptr, nullptr, nullptr);
        m_dc = GetDC(m_window);
        PIXELFORMATDESCRIPTOR wanted{};
        SetPixelFormat(m_dc, ChoosePixelFormat(m_dc, &wanted), &wanted);
        m_context = wglCreateContext(m_dc);
        wglMakeCurrent(m_dc, m_context);
        ServeMessages();
        GetScreen().WaitForWindow("View");
    }
    // The context is let go before it is deleted, and the window goes last because the context
    // draws into it.
    ~CView() {
        wglMakeCurrent(nullptr, nullptr);
        wglDeleteContext(m_context);
        DestroyWindow(m_window);
        ServeMessages();
    }

    // A picture of one colour, and another one each time.
    uint32_t Draw() {
        // Goes through 16 shades in steps of 16: 16, 32 and so on to 240, then 0 and again 16.
        // Neighbouring pictures thus always differ. Red and green are 0, so the returned number is
        // also the value of the whole pixel.
        m_colour = (m_colour + 0x10) & 0xFF;
        glClearColor(0, 0, static_cast<GLfloat>(m_colour) / 255, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        // Waits for the drawing to be done, so that its time does not slip into the measurement of
        // Show.
        glFinish();
        return m_colour;
    }
    void Show() { SwapBuffers(m_dc); }

private:
    HWND m_window = nullptr;
    HDC m_dc = nullptr;
    HGLRC m_context = nullptr;
    uint32_t m_colour = 0;
};

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// The clock starts after Draw, and the manual time hands just the part for Show to the library.
void ShowPicture(benchmark::State& state) {
    CView view;
    for (auto _ : state) {
        view.Draw();
        const auto start = Clock::now();
        view.Show();
        state.SetIterationTime(SecondsSince(start));
    }
    state.counters["limit_ms"] = 2;
}
BENCHMARK(ShowPicture)->UseManualTime()->Unit(benchmark::kMillisecond);

void UntilTheServerHasIt(benchmark::State& state) {
    CView view;
    for (auto _ : state) {
        const uint32_t colour = view.Draw();
        std::this_thread::sleep_for(
            std::chrono::milliseconds(20));  // pictures are shown 60 times a second at most
        const auto start = Clock::now();
        view.Show();
        // The last pixel still has the colour of the picture before, so the new colour shows that
        // this one has arrived. The loop asks without pausing, since a sleep would be added to the
        // result.
        while (GetScreen().ReadPixel(kWidth - 1, kHeight - 1) != colour)
            continue;
        state.SetIterationTime(SecondsSince(start));
    }
    state.counters["limit_ms"] = 5;
}
// The number is fixed because the library sees only the manual time and not the 20 ms of sleep;
// left to itself it would choose far more rounds. 100 of them sleep for about 2 seconds.
BENCHMARK(UntilTheServerHasIt)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(100);

// A frame as programs have it, 1280 x 800: menu, two toolbars, tree, tabs, list and status bar.
class CFrame {
public:
    // The parts are laid out in fixed strips: toolbars from 0 and 30, the tree on the left from
    // 60, tabs and list to the right of it, and the status bar from 748. Pending messages are
    // served at the end, so the first measured repaint does not include them.
    CFrame() {
        WNDCLASSEXW entry{};
        entry.cbSize = sizeof entry;
        entry.lpfnWndProc = DefWindowProcW;
        entry.hbrBackground = GetSysColorBrush(COLOR_BTNFACE);
        entry.lpszClassName = L"BenchFrame";
        RegisterClassExW(&entry);
        const HMENU menu = CreateMenu();
        // The popup menus stay empty, as only the bar itself is painted.
        for (const wchar_t* text : {L"&File", L"&Edit", L"&View", L"&Tools", L"&Help"})
            AppendMenuW(menu, MF_POPUP, reinterpret_cast<UINT_PTR>(CreatePopupMenu()), text);
        window = CreateWindowExW(0, L"BenchFrame", L"Frame", WS_POPUP | WS_VISIBLE | WS_CLIPCHILDREN, 0, 0,
                                 kWidth, kHeight, nullptr, menu, nullptr, nullptr);
        AddToolbar(0);
        AddToolbar(30);
        AddTree();
        AddTabs();
        AddList();
        // The two styles keep the bar in the given place; otherwise it would move to the edge of
        // its parent and take its width.
        const HWND status = Add(STATUSCLASSNAMEW, CCS_NOPARENTALIGN | CCS_NORESIZE, {0, 748, 1280, 772});
        SendMessageW(status, SB_SETTEXTW, 0, reinterpret_cast<LPARAM>(L"Ready"));
        ServeMessages();
    }
    ~CFrame() {
        DestroyWindow(window);
        ServeMessages();
    }

    HWND window = nullptr;

private:
    // Takes edges and turns them into a size: {0, 60, 280, 746} becomes 280 wide and 686 high.
    HWND Add(const wchar_t* windowClass, DWORD style, const RECT& rect) const {
        return CreateWindowExW(0, windowClass, L"", WS_CHILD | WS_VISIBLE | style, rect.left, rect.top,
                               rect.right - rect.left, rect.bottom - rect.top, window, nullptr, nullptr,
                               nullptr);
    }
    void AddToolbar(int top) const {
        const HWND bar = Add(TOOLBARCLASSNAMEW,
                             TBSTYLE_FLAT | TBSTYLE_LIST | CCS_NOPARENTALIGN | CCS_NORESIZE | CCS_NODIVIDER,
                             {0, top, 1280, top + 28});
        for (int i = 0; i < 16; ++i) {
            const std::wstring text = L"Tool " + std::to_wstring(i);
            const TBBUTTON button{I_IMAGENONE,   100 + i, TBSTATE_ENABLED,
                                  BTNS_AUTOSIZE, 0,       reinterpret_cast<INT_PTR>(text.c_str())};
            SendMessageW(bar, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
        }
    }
    void AddTree() const {
        const HWND tree = Add(WC_TREEVIEWW, WS_VSCROLL, {0, 60, 280, 746});
        // hParent stays null, so all items are at the top level. 200 rows do not fit into 686
        // pixels, so the tree has more content than it shows.
        for (int i = 0; i < 200; ++i) {
            TVINSERTSTRUCTW insert{};
            insert.hInsertAfter = TVI_LAST;
            insert.item.mask = TVIF_TEXT;
            std::wstring text = L"Part " + std::to_wstring(i);
            insert.item.pszText = text.data();
            SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insert));
        }
    }
    void AddTabs() const {
        const HWND tabs = Add(WC_TABCONTROLW, 0, {284, 60, 1280, 88});
        for (const wchar_t* text : {L"gearbox.stl", L"housing.obj", L"Sheet 1"}) {
            TCITEMW item{};
            item.mask = TCIF_TEXT;
            item.pszText = const_cast<wchar_t*>(text);
            // The index 100 lies beyond the existing tabs, which puts each new one at the end.
            SendMessageW(tabs, TCM_INSERTITEMW, 100, reinterpret_cast<LPARAM>(&item));
        }
    }
    void AddList() const {
        const HWND list = Add(WC_LISTBOXW, WS_VSCROLL, {284, 90, 1280, 746});
        for (int i = 0; i < 200; ++i)
            SendMessageW(list, LB_ADDSTRING, 0,
                         reinterpret_cast<LPARAM>(L"A row of the document's list, with some text"));
    }
};

// RDW_UPDATENOW paints before the call returns; without it the loop would measure only the marking
// of areas. RDW_FRAME and RDW_ALLCHILDREN bring in the menu bar and the controls.
void RepaintAll(benchmark::State& state) {
    const CFrame frame;
    for (auto _ : state)
        RedrawWindow(frame.window, nullptr, nullptr,
                     RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
    state.counters["limit_ms"] = 8;
}
BENCHMARK(RepaintAll)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int count, char** arguments) {
    // Has to happen before the first window is made in a benchmark. The 1 replaces a DISPLAY that
    // is already set, so the windows do not go to the user's own screen.
    setenv("DISPLAY", GetScreen().GetName().c_str(), 1);
    unsetenv("VIEWER_DISPLAY");
    benchmark::Initialize(&count, arguments);
    // The limits are counters in the report and are not compared with the times, so the exit
    // status is 0 even when one is exceeded.
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
