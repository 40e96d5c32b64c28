/*
 * Checks that outlines are cut into triangles, given as indices into the outline, and that what
 * can't be cut gives none.
 */
#include "engine/math/Triangulator.h"

#include "engine/math/Triangle.h"

#include <gtest/gtest.h>

TEST(Triangulator, CutsWhatRunsClockwise)
{
    struct Case {
        std::vector<Vector3> outline;
        std::vector<int> triangles;
        // The direction one looks in, which decides what counts as clockwise.
        Vector3 forward = Math::forward;
    };
    // A single triangle comes back as it is; four corners give two triangles, 0 3 1 and 1 3 2.
    const Case cases[] = {
        {{{0, 0, 0}, {0, 1, 0}}, {}},
        {{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, {0, 1, 2}}, // whatever its order
        {{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}, {0, 3, 1, 1, 3, 2}},
        {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, {}},                             // anticlockwise ...
        {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, {0, 3, 1, 1, 3, 2}, {0, 0, -1}}, // ... from behind not
        {{{0, 0, 0}, {1, 1, 0}, {0, 1, 0}, {1, 0, 0}, {2, 5, 0}, {3, 0, 0}}, {}},       // crosses itself
    };
    for (const Case& each : cases)
        EXPECT_EQ(Triangulator::TriangulateConcavePolygon(each.outline, each.forward), each.triangles);
}

TEST(Triangulator, DentsStayOpen)
{
    // A comb with three teeth, on a slope.
    std::vector<Vector3> comb;
    // z equals y, a slope of 45 degrees, so every area is √2 times the flat one.
    for (Vector2 p : {Vector2(0, 0),
                      {0, 5},
                      {1, 5},
                      {1, 1},
                      {2, 1},
                      {2, 5},
                      {3, 5},
                      {3, 1},
                      {4, 1},
                      {4, 5},
                      {5, 5},
                      {5, 0}})
        comb.push_back({p.x, p.y, p.y});
    std::vector<int> triangles = Triangulator::TriangulateConcavePolygon(comb);
    // Twelve corners make 12 - 2 = 10 triangles of three indices.
    ASSERT_EQ(triangles.size(), 30u);
    float area = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        Vector3 a = comb[triangles[i]], b = comb[triangles[i + 1]], c = comb[triangles[i + 2]];
        area += glm::length(glm::cross(b - a, c - a)) / 2;
        // The point lies in the middle of the first gap, which no triangle may cover.
        EXPECT_FALSE((Triangle{a, b, c}.IsPointInTriangle({1.5f, 3, 3})));
    }
    // Flat, the comb is a bar of 5 × 1 and three teeth of 1 × 4: 17.
    EXPECT_NEAR(area, 17 * std::sqrt(2.f), 0.001f);
}
