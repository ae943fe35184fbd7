/*
 * Clears, copies and converts values whose type is chosen by vt. VariantChangeType first takes its
 * own copy through VariantCopyInd, which follows references, then sends that copy through GetText,
 * GetSwitch, GetObject or GetNumber according to the target type. Numbers travel as CNumber, and
 * StoreNumber checks them against the target's range. A finished value reaches the target through
 * Replace, so until then a failure leaves the target as it was.
 */
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/kernel/Format.h"
#include "platform/kernel/Utf8.h"
#include "platform/ole/VariantNumbers.h"

namespace {

// Wide enough for every number that a value can hold.
using CNumber = long double;

template <class T>
HRESULT StoreNumber(CNumber number, T* place) {
    if constexpr (std::is_integral_v<T>) {
        number = std::nearbyint(number);
        // Written as a negated test so that NaN, which fails both comparisons, is refused as well.
        if (!(number >= static_cast<CNumber>(std::numeric_limits<T>::min()) &&
              number <= static_cast<CNumber>(std::numeric_limits<T>::max())))
            return DISP_E_OVERFLOW;
    } else if (std::isfinite(number) &&
               std::fabs(number) > static_cast<CNumber>(std::numeric_limits<T>::max())) {
        return DISP_E_OVERFLOW;
    }
    *place = static_cast<T>(number);
    return S_OK;
}

// The whole text is a number, with blanks around it at most.
bool ReadNumber(std::wstring_view text, CNumber* number) {
    double rough = 0;
    size_t length = 0;
    if (!TextToNumber(text, &rough, &length) || text.find_first_not_of(L" \t", length) != text.npos)
        return false;
    // Whole numbers of 64 bits need more digits than a double has.
    const std::string digits = ToUtf8(text.substr(0, length));
    // from_chars takes neither leading blanks nor a plus sign, so they are skipped.
    const size_t begin = digits.find_first_not_of(" \t\r\n\f\v+");
    *number = static_cast<CNumber>(rough);
    long long whole = 0;
    unsigned long long large = 0;
    // An integer reading counts if it uses up the text: 9007199254740993 stays exact, where a
    // double would give 9007199254740992, while 1.5 stops at the point and keeps the rough value.
    // 18446744073709551615 is too large for long long and is caught by the unsigned reading.
    const char *const first = digits.data() + begin, *const last = digits.data() + digits.size();
    if (const auto read = std::from_chars(first, last, whole); read.ec == std::errc() && read.ptr == last)
        *number = static_cast<CNumber>(whole);
    else if (const auto more = std::from_chars(first, last, large);
             more.ec == std::errc() && more.ptr == last)
        *number = static_cast<CNumber>(large);
    return true;
}

HRESULT GetNumber(const VARIANT& from, CNumber* number) {
    *number = 0;
    // A shallow copy, since WithNumber wants a value it may change; it owns nothing and must not
    // be cleared.
    VARIANT value = from;
    if (WithNumber(value, value.vt, [&](auto& member) { *number = static_cast<CNumber>(member); }) ||
        value.vt == VT_EMPTY)
        return S_OK;
    // True is stored as -1, so it counts as -1 here, not 1.
    if (value.vt == VT_BOOL) {
        *number = value.boolVal;
        return S_OK;
    }
    return value.vt == VT_BSTR && ReadNumber(ToText(value.bstrVal), number) ? S_OK : DISP_E_TYPEMISMATCH;
}

HRESULT GetText(const VARIANT& from, USHORT flags, std::wstring* text) {
    if (from.vt == VT_EMPTY)
        return S_OK;
    if (from.vt == VT_BOOL) {
        *text =
            (flags & VARIANT_ALPHABOOL) ? (from.boolVal ? L"True" : L"False") : (from.boolVal ? L"-1" : L"0");
        return S_OK;
    }
    VARIANT value = from;
    const bool isNumber = WithNumber(value, value.vt, [&](auto number) {
        if constexpr (std::is_integral_v<decltype(number)>)
            *text = std::to_wstring(+number);
        else
            *text = FromUtf8(NumberToText(number));
    });
    return isNumber ? S_OK : DISP_E_TYPEMISMATCH;
}

HRESULT GetSwitch(const VARIANT& from, VARIANT_BOOL* value) {
    CNumber number = 0;
    // The words come first, in upper or lower case; other text must be a number, so "5" gives True
    // and "0" gives False.
    if (from.vt == VT_BSTR) {
        const std::wstring text = ToText(from.bstrVal);
        for (const bool on : {true, false}) {
            if (::wcscasecmp(text.c_str(), on ? L"True" : L"False") == 0) {
                *value = on ? VARIANT_TRUE : VARIANT_FALSE;
                return S_OK;
            }
        }
    }
    const HRESULT result = GetNumber(from, &number);
    *value = number != 0 ? VARIANT_TRUE : VARIANT_FALSE;
    return result;
}

HRESULT GetObject(const VARIANT& from, VARTYPE type, VARIANT* to) {
    if (from.vt != VT_UNKNOWN && from.vt != VT_DISPATCH)
        return DISP_E_TYPEMISMATCH;
    // A null object converts to a null one: the caller hands in a target filled with zeros.
    if (!from.punkVal)
        return S_OK;
    void* object = nullptr;
    if (FAILED(from.punkVal->QueryInterface(type == VT_DISPATCH ? IID_IDispatch : IID_IUnknown, &object)))
        return DISP_E_TYPEMISMATCH;
    // QueryInterface added the reference that the target now owns.
    to->byref = object;
    return S_OK;
}

// Takes the value over. Refused when the target holds an array that is being accessed.
HRESULT Replace(VARIANT* to, VARIANT value) {
    // On refusal the new value is cleared here, because no one else would free it.
    const HRESULT result = VariantClear(to);
    if (SUCCEEDED(result))
        *to = value;
    else
        VariantClear(&value);
    return result;
}

}  // namespace

HRESULT VariantClear(VARIANT* value) {
    if (!value)
        return E_INVALIDARG;
    // An array goes first because destroying it can fail, and then the value must still hold it.
    // Strings and objects are matched by the exact type, so a value with VT_BYREF releases
    // nothing.
    const VARIANT old = *value;
    if ((old.vt & VT_ARRAY) && !(old.vt & VT_BYREF)) {
        if (const HRESULT result = SafeArrayDestroy(old.parray); FAILED(result))
            return result;
    }
    // An object that ends may look at the value that held it.
    VariantInit(value);
    if (old.vt == VT_BSTR)
        SysFreeString(old.bstrVal);
    else if ((old.vt == VT_UNKNOWN || old.vt == VT_DISPATCH) && old.punkVal)
        old.punkVal->Release();
    return S_OK;
}

HRESULT VariantCopy(VARIANT* to, const VARIANT* from) {
    if (!to || !from)
        return E_INVALIDARG;
    if (to == from)
        return S_OK;
    // The copy is complete before Replace clears the target, so a failed allocation changes
    // nothing there.
    VARIANT copy = *from;
    if (copy.vt & VT_BYREF) {
        // The caller of a method owns what it points to.
    } else if (copy.vt & VT_ARRAY) {
        if (const HRESULT result = SafeArrayCopy(from->parray, &copy.parray); FAILED(result))
            return result;
    } else if (copy.vt == VT_BSTR && copy.bstrVal) {
        // The length is passed along so that zero characters inside the string survive.
        copy.bstrVal = SysAllocStringLen(from->bstrVal, SysStringLen(from->bstrVal));
        if (!copy.bstrVal)
            return E_OUTOFMEMORY;
    } else if ((copy.vt == VT_UNKNOWN || copy.vt == VT_DISPATCH) && copy.punkVal) {
        copy.punkVal->AddRef();
    }
    return Replace(to, copy);
}

HRESULT VariantCopyInd(VARIANT* to, const VARIANT* from) {
    if (!to || !from)
        return E_INVALIDARG;
    if (!(from->vt & VT_BYREF))
        return VariantCopy(to, from);
    if (!from->byref)
        return E_INVALIDARG;
    const auto type = static_cast<VARTYPE>(from->vt & ~VT_BYREF);
    if (type == VT_VARIANT)  // which may point on, but no further
        return from->pvarVal->vt == (VT_VARIANT | VT_BYREF) ? E_INVALIDARG
                                                            : VariantCopyInd(to, from->pvarVal);
    // A borrowed view of what the reference points to. It is not cleared; VariantCopy makes the
    // target's own copy.
    VARIANT target{};
    target.vt = type;
    if (type == VT_BOOL)
        target.boolVal = *from->pboolVal;
    else if ((type & VT_ARRAY) || type == VT_BSTR || type == VT_UNKNOWN || type == VT_DISPATCH)
        target.byref = *static_cast<void**>(from->byref);
    else if (!WithNumber(target, type, [&](auto& number) {
                 number = *static_cast<std::remove_reference_t<decltype(number)>*>(from->byref);
             }))
        return DISP_E_BADVARTYPE;
    return VariantCopy(to, &target);
}

HRESULT VariantChangeType(VARIANT* to, const VARIANT* from, USHORT flags, VARTYPE type) {
    if (!to || !from)
        return E_INVALIDARG;
    // Because the source is a copy, to and from may be the same value.
    CVariant source;
    if (const HRESULT result = VariantCopyInd(&source, from); FAILED(result))
        return result;
    if (source.vt == type)
        return VariantCopy(to, &source);

    VARIANT changed{};
    changed.vt = type;
    HRESULT result = S_OK;
    if (type == VT_BSTR) {
        std::wstring text;
        result = GetText(source, flags, &text);
        if (SUCCEEDED(result) && !(changed.bstrVal = ToBstr(text)))
            result = E_OUTOFMEMORY;
    } else if (type == VT_BOOL) {
        result = GetSwitch(source, &changed.boolVal);
    } else if (type == VT_UNKNOWN || type == VT_DISPATCH) {
        result = GetObject(source, type, &changed);
    } else {
        CNumber number = 0;
        result = GetNumber(source, &number);
        // WithNumber answers false when the type holds no number; a number out of range comes back
        // through result instead.
        if (SUCCEEDED(result) &&
            !WithNumber(changed, type, [&](auto& member) { result = StoreNumber(number, &member); }))
            result = DISP_E_TYPEMISMATCH;
    }
    return SUCCEEDED(result) ? Replace(to, changed) : result;
}
