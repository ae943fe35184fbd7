// What happens in the tree of a document is seen in its picture.
#include "document/DeleteCommands.h"
#include "document/DocumentRoot.h"
#include "document/EntityKeySet.h"
#include "frame/Viewer.h"

TEST_F(ViewerTest, HighlightsAndUndoneDeletionsLeaveThePictureAsItWas) {
    ASSERT_TRUE(Open(GetSample("assembly.vd2")));
    CDocumentHolder* const holder = View().GetDocumentHolder();
    CDocumentRoot* const root = CDocumentRoot::Get(holder);
    CInstanceNode* const trolley = root->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList()->GetChildren().GetFirst();
    CInstanceNode* const handle = trolley->GetChildren().GetLast();
    CInstanceNode* const grip = handle->GetChildren().GetLast();
    CGeometryMember* const bar = grip->GetReferences()[0]->GetMembers().GetFirst();
    const std::vector<uint32_t> before = Pixels();
    // Counts the pixels that differ from the first picture. Both have the same fixed size, so the
    // index fits both.
    const auto countChanged = [&] {
        const std::vector<uint32_t> now = Pixels();
        size_t changed = 0;
        for (size_t i = 0; i < before.size(); ++i)
            changed += before[i] != now[i];
        return changed;
    };
    // Drawing twice without a change must give the same picture, or the counts below would mean
    // nothing.
    EXPECT_EQ(countChanged(), 0u);

    const CStoreItem look("/looks/$test");
    CNodeStyle style;
    // The style and the flags are filled from the look and then changed; nothing has to be written
    // back.
    look.GetStyle(&style);
    style.SetColour(1, 0, 1);
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    CEntityKeySet selected;
    selected.SetTargets({look});
    selected.Insert(CNodePickKey(handle));
    // Kept as a measure for the smaller grip and for the deletion further down.
    const size_t ofHandle = countChanged();
    selected.Clear();
    EXPECT_EQ(countChanged(), 0u);
    selected.Insert(CNodePickKey(grip));
    const size_t ofGrip = countChanged();
    selected.Clear();
    // The posts show the same bar, and stay as they are.
    selected.Insert(CElementPickKey(grip, bar));
    // If the posts took on the look as well, more pixels would change than for the grip alone.
    EXPECT_EQ(countChanged(), ofGrip);
    EXPECT_GT(ofGrip, 0u);
    EXPECT_GT(ofHandle, ofGrip);

    CUndoManager* const undo = CUndoManager::Get(holder);
    undo->Submit(std::make_unique<CDeleteInstancesCommand>(std::set{handle}));
    // The set still held the bar in the grip, which goes with the handle.
    EXPECT_EQ(selected.GetCount(), 0);
    for (int round = 0; round < 2; ++round) {
        // Taking the handle away changes at least as many pixels as colouring it did. An undo has
        // to bring back every single one.
        EXPECT_GE(countChanged(), ofHandle);
        undo->Undo();
        EXPECT_EQ(countChanged(), 0u);
        undo->Redo();
    }
}
