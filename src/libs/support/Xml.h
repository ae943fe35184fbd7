// XML documents for settings: elements with named values, which are their attributes. Nothing is loaded from outside,
// and entities of the document's own are not expanded.
#pragma once

#include <memory>
#include <vector>

#include "libs/geometry/Vector3.h"
#include "platform/kernel/Types.h"

namespace pugi {
class xml_document;
struct xml_node_struct;
}

class CXmlNodeList;

// An element of a document, valid while the document lives. Reads and writes of an invalid one do nothing and answer
// false.
class CXmlNode {
public:
    CXmlNode() = default;
    bool IsValid() const { return m_node != nullptr; }
    CTextString GetName() const;

    CXmlNode AppendChild(const CTextString& name) const;
    CXmlNode FindChild(const CTextString& name) const;  // the first one; invalid when there is none
    void GetChildList(CXmlNodeList* out, const CTextString& name) const;  // the empty name: all
    void RemoveChild(const CXmlNode& child) const;

    void WriteBool(const CTextString& name, bool value) const { WriteText(name, value ? "1" : "0"); }
    void WriteInt(const CTextString& name, int value) const;
    void WriteFloat(const CTextString& name, float value) const;
    void WriteDouble(const CTextString& name, double value) const;
    void WriteText(const CTextString& name, const CTextString& value) const;
    // False when there is no such value, or none of that type; out then stays as it is.
    bool ReadBool(const CTextString& name, bool* out) const;
    bool ReadInt(const CTextString& name, int* out) const;
    bool ReadFloat(const CTextString& name, float* out) const;
    bool ReadDouble(const CTextString& name, double* out) const;
    bool ReadText(const CTextString& name, CTextString* out) const;

    // What stands between the element's tags.
    void SetContent(const CTextString& text) const;
    CTextString GetContent() const;

private:
    friend class CXmlDocument;
    explicit CXmlNode(pugi::xml_node_struct* node) : m_node(node) {}
    pugi::xml_node_struct* m_node = nullptr;
};

class CXmlNodeList {
public:
    int GetCount() const { return static_cast<int>(m_nodes.size()); }
    CXmlNode GetItem(int index) const {
        return index >= 0 && index < GetCount() ? m_nodes[static_cast<size_t>(index)] : CXmlNode();
    }
    void GetItem(CXmlNode* out, int index) const { *out = GetItem(index); }
    std::vector<CXmlNode>::const_iterator begin() const { return m_nodes.begin(); }
    std::vector<CXmlNode>::const_iterator end() const { return m_nodes.end(); }

private:
    friend class CXmlNode;
    std::vector<CXmlNode> m_nodes;
};

class CXmlDocument {
public:
    CXmlDocument();
    ~CXmlDocument();
    CXmlDocument(const CXmlDocument&) = delete;
    CXmlDocument& operator=(const CXmlDocument&) = delete;

    void Create();  // empties it
    void AddProcessingInstruction(const CTextString& target, const CTextString& data);
    CXmlNode CreateRoot(const CTextString& name);
    CXmlNode GetRoot(const CTextString& name = CTextString()) const;  // invalid when the root has another name

    bool LoadFromBuffer(const std::vector<BYTE>& bytes);
    void SaveToBuffer(std::vector<BYTE>* bytes) const;
    bool Load(const CTextString& path);
    bool Save(const CTextString& path) const;  // the old file stays until all of the new one is there
    // What was wrong with the last document that could not be read, and where.
    const CTextString& GetError() const { return m_error; }

private:
    std::unique_ptr<pugi::xml_document> m_document;
    CTextString m_error;
};

// The content of an element of its own below the given one: "x y z".
void WriteXmlVector3(const CXmlNode& owner, const CTextString& name, const CVector3& value);
void WriteXmlVector4(const CXmlNode& owner, const CTextString& name, const float value[4]);
bool ReadXmlVector3(const CXmlNode& owner, const CTextString& name, CVector3* out);
bool ReadXmlVector4(const CXmlNode& owner, const CTextString& name, float out[4]);
