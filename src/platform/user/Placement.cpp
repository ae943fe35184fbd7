// Moving, sizing, showing and ordering windows.

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/WindowRecord.h"

namespace {

// Moves, sizes, orders, shows and hides windows, and keeps their layers, client areas and invalid
// parts in step. Nearly every change ends in SetWindowPos, which asks the window, stores the new
// place, measures the client area, fits the layers, invalidates what is no longer right, tells the
// display and then the window. ShowWindow and FeedPlacement change the state first and leave the
// rectangle to it. Work on a window runs on that window's own thread, and messages are sent
// without the process lock. A window draws into a layer above it unless it is top-level, has a
// parent of another thread or lies in a CS_OWNDC window.
bool NeedsOwnLayer(const CWindowRecord& window) {
    // Whatever lies in an OpenGL view would be painted over by its next picture.
    return !window.parent || window.parent->thread != window.thread ||
           (window.parent->windowClass->info.style & CS_OWNDC);
}

// Takes the window to its new place among its siblings.
bool ChangeOrder(CWindowRecord& window, HWND after) {
    // The list runs from the topmost window to the lowest. In [A, B, C] with A always on top,
    // raising C first leaves [A, B], then puts C before B: [A, C, B]. Its index went from 2 to 1,
    // so the order has changed.
    auto& siblings = GetSiblings(window);
    const auto old = std::find(siblings.begin(), siblings.end(), &window);
    if (old == siblings.end())
        return false;
    const auto oldIndex = old - siblings.begin();
    siblings.erase(old);
    auto place = siblings.begin();
    const auto isTopmost = [](const CWindowRecord* other) { return (other->exStyle & WS_EX_TOPMOST) != 0; };
    if (after == HWND_BOTTOM) {
        place = siblings.end();
    } else if (after == HWND_TOPMOST) {
        // The place stays at the very beginning, above the other topmost windows.
        window.exStyle |= WS_EX_TOPMOST;
    } else if (after == HWND_TOP || after == HWND_NOTOPMOST) {
        // The bit has to go first, or the test below would still count the window among the
        // topmost ones.
        if (after == HWND_NOTOPMOST)
            window.exStyle &= ~WS_EX_TOPMOST;
        // What is always on top stays there.
        if (!window.parent && !isTopmost(&window))
            place = std::find_if_not(siblings.begin(), siblings.end(), isTopmost);
    } else {
        place = std::find_if(siblings.begin(), siblings.end(), [&](const auto* other) { return other->handle == after; });
        // Insertion puts the window before the place, so one step further brings it directly below
        // the given sibling.
        if (place != siblings.end())
            ++place;
    }
    // False when the window ends up where it was, which spares the caller painting and messages.
    return siblings.insert(place, &window) - siblings.begin() != oldIndex;
}

// Owned windows stay above their owner.
void RaiseOwned(HWND owner) {
    std::vector<HWND> owned;
    {
        const CProcessLock lock = LockProcess();
        // Inserting at the front turns the order round, so the lowest is raised first. Of P above
        // Q, first Q goes to the top and then P, and P is above Q again.
        for (const CWindowRecord* window : GetTopLevels())
            if (window->owner == owner && (window->style & WS_VISIBLE))
                owned.insert(owned.begin(), window->handle);
    }
    for (const HWND window : owned)
        if (const auto record = FindWindowRecord(window))
            PostToThread(record->thread, [window] {
                // When this changes the order, it raises in turn the windows owned by this one, so
                // whole chains follow. The activation stays where it is.
                SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
            });
}

// The frame of a maximised child lies outside its parent.
RECT GetMaximisedRect(CWindowRecord& window) {
    RECT area;
    if (window.parent)
        GetClientRect(window.parent->handle, &area);
    else
        area = GetDesktopWorkArea();
    const RECT frame = GetFrameInset(window.style, window.exStyle, window.IsTopLevel());
    const int border = window.parent ? frame.left : 0;
    const int above = window.parent ? frame.top : 0;
    MINMAXINFO info{};
    // For a frame of 4 at the left and 30 at the top in a parent's client area of 800 by 600, the
    // proposal is (-4, -30) with a size of 808 by 634. It ends at 804 and 604, so just the borders
    // stick out.
    info.ptMaxPosition = {area.left - border, area.top - above};
    info.ptMaxSize = {area.right - area.left + 2 * border, area.bottom - area.top + above + border};
    info.ptMaxTrackSize = {0x7FFF, 0x7FFF};
    // The window may put its own position and size in place of the proposal; whatever it leaves
    // there is used.
    SendMessageW(window.handle, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&info));
    return {info.ptMaxPosition.x, info.ptMaxPosition.y, info.ptMaxPosition.x + info.ptMaxSize.x,
            info.ptMaxPosition.y + info.ptMaxSize.y};
}

void SetState(CWindowRecord& window, CWindowRecord::EState state) {
    const CProcessLock lock = LockProcess();
    // Only a normal window has a rectangle worth returning to. Going from maximised to minimised
    // must not overwrite it.
    if (window.state == CWindowRecord::Normal)
        window.restored = window.rect;
    // Reads the old state, so it has to come before the assignment. Callers do not minimise a
    // window twice, which would forget that it was maximised.
    if (state == CWindowRecord::Minimised)
        window.restoreToMaximised = window.state == CWindowRecord::Maximised;
    window.state = state;
    window.style = (window.style & ~(WS_MINIMIZE | WS_MAXIMIZE)) |
                   (state == CWindowRecord::Minimised   ? WS_MINIMIZE
                    : state == CWindowRecord::Maximised ? WS_MAXIMIZE
                                                        : 0);
}

// For a change of state that leaves the rectangle alone, where SetWindowPos finds no new size to
// report.
void SendSize(CWindowRecord& window) {
    const RECT client = window.GetClient();
    CallWindow(window, WM_SIZE,
               window.state == CWindowRecord::Maximised   ? SIZE_MAXIMIZED
               : window.state == CWindowRecord::Minimised ? SIZE_MINIMIZED
                                                          : SIZE_RESTORED,
               MAKELPARAM(static_cast<unsigned>(client.right - client.left),
                          static_cast<unsigned>(client.bottom - client.top)));
}

}  // namespace

// Creates, resizes or drops the window's layer, depending on its parent. Has to run again whenever
// the size or the parent changes.
void FitLayers(CWindowRecord& window) {
    const bool own = NeedsOwnLayer(window);
    std::shared_ptr<CLayer> layer = window.layer;
    if (own && !layer)
        layer = std::make_shared<CLayer>(window.GetWidth(), window.GetHeight(), GetDisplayScale());
    else if (own)
        layer->Resize(window.GetWidth(), window.GetHeight());
    else
        layer = nullptr;
    // Drawing contexts look up the layer under the lock, perhaps on another thread, so the pointer
    // is exchanged under it too.
    if (layer != window.layer) {
        const CProcessLock lock = LockProcess();
        window.layer = layer;
    }
    // The client layer is measured by the current inset, which is why SetWindowPos calls
    // UpdateClientArea first.
    if (window.clientLayer) {
        const RECT client = window.GetClient();
        window.clientLayer->Resize(client.right - client.left, client.bottom - client.top);
    }
}

// Asks the window where its client area lies.
void UpdateClientArea(CWindowRecord& window, WINDOWPOS* position) {
    NCCALCSIZE_PARAMS params{};
    const RECT all = window.rect;
    // The window rectangle goes in, and the window procedure leaves the client rectangle in its
    // place, in the same coordinates.
    params.rgrc[0] = params.rgrc[1] = all;
    WINDOWPOS none{window.handle, nullptr, all.left, all.top, window.GetWidth(), window.GetHeight(), 0};
    params.lppos = position ? position : &none;
    CallWindow(window, WM_NCCALCSIZE, TRUE, reinterpret_cast<LPARAM>(&params));
    const RECT& client = params.rgrc[0];
    const CProcessLock lock = LockProcess();
    // Kept as distances from the edges, so it stays valid when the window moves. A window {100,
    // 100, 500, 400} with the client area {104, 130, 496, 396} has the inset {4, 30, 4, 4}.
    window.inset = {client.left - all.left, client.top - all.top, all.right - client.right, all.bottom - client.bottom};
}

// Answers FALSE for an unknown window, and for one that is destroyed while it is asked about the
// change. The order of the steps matters: each reads what the one before has stored.
BOOL SetWindowPos(HWND handle, HWND after, int x, int y, int width, int height, UINT flags) {
    const auto window = FindWindowRecord(handle);
    if (!window) {
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return FALSE;
    }
    if (!IsOfThisThread(*window)) {
        BOOL result = FALSE;
        RunOnThread(window->thread, [&] { result = SetWindowPos(handle, after, x, y, width, height, flags); });
        return result;
    }

    const RECT old = window->rect;
    WINDOWPOS position{handle, after, x, y, width, height, flags};
    // What is not to change is filled in with the present values, so the window sees real numbers
    // in the message, not the caller's unused ones.
    if (flags & SWP_NOMOVE)
        position.x = old.left, position.y = old.top;
    if (flags & SWP_NOSIZE)
        position.cx = old.right - old.left, position.cy = old.bottom - old.top;
    if (!(flags & SWP_NOSENDCHANGING))
        CallWindow(*window, WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&position));
    if (!IsWindow(handle))
        return FALSE;
    // The window may have changed the position and the flags in its answer; from here on its
    // version counts.
    flags = position.flags;
    // A width of -5 becomes 0, so the right edge never lies left of the left one.
    const RECT placed{position.x, position.y, position.x + std::clamp(position.cx, 0, 0x7FFF),
                      position.y + std::clamp(position.cy, 0, 0x7FFF)};
    // Compares real places: moving a window to where it is already counts as no move.
    const bool moved = !(flags & SWP_NOMOVE) && (placed.left != old.left || placed.top != old.top);
    const bool sized = !(flags & SWP_NOSIZE) && (placed.right - placed.left != old.right - old.left ||
                                                 placed.bottom - placed.top != old.bottom - old.top);
    const bool wasVisible = (window->style & WS_VISIBLE) != 0;
    const bool visible = flags & SWP_HIDEWINDOW ? false : flags & SWP_SHOWWINDOW ? true : wasVisible;
    // Has to be read before the inset and the rectangle change; the repainting below compares
    // against it.
    const RECT oldClient = window->GetClient();

    bool reordered = false;
    {
        const CProcessLock lock = LockProcess();
        if (!(flags & SWP_NOZORDER))
            reordered = ChangeOrder(*window, position.hwndInsertAfter);
        // What the window has covered belongs to its parent again.
        if (window->parent && wasVisible && (moved || sized || !visible) && !(flags & SWP_NOREDRAW)) {
            // Moving {0, 0, 100, 100} by 20 to the right exposes {0, 0, 20, 100}. The inset then
            // turns the parent's client coordinates into its window coordinates, which
            // InvalidateLocked expects.
            CRegion exposed(old);
            if (visible)
                exposed.Subtract(placed);
            exposed.Offset(window->parent->inset.left, window->parent->inset.top);
            InvalidateLocked(*window->parent, exposed, true, false, EBelow::SamePixels);
        }
        window->rect = placed;
        window->style = visible ? window->style | WS_VISIBLE : window->style & ~WS_VISIBLE;
        // While maximised or minimised the rectangle is not the one to return to, so the stored
        // one is left alone.
        if (window->state == CWindowRecord::Normal)
            window->restored = placed;
    }
    // With SWP_FRAMECHANGED the client area is asked for even at the same size, as another style
    // can mean another frame.
    if (sized || (flags & SWP_FRAMECHANGED)) {
        UpdateClientArea(*window, &position);
        FitLayers(*window);
    }
    const RECT client = window->GetClient();
    const bool clientSized = client.right - client.left != oldClient.right - oldClient.left ||
                             client.bottom - client.top != oldClient.bottom - oldClient.top;
    const bool clientShifted = client.left != oldClient.left || client.top != oldClient.top;

    if (visible && !(flags & SWP_NOREDRAW)) {
        const CProcessLock lock = LockProcess();
        const RECT all{0, 0, window->GetWidth(), window->GetHeight()};
        const UINT style = window->windowClass->info.style;
        // A window without its own layer has its pixels in a layer above, still at the old place,
        // so even a plain move needs painting. If the client area has shifted inside the window,
        // its old picture lies wrong as well.
        const bool everything = !wasVisible || (moved && !window->layer) || reordered || clientShifted ||
                                (flags & (SWP_NOCOPYBITS | SWP_FRAMECHANGED)) ||
                                ((style & CS_HREDRAW) && client.right - client.left != oldClient.right - oldClient.left) ||
                                ((style & CS_VREDRAW) && client.bottom - client.top != oldClient.bottom - oldClient.top);
        if (everything) {
            // A visible window with its own layer that was only moved or reordered still has its
            // whole picture there, so nothing is painted.
            if (!(moved && window->layer && !sized && wasVisible && !reordered && !(flags & SWP_FRAMECHANGED)) &&
                !(reordered && window->layer && wasVisible && !sized && !(flags & SWP_FRAMECHANGED)))
                InvalidateLocked(*window, CRegion(all), true, true, EBelow::SamePixels);
        } else if (sized) {
            // The upper left part is right already.
            CRegion fresh(all);
            // Taking the smaller of both client edges leaves the right and bottom frame in the
            // fresh part, whether the window grows or shrinks. If the client's right edge goes
            // from 196 to 246, everything from 196 on is painted.
            fresh.Subtract(RECT{0, 0, std::min(oldClient.right, client.right), std::min(oldClient.bottom, client.bottom)});
            InvalidateLocked(*window, fresh, true, true, EBelow::SamePixels);
        }
    }
    // The display knows top-level windows by themselves. A child is only part of the picture of
    // its root, so just that picture is reported.
    if (window->IsTopLevel()) {
        DisplayWindowChanged(handle);
        if (reordered)
            RaiseOwned(handle);
    } else if (moved || sized || reordered || visible != wasVisible) {
        const HWND top = GetAncestor(handle, GA_ROOT);
        DisplayPictureChanged(top);
    }

    // The message reports what has really happened: a move to the same place arrives with
    // SWP_NOMOVE, even if the caller did not set it.
    position.flags = (flags & ~(SWP_NOMOVE | SWP_NOSIZE)) | (moved ? 0 : SWP_NOMOVE) | (sized ? 0 : SWP_NOSIZE);
    if (moved || sized || reordered || clientSized || visible != wasVisible || (flags & SWP_FRAMECHANGED))
        CallWindow(*window, WM_WINDOWPOSCHANGED, clientSized, reinterpret_cast<LPARAM>(&position));
    // A hidden window must not go on receiving keys or the pointer. The handler of the message
    // before may have destroyed the window, hence the check.
    if (!visible && wasVisible && IsWindow(handle))
        LoseFocusAndCapture(*window);
    // Comes last, when place and visibility are settled. Merely moving or sizing with SWP_NOZORDER
    // does not activate.
    if (visible && !(flags & SWP_NOACTIVATE) && window->IsTopLevel() && IsWindow(handle) &&
        ((flags & SWP_SHOWWINDOW) || !(flags & SWP_NOZORDER)))
        ActivateTopLevel(handle, WA_ACTIVE);
    return TRUE;
}

// Without repaint neither the window nor the uncovered part of its parent becomes invalid.
BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint) {
    return SetWindowPos(window, nullptr, x, y, width, height,
                        SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW));
}

namespace {

// Collects moves under a handle; nothing happens to the windows before EndDeferWindowPos.
struct CDeferredMoves : CKernelObject {
    std::vector<WINDOWPOS> moves;
};

}  // namespace

HANDLE BeginDeferWindowPos(int) {
    return AddKernelObject(std::make_shared<CDeferredMoves>());
}

HANDLE DeferWindowPos(HANDLE handle, HWND window, HWND after, int x, int y, int width, int height, UINT flags) {
    if (const auto moves = FindKernelObject<CDeferredMoves>(handle)) {
        moves->moves.push_back({window, after, x, y, width, height, flags});
        return handle;
    }
    return nullptr;
}

BOOL EndDeferWindowPos(HANDLE handle) {
    const auto moves = FindKernelObject<CDeferredMoves>(handle);
    if (!moves)
        return FALSE;
    // The handle goes first, while the shared pointer keeps the list. The moves are then carried
    // out one by one in the order they were added, so a later one finds the earlier ones done.
    CloseHandle(handle);
    for (const WINDOWPOS& move : moves->moves)
        SetWindowPos(move.hwnd, move.hwndInsertAfter, move.x, move.y, move.cx, move.cy, move.flags);
    return TRUE;
}

// Without SWP_NOACTIVATE, so a visible top-level window is activated as well.
BOOL BringWindowToTop(HWND window) {
    return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}

// Answers whether the window was visible before, not whether the call succeeded.
BOOL ShowWindow(HWND handle, int command) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    if (!IsOfThisThread(*window)) {
        BOOL result = FALSE;
        RunOnThread(window->thread, [&] { result = ShowWindow(handle, command); });
        return result;
    }
    const BOOL wasVisible = (window->style & WS_VISIBLE) != 0;
    constexpr UINT keep = SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER;
    // Hiding leaves the state alone: a maximised window is still maximised when it is shown again.
    if (command == SW_HIDE) {
        if (wasVisible) {
            CallWindow(*window, WM_SHOWWINDOW, FALSE, 0);
            SetWindowPos(handle, nullptr, 0, 0, 0, 0, keep | SWP_NOACTIVATE | SWP_HIDEWINDOW);
        }
        return wasVisible;
    }

    const CWindowRecord::EState before = window->state;
    // Stays as it is when minimising; only the state and the style tell that the window is
    // minimised.
    RECT rect = window->rect;
    if (command == SW_MAXIMIZE && before != CWindowRecord::Maximised) {
        // Goes first, because it saves the normal rectangle, and the frame is then measured with
        // the new style.
        SetState(*window, CWindowRecord::Maximised);
        rect = GetMaximisedRect(*window);
    } else if (command == SW_MINIMIZE || command == SW_SHOWMINIMIZED || command == SW_SHOWMINNOACTIVE) {
        if (before != CWindowRecord::Minimised)
            SetState(*window, CWindowRecord::Minimised);
    } else if ((command == SW_RESTORE || command == SW_SHOWNORMAL || command == SW_SHOWNOACTIVATE) &&
               before != CWindowRecord::Normal) {
        // Only SW_RESTORE brings a minimised window back to maximised; SW_SHOWNORMAL and
        // SW_SHOWNOACTIVATE lead to the normal rectangle.
        const bool maximised = before == CWindowRecord::Minimised && window->restoreToMaximised && command == SW_RESTORE;
        {
            const CProcessLock lock = LockProcess();
            window->state = maximised ? CWindowRecord::Maximised : CWindowRecord::Normal;
            window->style = (window->style & ~(WS_MINIMIZE | WS_MAXIMIZE)) | (maximised ? WS_MAXIMIZE : 0);
        }
        rect = maximised ? GetMaximisedRect(*window) : window->restored;
    }
    if (!wasVisible)
        CallWindow(*window, WM_SHOWWINDOW, TRUE, 0);
    if (!IsWindow(handle))
        return wasVisible;
    // Its parent may have got another size meanwhile, as a frame whose bars come with the document.
    if (!wasVisible && window->state == CWindowRecord::Maximised && before != CWindowRecord::Maximised)
        rect = GetMaximisedRect(*window);

    const bool activate = window->IsTopLevel() && command != SW_SHOWNA && command != SW_SHOWNOACTIVATE &&
                          command != SW_SHOWMINNOACTIVE && window->state != CWindowRecord::Minimised;
    const bool stateChanged = before != window->state;
    const bool sizeChanged = !EqualRect(&rect, &window->rect);
    // A change of state asks for the client area again through SWP_FRAMECHANGED, even if the
    // rectangle is the same.
    SetWindowPos(handle, activate ? HWND_TOP : nullptr, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top,
                 (activate ? 0 : SWP_NOACTIVATE | SWP_NOZORDER) | SWP_SHOWWINDOW | (stateChanged ? SWP_FRAMECHANGED : 0));
    // Minimising comes this way, as it keeps the rectangle: the window learns of it through
    // SIZE_MINIMIZED.
    if (stateChanged && !sizeChanged && IsWindow(handle))
        SendSize(*window);
    return wasVisible;
}

// A person, or the window manager, has placed a top-level window.
void FeedPlacement(HWND handle, const RECT& rect, bool maximised, bool minimised) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return;
    // Posted, so the caller does not wait. The window may be gone by the time this runs, so it is
    // looked up again by its handle.
    PostToThread(window->thread, [handle, rect, maximised, minimised] {
        const auto window = FindWindowRecord(handle);
        if (!window)
            return;
        const auto state = minimised   ? CWindowRecord::Minimised
                           : maximised ? CWindowRecord::Maximised
                                       : CWindowRecord::Normal;
        const bool changed = state != window->state;
        const bool sized = !minimised && (rect.right - rect.left != window->GetWidth() ||
                                          rect.bottom - rect.top != window->GetHeight());
        // Has to come before SetWindowPos, which stores the rectangle as the one to return to
        // while the state is normal. The other way round, the maximised size would replace the
        // normal one.
        if (changed)
            SetState(*window, state);
        // The rectangle that comes with minimising is ignored, so the window keeps its last one.
        if (!minimised)
            SetWindowPos(handle, nullptr, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top,
                         SWP_NOZORDER | SWP_NOACTIVATE);
        if (changed && !sized && IsWindow(handle))
            SendSize(*window);
    });
}

BOOL GetWindowPlacement(HWND handle, WINDOWPLACEMENT* placement) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    const CProcessLock lock = LockProcess();
    placement->flags = window->restoreToMaximised ? WPF_RESTORETOMAXIMIZED : 0;
    // The state goes before visibility: a hidden maximised window answers SW_SHOWMAXIMIZED, and
    // SW_HIDE is left for a hidden normal one.
    placement->showCmd = static_cast<UINT>(window->state == CWindowRecord::Maximised   ? SW_SHOWMAXIMIZED
                                           : window->state == CWindowRecord::Minimised ? SW_SHOWMINIMIZED
                                           : window->style & WS_VISIBLE                ? SW_SHOWNORMAL
                                                                                       : SW_HIDE);
    placement->ptMinPosition = placement->ptMaxPosition = {-1, -1};
    placement->rcNormalPosition = window->state == CWindowRecord::Normal ? window->rect : window->restored;
    return TRUE;
}

BOOL SetWindowPlacement(HWND handle, const WINDOWPLACEMENT* placement) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    RECT rect = placement->rcNormalPosition;
    const RECT area = GetDesktopWorkArea();
    RECT common;
    // A top-level window that overlaps the work area even a little keeps its rectangle.
    if (window->IsTopLevel() && (IsRectEmpty(&rect) || !IntersectRect(&common, &rect, &area))) {
        // Off the screen or empty: in the middle, at a size that fits.
        const int width = (area.right - area.left) * 3 / 4, height = (area.bottom - area.top) * 3 / 4;
        // In a work area of 1600 by 1000 at (0, 0) the window gets 1200 by 750 and lies at (200,
        // 125).
        rect.left = area.left + (area.right - area.left - width) / 2;
        rect.top = area.top + (area.bottom - area.top - height) / 2;
        rect.right = rect.left + width;
        rect.bottom = rect.top + height;
    }
    {
        const CProcessLock lock = LockProcess();
        window->restored = rect;
        window->restoreToMaximised = (placement->flags & WPF_RESTORETOMAXIMIZED) != 0;
    }
    // Moves before showing: if the window is then maximised, SetState saves its present rectangle
    // as the normal one, and that has to be the new one.
    if (window->state == CWindowRecord::Normal)
        MoveWindow(handle, rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top, TRUE);
    ShowWindow(handle, static_cast<int>(placement->showCmd));
    return TRUE;
}

HWND SetParent(HWND handle, HWND newParent) {
    const auto window = FindWindowRecord(handle);
    const auto parent = FindWindowRecord(newParent);
    // A window inside itself or its own descendant would close the chain of parents to a ring, and
    // every walk up to the root would run forever.
    if (!window || (newParent && newParent != GetDesktopWindow() && !parent) || newParent == handle ||
        IsChild(handle, newParent))
        return nullptr;
    const HWND old = GetAncestor(handle, GA_PARENT);
    RunOnThread(window->thread, [&] {
        const bool visible = (window->style & WS_VISIBLE) != 0;
        // Hiding first gives the covered part back to the old parent while the window still
        // belongs to it.
        if (visible)
            ShowWindow(handle, SW_HIDE);
        const bool wasTop = window->IsTopLevel();
        {
            const CProcessLock lock = LockProcess();
            auto& siblings = GetSiblings(*window);
            siblings.erase(std::remove(siblings.begin(), siblings.end(), window.get()), siblings.end());
            window->parent = parent.get();
            // Asked for a second time because the list depends on the parent, which has just
            // changed. The window enters at the front, on top of its new siblings.
            auto& others = GetSiblings(*window);
            others.insert(others.begin(), window.get());
        }
        // As a child it no longer has a place of its own on the display.
        if (wasTop && parent)
            DisplayWindowDestroyed(handle);
        // Whether a layer is needed depends on the parent, so one may have to be made or dropped
        // here.
        FitLayers(*window);
        UpdateClientArea(*window, nullptr);
        if (visible)
            ShowWindow(handle, parent ? SW_SHOWNA : SW_SHOW);
    });
    return old;
}

// Answers whether the window was disabled before, whatever is asked for now.
BOOL EnableWindow(HWND handle, BOOL enable) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    BOOL wasDisabled = FALSE;
    RunOnThread(window->thread, [&] {
        {
            const CProcessLock lock = LockProcess();
            wasDisabled = (window->style & WS_DISABLED) != 0;
            window->style = enable ? window->style & ~WS_DISABLED : window->style | WS_DISABLED;
        }
        // Nothing changes, so neither the window nor the display hears of it.
        if (wasDisabled == !enable)
            return;
        // Keys must not go on reaching a disabled window, nor a child inside it, so the focus is
        // dropped for both.
        if (!enable) {
            const HWND focus = GetFocus();
            if (focus == handle || IsChild(handle, focus))
                SetFocus(nullptr);
            if (GetCapture() == handle)
                ReleaseCapture();
        }
        CallWindow(*window, WM_ENABLE, enable != FALSE, 0);
        if (window->IsTopLevel())
            DisplayWindowChanged(handle);
    });
    return wasDisabled;
}
