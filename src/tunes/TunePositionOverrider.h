#pragma once

#include "movement/mover/MoverContracts.h"

/// Holds who plays an instrument in place. He can only turn.
class TunePositionOverrider : public Object, public IMovementBlocker {
public:
    Vector3 forward{0, 0, 1};

    Vector3 GetForward(Vector3 oldPosition, Vector3 oldForward, Vector2 input) override;

private:
    float _rotationSpeed = 180; // degrees a second
};
