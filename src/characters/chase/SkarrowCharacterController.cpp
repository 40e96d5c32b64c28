/*
 * Decides anew on each update where the Skarrow goes: to an explicit target if it has one, else to
 * a burning fire near the hero, else after the hero himself. Each of these sets both target and
 * speed on the mover, so no speed is left over from another. SetTarget and SetPlayer switch
 * between being sent away and hunting, and the saver at the end carries an explicit target over
 * into a loaded game.
 */
#include "characters/chase/SkarrowCharacterController.h"

#include "core/utils/FindHero.h"
#include "core/utils/Nearest.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "levels/LevelManager.h"
#include "player/PlayerCharacter.h"

RECORD(FloatMapperData)
    .field("fromMin", &FloatMapperData::_fromMin)
    .field("fromMax", &FloatMapperData::_fromMax)
    .field("toMin", &FloatMapperData::_toMin)
    .field("toMax", &FloatMapperData::_toMax);

COMPONENT(SkarrowFireSpotDettector);

COMPONENT(SkarrowCharacterController)
    .needs("mover", &SkarrowCharacterController::_mover)
    .field("fireSpotDettector", &SkarrowCharacterController::_fireSpotDettector)
    .field("fireSpotTrackingOffsett", &SkarrowCharacterController::_fireSpotTrackingOffsett)
    .field("maxFirespotPlayerDistance", &SkarrowCharacterController::_maxFirespotPlayerDistance)
    .field("followDistance", &SkarrowCharacterController::_followDistance)
    .field("outOfScreenDistance", &SkarrowCharacterController::_outOfScreenDistance)
    .field("outOfScreenSpeedModifier", &SkarrowCharacterController::_outOfScreenSpeedModifier)
    .field("useDeathCountSpeedModifier", &SkarrowCharacterController::_useDeathCountSpeedModifier)
    .field("deathCountSpeedModifier", &SkarrowCharacterController::_deathCountSpeedModifier);

float FloatMapperData::Map(float value, bool clamp) const
{
    if (clamp)
        value = Math::Clamp(value, _fromMin, _fromMax);
    // An empty first range counts as share 0 instead of dividing by zero. From 0..10 to 1..0.5, a
    // value of 5 gives 0.75 and 20 gives 0.5, whether clamp is set or not.
    float share = _fromMin == _fromMax ? 0 : Math::Clamp01((value - _fromMin) / (_fromMax - _fromMin));
    return Math::Lerp(_toMin, _toMax, share);
}

bool SkarrowFireSpotDettector::TryGetClosestFirespot(FireSpot*& closest,
                                                     const std::function<bool(const FireSpot&)>& filter) const
{
    // Nearest to the detector itself, not to the hero; how near the hero is can only matter
    // through the filter.
    closest = Nearest(components(), transform().position(), filter);
    return closest;
}

// ---- What it is after ----

int& SkarrowCharacterController::deathCounter()
{
    struct Count {
        int catches = 0;
    };
    // One count for all Skarrows, handed out by reference so that the zone that catches him can
    // raise it in place.
    static PerRun<Count> count;
    return count->catches;
}

void SkarrowCharacterController::SetTarget(Vector3 target)
{
    _explicitTarget = target;
    // An overrider, such as the one of a path zone, would otherwise go on leading the mover. That
    // zone doesn't come back in either while there is an explicit target.
    _mover->ClearTargetOverriders();
}

void SkarrowCharacterController::SetPlayer(PlayerCharacter* player)
{
    _player = player;
    // Without this the old target would still win in the update. A null player is allowed: the
    // update then looks for the hero itself.
    _explicitTarget.reset();
}

void SkarrowCharacterController::OnUpdate()
{
    if (!LevelManager::isReady() || !_mover)
        return;
    // Asked before the hero is looked for, so a creature that was sent away walks on even when
    // there is none.
    if (_explicitTarget)
        return GoTo(*_explicitTarget);
    if (!_player)
        _player = FindHero();
    if (!_player)
        return;
    if (const FireSpot* fire = FindFire())
        WatchFire(*fire);
    else
        Follow();
}

void SkarrowCharacterController::GoTo(Vector3 target)
{
    _mover->SetTarget(target, 0);
    _mover->SetSpeedModifier(1);
}

FireSpot* SkarrowCharacterController::FindFire() const
{
    // Needs _player, which the update has checked before it calls this. The distance is from fire
    // to hero, and exactly the maximum is already too far.
    auto isProtecting = [&](const FireSpot& fire) {
        return fire.isLitt() && glm::distance(fire.transform().position(), _player->mover()->position()) <
                                    _maxFirespotPlayerDistance;
    };
    FireSpot* fire = nullptr;
    if (_fireSpotDettector)
        _fireSpotDettector->TryGetClosestFirespot(fire, isProtecting);
    return fire;
}

/// It stops where the light begins.
void SkarrowCharacterController::WatchFire(const FireSpot& fire)
{
    Vector3 position = _mover->position(), spot = fire.transform().position();
    float distance = glm::distance(position, spot);
    // With an offset of 2 and the creature 10 away, the goal lies 2 from the fire on the line
    // towards the creature. If it is only 1 away, it stays where it is and doesn't back off.
    Vector3 goal = distance <= _fireSpotTrackingOffsett
                       ? position
                       : Math::MoveTowards(spot, position, _fireSpotTrackingOffsett);
    _mover->SetTarget(goal, true, 0);
    _mover->SetSpeedModifier(1);
}

void SkarrowCharacterController::Follow()
{
    Vector3 player = _player->mover()->position();
    // By default a distance of 9 gives speed 5, while exactly 8 still gives 1.
    float speed =
        glm::distance(player, _mover->position()) > _outOfScreenDistance ? _outOfScreenSpeedModifier : 1;
    // Multiplies the speed for falling behind: 5 with a factor of 0.8 makes 4. Catches beyond the
    // end of the first range change nothing more.
    if (_useDeathCountSpeedModifier)
        speed *= _deathCountSpeedModifier.Map(float(deathCounter()), true);
    _mover->SetSpeedModifier(speed);
    _mover->SetTarget(player, _followDistance);
}

// ---- Once it is tame ----

/// Keeps where the creature was sent.
struct FriendlySkarrowSaver : Saver {
    void Save(SaveData& data) override
    {
        if (!_skarrow)
            return;
        // Written even when false, so Load knows whether there is a position to read.
        data.SetBool("HasTarget", _skarrow->hasTarget());
        if (_skarrow->hasTarget())
            data.SetVector3("Target", *_skarrow->target());
    }

    void Load(const SaveData& data) override
    {
        // Goes through SetTarget, so overriders are cleared as well. Without a saved target the
        // creature is left as it is.
        if (data.GetBool("HasTarget"))
            _skarrow->SetTarget(data.GetVector3("Target"));
    }

    Ref<SkarrowCharacterController> _skarrow;
};

COMPONENT(FriendlySkarrowSaver).base<Saver>().needs("skarrow", &FriendlySkarrowSaver::_skarrow);
