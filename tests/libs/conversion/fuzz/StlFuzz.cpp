/*
 * Feeds arbitrary bytes to the STL reader and traps if an accepted mesh has an index beyond its
 * vertices; refused input is a normal result.
 */
#include "libs/conversion/StlReader.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    CImportedModel model;
    std::string fault;
    if (!ReadStl({data, size}, &model, &fault))
        return 0;
    // Whoever draws the mesh trusts its indices.
    for (const CImportedMesh& mesh : model.meshes)
        for (const uint32_t index : mesh.mesh->indices)
            if (index >= mesh.mesh->vertices.size())
                __builtin_trap();
    return 0;
}
