// Moves the straight edges of an outline to whole pixels, and everything between them along, so that thin
// strokes keep one width and curves stay smooth.
#pragma once

#include <map>
#include <vector>

struct CEdge {
    double place;  // units
    bool begins;   // a shape; else it ends here
};

class CGridFit {
public:
    // origin: pixels of unit 0; unit: pixels; line: width of strokes in pixels, whole.
    CGridFit(std::vector<CEdge> edges, double origin, double unit, double line);
    double operator()(double place) const;

private:
    const double m_origin, m_unit;
    std::map<double, double> m_places;  // units to pixels
};
