// A tree over boxes, to find quickly which of them a ray or a rectangle meets. Boxes are halved along their longest side
// until each stands alone; the tree needs no pointers, since its shape follows from the number of boxes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

struct CTreeBox {
    float low[3], high[3];
    void Merge(const CTreeBox& other);
    bool operator==(const CTreeBox&) const = default;
};

class CBoxTree {
public:
    void Build(std::vector<CTreeBox> boxes);
    bool IsEmpty() const { return m_order.empty(); }
    size_t GetByteSize() const { return m_nodes.size() * sizeof(CTreeBox) + m_order.size() * sizeof(uint32_t); }

    // Goes down where enter (box) is true, and calls leaf (number of the box).
    template <class Enter, class Leaf>
    void Visit(const Enter& enter, const Leaf& leaf) const {
        if (m_order.empty())
            return;
        struct CRange {
            uint32_t node, first, count;
        };
        CRange open[64] = {{0, 0, static_cast<uint32_t>(m_order.size())}};
        for (int size = 1; size > 0;) {
            const CRange at = open[--size];
            if (!enter(m_nodes[at.node]))
                continue;
            if (at.count == 1) {
                leaf(m_order[at.first]);
                continue;
            }
            const uint32_t half = at.count / 2;
            open[size++] = {at.node + 2 * half, at.first + half, at.count - half};
            open[size++] = {at.node + 1, at.first, half};
        }
    }

private:
    std::vector<CTreeBox> m_nodes;   // a node, all below its first half, all below its second one
    std::vector<uint32_t> m_order;
};
