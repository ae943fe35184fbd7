/*
 * Turns the fraction into a distance along the polyline and shifts the item there, so long parts
 * take more time than short ones.
 */
#include "animation/PathFollowStep.h"

#include <algorithm>

#include "libs/store/StoreItem.h"

void CPathFollowStep::Apply(float fraction) {
    if (m_points.empty())
        return;
    float length = 0;
    for (size_t i = 1; i < m_points.size(); ++i)
        length += m_points[i].GetDistance(m_points[i - 1]);
    float rest = length * fraction;
    CVector3 place = m_points.back();
    // Points at 0, 3 and 7 on a line, fraction 0.5: rest is 3.5, the first part uses 3, and 0.5 /
    // 4 of the second gives 3.5.
    for (size_t i = 1; i < m_points.size() && fraction < 1; ++i) {
        const float part = m_points[i].GetDistance(m_points[i - 1]);
        if (rest < part) {
            place = m_points[i - 1] + (m_points[i] - m_points[i - 1]) * (rest / part);
            break;
        }
        rest -= part;
    }
    CNodeTransform transform;
    CStoreItem(GetItem()).GetTransform(&transform);
    transform.SetMatrix(transform.GetMatrix().GetTranslated(place - transform.GetMatrix().GetTranslation()));
}

void CPathFollowStep::OnReversed() { std::reverse(m_points.begin(), m_points.end()); }
