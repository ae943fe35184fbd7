// The viewer as a program of its own.
#pragma once

#include "libs/foundation/TextString.h"

struct CStandaloneOptions {
    CTextString path;     // to open; empty: none
    CTextString picture;  // where a picture of the window goes when the document is shown; the program ends then
};

// Runs until the person closes the window. Answers the exit status of a program.
int RunStandaloneViewer(const CStandaloneOptions& options);
// The same for callers that have a path only.
int RunStandaloneViewer(const wchar_t* path);
