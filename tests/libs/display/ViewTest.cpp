/*
 * Tests a store view by what it draws and what it picks. The View fixture puts a document into a
 * view of 200 by 200 pixels that looks down the z axis; tests add parts, change styles, states,
 * flags or lights in the store, and then compare pictures or picked items. Changes are never
 * announced to the view: the next Draw has to notice them. Comparing Draw with DrawAnew shows
 * whether a partly renewed picture equals a completely new one, and undoing a change must bring
 * the old picture back exactly.
 */
#include <gtest/gtest.h>

#include <thread>

#include "Shapes.h"
#include "libs/display/EdgeMesh.h"
#include "libs/display/PickHighlight.h"
#include "libs/display/SceneQuery.h"
#include "libs/display/SceneWalk.h"
#include "libs/display/StoreViewBase.h"
#include "libs/store/FixedNames.h"

namespace {

// With the fixture's camera 10 units wide, one unit is 20 pixels and the world's origin lies at
// pixel 100. The expected columns below follow from this.
constexpr int kSize = 200;
using CPixels = std::vector<uint32_t>;

// A document in a view from above: x to the right, y up.
struct View : ::testing::Test {
    // The members are made in the order of their declaration, so content and control exist by the
    // time GetParts reads them for the view. The document is only referenced below control, which
    // is how it gets into the picture.
    View()
        : document(CStoreItem("/").AddChild("doc#1")), viewItem(CStoreItem("/").AddChild("view#1")),
          content(viewItem.GetChild("content")), control(content.GetChild("control")), view(GetParts()) {
        view.SetRectValue(0x64, 0, kSize, kSize, 0);
        document.AddReference(control, "shown");
        SetCamera(10);
    }
    ~View() override {
        viewItem.Delete();
        document.Delete();
    }

    CStoreViewBase::CParts GetParts() const {
        CStoreViewBase::CParts parts;
        parts.contentItem = content.GetObject();
        parts.controlItem = control.GetObject();
        return parts;
    }
    void SetCamera(float size, const char* projection = PROJECTION_PARALLEL) {
        CViewCamera camera;
        camera.eye = {0, 0, 20};
        camera.up = {0, 1, 0};
        camera.width = camera.height = size;
        camera.projection = projection;
        view.SetCamera(camera);
    }
    // Part numbers start at 101, so they do not collide with the part#1 and part#2 that some tests
    // make themselves. The transform is bound to the part by GetTransform, so Translate takes
    // effect without being written back.
    CStoreItem AddPart(const CStoreItem& owner, CMeshPointer mesh, const CVector3& place) {
        const CStoreItem part = owner.AddChild(CombineWithKeyText("part#", ++partCount));
        part.AddMesh(std::move(mesh));
        CNodeTransform transform;
        part.GetTransform(&transform);
        transform.Translate(place);
        return part;
    }
    CPixels Draw() {
        view.Draw();
        CPixels pixels;
        EXPECT_TRUE(view.ReadPixels(&pixels));
        return pixels;
    }
    // What a new view of the same scene shows.
    CPixels DrawAnew() {
        view.Invalidate();
        return Draw();
    }
    // The point is given from -1 to 1 across the view, with y upward. Gives the number of the
    // part, or -1 if nothing was hit.
    int Pick(float x, float y) {
        std::vector<CPickHit> hits;
        view.PickPoint(x, y, {}, &hits);
        // The part is the owner of the geometry.
        return hits.empty() ? -1 : hits[0].path[1];
    }

    int partCount = 100;
    CStoreItem document, viewItem, content, control;
    CStoreViewBase view;
};

// Columns in which two pictures differ.
std::pair<int, int> GetChangedColumns(const CPixels& a, const CPixels& b) {
    std::pair<int, int> columns{kSize, -1};
    for (size_t index = 0; index < a.size(); ++index)
        if (a[index] != b[index]) {
            columns.first = std::min(columns.first, int(index % kSize));
            columns.second = std::max(columns.second, int(index % kSize));
        }
    return columns;
}

}  // namespace

TEST_F(View, AHighlightChangesItsPartAloneAndLeavesNothingBehind) {
    const CMeshPointer box = MakeTestBox();
    AddPart(document, box, {-2.5f, 0, 0});
    const CStoreItem right = AddPart(document, box, {2.5f, 0, 0});
    const CPixels before = Draw();
    const CStoreItem look = document.AddChild("look#1");
    CNodeStyle style;
    look.GetStyle(&style);
    style.SetColour(1, 0.5f, 0);
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    // The look takes effect through the link alone: it marks the part that links to it, and
    // deleting the link takes the mark away.
    CStoreHandle link = right.AddLink(look);
    const CPixels marked = Draw();
    const auto [first, last] = GetChangedColumns(before, marked);
    // 100 + 1.5 * 20 = 130, and 100 + 3.5 * 20 = 170, whose last covered column is 169.
    EXPECT_NEAR(first, 130, 1);  // the box from 1.5 to 3.5
    EXPECT_NEAR(last, 169, 1);
    EXPECT_EQ(marked, DrawAnew());
    link.Delete();
    EXPECT_EQ(Draw(), before);
}

TEST_F(View, APartOfALargeMeshIsDrawnAgainAsItWas) {
    AddPart(document, MakeTestHills(200), {0, 0, 0});
    const CStoreItem box = AddPart(document, MakeTestBox(), {1, 1, 0});
    const CPixels before = Draw();
    const int all = view.GetStatistics().triangles;
    CDisplayState state;
    box.GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    const CPixels without = Draw();
    // The hills alone have 200 * 200 * 2 = 80000 triangles and are still shown. Staying below a
    // third of all is possible only if just the pieces near the hidden box are drawn again.
    EXPECT_LT(view.GetStatistics().triangles, all / 3);
    EXPECT_NE(without, before);
    EXPECT_EQ(without, DrawAnew());
    state.Reset();
    EXPECT_EQ(Draw(), before);
}

TEST_F(View, SmoothPicturesStaySmoothWhenAPartChanges) {
    const CStoreItem left = AddPart(document, MakeTestBox(), {-2.3f, 0, 0});
    AddPart(document, MakeTestBox(), {2.3f, 0.1f, 0});
    Draw();
    view.Refine();
    CPixels smooth;
    ASSERT_TRUE(view.ReadPixels(&smooth));
    CDisplayState state;
    left.GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    EXPECT_NE(Draw(), smooth);
    state.Reset();
    // Refine is not called a second time, so the redrawn part has to come out as smooth as the
    // rest by itself.
    EXPECT_EQ(Draw(), smooth);
}

TEST_F(View, AHiddenAssemblyHidesItsPartsAndNobodyHitsThem) {
    const CStoreItem assembly = document.AddChild("part#1");
    const CPixels empty = Draw();
    const CStoreItem part = AddPart(assembly, MakeTestBox(), {0, 0, 0});
    EXPECT_NE(Draw(), empty);
    EXPECT_EQ(Pick(0, 0), part.GetObject());
    CDisplayState state;
    assembly.GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    EXPECT_EQ(Draw(), empty);
    EXPECT_EQ(Pick(0, 0), -1);
    // The state nearest to the geometry counts, unless the assembly is out of the picture for good.
    CDisplayState own;
    part.GetDisplayState(&own);
    // The part's own state overrides the hidden assembly above it.
    own.Set(STATE_SHOWN);
    EXPECT_EQ(Pick(0, 0), part.GetObject());
    CNodeFlags flags;
    assembly.GetNodeFlags(&flags);
    // The flag on the assembly wins even over a part that is expressly shown.
    flags.Add(FLAG_EXCLUDED);
    EXPECT_EQ(Pick(0, 0), -1);
    EXPECT_EQ(Draw(), empty);
}

TEST_F(View, APickGoesThroughAHole) {
    // The frame covers 1 to 2 units from the middle and the box lies behind its hole. In the
    // parallel view 0.01 is 0.05 units and goes through the hole, 0.3 is 1.5 units and meets the
    // frame, and 0.9 is 4.5 units and misses both.
    for (const char* projection : {PROJECTION_PARALLEL, PROJECTION_PERSPECTIVE}) {
        SetCamera(10, projection);
        const CStoreItem frame = AddPart(document, MakeTestFrame(), {0, 0, 3});
        const CStoreItem box = AddPart(document, MakeTestBox(), {0, 0, 0});
        EXPECT_EQ(Pick(0.01f, 0.02f), box.GetObject());
        EXPECT_EQ(Pick(0.3f, 0), frame.GetObject());
        EXPECT_EQ(Pick(0.9f, 0), -1);
        std::vector<CPickHit> hits;
        view.PickPoint(0.01f, 0.02f, {}, &hits);
        // The point lies a little off the middle, because the diagonal between the two triangles
        // of the box's top runs through the middle itself.
        ASSERT_EQ(hits.size(), 1u);
        EXPECT_NEAR(hits[0].point.z, 1, 1e-4f);  // its upper side
        EXPECT_EQ(hits[0].path.back(), content.GetObject());
        // Both parts go, so that the second projection starts with an empty document again.
        frame.Delete();
        box.Delete();
    }
}

TEST_F(View, AQueryTellsTheWayToWhatWasHit) {
    // A definition that is placed through two levels, the inner one turned, the outer one moved.
    const CStoreItem definition = CStoreItem("/").AddChild("definition#1");
    const CStoreItem body = definition.AddMesh(MakeTestBox());
    const CStoreItem outer = document.AddChild("part#1"), inner = outer.AddChild("part#2");
    const CStoreHandle shape = definition.AddReference(inner, "shape#1");
    CNodeTransform transform;
    inner.GetTransform(&transform);
    transform.Rotate({0, 0, 1}, 90);
    outer.GetTransform(&transform);
    transform.Translate({2, 0, 0});
    CTaggedRegistry tags;
    inner.GetTaggedRegistry(&tags);
    tags.Set(7, 1);
    outer.GetTaggedRegistry(&tags);
    tags.Set(7, 2);
    tags.Set(8, 3);

    CSceneQuery query(content);
    // The point in the body's own space follows by undoing the way in: 2.5, 0.5 less the move by 2
    // is 0.5, 0.5, and turning that back by 90 degrees gives 0.5, -0.5.
    query.SetPoint({0.5f, 0.1f, 0});  // 2.5, 0.5 in the world
    CSceneState state;
    ASSERT_TRUE(query.GetNext(&state));
    // The path leads outward, from the body that was hit through the reference to the document.
    const std::vector<int> path{body.GetObject(), definition.GetObject(), shape.GetItem().GetObject(), inner.GetObject(),
                                outer.GetObject(), document.GetObject()};
    // The comparison below reads as many entries as path has, so a shorter result has to end the
    // test here.
    ASSERT_GE(state.GetPath().size(), path.size());
    EXPECT_TRUE(std::equal(path.begin(), path.end(), state.GetPath().begin()));
    std::map<int32_t, intptr_t> found;
    state.CollectTags(&found);
    // For a tag set on several levels, the one nearest to the geometry counts: 7 is 1 from inner,
    // not 2 from outer, while 8 comes down from outer.
    EXPECT_EQ(found, (std::map<int32_t, intptr_t>{{7, 1}, {8, 3}}));
    EXPECT_NEAR(state.GetRawPoint().x, 0.5f, 1e-4f);
    EXPECT_NEAR(state.GetRawPoint().y, -0.5f, 1e-4f);
    EXPECT_FALSE(query.GetNext(&state));

    // The query starts at this one box, which covers -5 to -3, so it must not find the body at
    // 2.5, 0.5 although the view shows it there.
    CSceneQuery elsewhere(AddPart(document, MakeTestBox(), {-4, -4, 0}));
    elsewhere.SetPoint({0.5f, 0.1f, 0});
    EXPECT_FALSE(elsewhere.GetNext(&state)) << "outside of its scope";
    // It hangs below the root and not below the document, so the fixture would not delete it.
    definition.Delete();
}

TEST_F(View, ARectangleFindsWhatItTouchesAndWhatSticksOut) {
    const CStoreItem inside = AddPart(document, MakeTestBox(), {0, 0, 0});
    const CStoreItem crossing = AddPart(document, MakeTestBox(), {2.5f, 0, 0});
    const CStoreItem around = AddPart(document, MakeTestFrame(), {0, 0, 0});
    const CStoreItem far = AddPart(document, MakeTestBox(), {-4, 4, 0});
    const auto find = [&](float size, bool sticksOut) {
        std::vector<CPickHit> hits;
        // With 0.35 the rectangle reaches 1.75 units each way. The box in the middle lies wholly
        // within it, the one from 1.5 to 3.5 and the frame cross its border, and the far one is
        // outside. The flag turns the question round: it gives what is not wholly inside, so the
        // far box is found as well.
        view.PickRect(-size, -size, size, size, sticksOut, {}, &hits);
        std::vector<int> parts;
        for (const CPickHit& hit : hits)
            parts.push_back(hit.path[1]);
        return parts;
    };
    const std::vector<int> touched{inside.GetObject(), crossing.GetObject(), around.GetObject()};
    EXPECT_EQ(find(0.35f, false), touched);
    const std::vector<int> out{crossing.GetObject(), around.GetObject(), far.GetObject()};
    EXPECT_EQ(find(0.35f, true), out);
    // Within the hole of the frame it touches nothing of it.
    EXPECT_EQ(find(0.1f, false), std::vector<int>{inside.GetObject()});
}

TEST_F(View, AFrameThatWasStoppedIsDrawnLater) {
    AddPart(document, MakeTestBox(), {0, 0, 0});
    const CPixels whole = Draw();
    for (int part = 0; part < 6000; ++part)
        AddPart(document, MakeTestBox(), {0, 0, -5});
    // The callback gets the view as its context and stops the drawing from within. NeedsDraw must
    // stay true after that, or the unfinished picture would be taken for the final one.
    view.SetInterruptCallback([](void* view) { static_cast<CStoreViewBase*>(view)->AbortDrawing(); }, &view);
    view.Draw();
    EXPECT_TRUE(view.NeedsDraw());
    // Taken out before the next Draw, which would otherwise be stopped again.
    view.SetInterruptCallback(nullptr, nullptr);
    Draw();
    EXPECT_FALSE(view.NeedsDraw());
    EXPECT_EQ(Draw(), DrawAnew());
}

TEST_F(View, PicturesOfAnySizeShowTheSame) {
    AddPart(document, MakeTestBox(), {0, 0, 0});
    CPixels large;
    ASSERT_TRUE(view.DrawToPixels(2500, 2500, &large));  // more than one tile
    const CPixels small = Draw();
    int different = 0;
    // Looks at every tenth pixel in both directions, 400 in all.
    for (int row = 5; row < kSize; row += 10)
        for (int column = 5; column < kSize; column += 10) {
            // One small pixel covers 12.5 large ones, and adding 6 meets about their middle: row 5
            // is compared with row 68.
            const uint32_t a = small[row * kSize + column],
                           b = large[size_t(row * 12.5f + 6) * 2500 + size_t(column * 12.5f + 6)];
            for (int shift : {0, 8, 16})
                different += std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 3;
        }
    // At most 6 of the 1200 colour values may differ by more than 3, which leaves room for pixels
    // on edges.
    EXPECT_LE(different, 6);
}

TEST_F(View, OtherItemsCanBePicturedWithoutShowingThem) {
    AddPart(document, MakeTestFrame(), {0, 0, 0});
    const CPixels before = Draw();
    const CStoreItem other = CStoreItem("/").AddChild("other#1");
    other.AddMesh(MakeTestBox());
    CPixels picture;
    ASSERT_TRUE(view.DrawItemToPixels(other.GetObject(), -1, 64, 48, &picture));
    // The middle of the picture must differ from its left border, and a place only four rows below
    // the top must differ from the corner. So the item is fitted to the small picture by a camera
    // of its own.
    EXPECT_NE(picture[24 * 64 + 32], picture[24 * 64]);
    EXPECT_NE(picture[4 * 64 + 32], picture[0]) << "it fills the picture";
    other.Delete();
    EXPECT_EQ(Draw(), before);
    EXPECT_EQ(DrawAnew(), before);
}

TEST_F(View, ReferencesThatDoubleOnEachLevelHaveAnEnd) {
    CStoreItem below = document.AddChild("definition#0");
    // Each new definition holds the one before it twice, so the innermost would appear 2 to the
    // power of 49 times below the last. Unfolding has to give up, and must then leave the list
    // empty instead of half filled.
    for (int level = 1; level < 50; ++level) {
        const CStoreItem next = document.AddChild(CombineWithKeyText("definition#", level));
        below.AddReference(next, "shape#1");
        below.AddReference(next, "shape#2");
        below = next;
    }
    CDrawList list;
    EXPECT_FALSE(UnfoldScene(content.GetObject(), control.GetObject(), &list));
    EXPECT_TRUE(list.items.empty());
}

TEST_F(View, AMovingViewDrawsLessAndEverythingWhenItStops) {
    AddPart(document, MakeTestHills(300), {0, 0, 0});
    const CPixels whole = Draw();
    // 300 * 300 squares with two triangles each.
    EXPECT_EQ(view.GetStatistics().triangles, 180000);
    view.SetMoving(true);
    EXPECT_TRUE(view.NeedsDraw());
    const CPixels moving = Draw();
    EXPECT_EQ(view.GetStatistics().coarse, 1);
    // While moving, the one large mesh is replaced by a coarser form.
    EXPECT_LT(view.GetStatistics().triangles, 110000);
    // It still looks like the same thing.
    int different = 0;
    for (size_t index = 0; index < whole.size(); ++index)
        different += std::abs(int(whole[index] & 255) - int(moving[index] & 255)) > 40;
    // Up to 800 of the 40000 pixels may differ clearly in their lowest colour byte.
    EXPECT_LT(different, kSize * kSize / 50);
    view.SetMoving(false);
    EXPECT_EQ(Draw(), whole);
}

TEST_F(View, WhatIsPickedIsMarkedWithAllThatBelongsToIt) {
    const CStoreItem left = AddPart(document, MakeTestBox(), {-2.5f, 0, 0});
    const CStoreItem right = AddPart(document, MakeTestBox(), {2.5f, 0, 0});
    const CPixels before = Draw();
    CPickHighlight highlight;
    // The colour has red in its lowest byte, while the pixels checked below hold red in bits 16 to
    // 23.
    highlight.SetColour(0x000000FF);
    const int related = right.GetObject();
    highlight.Add(left.GetObject(), 1, &related);
    const CPixels marked = Draw();
    // Row 100 goes through the middle of both boxes: columns 50 and 150 are -2.5 and 2.5 units.
    const uint32_t first = marked[100 * kSize + 50], second = marked[100 * kSize + 150];
    EXPECT_GT(first >> 16 & 255, 150u);
    EXPECT_LT(first & 255, 60u);
    // The related part is marked too, but not in the same way as the picked one.
    EXPECT_NE(second, first);
    EXPECT_NE(second, before[100 * kSize + 150]);
    // Removing the picked part also takes the mark off what was added as related to it.
    highlight.Remove(left.GetObject());
    EXPECT_EQ(Draw(), before);
}

TEST_F(View, EdgesAreDrawnWhereFacesMeetAtAnAngle) {
    const CStoreItem box = AddPart(document, MakeTestBox(), {0, 0, 0});
    const CMeshPointer edges = MakeEdgeMesh(*MakeTestBox());
    // A box has 12 edges with two ends each. The diagonals of its faces join triangles of one
    // plane and are left out.
    EXPECT_EQ(edges->indices.size(), 24u);
    const CPixels before = Draw();
    CNodeStyle style;
    box.GetStyle(&style);
    style.SetValue(STYLE_EDGES, "1");
    style.SetValue(STYLE_LINE_COLOUR, "0 0 0");
    const CPixels after = Draw();
    EXPECT_EQ(after[100 * kSize + 100], before[100 * kSize + 100]);
    int black = 0;
    for (const uint32_t pixel : after)
        black += (pixel & 0xFFFFFF) == 0;
    EXPECT_NEAR(black, 160, 6);  // four sides of 40 pixels; the diagonals are none
}

TEST_F(View, AnInsetHasACameraAndADepthOfItsOwn) {
    const CStoreItem near = AddPart(document, MakeTestFrame(), {-3, 3, 10});
    const CPixels before = Draw();
    const CStoreItem inset = content.AddChild("inset#1");
    const CStoreItem ball = AddPart(inset, MakeTestBox(), {0, 0, -50});
    CNodeStyle style;
    ball.GetStyle(&style);
    style.SetColour(1, 0, 0);
    CCameraAccess access;
    inset.GetCameraAccess(&access);
    CViewCamera camera;
    camera.eye = {0, 0, 5};
    camera.width = camera.height = 4;
    access.Set(camera);
    // The rectangle is left, right, bottom, top in view coordinates, so the inset is 50 pixels
    // wide and high.
    access.SetRect(-1, -0.5f, 0.5f, 1);  // the upper left corner
    const CPixels after = Draw();
    const auto [first, last] = GetChangedColumns(before, after);
    // The inset shows 4 units on 50 pixels, so the box of 2 units takes the middle 25, from 12.5
    // to 37.5. Nothing else changes, so the inset does not cover the picture around its box.
    EXPECT_NEAR(first, 12, 1);
    EXPECT_NEAR(last, 37, 1);
    // The box lies at z = -50 and the frame at z = 10, nearer to the main camera, but the inset is
    // asked first and with its own camera.
    EXPECT_EQ(Pick(-0.75f, 0.75f), ball.GetObject()) << "in front of the frame";
    EXPECT_EQ(Pick(-0.35f, 0.6f), near.GetObject());
}

TEST_F(View, ARenderModeWrapsEveryItem) {
    // Changes nothing in the drawing and only notes the calls, so the picture must stay the same
    // while their order can be checked.
    struct CMode : CRenderModeBase {
        explicit CMode(CStoreViewBase& view) : view(view) {}
        void Prepare(CRenderRequest& request) override {
            // There is no drawn object while the frame as a whole is prepared, only while a single
            // item is.
            calls.push_back(view.GetDrawnObject() ? "prepare " + std::to_string(view.GetDrawnObject()->item) : "frame");
            modeName = request.modeName;
            strength = request.strength;
        }
        void BeforeDraw(CRenderRequest&) override { calls.push_back("before"); }
        void AfterDraw(CRenderRequest&) override { calls.push_back("after"); }
        CStoreViewBase& view;
        std::vector<std::string> calls;
        float strength = 0;
        std::wstring modeName;
    } mode(view);
    const CStoreItem box = AddPart(document, MakeTestBox(), {0, 0, 0});
    const CPixels plain = Draw();
    view.SetRenderMode(&mode, L"any");
    EXPECT_EQ(Draw(), plain);
    EXPECT_EQ(mode.calls, (std::vector<std::string>{"frame", "before", "after",
                                                    "prepare " + std::to_string(box.GetObject()), "before", "after"}));
    EXPECT_EQ(mode.strength, 1);
    EXPECT_EQ(mode.modeName, L"any");
    EXPECT_EQ(view.GetDrawnObject(), nullptr);
    // The mode is local to this test, while the view lives on until the fixture is destroyed, so
    // it is taken out first.
    view.SetRenderMode(nullptr, nullptr);
}

TEST_F(View, LightsOfTheSceneReplaceOurOwn) {
    const CStoreItem box = AddPart(document, MakeTestBox(), {0, 0, 0});
    CNodeStyle style;
    box.GetStyle(&style);
    style.SetColour(1, 1, 1);
    // Draws anew on each call and gives the pixel in the middle of the box's top, without its
    // highest byte.
    const auto getMiddle = [&] { return Draw()[100 * kSize + 100] & 0xFFFFFF; };
    const uint32_t own = getMiddle();
    CSceneLight light;
    light.direction = {0, 0, -1};
    std::fill_n(light.colour, 3, 0.0f);
    light.colour[1] = 1;
    const CStoreItem green = document.AddLight(light);
    // Pure green on a white box also means that the view's own lights add nothing once the scene
    // has one.
    EXPECT_EQ(getMiddle(), 0x00FF00u);
    light.direction = {0, 0, 1};  // from behind
    document.AddLight(light);
    // Only the light from behind is left. It does not reach the top, which has to be black.
    green.Delete();
    EXPECT_EQ(getMiddle(), 0u);
    light.kind = CSceneLight::Spot;
    light.position = {0, 0, 10};
    light.direction = {0, 0, -1};
    light.angle = 0.05f;
    document.AddLight(light);
    EXPECT_EQ(getMiddle(), 0x00FF00u);
    // Column 115 is 0.75 units from the middle and still on the box, which ends at 1, so the black
    // comes from the narrow cone.
    EXPECT_EQ(Draw()[100 * kSize + 115] & 0xFFFFFF, 0u) << "beside the spot";
    document.ClearContent(CStoreItem::EContent::Lights);
    EXPECT_EQ(getMiddle(), own);
}

TEST_F(View, ThingsInFrontOfEverythingLieInPixels) {
    AddPart(document, MakeTestFrame(), {0, 0, 5});
    const CStoreItem overlay = content.AddChild("overlay#1");
    CNodeLayer layer;
    overlay.GetLayer(&layer);
    layer.Set(LAYER_OVER);
    const CStoreItem box = AddPart(overlay, MakeTestBox(), {150, 20, 0});
    CNodeTransform transform;
    box.GetTransform(&transform);
    // Replaces the place given by AddPart. The scaling comes first; the other way round it would
    // multiply the place as well, to 1500 and 200.
    transform.SetMatrix(CMatrix4::FromScale({10, 10, 1}) * CMatrix4::FromTranslation({150, 20, 0}));
    const CPixels with = Draw();
    // Positions below this overlay are pixels, counted upward from the lower edge: 150 and 20 are
    // 0.5 and -0.8 in the coordinates of a pick.
    EXPECT_EQ(Pick(0.5f, -0.8f), box.GetObject());
    CPixels twice, without;
    ASSERT_TRUE(view.DrawToPixels(2 * kSize, 2 * kSize, &twice));
    box.Delete();
    const auto [first, last] = GetChangedColumns(with, Draw());
    EXPECT_EQ(first, 140);
    EXPECT_EQ(last, 159);
    ASSERT_TRUE(view.DrawToPixels(2 * kSize, 2 * kSize, &without));
    const size_t row = 360 * 2 * kSize;  // through the middle of the box
    // In a picture twice as large the overlay grows too: the box covers columns 280 to 320, so 281
    // and 318 show it and 278 does not. Its middle, 40 pixels above the lower edge, is row 360.
    EXPECT_NE(twice[row + 281], without[row + 281]);
    EXPECT_NE(twice[row + 318], without[row + 318]);
    EXPECT_EQ(twice[row + 278], without[row + 278]);
}

TEST(Views, OfSeveralThreadsShowOneMeshAtOnce) {
    const CMeshPointer hills = MakeTestHills(180);
    CPixels pictures[3];
    std::vector<std::thread> threads;
    for (CPixels& picture : pictures)
        threads.emplace_back([&hills, &picture] {
            const CStoreItem document = CStoreItem("/").AddChild("doc#1"), viewItem = CStoreItem("/").AddChild("view#1");
            CStoreViewBase::CParts parts;
            parts.contentItem = viewItem.GetChild("content").GetObject();
            parts.controlItem = viewItem.GetChild("content/control").GetObject();
            document.AddReference(CStoreItem(parts.controlItem), "shown");
            document.AddMesh(hills);
            {
                // The inner block destroys the view before the items it was built on are deleted.
                CStoreViewBase view(parts);
                view.SetRectValue(0x64, 0, kSize, kSize, 0);
                view.Start();
                view.FitCamera();
                for (int round = 0; round < 5; ++round) {
                    // Moving is on in rounds 1 and 3 only, so the picture read after round 4 is a
                    // full drawing.
                    view.SetMoving(round % 2 == 1);
                    view.Invalidate();
                    view.Draw();
                    std::vector<CPickHit> hits;
                    view.PickPoint(0, 0, {}, &hits);
                    EXPECT_EQ(hits.size(), 1u);
                }
                EXPECT_TRUE(view.ReadPixels(&picture));
            }
            viewItem.Delete();
            document.Delete();
        });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(pictures[0], pictures[1]);
    EXPECT_EQ(pictures[0], pictures[2]);
    // Three empty pictures would be equal too, so the middle must differ from the corner.
    EXPECT_NE(pictures[0][100 * kSize + 100], pictures[0][0]);
}
