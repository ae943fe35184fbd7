// Buttons that the view draws over the scene, and the plates of its radial menu.
#pragma once

#include "PictureTable.h"

std::vector<CPicture> MakeScreenPictures();
