/*
 * Keeps the objects of the scene in a table by id and as a tree by owner and children. Create,
 * Delete and Move change the tree, keep the name index of large owners in step and tell the
 * watchers of the calling thread through Notify. Two shared sets remember who refers or links to
 * an object, so Delete can find those users wherever they are; they hold ids, which are looked up
 * again before use. Styles, paths and boxes are worked out on request.
 */
#include "libs/store/Scene.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <stdexcept>

#include "platform/kernel/Format.h"
#include "platform/kernel/Utf8.h"

namespace {

constexpr size_t kManyChildren = 24;  // from then on names are looked up in an index
constexpr int kDeepest = 200;         // levels, also through references

// Ids count up and are never given out again. Blocks stay, so a look-up needs no lock.
class CObjectTable {
public:
    CSceneObject* Find(int id) const {
        if (id <= 0 || id >= kBlocks * kBlock)
            return nullptr;
        // Id 5000 lies in block 5000 / 4096 = 1 at place 904. A block that was not needed yet is
        // null.
        const CBlock* const block = m_blocks[id / kBlock].load(std::memory_order_acquire);
        return block ? block->objects[id % kBlock].load(std::memory_order_acquire) : nullptr;
    }
    CSceneObject* Add() {
        const int id = ++m_last;
        if (id >= kBlocks * kBlock)
            throw std::length_error("The scene has no more ids");
        std::atomic<CBlock*>& block = m_blocks[id / kBlock];
        if (!block.load(std::memory_order_acquire)) {
            const std::lock_guard lock(m_lock);
            // Asked again under the lock: another thread may have made the block since the first
            // look, and a second one would lose the objects in it.
            if (!block.load(std::memory_order_acquire))
                block.store(new CBlock, std::memory_order_release);
        }
        auto* const object = new CSceneObject;
        object->id = id;
        // The id is set before this store, so whoever finds the object in the table also sees its
        // id.
        block.load()->objects[id % kBlock].store(object, std::memory_order_release);
        ++m_count;
        return object;
    }
    void Remove(CSceneObject* object) {
        // The place is emptied before the object goes, so a later Find answers null. A pointer
        // fetched earlier is not protected by this.
        m_blocks[object->id / kBlock].load()->objects[object->id % kBlock].store(nullptr, std::memory_order_release);
        --m_count;
        delete object;
    }
    int GetCount() const { return m_count; }

private:
    static constexpr int kBlock = 4096, kBlocks = 65536;
    struct CBlock {
        std::atomic<CSceneObject*> objects[kBlock] = {};
    };
    std::atomic<CBlock*> m_blocks[kBlocks] = {};
    std::atomic<int> m_last{0}, m_count{0};
    std::mutex m_lock;
};

CObjectTable& GetTable() {
    // Never deleted, so it still exists while static objects are destroyed at the end of the
    // process.
    static auto* const table = new CObjectTable;
    return *table;
}

thread_local std::vector<CSceneWatcher*> watchers;

// Who shows an object by a reference, or takes its looks by a link.
struct CUsers {
    std::mutex lock;
    // A multiset, as one user may have several links to the same look; each of them has an entry
    // of its own.
    std::multiset<std::pair<int, int>> users;  // target, user

    void Add(int target, int user) {
        const std::lock_guard guard(lock);
        users.emplace(target, user);
    }
    // Thousands may use one target, and all let go of it at once.
    void Remove(int target, int user) {
        const std::lock_guard guard(lock);
        // Erasing by value would drop all equal entries, so just the one that was found goes.
        const auto found = users.find({target, user});
        if (found != users.end())
            users.erase(found);
    }
    std::vector<int> Get(int target) {
        const std::lock_guard guard(lock);
        std::vector<int> result;
        // Ids begin at 1, so {target, 0} sorts before the first user of the target. The result is
        // a copy, which lets callers change the set while they go through it.
        for (auto at = users.lower_bound({target, 0}); at != users.end() && at->first == target; ++at)
            result.push_back(at->second);
        return result;
    }
};

// One lock guards the top of the tree, where several viewer threads add and remove.
std::recursive_mutex& GetTopLock() {
    // Recursive, since Delete calls itself for references and may meet another child of the root
    // while it holds the lock.
    static auto* const lock = new std::recursive_mutex;
    return *lock;
}

CTextString MakeNameFit(const CSceneObject& owner, const CTextString& wanted) {
    std::wstring name = wanted.GetString();
    // FindPath gives both characters a meaning: "/" at the start means the root, "*" an object by
    // its id. So "a/b" becomes "a-b" and, where that is taken, "a-b_1", then "a-b_2".
    std::replace(name.begin(), name.end(), L'/', L'-');
    std::replace(name.begin(), name.end(), L'*', L'-');
    if (name.empty() || !scene::FindChild(const_cast<CSceneObject&>(owner), name))
        return name;
    for (int i = 1;; ++i) {
        const std::wstring numbered = name + L"_" + std::to_wstring(i);
        if (!scene::FindChild(const_cast<CSceneObject&>(owner), numbered))
            return numbered;
    }
}

void IndexChild(CSceneObject& owner, CSceneObject* child) {
    // Call it when the child is already among the children: the index is built from that list, and
    // a child added later would be missing from it. The index appears with the 24th child and
    // stays when the number falls again.
    if (child->name.IsEmpty())
        return;
    if (owner.childIndex) {
        owner.childIndex->emplace(child->name.GetString(), child);
    } else if (owner.children.size() >= kManyChildren) {
        owner.childIndex = std::make_unique<std::unordered_map<std::wstring, CSceneObject*>>();
        for (CSceneObject* each : owner.children)
            if (!each->name.IsEmpty())
                owner.childIndex->emplace(each->name.GetString(), each);
    }
}

void Detach(CSceneObject& object) {
    CSceneObject& owner = *object.owner;
    // The index entry is found by the name, so this must run before the object is renamed. The
    // owner pointer stays as it was; the caller replaces it or deletes the object.
    if (owner.childIndex && !object.name.IsEmpty())
        owner.childIndex->erase(object.name.GetString());
    // Deleting all of many children goes from the end.
    auto& children = owner.children;
    if (children.back() == &object)
        children.pop_back();
    else
        children.erase(std::find(children.begin(), children.end(), &object));
}

CUsers& GetReferences() {
    static auto* const users = new CUsers;
    return *users;
}

CUsers& GetLinks() {
    static auto* const users = new CUsers;
    return *users;
}

void DeleteTree(CSceneObject& top) {
    // Without recursion: documents may be deep.
    std::vector<CSceneObject*> all{&top};
    // The list grows while it is walked, so an owner comes before its children. Going backwards
    // below then deletes children before their owner.
    for (size_t i = 0; i < all.size(); ++i)
        all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
    for (auto at = all.rbegin(); at != all.rend(); ++at) {
        CSceneObject* const object = *at;
        for (const CSceneLink& link : object->links)
            GetLinks().Remove(link.look, object->id);
        if (object->target != -1)
            GetReferences().Remove(object->target, object->id);
        for (const int user : GetLinks().Get(object->id))
            if (CSceneObject* const other = scene::Find(user)) {
                // A user with two links to this look is listed twice. The first round erases both
                // links, the second finds none left but takes the second entry out of the set.
                std::erase_if(other->links, [&](const CSceneLink& link) { return link.look == object->id; });
                GetLinks().Remove(object->id, user);
                scene::Notify(*other, ESceneChange::Look);
            }
        GetTable().Remove(object);
    }
}

}  // namespace

// --- CSceneStyle ---

void CSceneStyle::Apply(const CSceneStyle& other) {
    // Values that the other does not give stay, so of several styles applied in turn the last one
    // that gives a value wins.
    if (other.given & Colour)
        std::copy(other.colour, other.colour + 3, colour);
    if (other.given & LineColour)
        std::copy(other.lineColour, other.lineColour + 3, lineColour);
    if (other.given & Transparency)
        transparency = other.transparency;
    if (other.given & LineWidth)
        lineWidth = other.lineWidth;
    if (other.given & LinePattern)
        linePattern = other.linePattern;
    if (other.given & Edges)
        edges = other.edges;
    if (other.given & Image)
        image = other.image;
    given |= other.given;
}

bool CSceneStyle::SetValue(const CTextString& name, const CTextString& value) {
    CVector3 triple;
    double number;
    // Both readings are tried before the name is known; triple and number may be used only after
    // their flag was asked.
    const bool isTriple = CVector3::FromText(value, &triple);
    const bool isNumber = TextToNumber(value.GetString(), &number);
    if (name == STYLE_COLOUR || name == STYLE_LINE_COLOUR) {
        if (!isTriple)
            return false;
        float* const target = name == STYLE_COLOUR ? colour : lineColour;
        // Values out of range are accepted and clamped: (1.5, 0, -1) is kept as (1, 0, 0).
        target[0] = std::clamp(triple.x, 0.0f, 1.0f);
        target[1] = std::clamp(triple.y, 0.0f, 1.0f);
        target[2] = std::clamp(triple.z, 0.0f, 1.0f);
        given |= name == STYLE_COLOUR ? Colour : LineColour;
        return true;
    }
    if (name == STYLE_IMAGE) {
        image = value;
        given |= Image;
        return true;
    }
    if (!isNumber)
        return false;
    if (name == STYLE_TRANSPARENCY) {
        transparency = std::clamp(static_cast<float>(number), 0.0f, 1.0f);
        given |= Transparency;
    } else if (name == STYLE_LINE_WIDTH) {
        lineWidth = std::clamp(static_cast<float>(number), 0.1f, 100.0f);
        given |= LineWidth;
    } else if (name == STYLE_LINE_PATTERN) {
        // Clamped before the cast, because a double that does not fit the type has no defined
        // result. 70000 becomes 65535.
        linePattern = static_cast<uint16_t>(std::clamp(number, 0.0, 65535.0));
        given |= LinePattern;
    } else if (name == STYLE_EDGES) {
        edges = number != 0;
        given |= Edges;
    } else {
        return false;
    }
    return true;
}

bool CSceneStyle::GetValue(const CTextString& name, CTextString* value) const {
    const auto triple = [](const float* c) { return CVector3(c[0], c[1], c[2]).ToText(); };
    const auto number = [](float v) { return CTextString(NumberToText(v).c_str()); };
    const auto answer = [&](uint32_t bit, const CTextString& text) {
        // A value that is not given leaves the caller's text as it is and answers false, so a
        // default is never reported as if it were set.
        if (given & bit)
            *value = text;
        return (given & bit) != 0;
    };
    if (name == STYLE_COLOUR)
        return answer(Colour, triple(colour));
    if (name == STYLE_LINE_COLOUR)
        return answer(LineColour, triple(lineColour));
    if (name == STYLE_TRANSPARENCY)
        return answer(Transparency, number(transparency));
    if (name == STYLE_LINE_WIDTH)
        return answer(LineWidth, number(lineWidth));
    if (name == STYLE_LINE_PATTERN)
        return answer(LinePattern, number(linePattern));
    if (name == STYLE_EDGES)
        return answer(Edges, edges ? VALUE_TRUE : VALUE_FALSE);
    return name == STYLE_IMAGE && answer(Image, image);
}

bool CViewCamera::IsPerspective() const {
    return projection == PROJECTION_PERSPECTIVE;
}

// --- The tree ---

namespace scene {

CSceneObject* Find(int id) {
    return GetTable().Find(id);
}

CSceneObject& GetRoot() {
    // Taken straight from the table, so no watcher hears of it. It is the one object without an
    // owner, by which Create, Delete and Move recognise it.
    static CSceneObject* const root = GetTable().Add();
    return *root;
}

CSceneObject* FindChild(CSceneObject& owner, const CTextString& name) {
    if (name.IsEmpty())
        return nullptr;
    if (owner.childIndex) {
        const auto found = owner.childIndex->find(name.GetString());
        return found == owner.childIndex->end() ? nullptr : found->second;
    }
    for (CSceneObject* child : owner.children)
        if (child->name == name)
            return child;
    return nullptr;
}

CSceneObject* FindPath(CSceneObject& from, const CTextString& path) {
    std::vector<CTextString> parts;
    SplitText(path, SEP_PATH, &parts);
    CSceneObject* at = path.GetAt(0) == L'/' ? &GetRoot() : &from;
    for (const CTextString& part : parts) {
        if (part.GetAt(0) == L'*') {
            // The form that GetPath writes for objects without a name. "*17" counts only when
            // object 17 is a direct child of the place reached so far; an id from elsewhere in the
            // tree ends the search with null.
            CSceneObject* const unnamed = Find(part.Mid(1).ToInt());
            at = unnamed && unnamed->owner == at ? unnamed : nullptr;
        } else {
            at = FindChild(*at, part);
        }
        if (!at)
            return nullptr;
    }
    return at;
}

CSceneObject& Create(CSceneObject& owner, const CTextString& name, ESceneKind kind) {
    std::unique_lock<std::recursive_mutex> lock(GetTopLock(), std::defer_lock);
    // Only the root has no owner, so the lock is taken just for its direct children; deeper
    // changes are left to the document's own thread.
    if (!owner.owner)
        lock.lock();
    CSceneObject* const object = GetTable().Add();
    object->kind = kind;
    object->owner = &owner;
    object->name = MakeNameFit(owner, name);
    // Only an unnamed Item is marked. Unnamed triangles or lines are transient only through an
    // owner above them.
    object->transient = name.IsEmpty() && kind == ESceneKind::Item;
    owner.children.push_back(object);
    IndexChild(owner, object);
    Notify(*object, ESceneChange::Added);
    return *object;
}

void Delete(CSceneObject& object) {
    if (!object.owner)
        return;
    std::unique_lock<std::recursive_mutex> lock(GetTopLock(), std::defer_lock);
    if (!object.owner->owner)
        lock.lock();
    // References to anything below go first; they may lie anywhere.
    std::vector<CSceneObject*> all{&object};
    for (size_t i = 0; i < all.size(); ++i)
        all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
    // Ids and not pointers, because deleting one reference may take others of the list with it.
    // Each is looked up again below, and those inside the object are left to DeleteTree.
    std::vector<int> references;
    for (const CSceneObject* each : all)
        for (const int user : GetReferences().Get(each->id))
            references.push_back(user);
    for (const int user : references) {
        CSceneObject* const reference = Find(user);
        if (reference && reference != &object && !reference->IsBelow(object))
            Delete(*reference);
    }
    // Told while the object still hangs in the tree, so watchers can follow its owner and path.
    // Objects below it get no Removed of their own.
    Notify(object, ESceneChange::Removed);
    Detach(object);
    DeleteTree(object);
}

bool Move(CSceneObject& object, CSceneObject& owner, int position) {
    // The root has no place to leave, and an object put below itself would cut its branch off in a
    // ring.
    if (!object.owner || &object == &owner || owner.IsBelow(object))
        return false;
    // Watchers are told twice, here with the old owner and at the end with the new one.
    Notify(object, ESceneChange::Moved);
    const CSceneObject& old = *object.owner;
    // Back out of a wrapper: to where that stands.
    if (position < 0 && object.wrapped && old.owner == &owner)
        position = static_cast<int>(std::find(owner.children.begin(), owner.children.end(), &old) - owner.children.begin());
    const bool intoWrapper = owner.IsWrapper() && owner.owner == &old;
    // The mark is set on the way from an owner down into a wrapper directly below it, and kept on
    // the way up from there into a wrapper around it. Any other move clears it. IsTransient walks
    // up the owners, so it has to be asked before Detach.
    object.wrapped = (intoWrapper && !object.IsTransient()) || (object.wrapped && owner.IsWrapper() && old.owner == &owner);
    // Detached before the name is fitted; otherwise an object moved within one owner would collide
    // with itself and get a counter.
    Detach(object);
    object.name = MakeNameFit(owner, object.name);
    object.owner = &owner;
    const auto count = static_cast<int>(owner.children.size());
    // The position counts without the object itself: moving a within a, b, c to 2 gives b, c, a. A
    // position out of range means the end.
    owner.children.insert(owner.children.begin() + (position < 0 || position > count ? count : position), &object);
    IndexChild(owner, &object);
    Notify(object, ESceneChange::Moved);
    return true;
}

bool WouldBeEndless(const CSceneObject& owner, const CSceneObject& target) {
    // Down from the target, also through references; each object is looked at once.
    std::set<int> seen;
    std::vector<const CSceneObject*> open{&target};
    while (!open.empty()) {
        const CSceneObject* const at = open.back();
        open.pop_back();
        // Skips targets that are gone and ends rings, as each id is opened once.
        if (!at || !seen.insert(at->id).second)
            continue;
        // If the owner lies in what would be shown, so does the new reference. Showing A below A/B
        // is endless, as B is below A.
        if (at == &owner || owner.IsBelow(*at))
            return true;
        if (at->kind == ESceneKind::Reference)
            open.push_back(Find(at->target));
        open.insert(open.end(), at->children.begin(), at->children.end());
    }
    return false;
}

CTextString GetPath(const CSceneObject& object) {
    std::wstring path;
    for (const CSceneObject* at = &object; at->owner; at = at->owner)
        path = L"/" + (at->name.IsEmpty() ? L"*" + std::to_wstring(at->id) : at->name.GetString()) + path;
    return path;
}

CTextString GetKind(const CTextString& name) {
    const int number = name.Find(SEP_NUMBER);
    return number < 0 ? name : name.Left(number);
}

bool IsContainer(const CSceneObject& object) {
    return object.kind == ESceneKind::Item && !object.name.IsEmpty() && object.name.Find(SEP_NUMBER) < 0;
}

void CollectChildren(const CSceneObject& object, const CTextString& kind, std::vector<int>* out) {
    const auto collect = [&](const CSceneObject* child) {
        if (child->kind != ESceneKind::Item && child->kind != ESceneKind::Reference)
            return;
        // A container is entered only when it does not fit itself. Without a kind it never fits,
        // so its content is listed in its stead; with its own name as the kind it is listed and
        // not entered.
        const bool fits = !child->name.IsEmpty() && (kind.IsEmpty() ? !IsContainer(*child) : GetKind(child->name) == kind);
        if (fits)
            out->push_back(child->id);
        else if (IsContainer(*child))
            CollectChildren(*child, kind, out);
    };
    for (const CSceneObject* child : object.children)
        child->IsWrapper() ? child->ForWrapped(collect) : collect(child);
}

CBox3 GetBox(const CSceneObject& object) {
    struct CPlace {
        const CSceneObject* object;
        CMatrix4 matrix;
        int depth;
    };
    CBox3 box;
    // Starts with the identity and leaves out the object's own matrix, which keeps the box in its
    // own coordinates. Matrices below are multiplied in on the way down.
    std::vector<CPlace> open{{&object, CMatrix4(), 0}};
    // References may double on each level; what comes after so many lies where the others are.
    for (int left = 10000000; !open.empty() && left > 0; --left) {
        const CPlace place = open.back();
        open.pop_back();
        const CSceneObject& at = *place.object;
        // Ends a ring of references, which would otherwise go down for ever.
        if (place.depth > kDeepest)
            continue;
        if (at.mesh && !at.mesh->vertices.empty())
            box.Merge(place.matrix.TransformBox(CBox3({at.mesh->low[0], at.mesh->low[1], at.mesh->low[2]},
                                                      {at.mesh->high[0], at.mesh->high[1], at.mesh->high[2]})));
        if (at.kind == ESceneKind::Reference)
            if (const CSceneObject* const target = Find(at.target))
                open.push_back({target, target->matrix ? *target->matrix * place.matrix : place.matrix, place.depth + 1});
        for (const CSceneObject* child : at.children)
            open.push_back({child, child->matrix ? *child->matrix * place.matrix : place.matrix, place.depth + 1});
    }
    return box;
}

void AddWatcher(CSceneWatcher* watcher) {
    watchers.push_back(watcher);
}

void RemoveWatcher(CSceneWatcher* watcher) {
    watchers.erase(std::remove(watchers.begin(), watchers.end(), watcher), watchers.end());
}

void Notify(const CSceneObject& object, ESceneChange change) {
    // An index and a size read anew, since a watcher may add another during the call, which would
    // invalidate iterators.
    for (size_t i = 0; i < watchers.size(); ++i)
        watchers[i]->SceneChanged(object, change);
}

int GetCount() {
    return GetTable().GetCount();
}

}  // namespace scene

// Used by CStoreItem, which alone makes references and links.
namespace scene::detail {
void NoteReference(int target, int user) {
    GetReferences().Add(target, user);
}
void NoteLink(int look, int user, bool added) {
    // One entry for each link: DeleteTree later removes as many as the object has links, so
    // additions and removals must match its list.
    added ? GetLinks().Add(look, user) : GetLinks().Remove(look, user);
}
std::vector<int> GetReferencesTo(int target) {
    return GetReferences().Get(target);
}
}  // namespace scene::detail
