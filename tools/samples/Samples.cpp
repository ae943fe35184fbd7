// make-samples FOLDER: writes the documents that the viewer is tried with. The same bytes each time.
#include <cstdio>

#include "Shapes.h"
#include "libs/store/ContainerStore.h"
#include "libs/store/ModelWriter.h"

namespace {

// Builds four small documents in the store, one at a time, and writes each to a container file in
// the given folder. The makers start from a main item and share the same helpers; CTrolley creates
// the definitions of the shapes when it is constructed, and each Build then adds a tree of parts
// that refer to them. Names of items come from running counters, so the same run gives the same
// names. The document is deleted after writing, and the next one takes its place under the same
// name.
constexpr float kRight = 90;

// The name of an item within its owner. Callers count up so that items side by side get different
// names.
CTextString Number(const char* kind, int number) {
    return CombineWithKeyText(CTextString(kind) + SEP_NUMBER, number);
}

// Nothing is stored back at the end: the set works on the item it was taken from. Transforms,
// styles and cameras are used the same way below.
void SetText(const CStoreItem& item, const char* key, const CTextString& text) {
    CAttributeSet texts;
    item.GetAttributes(&texts);
    texts.SetValue(key, text);
}

void Place(const CStoreItem& item, const CVector3& position, const CVector3& axis = {0, 1, 0},
           float degrees = 0) {
    CNodeTransform transform;
    item.GetTransform(&transform);
    // Turn and shift cannot be swapped: a turn after the shift would in general also carry the
    // part around the origin.
    if (degrees != 0)
        transform.Rotate(axis, degrees);
    transform.Translate(position);
}

// The direction points from the target to the eye and must not be zero. With a parallel projection
// the distance of 2000 does not change the scale; the size alone does.
void SetCamera(const CStoreItem& item, const CVector3& direction, float size) {
    CViewCamera camera;
    camera.target = {0, 120, 0};
    camera.eye = camera.target + direction.GetNormalized() * 2000;
    // Looking along y, an up vector along y would leave the view without a defined turn. For {0,
    // 1, 0} the eye is at {0, 2120, 0} and up becomes -z.
    if (std::abs(direction.x) + std::abs(direction.z) < 0.001f)
        camera.up = {0, 0, -1};
    camera.width = camera.height = size;
    camera.projection = PROJECTION_PARALLEL;
    CCameraAccess access;
    item.GetCameraAccess(&access);
    access.Set(camera);
}

// A trolley: a deck, a handle, and two axles with two wheels each. Every part has one definition, however often it is
// placed.
class CTrolley {
public:
    // Use one object per document: the counters start at 0, so a second one on the same main item
    // would give out the same numbers again.
    explicit CTrolley(const CStoreItem& main) : m_definitions(main.GetChild(CHILD_DEFINITIONS)) {
        SetText(main, KEY_UNIT, "0.001");
        m_definitions.Exclude();
        m_deck = Define({{MakeBox({-300, 90, -180}, {300, 110, 180}), {0.72f, 0.53f, 0.32f}}});
        m_shaft = Define({{MakeTube(-200, 200, 10), {0.6f, 0.62f, 0.65f}}});
        // Two bodies, because a colour belongs to a body and not to the definition.
        m_wheel = Define({{MakeTube(-16, 16, 60, 40), {0.16f, 0.17f, 0.19f}},
                          {MakeTube(-12, 12, 40, 10), {0.85f, 0.33f, 0.2f}}});
        m_bar = Define({{MakeTube(-160, 160, 9), {0.2f, 0.45f, 0.7f}}});
    }

    // Three levels: the trolley, its groups, their parts.
    CStoreItem Build(const CStoreItem& list, bool hasHandle = true) {
        const CStoreItem trolley = Add(list, "Trolley");
        Show(Add(trolley, "Deck"), m_deck);
        for (const bool isFront : {true, false}) {
            const CStoreItem axle = Add(trolley, isFront ? "Front axle" : "Rear axle");
            Place(axle, {isFront ? 210.f : -210.f, 60, 0}, {0, 1, 0}, kRight);
            Show(Add(axle, ""), m_shaft);  // a part that nobody named
            for (const bool isLeft : {true, false}) {
                const CStoreItem wheel = Add(axle, isLeft ? "Left wheel" : "Right wheel");
                // After the quarter turn of the axle its x axis lies across the trolley, so 205 to
                // either side puts the wheels beyond the deck, which ends at 180.
                Place(wheel, {isLeft ? -205.f : 205.f, 0, 0});
                Show(wheel, m_wheel);
            }
        }
        if (hasHandle) {
            const CStoreItem handle = Add(trolley, "Handle");
            // 110 is the top of the deck, so the handle stands on it, close to the rear edge at
            // -300, and leans by 12 degrees.
            Place(handle, {-290, 110, 0}, {0, 0, 1}, 12);
            for (const float side : {-150.f, 150.f}) {
                const CStoreItem post = Add(handle, side < 0 ? "Left post" : "Right post");
                // The bar reaches from -160 to 160. Set upright at 160 it covers 0 to 320, where
                // the grip closes the top.
                Place(post, {0, 160, side}, {0, 0, 1}, kRight);
                Show(post, m_bar);
            }
            const CStoreItem grip = Add(handle, "Grip");
            Place(grip, {0, 320, 0}, {0, 1, 0}, kRight);
            Show(grip, m_bar);
        }
        return trolley;
    }

private:
    struct CBody {
        CMeshPointer mesh;
        CVector3 colour;
    };
    // Bodies count from 1 within each definition, definitions through the whole document.
    CStoreItem Define(const std::vector<CBody>& bodies) {
        const CStoreItem definition = m_definitions.AddChild(Number(KIND_DEFINITION, ++m_defined));
        int number = 0;
        for (const CBody& each : bodies) {
            const CStoreItem body = definition.AddChild(Number(KIND_BODY, ++number));
            body.AddMesh(each.mesh);
            CNodeStyle style;
            body.GetStyle(&style);
            style.SetColour(each.colour.x, each.colour.y, each.colour.z);
        }
        return definition;
    }
    // The counter runs on over all builds of this object. An empty name sets no attribute at all.
    CStoreItem Add(const CStoreItem& owner, const char* name) {
        const CStoreItem part = owner.AddChild(Number(KIND_PART, ++m_parts));
        if (*name)
            SetText(part, KEY_NAME, name);
        return part;
    }
    // The number is always 1, as a part shows a single definition; a second call for the same part
    // would use the same name again.
    static void Show(const CStoreItem& part, const CStoreItem& definition) {
        definition.AddReference(part, Number(KIND_SHAPE, 1));
    }

    CStoreItem m_definitions, m_deck, m_shaft, m_wheel, m_bar;
    int m_defined = 0, m_parts = 0;
};

CStoreItem GetList(const CStoreItem& owner) {
    return owner.GetChild(CHILD_ITEMS).GetChild(CHILD_LIST);
}

void MakeAssembly(const CStoreItem& main) {
    CTrolley(main).Build(GetList(main.GetChild(CHILD_CONTENT)));
}

// The second configuration waits hidden.
void MakeConfigurations(const CStoreItem& main) {
    // One object for both, so they share the definitions. The first build makes 14 parts, 4 of
    // them for the handle, so the second begins with number 15.
    CTrolley trolley(main);
    for (const int number : {1, 2}) {
        const CStoreItem configuration =
            main.GetChild(CHILD_CONFIGURATIONS).AddChild(Number(KIND_CONFIGURATION, number));
        SetText(configuration, KEY_NAME, number == 1 ? "With handle" : "Without handle");
        configuration.GetChild(CHILD_FOLDER);
        trolley.Build(GetList(configuration.GetChild(CHILD_CONTENT)), number == 1);
        if (number == 2) {
            CDisplayState state;
            configuration.GetDisplayState(&state);
            state.Set(STATE_HIDDEN);
        }
    }
}

// Stored out of order, the last one without a size.
void MakePages(const CStoreItem& main) {
    struct CSide {
        const char* name;
        CVector3 direction;
    };
    const CSide sides[] = {
        {"Front", {0, 0, 1}}, {"Top", {0, 1, 0}}, {"Side", {1, 0, 0}}, {"Corner", {1, 0.8f, 1}}};
    CTrolley trolley(main);
    int views = 0;
    // As text, 10 sorts before 2; KEY_ORDER carries the number that tells the real order.
    for (const int number : {1, 10, 2}) {
        const CStoreItem page = main.GetChild(CHILD_PAGES).AddChild(Number(KIND_PAGE, number));
        SetText(page, KEY_NAME, CombineWithKeyText("Sheet ", number));
        SetText(page, KEY_ORDER, CIntText(number));
        if (number != 2) {
            SetText(page, KEY_WIDTH, "420");
            SetText(page, KEY_HEIGHT, "297");
        }
        if (number != 1) {  // one page is shown at a time
            CDisplayState state;
            page.GetDisplayState(&state);
            state.Set(STATE_HIDDEN);
        }
        const int count = number == 1 ? 4 : 1;
        for (int i = 0; i < count; ++i) {
            // Page 1 goes through all four sides, page 10 shows the corner and page 2 the front.
            const CSide& side = sides[number == 1 ? i : number == 10 ? 3 : 0];
            const CStoreItem view = page.AddChild(Number(KIND_VIEW, ++views));
            SetText(view, KEY_NAME, side.name);
            trolley.Build(GetList(view), number != 10);
            SetCamera(view, side.direction, 1000);
            if (count == 4) {
                CCameraAccess access;
                view.GetCameraAccess(&access);
                // Quarters of a square from -1 to 1: view 0 is top left, 1 top right, 2 bottom
                // left and 3 bottom right. A page with one view sets no rectangle.
                const float left = i % 2 ? 0.f : -1.f, bottom = i < 2 ? 0.f : -1.f;
                access.SetRect(left, left + 1, bottom, bottom + 1);
            }
        }
    }
}

void MakeAnimation(const CStoreItem& main) {
    const CStoreItem trolley = CTrolley(main).Build(GetList(main.GetChild(CHILD_CONTENT)));
    const char* const names[] = {"Whole", "From above", "Wheels"};
    const CVector3 directions[] = {{1, 0.8f, 1}, {0, 1, 0}, {1, 0.1f, 0.3f}};
    const CStoreItem stored = main.GetChild(CHILD_STORED_VIEWS);
    // Must match the loop below, which names the views 0 to 2.
    SetText(stored, KEY_COUNT, "3");
    for (int i = 0; i < 3; ++i) {
        const CStoreItem view = stored.GetChild(CIntText(i));
        SetText(view, KEY_NAME, names[i]);
        SetText(view, KEY_VIEW_CODE, "0");
        SetText(view, KEY_NUMBER, CIntText(i));
        SetCamera(view, directions[i], i == 2 ? 400.f : 900.f);
    }

    // The trolley rolls away, then fades.
    const CStoreItem animation = main.AddChild(Number(KIND_ANIMATION, 1));
    SetText(animation, KEY_NAME, "Roll away");
    // Covers both steps: the move runs from 0 to 3 and the fade from 3 to 4.
    SetText(animation, KEY_DURATION, "4");
    const CStoreItem moved = animation.AddChild(Number(KIND_ANIMATED_ITEM, 1));
    // The first part of the path stands for the document.
    const CTextString path = trolley.GetPathText();
    // The search starts at 1 to pass the leading separator. With / as the separator, /doc#1/rest
    // becomes animation/rest.
    SetText(moved, KEY_REFERENCE, CTextString("animation") + path.Mid(path.Find(SEP_PATH, 1)));
    const CStoreItem step = moved.AddChild(Number(KIND_MATRIX, 1));
    SetText(step, KEY_START, "0");
    SetText(step, KEY_DURATION, "3");
    // The identity with 600 in the thirteenth place, a shift along x, towards the front axle.
    SetText(step, KEY_MATRIX, "1 0 0 0 0 1 0 0 0 0 1 0 600 0 0 1");
    const CStoreItem fade = moved.AddChild(Number(KIND_FADE, 1));
    SetText(fade, KEY_START, "3");
    SetText(fade, KEY_DURATION, "1");
    SetText(fade, KEY_FROM, "0 0 0 1 0");
    SetText(fade, KEY_TO, "0 0 0 0 0");
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        std::fprintf(stderr, "usage: make-samples FOLDER\n");
        return 2;
    }
    const struct {
        const char* name;
        void (*make)(const CStoreItem&);
    } documents[] = {{"assembly.vd2", MakeAssembly},
                     {"configurations.vd2", MakeConfigurations},
                     {"pages.vd1", MakePages},
                     {"animation.vd2", MakeAnimation}};
    for (const auto& document : documents) {
        const CStoreItem main = CStoreItem("/").AddChild("doc#1");
        document.make(main);
        std::vector<BYTE> model;
        CContainerStore container;
        const CTextString path = CTextString(arguments[1]) + "/" + document.name;
        // The order matters, and the first failure skips the rest, so Commit runs only when the
        // model has been written completely.
        if (!CModelWriter(main).Write(&model) || !container.BeginWrite(path) ||
            !container.WriteStream(ENTRY_MODEL, std::move(model)) || !container.Commit()) {
            std::fprintf(stderr, "%s: %s\n", path.GetNarrowText(), container.GetError().GetNarrowText());
            return 1;
        }
        // Without this, the next document would be built on top of the items of this one.
        main.Delete();
    }
    return 0;
}
