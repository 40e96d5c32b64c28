/*
 * Draws a random start for a new particle: a place and a direction in the object's own space, both
 * settled by the shape's kind.
 */
#include "engine/particles/ParticleShape.h"

#include "engine/object/Describe.h"
#include "engine/run/Random.h"

#include <cmath>

RECORD(ParticleShape)
    .field("kind", &ParticleShape::kind)
    .field("radius", &ParticleShape::radius)
    .field("angle", &ParticleShape::angle)
    .field("size", &ParticleShape::size);

/// All places on a disc of radius 1 are equally likely.
static Vector3 OnDisc()
{
    // The root evens out the area: the inner half of the disc ends at radius 0.707, which is the
    // root of 0.5.
    float turn = Random::Range(0.0f, 2 * Math::pi), far = std::sqrt(Random::Value());
    return {std::cos(turn) * far, 0, std::sin(turn) * far};
}

static Vector3 AnyDirection()
{
    float turn = Random::Range(0.0f, 2 * Math::pi), height = Random::Range(-1.0f, 1.0f);
    // Slices of equal height on a ball have equal surface, so an even height favours no direction.
    float far = std::sqrt(1 - height * height);
    return {std::cos(turn) * far, height, std::sin(turn) * far};
}

ParticleShape::Start ParticleShape::Pick() const
{
    switch (kind) {
    case Kind::Point:
        break;
    case Kind::Sphere: {
        Vector3 direction = AnyDirection();
        return {direction * (radius * std::cbrt(Random::Value())), direction};
    }
    case Kind::Cone: {
        // Those from the rim lean out the most, so the cone stays one.
        Vector3 place = OnDisc();
        float lean = glm::radians(angle);
        // The middle flies straight up and the rim leans by the full angle; with 25 degrees,
        // halfway out leans about 13.
        return {place * radius, Math::Normalize(place * std::sin(lean) + Math::up * std::cos(lean))};
    }
    case Kind::Box: {
        Vector3 place(Random::Value(), Random::Value(), Random::Value());
        return {(place - 0.5f) * size, Math::up};
    }
    case Kind::Circle: {
        Vector3 place = OnDisc();
        return {place * radius, Math::Normalize(place)};
    }
    }
    return {};
}
