#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/event/Event.h"

class Collider;
class NavigationSurface;

/// Where a point that stands on a platform goes when that moves.
struct MoveFunc {
    Vector3 from{0}, to{0};
    Quaternion turn = Math::identity;

    Vector3 operator()(Vector3 point) const { return turn * (point - from) + to; }
};

/// Ground that moves and carries what stands on it. It is found by its own object, by its collider's and by
/// that of its walkable surface.
class MovingPlatform : public RegistryComponent<MovingPlatform> {
public:
    /// After each move, late in the frame; for those who ride on it.
    Event<const MoveFunc&> OnMoved;

    /// Whether it moved or tilted noticeably in the last frame.
    bool isMoving() const;
    bool blockPlayerMovementWhenMoving() const { return _blockPlayerMovementWhenMoving; }
    bool blockPlayerJumpingWhenMoving() const { return _blockPlayerJumpingWhenMoving; }
    bool allowDropItems() const { return _allowDropItems; }
    bool blockPlayerJump() const { return _blockPlayerJump; }
    void SetBlockPlayerJump(bool block) { _blockPlayerJump = block; }

    /// It was put elsewhere; that is no movement.
    void ResetVelocity();
    void BuildNavmesh();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    friend struct Description<MovingPlatform>;

    Ref<Collider> _groundCollider; // that of its own object unless set
    Ref<NavigationSurface> _surface;
    Ref<SceneObject> _requireEnabledForBaking;
    std::vector<Ref<SceneObject>> _debugTransforms; // carried along
    bool _transmitVelocity = true;
    bool _blockPlayerMovementWhenMoving = false;
    bool _blockPlayerJumpingWhenMoving = false;
    bool _blockPlayerJump = false;
    bool _allowDropItems = false;
    float _moveSpeedThreshold = 0.01f; // both are squares
    float _moveAngleThreshold = 0;

    Vector3 _lastPosition{0};
    Vector3 _lastUp = Math::up;
    Vector3 _currentVelocity{0}; // of the last frame, like the next
    Quaternion _currentRotationVelocity = Math::identity;
};
