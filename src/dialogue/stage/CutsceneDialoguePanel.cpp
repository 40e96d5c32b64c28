/*
 * Plays a dialogue on a full-screen stage for a cutscene and tells the cutscene when it may go on.
 * Showing enters the stage and then begins the dialogue; the last line releases the loop and hides
 * the panel, and the dialogue is completed after a short wait.
 */
#include "dialogue/stage/CutsceneDialoguePanel.h"

#include "core/utils/ColourExtender.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "dialogue/stage/DialogueStage.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"

COMPONENT(CutsceneDialoguePanel)
    .base<CutsceneView>()
    .needs("stage", &CutsceneDialoguePanel::_stage)
    .needs("bgImage", &CutsceneDialoguePanel::_bgImage);

void CutsceneDialoguePanel::OnCreate()
{
    CutsceneView::OnCreate();
    prompt().onContinue.Add(this, [this] {
        if (isShowing())
            _stage->Continue();
    });
    _stage->onLineShown.Add(this, [this] { SetCanContinue(_stage->isAtLastLine()); });
    _stage->onLastLineGone.Add(this, [this] {
        ContinueFromLoop();
        Hide();
    });
}

void CutsceneDialoguePanel::TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue)
{
    object().SetActive(true);
    // A wait left from the last hide would complete the new dialogue and switch the panel off in
    // the middle of it.
    _endWaitRoutine.Stop();
    _stage->Complete(); // the one before, should it still be on its way out
    // Read before the dialogue is moved away. One entry gives true at once; with two it is false
    // until onLineShown reports the last line.
    SetCanContinue(dialogue->dialogueData().entries().size() < 2);
    _stage->SetDialogue(std::move(dialogue));
    if (isShowing())
        return _stage->Begin();
    Show();
    _stage->Enter();
}

void CutsceneDialoguePanel::OnShowComplete()
{
    _stage->Begin();
}

void CutsceneDialoguePanel::OnHideStart()
{
    _stage->Leave();
    _endWaitRoutine.Start(this, DispatchEnd());
}

Routine CutsceneDialoguePanel::DispatchEnd()
{
    // Leaves the stage time to go before the object is switched off.
    co_await Seconds{0.8f};
    _stage->Complete();
    object().SetActive(false);
}

void CutsceneDialoguePanel::OnDisable()
{
    CutsceneView::OnDisable();
    // Also completes a dialogue whose panel is disabled before that wait is over.
    _stage->Complete();
}

bool CutsceneDialoguePanel::currentInstanceComplete() const
{
    return !_stage->dialogue() || _stage->dialogue()->hasCompleted();
}

void CutsceneDialoguePanel::SetBgAlpha(float alpha)
{
    ColourExtender::SetAlpha(*_bgImage, alpha);
}
