/*
 * Sets the stored camera at begin, end or both; with OnlyIfLarger it is skipped when neither width
 * nor height would grow.
 */
#include "animation/ViewRecordStep.h"

#include "libs/store/StoreItem.h"

void CViewRecordStep::Show(EWhen moment) const {
    CCameraAccess access;
    CStoreItem(GetItem()).GetCameraAccess(&access);
    CViewCamera now;
    const bool isSmaller =
        access.GetCamera(&now) && m_camera.width <= now.width && m_camera.height <= now.height;
    if ((m_when & moment) && !((m_when & OnlyIfLarger) && isSmaller))
        access.Set(m_camera);
}
