// Every picture of the program, once: what it shows, how large it is and what it is called.
#pragma once

#include <string>
#include <vector>

#include "Signs.h"

struct CPicture {
    enum EKind { Bitmap, Icon, Cursor, File } kind;
    int id;
    int width, height;         // of one sign, in pixels at scale 1
    std::vector<CSign> signs;  // side by side
    int hotX = 0, hotY = 0;    // of a cursor
    double field = 0;          // pixels of the signs' field; 0: the width
    int background = -1;       // 0xRRGGBB; -1: transparent
    std::string file;          // name of one that lies beside the program

    std::string GetFileName(int scale) const;
};

const std::vector<CPicture>& GetPictures();
