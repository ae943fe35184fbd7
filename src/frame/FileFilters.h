// What the dialogs for opening and saving offer as kinds of files.
#pragma once

#include "libs/foundation/TextString.h"

// In the form of the dialogs: all that can be opened, then each kind.
std::wstring MakeOpenFilter();
std::wstring MakeSaveFilter(int documentKind);
