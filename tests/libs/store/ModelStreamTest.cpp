/*
 * Writes document trees as a byte stream, parses them into a second tree and compares the two by
 * saving the copy again. One helper fills the source with many sorts of content, others save and
 * load, and a small builder makes streams by hand for input that the writer would not produce. The
 * parser takes bytes in pieces and answers with a state: more wanted, complete, failed, or to be
 * started again in its second mode. A failed load must leave the target without children, which
 * several tests rely on when they use it again.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "libs/geometry/MeshNormals.h"
#include "libs/store/ContainerStore.h"
#include "libs/store/DocumentFile.h"
#include "libs/store/ModelFormat.h"
#include "libs/store/ModelWriter.h"
#include "platform/kernel/Files.h"

namespace {

using CBytes = std::vector<BYTE>;

CMeshPointer MakeTetrahedron() {
    const float points[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1};
    // Corners run counterclockwise seen from outside, so normals point outwards. The first face, 0
    // 2 1, lies in the plane z = 0 and faces negative z.
    const uint32_t corners[] = {0, 2, 1, 0, 1, 3, 0, 3, 2, 1, 2, 3};
    CPageArray<float> positions(12);
    CPageArray<uint32_t> indices(12);
    std::copy(std::begin(points), std::end(points), positions.begin());
    std::copy(std::begin(corners), std::end(corners), indices.begin());
    return MakeMesh(std::move(positions), std::move(indices));
}

struct ModelStream : ::testing::Test {
    // Both trees bear the same name, so that their saved bytes can be equal. They are still two
    // separate items.
    ModelStream() : source(CStoreItem("/").AddChild("doc#1")), copy(CStoreItem("/").AddChild("doc#1")) {}
    ~ModelStream() override {
        source.Delete();
        copy.Delete();
    }
    // A part that shows a definition, with something of every sort.
    void Fill() {
        const CStoreItem body = source.GetChild("definitions").AddChild("definition#1").AddChild("body#1");
        body.AddMesh(MakeTetrahedron());
        const CStoreItem part = source.GetChild("content/items/list").AddChild("part#1");
        CAttributeSet texts;
        part.GetAttributes(&texts);
        // One letter lies beyond ASCII and one character beyond 16 bits, so a careless text
        // conversion would show.
        texts.SetValue(KEY_NAME, L"W\u00fcrfel \U0001F4E6");
        CNodeTransform transform;
        part.GetTransform(&transform);
        // 0.1f has no exact binary value; a detour through rounded text could change its bits.
        transform.Translate({1, 2, 0.1f});
        CNodeStyle style;
        part.GetStyle(&style);
        style.SetColour(0.1f, 0.2f, 0.3f);
        CDisplayState state;
        part.GetDisplayState(&state);
        state.Set(STATE_HIDDEN);
        CNodeFlags flags;
        part.GetNodeFlags(&flags);
        flags.Add(FLAG_EXCLUDED);
        CViewCamera camera;
        camera.eye = {0, 0, 10};
        camera.width = camera.height = 4;
        CCameraAccess access;
        part.GetCameraAccess(&access);
        access.Set(camera);
        CPointListAccess lists;
        part.GetPointLists(&lists);
        lists.Add("path", {{1, 2, 3}, {4, 5, 6}});
        source.GetChild("definitions/definition#1").AddReference(part, "shape#1");
        const CStoreItem look = source.GetChild("looks").AddChild("look#1");
        part.AddLink(look);
        // The viewer's own: a highlight and a parked item.
        part.AddLink(CStoreItem("/looks/test"));
        source.AddChild("").AddChild("part#9");
    }
    CBytes Save(const CStoreItem& main) {
        CBytes bytes;
        EXPECT_TRUE(CModelWriter(main).Write(&bytes));
        return bytes;
    }
    // Feeds the bytes in pieces until the parser wants no more: 10 bytes in pieces of 3 go in as
    // 3, 3, 3 and 1. If the bytes run out early the result is still STREAM_MORE, not a failure.
    // The fault text is kept because the parser ends with this call.
    int Load(const CBytes& bytes, size_t piece = 1 << 20) {
        CModelParser parser(copy);
        int state = STREAM_MORE;
        for (size_t at = 0; at < bytes.size() && state == STREAM_MORE; at += piece)
            state = parser.Feed(bytes.data() + at, std::min(piece, bytes.size() - at));
        fault = parser.GetFault();
        return state;
    }
    CStoreItem source, copy;
    CTextString fault;
};

// Builds streams by hand, so that reader and writer cannot share a mistake.
struct CStream {
    CStream() : bytes(std::begin(MODEL_MARK), std::end(MODEL_MARK)) {}
    CStream& Add(BYTE code, const CRecordStream& fields) {
        // The size counts the code byte as well as the fields, so a record without fields has size
        // 1.
        const auto size = uint32_t(fields.GetWritten().size() + 1);
        // The lowest byte goes first: a size of 300 is written as 44, 1, 0, 0.
        for (int i = 0; i < 4; ++i)
            bytes.push_back(BYTE(size >> (8 * i)));
        bytes.push_back(code);
        bytes.insert(bytes.end(), fields.GetWritten().begin(), fields.GetWritten().end());
        return *this;
    }
    // An object names its owner by number; the first object, the document itself, has owner 0.
    CStream& AddObject(int number, int owner, ESceneKind kind, const char* name) {
        CRecordStream fields;
        fields.WriteInt(number);
        fields.WriteInt(owner);
        fields.WriteByte(BYTE(kind));
        fields.WriteText(name);
        return Add(RECORD_OBJECT, fields);
    }
    // A last value of 0 or more is appended as a single byte; the default of -1 leaves it out.
    CStream& AddInts(BYTE code, std::initializer_list<int32_t> values, int last = -1) {
        CRecordStream fields;
        fields.WriteInts(values.begin(), values.size());
        if (last >= 0)
            fields.WriteByte(BYTE(last));
        return Add(code, fields);
    }
    CStream& End() { return Add(RECORD_END, CRecordStream()); }
    CBytes bytes;
};

}  // namespace

TEST_F(ModelStream, ComesBackEqualAndWithoutWhatTheViewerAdded) {
    Fill();
    const CBytes bytes = Save(source);
    ASSERT_EQ(Load(bytes), STREAM_COMPLETE) << fault.GetNarrowText();
    EXPECT_EQ(Save(copy), bytes);
    const CStoreItem part = copy.GetChild("content/items/list/part#1");
    // Equal bytes would not reveal something that the writer leaves out both times, so some values
    // are looked up in the copy itself.
    CAttributeSet texts;
    part.GetAttributes(&texts);
    EXPECT_EQ(texts.GetText(KEY_NAME), L"W\u00fcrfel \U0001F4E6");
    // The reference must lead to the copy's own definition, not back into the source.
    EXPECT_EQ(part.GetChild("shape#1").GetReferenceTarget(), copy.GetChild("definitions/definition#1"));
    EXPECT_TRUE(part.HasLinkTo(copy.GetChild("looks/look#1")));
    EXPECT_FALSE(part.HasLinkTo(CStoreItem("/looks/test")));
    CBox3 box;
    EXPECT_TRUE(copy.GetChild("definitions").GetBox(&box));
    std::vector<CStoreItem> parts;
    // One part, not two: the item parked under the nameless child was not saved.
    EXPECT_EQ(copy.CollectItems("part", &parts), 1);
}

TEST_F(ModelStream, SharedMeshesStayShared) {
    const CMeshPointer mesh = MakeTetrahedron();
    for (const char* name : {"body#1", "body#2"})
        source.AddChild(name).AddMesh(mesh);
    ASSERT_EQ(Load(Save(source)), STREAM_COMPLETE) << fault.GetNarrowText();
    const auto get = [&](const char* name) {
        return scene::Find(copy.GetChild(name).GetObject())->children.front()->mesh;
    };
    ASSERT_TRUE(get("body#1"));
    // The pointers themselves are compared: two equal meshes would mean that sharing was lost.
    EXPECT_EQ(get("body#1"), get("body#2"));
}

// For the time of a highlight the viewer puts parts into items of its own.
TEST_F(ModelStream, WrappedPartsAreSavedWhereTheyBelong) {
    Fill();
    const CStoreItem list = source.GetChild("content/items/list"), part = list.GetChild("part#1");
    // A second part makes the order matter: a part saved behind its neighbour would change the
    // bytes.
    list.AddChild("part#2");
    const CBytes bytes = Save(source);
    const CStoreItem outer = list.AddChild(""), other = source.AddChild("");
    // The nameless item takes the first place and the part goes inside it, so the part now sits
    // one level deeper at the same spot.
    ASSERT_TRUE(outer.Move(list, 0) && part.Move(outer));
    const CStoreItem inner = outer.AddChild("");
    ASSERT_TRUE(part.Move(inner));
    EXPECT_FALSE(part.IsTransient());
    EXPECT_EQ(Save(source), bytes);
    std::vector<CStoreItem> parts;
    // Collecting looks through the nameless items and still meets the wrapped part first.
    EXPECT_EQ(list.CollectItems("part", &parts), 2);
    EXPECT_EQ(parts.front(), part);
    ASSERT_TRUE(part.Move(outer) && part.Move(list));
    // Back in the list, the part takes its old place before part#2 instead of being added at the
    // end.
    EXPECT_EQ(part.GetPosition(), 0);
    EXPECT_EQ(Save(source), bytes);
    // What was deleted is parked elsewhere.
    ASSERT_TRUE(part.Move(other));
    // This nameless item hangs directly under the document, not inside the list, so here the part
    // counts as put away and is missing from the saved bytes.
    EXPECT_TRUE(part.IsTransient());
    EXPECT_LT(Save(source).size(), bytes.size());
}

TEST_F(ModelStream, AnyCutGivesTheSame) {
    Fill();
    const CBytes bytes = Save(source);
    // Pieces of 1 and 3 bytes cut even the four-byte record sizes apart, so the parser has to keep
    // unfinished records between calls.
    for (const size_t piece : {1, 3, 17, 1000}) {
        ASSERT_EQ(Load(bytes, piece), STREAM_COMPLETE) << fault.GetNarrowText();
        EXPECT_EQ(Save(copy), bytes);
        copy.Delete();
        copy = CStoreItem("/").AddChild("doc#1");
        CModelWriter writer(source);
        CBytes written, chunk;
        // The last chunk comes together with a state other than STREAM_MORE, so it is appended
        // before the loop looks at the state.
        for (int state = STREAM_MORE; state == STREAM_MORE;) {
            state = writer.GetChunk(piece, &chunk);
            EXPECT_LE(chunk.size(), piece);
            written.insert(written.end(), chunk.begin(), chunk.end());
        }
        EXPECT_EQ(written, bytes);
    }
}

TEST_F(ModelStream, ArrivesInsideAContainer) {
    Fill();
    wchar_t folder[260], path[260];
    GetTempPathW(260, folder);
    ASSERT_NE(GetTempFileNameW(folder, L"vd", 0, path), 0u);
    CContainerStore container;
    ASSERT_TRUE(container.BeginWrite(path) && container.WriteStream(ENTRY_MODEL, Save(source)) &&
                container.Commit());
    std::string file;
    ASSERT_TRUE(ReadWholeFile(path, &file));
    DeleteFileW(path);

    CModelParser parser(copy);
    // Read as a plain stream, the container's start makes the parser ask for another try. After
    // Reset and the change of mode, the same bytes must be fed again from the beginning.
    ASSERT_EQ(parser.Feed(file.data(), 100), STREAM_AGAIN);
    parser.Reset();
    parser.SetSecondMode(true);
    ASSERT_EQ(parser.Feed(file.data(), 100), STREAM_MORE);
    EXPECT_EQ(parser.Feed(file.data() + 100, file.size() - 100), STREAM_COMPLETE)
        << parser.GetFault().GetNarrowText();
    EXPECT_EQ(Save(copy), Save(source));
}

TEST_F(ModelStream, ReadsFilesOfBothForms) {
    Fill();
    wchar_t folder[260], path[260];
    GetTempPathW(260, folder);
    ASSERT_NE(GetTempFileNameW(folder, L"vd", 0, path), 0u);
    const CBytes bytes = Save(source);
    const std::string stream(bytes.begin(), bytes.end());
    CTextString message;
    // Without its last 10 bytes the stream lacks its end. Reading must fail, name the file in the
    // message and leave the target empty for the next attempt.
    ASSERT_TRUE(WriteWholeFile(path, stream.substr(0, stream.size() - 10)));
    EXPECT_FALSE(ReadDocumentFile(path, copy, nullptr, &message));
    EXPECT_GE(message.Find(path), 0);
    EXPECT_TRUE(scene::Find(copy.GetObject())->children.empty());
    ASSERT_TRUE(WriteWholeFile(path, stream));
    EXPECT_TRUE(IsDocumentFile(path) && ReadDocumentFile(path, copy, nullptr, &message))
        << message.GetNarrowText();
    EXPECT_EQ(Save(copy), bytes);
    DeleteFileW(path);
    EXPECT_FALSE(IsDocumentFile(path));
}

TEST_F(ModelStream, DamageLeavesNothingBehind) {
    Fill();
    const CBytes bytes = Save(source);
    const int before = scene::GetCount();
    // The mark at the start is left alone, so that damage reaches the records. Every third byte is
    // tried, with all its bits flipped.
    for (size_t at = sizeof MODEL_MARK; at + 1 < bytes.size(); at += 3) {
        CBytes damaged = bytes;
        damaged[at] ^= 0xFF;
        const int state = Load(damaged);
        // Not all damage can be noticed: a changed coordinate may still be a valid number. Only a
        // reported failure has to restore the object count and give a reason.
        if (state == STREAM_FAILED) {
            EXPECT_EQ(scene::GetCount(), before) << at;
            EXPECT_FALSE(fault.IsEmpty());
        }
        // A load that got through has filled the copy, so a fresh one brings the count back to
        // where it was before.
        copy.Delete();
        copy = CStoreItem("/").AddChild("doc#1");
    }
}

TEST_F(ModelStream, RefusesWhatMakesNoSense) {
    // The lambda returns by value, so the stream is copied out before the temporary that AddObject
    // refers to is gone.
    const auto begin = [] { return CStream().AddObject(1, 0, ESceneKind::Item, "doc#1"); };
    const auto refuse = [&](const char* what, const CStream& stream) {
        EXPECT_EQ(Load(stream.bytes), STREAM_FAILED) << what;
        EXPECT_TRUE(scene::Find(copy.GetObject())->children.empty()) << what;
    };
    refuse("owner that comes later", begin().AddObject(2, 3, ESceneKind::Item, "a").End());
    // The record claims 1 << 30 of something but holds just three numbers and a byte. The claim
    // has to be checked against the record's length before memory is taken for it.
    refuse("sizes without content",
           begin().AddObject(2, 1, ESceneKind::Entity, "").AddInts(RECORD_MESH, {1 << 30, 0, 9}, 3).End());
    // Object 3 lies inside object 2 and refers to it, so 2 would show itself without end.
    refuse("cycle", begin()
                        .AddObject(2, 1, ESceneKind::Item, "a")
                        .AddObject(3, 2, ESceneKind::Reference, "b")
                        .AddInts(RECORD_TARGET, {3, 2})
                        .End());
    CStream deep = begin(), doubling = begin(), chain = begin();
    // Each item lies inside the one before, 998 levels below the document, which would burden code
    // that walks the tree by recursion.
    for (int i = 2; i < 1000; ++i)
        deep.AddObject(i, i - 1, ESceneKind::Item, "a");
    refuse("depth", deep.End());
    // The stream has only 180 objects here, but following the references from the last level
    // reaches the first one in 2^59 ways. Level numbers go 2, 5, 8, and the references 6 and 7 of
    // the second level lead to 2.
    for (int i = 0; i < 60; ++i) {  // each level shows the one before it twice
        const int level = 2 + i * 3;
        doubling.AddObject(level, 1, ESceneKind::Item, "a");
        for (const int each : {1, 2}) {
            doubling.AddObject(level + each, level, ESceneKind::Reference, "b");
            if (i > 0)
                doubling.AddInts(RECORD_TARGET, {level + each, level - 3});
        }
    }
    refuse("doubling", doubling.End());
    // These references lie side by side, so nesting is shallow, but each one from 3 on leads to
    // the one before. Following the last one takes nearly 100000 steps.
    for (int i = 2; i < 100000; ++i)
        chain.AddObject(i, 1, ESceneKind::Reference, "b");
    for (int i = 3; i < 100000; ++i)
        chain.AddInts(RECORD_TARGET, {i, i - 1});
    refuse("chain", chain.End());
}

TEST_F(ModelStream, HandsRecordsToThoseWhoKnowThem) {
    struct CNote : CRecordBase {
        explicit CNote(int* value) : CRecordBase(RECORD_STATE), value(value) {}
        int Write(CRecordStream& stream) override {
            // Zero means success, so || goes on to the number only if the base has written its
            // part. Read takes just the number.
            return CRecordBase::Write(stream) || stream.WriteInt(*value);
        }
        int Read(CRecordStream& stream) override { return stream.ReadInt(value); }
        // Not owned: it points to a variable of the test, which must outlive the record.
        int* value;
    };
    int written = 42, read = 0;
    CModelWriter writer(source);
    writer.Add(std::make_unique<CNote>(&written));
    // The test registers no reader for this record, and parsing must still come to a complete end.
    writer.Add(std::make_unique<CRecordBase>(RECORD_SKIPPED));
    CBytes bytes;
    ASSERT_TRUE(writer.Write(&bytes));
    CRecordRegistry registry;
    // This second note has the same record code but another target, so 42 can reach it only
    // through the stream.
    registry.Register(std::make_unique<CNote>(&read));
    CModelParser parser(copy, &registry);
    EXPECT_EQ(parser.Feed(bytes.data(), bytes.size()), STREAM_COMPLETE);
    EXPECT_EQ(read, 42);
}
