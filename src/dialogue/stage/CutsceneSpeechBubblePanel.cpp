/*
 * Plays a cutscene's dialogue in speech bubbles through one DialogueUnit. TriggerDialogue loads
 * the unit and shows the panel, and OnShowComplete starts it. The prompt lights up when a line's
 * text is complete, and a click dims it and goes to the unit. After the last line the loop is
 * released, the panel hides and the dialogue completes.
 */
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"

#include "dialogue/DialogueInstance.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "dialogue/stage/ContinuePrompt.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"

COMPONENT(CutsceneSpeechBubblePanel)
    .base<CutsceneView>()
    .needs("dialogueUnit", &CutsceneSpeechBubblePanel::_dialogueUnit);

void CutsceneSpeechBubblePanel::OnCreate()
{
    CutsceneView::OnCreate();
    // The unit's own flag is off; clicks reach it through the prompt and OnClickNext.
    _dialogueUnit->canContinue = false;
    _dialogueUnit->dialogueCanvas = GetInParents<Canvas>();
    _dialogueUnit->onCompleteShowText.Add(this, &CutsceneSpeechBubblePanel::OnShowTextComplete);
    _dialogueUnit->onDialogueComplete.Add(this, &CutsceneSpeechBubblePanel::OnDialogueComplete);
    prompt().onContinue.Add(this, &CutsceneSpeechBubblePanel::OnClickNext);
}

void CutsceneSpeechBubblePanel::SetBubbleScale(float scale)
{
    _dialogueUnit->transform().SetLocalScale({scale, scale, 1});
}

bool CutsceneSpeechBubblePanel::hasVisibleBubbles() const
{
    return bool(_dialogueUnit->dialogue());
}

// ---- A dialogue ----

void CutsceneSpeechBubblePanel::TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue)
{
    object().SetActive(true);
    _dialogueUnit->StopDialogue(); // the one before
    // Read before the dialogue is moved into the unit. A dialogue of one entry doesn't hold the
    // cutscene back even while its text is being written.
    SetCanContinue(dialogue->dialogueData().entries().size() < 2);
    dialogue->TriggerDialogue();
    _dialogueUnit->SetData(std::move(dialogue));
    prompt().Dim();
    Show();
}

void CutsceneSpeechBubblePanel::OnShowComplete()
{
    // The dialogue may have been stopped while the panel was still appearing.
    if (hasVisibleBubbles())
        _dialogueUnit->StartDialogue(_dialogueUnit->dialogue()->currentEntry);
}

void CutsceneSpeechBubblePanel::OnShowTextComplete(DialogueUnit& unit)
{
    // The index counts from 0: of 3 entries, index 1 gives 2 >= 3, which is false, and index 2
    // gives 3 >= 3, the last line.
    SetCanContinue(unit.dialogueEntryIndex() + 1 >= int(unit.dialogue()->dialogueData().entries().size()));
    prompt().Light();
}

void CutsceneSpeechBubblePanel::OnClickNext()
{
    if (!isShowing())
        return;
    prompt().Dim();
    _dialogueUnit->TriggerClick();
}

void CutsceneSpeechBubblePanel::OnDialogueComplete(DialogueUnit& unit)
{
    // Hide can lead to OnHideComplete, which stops the unit, so this copy keeps the dialogue for
    // SetComplete at the end.
    std::shared_ptr<DialogueInstance> dialogue = unit.dialogue();
    // Comes before the return, so that the cutscene is released even if the panel is already
    // hiding.
    SetCanContinue(true);
    if (!isShowing())
        return; // the cutscene was left in the middle of it
    ContinueFromLoop();
    Hide();
    dialogue->SetComplete();
}

// ---- Going ----

void CutsceneSpeechBubblePanel::OnHideComplete()
{
    _dialogueUnit->StopDialogue();
}

void CutsceneSpeechBubblePanel::OnDisable()
{
    CutsceneView::OnDisable();
    _dialogueUnit->StopDialogue();
}
