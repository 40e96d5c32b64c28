#pragma once

#include "dialogue/DialogueInstance.h"

/// How somebody wants a dialogue to be said.
struct DialogueRequest {
    Delegate<DialogueInstance&> onStarted = {}; // it appears, which may be much later
    Delegate<> onRefused = {};                  // it isn't to be shown
    bool isForced = false;                      // it is the next critical event
    /// The hero has just spoken to somebody: it is said whatever else is being said, and though the player wants no
    /// small talk.
    bool isAnswer = false;
    DialogueInstance::CharacterOverrides overrides = {};
};

/// Whoever wants a dialogue asks for it here. It waits for its turn among the blocking events, then goes to the panel
/// that shows it. Those that change the story stand between two saves.
///
/// The way of a speech bubble:
///
/// 1. The hero talks to somebody, whose activator or page of talk in dialogue/activators chooses what is said.
/// 2. `Say` refuses it, or makes a `DialogueInstance` of it, which knows how far it is and does what its tags say.
/// 3. It waits in the `BlockingEventsManager`, which calls its `StartDialogue` when its turn has come.
/// 4. The `DialoguePanel` gives it a `DialogueUnit`, which follows whoever speaks and goes from line to line.
/// 5. A line begins with its stage directions: a quest begins, the hero gets a pear. Then the `RicherTextfield` in the
///    unit's `SpeechBubble` writes it letter by letter, and tells of the tags on its way: somebody waves or laughs.
/// 6. The end of the last line ends the instance. That gives whoever asked his answer, and the next event its turn.
class DialogueManager {
public:
    using CharacterOverrides = DialogueInstance::CharacterOverrides;
    using Started = Delegate<DialogueInstance&>;

    static void Initialise();

    /// For routines: `co_await` what it answers, which comes however the dialogue ends. Of one that waits or runs
    /// already, that is when that one ends, and nothing of the request is called.
    ///
    /// What a scene ties to a dialogue happens also when that one is refused.
    static Answer<DialogueEnding> Say(const DialogueReference& dialogue, SceneObject* source,
                                      DialogueRequest request = {});

    /// The same for whoever doesn't wait for its end.
    static void TryTriggerDialogue(const DialogueReference& dialogue, SceneObject* source,
                                   Started onStartedDialogue = {}, Delegate<> onFailedDialogue = {},
                                   bool isForced = false, CharacterOverrides overrides = {});

    /// At once, for a step of a cutscene, which also says the reply that its ending names.
    static Answer<DialogueEnding> StartDialogue(const DialogueReference& dialogue, SceneObject* source,
                                                bool isAnswer = false);
    /// Shows one whose turn has come.
    static void StartDialogue(std::shared_ptr<DialogueInstance> dialogueInstance);

    /// On the panels of a cutscene that fills the screen. None when there is nothing to show.
    struct CutsceneDialogue {
        std::shared_ptr<DialogueInstance> instance;
        bool useSpeechBubbles = false;

        explicit operator bool() const { return bool(instance); }
    };
    static CutsceneDialogue TryTriggerCutsceneDialogue(const DialogueReference& dialogue);

    /// All that the character has a line in, unless it is critical.
    static void StopDialogueByCharacterID(CharacterIds id);
    /// Takes it from its speech bubble.
    static void StopDialogue(DialogueInstance& instance);

    /// The full screen of a critical dialogue is there, or coming, or going.
    static bool isInCriticalDialogue();
    static bool isAnyQueuedOrRunning();
    static bool IsQueuedOrRunning(const DialogueReference& dialogue);

    /// Nobody can leave in the middle of a dialogue that changes the story, and come back to half of it: the game is saved
    /// before it, and then not until it is over. That is so anyway when it is critical or has an important effect.
    static void ProtectSave(DialogueInstance& dialogue, bool isStarting);

    // Of a dialogue that may not exist.
    static DialogueImportance GetDialogueImportance(const DialogueReference& dialogue);
    static std::string GetDialogueName(const DialogueReference& dialogue);
};
