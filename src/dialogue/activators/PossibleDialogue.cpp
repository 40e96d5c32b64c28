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
    return !(_oneshot && _triggered) && AreRequirementsMet();
}

bool PossibleDialogue::CanStartBefore(const PossibleDialogue& other) const
{
    using List = Value::Kind<DialogueRequirements>;
    std::vector<Json> asked = List::Write(other._requirements).items();
    std::vector<Json> own = List::Write(_requirements).items();
    return !_oneshot && std::all_of(own.begin(), own.end(), [&](const Json& each) {
        return std::find(asked.begin(), asked.end(), each) != asked.end();
    });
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
    auto noteIfHeard = [note](DialogueInstance& ended) {
        if (ended.ending.value().isSettled())
            note(ended);
    };
    dialogue.OnComplete.Add(nullptr, noteIfHeard);
    if (_completeTrackerOnCanceled)
        dialogue.OnCancelled.Add(nullptr, note);
}
