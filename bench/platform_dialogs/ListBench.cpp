// A tree of 10,000 items must feel like one of 100: how much longer a step of the wheel, a step of the selection, and
// adding an item take in it.
#include <benchmark/benchmark.h>

#include <chrono>
#include <string>

#include "platform/controls/TreeView.h"
#include "platform/display/Display.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr int kFew = 100, kMany = 10000, kSteps = 200;

class CTree {
public:
    CTree() {
        // Comes before the window, which is to open on the display in memory and not on a real
        // one.
        UseMemoryDisplay(1280, 800, 1);
        m_window =
            CreateWindowExW(0, WC_TREEVIEWW, L"", WS_POPUP | WS_VISIBLE | TVS_HASBUTTONS | TVS_LINESATROOT, 0,
                            0, 300, 600, nullptr, nullptr, nullptr, nullptr);
    }
    ~CTree() { DestroyWindow(m_window); }

    // Each hundredth item is a root and the 99 after it are its children: 100 items make one root,
    // 10,000 make 100. They are inserted as expanded, so that all of them count as rows.
    void Fill(int count) const {
        HTREEITEM parent = TVI_ROOT;
        for (int i = 0; i < count; ++i) {
            const std::wstring text = L"Part " + std::to_wstring(i);
            TVINSERTSTRUCTW data = {};
            data.hParent = i % 100 ? parent : TVI_ROOT;
            data.hInsertAfter = TVI_LAST;
            data.item.mask = TVIF_TEXT | TVIF_STATE;
            data.item.pszText = const_cast<LPWSTR>(text.c_str());
            data.item.state = data.item.stateMask = TVIS_EXPANDED;
            const auto item = reinterpret_cast<HTREEITEM>(
                SendMessageW(m_window, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&data)));
            parent = i % 100 ? parent : item;
        }
    }
    // UpdateWindow paints after each message, so each step pays for its own painting; otherwise
    // many steps could share one.
    void Send(UINT message, WPARAM wParam) const {
        SendMessageW(m_window, message, wParam, 0);
        UpdateWindow(m_window);
    }

private:
    HWND m_window;
};

// The sign of count chooses the start: 100 gives a tree filled beforehand, outside the timing,
// while -100 gives an empty one and passes 100 on to the work.
double Measure(int count, void (*work)(const CTree&, int count)) {
    const CTree tree;
    if (count < 0) {
        count = -count;
    } else {
        tree.Fill(count);
    }
    tree.Send(WM_KEYDOWN, VK_END);  // fonts are there, and the way to the rows is known
    const Clock::time_point start = Clock::now();
    work(tree, count);
    return std::chrono::duration<double>(Clock::now() - start).count();
}

void Wheel(benchmark::State& state) {
    // Ten steps up, then ten down, ten times over. The turn is in the upper half of wParam: 120
    // becomes 0x00780000 and -120 becomes 0xFF880000, where the cast to 32 bits keeps the sign
    // from spreading into the higher bits.
    const auto turn = [](const CTree& tree, int) {
        for (int i = 0; i < kSteps; ++i) {
            tree.Send(WM_MOUSEWHEEL,
                      static_cast<WPARAM>(static_cast<uint32_t>((i % 20 < 10 ? 120 : -120) * 0x10000)));
        }
    };
    for (auto _ : state) {
        // Each iteration sets the counter anew, so the report shows the ratio of the last one. The
        // reported time also includes building both trees; the ratio does not.
        state.counters["ratio"] = Measure(kMany, turn) / Measure(kFew, turn);
    }
}

void Keys(benchmark::State& state) {
    // Starts upwards because Measure has put the selection on the last row, and turns round after
    // 20 steps.
    const auto move = [](const CTree& tree, int) {
        for (int i = 0; i < kSteps; ++i) {
            tree.Send(WM_KEYDOWN, i % 40 < 20 ? VK_UP : VK_DOWN);
        }
    };
    for (auto _ : state) {
        state.counters["ratio"] = Measure(kMany, move) / Measure(kFew, move);
    }
}

void Fill(benchmark::State& state) {
    const auto fill = [](const CTree& tree, int count) { tree.Fill(count); };
    for (auto _ : state) {
        // Both times are divided by their number of items, so 1 means that adding costs the same
        // in either tree: 50 ms for 10,000 and 0.5 ms for 100 are both 0.005 ms each.
        state.counters["ratio_per_item"] = Measure(-kMany, fill) / kMany / (Measure(-kFew, fill) / kFew);
    }
}

}  // namespace

BENCHMARK(Wheel)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(Keys)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(Fill)->Iterations(5)->Unit(benchmark::kMillisecond);
