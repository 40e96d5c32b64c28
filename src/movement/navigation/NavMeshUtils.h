#pragma once

#include "engine/navigation/Navigation.h"

/// Measures of paths. How long one is, it tells itself.
namespace NavMeshUtils {
/// From each point to the next.
float GetPathLength(std::span<const Vector3> corners);
/// How far its corners stray from the straight line through two points.
float GetMaxPathDeviation(const NavigationPath& path, Vector3 startPos, Vector3 endPos);
/// How far its corners lie from a point; 0 when it has none.
float GetMaxPathDistance(std::span<const Vector3> corners, Vector3 point);
float GetMaxPathDistance(const NavigationPath& path, Vector3 point);
} // namespace NavMeshUtils
