/*
 * Reads and changes the objects of a scene through small handles that hold an id instead of a
 * pointer. The object is looked up again at the time of a call, so a handle whose object is gone
 * gives an empty result or does nothing. Setters write straight into the CSceneObject and, as a
 * rule, call scene::Notify once the new data is in place; several compare first and stay silent
 * when nothing changes. Less common data sits in the optional part called more, which GetMore
 * makes on demand and which readers must test for. Links have their own ids and are found through
 * the object that owns them.
 */
#include "libs/store/StoreItem.h"

#include <algorithm>
#include <atomic>

namespace scene::detail {
// Told of a reference once its target is known, both for a new reference and for a copied one.
void NoteReference(int target, int user);
// Keeps the other side of a link informed: true when a link is added, false when it goes. Code
// that changes the links of an object directly must make the matching call, or the two sides no
// longer agree.
void NoteLink(int look, int user, bool added);
}  // namespace scene::detail

namespace {

// Calls what with the object, when there is one.
template <class What>
auto With(int id, const What& what) -> decltype(what(std::declval<CSceneObject&>())) {
    // The lookup happens on each call and the pointer is not kept, because the object may be
    // deleted between two calls.
    CSceneObject* const object = scene::Find(id);
    if (object)
        return what(*object);
    // Without an object the result is a default value of the type that what returns: false, 0, an
    // empty text, a null pointer or a default item. Methods that need another answer for a missing
    // object, such as GetPosition, do their own lookup.
    return decltype(what(*object))();
}

// Walks down the path one part at a time and makes the parts that do not exist yet. With the parts
// a and b, where a exists and b does not, a is reused and just b is created below it. The result
// is the object of the last part, or the start when there are no parts.
CSceneObject& MakePath(CSceneObject& from, const CTextString& path) {
    std::vector<CTextString> parts;
    SplitText(path, SEP_PATH, &parts);
    // A leading slash makes the path start at the root, whatever object it was asked from.
    CSceneObject* at = path.GetAt(0) == L'/' ? &scene::GetRoot() : &from;
    for (const CTextString& part : parts) {
        CSceneObject* const known = scene::FindChild(*at, part);
        at = known ? known : &scene::Create(*at, part);
    }
    return *at;
}

// Source of the link ids. It is atomic so that two threads cannot draw the same number; the first
// id is 1.
std::atomic<int> lastLink{0};

// The one place that adds a link: it stores the entry, reports it with NoteLink and then notifies.
// The id it returns has meaning just together with the owning object.
int AddSceneLink(CSceneObject& object, int look, const CTextString& name) {
    const int id = ++lastLink;
    object.links.push_back({id, look, name});
    scene::detail::NoteLink(look, object.id, true);
    scene::Notify(object, ESceneChange::Look);
    return id;
}

// Copies an object with all below it; pairs of old and new ids go to copies.
void CopyTree(const CSceneObject& from, CSceneObject& to, std::map<int, int>* copies) {
    // One step still to be done: the source object and the already created object that receives
    // its content.
    struct CPair {
        const CSceneObject* from;
        CSceneObject* to;
    };
    // An explicit stack takes the place of recursion, so a deep tree does not use up the call
    // stack.
    std::vector<CPair> open{{&from, &to}};
    while (!open.empty()) {
        const CPair pair = open.back();
        open.pop_back();
        const CSceneObject& source = *pair.from;
        CSceneObject& target = *pair.to;
        (*copies)[source.id] = target.id;
        // The fields of the target are overwritten, but its name and its existing children stay.
        // The transient mark is not carried over. Links and reference targets are left to
        // CopyContentFrom, which needs the finished id map.
        target.state = source.state;
        target.layer = source.layer;
        target.excluded = source.excluded;
        target.marker = source.marker;
        target.noHit = source.noHit;
        target.mesh = source.mesh;
        // The matrix, like the style below, belongs to one object, so the copy gets its own. A
        // source without one also clears that of the target.
        target.matrix = source.matrix ? std::make_unique<CMatrix4>(*source.matrix) : nullptr;
        target.style = source.style ? std::make_unique<CSceneStyle>(*source.style) : nullptr;
        // When the source has no extra part, the one of the target is left as it is. The tags of
        // CTaggedRegistry are not among the values copied here.
        if (source.more) {
            CSceneObject::CMore& more = target.GetMore();
            const CSceneObject::CMore& old = *source.more;
            more.texts = old.texts;
            more.flags = old.flags;
            // The names are taken through GetDocumentNames and not as the plain set, unlike the
            // flags and options around them.
            more.names = old.GetDocumentNames();
            more.options = old.options;
            more.pointLists = old.pointLists;
            more.label = old.label;
            more.state = old.state;
            more.camera = old.camera ? std::make_unique<CViewCamera>(*old.camera) : nullptr;
            std::copy(old.viewport, old.viewport + 4, more.viewport);
            more.light = old.light ? std::make_unique<CSceneLight>(*old.light) : nullptr;
            // The pointer is shared, so the original and the copy show the same picture; a change
            // to its pixels is seen in both.
            more.image = old.image;
            more.position = old.position;
            std::copy(old.spriteSize, old.spriteSize + 2, more.spriteSize);
        }
        // The children are gathered before any is created, so that the new objects cannot disturb
        // the walk. The test against to.id leaves out the target itself when it lies somewhere
        // below the source; without it the copy would take in its own result.
        std::vector<const CSceneObject*> children;
        source.ForOwnChildren([&](const CSceneObject* child) { children.push_back(child); });
        for (const CSceneObject* child : children)
            if (child->id != to.id)
                open.push_back({child, &scene::Create(target, child->name, child->kind)});
    }
}

}  // namespace

// --- CStoreItem ---

CStoreItem::CStoreItem(const CTextString& path) : m_id(MakePath(scene::GetRoot(), path).id) {}

// Asks without creating anything, in contrast to GetChild. An empty name gives false.
bool CStoreItem::HasChild(const CTextString& name) const {
    return With(m_id, [&](CSceneObject& object) { return !name.IsEmpty() && scene::FindPath(object, name) != nullptr; });
}

void CStoreItem::GetChild(CStoreItem* out, const CTextString& name) const {
    *out = GetChild(name);
}

// Finds or makes: missing parts of the path are created, so a mere question changes the scene. An
// empty name makes a new unnamed child on each call.
CStoreItem CStoreItem::GetChild(const CTextString& name) const {
    return With(m_id, [&](CSceneObject& object) {
        return CStoreItem(name.IsEmpty() ? scene::Create(object, name).id : MakePath(object, name).id);
    });
}

CStoreItem CStoreItem::AddChild(const CTextString& name) const {
    // Goes straight to Create: the name is not split into a path, and no existing child is looked
    // for first.
    return With(m_id, [&](CSceneObject& object) { return CStoreItem(scene::Create(object, name).id); });
}

// Adds to the list without emptying it and returns just the number added. If out holds 2 items and
// 3 are found, it ends with 5 and the result is 3.
int CStoreItem::CollectItems(const CTextString& kind, std::vector<CStoreItem>* out, int) const {
    return With(m_id, [&](CSceneObject& object) {
        std::vector<int> ids;
        scene::CollectChildren(object, kind, &ids);
        for (const int id : ids)
            out->emplace_back(id);
        return static_cast<int>(ids.size());
    });
}

CTextString CStoreItem::GetName() const {
    return With(m_id, [](CSceneObject& object) { return object.name; });
}

// True means that the object bears the name afterwards, so giving it the name it already has also
// succeeds.
bool CStoreItem::SetName(const CTextString& name) const {
    return With(m_id, [&](CSceneObject& object) {
        // Refuses an object without an owner, an empty name, one that contains the path separator,
        // which no path could reach, and one that a child of the same owner already has. FindChild
        // may also find the object itself, hence the comparison in the result.
        if (!object.owner || name.IsEmpty() || name.Find(SEP_PATH) >= 0 || scene::FindChild(*object.owner, name))
            return object.name == name;
        // The index of the owner is keyed by name and does not exist for every owner. It must be
        // updated before object.name changes, because the old name is needed to erase the old
        // entry.
        if (object.owner->childIndex) {
            object.owner->childIndex->erase(object.name.GetString());
            object.owner->childIndex->emplace(name.GetString(), &object);
        }
        object.name = name;
        scene::Notify(object, ESceneChange::Text);
        return true;
    });
}

CTextString CStoreItem::GetPathText() const {
    return With(m_id, [](CSceneObject& object) { return scene::GetPath(object); });
}

CStoreItem CStoreItem::GetOwner() const {
    return With(m_id, [](CSceneObject& object) { return object.owner ? CStoreItem(object.owner->id) : CStoreItem(); });
}

int CStoreItem::GetPosition() const {
    // Not done through With, whose default of 0 would look like the first place. An object that is
    // missing or has no owner gives -1.
    const CSceneObject* const object = scene::Find(m_id);
    if (!object || !object->owner)
        return -1;
    const auto& siblings = object->owner->children;
    // Counts from 0 in the list of the owner, by a search that takes longer the more siblings
    // there are.
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), object) - siblings.begin());
}

void CStoreItem::Delete() const {
    if (CSceneObject* const object = scene::Find(m_id))
        scene::Delete(*object);
}

// Removes the links, the children of certain kinds, or both with All. The object itself and its
// own values stay.
void CStoreItem::ClearContent(EContent kind) const {
    CSceneObject* const object = scene::Find(m_id);
    if (!object)
        return;
    if (kind == EContent::Links || kind == EContent::All) {
        // The links are reported before the list is cleared, since the look ids are read from it.
        for (const CSceneLink& link : object->links)
            scene::detail::NoteLink(link.look, object->id, false);
        if (!object->links.empty()) {
            object->links.clear();
            scene::Notify(*object, ESceneChange::Look);
        }
    }
    // Taken in reverse, so the last child is deleted first.
    const std::vector<CSceneObject*> children(object->children.rbegin(), object->children.rend());
    // Deleting starts after the walk is done and goes by id. If one delete has also removed a
    // later entry, the lookup in Delete finds nothing and passes over it.
    std::vector<int> doomed;
    for (const CSceneObject* child : children) {
        // Children covers items and references, Lines covers lines and points. Other kinds, such
        // as sprites, go with All alone, and Links touches no child.
        const bool fits = kind == EContent::All ||
                          (kind == EContent::Children && (child->kind == ESceneKind::Item || child->kind == ESceneKind::Reference)) ||
                          (kind == EContent::Lines && (child->kind == ESceneKind::Lines || child->kind == ESceneKind::Points)) ||
                          (kind == EContent::Lights && child->kind == ESceneKind::Light);
        if (fits)
            doomed.push_back(child->id);
    }
    for (const int id : doomed)
        CStoreItem(id).Delete();
}

// Works in two passes: CopyTree makes all objects and the id map, then references and links are
// set. The second pass has to wait, because a link may point to an object of the tree that is
// copied late. The copied children and links are added to those the target already has.
void CStoreItem::CopyContentFrom(const CStoreItem& item) const {
    const CSceneObject* const from = scene::Find(item.m_id);
    CSceneObject* const to = scene::Find(m_id);
    // Copying an object onto itself would add links to the very list that the loop below is
    // walking.
    if (!from || !to || from == to)
        return;
    std::map<int, int> copies;
    CopyTree(*from, *to, &copies);
    for (const auto& [oldId, newId] : copies) {
        const CSceneObject* const old = scene::Find(oldId);
        CSceneObject* const copy = scene::Find(newId);
        // Ids inside the copied tree become those of the copies, others stay. If 7 was copied to
        // 21, a link to 7 leads to 21 in the copy, while a link to 3, outside the tree, still
        // leads to 3.
        const auto translate = [&](int id) {
            const auto inside = copies.find(id);
            return inside == copies.end() ? id : inside->second;
        };
        if (old->kind == ESceneKind::Reference) {
            copy->target = translate(old->target);
            scene::detail::NoteReference(copy->target, copy->id);
        }
        for (const CSceneLink& link : old->links) {
            const CSceneObject* const look = scene::Find(link.look);
            // Links to a look that is gone, transient or a marker are not carried over.
            if (look && !look->IsTransient() && !look->marker)
                AddSceneLink(*copy, translate(link.look), link.name);
        }
        scene::Notify(*copy, ESceneChange::Look);
    }
}

// False when either object is missing; otherwise scene::Move decides.
bool CStoreItem::Move(const CStoreItem& owner, int position) const {
    CSceneObject* const object = scene::Find(m_id);
    CSceneObject* const target = scene::Find(owner.m_id);
    return object && target && scene::Move(*object, *target, position);
}

// Sets the hidden state as well as the excluded flag, which are stored apart. The two access
// objects hold just the id, so their changes land in the scene at once and nothing has to be
// written back.
void CStoreItem::Exclude() const {
    CDisplayState state;
    GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    CNodeFlags flags;
    GetNodeFlags(&flags);
    flags.Add(FLAG_EXCLUDED);
}

void CStoreItem::SetTransient(bool transient) const {
    // Sets the field without notifying, unlike a change of the same field through
    // CNodeFlags::Change.
    if (CSceneObject* const object = scene::Find(m_id))
        object->transient = transient;
}

bool CStoreItem::IsTransient() const {
    return With(m_id, [](CSceneObject& object) { return object.IsTransient(); });
}

CStoreHandle CStoreItem::AddReference(const CStoreItem& owner, const CTextString& name) const {
    CSceneObject* const target = scene::Find(m_id);
    CSceneObject* const place = scene::Find(owner.m_id);
    // An object must not end up inside itself by way of references, so such a request gives an
    // invalid handle and creates nothing.
    if (!target || !place || scene::WouldBeEndless(*place, *target))
        return CStoreHandle();
    CSceneObject& reference = scene::Create(*place, name, ESceneKind::Reference);
    // The target is set before the two calls below, so whoever reacts to the notice finds a
    // complete reference.
    reference.target = m_id;
    scene::detail::NoteReference(m_id, reference.id);
    scene::Notify(reference, ESceneChange::Geometry);
    return CStoreHandle(reference.id);
}

CStoreItem CStoreItem::GetReferenceTarget() const {
    return With(m_id, [](CSceneObject& object) { return CStoreItem(object.target); });
}

// The same look may be linked more than once; each link gets its own id and is removed on its own.
CStoreHandle CStoreItem::AddLink(const CStoreItem& look, const CTextString& name) const {
    CSceneObject* const object = scene::Find(m_id);
    if (!object || !look.IsValid())
        return CStoreHandle();
    // The handle needs the owner too, since a link can be found just in the list of its object.
    return CStoreHandle(AddSceneLink(*object, look.m_id, name), m_id);
}

bool CStoreItem::HasLinkTo(const CStoreItem& look) const {
    return With(m_id, [&](CSceneObject& object) {
        return std::any_of(object.links.begin(), object.links.end(),
                           [&](const CSceneLink& link) { return link.look == look.m_id; });
    });
}

// The mesh goes to a new unnamed child, not to this object; SetMesh is the one that changes the
// object itself.
CStoreItem CStoreItem::AddMesh(CMeshPointer mesh, ESceneKind kind) const {
    return With(m_id, [&](CSceneObject& object) {
        CSceneObject& entity = scene::Create(object, CTextString(), kind);
        entity.mesh = std::move(mesh);
        scene::Notify(entity, ESceneChange::Geometry);
        return CStoreItem(entity.id);
    });
}

void CStoreItem::SetMesh(CMeshPointer mesh) const {
    if (CSceneObject* const object = scene::Find(m_id)) {
        object->mesh = std::move(mesh);
        scene::Notify(*object, ESceneChange::Geometry);
    }
}

CMeshPointer CStoreItem::GetMesh() const {
    return With(m_id, [](CSceneObject& object) { return object.mesh; });
}

CStoreItem CStoreItem::AddSprite(const CVector3& position, std::shared_ptr<CStoreImage> image, float width,
                                 float height) const {
    return With(m_id, [&](CSceneObject& object) {
        // The position, picture and size are filled in before the notice, so that nobody sees a
        // half-made sprite.
        CSceneObject& sprite = scene::Create(object, CTextString(), ESceneKind::Sprite);
        CSceneObject::CMore& more = sprite.GetMore();
        more.position = position;
        more.image = std::move(image);
        more.spriteSize[0] = width;
        more.spriteSize[1] = height;
        scene::Notify(sprite, ESceneChange::Geometry);
        return CStoreItem(sprite.id);
    });
}

std::shared_ptr<CStoreImage> CStoreItem::GetImage() const {
    return With(m_id, [](CSceneObject& object) { return object.more ? object.more->image : nullptr; });
}

// There is no comparison with the old picture, so passing the same one again still notifies. That
// makes it usable after its pixels were changed in place.
void CStoreItem::SetImage(std::shared_ptr<CStoreImage> image) const {
    if (CSceneObject* const object = scene::Find(m_id)) {
        object->GetMore().image = std::move(image);
        scene::Notify(*object, ESceneChange::Look);
    }
}

CStoreItem CStoreItem::AddLight(const CSceneLight& light) const {
    return With(m_id, [&](CSceneObject& object) {
        CSceneObject& made = scene::Create(object, CTextString(), ESceneKind::Light);
        made.GetMore().light = std::make_unique<CSceneLight>(light);
        scene::Notify(made, ESceneChange::Look);
        return CStoreItem(made.id);
    });
}

// Numbers have no store of their own: the value becomes text and is read back through the
// attributes like any other.
void CStoreItem::SetInt(const CTextString& key, int value) const {
    CAttributeSet attributes;
    GetAttributes(&attributes);
    attributes.SetValue(key, CIntText(value));
}

// For a missing object out is left untouched. For an existing one it is filled in any case, and
// false then means that the box is empty.
bool CStoreItem::GetBox(CBox3* out) const {
    return With(m_id, [&](CSceneObject& object) {
        *out = scene::GetBox(object);
        return !out->IsEmpty();
    });
}

// The access getters hand over the id without checking it. A missing object shows up later, when
// the access object looks it up.
void CStoreItem::GetAttributes(CAttributeSet* out) const { out->m_id = m_id; }
void CStoreItem::GetTaggedRegistry(CTaggedRegistry* out) const { out->m_id = m_id; }
void CStoreItem::GetDisplayState(CDisplayState* out) const { out->m_id = m_id; }
void CStoreItem::GetNodeFlags(CNodeFlags* out) const { out->m_id = m_id; }
void CStoreItem::GetStyle(CNodeStyle* out) const { out->m_id = m_id; }
void CStoreItem::GetLayer(CNodeLayer* out) const { out->m_id = m_id; }
void CStoreItem::GetLabel(CNodeLabel* out) const { out->m_id = m_id; }
void CStoreItem::GetNames(CNodeNames* out) const { out->m_id = m_id; }
void CStoreItem::GetOptions(CNodeOptions* out) const { out->m_id = m_id; }
void CStoreItem::GetTransform(CNodeTransform* out) const { out->m_id = m_id; }
void CStoreItem::GetCameraAccess(CCameraAccess* out) const { out->m_id = m_id; }
void CStoreItem::GetPointLists(CPointListAccess* out) const { out->m_id = m_id; }

// --- CStoreHandle ---

bool CStoreHandle::IsValid() const {
    // An owner of -1 marks a handle to an object; any other value marks a link, which is valid as
    // long as the list of that owner still holds its id.
    if (m_linkOwner == -1)
        return scene::Find(m_id) != nullptr;
    return With(m_linkOwner, [&](CSceneObject& object) {
        return std::any_of(object.links.begin(), object.links.end(), [&](const CSceneLink& link) { return link.id == m_id; });
    });
}

// Removes the object or the link, whichever the handle stands for. The handle is reset even when
// there was nothing left to remove, but copies of it keep their old ids.
void CStoreHandle::Delete() {
    if (m_linkOwner == -1) {
        CStoreItem(m_id).Delete();
    } else if (CSceneObject* const object = scene::Find(m_linkOwner)) {
        const auto found = std::find_if(object->links.begin(), object->links.end(),
                                        [&](const CSceneLink& link) { return link.id == m_id; });
        if (found != object->links.end()) {
            // Must come before the erase, which makes found unusable.
            scene::detail::NoteLink(found->look, object->id, false);
            object->links.erase(found);
            scene::Notify(*object, ESceneChange::Look);
        }
    }
    m_id = m_linkOwner = -1;
}

// --- CAttributeSet ---

bool CAttributeSet::GetValue(const CTextString& key, CTextString* out) const {
    // Out is written just on success, so a caller may put a default in it beforehand.
    const CSceneObject* const object = Get();
    if (!object || !object->more)
        return false;
    const auto found = object->more->texts.find(key);
    if (found == object->more->texts.end())
        return false;
    *out = found->second;
    return true;
}

// An absent key and an empty text look the same here; GetValue and Has tell them apart.
CTextString CAttributeSet::GetText(const CTextString& key) const {
    CTextString text;
    GetValue(key, &text);
    return text;
}

void CAttributeSet::SetValue(const CTextString& key, const CTextString& text) {
    CSceneObject* const object = Get();
    if (!object)
        return;
    // For a known key try_emplace changes nothing, so the old text can still be compared below. A
    // new key counts as a change even when its text is empty.
    const auto [place, isNew] = object->GetMore().texts.try_emplace(key, text);
    if (!isNew && place->second == text)
        return;
    place->second = text;
    scene::Notify(*object, ESceneChange::Text);
}

bool CAttributeSet::Has(const CTextString& key) const {
    const CSceneObject* const object = Get();
    return object && object->more && object->more->texts.count(key) > 0;
}

void CAttributeSet::Remove(const CTextString& key) {
    CSceneObject* const object = Get();
    if (object && object->more && object->more->texts.erase(key))
        scene::Notify(*object, ESceneChange::Text);
}

// The keys are copied, so a caller can remove attributes while going through the result.
std::vector<CTextString> CAttributeSet::GetKeys() const {
    std::vector<CTextString> keys;
    if (const CSceneObject* const object = Get(); object && object->more)
        for (const auto& [key, text] : object->more->texts)
            keys.push_back(key);
    return keys;
}

// --- CTaggedRegistry ---

void CTaggedRegistry::Set(uint32_t tag, intptr_t value) {
    // The base class is named because the Get with a tag hides the one that finds the object. Tags
    // are stored without a notice.
    if (CSceneObject* const object = CItemAccess::Get())
        object->GetMore().tags[tag] = value;
}

// Drops the number and nothing more; if it stands for something that must be released, that is up
// to the caller.
void CTaggedRegistry::Remove(uint32_t tag) {
    if (CSceneObject* const object = CItemAccess::Get(); object && object->more)
        object->more->tags.erase(tag);
}

// A result of 0 can mean a missing object, a missing tag or a stored 0.
intptr_t CTaggedRegistry::Get(uint32_t tag) const {
    const CSceneObject* const object = CItemAccess::Get();
    if (!object || !object->more)
        return 0;
    const auto found = object->more->tags.find(tag);
    return found == object->more->tags.end() ? 0 : found->second;
}

// --- CDisplayState ---

void CDisplayState::Set(const CTextString& state) {
    CSceneObject* const object = CItemAccess::Get();
    if (!object)
        return;
    // The comparison is made on the text, so the two known states and any other text are treated
    // alike.
    CTextString before;
    Get(&before);
    if (before == state)
        return;
    // The two known states have enum values. Any other text becomes None here and is kept as text
    // in the extra part.
    object->state = state == STATE_HIDDEN ? ESceneState::Hidden : state == STATE_SHOWN ? ESceneState::Shown : ESceneState::None;
    // Avoids making the extra part for an object that needs no text. If it exists, the text is
    // emptied for a known state, so an old one cannot come back: after "x", then hidden, then an
    // empty text, Get finds nothing.
    if (object->more || (object->state == ESceneState::None && !state.IsEmpty()))
        object->GetMore().state = object->state == ESceneState::None ? state : CTextString();
    scene::Notify(*object, ESceneChange::Look);
}

// False stands for no state as well as for no object; out is emptied in the first case and
// untouched in the second.
bool CDisplayState::Get(CTextString* out) const {
    const CSceneObject* const object = CItemAccess::Get();
    if (!object)
        return false;
    *out = object->state == ESceneState::Hidden  ? CTextString(STATE_HIDDEN)
           : object->state == ESceneState::Shown ? CTextString(STATE_SHOWN)
           : object->more                        ? object->more->state
                                                 : CTextString();
    return !out->IsEmpty();
}

// --- CNodeFlags ---

namespace {
// Four flags have a field of their own in the object. Null means that the flag belongs in the set
// of the extra part, so Has and Change must both ask here first.
bool* GetFlagPlace(CSceneObject& object, const CTextString& flag) {
    return flag == FLAG_EXCLUDED    ? &object.excluded
           : flag == FLAG_MARKER    ? &object.marker
           : flag == FLAG_NO_HIT    ? &object.noHit
           : flag == FLAG_TRANSIENT ? &object.transient
                                    : nullptr;
}
}  // namespace

bool CNodeFlags::Has(const CTextString& flag) const {
    CSceneObject* const object = Get();
    if (!object)
        return false;
    const bool* const place = GetFlagPlace(*object, flag);
    return place ? *place : object->more && object->more->flags.count(flag) > 0;
}

void CNodeFlags::Change(const CTextString& flag, bool on) {
    CSceneObject* const object = Get();
    // Besides avoiding needless notices, this guards the erase below: a flag that is on and has no
    // field must be in the set, so the extra part exists there.
    if (!object || Has(flag) == on)
        return;
    if (bool* const place = GetFlagPlace(*object, flag))
        *place = on;
    else if (on)
        object->GetMore().flags.insert(flag);
    else
        object->more->flags.erase(flag);
    scene::Notify(*object, ESceneChange::Look);
}

// Makes the flags match the list. Flags that are in both are not taken off in between. GetAll
// returns a copy, so removing during the loop does not disturb it.
void CNodeFlags::Assign(const std::vector<CTextString>& flags) {
    for (const CTextString& flag : GetAll())
        if (std::find(flags.begin(), flags.end(), flag) == flags.end())
            Remove(flag);
    for (const CTextString& flag : flags)
        Add(flag);
}

std::vector<CTextString> CNodeFlags::GetAll() const {
    std::vector<CTextString> flags;
    // The flags with fields are not in the set and have to be asked for one by one. A flag added
    // to GetFlagPlace must be added here as well, or GetAll and Assign miss it.
    for (const char* known : {FLAG_EXCLUDED, FLAG_MARKER, FLAG_NO_HIT, FLAG_TRANSIENT})
        if (Has(known))
            flags.emplace_back(known);
    if (const CSceneObject* const object = Get(); object && object->more)
        flags.insert(flags.end(), object->more->flags.begin(), object->more->flags.end());
    return flags;
}

// --- CNodeStyle ---

namespace {
// All style changes made through CNodeStyle end here. A style with nothing given is stored as no
// style at all, so an object without one already equals an empty style and gets no notice.
void ChangeStyle(CSceneObject& object, const CSceneStyle& style) {
    if (object.style ? *object.style == style : style.given == 0)
        return;
    object.style = style.given ? std::make_unique<CSceneStyle>(style) : nullptr;
    scene::Notify(object, ESceneChange::Look);
}
}  // namespace

// Replaces the whole style by a text of the form name=value;name=value. Values that the text does
// not mention are dropped, in contrast to SetValue.
bool CNodeStyle::Set(const CTextString& text) {
    CSceneObject* const object = Get();
    std::vector<CTextString> parts;
    SplitText(text, ";", &parts);
    CSceneStyle style;
    for (const CTextString& part : parts) {
        const int cut = part.Find("=");
        // The new style is built apart from the object, so one bad part leaves the old style
        // whole. The cut is at the first equals sign: a=b=c gives the name a and the value b=c.
        if (cut < 0 || !style.SetValue(part.Left(cut), part.Mid(cut + 1)))
            return false;
    }
    if (object)
        ChangeStyle(*object, style);
    return object != nullptr;
}

bool CNodeStyle::SetValue(const CTextString& name, const CTextString& value) {
    CSceneObject* const object = Get();
    // Works on a copy, so that a refused value changes nothing and ChangeStyle can compare old
    // with new.
    CSceneStyle style = object && object->style ? *object->style : CSceneStyle();
    if (!object || !style.SetValue(name, value))
        return false;
    ChangeStyle(*object, style);
    return true;
}

bool CNodeStyle::GetValue(const CTextString& name, CTextString* out) const {
    const CSceneObject* const object = Get();
    return object && object->style && object->style->GetValue(name, out);
}

void CNodeStyle::SetColour(float red, float green, float blue) {
    SetValue(STYLE_COLOUR, CVector3(red, green, blue).ToText());
}

// Builds a new style from all values but the named one. When nothing is left, ChangeStyle removes
// the style altogether.
void CNodeStyle::RemoveValue(const CTextString& name) {
    CSceneObject* const object = Get();
    if (!object || !object->style)
        return;
    CSceneStyle rest, one;
    // Names missing from this list would be lost whenever any value is removed, so a new kind of
    // style value has to be added here too.
    for (const char* other : {STYLE_COLOUR, STYLE_LINE_COLOUR, STYLE_TRANSPARENCY, STYLE_LINE_WIDTH, STYLE_LINE_PATTERN,
                              STYLE_EDGES, STYLE_IMAGE}) {
        CTextString value;
        if (name != other && object->style->GetValue(other, &value))
            rest.SetValue(other, value);
    }
    ChangeStyle(*object, rest);
}

void CNodeStyle::Clear() {
    if (CSceneObject* const object = Get())
        ChangeStyle(*object, CSceneStyle());
}

// --- CNodeLayer ---

namespace {
// The place in the list is the number of the ESceneLayer value, so both must keep the same order.
// The empty text at 0 stands for no special layer.
constexpr const char* kLayers[] = {"", LAYER_BACK, LAYER_MODEL, LAYER_MARKER, LAYER_OVER};
}

// An unknown name matches no entry and leaves the layer as it was; an empty text sets it back to
// entry 0.
void CNodeLayer::Set(const CTextString& layer) {
    CSceneObject* const object = CItemAccess::Get();
    if (!object)
        return;
    for (int i = 0; i < 5; ++i)
        if (layer == kLayers[i] && object->layer != static_cast<ESceneLayer>(i)) {
            object->layer = static_cast<ESceneLayer>(i);
            scene::Notify(*object, ESceneChange::Look);
        }
}

CTextString CNodeLayer::Get() const {
    const CSceneObject* const object = CItemAccess::Get();
    return object ? kLayers[static_cast<int>(object->layer)] : "";
}

// --- CNodeLabel, CNodeNames, CNodeOptions ---

void CNodeLabel::Set(const CTextString& label) {
    CSceneObject* const object = CItemAccess::Get();
    // An object without a label counts as having an empty one, so setting an empty label there
    // does not create the extra part.
    if (!object || Get() == label)
        return;
    object->GetMore().label = label;
    scene::Notify(*object, ESceneChange::Text);
}

CTextString CNodeLabel::Get() const {
    const CSceneObject* const object = CItemAccess::Get();
    return object && object->more ? object->more->label : CTextString();
}

bool CNodeNames::Has(const CTextString& name) const {
    const CSceneObject* const object = Get();
    return object && object->more && object->more->names.contains(name);
}

void CNodeNames::Change(const CTextString& name, bool on) {
    CSceneObject* const object = Get();
    // As with the flags, a name to be removed is known to be present after this test, so the erase
    // below can rely on the extra part.
    if (!object || Has(name) == on)
        return;
    if (on)
        object->GetMore().names.insert(name);
    else
        object->more->names.erase(name);
    scene::Notify(*object, ESceneChange::Look);
}

// Takes an option written as key(values). False means a wrong form or no object; an option that is
// already set the same way still gives true.
bool CNodeOptions::Set(const CTextString& option) {
    CSceneObject* const object = CItemAccess::Get();
    const int open = option.Find(L'(');
    // An opening bracket at 0 would mean an empty key, and -1 means none was found. An empty text
    // stops at that test, before its last character is read.
    if (!object || open <= 0 || option.GetAt(option.GetLength() - 1) != L')')
        return false;
    // For grid(2,3) the bracket is at 4 and the length is 9, so the values are the 9 - 4 - 2 = 3
    // characters from 5 on: 2,3. Further brackets inside belong to the values.
    const CTextString key = option.Left(open), values = option.Mid(open + 1, option.GetLength() - open - 2);
    // Asking for the key creates it with an empty text, so a new key with no values cannot be told
    // from an old one. Empty values therefore notify each time.
    if (CTextString& kept = object->GetMore().options[key]; kept != values || values.IsEmpty()) {
        kept = values;
        scene::Notify(*object, ESceneChange::Look);
    }
    return true;
}

CTextString CNodeOptions::Get(const CTextString& key) const {
    const CSceneObject* const object = CItemAccess::Get();
    if (!object || !object->more)
        return {};
    const auto found = object->more->options.find(key);
    return found == object->more->options.end() ? CTextString() : found->second;
}

void CNodeOptions::Remove(const CTextString& key) {
    CSceneObject* const object = CItemAccess::Get();
    if (object && object->more && object->more->options.erase(key))
        scene::Notify(*object, ESceneChange::Look);
}

// --- CNodeTransform ---

CMatrix4 CNodeTransform::GetMatrix() const {
    // An object without a matrix gives the default one; IsSet tells whether there is one.
    const CSceneObject* const object = Get();
    return object && object->matrix ? *object->matrix : CMatrix4();
}

// True means that the matrix holds afterwards, even if nothing had to change. A matrix that is not
// usable is refused and the old one stays.
bool CNodeTransform::SetMatrix(const CMatrix4& matrix) {
    CSceneObject* const object = Get();
    if (!object || !matrix.IsUsable())
        return false;
    // Without a matrix the identity needs no storage. Over an existing matrix it is stored like
    // any other, so IsSet stays true until Reset.
    if (object->matrix ? *object->matrix == matrix : matrix.IsIdentity())
        return true;
    if (object->matrix)
        *object->matrix = matrix;
    else
        object->matrix = std::make_unique<CMatrix4>(matrix);
    scene::Notify(*object, ESceneChange::Placement);
    return true;
}

bool CNodeTransform::IsSet() const {
    const CSceneObject* const object = Get();
    return object && object->matrix;
}

void CNodeTransform::Reset() {
    CSceneObject* const object = Get();
    if (!object || !object->matrix)
        return;
    object->matrix.reset();
    scene::Notify(*object, ESceneChange::Placement);
}

void CNodeTransform::Rotate(const CVector3& axis, float degrees) {
    // Turns degrees into radians, so 90 becomes about 1.5708. The rotation is added to the present
    // matrix as the right-hand factor; the order matters, since matrix products cannot be swapped.
    SetMatrix(GetMatrix() * CMatrix4::FromRotation(axis, degrees * 3.14159265f / 180));
}

// --- CCameraAccess ---

void CCameraAccess::Set(const CViewCamera& camera) {
    // An invalid camera is ignored and the old one stays; Clear is the way to remove it.
    CSceneObject* const object = Get();
    if (!object || !camera.IsValid())
        return;
    auto& place = object->GetMore().camera;
    if (place && *place == camera)
        return;
    place = std::make_unique<CViewCamera>(camera);
    scene::Notify(*object, ESceneChange::Camera);
}

bool CCameraAccess::GetCamera(CViewCamera* out) const {
    const CSceneObject* const object = Get();
    if (!object || !object->more || !object->more->camera)
        return false;
    *out = *object->more->camera;
    return true;
}

void CCameraAccess::Clear() {
    CSceneObject* const object = Get();
    if (object && object->more && object->more->camera) {
        object->more->camera.reset();
        scene::Notify(*object, ESceneChange::Camera);
    }
}

void CCameraAccess::SetRect(float left, float right, float bottom, float top) {
    CSceneObject* const object = Get();
    const float rect[4] = {left, right, bottom, top};
    // The sides are compared in this negated form so that a value that is not a number is refused
    // too, along with empty or reversed rectangles. GetMore in the last test also makes the extra
    // part, which the copy below relies on.
    if (!object || !(left < right && bottom < top) || std::equal(rect, rect + 4, object->GetMore().viewport))
        return;
    std::copy(rect, rect + 4, object->more->viewport);
    scene::Notify(*object, ESceneChange::Camera);
}

// --- CPointListAccess ---

int CPointListAccess::GetCount() const {
    // A missing object or extra part counts as 0 lists. The methods below rely on this: once an
    // index has passed the range test, both exist and are used without a further check.
    const CSceneObject* const object = CItemAccess::Get();
    return object && object->more ? static_cast<int>(object->more->pointLists.size()) : 0;
}

// The name may be null when it is not wanted; points must be given. Neither is written when the
// index is out of range.
bool CPointListAccess::Get(int index, CTextString* name, std::vector<CVector3>* points) const {
    if (index < 0 || index >= GetCount())
        return false;
    const auto& list = CItemAccess::Get()->more->pointLists[static_cast<size_t>(index)];
    if (name)
        *name = list.first;
    *points = list.second;
    return true;
}

// Replaces the points and keeps the name of the list. It cannot add a list; an index equal to the
// count is ignored.
void CPointListAccess::Set(int index, const std::vector<CVector3>& points) {
    if (index < 0 || index >= GetCount())
        return;
    CSceneObject& object = *CItemAccess::Get();
    object.more->pointLists[static_cast<size_t>(index)].second = points;
    scene::Notify(object, ESceneChange::Geometry);
}

void CPointListAccess::Add(const CTextString& name, const std::vector<CVector3>& points) {
    if (CSceneObject* const object = CItemAccess::Get()) {
        // The new list goes to the end, so the indices of the others do not change.
        object->GetMore().pointLists.emplace_back(name, points);
        scene::Notify(*object, ESceneChange::Geometry);
    }
}

void CPointListAccess::Clear() {
    // A count above 0 also proves that the object and its extra part exist, and an already empty
    // set causes no notice.
    if (GetCount() == 0)
        return;
    CSceneObject& object = *CItemAccess::Get();
    object.more->pointLists.clear();
    scene::Notify(object, ESceneChange::Geometry);
}
