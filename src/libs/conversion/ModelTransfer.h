// An imported model as bytes, on its way from the process that read it to ours. Both are of one build, so the format has no
// versions; but the other one may have been led astray by its file, so everything is checked.
#pragma once

#include <string>

#include "libs/conversion/ImportedModel.h"
#include "libs/conversion/InputFile.h"

bool WriteModel(const CImportedModel& model, const std::string& fault, int file);
// fault is what the other process says. False when the bytes make no sense.
bool ReadModel(const CInputFile& file, CImportedModel* model, std::string* fault);
