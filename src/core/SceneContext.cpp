/*
 * Lets callers work on a tree of scene objects through one current item, which CCurrentItems
 * holds. Callers first enter an item by id, path or child name, then read or change its
 * attributes, flags, style, lines and children, and then leave it. Walks over items run through
 * the same CCurrentItems, while the walk over known names has its own list. FindNamedObject stores
 * what it found in m_found, and the getters for the found text and number read it from there. The
 * critical section m_lock covers just the known names and their walk.
 */
#include "core/SceneContext.h"

#include "core/ViewerModule.h"
#include "libs/display/StoreViewBase.h"
#include "libs/store/CurrentItems.h"
#include "libs/store/StoreImage.h"
#include "libs/support/ItemQueries.h"

// Without a viewer context the guard holds no lock, so code under it must not take the context for
// granted.
CContextLock::CContextLock() : m_context(GetViewerContext()) {
    if (m_context)
        m_context->Lock();
}

// The methods for known names take m_lock through CCriticalSectionLock, so it has to exist before
// the first of them runs and may go only after the last.
CSceneContext::CSceneContext() {
    InitializeCriticalSection(&m_lock);
}

CSceneContext::~CSceneContext() {
    DeleteCriticalSection(&m_lock);
}

// The result may be invalid when nothing is current, so methods that create something test IsValid
// first.
CStoreItem CSceneContext::GetCurrent() const {
    return CStoreItem(CCurrentItems::Get().GetId());
}

// --- Current item and walks ---

void CSceneContext::SelectItem(int id) {
    CCurrentItems::Get().Enter(id);
}

void CSceneContext::SelectItemByName(const CTextString& path) {
    GetItemIdByName(path);
}

// Enter is called for a miss too, with -1, so this changes the current item in either case. Use
// LookUpItemId to ask for an id without that effect.
int CSceneContext::GetItemIdByName(const CTextString& path) {
    const int id = LookUpItemId(path);
    CCurrentItems::Get().Enter(id);
    return id;
}

// The path starts at the current item, or at the root if there is none. An empty path is a miss
// and gives -1; it does not stand for the current item.
int CSceneContext::LookUpItemId(const CTextString& path) {
    CSceneObject* const current = CCurrentItems::Get().GetObject();
    const CSceneObject* const found =
        path.IsEmpty() ? nullptr : scene::FindPath(current ? *current : scene::GetRoot(), path);
    return found ? found->id : -1;
}

// Looks only among the children of the current item and, unlike GetItemIdByName, never falls back
// to the root. Without a current item or a name, -1 is entered.
void CSceneContext::SwitchToName(const CTextString& name) {
    const CStoreItem current = GetCurrent();
    CCurrentItems::Get().Enter(current.IsValid() && !name.IsEmpty() ? current.GetChild(name).GetObject() : -1);
}

// The id is read back from CCurrentItems after entering, so the caller gets what is really current
// and not merely what was found.
int CSceneContext::GetNamedItemId(const CTextString& name) {
    CSceneObject* const current = CCurrentItems::Get().GetObject();
    const CSceneObject* const found = current ? scene::FindChild(*current, name) : nullptr;
    CCurrentItems::Get().Enter(found ? found->id : -1);
    return CCurrentItems::Get().GetId();
}

// Only remembers the id in m_paintedItem; the name is ignored and the current item stays as it is.
void CSceneContext::SelectNamedItem(const CTextString&, int id) {
    m_paintedItem = id;
}

// Counterpart of the methods that enter an item: it leaves the current one. Nothing is drawn here.
void CSceneContext::Redraw() {
    CCurrentItems::Get().Leave();
}

void CSceneContext::BeginItemWalk(const CTextString& kind) {
    CCurrentItems::Get().BeginWalk(kind);
}

// At the end of the walk the path keeps its old content, so callers must go by the result.
bool CSceneContext::NextItem(CTextString* path) {
    int id;
    if (!CCurrentItems::Get().Next(&id))
        return false;
    *path = CStoreItem(id).GetPathText();
    return true;
}

void CSceneContext::CountWalkItems(int* count) {
    *count = CCurrentItems::Get().GetWalkCount();
}

void CSceneContext::EndItemWalk() {
    CCurrentItems::Get().EndWalk();
}

// This walk is advanced and ended by the same Next and EndWalk of CCurrentItems as the one from
// BeginItemWalk.
void CSceneContext::BeginNamedQuery(const CTextString& kind, const CTextString& name) {
    CCurrentItems::Get().BeginContentWalk(kind, name);
}

bool CSceneContext::NextNamedQueryResult(CTextString* name, int* id) {
    if (!CCurrentItems::Get().Next(id))
        return false;
    *name = CStoreItem(*id).GetName();
    return true;
}

void CSceneContext::EndNamedQuery() {
    CCurrentItems::Get().EndWalk();
}

// Copies the names, so names that arrive during a walk do not show up in it. There is one walk for
// the whole context, and the lock is held for each call, not from begin to end.
void CSceneContext::BeginNameWalk() {
    const CCriticalSectionLock lock(m_lock);
    // Stored backwards because NextName takes from the back, which is cheap for a vector: a, b, c
    // is kept as c, b, a and comes out as a, b, c.
    m_nameWalk.assign(m_knownNames.rbegin(), m_knownNames.rend());
}

bool CSceneContext::NextName(CTextString* name) {
    const CCriticalSectionLock lock(m_lock);
    if (m_nameWalk.empty())
        return false;
    *name = m_nameWalk.back();
    m_nameWalk.pop_back();
    return true;
}

void CSceneContext::EndNameWalk() {
    const CCriticalSectionLock lock(m_lock);
    m_nameWalk.clear();
}

void CSceneContext::TakeKnownName(const CTextString& name) {
    const CCriticalSectionLock lock(m_lock);
    m_knownNames.insert(name);
}

// Gives the owner's id, but only if that owner has an owner itself. An object directly below the
// top therefore gives -1, as does an unknown id.
int CSceneContext::GetItemPage(int id) {
    const CSceneObject* const object = scene::Find(id);
    return object && object->owner && object->owner->owner ? object->owner->id : -1;
}

// The kind is derived from the child's name. Neither the current item nor m_found changes.
bool CSceneContext::FindNamedObjectOfKind(const CTextString& name, const CTextString& kind) {
    CSceneObject* const current = CCurrentItems::Get().GetObject();
    const CSceneObject* const found = current ? scene::FindChild(*current, name) : nullptr;
    return found && scene::GetKind(found->name) == kind;
}

// The new item does not become current; the caller gets its id, or -1 if there is no current item.
int CSceneContext::CreateItem(const CTextString& kind) {
    const CStoreItem current = GetCurrent();
    if (!current.IsValid())
        return -1;
    // The lowest number that is free.
    for (int number = 1;; ++number) {
        // With numbers 1 and 3 taken, the loop passes 1 and stops at 2. A number freed by deletion
        // is thus used again, so a name may later belong to another item.
        const CTextString name = kind + SEP_NUMBER + CTextString(std::to_wstring(number));
        if (!current.HasChild(name))
            return current.AddChild(name).GetObject();
    }
}

int CSceneContext::CreateItemFromText(double x, double y, double z, const CTextString& text, int width, int height,
                                      const CStoreImage* image) {
    const CStoreItem current = GetCurrent();
    if (!current.IsValid() || !image)
        return -1;
    // The sprite gets a CStoreImage of its own, constructed from the caller's, so it does not hold
    // on to the pointer passed in.
    const CStoreItem item =
        current.AddSprite({static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)},
                          std::make_shared<CStoreImage>(*image), static_cast<float>(width), static_cast<float>(height));
    // The text is kept as an attribute beside the picture; it is not drawn into it.
    CAttributeSet attributes;
    item.GetAttributes(&attributes);
    attributes.SetValue(KEY_TEXT, text);
    return item.GetObject();
}

void CSceneContext::DeleteNamedObject(const CTextString& name) {
    if (CSceneObject* const current = CCurrentItems::Get().GetObject())
        if (CSceneObject* const found = scene::FindChild(*current, name))
            scene::Delete(*found);
}

// Deletes the item itself, not just its settings.
void CSceneContext::ResetItemById(int id) {
    CStoreItem(id).Delete();
}

// Removes the named child of the current item; no text is stored.
void CSceneContext::ApplyNamedText(const CTextString& name) {
    DeleteNamedObject(name);
}

// Needs both a view and a valid item. The handle is the id of a reference in the scene, which is
// why ReleaseViewHandle can delete it like any other item.
int CSceneContext::CreateViewHandle(int id) {
    const CStoreViewBase* const view = FindView();
    if (!view || !CStoreItem(id).IsValid())
        return -1;
    const CStoreHandle handle = CStoreItem(id).AddReference(CStoreItem(view->GetControlItem()), "handle");
    return handle.IsValid() ? handle.GetItem().GetObject() : -1;
}

void CSceneContext::ReleaseViewHandle(int handle) {
    CStoreItem(handle).Delete();
}

// --- Names, stored texts, states ---

void CSceneContext::GetItemNameById(int id, CTextString* path) {
    *path = CStoreItem(id).GetPathText();
}

// For a reference this is the path of its target, for anything else its own path.
void CSceneContext::GetObjectNameById(int id, CTextString* path) {
    const CStoreItem target = CStoreItem(id).GetReferenceTarget();
    *path = (target.IsValid() ? target : CStoreItem(id)).GetPathText();
}

void CSceneContext::GetItemKindName(int id, CTextString* kind) {
    const CSceneObject* const object = scene::Find(id);
    *kind = CTextString();
    // The text was emptied before, so an unknown id leaves an empty kind and not the caller's old
    // text.
    if (!object)
        return;
    // Only plain items carry their kind in their name; the other objects get a fixed word.
    switch (object->kind) {
        case ESceneKind::Item:
            *kind = scene::GetKind(object->name);
            break;
        case ESceneKind::Reference:
            *kind = KIND_REFERENCE;
            break;
        case ESceneKind::Entity:
            *kind = "surface";
            break;
        case ESceneKind::Lines:
            *kind = "edge";
            break;
        case ESceneKind::Points:
            *kind = "point";
            break;
        case ESceneKind::Sprite:
            *kind = KIND_IMAGE;
            break;
        case ESceneKind::Light:
            *kind = "light";
            break;
    }
}

void CSceneContext::ResolveTypeText(const CTextString& text, const CTextString& separator, int n, CTextString* out) {
    std::vector<CTextString> fields;
    SplitText(text, separator, &fields);
    // A negative n counts from the end: with three fields, -1 becomes 2, the last one. -4 becomes
    // -1, which is out of range and gives an empty text, just as 3 does.
    const int index = n < 0 ? static_cast<int>(fields.size()) + n : n;
    *out = index >= 0 && index < static_cast<int>(fields.size()) ? fields[static_cast<size_t>(index)] : CTextString();
}

// The order of the tests decides when names coincide: display state, placement, child, named text,
// flag. Only a child is returned as itself; for the others the result is the current object, and
// the text in m_found tells what was found. A placement is found with an empty text, a flag with
// its own name as text.
const CSceneObject* CSceneContext::FindNamedObject(const CTextString& name) {
    // Cleared first, so after a miss the getters do not deliver the text of an earlier search.
    m_found = {};
    CSceneObject* const object = CCurrentItems::Get().GetObject();
    if (!object)
        return nullptr;
    const CStoreItem item(object->id);
    CTextString text;
    if (name == OBJ_STATE) {
        CDisplayState state;
        item.GetDisplayState(&state);
        if (!state.Get(&text) || text.IsEmpty())
            return nullptr;
    } else if (name == OBJ_PLACEMENT) {
        if (!object->matrix)
            return nullptr;
    } else if (const CSceneObject* const child = scene::FindChild(*object, name)) {
        // The additional data of an object may be absent; the label then counts as empty.
        m_found = {child->id, child->more ? child->more->label : CTextString()};
        return child;
    } else if (!QueryNamedText(&text, name)) {
        CNodeFlags flags;
        item.GetNodeFlags(&flags);
        if (!flags.Has(name))
            return nullptr;
        text = name;
    }
    m_found = {object->id, text};
    return object;
}

void CSceneContext::GetFoundObjectText(CTextString* text) {
    *text = m_found.text;
}

// Reads the result of the last FindNamedObject, so that call has to come first.
void CSceneContext::GetObjectInt(int* value) {
    *value = m_found.text.ToInt();
}

// Joins all attributes as "key=value;key=value", the form that ApplyNamedItemState takes apart
// again.
void CSceneContext::GetObjectText(CTextString* text) {
    CAttributeSet attributes;
    GetCurrent().GetAttributes(&attributes);
    *text = CTextString();
    for (const CTextString& key : attributes.GetKeys()) {
        if (!text->IsEmpty())
            text->Append(";");
        text->Append(key + "=" + attributes.GetText(key));
    }
}

// Changes only the attributes named in the text; others keep their values. The split is at the
// first "=", so "a=b=c" sets a to "b=c". A part that begins with "=" has no key and is skipped.
void CSceneContext::ApplyNamedItemState(const CTextString& text) {
    CAttributeSet attributes;
    GetCurrent().GetAttributes(&attributes);
    std::vector<CTextString> parts;
    SplitText(text, ";", &parts);
    for (const CTextString& part : parts) {
        const int equals = part.Find("=");
        if (equals != 0)
            attributes.SetValue(part.Left(equals), equals < 0 ? CTextString() : part.Mid(equals + 1));
    }
}

void CSceneContext::GetCurrentItemNamedText(const CTextString& name, CTextString* text) {
    *text = CTextString();
    // The result can be ignored because the text was emptied before: a name that is not found
    // reads as empty.
    QueryNamedText(text, name);
}

void CSceneContext::RemoveNamedValue(const CTextString& name) {
    CAttributeSet attributes;
    GetCurrent().GetAttributes(&attributes);
    attributes.Remove(name);
}

// This form with one argument sets the display state. The form with two arguments writes an
// attribute.
void CSceneContext::SetNamedValue(const CTextString& state) {
    CDisplayState display;
    GetCurrent().GetDisplayState(&display);
    display.Set(state);
}

void CSceneContext::SetNamedValue(const CTextString& name, const CTextString& value) {
    CAttributeSet attributes;
    GetCurrent().GetAttributes(&attributes);
    attributes.SetValue(name, value);
}

int CSceneContext::GetNamedNumber(int id, const CTextString& name) {
    CAttributeSet attributes;
    CStoreItem(id).GetAttributes(&attributes);
    return attributes.GetText(name).ToInt();
}

// Resets the display state of the current item; nothing is written from a buffer.
void CSceneContext::CommitItemSettings() {
    CDisplayState display;
    GetCurrent().GetDisplayState(&display);
    display.Reset();
}

// Adds a flag to the current item; ApplyItemSetting is the opposite and removes one.
void CSceneContext::ApplyViewSetting(const CTextString& flag) {
    CNodeFlags flags;
    GetCurrent().GetNodeFlags(&flags);
    flags.Add(flag);
}

void CSceneContext::ApplyItemSetting(const CTextString& flag) {
    CNodeFlags flags;
    GetCurrent().GetNodeFlags(&flags);
    flags.Remove(flag);
}

// Puts the item's own transform back; its display state, flags and style are not affected.
void CSceneContext::EndItemStateChange() {
    CNodeTransform transform;
    GetCurrent().GetTransform(&transform);
    transform.Reset();
}

// Removes a single style value, whereas ResetItemChange clears the whole style.
void CSceneContext::ClearNamedMode(const CTextString& name) {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    style.RemoveValue(name);
}

void CSceneContext::ResetItemChange() {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    style.Clear();
}

intptr_t CSceneContext::FindRegisteredObject(int id, uint32_t tag) {
    CTaggedRegistry registry;
    CStoreItem(id).GetTaggedRegistry(&registry);
    return registry.Get(tag);
}

void CSceneContext::RenameNamedObject(const CTextString& name, const CTextString& newName) {
    if (GetCurrent().HasChild(name))
        GetCurrent().GetChild(name).SetName(newName);
}

// --- Lines, colours, pictures ---

void CSceneContext::SetPolyline(int count, const float* points, int widthCount, const float* widths,
                                const CTextString& style) {
    const CStoreItem item = GetCurrent();
    // Old lines go before the count is tested, so a call with fewer than two points serves to
    // remove the polyline.
    item.ClearContent(CStoreItem::EContent::Lines);
    if (!item.IsValid() || count < 2)
        return;
    auto mesh = std::make_shared<CMesh>();
    mesh->pointCount = static_cast<uint32_t>(count);
    mesh->vertices = CPageArray<CMeshVertex>(static_cast<size_t>(count));
    // Each pair of neighbouring points is one segment with two indices: four points give 0,1, 1,2,
    // 2,3, which is (4 - 1) * 2 = 6.
    mesh->indices = CPageArray<uint32_t>(static_cast<size_t>(count - 1) * 2);
    CBox3 box;
    for (int i = 0; i < count; ++i) {
        // The input holds three floats for each point, so it must have count * 3 of them.
        std::copy_n(points + i * 3, 3, mesh->vertices[static_cast<size_t>(i)].position);
        box.Add({points[i * 3], points[i * 3 + 1], points[i * 3 + 2]});
        if (i > 0) {
            mesh->indices[static_cast<size_t>(i - 1) * 2] = static_cast<uint32_t>(i - 1);
            mesh->indices[static_cast<size_t>(i - 1) * 2 + 1] = static_cast<uint32_t>(i);
        }
    }
    // Copies three floats from the address of x, which relies on x, y and z lying next to each
    // other.
    std::copy_n(&box.GetLow().x, 3, mesh->low);
    std::copy_n(&box.GetHigh().x, 3, mesh->high);
    const CStoreItem lines = item.AddMesh(mesh, ESceneKind::Lines);
    // The style goes to the new line object and not to the item above it.
    CNodeStyle look;
    lines.GetStyle(&look);
    look.Set(style);
    // Set after the style text, so this width wins over one given there. Only the first width is
    // used; the line has the same width throughout.
    if (widthCount > 0)
        look.SetValue(STYLE_LINE_WIDTH, NumberToText(widths[0]).c_str());
}

// Adds a line object with each call and keeps the earlier ones, unlike SetPolyline, which replaces
// them.
void CSceneContext::AddLineSegment(double x1, double y1, double z1, double x2, double y2, double z2) {
    const float ends[6] = {static_cast<float>(x1), static_cast<float>(y1), static_cast<float>(z1),
                           static_cast<float>(x2), static_cast<float>(y2), static_cast<float>(z2)};
    const CStoreItem item = GetCurrent();
    if (!item.IsValid())
        return;
    auto mesh = std::make_shared<CMesh>();
    mesh->pointCount = 2;
    mesh->vertices = CPageArray<CMeshVertex>(2);
    mesh->indices = CPageArray<uint32_t>(2);
    // Only the second index is written; the first keeps the array's starting value, which has to
    // be 0.
    mesh->indices[1] = 1;
    for (int axis = 0; axis < 3; ++axis) {
        mesh->vertices[0].position[axis] = ends[axis];
        mesh->vertices[1].position[axis] = ends[axis + 3];
        // The ends may come in any order, so the low and high corners are found for each axis on
        // its own.
        mesh->low[axis] = std::min(ends[axis], ends[axis + 3]);
        mesh->high[axis] = std::max(ends[axis], ends[axis + 3]);
    }
    item.AddMesh(mesh, ESceneKind::Lines);
}

// The colour is stored as a text of three numbers under the given name; the second text is
// ignored.
void CSceneContext::SetNamedItemColour(const CTextString& name, const CTextString&, double r, double g, double b) {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    style.SetValue(name, CVector3(static_cast<float>(r), static_cast<float>(g), static_cast<float>(b)).ToText());
}

void CSceneContext::SetItemLineWidth(double width) {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    style.SetValue(STYLE_LINE_WIDTH, NumberToText(width).c_str());
}

void CSceneContext::SetItemLinePattern(const CTextString& pattern) {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    style.SetValue(STYLE_LINE_PATTERN, pattern);
}

void CSceneContext::SetCurrentItemText(const CTextString& text) {
    if (CSceneObject* const object = CCurrentItems::Get().GetObject()) {
        object->GetMore().label = text;
        // The label is written straight into the object, so the change has to be announced here.
        scene::Notify(*object, ESceneChange::Text);
    }
}

// An id of -1 means the view that FindView gives. If there is no view or it cannot draw, the image
// stays untouched.
bool CSceneContext::RenderView(int id, CStoreImage* image, int width, int height) {
    CStoreViewBase* const view = id == -1 ? FindView() : CStoreViewBase::Find(id);
    std::vector<uint32_t> pixels;
    if (!view || !view->DrawToPixels(width, height, &pixels))
        return false;
    *image = CStoreImage(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const uint32_t pixel = pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)];
            // Pixels have red in the higher byte, COLORREF has it in the lowest. RGB cuts each
            // argument to a byte, so no masks are needed: 0x00FF8000 gives 0xFF, 0x80 and 0,
            // together 0x000080FF.
            image->SetPixel(x, y, RGB(pixel >> 16, pixel >> 8, pixel));
        }
    return image->HasData();
}

// Takes "name=value" parts as style values for the current item. Parts without a name or without
// "=" are skipped, and values not mentioned stay.
void CSceneContext::ExecuteText(const CTextString& text) {
    CNodeStyle style;
    GetCurrent().GetStyle(&style);
    std::vector<CTextString> parts;
    SplitText(text, ";", &parts);
    for (const CTextString& part : parts) {
        const int equals = part.Find("=");
        if (equals > 0)
            style.SetValue(part.Left(equals), part.Mid(equals + 1));
    }
}

// Acts on the view, not on the current item, and knows one setting: "detail=3" sets the detail
// level to 3. Other texts have no effect.
void CSceneContext::ApplyFormattedSetting(const CTextString& text) {
    CStoreViewBase* const view = FindView();
    const int equals = text.Find("=");
    if (view && text.Left(equals) == "detail")
        view->SetDetailLevel(text.Mid(equals + 1).ToInt());
}

// --- The rest ---

void CSceneContext::CancelItemOperation(int id) {
    if (CStoreViewBase* const view = CStoreViewBase::Find(id))
        view->AbortDrawing();
}

void CSceneContext::ResetDocumentState() {
    CCurrentItems::Get().Reset();
    m_found = {};
    m_hits.clear();
    m_hit = 0;
    // Taken only here because it guards just the two name containers below, not the fields above.
    const CCriticalSectionLock lock(m_lock);
    m_knownNames.clear();
    m_nameWalk.clear();
}

// The start is a static local, so time counts from the first call. The difference is formed in
// integers and divided as a double; only the small result becomes a float.
void CSceneContext::GetTime(float* seconds) {
    // A float cannot tell milliseconds apart on a machine that has run for weeks; so time begins with the program.
    static const ULONGLONG begin = GetTickCount64();
    *seconds = static_cast<float>(static_cast<double>(GetTickCount64() - begin) / 1000);
}

// "document/page/item": what stands before the first separator, without its ending.
CTextString CSceneContext::ResolveDocumentName(const CTextString& reference) {
    // The path is cut off first, or a dot in a page or item name could be taken for the ending:
    // "a.b.c/x.y" becomes "a.b.c" and then "a.b".
    const CTextString name = reference.Left(reference.Find(SEP_PATH));
    return name.Left(name.FindReverse(L'.'));
}

// Makes a text fit for menus and labels, where Windows takes a single "&" as the mark of an access
// key and shows a doubled one as "&". Tabs, line ends and other control characters become blanks,
// one for one, so only "&" makes the text longer.
CTextString CSceneContext::CleanText(const CTextString& text) {
    std::wstring clean;
    for (const wchar_t c : text.GetString()) {
        clean += c < L' ' ? L' ' : c;
        if (c == L'&')
            clean += c;
    }
    return clean;
}
