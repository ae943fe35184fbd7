/*
 * Writes a model to an open file as plain bytes and reads it back. The stream has no tags, so
 * WriteModel and ReadModel must name the same fields in the same order and with the same sizes; a
 * change to one needs the same change in the other. CSender and CReceiver each remember the first
 * failure and do nothing useful after it, so the callers can go through all fields and ask IsSound
 * at the end. ReadModel also checks counts, indices and the order of nodes, on which code such as
 * BuildDocument relies.
 */
#include "libs/conversion/ModelTransfer.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <new>

#include "libs/store/StoreImage.h"

namespace {

class CSender {
public:
    explicit CSender(int file) : m_file(file) {}

    void Bytes(const void* bytes, size_t size) {
        const char* next = static_cast<const char*>(bytes);
        while (size > 0 && m_isSound) {
            // A pipe or a full disk may take only a part: of 10 bytes 4 may go, and the next round
            // sends the other 6. A signal before the first byte is no failure, and the same bytes
            // are tried again.
            const ssize_t done = write(m_file, next, size);
            if (done < 0 && errno == EINTR)
                continue;
            // When nothing was written, the sums below come out wrong, but the flag ends the loop
            // before they are used.
            m_isSound = done > 0;
            next += done;
            size -= static_cast<size_t>(done);
        }
    }
    template <class T>
    void Value(const T& value) {
        // The bytes go out as they lie in memory, so a type with pointers or a destructor of its
        // own must not get here. Whole arrays such as a colour or a matrix are allowed.
        static_assert(std::is_trivially_copyable_v<T>);
        Bytes(&value, sizeof value);
    }
    template <class List>
    void Array(const List& list) {
        // The count goes first, always in 64 bits, since CReceiver::Count reads it that way. An
        // empty list is eight zero bytes and nothing else.
        Value(uint64_t(list.size()));
        Bytes(list.data(), list.size() * sizeof(*list.data()));
    }
    bool IsSound() const { return m_isSound; }

private:
    const int m_file;
    bool m_isSound = true;
};

// Once something is wrong, everything that follows is empty.
class CReceiver {
public:
    explicit CReceiver(const CInputFile& file) : m_file(file) {}

    void Bytes(void* target, size_t size) {
        m_isSound = m_isSound && m_file.Read(m_next, target, size);
        // The position also moves after a failure. That does no harm, because nothing is read or
        // compared any more once the flag is down.
        m_next += size;
    }
    template <class T>
    T Value() {
        T value{};
        Bytes(&value, sizeof value);
        // A read that failed may have filled the value in part, so a fresh zero is returned
        // instead.
        return m_isSound ? value : T{};
    }
    // Never more than the file can hold.
    size_t Count(size_t size) {
        const auto count = Value<uint64_t>();
        // Dividing what is left avoids a product that could overflow: with 100 bytes left and 12
        // for each element, 8 pass and 9 fail. Without this bound a wrong count would ask for any
        // amount of memory before the first element is read.
        m_isSound = m_isSound && count <= (m_file.GetSize() - m_next) / size;
        return m_isSound ? static_cast<size_t>(count) : 0;
    }
    template <class List>
    List Array() {
        List list(Count(sizeof(*List().data())));
        Bytes(list.data(), list.size() * sizeof(*list.data()));
        return list;
    }
    std::string Text() {
        std::string text(Count(1), '\0');
        Bytes(text.data(), text.size());
        return text;
    }
    void Check(bool isSound) { m_isSound = m_isSound && isSound; }
    bool IsSound() const { return m_isSound; }

private:
    const CInputFile& m_file;
    uint64_t m_next = 0;
    bool m_isSound = true;
};

// The vertices are pointCount points followed by copies, and each copy names the point it belongs
// to: 10 vertices with 8 points need 2 copies, both with numbers below 8. corners is how many
// indices make one element.
void CheckMesh(const CMesh& mesh, size_t corners, CReceiver& from) {
    const size_t vertices = mesh.vertices.size();
    const auto isBelow = [](const auto& list, size_t limit) {
        return std::all_of(list.begin(), list.end(), [&](uint32_t index) { return index < limit; });
    };
    bool isFinite = true;
    for (int axis = 0; axis < 3; ++axis)
        isFinite = isFinite && std::isfinite(mesh.low[axis]) && std::isfinite(mesh.high[axis]);
    // The order counts: pointCount is compared with the vertices first, so the subtraction after
    // it cannot wrap around. Texture coordinates and colours may be missing, but not be there for
    // only some of the vertices.
    from.Check(isFinite && mesh.pointCount <= vertices && mesh.copies.size() == vertices - mesh.pointCount &&
               mesh.indices.size() % corners == 0 && isBelow(mesh.indices, vertices) &&
               isBelow(mesh.copies, mesh.pointCount) &&
               (mesh.textureCoordinates.empty() || mesh.textureCoordinates.size() == vertices * 2) &&
               (mesh.colours.empty() || mesh.colours.size() == vertices));
}

}  // namespace

bool WriteModel(const CImportedModel& model, const std::string& fault, int file) {
    CSender to(file);
    to.Array(fault);
    to.Value(uint64_t(model.materials.size()));
    for (const CImportedMaterial& material : model.materials) {
        to.Array(material.name);
        to.Value(material.colour);
        to.Value(material.hasColour);
        to.Array(material.picture);
        // A picture is sent with the first material that names it. Later ones get the size 0 by 0,
        // just like materials without an image, and the reader tells them apart by the name of the
        // picture.
        const CStoreImage* image = material.image.get();
        // Materials often share a picture; one copy does.
        for (const CImportedMaterial* other = model.materials.data(); image && other < &material; ++other)
            if (other->image && other->picture == material.picture)
                image = nullptr;
        to.Value(image ? image->GetWidth() : 0);
        to.Value(image ? image->GetHeight() : 0);
        if (image)
            to.Bytes(image->GetPixels(), size_t(image->GetWidth()) * size_t(image->GetHeight()) * 4);
    }
    to.Value(uint64_t(model.meshes.size()));
    for (const CImportedMesh& entry : model.meshes) {
        to.Array(entry.name);
        to.Value(entry.material);
        // The reader takes 0 for triangles, 1 for lines and 2 for points, so the order of the
        // enumeration is a part of the format.
        to.Value(int(entry.kind));
        const CMesh& mesh = *entry.mesh;
        to.Value(mesh.pointCount);
        to.Array(mesh.vertices);
        to.Array(mesh.copies);
        to.Array(mesh.indices);
        to.Array(mesh.textureCoordinates);
        to.Array(mesh.colours);
        to.Value(mesh.low);
        to.Value(mesh.high);
    }
    to.Value(uint64_t(model.nodes.size()));
    for (const CImportedNode& node : model.nodes) {
        to.Array(node.name);
        to.Value(node.matrix);
        to.Array(node.meshes);
        to.Value(node.parent);
    }
    to.Value(model.metresPerUnit);
    to.Value(model.up);
    return to.IsSound();
}

// The model should come in empty, since the mesh numbers in the nodes count from its first mesh.
// After false it may hold a part of the data and is of no use.
bool ReadModel(const CInputFile& file, CImportedModel* model, std::string* fault) {
    CReceiver from(file);
    *fault = from.Text();
    // The size given is less than what one entry takes, as the length of its name alone has eight
    // bytes. So a correct file passes, and a wrong count is still held down by the size of the
    // file.
    const size_t materials = from.Count(sizeof(float));
    for (size_t index = 0; index < materials && from.IsSound(); ++index) {
        CImportedMaterial& material = model->materials.emplace_back();
        material.name = from.Text();
        // Value cannot return an array, so colours, bounds and matrices are read in place.
        from.Bytes(material.colour, sizeof material.colour);
        // Read as a char because a bool may hold nothing but 0 or 1, and the byte could be
        // something else.
        material.hasColour = from.Value<char>() != 0;
        material.picture = from.Text();
        const int width = from.Value<int>(), height = from.Value<int>();
        // Four bytes a pixel, so there can be no more pixels than a quarter of the file. The
        // product is taken in 64 bits, as 65536 by 65536 would not fit into an int.
        if (width > 0 && height > 0 && uint64_t(width) * uint64_t(height) <= file.GetSize() / 4) {
            material.image = std::make_shared<CStoreImage>(width, height);
            from.Check(material.image->HasData());
            if (from.IsSound())
                from.Bytes(material.image->GetPixels(), size_t(width) * size_t(height) * 4);
        } else {
            // Only 0 by 0 is allowed here; a size that is negative, too large or zero on one side
            // ends the reading. The image is then taken from an earlier material with the same
            // picture, and stays null if there is none.
            from.Check(width == 0 && height == 0);
            for (const CImportedMaterial& other : model->materials)
                if (!material.picture.empty() && other.picture == material.picture && other.image)
                    material.image = other.image;
        }
    }
    const size_t meshes = from.Count(sizeof(uint64_t));
    for (size_t index = 0; index < meshes && from.IsSound(); ++index) {
        CImportedMesh& entry = model->meshes.emplace_back();
        entry.name = from.Text();
        entry.material = from.Value<int>();
        const int kind = from.Value<int>();
        from.Check(entry.material >= -1 && entry.material < int(materials) && kind >= 0 && kind <= 2);
        entry.kind = kind == 0 ? CImportedMesh::triangles : kind == 1 ? CImportedMesh::lines : CImportedMesh::points;
        auto mesh = std::make_shared<CMesh>();
        mesh->pointCount = from.Value<uint32_t>();
        mesh->vertices = from.Array<CPageArray<CMeshVertex>>();
        mesh->copies = from.Array<std::vector<uint32_t>>();
        mesh->indices = from.Array<CPageArray<uint32_t>>();
        mesh->textureCoordinates = from.Array<CPageArray<float>>();
        mesh->colours = from.Array<CPageArray<uint32_t>>();
        from.Bytes(mesh->low, sizeof mesh->low);
        from.Bytes(mesh->high, sizeof mesh->high);
        // Only a kind from 0 to 2 is still sound here, so this gives 3, 2 or 1 corners and the
        // remainder in CheckMesh never divides by zero.
        if (from.IsSound())
            CheckMesh(*mesh, size_t(3 - kind), from);
        entry.mesh = std::move(mesh);
    }
    const size_t nodes = from.Count(sizeof(uint64_t));
    for (size_t index = 0; index < nodes && from.IsSound(); ++index) {
        CImportedNode& node = model->nodes.emplace_back();
        node.name = from.Text();
        from.Bytes(node.matrix, sizeof node.matrix);
        node.meshes = from.Array<std::vector<int>>();
        node.parent = from.Value<int>();
        // The first node must have no parent and all others must have one that stands before them.
        // So the nodes form one tree without circles, and a single pass can build it.
        from.Check(node.parent >= -1 && node.parent < int(index) && (index == 0 || node.parent >= 0) &&
                   std::all_of(node.meshes.begin(), node.meshes.end(),
                               [&](int mesh) { return mesh >= 0 && mesh < int(meshes); }));
    }
    model->metresPerUnit = from.Value<float>();
    model->up = from.Value<char>();
    // A message without nodes is sound too: true means that the bytes could be read, not that
    // there is a model. The caller still has to look at fault.
    from.Check(!fault->empty() || !model->nodes.empty());
    return from.IsSound();
}
