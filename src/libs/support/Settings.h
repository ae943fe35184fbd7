// Settings that outlive the program, one value at a time.
#pragma once

#include "libs/foundation/TextString.h"
#include "platform/kernel/Registry.h"

// False when there is no such value, or one of the other kind; out then stays as it is.
bool ReadRegistryNumber(HKEY hive, const CTextString& key, const CTextString& name, int32_t* out);
bool ReadRegistryText(HKEY hive, const CTextString& key, const CTextString& name, CTextString* out);
// False when it could not be written.
bool WriteRegistryNumber(HKEY hive, const CTextString& key, const CTextString& name, int32_t value);
bool WriteRegistryEntry(HKEY hive, const CTextString& key, const CTextString& name, const CTextString& value);
bool DeleteRegistryEntry(HKEY hive, const CTextString& key, const CTextString& name);
