/*
 * Checks how nodes follow the items of the store: which nodes survive a reload, how an item leads
 * to its node, how lists keep their order and how long attachments live. CPart is a small node
 * class that mirrors the items directly below its own. Load makes the nodes and RegisterTags lets
 * Find reach them, so the tests call them in that order.
 */
#include <gtest/gtest.h>

#include "document/NamedNode.h"

namespace {

// Mirrors the parts below its item.
class CPart : public CNamedNode {
public:
    explicit CPart(int id, CPart* parent = nullptr) : CNamedNode(nullptr, id, parent) {}
    void Load() override {
        // The function at the end makes a node for an item that has none yet; nodes whose items
        // are still there are kept.
        LoadChildren(m_parts, CollectItems(KIND_PART), [this](int id) { return new CPart(id, this); });
    }
    void RegisterTags(bool remove) override {
        // Covers this node and then all parts below it, in either direction.
        RegisterTag(remove);
        m_parts.RegisterTags(remove);
    }
    uint32_t GetKindTag() const override { return TAG_KIND_SCM; }
    // A copy of the pointers, so that a test can compare them with the list after a reload.
    std::vector<CNamedNode*> GetParts() const { return {m_parts.begin(), m_parts.end()}; }
    CNodeList<CPart> m_parts;
};

class NamedNode : public testing::Test {
protected:
    // The items hang below "/" and not on the fixture, so without this the next test would find
    // them.
    ~NamedNode() override { m_top.Delete(); }
    const CStoreItem m_top = CStoreItem("/").AddChild("doc#1");
};

TEST_F(NamedNode, ReloadKeepsTheNodesOfWhatIsStillThere) {
    const CStoreItem a = m_top.AddChild("part#1"), b = m_top.AddChild("part#2"), c = m_top.AddChild("part#3");
    auto top = std::make_unique<CPart>(m_top.GetObject());
    top->Load();
    top->RegisterTags(false);
    const auto before = top->GetParts();
    ASSERT_EQ(before.size(), 3u);

    b.Delete();
    // The items now stand as c, a and, after the next line, d. The nodes stay as a, c, d, so
    // before[0] and before[2] become after[0] and after[1].
    a.Move(m_top);  // behind the others; its node stays where it was
    const CStoreItem d = m_top.AddChild("part#4");
    top->Load();
    top->RegisterTags(false);
    const auto after = top->GetParts();
    ASSERT_EQ(after.size(), 3u);
    EXPECT_EQ(after[0], before[0]);
    EXPECT_EQ(after[1], before[2]);
    EXPECT_EQ(after[2]->GetItem(), d);
    EXPECT_EQ(CNamedNode::Find(c, TAG_KIND_SCM), before[2]);
    EXPECT_EQ(CNamedNode::Find(d, TAG_KIND_SCM), after[2]);

    // Nodes of a and c were registered twice by now, yet no entry may outlive them.
    top = nullptr;
    for (const CStoreItem& item : {m_top, a, c, d})
        EXPECT_EQ(CNamedNode::Find(item, TAG_KIND_SCM), nullptr);
}

TEST_F(NamedNode, AnotherItemLeadsToTheNodeAfterItIsPointedThere) {
    const CStoreItem a = m_top.AddChild("part#1"), b = m_top.AddChild("part#2");
    CPart node(a.GetObject());
    node.RegisterTags(false);
    // Takes the registration along: the old item leads nowhere and the new one leads here, without
    // another RegisterTags. An empty item just ends it.
    node.PointTo(b);
    EXPECT_EQ(CNamedNode::Find(a, TAG_KIND_SCM), nullptr);
    EXPECT_EQ(CNamedNode::Find(b, TAG_KIND_SCM), &node);
    node.PointTo(CStoreItem());
    EXPECT_EQ(CNamedNode::Find(b, TAG_KIND_SCM), nullptr);
}

TEST_F(NamedNode, ChildrenReturnToTheirPlace) {
    CNodeList<CPart> list;
    CPart* const parts[] = {new CPart(1), new CPart(2), new CPart(3)};
    for (CPart* part : parts)
        EXPECT_TRUE(list.Insert(part));
    EXPECT_FALSE(list.Insert(parts[0]));
    for (CPart* part : parts) {
        // Has to be read before Remove. For part 1 it is part 2, so the part goes in front of that
        // again; for part 3 it is null, which means the end.
        CNamedNode* const next = part->GetNext();
        EXPECT_TRUE(list.Remove(part));
        EXPECT_FALSE(list.Remove(part));
        EXPECT_EQ(list.GetCount(), 2);
        list.Insert(part, next);
        EXPECT_TRUE(std::equal(std::begin(parts), std::end(parts), std::vector<CPart*>(list.begin(), list.end()).begin()));
    }
    // The node is still in the list and has to unlink itself, so that part 1 is followed by part
    // 3.
    delete parts[1];
    EXPECT_EQ(list.GetFirst()->GetNext(), list.GetLast());
}

TEST_F(NamedNode, AttachmentsGiveWayToNewOnesAndGoWithTheNode) {
    // Counts the living attachments. The counter is declared outside the node's block because the
    // destructors still write to it.
    struct CCounted : CNodeAttachment {
        CCounted(int id, int* alive) : CNodeAttachment(id), alive(alive) { ++*alive; }
        ~CCounted() override { --*alive; }
        int* alive;
    };
    int alive = 0;
    const int id = CNodeAttachment::NewId(), other = CNodeAttachment::NewId();
    ASSERT_NE(id, other);
    {
        CPart node(-1);
        node.Attach(std::make_unique<CCounted>(id, &alive));
        node.Attach(std::make_unique<CCounted>(id, &alive));
        node.Attach(std::make_unique<CCounted>(other, &alive));
        // Three were attached, but the second has the id of the first and replaced it. Detach
        // destroys another one, and the end of the node the last.
        EXPECT_EQ(alive, 2);
        node.Detach(other);
        EXPECT_EQ(node.FindAttachment(other), nullptr);
        EXPECT_EQ(alive, 1);
    }
    EXPECT_EQ(alive, 0);
}

}  // namespace
