// Message boxes with texts of the resource library. Tests answer them through AnswerMessageBox.
#pragma once

#include "libs/foundation/ResourceLibrary.h"
#include "platform/dialogs/Dialogs.h"

// Both answer the button that was pressed. Without a caption the program's name stands there.
int ShowMessageText(HWND owner, const CTextString& text, UINT style = MB_OK, const CTextString& caption = CTextString());

template <class... Arguments>
int ShowMessageResource(HWND owner, UINT textId, UINT style, const Arguments&... arguments) {
    return ShowMessageText(owner, LoadTextResource(textId, arguments...), style);
}
