#pragma once

#include "engine/math/Math.h"

/// What a camera sees through.
struct Lens {
    float fieldOfView = 50; // from the lower to the upper edge, in degrees
    float orthographicSize = 5;
    float nearClip = 0.2f;
    float farClip = 400;
    Vector2 shift{0}; // moves the picture without a turn: 0.5 is half its width or height
};

/// Where a virtual camera wants the picture to be taken from, and how.
struct CameraState {
    Vector3 position{0};
    Quaternion rotation = Math::identity;
    /// A last turn that framing takes no part in.
    Quaternion correction = Math::identity;
    Vector3 lookAt{0}; // what it is about: what it looks at or follows
    Lens lens;

    Quaternion finalRotation() const { return rotation * correction; }

    static CameraState Mix(const CameraState& from, const CameraState& to, float share);
};

/// How much of a way to go in a frame, so that 99% of it are done after `time` seconds, whatever the frame
/// rate.
float Damped(float way, float time, float delta);
Vector3 Damped(Vector3 way, Vector3 time, float delta);
