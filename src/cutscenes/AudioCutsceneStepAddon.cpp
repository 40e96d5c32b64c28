/*
 * Hangs sounds and sound parameters on a cutscene step: one set of changes is made when the step
 * runs, another when it is cleaned up.
 */
#include "audio/AudioUtils.h"
#include "audio/ParameterTriggers.h"
#include "cutscenes/CutsceneStep.h"
#include "engine/object/Describe.h"

/// What is heard when a step begins, and when it is over. All of it can be left out.
struct AudioCutsceneStepAddon : Component, ICutsceneStepAddon {
    struct Change {
        Ref<SoundEventEmitter> startSound;
        Ref<SoundEventEmitter> stopSound;
        Ref<SoundParameterTrigger> parameterTrigger;
        Ref<SoundGlobalParameterTrigger> globalParameterTrigger;

        // Checks nothing itself: references left empty are passed on to AudioUtils as they are.
        void Make() const
        {
            // Starting comes before stopping, so an emitter named in both places is stopped last.
            AudioUtils::StartSound(startSound);
            AudioUtils::StopSound(stopSound);
            AudioUtils::TriggerParameters(parameterTrigger);
            AudioUtils::TriggerParameters(globalParameterTrigger);
        }
    };

    void RunStep(IngameCutsceneController&) override { _enter.Make(); }
    // Tied to the cleanup, not to the step's own waiting.
    void Cleanup() override { _exit.Make(); }

    Change _enter;
    Change _exit;
};

// Described on its own because it is the type of both fields, "enter" and "exit", of the component
// below.
RECORD(AudioCutsceneStepAddon::Change)
    .field("startSound", &AudioCutsceneStepAddon::Change::startSound)
    .field("stopSound", &AudioCutsceneStepAddon::Change::stopSound)
    .field("parameterTrigger", &AudioCutsceneStepAddon::Change::parameterTrigger)
    .field("globalParameterTrigger", &AudioCutsceneStepAddon::Change::globalParameterTrigger);
COMPONENT(AudioCutsceneStepAddon)
    .field("enter", &AudioCutsceneStepAddon::_enter)
    .field("exit", &AudioCutsceneStepAddon::_exit);
