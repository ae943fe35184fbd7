/*
 * Runs commands through the undo manager and checks that undoing and redoing them leads back to
 * the same document. The helpers turn a document into values that can be compared: its item tree
 * as text, its page numbers and its saved size. The tests take these before a command and look at
 * them again after each step. They also compare node pointers, since a restored node has to be the
 * same object.
 */
#include "document/AddCommands.h"
#include "document/SampleDocument.h"
#include "libs/store/ModelWriter.h"

namespace {

// Names and ids of all items below one, in their order.
std::string Describe(const CStoreItem& item) {
    // An item a with id 5 that holds b with id 6 gives "a:5{b:6{}}". As ids are part of the text,
    // an item made anew under the same name would show up as a difference. Children without a name
    // and references to definitions are left out with all that lies below them; an item without an
    // object gives an empty text.
    std::string text;
    if (const CSceneObject* const object = scene::Find(item.GetObject()))
        for (const CSceneObject* child : object->children)
            if (!child->name.IsEmpty() && child->name != CTextString(CHILD_DEFINITION_REFERENCE))
                text += child->name.GetNarrowText() + (":" + std::to_string(child->id)) + "{" + Describe(CStoreItem(child->id)) + "}";
    return text;
}

std::vector<int> GetPageNumbers(const CModeTwoBranch* branch) {
    std::vector<int> numbers;
    for (const CPageNode* page : branch->GetPages())
        numbers.push_back(page->GetNameNumber());
    return numbers;
}

size_t GetSavedSize(CSampleDocument& document) {
    // Only the size is compared, not the bytes.
    std::vector<BYTE> model;
    EXPECT_TRUE(CModelWriter(document.holder.GetMainItem()).Write(&model));
    return model.size();
}

TEST(Undo, ADeletedAssemblyComesBackAsItWas) {
    CSampleDocument document("assembly.vd2");
    CDocumentRoot* const root = document.GetRoot();
    CUndoManager* const undo = CUndoManager::Get(&document.holder);
    CItemList* const list = root->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList();
    CInstanceNode* const trolley = list->GetChildren().GetFirst();
    CInstanceNode* const deck = trolley->GetChildren().GetFirst();
    CInstanceNode* const handle = trolley->GetChildren().GetLast();
    const CStoreItem items = list->GetItem();
    const std::string before = Describe(items);
    const int count = list->CountInstances();
    const size_t size = GetSavedSize(document);

    // The grip lies in the handle, and isn't handled twice. Only the deck shows boards, only the handle shows bars.
    undo->Submit(std::make_unique<CDeleteInstancesCommand>(
        std::set{deck, handle, handle->GetChildren().GetLast()}));
    // Each round starts with the deletion done and ends with redoing it, so Redo has to leave
    // exactly what Submit left. After the last round the deletion stands, which the check after
    // Clear relies on.
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(trolley->GetChildren().GetCount(), 2);
        // The deck and the handle are two of the five; the other three lie below them, the grip
        // among them.
        EXPECT_EQ(list->CountInstances(), count - 5);
        // The nodes can still be read through their pointers, because they wait for an undo, but
        // the document no longer finds them.
        EXPECT_EQ(root->FindItemByKey(handle->GetChildren().GetLast()->GetItem().GetObject()), nullptr);
        // Two of the four definitions were shown by nothing else and went along.
        EXPECT_EQ(root->GetDefinitionBranch()->GetChildren().GetCount(), 2);
        EXPECT_LT(GetSavedSize(document), size);
        root->Load();  // what waits for an undo isn't found
        EXPECT_EQ(root->GetDefinitionBranch()->GetChildren().GetCount(), 2);

        undo->Undo();
        EXPECT_EQ(Describe(items), before);
        EXPECT_EQ(trolley->GetChildren().GetFirst(), deck);
        EXPECT_EQ(trolley->GetChildren().GetLast(), handle);
        EXPECT_EQ(list->CountInstances(), count);
        EXPECT_EQ(root->GetDefinitionBranch()->GetChildren().GetCount(), 4);
        EXPECT_EQ(GetSavedSize(document), size);
        // There was a single command, so one Undo uses up the history.
        EXPECT_FALSE(undo->CanUndo());
        undo->Redo();
    }
    // Read now, because Clear lets go of what was kept for an undo and the deck must not be
    // touched after it.
    const int deckItem = deck->GetItem().GetObject();
    undo->Clear();
    EXPECT_FALSE(CStoreItem(deckItem).IsValid());
}

TEST(Undo, OutlivesAReloadWithoutTheOwner) {
    CSampleDocument document("assembly.vd2");
    CDocumentRoot* const root = document.GetRoot();
    CUndoManager* const undo = CUndoManager::Get(&document.holder);
    CInstanceNode* const trolley = root->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList()->GetChildren().GetFirst();
    CInstanceNode* const handle = trolley->GetChildren().GetLast();
    undo->Submit(std::make_unique<CDeleteInstancesCommand>(std::set{handle->GetChildren().GetFirst()}));
    // Deleted behind the back of the undo manager, so the command loses the place it would return
    // its instance to.
    handle->GetItem().Delete();
    root->Load();
    undo->Undo();
    undo->Redo();
    // Neither step may bring the handle back: the trolley had four children and keeps three.
    EXPECT_EQ(trolley->GetChildren().GetCount(), 3);
}

TEST(Undo, PagesReturnToTheirPlace) {
    CSampleDocument document("pages.vd1");
    CDocumentRoot* const root = document.GetRoot();
    CUndoManager* const undo = CUndoManager::Get(&document.holder);
    CModeTwoBranch* const branch = root->GetModeTwoBranch();
    CPageNode* const first = branch->GetPages().GetFirst();
    const int part = first->GetViews().GetFirst()->GetItemList()->GetChildren().GetFirst()->GetItem().GetObject();

    undo->Submit(std::make_unique<CDeletePagesCommand>(CNodeSet{first}));
    EXPECT_EQ(GetPageNumbers(branch), (std::vector{2, 10}));
    // The deleted page was the first one; page 2 moves up and becomes the current page.
    EXPECT_TRUE(branch->GetPages().GetFirst()->IsCurrent());
    EXPECT_EQ(root->FindItemByKey(part), nullptr);
    undo->Undo();
    EXPECT_EQ(GetPageNumbers(branch), (std::vector{1, 2, 10}));
    EXPECT_TRUE(root->FindItemByKey(part));

    auto command = std::make_unique<CAddPageCommand>(branch, "New", first);
    // The manager owns the command from here on. It keeps it through Undo and Redo, so this
    // pointer serves until the end of the test.
    CAddPageCommand* const add = command.get();
    undo->Submit(std::move(command));
    CPageNode* const page = add->GetCreatedPage();
    ASSERT_TRUE(page);
    float width, height;
    page->ReadSize(&width, &height);
    EXPECT_EQ(width, 420);
    undo->Submit(std::make_unique<CDuplicateViewCommand>(page, first->GetViews().GetFirst(), ""));
    EXPECT_EQ(page->GetViews().GetCount(), 1);
    // Steps are undone in reverse, first the view and then the page it lies on; Redo goes the
    // other way.
    undo->Undo();
    EXPECT_EQ(page->GetViews().GetCount(), 0);
    undo->Undo();
    EXPECT_EQ(GetPageNumbers(branch), (std::vector{1, 2, 10}));
    undo->Redo();
    undo->Redo();
    // The second command was made with this very pointer, so the page must come back as the same
    // node and not as a copy.
    EXPECT_EQ(add->GetCreatedPage(), page);
    EXPECT_EQ(page->GetViews().GetCount(), 1);
}

TEST(Undo, TheShownConfigurationIsFollowedByAnother) {
    CSampleDocument document("configurations.vd2");
    CModeOneBranch* const branch = document.GetRoot()->GetModeOneBranch();
    CConfigurationNode* const first = branch->GetChildren().GetFirst();
    CConfigurationNode* const second = branch->GetChildren().GetLast();
    CUndoManager* const undo = CUndoManager::Get(&document.holder);
    undo->Submit(std::make_unique<CDeleteConfigurationsCommand>(CNodeSet{first}));
    EXPECT_EQ(branch->GetActiveModeOneItem(), second);
    EXPECT_TRUE(second->IsNotHidden());
    undo->Undo();
    EXPECT_EQ(branch->GetChildren().GetFirst(), first);
    // The undo gives the first configuration its place back, but the second one stays active.
    EXPECT_TRUE(second->IsActive());
}

}  // namespace
