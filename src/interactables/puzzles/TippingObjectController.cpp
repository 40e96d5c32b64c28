/*
 * Tips an object towards the heavier of two weighed sides and turns it back when the balance
 * changes. The detectors' events just set a flag; the next OnUpdate() compares the weights, picks
 * the goal and moves _tippingT towards it, and Turn() makes a rotation of that fraction. The rest
 * rotation has to be known before the first turn, whether a load or ManualAwake() comes first.
 */
#include "interactables/puzzles/TippingObjectController.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/navigation/MovingPlatform.h"

COMPONENT(TippingObjectController)
    .base<Saver>()
    .needs("lowerWeightDettector", &TippingObjectController::_lowerWeightDettector)
    .needs("upperWeightDettector", &TippingObjectController::_upperWeightDettector)
    .needs("tippingObject", &TippingObjectController::_tippingObject)
    .needs("tippedPosition", &TippingObjectController::_tippedPosition)
    .field("tippingTime", &TippingObjectController::_tippingTime)
    .field("blockJumpWhileObjectMoves", &TippingObjectController::_blockJumpWhileObjectMoves)
    .field("platform", &TippingObjectController::_platform)
    .field("tippingSound", &TippingObjectController::_tippingSound);

void TippingObjectController::Save(SaveData& data)
{
    data.SetBool("Tipped", _isTipped);
    data.SetFloat("TippingT", _tippingT);
}

void TippingObjectController::Load(const SaveData& data)
{
    _isTipped = data.GetBool("Tipped");
    _tippingT = Math::Clamp01(data.GetFloat("TippingT"));
    // Taken before Turn() overwrites the rotation. ManualAwake() then finds it filled and leaves
    // it, or a loaded, tipped pose would count as rest.
    RememberRest();
    Turn(); // before the hero is put where he stood on it
}

Routine TippingObjectController::ManualAwake()
{
    RememberRest();
    _lowerWeightDettector->onChanged().Add(this, &TippingObjectController::OnWeightsChanged);
    _upperWeightDettector->onChanged().Add(this, &TippingObjectController::OnWeightsChanged);
    OnWeightsChanged(); // what lies there has come before
    co_return;
}

/// As it was authored. A saved state may come first.
void TippingObjectController::RememberRest()
{
    if (_origRotation)
        return;
    const Transform &moving = _tippingObject->transform(), &tipped = _tippedPosition->transform();
    auto slope = [this](const Transform& of) {
        return Math::SignedAngle(of.up(), transform().up(), transform().forward());
    };
    _origRotation = moving.rotation();
    // With the object at 20 degrees and the tipped position at -20 this is false, and a heavier
    // upper side tips it; with the two swapped, a heavier lower side does.
    _reversedTipping = slope(moving) < slope(tipped);
}

/// Only once all that came or went in this frame has been weighed: after a load everything arrives at once, and a balance
/// must stay as it was.
void TippingObjectController::Weigh()
{
    auto weightOn = [](const Ref<INotifyingFloatProvider>& side) { return side ? side->floatValue() : 0; };
    float lower = weightOn(_lowerWeightDettector), upper = weightOn(_upperWeightDettector);
    if (lower == upper)
        return;
    bool tips = (lower < upper) != _reversedTipping;
    if (tips == _isTipped)
        return;
    AudioUtils::PlaySound(_tippingSound);
    _isTipped = tips;
}

void TippingObjectController::OnUpdate()
{
    if (std::exchange(_hasNewWeights, false))
        Weigh();
    float goal = _isTipped ? 1 : 0;
    // Comes before the early return, so that the update after the arrival lifts the block again.
    BlockJump(_tippingT != goal);
    if (_tippingT == goal)
        return;
    // With a time of 2 and a frame of 0.1 seconds the step is 0.05. Clamping at the goal makes
    // _tippingT equal it exactly, which the comparisons above need to end the movement.
    float step = _tippingTime > 0 ? Time::delta() / _tippingTime : 1;
    _tippingT = _isTipped ? std::min(_tippingT + step, goal) : std::max(_tippingT - step, goal);
    Turn();
}

void TippingObjectController::Turn()
{
    if (_tippingObject && _tippedPosition && _origRotation)
        _tippingObject->transform().SetRotation(
            glm::slerp(*_origRotation, _tippedPosition->transform().rotation(), _tippingT));
}

void TippingObjectController::BlockJump(bool block)
{
    if (!_blockJumpWhileObjectMoves || !_platform || block == _isBlockingJump)
        return;
    _isBlockingJump = block;
    _platform->SetBlockPlayerJump(block);
}
