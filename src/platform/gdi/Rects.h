// Arithmetic with rectangles. An empty rectangle has no width or no height; it adds nothing to a union.
#pragma once

#include <algorithm>

#include "platform/kernel/Types.h"

inline BOOL SetRect(RECT* rect, int left, int top, int right, int bottom) {
    *rect = {left, top, right, bottom};
    return TRUE;
}
inline BOOL SetRectEmpty(RECT* rect) {
    *rect = {};
    return TRUE;
}
inline BOOL CopyRect(RECT* to, const RECT* from) {
    *to = *from;
    return TRUE;
}
inline BOOL IsRectEmpty(const RECT* rect) {
    return rect->right <= rect->left || rect->bottom <= rect->top;
}
inline BOOL EqualRect(const RECT* a, const RECT* b) {
    return a->left == b->left && a->top == b->top && a->right == b->right && a->bottom == b->bottom;
}
// The right and the bottom edge are outside.
inline BOOL PtInRect(const RECT* rect, POINT point) {
    return point.x >= rect->left && point.x < rect->right && point.y >= rect->top && point.y < rect->bottom;
}
inline BOOL InflateRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left - dx, rect->top - dy, rect->right + dx, rect->bottom + dy};
    return TRUE;
}
inline BOOL OffsetRect(RECT* rect, int dx, int dy) {
    *rect = {rect->left + dx, rect->top + dy, rect->right + dx, rect->bottom + dy};
    return TRUE;
}
// False, and an empty rectangle, when the two have nothing in common.
inline BOOL IntersectRect(RECT* out, const RECT* a, const RECT* b) {
    const RECT common = {std::max(a->left, b->left), std::max(a->top, b->top), std::min(a->right, b->right),
                         std::min(a->bottom, b->bottom)};
    *out = IsRectEmpty(&common) ? RECT{} : common;
    return !IsRectEmpty(&common);
}
inline BOOL UnionRect(RECT* out, const RECT* a, const RECT* b) {
    if (IsRectEmpty(a) || IsRectEmpty(b)) {
        *out = IsRectEmpty(a) ? (IsRectEmpty(b) ? RECT{} : *b) : *a;
    } else {
        *out = {std::min(a->left, b->left), std::min(a->top, b->top), std::max(a->right, b->right),
                std::max(a->bottom, b->bottom)};
    }
    return !IsRectEmpty(out);
}
