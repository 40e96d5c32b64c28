/*
 * Sends a bee out when the hero enters a spot, lets it chase and then hold him, and ends that when
 * time, distance or a completed trigger says so. Control runs from OnHeroEnter through Wake and,
 * after a delay, Chase; OnUpdate then watches the flight and moves on to Catch or GiveUp. GiveUp
 * and OnCompleted both pass through Release, which lifts the hold and leaves _isReturning set
 * until the next Chase. These steps share the flags and _startTime, so a change to one of them
 * touches several stages.
 */
#include "characters/creatures/SwarmingBee.h"
#include "core/utils/FindHero.h"
#include "core/utils/HeroVolume.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/run/Time.h"
#include "engine/tween/TweenSlot.h"
#include "movement/mover/CharacterMover.h"
#include "player/PlayerCharacter.h"
#include "tunes/TuneTarget.h"

/// A spot that a bee guards: it comes out when the hero does, and holds him until he sings it to sleep or it has had
/// enough. Code never asks for it, so it has no header.
struct AnnoyingInsectController : HeroVolume<>, IInteractionBlocker, IOrvanelBehaviour {
    // Counts only while this object is registered with the hero's interaction blocker, which Catch
    // does and Release undoes.
    PlayerInteraction blockedInteractions() const override
    {
        using enum PlayerInteraction;
        return Move | Jump | JumpFromPlatform | Sprint;
    }

    Routine ManualStart() override
    {
        if (_completeTrigger)
            _completeTrigger->OnComplete().Add(this, &AnnoyingInsectController::OnCompleted);
        if (_tuneTarget) {
            // The time limit is suspended during a tune and starts afresh when the tune stops.
            // With a limit of 12, a hero caught at 100 s who plays from 105 to 110 is let go after
            // 122, not after 112.
            _tuneTarget->OnStartTuneEffect().Add(this, [this](Tune, int) { _timeoutPaused = true; });
            _tuneTarget->OnStopTuneEffect().Add(this, [this](Tune) {
                _timeoutPaused = false;
                _startTime = Time::now();
            });
        }
        _swarmingBee->object().SetActive(false);
        Mark(false);
        co_return;
    }

    // ---- It comes ----

    void OnHeroEnter() override
    {
        if (_completeTrigger && _completeTrigger->isComplete())
            return;
        _currentPlayer = FindHero();
        // Entering again while the bee is out refreshes _currentPlayer but does not wake the bee a
        // second time.
        if (!std::exchange(_hasEntered, true))
            Wake();
    }

    void Wake()
    {
        _swarmingBee->object().SetActive(true);
        // Release leaves the listener in place when the sleep tune has started, so an old one may
        // still be there. It is ended before the new one is added.
        _lullaby.End();
        _lullaby.To(_swarmingBee->onSleepStarted, this, &AnnoyingInsectController::OnSleepStarted);
        _swarmingBee->Activate();
        // Sleep stays switched off while the bee rises and waits; Chase switches it on.
        _swarmingBee->SetSleepReacting(false);
        _swarmingBee->AscendTo(transform().position() + Math::up * _ascendOffset);
        _followDelay =
            Tween::Call(this, _waitBeforeFollowTime, &AnnoyingInsectController::Chase).SetRealTime();
    }

    void Chase()
    {
        if (!_currentPlayer)
            return;
        _swarmingBee->SetSleepReacting(true);
        _isReturning = false;
        _isOnItsWay = true;
        _startTime = Time::now();
        // The first radius is the trigger distance, so reaching that ring is what OnUpdate takes
        // for a catch. Catch then changes to the bee's own circling radius.
        SwarmAt(_triggerDistance);
    }

    void SwarmAt(float radius)
    {
        _swarmingBee->ResetRadiusAndOverrider(radius);
        _swarmingBee->SetSwarmingCenter(&_currentPlayer->object(), _swarmingHeightOffset);
    }

    // ---- It has him ----

    void OnUpdate() override
    {
        if (!_currentPlayer || _isReturning)
            return;
        Vector3 bee = _swarmingBee->transform().position();
        // A negative _startTime means that no clock is running, so it must be ruled out before the
        // subtraction means anything.
        bool isTimeOver = _startTime > 0 && !_timeoutPaused && Time::now() - _startTime > _maxFollowTime;
        // The leash is measured from the spot to the bee, not to the hero. The catch below has a
        // slack of 0.01: with a trigger distance of 1, a bee at 1.005 has arrived.
        if (isTimeOver || glm::distance(bee, transform().position()) > _maxFollowRadius)
            GiveUp();
        else if (_isOnItsWay && _swarmingBee->mover()->distanceToTarget() <= _triggerDistance + 0.01f)
            Catch();
    }

    void Catch()
    {
        _isOnItsWay = false;
        SwarmAt(_swarmingBee->circlingRadius());
        _currentPlayer->interactionBlocker()->AddInteractionBlocker(this);
        Mark(true);
        // The clock starts again here, so the time spent on the chase is not taken off the time he
        // is held.
        _startTime = Time::now();
    }

    /// What shows the player that he is held.
    void Mark(bool isCaught)
    {
        for (ParticleSystem* each : {_particlesCenter.get(), _trail.get()})
            if (each)
                each->emits = isCaught;
    }

    // ---- It lets go ----

    void Release()
    {
        _isReturning = true;
        _isOnItsWay = false;
        Mark(false);
        auto* blocker = _currentPlayer ? _currentPlayer->interactionBlocker() : nullptr;
        // Release may run before any catch, and again from OnSleepStarted after it has already
        // run, so it asks whether the block is there before removing it.
        if (blocker && blocker->HasInteractionBlocker(this))
            blocker->RemoveInteractionBlocker(this);
        // Once the sleep tune has started the listener must stay: OnSleepStarted(false) then calls
        // Release again, and that second pass ends it.
        if (!_isSleepTuneStarted)
            _lullaby.End();
    }

    void GiveUp()
    {
        _startTime = -1;
        // Lets the next entry wake the bee again. OnCompleted leaves this flag set.
        _hasEntered = false;
        _swarmingBee->StopFollowing();
        Release();
    }

    void OnCompleted()
    {
        // A Chase still waiting would clear _isReturning and send the bee after the hero once
        // more.
        _followDelay.Kill();
        Release();
    }

    void OnSleepStarted(bool started)
    {
        _isSleepTuneStarted = started;
        if (!started && _isReturning)
            Release();
    }

    void OnDisable() override
    {
        _followDelay.Kill();
        // If the bee is out, the hero may be held; giving up here keeps him from staying blocked
        // by a disabled spot.
        if (_hasEntered && _swarmingBee)
            GiveUp();
    }

    void OnLateUpdate() override
    {
        if (_particlesCenter && _particlesCenter->emits && _currentPlayer)
            _particlesCenter->transform().SetPosition(_currentPlayer->transform().position());
    }

    Ref<ICompleteStateProvider> _completeTrigger; // then it stays away
    Ref<SwarmingBee> _swarmingBee;
    float _swarmingHeightOffset = 1.25f; // above the hero
    float _ascendOffset = 2;             // above the spot, at first
    float _waitBeforeFollowTime = 1;     // real seconds
    float _maxFollowRadius = 20;         // from the spot
    float _maxFollowTime = 12;           // seconds without a tune
    float _triggerDistance = 1;
    Ref<TuneTarget> _tuneTarget;
    Ref<ParticleSystem> _trail; // behind the bee, while it has him
    Ref<ParticleSystem> _particlesCenter;

    Ref<PlayerCharacter> _currentPlayer;
    bool _hasEntered = false;
    bool _isOnItsWay = false;
    bool _isReturning = false;
    bool _isSleepTuneStarted = false;
    bool _timeoutPaused = false;
    double _startTime = -1;
    TweenSlot _followDelay;
    Listening _lullaby;
};

// Only the bee is required. The trigger, the tune target and both particle systems are tested for
// null before use.
COMPONENT(AnnoyingInsectController)
    .field("completeTrigger", &AnnoyingInsectController::_completeTrigger)
    .needs("swarmingBee", &AnnoyingInsectController::_swarmingBee)
    .field("swarmingHeightOffset", &AnnoyingInsectController::_swarmingHeightOffset)
    .field("ascendOffset", &AnnoyingInsectController::_ascendOffset)
    .field("waitBeforeFollowTime", &AnnoyingInsectController::_waitBeforeFollowTime)
    .field("maxFollowRadius", &AnnoyingInsectController::_maxFollowRadius)
    .field("maxFollowTime", &AnnoyingInsectController::_maxFollowTime)
    .field("triggerDistance", &AnnoyingInsectController::_triggerDistance)
    .field("tuneTarget", &AnnoyingInsectController::_tuneTarget)
    .field("trail", &AnnoyingInsectController::_trail)
    .field("particlesCenter", &AnnoyingInsectController::_particlesCenter);
