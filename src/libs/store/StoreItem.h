// A handle to an object of the scene. It holds only the id, so it may outlive the object; then it is not valid, reads
// answer nothing and writes do nothing. Accessors are got from an item, used, and let go.
#pragma once

#include "libs/store/Scene.h"

class CAttributeSet;
class CCameraAccess;
class CDisplayState;
class CNodeFlags;
class CNodeLabel;
class CNodeLayer;
class CNodeNames;
class CNodeOptions;
class CNodeStyle;
class CNodeTransform;
class CPointListAccess;
class CStoreHandle;
class CTaggedRegistry;

class CStoreItem {
public:
    CStoreItem() = default;  // the none item
    explicit CStoreItem(int id) : m_id(id) {}
    // The object at a path; missing parts are made.
    explicit CStoreItem(const CTextString& path);

    void Designate(const CStoreItem& item) { m_id = item.m_id; }
    int GetObject() const { return m_id; }
    bool IsValid() const { return scene::Find(m_id) != nullptr; }
    bool operator==(const CStoreItem& other) const { return m_id == other.m_id; }
    bool operator<(const CStoreItem& other) const { return m_id < other.m_id; }

    // The name may be a path of several. Never makes anything.
    bool HasChild(const CTextString& name) const;
    // Makes the child when there is none. The empty name makes a new unnamed child every time.
    void GetChild(CStoreItem* out, const CTextString& name) const;
    CStoreItem GetChild(const CTextString& name) const;
    // A new child, whose name gets a counter when it is taken.
    CStoreItem AddChild(const CTextString& name) const;
    int CollectItems(const CTextString& kind, std::vector<CStoreItem>* out, int mode = 1) const;

    CTextString GetName() const;
    bool SetName(const CTextString& name) const;  // false when it is taken
    CTextString GetPathText() const;
    CStoreItem GetOwner() const;
    int GetPosition() const;  // among its owner's children; -1 for none

    void Delete() const;
    enum class EContent { Children, Links, Lines, Lights, All };
    void ClearContent(EContent kind) const;
    // Texts, looks, placement, geometry, children, links and references. References inside the copied tree lead to the
    // copies. What belongs to the viewer only is left out.
    void CopyContentFrom(const CStoreItem& item) const;
    bool Move(const CStoreItem& owner, int position = -1) const;
    void SetTransient(bool transient) const;
    bool IsTransient() const;
    // Hides the item for good: what lies below is seen through references only.
    void Exclude() const;

    // Called on the target: a child below owner that shows it there. The none handle when that would never end.
    CStoreHandle AddReference(const CStoreItem& owner, const CTextString& name) const;
    CStoreItem GetReferenceTarget() const;  // of a reference; else the none item
    // From this item to a look.
    CStoreHandle AddLink(const CStoreItem& look, const CTextString& name = CTextString()) const;
    bool HasLinkTo(const CStoreItem& look) const;

    // Geometry as an object of its own.
    CStoreItem AddMesh(CMeshPointer mesh, ESceneKind kind = ESceneKind::Entity) const;
    void SetMesh(CMeshPointer mesh) const;
    CMeshPointer GetMesh() const;
    CStoreItem AddSprite(const CVector3& position, std::shared_ptr<CStoreImage> image, float width = 0,
                         float height = 0) const;
    std::shared_ptr<CStoreImage> GetImage() const;
    void SetImage(std::shared_ptr<CStoreImage> image) const;
    CStoreItem AddLight(const CSceneLight& light) const;

    void SetInt(const CTextString& key, int value) const;
    bool GetBox(CBox3* out) const;

    void GetAttributes(CAttributeSet* out) const;
    void GetTaggedRegistry(CTaggedRegistry* out) const;
    void GetDisplayState(CDisplayState* out) const;
    void GetNodeFlags(CNodeFlags* out) const;
    void GetStyle(CNodeStyle* out) const;
    void GetLayer(CNodeLayer* out) const;
    void GetLabel(CNodeLabel* out) const;
    void GetNames(CNodeNames* out) const;
    void GetOptions(CNodeOptions* out) const;
    void GetTransform(CNodeTransform* out) const;
    void GetCameraAccess(CCameraAccess* out) const;
    void GetPointLists(CPointListAccess* out) const;

private:
    int m_id = -1;
};

// A link or a reference. Letting go of the handle leaves it in the store.
class CStoreHandle {
public:
    explicit CStoreHandle(int id = -1) : m_id(id) {}
    CStoreHandle(int id, int owner) : m_id(id), m_linkOwner(owner) {}
    bool IsValid() const;
    CStoreItem GetItem() const { return CStoreItem(m_linkOwner == -1 ? m_id : m_linkOwner); }
    void Delete();
    bool operator<(const CStoreHandle& other) const { return m_id < other.m_id; }
    bool operator==(const CStoreHandle& other) const { return m_id == other.m_id; }

private:
    int m_id;
    int m_linkOwner = -1;  // of a link
};

// What all accessors share.
class CItemAccess {
public:
    bool IsValid() const { return Get() != nullptr; }

protected:
    friend class CStoreItem;
    CSceneObject* Get() const { return scene::Find(m_id); }
    int m_id = -1;
};

// Texts by key, saved with the document.
class CAttributeSet : public CItemAccess {
public:
    bool GetValue(const CTextString& key, CTextString* out) const;  // an absent key leaves out as it is
    CTextString GetText(const CTextString& key) const;
    void SetValue(const CTextString& key, const CTextString& text);
    bool Has(const CTextString& key) const;
    void Remove(const CTextString& key);
    std::vector<CTextString> GetKeys() const;
};

// One value for each four-character tag, in memory only; neither copied nor saved.
class CTaggedRegistry : public CItemAccess {
public:
    void Set(uint32_t tag, intptr_t value);
    void Remove(uint32_t tag);
    intptr_t Get(uint32_t tag) const;  // 0 when there is none
};

// One state name; none is normal.
class CDisplayState : public CItemAccess {
public:
    void Set(const CTextString& state);
    bool Get(CTextString* out) const;
    void Reset() { Set(CTextString()); }
};

class CNodeFlags : public CItemAccess {
public:
    void Add(const CTextString& flag) { Change(flag, true); }
    void Remove(const CTextString& flag) { Change(flag, false); }
    bool Has(const CTextString& flag) const;
    void Assign(const std::vector<CTextString>& flags);  // in place of all there were
    void Clear() { Assign({}); }
    std::vector<CTextString> GetAll() const;

private:
    void Change(const CTextString& flag, bool on);
};

class CNodeStyle : public CItemAccess {
public:
    // "name=value;name=value", in place of all there was. False, and nothing changed, when a part makes no sense.
    bool Set(const CTextString& style);
    bool SetValue(const CTextString& name, const CTextString& value);
    bool GetValue(const CTextString& name, CTextString* out) const;
    void SetColour(float red, float green, float blue);
    void RemoveValue(const CTextString& name);
    void Clear();
};

class CNodeLayer : public CItemAccess {
public:
    void Set(const CTextString& layer);
    CTextString Get() const;
    void Clear() { Set(CTextString()); }
};

// A text beside the name.
class CNodeLabel : public CItemAccess {
public:
    void Set(const CTextString& label);
    CTextString Get() const;
};

// Links below the item that carry one of these names count; others with a name do not.
class CNodeNames : public CItemAccess {
public:
    void Add(const CTextString& name) { Change(name, true); }
    void Remove(const CTextString& name) { Change(name, false); }
    bool Has(const CTextString& name) const;

private:
    void Change(const CTextString& name, bool on);
};

// How the item is drawn: "key(values)". A text takes the place of an earlier one with the same key.
class CNodeOptions : public CItemAccess {
public:
    bool Set(const CTextString& option);  // false when it has another form
    CTextString Get(const CTextString& key) const;  // the values
    void Remove(const CTextString& key);
};

// The item's own matrix. Translate, Scale and Rotate add to it.
class CNodeTransform : public CItemAccess {
public:
    CMatrix4 GetMatrix() const;
    bool SetMatrix(const CMatrix4& matrix);  // false for one that cannot be used
    bool IsSet() const;
    void Reset();
    void Translate(const CVector3& v) { SetMatrix(GetMatrix() * CMatrix4::FromTranslation(v)); }
    void Scale(float factor) { SetMatrix(GetMatrix() * CMatrix4::FromScale({factor, factor, factor})); }
    void Rotate(const CVector3& axis, float degrees);
};

// A camera for the content of the item.
class CCameraAccess : public CItemAccess {
public:
    void Set(const CViewCamera& camera);
    bool GetCamera(CViewCamera* out) const;
    void Clear();
    // Part of the window, -1 to 1.
    void SetRect(float left, float right, float bottom, float top);
};

class CPointListAccess : public CItemAccess {
public:
    int GetCount() const;
    bool Get(int index, CTextString* name, std::vector<CVector3>* points) const;
    void Set(int index, const std::vector<CVector3>& points);
    void Add(const CTextString& name, const std::vector<CVector3>& points);
    void Clear();
    bool HasContent() const { return GetCount() > 0; }
};

// Texts made of numbers, for attributes.
inline CTextString CIntText(int value) { return std::to_wstring(value); }
inline CTextString CFloatText(float value) { return NumberToText(value).c_str(); }
