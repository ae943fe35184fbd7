/*
 * Writes pages into a temporary PDF file and hands it to SendToPrinter when the document ends.
 * StartDocument opens the spool file and the cairo surface, StartPage and EndPage bracket the
 * drawing, and EndDocument finishes the file. m_inPage decides whether drawing has a surface, and
 * m_pages whether there is a document. AbortDocument frees all of this and serves the failures,
 * the normal end and the destructor alike.
 */
#include "platform/print/PageContext.h"

#include <cairo-pdf.h>
#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <cmath>
#include <filesystem>

#include "platform/kernel/Utf8.h"

namespace {

constexpr int kDotsPerInch = 300;
constexpr double kPointsPerInch = 72, kTenthsPerInch = 254;
constexpr auto kBetweenQuestions = std::chrono::milliseconds(50);

std::atomic<int> lastJob{0};

// A short write puts the surface into an error state that lasts, so checking its status later is
// enough.
cairo_status_t WriteSpool(void* file, const unsigned char* data, unsigned length) {
    return std::fwrite(data, 1, length, static_cast<std::FILE*>(file)) == length ? CAIRO_STATUS_SUCCESS
                                                                                 : CAIRO_STATUS_WRITE_ERROR;
}

// A width of 2100 tenths of a millimetre, that of A4, becomes 2100 * 72 / 254 = 595.28 points.
double ToPoints(LONG tenths) {
    return tenths * kPointsPerInch / kTenthsPerInch;
}

}  // namespace

CPageContext::CPageContext(std::wstring printer, const DEVMODEW& mode)
    : m_printer(std::move(printer)), m_mode(mode), m_nextMode(mode) {}

CPageContext::~CPageContext() {
    AbortDocument();
}

int CPageContext::GetCaps(int index) const {
    // Measured by the settings of the next page: 2100 tenths give 2480 dots.
    const SIZE paper = GetPaperSize(m_nextMode);
    const auto dots = [](LONG tenths) {
        return static_cast<int>(std::lround(tenths * double{kDotsPerInch} / kTenthsPerInch));
    };
    // The whole sheet can be drawn on.
    index = index == PHYSICALWIDTH ? HORZRES : index == PHYSICALHEIGHT ? VERTRES : index;
    return CDeviceTraits{DT_RASPRINTER, 24, dots(paper.cx), dots(paper.cy), kDotsPerInch}.GetCaps(index);
}

double CPageContext::GetPixelSize() const {
    return kPointsPerInch / kDotsPerInch;
}

int CPageContext::StartDocument(const DOCINFOW& info) {
    if (m_spool)
        return SP_ERROR;
    std::error_code error;
    const std::filesystem::path folder = std::filesystem::temp_directory_path(error);
    std::string path = (error ? "/tmp" : folder / "print-XXXXXX").string();
    const int handle = mkostemp(path.data(), O_CLOEXEC);  // private to the user
    m_spool = handle < 0 ? nullptr : fdopen(handle, "wb");
    if (!m_spool)
        return SP_ERROR;
    // Set before the first possible AbortDocument, which deletes the file by this path.
    m_file = {path, m_printer, info.lpszDocName ? info.lpszDocName : L"",
              info.lpszOutput ? info.lpszOutput : L"", m_nextMode};
    const SIZE paper = GetPaperSize(m_nextMode);
    m_pages =
        cairo_pdf_surface_create_for_stream(WriteSpool, m_spool, ToPoints(paper.cx), ToPoints(paper.cy));
    cairo_pdf_surface_set_metadata(m_pages, CAIRO_PDF_METADATA_TITLE, ToUtf8(m_file.title).c_str());
    if (cairo_surface_status(m_pages) != CAIRO_STATUS_SUCCESS) {
        AbortDocument();
        return SP_ERROR;
    }
    return ++lastJob;
}

bool CPageContext::MayGoOn() {
    // A nested call does not ask again but still reports whether the document lives.
    if (m_abort && !m_asking) {
        m_asking = true;  // the procedure serves messages, and their handlers may draw
        const BOOL goOn = m_abort(m_handle, 0);
        m_asking = false;
        m_asked = std::chrono::steady_clock::now();
        if (!goOn)
            AbortDocument();
    }
    return m_pages != nullptr;
}

int CPageContext::StartPage() {
    if (!m_pages || m_inPage || !MayGoOn())
        return SP_ERROR;
    m_mode = m_nextMode;
    const SIZE paper = GetPaperSize(m_mode);
    cairo_pdf_surface_set_size(m_pages, ToPoints(paper.cx), ToPoints(paper.cy));
    m_inPage = true;
    return 1;
}

int CPageContext::EndPage() {
    if (!m_pages || !m_inPage)
        return SP_ERROR;
    // Painted while m_inPage still lets GetSurface answer; AbortDocument reverses this order to
    // drop the rest.
    PaintJoined();
    DropCairo();
    m_inPage = false;
    cairo_surface_show_page(m_pages);
    return cairo_surface_status(m_pages) == CAIRO_STATUS_SUCCESS ? 1 : SP_ERROR;
}

int CPageContext::EndDocument() {
    if (!m_pages)
        return SP_ERROR;
    if (m_inPage)
        EndPage();
    DropCairo();
    // Finishing writes the end of the PDF, so it comes before the status check, and the flush
    // before SendToPrinter opens the file by its path.
    cairo_surface_finish(m_pages);
    const bool whole = cairo_surface_status(m_pages) == CAIRO_STATUS_SUCCESS && std::fflush(m_spool) == 0;
    const int result = whole ? SendToPrinter(m_file) : SP_OUTOFDISK;
    AbortDocument();  // the spool file has done its work
    return result;
}

void CPageContext::AbortDocument() {
    DropCairo();
    m_inPage = false;
    PaintJoined();  // what still waits goes nowhere
    // Destroying an unfinished surface still writes through WriteSpool, so the file is closed
    // afterwards.
    if (m_pages)
        cairo_surface_destroy(m_pages);
    m_pages = nullptr;
    if (m_spool) {
        std::fclose(m_spool);
        unlink(m_file.path.c_str());
    }
    m_spool = nullptr;
}

void CPageContext::Drawn(const RECT&) {
    // So that a person can stop a page that takes long.
    if (m_inPage && std::chrono::steady_clock::now() - m_asked > kBetweenQuestions)
        MayGoOn();
}
