/*
 * Joins equal points in two stages. AddPiece joins those within one piece, with a small table for
 * each thread, and Finish joins the rest across all pieces with one table that the threads share
 * without locks. MakePreview may come between the two: it only reads the pieces and puts points
 * together by the cell of a coarse grid. Finish empties the pieces, so it has to be the last call.
 */
#include "libs/conversion/PointJoiner.h"

#include <atomic>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <memory>
#include <mutex>

#include "libs/foundation/Parallel.h"
#include "libs/geometry/MeshNormals.h"

namespace {

constexpr uint32_t kFree = 0xFFFFFFFF;

// Both tables use only the low bits of the result, so the high bits are folded down between the
// multiplications and once more at the end.
uint64_t GetHash(const float* point) {
    uint32_t bits[3];
    std::memcpy(bits, point, sizeof bits);
    uint64_t hash = bits[0] * 0x9E3779B97F4A7C15u;
    hash = (hash ^ (hash >> 29) ^ bits[1]) * 0xBF58476D1CE4E5B9u;
    hash = (hash ^ (hash >> 32) ^ bits[2]) * 0x94D049BB133111EBu;
    return hash ^ (hash >> 31);
}

// Compares bits and not values, to agree with GetHash: equal points must have equal hashes. This
// works because AddPiece has turned every -0 into 0 and left out what is not finite.
bool IsEqual(const float* a, const float* b) {
    return std::memcmp(a, b, 3 * sizeof(float)) == 0;
}

}  // namespace

size_t CPointJoiner::AddPiece(size_t number, const float* triangles, size_t count) {
    CPiece& piece = m_pieces[number];
    // Twice as many places as points at most: there are 60,000.
    thread_local std::vector<uint16_t> table;
    constexpr size_t kPlaces = 1 << 17;
    // The table outlives the call, so it must be cleared each time. 0xFFFF marks a free place and
    // is never the number of a point: 20,000 triangles have 60,000 points at most, so the last
    // number is 59,999. More triangles than that in one piece would break it.
    table.assign(kPlaces, 0xFFFF);
    piece.corners.reserve(count * 3);
    size_t faults = 0;
    for (size_t triangle = 0; triangle < count; ++triangle) {
        float points[9];
        bool isSound = true;
        for (int part = 0; part < 9; ++part) {
            points[part] = triangles[triangle * 9 + part] + 0.0f;  // there are two zeros
            isSound = isSound && std::isfinite(points[part]);
        }
        if (!isSound) {
            ++faults;
            continue;
        }
        // Left out before its points are stored, so the piece holds no point without a triangle.
        // It is not counted as a fault.
        if (IsEqual(points, points + 3) || IsEqual(points, points + 6) || IsEqual(points + 3, points + 6))
            continue;
        for (const float* point = points; point < points + 9; point += 3) {
            size_t place = GetHash(point) % kPlaces;
            // Goes on to the next place until the point or a free place turns up. It ends because
            // more than half of the table stays free.
            while (table[place] != 0xFFFF && !IsEqual(&piece.points[size_t(table[place]) * 3], point))
                place = (place + 1) % kPlaces;
            if (table[place] == 0xFFFF) {
                table[place] = static_cast<uint16_t>(piece.points.size() / 3);
                piece.points.insert(piece.points.end(), point, point + 3);
            }
            piece.corners.push_back(table[place]);
        }
    }
    piece.points.shrink_to_fit();
    piece.corners.shrink_to_fit();
    return faults;
}

CMeshPointer CPointJoiner::MakePreview() const {
    constexpr int kCells = 80;  // along the longest side; the first point of a cell stands for all in it
    float low[3] = {HUGE_VALF, HUGE_VALF, HUGE_VALF}, high[3] = {-HUGE_VALF, -HUGE_VALF, -HUGE_VALF};
    // Each piece finds its own bounds without the lock and takes it only once to merge them.
    std::mutex lock;
    ForAll(m_pieces.size(), [&](size_t number) {
        float ownLow[3] = {HUGE_VALF, HUGE_VALF, HUGE_VALF}, ownHigh[3] = {-HUGE_VALF, -HUGE_VALF, -HUGE_VALF};
        const std::vector<float>& points = m_pieces[number].points;
        for (size_t index = 0; index < points.size(); ++index) {
            ownLow[index % 3] = std::min(ownLow[index % 3], points[index]);
            ownHigh[index % 3] = std::max(ownHigh[index % 3], points[index]);
        }
        const std::lock_guard guard(lock);
        for (int axis = 0; axis < 3; ++axis) {
            low[axis] = std::min(low[axis], ownLow[axis]);
            high[axis] = std::max(high[axis], ownHigh[axis]);
        }
    });
    // Without points the bounds are still infinite the wrong way round, and the scale is not above
    // zero. If all points are one, the division gives infinity. Both cases fail the test below.
    const float scale = kCells / std::max({high[0] - low[0], high[1] - low[1], high[2] - low[2]});
    if (!(scale > 0) || !std::isfinite(scale))
        return nullptr;
    // For each piece its triangles with three different cells, and the first point of it in each of them.
    struct CCorner {
        uint32_t cell;
        const float* point;
    };
    std::vector<std::vector<CCorner>> kept(m_pieces.size());
    ForAll(m_pieces.size(), [&](size_t number) {
        const CPiece& piece = m_pieces[number];
        std::vector<uint32_t> cells(piece.points.size() / 3);
        // Three steps of 0 to 80 become one number with base 81: the steps 1, 2 and 3 give 1 *
        // 6561 + 2 * 81 + 3 = 6726. The clamp catches rounding at the borders.
        for (size_t index = 0; index < cells.size(); ++index)
            for (int axis = 0; axis < 3; ++axis)
                cells[index] = cells[index] * (kCells + 1) +
                               uint32_t(std::clamp((piece.points[index * 3 + axis] - low[axis]) * scale, 0.0f, float(kCells)));
        for (size_t corner = 0; corner < piece.corners.size(); corner += 3) {
            const uint16_t* points = &piece.corners[corner];
            const uint32_t a = cells[points[0]], b = cells[points[1]], c = cells[points[2]];
            // A triangle with two corners in one cell would have no area once they are joined.
            if (a == b || b == c || c == a)
                continue;
            for (int index = 0; index < 3; ++index)
                kept[number].push_back({cells[points[index]], &piece.points[size_t(points[index]) * 3]});
        }
    });
    // This pass runs on one thread, piece after piece, so the first point of a cell does not
    // depend on which thread was faster. A place holds the number of the point + 1, and 0 means
    // that the cell has none yet.
    std::vector<uint32_t> places((kCells + 1) * (kCells + 1) * (kCells + 1));
    std::vector<float> points;
    std::vector<uint32_t> indices;
    for (const std::vector<CCorner>& corners : kept)
        for (const CCorner& corner : corners) {
            uint32_t& place = places[corner.cell];
            if (place == 0) {
                points.insert(points.end(), corner.point, corner.point + 3);
                place = static_cast<uint32_t>(points.size() / 3);
            }
            indices.push_back(place - 1);
        }
    if (indices.empty())
        return nullptr;
    CPageArray<float> keptPoints(points.size());
    std::copy(points.begin(), points.end(), keptPoints.begin());
    CPageArray<uint32_t> keptIndices(indices.size());
    std::copy(indices.begin(), indices.end(), keptIndices.begin());
    return MakeMesh(std::move(keptPoints), std::move(keptIndices));
}

void CPointJoiner::Finish(CPageArray<float>* points, CPageArray<uint32_t>* indices) {
    size_t pointCount = 0, cornerCount = 0;
    for (CPiece& piece : m_pieces) {
        // Running sums: pieces with 4 and 6 points begin at 0 and 4. They give each point a number
        // over all pieces.
        piece.firstPoint = pointCount;
        piece.firstCorner = cornerCount;
        pointCount += piece.points.size() / 3;
        cornerCount += piece.corners.size();
    }
    // The table stores numbers + 1 in 32 bits, so larger models cannot be handled.
    if (pointCount >= kFree || cornerCount >= kFree)
        throw std::bad_alloc();
    // At least a third of the places stays free, and a power of two allows a mask instead of a
    // division: 1000 points ask for 1500 places and get 2048.
    const size_t places = std::bit_ceil(std::max<size_t>(pointCount * 3 / 2, 16));
    CPageArray<uint32_t> table(places);  // number of a point + 1; 0 is free
    CPageArray<uint32_t> found(pointCount);

    // The piece that a point came in; points are numbered through.
    std::vector<const CPiece*> owners;
    constexpr size_t kStep = 1 << 10;
    // Notes the piece of every 1024th point, so that a search need not begin at the first piece.
    // Empty pieces are passed over, since the next one begins at the same number.
    for (size_t point = 0, piece = 0; point < pointCount; point += kStep) {
        while (piece + 1 < m_pieces.size() && m_pieces[piece + 1].firstPoint <= point)
            ++piece;
        owners.push_back(&m_pieces[piece]);
    }
    // Point 2500 starts at the piece that holds point 2048 and moves on from there until its own
    // piece is reached.
    const auto getPoint = [&](size_t point) {
        const CPiece* piece = owners[point / kStep];
        while (point - piece->firstPoint >= piece->points.size() / 3)
            ++piece;
        return &piece->points[(point - piece->firstPoint) * 3];
    };

    ForAll(m_pieces.size(), [&](size_t number) {
        const CPiece& piece = m_pieces[number];
        for (size_t index = 0; index < piece.points.size() / 3; ++index) {
            const float* point = &piece.points[index * 3];
            const auto own = static_cast<uint32_t>(piece.firstPoint + index + 1);
            size_t place = GetHash(point) & (places - 1);
            // A place goes from free to taken once, and after that its number is only replaced by
            // a smaller one of an equal point. So a place belongs to the same coordinates for
            // good, whatever the threads do, and relaxed order is enough: the points themselves do
            // not change here.
            for (;; place = (place + 1) & (places - 1)) {
                std::atomic_ref entry(table[place]);
                uint32_t other = entry.load(std::memory_order_relaxed);
                // If another thread takes the place first, other receives its number and is
                // compared below like any entry that was there before.
                if (other == 0 && entry.compare_exchange_strong(other, own, std::memory_order_relaxed))
                    break;
                if (!IsEqual(getPoint(other - 1), point))
                    continue;
                // The smallest number wins. If the numbers 8 and 4 are equal points, 4 either
                // replaces 8 or is there already and stays, so the result is the same in every
                // run.
                while (own < other && !entry.compare_exchange_weak(other, own, std::memory_order_relaxed)) {
                }
                break;
            }
            found[own - 1] = static_cast<uint32_t>(place);
        }
    });

    // Each point that stands for itself gets the next number.
    std::vector<size_t> firstKept(m_pieces.size() + 1);
    // Each piece counts its kept points one entry further on, so the sums below give where each
    // piece begins: 3 and 2 kept points become 0, 3, 5.
    ForAll(m_pieces.size(), [&](size_t number) {
        const CPiece& piece = m_pieces[number];
        for (size_t index = 0; index < piece.points.size() / 3; ++index)
            firstKept[number + 1] += table[found[piece.firstPoint + index]] == piece.firstPoint + index + 1;
    });
    for (size_t number = 0; number < m_pieces.size(); ++number)
        firstKept[number + 1] += firstKept[number];
    *points = CPageArray<float>(firstKept.back() * 3);
    CPageArray<uint32_t> numbers(pointCount);
    // Only points that are kept get a number here. The corners need a pass of their own after this
    // one, because their point may have been kept in an earlier piece.
    ForAll(m_pieces.size(), [&](size_t number) {
        const CPiece& piece = m_pieces[number];
        size_t next = firstKept[number];
        for (size_t index = 0; index < piece.points.size() / 3; ++index)
            if (table[found[piece.firstPoint + index]] == piece.firstPoint + index + 1) {
                std::copy_n(&piece.points[index * 3], 3, &(*points)[next * 3]);
                numbers[piece.firstPoint + index] = static_cast<uint32_t>(next++);
            }
    });
    *indices = CPageArray<uint32_t>(cornerCount);
    ForAll(m_pieces.size(), [&](size_t number) {
        // A corner leads to its point, the point to its place, the place to the first equal point,
        // and that one to its new number. The piece is freed right after, as no other piece looks
        // into it any more.
        CPiece& piece = m_pieces[number];
        uint32_t* next = indices->data() + piece.firstCorner;
        for (const uint16_t corner : piece.corners)
            *next++ = numbers[table[found[piece.firstPoint + corner]] - 1];
        piece = {};
    });
}
