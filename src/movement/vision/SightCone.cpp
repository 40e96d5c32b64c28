/*
 * Tests a position against distance, angle and obstacles in turn, with the costly ray cast last.
 */
#include "movement/vision/SightCone.h"

#include "engine/math/Flat.h"
#include "engine/object/Transform.h"

bool SightCone::Sees(const Transform& from, Vector3 position) const
{
    Vector3 eye = from.position(), way = position - eye;
    float distance = glm::length(way);
    // Near positions skip the angle and the obstacles, so they are seen through walls too.
    if (distance <= proximity)
        return true;
    if (distance > radius ||
        (angle < 360 && Math::Angle(Math::Flat(from.forward()), Math::Flat(way)) > angle / 2))
        return false;
    return !obstacles.bits || !Physics::RayCast({eye, Math::Normalize(way)}, distance, obstacles);
}
