/*
 * Maps places along one axis of an outline from units to pixels, so that straight edges fall on
 * whole pixels. The constructor sorts the edges, drops near duplicates, gives strokes one width,
 * rounds the rest and stores the results in m_places. The call operator reads that map and moves
 * other places along with their neighbours.
 */
#include "GridFit.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

constexpr double kThinnest = 1.2, kThickest = 2.6;  // strokes, in units

}  // namespace

CGridFit::CGridFit(std::vector<CEdge> edges, double origin, double unit, double line)
    : m_origin(origin), m_unit(unit) {
    constexpr double kSame = 0.2;
    std::sort(edges.begin(), edges.end(), [](const CEdge& a, const CEdge& b) { return a.place < b.place; });
    edges.erase(std::unique(edges.begin(), edges.end(),
                            [](const CEdge& a, const CEdge& b) {
                                return b.place - a.place < kSame && a.begins == b.begins;
                            }),
                edges.end());
    // Strokes first
    std::vector<bool> isDone(edges.size());
    for (size_t i = 0; i + 1 < edges.size(); ++i) {
        const double width = edges[i + 1].place - edges[i].place;
        if (!edges[i].begins || edges[i + 1].begins || width < kThinnest || width > kThickest)
            continue;
        const double low = std::round(origin + edges[i].place * unit + (width * unit - line) / 2);
        m_places[edges[i].place] = low;
        m_places[edges[i + 1].place] = low + line;
        isDone[i] = isDone[i + 1] = true;
    }
    for (size_t i = 0; i < edges.size(); ++i)
        if (!isDone[i])
            m_places.emplace(edges[i].place, std::round(origin + edges[i].place * unit));
    double last = -1e9;
    // Rounding could put an edge before its predecessor, which would fold the outline over.
    for (auto& [place, pixels] : m_places)
        last = pixels = std::max(pixels, last);
}

double CGridFit::operator()(double place) const {
    const double pixels = m_origin + place * m_unit;
    if (m_places.empty())
        return pixels;
    // Beyond the outermost edges a place shifts as far as the nearest edge did.
    const auto above = m_places.lower_bound(place);
    if (above == m_places.begin())
        return pixels + above->second - (m_origin + above->first * m_unit);
    const auto below = std::prev(above);
    if (above == m_places.end())
        return pixels + below->second - (m_origin + below->first * m_unit);
    const double part = (place - below->first) / (above->first - below->first);
    return below->second + part * (above->second - below->second);
}
