// The library that holds the program's texts, dialogs, menus and pictures. The module loads it at its start; without it
// all texts are empty and all handles null.
#pragma once

#include "libs/foundation/TextString.h"

HINSTANCE GetResourceLibrary();
// Answers the one there was.
HINSTANCE ExchangeResourceLibrary(HINSTANCE library);

// A text with inserts, as FormatText takes them.
template <class... Arguments>
void LoadTextResource(CTextString* out, UINT id, const Arguments&... arguments) {
    CTextString text;
    text.LoadFromResource(id, GetResourceLibrary());
    *out = sizeof...(arguments) ? FormatText(text, arguments...) : text;
}
template <class... Arguments>
CTextString LoadTextResource(UINT id, const Arguments&... arguments) {
    CTextString text;
    LoadTextResource(&text, id, arguments...);
    return text;
}
