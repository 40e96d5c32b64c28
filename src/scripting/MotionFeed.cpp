/*
 * Turns the way between two positions into a walking speed and direction. Follow measures from the
 * stored position, so Begin or Rest has to set it before a move.
 */
#include "scripting/MotionFeed.h"

#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"

#include <algorithm>

void MotionFeed::Follow(CharacterAnimation* animation, Vector3 position, float maxSpeed, bool isBackwards)
{
    if (!animation)
        return;
    Vector3 way = position - _lastPosition;
    float speed = ShareOf(glm::length(way), maxSpeed);
    animation->SetMoveSpeedAndDirection(isBackwards ? -speed : speed, Math::Normalize(way), false);
    _lastPosition = position;
}

void MotionFeed::Rest(CharacterAnimation* animation, Vector3 position, bool forceSpeed)
{
    if (animation)
        animation->SetMoveSpeedAndDirection(0, Math::zero, forceSpeed);
    _lastPosition = position;
}

float MotionFeed::ShareOf(float distance, float maxSpeed)
{
    // At 5 units a second and 0.02 s this is 0.1: a way of 0.05 gives 0.5, and 0.3 is cut to 1.
    float most = maxSpeed * Time::delta(); // none while the game is paused
    return most > 0 ? std::clamp(distance / most, 0.0f, 1.0f) : 0;
}
