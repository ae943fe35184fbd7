// Which commands can be chosen now, and which are in effect. Whoever knows it says so here; menus show it when they open,
// toolbars at once.
#pragma once

#include <map>
#include <vector>

#include "platform/kernel/Types.h"

class CUpdateUIBase {
public:
    void UIEnable(UINT command, bool on) { Change(command, Disabled, !on); }
    void UISetCheck(UINT command, bool on) { Change(command, Checked, on); }
    bool IsEnabled(UINT command) const { return !(GetState(command) & Disabled); }
    bool IsChecked(UINT command) const { return GetState(command) & Checked; }

    void AddToolBar(HWND bar);
    void RemoveToolBars() { m_bars.clear(); }
    // Also of the menus below it.
    void UpdateMenu(HMENU menu) const;

private:
    enum EState { Disabled = 1, Checked = 2 };
    int GetState(UINT command) const {
        const auto found = m_states.find(command);
        return found == m_states.end() ? 0 : found->second;
    }
    void Change(UINT command, int state, bool on);
    void UpdateButton(HWND bar, UINT command) const;

    std::map<UINT, int> m_states;
    std::vector<HWND> m_bars;
};
