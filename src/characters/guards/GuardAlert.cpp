/*
 * Carries an alarm from one guard to others. The calling state stops its guard and, after a delay,
 * dispatches one message; each listening event decides whether it is meant and keeps the caller
 * and the player. The state that looks up reads both from the event that triggered it, and turns
 * its guard that way.
 */
#include "characters/guards/GuardAlert.h"

#include "ai/minds/MindPage.h"
#include "characters/guards/GuardSight.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

#include <algorithm>
#include <array>

COMPONENT(GuardAlertEvent)
    .field("triggerFromOtherParks", &GuardAlertEvent::_triggerFromOtherParks)
    .field("reactToForced", &GuardAlertEvent::_reactToForced);

COMPONENT(AlertBehaviour)
    .base<ParkGuardBehaviour>()
    .field("duration", &AlertBehaviour::_duration)
    .field("delayAlertTrigger", &AlertBehaviour::_delayAlertTrigger)
    .field("forcedGuards", &AlertBehaviour::_forcedGuards);

static const MindWords words[] = {
    {"another guard calls him by name", "GuardAlertEvent", {{"reactToForced", true}}},
    {"another guard calls", "GuardAlertEvent"},
    {"calls the other guards", "AlertBehaviour", {{"enableFov", true}}},
    {"turns to whoever calls", "AlertedBehaviour", {{"enableFov", true}}},
};

// ---- Hearing others ----

Routine GuardAlertEvent::ManualAwake()
{
    _guard = GetInParents<ParkGuardNewAI>(true);
    Messenger::AddListener<NGuardAlert, &GuardAlertEvent::OnGuardAlert>(this);
    co_return;
}

void GuardAlertEvent::OnGuardAlert(NGuardAlert& message)
{
    // Without a guard there is nobody to alert, and his own call comes back to him as well. Parks
    // are compared unless calls from others are let in.
    if (!_guard || message.guard == _guard ||
        (!_triggerFromOtherParks && message.guard->park() != _guard->park()))
        return;
    const std::vector<ParkGuardNewAI*>& called = message.forcedGuards;
    bool isCalled = std::find(called.begin(), called.end(), _guard.get()) != called.end();
    // A listener hears either calls that name its guard or calls that do not. If a call names A
    // but not B, A's listener with `_reactToForced` takes it, and B's without it.
    if (isCalled != _reactToForced)
        return;
    _alertingGuard = message.guard;
    _alertingPlayer = message.player;
    _alerted = true;
}

// ---- Calling them ----

void AlertBehaviour::InternalOnEnterState(IAIBehaviour*, IAIEvent* triggeredEvent)
{
    mover().Stop();
    _currentDuration = _duration;
    _currentDelay = _delayAlertTrigger;
    _isToCall = true;
    auto* sight = dynamic_cast<PlayerInFovEvent*>(triggeredEvent);
    // Stays null when something other than sight led here; the call then goes out without a
    // player.
    _triggeredPlayer = sight ? sight->triggeredComponent() : nullptr;
}

void AlertBehaviour::InternalUpdateBehaviour()
{
    _currentDuration -= Time::delta();
    _currentDelay -= Time::delta();
    // Goes on after this, so that a call due in the same frame still goes out.
    if (_currentDuration <= 0)
        Complete();
    // The order matters: while the delay runs, the exchange is not reached and the flag stays set.
    // After that it is cleared at once, so there is one call for each time the state is entered.
    if (_currentDelay > 0 || !std::exchange(_isToCall, false))
        return;
    NGuardAlert alert{.guard = &guard(), .player = _triggeredPlayer};
    for (const Ref<ParkGuardNewAI>& each : _forcedGuards)
        alert.forcedGuards.push_back(each);
    Messenger::Dispatch(alert);
}

// ---- Looking up when somebody calls ----

/// Turns to the hero, or else to the guard who called, if he can see one of them from where he stands.
class AlertedBehaviour : public ParkGuardBehaviour {
protected:
    // The heading is taken once, here, and does not follow somebody who moves on. If he sees
    // neither of them, the state ends at once and he is not stopped.
    void InternalOnEnterState(IAIBehaviour*, IAIEvent* triggeredEvent) override
    {
        auto* alert = dynamic_cast<GuardAlertEvent*>(triggeredEvent);
        PlayerCharacter* player = alert ? alert->alertingPlayer() : nullptr;
        ParkGuardNewAI* caller = alert ? alert->alertingGuard() : nullptr;
        _currentDuration = _duration;
        if (player && CanSee(player->object(), player->mover()->position(), _maskPlayer))
            _angleTarget = HeadingTo(player->mover()->position());
        else if (caller && CanSee(caller->object(), caller->mover()->position(), _maskParkElements))
            _angleTarget = HeadingTo(caller->mover()->position());
        else
            return Complete();
        mover().Stop();
    }

    void InternalUpdateBehaviour() override
    {
        // Entering may have completed it already, and then `_angleTarget` is still that of an
        // earlier call.
        if (isComplete())
            return;
        Vector3 angles = Math::ToEuler(mover().rotation());
        // With 0.6 seconds for half a turn and a frame of 0.02 the step is 6 degrees. The lower
        // bound keeps a setting of zero from dividing by zero.
        float step = 180 / std::max(_turnSpeedMax, 0.01f) * Time::delta();
        // Limited both ways, so he does not overshoot: with 4 degrees left and a step of 6 he
        // turns 4.
        angles.y += std::clamp(Math::DeltaAngle(angles.y, _angleTarget), -step, step);
        mover().SetRotation(Math::Euler(angles));

        _currentDuration -= Time::delta();
        if (_currentDuration <= 0)
            Complete();
    }

private:
    friend struct Description<AlertedBehaviour>;

    Vector3 WayTo(Vector3 target) const { return Math::Flat(target - mover().position()); }
    float HeadingTo(Vector3 target) const
    {
        return Math::SignedAngle(Math::forward, WayTo(target), Math::up);
    }
    /// All around him, not only before him.
    bool CanSee(const SceneObject& whom, Vector3 place, LayerMask layers) const
    {
        // Height is left out, so the range is measured flat and the ray runs level at the height
        // of his eyes.
        Vector3 way = WayTo(place);
        float distance = glm::length(way);
        if (distance > guard().fov()->viewRadius())
            return false;
        Ray look{mover().position() + Math::up * _searchOffsetY, Math::Normalize(way)};
        std::array<Hit, 16> hits;
        auto end = hits.begin() + Physics::RayCastAll(hits, look, distance, layers);
        // Others may stand in front, so all hits are searched for the one sought; the array holds
        // 16 of them.
        bool isThere =
            std::any_of(hits.begin(), end, [&](const Hit& hit) { return &hit.collider->object() == &whom; });
        // Cast over the same distance, so a wall behind the one he looks for does not hide him.
        return isThere && !Physics::RayCast(look, distance, _maskObstacles);
    }

    float _searchOffsetY = 1;   // how high his eyes are
    float _turnSpeedMax = 0.6f; // seconds for half a turn
    float _duration = 0.6f;
    LayerMask _maskPlayer{Layers::Mask("Player")};
    LayerMask _maskParkElements{Layers::Mask("Guard")}; // where other guards are found
    LayerMask _maskObstacles{Layers::Mask("Wall")};     // what hides them

    float _currentDuration = 0;
    float _angleTarget = 0;
};
COMPONENT(AlertedBehaviour)
    .base<ParkGuardBehaviour>()
    .field("searchOffsetY", &AlertedBehaviour::_searchOffsetY)
    .field("turnSpeedMax", &AlertedBehaviour::_turnSpeedMax)
    .field("duration", &AlertedBehaviour::_duration)
    .field("maskPlayer", &AlertedBehaviour::_maskPlayer)
    .field("maskParkElements", &AlertedBehaviour::_maskParkElements)
    .field("maskObstacles", &AlertedBehaviour::_maskObstacles);
