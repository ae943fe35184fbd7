// What kind of document a file holds, by its name. Every list of endings in the program is a part of the one table here.
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"

constexpr int DOC_KIND_NONE = 0;        // not known yet
constexpr int DOC_KIND_PAGES = 1;       // pages that hold views
constexpr int DOC_KIND_MODEL = 2;       // a 3D model
constexpr int DOC_KIND_MODEL_VIEW = 3;  // a 3D model with a view mode of its own
constexpr int FILE_TYPE_MODEL_EXTRA = 4;

struct CFileExtension {
    enum EUse : unsigned {
        Container = 1,   // saved in place, and known to the container reader
        Default = 2,     // what a new name gets; also looked for inside names with a version number
        Special = 4,     // of a document without its own view
        Extra = 8,       // recognised only by name
        Stream = 0x10,   // a bare model
        Package = 0x20,
        Pages = 0x40,    // written for browsers
        HandOver = 0x80,
        Unknown = 0x100,  // leads to the message about unknown files
    };
    const char* text;  // lower case, without the dot
    int kind;
    unsigned use;
};
const std::vector<CFileExtension>& GetFileExtensions();
// Null for an ending that is not in the table.
const CFileExtension* FindFileExtension(const CTextString& extension);
const char* GetDefaultExtension(int kind);

// 0 when nothing in the name tells.
int FileKindFromName(const CTextString& name);
