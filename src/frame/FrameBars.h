// The frame's toolbars in their rebar.
#pragma once

#include <functional>
#include <vector>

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

    bool Create(HWND frame);
    HWND GetRebar() const { return m_rebar; }
    // Again from the start, with or without texts below the pictures.
    void BuildToolbars(bool hasLabels);
    // Bars that belong to documents come and go with them.
    void ShowBars() const;

private:
    void AddToolbar(UINT id, UINT pictures, UINT labels, const CTextString& name, std::function<bool()> isShown);

    CUpdateUIBase* m_commandUi;
    HWND m_rebar = nullptr;
    bool m_hasLabels = false;
    std::vector<CBarRecord> m_bars;
};
