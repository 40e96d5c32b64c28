#pragma once

#include <string>

class SoundEventEmitter;
class SoundGlobalParameterTrigger;
class SoundParameterTrigger;

/// Sounds for components whose designers may leave an emitter out. Only active and enabled ones play.
class AudioUtils {
public:
    static void PlaySound(SoundEventEmitter* emitter);
    /// Unless it plays already.
    static void StartSound(SoundEventEmitter* emitter);
    static void StopSound(SoundEventEmitter* emitter);
    static void SetPlayingState(SoundEventEmitter* emitter, bool playing);
    /// Over what it plays already.
    static void PlaySoundInstance(SoundEventEmitter* emitter);
    static bool IsPlaying(const SoundEventEmitter* emitter);

    static void TriggerParameters(SoundGlobalParameterTrigger* trigger);
    static void TriggerParameters(SoundParameterTrigger* trigger);
    static void SetGlobalParameter(const std::string& name, int value);
};
