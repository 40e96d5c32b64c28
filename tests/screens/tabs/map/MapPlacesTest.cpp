/*
 * Checks how MapPlaces::Around turns a place on the land into weighted known points, from which a
 * place on the map follows. OnMap applies the weights to the same points as the map shows them,
 * and the table compares the result with the expected place.
 */
#include "screens/tabs/map/MapPlaces.h"

#include <gtest/gtest.h>

using Points = std::vector<Vector2>;

/// Where something is on a map that is drawn twice as wide as the land, and shifted.
static Vector2 OnMap(Vector2 place, const Points& points)
{
    // The shift of 100 is multiplied by each weight too, so the result is right only if the
    // weights add up to 1. For {3, 6} in the square that gives 3 * 2 + 100 = 106, and 6.
    Vector2 found{0};
    for (auto [point, weight] : MapPlaces::Around(place, points))
        found += weight * (points[point] * Vector2(2, 1) + Vector2(100, 0));
    return found;
}

TEST(MapPlacesTest, PlacesLieBetweenTheNearestPointsThatAreKnown)
{
    const Points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    struct Case {
        const char* what;
        Vector2 place;
        Points points;
        Vector2 onMap;
    };
    // Outside the points the nearest spot on their border counts: {4, 14} is taken as {4, 10},
    // which lies at {108, 10} on the map. Points on one line or in one place span no area and must
    // still give finite weights.
    for (const Case& each : std::initializer_list<Case>{
             {"inside", {3, 6}, square, {106, 6}},
             {"as far from one as from another", {5, 2}, square, {110, 2}},
             {"on a corner", {10, 10}, square, {120, 10}},
             {"outside, beside an edge", {4, 14}, square, {108, 10}},
             {"outside, beyond a corner", {-3, -3}, square, {100, 0}},
             {"on a line of three", {4, 0}, {{0, 0}, {5, 0}, {10, 0}}, {108, 0}},
             {"between two", {5, 9}, {{0, 0}, {10, 0}}, {110, 0}},
             {"two in one place", {5, 9}, {{1, 1}, {1, 1}}, {102, 1}},
             {"near the only one", {5, 9}, {{1, 1}}, {102, 1}},
         }) {
        Vector2 found = OnMap(each.place, each.points);
        EXPECT_NEAR(found.x, each.onMap.x, 1e-3f) << each.what;
        EXPECT_NEAR(found.y, each.onMap.y, 1e-3f) << each.what;
    }
    EXPECT_TRUE(MapPlaces::Around({1, 1}, {}).empty());
}
