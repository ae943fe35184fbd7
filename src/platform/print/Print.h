// Printers, their settings, and documents that are printed page by page. A page is drawn through the calls of
// platform/gdi at 300 dots per inch; text stays text.
//
// There is always a printer "PDF file", which writes documents into a folder; the others are those of the
// system's print service.
#pragma once

#include <string>
#include <vector>

#include "platform/gdi/Gdi.h"
#include "platform/kernel/Types.h"

// --- Settings of a printer ---
constexpr int CCHDEVICENAME = 32, CCHFORMNAME = 32;
struct DEVMODEW {
    WCHAR dmDeviceName[CCHDEVICENAME];
    WORD dmSpecVersion, dmDriverVersion;
    WORD dmSize;         // of this structure
    WORD dmDriverExtra;  // bytes that follow it: none
    DWORD dmFields;      // which of the fields below count
    SHORT dmOrientation, dmPaperSize;
    SHORT dmPaperLength, dmPaperWidth;  // in 0.1 mm, upright; they count before dmPaperSize
    SHORT dmScale, dmCopies, dmDefaultSource, dmPrintQuality;
    SHORT dmColor, dmDuplex, dmYResolution, dmTTOption, dmCollate;
    WCHAR dmFormName[CCHFORMNAME];
};
using DEVMODE = DEVMODEW;
constexpr DWORD DM_ORIENTATION = 0x1, DM_PAPERSIZE = 0x2, DM_PAPERLENGTH = 0x4, DM_PAPERWIDTH = 0x8,
                DM_SCALE = 0x10;
constexpr DWORD DM_COPIES = 0x100, DM_DEFAULTSOURCE = 0x200, DM_PRINTQUALITY = 0x400, DM_COLOR = 0x800;
constexpr DWORD DM_DUPLEX = 0x1000, DM_YRESOLUTION = 0x2000, DM_COLLATE = 0x8000, DM_FORMNAME = 0x10000;
constexpr SHORT DMORIENT_PORTRAIT = 1, DMORIENT_LANDSCAPE = 2, DMCOLOR_MONOCHROME = 1, DMCOLOR_COLOR = 2;
constexpr SHORT DMPAPER_LETTER = 1, DMPAPER_LEGAL = 5, DMPAPER_A3 = 8, DMPAPER_A4 = 9, DMPAPER_A5 = 11;
constexpr SHORT DMBIN_UPPER = 1, DMBIN_MANUAL = 4, DMBIN_AUTO = 7;

// Names in one block: offsets in characters from its start. Offset 0 reads as an empty text.
struct DEVNAMES {
    WORD wDriverOffset, wDeviceOffset, wOutputOffset, wDefault;
};
constexpr WORD DN_DEFAULTPRN = 1;

struct CPaper {
    SHORT id;  // DMPAPER_...
    const wchar_t* name;
    int width, length;  // in 0.1 mm, upright
};
const std::vector<CPaper>& GetPapers();
// That of dmPaperLength and dmPaperWidth, else of dmPaperSize, turned when dmOrientation says so; in 0.1 mm.
SIZE GetPaperSize(const DEVMODEW& mode);

// --- Printers ---
struct CPrinterName {
    std::wstring name;
    std::wstring port;  // what a person is shown as "where"
    bool isDefault = false;
};
std::vector<CPrinterName> GetPrinters();
// Section "windows", key "device": the default printer as "name,driver,port". Other entries answer the
// default text.
DWORD GetProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR otherwise, LPWSTR text, DWORD size);

struct PRINTER_DEFAULTSW {
    LPWSTR pDatatype;
    DEVMODEW* pDevMode;
    DWORD DesiredAccess;
};
constexpr DWORD PRINTER_ACCESS_USE = 8;
BOOL OpenPrinterW(LPCWSTR name, HANDLE* printer, const PRINTER_DEFAULTSW* defaults);
BOOL ClosePrinter(HANDLE printer);

struct PRINTER_INFO_2W {
    LPWSTR pServerName, pPrinterName, pShareName, pPortName, pDriverName, pComment, pLocation;
    DEVMODEW* pDevMode;
    DWORD Attributes, Status, cJobs;
};
struct PRINTER_INFO_5W {
    LPWSTR pPrinterName, pPortName;
    DWORD Attributes, DeviceNotSelectedTimeout, TransmissionRetryTimeout;
};
// level 2 or 5. Texts and settings lie behind the structure. FALSE when the buffer is too small; needed says
// how many bytes it takes.
BOOL GetPrinterW(HANDLE printer, DWORD level, BYTE* buffer, DWORD size, DWORD* needed);

constexpr DWORD DM_OUT_BUFFER = 2, DM_IN_BUFFER = 8;
// mode 0: the size of the settings in bytes. DM_OUT_BUFFER: writes them, after taking over what counts in
// input (DM_IN_BUFFER). Answers IDOK (1), or less than 0 for a printer that is not there.
LONG DocumentPropertiesW(HWND owner, HANDLE printer, LPCWSTR name, DEVMODEW* output, const DEVMODEW* input,
                         DWORD mode);

// --- Documents ---
// A context of a printer. Drawing counts between StartPage and EndPage.
HDC CreateDCW(LPCWSTR driver, LPCWSTR device, LPCWSTR port, const DEVMODEW* mode);
HDC CreateICW(LPCWSTR driver, LPCWSTR device, LPCWSTR port, const DEVMODEW* mode);
// Counts from the next page on. Answers dc, or null.
HDC ResetDCW(HDC dc, const DEVMODEW* mode);

struct DOCINFOW {
    int cbSize;
    LPCWSTR lpszDocName;
    LPCWSTR lpszOutput;  // a path to write to; null: the printer's own way
    LPCWSTR lpszDatatype;
    DWORD fwType;
};
using ABORTPROC = BOOL(CALLBACK*)(HDC, int);
// Asked before each page and between large pictures; FALSE aborts the document.
int SetAbortProc(HDC dc, ABORTPROC procedure);
constexpr int SP_ERROR = -1, SP_OUTOFDISK = -4;
int StartDocW(HDC dc, const DOCINFOW* info);  // the job's number, or 0 or less
int StartPage(HDC dc);                        // all these: 0 or less when it failed
int EndPage(HDC dc);
int EndDoc(HDC dc);    // the document goes to its printer; 0 or less when that failed
int AbortDoc(HDC dc);  // drops it; does no harm when there is none

// --- For tests ---
// Stands in for the printers of the print service. Empty texts: as usual again.
void SetPrintersForTests(const std::vector<CPrinterName>& printers);
// Where "PDF file" writes.
void SetPdfFolder(const std::wstring& folder);
