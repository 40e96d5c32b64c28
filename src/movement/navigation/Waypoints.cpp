/*
 * Finds the nearest waypoint in one pass, by the caller's measure of distance or the straight one.
 */
#include "movement/navigation/Waypoints.h"

#include <limits>

int ClosestWaypoint(const Waypoints& waypoints, Vector3 position, const DistanceFunction& distFunc)
{
    int closest = -1;
    float least = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < waypoints.size(); ++i) {
        if (!waypoints[i])
            continue;
        Vector3 waypoint = waypoints[i]->transform().position();
        float distance = distFunc ? distFunc(position, waypoint) : glm::distance(position, waypoint);
        // The first waypoint that is set is taken whatever its distance, so even if all are
        // infinitely far an index comes back. On a tie the earlier one stays.
        if (closest < 0 || distance < least) {
            closest = int(i);
            least = distance;
        }
    }
    return closest;
}
