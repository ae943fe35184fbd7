// Goes through the views that a document keeps: one by one, or by itself.
#pragma once

#include <vector>

#include "libs/geometry/ViewCamera.h"

class CViewObject;

class CStoredViews {
public:
    static constexpr unsigned kTimer = 0xEEF0;

    explicit CStoredViews(CViewObject* view) : m_view(view) {}

    bool IsEmpty() const { return Read().empty(); }
    bool IsPlaying() const { return m_isPlaying; }
    // To the next one or the one before, round and round.
    void Step(int direction);
    // Each of them once, from the first one on.
    void Play();
    void Stop();
    void OnTimer();

private:
    std::vector<CViewCamera> Read() const;

    CViewObject* const m_view;
    int m_current = -1;
    bool m_isPlaying = false;
};
