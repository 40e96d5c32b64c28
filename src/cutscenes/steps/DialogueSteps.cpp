#include "core/save/SavedBoolReference.h"
#include "cutscenes/steps/CharacterStep.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

// What is said in cutscenes. Code never asks for these components, so they have no header.

/// What the hero answers is replied to before the cutscene goes on.
struct StepDialogue {
    Routine Speak(SceneObject& speaker)
    {
        Answer<DialogueEnding> ending = DialogueManager::StartDialogue(_dialogue, &speaker);
        DialogueEnding said = co_await ending;
        while (!said.reply.dialogueId().empty()) {
            if (!IsOnFullScreen(said.reply))
                co_await CloseFullScreen();
            Answer<DialogueEnding> replied = DialogueManager::StartDialogue(said.reply, &speaker, true);
            said = co_await replied;
        }
        if (_dialogueCompleteTracker)
            _dialogueCompleteTracker->SetValue(true);
        if (!said.wasRefused() && said.importance == DialogueImportance::Critical)
            co_await CloseFullScreen();
    }

    static bool IsOnFullScreen(const DialogueReference& dialogue)
    {
        return DialogueManager::GetDialogueImportance(dialogue) == DialogueImportance::Critical;
    }

    /// Nothing ever begins under a panel that is closing.
    static Routine CloseFullScreen()
    {
        std::vector<ICriticalDialogueScreen*> screens = Scenes::GetAll<ICriticalDialogueScreen>(true);
        if (screens.empty())
            co_return;
        Answer<> closed;
        screens.front()->Close(closed);
        co_await closed;
    }

    DialogueReference _dialogue;
    Ref<SavedBoolReference> _dialogueCompleteTracker; // remembers that it was held

    static constexpr auto describe = [](auto& type) {
        type.field("dialogue", &StepDialogue::_dialogue)
            .field("dialogueCompleteTracker", &StepDialogue::_dialogueCompleteTracker);
    };
};

struct CutsceneDialogue : WaitingCutsceneStep, StepDialogue {
    Routine Play(IngameCutsceneController&) override { return Speak(object()); }
};

COMPONENT(CutsceneDialogue).base<CutsceneStep>().with(StepDialogue::describe);

/// A dialogue while a character walks to a mark. The step is over with the later of the two; unless it is authored
/// otherwise, the character is gone then.
struct CutsceneDialogueWhileMove : WalkingStep, StepDialogue {
    CutsceneDialogueWhileMove() { _disableOnEnd = true; }

    Routine Play(IngameCutsceneController&) override
    {
        RoutineHandle walk = Routines::Start(this, Walk(false));
        co_await Speak(object());
        if (walk.running())
            co_await walk;
    }

    void OnHitTarget(CharacterMover& mover) override
    {
        WalkingStep::OnHitTarget(mover);
        if (_setTargetRotationOnEnd)
            mover.Stop();
    }
};

COMPONENT(CutsceneDialogueWhileMove).base<WalkingStep>().with(StepDialogue::describe);
