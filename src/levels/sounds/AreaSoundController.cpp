/*
 * Switches an area's sounds as its state provider reports it active or not. OnActiveChanged plays
 * the exit sound, sets the ambience emitters, updates the parameters and starts the music routine.
 * Areas share one stack per parameter, and SetInStack applies the value of the topmost area, so
 * leaving an inner area restores the outer one's value.
 */
#include "levels/sounds/AreaSoundController.h"

#include "audio/AudioUtils.h"
#include "audio/MusicManager.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Contracts.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "levels/screens/UIController.h"
#include "levels/sounds/SoundTriggers.h"

#include <map>

RECORD(ParameterValue)
    .field("parameterName", &ParameterValue::parameterName)
    .field("parameterValue", &ParameterValue::parameterValue);

COMPONENT(AreaSoundController)
    .field("emitters", &AreaSoundController::_emitters)
    .field("triggerMusicOnce", &AreaSoundController::_triggerMusicOnce)
    .field("triggerOnExit", &AreaSoundController::_triggerOnExit)
    .field("onlyTriggerExitIfPlaying", &AreaSoundController::_onlyTriggerExitIfPlaying)
    .field("areaParameterValues", &AreaSoundController::_areaParameterValues)
    .field("stateProvider", &AreaSoundController::_stateProvider);

/// By parameter: the areas that set it, the last one entered at the end.
static PerRun<std::map<std::string, std::vector<Ref<AreaSoundController>>>> areaStacks;

Routine AreaSoundController::ManualStart()
{
    if (!_stateProvider)
        co_return;
    // Only warns about unknown names; they are still set later like the others.
    for (const ParameterValue& each : _areaParameterValues)
        if (!each.parameterName.empty() && !SoundHandler::GetGlobalSoundParamValues(each.parameterName))
            Log::Warning(object().path() + ": no sound knows a parameter \"" + each.parameterName + "\"");
    _stateProvider->OnActiveChanged().Add(this, &AreaSoundController::OnActiveChanged);
    // The provider may have become active before the listener was added, so its present state is
    // taken at once.
    OnActiveChanged();
}

void AreaSoundController::OnActiveChanged()
{
    bool isActive = _stateProvider && _stateProvider->isActive();
    // A report of inactivity before the first activation is ignored, or the exit sound would play
    // for an area never entered.
    if (!isActive && !_didActivate)
        return;
    _didActivate = true;
    Log::Info("Setting zone to active: " + std::string(isActive ? "True " : "False ") + object().name());

    if (!isActive)
        PlayExitSound();
    // Music emitters are left out here; StartMusicAfterCutscenes plays them.
    for (const Ref<SoundEventEmitter>& emitter : _emitters)
        if (emitter && !MusicManager::IsMusicEvent(emitter->GetAudioPath()))
            AudioUtils::SetPlayingState(emitter, isActive);
    for (const ParameterValue& each : _areaParameterValues)
        if (!each.parameterName.empty())
            SetInStack(each.parameterName, isActive);
    if (isActive && object().activeInHierarchy())
        Start(StartMusicAfterCutscenes());
}

/// Its values don't go on in the next level.
void AreaSoundController::OnDestroy()
{
    // For parameters where this area isn't in the stack, SetInStack returns without touching the
    // value.
    for (const ParameterValue& each : _areaParameterValues)
        if (!each.parameterName.empty())
            SetInStack(each.parameterName, false);
}

void AreaSoundController::PlayExitSound()
{
    // Stays silent while the preloader shows, so leaving a level by loading doesn't sound like
    // walking out of the area.
    if (!_triggerOnExit || UIController::isShowingPreloader())
        return;
    if (_onlyTriggerExitIfPlaying)
        MusicManager::ChangeMusicIfPlaying(_onlyTriggerExitIfPlaying->GetAudioPath(),
                                           _triggerOnExit->GetAudioPath());
    else
        _triggerOnExit->Play();
}

void AreaSoundController::SetInStack(const std::string& parameterName, bool active)
{
    // Say an outer area sets 1 and an inner one 2. Entering both gives 1, then 2; leaving the
    // inner one gives 1 again, and leaving the outer one gives 0. If the outer one is left first,
    // the value stays 2.
    auto& stack = (*areaStacks)[parameterName];
    auto own = std::find(stack.begin(), stack.end(), this);
    if (active && own == stack.end()) // zones report more than once
        stack.push_back(this);
    if (!active) {
        if (own == stack.end()) // the value is somebody else's
            return;
        stack.erase(own);
    }

    // Drops areas from the top that are gone or lack the parameter. Whatever remains on top has a
    // value, so the dereference below never meets null.
    while (!stack.empty() && !(stack.back() && stack.back()->FindValue(parameterName)))
        stack.pop_back();
    AudioUtils::SetGlobalParameter(parameterName,
                                   stack.empty() ? 0 : *stack.back()->FindValue(parameterName));
}

// Gives null if the area doesn't set the parameter; if a name occurs twice, the first entry
// counts. The pointer leads into _areaParameterValues and holds only while that vector is
// unchanged.
const int* AreaSoundController::FindValue(const std::string& parameterName) const
{
    for (const ParameterValue& each : _areaParameterValues)
        if (each.parameterName == parameterName)
            return &each.parameterValue;
    return nullptr;
}

Routine AreaSoundController::StartMusicAfterCutscenes()
{
    // Looks again each frame, so the music doesn't start over a cutscene.
    while (UIController::isShowingCutscene())
        co_await NextFrame{};
    if (_triggerMusicOnce)
        _triggerMusicOnce->Trigger();
    for (const Ref<SoundEventEmitter>& emitter : _emitters)
        if (emitter && MusicManager::IsMusicEvent(emitter->GetAudioPath()))
            MusicManager::PlayMusic(emitter->GetAudioPath());
}
