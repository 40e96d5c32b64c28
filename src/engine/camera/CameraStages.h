#pragma once

#include "engine/camera/VirtualCamera.h"

/// Keeps the camera at an offset from what it follows.
class CameraFollow : public CameraStage {
public:
    Vector3 offset{0, 0, -10};
    Vector3 damping{1, 1, 1};     // seconds to catch up, along the axes of the offset
    bool turnsWithTarget = false; // else the offset is in the world

    Order when() const override { return Order::Body; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};

/// Turns the camera to what it looks at.
class CameraLookAt : public CameraStage {
public:
    Vector3 offset{0}; // in the world, from what it looks at
    float damping = 0; // seconds to catch up

    Order when() const override { return Order::Aim; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};

/// Moves the camera, without turning it, so that what it follows keeps its place in the picture and its
/// distance. A target group is kept in view as a whole.
class CameraFraming : public CameraStage {
public:
    Vector3 offset{0}; // from what it follows, in that one's own space
    float distance = 10;
    Vector3 damping{1, 1, 1};      // seconds to catch up, along the camera's axes
    Vector2 place{0.5f, 0.5f};     // in the picture, from its lower left
    Vector2 deadZone{0, 0};        // share of the picture in which the target moves freely
    Vector2 softZone{0.8f, 0.8f};  // share of the picture that it never leaves
    float groupSize = 0.8f;        // share of the picture that a group fills at most
    float maxGroupDistance = 5000; // how far back it goes for that

    Order when() const override { return Order::Framing; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;

private:
    float DistanceFor(const SceneObject& target, const CameraState& state, float aspect) const;
};

/// Keeps the camera inside a box in the world.
class CameraLimits : public CameraStage {
public:
    Vector3 least{-1e6f};
    Vector3 most{1e6f};

    Order when() const override { return Order::Final; }
    void Apply(VirtualCamera& camera, CameraState& state, float delta) override;
};
