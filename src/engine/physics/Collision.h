#pragma once

#include "engine/math/Math.h"

class Collider;

/// What a component is told when its object and another begin or cease to touch.
struct Collision {
    Collider& collider;  // the other's
    Vector3 velocity{0}; // of the other as seen from here, when they met
};
