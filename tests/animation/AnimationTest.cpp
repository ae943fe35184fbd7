/*
 * Plays animations, read from a sample document or built by hand from steps, and checks place,
 * transparency, hidden state, camera and drawn pixels at chosen times. The fixture is itself the
 * view's host: the player reaches the document, the control item and the camera through it. Time
 * comes from the fixture's now, so a test assigns a number and then calls Tick. Steps write into
 * the stored items, so results are read back from there, and Stop has to put the old values back.
 * The last test does without the fixture and listens to the events that a player sends.
 */
#include <gtest/gtest.h>

#include <thread>

#include "animation/AnimationPlayer.h"
#include "animation/AnimationRegistry.h"
#include "animation/PathFollowStep.h"
#include "animation/RecordPairStep.h"
#include "animation/ViewRecordStep.h"
#include "core/ModelViewHost.h"
#include "core/ThreadServices.h"
#include "libs/display/StoreViewBase.h"
#include "libs/store/DocumentFile.h"
#include "libs/store/ModelWriter.h"

namespace {

// An open document with a camera, and a clock that the test sets.
class Animation : public testing::Test, public CModelViewHost {
protected:
    // The control item has an absolute path of its own, so the destructor has to delete it. The
    // host is handed over in the body, when the members exist. An eye at distance 10 and a size of
    // 5 are the start values that the camera tests count on.
    Animation() : m_control("/view#test/control") {
        holder.SetViewState(this);
        SetCamera({0, 0, 10});
    }
    ~Animation() override {
        // The holder is a member and outlives this body, so it has to let go of the host before
        // the host is taken apart. Deleting the control's owner removes the view item together
        // with the control.
        holder.SetViewState(nullptr);
        m_control.GetOwner().Delete();
    }
    void Open(const char* name) {
        // ASSERT_TRUE returns from this method and not from the test that called it. After a
        // failed read part stays unset and the test goes on.
        CTextString fault;
        const CTextString path = CTextString(VIEWER_BINARY_DIR) + "/bin/samples/" + name;
        ASSERT_TRUE(ReadDocumentFile(path, holder.GetMainItem(), nullptr, &fault)) << fault.GetNarrowText();
        part = holder.GetMainItem().GetChild("content/items/list/part#1");
    }

    // The host's method is const but hands out a holder that can be changed, hence the cast.
    CDocumentHolder* GetDocumentHolder() const override { return const_cast<CDocumentHolder*>(&holder); }
    int GetViewItemId() const override { return m_control.GetOwner().GetObject(); }
    int GetControlItemId() const override { return m_control.GetObject(); }
    void RefreshViewState() override { ++refreshes; }

    void SetCamera(const CVector3& eye) {
        // Fields that are not set here, such as the target, keep the defaults of CViewCamera. The
        // camera is written through the control item, the same item whose id the camera steps get.
        CViewCamera camera;
        camera.eye = eye;
        camera.width = camera.height = 5;
        CCameraAccess access;
        m_control.GetCameraAccess(&access);
        access.Set(camera);
    }
    CViewCamera GetCamera() const {
        CCameraAccess access;
        m_control.GetCameraAccess(&access);
        CViewCamera camera;
        access.GetCamera(&camera);
        return camera;
    }
    CVector3 GetPlace() const {
        CNodeTransform transform;
        part.GetTransform(&transform);
        return transform.GetMatrix().GetTranslation();
    }
    float GetTransparency() const { return CAnimationLook(part.GetObject()).Get()[STYLE_TRANSPARENCY].ToFloat(); }
    // A part without a display state counts as shown, since Get then gives no text to compare.
    bool IsHidden() const {
        CDisplayState state;
        part.GetDisplayState(&state);
        CTextString text;
        return state.Get(&text) && text == STATE_HIDDEN;
    }
    // The main item as the bytes of a stored document. Comparing two such results finds a leftover
    // change anywhere in what is written, not just in the values a test thinks of.
    std::vector<BYTE> GetStored() const {
        std::vector<BYTE> bytes;
        EXPECT_TRUE(CModelWriter(holder.GetMainItem()).Write(&bytes));
        return bytes;
    }
    // Looks the animation up in the registry, lets it add its steps to a new player, starts that
    // and ticks once at the present time, so a test begins with the state of second 0. Later times
    // are counted from the value that now has here: 101.5 means 1.5 seconds in. The player reads
    // now through the fixture, so it must not outlive the test.
    std::unique_ptr<CAnimationPlayer> Play(const char* name = "Roll away") {
        auto player = std::make_unique<CAnimationPlayer>(this, 7, [this] { return now; });
        const CAnimationDefinition* const animation = CAnimationRegistry::Get(&holder)->Find(name);
        // ASSERT_TRUE needs a function that returns nothing, so a missing animation is reported
        // with EXPECT_TRUE and the test below keeps it from being used.
        EXPECT_TRUE(animation);
        if (animation)
            animation->AddStepsToPlayer(player.get());
        player->Start();
        EXPECT_FALSE(player->Tick());
        return player;
    }

    CDocumentHolder holder;
    CStoreItem part;
    float now = 100;
    int refreshes = 0;

private:
    CStoreItem m_control;
};

void SetText(const CStoreItem& item, const char* key, const CTextString& text) {
    // The set is local and dropped at the end, so this relies on SetValue writing through to the
    // item.
    CAttributeSet texts;
    item.GetAttributes(&texts);
    texts.SetValue(key, text);
}

}  // namespace

// The way covers 200 a second: 300 after 1.5 seconds, and 600 from second 3 on. The fade is half
// done at 3.5 and over at 4, where the part becomes hidden and Tick returns true to say that
// nothing is left to play.
TEST_F(Animation, PlaysWhatADocumentCarries) {
    Open("animation.vd2");
    const auto player = Play();
    EXPECT_EQ(GetPlace().x, 0);
    now = 101.5f;
    EXPECT_FALSE(player->Tick());
    EXPECT_FLOAT_EQ(GetPlace().x, 300);
    now = 103.5f;
    EXPECT_FALSE(player->Tick());
    EXPECT_FLOAT_EQ(GetPlace().x, 600);
    EXPECT_FLOAT_EQ(GetTransparency(), 0.5f);
    EXPECT_FALSE(IsHidden());
    now = 104;
    EXPECT_TRUE(player->Tick());
    EXPECT_FLOAT_EQ(GetPlace().x, 600);
    EXPECT_TRUE(IsHidden());
    // One tick in Play and three here make four refreshes.
    EXPECT_EQ(refreshes, 4);
}

TEST_F(Animation, StopRestoresTheDocument) {
    Open("animation.vd2");
    const std::vector<BYTE> before = GetStored();
    // Fetched before the objects are counted, so that whatever the registry creates is not taken
    // for something that playing left behind.
    CAnimationRegistry::Get(&holder);
    const int objects = scene::GetCount();
    // The times stand for the start, the way, the fade and a moment long after the end. Stop
    // answers with the time played, cut at the length of 4 seconds, so 9 gives 4.
    for (const float time : {0.0f, 1.5f, 3.5f, 9.0f}) {
        SCOPED_TRACE(time);
        now = 100;
        const auto player = Play();
        now = 100 + time;
        EXPECT_EQ(player->Tick(), time > 4);
        EXPECT_FLOAT_EQ(player->Stop(), std::min(time, 4.0f));
        EXPECT_EQ(GetStored(), before);
        EXPECT_LE(scene::GetCount(), objects + 1);  // the folder of looks
        // A stopped player reports that it is done, and a late tick must not write into the
        // restored document.
        EXPECT_TRUE(player->Tick());
        EXPECT_EQ(GetStored(), before);
    }
}

// With this mode the end at 104 does not finish the player. Time then runs backwards: 104.5 shows
// what second 3.5 showed, and 106.5, which is 2.5 seconds into the way back, shows second 1.5 with
// the place at 300.
TEST_F(Animation, GoesBackTheSameWay) {
    Open("animation.vd2");
    const auto player = Play();
    player->SetPlayMode(PLAY_BACK_AND_FORTH);
    now = 104;
    EXPECT_FALSE(player->Tick());
    EXPECT_TRUE(IsHidden());
    EXPECT_FALSE(player->Tick());  // the way back begins
    now = 104.5f;
    player->Tick();
    EXPECT_FLOAT_EQ(GetTransparency(), 0.5f);
    now = 106.5f;
    player->Tick();
    EXPECT_NEAR(GetPlace().x, 300, 0.01);
    EXPECT_FALSE(IsHidden());
    // From 106.5 to 107 half a second passes, which counts as one at double speed. That leads from
    // second 1.5 to second 0.5, where the place is 100.
    player->SetSpeed(2);
    now = 107;
    player->Tick();
    EXPECT_NEAR(GetPlace().x, 100, 0.01);
    // A new direction must not make the part jump: no time has passed, so the place stays at 100.
    player->SetReverse(false);
    player->Tick();
    EXPECT_NEAR(GetPlace().x, 100, 0.01);
}

TEST_F(Animation, MovesTheCameraOnAnArc) {
    const CViewCamera from = GetCamera();
    CViewCamera to = from;
    to.eye = {20, 0, 0};
    to.width = 15;
    CAnimationPlayer player(this, 0, [this] { return now; });
    player.AddStep(std::make_unique<CRecordPairStep>(0.0f, 2.0f, GetControlItemId(), from, to));
    player.Start();
    player.Tick();
    now += 1;
    EXPECT_FALSE(player.Tick());
    const CVector3 eye = GetCamera().eye;
    EXPECT_NEAR(eye.Length(), 15, 0.001);
    EXPECT_NEAR(eye.x, eye.z, 0.001);
    EXPECT_FLOAT_EQ(GetCamera().width, 10);
    now += 1;
    EXPECT_TRUE(player.Tick());
    // The end is compared exactly, so the step has to deliver the given camera itself and not a
    // rounded result of the arc.
    EXPECT_EQ(GetCamera(), to);
    player.Stop();
    EXPECT_EQ(GetCamera(), from);
}

TEST_F(Animation, FollowsTheCameraPathOfADocument) {
    Open("animation.vd2");
    const CStoreItem path = holder.GetMainItem().GetChild("animation#1").AddChild("camerapath#1");
    const char* const turns[] = {"1 0 0 0 1 0 0 0 1 0 0 0 1", "0 0 -1 0 1 0 1 0 0 0 0 0 1"};  // a quarter about y
    // The first keyframe has no duration and just sets the beginning: no turn, width 100. The
    // second one takes 4 seconds to the quarter turn and width 300, so second 2 shows an eighth of
    // a turn and width 200.
    for (int i = 0; i < 2; ++i) {
        const CStoreItem keyframe = path.AddChild(CombineWithKeyText("keyframe#", i + 1));
        SetText(keyframe, KEY_START, "0");
        SetText(keyframe, KEY_DURATION, i ? "4" : "0");
        SetText(keyframe, KEY_FIRST_TRANSFORM, turns[0]);
        SetText(keyframe, KEY_SECOND_TRANSFORM, turns[i]);
        SetText(keyframe, KEY_WIDTH, i ? "300" : "100");
        SetText(keyframe, KEY_HEIGHT, "100");
    }
    // The keyframes must be in place before this call, because it fetches the registry for the
    // first time in this test and nothing builds it again afterwards.
    const auto player = Play();
    const CVector3 first = GetCamera().eye - GetCamera().target;
    EXPECT_NEAR(first.z, 10, 0.001);
    now = 102;
    player->Tick();
    // Measured from the target, since the path turns the eye about it and has to keep the distance
    // of 10.
    const CVector3 half = GetCamera().eye - GetCamera().target;
    EXPECT_NEAR(half.x, half.z, 0.01);
    EXPECT_NEAR(half.Length(), 10, 0.01);
    EXPECT_FLOAT_EQ(GetCamera().width, 200);
    now = 104;
    player->Tick();
    EXPECT_NEAR((GetCamera().eye - GetCamera().target).x, 10, 0.01);
    player->Stop();
    EXPECT_EQ(GetCamera().eye, CVector3(0, 0, 10));
}

// A reference that leads to no part costs the animation its three steps, while a damaged matrix or
// fade costs one and leaves the other two. The matrix texts are too short, all zero, or hold a
// number beyond the range of a float; the times are negative, not a number or far too long.
TEST_F(Animation, LeavesOutDamagedSteps) {
    const struct {
        const char *child, *key, *text;
        int steps;  // of three: the place at the start, the way, the fade
    } cases[] = {
        {"", KEY_REFERENCE, "", 0},
        {"", KEY_REFERENCE, "animation/content/items/list/part#99", 0},
        {"", KEY_REFERENCE, "animation/", 0},
        {"/matrix#1", KEY_MATRIX, "1 0 0 0 0 1 0 0", 2},
        {"/matrix#1", KEY_MATRIX, "0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0", 2},
        {"/matrix#1", KEY_MATRIX, "1 0 0 0 0 1 0 0 0 0 1 0 1e300 0 0 1", 2},
        {"/matrix#1", KEY_START, "-1", 2},
        {"/matrix#1", KEY_DURATION, "nan", 2},
        {"/matrix#1", KEY_DURATION, "1e30", 2},
        {"/fade#1", KEY_FROM, "0 0 0 solid 0", 2},
        {"/fade#1", KEY_TO, "", 2},
    };
    Open("animation.vd2");
    const CStoreItem entry = holder.GetMainItem().GetChild("animation#1/animated#1");
    CAnimationRegistry* const registry = CAnimationRegistry::Get(&holder);
    for (const auto& each : cases) {
        SCOPED_TRACE(CTextString(each.child).GetNarrowText() + std::string(" ") + each.key + "=" + each.text);
        // An empty child means the entry itself. Otherwise the leading slash, which is there for
        // the trace text, is skipped.
        const CStoreItem item = *each.child ? entry.GetChild(each.child + 1) : entry;
        CAttributeSet texts;
        item.GetAttributes(&texts);
        // The good text is kept and put back at the end of the round, so that the cases do not add
        // up.
        const CTextString good = texts.GetText(each.key);
        texts.SetValue(each.key, each.text);
        registry->BuildRegistry();
        // The definition stays in the list even when no step is left, as in the first three cases.
        // It is fetched again after the registry has been rebuilt.
        ASSERT_EQ(registry->GetDefinitions().size(), 1u);
        EXPECT_EQ(registry->GetDefinitions()[0]->GetStepCount(), each.steps);
        texts.SetValue(each.key, good);
    }
    // The steps tell how long it takes when the document does not.
    SetText(holder.GetMainItem().GetChild("animation#1"), KEY_DURATION, "soon");
    registry->BuildRegistry();
    EXPECT_EQ(registry->GetDefinitions()[0]->GetStepCount(), 3);
    // With "soon" as its duration the length comes from the steps, whose last one ends at second
    // 4.
    EXPECT_EQ(registry->GetDefinitions()[0]->GetDuration(), 4);
}

TEST_F(Animation, SurvivesTheEndOfItsItems) {
    Open("animation.vd2");
    const auto player = Play();
    // The part goes away while steps still refer to it. The player has to keep its time, so 3.5 is
    // not yet the end, and Stop must not bring the part back when it restores things.
    part.Delete();
    now = 103.5f;
    EXPECT_FALSE(player->Tick());
    player->Stop();
    EXPECT_FALSE(part.IsValid());
}

TEST_F(Animation, ShowsTheStateOfAToggleOnce) {
    Open("animation.vd2");
    SetText(holder.GetMainItem().GetChild("animation#1"), KEY_TOGGLED_ON, VALUE_TRUE);
    const CAnimationRegistry* const registry = CAnimationRegistry::Get(&holder);
    // Showing the toggles twice must give the same place; a way added to the present place would
    // end at 1200. The part stays visible here, although playing to the end hides it.
    for (int i = 0; i < 2; ++i) {
        registry->ShowToggles();
        EXPECT_FLOAT_EQ(GetPlace().x, 600);
        EXPECT_FALSE(IsHidden());
    }
    registry->FindFirstToggle()->SetToggledOn(false);
    EXPECT_FALSE(registry->FindFirstToggle()->IsToggledOn());
}

// The way is 30 + 0 + 10 = 40 long and takes 4 seconds, so the part moves 10 a second whatever the
// length of a leg. The repeated point makes a leg without length, which must neither take time nor
// lead to a division by zero.
TEST_F(Animation, FollowsAPathAtOneSpeed) {
    Open("animation.vd2");
    CAnimationPlayer player(this, 0, [this] { return now; });
    const std::vector<CVector3> path = {{0, 0, 0}, {30, 0, 0}, {30, 0, 0}, {30, 10, 0}};
    player.AddStep(std::make_unique<CPathFollowStep>(0.0f, 4.0f, part.GetObject(), path));
    player.Start();
    for (const CVector3& place : {CVector3(0, 0, 0), {10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {30, 10, 0}}) {
        player.Tick();
        EXPECT_TRUE(GetPlace().IsEqual(place)) << GetPlace().ToText().GetNarrowText();
        now += 1;
    }
    player.Stop();
    EXPECT_EQ(GetPlace(), CVector3());
}

TEST_F(Animation, ShowsAWiderViewAtTheEndOnly) {
    // The camera starts with size 5, so the 4 is ignored and the 8 is taken. The smaller one comes
    // first because nothing is stopped here: the second round needs a camera that still has 5.
    for (const float size : {4.0f, 8.0f}) {
        CViewCamera camera = GetCamera();
        camera.width = camera.height = size;
        CAnimationPlayer player(this, 0, [this] { return now; });
        player.AddStep(std::make_unique<CViewRecordStep>(0.0f, 1.0f, GetControlItemId(), camera,
                                                         CViewRecordStep::AtEnd | CViewRecordStep::OnlyIfLarger));
        // A step with no item and no points has to be harmless beside the other one.
        player.AddStep(std::make_unique<CPathFollowStep>(0.0f, 1.0f, -1, std::vector<CVector3>()));
        player.Start();
        player.Tick();
        EXPECT_EQ(GetCamera().width, 5);
        now += 1;
        EXPECT_TRUE(player.Tick());
        EXPECT_EQ(GetCamera().width, std::max(size, 5.0f));
    }
}

TEST_F(Animation, IsSeenInThePicture) {
    Open("animation.vd2");
    const CStoreItem control(GetControlItemId());
    // Links the document to the control that the view draws from.
    holder.GetMainItem().AddReference(control, "shown");
    CStoreViewBase::CParts parts;
    parts.viewItem = GetViewItemId();
    parts.contentItem = parts.viewItem;
    parts.controlItem = control.GetObject();
    CStoreViewBase view(parts);
    view.SetRectValue(0x64, 0, 200, 200, 0);
    CViewCamera camera;
    camera.target = {300, 150, 0};
    camera.eye = {300, 900, 2000};
    camera.width = camera.height = 1500;
    view.SetCamera(camera);
    const auto draw = [&] {
        view.Draw();
        std::vector<uint32_t> pixels;
        EXPECT_TRUE(view.ReadPixels(&pixels));
        return pixels;
    };
    const auto before = draw();
    const auto player = Play();
    // The first tick has already run inside Play, so this also shows that second 0 looks like the
    // untouched document.
    EXPECT_EQ(draw(), before);
    // At second 3 the way is over and the fade has not begun, so the picture differs by the place
    // alone. At 3.5 the place is the same and the fade makes the difference.
    now = 103;
    player->Tick();
    const auto away = draw();
    EXPECT_NE(away, before);
    now = 103.5f;
    player->Tick();
    const auto faded = draw();
    EXPECT_NE(faded, away);
    now = 104;
    player->Tick();
    const auto empty = draw();
    player->Stop();
    EXPECT_EQ(draw(), before);
    // Hiding the part by hand must give the picture of the animation's end, which shows that the
    // end leaves nothing of the part behind.
    CDisplayState state;
    part.GetDisplayState(&state);
    state.Set(STATE_HIDDEN);
    EXPECT_EQ(draw(), empty);
}

TEST(AnimationEvents, TellWhoBeginsAndEnds) {
    // mkdtemp replaces the X's in the string itself, and the settings of this test go to that new
    // folder.
    std::string settings = testing::TempDir() + "viewer-XXXXXX";
    ASSERT_TRUE(mkdtemp(settings.data()));
    setenv("VIEWER_REGISTRY", settings.c_str(), 1);
    std::vector<std::pair<int, int>> heard;  // event, player
    // The services belong to the thread that builds them, so they get one of their own. The join
    // lets the list be read afterwards without a lock.
    std::thread([&] {
        CThreadServices services;
        services.ConstructCoreObjects(false, false, false);
        {
            // The player is declared after the listener and so is destroyed first: what it sends
            // as it goes is still heard. The block ends before the services, and with them the
            // hub, are taken down.
            CEventSubscription listener(
                services.GetEventHub(), &heard,
                [](const CEvent& event, EEventMode mode, void* list) {
                    // The same callback is used for other modes too, which are not events to be
                    // counted.
                    if (mode != EVENT_DISPATCH)
                        return;
                    const auto* const animation = dynamic_cast<const CAnimationEvent*>(&event);
                    static_cast<decltype(heard)*>(list)->emplace_back(event.GetType().id,
                                                                      animation ? animation->m_player : -1);
                },
                false);
            for (const auto* const type : {&EVT_ANIMATION_STARTED, &EVT_ANIMATION_FINISHED, &EVT_CAMERA_TRANSITION_DONE})
                services.GetEventHub()->Subscribe(*type, &listener);
            CViewCamera camera;
            camera.eye = {0, 0, 1};
            camera.width = camera.height = 1;
            float now = 0;
            CAnimationPlayer player(nullptr, 7, [&] { return now; });
            player.AddStep(std::make_unique<CRecordPairStep>(0.0f, 1.0f, -1, camera, camera));
            player.SetReverse(true);
            player.Start();
            player.Tick();
            now = 1;
            EXPECT_TRUE(player.Tick());
        }
        services.DestroyServices();
    }).join();
    // The camera's event is no CAnimationEvent and is listed with -1. It comes before the finish,
    // and the finish is expected twice.
    const std::vector<std::pair<int, int>> expected = {{EVT_ANIMATION_STARTED.id, 7},
                                                       {EVT_CAMERA_TRANSITION_DONE.id, -1},
                                                       {EVT_ANIMATION_FINISHED.id, 7},
                                                       {EVT_ANIMATION_FINISHED.id, 7}};
    EXPECT_EQ(heard, expected);
}
