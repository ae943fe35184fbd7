/*
 * Keeps the text, selection and undo history of an edit field. Replace and EraseTo describe an
 * edit as a step; Do applies it, puts the caret behind it and records it, so that Undo and Redo
 * can run the same step backwards or forwards. A change of the text marks the character and word
 * breaks as stale, and they are worked out again when a movement next asks for them.
 */
#include "platform/controls/EditText.h"

#include <algorithm>
#include <cwctype>

#include "platform/kernel/Utf8.h"

namespace {

constexpr size_t kMostSteps = 500;

bool IsBlank(wchar_t c) {
    return std::iswspace(static_cast<wint_t>(c)) != 0;
}

}  // namespace

void CEditText::SetText(std::wstring text) {
    m_text = std::move(text);
    m_anchor = m_caret = 0;
    m_breaksValid = false;
    ForgetSteps();
}

void CEditText::Select(size_t anchor, size_t caret) {
    anchor = std::min(anchor, m_text.size());
    caret = std::min(caret, m_text.size());
    // A caret that really moves ends the run of typing or erasing, so the next edit becomes a step
    // of its own; selecting the same place again does not.
    if (anchor != m_anchor || caret != m_caret) {
        m_closed = true;
    }
    m_anchor = anchor;
    m_caret = caret;
}

void CEditText::Change(size_t start, size_t length, const std::wstring& text) {
    m_text.replace(start, length, text);
    m_breaksValid = false;
}

void CEditText::Replace(const std::wstring& text, EStep kind) {
    Do({kind, GetStart(), GetSelected(), text, m_anchor, m_caret});
}

void CEditText::EraseTo(size_t position) {
    const size_t start = std::min(position, m_caret),
                 end = std::min(std::max(position, m_caret), m_text.size());
    Do({EStep::Erasing, start, m_text.substr(start, end - start), {}, m_caret, m_caret});
}

void CEditText::Do(SStep step) {
    if (step.removed.empty() && step.inserted.empty()) {
        return;
    }
    Change(step.start, step.removed.size(), step.inserted);
    // Set directly and not through Select, which would close the step and keep typed letters from
    // merging.
    m_anchor = m_caret = step.start + step.inserted.size();
    // A new edit drops the steps that were undone, since their positions no longer fit the text.
    m_steps.resize(m_done);
    const bool standsAlone = step.kind == EStep::Other;
    if (!MergeIntoLast(step)) {
        if (m_steps.size() == kMostSteps) {
            m_steps.erase(m_steps.begin());
        }
        m_steps.push_back(std::move(step));
    }
    m_done = m_steps.size();
    m_closed = standsAlone;
}

bool CEditText::MergeIntoLast(const SStep& step) {
    if (m_closed || m_steps.empty() || m_steps.back().kind != step.kind) {
        return false;
    }
    SStep& last = m_steps.back();
    if (step.kind == EStep::Typing) {
        // After "ab " the letter "c" starts a new step, so one Undo takes "cd" from "ab cd" and
        // the next takes "ab ".
        const bool startsWord =
            !last.inserted.empty() && IsBlank(last.inserted.back()) && !IsBlank(step.inserted[0]);
        if (!step.removed.empty() || step.start != last.start + last.inserted.size() || startsWord) {
            return false;
        }
        last.inserted += step.inserted;
        return true;
    }
    // With "abc" and the caret at 3, Backspace removes "c" at 2, then "b" at 1; 1 + 1 is 2, so the
    // last step becomes "bc" at 1.
    if (step.start + step.removed.size() == last.start) {  // Backspace
        last.removed.insert(0, step.removed);
        last.start = step.start;
        return true;
    }
    if (step.start == last.start) {  // Delete
        last.removed += step.removed;
        return true;
    }
    return false;
}

bool CEditText::Undo() {
    if (!CanUndo()) {
        return false;
    }
    const SStep& step = m_steps[--m_done];
    Change(step.start, step.inserted.size(), step.removed);
    m_anchor = step.anchor;
    m_caret = step.caret;
    // Without this, the next edit could merge into an older step.
    m_closed = true;
    return true;
}

bool CEditText::Redo() {
    if (!CanRedo()) {
        return false;
    }
    const SStep& step = m_steps[m_done++];
    Change(step.start, step.removed.size(), step.inserted);
    m_anchor = m_caret = step.start + step.inserted.size();
    m_closed = true;
    return true;
}

void CEditText::ForgetSteps() {
    m_steps.clear();
    m_done = 0;
    m_closed = true;
}

const std::vector<PangoLogAttr>& CEditText::GetBreaks() const {
    if (!m_breaksValid) {
        const std::string text = ToUtf8(m_text);
        // Pango wants one entry per character and one for the end, so the movements may read the
        // entry at the text's size.
        m_breaks.assign(m_text.size() + 1, PangoLogAttr());
        pango_get_log_attrs(text.data(), static_cast<int>(text.size()), -1, pango_language_get_default(),
                            m_breaks.data(), static_cast<int>(m_breaks.size()));
        m_breaksValid = true;
    }
    return m_breaks;
}

size_t CEditText::NextCharacter(size_t position) const {
    const auto& breaks = GetBreaks();
    while (position < m_text.size() && !breaks[++position].is_cursor_position) {
    }
    return position;
}

size_t CEditText::PreviousCharacter(size_t position) const {
    const auto& breaks = GetBreaks();
    while (position > 0 && !breaks[--position].is_cursor_position) {
    }
    return position;
}

// In "ab == cd", going from 0 stops at 3, where the signs begin behind a blank, then at 6, where a
// word starts.
size_t CEditText::NextWord(size_t position) const {
    const auto& breaks = GetBreaks();
    while (position < m_text.size()) {
        ++position;
        // A word, or the first of some signs that stand alone.
        const bool startsSigns = breaks[position].is_word_boundary && position < m_text.size() &&
                                 !IsBlank(m_text[position]) && IsBlank(m_text[position - 1]);
        if (breaks[position].is_word_start || startsSigns) {
            break;
        }
    }
    return position;
}

size_t CEditText::PreviousWord(size_t position) const {
    const auto& breaks = GetBreaks();
    while (position > 0) {
        --position;
        const bool startsSigns = breaks[position].is_word_boundary && !IsBlank(m_text[position]) &&
                                 (position == 0 || IsBlank(m_text[position - 1]));
        if (breaks[position].is_word_start || startsSigns) {
            break;
        }
    }
    return position;
}

std::pair<size_t, size_t> CEditText::GetWordAt(size_t position) const {
    const auto& breaks = GetBreaks();
    if (m_text.empty()) {
        return {0, 0};
    }
    // The end of the text counts as its last character: in "ab cd", 5 becomes 4 and the answer is
    // 3 to 5.
    position = std::min(position, m_text.size() - 1);
    size_t start = position, end = position + 1;
    while (start > 0 && !breaks[start].is_word_boundary) {
        --start;
    }
    while (end < m_text.size() && !breaks[end].is_word_boundary) {
        ++end;
    }
    return {start, end};
}
