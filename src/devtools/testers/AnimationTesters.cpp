/*
 * Sends animation parameters to animators by hand, with one component per creature. A described
 * call such as UpdateSpeed reads a field, passes it to one of the base's Set overloads or to
 * SetTrigger, and ForEach carries it to the listed animators. Nothing is sent when a field changes
 * or the component starts, so an animator keeps its own values until the matching call is made.
 * The hero's lantern takes another path, through the hero's animation component. The strings given
 * to Set and SetTrigger are parameter names of the animators, separate from the names in the
 * COMPONENT tables.
 */
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "figures/drivers/OrvanelCharacterAnimation.h"

// Try out how one kind of creature moves: change a value, then call what tells it to all of its animators.

struct AnimationTester : Component {
    // The type of the argument picks the overload and with it the animator's setter, so changing
    // the type of a tester's field changes how it is sent under the same name. A literal such as
    // 0.5 is a double and ambiguous between the three; it has to be written 0.5f.
    void Set(const char* parameter, bool value)
    {
        ForEach([&](Animator& each) { each.SetBool(parameter, value); });
    }
    void Set(const char* parameter, float value)
    {
        ForEach([&](Animator& each) { each.SetFloat(parameter, value); });
    }
    void Set(const char* parameter, int value)
    {
        ForEach([&](Animator& each) { each.SetInteger(parameter, value); });
    }
    // A trigger carries no value, so the caller decides whether to send it: UpdateFrozen picks
    // between two names, while the creep's UpdateJump looks at a flag first.
    void SetTrigger(const char* parameter)
    {
        ForEach([&](Animator& each) { each.SetTrigger(parameter); });
    }

    // Shared by the testers below, which hold no list of their own. With an empty list their Set
    // calls do nothing, and an animator listed twice is told twice.
    std::vector<Ref<Animator>> _animators;

private:
    template <class F>
    void ForEach(F change)
    {
        // Entries that refer to nothing are passed over, so a gap in the list doesn't keep the
        // later animators from being told.
        for (const Ref<Animator>& each : _animators)
            if (each)
                change(*each);
    }
};

COMPONENT(AnimationTester).field("animators", &AnimationTester::_animators);

/// A bat.
struct BatAnimationTester : AnimationTester {
    void UpdateReactNegative() { Set("isReactingNegative", _isReactingNegative); }
    void UpdateFlying() { Set("movementSpeed", _movementSpeed); }

    bool _isReactingNegative = false;
    float _movementSpeed = 0;
};

// The strings stand apart from the members: renaming a member in C++ leaves the described name as
// it was, while changing a string changes the name by which the field or call is known.
COMPONENT(BatAnimationTester)
    .base<AnimationTester>()
    .field("isReactingNegative", &BatAnimationTester::_isReactingNegative)
    .field("movementSpeed", &BatAnimationTester::_movementSpeed)
    .call("UpdateReactNegative", &BatAnimationTester::UpdateReactNegative)
    .call("UpdateFlying", &BatAnimationTester::UpdateFlying);

/// A crab's child.
struct CrabBabyAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    // Sent beside movementSpeed and not multiplied into it here: a speed of 2 and a multiplier of
    // 1.5 reach the animator as 2 and 1.5, not as 3.
    void UpdateSpeedMultiplier() { Set("speedMultiplier", _speedMultiplier); }
    void UpdateIsDugIn() { Set("isDugIn", _isDugIn); }

    float _movementSpeed = 0;
    float _speedMultiplier = 0;
    bool _isDugIn = false;
};

COMPONENT(CrabBabyAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &CrabBabyAnimationTester::_movementSpeed)
    .field("speedMultiplier", &CrabBabyAnimationTester::_speedMultiplier)
    .field("isDugIn", &CrabBabyAnimationTester::_isDugIn)
    .call("UpdateSpeed", &CrabBabyAnimationTester::UpdateSpeed)
    .call("UpdateSpeedMultiplier", &CrabBabyAnimationTester::UpdateSpeedMultiplier)
    .call("UpdateIsDugIn", &CrabBabyAnimationTester::UpdateIsDugIn);

/// A creep.
struct CreepAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    void UpdateMakeLadder() { Set("isMakingLadder", _isMakingLadder); }
    void UpdateJump()
    {
        // std::exchange reads the flag and clears it in one step, so one setting gives one jump:
        // with _jump true the first call sends the trigger and leaves false, and a second call
        // sends nothing until the flag is set again.
        if (std::exchange(_jump, false))
            SetTrigger("jump");
    }
    void UpdatePushing() { Set("isPushing", _isPushing); }
    // The animator's parameter is isHiding, although the field and its described name say
    // isHidden.
    void UpdateHidden() { Set("isHiding", _isHidden); }

    float _movementSpeed = 0;
    bool _isMakingLadder = false;
    bool _jump = false;
    bool _isPushing = false;
    bool _isHidden = false;
};

COMPONENT(CreepAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &CreepAnimationTester::_movementSpeed)
    .field("isMakingLadder", &CreepAnimationTester::_isMakingLadder)
    .field("jump", &CreepAnimationTester::_jump)
    .field("isPushing", &CreepAnimationTester::_isPushing)
    .field("isHidden", &CreepAnimationTester::_isHidden)
    .call("UpdateSpeed", &CreepAnimationTester::UpdateSpeed)
    .call("UpdateMakeLadder", &CreepAnimationTester::UpdateMakeLadder)
    .call("UpdateJump", &CreepAnimationTester::UpdateJump)
    .call("UpdatePushing", &CreepAnimationTester::UpdatePushing)
    .call("UpdateHidden", &CreepAnimationTester::UpdateHidden);

/// A crocodile.
struct CrocodileAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    void UpdateMouthOpen() { Set("isMouthOpen", _isMouthOpen); }
    void UpdateDiving() { Set("isDiving", _isDiving); }
    // These flags don't exclude one another here. After UpdateDiving with true, UpdateSleeping
    // with true leaves the animator with both set until one is sent again as false.
    void UpdateSleeping() { Set("isSleeping", _isSleeping); }

    float _movementSpeed = 0;
    bool _isMouthOpen = false;
    bool _isDiving = false;
    bool _isSleeping = false;
};

COMPONENT(CrocodileAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &CrocodileAnimationTester::_movementSpeed)
    .field("isMouthOpen", &CrocodileAnimationTester::_isMouthOpen)
    .field("isDiving", &CrocodileAnimationTester::_isDiving)
    .field("isSleeping", &CrocodileAnimationTester::_isSleeping)
    .call("UpdateSpeed", &CrocodileAnimationTester::UpdateSpeed)
    .call("UpdateMouthOpen", &CrocodileAnimationTester::UpdateMouthOpen)
    .call("UpdateDiving", &CrocodileAnimationTester::UpdateDiving)
    .call("UpdateSleeping", &CrocodileAnimationTester::UpdateSleeping);

/// A guard.
struct PoliceOfficerAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    void UpdateChasing() { Set("isChasing", _isChasing); }
    void UpdateDistracted() { Set("isDistracted", _isDistracted); }
    // Sent as isCarrying, the same parameter name that the hero's tester uses.
    void UpdateCarryingSign() { Set("isCarrying", _isCarryingSign); }
    // Falling asleep and sleeping are two parameters. Going from one to the other takes two
    // changes and two calls, this one with false and UpdateIsSleeping with true.
    void UpdateIsFallingAsleep() { Set("isFallingAsleep", _isFallingAsleep); }
    void UpdateIsSleeping() { Set("isSleeping", _isSleeping); }
    void UpdateIsConfused() { Set("isConfused", _isConfused); }

    float _movementSpeed = 0;
    bool _isChasing = false;
    bool _isDistracted = false;
    bool _isCarryingSign = false;
    bool _isFallingAsleep = false;
    bool _isSleeping = false;
    bool _isConfused = false;
};

COMPONENT(PoliceOfficerAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &PoliceOfficerAnimationTester::_movementSpeed)
    .field("isChasing", &PoliceOfficerAnimationTester::_isChasing)
    .field("isDistracted", &PoliceOfficerAnimationTester::_isDistracted)
    .field("isCarryingSign", &PoliceOfficerAnimationTester::_isCarryingSign)
    .field("isFallingAsleep", &PoliceOfficerAnimationTester::_isFallingAsleep)
    .field("isSleeping", &PoliceOfficerAnimationTester::_isSleeping)
    .field("isConfused", &PoliceOfficerAnimationTester::_isConfused)
    .call("UpdateSpeed", &PoliceOfficerAnimationTester::UpdateSpeed)
    .call("UpdateChasing", &PoliceOfficerAnimationTester::UpdateChasing)
    .call("UpdateDistracted", &PoliceOfficerAnimationTester::UpdateDistracted)
    .call("UpdateCarryingSign", &PoliceOfficerAnimationTester::UpdateCarryingSign)
    .call("UpdateIsFallingAsleep", &PoliceOfficerAnimationTester::UpdateIsFallingAsleep)
    .call("UpdateIsSleeping", &PoliceOfficerAnimationTester::UpdateIsSleeping)
    .call("UpdateIsConfused", &PoliceOfficerAnimationTester::UpdateIsConfused);

/// The hero.
struct OrvanelAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    void UpdateInstrument()
    {
        // Both values go out in one call, through different setters: with _instrumentActive true
        // and _instrumentType 2, SetBool gets true and then SetInteger gets 2.
        Set("instrumentActive", _instrumentActive);
        Set("instrumentType", _instrumentType);
    }
    // Both flags go out at each call, also one that hasn't changed. To pass from picking up to
    // carrying, set isPickingUp to false and _isCarrying to true first, then call once.
    void UpdateIsCarrying()
    {
        Set("isPickingUp", isPickingUp);
        Set("isCarrying", _isCarrying);
    }
    // The direction is two flags rather than one value, and nothing here keeps both from being
    // true. To switch from vertical to horizontal, change both fields before the call.
    void UpdateClimbing()
    {
        Set("isClimbingVertical", _isClimbingVertical);
        Set("isClimbingHorizontal", _isClimbingHorizontal);
    }
    // No flag stands before this trigger, unlike the creep's, so every call sends it.
    void UpdateJumping() { SetTrigger("jump"); }
    void UpdatePushing() { Set("isPushing", _isPushing); }
    void UpdateCranking() { Set("isCranking", _isCranking); }
    void UpdateHiding() { Set("isHiding", isHiding); }
    void UpdateCrouching() { Set("isCrouching", _isCrouching); }
    // Goes past _animators: the skin is set on the OrvanelCharacterAnimation that Get finds, and
    // where there is none the call does nothing.
    void UpdateHasLantern()
    {
        if (auto* hero = Get<OrvanelCharacterAnimation>())
            hero->SetLanternSkin(_hasLantern);
    }
    void UpdateWalkSpeedMultiplier() { Set("walkSpeedMultiplier", _walkSpeedMultiplier); }
    void UpdateRunSpeedMultiplier() { Set("runSpeedMultiplier", _runSpeedMultiplier); }
    // The bool becomes one of two triggers rather than a parameter. True sends freeze, false sends
    // unfreeze, and a repeated call with the same value sends the same trigger again.
    void UpdateFrozen() { SetTrigger(_isFrozen ? "freeze" : "unfreeze"); }
    void UpdateLayDown() { Set("isLayingDown", _isLayingDown); }

    float _movementSpeed = 0;
    bool _instrumentActive = false;
    int _instrumentType = 0;
    bool isPickingUp = false;
    bool _isCarrying = false;
    bool _isClimbingVertical = false;
    bool _isClimbingHorizontal = false;
    bool _isPushing = false;
    bool _isCranking = false;
    bool isHiding = false;
    bool _isCrouching = false;
    bool _hasLantern = false;
    // The hero's two multipliers start at 1, so a call before any change sends 1 and not 0.
    float _walkSpeedMultiplier = 1;
    float _runSpeedMultiplier = 1;
    bool _isFrozen = false;
    bool _isLayingDown = false;
};

COMPONENT(OrvanelAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &OrvanelAnimationTester::_movementSpeed)
    .field("instrumentActive", &OrvanelAnimationTester::_instrumentActive)
    .field("instrumentType", &OrvanelAnimationTester::_instrumentType)
    .field("isPickingUp", &OrvanelAnimationTester::isPickingUp)
    .field("isCarrying", &OrvanelAnimationTester::_isCarrying)
    .field("isClimbingVertical", &OrvanelAnimationTester::_isClimbingVertical)
    .field("isClimbingHorizontal", &OrvanelAnimationTester::_isClimbingHorizontal)
    .field("isPushing", &OrvanelAnimationTester::_isPushing)
    .field("isCranking", &OrvanelAnimationTester::_isCranking)
    .field("isHiding", &OrvanelAnimationTester::isHiding)
    .field("isCrouching", &OrvanelAnimationTester::_isCrouching)
    .field("hasLantern", &OrvanelAnimationTester::_hasLantern)
    .field("walkSpeedMultiplier", &OrvanelAnimationTester::_walkSpeedMultiplier)
    .field("runSpeedMultiplier", &OrvanelAnimationTester::_runSpeedMultiplier)
    .field("isFrozen", &OrvanelAnimationTester::_isFrozen)
    .field("isLayingDown", &OrvanelAnimationTester::_isLayingDown)
    .call("UpdateSpeed", &OrvanelAnimationTester::UpdateSpeed)
    .call("UpdateInstrument", &OrvanelAnimationTester::UpdateInstrument)
    .call("UpdateIsCarrying", &OrvanelAnimationTester::UpdateIsCarrying)
    .call("UpdateClimbing", &OrvanelAnimationTester::UpdateClimbing)
    .call("UpdateJumping", &OrvanelAnimationTester::UpdateJumping)
    .call("UpdatePushing", &OrvanelAnimationTester::UpdatePushing)
    .call("UpdateCranking", &OrvanelAnimationTester::UpdateCranking)
    .call("UpdateHiding", &OrvanelAnimationTester::UpdateHiding)
    .call("UpdateCrouching", &OrvanelAnimationTester::UpdateCrouching)
    .call("UpdateHasLantern", &OrvanelAnimationTester::UpdateHasLantern)
    .call("UpdateWalkSpeedMultiplier", &OrvanelAnimationTester::UpdateWalkSpeedMultiplier)
    .call("UpdateRunSpeedMultiplier", &OrvanelAnimationTester::UpdateRunSpeedMultiplier)
    .call("UpdateFrozen", &OrvanelAnimationTester::UpdateFrozen)
    .call("UpdateLayDown", &OrvanelAnimationTester::UpdateLayDown);

/// The hero's companion.
struct QuellipAnimationTester : AnimationTester {
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }
    void UpdateJump()
    {
        if (_jump)
            SetTrigger("jump");
    }
    void UpdateTalking() { Set("isTalking", _isTalking); }

    float _movementSpeed = 0;
    bool _jump = false;
    bool _isTalking = false;
};

COMPONENT(QuellipAnimationTester)
    .base<AnimationTester>()
    .field("movementSpeed", &QuellipAnimationTester::_movementSpeed)
    .field("jump", &QuellipAnimationTester::_jump)
    .field("isTalking", &QuellipAnimationTester::_isTalking)
    .call("UpdateSpeed", &QuellipAnimationTester::UpdateSpeed)
    .call("UpdateJump", &QuellipAnimationTester::UpdateJump)
    .call("UpdateTalking", &QuellipAnimationTester::UpdateTalking);

/// A turtle.
struct TurtleAnimationTester : AnimationTester {
    // Independent of the speed: submerging doesn't send movementSpeed again, so the animator goes
    // on with the last speed it was given.
    void UpdateSubmerged() { Set("isSubmerged", _isSubmerged); }
    void UpdateSpeed() { Set("movementSpeed", _movementSpeed); }

    bool _isSubmerged = false;
    float _movementSpeed = 0;
};

COMPONENT(TurtleAnimationTester)
    .base<AnimationTester>()
    .field("isSubmerged", &TurtleAnimationTester::_isSubmerged)
    .field("movementSpeed", &TurtleAnimationTester::_movementSpeed)
    .call("UpdateSubmerged", &TurtleAnimationTester::UpdateSubmerged)
    .call("UpdateSpeed", &TurtleAnimationTester::UpdateSpeed);
