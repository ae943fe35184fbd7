/*
 * Keeps state bits by command, sends changes to the known toolbars and writes the states into a
 * menu on request.
 */
#include "core/UpdateUI.h"

#include "platform/controls/Toolbar.h"
#include "platform/user/Menu.h"

void CUpdateUIBase::Change(UINT command, int state, bool on) {
    // Touches one bit and keeps the other: checking a disabled command turns 1 into 3. An unknown
    // command counts as 0, enabled and unchecked.
    const int before = GetState(command), after = on ? before | state : before & ~state;
    if (after == before)
        return;
    m_states[command] = after;
    for (const HWND bar : m_bars)
        UpdateButton(bar, command);
}

void CUpdateUIBase::AddToolBar(HWND bar) {
    m_bars.push_back(bar);
    // A bar that joins late catches up on everything set so far.
    for (const auto& [command, state] : m_states)
        UpdateButton(bar, command);
}

void CUpdateUIBase::UpdateButton(HWND bar, UINT command) const {
    // Bars without a button for this command answer -1.
    if (SendMessageW(bar, TB_COMMANDTOINDEX, command, 0) < 0)
        return;
    SendMessageW(bar, TB_ENABLEBUTTON, command, IsEnabled(command));
    SendMessageW(bar, TB_CHECKBUTTON, command, IsChecked(command));
}

void CUpdateUIBase::UpdateMenu(HMENU menu) const {
    const int count = GetMenuItemCount(menu);
    for (int i = 0; i < count; ++i) {
        if (const HMENU below = GetSubMenu(menu, i)) {
            UpdateMenu(below);
            continue;
        }
        const UINT command = GetMenuItemID(menu, i), position = static_cast<UINT>(i);
        // Entries whose state was never changed keep what the menu itself says.
        if (!m_states.contains(command))
            continue;
        EnableMenuItem(menu, position, MF_BYPOSITION | (IsEnabled(command) ? MF_ENABLED : MF_GRAYED));
        CheckMenuItem(menu, position, MF_BYPOSITION | (IsChecked(command) ? MF_CHECKED : MF_UNCHECKED));
    }
}
