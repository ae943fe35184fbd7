/*
 * Keeps the colour and transparency that an animation gives an item in a separate scene item, and
 * links the item to it. The path of that look is made from the item's number, so every
 * CAnimationLook for the same number works on the same look and needs no other state.
 */
#include "animation/AnimationLook.h"

CTextString CAnimationLook::GetPath() const {
    return CombineWithKeyText(CTextString(PATH_LOOKS) + SEP_PATH + KIND_ANIMATION + SEP_NUMBER, m_item);
}

CAnimationLook::Values CAnimationLook::Get() const {
    Values values;
    const CSceneObject* const look = scene::FindPath(scene::GetRoot(), GetPath());
    // No look gives no values, which Set takes as a wish to delete. What Get answers can therefore
    // be handed back to Set to restore an earlier state.
    if (look && look->style)
        for (const char* const name : {STYLE_COLOUR, STYLE_TRANSPARENCY})
            if (CTextString value; look->style->GetValue(name, &value))
                values[name] = value;
    return values;
}

void CAnimationLook::Set(const Values& values) const {
    const CStoreItem item(m_item);
    // An item that is gone loses its look too, even when values are given.
    if (values.empty() || !item.IsValid()) {
        if (CSceneObject* const look = scene::FindPath(scene::GetRoot(), GetPath()))
            scene::Delete(*look);
        return;
    }
    const CStoreItem look(GetPath());
    CNodeStyle style;
    look.GetStyle(&style);
    CTextString text;
    for (const auto& [name, value] : values)
        text = text + (text.IsEmpty() ? "" : ";") + name + "=" + value;
    style.Set(text);
    // The link is made once. Later calls for the same item change just the style.
    if (item.HasLinkTo(look))
        return;
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);  // parts below have colours of their own
    item.AddLink(look);
}
