// The items that a thread works on. Entering one makes it current, leaving it brings the one before back, so code that
// works on an item can call other code that does the same. Each thread has its own.
//
// Entering what does not exist is a level too: there is no current item then, reads answer nothing and writes do
// nothing, and the leaving that follows still fits.
#pragma once

#include <vector>

#include "libs/store/Scene.h"

class CCurrentItems {
public:
    static CCurrentItems& Get();  // of the calling thread

    int GetId() const { return m_levels.empty() ? -1 : m_levels.back(); }
    CSceneObject* GetObject() const { return scene::Find(GetId()); }

    void Enter(int id) { m_levels.push_back(id); }
    // Does nothing on the level where the innermost open walk began: one call too many must not spoil a walk.
    void Leave();
    size_t GetDepth() const { return m_levels.size(); }
    void LeaveTo(size_t depth);

    // Walks over the children of the current item. Walks may be nested; each is ended, also when it found nothing.
    void BeginWalk(const CTextString& kind);
    bool Next(int* id);
    int GetWalkCount() const;
    void EndWalk();
    // The same over everything that the item holds, also geometry, references and links. An empty kind: all.
    void BeginContentWalk(const CTextString& kind, const CTextString& name);

    // Forgets levels and walks.
    void Reset();

private:
    struct CWalk {
        size_t depth;
        size_t next;
        std::vector<int> items;
    };
    std::vector<int> m_levels;
    std::vector<CWalk> m_walks;
};

// Enters an item for the time of a function, whatever happens in it.
class CItemScope {
public:
    explicit CItemScope(int id) : m_depth(CCurrentItems::Get().GetDepth()) { CCurrentItems::Get().Enter(id); }
    ~CItemScope() { CCurrentItems::Get().LeaveTo(m_depth); }
    CItemScope(const CItemScope&) = delete;
    CItemScope& operator=(const CItemScope&) = delete;

private:
    size_t m_depth;
};
