/*
 * Shows a message box under the given caption, else under the resource text, else under a fixed
 * word.
 */
#include "libs/support/Messages.h"

constexpr UINT kProgramName = 0x80;  // string of the resource library

int ShowMessageText(HWND owner, const CTextString& text, UINT style, const CTextString& caption) {
    CTextString title = caption.IsEmpty() ? LoadTextResource(kProgramName) : caption;
    if (title.IsEmpty())
        title = "Viewer";
    return MessageBoxW(owner, text.GetText(), title.GetText(), style);
}
