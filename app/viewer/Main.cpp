// viewer [FILE]: opens a document, or a model of another program.
//     viewer --shot PICTURE.png [FILE] [--size WIDTHxHEIGHT] [--scale N]    draws the window in memory and leaves a picture
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "control/Standalone.h"
#include "libs/foundation/Memory.h"
#include "platform/display/Display.h"
#include "platform/kernel/Utf8.h"

int main(int count, char** arguments) {
    PrepareMemory();
    CStandaloneOptions options;
    int width = 1280, height = 820, scale = 1;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        // An option that stands last has no value; it then matches none of the branches that need
        // one and ends in the usage text.
        const bool hasValue = i + 1 < count;
        if (argument == "--shot" && hasValue) {
            options.picture = FromUtf8(arguments[++i]);
        } else if (argument == "--scale" && hasValue) {
            scale = std::atoi(arguments[++i]);
        } else if (argument == "--size" && hasValue && std::sscanf(arguments[i + 1], "%dx%d", &width, &height) == 2) {
            // The value is read at i + 1 and skipped only now, after both numbers were found. With
            // --size 1280 alone one number is read, so the option is refused with status 2.
            ++i;
        } else if (argument.starts_with("--") || !options.path.IsEmpty()) {
            std::fputs("Usage: viewer [FILE]\n       viewer --shot PICTURE.png [FILE] [--size WIDTHxHEIGHT] [--scale N]\n", stderr);
            return 2;
        } else {
            options.path = FromUtf8(argument);
        }
    }
    if (!options.picture.IsEmpty()) {
        // Makes the display about a ninth larger than asked: 1280 x 820 gives 1423 x 912. The
        // added 1 makes up for the rounding down, so nine tenths of it are again 1280 x 820.
        UseMemoryDisplay(width * 10 / 9 + 1, height * 10 / 9 + 1, scale);
    } else if (IsDisplayInMemory()) {
        // Without a display and without --shot, a picture is still left, under a fixed name in the
        // folder for temporary files.
        const std::string picture = (std::filesystem::temp_directory_path() / "viewer.png").string();
        std::printf("There is no display. The window is drawn in memory; this is its picture:\n%s\n", picture.c_str());
        options.picture = FromUtf8(picture);
    }
    return RunStandaloneViewer(options);
}
