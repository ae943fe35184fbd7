// A box along the axes. An empty one has no corner and adds nothing to another.
#pragma once

#include <algorithm>
#include <limits>

#include "libs/geometry/Vector3.h"

class CBox3 {
public:
    CBox3() = default;
    // Two corners in any order.
    CBox3(const CVector3& a, const CVector3& b) {
        Add(a);
        Add(b);
    }

    // One axis is enough, because Add widens all three together.
    bool IsEmpty() const { return m_low.x > m_high.x; }
    void Add(const CVector3& point) {
        m_low = {std::min(m_low.x, point.x), std::min(m_low.y, point.y), std::min(m_low.z, point.z)};
        m_high = {std::max(m_high.x, point.x), std::max(m_high.y, point.y), std::max(m_high.z, point.z)};
    }
    void Merge(const CBox3& other) {
        // The corners of an empty box lie at the largest floats and would stretch this one over
        // everything.
        if (!other.IsEmpty()) {
            Add(other.m_low);
            Add(other.m_high);
        }
    }

    const CVector3& GetLow() const { return m_low; }
    const CVector3& GetHigh() const { return m_high; }
    // Bit 0 of the index takes the high x, bit 1 the high y, bit 2 the high z; 5 is high x, low y,
    // high z.
    CVector3 GetCorner(int index) const {  // 0 to 7
        return {index & 1 ? m_high.x : m_low.x, index & 2 ? m_high.y : m_low.y, index & 4 ? m_high.z : m_low.z};
    }
    float GetWidth() const { return IsEmpty() ? 0 : m_high.x - m_low.x; }
    float GetHeight() const { return IsEmpty() ? 0 : m_high.y - m_low.y; }
    float GetDepth() const { return IsEmpty() ? 0 : m_high.z - m_low.z; }
    CVector3 GetCenter() const { return IsEmpty() ? CVector3() : (m_low + m_high) * 0.5f; }
    float GetDiagonal() const { return IsEmpty() ? 0 : (m_high - m_low).Length(); }
    // Keeps the centre: with factor 2, an extent from 0 to 4 becomes -2 to 6. A negative factor
    // swaps the corners, and the constructor puts them in order again.
    CBox3 GetScaled(float factor) const {
        const CVector3 centre = GetCenter();
        return IsEmpty() ? CBox3() : CBox3(centre + (m_low - centre) * factor, centre + (m_high - centre) * factor);
    }
    // Points on the surface count as inside.
    bool Contains(const CVector3& p, float tolerance = 0) const {
        return p.x >= m_low.x - tolerance && p.x <= m_high.x + tolerance && p.y >= m_low.y - tolerance &&
               p.y <= m_high.y + tolerance && p.z >= m_low.z - tolerance && p.z <= m_high.z + tolerance;
    }
    bool operator==(const CBox3& other) const { return m_low == other.m_low && m_high == other.m_high; }

private:
    static constexpr float kFar = std::numeric_limits<float>::max();
    // Inside out, so that the first added point becomes both corners.
    CVector3 m_low{kFar, kFar, kFar}, m_high{-kFar, -kFar, -kFar};
};
