/*
 * Runs a climb from grab to release as a chain of states: JumpOn, Climb, JumpOff, WaitForRelease,
 * then None. OnGrab makes this spot the mover's position overrider, and GetNewPosition then gives
 * the position for the current state, leaving the climbing itself to the subclass. An unforced
 * release takes two successful rounds: the first starts the jump off, the second, after the
 * landing, lets go. A forced one ends everything at once.
 */
#include "interactables/climbing/ClimbSpotBase.h"

#include "core/contracts/Requirements.h"
#include "core/messages/CharacterMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(ClimbSpotBase)
    .field("requirements", &ClimbSpotBase::_requirements)
    .field("speedModifier", &ClimbSpotBase::_speedModifier)
    .field("jumpLerpTime", &ClimbSpotBase::_jumpLerpTime)
    .field("climbSurface", &ClimbSpotBase::_climbSurface);

static constexpr float landingReach = 0.5f; // how far from the intended place there must be ground

bool ClimbSpotBase::interactable() const
{
    return isActiveAndEnabled() && IsAllSatisfied(_requirements);
}

Quaternion ClimbSpotBase::ViewRotation()
{
    const Camera* camera = Camera::main();
    // Without a main camera, directions are taken along the world's axes.
    return camera ? camera->transform().rotation() : Math::identity;
}

// ---- On and off ----

void ClimbSpotBase::OnGrab(IInteractor& interactor)
{
    _curentInteractor = &interactor;
    ResetReleasePosition();
    if (CharacterMover* mover = interactor.mover()) {
        mover->SetPositionOverrider(this);
        // Kept for the release: a subclass may choose by the camera's view, and the flag switched
        // off later must be the one switched on here.
        _animationBool = animationBool();
        SetAnimation(interactor, true);
        StartJump(State::JumpOn, *mover, GetClosestPoint(interactor.sceneObject().transform().position()));
    }
    Messenger::Dispatch(NClimbSurfaceSet{.surface = _climbSurface});
}

bool ClimbSpotBase::OnRelease(IInteractor& interactor, bool force)
{
    CharacterMover* mover = interactor.mover();
    if (mover && !force) {
        std::optional<Vector3> wanted = releasePosition();
        Vector3 landing;
        // False means that he still holds on. He does so while the jump off runs, and when there
        // is no release position or no ground near it; in the latter cases nothing has changed and
        // he can go on climbing.
        if (_state == State::JumpOff || !wanted || !mover->CanMoveToPosition(*wanted, landing, landingReach))
            return false;
        if (_state != State::WaitForRelease) {
            SetAnimation(interactor, false);
            StartJump(State::JumpOff, *mover, landing);
            // Listens only to the animation of this climber, and only until the release below is
            // complete.
            if (CharacterAnimation* anim = mover->anim())
                _whileJumpingOff.To<NAnimationEvent, &ClimbSpotBase::OnAnimationEvent>(this, &anim->object());
            return false;
        }
    }
    _state = State::None;
    _curentInteractor = nullptr;
    _whileJumpingOff.End();
    if (mover) {
        SetAnimation(interactor, false);
        mover->RemovePositionOverrider(this, releasePosition());
    }
    return true;
}

void ClimbSpotBase::SetAnimation(IInteractor& interactor, bool isClimbing) const
{
    if (CharacterAnimation* anim = interactor.Anim())
        anim->SetState(_animationBool, isClimbing);
}

/// Nobody holds on to what is gone.
void ClimbSpotBase::OnDisable()
{
    // Copied first, because OnRelease clears the member while the interactor is letting go.
    Ref<IInteractor> climber = _curentInteractor;
    if (climber)
        climber->Release(true);
    // If the member is still set, Release didn't lead back here, and the overrider and the
    // animation would stay on him.
    if (climber && _curentInteractor) // what he had grabbed went first
        OnRelease(*climber, true);
}

// ---- A frame ----

Vector3 ClimbSpotBase::GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                                      Vector3& forward)
{
    speed = 0;
    forward = facing();
    if (_state == State::None)
        return oldPosition;
    if (_state == State::Climb)
        return Climb(oldPosition, input, delta, speed);

    forward.z = 1; // he shows his back
    if (_state == State::JumpOn)
        return Jump(State::Climb);
    if (_state == State::JumpOff)
        return Jump(State::WaitForRelease);

    // Jump restarted the clock on landing, so only the wait on the ground counts. With a longest
    // wait of 2 and a landing at 10, he is let go by force once the time is past 12.
    bool isOverdue = Time::now() - _jumpStartTime > longestDetachWait();
    // After the animation's event the release is unforced and can be refused; as the flag stays
    // set, it is tried again on the next call.
    if (isOverdue || _isDetached)
        _curentInteractor->Release(isOverdue); // then also where the ground has gone
    return oldPosition;
}

void ClimbSpotBase::StartJump(State state, CharacterMover& mover, Vector3 target)
{
    _state = state;
    _jumpStartPosition = mover.position();
    _jumpPosition = target;
    _jumpStartTime = Time::now();
    // A flag left from an earlier jump would cut the next wait short.
    _isDetached = false;
}

Vector3 ClimbSpotBase::Jump(State next)
{
    float passed = float(Time::now() - _jumpStartTime);
    // The share is exactly 1 once the time is up, which the test below relies on. With a jump time
    // of 0.5, 0.2 seconds give 0.4 of the way; a jump time of zero arrives at once, without a
    // division.
    float share = passed < _jumpLerpTime ? passed / _jumpLerpTime : 1;
    if (share == 1) {
        _state = next;
        _jumpStartTime = Time::now();
    }
    return Math::Lerp(_jumpStartPosition, _jumpPosition, share);
}

/// Some animations let go before the jump has ended.
void ClimbSpotBase::OnAnimationEvent(NAnimationEvent& message)
{
    if (message.eventName != "CLIMB_DETACH_COMPLETE")
        return;
    // Remembered in case the jump still runs; GetNewPosition then releases him on the first call
    // after the landing. If he is already waiting, he is released right here.
    _isDetached = true;
    if (_state == State::WaitForRelease)
        _curentInteractor->Release(false);
}
