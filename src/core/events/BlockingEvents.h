#pragma once

#include "core/events/EventQueue.h"

#include <string>
#include <vector>

enum class CharacterIds : int;

// What the blocking events need of those who show them.

enum class DialogueImportance { Insignificant, Significant, Important, Critical };

enum class PopupType {
    ReceiveItemPopup,
    InstructionsPopup,
    QuestPopup,
    QuestCompletePopup,
    QuestTaskUnlockPopup,
    QuestTaskCompletedPopup,
    InstrumentLevelupPopup,
    AchievementPopup,
};

/// One dialogue that waits for its turn or is being shown.
class IBlockingDialogue {
public:
    virtual ~IBlockingDialogue() = default;

    virtual DialogueImportance importance() const = 0;
    virtual const std::vector<CharacterIds>& involvedCharacters() const = 0;

    /// Hands it to what shows it, which may refuse: then it is cancelled.
    virtual void StartDialogue() = 0;
    /// Takes it from a speech bubble that shows it, which completes it.
    virtual void StopDialogue() = 0;
    /// Something more urgent came while it waited, and it doesn't get its turn any more.
    virtual void OnOutranked() {}

    /// Calls back when it is completed or cancelled.
    virtual void WhenEnded(Delegate<> onComplete, Delegate<> onCancelled) = 0;
    /// Becomes true after everybody has heard of it.
    virtual bool hasCompleted() const = 0;
};

/// A cutscene within the level. A component.
class IBlockingCutscene {
public:
    virtual ~IBlockingCutscene() = default;
    virtual void StartCutscene() = 0;
    /// Its turn doesn't come any more.
    virtual void OnRemovedFromQueue() {}
    virtual Event<>& onCompleted() = 0;
};

/// Shows popups. A component, found in the scenes.
class IPopupScreen {
public:
    virtual ~IPopupScreen() = default;
    /// False when it can't be shown; else `onPopupComplete` is called once it has hidden again.
    virtual bool ShowPopup(PopupType popup, const std::string& additionalData, bool stopPlayerInput,
                           Delegate<> onPopupComplete) = 0;
    /// Takes it away at once, which completes it.
    virtual void HidePopup(PopupType popup) = 0;
};

/// The full-screen panel of critical dialogues, which stays open from one to the next. Found in the scenes.
class ICriticalDialogueScreen {
public:
    virtual ~ICriticalDialogueScreen() = default;
    /// Calls back once when it is hidden, at once when it is hidden already.
    virtual void Close(Delegate<> onHidden) = 0;
};

/// The turn of one dialogue.
class DialogueEvent : public EventQueueElement {
public:
    explicit DialogueEvent(std::shared_ptr<IBlockingDialogue> dialogue) : dialogue(std::move(dialogue)) {}

    const std::shared_ptr<IBlockingDialogue> dialogue;

    void Start() override;
    bool canBeInterupted(const EventQueueElement* next) const override;
    void Interupt() override;
};
