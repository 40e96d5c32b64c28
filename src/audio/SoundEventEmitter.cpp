/*
 * Plays, stops and tunes the one sound of an object. Game events and animation marks lead to
 * `Play` and `Stop`, which designers can also call by name. `Play` first offers the sound to the
 * `MusicManager`; what is not music gets an instance that is kept in `_instance`, so that `Stop`
 * and `SetParameter` can reach it later. Stopping moves that handle to `_stopped`, where a fading
 * sound can still be asked about.
 */
#include "audio/SoundEventEmitter.h"

#include "audio/MusicManager.h"
#include "core/messages/CharacterMessages.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

RECORD(ParamHolder).field("name", &ParamHolder::name).field("value", &ParamHolder::value);

COMPONENT(SoundEventEmitter)
    .base<SoundEventHandler>()
    .field("playEvent", &SoundEventEmitter::playEvent)
    .field("stopEvent", &SoundEventEmitter::stopEvent)
    .field("animBeginName", &SoundEventEmitter::animBeginName)
    .field("animEndName", &SoundEventEmitter::animEndName)
    .field("animEventTarget", &SoundEventEmitter::animEventTarget)
    .field("allowFadeout", &SoundEventEmitter::allowFadeout)
    .field("triggerOnce", &SoundEventEmitter::triggerOnce)
    .field("preload", &SoundEventEmitter::preload)
    .field("audioName", &SoundEventEmitter::audioName)
    .field("overrideAttenuation", &SoundEventEmitter::overrideAttenuation)
    .field("overrideMinDistance", &SoundEventEmitter::overrideMinDistance)
    .field("overrideMaxDistance", &SoundEventEmitter::overrideMaxDistance)
    .field("paramHolders", &SoundEventEmitter::paramHolders)
    .field("alwaysNewInstance", &SoundEventEmitter::alwaysNewInstance)
    .field("skipMusicMinimumDelay", &SoundEventEmitter::skipMusicMinimumDelay)
    .call("Play", &SoundEventEmitter::Play)
    .call("PlayImmediate", &SoundEventEmitter::PlayImmediate)
    .call("Stop", &SoundEventEmitter::Stop);

void SoundEventEmitter::OnStart()
{
    if (animEventTarget)
        Messenger::AddListener<NAnimationEvent, &SoundEventEmitter::OnAnimationMark>(this,
                                                                                     animEventTarget.get());
    if (audioName.empty())
        Log::Warning(object().path() + ": audioName is missing from emitter!");
    if (const SoundEvent* event = Audio::Find(GetAudioPath()); event && preload)
        Audio::Preload(*event);
    // An unknown key gives an empty list, so each of the parameters is then reported as well.
    const std::vector<SoundParameter>& known = SoundHandler::GetSoundParametersByName(audioName);
    for (const ParamHolder& each : paramHolders)
        if (std::none_of(known.begin(), known.end(),
                         [&](const SoundParameter& p) { return p.name == each.name; }))
            Log::Warning(object().path() + ": " + audioName + " has no parameter \"" + each.name + "\"");
    // Comes last, so that a sound which plays at the start has been preloaded by then.
    HandleGameEvent(SoundEmitterGameEvent::ObjectStart);
}

void SoundEventEmitter::HandleGameEvent(SoundEmitterGameEvent gameEvent)
{
    // Both choices are None by default, so a None let through here would play and stop every
    // emitter that was left unset.
    if (gameEvent == SoundEmitterGameEvent::None)
        return;
    // Playing is asked first: an emitter with the same event for both choices starts and is
    // stopped again at once.
    if (gameEvent == playEvent)
        Play();
    if (gameEvent == stopEvent)
        Stop();
}

void SoundEventEmitter::OnAnimationMark(NAnimationEvent& message)
{
    // Doesn't go through `HandleGameEvent`, because the name of the mark has to fit as well as the
    // event. If both marks have the same name and both events are AnimationEvent, it only ever
    // plays.
    if (message.eventName == animBeginName && playEvent == SoundEmitterGameEvent::AnimationEvent)
        Play();
    else if (message.eventName == animEndName && stopEvent == SoundEmitterGameEvent::AnimationEvent)
        Stop();
}

void SoundEventEmitter::Play()
{
    // The order matters: a spent `triggerOnce` must return before `HandOverMusic`, which would
    // already start the music. An unknown key returns before `_hasTriggered` is set, so it doesn't
    // use up the single play.
    if ((triggerOnce && _hasTriggered) || HandOverMusic() || GetAudioPath().empty())
        return;
    // A valid instance is started again from its beginning. With `alwaysNewInstance` the new
    // handle replaces the old one, and `Stop` no longer reaches the earlier sound.
    if (!_instance.isValid() || alwaysNewInstance)
        _instance = SoundHandler::GetSoundInstanceHolder(audioName);
    _instance = StartInstance(_instance);
    _hasTriggered = true;
}

void SoundEventEmitter::PlayImmediate()
{
    // Neither asks nor sets `_hasTriggered`, so it also plays when `triggerOnce` is spent.
    if (!HandOverMusic())
        StartInstance(SoundHandler::GetSoundInstanceHolder(audioName));
}

/// Answers whether the sound is music, which is not played here.
bool SoundEventEmitter::HandOverMusic()
{
    std::string path = GetAudioPath();
    // Happens on every call, also when the sound turns out not to be music.
    MusicManager::RegisterTheatreInstrument(*this);
    if (!MusicManager::IsMusicEvent(path))
        return false;
    Log::Info(object().path() + ": event " + path + " is MUSIC");
    MusicManager::PlayMusic(path, skipMusicMinimumDelay);
    return true;
}

Sound SoundEventEmitter::StartInstance(Sound instance)
{
    // Validity is tested first because `event()` is read after it. A sound that isn't 3D gets no
    // target, so it neither follows the object nor takes over its distances.
    bool is3D = instance.isValid() && instance.event()->is3D;
    return SoundHandler::SetSoundParamAndPlay(instance, paramHolders, is3D ? &object() : nullptr);
}

void SoundEventEmitter::Stop(bool overideAllowFadeout)
{
    // The argument forbids the fade rather than allowing it: with `allowFadeout` true,
    // `Stop(true)` gives true && false, and the sound is cut off.
    SoundHandler::StopSound(_instance, allowFadeout && !overideAllowFadeout);
    // `StopSound` has released the instance, so it must not be started again; the empty handle
    // makes the next `Play` create a new one.
    _stopped = std::exchange(_instance, {});
}

void SoundEventEmitter::SetParameter(const std::string& name, float value, bool ignoreSeekSpeed)
{
    // Keeps one entry for each name that is set here, so a later start finds the newest value and
    // not two that compete.
    auto found = std::find_if(paramHolders.begin(), paramHolders.end(),
                              [&](const ParamHolder& each) { return each.name == name; });
    if (found == paramHolders.end())
        paramHolders.push_back({name, value});
    else
        found->value = value;
    SoundHandler::SetSoundParamByName(_instance, name, value, ignoreSeekSpeed);
}

void SoundEventEmitter::OnDestroy()
{
    if (Scenes::isQuitting())
        return;
    const SoundEvent* event = Audio::Find(GetAudioPath());
    // With these choices the sound is bound to the object's presence and stops with it. With
    // others, such as AnimationEvent, a sound that ends by itself may finish, but a loop would go
    // on without end and is stopped.
    switch (stopEvent) {
    case SoundEmitterGameEvent::None:
    case SoundEmitterGameEvent::ObjectDestroy:
    case SoundEmitterGameEvent::TriggerExit:
    case SoundEmitterGameEvent::CollisionExit:
    case SoundEmitterGameEvent::ObjectDisable:
        Stop();
        break;
    default: // rings out where it was
        if (event && event->loop)
            Stop();
        break;
    }
    // The counterpart of the preload in `OnStart`. Both look at `audioName` and `preload`, so
    // changing either in between would upset the pair.
    if (event && preload)
        Audio::Unload(*event);
}
