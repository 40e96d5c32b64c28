#include "core/events/BlockingEvents.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/save/SavedBoolReference.h"
#include "cutscenes/CutsceneStep.h"
#include "dialogue/DialogueManager.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "movement/mover/CharacterMover.h"
#include "presentation/pans/CameraPanner.h"
#include "presentation/pans/CameraPannerManager.h"

// The kinds of steps that cutscenes are made of. Code never asks for these components, so they have no header.

/// The camera goes and shows something, comes back, or both with a rest between. A pan that isn't there is passed over.
struct CutsceneCameraPanner : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        CameraPanner* panner =
            _cameraReference ? CameraPannerManager::TryGetCameraPanner(_cameraReference->guid()) : nullptr;
        Delegate<> complete(this, &CutsceneCameraPanner::Complete);
        if (!panner || (!_startPann && !_endPann))
            complete();
        else if (!_endPann)
            panner->StartPanner(complete);
        else if (!_startPann)
            panner->EndPanner(complete);
        else
            panner->Activate(complete);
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

struct CutsceneDelay : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        _waitRoutine = RoutineHelper::instance().Start(WaitRoutine(this));
    }
    void Cleanup() override { _waitRoutine.Stop(); }

    static Routine WaitRoutine(Ref<CutsceneDelay> step)
    {
        co_await RealSeconds{step->_delay};
        if (step)
            step->Complete();
    }

    float _delay = 2; // real seconds
    RoutineHandle _waitRoutine;
};

COMPONENT(CutsceneDelay).base<CutsceneStep>().field("delay", &CutsceneDelay::_delay);

/// Somebody speaks.
struct CutsceneDialogue : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        DialogueManager::StartDialogue(_dialogue, &object(), {this, &CutsceneDialogue::OnDialogueStarted},
                                       {this, &CutsceneDialogue::OnDialogueFailed});
    }

    void OnDialogueStarted(DialogueInstance& instance)
    {
        _whileSpeaking.To(instance.OnComplete, this, &CutsceneDialogue::OnDialogueComplete);
        _whileSpeaking.To(instance.OnCancelled, this, &CutsceneDialogue::OnDialogueComplete);
    }

    void OnDialogueComplete(DialogueInstance& instance)
    {
        _whileSpeaking.End();
        NoteCompletion();
        // The next step never begins under a panel that is closing.
        std::vector<ICriticalDialogueScreen*> screens = Scenes::GetAll<ICriticalDialogueScreen>(true);
        if (instance.importance() == DialogueImportance::Critical && !screens.empty())
            screens.front()->Close({this, &CutsceneDialogue::Complete});
        else
            Complete();
    }

    void OnDialogueFailed()
    {
        NoteCompletion();
        Complete();
    }

    void NoteCompletion()
    {
        if (_dialogueCompleteTracker)
            _dialogueCompleteTracker->SetValue(true);
    }

    DialogueReference _dialogue;
    Ref<SavedBoolReference> _dialogueCompleteTracker; // remembers that it was held
    Listening _whileSpeaking;
};

COMPONENT(CutsceneDialogue)
    .base<CutsceneStep>()
    .field("dialogue", &CutsceneDialogue::_dialogue)
    .field("dialogueCompleteTracker", &CutsceneDialogue::_dialogueCompleteTracker);

struct CutsceneTriggerEffects : CutsceneStep {
    void RunStep(IngameCutsceneController&) override
    {
        TriggerAll(_effects);
        Complete();
    }

    std::vector<Ref<ITriggerEffect>> _effects;
};

COMPONENT(CutsceneTriggerEffects).base<CutsceneStep>().field("effects", &CutsceneTriggerEffects::_effects);
