#pragma once

#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

/// Where around an object particles begin, and which way they fly. "Up" is the object's own.
struct ParticleShape {
    enum class Kind {
        Point,  // upwards
        Sphere, // anywhere inside, away from the middle
        Cone,   // from a disc, upwards and at most `angle` degrees astray
        Box,    // anywhere inside, upwards
        Circle, // anywhere on a flat disc, away from the middle
    };

    Kind kind = Kind::Point;
    float radius = 0.5f;
    float angle = 25;
    Vector3 size{1}; // of the box

    struct Start {
        Vector3 place{0};
        Vector3 direction{0, 1, 0};
    };
    /// One by chance.
    Start Pick() const;
};

ENUM_NAMES(ParticleShape::Kind, {ParticleShape::Kind::Point, "Point"},
           {ParticleShape::Kind::Sphere, "Sphere"}, {ParticleShape::Kind::Cone, "Cone"},
           {ParticleShape::Kind::Box, "Box"}, {ParticleShape::Kind::Circle, "Circle"})
