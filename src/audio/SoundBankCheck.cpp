/*
 * Checks the authored sound data and logs what doesn't fit together. It first loads the banks and
 * gathers their shared parameters, then looks at the channels and layer parameters of each event.
 * Last it walks through the game's content files for sound keys whose event is in no loaded bank.
 * It only reports, and changes nothing.
 */
#include "audio/SoundBankCheck.h"

#include "audio/AllSounds.h"
#include "audio/SoundHandler.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundBank.h"
#include "engine/run/Log.h"

#include <algorithm>
#include <set>

static bool IsChannel(std::string_view name)
{
    using Handler = SoundHandler;
    // A volume that is added to `SoundHandler` has to be added here too, or the events that use it
    // are reported.
    static constexpr const SoundVolume* all[] = {
        &Handler::volumeGlobal, &Handler::volumeMusic, &Handler::volumeSFX,        &Handler::volumeAmbience,
        &Handler::volumeVoice,  &Handler::volumeUI,    &Handler::volumeInstruments};
    return std::any_of(std::begin(all), std::end(all),
                       [&](const SoundVolume* channel) { return channel->path == name; });
}

/// Tells of every sound in the page that is known and can't be heard.
static void CheckHeard(const std::string& file, const Json& part, const std::set<std::string_view>& heard)
{
    const auto& all = AllSounds::allSounds();
    // Most text in a page is no sound, so only known keys count. "uI_menus_back", for instance,
    // leads to "event:/UI/Menus/Back", and it is reported when no bank has an event with that
    // path.
    if (part.isText())
        if (auto sound = all.find(part.AsText()); sound != all.end() && !heard.count(sound->second))
            Log::Content(file, "\"" + part.AsText() + "\" has no recording, so nothing is heard");
    // Keys may stand at any depth, so lists and objects are searched down to their texts. Of an
    // object only the values are looked at, not the member names.
    for (const Json& item : part.items())
        CheckHeard(file, item, heard);
    for (const auto& [key, value] : part.members())
        CheckHeard(file, value, heard);
}

void CheckSoundBanks()
{
    std::vector<SoundBank*> banks;
    // These views point into the banks, which must stay loaded and unchanged until the check is
    // over.
    std::set<std::string_view> globals;
    for (const std::string& file : Assets::WithEnding(".sounds.json"))
        if (SoundBank* bank = Assets::Load<SoundBank>(file)) {
            banks.push_back(bank);
            for (const SoundParameter& parameter : bank->parameters)
                globals.insert(parameter.name);
        }

    // A second pass, because a layer may use a shared parameter from a bank that was loaded after
    // its own.
    for (const SoundBank* bank : banks)
        for (const SoundEvent& event : bank->events) {
            auto report = [&](const std::string& what) {
                Log::Content(bank->address() + ": " + event.path, what);
            };
            if (!IsChannel(event.channel))
                report("channel: there is no \"" + event.channel + "\"");
            for (const SoundPreset& preset : event.presets)
                if (!IsChannel(preset.channel))
                    report("presets: there is no channel \"" + preset.channel + "\"");
            for (const SoundLayer& layer : event.layers) {
                bool isOwn = std::any_of(event.parameters.begin(), event.parameters.end(),
                                         [&](const auto& each) { return each.name == layer.parameter; });
                // A layer without a parameter is fine. Otherwise the name must be one of the
                // event's own or a shared one.
                if (!layer.parameter.empty() && !isOwn && !globals.count(layer.parameter))
                    report("layers: there is no parameter \"" + layer.parameter + "\"");
            }
        }

    std::set<std::string_view> heard;
    for (const SoundBank* bank : banks)
        for (const SoundEvent& event : bank->events)
            heard.insert(event.path);
    for (const char* ending : {".json", ".dialogue", ".mind"})
        for (const std::string& file : Assets::WithEnding(ending)) {
            std::string problem; // told already
            CheckHeard(file, Assets::Read(file, problem), heard);
        }
}
