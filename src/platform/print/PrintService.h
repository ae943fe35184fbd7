// The system's print service, reached through its own programs, and the folder of the "PDF file" printer.
#pragma once

#include <string>
#include <vector>

#include "platform/print/Print.h"

constexpr const wchar_t* kPdfPrinter = L"PDF file";

// A finished document, on its way to a printer.
struct CPrintedFile {
    std::string path;  // of the file with the pages, as the system names it
    std::wstring printer, title;
    std::wstring output;  // a path that the program asked for
    DEVMODEW mode{};
};
// 1, or less than 0 (SP_ERROR, SP_OUTOFDISK).
int SendToPrinter(const CPrintedFile& file);
