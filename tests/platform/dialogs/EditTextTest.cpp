/*
 * Exercises an editable text with its caret, selection and undo history, without any window. Type
 * hands over one character per call, as a keyboard does, because the tests depend on how single
 * edits are gathered into undo steps. Positions count wchar_t units, and ranges exclude their end.
 */
#include "platform/controls/EditText.h"

#include <gtest/gtest.h>

namespace {

using EStep = CEditText::EStep;

void Type(CEditText& text, const std::wstring& typed) {
    for (const wchar_t c : typed) {
        text.Replace(std::wstring(1, c), EStep::Typing);
    }
}

TEST(EditText, UndoesTypingWordByWord) {
    CEditText text;
    Type(text, L"turn the part");
    // The blank belongs to the step of the word before it, so undoing "part" leaves "turn the "
    // with its blank.
    ASSERT_TRUE(text.Undo());
    EXPECT_EQ(text.GetText(), L"turn the ");
    ASSERT_TRUE(text.Undo());
    EXPECT_EQ(text.GetText(), L"turn ");
    ASSERT_TRUE(text.Redo());
    EXPECT_EQ(text.GetText(), L"turn the ");
    Type(text, L"x");
    EXPECT_FALSE(text.CanRedo()) << "a new step takes the place of what was undone";
}

TEST(EditText, UndoesErasingInOneStepAndPutsTheCaretBack) {
    CEditText text;
    text.SetText(L"abcdef");
    text.Select(4, 4);
    // The two erasures adjoin, taking the d and then the c, and merge into one step. SetText
    // itself leaves nothing to undo.
    text.EraseTo(3);
    text.EraseTo(2);
    EXPECT_EQ(text.GetText(), L"abef");
    ASSERT_TRUE(text.Undo());
    EXPECT_EQ(text.GetText(), L"abcdef");
    EXPECT_EQ(text.GetCaret(), 4u);
    EXPECT_FALSE(text.CanUndo());
}

TEST(EditText, MovingTheCaretEndsAStep) {
    CEditText text;
    Type(text, L"ab");
    // The move separates the two pieces of typing: the text becomes "cdab", and undo takes away
    // only "cd".
    text.Select(0, 0);
    Type(text, L"cd");
    text.Undo();
    EXPECT_EQ(text.GetText(), L"ab");
}

TEST(EditText, StepsOverWholeCharacters) {
    CEditText text;
    text.SetText(
        L"e\u0301\r\n\U0001F469\u200D\U0001F527x");  // a letter with an accent, a line end, a joined picture
    std::vector<size_t> stops;
    for (size_t at = 0; at < text.GetText().size();) {
        at = text.NextCharacter(at);
        stops.push_back(at);
    }
    // The accent stays with its letter (0 to 2) and the line end is one stop (2 to 4). The joined
    // picture is three units (4 to 7), since wchar_t holds a whole code point here.
    EXPECT_EQ(stops, (std::vector<size_t>{2, 4, 7, 8}));
    EXPECT_EQ(text.PreviousCharacter(7), 4u);
    EXPECT_EQ(text.PreviousCharacter(4), 2u);
}

TEST(EditText, JumpsAndSelectsByWords) {
    CEditText text;
    text.SetText(L"fix bolt-7,  then");
    //             0123456789012345 6
    EXPECT_EQ(text.NextWord(0), 4u);
    // Starting on the first of two blanks, both are skipped to reach "then" at 13.
    EXPECT_EQ(text.NextWord(11), 13u);
    EXPECT_EQ(text.PreviousWord(17), 13u);
    EXPECT_EQ(text.PreviousWord(4), 0u);
    EXPECT_EQ(text.GetWordAt(5), (std::pair<size_t, size_t>{4, 8}));
    EXPECT_EQ(text.GetWordAt(17), (std::pair<size_t, size_t>{13, 17}))
        << "behind the end counts as the last word";
    text.SetText(L"");
    EXPECT_EQ(text.GetWordAt(0), (std::pair<size_t, size_t>{0, 0}));
}

}  // namespace
