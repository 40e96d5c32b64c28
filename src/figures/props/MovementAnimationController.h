#pragma once

#include "engine/math/Math.h"
#include "engine/object/Component.h"

/// Lets a thing look as if it moved by itself while it is pushed: whoever moves it tells each movement.
class MovementAnimationController : public Component {
public:
    virtual void OnMoved(Vector3 /*movement*/) {}
};
