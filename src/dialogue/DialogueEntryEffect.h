#pragma once

#include <string>

class DialogueSettings;

/// What a line does to the game when it is shown. In a dialogue's file it stands as a stage direction,
/// "[receives 2 Pear]": see StageDirections.h.
class DialogueEntryEffect {
public:
    virtual ~DialogueEntryEffect() = default;

    /// One that moves the story: its dialogue is never skipped.
    virtual bool isImportant() const { return false; }
    /// It also happens when the dialogue is cut short before its line.
    virtual bool isNeeded() const { return isImportant(); }
    /// Done again it would give or take more: whoever has met its dialogue doesn't hear that anew.
    virtual bool isOnlyOnce() const { return false; }
    virtual void Trigger(DialogueSettings& dialogue) = 0;

    /// For makers' tools: its class, and what was set in it, as "GiveItemDialogueEntryEffect items/Pear False 2 Miller".
    std::string GetId() const;
};
