/*
 * Works out where dropped things go: onto the first hit straight below a snap point, or to the
 * closest of several listed objects.
 */
#include "player/interaction/DropPositions.h"

#include "core/utils/Nearest.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"

COMPONENT(DropSnapRaycastPosition)
    .field("raycastLayers", &DropSnapRaycastPosition::_raycastLayers)
    .field("maxDistance", &DropSnapRaycastPosition::_maxDistance);
COMPONENT(AlternateDropPositions).field("dropPositions", &AlternateDropPositions::_dropPositions);

Vector3 DropSnapRaycastPosition::targetPosition() const
{
    Ray ray{transform().position(), -Math::up};
    std::optional<Hit> hit = Physics::RayCast(ray, _maxDistance, _raycastLayers);
    // Without a hit within _maxDistance, the point's own position counts.
    return hit ? hit->point : ray.origin;
}

Transform* AlternateDropPositions::TryGetClosestDropPosition(Vector3 position, float& distance) const
{
    SceneObject* closest = Nearest(_dropPositions, position);
    // Endless when nothing was found, so it loses any comparison of distances.
    distance = closest ? glm::distance(closest->transform().position(), position) : Physics::endless;
    return closest ? &closest->transform() : nullptr;
}
