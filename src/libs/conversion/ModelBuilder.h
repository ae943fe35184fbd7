// Puts an imported model into a document: definitions with one entity for each material, and placed items that show them.
#pragma once

#include "libs/conversion/ImportedModel.h"
#include "libs/store/StoreItem.h"

// main is the main object of an empty document.
void BuildDocument(const CImportedModel& model, const CStoreItem& main);
