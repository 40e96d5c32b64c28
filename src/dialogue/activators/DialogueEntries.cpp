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

void DialogueEntry::OnComplete() const
{
    if (_dialogueCompleteTracker)
        _dialogueCompleteTracker->SetValue(true);
}

void DialogueEntry::OnCancelled() const
{
    if (_completeTrackerOnCanceled)
        OnComplete();
}
