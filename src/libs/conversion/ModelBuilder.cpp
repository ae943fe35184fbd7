/*
 * Turns an imported model into the object tree of a document. BuildDocument walks the nodes in
 * order and makes one item for each, under the item of its parent or, without a parent, under the
 * content list. An item whose node has meshes gets a reference to a definition, which CDefinitions
 * makes on first need and finds again by the list of mesh numbers. The bodies, looks and images
 * are made along with a definition, so meshes and materials that no node uses are left out.
 */
#include "libs/conversion/ModelBuilder.h"

#include <map>

#include "libs/store/FixedNames.h"
#include "libs/store/StoreImage.h"
#include "platform/kernel/Format.h"

namespace {

CTextString MakeName(const char* kind, int number) {
    return CombineWithKeyText(CTextString(kind) + SEP_NUMBER, number);
}

void SetText(const CStoreItem& item, const char* key, const CTextString& text) {
    CAttributeSet texts;
    item.GetAttributes(&texts);
    texts.SetValue(key, text);
}

// The definitions of a model; each is made when the first item needs it.
class CDefinitions {
public:
    CDefinitions(const CImportedModel& model, const CStoreItem& main, const CStoreItem& list)
        : m_model(model), m_main(main), m_list(list) {}

    // Nodes with the same meshes share one definition.
    CStoreItem Get(const std::vector<int>& meshes) {
        // The key is the list as it stands, order included: {0, 1} and {1, 0} make two definitions
        // with the same bodies.
        const auto found = m_made.find(meshes);
        if (found != m_made.end())
            return found->second;
        // The map grows only at the end of this method, so its size + 1 is the next free number:
        // the third definition finds two entries and gets 3.
        const CStoreItem definition = m_list.AddChild(MakeName(KIND_DEFINITION, static_cast<int>(m_made.size()) + 1));
        int number = 0;
        for (const int index : meshes) {
            const CImportedMesh& mesh = m_model.meshes[index];
            const CStoreItem body = definition.AddChild(MakeName(KIND_BODY, ++number));
            if (!mesh.name.empty())
                SetText(body, KEY_NAME, CTextString(mesh.name.c_str()));
            // A negative number means no material; the body then keeps the style it was made with.
            if (mesh.material >= 0)
                SetLook(body, mesh.material);
            if (mesh.kind == CImportedMesh::points) {  // single pixels are hard to see
                CNodeStyle style;
                body.GetStyle(&style);
                style.SetValue(STYLE_LINE_WIDTH, "4");
            }
            body.AddMesh(mesh.mesh, mesh.kind == CImportedMesh::triangles ? ESceneKind::Entity
                                    : mesh.kind == CImportedMesh::lines   ? ESceneKind::Lines
                                                                          : ESceneKind::Points);
        }
        m_made.emplace(meshes, definition);
        return definition;
    }

private:
    void SetLook(const CStoreItem& body, int number) {
        const CImportedMaterial& material = m_model.materials[number];
        CNodeStyle style;
        body.GetStyle(&style);
        if (material.hasColour)
            style.SetColour(material.colour[0], material.colour[1], material.colour[2]);
        // The fourth value is opacity, the style wants the opposite: 0.25 gives a transparency of
        // 0.75. A material at 1 is opaque and gets no value at all.
        if (material.colour[3] < 1)
            style.SetValue(STYLE_TRANSPARENCY, NumberToText(1 - material.colour[3]).c_str());
        if (material.image)
            style.SetValue(STYLE_IMAGE, GetImageName(number));
    }

    // The images of the document; materials with one picture share it.
    CTextString GetImageName(int number) {
        const CImportedMaterial& material = m_model.materials[number];
        // The lookup puts in an empty name for a new picture, and that marks an image still to be
        // made. The reference stays valid while the map grows, so the name can be filled in below.
        CTextString& name = m_images[material.picture];
        if (name.IsEmpty()) {
            const CStoreItem image = m_main.GetChild(CHILD_IMAGES).AddChild(CTextString(material.picture.c_str()));
            scene::Find(image.GetObject())->GetMore().image = material.image;
            name = image.GetName();
            material.image->SetName(name);
        }
        return name;
    }

    // Held by reference: the model must live as long as this object.
    const CImportedModel& m_model;
    const CStoreItem m_main, m_list;
    std::map<std::string, CTextString> m_images;
    std::map<std::vector<int>, CStoreItem> m_made;
};

}  // namespace

void BuildDocument(const CImportedModel& model, const CStoreItem& main) {
    SetText(main, KEY_UNIT, NumberToText(model.metresPerUnit).c_str());
    const CStoreItem definitions = main.GetChild(CHILD_DEFINITIONS);
    definitions.Exclude();

    CDefinitions made(model, main, definitions);
    const CStoreItem list = main.GetChild(CHILD_CONTENT).GetChild(CHILD_ITEMS).GetChild(CHILD_LIST);
    // In a document y is up, whatever a file thinks.
    const CMatrix4 upright = model.up == 'z'   ? CMatrix4::FromRotation({1, 0, 0}, -1.57079633f)
                             : model.up == 'x' ? CMatrix4::FromRotation({0, 0, 1}, 1.57079633f)
                                               : CMatrix4();
    std::vector<CStoreItem> items;
    items.reserve(model.nodes.size());
    for (size_t index = 0; index < model.nodes.size(); ++index) {
        const CImportedNode& node = model.nodes[index];
        // The parent must stand before its children in the list, or its item would not exist yet.
        // ReadModel refuses models that break this order.
        const CStoreItem& owner = node.parent < 0 ? list : items[node.parent];
        const CStoreItem item = owner.AddChild(MakeName(KIND_PART, static_cast<int>(index) + 1));
        items.push_back(item);
        if (!node.name.empty())
            SetText(item, KEY_NAME, CTextString(node.name.c_str()));
        // Only nodes without a parent are turned upright. The others stand below them, and would
        // be turned twice.
        CMatrix4 matrix(node.matrix);
        if (node.parent < 0)
            matrix = matrix * upright;
        if (!matrix.IsIdentity()) {
            CNodeTransform transform;
            item.GetTransform(&transform);
            transform.SetMatrix(matrix);
        }
        // A node without meshes only groups its children. An item gets one reference at most, so
        // the number is fixed at 1.
        if (!node.meshes.empty())
            made.Get(node.meshes).AddReference(item, MakeName(KIND_SHAPE, 1));
    }
}
