/*
 * Turns a button click or an input action into one onContinue, and shows by its brightness whether
 * the line is complete. Dim and Light share one routine slot and one canvas group, so each call
 * first has to undo what the other left running.
 */
#include "dialogue/stage/ContinuePrompt.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/input/InputDevice.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "input/InputManager.h"
#include "presentation/pans/CameraPannerManager.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(ContinuePrompt)
    .needs("button", &ContinuePrompt::_button)
    .needs("promptCG", &ContinuePrompt::_promptCG);

void ContinuePrompt::OnCreate()
{
    _promptCG->SetAlpha(0);
    _button->onClickDirect.Add(this, [this](StandardButton&) { Continue(); });
    InputManager::instance()->input()->UI.CriticalDialogueNext.performed.Add(this, &ContinuePrompt::OnAction);
}

void ContinuePrompt::OnAction(const ActionEvent& event)
{
    if (event.device().Is("Touchscreen"))
        return; // the same tap clicks the button
    Continue();
}

/// A key that also presses the button counts once.
void ContinuePrompt::Continue()
{
    // While a pan blocks, the frame isn't recorded. Otherwise a first call in frame 120 gets an
    // older number back and goes on, and a second call in that frame gets 120 and is dropped.
    if (CameraPannerManager::isBlockingDialogueContinue() ||
        std::exchange(_continuedIn, Time::frame()) == Time::frame())
        return;
    onContinue();
}

void ContinuePrompt::Dim()
{
    // Stopped first, or a Light that still waits for the camera would brighten the prompt after
    // this.
    _camPanWaitRoutine.Stop();
    Tween::KillAll(_promptCG.get());
    // An alpha of 0 stays 0, so a prompt that was never lit doesn't appear dimmed.
    if (_promptCG->alpha() > 0)
        _promptCG->SetAlpha(0.3f);
}

void ContinuePrompt::Light()
{
    _camPanWaitRoutine.Start(this, LightAfterPan());
}

Routine ContinuePrompt::LightAfterPan()
{
    while (CameraPannerManager::isBlockingDialogueContinue())
        co_await NextFrame{};
    Tween::KillAll(_promptCG.get());
    Tween::Fade(*_promptCG, 1, 0.6f);
}
