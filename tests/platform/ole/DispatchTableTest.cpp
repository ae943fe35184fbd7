/*
 * Calls C++ member functions through IDispatch by name, using a table that CPlayer builds from its
 * methods. Call plays the part of a script: it looks up the id, packs the arguments and invokes.
 * The table then converts the arguments to the parameter types, runs the method and puts its last
 * pointer parameter into the result. The tests follow values and error codes along this path.
 */
#include "platform/ole/DispatchTable.h"

#include <gtest/gtest.h>

#include "platform/ole/DispatchObject.h"

namespace {

class CPlayer : public CDispatchObject {
public:
    // S_FALSE is a success other than S_OK, so the test can see that the method's own result
    // reaches the caller.
    HRESULT Join(BSTR text, LONG number, VARIANT_BOOL loud, BSTR* joined) {
        *joined = ToBstr(ToText(text) + std::to_wstring(number) + (loud == VARIANT_TRUE ? L"!" : L""));
        return S_FALSE;
    }
    HRESULT GetVolume(double* volume) {
        *volume = m_volume;
        return S_OK;
    }
    HRESULT SetVolume(double volume) {
        m_volume = volume;
        return S_OK;
    }
    HRESULT Stop() { return E_ABORT; }
    // Takes the value as a VARIANT and reports the type with which it arrives.
    HRESULT GetKind(VARIANT value, LONG* kind) {
        *kind = value.vt;
        return S_OK;
    }

    HRESULT GetIDsOfNames(const IID&, LPOLESTR* names, UINT count, LCID, DISPID* ids) override {
        return GetTable().GetIDsOfNames(names, count, ids);
    }
    HRESULT Invoke(DISPID id, const IID&, LCID, WORD flags, DISPPARAMS* arguments, VARIANT* result,
                   EXCEPINFO*, UINT* wrongArgument) override {
        return GetTable().Invoke(this, id, flags, arguments, result, wrongArgument);
    }

private:
    // One table serves all players, which is why Invoke hands over this. The getter and the setter
    // of Volume share id 2, and the flags of the call choose between them.
    static const CDispatchTable& GetTable() {
        static const CDispatchTable table{
            DispatchMethod<&CPlayer::Join>(L"Join", 1),
            DispatchGetter<&CPlayer::GetVolume>(L"Volume", 2),
            DispatchSetter<&CPlayer::SetVolume>(L"Volume", 2),
            DispatchMethod<&CPlayer::Stop>(L"Stop", 3),
            DispatchMethod<&CPlayer::GetKind>(L"GetKind", 4),
        };
        return table;
    }
    double m_volume = 0.5;
};

// Arguments are given last first, as DISPPARAMS wants them. The vector is taken by value, so its
// values live until Invoke has returned. An unknown name ends the call before result is touched.
HRESULT Call(IDispatch* object, const wchar_t* name, WORD flags, std::vector<CVariant> arguments,
             CVariant* result, UINT* wrong = nullptr) {
    DISPID id = 0, value = DISPID_PROPERTYPUT;
    auto* text = const_cast<wchar_t*>(name);
    if (const HRESULT error = object->GetIDsOfNames(IID_NULL, &text, 1, LOCALE_USER_DEFAULT, &id);
        FAILED(error))
        return error;
    // Frees what an earlier call left in the result before it is used again.
    if (result)
        VariantClear(result);
    // A property is set through a named argument with the id DISPID_PROPERTYPUT; other calls have
    // no named arguments.
    const bool sets = flags == DISPATCH_PROPERTYPUT;
    DISPPARAMS parameters{arguments.data(), sets ? &value : nullptr, static_cast<UINT>(arguments.size()),
                          sets ? 1u : 0u};
    return object->Invoke(id, IID_NULL, LOCALE_USER_DEFAULT, flags, &parameters, result, nullptr, wrong);
}

TEST(DispatchTable, CallsFunctionsByName) {
    const auto player = MakeObject<CPlayer>();
    CVariant result;
    UINT wrong = 9;
    // Read backwards this is Join("a", "42", 1). The text becomes the number 42 and the 1 becomes
    // VARIANT_TRUE, which gives "a42!". The small j shows that the case of a name does not matter.
    EXPECT_EQ(Call(player.Get(), L"join", DISPATCH_METHOD,
                   {CVariant(LONG{1}), CVariant(L"42"), CVariant(L"a")}, &result),
              S_FALSE);
    EXPECT_EQ(ToText(result.bstrVal), L"a42!");
    EXPECT_EQ(Call(player.Get(), L"Join", DISPATCH_METHOD, {CVariant(true), CVariant(L"x"), CVariant(L"a")},
                   nullptr, &wrong),
              DISP_E_TYPEMISMATCH);
    // The position of "x" in the array; as the middle of three it is 1 from either end.
    EXPECT_EQ(wrong, 1u);
    EXPECT_EQ(Call(player.Get(), L"Join", DISPATCH_METHOD, {CVariant(true)}, nullptr), DISP_E_BADPARAMCOUNT);
    EXPECT_EQ(Call(player.Get(), L"Stop", DISPATCH_METHOD, {}, nullptr), E_ABORT);
    EXPECT_EQ(Call(player.Get(), L"Play", DISPATCH_METHOD, {}, nullptr), DISP_E_UNKNOWNNAME);
}

TEST(DispatchTable, ReadsAndWritesProperties) {
    const auto player = MakeObject<CPlayer>();
    CVariant result;
    // The setter takes a double, so the text is converted to 0.25 on the way.
    EXPECT_EQ(Call(player.Get(), L"Volume", DISPATCH_PROPERTYPUT, {CVariant(L"0.25")}, nullptr), S_OK);
    // Some languages cannot tell a property from a method.
    EXPECT_EQ(Call(player.Get(), L"Volume", DISPATCH_PROPERTYGET | DISPATCH_METHOD, {}, &result), S_OK);
    EXPECT_EQ(result.vt, VT_R8);
    EXPECT_EQ(result.dblVal, 0.25);
    // Stop is entered as a method, so a call that only asks for a property does not find it.
    EXPECT_EQ(Call(player.Get(), L"Stop", DISPATCH_PROPERTYGET, {}, nullptr), DISP_E_MEMBERNOTFOUND);
    CVariant row;
    row.vt = VT_ARRAY | VT_R8;
    row.parray = SafeArrayCreateVector(VT_R8, 0, 12);
    // A VARIANT parameter gets its argument unconverted, so the array type is still there.
    EXPECT_EQ(Call(player.Get(), L"GetKind", DISPATCH_METHOD, {row}, &result), S_OK);
    EXPECT_EQ(result.lVal, VT_ARRAY | VT_R8);
}

}  // namespace
