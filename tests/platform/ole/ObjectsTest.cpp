/*
 * Creates objects by class id, from a registered library and from a function inside the program,
 * and checks ids as text and the start and end of COM on a thread. The tests share the registry
 * folder set up by ready and the class kSampleClass. Each one therefore takes back what it
 * registered, since the others expect the class to be unknown at their start.
 */
#include "platform/ole/Objects.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "module/SampleModule.h"
#include "platform/kernel/Files.h"
#include "platform/ole/Automation.h"

namespace {

// The registry of this program lies in a folder of its own.
const bool ready = [] {
    // mkdtemp writes the chosen name over the X characters, so this has to be an array that can be
    // changed.
    char folder[] = "/tmp/viewer-test-XXXXXX";
    return mkdtemp(folder) && setenv("VIEWER_REGISTRY", folder, 1) == 0;
}();

TEST(Objects, AreMadeByTheLibraryThatIsRegisteredForTheirClass) {
    ASSERT_TRUE(ready);
    const std::wstring library = FromNativePath(SAMPLE_MODULE);
    CComPtr<IUnknown> object;
    EXPECT_EQ(CoCreateInstance(kSampleClass, &object), REGDB_E_CLASSNOTREG);
    // Registering twice has to succeed, and so does removing twice further down.
    for (int i = 0; i < 2; ++i)
        ASSERT_EQ(RegisterLibrary(library.c_str(), true), S_OK);
    ASSERT_EQ(CoCreateInstance(kSampleClass, &object), S_OK);
    EXPECT_TRUE(object);
    CComPtr<IDispatch> other;
    // The library is found and makes its object, but that object offers only IUnknown.
    EXPECT_EQ(CoCreateInstance(kSampleClass, &other), E_NOINTERFACE);

    for (int i = 0; i < 2; ++i)
        ASSERT_EQ(RegisterLibrary(library.c_str(), false), S_OK);
    EXPECT_EQ(CoCreateInstance(kSampleClass, &object), REGDB_E_CLASSNOTREG);
    // The pointer still held the object made above, so the failed call has to clear it.
    EXPECT_FALSE(object);

    // A class that is registered with a missing file gives another error than an unknown class.
    ASSERT_EQ(WriteClassLibrary(kSampleClass, L"Sample", L"\\nowhere\\none.so"), S_OK);
    EXPECT_EQ(CoCreateInstance(kSampleClass, &object), CO_E_DLLNOTFOUND);
    RemoveClassLibrary(kSampleClass);
}

TEST(Objects, AreMadeByAModuleOfTheProgramItself) {
    // E_ACCESSDENIED is an answer for the class and goes straight to the caller.
    // CLASS_E_CLASSNOTAVAILABLE means "not mine" and ends as REGDB_E_CLASSNOTREG.
    const LPFNGETCLASSOBJECT module = [](const CLSID& id, const IID&, void**) {
        return id == kSampleClass ? E_ACCESSDENIED : CLASS_E_CLASSNOTAVAILABLE;
    };
    AddClassModule(module);
    CComPtr<IUnknown> object;
    EXPECT_EQ(CoCreateInstance(kSampleClass, &object), E_ACCESSDENIED);
    EXPECT_EQ(CoCreateInstance(GUID_NULL, &object), REGDB_E_CLASSNOTREG);
    RemoveClassModule(module);
    EXPECT_EQ(CoCreateInstance(kSampleClass, &object), REGDB_E_CLASSNOTREG);
}

TEST(Ids, AreWrittenAndRead) {
    EXPECT_EQ(GuidToText(kSampleClass), L"{9D1F3C52-7A04-4E1B-8C35-2160EE4A9017}");
    CLSID id;
    EXPECT_EQ(CLSIDFromString(L"{9d1f3c52-7a04-4e1b-8c35-2160ee4a9017}", &id), S_OK);
    EXPECT_EQ(id, kSampleClass);
    // In turn: empty, without braces, with a G as a digit, and with a hyphen one place too late.
    // Each has to set id to zero.
    for (const wchar_t* wrong :
         {L"", L"9D1F3C52-7A04-4E1B-8C35-2160EE4A9017", L"{9D1F3C52-7A04-4E1B-8C35-2160EE4A901G}",
          L"{9D1F3C52-7A04-4E1B-8C352-160EE4A9017}"}) {
        EXPECT_EQ(CLSIDFromString(wrong, &id), CO_E_CLASSSTRING) << GuidToText(id);
        EXPECT_EQ(id, GUID_NULL);
    }
}

TEST(Threads, BeginAndEndTheirWorkWithObjects) {
    EXPECT_EQ(OleInitialize(nullptr), S_OK);
    EXPECT_EQ(CoInitialize(nullptr), S_FALSE);
    // A refused call does not count, so two ends match the two successful starts. Only then can
    // the thread choose the other mode.
    EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), RPC_E_CHANGED_MODE);
    CoUninitialize();
    OleUninitialize();
    EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), S_OK);
    CoUninitialize();
}

}  // namespace
