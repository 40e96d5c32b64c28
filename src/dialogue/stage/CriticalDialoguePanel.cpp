/*
 * Runs the full screen from the first line to the chosen answer. TriggerDialogue gives the stage a
 * dialogue and either begins it at once, if the panel is showing, or shows the panel and lets
 * OnShowComplete begin it. When the last line is gone, the answers come up, or the dialogue
 * completes if it has none. A chosen answer hides the panel unless something follows. _isOpen
 * keeps the opened and closed messages in pairs.
 */
#include "dialogue/stage/CriticalDialoguePanel.h"

#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/DialogueOptionList.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "dialogue/stage/CriticalDialogue.h"
#include "dialogue/stage/DialogueStage.h"
#include "engine/object/Describe.h"
#include "input/navigation/CustomSelectable.h"
#include "levels/screens/UIController.h"

COMPONENT(CriticalDialoguePanel)
    .base<RootPanel>()
    .needs("stage", &CriticalDialoguePanel::_stage)
    .needs("prompt", &CriticalDialoguePanel::_prompt)
    .needs("dialogueOptions", &CriticalDialoguePanel::_dialogueOptions)
    .needs("blackBars", &CriticalDialoguePanel::_blackBars)
    .call("PlayDialogue", &CriticalDialoguePanel::PlayDialogue);

void CriticalDialoguePanel::Initialise()
{
    // A second call would add every listener again, and one click would then count twice.
    if (isInitialised())
        return;
    RootPanel::Initialise();
    _stage->onLastLineGone.Add(this, &CriticalDialoguePanel::OnLastLineGone);
    _prompt->onContinue.Add(this, [this] {
        if (isShowing())
            _stage->Continue();
    });
    _dialogueOptions->list().onClickOption.Add(this, &CriticalDialoguePanel::OnClickOption);
    _dialogueOptions->Reset();
    Messenger::AddPersistentListener<NLevelUnloading, &CriticalDialoguePanel::OnLevelUnloading>(this);
    Messenger::AddPersistentListener<NBlackBarsPanelHiding, &CriticalDialoguePanel::ShowBars>(this);
}

// ---- A dialogue ----

void CriticalDialoguePanel::TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue)
{
    // The answers of the dialogue before go, and with them the selectable that pointed into their
    // list.
    _dialogueOptions->Reset();
    SetInitialSelectable(nullptr);
    _stage->SetDialogue(std::move(dialogue));
    if (isShowing()) {
        ToggleBackgroundButtonEnabled(true); // the answers of the one before have switched it off
        _stage->Begin();
        return;
    }
    Show(0.5f);
    // Cleared in OnHideComplete, not in Hide. A dialogue that shows the panel again before hiding
    // is complete therefore sends no second opened message.
    if (!std::exchange(_isOpen, true))
        Messenger::Dispatch(NDialoguePanelOpened{.panel = this});
}

void CriticalDialoguePanel::OnLastLineGone()
{
    std::shared_ptr<DialogueInstance> dialogue = _stage->dialogue();
    // Without answers the panel stays open here, ready for a next dialogue; hiding is left to
    // Close or the unloading of the level.
    if (dialogue->dialogueData().options().empty())
        return dialogue->SetComplete();
    _dialogueOptions->SetData(dialogue->dialogueData());
    ToggleBackgroundButtonEnabled(false);
    // The return above rules out a dialogue without options, so the first one is used without a
    // test.
    CustomSelectable& first = _dialogueOptions->list().first()->selectable();
    SetInitialSelectable(&first);
    first.Select();
}

void CriticalDialoguePanel::OnClickOption(int index)
{
    // This copy keeps the dialogue alive and comparable, as triggering the option may put another
    // one on the stage.
    std::shared_ptr<DialogueInstance> dialogue = _stage->dialogue();
    dialogue->TriggerDialogueOption(index);
    // Two things keep the panel open: another dialogue already on the stage, or a reply to this
    // answer. If answer 1 has no reply and the stage still holds the same dialogue, both are false
    // and the panel hides.
    bool isFollowed = _stage->dialogue() != dialogue || !dialogue->dialogueData().ReplyTo(index).empty();
    if (!isFollowed)
        Hide();
    dialogue->SetComplete();
}

void CriticalDialoguePanel::PlayDialogue(const DialogueReference& dialogue)
{
    DialogueManager::TryTriggerDialogue(dialogue, &object());
}

void CriticalDialoguePanel::Close(Delegate<> onHidden)
{
    // Added before Hide, so that it is in place even if hiding completes at once.
    onHideCompleteOnceCallback.Add(this, [onHidden](RootPanel&) { onHidden(); });
    Hide();
}

void CriticalDialoguePanel::OnLevelUnloading()
{
    if (isShowing())
        Hide();
}

// ---- Coming and going ----

void CriticalDialoguePanel::Show(float delay)
{
    RootPanel::Show(delay);
    _stage->Enter(delay);
}

void CriticalDialoguePanel::OnShowStart()
{
    RootPanel::OnShowStart();
    // Its own bars stay off while others are on the screen; ShowBars switches them on when those
    // hide.
    _blackBars->SetActive(!UIController::isShowingBlackBars());
}

void CriticalDialoguePanel::ShowBars()
{
    _blackBars->SetActive(true);
}

void CriticalDialoguePanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    _stage->Begin();
}

void CriticalDialoguePanel::Hide(float delay)
{
    // Read before the base class hides, which may change the answer.
    bool wasShowing = isShowing();
    RootPanel::Hide(delay);
    if (!wasShowing)
        return; // the screen may be dark for somebody else
    Messenger::Dispatch(NCriticalDialogueHiding{});
    _stage->Leave(delay, !Messenger::Ask<QCanFadeOutBlack>().doFadeOut);
}

void CriticalDialoguePanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    if (std::exchange(_isOpen, false))
        Messenger::Dispatch(NDialoguePanelClosed{.panel = this});
}
