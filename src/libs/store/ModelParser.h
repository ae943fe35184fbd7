// Reads a model stream that comes in pieces of any size, and builds the document below its main object. What has come
// already can be drawn. Damaged data ends it, and what it had built is gone.
#pragma once

#include "libs/store/ModelFormat.h"
#include "libs/store/RecordStream.h"
#include "libs/store/StoreItem.h"

class CModelParser {
public:
    // Records of others go to the registry, which may be null.
    explicit CModelParser(const CStoreItem& main, const CRecordRegistry* registry = nullptr)
        : m_main(main), m_registry(registry) {}

    // For another stream; what was built stays.
    void Reset();
    // In the second mode, a whole container is collected, and the model is taken from it.
    void SetSecondMode(bool on) { m_isContainer = on; }

    // STREAM_MORE, STREAM_COMPLETE or STREAM_FAILED. STREAM_AGAIN: the piece begins a container; reset the parser and feed
    // it again in the second mode.
    int Feed(const void* bytes, size_t length);
    // When no more comes: takes away what an incomplete stream has built.
    void Cancel() {
        if (m_state == STREAM_MORE)
            Fail("The model is cut off");
    }
    // Why it failed, for a person.
    const CTextString& GetFault() const { return m_fault; }

private:
    int Fail(const char* fault);
    int FeedContainer();
    int ReadFrames();
    int ReadRecord(BYTE code, CRecordStream& fields);
    int ReadObject(CRecordStream& fields);
    int ReadLook(CRecordStream& fields);
    int ReadMore(BYTE code, CRecordStream& fields);
    int ReadMesh(CRecordStream& fields);
    int ReadMeshPiece(CRecordStream& fields);
    int ReadSameMesh(CRecordStream& fields);
    int EndMesh();
    int ReadConnection(BYTE code, CRecordStream& fields);
    int Connect();
    bool CanBeDrawn() const;
    CSceneObject* Find(int number) const {
        return number < 1 || size_t(number) > m_objects.size() ? nullptr
                                                               : scene::Find(m_objects[size_t(number) - 1]);
    }

    struct CConnection {
        int from, to;
        bool isLink;
        CTextString name;
    };

    CStoreItem m_main;
    const CRecordRegistry* m_registry;
    std::vector<BYTE> m_pending;
    bool m_isContainer = false, m_hasMark = false;
    int m_state = 0;
    CTextString m_fault;
    std::vector<int> m_objects;  // ids by number
    std::vector<int> m_depths;
    std::vector<CConnection> m_connections;
    std::shared_ptr<CMesh> m_mesh;  // that is coming
    size_t m_meshAt = 0, m_meshSize = 0;
};
