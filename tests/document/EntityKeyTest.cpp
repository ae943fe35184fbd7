/*
 * Checks the keys that stand for nodes and for members inside them, and the sets that hold such
 * keys. A set puts a link to its look on what its keys name and takes it away when a key goes. The
 * tests follow this from the plain order of keys, through set arithmetic and two sets wanting the
 * same node, to nodes that leave the tree. Each test reads the sample anew, and its sets end
 * before the fixture's document does.
 */
#include "document/DefinitionNode.h"
#include "document/EntityKeySet.h"
#include "document/ModeOneBranch.h"
#include "document/SampleDocument.h"
#include "document/ViewNode.h"
#include "libs/store/ModelWriter.h"

namespace {

class EntityKeys : public testing::Test {
protected:
    CSampleDocument m_document{"assembly.vd2"};
    // Members are initialised in the order they are declared, and each pointer is reached through
    // an earlier one, so this order has to stay.
    CItemList* const m_list = m_document.GetRoot()->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList();
    CInstanceNode* const m_trolley = m_list->GetChildren().GetFirst();
    CInstanceNode* const m_deck = m_trolley->GetChildren().GetFirst();
    CInstanceNode* const m_handle = m_trolley->GetChildren().GetLast();
    CInstanceNode* const m_grip = m_handle->GetChildren().GetLast();
    const CStoreItem m_look{"/looks/$test"};
};

TEST_F(EntityKeys, CompareByClassThenThingThenPlace) {
    CGeometryMember* const board = m_deck->GetReferences()[0]->GetMembers().GetFirst();
    const CNodePickKey whole(m_deck), point(m_deck, board, {1, 2, 3}, 0), other(m_grip);
    const CElementPickKey element(m_deck, board);
    // With false the member and the point don't count, so both keys are equal here, while Differs
    // still tells them apart.
    EXPECT_EQ(CompareEntityKeys(&whole, &point, false), 0);
    EXPECT_TRUE(whole.Differs(point));
    // Exactly one of the two comes first; which one isn't laid down.
    EXPECT_TRUE(whole.Less(other) != other.Less(whole));
    EXPECT_TRUE(whole.Less(element) != element.Less(whole));
    // The class decides before the node: both node keys lie on the same side of the element key,
    // although that one names the deck too.
    EXPECT_EQ(whole.Less(element), other.Less(element));
    EXPECT_EQ(CompareEntityKeys(nullptr, &whole, true), -1);
    EXPECT_EQ(CompareEntityKeys(&whole, nullptr, true), 1);
    EXPECT_EQ(CompareEntityKeys(nullptr, nullptr, true), 0);
}

TEST_F(EntityKeys, ASetShowsWhatItHolds) {
    CEntityKeySet set;
    set.Insert(CNodePickKey(m_deck));
    EXPECT_FALSE(m_deck->GetItem().HasLinkTo(m_look));
    // Reaches the deck, which is already held; the handle, inserted afterwards, gets its link at
    // once.
    EXPECT_TRUE(set.SetTargets({m_look}));
    set.Insert(CNodePickKey(m_handle));
    for (const CInstanceNode* node : {m_deck, m_handle})
        EXPECT_TRUE(node->GetItem().HasLinkTo(m_look));
    EXPECT_EQ(set.GetCurrentNode(), m_handle);
    // The grip isn't held itself. With true it counts because it lies in the handle.
    EXPECT_FALSE(set.ContainsNode(m_grip, false));
    EXPECT_TRUE(set.ContainsNode(m_grip, true));

    CEntityKeySet other, rest, shared;
    other.Insert(CNodePickKey(m_handle));
    // {deck, handle} without {handle} leaves {deck}, and the shared part is {handle}. The set
    // itself stays whole until RemoveAll.
    set.Difference(other, &rest);
    set.Intersection(other, &shared);
    EXPECT_EQ(rest.GetNodes(), std::set{m_deck});
    EXPECT_TRUE(shared.Equals(other, true));
    set.RemoveAll(other);
    EXPECT_TRUE(set.HasSameKeys(rest));
    EXPECT_FALSE(m_handle->GetItem().HasLinkTo(m_look));
    EXPECT_TRUE(set.Clear());
    // Clear reports whether there was something to take out, so a second call gives false.
    EXPECT_FALSE(set.Clear());
    EXPECT_FALSE(m_deck->GetItem().HasLinkTo(m_look));
}

TEST_F(EntityKeys, TheLastToAskForALookWins) {
    const CStoreItem other("/looks/$other");
    std::vector<BYTE> before, after;
    CModelWriter(m_document.holder.GetMainItem()).Write(&before);
    CEntityKeySet selected, highlighted;
    selected.SetTargets({m_look});
    highlighted.SetTargets({other});
    selected.Insert(CNodePickKey(m_deck));
    highlighted.Insert(CNodePickKey(m_deck));
    EXPECT_TRUE(m_deck->GetItem().HasLinkTo(other));
    EXPECT_FALSE(m_deck->GetItem().HasLinkTo(m_look));
    highlighted.Clear();
    // The earlier wish wasn't lost, only covered: with the later set empty, the deck goes back to
    // the first look.
    EXPECT_TRUE(m_deck->GetItem().HasLinkTo(m_look));

    // One member, in the grip only: the posts show the same definition.
    CGeometryMember* const bar = m_grip->GetReferences()[0]->GetMembers().GetFirst();
    selected.Insert(CElementPickKey(m_grip, bar));
    const CSceneObject* const entity = scene::Find(bar->GetItem().GetObject());
    ASSERT_EQ(entity->links.size(), 1u);
    // The link sits on the bar's own item, which the posts share. Its name is listed at the grip
    // as well, which ties it to this one place.
    EXPECT_TRUE(scene::Find(m_grip->GetItem().GetObject())->more->names.contains(entity->links[0].name));

    // None of it is saved.
    CModelWriter(m_document.holder.GetMainItem()).Write(&after);
    // The set still holds the deck and the bar here, so equal bytes prove that neither links nor
    // names are written.
    EXPECT_TRUE(before == after);
    selected.Clear();
    EXPECT_TRUE(entity->links.empty());
    EXPECT_TRUE(scene::Find(m_grip->GetItem().GetObject())->more->names.empty());
}

TEST_F(EntityKeys, WhatVanishesLeavesTheSetAndTheRestStays) {
    CEntityKeySet set;
    set.SetTargets({m_look});
    CGeometryMember* const bar = m_grip->GetReferences()[0]->GetMembers().GetFirst();
    set.Insert(CNodePickKey(m_deck));
    set.Insert(CElementPickKey(m_grip, bar));
    set.Insert(CNodePickKey(m_grip, bar, {}, 0));
    m_handle->GetItem().Delete();
    // The grip goes with the handle, and with it two of the three keys. The last one inserted was
    // current, and the set doesn't fall back to the deck.
    m_document.GetRoot()->Load();
    EXPECT_EQ(set.GetCount(), 1);
    EXPECT_EQ(set.GetCurrent(), nullptr);
    EXPECT_EQ(set.GetNodes(), std::set{m_deck});

    // Taken out for a while counts as well.
    set.Insert(CNodePickKey(m_deck));
    m_trolley->RemoveChild(m_deck);
    EXPECT_EQ(set.GetCount(), 0);
    EXPECT_FALSE(m_deck->GetItem().HasLinkTo(m_look));
    // RemoveChild leaves the node alive; it is put back so that the tree is whole when the
    // document ends.
    m_trolley->AddChild(m_deck);
}

}  // namespace
