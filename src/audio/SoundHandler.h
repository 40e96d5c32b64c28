#pragma once

#include "audio/AllSounds.h"
#include "engine/audio/Sound.h"

#include <functional>
#include <string>
#include <vector>

class SceneObject;
struct SoundParameter;

/// What a parameter of a sound is to be when it starts.
struct ParamHolder {
    std::string name;
    float value = 0;
};

/// The volume of a mixer channel, to be read and set like a field; 1 is full.
struct SoundVolume {
    const char* path;

    operator float() const;
    const SoundVolume& operator=(float volume) const;
};

/// How the game plays sounds that belong to no object: by key ("uI_menus_back") or by path
/// ("event:/UI/Menus/Back"). Unknown ones are silent, and the `Sound` that comes back is then invalid, which
/// harms nobody.
class SoundHandler {
public:
    static constexpr SoundVolume volumeGlobal{"bus:/"};
    static constexpr SoundVolume volumeMusic{"vca:/Music"};
    static constexpr SoundVolume volumeSFX{"vca:/Sound-Effects"};
    static constexpr SoundVolume volumeAmbience{"vca:/Ambience"};
    static constexpr SoundVolume volumeVoice{"vca:/Character-Voices"};
    static constexpr SoundVolume volumeUI{"vca:/UI"};
    static constexpr SoundVolume volumeInstruments{"vca:/Instruments"};

    /// The same on both ears.
    static void ToggleMonoSound(bool use);

    /// Empty when there is no such key.
    static std::string GetAudioPathFromName(const SoundKey& key);
    /// The path with the "event:" that authors may leave out.
    static std::string WithScheme(const std::string& path);

    // ---- Playing ----

    /// A new instance, not started yet.
    static Sound GetSoundInstanceHolder(const SoundKey& key);
    /// Starts an instance with these parameters. With a target it sounds from there, over the distances that
    /// an emitter on the target asks for.
    static Sound SetSoundParamAndPlay(Sound instance, const std::vector<ParamHolder>& params,
                                      SceneObject* target = nullptr, bool doRelease = true);
    static Sound SetSoundParamAndPlay(const SoundKey& key, const std::vector<ParamHolder>& params,
                                      SceneObject* target = nullptr, bool doRelease = true)
    {
        return SetSoundParamAndPlay(GetSoundInstanceHolder(key), params, target, doRelease);
    }
    static Sound PlaySound(const std::string& path, bool releaseWhenDone = true);
    static void PlaySoundOneShot(const SoundKey& key, Vector3 position = Math::zero);
    static void PlaySoundOneShotDirect(const std::string& path, Vector3 position = Math::zero);
    /// It can't be started again afterwards.
    static void StopSound(Sound sound, bool allowFadeout);

    /// Whether the oldest instance of the event plays.
    static bool IsSoundPlayedByAny(const std::string& path);
    static bool IsSoundPlaying(const SoundKey& key) { return IsSoundPlayedByAny(GetAudioPathFromName(key)); }

    /// What can be turned in a sound, with the range of each. Empty for an unknown key.
    static const std::vector<SoundParameter>& GetSoundParametersByName(const SoundKey& key);
    /// The same for one that all sounds share; none when there is no such parameter.
    static const SoundParameter* GetGlobalSoundParamValues(const std::string& name);

    static void SetSoundParamByName(Sound sound, const std::string& name, float value,
                                    bool ignoreSeekSpeed = false);
    static void SetSoundParamGlobal(const std::string& name, float value);

    // ---- Everything at once ----

    /// Moves a volume; then `callback` runs, and the volume becomes `resetValue` unless that is -1.
    static void FadeSound(float fadeTime, float targetValue, const SoundVolume& bus,
                          std::function<void()> callback = {}, float resetValue = -1);
    static void StopAllSounds();
    static void StopAllSoundsFade(float fadeTime);
    static void StopAllSoundsByName(const SoundKey& key);
    /// With a fade the master volume ends at `targetValue`, either way.
    static void PauseAllSounds(bool doPause, bool doFade = false, float fadeTime = 0, float targetValue = 0);

    // ---- The clock of the music ----

    /// In samples, of which there are `GetSampleRate` a second.
    static uint64_t GetDspClock();
    static int GetSampleRate();
};
