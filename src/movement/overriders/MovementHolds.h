#pragma once

#include "engine/event/Listening.h"
#include "engine/object/SceneObject.h"
#include "movement/mover/MoverContracts.h"

#include <functional>

class CharacterAnimation;
struct NAnimationEvent;

/// Keeps a character where it stands, and looking the same way, from `Start` to `End`.
class PauseMovementOverrider : public Object, public IMovementBlocker {
public:
    void Start(CharacterMover* mover);
    void End();
    Vector3 GetForward(Vector3, Vector3 oldForward, Vector2) override { return oldForward; }

    bool isActive = false;

private:
    Ref<CharacterMover> _mover;
};

/// Keeps a character still while it picks something up or puts it down. The action itself comes when its
/// animation says so, or at the end.
class PickupMovementOverrider : public Object, public IMovementBlocker {
public:
    void Start(CharacterAnimation& anim, CharacterMover& mover, std::function<void()> onAction);
    void End();
    Vector3 GetForward(Vector3 oldPosition, Vector3 oldForward, Vector2 input) override;

    bool isActive() const { return _isActive; }
    bool isPickingUp = false; // until the end

private:
    friend struct Description<PickupMovementOverrider>;

    void OnAnimationEvent(NAnimationEvent& message);
    void TogglePickup();

    float _pauseTime = 0.5f; // seconds at most
    double _startTime = 0;
    Ref<CharacterMover> _mover;
    std::function<void()> _onAction;
    bool _toggeled = false; // the action has run
    bool _isActive = false;
    Listening _whileActive;
};

/// Lets a character slide on in the direction and with the speed that it had, from `Start` to `End`. It slows down on
/// the level and uphill, and becomes faster on slopes that lead down; what stands in its way turns it aside.
class SlideMovementOverrider : public Object, public IPositionOverrider {
public:
    void Start(CharacterMover* mover);
    void End();
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

private:
    Ref<CharacterMover> _mover;
    Vector3 _slide{0}; // 1 long at the character's own speed
};

/// Sends a character to an object and holds it there, also when that moves.
class TargetAndPositionOverrider : public Object, public ITargetOverrider, public IPositionOverrider {
public:
    explicit TargetAndPositionOverrider(SceneObject& targetPosition) : _targetPosition(&targetPosition) {}

    Vector3 position() const override;
    float triggerDistance() const override { return 0.1f; }
    void OnHitTarget(CharacterMover& mover) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

private:
    Ref<SceneObject> _targetPosition;
    mutable Vector3 _lastPosition{0}; // should it be destroyed
};
