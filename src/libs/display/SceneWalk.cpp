/*
 * Goes down the tree depth first and writes each thing that can be drawn as one entry with
 * everything it inherits already worked out. Values from above are handed down as CInherited,
 * while the list's paths record which range of items and paths belongs to each object that leads
 * further. UpdateList uses these ranges: it rebuilds what is inherited along the parents of a
 * changed object, walks that part alone into a small list, and puts it in place only where its
 * shape is the same as before.
 */
#include "libs/display/SceneWalk.h"

#include <algorithm>

#include "libs/store/Scene.h"
#include "libs/store/StoreImage.h"

namespace {

// References can lead back to an object further up; this depth ends such a circle.
constexpr int kDeepest = 200;
constexpr size_t kMostItems = 3000000;  // a picture of more takes longer than anybody waits
// References may double on each level, with nothing to draw at the end.
constexpr size_t kVisitsBefore = 1000000, kVisitsForItem = 20;

// The style values in force on the way down.
struct CValues {
    // Bits of the values that some style has set. The others still hold the defaults below.
    uint32_t given = 0;
    float colour[3] = {0.72f, 0.74f, 0.78f}, lineColour[3] = {0.1f, 0.1f, 0.12f};
    float transparency = 0, lineWidth = 1;
    uint16_t pattern = 0xFFFF;
    bool hasEdges = false;
    // Points into the style itself, so the scene must not change during a walk.
    const CTextString* image = nullptr;

    // Overwrites only what the style gives. As styles are taken from the top down, the last one to
    // give a value wins.
    void Take(const CSceneStyle& style) {
        if (style.given & CSceneStyle::Colour)
            std::copy_n(style.colour, 3, colour);
        if (style.given & CSceneStyle::LineColour)
            std::copy_n(style.lineColour, 3, lineColour);
        if (style.given & CSceneStyle::Transparency)
            transparency = style.transparency;
        if (style.given & CSceneStyle::LineWidth)
            lineWidth = style.lineWidth;
        if (style.given & CSceneStyle::LinePattern)
            pattern = style.linePattern;
        if (style.given & CSceneStyle::Edges)
            hasEdges = style.edges;
        if (style.given & CSceneStyle::Image)
            image = &style.image;
        given |= style.given;
    }
};

// What an object inherits from those above it. Most objects add nothing and hand it on.
struct CInherited {
    CMatrix4 matrix;
    CValues values;  // the nearest to the geometry wins
    CValues marked;  // from looks that win over all ordinary ones
    ESceneState state = ESceneState::None;
    ESceneLayer layer = ESceneLayer::None;
    bool isExcluded = false, cannotHit = false;
    uint16_t camera = 0;

    // Only both together drop everything below as well. An object that is just hidden adds no
    // item, but its children are still visited and may have a state of their own.
    bool IsGone() const { return isExcluded && state == ESceneState::Hidden; }
};

// Where the walk stands. The path is a hash of all object ids on the way down, so one object shown
// through two references gets a different value in each place.
struct CPlace {
    int depth = 0;
    int parent = -1;
    uint64_t path = 0;

    // The parent is passed on unchanged; Walk sets it once the object has its own entry among the
    // paths.
    CPlace Enter(int object) const {
        CPlace here{depth + 1, parent, (path ^ static_cast<uint64_t>(object)) * 0x9E3779B97F4A7C15u};
        here.path ^= here.path >> 29;
        return here;
    }
};

class CSceneWalk {
public:
    // firstPath: the place that the first path of the list has in the end.
    CSceneWalk(int control, CDrawList& list, int firstPath = 0)
        : m_control(control), m_firstPath(firstPath), m_list(list) {}

    bool Walk(const CSceneObject& object, const CInherited& above, const CPlace& owner) {
        // Checked before Enter, so that m_names stays balanced. The visits allowed grow with what
        // was found: at 100000 items they are 1000000 + 20 * 100000 = 3000000.
        if (owner.depth > kDeepest || m_list.items.size() >= kMostItems || ++m_visits > kVisitsBefore + kVisitsForItem * m_list.items.size())
            return false;
        CPlace place = owner.Enter(object.id);
        // Only storage. What counts may be a reference to it or to the values above, so it has to
        // live until the children are done.
        CInherited own;
        const CInherited& here = Enter(object, above, own);
        bool isWhole = true;
        if (!here.IsGone()) {
            if (here.state != ESceneState::Hidden)
                Add(object, here, place);
            // Objects that lead nowhere get no entry; UpdateList finds those by their item
            // instead.
            if (object.kind == ESceneKind::Reference || !object.children.empty()) {
                const size_t number = m_list.paths.size();
                // The entry goes in before its children, so that parents precede them. Its ends
                // are filled in once the children are through: entry 5 with three entries below it
                // gets 9 as endPath.
                m_list.paths.push_back({object.id, owner.parent, static_cast<uint32_t>(m_list.items.size())});
                // Counted as in the final list, also when the walk fills only a part that starts
                // at zero.
                place.parent = m_firstPath + static_cast<int>(number);
                // The target inherits from the reference and not from its own place in the tree. A
                // target that does not exist is passed over and does not make the list incomplete.
                if (object.kind == ESceneKind::Reference)
                    if (const CSceneObject* target = scene::Find(object.target))
                        isWhole = Walk(*target, here, place);
                // Walk stands first, so that the remaining children are still visited after one
                // has failed.
                for (const CSceneObject* child : object.children)
                    isWhole = Walk(*child, here, place) && isWhole;
                m_list.paths[number].endItem = static_cast<uint32_t>(m_list.items.size());
                m_list.paths[number].endPath = m_firstPath + static_cast<int>(m_list.paths.size());
            }
        }
        Leave(object);
        return isWhole;
    }

    // What counts for an object: above itself, or own after the object's part was added. Leave it in the end.
    const CInherited& Enter(const CSceneObject& object, const CInherited& above, CInherited& own) {
        // Pushed even if the object adds nothing else, because links further down may ask for
        // these names. Leave takes them off again under the same condition.
        if (object.more && !object.more->names.empty())
            m_names.push_back(&object.more->names);
        // The control's own camera is the first of the list already and must not be entered twice.
        const bool hasCamera = object.more && object.more->camera && object.id != m_control;
        // Spares the copy of all inherited values for an object that changes none of them.
        if (!object.matrix && !object.style && object.links.empty() && object.state == ESceneState::None &&
            object.layer == ESceneLayer::None && !object.excluded && !object.noHit && !hasCamera)
            return above;
        own = above;
        // The object's own matrix acts first, then those above it.
        if (object.matrix)
            own.matrix = *object.matrix * above.matrix;
        // The object's own style comes before its links, so a linked look wins over it, and a
        // later link over an earlier one.
        if (object.style)
            own.values.Take(*object.style);
        Take(object, own);
        for (const CSceneLink& link : object.links)
            TakeLook(link, own);
        // Comes last, since linked looks can still move or hide the camera.
        if (hasCamera && !own.IsGone())
            EnterCamera(object, own);
        return own;
    }
    void Leave(const CSceneObject& object) {
        if (object.more && !object.more->names.empty())
            m_names.pop_back();
    }

private:
    // State and layer replace what was inherited unless they are None. Exclusion and the ban on
    // hits only add up: nothing further down can lift them.
    static void Take(const CSceneObject& from, CInherited& here) {
        if (from.state != ESceneState::None)
            here.state = from.state;
        if (from.layer != ESceneLayer::None)
            here.layer = from.layer;
        here.isExcluded |= from.excluded;
        here.cannotHit |= from.noHit;
    }

    // A link without a name counts always. One with a name counts only if this object or one on
    // the way to it carries that name.
    void TakeLook(const CSceneLink& link, CInherited& here) {
        if (!link.name.IsEmpty() && std::none_of(m_names.begin(), m_names.end(), [&](const auto* names) {
                return names->count(link.name) > 0;
            }))
            return;
        const CSceneObject* look = scene::Find(link.look);
        if (!look)
            return;
        if (look->style)
            (look->marker ? here.marked : here.values).Take(*look->style);
        Take(*look, here);
        if (look->matrix)
            here.matrix = *look->matrix * here.matrix;  // before the object's own
    }

    void EnterCamera(const CSceneObject& object, CInherited& here) {
        // Items keep their camera in 16 bits. When the numbers run out, what lies below stays with
        // the camera it inherited.
        if (m_list.cameras.size() >= 0xFFFF)
            return;
        CDrawList::CCamera camera;
        camera.camera = *object.more->camera;
        camera.matrix = here.matrix;
        std::copy_n(object.more->viewport, 4, camera.rect);
        here.camera = static_cast<uint16_t>(m_list.cameras.size());
        m_list.cameras.push_back(camera);
    }

    void Add(const CSceneObject& object, const CInherited& here, const CPlace& place) {
        if (object.kind == ESceneKind::Light && object.more && object.more->light)
            m_list.lights.push_back({*object.more->light, here.matrix});
        const bool isSprite = object.kind == ESceneKind::Sprite;
        // An empty mesh gives no item, so a change from empty to filled alters the length of the
        // list.
        if (!isSprite && (!object.mesh || object.mesh->indices.empty()))
            return;
        if (isSprite && !(object.more && object.more->image && object.more->image->HasData()))
            return;
        CDrawItem& item = m_list.items.emplace_back();
        const float* m = here.matrix.m;
        // The matrix lies column by column, the item wants three rows of four: the shift along x
        // goes from m[12] to rows[3]. The last row of the matrix is dropped.
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 4; ++column)
                item.rows[row * 4 + column] = m[column * 4 + row];
        item.mesh = object.mesh;
        item.object = object.id;
        // The item is added before the object's own path entry, so this is the entry around the
        // object, even if it has children.
        item.parent = place.parent;
        item.path = place.path;
        item.camera = here.camera;
        item.canHit = !here.cannotHit;
        // Counted from Back, which becomes 0; without any layer the item belongs to the model.
        item.layer = here.layer == ESceneLayer::None
                         ? EDrawLayer::model
                         : static_cast<EDrawLayer>(static_cast<int>(here.layer) - static_cast<int>(ESceneLayer::Back));
        // Decides value by value: a marker that gives only a colour leaves line width and
        // transparency to the ordinary looks.
        const auto pick = [&](uint32_t value) -> const CValues& {
            return here.marked.given & value ? here.marked : here.values;
        };
        const bool isMesh = object.kind == ESceneKind::Entity || object.kind == ESceneKind::Item;
        item.kind = isSprite ? EDrawKind::sprite
                    : isMesh ? EDrawKind::mesh
                             : (object.kind == ESceneKind::Lines ? EDrawKind::lines : EDrawKind::points);
        // Lines and points have no faces and take the line colour as their main one.
        const uint32_t colour = isMesh ? CSceneStyle::Colour : CSceneStyle::LineColour;
        const CValues& shade = pick(colour);
        std::copy_n(isMesh ? shade.colour : shade.lineColour, 3, item.colour);
        std::copy_n(pick(CSceneStyle::LineColour).lineColour, 3, item.lineColour);
        item.colour[3] = 1 - pick(CSceneStyle::Transparency).transparency;
        item.size = pick(CSceneStyle::LineWidth).lineWidth;
        item.pattern = pick(CSceneStyle::LinePattern).pattern;
        item.hasEdges = pick(CSceneStyle::Edges).hasEdges;
        // A highlight hides the picture too.
        if (isMesh && !object.mesh->textureCoordinates.empty() && here.values.image &&
            !(here.marked.given & CSceneStyle::Colour))
            item.image = FindImage(object, *here.values.image);
        CBox3 box;
        if (isSprite) {
            item.image = object.more->image;
            const bool hasSize = object.more->spriteSize[0] > 0 && object.more->spriteSize[1] > 0;
            // Both sides have to be given; otherwise the image's own width and height are used.
            item.spriteWidth = hasSize ? object.more->spriteSize[0] : float(item.image->GetWidth());
            item.spriteHeight = hasSize ? object.more->spriteSize[1] : float(item.image->GetHeight());
            item.size = std::max(item.spriteWidth, item.spriteHeight);
            std::fill_n(item.colour, 3, 1.0f);
            // The box is a single point, because a sprite's size is not measured in the world.
            const CVector3 middle = here.matrix.TransformPoint(object.more->position);
            box = CBox3(middle, middle);
        } else {
            item.ToWorld(object.mesh->low, object.mesh->high, item.low, item.high);
            return;
        }
        const CVector3 low = box.GetLow(), high = box.GetHigh();
        const float lows[3] = {low.x, low.y, low.z}, highs[3] = {high.x, high.y, high.z};
        std::copy_n(lows, 3, item.low);
        std::copy_n(highs, 3, item.high);
    }

    // Looks name the images of the document that the geometry belongs to.
    static std::shared_ptr<CStoreImage> FindImage(const CSceneObject& object, const CTextString& name) {
        // Climbs until the owner above has none itself, which ends one step below the topmost
        // object.
        const CSceneObject* document = &object;
        while (document->owner && document->owner->owner)
            document = document->owner;
        const CSceneObject* images = scene::FindChild(const_cast<CSceneObject&>(*document), CHILD_IMAGES);
        const CSceneObject* found = images ? scene::FindChild(const_cast<CSceneObject&>(*images), name) : nullptr;
        const bool hasData = found && found->more && found->more->image && found->more->image->HasData();
        return hasData ? found->more->image : nullptr;
    }

    const int m_control, m_firstPath;
    size_t m_visits = 0;
    CDrawList& m_list;
    std::vector<const std::set<CTextString>*> m_names;
};

}  // namespace

bool UnfoldScene(int content, int control, CDrawList* list) {
    list->Clear();
    // This entry exists even if the control has no camera, so index 0 can be used without asking.
    // The reference holds only until the next camera is added.
    CDrawList::CCamera& own = list->cameras.emplace_back();
    if (const CSceneObject* camera = scene::Find(control); camera && camera->more && camera->more->camera)
        own.camera = *camera->more->camera;
    const CSceneObject* top = scene::Find(content);
    // Content that does not exist gives an empty list, which counts as complete.
    return !top || CSceneWalk(control, *list).Walk(*top, {}, {});
}

bool UpdateList(const std::vector<int>& changed, int control, CDrawList* list,
                std::vector<std::pair<size_t, CDrawItem>>* before) {
    // An object may be shown in several places.
    struct COccurrence {
        int object, path, parent;
        size_t firstItem, endItem;
    };
    // All places are gathered before anything is replaced. The path is -1 for an object without an
    // entry of its own.
    std::vector<COccurrence> places;
    for (const int id : changed) {
        const size_t known = places.size();
        for (size_t path = 0; path < list->paths.size(); ++path)
            if (list->paths[path].object == id)
                places.push_back({id, int(path), list->paths[path].parent, list->paths[path].firstItem,
                                  list->paths[path].endItem});
        for (size_t item = 0; item < list->items.size() && places.size() == known; ++item)
            if (list->items[item].object == id)
                places.push_back({id, -1, list->items[item].parent, item, item + 1});
        // A look that others use, something that was not shown, or shown too often.
        if (places.size() == known || places.size() > 1000)
            return false;
    }
    for (const COccurrence& place : places) {
        std::vector<const CSceneObject*> above;
        // Runs from the nearest parent to the top; the loop further down reads it backwards.
        for (int at = place.parent; at >= 0; at = list->paths[at].parent)
            above.push_back(scene::Find(list->paths[at].object));
        // Collected apart from the list, so that the shape can be compared first.
        CDrawList part;
        CSceneWalk walk(control, part, std::max(place.path, 0));
        CInherited here;
        CPlace at;
        for (auto next = above.rbegin(); next != above.rend(); ++next) {
            if (!*next)
                return false;
            CInherited own;
            // Enter may return a reference to own, which ends with this round, or to here itself;
            // hence the copy. The names of the parents stay on the walk's stack, as links below
            // may need them.
            here = CInherited(walk.Enter(**next, here, own));
            // Repeats depth and hash as the full walk had them, or the comparison of paths below
            // would fail.
            at = at.Enter((*next)->id);
        }
        at.parent = place.parent;
        const CSceneObject* object = scene::Find(place.object);
        const size_t paths = place.path < 0 ? 0 : size_t(list->paths[place.path].endPath - place.path);
        // Cameras and lights in the part, also a camera of a parent, would need numbers and places
        // in the whole list, so the list has to be unfolded again. The same goes for another count
        // of items or paths.
        if (!object || here.IsGone() || !walk.Walk(*object, here, at) || !part.cameras.empty() || !part.lights.empty() ||
            part.items.size() != place.endItem - place.firstItem || part.paths.size() != paths)
            return false;
        for (size_t path = 0; path < paths; ++path)
            if (part.paths[path].object != list->paths[place.path + path].object)
                return false;
        for (size_t index = 0; index < part.items.size(); ++index) {
            CDrawItem& item = list->items[place.firstItem + index];
            // Earlier entries may have been replaced by now. After false the list is therefore of
            // no use until it is unfolded again.
            if (part.items[index].path != item.path)
                return false;
            // If a parent and its child have both changed, an item can be replaced twice; the
            // first entry for its place is then the state before the call.
            before->emplace_back(place.firstItem + index, std::move(item));
            item = std::move(part.items[index]);
        }
    }
    return true;
}
