// Small geometric values that are converted between units and coordinates point by point.
#pragma once

#include "libs/geometry/Vector3.h"

class CTwoPoints {
public:
    CTwoPoints() = default;
    CTwoPoints(const CVector3& first, const CVector3& second) : m_first(first), m_second(second) {}
    const CVector3& GetFirst() const { return m_first; }
    const CVector3& GetSecond() const { return m_second; }

private:
    CVector3 m_first, m_second;
};

// An arc by its middle and its ends, with the angles where it begins and ends.
class CThreePoints {
public:
    CThreePoints() = default;
    CThreePoints(const CVector3& first, const CVector3& second, const CVector3& third, float from, float to)
        : m_points{first, second, third}, m_numbers{from, to} {}
    const CVector3& GetPoint(int index) const { return m_points[index]; }    // 0 to 2
    float GetNumber(int index) const { return m_numbers[index]; }            // 0 or 1

private:
    CVector3 m_points[3];
    float m_numbers[2] = {0, 0};
};

// A cylinder: its axis and its radius.
class CTwoPointsWithLength {
public:
    CTwoPointsWithLength() = default;
    CTwoPointsWithLength(const CTwoPoints& points, float length) : m_points(points), m_length(length) {}
    const CTwoPoints& GetPoints() const { return m_points; }
    float GetLength() const { return m_length; }

private:
    CTwoPoints m_points;
    float m_length = 0;
};

class CPointWithDirection {
public:
    CPointWithDirection() = default;
    CPointWithDirection(const CVector3& point, const CVector3& direction) : m_point(point), m_direction(direction) {}
    const CVector3& GetPoint() const { return m_point; }
    const CVector3& GetDirection() const { return m_direction; }

private:
    CVector3 m_point, m_direction;
};
