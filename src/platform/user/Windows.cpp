// Classes, handles, and how windows come and go.

#include <algorithm>
#include <cstring>
#include <set>

#include "platform/controls/Controls.h"
#include "platform/display/Display.h"
#include "platform/gdi/Images.h"
#include "platform/gdi/SurfaceDC.h"
#include "platform/user/Menu.h"
#include "platform/user/WindowRecord.h"

namespace {

CHandleTable<CWindowRecord, 2>& GetTable() {
    static auto* const table = new CHandleTable<CWindowRecord, 2>;
    return *table;
}

// Names of classes are compared without regard to case.
std::wstring FoldName(LPCWSTR name) {
    std::wstring folded = name;
    std::transform(folded.begin(), folded.end(), folded.begin(), towlower);
    return folded;
}

std::vector<std::shared_ptr<CWindowClass>>& GetClasses() {
    static auto* const classes = new std::vector<std::shared_ptr<CWindowClass>>;
    return *classes;
}

void EnsureSystemClasses() {
    static const bool registered = [] {
        RegisterBarControls();
        RegisterDialogControls();
        return true;
    }();
    static_cast<void>(registered);
}

bool IsNamed(const CWindowClass& windowClass, LPCWSTR name) {
    return IS_INTRESOURCE(name) ? windowClass.atom == static_cast<ATOM>(reinterpret_cast<uintptr_t>(name))
                                : windowClass.name == FoldName(name);
}

std::shared_ptr<CWindowClass> FindClassRecord(HINSTANCE instance, LPCWSTR name) {
    // The controls register their classes themselves, through the same calls.
    static thread_local bool registering = false;
    if (!registering) {
        registering = true;
        EnsureSystemClasses();
        registering = false;
    }
    if (!name)
        return nullptr;
    const CProcessLock lock = LockProcess();
    std::shared_ptr<CWindowClass> global;
    for (const auto& known : GetClasses()) {
        if (!IsNamed(*known, name))
            continue;
        if (known->info.hInstance == instance)
            return known;
        if (!known->info.hInstance || (known->info.style & CS_GLOBALCLASS))
            global = known;
    }
    return global;
}

// The byte offset of a value that the class or the window keeps, or -1.
BYTE* GetExtra(CWindowRecord& window, int index, size_t size) {
    return index >= 0 && static_cast<size_t>(index) + size <= window.extra.size() ? &window.extra[index] : nullptr;
}

void ChangeStyle(CWindowRecord& window, int which, DWORD style) {
    {
        const CProcessLock lock = LockProcess();
        // Visibility changes by ShowWindow and SetWindowPos alone, so that nothing stands half shown.
        if (which == GWL_STYLE)
            window.style = style;
        else
            window.exStyle = style;
    }
    if (window.IsTopLevel())
        DisplayWindowChanged(window.handle);
    CallWindow(window, WM_STYLECHANGED, static_cast<WPARAM>(which), 0);
}

}  // namespace

// Controls of the layer that are not linked yet.
__attribute__((weak)) void RegisterDialogControls() {}

std::shared_ptr<CWindowRecord> FindWindowRecord(HWND window) {
    return window ? GetTable().Find(reinterpret_cast<uintptr_t>(window)) : nullptr;
}

HWND AddWindowRecord(const std::shared_ptr<CWindowRecord>& window) {
    return reinterpret_cast<HWND>(GetTable().Add(window));
}

void RemoveWindowRecord(HWND window) {
    GetTable().Remove(reinterpret_cast<uintptr_t>(window));
}

bool IsOfThisThread(const CWindowRecord& window) {
    return window.thread.get() == &GetThisThread();
}

LRESULT CallWindow(CWindowRecord& window, UINT message, WPARAM wParam, LPARAM lParam) {
    return window.procedure(window.handle, message, wParam, lParam);
}

LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return procedure ? procedure(window, message, wParam, lParam) : 0;
}

// --- Classes ---

ATOM RegisterClassExW(const WNDCLASSEXW* info) {
    static ATOM lastAtom = 0xC000;
    if (!info || !info->lpszClassName || IS_INTRESOURCE(info->lpszClassName) || !info->lpfnWndProc) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    auto record = std::make_shared<CWindowClass>();
    record->name = FoldName(info->lpszClassName);
    record->info = *info;
    record->info.lpszClassName = record->name.c_str();
    const CProcessLock lock = LockProcess();
    for (const auto& known : GetClasses())
        if (known->name == record->name && known->info.hInstance == info->hInstance) {
            SetLastError(ERROR_ALREADY_EXISTS);
            return 0;
        }
    record->atom = ++lastAtom;
    GetClasses().push_back(record);
    return record->atom;
}

BOOL UnregisterClassW(LPCWSTR name, HINSTANCE instance) {
    const CProcessLock lock = LockProcess();
    auto& classes = GetClasses();
    const auto found = std::find_if(classes.begin(), classes.end(), [&](const auto& known) {
        return IsNamed(*known, name) && known->info.hInstance == instance;
    });
    if (found == classes.end())
        return FALSE;
    classes.erase(found);
    return TRUE;
}

BOOL GetClassInfoExW(HINSTANCE instance, LPCWSTR name, WNDCLASSEXW* info) {
    const auto record = FindClassRecord(instance, name);
    if (!record)
        return FALSE;
    *info = record->info;
    return TRUE;
}

int GetClassNameW(HWND handle, LPWSTR name, int size) {
    const auto window = FindWindowRecord(handle);
    if (!window || size <= 0)
        return 0;
    const std::wstring& full = window->windowClass->name;
    const size_t length = std::min(full.size(), static_cast<size_t>(size) - 1);
    name[full.copy(name, length)] = 0;
    return static_cast<int>(length);
}

ULONG_PTR GetClassLongPtrW(HWND handle, int index) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return 0;
    const WNDCLASSEXW& info = window->windowClass->info;
    switch (index) {
        case GCLP_HBRBACKGROUND: return reinterpret_cast<ULONG_PTR>(info.hbrBackground);
        case GCLP_HCURSOR: return reinterpret_cast<ULONG_PTR>(info.hCursor);
        case GCLP_HICON: return reinterpret_cast<ULONG_PTR>(info.hIcon);
        case GCLP_HICONSM: return reinterpret_cast<ULONG_PTR>(info.hIconSm);
        case GCL_STYLE: return info.style;
        default: return 0;
    }
}

ULONG_PTR SetClassLongPtrW(HWND handle, int index, LONG_PTR value) {
    const ULONG_PTR old = GetClassLongPtrW(handle, index);
    const auto window = FindWindowRecord(handle);
    if (!window)
        return 0;
    WNDCLASSEXW& info = window->windowClass->info;
    switch (index) {
        case GCLP_HBRBACKGROUND: info.hbrBackground = reinterpret_cast<HBRUSH>(value); break;
        case GCLP_HCURSOR: info.hCursor = reinterpret_cast<HCURSOR>(value); break;
        case GCLP_HICON: info.hIcon = reinterpret_cast<HICON>(value); break;
        case GCLP_HICONSM: info.hIconSm = reinterpret_cast<HICON>(value); break;
        case GCL_STYLE: info.style = static_cast<UINT>(value); break;
        default: break;
    }
    return old;
}

// --- Making windows ---

HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR title, DWORD style, int x, int y, int width, int height,
                     HWND parentHandle, HMENU menu, HINSTANCE instance, void* parameter) {
    const auto windowClass = FindClassRecord(instance, className);
    if (!windowClass) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    // A popup that is marked as a child too is a top-level window with an owner.
    const bool isChild = (style & WS_CHILD) && !(style & WS_POPUP);
    const auto parent = FindWindowRecord(parentHandle);
    if (parentHandle == GetDesktopWindow())
        parentHandle = nullptr;
    if ((isChild || parentHandle) && !parent && parentHandle) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return nullptr;
    }
    if (isChild && !parent) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return nullptr;
    }

    const RECT work = GetDesktopWorkArea();
    if (x == CW_USEDEFAULT)
        x = isChild ? 0 : work.left + (work.right - work.left) / 8, y = isChild ? 0 : work.top + (work.bottom - work.top) / 8;
    if (width == CW_USEDEFAULT)
        width = isChild ? 0 : (work.right - work.left) * 3 / 4, height = isChild ? 0 : (work.bottom - work.top) * 3 / 4;

    auto window = std::make_shared<CWindowRecord>();
    window->thread = GetThisThreadPointer();
    window->windowClass = windowClass;
    window->procedure = windowClass->info.lpfnWndProc;
    window->style = style & ~WS_VISIBLE;
    window->exStyle = exStyle;
    window->id = isChild ? reinterpret_cast<LONG_PTR>(menu) : 0;
    if (!isChild && windowClass->info.lpszMenuName && !menu)
        menu = LoadMenuW(windowClass->info.hInstance, windowClass->info.lpszMenuName);
    window->menu = isChild ? nullptr : menu;
    window->instance = instance;
    window->extra.resize(static_cast<size_t>(std::max(windowClass->info.cbWndExtra, 0)) + sizeof(LONG_PTR));
    window->rect = {x, y, x + std::max(width, 0), y + std::max(height, 0)};
    window->restored = window->rect;
    const HWND handle = window->handle = AddWindowRecord(window);
    if (!handle) {
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    {
        const CProcessLock lock = LockProcess();
        if (isChild) {
            window->parent = parent.get();
            // Later ones lie below earlier ones, as dialogs list them; a document child comes on top.
            auto& siblings = parent->children;
            siblings.insert(exStyle & WS_EX_MDICHILD ? siblings.begin() : siblings.end(), window.get());
        } else {
            window->owner = parent ? GetTopLevel(parent.get())->handle : nullptr;
            GetTopLevels().insert(GetTopLevels().begin(), window.get());
        }
    }
    FitLayers(*window);

    CREATESTRUCTW create{parameter, instance, menu,  parentHandle, height, width,
                         y,         x,        static_cast<LONG>(style), title ? title : L"", className, exStyle};
    struct {
        CREATESTRUCTW* create;
        HWND insertAfter;
    } hooked{&create, nullptr};
    const auto giveUp = [&] {
        DestroyWindow(handle);
        return nullptr;
    };
    if (CallHooks(WH_CBT, HCBT_CREATEWND, reinterpret_cast<WPARAM>(handle), reinterpret_cast<LPARAM>(&hooked)))
        return giveUp();
    if (!SendMessageW(handle, WM_NCCREATE, 0, reinterpret_cast<LPARAM>(&create)))
        return giveUp();
    UpdateClientArea(*window, nullptr);
    if (SendMessageW(handle, WM_CREATE, 0, reinterpret_cast<LPARAM>(&create)) == -1)
        return giveUp();
    if (!IsWindow(handle))
        return nullptr;
    if (!isChild)
        DisplayWindowChanged(handle);
    const RECT client = window->GetClient();
    SendMessageW(handle, WM_SIZE, SIZE_RESTORED, MAKELPARAM(client.right - client.left, client.bottom - client.top));
    SendMessageW(handle, WM_MOVE, 0, MAKELPARAM(window->rect.left + client.left, window->rect.top + client.top));
    if (isChild && !(exStyle & WS_EX_NOPARENTNOTIFY))
        SendMessageW(parentHandle, WM_PARENTNOTIFY, MAKEWPARAM(WM_CREATE, static_cast<unsigned>(window->id)),
                     reinterpret_cast<LPARAM>(handle));
    if ((style & WS_VISIBLE) && IsWindow(handle))
        ShowWindow(handle, style & WS_MAXIMIZE   ? SW_SHOWMAXIMIZED
                           : style & WS_MINIMIZE ? SW_SHOWMINIMIZED
                           : isChild             ? SW_SHOWNA
                                                 : SW_SHOW);
    return IsWindow(handle) ? handle : nullptr;
}

// --- Ending windows ---

namespace {

// The windows below, then the last message. Children of other threads end on theirs.
void DestroyTree(const std::shared_ptr<CWindowRecord>& window) {
    if (!IsOfThisThread(*window)) {
        RunOnThread(window->thread, [&] { DestroyTree(window); });
        return;
    }
    {
        const CProcessLock lock = LockProcess();
        window->destroying = true;
    }
    CallWindow(*window, WM_DESTROY, 0, 0);
    for (;;) {
        std::shared_ptr<CWindowRecord> child;
        {
            const CProcessLock lock = LockProcess();
            if (window->children.empty())
                break;
            child = FindWindowRecord(window->children.front()->handle);
            if (!child) {
                window->children.erase(window->children.begin());
                continue;
            }
        }
        DestroyTree(child);
    }
    LoseFocusAndCapture(*window);
    RemoveTimersOf(window->handle);
    CallWindow(*window, WM_NCDESTROY, 0, 0);
    if (window->ownContext)
        DeleteSurfaceDC(std::exchange(window->ownContext, nullptr));
    for (HMENU* const menu : {&window->menu, &window->systemMenu})
        if (*menu)
            DestroyMenu(std::exchange(*menu, nullptr));
    const bool topLevel = window->IsTopLevel();
    {
        const CProcessLock lock = LockProcess();
        ForgetPainting(*window);
        auto& siblings = GetSiblings(*window);
        siblings.erase(std::remove(siblings.begin(), siblings.end(), window.get()), siblings.end());
        auto& posted = window->thread->queue->posted;
        posted.erase(std::remove_if(posted.begin(), posted.end(),
                                    [&](const MSG& message) { return message.hwnd == window->handle; }),
                     posted.end());
        window->parent = nullptr;
    }
    RemoveWindowRecord(window->handle);
    if (topLevel)
        DisplayWindowDestroyed(window->handle);
}

}  // namespace

BOOL DestroyWindow(HWND handle) {
    const auto window = FindWindowRecord(handle);
    if (!window || window->destroying)
        return FALSE;
    if (!IsOfThisThread(*window)) {
        SetLastError(ERROR_ACCESS_DENIED);
        return FALSE;
    }
    CallHooks(WH_CBT, HCBT_DESTROYWND, reinterpret_cast<WPARAM>(handle), 0);
    // Off the screen first: some handlers of WM_DESTROY take their time.
    if (window->style & WS_VISIBLE)
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_HIDEWINDOW);
    if (!IsWindow(handle))
        return FALSE;
    HWND parent = nullptr;
    std::vector<HWND> owned;
    {
        const CProcessLock lock = LockProcess();
        parent = window->parent ? window->parent->handle : nullptr;
        for (const CWindowRecord* other : GetTopLevels())
            if (other->owner == handle)
                owned.push_back(other->handle);
    }
    if (parent && !(window->exStyle & WS_EX_NOPARENTNOTIFY))
        SendMessageW(parent, WM_PARENTNOTIFY, MAKEWPARAM(WM_DESTROY, static_cast<unsigned>(window->id)),
                     reinterpret_cast<LPARAM>(handle));
    for (const HWND other : owned)
        if (const auto record = FindWindowRecord(other))
            RunOnThread(record->thread, [&] { DestroyWindow(other); });
    if (!IsWindow(handle))
        return FALSE;
    DestroyTree(window);
    return TRUE;
}

void CloseThreadWindows() {
    const CThreadRecord* const thread = &GetThisThread();
    for (;;) {
        HWND handle = nullptr;
        {
            const CProcessLock lock = LockProcess();
            // Tops of the thread's own trees: they may hang below windows of other threads.
            const std::function<HWND(const std::vector<CWindowRecord*>&)> find = [&](const auto& windows) -> HWND {
                for (const CWindowRecord* window : windows) {
                    if (window->thread.get() == thread && !window->destroying)
                        return window->handle;
                    if (const HWND below = find(window->children))
                        return below;
                }
                return nullptr;
            };
            handle = find(GetTopLevels());
        }
        if (!handle || !DestroyWindow(handle))
            return;
    }
}

// --- What a window keeps ---

LONG_PTR GetWindowLongPtrW(HWND handle, int index) {
    const auto window = FindWindowRecord(handle);
    if (!window) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return 0;
    }
    switch (index) {
        case GWL_STYLE: return static_cast<LONG>(window->style);
        case GWL_EXSTYLE: return static_cast<LONG>(window->exStyle);
        case GWLP_WNDPROC: return reinterpret_cast<LONG_PTR>(window->procedure);
        case GWLP_HINSTANCE: return reinterpret_cast<LONG_PTR>(window->instance);
        case GWLP_HWNDPARENT: return reinterpret_cast<LONG_PTR>(GetParent(handle));
        case GWLP_ID: return window->id;
        case GWLP_USERDATA: return window->userData;
        default: break;
    }
    LONG_PTR value = 0;
    if (const BYTE* extra = GetExtra(*window, index, sizeof(value)))
        std::memcpy(&value, extra, sizeof(value));
    return value;
}

LONG_PTR SetWindowLongPtrW(HWND handle, int index, LONG_PTR value) {
    const auto window = FindWindowRecord(handle);
    if (!window) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return 0;
    }
    const LONG_PTR old = GetWindowLongPtrW(handle, index);
    switch (index) {
        case GWL_STYLE:
        case GWL_EXSTYLE:
            RunOnThread(window->thread, [&] { ChangeStyle(*window, index, static_cast<DWORD>(value)); });
            break;
        case GWLP_WNDPROC: window->procedure = reinterpret_cast<WNDPROC>(value); break;
        case GWLP_HINSTANCE: window->instance = reinterpret_cast<HINSTANCE>(value); break;
        case GWLP_HWNDPARENT: {
            const CProcessLock lock = LockProcess();
            window->owner = reinterpret_cast<HWND>(value);
            break;
        }
        case GWLP_ID: window->id = value; break;
        case GWLP_USERDATA: window->userData = value; break;
        default:
            if (BYTE* extra = GetExtra(*window, index, sizeof(value)))
                std::memcpy(extra, &value, sizeof(value));
    }
    return old;
}

LONG GetWindowLongW(HWND window, int index) {
    return static_cast<LONG>(GetWindowLongPtrW(window, index));
}

LONG SetWindowLongW(HWND window, int index, LONG value) {
    return static_cast<LONG>(SetWindowLongPtrW(window, index, value));
}

BOOL SetPropW(HWND handle, LPCWSTR name, HANDLE value) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    const CProcessLock lock = LockProcess();
    window->properties[name] = value;
    return TRUE;
}

HANDLE GetPropW(HWND handle, LPCWSTR name) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return nullptr;
    const CProcessLock lock = LockProcess();
    const auto found = window->properties.find(name);
    return found == window->properties.end() ? nullptr : found->second;
}

HANDLE RemovePropW(HWND handle, LPCWSTR name) {
    const HANDLE old = GetPropW(handle, name);
    if (const auto window = FindWindowRecord(handle)) {
        const CProcessLock lock = LockProcess();
        window->properties.erase(name);
    }
    return old;
}
