/*
 * Answers small questions by looking into the scene object itself, which is either the current
 * item or one found by its id. Questions with a yes or no answer say no when there is no such
 * object.
 */
#include "libs/support/ItemQueries.h"

#include "libs/store/CurrentItems.h"
#include "libs/support/ItemRecord.h"

bool CItemRecordBase::Refresh(int itemId) {
    CCameraAccess access;
    CStoreItem(itemId).GetCameraAccess(&access);
    CViewCamera camera;
    const bool found = access.GetCamera(&camera);
    // Taken over even when no camera was found, so nothing of an earlier one stays. The other
    // fields are left alone.
    m_camera = camera;
    return found;
}

bool QueryNamedFlag(const CTextString& name) {
    CSceneObject* const object = CCurrentItems::Get().GetObject();
    return object && scene::FindChild(*object, name);
}

bool QueryNamedFlagB(const CTextString& key) {
    const CSceneObject* const object = CCurrentItems::Get().GetObject();
    return object && object->more && object->more->texts.contains(key);
}

bool QueryNamedText(CTextString* out, const CTextString& key) {
    // After this check the object and its texts exist and the key is present, so the [] below
    // cannot add an entry.
    if (!QueryNamedFlagB(key))
        return false;
    *out = CCurrentItems::Get().GetObject()->more->texts[key];
    return true;
}

int LookupItemId() {
    return CCurrentItems::Get().GetId();
}

bool IsItemIdValid(int id) {
    return scene::Find(id) != nullptr;
}

bool IsObjectShown(int id) {
    const CSceneObject* const object = scene::Find(id);
    return object && object->state != ESceneState::Hidden;
}

bool IsSeeThrough(int id) {
    const CSceneObject* const object = scene::Find(id);
    // The value counts only when its bit in given is set.
    return object && object->style && (object->style->given & CSceneStyle::Transparency) && object->style->transparency > 0;
}

CTextString ItemIdToText(int id) {
    return id == -1 ? CTextString() : CTextString(std::to_wstring(id));
}

int TextToItemId(const CTextString& text) {
    return text.IsEmpty() ? -1 : text.ToInt();
}

int CompareIntegers(const void* a, const void* b) {
    const int left = *static_cast<const int*>(a), right = *static_cast<const int*>(b);
    // A plain subtraction could overflow, as with -2147483648 and 1.
    return (left > right) - (left < right);
}
