// The meshes of a viewer thread as OpenGL has them. All views of the thread share them.
//
// A large mesh is read where it lies, if the driver can do that; else it is copied. Small meshes share buffers, so that
// thousands of them are drawn without changing what is bound.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "libs/geometry/Mesh.h"
#include "platform/gl/Egl.h"

// Where a mesh lies. Indices count from the start of the vertex buffer.
struct CMeshPlace {
    GLuint vertices = 0, indices = 0;
    size_t firstIndex = 0;
    size_t indexCount = 0;
    GLuint textureCoordinates = 0, colours = 0;  // 0 when it has none
};

class CMeshBuffers {
public:
    CMeshBuffers();
    ~CMeshBuffers();
    CMeshBuffers(const CMeshBuffers&) = delete;
    CMeshBuffers& operator=(const CMeshBuffers&) = delete;

    // Valid until the next Collect.
    const CMeshPlace& Get(const CMeshPointer& mesh);
    // The mesh in few triangles; null when it has few itself, or when they would say nothing. Made at the first call,
    // which may come from any thread.
    static CMeshPointer GetCoarse(const CMeshPointer& mesh);
    // The edges of the mesh as lines; null when it has none. Kept like the coarse copy.
    static CMeshPointer GetEdges(const CMeshPointer& mesh);
    // Gives back the buffers of meshes that nobody else holds.
    void Collect();

private:
    // Small meshes one behind the other.
    struct CShelf {
        GLuint vertices = 0, indices = 0;
        size_t vertexCount = 0, indexCount = 0, meshCount = 0;
    };
    struct CEntry {
        CMeshPointer mesh;
        CMeshPlace place;
        int shelf = -1;
    };

    GLuint MakeBuffer(GLenum target, const void* data, size_t size, bool hasPages) const;
    void PutOnShelf(CEntry& entry);

    std::unordered_map<const CMesh*, CEntry> m_entries;
    std::vector<CShelf> m_shelves;
    bool m_canShareMemory = false;
};
