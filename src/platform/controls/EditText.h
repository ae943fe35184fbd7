// The text behind an edit field: what is selected, where characters and words begin, and what can be undone.
// Positions are indices into the text; a line end (CR LF) counts as one character for the caret.
#pragma once

#include <pango/pango.h>

#include <string>
#include <utility>
#include <vector>

class CEditText {
public:
    const std::wstring& GetText() const { return m_text; }
    // A new text; nothing of the old one can be brought back.
    void SetText(std::wstring text);

    size_t GetAnchor() const { return m_anchor; }
    size_t GetCaret() const { return m_caret; }
    size_t GetStart() const { return m_anchor < m_caret ? m_anchor : m_caret; }
    size_t GetEnd() const { return m_anchor < m_caret ? m_caret : m_anchor; }
    bool HasSelection() const { return m_anchor != m_caret; }
    std::wstring GetSelected() const { return m_text.substr(GetStart(), GetEnd() - GetStart()); }
    void Select(size_t anchor, size_t caret);

    // Puts a text in place of the selection, and the caret behind it. Steps of the same kind that follow each
    // other are undone together; a word at a time when typing.
    enum class EStep { Typing, Erasing, Other };
    void Replace(const std::wstring& text, EStep step);
    // Takes away what is between the caret and a position.
    void EraseTo(size_t position);
    bool CanUndo() const { return m_done > 0; }
    bool CanRedo() const { return m_done < m_steps.size(); }
    bool Undo();
    bool Redo();
    void ForgetSteps();

    size_t NextCharacter(size_t position) const;
    size_t PreviousCharacter(size_t position) const;
    // Where Ctrl with an arrow key goes.
    size_t NextWord(size_t position) const;
    size_t PreviousWord(size_t position) const;
    // What a double click selects.
    std::pair<size_t, size_t> GetWordAt(size_t position) const;

private:
    struct SStep {
        EStep kind;
        size_t start;
        std::wstring removed, inserted;
        size_t anchor, caret;  // before the step
    };

    const std::vector<PangoLogAttr>& GetBreaks() const;
    void Change(size_t start, size_t length, const std::wstring& text);
    void Do(SStep step);
    bool MergeIntoLast(const SStep& step);

    std::wstring m_text;
    size_t m_anchor = 0, m_caret = 0;
    std::vector<SStep> m_steps;
    size_t m_done = 0;     // the steps behind this one were undone
    bool m_closed = true;  // the next step stands for itself
    mutable std::vector<PangoLogAttr> m_breaks;
    mutable bool m_breaksValid = false;
};
