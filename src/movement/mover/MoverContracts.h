#pragma once

#include "engine/event/Event.h"
#include "engine/math/Math.h"

class CharacterMover;
class SceneObject;
class Transform;

// How the rest of the game takes over or shapes a character's walk. Whatever is given to a mover is an
// object: the mover forgets it when it is destroyed.

/// Something with a place in the world.
class IPositionProvider {
public:
    virtual ~IPositionProvider() = default;
    virtual Vector3 position() const = 0;
};

class ITargetProvider : public IPositionProvider {
public:
    virtual Transform& target() const = 0;
    Vector3 position() const override;
};

/// A goal that a character walks to instead of its own.
class ITargetOverrider {
public:
    virtual ~ITargetOverrider() = default;

    virtual Vector3 position() const = 0; // read every frame
    virtual float triggerDistance() const { return 0.5f; }
    /// How far from the goal the character stops.
    virtual float followDistance() const { return 0; }
    /// Whether the character goes on while the camera shows something else.
    virtual bool ignoreCameraPanner() const { return false; }
    /// Whether it sets out when the way doesn't lead all the way.
    virtual bool acceptPartialPath() const { return true; }

    /// Every frame in which the goal is within trigger distance.
    virtual void OnHitTarget(CharacterMover& mover) = 0;
    /// Every frame in which it doesn't get on; the first is 1.
    virtual void OnStuckOnPosition(CharacterMover&, int /*stuckFramesCount*/) {}

    /// Height doesn't count.
    virtual bool IsWithinTriggerDistance(Vector3 target, Vector3 position) const;
    /// A factor for the speed of a character that is there.
    virtual float GetSpeedEase(Vector3 /*position*/) const { return 1; }
};

/// Where one step around a goal leads.
struct CirclingStep {
    Vector3 position{0};
    Vector3 forward{0};
};

/// A goal that is circled rather than reached, by characters with a body of their own.
class ICirclingTargetOverrider : public ITargetOverrider {
public:
    /// `moveSpeed` is how far the step may lead.
    virtual CirclingStep GetNextPositionAndRotation(Vector3 oldPosition, Vector3 oldForward,
                                                    float moveSpeed) = 0;
};

/// Takes a character's position over, as climbing and jumping do.
class IPositionOverrider {
public:
    virtual ~IPositionOverrider() = default;

    /// Where the character is to be in this frame. `delta` is how far it may get; `speed`, in units a second,
    /// and `forward` are shown.
    virtual Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                                   Vector3& forward) = 0;
};

/// Holds a character where it stands.
class IMovementBlocker {
public:
    virtual ~IMovementBlocker() = default;
    /// Where the character looks meanwhile.
    virtual Vector3 GetForward(Vector3 oldPosition, Vector3 oldForward, Vector2 input) = 0;
};

/// Makes a character slower or faster.
class IMovementSpeedModifier {
public:
    virtual ~IMovementSpeedModifier() = default;
    virtual float speedModifier() const = 0;
    virtual bool blockSprint() const = 0;
    /// Read when the speed is computed. Components count while their object is active.
    virtual bool isActive() const;
};

/// One that tells when it changed.
class IChangingMovementSpeedModifier : public IMovementSpeedModifier {
public:
    virtual Event<>& OnModifierChanged() = 0;
};

class IMovementSpeedModifiable {
public:
    virtual ~IMovementSpeedModifiable() = default;
    virtual SceneObject& sceneObject() = 0;
    virtual void AddSpeedModifier(IMovementSpeedModifier* modifier) = 0;
    virtual void RemoveSpeedModifier(IMovementSpeedModifier* modifier) = 0;
};

/// Stands for an object that may be another each time, or none.
class ISceneObjectProvider {
public:
    virtual ~ISceneObjectProvider() = default;
    virtual SceneObject* providedSceneObject() = 0;
};

/// By which others find a character's mover.
class ICharacterMoverProvider : public ISceneObjectProvider {
public:
    virtual CharacterMover* mover() = 0;
    SceneObject* providedSceneObject() override; // the mover's
};
