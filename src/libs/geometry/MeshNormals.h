// Gives a mesh its normals: smooth where the surface is smooth, crisp at edges.
#pragma once

#include <memory>

#include "libs/geometry/Mesh.h"

// points holds three floats a point, indices three of them a triangle; all of them must be in range. The result is the
// same in every run, on any number of cores.
std::shared_ptr<CMesh> MakeMesh(CPageArray<float> points, CPageArray<uint32_t> indices);
