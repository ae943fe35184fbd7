/*
 * Exercises the values that travel through COM calls: counted pointers, BSTR strings, variants and
 * safe arrays. The questions are who owns what, whether a copy stands on its own, and what a
 * conversion yields or refuses. CCounted makes lifetimes visible by counting its living instances
 * in an int of the test, which has to outlive them.
 */
#include <gtest/gtest.h>

#include "platform/ole/Automation.h"

namespace {

struct CCounted : CComObject<IUnknown> {
    explicit CCounted(int* alive) : m_alive(alive) { ++*m_alive; }
    ~CCounted() override { --*m_alive; }
    int* m_alive;
};

TEST(ComPtr, KeepsAnObjectAsLongAsSomebodyHoldsIt) {
    int alive = 0;
    CComPtr<CCounted> first = MakeObject<CCounted>(&alive);
    CComPtr<IUnknown> second = first;
    first.Release();
    EXPECT_EQ(alive, 1);
    // CCounted offers no IDispatch, so the question gives an empty pointer.
    EXPECT_FALSE(second.As<IDispatch>());
    EXPECT_TRUE(second.As<IUnknown>() == second);
    second = nullptr;
    EXPECT_EQ(alive, 0);
}

TEST(Bstr, HoldsZerosAndItsLength) {
    // The length is given because the text has a zero in the middle, where SysAllocString would
    // stop.
    const BSTR text = SysAllocStringLen(L"a\0b", 3);
    EXPECT_EQ(ToText(text), std::wstring(L"a\0b", 3));
    SysFreeString(text);
    EXPECT_EQ(SysStringLen(nullptr), 0u);
    EXPECT_EQ(SysAllocString(nullptr), nullptr);
}

TEST(Variant, OwnsWhatItHolds) {
    int alive = 0;
    CVariant object;
    object.vt = VT_UNKNOWN;
    // Detach hands the reference over to the variant, which releases it when cleared.
    object.punkVal = MakeObject<CCounted>(&alive).Detach();
    {
        // The copy takes a reference of its own, so the object outlives the clearing of the first
        // variant and goes at the end of this block.
        const CVariant copy = object;
        VariantClear(&object);
        EXPECT_EQ(alive, 1);
    }
    EXPECT_EQ(alive, 0);

    CVariant text(L"text");
    const CVariant copy = text;
    EXPECT_NE(copy.bstrVal, text.bstrVal);
    EXPECT_EQ(ToText(copy.bstrVal), L"text");
}

TEST(Variant, ChangesTypes) {
    const double half = 2.5;
    CVariant reference;
    // With VT_BYREF the variant only points to half and does not own it.
    reference.vt = VT_R8 | VT_BYREF;
    reference.byref = const_cast<double*>(&half);
    // Some cases sit on an edge. 2.5 becomes 2, because halves go to the even neighbour.
    // 9223372036854775808.0 is 2^63, one more than VT_I8 can hold. 3e9 is too large for VT_I4 but
    // fits VT_UI4. True is -1 as a number, and 7 becomes true. An empty variant counts as 0, while
    // an empty text is no number.
    const struct {
        CVariant from;
        VARTYPE type;
        HRESULT result;
        CVariant text;  // what came out, as a text
    } cases[] = {
        {CVariant(L" 42 "), VT_I4, S_OK, L"42"},
        {CVariant(L"9223372036854775807"), VT_I8, S_OK, L"9223372036854775807"},
        {CVariant(L"12 apples"), VT_I4, DISP_E_TYPEMISMATCH, L""},
        {CVariant(L""), VT_R8, DISP_E_TYPEMISMATCH, L""},
        {CVariant(0.1), VT_BSTR, S_OK, L"0.1"},
        {reference, VT_I4, S_OK, L"2"},
        {CVariant(3e9), VT_I4, DISP_E_OVERFLOW, L""},
        {CVariant(3e9), VT_UI4, S_OK, L"3000000000"},
        {CVariant(9223372036854775808.0), VT_I8, DISP_E_OVERFLOW, L""},
        {CVariant(-1.0), VT_UI1, DISP_E_OVERFLOW, L""},
        {CVariant(1e300), VT_R4, DISP_E_OVERFLOW, L""},
        {CVariant(true), VT_I4, S_OK, L"-1"},
        {CVariant(L"true"), VT_BOOL, S_OK, L"-1"},
        {CVariant(LONG{7}), VT_BOOL, S_OK, L"-1"},
        {CVariant(), VT_I4, S_OK, L"0"},
        {CVariant(LONG{7}), VT_DISPATCH, DISP_E_TYPEMISMATCH, L""},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        CVariant changed(L"as before");
        ASSERT_EQ(VariantChangeType(&changed, &one.from, 0, one.type), one.result);
        if (FAILED(one.result)) {
            // A failed change must leave the target as it was.
            EXPECT_EQ(ToText(changed.bstrVal), L"as before");
            continue;
        }
        EXPECT_EQ(changed.vt, one.type);
        // Source and target are the same variant here, so the old value may be freed only after it
        // has been read.
        ASSERT_EQ(VariantChangeType(&changed, &changed, 0, VT_BSTR), S_OK) << "in place";
        EXPECT_EQ(ToText(changed.bstrVal), ToText(one.text.bstrVal));
    }
}

TEST(SafeArray, TravelsInAValue) {
    CVariant value;
    value.vt = VT_ARRAY | VT_R8;
    // The lower bound is 1 and there are 3 elements, so the highest index is 3. Its data lies at
    // offset 2.
    value.parray = SafeArrayCreateVector(VT_R8, 1, 3);
    void* data = nullptr;
    ASSERT_EQ(SafeArrayAccessData(value.parray, &data), S_OK);
    static_cast<double*>(data)[2] = 1.5;
    // Access locks the array, and a locked array cannot be destroyed. The value stays usable until
    // the lock is given back.
    EXPECT_EQ(VariantClear(&value), DISP_E_ARRAYISLOCKED);
    EXPECT_EQ(SafeArrayUnaccessData(value.parray), S_OK);

    // The copy has its own data: 1.5 is still there after the original is cleared.
    const CVariant copy = value;
    VariantClear(&value);
    LONG highest = 0;
    EXPECT_EQ(SafeArrayGetUBound(copy.parray, 1, &highest), S_OK);
    EXPECT_EQ(highest, 3);
    EXPECT_EQ(static_cast<double*>(copy.parray->pvData)[2], 1.5);
    EXPECT_EQ(SafeArrayCreateVector(VT_BSTR, 0, 1), nullptr);
}

}  // namespace
