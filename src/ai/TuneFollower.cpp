/*
 * Makes a creature go after the emitter of a tune once its tune effect is complete. That event
 * starts a routine which may play an animation first, then picks the object to follow and gives
 * the mover an AgentCircleTarget, until StopFollow takes it away. ManualAwake has to run before,
 * as it settles the distance and adds the listener.
 */
#include "ai/TuneFollower.h"

#include "ai/agents/Agent.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"
#include "tunes/TuneContracts.h"

COMPONENT(TuneFollower)
    .needs("mover", &TuneFollower::_mover)
    .needs("tuneEffect", &TuneFollower::_tuneEffect)
    .field("followDistance", &TuneFollower::_followDistance)
    .field("easingDistance", &TuneFollower::_easingDistance)
    .field("followDistanceRange", &TuneFollower::_followDistanceRange)
    .field("flying", &TuneFollower::_flying)
    .field("heightOffset", &TuneFollower::_heightOffset)
    .field("onFollowAnimationTrigger", &TuneFollower::_onFollowAnimationTrigger)
    .call("AddTuneFollowingDistance", &TuneFollower::AddTuneFollowingDistance);

Routine TuneFollower::ManualAwake()
{
    if (_followDistance == 1)
        _followDistance = Random::Range(_followDistanceRange.x, _followDistanceRange.y);
    _tuneEffect->OnTuneComplete().Add(this, [this](ITuneEmitter* emitter) { StartFollow(emitter); });
    co_return;
}

void TuneFollower::StartFollow(ITuneEmitter* emitter)
{
    if (emitter)
        _following.Start(this, Follow(emitter));
}

/// It shows first that it has heard.
Routine TuneFollower::Follow(Ref<ITuneEmitter> emitter)
{
    if (!_onFollowAnimationTrigger.empty() && _mover->anim()) {
        _mover->anim()->SetTrigger(_onFollowAnimationTrigger);
        co_await Seconds{0.7f};
    }
    // The emitter may be gone after the wait, so the Ref is tested again.
    if (emitter)
        StartFollow(_flying ? &emitter->flyingAttractionPoint()->object() : &emitter->sceneObject());
}

void TuneFollower::StartFollow(SceneObject* target)
{
    // An errand goes first: target and overrider stay as they are.
    if (const auto* agent = Get<Agent>(); agent && agent->isOnErrand())
        return;
    _tuneTarget = target;
    // The overrider is made once and used again, so easing distance and height offset are those of
    // the first follow. AddTuneFollowingDistance keeps the follow distance up to date.
    if (_targetOverrider)
        _targetOverrider->SetTarget(target);
    else
        _targetOverrider = std::make_unique<AgentCircleTarget>(
            target, AgentCircleTarget::Way{.circlingSpeedModifier = 0.5f,
                                           .heightOffset = _heightOffset,
                                           .followDistance = _followDistance,
                                           .easingDistance = _easingDistance});
    _mover->SetTargetOverrider(_targetOverrider.get());
    _tuneEffect->SetComplete(false, nullptr);
}

void TuneFollower::StopFollow()
{
    // Otherwise a Follow still in its 0.7 second wait would start following after this call.
    _following.Stop();
    _tuneTarget = nullptr;
    if (_targetOverrider)
        _mover->RemoveTargetOverrider(_targetOverrider.get());
    _mover->SetTarget(_mover->position(), 0);
    _tuneEffect->ResetProgress(false);
}

void TuneFollower::AddTuneFollowingDistance(float distance)
{
    // Stored as well, for an overrider made later: 2 and 1.5 more make it start with 3.5.
    _followDistance += distance;
    if (_targetOverrider)
        _targetOverrider->SetFollowDistance(_followDistance);
}

void TuneFollower::DisableReactor()
{
    _tuneEffect->SetReacting(false);
}

void TuneFollower::EnableReactor()
{
    _tuneEffect->SetReacting(true);
}
