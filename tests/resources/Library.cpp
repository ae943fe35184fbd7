/*
 * Opens the compiled resources for the tests and reads the names of their numbers from a header's
 * text, so that a test can go from a name through FindId to the resource.
 */
#include "resources/Library.h"

#include <fstream>
#include <sstream>

#include "platform/kernel/Files.h"
#include "platform/kernel/Modules.h"

HMODULE GetLibrary() {
    // Loaded by the first call and kept for the whole process.
    static const HMODULE library = LoadLibraryW(FromNativePath(VIEWER_BINARY_DIR "/bin/viewer.res").c_str());
    return library;
}

std::vector<int> GetIds(LPCWSTR type) {
    std::vector<int> ids;
    // Resource numbers have 16 bits, so trying each finds all, in rising order.
    for (int id = 0; id <= 0xFFFF; ++id)
        if (FindResourceW(GetLibrary(), MAKEINTRESOURCEW(id), type))
            ids.push_back(id);
    return ids;
}

std::vector<CResourceName> ReadNames(const std::string& header) {
    std::vector<CResourceName> names;
    std::ifstream file(VIEWER_SOURCE_DIR "/src/" + header);
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string word, name, value;
        // Base 0 takes both notations: 0x10 gives 16, and 10 gives 10.
        if (words >> word >> name >> value && word == "#define")
            names.push_back({name, std::stoi(value, nullptr, 0)});
    }
    return names;
}

int FindId(const std::vector<CResourceName>& names, const std::string& name) {
    for (const CResourceName& entry : names)
        if (entry.name == name)
            return entry.id;
    return 0;
}
