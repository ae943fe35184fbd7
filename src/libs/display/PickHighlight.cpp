/*
 * Colours items by linking them to one of two transient looks in the store, one for a picked item
 * and one for what belongs to it. The links made by Add are kept under the picked item's number,
 * so that Remove and Clear can delete exactly those. A colour change writes to the look, not to
 * the links.
 */
#include "libs/display/PickHighlight.h"

#include "libs/store/FixedNames.h"

namespace {

CStoreItem MakeLook() {
    const CStoreItem look = CStoreItem(PATH_LOOKS).AddChild(CTextString("pick") + SEP_NUMBER + "1");
    look.SetTransient(true);
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    return look;
}

void SetLookColour(const CStoreItem& look, const char* name, COLORREF colour) {
    CNodeStyle style;
    look.GetStyle(&style);
    // COLORREF holds red in its lowest byte: 0x00209CFF gives 255, 156 and 32, stored as about 1,
    // 0.61 and 0.13.
    const CVector3 parts(float(colour & 255) / 255, float(colour >> 8 & 255) / 255, float(colour >> 16 & 255) / 255);
    style.SetValue(name, parts.ToText());
}

}  // namespace

CPickHighlight::CPickHighlight() : m_look(MakeLook()), m_relatedLook(MakeLook()) {
    SetColour(0x00209CFF);
    SetLineColour(0x000060E0);
    SetRelatedColour(0x0090CCFF);
}

CPickHighlight::~CPickHighlight() {
    m_look.Delete();  // and every link to it
    m_relatedLook.Delete();
}

void CPickHighlight::Clear() {
    for (auto& [item, links] : m_marked)
        for (CStoreHandle& link : links)
            link.Delete();
    m_marked.clear();
}

void CPickHighlight::Add(int item, int count, const int* related) {
    // A second Add for the same item replaces its links; without this the new ones would pile up
    // beside the old.
    Remove(item);
    std::vector<CStoreHandle>& links = m_marked[item];
    links.push_back(CStoreItem(item).AddLink(m_look));
    for (int index = 0; index < count; ++index)
        links.push_back(CStoreItem(related[index]).AddLink(m_relatedLook));
}

void CPickHighlight::Remove(int item) {
    const auto found = m_marked.find(item);
    if (found == m_marked.end())
        return;
    for (CStoreHandle& link : found->second)
        link.Delete();
    m_marked.erase(found);
}

void CPickHighlight::SetColour(COLORREF colour) {
    SetLookColour(m_look, STYLE_COLOUR, colour);
}

void CPickHighlight::SetLineColour(COLORREF colour) {
    SetLookColour(m_look, STYLE_LINE_COLOUR, colour);
}

void CPickHighlight::SetRelatedColour(COLORREF colour) {
    SetLookColour(m_relatedLook, STYLE_COLOUR, colour);
}
