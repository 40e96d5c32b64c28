#pragma once

#include <memory>

class DialogueInstance;

// What the dialogue manager needs of the panels that show dialogues. They are components, found in the scenes. How they
// treat the dialogue is told in DialogueInstance.h.

/// Speech bubbles over those who speak: for all that isn't critical.
class IDialogueBubbles {
public:
    virtual ~IDialogueBubbles() = default;
    /// False when it can't be shown now.
    virtual bool TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) = 0;
    /// Nothing when it shows no such dialogue.
    virtual void StopDialogue(DialogueInstance& dialogue) = 0;
    virtual void StopAllDialogues() = 0;
};

/// The full screen of critical dialogues.
class ICriticalDialogueView {
public:
    virtual ~ICriticalDialogueView() = default;
    virtual void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) = 0;
};

/// Beside a cutscene on the full screen.
class ICutsceneDialogueView {
public:
    virtual ~ICutsceneDialogueView() = default;
    virtual void TriggerDialogue(std::shared_ptr<DialogueInstance> dialogue) = 0;
    /// In speech bubbles, for all that isn't critical.
    virtual bool usesSpeechBubbles() const = 0;
};
