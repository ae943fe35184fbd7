/*
 * Writes display states and transparency into the store items of a document. Changes of visibility
 * go through ChangeState, which sends an event when an item's own hidden state turns over. Showing
 * a selection alone is done in two passes over the tree of parts: reset everything, then hide what
 * is beside the wanted items. Fading adds a link to one shared look, and m_faded remembers that
 * link so that it can be taken away again.
 */
#include "view/ItemStates.h"

#include <algorithm>

#include "core/EventHub.h"
#include "document/DocumentHolder.h"

namespace {

constexpr const char* kSeeThrough = "$seeThrough";
constexpr const char* kSeeThroughStyle = "0.75";

std::vector<CStoreItem> GetParts(const CStoreItem& owner) {
    std::vector<CStoreItem> parts;
    owner.CollectItems(KIND_PART, &parts);
    return parts;
}

bool Contains(const std::vector<int>& items, const CStoreItem& item) {
    return std::find(items.begin(), items.end(), item.GetObject()) != items.end();
}

}  // namespace

// Reads the item's own state; a hidden owner does not count here.
bool CItemStates::IsHidden(int item) {
    CTextString state;
    CDisplayState access;
    CStoreItem(item).GetDisplayState(&access);
    return access.Get(&state) && state == STATE_HIDDEN;
}

void CItemStates::ChangeState(const CStoreItem& item, const char* state) const {
    const bool wasHidden = IsHidden(item.GetObject());
    CDisplayState access;
    item.GetDisplayState(&access);
    access.Set(state);
    // Made into a CTextString so that the text is compared, not the pointers.
    const bool isHidden = state == CTextString(STATE_HIDDEN);
    if (isHidden == wasHidden)
        return;
    CEventSender sender;
    sender.Send(isHidden ? EVT_ITEM_HIDDEN : EVT_ITEM_SHOWN, item.GetObject());
}

void CItemStates::SetShown(const std::vector<int>& items, bool shown) {
    for (const int id : items) {
        const CStoreItem item(id);
        if (!shown) {
            ChangeState(item, STATE_HIDDEN);
            continue;
        }
        // A part below a hidden owner needs the explicit STATE_SHOWN to be seen, so the whole
        // chain of owners is searched until a hidden one turns up.
        bool isBelowHidden = false;
        for (CStoreItem above = item.GetOwner(); above.IsValid() && !isBelowHidden; above = above.GetOwner())
            isBelowHidden = IsHidden(above.GetObject());
        ChangeState(item, isBelowHidden ? STATE_SHOWN : "");
    }
}

void CItemStates::ShowOnly(const std::vector<int>& items) {
    // Must come first: HideBeside can hide but not show, so states left from before would stay on
    // the wanted items and their owners.
    ShowAll();
    HideBeside(m_holder->GetItemList(), items);
}

// Goes down the tree along the owners of the wanted items. With B wanted in A, where A also holds
// C, and D stands beside A: A is entered and left as it is, B is skipped with all below it, C and
// D are hidden. An empty list hides every part directly found under the owner.
void CItemStates::HideBeside(const CStoreItem& owner, const std::vector<int>& items) const {
    const auto isAbove = [&](const CStoreItem& part) {
        const CSceneObject* const object = scene::Find(part.GetObject());
        return std::any_of(items.begin(), items.end(), [&](int id) {
            const CSceneObject* const wanted = scene::Find(id);
            return wanted && wanted->IsBelow(*object);
        });
    };
    for (const CStoreItem& part : GetParts(owner)) {
        if (Contains(items, part))
            continue;
        if (isAbove(part))
            HideBeside(part, items);
        else
            ChangeState(part, STATE_HIDDEN);
    }
}

void CItemStates::ResetBelow(const CStoreItem& owner) const {
    for (const CStoreItem& part : GetParts(owner)) {
        ChangeState(part, "");
        ResetBelow(part);
    }
}

void CItemStates::ShowAll() { ResetBelow(m_holder->GetItemList()); }

void CItemStates::SetTransparent(const std::vector<int>& items, bool transparent) {
    const CStoreItem look(CTextString(PATH_LOOKS) + SEP_PATH + kSeeThrough);
    CNodeStyle style;
    look.GetStyle(&style);
    style.SetValue(STYLE_TRANSPARENCY, kSeeThroughStyle);
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    for (const int id : items) {
        // One link per item: fading twice adds no second link, and unfading an item that is not in
        // the map does nothing.
        const auto faded = m_faded.find(id);
        if (transparent && faded == m_faded.end()) {
            m_faded[id] = CStoreItem(id).AddLink(look);
        } else if (!transparent && faded != m_faded.end()) {
            faded->second.Delete();
            m_faded.erase(faded);
        }
    }
}
