// Reads the files of many other programs through assimp.
#pragma once

#include <string>

#include "libs/conversion/ImportedModel.h"
#include "libs/conversion/Importer.h"

// path: as the operating system knows it. What a model refers to is read from its own folder only. When it answers
// false, fault says in a few words what is wrong with the file.
bool ReadWithAssimp(const std::string& path, CImportedModel* model, std::string* fault, const CImportOptions& options);
