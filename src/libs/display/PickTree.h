// Finds the triangles of one mesh that a ray or a rectangle meets.
#pragma once

#include <algorithm>
#include <memory>

#include "libs/display/BoxTree.h"
#include "libs/geometry/Mesh.h"

class CPickTree {
public:
    // Made at the first call, from any thread, and kept as long as the mesh.
    static std::shared_ptr<const CPickTree> Get(const CMeshPointer& mesh);

    struct CHit {
        float distance;     // in lengths of the direction
        uint32_t triangle;
    };
    // The nearest triangle between two distances. Both sides count.
    bool HitRay(const CMesh& mesh, const float* origin, const float* direction, float from, float to, CHit* hit) const;

    // enter (box) decides, test (three vertices) answers true to end the search. True when it was ended.
    template <class Enter, class Test>
    bool Search(const CMesh& mesh, const Enter& enter, const Test& test) const {
        bool isFound = false;
        m_tree.Visit([&](const CTreeBox& box) { return !isFound && enter(box); },
                     [&](uint32_t run) {
                         const size_t last = std::min<size_t>((run + 1) * size_t(kRun), mesh.GetTriangleCount());
                         for (size_t place = run * size_t(kRun); place < last && !isFound; ++place)
                             isFound = test(&mesh.indices[GetTriangle(place) * 3]);
                     });
        return isFound;
    }

    // The triangles in boxes that enter lets pass, as ranges of the file's order, first and end. False where neighbours
    // in the file are far apart.
    template <class Enter>
    bool FindRanges(const CMesh& mesh, const Enter& enter, std::vector<std::pair<size_t, size_t>>* ranges) const {
        if (!m_order.empty())
            return false;
        std::vector<uint32_t> runs;
        m_tree.Visit(enter, [&](uint32_t run) { runs.push_back(run); });
        std::sort(runs.begin(), runs.end());
        for (const uint32_t run : runs) {
            const size_t first = size_t(run) * kRun, end = std::min<size_t>(first + kRun, mesh.GetTriangleCount());
            if (!ranges->empty() && ranges->back().second == first)
                ranges->back().second = end;
            else
                ranges->emplace_back(first, end);
        }
        return true;
    }

    size_t GetByteSize() const { return m_tree.GetByteSize() + m_order.size() * sizeof(uint32_t); }

private:
    static constexpr uint32_t kRun = 64;  // triangles in a leaf

    explicit CPickTree(const CMesh& mesh);
    size_t GetTriangle(size_t place) const { return m_order.empty() ? place : m_order[place]; }

    CBoxTree m_tree;
    // Empty when neighbours in the file are neighbours in space, as in most files.
    std::vector<uint32_t> m_order;
};
