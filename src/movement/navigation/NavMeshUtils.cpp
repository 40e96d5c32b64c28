/*
 * Measures a path by its corners: its length, how far it strays from a straight line, and how far
 * it gets from a point.
 */
#include "movement/navigation/NavMeshUtils.h"

#include <algorithm>

float NavMeshUtils::GetPathLength(std::span<const Vector3> corners)
{
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i)
        length += glm::distance(corners[i - 1], corners[i]);
    return length;
}

float NavMeshUtils::GetMaxPathDeviation(const NavigationPath& path, Vector3 startPos, Vector3 endPos)
{
    // With a direction of length 1, the cross product's length is the distance from the line:
    // towards (1, 0, 0), a corner offset by (3, 4, 0) strays 4.
    Vector3 direction = Math::Normalize(endPos - startPos);
    float farthest = 0;
    for (Vector3 corner : path.corners)
        farthest = std::max(farthest, glm::length(glm::cross(direction, corner - startPos)));
    return farthest;
}

float NavMeshUtils::GetMaxPathDistance(std::span<const Vector3> corners, Vector3 point)
{
    float farthest = 0;
    for (Vector3 corner : corners)
        farthest = std::max(farthest, glm::distance(corner, point));
    return farthest;
}

float NavMeshUtils::GetMaxPathDistance(const NavigationPath& path, Vector3 point)
{
    return GetMaxPathDistance(path.corners, point);
}
