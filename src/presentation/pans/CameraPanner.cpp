/*
 * Runs a pan as a routine that blends to the panner's own camera, waits and blends back, holding
 * the hero and clearing the backdrop of dialogues meanwhile. Requests first look whether the
 * camera is on, then go through `Run`, which ends a pan still under way before it starts the next.
 * The lists of `CameraPannerManager` are kept in step with the routine, so that others can ask how
 * far it is.
 */
#include "presentation/pans/CameraPanner.h"

#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"
#include "presentation/CameraBrainController.h"
#include "presentation/pans/CameraPannerManager.h"
#include "presentation/pans/CameraPannerReference.h"

using Pans = CameraPannerManager;

COMPONENT(CameraPanner)
    .field("cameraIdReference", &CameraPanner::_cameraIdReference)
    .field("cameraInDuration", &CameraPanner::_cameraInDuration)
    .field("cameraTransitionInEase", &CameraPanner::_cameraTransitionInEase)
    .field("fadeInDuration", &CameraPanner::_fadeInDuration)
    .field("waitDuration", &CameraPanner::_waitDuration)
    .field("cameraOutDuration", &CameraPanner::_cameraOutDuration)
    .field("cameraTransitionOutEase", &CameraPanner::_cameraTransitionOutEase)
    .field("fadeOutDuration", &CameraPanner::_fadeOutDuration)
    .needs("virtualCamera", &CameraPanner::_virtualCamera);

Routine CameraPanner::ManualAwake()
{
    // Without a reference no name leads here, but whoever holds the panner can still call it
    // directly.
    if (_cameraIdReference)
        Messenger::AddListener<QGetCameraPanner, &CameraPanner::OnGetCameraPanner>(
            this, _cameraIdReference->guid());
    co_return;
}

// ---- Requests ----

void CameraPanner::Activate(Delegate<> callback)
{
    // The camera is switched off as soon as the way back begins, so a pan that is still returning
    // can be started anew.
    if (isPannedIn() || !isActiveAndEnabled())
        return callback();
    Run(WholePan(), std::move(callback));
}

void CameraPanner::StartPanner(Delegate<> callback)
{
    if (isPannedIn() || !isActiveAndEnabled())
        return callback();
    Run(PanIn(), std::move(callback));
}

void CameraPanner::EndPanner(Delegate<> callback)
{
    // This also answers at once while the view is still on its way back, as the camera is off by
    // then.
    if (!isPannedIn())
        return callback();
    Run(PanOut(), std::move(callback));
}

void CameraPanner::Run(Routine pan, Delegate<> callback)
{
    // Comes before the new callback is stored and the new routine fills the lists, or it would
    // take those away.
    Delegate<> replaced = Stop();
    _callback = std::move(callback);
    _routine.Start(this, std::move(pan));
    replaced(); // last, as it may ask for the next pan
}

void CameraPanner::ClearActiveTween()
{
    // Neither the camera nor the hold on the hero changes here; just the routine ends, and its
    // caller is answered.
    Stop()();
}

Delegate<> CameraPanner::Stop()
{
    // After a finished `PanIn` the slot is empty, and the panner must stay in `Active` as long as
    // it shows its view.
    return _routine ? Abandon() : Delegate<>();
}

/// Answers who waited for it.
Delegate<> CameraPanner::Abandon()
{
    _routine.Stop();
    // A pan can be stopped at any stage, and taking it out of a list it isn't in does nothing.
    for (Pans::Pans list : {Pans::Active, Pans::BlockingDialogue, Pans::Transitioning})
        Pans::Remove(list, *this);
    return std::exchange(_callback, {});
}

void CameraPanner::Complete()
{
    _routine = {}; // the callback may ask for the next pan
    // Emptied before the call, so that a callback stored by a request from inside it isn't lost.
    std::exchange(_callback, {})();
}

/// Nobody else would bring the view back, or let the hero go.
void CameraPanner::OnDisable()
{
    // Not `Stop`, which would leave a panner that has finished `PanIn` in `Active`.
    Delegate<> waiting = Abandon();
    if (_virtualCamera)
        _virtualCamera->SetEnabled(false);
    if (_isHoldingHero) {
        Messenger::Dispatch(CSetDialogueBGTransparency{.transparent = false, .duration = _fadeOutDuration});
        HoldHero(false);
    }
    waiting();
}

// ---- The pan ----

Routine CameraPanner::WholePan()
{
    co_await BlendIn();
    // `BlendIn` has just lifted this block. Here it holds through the wait, whereas after `PanIn`
    // a dialogue may go on in front of the view.
    Pans::Add(Pans::BlockingDialogue, *this);
    co_await Seconds{_waitDuration};
    Pans::Remove(Pans::BlockingDialogue, *this);
    co_await BlendOut();
    Complete();
}

Routine CameraPanner::PanIn()
{
    co_await BlendIn();
    Complete();
}

Routine CameraPanner::PanOut()
{
    co_await BlendOut();
    Complete();
}

Routine CameraPanner::BlendIn()
{
    for (Pans::Pans list : {Pans::Active, Pans::BlockingDialogue, Pans::Transitioning})
        Pans::Add(list, *this);
    // Time and curve are set before the camera goes on, so that this very switch blends with them.
    CameraBrainController::SetBlendTime(_cameraInDuration);
    CameraBrainController::SetBlendEase(_cameraTransitionInEase);
    _virtualCamera->SetEnabled(true);
    Messenger::Dispatch(CSetDialogueBGTransparency{.transparent = true, .duration = _fadeInDuration});
    HoldHero(true);
    // Waits for the camera, not for the fade, which by default goes on for another second.
    co_await Seconds{_cameraInDuration};
    Pans::Remove(Pans::BlockingDialogue, *this);
    Pans::Remove(Pans::Transitioning, *this);
}

Routine CameraPanner::BlendOut()
{
    Pans::Add(Pans::BlockingDialogue, *this);
    Pans::Add(Pans::Transitioning, *this);
    CameraBrainController::SetBlendTime(_cameraOutDuration);
    CameraBrainController::SetBlendEase(_cameraTransitionOutEase);
    _virtualCamera->SetEnabled(false);
    // Lets both end together: with 4 seconds for the camera and 1 for the fade, the fade starts
    // after 3. A longer fade starts at once and sets the length, so with the defaults the hero is
    // free after 3 seconds, one after the camera's blend time.
    if (_fadeOutDuration < _cameraOutDuration)
        co_await Seconds{_cameraOutDuration - _fadeOutDuration};
    Messenger::Dispatch(CSetDialogueBGTransparency{.transparent = false, .duration = _fadeOutDuration});
    co_await Seconds{_fadeOutDuration};
    HoldHero(false);
    for (Pans::Pans list : {Pans::Active, Pans::BlockingDialogue, Pans::Transitioning})
        Pans::Remove(list, *this);
}

// ---- The hero ----

/// He is held once, also when a pan begins anew on the way back: whatever holds him twice must let him go twice.
void CameraPanner::HoldHero(bool isHeld)
{
    if (std::exchange(_isHoldingHero, isHeld) != isHeld)
        Messenger::Dispatch(NCameraPanner{.isStarting = isHeld, .blocker = this});
}

Vector3 CameraPanner::GetForward(Vector3 oldPosition, Vector3 /*oldForward*/, Vector2 /*input*/)
{
    return Math::Normalize(transform().position() - oldPosition);
}
