/*
 * Writes the target matrix when the step ends; a forward Begin first saves the current one, which
 * a reversed step writes back.
 */
#include "animation/MatrixSetStep.h"

#include "libs/store/StoreItem.h"

void CMatrixSetStep::Begin() {
    if (m_restoreSaved)
        return;
    CNodeTransform transform;
    CStoreItem(GetItem()).GetTransform(&transform);
    m_saved = transform.GetMatrix();
}

void CMatrixSetStep::ApplyEnd() {
    CNodeTransform transform;
    CStoreItem(GetItem()).GetTransform(&transform);
    transform.SetMatrix(m_restoreSaved ? m_saved : m_target);
}
