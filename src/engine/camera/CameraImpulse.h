#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Shakes every camera near its object when something heavy lands.
class CameraImpulse : public Component {
public:
    Vector3 direction{0, -1, 0}; // how far a force of 1 pushes the camera at first
    float duration = 0.4f;
    float swings = 4;
    float reach = 100; // nothing is felt beyond

    void Generate(float force = 1);

    /// How far all that shakes now moves a camera there.
    static Vector3 OffsetAt(Vector3 position);
};
