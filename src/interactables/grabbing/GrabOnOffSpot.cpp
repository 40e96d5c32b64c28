/*
 * Keeps the hero at a stand position after the button is let go, until the next press. An unforced
 * release only sets _isInAnimMode and leaves the base's grab in place. The next press reaches
 * GetUp through the input event or through OnGrab, whichever comes first. OnUpdate ends the stay
 * quietly when something else has moved him.
 */
#include "interactables/grabbing/GrabOnOffSpot.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "input/InputManager.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(GrabOnOffSpot)
    .base<SimpleGrabableBase>()
    .field("animator", &GrabOnOffSpot::_animator)
    .needs("standPosition", &GrabOnOffSpot::_standPosition)
    .field("playerAnimBool", &GrabOnOffSpot::_playerAnimBool)
    .field("grabSound", &GrabOnOffSpot::_grabSound)
    .field("releaseSound", &GrabOnOffSpot::_releaseSound);

Routine GrabOnOffSpot::ManualStart()
{
    if (NewControls* controls = InputManager::instance()->input())
        controls->Roaming.Interact.started.Add(this, &GrabOnOffSpot::OnInteractBegin);
    co_return;
}

// ---- Settling in ----

void GrabOnOffSpot::OnGrab(IInteractor& interactor)
{
    // The press that lets him go may also reach the spot as a new grab. A finger on the screen comes only that way.
    if (_isInAnimMode)
        GetUp();
    // The input event may have got him up earlier in this frame and cleared the mode. The frame
    // number still shows that this press is used up, or he would settle in again at once.
    if (_gotUpAt == Time::frame())
        return interactor.Release(true);
    SimpleGrabableBase::OnGrab(interactor);
    TriggerAction();
}

bool GrabOnOffSpot::OnRelease(IInteractor& interactor, bool force)
{
    // Somebody who doesn't hold the spot, such as one turned away in OnGrab, has nothing to undo.
    if (curentInteractor() != &interactor)
        return true;
    if (force)
        return SimpleGrabableBase::OnRelease(interactor, true);
    // The base isn't told, so he remains the current interactor.
    _isInAnimMode = true;
    return true;
}

Vector3 GrabOnOffSpot::GetNewPosition(Vector3 oldPosition, Vector2, float, float& speed, Vector3& forward)
{
    speed = 2;
    if (!_standPosition)
        return oldPosition;
    forward = _standPosition->transform().forward();
    return _standPosition->transform().position();
}

void GrabOnOffSpot::TriggerAction()
{
    if (!_isInAnimMode)
        AudioUtils::StartSound(_grabSound);
}

// ---- Getting up ----

void GrabOnOffSpot::OnInteractBegin(const ActionEvent&)
{
    // While the first press is still held the mode is off, so that press can't get him up.
    if (_isInAnimMode && curentInteractor())
        GetUp();
}

void GrabOnOffSpot::GetUp()
{
    _gotUpAt = Time::frame();
    AudioUtils::StartSound(_releaseSound);
    ReleasePlayer();
    // Must run before the mode is cleared: TriggerAction tells getting up from settling in by it,
    // and would play the grab sound otherwise.
    TriggerAction();
    _isInAnimMode = false;
}

/// Who was brought elsewhere doesn't sit there.
void GrabOnOffSpot::OnUpdate()
{
    IInteractor* sitting = _isInAnimMode ? curentInteractor() : nullptr;
    // A mover without a position overrider is no longer held by the spot. He is released without
    // the sound of getting up.
    if (!sitting || !sitting->mover() || sitting->mover()->hasPositionOverrider())
        return;
    ReleasePlayer();
    _isInAnimMode = false;
}

void GrabOnOffSpot::ReleasePlayer()
{
    if (IInteractor* sitting = curentInteractor())
        SimpleGrabableBase::OnRelease(*sitting, true);
}

void GrabOnOffSpot::OnDisable()
{
    SimpleGrabableBase::OnDisable();
    _isInAnimMode = false;
}

// ---- Its own animation ----

void GrabOnOffSpot::StartAnim(const std::string& animBool)
{
    if (_animator && !animBool.empty())
        _animator->SetBool(animBool, true);
}

void GrabOnOffSpot::StopAnim(const std::string& animBool)
{
    if (_animator && !animBool.empty())
        _animator->SetBool(animBool, false);
}

void GrabOnOffSpot::ResetAnim()
{
    if (_animator)
        _animator->SetTrigger("Reset");
}
