/*
 * Keeps the selected items and the hovered one visible by linking them to two shared looks. Toggle
 * and Clear both end in Set, which compares old and new lists, adds or deletes links for the
 * difference and then sends the event. m_links runs parallel to m_items: the link at an index
 * belongs to the item at that index.
 */
#include "view/Selection.h"

#include <algorithm>

#include "core/EventHub.h"
#include "core/Options.h"
#include "core/ViewerModule.h"

CStoreItem CSelection::GetLook(const char* name) {
    const CStoreItem look(CTextString(PATH_LOOKS) + SEP_PATH + name);
    const COptions* const options = GetOptions();
    const COLORREF colour = options ? options->m_colour1 : COptionValues().m_colour1;
    const bool isHover = name == CTextString(LOOK_HOVER);
    // Under the pointer: the same colour, paler.
    const auto toShare = [&](BYTE value) {
        // A channel of 255 becomes 0.95 for hover and 0.90 for selection; a channel of 0 becomes
        // 0.55 and 0.05.
        const float share = static_cast<float>(value) / 255;
        return isHover ? 0.55f + share * 0.4f : share * 0.85f + 0.05f;
    };
    CNodeStyle style;
    look.GetStyle(&style);
    style.SetColour(toShare(GetRValue(colour)), toShare(GetGValue(colour)), toShare(GetBValue(colour)));
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    return look;
}

void CSelection::UpdateLooks() {
    // Called for its side effect: it writes the current colour into the look, which existing links
    // share.
    GetLook(LOOK_SELECTION);
    GetLook(LOOK_HOVER);
}

bool CSelection::Contains(int item) const {
    return std::find(m_items.begin(), m_items.end(), item) != m_items.end();
}

void CSelection::Set(std::vector<int> items) {
    // The order counts: the same items in another order pass this test and send the event.
    if (items == m_items)
        return;
    std::vector<CStoreHandle> links;
    for (size_t i = 0; i < m_items.size(); ++i)
        if (std::find(items.begin(), items.end(), m_items[i]) == items.end())
            m_links[i].Delete();
    const CStoreItem look = items.empty() ? CStoreItem() : GetLook(LOOK_SELECTION);
    for (const int item : items) {
        const auto old = std::find(m_items.begin(), m_items.end(), item);
        // Kept items take their old handle along to the new index, so m_items and m_links must
        // stay unchanged until the loop is done.
        links.push_back(old != m_items.end() ? m_links[static_cast<size_t>(old - m_items.begin())] : CStoreItem(item).AddLink(look));
    }
    m_items = std::move(items);
    m_links = std::move(links);
    CEventSender sender;
    sender.Send(EVT_SELECTION_CHANGED, reinterpret_cast<intptr_t>(m_holder));
}

void CSelection::Toggle(int item) {
    std::vector<int> items = m_items;
    if (!std::erase(items, item))
        items.push_back(item);
    Set(std::move(items));
}

void CSelection::SetHover(int item) {
    if (item == m_hover)
        return;
    // The old link goes before its handle is overwritten, else nothing could remove it.
    m_hoverLink.Delete();
    m_hover = item;
    m_hoverLink = item == -1 ? CStoreHandle() : CStoreItem(item).AddLink(GetLook(LOOK_HOVER));
}
