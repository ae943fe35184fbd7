/*
 * Loads sample documents and checks the tree of nodes that CDocumentRoot builds over the stored
 * items: configurations with their instances, definitions, pages and views. Most tests change the
 * items directly and call Load, then look at whether the nodes followed and can still be found by
 * key or by tag. The same node pointers are used before and after a Load, because reading again
 * updates the tree and keeps the nodes whose items are still there. One test drives the tags by
 * events and so needs the services of a thread.
 */
#include "core/ThreadServices.h"
#include "document/DefinitionBranch.h"
#include "document/ModeOneBranch.h"
#include "document/ModeTwoBranch.h"
#include "document/SampleDocument.h"

namespace {

// Writes the tree as one line: siblings parted by spaces, children in brackets behind their
// parent, as in "Handle(Left post Right post Grip)". One comparison thus covers names, order and
// nesting.
std::string GetNames(const CNodeList<CInstanceNode>& children) {
    std::string names;
    for (const CInstanceNode* child : children) {
        names += (names.empty() ? "" : " ") + std::string(child->GetDisplayName().GetNarrowText());
        if (child->HasChildren())
            names += "(" + GetNames(child->GetChildren()) + ")";
    }
    return names;
}

TEST(DocumentRoot, MirrorsAnAssemblyWithItsDefinitions) {
    CSampleDocument document("assembly.vd2");
    CDocumentRoot* const root = document.GetRoot();
    EXPECT_EQ(root->GetMode(), 1);
    ASSERT_EQ(root->GetModeOneBranch()->GetChildren().GetCount(), 1);
    // This document has no configurations, so its one node has no valid item behind it, and the
    // branch itself is the active item of the mode. Where configurations exist, the active one is
    // returned instead.
    CConfigurationNode* const only = root->GetModeOneBranch()->GetActiveModeOneItem();
    ASSERT_TRUE(only);
    EXPECT_FALSE(only->GetItem().IsValid());
    EXPECT_EQ(root->GetActiveItemForMode(), root->GetModeOneBranch());
    EXPECT_EQ(GetNames(only->GetItemList()->GetChildren()),
              "Trolley(Deck Front axle(part#4 Left wheel Right wheel) Rear axle(part#8 Left wheel Right wheel) "
              "Handle(Left post Right post Grip))");

    CInstanceNode* const trolley = only->GetItemList()->GetChildren().GetFirst();
    // An instance counts itself along with those below it. The trolley is the single top instance,
    // so both counts agree.
    EXPECT_EQ(only->GetItemList()->CountInstances(), trolley->CountInstances());
    CInstanceNode* const grip = trolley->GetChildren().GetLast()->GetChildren().GetLast();
    EXPECT_STREQ(grip->GetPathText().GetNarrowText(), "assembly/Trolley/Handle/Grip");
    // A node can be reached in two ways, by the key in the root's index and by the tag on its
    // item. Both must lead to the same object.
    EXPECT_EQ(root->FindItemByKey(grip->GetItem().GetObject()), grip);
    EXPECT_EQ(CNamedNode::Find(grip->GetItem(), TAG_KIND_SCM), grip);
    EXPECT_EQ(grip->GetTopInstance(), trolley);

    EXPECT_EQ(root->GetDefinitionBranch()->GetChildren().GetCount(), 4);
    ASSERT_EQ(grip->GetReferences().size(), 1u);
    CDefinitionNode* const bar = grip->GetReferences()[0];
    // The left post and the grip refer to the same definition node and not to two equal ones.
    EXPECT_EQ(trolley->GetChildren().GetLast()->GetChildren().GetFirst()->GetReferences()[0], bar);
    ASSERT_EQ(bar->GetMembers().GetCount(), 1);
    const CGeometryMember* const member = bar->GetMembers().GetFirst();
    EXPECT_TRUE(member->GetEntityItem().IsValid());
    EXPECT_GT(member->GetPointCount(), 0);
    EXPECT_EQ(root->GetDefinitionBranch()->FindMemberById(member->GetItem().GetObject()), member);
}

TEST(DocumentRoot, ReloadFollowsTheSceneAndForgetsNothingElse) {
    CSampleDocument document("assembly.vd2");
    CDocumentRoot* const root = document.GetRoot();
    CItemList* const list = root->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList();
    CInstanceNode* const trolley = list->GetChildren().GetFirst();
    CInstanceNode* const axle = static_cast<CInstanceNode*>(trolley->GetChildren().GetFirst()->GetNext());
    // Taken before the item is deleted, as the node is gone after Load. It is the id of a child of
    // the axle, so the check below covers the branch under the deleted item too.
    const int gone = axle->GetChildren().GetFirst()->GetItem().GetObject();
    const int before = list->CountInstances();

    axle->GetItem().Delete();
    const CStoreItem added = trolley->GetItem().AddChild("part#100");
    root->Load();
    EXPECT_EQ(list->GetChildren().GetFirst(), trolley);
    // The front axle and its three children leave, and the new part comes in: of 14 instances 11
    // remain.
    EXPECT_EQ(list->CountInstances(), before - 4 + 1);
    EXPECT_EQ(root->FindItemByKey(gone), nullptr);
    EXPECT_EQ(root->FindItemByKey(added.GetObject()), trolley->GetChildren().GetLast());

    // What was moved is found in its new place, whichever of the two is read first.
    CInstanceNode* const deck = trolley->GetChildren().GetFirst();
    // The part goes from the trolley to the deck, on to the deck's next sibling and back to the
    // deck. So once the old owner comes first among the siblings and once the new one does, and
    // removing the old node must not take the new entry out of the index.
    for (CInstanceNode* owner : {deck, static_cast<CInstanceNode*>(deck->GetNext()), deck}) {
        added.Move(owner->GetItem());
        root->Load();
        ASSERT_TRUE(root->FindItemByKey(added.GetObject()));
        EXPECT_EQ(root->FindItemByKey(added.GetObject())->GetParentInstance(), owner);
        EXPECT_EQ(CNamedNode::Find(added, TAG_KIND_SCM), owner->GetChildren().GetLast());
    }
    added.Move(trolley->GetItem());
    root->Load();

    // A copy gets a name of its own, and none of the highlights.
    const CStoreItem look("/looks/$test");
    // The set is local, so Add has to write through to the look. The flag must be there before the
    // copy is made, since the trolley keeps its link to this look and the copy must not get one.
    CNodeFlags flags;
    look.GetNodeFlags(&flags);
    flags.Add(FLAG_MARKER);
    EXPECT_TRUE(trolley->SetDisplayOverride(&document, look));
    auto* const copy = new CInstanceNode(list, nullptr, trolley);
    EXPECT_EQ(copy->GetItem().GetName(), trolley->GetItem().GetName() + SEP_COPY + "1");
    EXPECT_TRUE(trolley->GetItem().HasLinkTo(look));
    EXPECT_FALSE(copy->GetItem().HasLinkTo(look));
    EXPECT_EQ(GetNames(copy->GetChildren()), GetNames(trolley->GetChildren()));
    // The copied children have items of their own and are in the index at once, without another
    // Load.
    EXPECT_EQ(root->FindItemByKey(copy->GetChildren().GetLast()->GetItem().GetObject()), copy->GetChildren().GetLast());
}

TEST(DocumentRoot, ReadsValuesAndEntriesOfAConfiguration) {
    CSampleDocument document("configurations.vd2");
    CConfigurationNode* const first = document.GetRoot()->GetModeOneBranch()->GetChildren().GetFirst();
    const CStoreItem trolley = first->GetItemList()->GetChildren().GetFirst()->GetItem();
    const auto setText = [](const CStoreItem& item, const char* key, const char* text) {
        CAttributeSet texts;
        item.GetAttributes(&texts);
        texts.SetValue(key, text);
    };
    // The values lie under the configuration's link item, the entries under its own item.
    const CStoreItem values = first->GetLinkItem().GetChild(CHILD_VALUES), entries = first->GetItem().GetChild(CHILD_ENTRIES);
    // The first round makes a complete value and the second one with a single element, which Load
    // must leave out. Hence one value is expected, and its second element is the trolley, to which
    // both references lead.
    for (const int elements : {2, 1}) {  // one element is not enough
        const CStoreItem value = values.AddChild("value#1");
        setText(value, KEY_NUMBER, "12.5");
        for (int i = 0; i < elements; ++i)
            trolley.AddReference(value.GetChild(CHILD_ELEMENTS), "ref#1");
    }
    setText(entries.AddChild("entry#1"), KEY_NAME, "Above");
    setText(entries.AddChild("entry#2"), KEY_NAME, "Below");
    // Names the entry to be marked by its item. The order of the list stays as stored, so the
    // marked one is the last.
    setText(entries, KEY_FIRST_ENTRY, "entry#2");
    document.GetRoot()->Load();

    ASSERT_EQ(first->GetValueList()->GetChildren().GetCount(), 1);
    const CStoredValue& value = first->GetValueList()->GetChildren().GetFirst()->GetValue();
    EXPECT_EQ(value.number, 12.5f);
    EXPECT_EQ(value.second, trolley);
    EXPECT_EQ(first->GetEntryList()->GetNames(), (std::vector<CTextString>{"Above", "Below"}));
    EXPECT_EQ(first->GetEntryList()->GetFirstMarked(), first->GetEntryList()->GetChildren().GetLast());
}

TEST(DocumentRoot, WithdrawsItsTagsWhileTheSceneIsReadAgain) {
    // Built before the documents and destroyed after the inner block, so that a hub exists for as
    // long as the documents do.
    CThreadServices services;
    services.ConstructCoreObjects(false, false, false);
    {
        CSampleDocument document("assembly.vd2"), other;
        const CStoreItem trolley =
            document.GetRoot()->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList()->GetChildren().GetFirst()->GetItem();
        // The event carries the address of the holder it is about, by which a document tells its
        // own events from those of others.
        const auto tell = [](const CEventType& type, CSampleDocument& about) {
            CEventSender().Send(type, reinterpret_cast<intptr_t>(&about.holder));
        };
        // An event about the other document must leave these tags alone.
        tell(EVT_UNREGISTER_NODE_TAGS, other);
        EXPECT_TRUE(CNamedNode::Find(trolley, TAG_KIND_SCM));
        tell(EVT_UNREGISTER_NODE_TAGS, document);
        EXPECT_FALSE(CNamedNode::Find(trolley, TAG_KIND_SCM));
        tell(EVT_REGISTER_NODE_TAGS, document);
        EXPECT_TRUE(CNamedNode::Find(trolley, TAG_KIND_SCM));

        // When instances are not kept, the same event takes away their items as well as the tags,
        // so the stored trolley becomes invalid.
        document.GetRoot()->SetKeepsInstances(false);
        tell(EVT_UNREGISTER_NODE_TAGS, document);
        EXPECT_FALSE(trolley.IsValid());
    }
    services.DestroyServices();
}

TEST(DocumentRoot, ShowsOneConfigurationAtATime) {
    CSampleDocument document("configurations.vd2");
    CModeOneBranch* const branch = document.GetRoot()->GetModeOneBranch();
    ASSERT_EQ(branch->GetChildren().GetCount(), 2);
    CConfigurationNode* const first = branch->GetChildren().GetFirst();
    CConfigurationNode* const second = branch->GetChildren().GetLast();
    EXPECT_TRUE(first->IsActive());
    // Here the configuration itself is the active item, and its name is part of the path of the
    // instances in it.
    EXPECT_EQ(document.GetRoot()->GetActiveItemForMode(), first);
    EXPECT_STREQ(second->GetItemList()->GetChildren().GetFirst()->GetPathText().GetNarrowText(),
                 "configurations/Without handle/Trolley");

    // False means that nothing had to change, as the first one is already active. Activating the
    // second must also hide the first, or both would be drawn.
    EXPECT_FALSE(branch->Activate(first));
    EXPECT_TRUE(branch->Activate(second));
    EXPECT_TRUE(second->IsActive());
    EXPECT_TRUE(second->IsNotHidden());
    EXPECT_FALSE(first->IsNotHidden());
    // Reading again must keep the choice made here and not go back to the first configuration.
    document.GetRoot()->Load();
    EXPECT_TRUE(second->IsActive());
}

TEST(DocumentRoot, OrdersPagesByNumberAndNumbersNewOnes) {
    CSampleDocument document("pages.vd1");
    CDocumentRoot* const root = document.GetRoot();
    CModeTwoBranch* const branch = root->GetModeTwoBranch();
    EXPECT_EQ(root->GetMode(), 2);
    std::vector<int> numbers;
    for (const CPageNode* page : branch->GetPages())
        numbers.push_back(page->GetNameNumber());
    // Sorted as numbers; as text, 10 would come before 2.
    EXPECT_EQ(numbers, (std::vector{1, 2, 10}));

    CPageNode* const first = branch->GetPages().GetFirst();
    EXPECT_TRUE(first->IsCurrent());
    ASSERT_EQ(first->GetViews().GetCount(), 4);
    CViewNode* const view = first->GetViews().GetFirst();
    CInstanceNode* const trolley = view->GetItemList()->GetChildren().GetFirst();
    // Instances inside a page's view are in the root's index too, like those of a configuration.
    EXPECT_EQ(root->FindItemByKey(trolley->GetItem().GetObject()), trolley);
    EXPECT_EQ(branch->FindModeTwoChild(view->GetItem().GetObject()), view);

    float x, y, width, height;
    first->GetLayout(&x, &y, &width, &height);
    EXPECT_EQ(width, 420);
    // The new size is read back without a Load in between.
    first->WriteSize(210, 297.5f);
    first->GetLayout(&x, &y, &width, &height);
    EXPECT_EQ(width, 210);
    EXPECT_EQ(height, 297.5f);

    CPageNode* const added = branch->AddPage("Last");
    // The number follows the highest one, 10, and not the count of three pages. The new page stays
    // hidden until it is activated, which then hides the first.
    EXPECT_EQ(added->GetNameNumber(), 11);
    EXPECT_FALSE(added->IsNotHidden());
    EXPECT_TRUE(branch->Activate(added));
    EXPECT_EQ(root->GetActiveItemForMode(), added);
    EXPECT_FALSE(first->IsNotHidden());
    // The view is copied from another page, and the instances under it have to come along.
    const CViewNode* const copy = added->AddView(view, "Copy");
    EXPECT_EQ(GetNames(copy->GetItemList()->GetChildren()), GetNames(view->GetItemList()->GetChildren()));
}

}  // namespace
