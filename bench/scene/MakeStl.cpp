// Writes a binary STL file with about so many triangles: a ball with bumps, whose seam is open by a rounding error, as
// in many files that programs write.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <vector>

// Lays a grid of points over the ball, then writes title, triangle count and one record of 50
// bytes for each triangle. Exit code 2 means missing arguments, 1 a file that could not be opened
// or closed.
int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "usage: %s TRIANGLES FILE.stl\n", arguments[0]);
        return 2;
    }
    // The grid gives rows * columns * 2 = 4 * rows * rows triangles, so 40000 asks for 100 rows
    // and 200 columns. Text that is no number counts as 0 and gives 2 rows.
    const int rows = std::max(2, int(std::sqrt(std::atof(arguments[1]) / 4))), columns = rows * 2;
    std::vector<float> points;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const double a = M_PI * row / rows, b = 2 * M_PI * column / columns;
            const double radius = 50 + 2 * std::sin(8 * a) * std::cos(8 * b);
            points.push_back(float(radius * std::sin(a) * std::cos(b)));
            points.push_back(float(radius * std::sin(a) * std::sin(b)));
            points.push_back(float(radius * std::cos(a)));
        }
    std::FILE* file = std::fopen(arguments[2], "wb");
    if (!file)
        return 1;
    const char title[80] = "a ball with bumps";
    const uint32_t triangles = uint32_t(rows) * uint32_t(columns) * 2;
    std::fwrite(title, 1, sizeof title, file);
    std::fwrite(&triangles, 4, 1, file);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const int a = row * (columns + 1) + column, b = a + columns + 1;
            const int halves[2][3] = {{a, b, b + 1}, {a, b + 1, a + 1}};
            for (const auto& corners : halves) {
                // A record is 12 bytes of normal, left zero, then 36 of corners and 2 more zero
                // bytes.
                char record[50] = {};
                for (int corner = 0; corner < 3; ++corner)
                    std::memcpy(record + 12 + corner * 12, &points[size_t(corners[corner]) * 3], 12);
                std::fwrite(record, 1, sizeof record, file);
            }
        }
    // Closing writes out what is still buffered, so a full disk may show only here.
    return std::fclose(file) == 0 ? 0 : 1;
}
