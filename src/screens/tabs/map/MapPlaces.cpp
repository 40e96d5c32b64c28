/*
 * Expresses a place through known points near it, as indices into the given list with weights that
 * add up to 1 apart from rounding. A triangle around the place is tried first, and the nearest
 * line between two points steps in when there is none.
 */
#include "screens/tabs/map/MapPlaces.h"

#include "engine/object/Describe.h"

#include <algorithm>
#include <limits>
#include <numeric>

COMPONENT(MapReferenceLocation);

using Shares = std::vector<MapPlaces::Share>;
using Points = std::vector<Vector2>;

static constexpr float endless = std::numeric_limits<float>::infinity();

static float Cross(Vector2 a, Vector2 b)
{
    return a.x * b.y - a.y * b.x;
}

/// Its edges belong to it. Nothing lies in one without an area.
static bool IsInTriangle(Vector2 place, Vector2 a, Vector2 b, Vector2 c)
{
    float sides[] = {Cross(a - place, b - place), Cross(b - place, c - place), Cross(c - place, a - place)};
    // The three signs agree inside the triangle whichever way its corners turn, and a zero means
    // the place is on the line of an edge.
    auto [lowest, highest] = std::minmax_element(std::begin(sides), std::end(sides));
    return (*lowest >= 0 || *highest <= 0) && Cross(b - a, c - a) != 0;
}

static Shares InTriangle(Vector2 place, const Points& points, const std::vector<size_t>& corners)
{
    Vector2 a = points[corners[0]], b = points[corners[1]], c = points[corners[2]];
    float area = Cross(b - a, c - a);
    // With corners (0,0), (4,0), (0,4) and place (1,1) the area term is 16, so the second and
    // third get 4/16 = 0.25 each and the first 0.5. IsInTriangle has already refused a zero area.
    float second = Cross(place - a, c - a) / area, third = Cross(b - a, place - a) / area;
    return {{corners[0], 1 - second - third}, {corners[1], second}, {corners[2], third}};
}

/// The one whose corners are nearest altogether.
static Shares FindTriangle(Vector2 place, const Points& points)
{
    auto distance = [&](size_t point) { return glm::distance(points[point], place); };
    std::vector<size_t> near(points.size());
    std::iota(near.begin(), near.end(), 0);
    std::stable_sort(near.begin(), near.end(), [&](size_t a, size_t b) { return distance(a) < distance(b); });

    std::vector<size_t> best;
    float bestSum = endless;
    // The farthest corner is i, with j and k nearer, so each trio comes up once. Fewer than three
    // points leave the result empty.
    for (size_t i = 2; i < near.size(); ++i) {
        if (bestSum <= distance(near[0]) + distance(near[1]) + distance(near[i]))
            break; // those to come are farther away
        for (size_t j = 1; j < i; ++j)
            for (size_t k = 0; k < j; ++k) {
                float sum = distance(near[j]) + distance(near[k]) + distance(near[i]);
                if (sum < bestSum && IsInTriangle(place, points[near[j]], points[near[k]], points[near[i]])) {
                    best = {near[j], near[k], near[i]};
                    bestSum = sum;
                }
            }
    }
    return best.empty() ? Shares() : InTriangle(place, points, best);
}

static Shares FindLine(Vector2 place, const Points& points)
{
    Shares best;
    float bestDistance = endless;
    for (size_t i = 1; i < points.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            Vector2 a = points[i], way = points[j] - a;
            float length = glm::dot(way, way);
            // From (0,0) to (10,0) the place (4,3) gives 0.4, so the weights are 0.6 and 0.4;
            // beyond an end the clamp gives that end everything. Two points on one spot have
            // length 0 and must not be divided by.
            float along = length > 0 ? std::clamp(glm::dot(place - a, way) / length, 0.0f, 1.0f) : 0;
            float distance = glm::distance(place, a + way * along);
            if (distance < bestDistance) {
                best = {{i, 1 - along}, {j, along}};
                bestDistance = distance;
            }
        }
    return best;
}

Shares MapPlaces::Around(Vector2 place, const Points& points)
{
    // One point makes no pair, so FindLine would find nothing. An empty list passes through both
    // searches and stays empty.
    if (points.size() == 1)
        return {{0, 1}};
    Shares triangle = FindTriangle(place, points);
    return triangle.empty() ? FindLine(place, points) : triangle;
}
