// The calls about printers and their settings.
#include <langinfo.h>
#include <locale.h>

#include <algorithm>
#include <cstring>
#include <cwchar>

#include "platform/gdi/Objects.h"
#include "platform/print/PrintService.h"

namespace {

// An open printer, kept among the GDI objects so that its handle can be found by kind.
// OpenPrinterW fills the mode before it gives the handle out; GetPrinterW and DocumentPropertiesW
// afterwards just read or copy it.
class CPrinter : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Printer;
    explicit CPrinter(CPrinterName printerName) : CGdiObject(kKind), name(std::move(printerName)) {}

    const CPrinterName name;
    DEVMODEW mode{};
};

// Names must match exactly, case included. When none does, found keeps what it held.
bool FindPrinter(const std::wstring& name, CPrinterName* found) {
    for (const CPrinterName& printer : GetPrinters())
        if (printer.name == name) {
            *found = printer;
            return true;
        }
    return false;
}

SHORT GetUsualPaper() {
    static const SHORT paper = [] {
        const locale_t user = newlocale(LC_ALL_MASK, "", nullptr);
        if (!user)
            return DMPAPER_A4;
        // The C library hands this number over in the bits of the pointer itself, so it must not
        // be read as text. It is in millimetres: 216 means Letter, and other widths end as A4.
        const auto width = reinterpret_cast<uintptr_t>(nl_langinfo_l(_NL_PAPER_WIDTH, user));
        freelocale(user);
        return static_cast<int>(width) == 216 ? DMPAPER_LETTER : DMPAPER_A4;
    }();
    return paper;
}

// Keeps the name in step with the paper number. A number that GetPapers lacks leaves the old name,
// and stopping one short of the field keeps its last zero.
void SetFormName(DEVMODEW& mode) {
    for (const CPaper& paper : GetPapers())
        if (paper.id == mode.dmPaperSize)
            std::wcsncpy(mode.dmFormName, paper.name, CCHFORMNAME - 1);
}

DEVMODEW GetUsualMode(const std::wstring& printer) {
    DEVMODEW mode{};
    std::wcsncpy(mode.dmDeviceName, printer.c_str(), CCHDEVICENAME - 1);
    mode.dmSpecVersion = 0x401;
    mode.dmSize = sizeof mode;
    mode.dmFields = DM_ORIENTATION | DM_PAPERSIZE | DM_COPIES | DM_DEFAULTSOURCE | DM_COLOR | DM_FORMNAME;
    mode.dmOrientation = DMORIENT_PORTRAIT;
    mode.dmPaperSize = GetUsualPaper();
    mode.dmCopies = 1;
    mode.dmDefaultSource = DMBIN_AUTO;
    mode.dmColor = DMCOLOR_COLOR;
    SetFormName(mode);
    return mode;
}

// Takes over the fields that count.
void Merge(DEVMODEW& mode, const DEVMODEW& wishes) {
    static constexpr struct {
        DWORD field;
        SHORT DEVMODEW::*member;
    } fields[] = {{DM_ORIENTATION, &DEVMODEW::dmOrientation},
                  {DM_PAPERSIZE, &DEVMODEW::dmPaperSize},
                  {DM_PAPERLENGTH, &DEVMODEW::dmPaperLength},
                  {DM_PAPERWIDTH, &DEVMODEW::dmPaperWidth},
                  {DM_SCALE, &DEVMODEW::dmScale},
                  {DM_COPIES, &DEVMODEW::dmCopies},
                  {DM_DEFAULTSOURCE, &DEVMODEW::dmDefaultSource},
                  {DM_COLOR, &DEVMODEW::dmColor},
                  {DM_DUPLEX, &DEVMODEW::dmDuplex},
                  {DM_COLLATE, &DEVMODEW::dmCollate}};
    for (const auto& [field, member] : fields)
        if (wishes.dmFields & field) {
            mode.*member = wishes.*member;
            // The bit goes along with the value: a wished width of 1000 is used by GetPaperSize
            // because DM_PAPERWIDTH is set here too.
            mode.dmFields |= field;
        }
    SetFormName(mode);
}

// Puts a structure and the texts that it points to into one block of bytes.
class CBlock {
public:
    CBlock(BYTE* buffer, DWORD size, size_t structure) : m_buffer(buffer), m_size(size), m_used(structure) {}

    LPWSTR AddText(const std::wstring& text) {
        return static_cast<LPWSTR>(Add(text.c_str(), (text.size() + 1) * sizeof(wchar_t), alignof(wchar_t)));
    }
    void* Add(const void* data, size_t bytes, size_t alignment) {
        // Rounds up to the next multiple: with 50 bytes used and an alignment of 4, the data goes
        // to 52.
        const size_t place = (m_used + alignment - 1) / alignment * alignment;
        // Counted even when there is no room, so one pass gives the full size needed. As the count
        // just grows, a block that has overflowed stays that way.
        m_used = place + bytes;
        if (!Fits())
            return nullptr;
        std::memcpy(m_buffer + place, data, bytes);
        return m_buffer + place;
    }
    bool Fits() const { return m_buffer && m_used <= m_size; }
    DWORD GetNeeded() const { return static_cast<DWORD>(m_used); }

private:
    BYTE* const m_buffer;
    const size_t m_size;
    size_t m_used;
};

}  // namespace

// Sizes are in tenths of a millimetre, upright: 2100 is 210 mm.
const std::vector<CPaper>& GetPapers() {
    static const std::vector<CPaper> papers{{DMPAPER_A4, L"A4", 2100, 2970},
                                            {DMPAPER_A3, L"A3", 2970, 4200},
                                            {DMPAPER_A5, L"A5", 1480, 2100},
                                            {DMPAPER_LETTER, L"Letter", 2159, 2794},
                                            {DMPAPER_LEGAL, L"Legal", 2159, 3556}};
    return papers;
}

// Unknown papers count as A4. A width or length of its own replaces the paper's if its bit is set
// and it is at least 10 mm. Turning comes last, so A4 in landscape gives 2970 by 2100.
SIZE GetPaperSize(const DEVMODEW& mode) {
    constexpr int kShortest = 100;
    SIZE size{2100, 2970};
    for (const CPaper& paper : GetPapers())
        if (paper.id == mode.dmPaperSize)
            size = {paper.width, paper.length};
    if ((mode.dmFields & DM_PAPERWIDTH) && mode.dmPaperWidth >= kShortest)
        size.cx = mode.dmPaperWidth;
    if ((mode.dmFields & DM_PAPERLENGTH) && mode.dmPaperLength >= kShortest)
        size.cy = mode.dmPaperLength;
    return mode.dmOrientation == DMORIENT_LANDSCAPE ? SIZE{size.cy, size.cx} : size;
}

// Knows one entry, the device of the windows section, given as name, two commas and port; other
// keys, or no default printer, give the caller's text.
DWORD GetProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR otherwise, LPWSTR text, DWORD size) {
    if (!text || !size)
        return 0;
    std::wstring value = otherwise ? otherwise : L"";
    if (section && key && !wcscasecmp(section, L"windows") && !wcscasecmp(key, L"device"))
        for (const CPrinterName& printer : GetPrinters())
            if (printer.isDefault)
                value = printer.name + L",," + printer.port;
    // Leaves room for the zero: with a size of 5, "PDF file" is cut to four characters and 4 is
    // returned.
    value.resize(std::min<size_t>(value.size(), size - 1));
    std::copy_n(value.c_str(), value.size() + 1, text);
    return static_cast<DWORD>(value.size());
}

BOOL OpenPrinterW(LPCWSTR name, HANDLE* printer, const PRINTER_DEFAULTSW* defaults) {
    CPrinterName found;
    if (!name || !printer || !FindPrinter(name, &found))
        return FALSE;
    const auto object = std::make_shared<CPrinter>(found);
    object->mode = GetUsualMode(found.name);
    if (defaults && defaults->pDevMode)
        Merge(object->mode, *defaults->pDevMode);
    *printer = AddGdiObject(object);
    return *printer != nullptr;
}

BOOL ClosePrinter(HANDLE printer) {
    return FindGdi<CPrinter>(printer) && RemoveGdiObject(printer);
}

// A call without a buffer fails but still reports the size needed; a second call with that much
// room succeeds.
BOOL GetPrinterW(HANDLE handle, DWORD level, BYTE* buffer, DWORD size, DWORD* needed) {
    const std::shared_ptr<CPrinter> printer = FindGdi<CPrinter>(handle);
    if (!printer || (level != 2 && level != 5))
        return FALSE;
    CBlock block(buffer, size, level == 2 ? sizeof(PRINTER_INFO_2W) : sizeof(PRINTER_INFO_5W));
    const LPWSTR name = block.AddText(printer->name.name), port = block.AddText(printer->name.port);
    if (level == 5) {
        // Written last and just when everything fits, since some of the pointers would be null
        // otherwise.
        if (block.Fits())
            *reinterpret_cast<PRINTER_INFO_5W*>(buffer) = {name, port, 0, 0, 0};
    } else {
        const LPWSTR empty = block.AddText(L"");
        auto* mode = static_cast<DEVMODEW*>(block.Add(&printer->mode, sizeof(DEVMODEW), alignof(DEVMODEW)));
        if (block.Fits())
            *reinterpret_cast<PRINTER_INFO_2W*>(buffer) = {empty, name, empty, port, empty, empty,
                                                           empty, mode, 0,     0,    0};
    }
    if (needed)
        *needed = block.GetNeeded();
    return block.Fits();
}

// An open handle wins over the name, which is looked up just without one. Mode 0 asks for the size
// of the structure; no dialog is shown.
LONG DocumentPropertiesW(HWND, HANDLE handle, LPCWSTR name, DEVMODEW* output, const DEVMODEW* input,
                         DWORD mode) {
    const std::shared_ptr<CPrinter> printer = FindGdi<CPrinter>(handle);
    CPrinterName found;
    if (!printer && (!name || !FindPrinter(name, &found)))
        return -1;
    if (!mode)
        return sizeof(DEVMODEW);
    if (!(mode & DM_OUT_BUFFER) || !output)
        return -1;
    // Works on a copy: the open printer keeps its own settings, and input and output may be the
    // same structure.
    DEVMODEW result = printer ? printer->mode : GetUsualMode(found.name);
    if ((mode & DM_IN_BUFFER) && input)
        Merge(result, *input);
    *output = result;
    return 1;
}
