// Short questions about the current item of the calling thread (libs/store/CurrentItems.h) and about items by id.
#pragma once

#include "libs/store/StoreItem.h"

// It has a sub-item of that name.
bool QueryNamedFlag(const CTextString& name);
// It has a stored text under the key.
bool QueryNamedFlagB(const CTextString& key);
// That text as it was stored, with quotes if it has some; false, and out unchanged, when there is none.
bool QueryNamedText(CTextString* out, const CTextString& key);
int LookupItemId();  // the current item; -1 for none

bool IsItemIdValid(int id);
bool IsObjectShown(int id);    // its own display state is not the hidden one
bool IsSeeThrough(int id);     // it has a transparency of its own
CTextString ItemIdToText(int id);  // the empty text for -1
int TextToItemId(const CTextString& text);
int CompareIntegers(const void* a, const void* b);  // for qsort
