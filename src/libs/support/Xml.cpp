/*
 * Wraps pugixml in light node handles and a document that owns the tree. A node only points into
 * that tree, so it must not be used after its document is created anew, loaded again or destroyed.
 * Loading goes from file to bytes to parser, and ends with a usable tree or with an empty one and
 * an error text. The typed attribute readers build on ReadText and leave out as it is when they
 * fail.
 */
#include "libs/support/Xml.h"

#include <pugixml.hpp>
#include <sstream>

#include "platform/kernel/Files.h"

namespace {

constexpr int kDeepest = 500;

pugi::xml_node ToNode(pugi::xml_node_struct* node) {
    return pugi::xml_node(node);
}

// Elements may be nested no deeper than those who walk over them can follow.
bool IsTooDeep(const pugi::xml_document& document) {
    // The walk uses no recursion, so a deeply nested file cannot exhaust the stack here. The depth
    // counts steps below the top level: in <a><b/></a> it is 1 at b. A depth of 500 passes, 501
    // does not.
    int depth = 0;
    for (pugi::xml_node at = document.first_child(); at;) {
        if (at.first_child()) {
            at = at.first_child();
            if (++depth > kDeepest)
                return true;
            continue;
        }
        // Climbs until some node has a next sibling. Above the top level comes the document, which
        // has neither sibling nor parent, so the node becomes null and the walk ends.
        while (at && !at.next_sibling()) {
            at = at.parent();
            --depth;
        }
        if (at)
            at = at.next_sibling();
    }
    return false;
}

bool ReadNumber(const CXmlNode& node, const CTextString& name, double* out) {
    CTextString text;
    double value;
    size_t length;
    // The length tells where the number ended, and only blanks may follow: "12 " passes, "12px"
    // does not.
    if (!node.ReadText(name, &text) || !TextToNumber(text.GetString(), &value, &length) ||
        text.GetString().find_first_not_of(L" \t\r\n", length) != std::wstring::npos)
        return false;
    *out = value;
    return true;
}

}  // namespace

CTextString CXmlNode::GetName() const {
    return ToNode(m_node).name();
}

// Adds a new element even when there is one of that name; FindChild goes on finding the first.
CXmlNode CXmlNode::AppendChild(const CTextString& name) const {
    return CXmlNode(ToNode(m_node).append_child(name.GetNarrowText()).internal_object());
}

// Without such a child the handle is empty. pugixml takes empty handles and answers with empty
// texts, so calls can be chained.
CXmlNode CXmlNode::FindChild(const CTextString& name) const {
    return CXmlNode(ToNode(m_node).child(name.GetNarrowText()).internal_object());
}

// Direct children only, in document order. Texts and comments are left out, and the empty name
// takes every element.
void CXmlNode::GetChildList(CXmlNodeList* out, const CTextString& name) const {
    out->m_nodes.clear();
    for (const pugi::xml_node child : ToNode(m_node).children())
        if (child.type() == pugi::node_element && (name.IsEmpty() || name == child.name()))
            out->m_nodes.push_back(CXmlNode(child.internal_object()));
}

// The child's handle, and those to anything below it, must not be used afterwards.
void CXmlNode::RemoveChild(const CXmlNode& child) const {
    ToNode(m_node).remove_child(ToNode(child.m_node));
}

void CXmlNode::WriteInt(const CTextString& name, int value) const {
    WriteText(name, std::to_string(value).c_str());
}

void CXmlNode::WriteFloat(const CTextString& name, float value) const {
    WriteText(name, NumberToText(value).c_str());
}

void CXmlNode::WriteDouble(const CTextString& name, double value) const {
    WriteText(name, NumberToText(value).c_str());
}

// An existing attribute is overwritten, so writing twice leaves one. The writers for numbers all
// end here.
void CXmlNode::WriteText(const CTextString& name, const CTextString& value) const {
    pugi::xml_node node = ToNode(m_node);
    pugi::xml_attribute attribute = node.attribute(name.GetNarrowText());
    if (!attribute)
        attribute = node.append_attribute(name.GetNarrowText());
    attribute.set_value(value.GetNarrowText());
}

bool CXmlNode::ReadBool(const CTextString& name, bool* out) const {
    CTextString text;
    if (!ReadText(name, &text))
        return false;
    // Just these four spellings count; "TRUE" is refused.
    const bool isOn = text == "1" || text == "true";
    if (!isOn && text != "0" && text != "false")
        return false;
    *out = isOn;
    return true;
}

bool CXmlNode::ReadInt(const CTextString& name, int* out) const {
    double value;
    // A double holds every 32-bit integer exactly, so the range can be tested before the cast,
    // which would be undefined outside it. "3.0" gives 3, while "3.5" is refused. NaN fails too,
    // because it differs from itself.
    if (!ReadNumber(*this, name, &value) || value != std::floor(value) || value < -2147483648.0 || value > 2147483647.0)
        return false;
    *out = static_cast<int>(value);
    return true;
}

bool CXmlNode::ReadFloat(const CTextString& name, float* out) const {
    double value;
    // 1e39 fits a double but becomes infinite as a float, so it is refused.
    if (!ReadNumber(*this, name, &value) || !std::isfinite(static_cast<float>(value)))
        return false;
    *out = static_cast<float>(value);
    return true;
}

bool CXmlNode::ReadDouble(const CTextString& name, double* out) const {
    return ReadNumber(*this, name, out);
}

bool CXmlNode::ReadText(const CTextString& name, CTextString* out) const {
    const pugi::xml_attribute attribute = ToNode(m_node).attribute(name.GetNarrowText());
    // An attribute that is present but empty still answers true.
    if (!attribute)
        return false;
    *out = attribute.value();
    return true;
}

// Sets the first text of the element or adds one; child elements stay.
void CXmlNode::SetContent(const CTextString& text) const {
    ToNode(m_node).text().set(text.GetNarrowText());
}

CTextString CXmlNode::GetContent() const {
    return ToNode(m_node).text().get();
}

CXmlDocument::CXmlDocument() : m_document(std::make_unique<pugi::xml_document>()) {}
// Stands where the document type is complete, which unique_ptr needs to delete it.
CXmlDocument::~CXmlDocument() = default;

void CXmlDocument::Create() {
    m_document->reset();
    m_error = CTextString();
}

// Goes behind what is already there, so call it before CreateRoot if it is to stand ahead of the
// root.
void CXmlDocument::AddProcessingInstruction(const CTextString& target, const CTextString& data) {
    pugi::xml_node node = m_document->append_child(pugi::node_pi);
    node.set_name(target.GetNarrowText());
    node.set_value(data.GetNarrowText());
}

CXmlNode CXmlDocument::CreateRoot(const CTextString& name) {
    // Keeps the document at one root. Handles into the old root end here, while processing
    // instructions stay.
    m_document->remove_child(m_document->document_element());
    return CXmlNode(m_document->append_child(name.GetNarrowText()).internal_object());
}

CXmlNode CXmlDocument::GetRoot(const CTextString& name) const {
    const pugi::xml_node root = m_document->document_element();
    // A root of another name gives an empty node, so a caller can test the kind of document in one
    // step.
    return name.IsEmpty() || name == root.name() ? CXmlNode(root.internal_object()) : CXmlNode();
}

bool CXmlDocument::LoadFromBuffer(const std::vector<BYTE>& bytes) {
    // The earlier content goes first, so it is lost even when the load fails.
    Create();
    const pugi::xml_parse_result result = m_document->load_buffer(bytes.data(), bytes.size());
    if (!result)
        m_error = FormatText("%s (byte %d)", CTextString(result.description()), static_cast<int>(result.offset));
    else if (!m_document->document_element())
        m_error = "There is no element";
    else if (IsTooDeep(*m_document))
        m_error = "The elements are nested too deeply";
    // The parser can leave part of a tree behind after an error; dropping it makes GetRoot answer
    // an empty node.
    if (!m_error.IsEmpty())
        m_document->reset();
    return m_error.IsEmpty();
}

void CXmlDocument::SaveToBuffer(std::vector<BYTE>* bytes) const {
    std::ostringstream stream;
    // Written as UTF-8 whatever the encoding of the loaded bytes was, with an XML declaration in
    // front.
    m_document->save(stream, "  ", pugi::format_default, pugi::encoding_utf8);
    const std::string text = stream.str();
    bytes->assign(text.begin(), text.end());
}

bool CXmlDocument::Load(const CTextString& path) {
    std::string content;
    if (!ReadWholeFile(path.GetString(), &content)) {
        // A file that cannot be read also clears the old document, as a failed parse does.
        Create();
        m_error = "The file cannot be read";
        return false;
    }
    return LoadFromBuffer({content.begin(), content.end()});
}

bool CXmlDocument::Save(const CTextString& path) const {
    std::vector<BYTE> bytes;
    SaveToBuffer(&bytes);
    return WriteWholeFile(path.GetString(), {bytes.begin(), bytes.end()});
}

// The numbers become the text of a new child, not an attribute. A second call with the same name
// adds a second child, and ReadXmlVector3 reads the first.
void WriteXmlVector3(const CXmlNode& owner, const CTextString& name, const CVector3& value) {
    owner.AppendChild(name).SetContent(value.ToText());
}

void WriteXmlVector4(const CXmlNode& owner, const CTextString& name, const float value[4]) {
    owner.AppendChild(name).SetContent(CVector3(value[0], value[1], value[2]).ToText() + " " +
                                       NumberToText(value[3]).c_str());
}

bool ReadXmlVector3(const CXmlNode& owner, const CTextString& name, CVector3* out) {
    return CVector3::FromText(owner.FindChild(name).GetContent(), out);
}

bool ReadXmlVector4(const CXmlNode& owner, const CTextString& name, float out[4]) {
    std::vector<CTextString> parts;
    SplitText(owner.FindChild(name).GetContent(), " \t\r\n", &parts);
    // Gathered here first, so a bad fourth number leaves out unchanged.
    float values[4];
    for (size_t i = 0; i < 4; ++i) {
        double value;
        // The count is tested before parts[i] is touched, so "1 2 3" fails in the first round.
        if (parts.size() != 4 || !TextToNumber(parts[i].GetString(), &value))
            return false;
        values[i] = static_cast<float>(value);
    }
    std::copy(values, values + 4, out);
    return true;
}
