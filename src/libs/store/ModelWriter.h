// Writes a document as a model stream, in pieces of any size. What belongs to the viewer only is left out. The document
// must not change before the last piece.
#pragma once

#include <map>
#include <unordered_map>

#include "libs/store/RecordStream.h"
#include "libs/store/StoreItem.h"

class CModelWriter {
public:
    explicit CModelWriter(const CStoreItem& main) : m_main(main) {}

    // Records of others come before the content, in this order.
    void Add(std::unique_ptr<CRecordBase> record) { m_records.push_back(std::move(record)); }

    // The next bytes, at most size of them. STREAM_COMPLETE comes with the last ones.
    int GetChunk(size_t size, std::vector<BYTE>* chunk);

    // All of it at once.
    bool Write(std::vector<BYTE>* bytes);

private:
    struct CEntry {
        const CSceneObject* object;
        int owner;  // its number
    };
    bool Begin();
    void WriteObject(const CEntry& entry, int number);
    void WriteLook(const CSceneObject& object);
    void WriteMore(const CSceneObject& object);
    void WriteMeshPiece();
    void WriteConnections();
    void AddFrame(BYTE code, const CRecordStream& fields);
    void AddRecord(const std::vector<BYTE>& bytes);  // with its code

    CStoreItem m_main;
    std::vector<std::unique_ptr<CRecordBase>> m_records;
    std::vector<CEntry> m_entries;
    std::unordered_map<int, int> m_numbers;                       // by object id
    std::map<std::pair<const CMesh*, ESceneKind>, int> m_meshes;  // who has each first
    size_t m_next = 0;
    CMeshPointer m_mesh;  // that is being written
    size_t m_meshAt = 0;
    std::vector<BYTE> m_ready;
    size_t m_taken = 0;
    enum { Fresh, Objects, Ended } m_step = Fresh;
};
