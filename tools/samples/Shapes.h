// The bodies that the sample documents are made of. Lengths are in mm.
#pragma once

#include "libs/geometry/Mesh.h"
#include "libs/geometry/Vector3.h"

CMeshPointer MakeBox(const CVector3& low, const CVector3& high);
// Round the x axis, from x = low to x = high; with a hole when inner is above 0.
CMeshPointer MakeTube(float low, float high, float outer, float inner = 0);
