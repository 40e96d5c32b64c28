#pragma once

#include "engine/assets/Asset.h"
#include "engine/audio/Waveform.h"
#include "engine/run/Files.h"

#include <string>
#include <vector>

/// A sound file.
class Recording : public Asset {
public:
    explicit Recording(Files::Path file) : _file(std::move(file)) {}

    /// Its samples, read at the first call; none, and a report, when the file holds no sound.
    const std::shared_ptr<Waveform>& waveform();
    /// Frees the samples as soon as no voice plays them.
    void Unload() { _waveform.reset(); }

private:
    Files::Path _file;
    std::shared_ptr<Waveform> _waveform;
    bool _isBroken = false;
};

/// A value that code turns while a sound plays, such as the ground below a step.
struct SoundParameter {
    std::string name;
    float minimum = 0;
    float maximum = 1;
    float initial = 0;
    float seekSpeed = 0; // how much it changes in a second; 0: at once

    /// Made from the name, so it is the same in every event.
    uint64_t id() const { return IdOf(name); }
    static uint64_t IdOf(std::string_view name);
};

/// Recordings that play together with the event's other layers.
struct SoundLayer {
    std::vector<Ref<Recording>> files; // each time another one
    float volume = 1;
    std::string parameter;   // of the event, else a global one
    std::vector<int> values; // heard while the parameter has one of these; always when there are none
};

/// How loud an event leaves a bus or channel while it plays.
struct SoundPreset {
    std::string channel;
    float volume = 1;
};

/// Something that can be heard. Snapshots only turn channels down while they play.
struct SoundEvent {
    std::string path; // "event:/..." or "snapshot:/..."
    std::string channel = "vca:/Sound-Effects";
    std::vector<Ref<Recording>> files; // short for a single layer
    std::vector<SoundLayer> layers;
    bool loop = false;
    float length = 0; // seconds that it lasts at least
    float volume = 1;
    float detune = 0; // how much the speed varies from one time to the next, as a share
    float rest = 0;   // seconds after a start in which it doesn't start again
    float fadeIn = 0; // seconds
    float fadeOut = 0.1f;
    bool is3D = false;
    float minDistance = 1;  // full volume up to here
    float maxDistance = 20; // silent from here on
    std::vector<SoundParameter> parameters;
    std::vector<SoundPreset> presets; // what steps back for it; all that a snapshot does

    bool isSnapshot() const { return path.starts_with("snapshot:"); }
    bool isOneShot() const { return !loop && !isSnapshot(); }
};

/// A group of sound events: content/**/NAME.sounds.json.
class SoundBank : public Asset {
public:
    std::vector<SoundEvent> events;
    std::vector<SoundParameter> parameters; // global ones

    void OnLoaded() override;
};
