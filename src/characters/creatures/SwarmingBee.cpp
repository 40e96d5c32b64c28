/*
 * Steers a bee by handing its mover one of two goals: a circle round the swarm center, or a
 * straight flight to a place with something to do on arrival. StopFlying takes both off before
 * another is set, so they don't compete. Tune reactors change its speed or send it to sleep, and
 * sleep sets _isComplete, which is saved and keeps it from ascending again.
 */
#include "characters/creatures/SwarmingBee.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "tunes/TuneContracts.h"

COMPONENT(SwarmingBee)
    .base<Saver>()
    .needs("lureReactor", &SwarmingBee::_lureReactor)
    .needs("sleepReactor", &SwarmingBee::_sleepReactor)
    .field("scareReactor", &SwarmingBee::_scareReactor)
    .needs("mover", &SwarmingBee::_mover)
    .field("swarmCenter", &SwarmingBee::_swarmCenter)
    .needs("sleepPosition", &SwarmingBee::_sleepPosition)
    .field("circlingRadius", &SwarmingBee::_circlingRadius)
    .field("circleDirection", &SwarmingBee::_circleDirection)
    .field("lureSpeedModifier", &SwarmingBee::_lureSpeedModifier)
    .field("swarmingSound", &SwarmingBee::_swarmingSound)
    .field("shadowObject", &SwarmingBee::_shadowObject);

Routine SwarmingBee::ManualAwake()
{
    _lureReactor->OnStartTuneEffect().Add(this, [this](Tune, int) { SetHurried(true); });
    _lureReactor->OnStopTuneEffect().Add(this, [this](Tune) { SetHurried(false); });
    if (_scareReactor)
        _scareReactor->OnActiveChanged().Add(this, [this] { SetHurried(_scareReactor->isActive()); });
    _sleepReactor->OnStartTuneEffect().Add(this, [this](Tune, int) { onSleepStarted(true); });
    _sleepReactor->OnStopTuneEffect().Add(this, [this](Tune) { onSleepStarted(false); });
    _sleepReactor->OnComplete().Add(this, &SwarmingBee::FallAsleep);
    _oriPos = transform().position();
    // A bee that is already asleep gets no circle, so _targetOverrider may be null from here on.
    if (!_isComplete)
        ResetRadiusAndOverrider(_circlingRadius);
    co_return;
}

// The bee itself is the modifier, and it is on or off, never stacked: a repeated call with the
// same value changes nothing.
void SwarmingBee::SetHurried(bool isHurried)
{
    if (isHurried == _mover->HasSpeedModifier(this))
        return;
    if (isHurried)
        _mover->AddSpeedModifier(this);
    else
        _mover->RemoveSpeedModifier(this);
}

void SwarmingBee::Activate()
{
    AudioUtils::StartSound(_swarmingSound);
}

void SwarmingBee::Show(bool isVisible)
{
    if (_mover->anim())
        _mover->anim()->SetState("isVisible", isVisible);
    if (_shadowObject)
        _shadowObject->SetActive(isVisible);
}

// ---- Where it flies ----

bool SwarmingBee::Flight::IsWithinTriggerDistance(Vector3 target, Vector3 position) const
{
    constexpr float there = 0.1f; // its height counts, too
    return glm::distance(target, position) <= there;
}

void SwarmingBee::Flight::OnHitTarget(CharacterMover& mover)
{
    mover.RemoveTargetOverrider(this);
    // The callback is moved out before it runs, so it could start another flight without its own
    // function being overwritten under it.
    if (auto arrive = std::exchange(onArrival, {}))
        arrive();
}

// There is a single _flight, so a new flight replaces the one under way, whose arrival callback is
// dropped without being called.
void SwarmingBee::FlyTo(Vector3 place, std::function<void()> onArrival)
{
    StopFlying();
    _flight.place = place;
    _flight.onArrival = std::move(onArrival);
    _mover->SetTargetOverrider(&_flight);
}

void SwarmingBee::StopFlying()
{
    _mover->RemoveTargetOverrider(&_flight);
    _mover->RemoveTargetOverrider(_targetOverrider.get());
}

void SwarmingBee::AscendTo(Vector3 place)
{
    if (_isComplete)
        return;
    Show(true);
    FlyTo(place, [this] {
        // Puts the bee exactly on the place, since arrival already counts from 0.1 away. _canReact
        // is read now and not at the start, so a SetSleepReacting during the ascent still has its
        // effect.
        _mover->SetPosition(_flight.place, _mover->rotation(), true);
        _lureReactor->SetReacting(true);
        _sleepReactor->SetReacting(_canReact);
    });
}

void SwarmingBee::ResetRadiusAndOverrider(float radius)
{
    // The old circle must be off the mover before the assignment below destroys it.
    StopFlying();
    _targetOverrider = std::make_unique<AgentCircleTarget>(
        _swarmCenter, AgentCircleTarget::Way{.radius = radius, .direction = _circleDirection});
    _mover->SetTargetOverrider(_targetOverrider.get());
}

void SwarmingBee::SetSwarmingCenter(SceneObject* center, float heightOffset)
{
    Show(true);
    if (_targetOverrider)
        _targetOverrider->SetTarget(center, heightOffset);
}

// ---- To sleep ----

void SwarmingBee::SetSleepReacting(bool reacting)
{
    // The wish is kept even for a sleeping bee, but its reactor stays off.
    _canReact = reacting;
    _sleepReactor->SetReacting(reacting && !_isComplete);
}

void SwarmingBee::SetReacting(bool reacting)
{
    _lureReactor->SetReacting(reacting);
    _sleepReactor->SetReacting(reacting);
}

void SwarmingBee::StopFollowing()
{
    AudioUtils::StopSound(_swarmingSound);
    SetReacting(false);
    FlyTo(_oriPos, [this] { Hide(); });
}

// _isComplete comes first, as it is what makes AscendTo and SetSleepReacting leave the bee asleep.
void SwarmingBee::FallAsleep()
{
    _isComplete = true;
    AudioUtils::StopSound(_swarmingSound);
    StopFlying();
    SetReacting(false);
    Hide();
}

// Both callers have taken the bee's own goals off the mover by now, so this plain target is what
// remains.
void SwarmingBee::Hide()
{
    _mover->SetTarget(_sleepPosition->transform().position(), 0.1f);
    Show(false);
}

void SwarmingBee::Load(const SaveData& data)
{
    _isComplete = data.GetBool("complete");
    SetReacting(!_isComplete);
    if (!_isComplete)
        return;
    // A loaded sleeper is put straight at its sleeping place, without the flight there.
    _sleepReactor->SetComplete(false, nullptr);
    transform().SetPose(_sleepPosition->transform().position(), Math::identity);
}
