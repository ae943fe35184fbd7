/*
 * Builds the objects of a model below a main object from a stream that arrives in pieces of any
 * size. Feed collects bytes in m_pending, ReadFrames takes whole frames from the front, and
 * ReadRecord passes each to the reader for its code. Readers of content work on the object that
 * came last. m_objects leads from numbers in the stream to ids in the scene, and m_depths keeps
 * the nesting in step with it. References and links wait until the end record, when Connect checks
 * and makes them.
 */
#include "libs/store/ModelParser.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <unordered_map>

#include "libs/store/ContainerStore.h"
#include "libs/store/MeshBytes.h"
#include "libs/store/StoreImage.h"

namespace scene::detail {
void NoteReference(int target, int user);
}

namespace {

constexpr BYTE kContainerMark[4] = {'P', 'K', 3, 4};
constexpr size_t kLargestFrame = size_t(1) << 30;

bool AreFinite(const float* values, size_t count) {
    return std::all_of(values, values + count, [](float value) { return std::isfinite(value); });
}

// A ZIP file ends with a record that tells where its directory lies.
bool IsWholeContainer(const std::vector<BYTE>& bytes) {
    // The end record has 22 bytes and may be followed by a comment, so it is searched for
    // backwards, once for each possible length of the comment. The length stored at offset 20 has
    // to agree with the place where the record was found.
    constexpr size_t kEnd = 22, kLongestComment = 0xFFFF;
    for (size_t comment = 0; comment <= kLongestComment && comment + kEnd <= bytes.size(); ++comment) {
        const size_t at = bytes.size() - kEnd - comment;
        const BYTE* const end = bytes.data() + at;
        if (end[0] != 'P' || end[1] != 'K' || end[2] != 5 || end[3] != 6 ||
            size_t(end[20] | end[21] << 8) != comment)
            continue;
        // The directory must end exactly where this record begins: size 100 and offset 900 fit a
        // record at 1000. This rejects bytes that look like an end record by chance. The sum is
        // made in 64 bits so that it cannot wrap.
        uint32_t size, offset;
        std::memcpy(&size, end + 12, 4);
        std::memcpy(&offset, end + 16, 4);
        if (uint64_t(size) + offset == at)
            return true;
    }
    return false;
}

}  // namespace

// Assigning a new parser puts every field back to its start, including ones added later. Only the
// main object and the registry are carried over.
void CModelParser::Reset() {
    *this = CModelParser(m_main, m_registry);
}

// Ends the parse for good, since Feed gives only this state back from now on. Objects go in
// reverse order, so children are deleted before their owners, and the loop stops before index 0,
// which is the main object. The result is not 0, so a reader can return it directly as its own
// failure.
int CModelParser::Fail(const char* fault) {
    m_fault = fault;
    m_pending.clear();
    m_mesh = nullptr;
    // From the end, where children are taken away quickest.
    for (size_t i = m_objects.size(); i > 1; --i)
        CStoreItem(m_objects[i - 1]).Delete();
    m_objects.clear();
    return m_state = STREAM_FAILED;
}

int CModelParser::Feed(const void* bytes, size_t length) {
    // After completion, a fault or STREAM_AGAIN, further bytes are ignored and the same answer is
    // given again.
    if (m_state != STREAM_MORE)
        return m_state;
    const BYTE* const from = static_cast<const BYTE*>(bytes);
    // Sizes in the stream decide how much memory is asked for, so running out of it is treated as
    // a fault of the model and does not reach the caller as an exception.
    try {
        m_pending.insert(m_pending.end(), from, from + length);
        return m_isContainer ? FeedContainer() : ReadFrames();
    } catch (const std::exception&) {  // no memory, or no more ids
        return Fail("The model is too large");
    }
}

int CModelParser::FeedContainer() {
    // The directory of a container stands at its end, so nothing can be read from it before all
    // bytes are there. Until then they only pile up in m_pending.
    if (!IsWholeContainer(m_pending))
        return STREAM_MORE;
    CContainerStore container;
    std::vector<BYTE> model;
    if (!container.Open(std::move(m_pending)) || !container.ReadStream(ENTRY_MODEL, &model))
        return Fail("The file holds no model");
    // From here the entry is read like a bare stream. All its bytes are present, so a parser that
    // still wants more has met a model without its end, and STREAM_AGAIN means that the entry is
    // itself a container.
    m_isContainer = false;
    m_pending = std::move(model);
    ReadFrames();
    return m_state == STREAM_MORE || m_state == STREAM_AGAIN ? Fail("The model is cut off") : m_state;
}

int CModelParser::ReadFrames() {
    size_t at = 0;
    if (!m_hasMark) {
        // Compares only as many bytes as have arrived. A first piece of two bytes that fit a mark
        // is therefore no fault yet, and the decision waits for the next piece.
        const auto begins = [&](const BYTE* mark, size_t size) {
            return std::memcmp(m_pending.data(), mark, std::min(size, m_pending.size())) == 0;
        };
        if (m_pending.size() >= sizeof kContainerMark && begins(kContainerMark, sizeof kContainerMark))
            return m_state = STREAM_AGAIN;
        if (!m_pending.empty() && !begins(MODEL_MARK, sizeof MODEL_MARK) &&
            !begins(kContainerMark, sizeof kContainerMark))
            return Fail("This is no model");
        if (m_pending.size() < sizeof MODEL_MARK)
            return STREAM_MORE;
        m_hasMark = true;
        at = sizeof MODEL_MARK;
        // The main object is number 1 on level 1 before any record is read, so content that comes
        // before the first new object belongs to it.
        m_objects.assign(1, m_main.GetObject());
        m_depths.assign(1, 1);
    }
    // A frame has at least five bytes: four for the size and one for the code. The size counts the
    // code but not itself, so a size of 9 means 13 bytes in all, with the code at offset 4 and
    // eight bytes of fields from offset 5.
    while (m_pending.size() - at >= 5) {
        uint32_t size;
        std::memcpy(&size, m_pending.data() + at, 4);
        // A size of 0 would leave no room for the code and make size - 1 wrap. The upper limit
        // stops a damaged size from letting m_pending grow without end.
        if (size == 0 || size > kLargestFrame)
            return Fail("A record has a size that makes no sense");
        // The frame is not whole yet. Its beginning stays in m_pending and is read again with the
        // next piece.
        if (m_pending.size() - at - 4 < size)
            break;
        CRecordStream fields(m_pending.data() + at + 5, size - 1);
        const BYTE code = m_pending[at + 4];
        // Some readers have already called Fail with a text of their own, which must be kept. For
        // the others, which only return a value other than 0, the general text is set here.
        if (ReadRecord(code, fields) != 0)
            return m_state == STREAM_FAILED ? m_state : Fail("A record does not hold what it should");
        // Bytes behind the end record are dropped.
        if (m_state == STREAM_COMPLETE) {
            m_pending.clear();
            return m_state;
        }
        at += 4 + size;
    }
    // Frames that were read are removed together at the end, because removing each one alone would
    // move the remaining bytes every time.
    m_pending.erase(m_pending.begin(), m_pending.begin() + ptrdiff_t(at));
    return STREAM_MORE;
}

int CModelParser::ReadRecord(BYTE code, CRecordStream& fields) {
    if (!m_main.IsValid())
        return Fail("The document is closed");
    // While m_mesh is set, only its pieces may follow. This also keeps a new object from coming in
    // between, as EndMesh gives the mesh to the last object.
    if (m_mesh && code != RECORD_MESH_PIECE)
        return Fail("A mesh is not complete");
    int32_t version = 0;
    switch (code) {
        case RECORD_HEADER:
            fields.ReadInt(&version);
            return version > MODEL_VERSION ? Fail("The model comes from a newer program")
                                           : fields.HasFailed();
        case RECORD_OBJECT:
            return ReadObject(fields);
        case RECORD_LOOK:
            return ReadLook(fields);
        case RECORD_MESH:
            return ReadMesh(fields);
        case RECORD_MESH_PIECE:
            return ReadMeshPiece(fields);
        case RECORD_SAME_MESH:
            return ReadSameMesh(fields);
        case RECORD_TARGET:
        case RECORD_LINK:
            return ReadConnection(code, fields);
        case RECORD_END:
            if (Connect() != 0)
                return 1;
            m_state = STREAM_COMPLETE;
            return 0;
        default:
            // Codes below the end record without a case of their own go to ReadMore, which passes
            // over a code that it does not know.
            if (code < RECORD_END)
                return ReadMore(code, fields);
            // Higher codes belong to the registry. Without a registry or an entry for the code,
            // the record is skipped and counts as read.
            CRecordBase* const record = m_registry ? m_registry->Find(code) : nullptr;
            return record ? record->Read(fields) : 0;
    }
}

int CModelParser::ReadObject(CRecordStream& fields) {
    int32_t number = 0, owner = 0;
    BYTE kind = 0;
    CTextString name;
    fields.ReadInt(&number);
    fields.ReadInt(&owner);
    fields.ReadByte(&kind);
    fields.ReadText(&name);
    if (fields.HasFailed() || kind > BYTE(ESceneKind::Light))
        return 1;
    // Its record is accepted only as the first object and makes nothing, as the main object is
    // already in the list. The comparison gives 1, a failure, when others came before.
    if (number == 1)  // the main object keeps its name
        return m_objects.size() != 1;
    CSceneObject* const place = Find(owner);
    // Numbers must follow each other without a gap, because they serve as positions in m_objects:
    // after three objects only 4 is accepted. The owner has to be known already, so the tree grows
    // from the top and cannot contain a loop.
    if (!place || size_t(number) != m_objects.size() + 1)
        return 1;
    const int depth = m_depths[size_t(owner) - 1] + 1;
    if (depth > MODEL_DEEPEST)
        return Fail("The model is nested too deeply");
    // An item without a name would belong to the viewer. Many equal names would be slow to number one by one.
    if (name.IsEmpty() && ESceneKind(kind) == ESceneKind::Item)
        name = "item";
    // These two characters have a meaning in paths, as separator and as the sign for an object
    // without a name, so "a/b" becomes "a-b".
    std::wstring repaired = name.GetString();
    std::replace_if(
        repaired.begin(), repaired.end(), [](wchar_t c) { return c == L'/' || c == L'*'; }, L'-');
    name = repaired;
    // The number is added because no other object in the stream has the same one.
    if (scene::FindChild(*place, name))
        name = CombineWithKeyText(name + SEP_COPY, number);
    m_objects.push_back(scene::Create(*place, name, ESceneKind(kind)).id);
    m_depths.push_back(depth);
    return 0;
}

int CModelParser::ReadLook(CRecordStream& fields) {
    const CStoreItem item(m_objects.back());
    CSceneObject* const object = scene::Find(item.GetObject());
    if (!object)
        return 1;
    // Reads a count and then entries of one or two texts. The loop ends with the first failed
    // read, so a count that is far too large stops where the record does, and take sees only whole
    // entries.
    const auto readTexts = [&](int each, const auto& take) {
        int32_t count = 0;
        fields.ReadInt(&count);
        for (int32_t i = 0; i < count && !fields.HasFailed(); ++i) {
            CTextString first, second;
            fields.ReadText(&first);
            if (each == 2)
                fields.ReadText(&second);
            if (!fields.HasFailed())
                take(first, second);
        }
    };
    CTextString state, layer, label;
    fields.ReadText(&state);
    fields.ReadText(&layer);
    fields.ReadText(&label);
    std::vector<CTextString> flagNames;
    readTexts(1, [&](const CTextString& flag, const CTextString&) {
        // A model must not mark its objects as belonging to the viewer, since those are neither
        // saved nor copied.
        if (flag != FLAG_TRANSIENT)
            flagNames.push_back(flag);
    });
    // Names and options go into the object while they are read, but state, layer, flags and label
    // are set only after the whole record proved readable. A failure in between ends the parse.
    readTexts(1, [&](const CTextString& name, const CTextString&) { object->GetMore().names.insert(name); });
    CNodeStyle style;
    item.GetStyle(&style);
    readTexts(2, [&](const CTextString& name, const CTextString& value) { style.SetValue(name, value); });
    readTexts(
        2, [&](const CTextString& key, const CTextString& text) { object->GetMore().options[key] = text; });
    if (fields.HasFailed())
        return 1;
    CDisplayState display;
    item.GetDisplayState(&display);
    display.Set(state);
    CNodeLayer place;
    item.GetLayer(&place);
    place.Set(layer);
    CNodeFlags flags;
    item.GetNodeFlags(&flags);
    // Without flags in the record, those that the object has are left alone.
    if (!flagNames.empty())
        flags.Assign(flagNames);
    if (!label.IsEmpty())
        object->GetMore().label = label;
    return 0;
}

int CModelParser::ReadMore(BYTE code, CRecordStream& fields) {
    const CStoreItem item(m_objects.back());
    CSceneObject* const object = scene::Find(item.GetObject());
    if (!object)
        return 1;
    // Numbers that are not finite are reported through fields.Fail. The branches below can thus
    // read several values in a row and ask HasFailed once at the end.
    const auto readPoint = [&](CVector3* point) {
        float values[3] = {};
        if (fields.ReadFloats(values, 3) != 0 || !AreFinite(values, 3))
            return fields.Fail();
        *point = {values[0], values[1], values[2]};
        return 0;
    };
    if (code == RECORD_MATRIX) {
        CMatrix4 matrix;
        CNodeTransform transform;
        item.GetTransform(&transform);
        return fields.ReadFloats(matrix.m, 16) != 0 || !transform.SetMatrix(matrix);
    }
    if (code == RECORD_TEXTS) {
        int32_t count = 0;
        fields.ReadInt(&count);
        for (int32_t i = 0; i < count && !fields.HasFailed(); ++i) {
            CTextString key, text;
            fields.ReadText(&key);
            if (fields.ReadText(&text) == 0)
                object->GetMore().texts[key] = text;
        }
        // The texts were written straight into the object, so the scene has to be told, once for
        // all of them.
        scene::Notify(*object, ESceneChange::Text);
    } else if (code == RECORD_POINTS) {
        CTextString name;
        fields.ReadText(&name);
        // The record holds no count of points. It follows from the bytes that are left, 12 for
        // three floats, so 36 bytes are 3 points.
        std::vector<CVector3> points(fields.HasFailed() ? 0 : fields.GetRest() / 12);
        for (CVector3& point : points)
            readPoint(&point);
        object->GetMore().pointLists.emplace_back(name, std::move(points));
    } else if (code == RECORD_CAMERA) {
        CViewCamera camera;
        float rectangle[4] = {};
        readPoint(&camera.eye);
        readPoint(&camera.target);
        readPoint(&camera.up);
        fields.ReadFloats(&camera.width, 1);
        fields.ReadFloats(&camera.height, 1);
        fields.ReadFloats(rectangle, 4);
        fields.ReadText(&camera.projection);
        if (fields.HasFailed() || !camera.IsValid() || !AreFinite(rectangle, 4))
            return 1;
        CCameraAccess access;
        item.GetCameraAccess(&access);
        access.Set(camera);
        access.SetRect(rectangle[0], rectangle[1], rectangle[2], rectangle[3]);
    } else if (code == RECORD_IMAGE) {
        CTextString name;
        int32_t width = 0, height = 0;
        fields.ReadText(&name);
        fields.ReadInt(&width);
        fields.ReadInt(&height);
        // Four bytes for each pixel must match the rest of the record exactly: 100 x 50 needs
        // 20000. The test comes before the image is made, so a damaged width or height cannot ask
        // for more memory than the record has bytes.
        if (fields.HasFailed() || width <= 0 || height <= 0 ||
            uint64_t(width) * uint64_t(height) * 4 != fields.GetRest())
            return 1;
        const auto image = std::make_shared<CStoreImage>(width, height);
        if (!image->HasData())
            return 1;
        image->SetName(name);
        fields.ReadBytes(image->GetPixels(), fields.GetRest());
        item.SetImage(image);
    } else if (code == RECORD_SPRITE) {
        readPoint(&object->GetMore().position);
        float size[2] = {};
        if (fields.ReadFloats(size, 2) != 0 || !AreFinite(size, 2))
            return 1;
        std::copy(size, size + 2, object->GetMore().spriteSize);
    } else if (code == RECORD_LIGHT) {
        BYTE kind = 0, follows = 0;
        CSceneLight light;
        fields.ReadByte(&kind);
        fields.ReadByte(&follows);
        fields.ReadFloats(light.colour, 3);
        readPoint(&light.position);
        readPoint(&light.direction);
        fields.ReadFloats(&light.angle, 1);
        // The kind is checked before it is cast, so that light.kind never holds a value outside
        // its list.
        if (fields.HasFailed() || kind > CSceneLight::Spot || !AreFinite(light.colour, 3) ||
            !std::isfinite(light.angle))
            return 1;
        light.kind = CSceneLight::EKind(kind);
        light.followsCamera = follows != 0;
        object->GetMore().light = std::make_unique<CSceneLight>(light);
        scene::Notify(*object, ESceneChange::Look);
    }
    return fields.HasFailed();
}

int CModelParser::ReadMesh(CRecordStream& fields) {
    int32_t vertices = 0, points = 0, indices = 0;
    BYTE parts = 0;
    fields.ReadInt(&vertices);
    fields.ReadInt(&points);
    fields.ReadInt(&indices);
    fields.ReadByte(&parts);
    // The vertices beyond the points are copies of points, so there cannot be more points than
    // vertices. The subtraction below relies on this.
    if (fields.HasFailed() || vertices < 0 || points < 0 || points > vertices || indices < 0)
        return 1;
    // Memory of this size is only promised; it is taken when the bytes come.
    m_mesh = std::make_shared<CMesh>();
    m_mesh->pointCount = uint32_t(points);
    m_mesh->vertices = CPageArray<CMeshVertex>(size_t(vertices));
    m_mesh->indices = CPageArray<uint32_t>(size_t(indices));
    if (parts & 1)
        m_mesh->textureCoordinates = CPageArray<float>(size_t(vertices) * 2);
    if (parts & 2)
        m_mesh->colours = CPageArray<uint32_t>(size_t(vertices));
    m_meshAt = 0;
    // The copies have no memory yet and CountMeshBytes does not see them, so their four bytes each
    // are added here. With 10 vertices and 8 points, two copies add 8 bytes.
    m_meshSize = CountMeshBytes(*m_mesh) + size_t(vertices - points) * 4;
    // No piece will come for a mesh without bytes, so it is finished at once. Otherwise the next
    // record would be refused because a mesh is open.
    return m_meshSize == 0 ? EndMesh() : 0;
}

int CModelParser::ReadMeshPiece(CRecordStream& fields) {
    const size_t size = fields.GetRest();
    // m_meshAt never passes m_meshSize, so the subtraction cannot wrap. An empty piece is refused,
    // as it would bring the mesh no further.
    if (!m_mesh || size == 0 || size > m_meshSize - m_meshAt)
        return 1;
    // The copies come last, when everything else is there.
    if (m_meshAt + size > CountMeshBytes(*m_mesh) && m_mesh->copies.empty())
        m_mesh->copies.resize(m_mesh->vertices.size() - m_mesh->pointCount);
    // A piece may cross from one array into the next. If the first array has 100 bytes and the
    // second 60, then 50 bytes from position 80 put 20 into the first and 30 into the second. The
    // copies have to be sized before this, or their bytes would find no place.
    ForMeshBytes(*m_mesh, m_meshAt, size, [&](auto bytes) { fields.ReadBytes(bytes.data(), bytes.size()); });
    m_meshAt += size;
    return m_meshAt == m_meshSize ? EndMesh() : 0;
}

int CModelParser::ReadSameMesh(CRecordStream& fields) {
    int32_t number = 0;
    fields.ReadInt(&number);
    const CSceneObject* const first = fields.HasFailed() ? nullptr : Find(number);
    const CSceneObject* const object = scene::Find(m_objects.back());
    // The kinds must be equal because the kind decides how indices are grouped, and EndMesh
    // checked the shared mesh for the kind of the first object only.
    if (!first || !object || !first->mesh || first->kind != object->kind)
        return 1;
    CStoreItem(object->id).SetMesh(first->mesh);
    return 0;
}

// Checks a mesh when its last byte has come, works out its box and gives it to the last object.
// m_mesh is emptied first, which lets other records through again.
int CModelParser::EndMesh() {
    const std::shared_ptr<CMesh> mesh = std::move(m_mesh);
    m_mesh = nullptr;
    CSceneObject* const object = scene::Find(m_objects.back());
    if (!object)
        return 1;
    // Triangles take three indices, lines two and single points one; the number of indices must
    // divide evenly.
    const size_t each = object->kind == ESceneKind::Entity ? 3 : object->kind == ESceneKind::Lines ? 2 : 1;
    const size_t count = mesh->vertices.size();
    const auto isBelow = [](const auto& values, size_t limit) {
        return std::all_of(values.begin(), values.end(), [&](uint32_t value) { return value < limit; });
    };
    // Indices name vertices and copies name points, so each has its own limit. Code that uses them
    // as positions in the arrays depends on this test.
    if (mesh->indices.size() % each != 0 || !isBelow(mesh->indices, count) ||
        !isBelow(mesh->copies, mesh->pointCount))
        return Fail("A mesh is damaged");
    // A bad texture coordinate is replaced by 0 and the mesh is kept, while a bad position below
    // makes the whole model fail, since it would also spoil the box.
    for (float& coordinate : mesh->textureCoordinates)
        if (!std::isfinite(coordinate))
            coordinate = 0;
    for (size_t i = 0; i < count; ++i) {
        const float* const position = mesh->vertices[i].position;
        if (!AreFinite(position, 3))
            return Fail("A mesh is damaged");
        for (int axis = 0; axis < 3; ++axis) {
            // The stream carries no box, so it is gathered here: the first vertex sets both
            // corners and the later ones widen them.
            mesh->low[axis] = i == 0 ? position[axis] : std::min(mesh->low[axis], position[axis]);
            mesh->high[axis] = i == 0 ? position[axis] : std::max(mesh->high[axis], position[axis]);
        }
    }
    CStoreItem(object->id).SetMesh(mesh);
    return 0;
}

// Only numbers are stored, because either end may be an object that comes later in the stream.
// Connect finds out whether they exist.
int CModelParser::ReadConnection(BYTE code, CRecordStream& fields) {
    CConnection connection{0, 0, code == RECORD_LINK, {}};
    fields.ReadInt(&connection.from);
    fields.ReadInt(&connection.to);
    if (connection.isLink)
        fields.ReadText(&connection.name);
    if (!fields.HasFailed())
        m_connections.push_back(std::move(connection));
    return fields.HasFailed();
}

// Works in three steps whose order matters: targets are set, CanBeDrawn follows them through the
// whole model, and only then is the scene told and are links added.
int CModelParser::Connect() {
    // The scene hears of references only when they are known to end: it follows them when it deletes.
    std::vector<CSceneObject*> references;
    // Takes the targets back before Fail starts to delete, so that no half-checked reference is
    // followed then.
    const auto fail = [&](const char* fault) {
        for (CSceneObject* reference : references)
            reference->target = -1;
        return Fail(fault);
    };
    for (const CConnection& connection : m_connections) {
        CSceneObject* const from = Find(connection.from);
        const CSceneObject* const to = Find(connection.to);
        // A target can be given only to a reference, and only once, as one that has a target
        // already is refused. An object may have several links.
        if (!from || !to ||
            (!connection.isLink && (from->kind != ESceneKind::Reference || from->target != -1)))
            return fail("A reference or a link leads nowhere");
        if (!connection.isLink) {
            from->target = to->id;
            references.push_back(from);
        }
    }
    if (!CanBeDrawn())
        return fail("The model shows itself, or far too much");
    for (const CSceneObject* reference : references) {
        scene::detail::NoteReference(reference->target, reference->id);
        scene::Notify(*reference, ESceneChange::Geometry);
    }
    for (const CConnection& connection : m_connections)
        if (connection.isLink)
            CStoreItem(Find(connection.from)->id)
                .AddLink(CStoreItem(Find(connection.to)->id), connection.name);
    return 0;
}

// False for references that lead back to themselves, and for what would unfold too far.
bool CModelParser::CanBeDrawn() const {
    // What one object unfolds to: drawn counts itself and everything below, again for each place
    // where it is shown, and levels is the longest way down. Open means that its content is still
    // being visited, Done that its sums are final.
    struct CSum {
        double drawn = 1;
        int levels = 1;
        enum { Unseen, Open, Done } state = Unseen;
    };
    std::unordered_map<int, CSum> sums;
    // The way down is kept in a vector and not in nested calls, because chains of references have
    // no known length before this check and could use up the stack of the thread.
    std::vector<int> open{m_main.GetObject()};
    const auto forBelow = [](const CSceneObject& object, const auto& what) {
        for (const CSceneObject* child : object.children)
            what(child->id);
        if (object.target != -1)
            what(object.target);
    };
    while (!open.empty()) {
        const int id = open.back();
        // This stays valid while the map grows, since an unordered_map does not move its elements
        // when others are added.
        CSum& sum = sums[id];
        const CSceneObject* const object = scene::Find(id);
        // An id can be in the list twice if two objects led to it before its visit. The second
        // time it is Done and is only taken off.
        if (!object || sum.state == CSum::Done) {
            open.pop_back();
        } else if (sum.state == CSum::Unseen) {
            sum.state = CSum::Open;
            bool isEndless = false;
            // Whatever is still Open lies on the way from the main object to this one, so meeting
            // it again closes a loop. Objects that are Done are not visited again, however many
            // references share them.
            forBelow(*object, [&](int below) {
                const auto known = sums.find(below);
                if (known == sums.end() || known->second.state == CSum::Unseen)
                    open.push_back(below);
                else if (known->second.state == CSum::Open)
                    isEndless = true;
            });
            if (isEndless)
                return false;
        } else {
            // The object is on top again, so everything below it is Done and can be added up. If a
            // definition unfolds to 10 objects, each reference to it counts 11, and an item that
            // holds three such references counts 34.
            open.pop_back();
            forBelow(*object, [&](int below) {
                const CSum& other = sums[below];
                sum.drawn += other.drawn;
                sum.levels = std::max(sum.levels, other.levels + 1);
            });
            sum.state = CSum::Done;
            // Tested for each object as soon as it is summed, so a model that unfolds too far is
            // given up early.
            if (sum.drawn > MODEL_MOST_DRAWN || sum.levels > MODEL_DEEPEST)
                return false;
        }
    }
    return true;
}
