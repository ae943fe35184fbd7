// Questions about the tree of windows: who is whose, where things lie, what can be seen.

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/WindowRecord.h"

namespace {

// Stands for the desktop where callers want a parent of everything.
const HWND kDesktop = reinterpret_cast<HWND>(0x10010);

template <class Answer>
auto Ask(HWND handle, const Answer& answer) -> decltype(answer(std::declval<CWindowRecord&>())) {
    const auto window = FindWindowRecord(handle);
    if (!window) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return {};
    }
    const CProcessLock lock = LockProcess();
    return answer(*window);
}

}  // namespace

std::vector<CWindowRecord*>& GetTopLevels() {
    static auto* const windows = new std::vector<CWindowRecord*>;
    return *windows;
}

CWindowRecord* GetTopLevel(CWindowRecord* window) {
    while (window && window->parent)
        window = window->parent;
    return window;
}

std::vector<CWindowRecord*>& GetSiblings(CWindowRecord& window) {
    return window.parent ? window.parent->children : GetTopLevels();
}

bool IsShown(const CWindowRecord& window) {
    for (const CWindowRecord* at = &window; at; at = at->parent)
        if (!(at->style & WS_VISIBLE) || (at->parent == nullptr && at->state == CWindowRecord::Minimised))
            return false;
    return true;
}

POINT GetWindowOrigin(const CWindowRecord& window) {
    POINT origin{window.rect.left, window.rect.top};
    for (const CWindowRecord* at = window.parent; at; at = at->parent) {
        origin.x += at->rect.left + at->inset.left;
        origin.y += at->rect.top + at->inset.top;
    }
    return origin;
}

POINT GetClientOrigin(const CWindowRecord& window) {
    const POINT origin = GetWindowOrigin(window);
    return {origin.x + window.inset.left, origin.y + window.inset.top};
}

CWindowRecord* FindDeepestAt(CWindowRecord& window, POINT desktop, bool onlyEnabled) {
    CWindowRecord* found = &window;
    for (bool deeper = true; deeper;) {
        deeper = false;
        const POINT origin = GetWindowOrigin(*found);
        RECT client = found->GetClient();
        OffsetRect(&client, origin.x, origin.y);
        if (!PtInRect(&client, desktop))
            break;
        const POINT inside{desktop.x - client.left, desktop.y - client.top};
        for (CWindowRecord* child : found->children) {
            if (!(child->style & WS_VISIBLE) || !PtInRect(&child->rect, inside) ||
                (onlyEnabled && (child->style & WS_DISABLED)))
                continue;
            found = child;
            deeper = true;
            break;
        }
    }
    return found;
}

// --- Who is whose ---

HWND GetDesktopWindow() {
    return kDesktop;
}

BOOL IsWindow(HWND window) {
    return window == kDesktop || FindWindowRecord(window) != nullptr;
}

BOOL IsWindowVisible(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) {
        for (const CWindowRecord* at = &window; at; at = at->parent)
            if (!(at->style & WS_VISIBLE))
                return FALSE;
        return TRUE;
    });
}

BOOL IsWindowEnabled(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) -> BOOL { return !(window.style & WS_DISABLED); });
}

BOOL IsChild(HWND parent, HWND handle) {
    return Ask(handle, [&](CWindowRecord& window) {
        for (const CWindowRecord* at = window.parent; at; at = at->parent)
            if (at->handle == parent)
                return TRUE;
        return FALSE;
    });
}

BOOL IsIconic(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) -> BOOL { return window.state == CWindowRecord::Minimised; });
}

BOOL IsZoomed(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) -> BOOL { return window.state == CWindowRecord::Maximised; });
}

HWND GetParent(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) {
        return window.parent ? window.parent->handle : window.style & WS_POPUP ? window.owner : nullptr;
    });
}

HWND GetAncestor(HWND handle, UINT which) {
    return Ask(handle, [&](CWindowRecord& window) {
        if (which == GA_PARENT)
            return window.parent ? window.parent->handle : kDesktop;
        CWindowRecord* top = GetTopLevel(&window);
        while (which == GA_ROOTOWNER && top->owner) {
            const auto owner = FindWindowRecord(top->owner);
            if (!owner)
                break;
            top = GetTopLevel(owner.get());
        }
        return top->handle;
    });
}

HWND GetWindow(HWND handle, UINT which) {
    if (handle == kDesktop && which == GW_CHILD) {
        const CProcessLock lock = LockProcess();
        return GetTopLevels().empty() ? nullptr : GetTopLevels().front()->handle;
    }
    return Ask(handle, [&](CWindowRecord& window) -> HWND {
        if (which == GW_OWNER)
            return window.owner;
        if (which == GW_CHILD)
            return window.children.empty() ? nullptr : window.children.front()->handle;
        const auto& siblings = GetSiblings(window);
        if (which == GW_HWNDFIRST)
            return siblings.front()->handle;
        if (which == GW_HWNDLAST)
            return siblings.back()->handle;
        const auto place = std::find(siblings.begin(), siblings.end(), &window);
        if (place == siblings.end())
            return nullptr;
        if (which == GW_HWNDNEXT)
            return place + 1 == siblings.end() ? nullptr : place[1]->handle;
        return place == siblings.begin() ? nullptr : place[-1]->handle;
    });
}

HWND GetTopWindow(HWND parent) {
    return GetWindow(parent ? parent : kDesktop, GW_CHILD);
}

HWND GetDlgItem(HWND parent, int id) {
    return Ask(parent, [&](CWindowRecord& window) -> HWND {
        for (const CWindowRecord* child : window.children)
            if (static_cast<int>(child->id) == id)
                return child->handle;
        return nullptr;
    });
}

int GetDlgCtrlID(HWND handle) {
    return Ask(handle, [](CWindowRecord& window) { return static_cast<int>(window.id); });
}

HWND FindWindowExW(HWND parent, HWND after, LPCWSTR className, LPCWSTR title) {
    for (HWND at = after ? GetWindow(after, GW_HWNDNEXT) : GetTopWindow(parent); at; at = GetWindow(at, GW_HWNDNEXT)) {
        const auto window = FindWindowRecord(at);
        if (!window)
            continue;
        WNDCLASSEXW info;
        const bool isClass =
            !className || (GetClassInfoExW(window->windowClass->info.hInstance, className, &info) &&
                           info.lpszClassName == window->windowClass->info.lpszClassName);
        if (isClass && (!title || window->text == title))
            return at;
    }
    return nullptr;
}

HWND FindWindowW(LPCWSTR className, LPCWSTR title) {
    return FindWindowExW(nullptr, nullptr, className, title);
}

BOOL EnumChildWindows(HWND parent, WNDENUMPROC callback, LPARAM argument) {
    std::vector<HWND> windows;
    Ask(parent, [&](CWindowRecord& window) {
        const std::function<void(const CWindowRecord&)> collect = [&](const CWindowRecord& from) {
            for (const CWindowRecord* child : from.children) {
                windows.push_back(child->handle);
                collect(*child);
            }
        };
        collect(window);
        return 0;
    });
    for (const HWND window : windows)
        if (IsWindow(window) && !callback(window, argument))
            return FALSE;
    return TRUE;
}

BOOL EnumThreadWindows(DWORD threadId, WNDENUMPROC callback, LPARAM argument) {
    std::vector<HWND> windows;
    {
        const CProcessLock lock = LockProcess();
        for (const CWindowRecord* window : GetTopLevels())
            if (window->thread->id == threadId)
                windows.push_back(window->handle);
    }
    for (const HWND window : windows)
        if (IsWindow(window) && !callback(window, argument))
            return FALSE;
    return TRUE;
}

HWND WindowFromPoint(POINT desktop) {
    const CProcessLock lock = LockProcess();
    for (CWindowRecord* window : GetTopLevels())
        if (IsShown(*window) && PtInRect(&window->rect, desktop))
            return FindDeepestAt(*window, desktop, true)->handle;
    return nullptr;
}

HWND ChildWindowFromPoint(HWND parent, POINT client) {
    return Ask(parent, [&](CWindowRecord& window) -> HWND {
        for (const CWindowRecord* child : window.children)
            if (PtInRect(&child->rect, client))
                return child->handle;
        RECT inside = window.GetClient();
        OffsetRect(&inside, -inside.left, -inside.top);
        return PtInRect(&inside, client) ? window.handle : nullptr;
    });
}

DWORD GetWindowThreadProcessId(HWND handle, DWORD* processId) {
    if (processId)
        *processId = 1;
    return Ask(handle, [](CWindowRecord& window) { return window.thread->id; });
}

// --- Places ---

BOOL GetClientRect(HWND handle, RECT* rect) {
    *rect = {};
    if (handle == kDesktop) {
        *rect = GetDesktopRect();
        return TRUE;
    }
    return Ask(handle, [&](CWindowRecord& window) {
        *rect = window.GetClient();
        OffsetRect(rect, -rect->left, -rect->top);
        return TRUE;
    });
}

BOOL GetWindowRect(HWND handle, RECT* rect) {
    *rect = {};
    if (handle == kDesktop) {
        *rect = GetDesktopRect();
        return TRUE;
    }
    return Ask(handle, [&](CWindowRecord& window) {
        const POINT origin = GetWindowOrigin(window);
        *rect = {origin.x, origin.y, origin.x + window.GetWidth(), origin.y + window.GetHeight()};
        return TRUE;
    });
}

int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count) {
    const auto origin = [](HWND handle) {
        return handle && handle != kDesktop ? Ask(handle, [](CWindowRecord& window) { return GetClientOrigin(window); })
                                            : POINT{};
    };
    const POINT a = origin(from), b = origin(to);
    for (UINT i = 0; i < count; ++i)
        points[i] = {points[i].x + a.x - b.x, points[i].y + a.y - b.y};
    return static_cast<int>(MAKELONG(static_cast<unsigned>(a.x - b.x), static_cast<unsigned>(a.y - b.y)));
}

BOOL ClientToScreen(HWND window, POINT* point) {
    MapWindowPoints(window, nullptr, point, 1);
    return IsWindow(window);
}

BOOL ScreenToClient(HWND window, POINT* point) {
    MapWindowPoints(nullptr, window, point, 1);
    return IsWindow(window);
}

// --- Texts ---

BOOL SetWindowTextW(HWND window, LPCWSTR text) {
    return static_cast<BOOL>(SendMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)));
}

int GetWindowTextW(HWND window, LPWSTR text, int size) {
    if (size <= 0)
        return 0;
    *text = 0;
    return static_cast<int>(
        SendMessageW(window, WM_GETTEXT, static_cast<WPARAM>(size), reinterpret_cast<LPARAM>(text)));
}

int GetWindowTextLengthW(HWND window) {
    return static_cast<int>(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0));
}

// --- What the display asks ---

namespace {

// Layers of their own below a window, each with the part that can be seen. clip is in the top-level window.
void CollectLayers(const CWindowRecord& window, POINT origin, const CRegion& clip, std::vector<CLayerPlace>* out) {
    if (window.layer)
        out->push_back({window.layer, origin, clip});
    RECT client = window.GetClient();
    OffsetRect(&client, origin.x, origin.y);
    CRegion inside = clip;
    inside.Intersect(client);
    if (window.clientLayer)
        out->push_back({window.clientLayer, {client.left, client.top}, inside});
    // From the lowest child up; each loses what the ones above it cover.
    for (size_t i = window.children.size(); i-- > 0;) {
        const CWindowRecord& child = *window.children[i];
        if (!(child.style & WS_VISIBLE))
            continue;
        RECT place = child.rect;
        OffsetRect(&place, client.left, client.top);
        CRegion visible = inside;
        visible.Intersect(place);
        for (size_t above = 0; above < i; ++above) {
            const CWindowRecord& other = *window.children[above];
            if (!(other.style & WS_VISIBLE) || (other.exStyle & WS_EX_TRANSPARENT))
                continue;
            RECT covered = other.rect;
            OffsetRect(&covered, client.left, client.top);
            visible.Subtract(covered);
        }
        if (!visible.IsEmpty())
            CollectLayers(child, {place.left, place.top}, visible, out);
    }
}

}  // namespace

bool CollectTopLevelPicture(HWND handle, CTopLevelPicture* out) {
    const auto window = FindWindowRecord(handle);
    const CProcessLock lock = LockProcess();
    if (!window || !window->IsTopLevel() || !IsShown(*window))
        return false;
    out->window = handle;
    out->rect = window->rect;
    out->layers.clear();
    CollectLayers(*window, {0, 0}, CRegion(RECT{0, 0, window->GetWidth(), window->GetHeight()}), &out->layers);
    out->inverted = window->inverted;
    return true;
}

std::vector<HWND> CollectTopLevelWindows() {
    const CProcessLock lock = LockProcess();
    std::vector<HWND> windows;
    for (const CWindowRecord* window : GetTopLevels())
        if (IsShown(*window))
            windows.push_back(window->handle);
    return windows;
}

bool GetTopLevelTraits(HWND handle, CTopLevelTraits* out) {
    const auto window = FindWindowRecord(handle);
    const CProcessLock lock = LockProcess();
    if (!window || !window->IsTopLevel())
        return false;
    *out = {};
    out->rect = window->rect;
    out->title = window->text;
    out->owner = window->owner;
    out->style = window->style;
    out->exStyle = window->exStyle;
    out->icon = window->icons[ICON_BIG] ? window->icons[ICON_BIG] : window->windowClass->info.hIcon;
    out->visible = (window->style & WS_VISIBLE) != 0;
    out->minimised = window->state == CWindowRecord::Minimised;
    out->maximised = window->state == CWindowRecord::Maximised;
    out->passing = (window->style & WS_POPUP) && !(window->style & (WS_CAPTION & ~WS_BORDER)) &&
                   (window->exStyle & (WS_EX_TOOLWINDOW | WS_EX_TOPMOST | WS_EX_NOACTIVATE));
    if (const auto owner = FindWindowRecord(window->owner))
        out->modal = (owner->style & WS_DISABLED) != 0;
    if (!(window->style & WS_THICKFRAME))
        out->smallest = out->largest = {window->GetWidth(), window->GetHeight()};
    return true;
}

std::shared_ptr<CLayer> GetOpenGlLayer(HWND handle) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return nullptr;
    if (!window->clientLayer) {
        const RECT client = window->GetClient();
        auto layer = std::make_shared<CLayer>(client.right - client.left, client.bottom - client.top, GetDisplayScale());
        const CProcessLock lock = LockProcess();
        window->clientLayer = layer;
    }
    return window->clientLayer;
}
