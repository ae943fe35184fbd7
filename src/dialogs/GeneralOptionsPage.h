// Colours, the display and the program itself.
#pragma once

#include <map>

#include "dialogs/OptionsPage.h"

class CGeneralOptionsPage final : public COptionsPage {
public:
    CGeneralOptionsPage();

private:
    void ShowValues(const COptionValues& options) override;
    void ApplyPage(COptions* options) override;
    void OnCommand(int control) override;
    INT_PTR OnDrawItem(const DRAWITEMSTRUCT& item) override;
    void EnableControls() const;

    std::map<int, COLORREF> m_colours;  // by the button that shows them
};

// Whether stored items are shown, and numbered.
class CTwoOptionPage final : public COptionsPage {
public:
    CTwoOptionPage();

private:
    void ShowValues(const COptionValues& options) override;
    void ApplyPage(COptions* options) override;
};
