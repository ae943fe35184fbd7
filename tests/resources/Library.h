// The compiled resource library, and the names under which the program knows its parts.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Resources.h"

HMODULE GetLibrary();
// The numbers of all resources of a type.
std::vector<int> GetIds(LPCWSTR type);

struct CResourceName {
    std::string name;
    int id;
};
// All "#define NAME number" of a header below src/, in order.
std::vector<CResourceName> ReadNames(const std::string& header);
// 0 when there is no such name.
int FindId(const std::vector<CResourceName>& names, const std::string& name);
