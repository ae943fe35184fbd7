// Completes what a person types into a field: a list of what it could become drops down.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/controls/DropList.h"

class CPathField : private CDropList::CListener {
public:
    // Answers whole texts for the field.
    using FSuggest = std::function<std::vector<std::wstring>(const std::wstring& typed)>;

    CPathField() = default;
    ~CPathField() { Detach(); }
    CPathField(const CPathField&) = delete;
    CPathField& operator=(const CPathField&) = delete;

    void Attach(HWND edit, FSuggest suggest);
    void Detach();
    // On EN_CHANGE of the field.
    void OnChange();

private:
    static LRESULT CALLBACK Procedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam);
    void OnListChosen(int index) override;
    void OnListDismissed() override { CloseList(); }
    void CloseList();
    bool OnKey(UINT key);

    HWND m_edit = nullptr;
    WNDPROC m_previous = nullptr;
    FSuggest m_suggest;
    CListTexts m_texts;
    CDropList* m_list = nullptr;
    bool m_typing = false;  // the change comes from the keyboard
};
