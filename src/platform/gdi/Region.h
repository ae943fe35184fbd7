// An area of whole pixels: what is invalid, what is visible, where a drawing may go.
#pragma once

#include <cairo.h>

#include <utility>
#include <vector>

#include "platform/kernel/Types.h"

// Owns one cairo region and gives it the manners of a value: copies are independent, and the
// pointer is not null even after a move. Rectangles come in and go out with their right and bottom
// edge outside, while cairo counts a corner and a size; ToCairo translates between the two.
class CRegion {
public:
    CRegion() : m_region(cairo_region_create()) {}
    explicit CRegion(const RECT& rect) : CRegion() { Add(rect); }
    CRegion(const CRegion& other) : m_region(cairo_region_copy(other.m_region)) {}
    // The source is left with a new empty region, so it can still be used and destroyed.
    CRegion(CRegion&& other) noexcept : CRegion() { std::swap(m_region, other.m_region); }
    // The argument is already a copy or a moved value. After the swap it carries the old region
    // away, which also makes assignment to itself harmless.
    CRegion& operator=(CRegion other) noexcept {
        std::swap(m_region, other.m_region);
        return *this;
    }
    ~CRegion() { cairo_region_destroy(m_region); }

    bool IsEmpty() const { return cairo_region_is_empty(m_region); }
    void Clear() { *this = CRegion(); }
    void Add(const RECT& rect) {
        if (rect.right > rect.left && rect.bottom > rect.top) {
            const cairo_rectangle_int_t r = ToCairo(rect);
            cairo_region_union_rectangle(m_region, &r);
        }
    }
    void Add(const CRegion& other) { cairo_region_union(m_region, other.m_region); }
    void Subtract(const RECT& rect) {
        if (rect.right > rect.left && rect.bottom > rect.top) {
            const cairo_rectangle_int_t r = ToCairo(rect);
            cairo_region_subtract_rectangle(m_region, &r);
        }
    }
    void Subtract(const CRegion& other) { cairo_region_subtract(m_region, other.m_region); }
    // No test for an empty rectangle as in Add: here it has an effect, since nothing is left of
    // the region.
    void Intersect(const RECT& rect) {
        const cairo_rectangle_int_t r = ToCairo(rect);
        cairo_region_intersect_rectangle(m_region, &r);
    }
    void Intersect(const CRegion& other) { cairo_region_intersect(m_region, other.m_region); }
    void Offset(int dx, int dy) { cairo_region_translate(m_region, dx, dy); }

    bool Contains(int x, int y) const { return cairo_region_contains_point(m_region, x, y); }
    // A partial overlap is enough.
    bool Touches(const RECT& rect) const {
        const cairo_rectangle_int_t r = ToCairo(rect);
        return cairo_region_contains_rectangle(m_region, &r) != CAIRO_REGION_OVERLAP_OUT;
    }
    bool operator==(const CRegion& other) const { return cairo_region_equal(m_region, other.m_region); }
    RECT GetBounds() const {
        cairo_rectangle_int_t r;
        cairo_region_get_extents(m_region, &r);
        return {r.x, r.y, r.x + r.width, r.y + r.height};
    }
    size_t GetRectCount() const { return static_cast<size_t>(cairo_region_num_rectangles(m_region)); }
    // The rectangles do not overlap. Code that inverts pixels one rectangle after the other
    // depends on this, as a pixel met twice would change back.
    std::vector<RECT> GetRects() const {
        std::vector<RECT> rects(cairo_region_num_rectangles(m_region));
        for (size_t i = 0; i < rects.size(); ++i) {
            cairo_rectangle_int_t r;
            cairo_region_get_rectangle(m_region, static_cast<int>(i), &r);
            rects[i] = {r.x, r.y, r.x + r.width, r.y + r.height};
        }
        return rects;
    }

private:
    // A reversed rectangle gets size 0 instead of a negative one: 10, 5, 30, 25 becomes 20 x 20 at
    // 10, 5, but 30, 5, 10, 25 has width 0.
    static cairo_rectangle_int_t ToCairo(const RECT& rect) {
        return {rect.left, rect.top, rect.right > rect.left ? rect.right - rect.left : 0,
                rect.bottom > rect.top ? rect.bottom - rect.top : 0};
    }

    cairo_region_t* m_region;
};
