/*
 * Keeps one ray's reach and the ground heights along it. Look measures both with ray casts, Update
 * eases the shown values towards them, and Joint puts the two together into world points. Update
 * has to come before Joint in a frame, or the points lag behind.
 */
#include "movement/vision/FieldOfViewRayBone.h"

#include "engine/physics/Physics.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

void FieldOfViewRayBone::SetMaxRadius(float radius, bool isAnimating)
{
    constexpr float smoothly = 0.15f;
    _lerpTime = isAnimating ? smoothly : 0;
    if (_maxRadius <= 0)
        _lastDist = -1; // what it saw may be far from here by now
    _maxRadius = radius;
}

void FieldOfViewRayBone::Update(const Place& place)
{
    // Asked before Look, which sets the distance. On a first look the heights jump to their goal
    // instead of sliding there from old ones.
    bool isFirst = _lastDist < 0;
    if (_maxRadius > 0 && (isFirst || Time::frame() % raycastFrequency == _raycastPhase))
        Look(place);
    _length = Math::SmoothDamp(_length, _maxRadius > 0 ? _lastDist : 0, _velocity, _lerpTime, Time::delta());

    constexpr float pace = 12; // a second
    // The exponential keeps the pace the same whatever the frame rate; at 60 frames a second about
    // 18% of the gap closes each time.
    float share = isFirst ? 1 : 1 - std::exp(-pace * Time::delta());
    for (int i = 0; i < joints; ++i)
        _shownGround[i] += (_ground[i] - _shownGround[i]) * share;
}

void FieldOfViewRayBone::Look(const Place& place)
{
    constexpr float least = 1; // it never shrinks to nothing beside a wall
    Vector3 way = place.rotation * _dirNormalized;
    auto stop =
        place.stops.bits ? Physics::RayCast({place.center, way}, _maxRadius, place.stops) : std::nullopt;
    _lastDist = stop ? std::max(stop->distance, least) : _maxRadius;

    constexpr float above = 2.5f, below = 4; // how far the ground may rise and fall
    float height = place.center.y;
    for (int i = 0; i < joints; ++i) {
        Vector3 joint = place.center + way * (_lastDist * float(i + 1) / joints);
        if (auto ground = place.ground.bits ? Physics::RayCast({joint + Math::up * above, -Math::up},
                                                               above + below, place.ground)
                                            : std::nullopt)
            height = ground->point.y;
        _ground[i] = height; // as high as the last one where there is none
    }
}

float FieldOfViewRayBone::HeightAt(float distance) const
{
    // With a reach of 6, a distance of 3.5 gives 2.5: halfway between joints 2 and 3. The clamp
    // keeps the next joint inside the array at the rim.
    float place = distance / std::max(_lastDist, 0.01f) * joints - 1;
    int before = std::clamp(int(place), 0, joints - 2);
    return Math::Lerp(_shownGround[before], _shownGround[before + 1], place - float(before));
}

Vector3 FieldOfViewRayBone::Joint(int index, const Place& place) const
{
    float distance = _length * float(index + 1) / joints;
    Vector3 joint = place.center + place.rotation * _dirNormalized * distance;
    joint.y = HeightAt(distance);
    return joint;
}
