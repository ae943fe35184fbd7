#include "platform/ole/DispatchTable.h"

#include <algorithm>
#include <cwchar>

HRESULT CDispatchTable::GetIDsOfNames(LPOLESTR* names, UINT count, DISPID* ids) const {
    if (!names || !ids || !count)
        return E_INVALIDARG;
    // Names of arguments may follow, which nobody has.
    std::fill_n(ids, count, DISPID_UNKNOWN);
    const auto found = std::find_if(m_members.begin(), m_members.end(), [&](const CDispatchMember& member) {
        return ::wcscasecmp(member.name, names[0]) == 0;
    });
    if (found == m_members.end())
        return DISP_E_UNKNOWNNAME;
    ids[0] = found->id;
    return count == 1 ? S_OK : DISP_E_UNKNOWNNAME;
}

HRESULT CDispatchTable::Invoke(IDispatch* object, DISPID id, WORD flags, DISPPARAMS* arguments,
                               VARIANT* result, UINT* wrongArgument) const {
    const auto member = std::find_if(
        m_members.begin(), m_members.end(),
        [&](const CDispatchMember& candidate) { return candidate.id == id && (candidate.kind & flags); });
    if (member == m_members.end())
        return DISP_E_MEMBERNOTFOUND;
    const UINT count = arguments ? arguments->cArgs : 0;
    // A new value of a property comes with a name of its own.
    const bool isSetter = member->kind == DISPATCH_PROPERTYPUT;
    if (arguments && arguments->cNamedArgs &&
        !(isSetter && arguments->cNamedArgs == 1 && arguments->rgdispidNamedArgs[0] == DISPID_PROPERTYPUT))
        return DISP_E_NONAMEDARGS;
    if (count != member->types.size())
        return DISP_E_BADPARAMCOUNT;

    std::vector<CVariant> changed(count);
    std::vector<VARIANT> passed(count);
    for (UINT i = 0; i < count; ++i) {
        const UINT place = count - 1 - i;
        const VARIANT& given = arguments->rgvarg[place];
        if (member->types[i] == VT_VARIANT) {
            passed[i] = given;
            continue;
        }
        if (const HRESULT error = VariantChangeType(&changed[i], &given, 0, member->types[i]);
            FAILED(error)) {
            if (wrongArgument)
                *wrongArgument = place;
            return error;
        }
        passed[i] = changed[i];
    }
    CVariant answer;
    const HRESULT error = member->call(object, passed.data(), &answer);
    if (result) {  // which may hold anything up to now
        *result = answer;
        VariantInit(&answer);
    }
    return error;
}
