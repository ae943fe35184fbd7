// A damaged resource file answers null and empty texts.

#include <unistd.h>

#include <cstdio>
#include <string>

#include "platform/kernel/Modules.h"
#include "platform/kernel/ResourceFormats.h"
#include "platform/kernel/Resources.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // The process number keeps fuzzers that run side by side from writing over each other's file.
    // Within one process the next input replaces the last.
    const std::string path = "/tmp/fuzz-resources-" + std::to_string(getpid());
    std::FILE* const file = std::fopen(path.c_str(), "wb");
    const uint32_t head[2] = {0x53455256, 1};
    // The fixed head goes in front of the fuzzed bytes, so the damage begins behind it.
    std::fwrite(head, 1, sizeof(head), file);
    std::fwrite(data, 1, size, file);
    std::fclose(file);
    const HMODULE module = LoadLibraryW(std::wstring(path.begin(), path.end()).c_str());
    // A file that does not load ends the loop at once. Otherwise the numbers 0 to 3 are tried with
    // every reader, whatever the others answered.
    for (unsigned id = 0; module && id < 4; ++id) {
        // New for each number, so nothing read before can hide an empty answer.
        CDialogTemplate dialog;
        CMenuTemplate menu;
        std::vector<ACCEL> accelerators;
        CToolbarTemplate toolbar;
        CPictureTemplate picture;
        ReadDialogTemplate(module, MAKEINTRESOURCEW(id), &dialog);
        ReadMenuTemplate(module, MAKEINTRESOURCEW(id), &menu);
        ReadAccelerators(module, MAKEINTRESOURCEW(id), &accelerators);
        ReadToolbarTemplate(module, MAKEINTRESOURCEW(id), &toolbar);
        ReadPicture(module, MAKEINTRESOURCEW(id), RT_BITMAP, &picture);
        LoadStringResource(module, id);
    }
    FreeLibrary(module);
    return 0;
}
