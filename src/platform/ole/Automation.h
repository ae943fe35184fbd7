// Values that travel between a control and a program of any kind, and the interface that takes calls by number.
//
// A text is a BSTR: the side that receives it frees it. A null BSTR is an empty text.
#pragma once

#include <string>
#include <string_view>

#include "platform/ole/Unknown.h"

using OLECHAR = WCHAR;
using LPOLESTR = OLECHAR*;
using LPCOLESTR = const OLECHAR*;

// --- Texts ---
using BSTR = OLECHAR*;
BSTR SysAllocString(LPCOLESTR text);                  // null for null
BSTR SysAllocStringLen(LPCOLESTR text, UINT length);  // null text: zeros, to be filled in
void SysFreeString(BSTR text);
UINT SysStringLen(BSTR text);
inline std::wstring ToText(BSTR text) {
    return text ? std::wstring(text, SysStringLen(text)) : std::wstring();
}
inline BSTR ToBstr(std::wstring_view text) {
    return SysAllocStringLen(text.data(), static_cast<UINT>(text.size()));
}

// --- Arrays ---
using VARTYPE = WORD;
constexpr VARTYPE VT_EMPTY = 0, VT_NULL = 1, VT_I2 = 2, VT_I4 = 3, VT_R4 = 4, VT_R8 = 5, VT_DATE = 7,
                  VT_BSTR = 8, VT_DISPATCH = 9, VT_ERROR = 10, VT_BOOL = 11, VT_VARIANT = 12, VT_UNKNOWN = 13,
                  VT_I1 = 16, VT_UI1 = 17, VT_UI2 = 18, VT_UI4 = 19, VT_I8 = 20, VT_UI8 = 21, VT_INT = 22,
                  VT_UINT = 23, VT_ARRAY = 0x2000, VT_BYREF = 0x4000;
// A row of numbers.
struct SAFEARRAY {
    VARTYPE type;
    ULONG cbElements, cElements, cLocks;
    LONG lLbound;  // the index of the first
    void* pvData;
};
// Zeros. Null when the type is no number or the memory does not suffice.
SAFEARRAY* SafeArrayCreateVector(VARTYPE type, LONG lowest, ULONG count);
HRESULT SafeArrayDestroy(SAFEARRAY* array);  // refused while it is accessed
HRESULT SafeArrayCopy(SAFEARRAY* array, SAFEARRAY** copy);
HRESULT SafeArrayGetVartype(SAFEARRAY* array, VARTYPE* type);
HRESULT SafeArrayGetLBound(SAFEARRAY* array, UINT dimension, LONG* lowest);  // the only dimension is 1
HRESULT SafeArrayGetUBound(SAFEARRAY* array, UINT dimension, LONG* highest);
HRESULT SafeArrayAccessData(SAFEARRAY* array, void** data);
HRESULT SafeArrayUnaccessData(SAFEARRAY* array);

// --- Values ---
using VARIANT_BOOL = SHORT;
using OLE_COLOR = DWORD;
using SCODE = LONG;
using DATE = double;
constexpr VARIANT_BOOL VARIANT_TRUE = -1, VARIANT_FALSE = 0;
struct IDispatch;
struct VARIANT {
    VARTYPE vt;
    WORD wReserved1, wReserved2, wReserved3;
    union {
        LONGLONG llVal;
        ULONGLONG ullVal;
        LONG lVal;
        ULONG ulVal;
        INT intVal;
        UINT uintVal;
        SHORT iVal;
        USHORT uiVal;
        BYTE bVal;
        CHAR cVal;
        float fltVal;
        double dblVal;
        DATE date;
        VARIANT_BOOL boolVal;
        SCODE scode;
        BSTR bstrVal;
        IUnknown* punkVal;
        IDispatch* pdispVal;
        SAFEARRAY* parray;
        void* byref;
        LONG* plVal;
        double* pdblVal;
        VARIANT_BOOL* pboolVal;
        BSTR* pbstrVal;
        VARIANT* pvarVal;
    };
};
using VARIANTARG = VARIANT;
inline void VariantInit(VARIANT* value) {
    *value = VARIANT{};
}
HRESULT VariantClear(VARIANT* value);
// A copy of its own, with texts and arrays; an object gets one more reference. to is cleared first; both may be the same.
HRESULT VariantCopy(VARIANT* to, const VARIANT* from);
HRESULT VariantCopyInd(VARIANT* to, const VARIANT* from);  // what a VT_BYREF value points to
// Numbers, switches and texts into each other, in every locale with a dot; halves round to the even number. Fails with an
// unchanged target. Both may be the same.
constexpr USHORT VARIANT_ALPHABOOL = 2;  // switches as "True" and "False" instead of "-1" and "0"
HRESULT VariantChangeType(VARIANT* to, const VARIANT* from, USHORT flags, VARTYPE type);

// Clears itself.
struct CVariant : VARIANT {
    CVariant() : VARIANT{} {}
    CVariant(LONG value) : CVariant() { vt = VT_I4, lVal = value; }
    CVariant(double value) : CVariant() { vt = VT_R8, dblVal = value; }
    CVariant(bool value) : CVariant() { vt = VT_BOOL, boolVal = value ? VARIANT_TRUE : VARIANT_FALSE; }
    CVariant(std::wstring_view text) : CVariant() { vt = VT_BSTR, bstrVal = ToBstr(text); }
    CVariant(const wchar_t* text) : CVariant(std::wstring_view(text)) {}
    CVariant(const CVariant& other) : CVariant() { VariantCopy(this, &other); }
    CVariant& operator=(const CVariant& other) {
        VariantCopy(this, &other);
        return *this;
    }
    ~CVariant() { VariantClear(this); }
};

// --- Calls by number ---
using DISPID = LONG;
constexpr DISPID DISPID_VALUE = 0, DISPID_UNKNOWN = -1, DISPID_PROPERTYPUT = -3;
constexpr WORD DISPATCH_METHOD = 1, DISPATCH_PROPERTYGET = 2, DISPATCH_PROPERTYPUT = 4,
               DISPATCH_PROPERTYPUTREF = 8;
constexpr HRESULT DISP_E_MEMBERNOTFOUND = MakeResult(0x80020003),
                  DISP_E_PARAMNOTFOUND = MakeResult(0x80020004), DISP_E_TYPEMISMATCH = MakeResult(0x80020005),
                  DISP_E_UNKNOWNNAME = MakeResult(0x80020006), DISP_E_NONAMEDARGS = MakeResult(0x80020007),
                  DISP_E_BADVARTYPE = MakeResult(0x80020008), DISP_E_EXCEPTION = MakeResult(0x80020009),
                  DISP_E_OVERFLOW = MakeResult(0x8002000A), DISP_E_BADINDEX = MakeResult(0x8002000B),
                  DISP_E_ARRAYISLOCKED = MakeResult(0x8002000D),
                  DISP_E_BADPARAMCOUNT = MakeResult(0x8002000E);
struct DISPPARAMS {
    VARIANTARG* rgvarg;  // the last argument first
    DISPID* rgdispidNamedArgs;
    UINT cArgs, cNamedArgs;
};
struct EXCEPINFO {
    WORD wCode, wReserved;
    BSTR bstrSource, bstrDescription, bstrHelpFile;  // the caller frees them
    DWORD dwHelpContext;
    SCODE scode;
};
struct ITypeInfo;  // nobody has one: GetTypeInfoCount answers 0
struct IDispatch : IUnknown {
    using Parent = IUnknown;
    static constexpr GUID kIid{0x00020400, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
    virtual HRESULT GetTypeInfoCount(UINT* count) = 0;
    virtual HRESULT GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) = 0;
    virtual HRESULT GetIDsOfNames(const IID& reserved, LPOLESTR* names, UINT count, LCID locale,
                                  DISPID* ids) = 0;
    virtual HRESULT Invoke(DISPID id, const IID& reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                           VARIANT* result, EXCEPINFO* exception, UINT* wrongArgument) = 0;
};
inline constexpr const IID& IID_IDispatch = IDispatch::kIid;
constexpr LCID LOCALE_USER_DEFAULT = 0x400;
