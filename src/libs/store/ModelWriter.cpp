/*
 * Turns a scene document into bytes on demand. The first GetChunk numbers the objects and puts the
 * mark, the added records and the header into m_ready; each turn of its loop then adds one object,
 * one mesh piece or the closing connections, until there are enough bytes. Objects refer to one
 * another by those numbers, not by their ids. Between calls, m_entries keeps bare pointers into
 * the scene.
 */
#include "libs/store/ModelWriter.h"

#include <algorithm>

#include "libs/store/MeshBytes.h"
#include "libs/store/ModelFormat.h"
#include "libs/store/StoreImage.h"

// What lies in m_ready after m_taken is written but not yet handed out. A failure can come only
// from Begin, before any byte is out, and leaves m_step at Fresh, so that another call starts
// over.
int CModelWriter::GetChunk(size_t size, std::vector<BYTE>* chunk) {
    chunk->clear();
    if (m_step == Fresh && !Begin())
        return STREAM_FAILED;
    while (m_ready.size() - m_taken < size && m_step != Ended) {
        // A mesh goes out whole before the next object: its pieces carry no object number and
        // belong to the RECORD_MESH before them.
        if (m_mesh) {
            WriteMeshPiece();
        } else if (m_next < m_entries.size()) {
            WriteObject(m_entries[m_next], int(m_next) + 1);
            ++m_next;
        } else {
            WriteConnections();
            AddFrame(RECORD_END, CRecordStream());
            m_step = Ended;
        }
    }
    const size_t count = std::min(size, m_ready.size() - m_taken);
    const auto from = m_ready.begin() + ptrdiff_t(m_taken);
    chunk->assign(from, from + ptrdiff_t(count));
    m_taken += count;
    // If the size is met exactly before the connections are written, this still gives STREAM_MORE,
    // and the next call brings the rest.
    if (m_taken == m_ready.size()) {
        m_ready.clear();
        m_taken = 0;
        return m_step == Ended ? STREAM_COMPLETE : STREAM_MORE;
    }
    // Small pieces must not move the rest each time.
    if (m_taken > m_ready.size() / 2) {
        // With 100 bytes ready and pieces of 10, nothing moves until 60 are taken; then the 40
        // left move to the front at once.
        m_ready.erase(m_ready.begin(), m_ready.begin() + ptrdiff_t(m_taken));
        m_taken = 0;
    }
    return STREAM_MORE;
}

// Goes on from where GetChunk stopped, so after earlier chunks it gives only the rest.
bool CModelWriter::Write(std::vector<BYTE>* bytes) {
    bytes->clear();
    std::vector<BYTE> chunk;
    for (int state = STREAM_MORE; state != STREAM_COMPLETE;) {
        state = GetChunk(1 << 20, &chunk);
        if (state == STREAM_FAILED)
            return false;
        bytes->insert(bytes->end(), chunk.begin(), chunk.end());
    }
    return true;
}

bool CModelWriter::Begin() {
    const CSceneObject* const main = scene::Find(m_main.GetObject());
    if (!main)
        return false;
    m_ready.assign(std::begin(MODEL_MARK), std::end(MODEL_MARK));
    for (const auto& record : m_records) {
        CRecordStream fields;
        if (record->Write(fields) != 0)
            return false;
        if (!fields.GetWritten().empty())
            AddRecord(fields.GetWritten());
    }
    CRecordStream header;
    header.WriteInt(MODEL_VERSION);
    AddFrame(RECORD_HEADER, header);
    // Owners come before what they hold, siblings in their order.
    m_entries.push_back({main, 0});
    // The vector grows during the walk, so it goes by index; object refers to the scene and stays
    // good when push_back moves the entries. If main holds A and B, and A holds C, the numbers are
    // main 1, A 2, B 3 and C 4, and the owner of C is 2. Main has owner 0, which is nobody's
    // number.
    for (size_t i = 0; i < m_entries.size(); ++i) {
        const CSceneObject& object = *m_entries[i].object;
        m_numbers[object.id] = int(i) + 1;
        const int number = int(i) + 1;
        object.ForOwnChildren([&](const CSceneObject* child) { m_entries.push_back({child, number}); });
    }
    m_step = Objects;
    return true;
}

// The size counts the code byte too: 12 bytes of fields give 13, and the end frame, without
// fields, gives 1. In AddRecord the code is already among the bytes, so nothing is added there.
void CModelWriter::AddFrame(BYTE code, const CRecordStream& fields) {
    const std::vector<BYTE>& bytes = fields.GetWritten();
    CRecordStream frame;
    frame.WriteInt(int32_t(bytes.size() + 1));
    frame.WriteByte(code);
    m_ready.insert(m_ready.end(), frame.GetWritten().begin(), frame.GetWritten().end());
    m_ready.insert(m_ready.end(), bytes.begin(), bytes.end());
}

void CModelWriter::AddRecord(const std::vector<BYTE>& bytes) {
    CRecordStream size;
    size.WriteInt(int32_t(bytes.size()));
    m_ready.insert(m_ready.end(), size.GetWritten().begin(), size.GetWritten().end());
    m_ready.insert(m_ready.end(), bytes.begin(), bytes.end());
}

// The frames after RECORD_OBJECT do not repeat the object's number, so they must follow it
// directly. The mesh comes last, because later turns of GetChunk write its pieces.
void CModelWriter::WriteObject(const CEntry& entry, int number) {
    const CSceneObject& object = *entry.object;
    CRecordStream fields;
    fields.WriteInt(number);
    fields.WriteInt(entry.owner);
    fields.WriteByte(BYTE(object.kind));
    fields.WriteText(number == 1 ? CTextString() : object.name);  // each process numbers its documents anew
    AddFrame(RECORD_OBJECT, fields);
    if (object.matrix) {
        CRecordStream matrix;
        matrix.WriteFloats(object.matrix->m, 16);
        AddFrame(RECORD_MATRIX, matrix);
    }
    WriteLook(object);
    if (object.more)
        WriteMore(object);
    if (!object.mesh)
        return;
    // An existing entry is left alone, so first->second is the first object with this mesh. If
    // objects 3 and 7 share mesh and kind, 7 gets only a RECORD_SAME_MESH with 3; if their kinds
    // differ, the mesh is written again.
    const auto [first, isNew] = m_meshes.emplace(std::pair(object.mesh.get(), object.kind), number);
    if (!isNew) {
        CRecordStream same;
        same.WriteInt(first->second);
        AddFrame(RECORD_SAME_MESH, same);
    } else {
        const CMesh& mesh = *object.mesh;
        CRecordStream sizes;
        sizes.WriteInt(int32_t(mesh.vertices.size()));
        sizes.WriteInt(int32_t(mesh.pointCount));
        sizes.WriteInt(int32_t(mesh.indices.size()));
        // 1 stands for texture coordinates and 2 for colours, so a mesh with both has 3.
        sizes.WriteByte(BYTE((mesh.textureCoordinates.empty() ? 0 : 1) | (mesh.colours.empty() ? 0 : 2)));
        AddFrame(RECORD_MESH, sizes);
        m_mesh = object.mesh;
        m_meshAt = 0;
    }
}

// A mesh of two and a half pieces takes three frames; the fourth call finds nothing left, writes
// no frame and clears m_mesh, which lets the next object come. A mesh without bytes gets no piece
// at all.
void CModelWriter::WriteMeshPiece() {
    const size_t count = std::min(MODEL_PIECE, CountMeshBytes(*m_mesh) - m_meshAt);
    if (count == 0) {
        m_mesh = nullptr;
        return;
    }
    CRecordStream piece;
    ForMeshBytes(*m_mesh, m_meshAt, count, [&](auto bytes) { piece.WriteBytes(bytes.data(), bytes.size()); });
    AddFrame(RECORD_MESH_PIECE, piece);
    m_meshAt += count;
}

void CModelWriter::WriteLook(const CSceneObject& object) {
    const CStoreItem item(object.id);
    CDisplayState state;
    CNodeLayer layer;
    CNodeFlags flags;
    CNodeStyle style;
    item.GetDisplayState(&state);
    item.GetLayer(&layer);
    item.GetNodeFlags(&flags);
    item.GetStyle(&style);
    CTextString stateName;
    state.Get(&stateName);
    std::vector<std::pair<CTextString, CTextString>> values;
    for (const char* name : STYLE_NAMES)
        if (CTextString value; style.GetValue(name, &value))
            values.emplace_back(name, value);
    const std::vector<CTextString> flagNames = flags.GetAll();
    const auto* const more = object.more.get();
    const std::set<CTextString> names = more ? more->GetDocumentNames() : std::set<CTextString>();
    // An object with nothing set gets no frame. Where more is null, its parts count as empty, here
    // and below.
    if (stateName.IsEmpty() && layer.Get().IsEmpty() && flagNames.empty() && values.empty() &&
        (!more || (more->label.IsEmpty() && names.empty() && more->options.empty())))
        return;

    CRecordStream fields;
    // The count comes first, since several lists follow one another in the frame and nothing else
    // marks where one ends.
    const auto writeNames = [&](const auto& names) {
        fields.WriteInt(int32_t(names.size()));
        for (const CTextString& name : names)
            fields.WriteText(name);
    };
    const auto writePairs = [&](const auto& pairs) {
        fields.WriteInt(int32_t(pairs.size()));
        for (const auto& [key, text] : pairs) {
            fields.WriteText(key);
            fields.WriteText(text);
        }
    };
    fields.WriteText(stateName);
    fields.WriteText(layer.Get());
    fields.WriteText(more ? more->label : CTextString());
    writeNames(flagNames);
    writeNames(names);
    writePairs(values);
    writePairs(more ? more->options : std::map<CTextString, CTextString>());
    AddFrame(RECORD_LOOK, fields);
}

void CModelWriter::WriteMore(const CSceneObject& object) {
    const CSceneObject::CMore& more = *object.more;
    const auto writePoint = [](CRecordStream& fields, const CVector3& p) { fields.WriteFloats(&p.x, 3); };
    if (!more.texts.empty()) {
        CRecordStream fields;
        fields.WriteInt(int32_t(more.texts.size()));
        for (const auto& [key, text] : more.texts) {
            fields.WriteText(key);
            fields.WriteText(text);
        }
        AddFrame(RECORD_TEXTS, fields);
    }
    for (const auto& [name, points] : more.pointLists) {
        CRecordStream fields;
        fields.WriteText(name);
        // Points that are not finite are dropped. No count is written, so only the frame's size
        // tells how many there are; a list that loses all its points still gets a frame with its
        // name.
        for (const CVector3& point : points)
            if (point.IsFinite())
                writePoint(fields, point);
        AddFrame(RECORD_POINTS, fields);
    }
    if (more.camera && more.camera->IsValid()) {
        CRecordStream fields;
        writePoint(fields, more.camera->eye);
        writePoint(fields, more.camera->target);
        writePoint(fields, more.camera->up);
        fields.WriteFloats(&more.camera->width, 1);
        fields.WriteFloats(&more.camera->height, 1);
        fields.WriteFloats(more.viewport, 4);
        fields.WriteText(more.camera->projection);
        AddFrame(RECORD_CAMERA, fields);
    }
    if (more.image && more.image->HasData()) {
        CRecordStream fields;
        fields.WriteText(more.image->GetName());
        fields.WriteInt(more.image->GetWidth());
        fields.WriteInt(more.image->GetHeight());
        fields.WriteBytes(more.image->GetPixels(),
                          size_t(more.image->GetWidth()) * size_t(more.image->GetHeight()) * 4);
        AddFrame(RECORD_IMAGE, fields);
    }
    if (object.kind == ESceneKind::Sprite) {
        CRecordStream fields;
        writePoint(fields, more.position);
        fields.WriteFloats(more.spriteSize, 2);
        AddFrame(RECORD_SPRITE, fields);
    }
    if (more.light) {
        CRecordStream fields;
        fields.WriteByte(BYTE(more.light->kind));
        fields.WriteByte(more.light->followsCamera);
        fields.WriteFloats(more.light->colour, 3);
        writePoint(fields, more.light->position);
        writePoint(fields, more.light->direction);
        fields.WriteFloats(&more.light->angle, 1);
        AddFrame(RECORD_LIGHT, fields);
    }
}

// Runs after the last object, so both numbers in a frame belong to objects already written, even
// when object 2 points to object 5.
void CModelWriter::WriteConnections() {
    for (size_t i = 0; i < m_entries.size(); ++i) {
        const CSceneObject& object = *m_entries[i].object;
        // A target outside the document has no number and leaves no frame.
        if (const auto target = m_numbers.find(object.target); target != m_numbers.end()) {
            CRecordStream fields;
            fields.WriteInt(int(i) + 1);
            fields.WriteInt(target->second);
            AddFrame(RECORD_TARGET, fields);
        }
        // Looks outside the document belong to the viewer.
        for (const CSceneLink& link : object.links)
            if (const auto look = m_numbers.find(link.look); look != m_numbers.end()) {
                CRecordStream fields;
                fields.WriteInt(int(i) + 1);
                fields.WriteInt(look->second);
                fields.WriteText(link.name);
                AddFrame(RECORD_LINK, fields);
            }
    }
}
