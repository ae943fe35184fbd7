/*
 * Puts meshes into OpenGL buffers when they are first asked for and remembers where each one lies.
 * An entry holds its mesh, so the address used as key cannot be reused while the entry exists;
 * Collect drops entries whose mesh has no other holder. Small plain meshes are packed into
 * shelves, the others get buffers of their own. Coarse copies and edges are kept apart from this,
 * for the whole process and behind a lock, while everything else needs a current context.
 */
#include "libs/display/MeshBuffers.h"

#include <cstring>
#include <mutex>

#include "libs/display/CoarseMesh.h"
#include "libs/display/EdgeMesh.h"

namespace {

// Room of one shelf: 65536 vertices and 393216 indices, which are 131072 triangles.
constexpr size_t kShelfVertices = 1 << 16, kShelfIndices = 3 << 17;
constexpr size_t kCoarseFrom = 50000;  // triangles

// What was derived from meshes, as long as those live.
class CDerivedMeshes {
public:
    // The lock is held while make runs, so two threads never make the same copy twice, but a slow
    // one keeps the others waiting. A null result is kept too and not tried again. A new entry, or
    // one left by a dead mesh at the same address, fails the comparison and is made afresh.
    template <class Maker>
    CMeshPointer Get(const CMeshPointer& mesh, const Maker& make) {
        const std::lock_guard guard(m_lock);
        CEntry& entry = m_entries[mesh.get()];
        if (entry.mesh.lock() != mesh)
            entry = {mesh, make(*mesh)};
        return entry.derived;
    }
    void Collect() {
        const std::lock_guard guard(m_lock);
        std::erase_if(m_entries, [](const auto& entry) { return entry.second.mesh.expired(); });
    }

private:
    struct CEntry {
        // Weak, so that the cache does not keep a mesh alive; the derived one stays until Collect.
        std::weak_ptr<const CMesh> mesh;
        CMeshPointer derived;
    };
    std::mutex m_lock;
    std::unordered_map<const CMesh*, CEntry> m_entries;
};

CDerivedMeshes& GetCoarseMeshes() {
    // Never deleted, so threads that still run while the process exits can go on using it.
    static auto* meshes = new CDerivedMeshes;
    return *meshes;
}

CDerivedMeshes& GetEdgeMeshes() {
    static auto* meshes = new CDerivedMeshes;
    return *meshes;
}

}  // namespace

CMeshBuffers::CMeshBuffers() {
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    m_canShareMemory = extensions && std::strstr(extensions, "GL_AMD_pinned_memory");
}

CMeshBuffers::~CMeshBuffers() {
    // Without a context the driver has freed them already, or frees them with the last one.
    if (eglGetCurrentContext() == EGL_NO_CONTEXT)
        return;
    // Shared buffers read the memory of the meshes, and m_entries releases those right after this
    // body.
    glFinish();
    // Only entries off the shelves own these two buffers; those of a shelf belong to many entries
    // and are deleted once, further down.
    for (const auto& [mesh, entry] : m_entries)
        if (entry.shelf < 0)
            for (const GLuint buffer : {entry.place.vertices, entry.place.indices})
                glDeleteBuffers(1, &buffer);
    for (const auto& [mesh, entry] : m_entries)
        for (const GLuint buffer : {entry.place.textureCoordinates, entry.place.colours})
            glDeleteBuffers(1, &buffer);
    for (const CShelf& shelf : m_shelves)
        for (const GLuint buffer : {shelf.vertices, shelf.indices})
            glDeleteBuffers(1, &buffer);
}

// With hasPages the buffer may use the memory at data itself, which must then outlive the buffer.
// When the driver refuses, the same buffer is filled by copying. Null data only reserves the size.
GLuint CMeshBuffers::MakeBuffer(GLenum target, const void* data, size_t size, bool hasPages) const {
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    if (hasPages && m_canShareMemory) {
        // Clears older errors, so that the check below speaks of this upload alone.
        while (glGetError() != GL_NO_ERROR) {
        }
        glBindBuffer(GL_EXTERNAL_VIRTUAL_MEMORY_BUFFER_AMD, buffer);
        glBufferData(GL_EXTERNAL_VIRTUAL_MEMORY_BUFFER_AMD, static_cast<GLsizeiptr>(size), data, GL_STREAM_COPY);
        const bool isShared = glGetError() == GL_NO_ERROR;
        glBindBuffer(GL_EXTERNAL_VIRTUAL_MEMORY_BUFFER_AMD, 0);
        if (isShared)
            return buffer;
    }
    glBindBuffer(target, buffer);
    glBufferData(target, static_cast<GLsizeiptr>(size), data, GL_STATIC_DRAW);
    return buffer;
}

void CMeshBuffers::PutOnShelf(CEntry& entry) {
    const CMesh& mesh = *entry.mesh;
    const size_t vertices = mesh.vertices.size(), indices = mesh.indices.size();
    size_t number = 0;
    // Takes the first shelf with room for both counts. With 60000 vertices on it, a mesh of 6000
    // would make 66000 and goes to the next one. A new shelf has room for whatever Get sends here.
    while (number < m_shelves.size() && (m_shelves[number].vertexCount + vertices > kShelfVertices ||
                                         m_shelves[number].indexCount + indices > kShelfIndices))
        ++number;
    if (number == m_shelves.size()) {
        CShelf& shelf = m_shelves.emplace_back();
        shelf.vertices = MakeBuffer(GL_ARRAY_BUFFER, nullptr, kShelfVertices * sizeof(CMeshVertex), false);
        shelf.indices = MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, nullptr, kShelfIndices * sizeof(uint32_t), false);
    }
    CShelf& shelf = m_shelves[number];
    std::vector<uint32_t> shifted(mesh.indices.begin(), mesh.indices.end());
    // A mesh placed behind 1000 vertices has its index 5 stored as 1005, so that indices count
    // from the start of the shared buffer.
    for (uint32_t& index : shifted)
        index += static_cast<uint32_t>(shelf.vertexCount);
    glBindBuffer(GL_ARRAY_BUFFER, shelf.vertices);
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(shelf.vertexCount * sizeof(CMeshVertex)),
                    static_cast<GLsizeiptr>(vertices * sizeof(CMeshVertex)), mesh.vertices.data());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, shelf.indices);
    glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLintptr>(shelf.indexCount * sizeof(uint32_t)),
                    static_cast<GLsizeiptr>(indices * sizeof(uint32_t)), shifted.data());
    entry.place.vertices = shelf.vertices;
    entry.place.indices = shelf.indices;
    entry.place.firstIndex = shelf.indexCount;
    entry.shelf = static_cast<int>(number);
    // Raised only now, because the offsets above are the counts before this mesh.
    shelf.vertexCount += vertices;
    shelf.indexCount += indices;
    ++shelf.meshCount;
}

// A set mesh pointer marks an entry as filled. The returned reference survives later insertions,
// since unordered_map does not move its elements.
const CMeshPlace& CMeshBuffers::Get(const CMeshPointer& mesh) {
    CEntry& entry = m_entries[mesh.get()];
    if (entry.mesh)
        return entry.place;
    entry.mesh = mesh;
    entry.place.indexCount = mesh->indices.size();
    // Those with more than normals are drawn one by one anyway.
    const bool isPlain = mesh->textureCoordinates.empty() && mesh->colours.empty();
    // At most 8192 vertices and 49152 indices, so a shelf takes at least eight such meshes.
    if (isPlain && mesh->vertices.size() <= kShelfVertices / 8 && mesh->indices.size() <= kShelfIndices / 8) {
        PutOnShelf(entry);
        return entry.place;
    }
    entry.place.vertices =
        MakeBuffer(GL_ARRAY_BUFFER, mesh->vertices.data(), mesh->vertices.GetByteSize(), mesh->vertices.HasPages());
    entry.place.indices =
        MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh->indices.data(), mesh->indices.GetByteSize(), mesh->indices.HasPages());
    if (!mesh->textureCoordinates.empty())
        entry.place.textureCoordinates =
            MakeBuffer(GL_ARRAY_BUFFER, mesh->textureCoordinates.data(), mesh->textureCoordinates.GetByteSize(), false);
    if (!mesh->colours.empty())
        entry.place.colours = MakeBuffer(GL_ARRAY_BUFFER, mesh->colours.data(), mesh->colours.GetByteSize(), false);
    return entry.place;
}

void CMeshBuffers::Collect() {
    bool isFinished = false;
    for (auto next = m_entries.begin(); next != m_entries.end();) {
        // Steps on before the erase, which makes only the iterator to the erased entry invalid.
        const auto here = next++;
        const CEntry& entry = here->second;
        if (entry.mesh.use_count() > 1)
            continue;
        if (!isFinished)
            glFinish();  // the memory of the mesh goes with it
        isFinished = true;
        for (const GLuint buffer : {entry.place.textureCoordinates, entry.place.colours})
            glDeleteBuffers(1, &buffer);
        if (entry.shelf < 0) {
            for (const GLuint buffer : {entry.place.vertices, entry.place.indices})
                glDeleteBuffers(1, &buffer);
        } else if (CShelf& shelf = m_shelves[entry.shelf]; --shelf.meshCount == 0) {
            // Space comes back only when the last mesh leaves: of three meshes, two may go and
            // their room stays taken until the third goes. The buffers are kept for new meshes,
            // and the shelf keeps its number, which other entries rely on.
            shelf.vertexCount = shelf.indexCount = 0;
        }
        m_entries.erase(here);
    }
    // Comes after the loop, so that copies of meshes released there go as well. A copy that was
    // itself given to Get was still held by the cache during the loop; its buffers go at the next
    // Collect.
    GetCoarseMeshes().Collect();
    GetEdgeMeshes().Collect();
}

CMeshPointer CMeshBuffers::GetCoarse(const CMeshPointer& mesh) {
    // 49999 triangles give null at once, 50000 ask for a coarse copy.
    return mesh->GetTriangleCount() < kCoarseFrom ? nullptr : GetCoarseMeshes().Get(mesh, MakeCoarseMesh);
}

CMeshPointer CMeshBuffers::GetEdges(const CMeshPointer& mesh) {
    return GetEdgeMeshes().Get(mesh, MakeEdgeMesh);
}
