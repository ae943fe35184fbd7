// 10,000 placed items, each a tree five deep: how long their document takes to be mirrored, to select all of them and
// none again, and to delete them and take it back, beside the longest that a person should wait.
#include <chrono>
#include <cstdio>

#include "document/DeleteCommands.h"
#include "document/DocumentRoot.h"
#include "document/EntityKeySet.h"

namespace {

constexpr int kItems = 10000, kDepth = 5;

CTextString Number(const char* kind, int number) { return CombineWithKeyText(CTextString(kind) + SEP_NUMBER, number); }

// The limit is in milliseconds and is only printed beside the result; going over it does not make
// the program fail.
template <class What>
void Measure(const char* name, double limit, const What& what) {
    const auto start = std::chrono::steady_clock::now();
    what();
    const double time = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    std::printf("%-12s %7.1f ms, %5.1f%% of the limit\n", name, time, time / limit * 100);
}

struct CLargeDocument {
    CLargeDocument() {
        const CStoreItem main = holder.GetMainItem();
        const CStoreItem shape = main.GetChild(CHILD_DEFINITIONS).AddChild(Number(KIND_DEFINITION, 1));
        const CStoreItem list = main.GetChild(CHILD_CONTENT).GetChild(CHILD_ITEMS).GetChild(CHILD_LIST);
        for (int i = 0; i < kItems; ++i) {
            CStoreItem part = list;
            // Each part becomes the parent of the next, so an item is a chain of five and the
            // document has 50,000 parts. Numbers stay unique through i * kDepth + level: item 2
            // has 10 to 14.
            for (int level = 0; level < kDepth; ++level)
                part = part.AddChild(Number(KIND_PART, i * kDepth + level));
            // After the loop part is the deepest one. All chains refer to the same single
            // definition.
            shape.AddReference(part, Number(KIND_SHAPE, 1));
        }
        holder.GetFileRecord()->SetKindIfUnset(DOC_KIND_MODEL);
    }
    // The set is ordered by address, so its first element is some item, not necessarily the first
    // in the list.
    std::set<CInstanceNode*> GetTopItems() {
        std::set<CInstanceNode*> items;
        for (CInstanceNode* item : CDocumentRoot::Get(&holder)->GetModeOneBranch()->GetActiveModeOneItem()->GetItemList()->GetChildren())
            items.insert(item);
        return items;
    }
    CDocumentHolder holder;
};

}  // namespace

int main() {
    CLargeDocument document;
    // Must come before GetTopItems, which asks for the root as well and would take the first use
    // out of the measurement.
    Measure("load", 500, [&] { CDocumentRoot::Get(&document.holder); });
    Measure("load again", 500, [&] { CDocumentRoot::Get(&document.holder)->Load(); });
    const std::set<CInstanceNode*> items = document.GetTopItems();
    CEntityKeySet selection;
    selection.SetTargets({CStoreItem("/looks/$bench")});
    Measure("select", 200, [&] {
        for (CInstanceNode* item : items)
            selection.Insert(CNodePickKey(item));
        selection.Clear();
    });
    // Built outside the timed part, so that copying the set is not counted as deleting.
    CDeleteInstancesCommand command(items);
    Measure("delete", 500, [&] { command.Do(); });
    Measure("undo", 500, [&] { command.Undo(); });
    // Uses a node from the same set again, and so depends on the undo above having brought the
    // items back.
    CDeleteInstancesCommand one({*items.begin()});
    Measure("delete one", 1, [&] { one.Do(); });
    Measure("undo one", 1, [&] { one.Undo(); });
}
