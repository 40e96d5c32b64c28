/*
 * Keeps a guard running to one remembered position. Entering fills it from whoever raised the
 * alarm, each update refreshes it from what he sees, and the mover gets it at intervals. It ends
 * on arrival or after standing still too long, and leaving puts speed and animation back.
 */
#include "characters/guards/ChaseBehaviour.h"

#include "ai/minds/MindPage.h"
#include "characters/guards/GuardAlert.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "player/PlayerCharacter.h"

COMPONENT(ChaseBehaviour)
    .base<ParkGuardBehaviour>()
    .field("fov", &ChaseBehaviour::_fov)
    .field("moveSpeedModifier", &ChaseBehaviour::_moveSpeedModifier)
    .field("updateTargetInterval", &ChaseBehaviour::_updateTargetInterval);

static const MindWords words[] = {{"runs after the hero", "ChaseBehaviour", {{"enableFov", true}}}};

static constexpr float patience = 2; // seconds without getting on

void ChaseBehaviour::InternalOnEnterState(IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent)
{
    // The casts give null for any other event or state, so he can come here from elsewhere. The
    // player named by the call goes first, then the one who startled him; with neither, he has no
    // place to run to until he sees somebody.
    auto* heard = dynamic_cast<GuardAlertEvent*>(triggeredEvent);
    auto* startled = dynamic_cast<AlertBehaviour*>(lastStateBehaviour);
    PlayerCharacter* player = heard ? heard->alertingPlayer() : nullptr;
    if (!player && startled)
        player = startled->triggeredPlayer();
    _lastKnownPosition.reset();
    if (player)
        _lastKnownPosition = player->mover()->position();

    _setTargetTimer = 0;
    _stuckTime = 0;
    mover().SetSpeedModifier(_moveSpeedModifier);
    if (guard().anim())
        guard().anim()->SetState("isChasing", true);
}

void ChaseBehaviour::InternalOnExitState()
{
    mover().SetSpeedModifier(1);
    if (guard().anim())
        guard().anim()->SetState("isChasing", false);
}

void ChaseBehaviour::InternalUpdateBehaviour()
{
    LookForPlayer();
    _setTargetTimer -= Time::delta();
    // At 0.05 seconds and frames of 0.02 the target is sent every third frame. Without a position
    // the timer runs on below zero, so the first sighting is sent at once.
    if (_setTargetTimer <= 0 && _lastKnownPosition) {
        guard().TryMoverSetTarget(*_lastKnownPosition);
        _setTargetTimer = _updateTargetInterval;
    }

    Vector3 position = mover().position();
    // Any step starts the count again, so short stops do not add up.
    _stuckTime = Math::Same(position, _stuckPosition) ? _stuckTime + Time::delta() : 0;
    _stuckPosition = position;
    if (mover().isAtTarget() || _stuckTime >= patience)
        Complete();
}

/// When he sees nobody, he goes on to where he saw somebody last.
void ChaseBehaviour::LookForPlayer()
{
    const FieldOfView& fov = _fov ? *_fov : *guard().fov();
    auto* player = fov.TryGetVisibleRegistry<PlayerCharacter>(
        [this](PlayerCharacter& each) { return guard().IsLegalTargetPosition(each.mover()->position()); });
    if (player)
        _lastKnownPosition = player->mover()->position();
    else if (ParkGuardNewAI* chaser = FarthestChaser(fov))
        _lastKnownPosition = chaser->mover()->position();
}

/// The one in front.
ParkGuardNewAI* ChaseBehaviour::FarthestChaser(const FieldOfView& fov) const
{
    ParkGuardNewAI* farthest = nullptr;
    float distance = 0;
    for (ParkGuardNewAI* each : fov.GetVisible<ParkGuardNewAI>()) {
        Vector3 place = each->mover()->position();
        float length = Math::FlatDistance(place, transform().position());
        // Leaves out himself and those not chasing, and keeps the greatest distance so far: of 3,
        // 8 and 5 it takes 8. At equal distance the first one found stays. Places he may not go to
        // are skipped, as for the hero.
        if (each == &guard() || length <= distance || !each->isChasingPlayer() ||
            !guard().IsLegalTargetPosition(place))
            continue;
        farthest = each;
        distance = length;
    }
    return farthest;
}
