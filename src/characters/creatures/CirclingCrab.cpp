/*
 * Runs a crab through snatching a thing, circling with it, putting it down and sleeping at a
 * run-off place. TriggerCircling starts Snatch, which ends in EnableCircling; completion of the
 * sleep reactor calls FallAsleep, and PutDown then leads to Sleep. While it circles, a target
 * overrider steers the mover, and it has to be removed before the crab can run to a plain target.
 * Two saved flags, _isCircling and _complete, tell OnLoaded which stage to rebuild, and
 * ManualAwake fills in what could not be done at that time.
 */
#include "ai/AgentTargets.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "core/utils/FindHero.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "engine/run/RoutineSlot.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "player/PlayerCharacter.h"
#include "tunes/TuneContracts.h"

/// What it is to circle around. "Post" is short for {"target": "Post"}.
struct CirclingCenter {
    Ref<SceneObject> target;
    std::optional<float> heightOffset; // above that; as before unless set

    // Reads as 0 when unset, but the two differ in use: SetCirklingCenter passes on the optional
    // itself, so an unset height is not taken as 0.
    float GetHeightOffset() const { return heightOffset.value_or(0); }
    void SetHeightOffset(float height) { heightOffset = height; }
};

RECORD(CirclingCenter)
    .field("target", &CirclingCenter::target)
    .alone()
    .property("heightOffset", &CirclingCenter::GetHeightOffset, &CirclingCenter::SetHeightOffset);

/// Snatches something and runs in circles with it. The harmonica makes it faster; the flute puts it to sleep, and then
/// it gives the thing back. Code never asks for it, so it has no header.
struct CirclingCrab : Saver, IOrvanelBehaviour, IMovementSpeedModifier {
    // Takes effect only while the crab is registered with the mover, from the start of a lure tune
    // to its stop.
    float speedModifier() const override { return _lureSpeedModifier; }
    bool blockSprint() const override { return false; }

    // ---- Snatching and circling ----

    void TriggerCircling()
    {
        // _isCircling is set only at the end of Snatch, about 0.84 s after it starts, so the
        // running check covers the time until then.
        if (!_isCircling && !_complete && !_snatching.running())
            _snatching.Start(this, Snatch());
    }

    Routine Snatch()
    {
        Animate([](CharacterAnimation& anim) { anim.SetTrigger("pickup"); });
        co_await Seconds{pickupDelay};
        // The swap falls between the two delays, 0.42 s into the animation, and the crab starts to
        // run another 0.42 s later.
        Hold(true);
        co_await Seconds{pickupDelay};
        EnableCircling();
        if (_sleepReactor->isComplete()) // it was sung to before, and won't hear that again
            FallAsleep();
    }

    void EnableCircling()
    {
        _isCircling = true;
        // The listeners are added only here, so tunes before the snatch do not reach the crab.
        // Running this twice would add them twice, which the _isCircling test in TriggerCircling
        // prevents.
        _lureReactor->OnStartTuneEffect().Add(this, [this](Tune, int) { _mover->AddSpeedModifier(this); });
        _lureReactor->OnStopTuneEffect().Add(this, [this](Tune) { _mover->RemoveSpeedModifier(this); });
        _sleepReactor->OnComplete().Add(this, &CirclingCrab::FallAsleep);
        _sleepProgressTrigger->OnProgressChanged().Add(this, [this](float progress, float) {
            Animate([&](CharacterAnimation& anim) { anim.SetFloat("sleepyState", progress); });
        });
        Circle();
    }

    void Circle()
    {
        // Replaces any configured centre, even with null if there is no hero yet.
        if (_circleAroundPlayer) {
            PlayerCharacter* hero = FindHero();
            _circlingCenter = hero ? &hero->object() : nullptr;
        }
        // Leaves _targetOverrider null, which is the sign for ManualAwake to try again after a
        // load.
        if (!_circlingCenter)
            return;
        _targetOverrider = std::make_unique<AgentCircleTarget>(
            _circlingCenter,
            AgentCircleTarget::Way{.radius = _circlingRadius, .direction = _circleDirection});
        if (!_complete)
            _mover->SetTargetOverrider(_targetOverrider.get());
    }

    void SetCirklingCenter(const CirclingCenter& center)
    {
        Animate([](CharacterAnimation& anim) { anim.SetState("isVisible", true); });
        // Changes a circling that is already set up. Without an overrider the new centre is not
        // stored, and only the animation changes.
        if (_targetOverrider)
            _targetOverrider->SetTarget(center.target, center.heightOffset);
    }

    // ---- Giving it back ----

    void FallAsleep()
    {
        // Set first, so that TriggerCircling refuses from here on, while the crab is still putting
        // the thing down.
        _complete = true;
        // The run-off target set in PutDown could not lead the crab while the overrider was in
        // charge.
        if (_targetOverrider)
            _mover->RemoveTargetOverrider(_targetOverrider.get());
        SetReacting(false);
        TriggerPutdown();
    }

    void TriggerPutdown() { Start(PutDown()); }

    Routine PutDown()
    {
        // Holds the crab in place while it puts the thing down; the modifier goes back to 1 before
        // it runs.
        _mover->SetSpeedModifier(0);
        Animate([](CharacterAnimation& anim) { anim.SetTrigger("pickup"); });
        co_await Seconds{pickupDelay};
        // With either object missing there is nothing to swap, and the second delay is dropped as
        // well.
        if (_pickupable && _holdable) {
            Hold(false);
            _pickupable->transform().SetPosition(_mover->position());
            co_await Seconds{pickupDelay};
        }
        _mover->SetSpeedModifier(1);
        _mover->SetTarget(_runOffPosition->transform().position(), 0.1f);
        // Gives the crab time to get going, since one that has not yet moved would look as if it
        // had arrived.
        co_await Seconds{2};
        Vector3 place;
        do { // home may be farther away, or out of reach
            place = _mover->position();
            // Arrival means two equal positions 0.2 s apart: 4.0, 4.3, 4.3 ends at the third
            // reading. With the delays of 0.42, 0.42 and 2 s, sleep comes after 3.04 s at the
            // earliest.
            co_await Seconds{0.2f};
        } while (!Math::Same(_mover->position(), place));
        Sleep();
    }

    /// It has the thing in its claws, or that lies on the ground.
    void Hold(bool isHeld)
    {
        if (_pickupable)
            _pickupable->SetActive(!isHeld);
        if (_holdable)
            _holdable->SetActive(isHeld);
    }

    // Reached at the end of PutDown, and straight from OnLoaded for a crab that was saved as
    // complete.
    void Sleep()
    {
        Animate([](CharacterAnimation& anim) { anim.SetState("isSleeping", true); });
        _mover->SetEnabled(false); // or it would leave the ground that it takes from others
        if (_navmeshObstacleAfterComplete)
            _navmeshObstacleAfterComplete->SetEnabled(true);
    }

    template <class F>
    void Animate(F change)
    {
        // The change runs before Animate returns, so a lambda may capture locals by reference, as
        // the one for sleepyState does. Without an animation it is skipped.
        if (CharacterAnimation* anim = _mover->anim())
            change(*anim);
    }

    void SetReacting(bool reacting)
    {
        _lureReactor->SetReacting(reacting);
        _sleepReactor->SetReacting(reacting);
    }

    // ---- What is saved ----

    Routine ManualAwake() override
    {
        // After a load OnLoaded has already decided whether the thing shows in the claws, and
        // hiding it here would undo that.
        if (!_hasLoaded && _holdable)
            _holdable->SetActive(false);
        if (_isCircling && !_complete && !_targetOverrider) // the hero came after the saved state
            Circle();
        co_return;
    }

    void OnLoaded() override
    {
        _hasLoaded = true;
        SetReacting(!_complete);
        // Resumes circling without the pickup animation. A crab saved in the middle of snatching
        // has _isCircling still false, so it loads as one that has not snatched yet.
        if (!_complete && _isCircling) {
            Hold(true);
            return EnableCircling();
        }
        if (_holdable)
            _holdable->SetActive(false);
        if (!_complete)
            return;
        _sleepReactor->SetComplete(false, nullptr);
        // A crab saved while putting down or running off is already complete, so it loads asleep
        // at the end of its run.
        _mover->SetPosition(_runOffPosition->transform().position(), Math::identity, true);
        Sleep();
    }

    static constexpr float pickupDelay = 0.42f; // seconds

    Ref<ITuneEffect> _lureReactor;
    Ref<ITuneEffect> _sleepReactor;
    Ref<ITuneProgressEffect> _sleepProgressTrigger;
    Ref<CharacterMover> _mover;
    Ref<SceneObject> _circlingCenter;
    Ref<SceneObject> _runOffPosition;
    float _circlingRadius = 1;
    bool _circleAroundPlayer = false;
    CircleDirection _circleDirection = CircleDirection::Any;
    float _lureSpeedModifier = 2;
    Ref<SceneObject> _pickupable; // the thing on the ground
    Ref<SceneObject> _holdable;   // and in its claws
    Ref<NavigationObstacle> _navmeshObstacleAfterComplete;

    bool _complete = false;
    // Stays true after the crab has fallen asleep, so the code that asks whether it is still
    // circling also tests _complete.
    bool _isCircling = false;
    bool _hasLoaded = false;
    RoutineSlot _snatching;
    // Owned here while the mover holds a raw pointer, so it must last as long as the mover uses
    // it.
    std::unique_ptr<AgentCircleTarget> _targetOverrider;
};

// Only the two flags are saved. The listeners, the overrider, the held thing and the sleeping pose
// are rebuilt from them.
COMPONENT(CirclingCrab)
    .base<Saver>()
    .needs("lureReactor", &CirclingCrab::_lureReactor)
    .needs("sleepReactor", &CirclingCrab::_sleepReactor)
    .needs("sleepProgressTrigger", &CirclingCrab::_sleepProgressTrigger)
    .needs("mover", &CirclingCrab::_mover)
    .field("circlingCenter", &CirclingCrab::_circlingCenter)
    .needs("runOffPosition", &CirclingCrab::_runOffPosition)
    .field("circlingRadius", &CirclingCrab::_circlingRadius)
    .field("circleAroundPlayer", &CirclingCrab::_circleAroundPlayer)
    .field("circleDirection", &CirclingCrab::_circleDirection)
    .field("lureSpeedModifier", &CirclingCrab::_lureSpeedModifier)
    .field("pickupable", &CirclingCrab::_pickupable)
    .field("holdable", &CirclingCrab::_holdable)
    .field("navmeshObstacleAfterComplete", &CirclingCrab::_navmeshObstacleAfterComplete)
    .call("TriggerCircling", &CirclingCrab::TriggerCircling)
    .call("TriggerPutdown", &CirclingCrab::TriggerPutdown)
    .call("SetCirklingCenter", &CirclingCrab::SetCirklingCenter)
    .saved("complete", &CirclingCrab::_complete)
    .saved("circling", &CirclingCrab::_isCircling);
