#pragma once

#include "core/save/SaveData.h"
#include "core/save/SavedBoolReference.h"
#include "dialogue/DialogueInstance.h"
#include "scripting/DialogueRequirement.h"

#include <algorithm>
#include <string>
#include <vector>

/// One of several dialogues that somebody may begin with: {"dialogueReference": "Hello", "oneshot": true}, or just
/// "Hello".
class PossibleDialogue {
public:
    const DialogueReference& dialogueReference() const { return _dialogueReference; }
    bool isOneshot() const { return _oneshot; }
    bool isForcingDialogueToPlay() const { return _isForcingDialogueToPlay; }
    /// Again and again, whatever has happened.
    bool canAlwaysStart() const { return !_oneshot && _requirements.empty(); }
    /// Again and again, and whenever the other one may.
    bool CanStartBefore(const PossibleDialogue& other) const;
    bool isTriggered() const { return _triggered; }
    void SetTriggered(bool triggered) { _triggered = triggered; }
    bool hasDialogueCompleteTracker() const { return _dialogueCompleteTracker; }

    bool AreRequirementsMet() const { return IsAllSatisfied(_requirements); }
    bool CanStartDialogue() const;
    /// It isn't to be heard, and counts as said.
    void PassOver();
    /// Its tracker learns of the end, even when whoever began the dialogue is gone by then.
    void Track(DialogueInstance& dialogue) const;

private:
    friend struct Description<PossibleDialogue>;

    DialogueRequirements _requirements; // all of them
    DialogueReference _dialogueReference;
    bool _oneshot = false;                 // once in a game
    bool _isForcingDialogueToPlay = false; // before all others that wait
    Ref<SavedBoolReference> _dialogueCompleteTracker;
    bool _completeTrackerOnCanceled = false;

    bool _triggered = false; // has started
};

// ---- Which entries of a list have started ----

/// By its name an entry is known wherever in its list it stands by now; the second of a name has a 2 behind it.
template <class Entry>
std::string TriggeredKey(const std::vector<Entry>& entries, const Entry& entry)
{
    const std::string& name = entry.dialogueReference().dialogueId();
    auto number = std::count_if(entries.data(), &entry + 1, [&](const Entry& each) {
        return each.dialogueReference().dialogueId() == name;
    });
    return "Triggered " + name + (number > 1 ? " " + std::to_string(number) : "");
}

/// Writes nothing for a list in which all can be repeated.
template <class Entry>
void SaveTriggered(SaveData& data, const std::vector<Entry>& entries)
{
    if (std::any_of(entries.begin(), entries.end(), [](const Entry& each) { return each.isOneshot(); }))
        for (const Entry& each : entries)
            data.SetBool(TriggeredKey(entries, each), each.isTriggered());
}

template <class Entry>
void LoadTriggered(const SaveData& data, std::vector<Entry>& entries)
{
    for (Entry& each : entries)
        each.SetTriggered(data.GetBool(TriggeredKey(entries, each)));
}
