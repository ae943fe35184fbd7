/*
 * Builds a tree of bounding boxes without pointers. Build works through a stack of open ranges of
 * m_order: it stores the union of a range in its node, splits the range at the median along the
 * axis where the middles spread widest, and pushes both halves. The node positions it chooses must
 * match those that Visit computes on its way down.
 */
#include "libs/display/BoxTree.h"

#include <algorithm>
#include <numeric>

void CTreeBox::Merge(const CTreeBox& other) {
    for (int axis = 0; axis < 3; ++axis) {
        low[axis] = std::min(low[axis], other.low[axis]);
        high[axis] = std::max(high[axis], other.high[axis]);
    }
}

void CBoxTree::Build(std::vector<CTreeBox> boxes) {
    m_order.resize(boxes.size());
    std::iota(m_order.begin(), m_order.end(), 0u);
    // Splitting n boxes down to single ones makes n leaves and n - 1 inner nodes, so five boxes
    // take nine nodes.
    m_nodes.assign(boxes.empty() ? 0 : boxes.size() * 2 - 1, {});
    struct CRange {
        uint32_t node, first, count;
    };
    std::vector<CRange> open;
    if (!boxes.empty())
        open.push_back({0, 0, static_cast<uint32_t>(boxes.size())});
    while (!open.empty()) {
        const CRange at = open.back();
        open.pop_back();
        const auto begin = m_order.begin() + at.first;
        CTreeBox all = boxes[*begin];
        float low[3], high[3];  // of the middles
        for (int axis = 0; axis < 3; ++axis)
            low[axis] = high[axis] = all.low[axis] + all.high[axis];
        for (auto next = begin; next != begin + at.count; ++next) {
            const CTreeBox& box = boxes[*next];
            all.Merge(box);
            for (int axis = 0; axis < 3; ++axis) {
                low[axis] = std::min(low[axis], box.low[axis] + box.high[axis]);
                high[axis] = std::max(high[axis], box.low[axis] + box.high[axis]);
            }
        }
        m_nodes[at.node] = all;
        if (at.count == 1)
            continue;
        int longest = 0;
        for (int axis = 1; axis < 3; ++axis)
            if (high[axis] - low[axis] > high[longest] - low[longest])
                longest = axis;
        const uint32_t half = at.count / 2;
        std::nth_element(begin, begin + half, begin + at.count, [&](uint32_t a, uint32_t b) {
            return boxes[a].low[longest] + boxes[a].high[longest] < boxes[b].low[longest] + boxes[b].high[longest];
        });
        // The first half fills 2 * half - 1 nodes right behind its parent. With five boxes at node
        // 0, half is 2: the first half starts at node 1, the second at node 4.
        open.push_back({at.node + 1, at.first, half});
        open.push_back({at.node + 2 * half, at.first + half, at.count - half});
    }
}
