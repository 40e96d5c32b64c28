/*
 * Picks a random point on the level disc around the object, no farther off than the radius.
 */
#include "movement/navigation/Wandering.h"

#include "engine/object/Describe.h"
#include "engine/run/Random.h"

COMPONENT(WanderWithinRadius).field("radius", &WanderWithinRadius::_radius);

Vector3 WanderWithinRadius::GetNextTarget()
{
    // Without the root, points would crowd the middle: 0.25 gives half the radius, and that inner
    // disc holds a quarter of the area.
    float distance = _radius * std::sqrt(Random::Value()); // as many in each part of the disc
    Quaternion direction = Math::AngleAxis(Random::Range(0.0f, 360.0f), Math::up);
    return transform().position() + direction * Math::forward * distance;
}
