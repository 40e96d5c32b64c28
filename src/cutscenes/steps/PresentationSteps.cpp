#include "audio/MusicManager.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/CutsceneMessages.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/ScreenMessages.h"
#include "cutscenes/CutsceneStep.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/run/Answer.h"
#include "engine/run/Log.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "ui/effects/FadeController.h"

#include <sstream>

// What cutscenes do with the screen and the music. Code never asks for these components, so they have no header.

// ---- The whole screen ----

/// The screen turns black. The next step begins in the dark.
struct CutsceneFade : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        Answer<> black;
        FadeController::FadeToBlack(_duration, black, _delayBeforeStart, _shouldFadeOut, _durationWhileBlack);
        co_await black;
    }

    float _duration = 0.5f; // seconds of darkness
    float _delayBeforeStart = 0;
    bool _shouldFadeOut = true;    // it clears again
    float _durationWhileBlack = 0; // more of them
};

COMPONENT(CutsceneFade)
    .base<CutsceneStep>()
    .field("duration", &CutsceneFade::_duration)
    .field("delayBeforeStart", &CutsceneFade::_delayBeforeStart)
    .field("shouldFadeOut", &CutsceneFade::_shouldFadeOut)
    .field("durationWhileBlack", &CutsceneFade::_durationWhileBlack);

/// A cutscene that fills the screen, in the middle of this one.
struct CutsceneFullScreen : CutsceneStep, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        Messenger::Dispatch(CPreloadCutscene{.cutsceneTemplate = _cutsceneTemplate, .owner = &object()});
        co_return;
    }

    void RunStep(IngameCutsceneController&) override
    {
        _whileShown.To<NCutsceneComplete, &CutsceneFullScreen::Complete>(this);
        Messenger::Dispatch(CStartCutscene{.cutsceneTemplate = _cutsceneTemplate, .owner = &object()});
    }

    void Cleanup() override { _whileShown.End(); }

    Ref<SceneObject> _cutsceneTemplate;
    Listening _whileShown;
};

COMPONENT(CutsceneFullScreen)
    .base<CutsceneStep>()
    .needs("cutsceneTemplate", &CutsceneFullScreen::_cutsceneTemplate);

/// Shows how something is done.
struct CutsceneTriggerPopup : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        std::ostringstream value;
        value << _idNumber << "," << _popupDelay;
        Messenger::Dispatch(CTriggerOpenInstructionPopup{.optionalValue = value.str()});
    }

    int _idNumber = -1;
    float _popupDelay = 0; // seconds
};

COMPONENT(CutsceneTriggerPopup)
    .base<CutsceneStep>()
    .field("idNumber", &CutsceneTriggerPopup::_idNumber)
    .field("popupDelay", &CutsceneTriggerPopup::_popupDelay);

// ---- Music ----

struct CutsceneStopMusic : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override { MusicManager::StopCurrentMusic(); }
};

COMPONENT(CutsceneStopMusic).base<CutsceneStep>();

struct CutsceneTriggerMusic : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        if (_music)
            _music->Play();
        else
            Log::Error("Missing SoundEventEmitter to play music");
    }

    Ref<SoundEventEmitter> _music;
};

COMPONENT(CutsceneTriggerMusic).base<CutsceneStep>().field("music", &CutsceneTriggerMusic::_music);

struct CutsceneTriggerMusicParameter : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        if (!_parameterName.empty())
            MusicManager::SetParameter(_parameterName, _parameterValue);
    }

    std::string _parameterName;
    int _parameterValue = 0;
};

COMPONENT(CutsceneTriggerMusicParameter)
    .base<CutsceneStep>()
    .field("parameterName", &CutsceneTriggerMusicParameter::_parameterName)
    .field("parameterValue", &CutsceneTriggerMusicParameter::_parameterValue);

// ---- The end of the tale ----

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

/// Marks where a demo of the game ends, for whoever reads the log.
struct CutsceneEndDemo : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override {}

    void EndDemo()
    {
        Log::Info("End of demo!");
        if (!isComplete) // or the cutscene would skip a step
            Complete();
    }
};

COMPONENT(CutsceneEndDemo).base<CutsceneStep>().call("EndDemo", &CutsceneEndDemo::EndDemo);
