#pragma once

#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Component.h"

#include <string>
#include <vector>

class IActiveStateProvider;
class SoundEventEmitter;
class TriggerMusicOnce;

/// What a global parameter of the sounds is to be.
struct ParameterValue {
    std::string parameterName;
    int parameterValue = 0;
};

/// Gives a part of a level its sound while something says that it is active, mostly a `PlayerZone`. Areas may lie in
/// each other: whoever leaves the inner one hears the outer one's values again.
class AreaSoundController : public Component, public IOrvanelBehaviour {
public:
    Routine ManualStart() override;
    void OnDestroy() override;

private:
    friend struct Description<AreaSoundController>;

    void OnActiveChanged();
    void PlayExitSound();
    void SetInStack(const std::string& parameterName, bool active);
    const int* FindValue(const std::string& parameterName) const;
    Routine StartMusicAfterCutscenes();

    std::vector<Ref<SoundEventEmitter>>
        _emitters;                           // ambience, and music that begins once no cutscene is shown
    Ref<TriggerMusicOnce> _triggerMusicOnce; // with the music
    Ref<SoundEventEmitter> _triggerOnExit;
    Ref<SoundEventEmitter> _onlyTriggerExitIfPlaying; // the exit's music replaces only this one's
    std::vector<ParameterValue> _areaParameterValues = {{"Area", 0}};
    Ref<IActiveStateProvider> _stateProvider;

    bool _didActivate = false;
};
