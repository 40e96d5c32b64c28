/*
 * Turns the stored direction towards the camera-adjusted input, by at most 3 degrees in a frame of
 * 1/60 second.
 */
#include "tunes/TunePositionOverrider.h"

#include "engine/run/Time.h"
#include "movement/mover/CharacterMover.h"

Vector3 TunePositionOverrider::GetForward(Vector3, Vector3, Vector2 input)
{
    float way = Math::SignedAngle(forward, CharacterMover::AdjustInputToCamera(input), Math::up);
    float most = _rotationSpeed * Time::delta();
    forward = Math::AngleAxis(Math::Clamp(way, -most, most), Math::up) * forward;
    return forward;
}
