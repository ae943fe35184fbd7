/*
 * Waits for handles while this thread's messages go on being dispatched, and holds a quit message
 * back until the wait is over.
 */
#include "core/ThreadWait.h"

#include "platform/kernel/Kernel.h"
#include "platform/user/User.h"

int WaitWithMessageLoop(const std::vector<HANDLE>& handles) {
    const auto count = static_cast<DWORD>(handles.size());
    bool isEnding = false;
    int exitCode = 0;
    for (;;) {
        const DWORD result = MsgWaitForMultipleObjects(count, handles.data(), FALSE, INFINITE, QS_ALLINPUT);
        // With two handles, 0 and 1 are their indices and 2 means that messages have arrived; a
        // failed wait or an abandoned mutex lies above that and gives -1.
        if (result != WAIT_OBJECT_0 + count) {
            if (isEnding)
                PostQuitMessage(exitCode);  // for the loop outside
            return result < WAIT_OBJECT_0 + count ? static_cast<int>(result) : -1;
        }
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
            if (message.message == WM_QUIT) {
                isEnding = true;
                exitCode = static_cast<int>(message.wParam);
                continue;
            }
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
}
