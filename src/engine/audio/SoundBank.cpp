#include "engine/audio/SoundBank.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

RECORD(SoundParameter)
    .field("name", &SoundParameter::name)
    .field("minimum", &SoundParameter::minimum)
    .field("maximum", &SoundParameter::maximum)
    .field("initial", &SoundParameter::initial)
    .field("seekSpeed", &SoundParameter::seekSpeed);

RECORD(SoundLayer)
    .field("files", &SoundLayer::files)
    .field("volume", &SoundLayer::volume)
    .field("parameter", &SoundLayer::parameter)
    .field("values", &SoundLayer::values);

RECORD(SoundPreset).field("channel", &SoundPreset::channel).field("volume", &SoundPreset::volume);

RECORD(SoundEvent)
    .field("path", &SoundEvent::path)
    .field("channel", &SoundEvent::channel)
    .field("files", &SoundEvent::files)
    .field("layers", &SoundEvent::layers)
    .field("loop", &SoundEvent::loop)
    .field("length", &SoundEvent::length)
    .field("volume", &SoundEvent::volume)
    .field("detune", &SoundEvent::detune)
    .field("rest", &SoundEvent::rest)
    .field("fadeIn", &SoundEvent::fadeIn)
    .field("fadeOut", &SoundEvent::fadeOut)
    .field("is3D", &SoundEvent::is3D)
    .field("minDistance", &SoundEvent::minDistance)
    .field("maxDistance", &SoundEvent::maxDistance)
    .field("parameters", &SoundEvent::parameters)
    .field("presets", &SoundEvent::presets);

ASSET(SoundBank).field("events", &SoundBank::events).field("parameters", &SoundBank::parameters);

static Object* LoadRecording(const Files::Path& file, std::string&)
{
    auto* recording = new Recording(file);
    if (FieldReader::isChecking())
        recording->waveform(); // else it is opened when it is first heard
    return recording;
}

static Assets::Loader ogg(".ogg", LoadRecording);

const std::shared_ptr<Waveform>& Recording::waveform()
{
    if (_waveform || _isBroken)
        return _waveform;

    std::string problem = "can't be read";
    if (std::optional<std::string> file = Files::Read(_file))
        _waveform = Waveform::Open(std::move(*file), problem);
    _isBroken = !_waveform;
    if (_isBroken)
        Log::Content(_file.string(), problem);
    return _waveform;
}

uint64_t SoundParameter::IdOf(std::string_view name)
{
    uint64_t hash = 0xcbf29ce484222325;
    for (char c : name)
        hash = (hash ^ uint8_t(c)) * 0x100000001b3;
    return hash;
}

void SoundBank::OnLoaded()
{
    for (SoundEvent& event : events)
        if (!event.files.empty())
            event.layers.emplace_back().files = std::move(event.files);
}
