/*
 * Cuts a hole into a region and checks that the remaining ring shares nothing with the hole's
 * inside.
 */
#include "platform/gdi/Region.h"

#include <gtest/gtest.h>

TEST(Region, KeepsOnlyWhatIsLeftAfterSubtracting) {
    CRegion region({0, 0, 100, 100});
    region.Subtract(RECT{10, 10, 90, 90});
    EXPECT_TRUE(region.Contains(5, 50));
    EXPECT_FALSE(region.Contains(50, 50));
    region.Intersect(RECT{20, 20, 80, 80});
    EXPECT_TRUE(region.IsEmpty());
}
