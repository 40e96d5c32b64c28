/*
 * Finds the event path behind a sound key, creates and starts instances from it, and passes
 * volumes, parameters and pauses on to `Audio`. Nothing is remembered here: the state lives in
 * `Audio` and in the `Sound` handles that callers keep. Most calls by key go through
 * `GetAudioPathFromName`, whose empty answer for an unknown key then finds no event. Fades run on
 * as tweens after the call has returned.
 */
#include "audio/SoundHandler.h"

#include "audio/SoundEventEmitter.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"

SoundVolume::operator float() const
{
    return Audio::Volume(path);
}

// Const although it assigns, since the channels are constexpr and hold just a path; the value
// itself lives in `Audio`. Copies of a channel therefore set the same volume.
const SoundVolume& SoundVolume::operator=(float volume) const
{
    Audio::SetVolume(path, volume);
    return *this;
}

void SoundHandler::ToggleMonoSound(bool use)
{
    Audio::SetMono(use);
}

std::string SoundHandler::GetAudioPathFromName(const SoundKey& key)
{
    auto found = AllSounds::allSounds().find(key.text());
    return found == AllSounds::allSounds().end() ? "" : found->second;
}

std::string SoundHandler::WithScheme(const std::string& path)
{
    // "/UI/Menus/Back" becomes "event:/UI/Menus/Back", while a path that has the scheme already
    // stays as it is.
    return path.find("event:") == std::string::npos ? "event:" + path : path;
}

// ---- Playing ----

Sound SoundHandler::GetSoundInstanceHolder(const SoundKey& key)
{
    return Sound::Create(GetAudioPathFromName(key));
}

Sound SoundHandler::SetSoundParamAndPlay(Sound instance, const std::vector<ParamHolder>& params,
                                         SceneObject* target, bool doRelease)
{
    // Needed because `event()` is read further down.
    if (!instance.isValid())
        return {};

    // Place, distances and parameters are set before `Start`, so that the sound begins with them.
    // The distances come from the target's emitter even if something else plays the sound.
    if (target) {
        instance.Follow(target);
        auto* emitter = target->Get<SoundEventEmitter>();
        if (emitter && emitter->overrideAttenuation)
            instance.SetDistances(emitter->overrideMinDistance, emitter->overrideMaxDistance);
    }
    for (const ParamHolder& param : params)
        SetSoundParamByName(instance, param.name, param.value);
    instance.Start();
    // A one-shot is released even when the caller passes false for `doRelease`.
    if (doRelease || instance.event()->isOneShot())
        instance.Release();
    return instance;
}

Sound SoundHandler::PlaySound(const std::string& path, bool releaseWhenDone)
{
    Sound sound = Sound::Create(WithScheme(path));
    sound.Start();
    if (releaseWhenDone)
        sound.Release();
    return sound;
}

void SoundHandler::PlaySoundOneShot(const SoundKey& key, Vector3 position)
{
    Sound::PlayOnce(GetAudioPathFromName(key), position);
}

void SoundHandler::PlaySoundOneShotDirect(const std::string& path, Vector3 position)
{
    Sound::PlayOnce(WithScheme(path), position);
}

// Takes the handle by value, so the caller's own one isn't cleared; those who keep one replace it
// with an empty `Sound`.
void SoundHandler::StopSound(Sound sound, bool allowFadeout)
{
    sound.Stop(allowFadeout);
    sound.Release();
}

bool SoundHandler::IsSoundPlayedByAny(const std::string& path)
{
    const SoundEvent* event = Audio::Find(path);
    std::vector<Sound> instances = event ? Audio::InstancesOf(*event) : std::vector<Sound>();
    return !instances.empty() && instances.front().isPlaying();
}

const std::vector<SoundParameter>& SoundHandler::GetSoundParametersByName(const SoundKey& key)
{
    // Static, because a reference to it is returned and has to outlive the call.
    static const std::vector<SoundParameter> nothing;
    const SoundEvent* event = Audio::Find(GetAudioPathFromName(key));
    return event ? event->parameters : nothing;
}

const SoundParameter* SoundHandler::GetGlobalSoundParamValues(const std::string& name)
{
    return Audio::FindParameter(SoundParameter::IdOf(name));
}

void SoundHandler::SetSoundParamByName(Sound sound, const std::string& name, float value,
                                       bool ignoreSeekSpeed)
{
    sound.SetParameter(SoundParameter::IdOf(name), value, ignoreSeekSpeed);
}

void SoundHandler::SetSoundParamGlobal(const std::string& name, float value)
{
    Audio::SetParameter(SoundParameter::IdOf(name), value);
}

// ---- Everything at once ----

void SoundHandler::FadeSound(float fadeTime, float targetValue, const SoundVolume& bus,
                             std::function<void()> callback, float resetValue)
{
    // The callback must run before the volume is reset. In `StopAllSoundsFade` a volume of 0.8
    // sinks to 0, the sounds are stopped, and only then does it return to 0.8; the other way round
    // they would be heard again for a moment.
    auto end = [bus, callback, resetValue] {
        if (callback)
            callback();
        if (resetValue > -1)
            bus = resetValue;
    };
    // Starts from the volume the channel has now. The channel is captured by value, so the tween
    // doesn't depend on the caller's reference.
    Tween::Between(nullptr, float(bus), targetValue, fadeTime, [bus](float volume) {
        bus = volume;
    }).OnComplete(nullptr, end);
}

void SoundHandler::StopAllSounds()
{
    Audio::StopAll();
}

void SoundHandler::StopAllSoundsFade(float fadeTime)
{
    // The last argument is turned into a number right here, before the fade begins, and so keeps
    // the volume to return to.
    FadeSound(fadeTime, 0, volumeGlobal, StopAllSounds, volumeGlobal);
}

void SoundHandler::StopAllSoundsByName(const SoundKey& key)
{
    if (const SoundEvent* event = Audio::Find(GetAudioPathFromName(key)))
        for (Sound sound : Audio::InstancesOf(*event))
            sound.Stop(false);
}

void SoundHandler::PauseAllSounds(bool doPause, bool doFade, float fadeTime, float targetValue)
{
    // Pausing waits for the end of the fade, which could not be heard otherwise.
    if (doPause && doFade) {
        FadeSound(fadeTime, targetValue, volumeGlobal, [] { Audio::PauseAll(true); });
        return;
    }
    // When resuming, the sounds run first and the volume moves while they play. As `targetValue`
    // is 0 by default, a fade in has to name its goal: `PauseAllSounds(false, true, 2, 1)` ends at
    // full volume.
    Audio::PauseAll(doPause);
    if (doFade)
        FadeSound(fadeTime, targetValue, volumeGlobal);
}

// ---- The clock of the music ----

uint64_t SoundHandler::GetDspClock()
{
    return uint64_t(Audio::clock());
}

int SoundHandler::GetSampleRate()
{
    return Audio::sampleRate();
}
