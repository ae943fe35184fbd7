// The one scene of the process: a tree of objects with ids. Documents, views and what the viewer adds all live here;
// the picture is drawn from it and picks are answered from it.
//
// Looking up an id takes no lock and may happen on any thread. Everything else about an object belongs to the viewer
// thread of its document. Changes go through the functions below, which tell the watchers of the thread.
#pragma once

#include <map>
#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

#include "libs/foundation/TextString.h"
#include "libs/geometry/Matrix4.h"
#include "libs/geometry/Mesh.h"
#include "libs/geometry/ViewCamera.h"
#include "libs/store/FixedNames.h"

class CStoreImage;

enum class ESceneKind : uint8_t {
    Item,
    Reference,  // shows the content of another object at its own place
    Entity,     // triangles
    Lines,
    Points,
    Sprite,  // an image with as many pixels as it has
    Light,
};

// What an object says of its looks. Bits tell which values it gives.
struct CSceneStyle {
    enum EValue : uint32_t { Colour = 1, LineColour = 2, Transparency = 4, LineWidth = 8, LinePattern = 0x10, Edges = 0x20, Image = 0x40 };
    uint32_t given = 0;
    float colour[3] = {}, lineColour[3] = {};
    float transparency = 0, lineWidth = 1;
    uint16_t linePattern = 0xFFFF;
    bool edges = false;
    CTextString image;

    // Takes over what the other gives.
    void Apply(const CSceneStyle& other);
    bool operator==(const CSceneStyle&) const = default;
    // By the names of STYLE_; false for an unknown name or a value of the wrong kind.
    bool SetValue(const CTextString& name, const CTextString& value);
    bool GetValue(const CTextString& name, CTextString* value) const;
};

enum class ESceneState : uint8_t { None, Hidden, Shown };
enum class ESceneLayer : uint8_t { None, Back, Model, Marker, Over };

// From an object to a look, whose values it takes. A link with a name counts only while the drawn path holds an object
// whose name set has that name.
struct CSceneLink {
    int id;
    int look;
    CTextString name;
};

struct CSceneLight {
    enum EKind { Ambient, Directional, Point, Spot } kind = Directional;
    float colour[3] = {1, 1, 1};
    CVector3 position, direction{0, 0, -1};
    float angle = 0.5f;         // of a spot, in radians
    bool followsCamera = false;
};

struct CSceneObject {
    int id = -1;
    ESceneKind kind = ESceneKind::Item;
    ESceneState state = ESceneState::None;
    ESceneLayer layer = ESceneLayer::None;
    bool transient = false;  // and with it everything below
    bool excluded = false;   // FLAG_EXCLUDED
    bool marker = false;     // FLAG_MARKER
    bool noHit = false;      // FLAG_NO_HIT
    bool wrapped = false;    // the viewer put it into an unnamed item in its own place; it still counts as its owner's
    CSceneObject* owner = nullptr;
    CTextString name;
    std::vector<CSceneObject*> children;  // in the order of their creation

    int target = -1;     // of a reference
    CMeshPointer mesh;   // lines hold pairs of points in its indices, points single ones
    std::unique_ptr<CMatrix4> matrix;
    std::unique_ptr<CSceneStyle> style;
    std::vector<CSceneLink> links;

    // What few objects have.
    struct CMore {
        std::map<CTextString, CTextString> texts;
        std::map<uint32_t, intptr_t> tags;  // in memory only
        std::set<CTextString> flags;        // those without a place of their own above
        std::set<CTextString> names;        // for which links below count
        std::map<CTextString, CTextString> options;
        std::vector<std::pair<CTextString, std::vector<CVector3>>> pointLists;
        CTextString label, state;           // a state beyond the known ones
        std::unique_ptr<CViewCamera> camera;
        float viewport[4] = {-1, 1, -1, 1};  // left, right, bottom, top of the window
        std::unique_ptr<CSceneLight> light;
        std::shared_ptr<CStoreImage> image;
        CVector3 position;                   // of a sprite
        float spriteSize[2] = {0, 0};        // 0: the image's own

        // Without those that belong to the viewer: they are neither saved nor copied.
        std::set<CTextString> GetDocumentNames() const {
            std::set<CTextString> own = names;
            std::erase_if(own, [](const CTextString& name) { return name.GetAt(0) == *PREFIX_VIEWER; });
            return own;
        }
    };
    std::unique_ptr<CMore> more;
    CMore& GetMore() {
        if (!more)
            more = std::make_unique<CMore>();
        return *more;
    }

    // Names of children, once there are many.
    std::unique_ptr<std::unordered_map<std::wstring, CSceneObject*>> childIndex;

    bool IsBelow(const CSceneObject& other) const {
        for (const CSceneObject* at = owner; at; at = at->owner)
            if (at == &other)
                return true;
        return false;
    }
    bool IsTransient() const {
        for (const CSceneObject* at = this; at; at = at->owner) {
            if (at->transient)
                return true;
            if (at->wrapped)
                while (at->owner->IsWrapper())
                    at = at->owner;
        }
        return false;
    }
    bool IsWrapper() const { return transient && name.IsEmpty() && kind == ESceneKind::Item; }

    // The children that belong to the document, in order, also those that are wrapped for a while.
    template <class What>
    void ForOwnChildren(const What& what) const {
        for (CSceneObject* child : children)
            if (!child->transient)
                what(child);
            else if (child->IsWrapper())
                child->ForWrapped(what);
    }
    // Those that are wrapped below a wrapper.
    template <class What>
    void ForWrapped(const What& what) const {
        for (CSceneObject* child : children)
            if (child->wrapped)
                what(child);
            else if (child->IsWrapper())
                child->ForWrapped(what);
    }
};

// What has changed about an object.
enum class ESceneChange : uint8_t { Added, Removed, Moved, Look, Placement, Geometry, Camera, Text };

// Hears of the changes on its thread. An object that is removed still exists during the call.
class CSceneWatcher {
public:
    virtual ~CSceneWatcher() = default;
    virtual void SceneChanged(const CSceneObject& object, ESceneChange change) = 0;
};

namespace scene {

// Null for -1, for ids that never were and for objects that are gone.
CSceneObject* Find(int id);
// The object above all others.
CSceneObject& GetRoot();
// From the root ("/doc#1/content") or from an object. Null when a part is missing.
CSceneObject* FindPath(CSceneObject& from, const CTextString& path);
CSceneObject* FindChild(CSceneObject& owner, const CTextString& name);

// Makes an object at the end of its owner's children. A name that is taken gets a counter; "/" and "*" are replaced.
// An object without a name belongs to the viewer only.
CSceneObject& Create(CSceneObject& owner, const CTextString& name, ESceneKind kind = ESceneKind::Item);
// With all below it, and every link and reference to any of them.
void Delete(CSceneObject& object);
// position -1: the end. False when the new owner lies below the object.
bool Move(CSceneObject& object, CSceneObject& owner, int position = -1);
// True when showing target below owner would lead back to itself.
bool WouldBeEndless(const CSceneObject& owner, const CSceneObject& target);

CTextString GetPath(const CSceneObject& object);
// The text before SEP_NUMBER; a name without one is its own kind, and such an object is a container.
CTextString GetKind(const CTextString& name);
bool IsContainer(const CSceneObject& object);
// The children of one kind, in order, also those inside containers. Never below numbered or unnamed objects and
// references. An empty kind: all.
void CollectChildren(const CSceneObject& object, const CTextString& kind, std::vector<int>* out);
// Of all that lies below, shown or not, in the object's own coordinates.
CBox3 GetBox(const CSceneObject& object);

void AddWatcher(CSceneWatcher* watcher);
void RemoveWatcher(CSceneWatcher* watcher);
// Setters call this after a real change.
void Notify(const CSceneObject& object, ESceneChange change);

// How many objects exist; for tests.
int GetCount();

}  // namespace scene
