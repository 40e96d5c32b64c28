#pragma once

#include "engine/math/Math.h"

#include <vector>

namespace Triangulator {
/// Cuts an outline that may have dents into triangles: three indices of points for each. The points run clockwise
/// for who looks along `forward`; where they don't, or cross each other, the answer is empty.
std::vector<int> TriangulateConcavePolygon(const std::vector<Vector3>& points,
                                           Vector3 forward = Math::forward);
} // namespace Triangulator
