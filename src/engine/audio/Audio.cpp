#include "engine/audio/Audio.h"

#include "engine/assets/Assets.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundBank.h"
#include "engine/audio/SoundTrack.h"
#include "engine/audio/Speaker.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <random>
#include <unordered_map>

static constexpr float layerFade = 0.6f; // seconds

/// A parameter's value on its way to the one that was asked for.
struct SeekingValue {
    const SoundParameter* parameter;
    float value = parameter->initial;
    float wanted = value;

    void Set(float to, bool seeks)
    {
        wanted = Math::Clamp(to, parameter->minimum, parameter->maximum);
        if (!seeks || parameter->seekSpeed <= 0)
            value = wanted;
    }
    void Step(float delta) { value = Math::MoveTowards(value, wanted, parameter->seekSpeed * delta); }
};

struct Instance {
    struct PlayingLayer {
        const SoundLayer* layer;
        std::shared_ptr<Voice> voice;
        float share; // of its volume; moves as its parameter brings it in and takes it away
    };

    const SoundEvent* event;
    Sound::State state = Sound::State::Stopped;
    bool isReleased = false;
    float volume = 1;
    float fade = 1;
    double playedFor = 0; // seconds
    Vector3 position{0};
    Ref<SceneObject> followed;
    float minDistance, maxDistance;
    std::vector<SeekingValue> parameters;
    std::vector<PlayingLayer> layers;

    explicit Instance(const SoundEvent& event)
        : event(&event), minDistance(event.minDistance), maxDistance(event.maxDistance)
    {
        for (const SoundParameter& parameter : event.parameters)
            parameters.push_back({&parameter});
    }
};

/// What the sound banks tell.
struct SoundCatalogue {
    std::map<std::string, const SoundEvent*, std::less<>> events;
    std::map<uint64_t, SeekingValue> parameters;

    SoundCatalogue()
    {
        for (const std::string& file : Assets::WithEnding(".sounds.json")) {
            SoundBank* bank = Assets::Load<SoundBank>(file);
            if (!bank)
                continue;
            for (const SoundEvent& event : bank->events)
                if (!events.emplace(event.path, &event).second)
                    Log::Content(file, "\"" + event.path + "\" stands in it or in another bank twice");
            for (const SoundParameter& parameter : bank->parameters)
                parameters.insert({parameter.id(), {&parameter}});
        }
    }
};

struct AudioState {
    Mixer mixer;
    std::unique_ptr<Speaker> speaker;
    std::map<uint64_t, Instance> instances;
    std::map<const SoundEvent*, int64_t> restsUntil; // on the clock
    uint64_t lastId = 0;
    std::map<std::string, float, std::less<>> volumes;
    std::minstd_rand chance; // its own, so that no sound changes what happens in the game
    Vector3 ears{0};
    Quaternion earsRotation = Math::identity;
    int64_t clock = 0;
    double framesOwed = 0;
    Vector2 peak{0};
    std::ofstream saved;
};

static PerRun<SoundCatalogue> catalogue;
static PerRun<AudioState> audio;

static Instance* InstanceOf(uint64_t id)
{
    auto found = audio->instances.find(id);
    return found == audio->instances.end() ? nullptr : &found->second;
}

/// From `low` up to `high`.
static float Chance(float low, float high)
{
    return std::uniform_real_distribution<float>(low, high)(audio->chance);
}

// ---- How loud everything is ----

/// A channel's volume with all snapshots that play.
static float VolumeNow(std::string_view channel)
{
    float volume = Audio::Volume(channel);
    for (const auto& [id, snapshot] : audio->instances)
        if (snapshot.state != Sound::State::Stopped)
            for (const SoundPreset& preset : snapshot.event->presets)
                if (preset.channel == channel)
                    volume *= Math::Lerp(1, preset.volume, snapshot.fade * snapshot.volume);
    return volume;
}

static bool IsHeard(const SoundLayer& layer, const Instance& instance)
{
    if (layer.values.empty())
        return true;
    uint64_t id = SoundParameter::IdOf(layer.parameter);
    float value = Audio::Parameter(id);
    for (const SeekingValue& own : instance.parameters)
        if (own.parameter->id() == id)
            value = own.value;
    return std::count(layer.values.begin(), layer.values.end(), Math::Round(value)) > 0;
}

/// Hands the voices their gains. The mixer must be locked.
static void SetGains(Instance& instance)
{
    if (instance.layers.empty())
        return;
    const SoundEvent& event = *instance.event;
    float volume =
        event.volume * instance.volume * instance.fade * VolumeNow(event.channel) * VolumeNow("bus:/");
    float side = 0; // -1 left, 1 right
    if (event.is3D) {
        if (instance.followed)
            instance.position = instance.followed->transform().position();
        Vector3 way = glm::inverse(audio->earsRotation) * (instance.position - audio->ears);
        float distance = glm::length(way);
        float near = 1 - Math::InverseLerp(instance.minDistance, instance.maxDistance, distance);
        volume *= near * near;
        side = 0.8f * way.x / std::max({distance, instance.minDistance, 0.01f});
    }
    for (Instance::PlayingLayer& playing : instance.layers) {
        float gain = volume * playing.layer->volume * playing.share;
        playing.voice->left = gain * std::min(1 - side, 1.0f);
        playing.voice->right = gain * std::min(1 + side, 1.0f);
    }
}

/// Ends the voices at once. The mixer must be locked.
static void Silence(Instance& instance)
{
    for (Instance::PlayingLayer& playing : instance.layers)
        playing.voice->isStopped = true;
    instance.layers.clear();
}

// ---- Instances ----

Sound Sound::Create(std::string_view path)
{
    Sound sound;
    if (const SoundEvent* event = Audio::Find(path)) {
        sound._id = ++audio->lastId;
        audio->instances.emplace(sound._id, *event);
    }
    return sound;
}

void Sound::PlayOnce(std::string_view path, Vector3 position)
{
    Sound sound = Create(path);
    sound.SetPosition(position);
    sound.Start();
    sound.Release();
}

void Sound::PlayOnce(std::string_view path, SceneObject& at)
{
    Sound sound = Create(path);
    sound.Follow(&at);
    sound.Start();
    sound.Release();
}

bool Sound::isValid() const
{
    return InstanceOf(_id);
}

Sound::State Sound::state() const
{
    const Instance* instance = InstanceOf(_id);
    return instance ? instance->state : State::Stopped;
}

const SoundEvent* Sound::event() const
{
    const Instance* instance = InstanceOf(_id);
    return instance ? instance->event : nullptr;
}

void Sound::Start()
{
    Instance* instance = InstanceOf(_id);
    if (!instance)
        return;

    const SoundEvent& event = *instance->event;
    if (event.rest > 0) {
        int64_t& restsUntil = audio->restsUntil[&event];
        if (Audio::clock() < restsUntil)
            return;
        restsUntil = Audio::clock() + int64_t(event.rest * float(Audio::sampleRate()));
    }
    instance->state = State::Starting;
    instance->playedFor = 0;
    instance->fade = event.fadeIn > 0 ? 0 : 1;
    float speed = std::max(1 + Chance(-event.detune, event.detune), 0.1f);

    std::lock_guard guard(audio->mixer.lock);
    Silence(*instance);
    for (const SoundLayer& layer : event.layers) {
        // Layers of a loop run along in silence, to be in step when their moment comes.
        if (layer.files.empty() || (!event.loop && !IsHeard(layer, *instance)))
            continue;
        Recording* recording = layer.files[audio->chance() % layer.files.size()];
        if (recording && recording->waveform())
            instance->layers.push_back({&layer,
                                        std::make_shared<Voice>(Voice{
                                            .waveform = recording->waveform(),
                                            .loops = event.loop,
                                            .speed = speed,
                                        }),
                                        float(IsHeard(layer, *instance))});
    }
    SetGains(*instance);
    for (const Instance::PlayingLayer& playing : instance->layers)
        audio->mixer.Add(playing.voice);
}

void Sound::Stop(bool fade)
{
    Instance* instance = InstanceOf(_id);
    if (!instance || instance->state == State::Stopped)
        return;

    if (fade && instance->event->fadeOut > 0) {
        instance->state = State::Stopping;
        return;
    }
    instance->state = State::Stopped;
    std::lock_guard guard(audio->mixer.lock);
    Silence(*instance);
}

void Sound::Release()
{
    if (Instance* instance = InstanceOf(_id))
        instance->isReleased = true;
}

void Sound::SetVolume(float volume)
{
    if (Instance* instance = InstanceOf(_id))
        instance->volume = volume;
}

void Sound::SetPosition(Vector3 position)
{
    if (Instance* instance = InstanceOf(_id))
        instance->position = position;
}

void Sound::Follow(SceneObject* object)
{
    if (Instance* instance = InstanceOf(_id))
        instance->followed = object;
}

void Sound::SetDistances(float minimum, float maximum)
{
    if (Instance* instance = InstanceOf(_id)) {
        instance->minDistance = minimum < 0 ? instance->event->minDistance : minimum;
        instance->maxDistance = maximum < 0 ? instance->event->maxDistance : maximum;
    }
}

void Sound::SetParameter(uint64_t parameter, float value, bool ignoreSeekSpeed)
{
    if (Instance* instance = InstanceOf(_id))
        for (SeekingValue& each : instance->parameters)
            if (each.parameter->id() == parameter)
                each.Set(value, instance->state != State::Stopped && !ignoreSeekSpeed);
}

// ---- Sounds of what is seen ----

static constexpr double mostApart = 0.03; // seconds; a sound device asks for more in steps of 10 ms
static constexpr double aJump = 0.25;

SoundTrack::~SoundTrack()
{
    Stop();
}

void SoundTrack::Follow(const std::shared_ptr<Waveform>& waveform, double time, float speed)
{
    std::lock_guard guard(audio->mixer.lock);
    if (audio->mixer.isPaused)
        return;
    double place = time + (audio->speaker ? Speaker::delay * speed : 0);
    double apart = _voice && !_voice->hasEnded && _voice->waveform == waveform
                       ? std::abs(_voice->position / waveform->rate() - place)
                       : aJump;
    // Once only means that this frame was held up, and its time is old.
    bool wasApart = std::exchange(_wasApart, apart > mostApart);
    if (apart >= aJump || (_wasApart && wasApart)) {
        if (_voice)
            _voice->isStopped = true;
        _voice.reset();
        double position = place * waveform->rate();
        if (position < 0 || position >= double(waveform->length()))
            return;
        _voice = std::make_shared<Voice>(Voice{.waveform = waveform, .position = position});
        audio->mixer.Add(_voice);
        _voice->leftNow = _voice->rightNow = 0; // from its midst it would begin with a click
    }
    _voice->speed = speed;
    _voice->left = _voice->right = speed > 0 ? VolumeNow("bus:/") : 0;
}

void SoundTrack::Stop()
{
    if (!_voice)
        return;
    std::lock_guard guard(audio->mixer.lock);
    _voice->isStopped = true;
    _voice.reset();
}

// ---- All of them ----

bool Audio::OpenDevice()
{
    audio->speaker = Speaker::Open(audio->mixer);
    if (!audio->speaker)
        Log::Warning("There is no sound device; the game plays silently");
    return bool(audio->speaker);
}

const SoundEvent* Audio::Find(std::string_view path)
{
    auto found = catalogue->events.find(path);
    return found == catalogue->events.end() ? nullptr : found->second;
}

std::vector<Sound> Audio::InstancesOf(const SoundEvent& event)
{
    std::vector<Sound> found;
    for (const auto& [id, instance] : audio->instances)
        if (instance.event == &event)
            found.emplace_back()._id = id;
    return found;
}

void Audio::Preload(const SoundEvent& event)
{
    for (const SoundLayer& layer : event.layers)
        for (const Ref<Recording>& recording : layer.files) {
            if (!recording || !recording->waveform())
                continue;
            // In pieces, so that the music that plays meanwhile has no gap.
            Waveform& waveform = *recording->waveform();
            for (int64_t end = 0; end < waveform.length(); end += 8192) {
                std::lock_guard guard(audio->mixer.lock);
                waveform.DecodeTo(end + 8192);
            }
        }
}

void Audio::Unload(const SoundEvent& event)
{
    for (const SoundLayer& layer : event.layers)
        for (const Ref<Recording>& recording : layer.files)
            if (recording)
                recording->Unload();
}

float Audio::Volume(std::string_view channel)
{
    auto found = audio->volumes.find(channel);
    return found == audio->volumes.end() ? 1 : found->second;
}

void Audio::SetVolume(std::string_view channel, float volume)
{
    audio->volumes.insert_or_assign(std::string(channel), std::max(volume, 0.0f));
}

float Audio::Parameter(uint64_t id)
{
    auto found = catalogue->parameters.find(id);
    return found == catalogue->parameters.end() ? 0 : found->second.value;
}

const SoundParameter* Audio::FindParameter(uint64_t id)
{
    auto found = catalogue->parameters.find(id);
    return found == catalogue->parameters.end() ? nullptr : found->second.parameter;
}

void Audio::SetParameter(uint64_t id, float value)
{
    if (auto found = catalogue->parameters.find(id); found != catalogue->parameters.end())
        found->second.Set(value, !audio->instances.empty());
}

void Audio::SetMono(bool isMono)
{
    std::lock_guard guard(audio->mixer.lock);
    audio->mixer.isMono = isMono;
}

void Audio::StopAll()
{
    for (const auto& [id, instance] : audio->instances) {
        Sound sound;
        sound._id = id;
        sound.Stop(false);
    }
}

void Audio::PauseAll(bool paused)
{
    std::lock_guard guard(audio->mixer.lock);
    audio->mixer.isPaused = paused;
}

int64_t Audio::clock()
{
    return audio->clock;
}

int Audio::sampleRate()
{
    return Mixer::rate;
}

Vector2 Audio::peak()
{
    return audio->peak;
}

void Audio::SaveSound(const Files::Path& file)
{
    audio->saved = file.empty() ? std::ofstream() : std::ofstream(file, std::ios::binary);
}

/// The mixer must be locked.
static void Step(Instance& instance, float delta)
{
    if (instance.state == Sound::State::Stopped)
        return;
    const SoundEvent& event = *instance.event;
    for (SeekingValue& parameter : instance.parameters)
        parameter.Step(delta);
    for (Instance::PlayingLayer& playing : instance.layers)
        playing.share =
            Math::MoveTowards(playing.share, float(IsHeard(*playing.layer, instance)), delta / layerFade);

    if (instance.state == Sound::State::Stopping) {
        instance.fade -= delta / event.fadeOut;
        if (instance.fade <= 0) {
            instance.state = Sound::State::Stopped;
            Silence(instance);
        }
    } else if (instance.fade < 1) {
        instance.fade = std::min(instance.fade + delta / event.fadeIn, 1.0f);
    }
}

/// Notices what the mixer has played to its end. The mixer must be locked.
static void Settle(Instance& instance, float delta)
{
    if (instance.state == Sound::State::Stopped)
        return;
    if (instance.state == Sound::State::Starting)
        instance.state = Sound::State::Playing;
    instance.playedFor += delta;

    std::erase_if(instance.layers, [](const auto& playing) { return playing.voice->hasEnded; });
    if (instance.event->isOneShot() && instance.layers.empty() &&
        instance.playedFor >= instance.event->length)
        instance.state = Sound::State::Stopped;
}

void Audio::Step(float realDelta)
{
    if (audio->speaker && audio->speaker->isLost()) {
        Log::Warning("The sound device has gone; the game plays on silently");
        audio->speaker.reset();
    }

    if (Camera* camera = Camera::main()) {
        audio->ears = camera->transform().position();
        audio->earsRotation = camera->transform().rotation();
    }

    std::lock_guard guard(audio->mixer.lock);
    float soundDelta = audio->mixer.isPaused ? 0 : realDelta;
    if (!audio->instances.empty())
        for (auto& [id, parameter] : catalogue->parameters)
            parameter.Step(soundDelta);
    for (auto& [id, instance] : audio->instances)
        ::Step(instance, soundDelta);
    for (auto& [id, instance] : audio->instances)
        SetGains(instance);

    if (!audio->speaker) {
        static constexpr int mostFrames = Mixer::rate / 10;
        static float unheard[mostFrames * 2];
        audio->framesOwed += double(realDelta) * Mixer::rate;
        for (int frames; (frames = int(std::lround(std::min(audio->framesOwed, double(mostFrames))))) > 0;) {
            audio->mixer.Mix(unheard, frames);
            for (int i = 0; i < frames * 2 && audio->saved.is_open(); ++i) {
                auto sample = int16_t(unheard[i] * 32767);
                audio->saved.write(reinterpret_cast<const char*>(&sample), sizeof sample);
            }
            audio->framesOwed -= frames;
        }
    }
    audio->clock = audio->mixer.clock();
    audio->peak = audio->mixer.TakePeak();

    for (auto& [id, instance] : audio->instances)
        Settle(instance, soundDelta);
    std::erase_if(audio->instances, [](const auto& each) {
        return each.second.isReleased && each.second.state == Sound::State::Stopped;
    });
}
