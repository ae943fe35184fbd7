/*
 * Allocates and frees BSTRs, whose length stands in a CTextHead right before the first character,
 * so that a text may contain zeros.
 */
#include <cstdlib>
#include <cstring>
#include <cwchar>

#include "platform/ole/Automation.h"

namespace {

// Stands in front of the text, which ends with a zero.
struct CTextHead {
    ULONGLONG length;
};

CTextHead* GetHead(BSTR text) {
    return reinterpret_cast<CTextHead*>(text) - 1;
}

}  // namespace

BSTR SysAllocString(LPCOLESTR text) {
    return text ? SysAllocStringLen(text, static_cast<UINT>(std::wcslen(text))) : nullptr;
}

BSTR SysAllocStringLen(LPCOLESTR text, UINT length) {
    const SIZE_T bytes = SIZE_T{length} * sizeof(OLECHAR);
    // Head, characters and closing zero: "ab" takes 8 + 8 + 4 = 20 bytes with 32-bit characters.
    auto* const head = static_cast<CTextHead*>(std::malloc(sizeof(CTextHead) + bytes + sizeof(OLECHAR)));
    if (!head)
        return nullptr;
    head->length = length;
    const auto result = reinterpret_cast<BSTR>(head + 1);
    if (!text)
        std::memset(result, 0, bytes);
    else if (bytes)
        std::memcpy(result, text, bytes);
    result[length] = 0;
    return result;
}

// malloc returned the address of the head, so that is what has to be freed, not the text.
void SysFreeString(BSTR text) {
    if (text)
        std::free(GetHead(text));
}

UINT SysStringLen(BSTR text) {
    return text ? static_cast<UINT>(GetHead(text)->length) : 0;
}
