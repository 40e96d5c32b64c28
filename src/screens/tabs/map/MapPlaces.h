#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <vector>

/// Ties the level to its map: the object has the name of a place that is drawn there.
class MapReferenceLocation : public Component {};

/// Carries places of the level over to a map that is drawn by hand, and so has no scale.
namespace MapPlaces {
/// How much one known point counts.
struct Share {
    size_t point;
    float weight;
};

/// The known points between which a place lies, seen from above: the corners of the smallest triangle around it, else
/// the ends of the nearest line, else the nearest one. Nothing when none is known.
std::vector<Share> Around(Vector2 place, const std::vector<Vector2>& points);
} // namespace MapPlaces
