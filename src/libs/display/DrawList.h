// What a view draws, flat: one entry for each piece of geometry on each path that leads to it. The walk over the scene
// makes it, the frame and the picks use it.
#pragma once

#include <cstdint>
#include <vector>

#include "libs/geometry/Matrix4.h"
#include "libs/geometry/Mesh.h"
#include "libs/geometry/ViewCamera.h"
#include "libs/store/Scene.h"

class CStoreImage;

enum class EDrawKind : uint8_t { mesh, lines, points, sprite };
// In the order of drawing.
enum class EDrawLayer : uint8_t { back, model, marker, over };

struct CDrawItem {
    // World = rows x (x, y, z, 1) of the object's own coordinates.
    float rows[12] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0};
    float colour[4] = {0.72f, 0.74f, 0.78f, 1};  // the last one is 1 for solid
    float lineColour[3] = {0, 0, 0};  // of its edges
    float low[3] = {0, 0, 0}, high[3] = {0, 0, 0};  // in the world
    CMeshPointer mesh;  // lines hold pairs of points in its indices, points and sprites single ones
    std::shared_ptr<CStoreImage> image;  // of a sprite, or on a mesh
    uint64_t path = 0;   // tells two ways to one object apart
    int object = -1;     // the one that holds the geometry
    int parent = -1;     // place of the path's upper part in CDrawList::paths
    float size = 1;      // pixels: width of lines, diameter of points
    float spriteWidth = 0, spriteHeight = 0;
    uint16_t pattern = 0xFFFF;  // of lines
    uint16_t camera = 0;        // place in CDrawList::cameras
    EDrawKind kind = EDrawKind::mesh;
    EDrawLayer layer = EDrawLayer::model;
    bool hasEdges = false;  // its edges are visible
    bool canHit = true;

    // The box around a turned box.
    void ToWorld(const float* ownLow, const float* ownHigh, float* worldLow, float* worldHigh) const;
    bool IsSolid() const { return colour[3] >= 1 && kind != EDrawKind::sprite; }
    // True when both look the same in a picture.
    bool LooksLike(const CDrawItem& other) const;
};

struct CDrawList {
    // The object ids on the ways from the top, shared by all below them.
    struct CPathPart {
        int object = -1, parent = -1;
        uint32_t firstItem = 0, endItem = 0;  // what lies below it
        int endPath = 0;
    };

    // The first one is the view's own. The others replace it for what lies below their item, or show it in a part of
    // the window.
    struct CCamera {
        CViewCamera camera;
        CMatrix4 matrix;                    // of the item that the camera belongs to
        float rect[4] = {-1, 1, -1, 1};  // left, right, bottom, top
        bool operator==(const CCamera&) const = default;
        bool IsInset() const { return rect[0] > -1 || rect[1] < 1 || rect[2] > -1 || rect[3] < 1; }
    };

    struct CLight {
        CSceneLight light;
        CMatrix4 matrix;  // of its place
        bool operator==(const CLight& other) const;
    };

    std::vector<CDrawItem> items;
    std::vector<CLight> lights;  // none: the plain look has its own
    std::vector<CCamera> cameras;
    std::vector<CPathPart> paths;

    void Clear();
    // Of all items that a camera shows, in the world. Empty when there is none.
    CBox3 GetBox(int camera) const;
    // The ids from an item up to the top.
    std::vector<int> GetPath(const CDrawItem& item) const;
};
