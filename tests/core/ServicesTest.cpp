/*
 * Checks the services that belong to a viewer's thread: the context, the event hub and the
 * options, and what a thread without them gets. OnThread builds a full set on a new thread, runs a
 * test's work there and takes the set down again, so viewers can be nested without sharing a
 * thread. The event tests use a bare hub with CListener, which subscribes itself and logs what it
 * hears. The option tests write settings, let the object end and read them with a new one, so they
 * share one stored state.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <thread>

#include "core/Command.h"
#include "core/EventHub.h"
#include "core/NamedOptionValues.h"
#include "core/Options.h"
#include "core/ThreadServices.h"
#include "core/ThreadState.h"
#include "core/ViewerContext.h"
#include "core/ViewerModule.h"
#include "libs/store/StoreItem.h"
#include "libs/support/Settings.h"

namespace {

// Each run has settings of its own.
const bool hasOwnSettings = [] {
    // Runs while the program's globals are set up, before the tests, so that options are read from
    // the new folder. mkdtemp fills in the string, which therefore cannot be a constant.
    std::string folder = testing::TempDir() + "viewer-XXXXXX";
    return mkdtemp(folder.data()) && setenv("VIEWER_REGISTRY", folder.c_str(), 1) == 0;
}();

// Counts what it hears, and does more when a test wants it.
struct CListener {
    explicit CListener(CEventHub* hub, std::vector<int>* log = nullptr, int name = 0)
        : log(log), name(name), subscription(hub, this, OnEvent) {}
    // One callback serves three modes. To subscribe or unsubscribe it goes through the same two
    // event types, so the two lists cannot drift apart; on dispatch it counts and logs before it
    // runs then.
    static void OnEvent(const CEvent& event, EEventMode mode, void* listener) {
        auto* const self = static_cast<CListener*>(listener);
        for (const CEventType* const type : {&EVT_DOCUMENT_READY, &EVT_ITEM_HIDDEN}) {
            if (mode == EVENT_SUBSCRIBE)
                self->subscription.GetHub()->Subscribe(*type, &self->subscription);
            if (mode == EVENT_UNSUBSCRIBE)
                self->subscription.GetHub()->Unsubscribe(*type, &self->subscription);
        }
        if (mode != EVENT_DISPATCH)
            return;
        ++self->count;
        if (self->log)
            self->log->push_back(self->name);
        // Comes last, so the entries of an event fired from here follow this listener's own entry
        // in the log.
        if (self->then)
            self->then(event);
    }
    std::vector<int>* log;
    int name, count = 0;
    std::function<void(const CEvent&)> then;
    // Declared last, so it is built after the fields that OnEvent uses and destroyed before them.
    CEventSubscription subscription;
};

// A viewer's services on a thread of their own.
void OnThread(const std::function<void(CThreadServices&)>& work) {
    // The join keeps the caller waiting, so work may use the caller's locals by reference.
    // Whatever work creates is gone before the services are destroyed.
    std::thread([&] {
        CThreadServices services;
        services.ConstructCoreObjects(false, false, false);
        work(services);
        services.DestroyServices();
    }).join();
}

TEST(Services, ThreadsWithoutAViewerGetNothing) {
    // A new thread has no entry, whatever other tests did on the main one. Each lookup has to
    // answer with null or false instead of failing.
    std::thread([] {
        EXPECT_EQ(GetViewerContext(), nullptr);
        EXPECT_EQ(GetEventHub(GetCurrentThreadId()), nullptr);
        EXPECT_EQ(GetOptions(), nullptr);
        EXPECT_FALSE(HasCurrentDocument());
        EXPECT_FALSE(UnregisterThreadEntry());
        const CContextLock lock;  // holds nothing
    }).join();
}

TEST(Services, WorkersShareTheirViewersSetAndTwoViewersHearNothingOfEachOther) {
    OnThread([](CThreadServices& first) {
        std::thread([&] {
            // A worker enters itself with the viewer's services and then gets the same context as
            // the viewer's thread. After it has left, the lookup gives null again, though the
            // viewer still runs.
            RegisterThreadEntry(&first);
            EXPECT_EQ(GetViewerContext(), first.GetViewerContext());
            EXPECT_TRUE(UnregisterThreadEntry());
            EXPECT_EQ(GetViewerContext(), nullptr);
        }).join();
        CListener listener(first.GetEventHub());
        OnThread([&](CThreadServices& second) {
            EXPECT_NE(GetEventHub(GetCurrentThreadId()), first.GetEventHub());
            // The sender is given no hub, so the sending thread decides who hears the event.
            CEventSender().Send(EVT_DOCUMENT_READY);
        });
        EXPECT_EQ(listener.count, 0);
        // The same event sent on the first thread shows that the listener did work, and that the 0
        // above was not due to a missing subscription.
        CEventSender().Send(EVT_DOCUMENT_READY);
        EXPECT_EQ(listener.count, 1);
    });
}

TEST(Services, BuildingTwiceMakesNothingNewAndTheEndLeavesNoEntry) {
    CThreadServices services;
    services.ConstructCoreObjects(false, false, false);
    const CViewerContext* const context = GetViewerContext();
    // A second call keeps the context, so pointers that others hold stay good.
    services.ConstructCoreObjects(false, false, false);
    EXPECT_EQ(GetViewerContext(), context);
    services.DestroyServices();
    EXPECT_EQ(GetViewerContext(), nullptr);
    // False here means that DestroyServices has already removed the entry. This test runs on the
    // main thread, where a leftover would reach later tests.
    EXPECT_FALSE(UnregisterThreadEntry());
}

// The outer event logs 1. Its handler adds the third listener and fires the inner event, which
// reaches 1, 2 and 3. Then the second listener leaves, but the outer event still goes to the list
// it began with and logs 2, without the 3. The next round has 1, then 1 and 3 from the inner
// event, then 3.
TEST(Events, ListsAreFixedWhileAnEventIsDelivered) {
    CEventHub hub;
    std::vector<int> log;
    CListener first(&hub, &log, 1), second(&hub, &log, 2);
    std::unique_ptr<CListener> late;
    first.then = [&](const CEvent& event) {
        // The inner event comes back to this handler; without this return it would fire itself
        // again without end.
        if (event.GetType().id != EVT_DOCUMENT_READY.id)
            return;
        if (!late)
            late = std::make_unique<CListener>(&hub, &log, 3);
        hub.Fire(CEvent(EVT_ITEM_HIDDEN));  // delivered whole, before the outer event goes on
        second.subscription.Unsubscribe();
    };
    hub.Fire(CEvent(EVT_DOCUMENT_READY));
    EXPECT_EQ(log, (std::vector<int>{1, 1, 2, 3, 2}));
    log.clear();
    hub.Fire(CEvent(EVT_DOCUMENT_READY));
    EXPECT_EQ(log, (std::vector<int>{1, 1, 3, 3}));
}

// The first listener subscribed earlier, so it is called earlier and deletes the other one before
// its turn. The hub must then skip it, or it would call into freed memory. An unsubscribed
// listener that is still alive does get the running event, as the test above shows.
TEST(Events, AListenerMayDieWhileItsEventIsDelivered) {
    CEventHub hub;
    CListener first(&hub);
    auto doomed = std::make_unique<CListener>(&hub);
    first.then = [&](const CEvent&) { doomed.reset(); };
    hub.Fire(CEvent(EVT_DOCUMENT_READY));
    EXPECT_EQ(first.count, 1);
}

TEST(Options, ChangesSurviveARestartAndLeaveTheRestAlone) {
    constexpr const char* kForeign = "ForeignValue";
    WriteRegistryEntry(HKEY_CURRENT_USER, REG_PRODUCT, kForeign, "stays");
    {
        // Nothing here asks for saving: the values are written when the object ends, which is why
        // the blocks are needed.
        COptions options(nullptr);
        options.m_colour2 = 0x112233;
        options.m_flag4 = false;
        options.SetOptionFloat(3, 0.0042f);
        options.SetOptionFloat(8, 1);
        options.m_textList = {"a", "b"};
        options.m_number11 = 1;
        options.m_profile.m_userName = "somebody";
        options.m_profile.m_style.m_size = 12.5f;
        options.m_listOptions.SetList1FromText("x||y|");
    }
    {
        COptions options(nullptr);
        EXPECT_EQ(options.m_colour2, 0x112233u);
        EXPECT_FALSE(options.m_flag4);
        EXPECT_NEAR(options.GetOptionFloat(3), 0.0042f, 1e-9);
        EXPECT_EQ(options.m_textList.size(), 2u);
        // Unlike its neighbours this number does not come back as it was set: 1 is read as 2.
        EXPECT_EQ(options.m_number11, 2);
        EXPECT_EQ(options.m_profile.m_userName, "somebody");
        EXPECT_EQ(options.m_profile.m_style.m_size, 12.5f);
        // "x||y|" has two empty places, and neither becomes an entry.
        EXPECT_EQ(options.m_listOptions.m_list1.size(), 2u);
        // Another program changes what this one leaves alone.
        WriteRegistryNumber(HKEY_CURRENT_USER, REG_PRODUCT, "HighlightColour", 77);
        // The object still holds the old highlight colour when it ends. It must save just what was
        // changed through it, here the list; writing everything would replace the 77.
        options.m_textList.clear();
    }
    const COptions options(nullptr);
    // An emptied list has to be stored as empty. If it were left out of the save, "a" and "b"
    // would return.
    EXPECT_TRUE(options.m_textList.empty());
    EXPECT_EQ(options.m_colour1, 77u);
    CTextString foreign;
    EXPECT_TRUE(ReadRegistryText(HKEY_CURRENT_USER, REG_PRODUCT, kForeign, &foreign));
    EXPECT_EQ(foreign, "stays");
}

TEST(Options, ValuesOfAnotherTypeAndBrokenListsGiveDefaults) {
    WriteRegistryEntry(HKEY_CURRENT_USER, REG_PRODUCT, "PageColour", "blue");
    WriteRegistryEntry(HKEY_CURRENT_USER, REG_PRODUCT, "LineWidths", "1 2 x 4");
    const COptions options(nullptr);
    EXPECT_EQ(options.m_colour3, COptionValues().m_colour3);
    // Index 1 is expected to be 0.002, and index 2, where the text has an x instead of a number,
    // its default. Indexes outside the range are answered too: -1 with the default of 0, and 99
    // like 7.
    EXPECT_FLOAT_EQ(options.GetOptionFloat(1), 0.002f);
    EXPECT_EQ(options.GetOptionFloat(2), DefaultOptionFloats(2));
    EXPECT_EQ(options.GetOptionFloat(-1), DefaultOptionFloats(0));
    EXPECT_EQ(options.GetOptionFloat(99), options.GetOptionFloat(7));
    // The settings outlive this test, so the wrong text is taken out again.
    DeleteRegistryEntry(HKEY_CURRENT_USER, REG_PRODUCT, "PageColour");
}

TEST(Options, NamesThatNobodyKnowsAnswerSo) {
    const CNamedOptionValues names;
    // The present value needs a viewer on this thread, while the defaults below do not. The prefix
    // is part of a name: HighlightColour is known without it and unknown with it.
    EXPECT_EQ(names.GetNumericValueByName("Option.AnimateViews"), CNamedOptionValues::kUnknownNumber);  // no viewer here
    EXPECT_EQ(names.GetDefaultNumberByName("Option.AnimateViews"), 1);
    EXPECT_EQ(names.GetDefaultNumberByName("HighlightColour"), 0x00FF00);
    EXPECT_EQ(names.GetDefaultNumberByName("Option.HighlightColour"), CNamedOptionValues::kUnknownNumber);
    EXPECT_EQ(names.GetDefaultFloatByName("Option.StyleFontSize"), 10);
}

TEST(Context, NestedWalksSeeEachItemOnceAndComeBack) {
    OnThread([](CThreadServices& services) {
        CViewerContext& context = *services.GetViewerContext();
        const CStoreItem top(CTextString("/doc#77"));
        // The results are dropped, as GetChild is called to create the items on the path. The
        // repeated part#1 and the shared top give five parts in all.
        for (const char* const path : {"part#1/part#2", "part#1/part#3", "part#4/part#5"})
            top.GetChild(path);
        context.SelectItem(top.GetObject());
        std::vector<std::wstring> seen;
        // Hides the parts below the current item and calls itself for each part found, so a walk
        // is begun while the outer one is still under way. The outer walk has to go on at its own
        // place afterwards, or parts would be missed or seen twice.
        const std::function<void()> hideAll = [&] {
            context.BeginItemWalk(KIND_PART);
            CTextString path;
            while (context.NextItem(&path)) {
                seen.push_back(path.GetString());
                context.SelectItemByName(path);
                context.SetNamedValue(STATE_HIDDEN);
                hideAll();
                context.Redraw();
                context.Redraw();  // one too many does no harm
            }
            context.EndItemWalk();
        };
        hideAll();
        // A part comes before those below it, and its branch is finished before the next part at
        // its level.
        EXPECT_EQ(seen, (std::vector<std::wstring>{L"/doc#77/part#1", L"/doc#77/part#1/part#2", L"/doc#77/part#1/part#3",
                                                   L"/doc#77/part#4", L"/doc#77/part#4/part#5"}));
        EXPECT_EQ(context.GetNamedItemId("part#4"), top.GetChild("part#4").GetObject());  // the top is current again
        EXPECT_TRUE(context.FindNamedObject(OBJ_STATE));
        // Nothing but the walk sets a state here, so this text shows that SetNamedValue reached
        // the store.
        CTextString text;
        context.GetFoundObjectText(&text);
        EXPECT_EQ(text, STATE_HIDDEN);
        context.Redraw();
        context.Redraw();
        top.Delete();
    });
}

}  // namespace
