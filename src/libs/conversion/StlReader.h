// Reads STL, binary and text, on all cores.
#pragma once

#include <string>

#include "libs/conversion/ImportedModel.h"
#include "libs/conversion/Importer.h"
#include "libs/conversion/InputFile.h"

// When it answers false, fault says in a few words what is wrong with the file.
bool ReadStl(const CInputFile& file, CImportedModel* model, std::string* fault, const CImportOptions& options = {});
