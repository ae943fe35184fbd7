#include <cstdlib>
#include <cstring>

#include "platform/ole/VariantNumbers.h"

SAFEARRAY* SafeArrayCreateVector(VARTYPE type, LONG lowest, ULONG count) {
    VARIANT sample{};
    ULONG size = 0;
    if (!WithNumber(sample, type, [&](auto& number) { size = sizeof(number); }))
        return nullptr;
    if (LONGLONG{lowest} + count > LONGLONG{INT32_MAX} + 1)  // its last index could not be said
        return nullptr;
    void* const data = std::calloc(count ? count : 1, size);
    return data ? new SAFEARRAY{type, size, count, 0, lowest, data} : nullptr;
}

HRESULT SafeArrayDestroy(SAFEARRAY* array) {
    if (!array)
        return S_OK;
    if (array->cLocks)
        return DISP_E_ARRAYISLOCKED;
    std::free(array->pvData);
    delete array;
    return S_OK;
}

HRESULT SafeArrayCopy(SAFEARRAY* array, SAFEARRAY** copy) {
    if (!copy)
        return E_POINTER;
    *copy = nullptr;
    if (!array)
        return S_OK;
    *copy = SafeArrayCreateVector(array->type, array->lLbound, array->cElements);
    if (!*copy)
        return E_OUTOFMEMORY;
    std::memcpy((*copy)->pvData, array->pvData, SIZE_T{array->cElements} * array->cbElements);
    return S_OK;
}

HRESULT SafeArrayGetVartype(SAFEARRAY* array, VARTYPE* type) {
    if (!array || !type)
        return E_INVALIDARG;
    *type = array->type;
    return S_OK;
}

HRESULT SafeArrayGetLBound(SAFEARRAY* array, UINT dimension, LONG* lowest) {
    if (!array || !lowest)
        return E_INVALIDARG;
    if (dimension != 1)
        return DISP_E_BADINDEX;
    *lowest = array->lLbound;
    return S_OK;
}

HRESULT SafeArrayGetUBound(SAFEARRAY* array, UINT dimension, LONG* highest) {
    const HRESULT result = SafeArrayGetLBound(array, dimension, highest);
    if (SUCCEEDED(result))
        *highest = static_cast<LONG>(LONGLONG{array->lLbound} + array->cElements - 1);
    return result;
}

HRESULT SafeArrayAccessData(SAFEARRAY* array, void** data) {
    if (!array || !data)
        return E_INVALIDARG;
    ++array->cLocks;
    *data = array->pvData;
    return S_OK;
}

HRESULT SafeArrayUnaccessData(SAFEARRAY* array) {
    if (!array)
        return E_INVALIDARG;
    if (!array->cLocks)
        return E_UNEXPECTED;
    --array->cLocks;
    return S_OK;
}
