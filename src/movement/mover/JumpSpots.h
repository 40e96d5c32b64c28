#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Layers.h"

/// A spot that jumps snap to. It is found by the colliders of its object.
class IJumpSnapPoint {
public:
    virtual ~IJumpSnapPoint() = default;
    virtual Vector3 targetPosition() const = 0;
};

/// Jumps land on what is below it.
class JumpSnapRaycastPosition : public Component, public IJumpSnapPoint {
public:
    Vector3 targetPosition() const override;

private:
    friend struct Description<JumpSnapRaycastPosition>;

    LayerMask _raycastLayers;
    float _maxDistance = 1;
    bool _localRaycast = false; // along its own axis rather than the world's
};

/// Whoever walks against the way onto its object jumps after another time than usual.
class JumpDelayModifier : public Component {
public:
    float jumpWaitTime() const { return _jumpWaitTime; }
    bool active = true;

private:
    friend struct Description<JumpDelayModifier>;

    float _jumpWaitTime = 0.5f;
};
