/*
 * Walks an object to the other of two points when a tune completes. With `_onlyMoveWithPlayer` the
 * trip needs the player on a moving object, and saving is blocked until the arrival. If he leaves
 * an object that has an `_anim`, a second Toggle on the way sends it back, and that arrival resets
 * the tune without triggering the effects of a completed move.
 */
#include "tunes/movers/TuneToggleMover.h"

#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "movement/mover/CharacterAnimation.h"

COMPONENT(TuneToggleMover)
    .base<TuneToggle>()
    .with(WalkingMove::describe)
    .needs("movingObject", &TuneToggleMover::_movingObject)
    .needs("startPoint", &TuneToggleMover::_startPoint)
    .needs("endPoint", &TuneToggleMover::_endPoint)
    .field("onlyMoveWithPlayer", &TuneToggleMover::_onlyMoveWithPlayer)
    .field("onMoveCompleteEffects", &TuneToggleMover::_onMoveCompleteEffects);

void TuneToggleMover::SetState(bool atEnd)
{
    Transform& moved = _movingObject->transform();
    Tween::KillAll(moved);
    moved.SetPosition((atEnd ? _endPoint : _startPoint)->transform().position());
}

void TuneToggleMover::OnTuneComplete()
{
    if (!MayStart())
        return ResetTune();
    if (_onlyMoveWithPlayer) { // a game that was saved on the way would go on in the middle of the water
        // Comes before Toggle flips `_forward`, so that the save holds the side from which the
        // trip sets out.
        SaveManager::Save();
        SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Transporter,
                                               "transporter '" + object().path() + "'");
    }
    Toggle();
}

void TuneToggleMover::Move(bool toEnd)
{
    const SceneObject* goal = toEnd ? _endPoint : _startPoint;
    if (!_movingObject || !goal)
        return;
    // `_moveDuration` is meant for the whole way. With 4 seconds, an object that turns back after
    // a quarter of it needs 4 * 0.25 = 1 second.
    Walk(this, _movingObject->transform(), goal->transform().position(), _moveDuration * ShareTo(*goal),
         {this, &TuneToggleMover::OnMoveComplete}, {this, &TuneToggleMover::OnMovementUpdated});
}

void TuneToggleMover::OnMovementUpdated()
{
    OnMoveTweenUpdated(progress());
    if (!_anim || _isReturning || MayStart())
        return;
    // Set before Toggle: the walk back reports updates too, and the flag stops them at the check
    // above instead of turning the object again.
    _isReturning = true;
    Toggle();
}

void TuneToggleMover::OnMoveComplete()
{
    // Read and cleared together, as the flag belongs to one trip. Left set, it would let MayStart
    // agree with nobody aboard.
    bool hasReturned = std::exchange(_isReturning, false);
    if (_onlyMoveWithPlayer)
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Transporter);
    if (hasReturned)
        ResetTune();
    else
        OnArrival();
    OnMoveTweenComplete();
    if (!hasReturned)
        TriggerAll(_onMoveCompleteEffects);
}

bool TuneToggleMover::MayStart() const
{
    if (!_onlyMoveWithPlayer || _isReturning)
        return true;
    return Messenger::Ask<QPlayerOnMovingObject>().currentPlatform;
}

float TuneToggleMover::progress() const
{
    constexpr float rounding = 1e-4f; // of places below others
    if (!_movingObject || !_startPoint || !_endPoint)
        return 0;
    // The division could give slightly less than 1 at the end, so a place this close counts as
    // there.
    bool isThere =
        glm::distance(_movingObject->transform().position(), _endPoint->transform().position()) < rounding;
    return isThere ? 1 : ShareTo(*_startPoint);
}

float TuneToggleMover::ShareTo(const SceneObject& point) const
{
    if (!_startPoint || !_endPoint)
        return 0;
    float way = glm::distance(_startPoint->transform().position(), _endPoint->transform().position());
    float left = glm::distance(_movingObject->transform().position(), point.transform().position());
    // With points 10 apart and the object 4 from the start, the share is 0.4 to the start. Two
    // points in one place give 0 instead of a division by zero.
    return way > 0 ? left / way : 0;
}
