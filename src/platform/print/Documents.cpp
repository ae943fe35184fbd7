// The calls that print a document.
#include "platform/print/PageContext.h"

namespace {

// Null for a handle of another kind, which the calls below turn into their error value. The shared
// pointer keeps the context alive while an abort procedure runs, even if that procedure gives up
// the handle.
std::shared_ptr<CPageContext> FindPages(HDC dc) {
    return std::dynamic_pointer_cast<CPageContext>(FindContext(dc));
}

}  // namespace

HDC CreateDCW(LPCWSTR, LPCWSTR device, LPCWSTR, const DEVMODEW* mode) {
    DEVMODEW settings;
    // An answer below 0 means that there is no such printer, and no context is made.
    if (DocumentPropertiesW(nullptr, nullptr, device, &settings, mode, DM_OUT_BUFFER | DM_IN_BUFFER) < 0)
        return nullptr;
    const auto context = std::make_shared<CPageContext>(device, settings);
    const auto dc = static_cast<HDC>(AddGdiObject(context));
    // The handle exists once the context is registered, so it can be told no earlier.
    context->SetHandle(dc);
    return dc;
}

HDC CreateICW(LPCWSTR driver, LPCWSTR device, LPCWSTR port, const DEVMODEW* mode) {
    return CreateDCW(driver, device, port, mode);
}

HDC ResetDCW(HDC dc, const DEVMODEW* mode) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    if (!pages || !mode)
        return nullptr;
    // A page already begun keeps its size; StartPage takes the new settings, while GetCaps reports
    // them at once.
    pages->SetMode(*mode);
    return dc;
}

int SetAbortProc(HDC dc, ABORTPROC procedure) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    if (!pages)
        return SP_ERROR;
    // Null ends the asking.
    pages->SetAbortProcedure(procedure);
    return 1;
}

int StartDocW(HDC dc, const DOCINFOW* info) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    return pages && info ? pages->StartDocument(*info) : SP_ERROR;
}

int StartPage(HDC dc) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    return pages ? pages->StartPage() : SP_ERROR;
}

int EndPage(HDC dc) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    return pages ? pages->EndPage() : SP_ERROR;
}

int EndDoc(HDC dc) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    return pages ? pages->EndDocument() : SP_ERROR;
}

int AbortDoc(HDC dc) {
    const std::shared_ptr<CPageContext> pages = FindPages(dc);
    if (!pages)
        return SP_ERROR;
    pages->AbortDocument();
    return 1;
}
