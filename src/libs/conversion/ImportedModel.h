// What a file of another program holds, before it becomes items of a document.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "libs/geometry/Mesh.h"

class CStoreImage;

struct CImportedMaterial {
    std::string name;
    float colour[4] = {0.72f, 0.74f, 0.78f, 1};  // the last one is 1 for solid
    bool hasColour = false;
    std::string picture;                 // its name
    std::shared_ptr<CStoreImage> image;  // null when it has none, or when it cannot be read
};

struct CImportedMesh {
    std::string name;
    CMeshPointer mesh;
    int material = -1;
    enum { triangles, lines, points } kind = triangles;
};

struct CImportedNode {
    std::string name;
    float matrix[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};  // points are rows
    std::vector<int> meshes;
    int parent = -1;  // stands before its children
};

struct CImportedModel {
    std::vector<CImportedMaterial> materials;
    std::vector<CImportedMesh> meshes;
    std::vector<CImportedNode> nodes;  // the first one is the file itself
    float metresPerUnit = 0.001f;
    char up = 'z';
};
