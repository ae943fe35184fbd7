// The form of a device context that draws printed pages: a PDF file with one page after the other.
#pragma once

#include <chrono>
#include <cstdio>

#include "platform/gdi/DeviceContext.h"
#include "platform/print/PrintService.h"

class CPageContext : public CDeviceContext {
public:
    CPageContext(std::wstring printer, const DEVMODEW& mode);
    ~CPageContext() override;

    void SetMode(const DEVMODEW& mode) { m_nextMode = mode; }
    void SetAbortProcedure(ABORTPROC procedure) { m_abort = procedure; }
    // The handle that the abort procedure hears.
    void SetHandle(HDC handle) { m_handle = handle; }

    // All answer 0 or less when they fail.
    int StartDocument(const DOCINFOW& info);
    int StartPage();
    int EndPage();
    int EndDocument();
    void AbortDocument();

    int GetCaps(int index) const override;
    bool IsExact() const override { return true; }
    double GetPixelSize() const override;
    void Drawn(const RECT& pixels) override;

protected:
    cairo_surface_t* GetSurface() override { return m_inPage ? m_pages : nullptr; }

private:
    bool MayGoOn();

    const std::wstring m_printer;
    DEVMODEW m_mode, m_nextMode;
    ABORTPROC m_abort = nullptr;
    HDC m_handle = nullptr;
    std::chrono::steady_clock::time_point m_asked;
    bool m_asking = false;

    CPrintedFile m_file;
    std::FILE* m_spool = nullptr;
    cairo_surface_t* m_pages = nullptr;
    bool m_inPage = false;
};
