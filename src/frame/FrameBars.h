// The frame's toolbars in their rebar.
#pragma once

#include <functional>
#include <vector>

#include "frame/CommandBar.h"
#include "libs/foundation/TextString.h"

class CUpdateUIBase;

struct CBarRecord {
    CTextString name;  // in the menu of the bars; empty: not there
    UINT bandId = 0;
    std::function<bool()> isShown;
};

class CFrameBars {
public:
    explicit CFrameBars(CUpdateUIBase* commandUi) : m_commandUi(commandUi) {}

    // With the menu as a bar, with toolbars, or both.
    bool Create(HWND frame, bool hasMenu, bool hasToolbars);
    CCommandBar& GetCommandBar() { return m_commandBar; }
    HWND GetRebar() const { return m_rebar; }
    // Again from the start, with or without texts below the pictures.
    void BuildToolbars(bool hasLabels);
    // Bars that belong to documents come and go with them.
    void ShowBars() const;

private:
    void AddToolbar(UINT id, UINT pictures, UINT labels, const CTextString& name, std::function<bool()> isShown);

    void AddBand(HWND bar, UINT id, UINT style) const;

    CUpdateUIBase* m_commandUi;
    CCommandBar m_commandBar;
    HWND m_rebar = nullptr;
    bool m_hasToolbars = true, m_hasLabels = false;
    std::vector<CBarRecord> m_bars;
};
