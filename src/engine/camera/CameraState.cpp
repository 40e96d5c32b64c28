#include "engine/camera/CameraState.h"

#include <cmath>

CameraState CameraState::Mix(const CameraState& from, const CameraState& to, float share)
{
    auto mix = [&](auto a, auto b) { return a + (b - a) * share; };
    CameraState state;
    state.position = mix(from.position, to.position);
    state.rotation = Math::Slerp(from.rotation, to.rotation, share);
    state.correction = Math::Slerp(from.correction, to.correction, share);
    state.lookAt = mix(from.lookAt, to.lookAt);
    state.lens.fieldOfView = mix(from.lens.fieldOfView, to.lens.fieldOfView);
    state.lens.orthographicSize = mix(from.lens.orthographicSize, to.lens.orthographicSize);
    state.lens.nearClip = mix(from.lens.nearClip, to.lens.nearClip);
    state.lens.farClip = mix(from.lens.farClip, to.lens.farClip);
    state.lens.shift = mix(from.lens.shift, to.lens.shift);
    return state;
}

float Damped(float way, float time, float delta)
{
    constexpr float rest = -4.60517f; // the logarithm of 1%
    return time <= 0 ? way : way * (1 - std::exp(rest * delta / time));
}

Vector3 Damped(Vector3 way, Vector3 time, float delta)
{
    return {Damped(way.x, time.x, delta), Damped(way.y, time.y, delta), Damped(way.z, time.z, delta)};
}
