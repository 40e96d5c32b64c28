#pragma once

#include "engine/object/Layers.h"
#include "engine/physics/Physics.h"

class Transform;

/// What can be seen from a place when looking ahead.
struct SightCone {
    float radius = 1;
    float angle = 360;    // from one side to the other
    float proximity = -1; // so near everything is seen, also behind; negative for nothing
    LayerMask obstacles{0};

    bool Sees(const Transform& from, Vector3 position) const;
};
