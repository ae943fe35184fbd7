// Opens files of other programs: what a file holds becomes items and meshes below the main object of a document.
#pragma once

#include <atomic>
#include <functional>

#include "libs/foundation/TextString.h"
#include "libs/geometry/Mesh.h"

class CStoreItem;
struct CImportedModel;

struct CImportOptions {
    // Asked now and then; true ends the import.
    std::function<bool()> isCancelled;
    // From 0 to 1, from any thread.
    std::function<void(float)> progress;
    // A large model in few triangles, in the coordinates of the file, to be shown until the import is done. Called at
    // most once, from the thread of the import.
    std::function<void(CMeshPointer, char up)> preview;
};

// One of the file types that can be opened.
struct CImportFormat {
    const char* extension;  // lower case, without the point
    const char* name;       // what people call it
};
const CImportFormat* GetImportFormats(int* count);
// By the extension of a path.
bool CanImport(const CTextString& path);

// Fills the main object of an empty document. When it fails, nothing was added, and the message names the file and
// the fault.
bool ImportModel(const CTextString& path, CStoreItem main, const CImportOptions& options, CTextString* message);

// The first half of it, which may run on any thread; ModelBuilder.h has the second one.
bool ReadModelFile(const CTextString& path, CImportedModel* model, const CImportOptions& options, CTextString* message);
