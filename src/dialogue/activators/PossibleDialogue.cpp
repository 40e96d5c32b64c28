#include "dialogue/activators/PossibleDialogue.h"

#include "engine/object/Describe.h"

RECORD(PossibleDialogue)
    .field("dialogueReference", &PossibleDialogue::_dialogueReference)
    .alone()
    .field("requirements", &PossibleDialogue::_requirements)
    .field("oneshot", &PossibleDialogue::_oneshot)
    .field("isForcingDialogueToPlay", &PossibleDialogue::_isForcingDialogueToPlay)
    .field("dialogueCompleteTracker", &PossibleDialogue::_dialogueCompleteTracker)
    .field("completeTrackerOnCanceled", &PossibleDialogue::_completeTrackerOnCanceled);

bool PossibleDialogue::CanStartDialogue() const
{
    return !(_oneshot && _triggered) && IsAllSatisfied(_requirements);
}

void PossibleDialogue::PassOver()
{
    _triggered = true;
    if (_dialogueCompleteTracker && !_dialogueCompleteTracker->value())
        _dialogueCompleteTracker->SetValue(true);
}

void PossibleDialogue::Track(DialogueInstance& dialogue) const
{
    auto note = [tracker = _dialogueCompleteTracker](DialogueInstance&) {
        if (tracker)
            tracker->SetValue(true);
    };
    dialogue.OnComplete.Add(nullptr, note);
    if (_completeTrackerOnCanceled)
        dialogue.OnCancelled.Add(nullptr, note);
}
