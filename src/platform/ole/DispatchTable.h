// Calls by name and number for an object whose methods are functions: its IDispatch from one table.
//
//     const CDispatchTable kMembers{
//         DispatchMethod<&IPlayer::Play>(L"Play", 1),
//         DispatchGetter<&IPlayer::GetVolume>(L"Volume", 2),
//         DispatchSetter<&IPlayer::SetVolume>(L"Volume", 2),
//     };
//
// Arguments are changed into the types of the function. A pointer to a value, as the last one, takes the result.
#pragma once

#include <initializer_list>
#include <tuple>
#include <vector>

#include "platform/ole/Automation.h"

struct CDispatchMember {
    const wchar_t* name;
    DISPID id;
    WORD kind;  // DISPATCH_
    // Takes the arguments in their order, changed into the types. The result is always written.
    HRESULT (*call)(IDispatch* object, VARIANT* arguments, VARIANT* result);
    std::vector<VARTYPE> types;  // VT_VARIANT: as it comes
};

class CDispatchTable {
public:
    CDispatchTable(std::initializer_list<CDispatchMember> members) : m_members(members) {}

    // What the object answers to the calls of these names. Letter case does not matter.
    HRESULT GetIDsOfNames(LPOLESTR* names, UINT count, DISPID* ids) const;
    HRESULT Invoke(IDispatch* object, DISPID id, WORD flags, DISPPARAMS* arguments, VARIANT* result,
                   UINT* wrongArgument) const;

private:
    const std::vector<CDispatchMember> m_members;
};

// --- From functions to members ---

// The type of a value and its place in a VARIANT.
template <class T>
struct CDispatchValue;
#define DISPATCH_VALUE(Type, number, member)                      \
    template <>                                                   \
    struct CDispatchValue<Type> {                                 \
        static constexpr VARTYPE kType = number;                  \
        static Type& Get(VARIANT& value) { return value.member; } \
    }
DISPATCH_VALUE(LONG, VT_I4, lVal);
DISPATCH_VALUE(OLE_COLOR, VT_UI4, ulVal);
DISPATCH_VALUE(double, VT_R8, dblVal);
DISPATCH_VALUE(VARIANT_BOOL, VT_BOOL, boolVal);
DISPATCH_VALUE(BSTR, VT_BSTR, bstrVal);
DISPATCH_VALUE(IDispatch*, VT_DISPATCH, pdispVal);
DISPATCH_VALUE(IUnknown*, VT_UNKNOWN, punkVal);
#undef DISPATCH_VALUE
template <>
struct CDispatchValue<VARIANT> {
    static constexpr VARTYPE kType = VT_VARIANT;
    static VARIANT& Get(VARIANT& value) { return value; }
};

template <class T>
concept CDispatchable = requires {
    CDispatchValue<T>::kType;
};
template <class T>
inline constexpr bool kTakesResult =
    std::is_pointer_v<T> && !CDispatchable<T> && CDispatchable<std::remove_pointer_t<T>>;

template <auto Method, class Function = decltype(Method)>
struct CDispatchCall;
template <auto Method, class Object, class... Arguments>
struct CDispatchCall<Method, HRESULT (Object::*)(Arguments...)> {
    using CTypes = std::tuple<Arguments...>;
    static constexpr size_t kCount = sizeof...(Arguments);
    static constexpr bool HasResult() {
        if constexpr (kCount > 0)
            return kTakesResult<std::tuple_element_t<kCount - 1, CTypes>>;
        return false;
    }

    template <size_t I>
    static auto Pass(VARIANT* arguments, VARIANT* result) {
        using T = std::tuple_element_t<I, CTypes>;
        if constexpr (HasResult() && I == kCount - 1) {
            using CResult = CDispatchValue<std::remove_pointer_t<T>>;
            if (CResult::kType != VT_VARIANT)
                result->vt = CResult::kType;
            return &CResult::Get(*result);
        } else {
            return CDispatchValue<T>::Get(arguments[I]);
        }
    }
    static HRESULT Call(IDispatch* object, VARIANT* arguments, VARIANT* result) {
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return (static_cast<Object*>(object)->*Method)(Pass<I>(arguments, result)...);
        }
        (std::make_index_sequence<kCount>());
    }
    static std::vector<VARTYPE> GetTypes() {
        return []<size_t... I>(std::index_sequence<I...>) {
            return std::vector<VARTYPE>{CDispatchValue<std::tuple_element_t<I, CTypes>>::kType...};
        }
        (std::make_index_sequence<kCount - (HasResult() ? 1 : 0)>());
    }
};

template <auto Method>
CDispatchMember DispatchMethod(const wchar_t* name, DISPID id, WORD kind = DISPATCH_METHOD) {
    return {name, id, kind, CDispatchCall<Method>::Call, CDispatchCall<Method>::GetTypes()};
}
template <auto Method>
CDispatchMember DispatchGetter(const wchar_t* name, DISPID id) {
    return DispatchMethod<Method>(name, id, DISPATCH_PROPERTYGET);
}
template <auto Method>
CDispatchMember DispatchSetter(const wchar_t* name, DISPID id) {
    return DispatchMethod<Method>(name, id, DISPATCH_PROPERTYPUT);
}
