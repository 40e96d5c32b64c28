#pragma once

#include "engine/math/Math.h"
#include "engine/object/Layers.h"

#include <array>

/// One of the rays that a vision disc is spanned over. It reaches smoothly for its full length, or for what stops
/// it on the way, and follows the ground.
class FieldOfViewRayBone {
public:
    static constexpr int joints = 6; // evenly along the ray, the last at its end

    /// Where it starts in the world, and what it meets there.
    struct Place {
        Vector3 center{0};
        Quaternion rotation = Math::identity;
        LayerMask stops{0};
        LayerMask ground{0};
    };

    /// `direction` is level. Rays of different phases look in different frames.
    FieldOfViewRayBone(Vector3 direction, float maxRadius, int phase)
        : _dirNormalized(direction), _maxRadius(maxRadius), _raycastPhase(phase % raycastFrequency)
    {
    }

    void SetMaxRadius(float radius, bool isAnimating);
    void Update(const Place& place);

    /// In the world.
    Vector3 Joint(int index, const Place& place) const;

private:
    static constexpr int raycastFrequency = 5; // frames from one look to the next

    void Look(const Place& place);
    float HeightAt(float distance) const;

    Vector3 _dirNormalized;
    float _maxRadius;
    int _raycastPhase;
    float _lerpTime = 0.15f; // seconds to get where it wants to
    float _length = 0;
    float _velocity = 0;
    float _lastDist = -1; // how far it can get; negative before the first look

    // The ground's height under the joints, were it as long as it can get.
    std::array<float, joints> _ground{};
    std::array<float, joints> _shownGround{}; // follows without jumps
};
