// The printer of a print dialog and how it is set, as the two blocks of memory that callers hand in and take
// out.
#pragma once

#include <string>

#include "platform/print/Print.h"

// Asks for one of the printers. name: in and out. False when the person cancels.
bool ChoosePrinter(HWND owner, std::wstring* name);

class CPrinterSettings {
public:
    // Takes what the blocks say, else the default printer.
    CPrinterSettings(HGLOBAL mode, HGLOBAL names);

    const std::wstring& GetName() const { return m_name; }
    std::wstring GetPort() const;
    // Keeps orientation and paper.
    void SetName(const std::wstring& name);
    DEVMODEW& GetMode() { return m_mode; }
    // Writes the blocks anew; old ones are freed.
    void Store(HGLOBAL* mode, HGLOBAL* names) const;

private:
    std::wstring m_name;
    DEVMODEW m_mode = {};
};
