// Names of the pictures that lie beside the program instead of in its resources: the scene loads its pictures
// from files. Each has a twin for displays of scale 2, with "@2x" before the ending.
#pragma once

#include <cstdio>
#include <string>

enum class EPictureLook { Normal, Disabled, Hover, Checked };

// Below the folder of the program.
inline constexpr char kPictureFolder[] = "pictures";

inline const char* GetPictureEnding(EPictureLook look) {
    switch (look) {
        case EPictureLook::Disabled:
            return "-disabled.png";
        case EPictureLook::Hover:
            return "-hover.png";
        case EPictureLook::Checked:
            return "-checked.png";
        default:
            return ".png";
    }
}

// The on-screen button with this id. Those of the radial menu have the normal look only.
inline std::string GetButtonPicture(int button, EPictureLook look = EPictureLook::Normal) {
    char name[32];
    std::snprintf(name, sizeof name, "button-%X", static_cast<unsigned>(button));
    return name + std::string(GetPictureEnding(look));
}

// What lies below the buttons of the radial menu. quadrant: 0 at the upper right, then clockwise.
inline std::string GetMenuPlatePicture(int quadrant, EPictureLook look) {
    return "plate-" + std::to_string(quadrant) + GetPictureEnding(look);
}

// Behind the model, when the options name no other.
inline constexpr char kBackgroundPicture[] = "background.png";
