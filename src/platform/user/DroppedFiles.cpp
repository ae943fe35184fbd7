/*
 * Keeps each set of files dropped on a window under a handle until the program has read it.
 * FindFileTarget picks the window, by the style bit that DragAcceptFiles sets. FeedDroppedFiles
 * stores the paths and the point in a table shared by the process and posts the handle with
 * WM_DROPFILES. The receiver then asks through the DragQuery calls and ends with DragFinish, which
 * takes the entry away.
 */
#include "platform/user/DroppedFiles.h"

#include <algorithm>
#include <cwchar>

#include "platform/kernel/HandleTable.h"
#include "platform/user/WindowRecord.h"

namespace {

struct CDroppedFiles {
    HWND window;
    POINT desktop;
    std::vector<std::wstring> paths;
};

CHandleTable<CDroppedFiles, 7>& GetDrops() {
    static auto* const drops = new CHandleTable<CDroppedFiles, 7>;
    return *drops;
}

}  // namespace

void DragAcceptFiles(HWND window, BOOL accept) {
    const LONG style = GetWindowLongW(window, GWL_EXSTYLE);
    SetWindowLongW(window, GWL_EXSTYLE,
                   accept ? style | static_cast<LONG>(WS_EX_ACCEPTFILES) : style & ~static_cast<LONG>(WS_EX_ACCEPTFILES));
}

UINT DragQueryFileW(HDROP handle, UINT index, LPWSTR path, UINT size) {
    const auto drop = GetDrops().Find(reinterpret_cast<uintptr_t>(handle));
    if (!drop)
        return 0;
    if (index == 0xFFFFFFFF)
        return static_cast<UINT>(drop->paths.size());
    if (index >= drop->paths.size())
        return 0;
    const std::wstring& found = drop->paths[index];
    // Without a buffer the answer is the length less the zero, so the caller must add one.
    if (!path)
        return static_cast<UINT>(found.size());
    if (size == 0)
        return 0;
    const size_t length = std::min<size_t>(found.size(), size - 1);
    std::wmemcpy(path, found.c_str(), length);
    path[length] = 0;
    return static_cast<UINT>(length);
}

BOOL DragQueryPoint(HDROP handle, POINT* point) {
    const auto drop = GetDrops().Find(reinterpret_cast<uintptr_t>(handle));
    if (!drop || !point)
        return FALSE;
    *point = drop->desktop;
    ScreenToClient(drop->window, point);
    RECT client;
    // The point is filled in either way; the answer tells whether it lies in the client area.
    return GetClientRect(drop->window, &client) && PtInRect(&client, *point);
}

void DragFinish(HDROP drop) { GetDrops().Remove(reinterpret_cast<uintptr_t>(drop)); }

HWND FindFileTarget(HWND topLevel, POINT desktop) {
    const CProcessLock lock = LockProcess();
    const auto top = FindWindowRecord(topLevel);
    if (!top || (top->style & WS_DISABLED))
        return nullptr;
    // From the deepest window upwards, the nearest one that accepts files gets them.
    for (const CWindowRecord* at = FindDeepestAt(*top, desktop, true); at; at = at->parent)
        if (at->exStyle & WS_EX_ACCEPTFILES)
            return at->handle;
    return nullptr;
}

void FeedDroppedFiles(HWND target, POINT desktop, std::vector<std::wstring> paths) {
    auto drop = std::make_shared<CDroppedFiles>(CDroppedFiles{target, desktop, std::move(paths)});
    const uintptr_t handle = GetDrops().Add(std::move(drop));
    // No window will get this handle and finish it, so the entry goes now.
    if (!PostMessageW(target, WM_DROPFILES, handle, 0))
        GetDrops().Remove(handle);
}
