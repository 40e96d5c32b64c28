#pragma once

#include "core/contracts/Contracts.h"
#include "core/messages/PlayerMessages.h"
#include "engine/event/Listening.h"
#include "player/interaction/InteractionContracts.h"

struct NAnimationEvent;

/// Something to climb. While the hero holds on to it his mover asks it for his place: he jumps on, climbs, jumps off
/// where that leads to ground, and is let go when his animation has found its feet.
class ClimbSpotBase : public Component, public IPositionOverrider, public IGrabable {
public:
    enum class State { None, JumpOn, Climb, JumpOff, WaitForRelease };

    bool interactable() const;
    State state() const { return _state; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

    void OnDisable() override;

protected:
    friend struct Description<ClimbSpotBase>;

    static constexpr float leastInput = 1e-10f; // its square; less is none
    static Quaternion ViewRotation();           // of the main camera: the player steers by what he sees

    /// What the hero's animation calls this kind of climbing.
    virtual const char* animationBool() const = 0;
    virtual float longestDetachWait() const = 0; // seconds
    /// Where the hero looks.
    virtual Vector3 facing() const = 0;
    /// Where he gets hold who comes from there.
    virtual Vector3 GetClosestPoint(Vector3 position) const = 0;
    /// A frame of climbing.
    virtual Vector3 Climb(Vector3 oldPosition, Vector2 input, float delta, float& speed) = 0;
    /// Forgets where the last climb ended.
    virtual void ResetReleasePosition() = 0;

    float _speedModifier = 1;
    Ref<IInteractor> _curentInteractor;

private:
    void StartJump(State state, CharacterMover& mover, Vector3 target);
    Vector3 Jump(State next);
    void SetAnimation(IInteractor& interactor, bool isClimbing) const;
    void OnAnimationEvent(NAnimationEvent& message);

    std::vector<Ref<IInteractionRequirement>> _requirements;
    float _jumpLerpTime = 0.5f; // seconds on and off
    OrvanelClimbSurface _climbSurface{};

    State _state = State::None;
    std::string _animationBool; // as it was at the grab: the camera may turn
    Vector3 _jumpStartPosition{0}, _jumpPosition{0};
    double _jumpStartTime = 0;
    bool _isDetached = false; // his animation has let go
    Listening _whileJumpingOff;
};
