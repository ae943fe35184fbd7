/*
 * Remembers the first state seen of each item and puts it back on Restore, which may run
 * repeatedly because the records stay.
 */
#include "animation/SavedItems.h"

void CSavedItems::Save(int id) {
    const CStoreItem item(id);
    // Saving again would replace the original values with ones an animation has already changed.
    if (!item.IsValid() || m_items.count(id))
        return;
    CSaved& saved = m_items[id];
    CNodeTransform transform;
    item.GetTransform(&transform);
    // For an item without a matrix of its own none is kept, and Restore resets the transform
    // instead of writing one.
    if (transform.IsSet())
        saved.matrix = transform.GetMatrix();
    CCameraAccess access;
    item.GetCameraAccess(&access);
    if (CViewCamera camera; access.GetCamera(&camera))
        saved.camera = camera;
    CDisplayState state;
    item.GetDisplayState(&state);
    state.Get(&saved.state);
    saved.look = CAnimationLook(id).Get();
}

void CSavedItems::Restore() const {
    for (const auto& [id, saved] : m_items) {
        const CStoreItem item(id);
        CNodeTransform transform;
        item.GetTransform(&transform);
        if (saved.matrix)
            transform.SetMatrix(*saved.matrix);
        else
            transform.Reset();
        CCameraAccess access;
        item.GetCameraAccess(&access);
        if (saved.camera)
            access.Set(*saved.camera);
        CDisplayState state;
        item.GetDisplayState(&state);
        state.Set(saved.state);
        CAnimationLook(id).Set(saved.look);
    }
}
