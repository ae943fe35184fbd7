// The control as a host program sees it: by class id, interfaces and events.
#include <gtest/gtest.h>

#include "control/ControlObject.h"
#include "control/Module.h"
#include "core/CommandIds.h"
#include "frame/Viewer.h"
#include "platform/ole/Connections.h"
#include "platform/ole/DispatchObject.h"
#include "platform/ole/Objects.h"

namespace {

// Ends the viewer in the middle of the first event.
class CClosingSink final : public CDispatchObject {
public:
    explicit CClosingSink(IControlWindow* window) : CDispatchObject(DIID_ViewerEvents), m_window(window) {}
    HRESULT Invoke(DISPID, const IID&, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override {
        // Counted before Close is called, so an event raised while closing doesn't close a second
        // time.
        if (m_count++ == 0)
            m_window->Close();
        return S_OK;
    }
    int m_count = 0;

private:
    // Not counted: the connection holds the sink, and a counted pointer back to the control would
    // keep both alive for ever.
    IControlWindow* m_window;
};

}  // namespace

TEST(Control, KeepsItsModuleInUseWhileItLives) {
    // Lets CoCreateInstance find the class inside this program.
    AddClassModule(DllGetClassObject);
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    {
        // The block ends the control before the module is asked again.
        CComPtr<IViewerControl> control;
        ASSERT_EQ(CoCreateInstance(CLSID_ViewerControl, &control), S_OK);
        EXPECT_EQ(DllCanUnloadNow(), S_FALSE);
        // Without a window nothing waits for ever.
        LONG count = 7;
        EXPECT_EQ(control->GetTabValue(&count), S_FALSE);
        // The 7 from before must be overwritten, even though the call has no value to give.
        EXPECT_EQ(count, 0);
    }
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    // Starts as something other than null, so that the check below shows that a failed call clears
    // it. The id asked for belongs to the events and not to a class.
    void* object = &object;
    EXPECT_EQ(DllGetClassObject(DIID_ViewerEvents, IID_IClassFactory, &object), CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(object, nullptr);
    EXPECT_EQ(DllGetClassObject(CLSID_ViewerControl, IID_IClassFactory, nullptr), E_POINTER);
}

TEST(Control, MayBeClosedInsideItsOwnEvent) {
    const HWND window = MakeHostWindow();
    // Only documents of this kind tell their host what is under the pointer.
    const std::filesystem::path file = std::filesystem::temp_directory_path() / ("control-test-" + std::to_string(getpid()) + ".vd3");
    // The same sample under another ending, which decides the kind of document. The process id in
    // the name keeps runs at the same time apart.
    std::filesystem::copy_file(GetSample("assembly.vd2"), file, std::filesystem::copy_options::overwrite_existing);
    {
        const CComPtr<CViewerControl> control = MakeObject<CViewerControl>();
        const CComPtr<CClosingSink> sink = MakeObject<CClosingSink>(control.Get());
        DWORD cookie = 0;
        // Connected before anything is opened, so no event is missed.
        ASSERT_EQ(ConnectSink(static_cast<IViewerControl*>(control.Get()), DIID_ViewerEvents, sink.Get(), &cookie), S_OK);
        ASSERT_EQ(control->Open(window, nullptr), S_OK);
        BSTR path = ToBstr(FromUtf8(file.string()));
        EXPECT_EQ(control->OpenDocument(path, 0, 0, 0, nullptr), S_OK);
        SysFreeString(path);
        LONG count = 0;
        // Opening goes on while messages are served; this waits for at most 1000 rounds of about
        // 10 ms.
        for (int i = 0; i < 1000 && control->GetTabValue(&count) != S_OK; ++i)
            Serve(10);
        control->RunCommand(CMD_POP_ALL_TOOLS);
        POINT point{475, 290};
        ClientToScreen(window, &point);
        for (int i = 0; i < 100 && sink->m_count == 0; ++i) {
            // Swings between two neighbouring pixels, so that each round is a real movement, and
            // stops at the first event.
            FeedPointerMove(window, {point.x + i % 2, point.y});
            Serve(20);
        }
        EXPECT_GT(sink->m_count, 0);
    }
    std::filesystem::remove(file);
    // The block above has let go of control and sink; a reference left over from closing inside
    // the event would show here.
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    DestroyWindow(window);
}
