// Reads a model in a process of its own, so that a damaged file cannot end ours, fill its memory or keep it for ever.
#pragma once

#include <string>

#include "libs/conversion/ImportedModel.h"
#include "libs/conversion/Importer.h"

// Files that are open when the process starts: where the model goes, and a pipe for the progress in percent.
constexpr int READER_RESULT = 3, READER_PROGRESS = 4;

// As ReadWithAssimp.
bool ReadInOwnProcess(const std::string& path, CImportedModel* model, std::string* fault, const CImportOptions& options);
