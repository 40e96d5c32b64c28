/*
 * Measures one path of two straight legs that bends 4 away from the line between its ends.
 */
#include "movement/navigation/NavMeshUtils.h"

#include <gtest/gtest.h>

TEST(NavMeshUtilsTest, HowFarAPathStrays)
{
    NavigationPath path;
    path.corners = {{0, 0, 0}, {3, 0, 4}, {10, 0, 0}};
    EXPECT_FLOAT_EQ(NavMeshUtils::GetMaxPathDeviation(path, {0, 0, 0}, {10, 0, 0}), 4);
    // With start and end the same there is no line to stray from.
    EXPECT_EQ(NavMeshUtils::GetMaxPathDeviation(path, {1, 0, 0}, {1, 0, 0}), 0);
    EXPECT_FLOAT_EQ(NavMeshUtils::GetMaxPathDistance(path, {0, 0, 0}), 10);
    EXPECT_EQ(NavMeshUtils::GetMaxPathDistance(NavigationPath(), {0, 0, 0}), 0);
    EXPECT_FLOAT_EQ(NavMeshUtils::GetPathLength(path.corners), 5 + std::hypot(7.0f, 4.0f));
}
