/*
 * Puts a rebar at the top of the frame and fills it with the menu band and with toolbars read from
 * the resource library. Create has to come first, because BuildToolbars does nothing without a
 * rebar. Each toolbar is tied to its record in m_bars by a band id, and positions are looked up
 * from that id whenever they are needed, since bands can be moved.
 */
#include "frame/FrameBars.h"

#include <algorithm>

#include "core/ResourceIds.h"
#include "core/ThreadState.h"
#include "core/UpdateUI.h"
#include "core/ViewerModule.h"
#include "libs/foundation/ResourceLibrary.h"
#include "platform/controls/Rebar.h"
#include "platform/display/Display.h"
#include "platform/gdi/ImageList.h"
#include "platform/kernel/ResourceFormats.h"

namespace {

constexpr UINT kRebarId = 0xE800, kMenuBand = 1, kFirstBand = 2;
constexpr int kPicture = 24, kButton = 31, kMenuHeight = 24;
// Wider than a usual frame, so that the menu asks for a line of its own.
constexpr UINT kWholeLine = 10000;

// False also on a thread that has no state.
bool HasDocumentView() {
    const CThreadState* const state = GetThreadState();
    return state && state->GetActiveViewState();
}

}  // namespace

bool CFrameBars::Create(HWND frame, bool hasMenu, bool hasToolbars) {
    m_hasToolbars = hasToolbars;
    m_rebar = CreateWindowExW(0, REBARCLASSNAMEW, L"",
                              WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | RBS_VARHEIGHT | RBS_BANDBORDERS | RBS_AUTOSIZE |
                                  RBS_DBLCLKTOGGLE | CCS_NODIVIDER | CCS_TOP,
                              0, 0, 0, 0, frame, reinterpret_cast<HMENU>(static_cast<uintptr_t>(kRebarId)), nullptr, nullptr);
    if (hasMenu)
        AddBand(m_commandBar.Create(m_rebar, frame), kMenuBand, RBBS_NOGRIPPER);
    // Answers for the rebar alone; a menu bar that failed does not show here.
    return m_rebar != nullptr;
}

void CFrameBars::AddBand(HWND bar, UINT id, UINT style) const {
    SIZE size{};
    // The bar is asked for its size, so its buttons must be in it before this call.
    SendMessageW(bar, TB_GETMAXSIZE, 0, reinterpret_cast<LPARAM>(&size));
    REBARBANDINFOW band{};
    band.cbSize = sizeof band;
    band.fMask = RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_SIZE | RBBIM_ID;
    band.fStyle = style;
    band.hwndChild = bar;
    band.cxMinChild = static_cast<UINT>(size.cx);
    band.cyMinChild = static_cast<UINT>(std::max<LONG>(size.cy, kMenuHeight));
    // A toolbar gets 16 pixels beyond its buttons: 200 wide gives a band of 216.
    band.cx = id == kMenuBand ? kWholeLine : static_cast<UINT>(size.cx) + 16;
    band.wID = id;
    SendMessageW(m_rebar, RB_INSERTBANDW, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
}

void CFrameBars::BuildToolbars(bool hasLabels) {
    if (!m_rebar)
        return;
    m_hasLabels = hasLabels;
    // The command updater lets go of the bars before their windows are destroyed below.
    m_commandUi->RemoveToolBars();
    for (const CBarRecord& bar : m_bars) {
        const auto index = static_cast<WPARAM>(SendMessageW(m_rebar, RB_IDTOINDEX, bar.bandId, 0));
        REBARBANDINFOW band{};
        band.cbSize = sizeof band;
        band.fMask = RBBIM_CHILD;
        // The child's handle must be read before the band is deleted: RB_DELETEBAND leaves the
        // child window alive, and afterwards the band can't tell which one it was.
        SendMessageW(m_rebar, RB_GETBANDINFOW, index, reinterpret_cast<LPARAM>(&band));
        SendMessageW(m_rebar, RB_DELETEBAND, index, 0);
        DestroyWindow(band.hwndChild);
    }
    m_bars.clear();
    if (!m_hasToolbars)
        return;
    AddToolbar(IDR_BAR_STANDARD, IDB_STANDARD_LARGE, IDS_LABELS_STANDARD, "", [] { return true; });
    AddToolbar(IDR_BAR_TOOLS, IDB_TOOLS_LARGE, IDS_LABELS_TOOLS, "", HasDocumentView);
    AddToolbar(IDR_BAR_VIEWS, IDB_VIEWS_LARGE, IDS_LABELS_VIEWS, "", HasDocumentView);
    ShowBars();
}

void CFrameBars::AddToolbar(UINT id, UINT pictures, UINT labels, const CTextString& name, std::function<bool()> isShown) {
    const HINSTANCE library = GetResourceLibrary();
    CToolbarTemplate commands;
    if (!ReadToolbarTemplate(library, MAKEINTRESOURCEW(id), &commands))
        return;
    const HWND bar = CreateWindowExW(0, TOOLBARCLASSNAMEW, L"",
                                     WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | TBSTYLE_TOOLTIPS | TBSTYLE_FLAT |
                                         CCS_NORESIZE | CCS_NOPARENTALIGN | CCS_NODIVIDER,
                                     0, 0, 0, 0, m_rebar, nullptr, nullptr, nullptr);
    SendMessageW(bar, TB_SETBITMAPSIZE, 0, MAKELPARAM(kPicture, kPicture));
    SendMessageW(bar, TB_SETBUTTONSIZE, 0, MAKELPARAM(kButton, kButton));
    // Pixels in this light grey become transparent.
    SendMessageW(bar, TB_SETIMAGELIST, 0,
                 reinterpret_cast<LPARAM>(ImageList_LoadImageW(library, MAKEINTRESOURCEW(pictures), kPicture, 2, RGB(0xC0, 0xC0, 0xC0), IMAGE_BITMAP, 0)));
    std::vector<CTextString> texts;
    SplitText(LoadTextResource(labels), "|", &texts);
    // Counts commands only. A separator, command 0, uses up neither picture nor label: for the
    // commands A, 0, B the pictures are 0 and 1.
    size_t picture = 0;
    for (const WORD command : commands.commands) {
        TBBUTTON button{command ? static_cast<int>(picture) : 0, command, TBSTATE_ENABLED, command ? BTNS_BUTTON : BTNS_SEP, 0, -1};
        if (command && m_hasLabels && picture < texts.size())
            button.iString = reinterpret_cast<INT_PTR>(texts[picture].GetText());
        picture += command ? 1 : 0;
        SendMessageW(bar, TB_ADDBUTTONSW, 1, reinterpret_cast<LPARAM>(&button));
    }
    // Ids run on from 2 without gaps, because a template that can't be read returns before this
    // and BuildToolbars empties m_bars first.
    const UINT bandId = kFirstBand + static_cast<UINT>(m_bars.size());
    // The first toolbar starts a new line below the menu; without a menu band there is nothing to
    // break from.
    AddBand(bar, bandId, RBBS_GRIPPERALWAYS | (m_bars.empty() && m_commandBar.GetWindow() ? RBBS_BREAK : 0));
    m_bars.push_back({name, bandId, std::move(isShown)});
    m_commandUi->AddToolBar(bar);
}

void CFrameBars::ShowBars() const {
    // A bar without a condition counts as hidden.
    for (const CBarRecord& bar : m_bars)
        SendMessageW(m_rebar, RB_SHOWBAND, static_cast<WPARAM>(SendMessageW(m_rebar, RB_IDTOINDEX, bar.bandId, 0)), bar.isShown && bar.isShown());
}
