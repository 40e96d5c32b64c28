#include "audio/MusicManager.h"
#include "audio/SoundHandler.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "engine/sequence/Director.h"
#include "engine/sequence/SequenceTrack.h"

// The sounds of a director's timeline. Code never asks for these components, so they have no header.

enum class STOP_MODE { AllowFadeout, Immediate, None };
ENUM_NAMES(STOP_MODE, {STOP_MODE::AllowFadeout, "AllowFadeout"}, {STOP_MODE::Immediate, "Immediate"},
           {STOP_MODE::None, "None"})

struct SoundEventPlayable : SequenceClip {
    SoundName eventName;
    std::vector<ParamHolder> parameters;
    STOP_MODE stopType = STOP_MODE::AllowFadeout; // when the play head leaves it; with None it sounds on
    bool playWhilePaused = false;                 // and after the timeline's end, unless that was skipped
    bool triggerOnceOnly = true;                  // in one run, however often the play head comes by
    bool dontStopOnExit = false;                  // it outlives the timeline's object

    // Of this run:
    bool isPlayheadInside = false;
    bool isTriggered = false;
    Sound sound;
    std::string music; // that it has begun
};
RECORD(SoundEventPlayable)
    .base<SequenceClip>()
    .needs("eventName", &SoundEventPlayable::eventName)
    .field("parameters", &SoundEventPlayable::parameters)
    .field("stopType", &SoundEventPlayable::stopType)
    .field("playWhilePaused", &SoundEventPlayable::playWhilePaused)
    .field("triggerOnceOnly", &SoundEventPlayable::triggerOnceOnly)
    .field("dontStopOnExit", &SoundEventPlayable::dontStopOnExit);

/// Sounds that last from one time to another, and music, which begins at once and goes on.
class SoundEventTrack : public ClipTrack<SoundEventPlayable> {
    void OnBuilt() override
    {
        OnDestroy(); // the run before
        for (SoundEventPlayable& clip : clips)
            clip.isPlayheadInside = clip.isTriggered = false;
        _end = director()->duration();
        _hasJustPaused = false;
        _whileBuilt.End();
        _whileBuilt.To(director()->OnPlayed, this, [this] { _hasJustPaused = false; });
        _whileBuilt.To(director()->OnPaused, this, &SoundEventTrack::OnPausedDirector);
        _whileBuilt.To(director()->OnStopped, this, &SoundEventTrack::OnEndDirector);
    }

    void Mix(double time) override
    {
        _lastTime = time;
        for (SoundEventPlayable& clip : clips) {
            bool isInside = clip.Holds(time) || (time >= _end && clip.end >= _end);
            if (!isInside && std::exchange(clip.isPlayheadInside, false) && clip.stopType != STOP_MODE::None)
                SoundHandler::StopSound(std::exchange(clip.sound, {}),
                                        clip.stopType == STOP_MODE::AllowFadeout);
            if (isInside && isDirected() && !std::exchange(clip.isPlayheadInside, true))
                PlayEvent(clip);
        }
    }

    void PlayEvent(SoundEventPlayable& clip)
    {
        if (clip.triggerOnceOnly && std::exchange(clip.isTriggered, true))
            return;
        if (!MusicManager::IsMusicEvent(clip.eventName)) {
            if (!clip.sound.isValid()) // else it begins anew
                clip.sound = SoundHandler::GetSoundInstanceHolder(clip.eventName);
            SoundHandler::SetSoundParamAndPlay(clip.sound, clip.parameters, &object());
            return;
        }
        std::string before = MusicManager::CurrentEvent();
        MusicManager::PlayMusic(clip.eventName, true);
        if (MusicManager::CurrentEvent() != before)
            clip.music = MusicManager::CurrentEvent();
    }

    void OnPausedDirector()
    {
        _hasJustPaused = true;
        for (SoundEventPlayable& clip : clips)
            if (!clip.playWhilePaused)
                Silence(clip);
    }

    /// Whoever stops it from a pause, or well before a clip's end, has skipped that.
    void OnEndDirector()
    {
        for (SoundEventPlayable& clip : clips)
            if (!clip.playWhilePaused || _hasJustPaused || clip.end - 1 > _lastTime)
                Silence(clip);
    }

    static void Silence(SoundEventPlayable& clip)
    {
        clip.isPlayheadInside = false;
        SoundHandler::StopSound(std::exchange(clip.sound, {}), true);
    }

    void OnDestroy() override
    {
        for (SoundEventPlayable& clip : clips) {
            if (clip.dontStopOnExit)
                continue;
            SoundHandler::StopSound(std::exchange(clip.sound, {}), true);
            if (!clip.music.empty() && std::exchange(clip.music, "") == MusicManager::CurrentEvent())
                MusicManager::StopCurrentMusic();
        }
    }

    float _end = 0; // of the timeline
    double _lastTime = 0;
    bool _hasJustPaused = false;
    Listening _whileBuilt;
};
COMPONENT(SoundEventTrack).field("clips", &SoundEventTrack::clips);

// ---- Parameters ----

struct SoundGlobalParamPlayable : SequenceClip {
    std::string parameterName;
    float value = 0;

    bool isPlayheadInside = false; // or has been in this run
};
RECORD(SoundGlobalParamPlayable)
    .base<SequenceClip>()
    .needs("parameterName", &SoundGlobalParamPlayable::parameterName)
    .field("value", &SoundGlobalParamPlayable::value);

/// Sets a parameter of all sounds when the play head has come to it, once in a run.
class SoundGlobalParamTrack : public ClipTrack<SoundGlobalParamPlayable> {
    void OnBuilt() override
    {
        for (SoundGlobalParamPlayable& clip : clips)
            clip.isPlayheadInside = false;
    }

    void Mix(double time) override
    {
        for (SoundGlobalParamPlayable& clip : clips)
            if (isDirected() && time >= clip.start && !std::exchange(clip.isPlayheadInside, true))
                SoundHandler::SetSoundParamGlobal(clip.parameterName, clip.value);
    }
};
COMPONENT(SoundGlobalParamTrack).field("clips", &SoundGlobalParamTrack::clips);
