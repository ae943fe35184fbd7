// The visible edges of a mesh: borders, and where two faces meet at a clear angle.
#pragma once

#include "libs/geometry/Mesh.h"

// Pairs of points; null when there is no edge.
CMeshPointer MakeEdgeMesh(const CMesh& mesh);
