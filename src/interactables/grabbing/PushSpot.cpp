/*
 * Measures how long the hero holds the spot and topples it once the push time is reached. OnGrab
 * stores the start, OnUpdate compares it with the clock and OnRelease clears it, so a new grab
 * starts from zero. SetState announces and shows the result, in play as well as after loading.
 * Load only stores the flag, so it has to come before ManualStart to be shown.
 */
#include "interactables/grabbing/PushSpot.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "player/interaction/ButtonPrompt.h"

COMPONENT(PushSpot)
    .base<SimpleGrabableBase>()
    .field("animator", &PushSpot::_animator)
    .field("pushTime", &PushSpot::_pushTime)
    .field("overrideSpeed", &PushSpot::_overrideSpeed)
    .field("animationBool", &PushSpot::_animationBool)
    .field("completeAnimationTrigger", &PushSpot::_completeAnimationTrigger)
    .field("standPosition", &PushSpot::_standPosition)
    .field("standPositions", &PushSpot::_standPositions)
    .field("useMirroredAnimBool", &PushSpot::_useMirroredAnimBool)
    .field("pushingSound", &PushSpot::_pushingSound)
    .field("tippingSound", &PushSpot::_tippingSound);

bool PushSpot::CanInteract(IInteractor& interactor)
{
    return !_isComplete && SimpleGrabableBase::CanInteract(interactor);
}

// ---- Pushing ----

void PushSpot::OnGrab(IInteractor& interactor)
{
    SimpleGrabableBase::OnGrab(interactor);
    _grabTime = Time::now();
    // The prompt gets the same time that OnUpdate measures, so both end together.
    ButtonPrompt::SetDuration(_pushTime);
    // With a tipping sound, the pushing sound accompanies the push. Without one, it is kept for
    // the fall in SetState.
    if (_tippingSound)
        AudioUtils::StartSound(_pushingSound);
}

bool PushSpot::OnRelease(IInteractor& interactor, bool force)
{
    if (!SimpleGrabableBase::OnRelease(interactor, force))
        return false;
    _grabTime = -1;
    if (_tippingSound)
        AudioUtils::StopSound(_pushingSound);
    return true;
}

void PushSpot::OnUpdate()
{
    // The test for -1 is needed: at time 10 with a push time of 3, an untouched spot would
    // otherwise count 11 seconds and fall.
    if (!_isComplete && _grabTime != -1 && Time::now() - _grabTime >= _pushTime)
        SetState(true, true);
}

Vector3 PushSpot::GetNewPosition(Vector3 oldPosition, Vector2, float, float& speed, Vector3& forward)
{
    speed = _overrideSpeed;
    const SceneObject* place = NearestStandPosition(oldPosition);
    if (!place)
        return oldPosition;
    forward = place->transform().forward();
    return place->transform().position();
}

const SceneObject* PushSpot::NearestStandPosition(Vector3 position)
{
    auto distanceTo = [&](const SceneObject* place) {
        return glm::distance(place->transform().position(), position);
    };
    // The main place wins a tie, since a further one must be strictly nearer. At 1.0 against 0.8
    // the further one is taken and mirrored. Without a main place, the nearest further one is
    // used.
    const SceneObject* nearest = _standPosition;
    bool isMirrored = false;
    for (const Ref<SceneObject>& each : _standPositions)
        if (each && (!nearest || distanceTo(each) < distanceTo(nearest))) {
            nearest = each;
            isMirrored = true;
        }
    if (isMirroring())
        _animator->SetBool(_useMirroredAnimBool, isMirrored);
    return nearest;
}

// ---- Falling ----

void PushSpot::SetState(bool isPushed, bool isAnimated)
{
    // Set before the events, so listeners that ask already see the new state. They are also called
    // when ManualStart shows a loaded state, not only on a fall.
    _isComplete = isPushed;
    OnCompleteChanged()();
    if (isPushed)
        OnComplete()();

    // Nothing falls before the hero's eyes here, so there is no sound and no holder is released.
    if (!isPushed || !isAnimated) {
        if (_animator) {
            _animator->SetBool("isFalling", isPushed);
            _animator->SetTrigger("Reset");
        }
        return;
    }
    if (_tippingSound)
        AudioUtils::StopSound(_pushingSound);
    AudioUtils::PlaySound(_tippingSound ? _tippingSound : _pushingSound);
    if (IInteractor* holder = curentInteractor()) {
        // The trigger goes first, while he still holds the spot. The release then clears the grab
        // time through OnRelease.
        if (holder->Anim() && !_completeAnimationTrigger.empty())
            holder->Anim()->SetTrigger(_completeAnimationTrigger);
        holder->Release(false);
    }
    if (_animator)
        _animator->SetBool("isFalling", true);
}

// ---- What is saved ----

/// Shows what was loaded.
Routine PushSpot::ManualStart()
{
    SetState(_isComplete, false);
    co_return;
}

void PushSpot::Save(SaveData& data)
{
    data.SetBool("Pushed", _isComplete);
    // The side is otherwise chosen only while somebody pushes, so a fallen thing would lose it on
    // loading.
    if (isMirroring())
        data.SetBool("isMirrored", _animator->GetBool(_useMirroredAnimBool));
}

void PushSpot::Load(const SaveData& data)
{
    _isComplete = data.GetBool("Pushed");
    if (isMirroring())
        _animator->SetBool(_useMirroredAnimBool, data.GetBool("isMirrored"));
}
