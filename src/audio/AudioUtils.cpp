/*
 * Small helpers that let callers pass null for an emitter or trigger, which then does nothing.
 * StartSound, StopSound and SetPlayingState build on IsPlaying and PlaySound and leave the null
 * check to them.
 */
#include "audio/AudioUtils.h"

#include "audio/ParameterTriggers.h"

void AudioUtils::PlaySound(SoundEventEmitter* emitter)
{
    if (emitter && emitter->isActiveAndEnabled())
        emitter->Play();
}

void AudioUtils::StartSound(SoundEventEmitter* emitter)
{
    if (!IsPlaying(emitter))
        PlaySound(emitter);
}

void AudioUtils::StopSound(SoundEventEmitter* emitter)
{
    // Doesn't ask whether the emitter is enabled, so one that was disabled while it played can
    // still be stopped.
    if (IsPlaying(emitter))
        emitter->Stop();
}

void AudioUtils::SetPlayingState(SoundEventEmitter* emitter, bool playing)
{
    // Can be called again and again with the same value: a playing emitter isn't restarted, nor a
    // silent one stopped.
    if (playing)
        StartSound(emitter);
    else
        StopSound(emitter);
}

void AudioUtils::PlaySoundInstance(SoundEventEmitter* emitter)
{
    if (emitter && emitter->isActiveAndEnabled())
        emitter->PlayImmediate();
}

bool AudioUtils::IsPlaying(const SoundEventEmitter* emitter)
{
    return emitter && emitter->IsPlaying();
}

void AudioUtils::TriggerParameters(SoundGlobalParameterTrigger* trigger)
{
    if (trigger)
        trigger->TriggerParameters();
}

void AudioUtils::TriggerParameters(SoundParameterTrigger* trigger)
{
    if (trigger)
        trigger->TriggerParameters();
}

void AudioUtils::SetGlobalParameter(const std::string& name, int value)
{
    SoundHandler::SetSoundParamGlobal(name, float(value));
}
