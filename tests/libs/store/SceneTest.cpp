#include <gtest/gtest.h>

#include "libs/store/StoreItem.h"

namespace {

struct Scene : ::testing::Test {
    Scene() : top(CStoreItem("/").AddChild("doc#1")) {}
    ~Scene() override { top.Delete(); }
    CStoreItem top;
};

std::vector<CTextString> Names(const std::vector<CStoreItem>& items) {
    std::vector<CTextString> names;
    for (const CStoreItem& item : items)
        names.push_back(item.GetName());
    return names;
}

struct CCounter : CSceneWatcher {
    CCounter() { scene::AddWatcher(this); }
    ~CCounter() override { scene::RemoveWatcher(this); }
    void SceneChanged(const CSceneObject&, ESceneChange) override { ++count; }
    int count = 0;
};

}  // namespace

TEST_F(Scene, CollectsOneKindAlsoInsideContainers) {
    const CStoreItem list = top.GetChild("content/items/list");
    const CStoreItem first = list.AddChild("part#2");
    list.AddChild("part#1");
    first.AddChild("part#7");
    list.GetChild("own").AddChild("part#3");
    list.AddChild("").AddChild("part#9");  // parked by the viewer
    std::vector<CStoreItem> parts;
    EXPECT_EQ(top.CollectItems("part", &parts), 3);
    EXPECT_EQ(Names(parts), (std::vector<CTextString>{"part#2", "part#1", "part#3"}));
}

TEST_F(Scene, NamesAreUniqueAndHoldNoPath) {
    EXPECT_EQ(top.AddChild("a/b*").GetName(), "a-b-");
    EXPECT_EQ(top.AddChild("a-b-").GetName(), "a-b-_1");
    const CStoreItem unnamed = top.GetChild("");
    EXPECT_EQ(CStoreItem(scene::FindPath(scene::GetRoot(), unnamed.GetPathText())->id), unnamed);
}

TEST_F(Scene, DeletingTakesReferencesAndLinksAlong) {
    const int before = scene::GetCount();
    const CStoreItem definition = top.AddChild("definition#1"), part = top.AddChild("part#1");
    const CStoreItem look = top.AddChild("look#1");
    CStoreHandle reference = definition.AddReference(part, "shape#1");
    CStoreHandle link = part.AddLink(look);
    EXPECT_TRUE(reference.IsValid() && link.IsValid() && part.HasLinkTo(look));
    // Nothing may show itself.
    EXPECT_FALSE(part.AddReference(definition, "shape#2").IsValid());
    definition.Delete();
    look.Delete();
    EXPECT_FALSE(reference.IsValid());
    EXPECT_FALSE(link.IsValid());
    EXPECT_TRUE(part.IsValid());
    part.Delete();
    EXPECT_EQ(scene::GetCount(), before);
}

TEST_F(Scene, CopiesLeadToCopiesAndLeaveOutTheViewersOwn) {
    const CStoreItem source = top.AddChild("page#1"), copy = top.AddChild("page#2");
    const CStoreItem inner = source.AddChild("definition#1");
    inner.AddReference(source.AddChild("part#1"), "shape#1");
    source.GetChild("");
    CAttributeSet texts;
    inner.GetAttributes(&texts);
    texts.SetValue(KEY_NAME, "Bolt");
    copy.CopyContentFrom(source);
    const CStoreItem copied = copy.GetChild("definition#1");
    EXPECT_NE(copied, inner);
    EXPECT_EQ(copy.GetChild("part#1/shape#1").GetReferenceTarget(), copied);
    copied.GetAttributes(&texts);
    EXPECT_EQ(texts.GetText(KEY_NAME), "Bolt");
    EXPECT_EQ(scene::Find(copy.GetObject())->children.size(), 2u);
}

TEST_F(Scene, WritesThatChangeNothingAreNotHeardOf) {
    const CStoreItem part = top.AddChild("part#1");
    CDisplayState state;
    CNodeFlags flags;
    CNodeStyle style;
    CNodeTransform place;
    part.GetDisplayState(&state);
    part.GetNodeFlags(&flags);
    part.GetStyle(&style);
    part.GetTransform(&place);
    const auto write = [&] {
        state.Set(STATE_HIDDEN);
        flags.Add(FLAG_EXCLUDED);
        style.SetColour(1, 0, 0);
        place.SetMatrix(CMatrix4::FromTranslation({1, 2, 3}));
    };
    CCounter counter;
    write();
    EXPECT_EQ(counter.count, 4);
    write();
    EXPECT_EQ(counter.count, 4);
    EXPECT_FALSE(place.SetMatrix(CMatrix4::FromScale({1, 0, 1})));
    EXPECT_FALSE(style.Set("colour=nonsense"));
    CTextString colour;
    EXPECT_TRUE(style.GetValue(STYLE_COLOUR, &colour) && colour == "1 0 0");
}

TEST(Values, OrderOfPointsIsAnOrder) {
    const CVector3 a{1, 2, 3}, near{1.0001f, 2, 3}, far{1.001f, 2, 3};
    EXPECT_TRUE(a.IsEqual(near));
    EXPECT_TRUE(a.IsLess(far) && !far.IsLess(a));
    const CMatrix4 both = CMatrix4::FromRotation({0, 0, 1}, 1.5707963f) * CMatrix4::FromTranslation({10, 0, 0});
    const CVector3 moved = both.TransformPoint({1, 0, 0});
    EXPECT_NEAR(moved.x, 10, 1e-5);
    EXPECT_NEAR(moved.y, 1, 1e-5);
    EXPECT_NEAR(both.GetInverse().TransformPoint(moved).x, 1, 1e-5);
    EXPECT_EQ(CTextString(L"a\\b\\c").FindReverse("\\", 3), 1);
    EXPECT_EQ(FormatText("%s-%03d", CTextString(L"ä"), 7), CTextString(L"ä-007"));
}

TEST(Items, KeepLabelsNamesAndOptions) {
    const CStoreItem item = CStoreItem("/doc#7").GetChild("part#1");
    CNodeLabel label;
    item.GetLabel(&label);
    label.Set("beside the name");
    EXPECT_EQ(label.Get(), "beside the name");
    CNodeNames names;
    item.GetNames(&names);
    names.Add("a");
    names.Add("b");
    names.Remove("a");
    EXPECT_FALSE(names.Has("a"));
    EXPECT_TRUE(names.Has("b"));
    CNodeOptions options;
    item.GetOptions(&options);
    EXPECT_FALSE(options.Set("plane"));
    EXPECT_TRUE(options.Set("plane(0 1 0 2)"));
    EXPECT_TRUE(options.Set("plane(0 1 0 3)"));
    EXPECT_EQ(options.Get("plane"), "0 1 0 3");
    options.Remove("plane");
    EXPECT_TRUE(options.Get("plane").IsEmpty());
    CStoreItem("/doc#7").Delete();
    EXPECT_TRUE(label.Get().IsEmpty());
    EXPECT_FALSE(options.Set("plane(1)"));
}
