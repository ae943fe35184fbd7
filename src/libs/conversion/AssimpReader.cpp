/*
 * Turns a file that assimp can parse into a CImportedModel. ReadWithAssimp gives the library a
 * file handler that checks paths against the model's folder and a progress handler that can stop
 * it, then converts materials, meshes and nodes in that order. Nodes come last because they refer
 * to meshes by new numbers, known once unusable meshes have been left out. The scene belongs to
 * the importer and goes with it, so what is kept is copied out before the function returns.
 */
#include "libs/conversion/AssimpReader.h"

#include <assimp/DefaultIOSystem.h>
#include <assimp/GltfMaterial.h>
#include <assimp/ProgressHandler.hpp>
#include <assimp/config.h>
#include <assimp/postprocess.h>
#include <assimp/scene.h>

#include <assimp/Importer.hpp>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <unordered_map>

#include "libs/geometry/MeshNormals.h"
#include "libs/store/StoreImage.h"
#include "platform/kernel/Files.h"

namespace {

constexpr int kDeepest = 150;  // the document adds levels of its own
constexpr size_t kMostNodes = 1000000;

// Files beside the model, and below its folder; nothing else, whatever the model says.
class CFolderFiles : public Assimp::DefaultIOSystem {
public:
    explicit CFolderFiles(const std::string& model) : m_folder(Resolve(std::filesystem::path(model).parent_path())) {}

    bool Exists(const char* file) const override { return IsInside(file) && DefaultIOSystem::Exists(file); }
    Assimp::IOStream* Open(const char* file, const char* mode) override {
        return IsInside(file) && mode && mode[0] == 'r' ? DefaultIOSystem::Open(file, mode) : nullptr;
    }

private:
    static std::filesystem::path Resolve(const std::filesystem::path& path) {
        std::error_code error;
        // Links and .. are resolved before paths are compared, as far as the path exists. By its
        // text alone, a name such as textures/../../other.png would seem to lie below the folder.
        return std::filesystem::weakly_canonical(std::filesystem::absolute(path, error), error);
    }
    bool IsInside(const char* file) const {
        const std::filesystem::path path = Resolve(file);
        std::error_code error;
        // Compares whole parts of the path, not characters: /work/car2/a.bin does not lie in
        // /work/car, though the text begins alike. A path that does not exist passes, and Exists
        // or Open finds that out; a folder or a device does not.
        return std::mismatch(m_folder.begin(), m_folder.end(), path.begin(), path.end()).first == m_folder.end() &&
               (!std::filesystem::exists(path, error) || std::filesystem::is_regular_file(path, error));
    }

    const std::filesystem::path m_folder;
};

class CProgress : public Assimp::ProgressHandler {
public:
    explicit CProgress(const CImportOptions& options) : m_options(options) {}
    bool Update(float done) override {
        if (m_options.progress && done >= 0)
            m_options.progress(done);
        // False makes assimp give up, and ReadFile then returns no scene. Without an isCancelled
        // function the reading goes on.
        return !(m_options.isCancelled && m_options.isCancelled());
    }

private:
    const CImportOptions& m_options;
};

// One vertex of a file, with all that makes it different from others in the same point.
struct CCorner {
    float position[3] = {}, texture[2] = {};
    int16_t normal[4] = {};
    uint32_t colour = 0;
    bool operator==(const CCorner& other) const { return std::memcmp(this, &other, sizeof *this) == 0; }
};
static_assert(sizeof(CCorner) == 32);  // no gaps, so bytes can be compared

// Mixes the value four bytes at a time, so kSize must be a multiple of four; with 10, the third
// step would read two bytes too many. The shift brings high bits down, since multiplying carries
// changes only upwards and a hash table may use the low bits.
template <size_t kSize, class Value>
uint64_t HashBytes(const Value& value) {
    uint64_t hash = 0;
    for (size_t at = 0; at < kSize; at += 4) {
        uint32_t word;
        std::memcpy(&word, reinterpret_cast<const char*>(&value) + at, 4);
        hash = (hash ^ word) * 0x9E3779B97F4A7C15u;
        hash ^= hash >> 29;
    }
    return hash;
}

struct CCornerHash {
    size_t operator()(const CCorner& corner) const { return HashBytes<sizeof(CCorner)>(corner); }
};
struct CPointHash {
    size_t operator()(const std::array<float, 3>& point) const { return HashBytes<12>(point); }
};

// Joins equal points, and keeps what the file says of normals, pictures and colours.
CMeshPointer MakeFromFile(const aiMesh& from, unsigned corners) {
    // Every distinct corner gets one number. The first corner at a point goes to kept, and its
    // number there is also that of the point. Further corners at the same point, with another
    // normal, texture place or colour, go to others, and copies holds the point of each. In the
    // end others is put behind kept, so points come first and a copy can be traced back to its
    // point.
    std::unordered_map<std::array<float, 3>, uint32_t, CPointHash> points;
    std::unordered_map<CCorner, uint32_t, CCornerHash> vertices;
    std::vector<CCorner> kept;         // one for each point, then the others
    std::vector<CCorner> others;
    std::vector<uint32_t> copies;
    std::vector<uint32_t> indices;
    // The number given to each vertex of the file, so that a vertex shared by several faces is
    // converted once; 0xFFFFFFFF means not seen yet.
    std::vector<uint32_t> numbers(from.mNumVertices, 0xFFFFFFFF);
    constexpr uint32_t kOther = 0x80000000;
    const bool isCloud = from.mNumFaces == 0;
    for (unsigned face = 0; face < (isCloud ? from.mNumVertices : from.mNumFaces); ++face) {
        aiFace single;
        if (isCloud) {
            single.mNumIndices = 1;
            // aiFace frees mIndices with delete[] when it goes, so the array has to come from
            // new[] and must not be freed here.
            single.mIndices = new unsigned[1]{face};
        }
        const aiFace& polygon = isCloud ? single : from.mFaces[face];
        if (polygon.mNumIndices != corners || !polygon.mIndices)
            continue;
        bool isSound = true;
        for (unsigned corner = 0; corner < corners; ++corner) {
            const unsigned index = polygon.mIndices[corner];
            // One bad corner drops the whole face, since leaving out just that corner would shift
            // the grouping of the indices after it. The range is tested first, so that a wild
            // index never reaches mVertices.
            isSound = isSound && index < from.mNumVertices && std::isfinite(from.mVertices[index].x) &&
                      std::isfinite(from.mVertices[index].y) && std::isfinite(from.mVertices[index].z);
        }
        if (!isSound)
            continue;
        for (unsigned corner = 0; corner < corners; ++corner) {
            const unsigned index = polygon.mIndices[corner];
            uint32_t& number = numbers[index];
            if (number == 0xFFFFFFFF) {
                CCorner vertex;
                const aiVector3D& position = from.mVertices[index];
                // Adding 0 turns -0 into 0. Points are hashed by their bytes but compared as
                // floats, so without it two equal keys could have different hashes, and the same
                // place would count as two points.
                const std::array<float, 3> point = {position.x + 0.0f, position.y + 0.0f, position.z + 0.0f};
                std::copy_n(point.data(), 3, vertex.position);
                if (from.HasNormals()) {
                    aiVector3D normal = from.mNormals[index];
                    // NormalizeSafe leaves a normal of length zero as it is, instead of dividing
                    // by zero. The parts are then stored as whole numbers: 1 becomes 32767, and
                    // 0.6 becomes 19660.
                    normal.NormalizeSafe();
                    for (int axis = 0; axis < 3; ++axis)
                        vertex.normal[axis] =
                            std::isfinite(normal[axis]) ? int16_t(std::lrint(normal[axis] * 32767)) : int16_t(0);
                }
                if (from.HasTextureCoords(0))
                    for (int axis = 0; axis < 2; ++axis)
                        vertex.texture[axis] = std::isfinite(from.mTextureCoords[0][index][axis])
                                                   ? from.mTextureCoords[0][index][axis]
                                                   : 0;
                // Four parts in one number, the first in the lowest byte: 1, 0.5, 0, 1 become 255,
                // 128, 0, 255 and so 0xFF0080FF.
                if (from.HasVertexColors(0))
                    for (int part = 0; part < 4; ++part)
                        vertex.colour |= uint32_t(std::lrint(std::clamp(from.mColors[0][index][part], 0.0f, 1.0f) * 255))
                                         << (8 * part);
                const auto [place, isNew] = vertices.try_emplace(vertex, 0);
                if (isNew) {
                    const auto [known, isFirst] = points.try_emplace(point, uint32_t(kept.size()));
                    if (isFirst) {
                        place->second = uint32_t(kept.size());
                        kept.push_back(vertex);
                    } else {
                        place->second = uint32_t(others.size()) | kOther;
                        others.push_back(vertex);
                        copies.push_back(known->second);
                    }
                }
                number = place->second;
            }
            indices.push_back(number);
        }
    }
    // No usable face: null, and the caller leaves the mesh out. From here on kept has at least one
    // entry, which the first values of low and high rely on.
    if (indices.empty())
        return nullptr;
    const auto pointCount = uint32_t(kept.size());
    kept.insert(kept.end(), others.begin(), others.end());
    auto mesh = std::make_shared<CMesh>();
    mesh->pointCount = pointCount;
    mesh->copies = std::move(copies);
    mesh->vertices = CPageArray<CMeshVertex>(kept.size());
    if (from.HasTextureCoords(0))
        mesh->textureCoordinates = CPageArray<float>(kept.size() * 2);
    if (from.HasVertexColors(0))
        mesh->colours = CPageArray<uint32_t>(kept.size());
    std::copy_n(kept[0].position, 3, mesh->low);
    std::copy_n(kept[0].position, 3, mesh->high);
    for (size_t index = 0; index < kept.size(); ++index) {
        const CCorner& vertex = kept[index];
        std::copy_n(vertex.position, 3, mesh->vertices[index].position);
        std::copy_n(vertex.normal, 4, mesh->vertices[index].normal);
        if (!mesh->textureCoordinates.empty())
            std::copy_n(vertex.texture, 2, &mesh->textureCoordinates[index * 2]);
        if (!mesh->colours.empty())
            mesh->colours[index] = vertex.colour;
        for (int axis = 0; axis < 3; ++axis) {
            mesh->low[axis] = std::min(mesh->low[axis], vertex.position[axis]);
            mesh->high[axis] = std::max(mesh->high[axis], vertex.position[axis]);
        }
    }
    mesh->indices = CPageArray<uint32_t>(indices.size());
    // Marked numbers count within others and move behind the points: with 8 points, 0x80000001
    // becomes 1 + 8 = 9, while an unmarked 5 stays 5.
    for (size_t index = 0; index < indices.size(); ++index)
        mesh->indices[index] = indices[index] & kOther ? (indices[index] & ~kOther) + pointCount : indices[index];
    if (from.HasNormals() || corners < 3)
        return mesh;
    // The same points, with normals of our own.
    CPageArray<float> places(size_t(pointCount) * 3);
    for (uint32_t point = 0; point < pointCount; ++point)
        std::copy_n(mesh->vertices[point].position, 3, &places[size_t(point) * 3]);
    for (uint32_t& index : mesh->indices)
        index = mesh->GetPoint(index);
    return MakeMesh(std::move(places), std::move(mesh->indices));
}

// From within the file, or from its folder.
std::shared_ptr<CStoreImage> ReadPicture(const aiScene& scene, const std::string& name, const std::string& model) {
    auto image = std::make_shared<CStoreImage>();
    if (const aiTexture* inside = scene.GetEmbeddedTexture(name.c_str())) {
        // A height of zero marks a picture file kept whole in the model; mWidth is then its size
        // in bytes, not in pixels.
        if (inside->mHeight == 0) {
            image->LoadFromMemory(reinterpret_cast<const BYTE*>(inside->pcData), inside->mWidth);
        } else {
            *image = CStoreImage(int(std::min(inside->mWidth, 32768u)), int(std::min(inside->mHeight, 32768u)));
            for (int row = 0; row < image->GetHeight(); ++row)
                for (int column = 0; column < image->GetWidth(); ++column) {
                    // Rows are found by the full width of the texture even when the image was cut:
                    // at a width of 40000 the image has 32768 columns, but row 1 still starts at
                    // texel 40000.
                    const aiTexel& texel = inside->pcData[size_t(row) * inside->mWidth + size_t(column)];
                    image->SetPixel(column, row, COLORREF(texel.r | texel.g << 8 | texel.b << 16), texel.a);
                }
        }
    } else {
        const std::wstring folder = FromNativePath(std::filesystem::absolute(model).parent_path().string());
        // Many files name the place that a picture had where they were made.
        const std::wstring whole = CTextString(name.c_str()).GetString();
        const size_t last = whole.find_last_of(L"/\\");
        // The name is tried as written first, then its last part alone: C:\art\wood.png becomes
        // wood.png, looked for beside the model.
        for (const std::wstring& wanted : {whole, last == std::wstring::npos ? whole : whole.substr(last + 1)}) {
            std::wstring path;
            if (ResolveInside(folder, wanted, &path) && image->Load(path))
                break;
        }
    }
    return image->HasData() ? image : nullptr;
}

CImportedMaterial ReadMaterial(const aiScene& scene, const aiMaterial& from, const std::string& model) {
    CImportedMaterial material;
    material.name = from.GetName().C_Str();
    aiColor4D colour;
    if (from.Get(AI_MATKEY_BASE_COLOR, colour) == AI_SUCCESS || from.Get(AI_MATKEY_COLOR_DIFFUSE, colour) == AI_SUCCESS) {
        // The library makes up a material of this name for files that have none, so its colour
        // does not count as one from the file.
        material.hasColour = material.name != AI_DEFAULT_MATERIAL_NAME;
        for (int part = 0; part < 3; ++part)
            material.colour[part] = std::isfinite(colour[part]) ? std::clamp(colour[part], 0.0f, 1.0f) : 0;
    }
    float opacity = 1;
    aiString mode;
    // glTF ignores the alpha of a material in OPAQUE mode, so its opacity is not even looked at.
    const bool isOpaque = from.Get(AI_MATKEY_GLTF_ALPHAMODE, mode) == AI_SUCCESS && std::strcmp(mode.C_Str(), "OPAQUE") == 0;
    // Some programs write 0 where they mean solid; nobody draws what cannot be seen.
    if (!isOpaque && from.Get(AI_MATKEY_OPACITY, opacity) == AI_SUCCESS && opacity > 0 && opacity < 1)
        material.colour[3] = opacity;
    aiString picture;
    if (from.GetTexture(aiTextureType_BASE_COLOR, 0, &picture) == AI_SUCCESS ||
        from.GetTexture(aiTextureType_DIFFUSE, 0, &picture) == AI_SUCCESS)
        material.picture = picture.C_Str();
    if (!material.picture.empty())
        material.image = ReadPicture(scene, material.picture, model);
    // The colour is a tint then. Black or none would leave nothing of the picture.
    if (material.image && (!material.hasColour || material.colour[0] + material.colour[1] + material.colour[2] < 0.1f)) {
        std::fill_n(material.colour, 3, 1.0f);
        material.hasColour = true;
    }
    return material;
}

// Without recursion: files may be deep. False when they are too deep, or hold too much.
bool ReadNodes(const aiScene& scene, const std::vector<std::vector<int>>& meshes, CImportedModel* model) {
    struct COpen {
        const aiNode* node;
        int parent, depth;
    };
    std::vector<COpen> open{{scene.mRootNode, -1, 0}};
    while (!open.empty()) {
        const COpen at = open.back();
        open.pop_back();
        if (at.depth > kDeepest || model->nodes.size() >= kMostNodes)
            return false;
        const auto number = int(model->nodes.size());
        CImportedNode& node = model->nodes.emplace_back();
        node.parent = at.parent;
        node.name = at.node->mName.C_Str();
        const aiMatrix4x4& m = at.node->mTransformation;
        // Turns the matrix over: assimp keeps the shift in the last column, CImportedNode in the
        // last row. The x shift m[0][3] goes to matrix[12].
        for (int row = 0; row < 4; ++row)
            for (int column = 0; column < 4; ++column)
                node.matrix[column * 4 + row] = m[row][column];
        // meshes gives the new numbers for a mesh number of the library. The list is empty for a
        // mesh that was left out, so such a reference simply vanishes.
        for (unsigned index = 0; index < at.node->mNumMeshes; ++index)
            if (at.node->mMeshes[index] < meshes.size())
                node.meshes.insert(node.meshes.end(), meshes[at.node->mMeshes[index]].begin(),
                                   meshes[at.node->mMeshes[index]].end());
        // Pushed from last to first, because the stack gives back the last one first; the children
        // so come out in the order of the file.
        for (unsigned index = at.node->mNumChildren; index-- > 0;)
            if (at.node->mChildren[index])
                open.push_back({at.node->mChildren[index], number, at.depth + 1});
    }
    return true;
}

// The message of the library, in one line and without the parts that only its developers understand.
std::string GetFault(const Assimp::Importer& importer) {
    std::string text = importer.GetErrorString();
    text = text.substr(0, text.find('\n'));
    if (text.find("No suitable reader") == 0)
        return "its format is not known";
    if (text.find("bad_alloc") != std::string::npos)
        return "it asks for more memory than a file of its size can need";
    return text.empty() ? "it cannot be read" : text;
}

}  // namespace

bool ReadWithAssimp(const std::string& path, CImportedModel* model, std::string* fault, const CImportOptions& options) {
    Assimp::Importer importer;
    importer.SetIOHandler(new CFolderFiles(path));      // the importer deletes both
    importer.SetProgressHandler(new CProgress(options));
    importer.SetPropertyInteger(AI_CONFIG_PP_RVC_FLAGS, 0);
    // Faces are cut into triangles, and meshes of mixed kinds are split by kind. That is why one
    // kind can be chosen for each mesh below.
    const aiScene* scene = importer.ReadFile(path, aiProcess_Triangulate | aiProcess_SortByPType);
    // Asked before the scene is looked at: a cancelled read yields no scene either, and would be
    // reported as a broken file.
    if (options.isCancelled && options.isCancelled()) {
        *fault = "cancelled";
        return false;
    }
    if (!scene || !scene->mRootNode) {
        *fault = GetFault(importer);
        return false;
    }
    // Keeps the order of the scene, so that mMaterialIndex also serves as an index into
    // model->materials; that needs a model which is empty at the start.
    for (unsigned index = 0; index < scene->mNumMaterials; ++index)
        model->materials.push_back(ReadMaterial(*scene, *scene->mMaterials[index], path));
    const std::string extension = path.substr(path.rfind('.') + 1);
    const auto is = [&](const char* wanted) { return strcasecmp(extension.c_str(), wanted) == 0; };
    const bool isBlender = is("blend");
    std::vector<std::vector<int>> meshes(scene->mNumMeshes);
    for (unsigned index = 0; index < scene->mNumMeshes; ++index) {
        const aiMesh& from = *scene->mMeshes[index];
        if (!from.HasPositions())
            continue;
        if (isBlender) {  // its normals are smooth everywhere; a flag that the library drops makes them flat
            // With no normals, MakeFromFile lets MakeMesh work out new ones. The pointer has to be
            // cleared as well, for aiMesh frees it again in its destructor.
            delete[] scene->mMeshes[index]->mNormals;
            scene->mMeshes[index]->mNormals = nullptr;
        }
        CImportedMesh mesh;
        mesh.name = from.mName.C_Str();
        mesh.material = from.mMaterialIndex < scene->mNumMaterials ? int(from.mMaterialIndex) : -1;
        const bool isMesh = from.mNumFaces > 0 && (from.mPrimitiveTypes & (aiPrimitiveType_TRIANGLE | aiPrimitiveType_POLYGON));
        const bool isLines = from.mNumFaces > 0 && !isMesh && (from.mPrimitiveTypes & aiPrimitiveType_LINE);
        mesh.kind = isMesh ? CImportedMesh::triangles : isLines ? CImportedMesh::lines : CImportedMesh::points;
        mesh.mesh = MakeFromFile(from, isMesh ? 3 : isLines ? 2 : 1);
        if (!mesh.mesh)
            continue;
        meshes[index].push_back(int(model->meshes.size()));
        model->meshes.push_back(std::move(mesh));
    }
    if (model->meshes.empty()) {
        *fault = "it holds nothing that can be shown";
        return false;
    }
    if (!ReadNodes(*scene, meshes, model)) {
        *fault = "its parts are nested too deeply";
        return false;
    }
    model->up = is("3mf") || is("amf") ? 'z' : 'y';  // the library turns the others
    // An edge of 200 units is 2 m from fbx, 0.2 m from obj and 200 m from glb.
    model->metresPerUnit = is("gltf") || is("glb") || is("dae") || is("ifc") ? 1 : is("fbx") ? 0.01f : 0.001f;
    return true;
}
