// What has to be painted, and the contexts to paint with.
//
// Invalid parts add up until a window's thread has nothing else to do. What was drawn stays in the layers, and is shown
// when all of it is there.

#include <algorithm>

#include "platform/display/Display.h"
#include "platform/gdi/Gdi.h"
#include "platform/gdi/SurfaceDC.h"
#include "platform/user/DisplaySource.h"
#include "platform/user/WindowRecord.h"

namespace {

// Gathers the invalid parts of windows, hands them out through WM_PAINT and makes contexts whose
// origin and clip fit the window's place in a layer. InvalidateLocked adds to a window's invalid
// region and lists the window at its thread's queue. FindWindowToPaint picks from that list,
// PaintNow moves the region from invalid to taken and sends WM_PAINT, and BeginPaint turns taken
// into the clip of its context. These steps change the regions under the process lock, but
// messages go out after it is released, because a window procedure may do anything.
std::atomic<HWND> lockedWindow{nullptr};

// A window waits while it or any ancestor has redraw switched off or is the locked one. Its
// invalid part is kept and it stays listed, so it is found again once the hindrance is gone.
bool MayPaint(const CWindowRecord& window) {
    const HWND locked = lockedWindow;
    for (const CWindowRecord* at = &window; at; at = at->parent)
        if (!at->redraw || (locked && at->handle == locked))
            return false;
    return IsShown(window);
}

// The listed flag has to change together with the list: InvalidateLocked trusts it to enter a
// window only once.
void Unlist(CWindowRecord& window) {
    auto& invalid = window.thread->queue->invalid;
    invalid.erase(std::remove(invalid.begin(), invalid.end(), &window), invalid.end());
    window.listed = false;
}

void NoteTouched(const std::shared_ptr<CLayer>& layer) {
    auto& touched = GetThisQueue().touched;
    if (std::find(touched.begin(), touched.end(), layer) == touched.end())
        touched.push_back(layer);
}

// The origin handed to the surface is the window's corner in the layer plus the corner of the
// area. With an inset of 4 and 30, the client area of a window with its own layer begins at (4,
// 30); in a client layer the origin is (-4, -30), and the sum is (0, 0).
HDC CreateWindowContext(CWindowRecord& window, bool client, const CRegion* part) {
    CDrawingPlace place;
    RECT area;
    {
        const CProcessLock lock = LockProcess();
        place = GetDrawingPlace(window, client);
        area = client ? window.GetClient() : RECT{0, 0, window.GetWidth(), window.GetHeight()};
    }
    if (!place.layer)
        return nullptr;
    // The part counts from the corner of the whole window, frame included, while the visible
    // region is already in layer coordinates.
    if (part) {
        CRegion moved = *part;
        moved.Offset(place.origin.x, place.origin.y);
        place.visible.Intersect(moved);
    }
    NoteTouched(place.layer);
    return CreateSurfaceDC(place.layer, {place.origin.x + area.left, place.origin.y + area.top}, place.visible,
                           window.handle);
}

RECT ToClient(const CWindowRecord& window, RECT rect) {
    OffsetRect(&rect, -window.inset.left, -window.inset.top);
    return rect;
}

}  // namespace

// Answers the layer that holds the window's pixels, where the window's corner lies in it, and what
// may be drawn there. Origin and region begin in window coordinates and are shifted together at
// every step up. The layer is null when no window up to the root has one.
CDrawingPlace GetDrawingPlace(CWindowRecord& window, bool client) {
    const bool ownView = client && window.clientLayer;
    RECT area = client ? window.GetClient() : RECT{0, 0, window.GetWidth(), window.GetHeight()};
    CDrawingPlace place{nullptr, {0, 0}, CRegion(area)};
    // A hidden window still gets its layer and origin, so a context can be made for it; it is just
    // clipped to nothing.
    if (!IsShown(window))
        place.visible.Clear();
    if ((window.style & WS_CLIPCHILDREN) && client) {
        for (const CWindowRecord* child : window.children) {
            if (!(child->style & WS_VISIBLE) || (child->exStyle & WS_EX_TRANSPARENT))
                continue;
            RECT covered = child->rect;
            // Children are placed relative to the client area, the region to the whole window; the
            // inset makes up the difference.
            OffsetRect(&covered, window.inset.left, window.inset.top);
            place.visible.Subtract(covered);
        }
    }
    // The client layer holds nothing but this client area, so neither parents nor siblings cut
    // anything off.
    if (ownView) {
        place.layer = window.clientLayer;
        place.origin = {-area.left, -area.top};
        place.visible.Offset(-area.left, -area.top);
        return place;
    }

    CWindowRecord* at = &window;
    // Climbs to the nearest window with a layer. A child at 10 in a parent with an inset of 4 lies
    // at 14 in the parent, and so on upwards.
    while (!at->layer && at->parent) {
        CWindowRecord& parent = *at->parent;
        const int dx = at->rect.left + parent.inset.left, dy = at->rect.top + parent.inset.top;
        place.origin = {place.origin.x + dx, place.origin.y + dy};
        place.visible.Offset(dx, dy);
        place.visible.Intersect(parent.GetClient());
        if (at->style & WS_CLIPSIBLINGS) {
            // Siblings are kept topmost first, so those before the window are the ones that cover
            // it.
            for (const CWindowRecord* sibling : parent.children) {
                if (sibling == at)
                    break;
                if (!(sibling->style & WS_VISIBLE) || (sibling->exStyle & WS_EX_TRANSPARENT))
                    continue;
                RECT covered = sibling->rect;
                OffsetRect(&covered, parent.inset.left, parent.inset.top);
                place.visible.Subtract(covered);
            }
        }
        at = &parent;
    }
    place.layer = at->layer;
    return place;
}

// The caller holds the process lock, and part is in window coordinates. For a window that is
// hidden or has redraw switched off the call leaves no trace, neither there nor in its children.
void InvalidateLocked(CWindowRecord& window, const CRegion& part, bool erase, bool frame, EBelow below) {
    if (!window.redraw || !(window.style & WS_VISIBLE))
        return;
    CRegion inside = part;
    inside.Intersect(RECT{0, 0, window.GetWidth(), window.GetHeight()});
    if (inside.IsEmpty())
        return;
    window.invalid.Add(inside);
    // Both flags add up over several calls until BeginPaint takes them.
    window.erase |= erase;
    window.frameInvalid |= frame;
    if (!window.listed) {
        window.listed = true;
        window.thread->queue->invalid.push_back(&window);
    }
    WakeQueue(*window.thread, QS_PAINT);
    // All reaches every child. SamePixels leaves out children with a layer of their own, whose
    // pixels the parent's painting does not touch. None goes on only into transparent children
    // without a layer.
    for (CWindowRecord* child : window.children) {
        // What lets its parent shine through is painted over with it.
        if ((below == EBelow::None && !(child->exStyle & WS_EX_TRANSPARENT)) || (below != EBelow::All && child->layer))
            continue;
        const int dx = child->rect.left + window.inset.left, dy = child->rect.top + window.inset.top;
        CRegion lower = inside;
        lower.Offset(-dx, -dy);
        InvalidateLocked(*child, lower, erase, true, below);
    }
}

// The queue lists windows by bare pointer, so a window has to leave the list before its record
// goes.
void ForgetPainting(CWindowRecord& window) {
    window.invalid.Clear();
    window.taken.Clear();
    if (window.listed)
        Unlist(window);
}

// Parents before children, and of children the topmost first.
CWindowRecord* FindWindowToPaint(CThreadRecord& thread, HWND filter) {
    CWindowRecord* found = nullptr;
    for (CWindowRecord* candidate : thread.queue->invalid) {
        if (!MayPaint(*candidate))
            continue;
        if (filter) {
            const CWindowRecord* at = candidate;
            while (at && at->handle != filter)
                at = at->parent;
            if (!at)
                continue;
        }
        found = candidate;
        break;
    }
    if (!found)
        return nullptr;
    // No further check for redraw or the lock is needed here: MayPaint has walked this same chain
    // for the window found.
    for (CWindowRecord* at = found->parent; at; at = at->parent)
        if (at->listed && at->thread.get() == &thread && at->handle != filter)
            found = at;
    if (found->parent)
        for (CWindowRecord* sibling : found->parent->children)
            if (sibling->listed && sibling->thread.get() == &thread && MayPaint(*sibling))
                return sibling;
    return found;
}

// Adds to what was taken before, so a part not painted yet is not lost. Once unlisted, the window
// is listed again by the next invalidation.
void TakeInvalidPart(CWindowRecord& window) {
    window.taken.Add(window.invalid);
    window.invalid.Clear();
    Unlist(window);
}

// Sends WM_PAINT for what is invalid now. What becomes invalid meanwhile stays so.
void PaintNow(CWindowRecord& window) {
    const HWND handle = window.handle;
    {
        const CProcessLock lock = LockProcess();
        if (window.taken.IsEmpty())
            TakeInvalidPart(window);
        // Tells BeginPaint that its part is taken already; otherwise it would also take what
        // became invalid since.
        window.inPaint = true;
    }
    CallWindow(window, WM_PAINT, 0, 0);
    if (!IsWindow(handle))
        return;
    const CProcessLock lock = LockProcess();
    window.inPaint = false;
    if (!window.taken.IsEmpty()) {
        // Nobody has painted it.
        const CRegion rest = std::exchange(window.taken, CRegion());
        // Passing no erase or frame loses nothing: flags that were set are still there, as
        // BeginPaint has not cleared them.
        InvalidateLocked(window, rest, false, false, EBelow::None);
    }
}

// Must be called without the process lock, since it sends WM_NCPAINT and WM_ERASEBKGND itself. The
// frame is painted first, then the context is made, then the background is erased through it.
HDC BeginPaint(HWND handle, PAINTSTRUCT* paint) {
    *paint = {};
    const auto window = FindWindowRecord(handle);
    if (!window)
        return nullptr;
    CRegion part;
    bool erase, frame;
    {
        const CProcessLock lock = LockProcess();
        if (!window->inPaint)
            TakeInvalidPart(*window);
        // Emptying taken is what tells PaintNow that the window has painted.
        part = std::exchange(window->taken, CRegion());
        erase = std::exchange(window->erase, false);
        frame = std::exchange(window->frameInvalid, false);
    }
    if (frame)
        CallWindow(*window, WM_NCPAINT, 1, 0);
    paint->hdc = CreateWindowContext(*window, true, &part);
    // The part may reach into the frame, but rcPaint is in client coordinates. With an inset of 4
    // and 30, a part of {0, 0, 104, 130} is cut to {4, 30, 104, 130} and becomes {0, 0, 100, 100}.
    RECT bounds = part.GetBounds();
    const RECT client = window->GetClient();
    IntersectRect(&bounds, &bounds, &client);
    paint->rcPaint = part.IsEmpty() ? RECT{} : ToClient(*window, bounds);
    // An answer of 0 means that nobody has erased the background, and fErase leaves that to the
    // painter.
    if (erase && !part.IsEmpty())
        paint->fErase = !CallWindow(*window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
    return paint->hdc;
}

// Only the context is left to give back; BeginPaint has already removed the invalid part.
BOOL EndPaint(HWND, const PAINTSTRUCT* paint) {
    DeleteSurfaceDC(paint->hdc);
    return TRUE;
}

HDC GetDC(HWND handle) {
    if (!handle || handle == GetDesktopWindow())
        return CreateScreenDC();
    const auto window = FindWindowRecord(handle);
    if (!window)
        return nullptr;
    if (!(window->windowClass->info.style & CS_OWNDC) || window->IsTopLevel())
        return CreateWindowContext(*window, true, nullptr);
    // A view keeps one context for its whole life, which OpenGL may hold on to.
    if (!window->ownContext) {
        const std::shared_ptr<CLayer> layer = GetOpenGlLayer(handle);
        // The clip is far larger than the view, so the lasting context need not be made anew when
        // the view grows.
        window->ownContext = CreateSurfaceDC(layer, {0, 0}, CRegion(RECT{0, 0, 0x7FFF, 0x7FFF}), handle);
    }
    NoteTouched(window->clientLayer);
    return window->ownContext;
}

HDC GetWindowDC(HWND handle) {
    const auto window = FindWindowRecord(handle);
    return window ? CreateWindowContext(*window, false, nullptr) : GetDC(handle);
}

HDC GetDCEx(HWND window, HRGN, DWORD flags) {
    return flags & DCX_WINDOW ? GetWindowDC(window) : GetDC(window);
}

// The window's lasting context survives, because the next GetDC hands out the same one. Other
// contexts are told apart by whether a window belongs to them.
int ReleaseDC(HWND handle, HDC dc) {
    const auto window = FindWindowRecord(handle);
    if (window && dc && dc == window->ownContext)
        return 1;
    if (GetWindowFromDC(dc))
        DeleteSurfaceDC(dc);
    else
        DeleteDC(dc);
    return 1;
}

HWND WindowFromDC(HDC dc) {
    return GetWindowFromDC(dc);
}

// Takes rect and region in client coordinates; without either the whole client area is meant, or
// the whole window with RDW_FRAME. Of a region only the bounding box counts, and it goes before
// rect.
BOOL RedrawWindow(HWND handle, const RECT* rect, HRGN region, UINT flags) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    {
        const CProcessLock lock = LockProcess();
        const RECT client = window->GetClient();
        CRegion part(flags & RDW_FRAME ? RECT{0, 0, window->GetWidth(), window->GetHeight()} : client);
        RECT wanted;
        if (region)
            GetRgnBox(region, &wanted);
        else if (rect)
            wanted = *rect;
        if (rect || region) {
            OffsetRect(&wanted, client.left, client.top);
            part = CRegion(wanted);
            part.Intersect(client);
        }
        if (flags & RDW_INVALIDATE) {
            // A parent with WS_CLIPCHILDREN does not draw over its children, so they need no
            // painting after it unless RDW_ALLCHILDREN asks for it.
            const EBelow below = flags & RDW_ALLCHILDREN                                      ? EBelow::All
                                 : (flags & RDW_NOCHILDREN) || (window->style & WS_CLIPCHILDREN) ? EBelow::None
                                                                                              : EBelow::SamePixels;
            InvalidateLocked(*window, part, (flags & RDW_ERASE) != 0, (flags & RDW_FRAME) != 0, below);
        } else if (flags & RDW_VALIDATE) {
            window->invalid.Subtract(part);
            window->taken.Subtract(part);  // a view that draws without BeginPaint says so inside its WM_PAINT
            if (flags & RDW_NOERASE)
                window->erase = false;
            if (window->invalid.IsEmpty() && window->listed)
                Unlist(*window);
        }
    }
    // Comes after the lock is released, because updating sends WM_PAINT.
    if (flags & (RDW_UPDATENOW | RDW_ERASENOW))
        UpdateWindow(handle);
    return TRUE;
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase) {
    return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL InvalidateRgn(HWND window, HRGN region, BOOL erase) {
    return RedrawWindow(window, nullptr, region, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL ValidateRect(HWND window, const RECT* rect) {
    return RedrawWindow(window, rect, nullptr, RDW_VALIDATE | RDW_NOCHILDREN);
}

// Counts the taken part too, so the question has the right answer inside WM_PAINT before
// BeginPaint. A part that lies only in the frame answers FALSE.
BOOL GetUpdateRect(HWND handle, RECT* rect, BOOL) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    const CProcessLock lock = LockProcess();
    CRegion part = window->invalid;
    part.Add(window->taken);
    part.Intersect(window->GetClient());
    if (rect)
        *rect = part.IsEmpty() ? RECT{} : ToClient(*window, part.GetBounds());
    return !part.IsEmpty();
}

// Paints the window and what lies below it, without waiting for the queue.
BOOL UpdateWindow(HWND handle) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return FALSE;
    if (!IsOfThisThread(*window)) {
        RunOnThread(window->thread, [&] { UpdateWindow(handle); });
        return TRUE;
    }
    // Searches anew each round, as a WM_PAINT may destroy windows or make others invalid. The
    // shared pointer keeps the record alive while it is painted without the lock.
    for (;;) {
        std::shared_ptr<CWindowRecord> next;
        {
            const CProcessLock lock = LockProcess();
            if (CWindowRecord* const found = FindWindowToPaint(GetThisThread(), handle))
                next = FindWindowRecord(found->handle);
        }
        if (!next)
            break;
        PaintNow(*next);
    }
    PublishDrawings();
    return TRUE;
}

// Null ends the lock, and then everything in the window that was held back is painted again, frame
// and children included.
BOOL LockWindowUpdate(HWND window) {
    const HWND before = lockedWindow.exchange(window);
    if (before && !window)
        RedrawWindow(before, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
    return TRUE;
}

// Works as a switch: the same rectangle a second time takes the mark away. The pixels in the layer
// stay untouched; marks are kept at the top-level window, counted from its corner, so they move
// along with it.
void InvertWindowRect(HWND handle, const RECT& rect) {
    const auto window = FindWindowRecord(handle);
    if (!window)
        return;
    HWND top;
    {
        const CProcessLock lock = LockProcess();
        CWindowRecord& topLevel = *GetTopLevel(window.get());
        const POINT client = GetClientOrigin(*window);
        RECT mark = rect;
        OffsetRect(&mark, client.x - topLevel.rect.left, client.y - topLevel.rect.top);
        auto& marks = topLevel.inverted;
        const auto known = std::find_if(marks.begin(), marks.end(), [&](const RECT& m) { return EqualRect(&m, &mark); });
        if (known == marks.end())
            marks.push_back(mark);
        else
            marks.erase(known);
        top = topLevel.handle;
    }
    DisplayPictureChanged(top);
}
