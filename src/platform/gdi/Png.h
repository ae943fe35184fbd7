// Pictures that are stored as PNG files.
#pragma once

#include <memory>
#include <string_view>

#include "platform/gdi/Bitmap.h"

// With opacity. scale: how many pixels of the file make a logical one. Null when the file is damaged, does not fit the
// scale or is too large.
std::shared_ptr<CBitmap> DecodePng(std::string_view file, int scale);
