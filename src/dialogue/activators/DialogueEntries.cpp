#include "dialogue/activators/DialogueEntries.h"

#include "engine/object/Describe.h"

RECORD(DialogueEntry)
    .field("dialogueReference", &DialogueEntry::_dialogueReference)
    .alone()
    .field("requirements", &DialogueEntry::_requirements)
    .field("oneshot", &DialogueEntry::_oneshot)
    .field("isForcingDialogueToPlay", &DialogueEntry::_isForcingDialogueToPlay)
    .field("dialogueCompleteTracker", &DialogueEntry::_dialogueCompleteTracker)
    .field("completeTrackerOnCanceled", &DialogueEntry::_completeTrackerOnCanceled);

bool DialogueEntry::CanStartDialogue() const
{
    return !(_oneshot && _triggered) && IsAllSatisfied(_requirements);
}

void DialogueEntry::PassOver()
{
    _triggered = true;
    if (_dialogueCompleteTracker && !_dialogueCompleteTracker->value())
        _dialogueCompleteTracker->SetValue(true);
}

void DialogueEntry::Track(DialogueInstance& dialogue) const
{
    auto note = [tracker = _dialogueCompleteTracker](DialogueInstance&) {
        if (tracker)
            tracker->SetValue(true);
    };
    dialogue.OnComplete.Add(nullptr, note);
    if (_completeTrackerOnCanceled)
        dialogue.OnCancelled.Add(nullptr, note);
}
