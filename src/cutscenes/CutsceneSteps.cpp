#include "core/events/BlockingEvents.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/SavedBoolReference.h"
#include "cutscenes/CutsceneStep.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMover.h"
#include "presentation/pans/CameraPanner.h"
#include "presentation/pans/CameraPannerManager.h"
#include "ui/effects/FadeController.h"

// The kinds of steps that cutscenes are made of. Code never asks for these components, so they have no header.

/// The camera goes and shows something, comes back, or both with a rest between. A pan that isn't there is passed over.
struct CutsceneCameraPanner : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        CameraPanner* panner =
            _cameraReference ? CameraPannerManager::TryGetCameraPanner(_cameraReference->guid()) : nullptr;
        if (!panner || (!_startPann && !_endPann))
            co_return;
        Answer<> shown;
        if (!_endPann)
            panner->StartPanner(shown);
        else if (!_startPann)
            panner->EndPanner(shown);
        else
            panner->Activate(shown);
        co_await shown;
    }

    Ref<CameraPannerReference> _cameraReference;
    bool _startPann = false;
    bool _endPann = false;
};

COMPONENT(CutsceneCameraPanner)
    .base<CutsceneStep>()
    .field("cameraReference", &CutsceneCameraPanner::_cameraReference)
    .field("startPann", &CutsceneCameraPanner::_startPann)
    .field("endPann", &CutsceneCameraPanner::_endPann);

struct CutsceneDelay : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override { co_await RealSeconds{_delay}; }

    float _delay = 2; // real seconds
};

COMPONENT(CutsceneDelay).base<CutsceneStep>().field("delay", &CutsceneDelay::_delay);

/// Somebody speaks. What the hero answers is replied to before the cutscene goes on.
struct CutsceneDialogue : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        Answer<DialogueEnding> ending = DialogueManager::StartDialogue(_dialogue, &object());
        DialogueEnding said = co_await ending;
        while (!said.reply.dialogueId().empty()) {
            if (!IsOnFullScreen(said.reply))
                co_await CloseFullScreen();
            Answer<DialogueEnding> replied = DialogueManager::StartDialogue(said.reply, &object(), true);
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
};

COMPONENT(CutsceneDialogue)
    .base<CutsceneStep>()
    .field("dialogue", &CutsceneDialogue::_dialogue)
    .field("dialogueCompleteTracker", &CutsceneDialogue::_dialogueCompleteTracker);

struct CutsceneTriggerEffects : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override { TriggerAll(_effects); }

    std::vector<Ref<ITriggerEffect>> _effects;
};

COMPONENT(CutsceneTriggerEffects).base<CutsceneStep>().field("effects", &CutsceneTriggerEffects::_effects);

struct CutsceneShowEndPanel : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override { Messenger::Dispatch(CShowEndPanel{}); }
};

COMPONENT(CutsceneShowEndPanel).base<CutsceneStep>();

/// Leaves the level for the credits, once. The cutscene is over before, so that the game is saved with its end.
struct CutsceneCreditsLoader : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        if (!LevelManager::isReady() || std::exchange(_isTriggered, true))
            return;
        FadeController::SetToBlack();
        InputManager::DisablePlayerInput();
        Complete();
        LevelManager::instance()->UnloadForCredits();
    }

    bool _isTriggered = false;
};

COMPONENT(CutsceneCreditsLoader).base<CutsceneStep>();
