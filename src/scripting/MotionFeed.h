#pragma once

#include "engine/math/Math.h"

class CharacterAnimation;

/// Lets a character seem to walk while something else moves it: a tween, a tune, a patrol. Without an animation
/// it does nothing.
class MotionFeed {
public:
    /// A move begins here.
    void Begin(Vector3 position) { _lastPosition = position; }
    /// Shows the way since the last call; `maxSpeed`, in units a second, is its full speed.
    void Follow(CharacterAnimation* animation, Vector3 position, float maxSpeed, bool isBackwards = false);
    void Rest(CharacterAnimation* animation, Vector3 position, bool forceSpeed = false);

    /// The share of the full speed at which a way was gone in this frame, 0 to 1.
    static float ShareOf(float distance, float maxSpeed);

private:
    Vector3 _lastPosition{0};
};
