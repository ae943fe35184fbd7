// How the frame tells the host program what happened. The control has one; the application has none.
#pragma once

#include "libs/foundation/TextString.h"

class CHostNotifier {
public:
    virtual ~CHostNotifier() = default;
    virtual void OnItemClicked(const CTextString& text, int x, int y) = 0;
    virtual void OnItemHover(const CTextString& text, int x, int y) = 0;
    virtual void OnTextNotice(const CTextString& text) = 0;
    virtual void OnNotice() = 0;
    virtual void OnValueNotice(const CTextString& text1, int value, const CTextString& text2) = 0;
    virtual void OnValueNotice2(const CTextString& text1, int value, const CTextString& text2) = 0;
    virtual void OnPrintNotice(const CTextString& text) = 0;
    virtual void OnPrintNotice2(const CTextString& text) = 0;
    virtual void OnFrameNotice() = 0;
};
