#pragma once

#include "audio/SoundEventHandler.h"
#include "audio/SoundHandler.h"
#include "engine/animation/AnimationNames.h"

struct NAnimationEvent;

/// Gives an object a sound: designers choose which, and what starts and stops it. Music goes to the
/// `MusicManager`, which decides for itself when it ends.
class SoundEventEmitter : public SoundEventHandler {
public:
    // All is solid here: what ends in 2D never happens.
    SoundEmitterGameEvent playEvent = SoundEmitterGameEvent::None;
    SoundEmitterGameEvent stopEvent = SoundEmitterGameEvent::None;
    AnimationMark animBeginName; // marks in the clips of `animEventTarget` that play and stop it, with the
    AnimationMark animEndName;   // events above being AnimationEvent
    Ref<SceneObject> animEventTarget;
    bool allowFadeout = true;
    bool triggerOnce = false; // plays once in its life
    bool preload = false;     // the frame in which it starts waits until its samples are there
    SoundName audioName;
    bool overrideAttenuation = false;
    float overrideMinDistance = -1; // negative: as the event has it
    float overrideMaxDistance = -1;
    std::vector<ParamHolder> paramHolders; // for each start
    bool alwaysNewInstance = false;        // an earlier playing goes on when it plays anew
    bool skipMusicMinimumDelay = false;

    /// From the beginning, also while it plays.
    void Play();
    /// Once more, over what it plays already. `Stop` does not reach it.
    void PlayImmediate();
    void Stop(bool overideAllowFadeout = false);

    bool IsPlaying() const { return _instance.isPlaying(); }
    /// Also while it fades out after `Stop`.
    bool IsHeard() const { return IsPlaying() || _stopped.isPlaying(); }
    bool IsAudioPlayedByAny() const { return SoundHandler::IsSoundPlayedByAny(GetAudioPath()); }
    /// Empty when the key is unknown.
    std::string GetAudioPath() const { return SoundHandler::GetAudioPathFromName(audioName); }

    /// Holds for what plays now and for every later start.
    void SetParameter(const std::string& name, float value, bool ignoreSeekSpeed = false);

    void HandleGameEvent(SoundEmitterGameEvent gameEvent) override;
    void OnStart() override;
    void OnDestroy() override;

private:
    bool HandOverMusic();
    Sound StartInstance(Sound instance);
    void OnAnimationMark(NAnimationEvent& message);

    bool _hasTriggered = false;
    Sound _instance;
    Sound _stopped; // the last one, which may still fade out
};
