// Answers that tests lay out for dialogs, each used once. All calls may come from any thread.
#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <mutex>
#include <utility>

template <class T>
class CTestAnswers {
public:
    // Of more than the given number the oldest goes.
    void Add(T answer, size_t most = SIZE_MAX) {
        std::lock_guard lock(m_lock);
        m_answers.push_back(std::move(answer));
        if (m_answers.size() > most) {
            m_answers.pop_front();
        }
    }
    // The first one that fits. False when there is none.
    template <class FFits>
    bool Take(T* answer, const FFits& fits) {
        std::lock_guard lock(m_lock);
        const auto found = std::find_if(m_answers.begin(), m_answers.end(), fits);
        if (found == m_answers.end()) {
            return false;
        }
        *answer = std::move(*found);
        m_answers.erase(found);
        return true;
    }
    bool Take(T* answer) {
        return Take(answer, [](const T&) { return true; });
    }
    int Clear() {
        std::lock_guard lock(m_lock);
        const auto unused = static_cast<int>(m_answers.size());
        m_answers.clear();
        return unused;
    }

private:
    std::mutex m_lock;
    std::deque<T> m_answers;
};
