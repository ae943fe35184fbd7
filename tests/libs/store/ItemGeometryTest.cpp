/*
 * Adds shells, polylines and grids to an item and reads their geometry back as points and runs. A
 * run is a count followed by that many point indices; input that does not fit this form must yield
 * an invalid item.
 */
#include "libs/store/ItemGeometry.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

namespace {
struct Geometry : ::testing::Test {
    ~Geometry() override { item.Delete(); }
    const CStoreItem item = CStoreItem("/").AddChild("doc#1");
    const std::vector<CVector3> square{{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}};
    std::vector<CVector3> points;
    std::vector<int> runs;
};
}  // namespace

TEST_F(Geometry, ShellsComeBackAsTriangles) {
    const CStoreItem shell = AddShell(item, square, {4, 0, 1, 2, 3});
    ASSERT_TRUE(GetEntityGeometry(shell, &points, &runs));
    EXPECT_EQ(points, square);
    // The four-cornered face is split as a fan from its first corner: 0 1 2 3 becomes 0 1 2 and 0
    // 2 3.
    EXPECT_EQ(runs, (std::vector<int>{3, 0, 1, 2, 3, 0, 2, 3}));
    EXPECT_EQ(GetEntities(item), std::vector<CStoreItem>{shell});
    // In order: nothing at all, a run cut short, an index past the four points, a negative index,
    // a face of two corners, and a count so large that adding it to a position would overflow.
    for (const std::vector<int>& wrong :
         {std::vector<int>{}, {3, 0, 1}, {3, 0, 1, 4}, {3, 0, 1, -1}, {2, 0, 1}, {INT_MAX, 0}})
        EXPECT_FALSE(AddShell(item, square, wrong).IsValid());
    EXPECT_FALSE(AddShell(item, {{0, 0, NAN}, {1, 0, 0}, {0, 1, 0}}, {3, 0, 1, 2}).IsValid());
}

TEST_F(Geometry, LinesAndGridsHaveTheirPoints) {
    ASSERT_TRUE(GetEntityGeometry(AddPolyline(item, square), &points, &runs));
    EXPECT_EQ(points, square);
    // Four points give three segments, each a run of two.
    EXPECT_EQ(runs, (std::vector<int>{2, 0, 1, 2, 1, 2, 2, 2, 3}));
    EXPECT_FALSE(AddPolyline(item, {{1, 2, 3}}).IsValid());
    // The first row is the upper one.
    const CStoreItem grid = AddGrid(item, {{0, 1, 0}, {1, 1, 0}, {0, 0, 0}, {1, 0, 0}}, 2, 2);
    const CMeshPointer mesh = grid.GetMesh();
    ASSERT_TRUE(mesh);
    // With the upper row first, the grid faces towards positive z.
    EXPECT_GT(mesh->vertices[0].normal[2], 32000);
    // Two values belong to each vertex: index 1 is the second one of the upper left point, index 6
    // the first one of the lower right point.
    EXPECT_EQ(mesh->textureCoordinates[1], 1);
    EXPECT_EQ(mesh->textureCoordinates[6], 1);
    // Four points cannot fill 3 by 2 places.
    EXPECT_FALSE(AddGrid(item, square, 3, 2).IsValid());
}
