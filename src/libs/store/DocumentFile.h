// Reads documents from files: a container, or a bare model stream. The content decides, not the name.
#pragma once

#include "libs/store/ModelParser.h"

// True for a file that begins like one of the two.
bool IsDocumentFile(const CTextString& path);
// Fills the main object of an empty document. When it fails, nothing was added, and the message names the file and the
// fault.
bool ReadDocumentFile(const CTextString& path, const CStoreItem& main, const CRecordRegistry* registry,
                      CTextString* message);
