// A copy of a mesh with few triangles, for views that move.
#pragma once

#include "libs/geometry/Mesh.h"

// Null when no useful copy comes out.
CMeshPointer MakeCoarseMesh(const CMesh& mesh);
