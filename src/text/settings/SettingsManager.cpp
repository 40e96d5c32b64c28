/*
 * Keeps the player's settings for one run in a single state and gives each a constant that knows
 * its field, its key and its effect. Reading goes to the state; assigning stores the value, notes
 * the change for the file or writes it to the device's preferences, and then applies it. Load
 * starts from the values of a new game, puts the file's over them, then the preferences, and
 * applies the result. Save writes the file again once something has changed. Until Load has
 * created the data, assignments are dropped and reads give each setting's own stand-by value.
 */
#include "text/settings/SettingsManager.h"

#include "audio/MusicManager.h"
#include "audio/SoundHandler.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Preferences.h"
#include "engine/run/SystemCulture.h"
#include "engine/window/Window.h"
#include "platform/BasePlatformSDK.h"
#include "platform/CursorManager.h"
#include "platform/Platform.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/settings/Accessibility.h"

#include <algorithm>
#include <optional>

struct SettingsState {
    // Empty until Load; the other functions test it to learn whether there is anything to read or
    // set.
    std::optional<SettingsSaveData> data;
    bool hasSettingsData = false;
    bool isInitialised = false;
    // Set by changes of the language and of settings that are not enums; it stays set until a save
    // succeeds.
    bool isDirty = false;
    Event<SettingsGraphicEnum> onGraphicsChanged;
};

static PerRun<SettingsState> state;

// ---- What each setting is called in the file, and what it does ----

using Data = SettingsSaveData;
using Settings = SettingsManager;

// These constants hold no values, only where to find them. Being constinit they are complete
// before any start-up code runs.
constinit const Setting<bool> Settings::skipMusicGame{&Data::skipMusicGame, "skipMusicGame"};
constinit const Setting<bool> Settings::skipNonImportantTalk{&Data::skipNonImportantTalk,
                                                             "skipNonImportantTalk"};
// Reads as on before loading, like in a new game.
constinit const Setting<bool> Settings::joystickEnabled{&Data::joystickEnabled, "useJoystick", nullptr, true};

// The channel is a template argument, so that each one gets a plain function of its own. The apply
// pointer could not hold a lambda that captures the channel.
template <const SoundVolume& channel>
static void SetChannel(const float& volume)
{
    channel = volume;
}

constinit const Setting<float> Settings::volumeMaster{&Data::volumeMaster, "volumeMaster",
                                                      SetChannel<SoundHandler::volumeGlobal>, 1};
constinit const Setting<float> Settings::volumeMusic{&Data::volumeMusic, "volumeMusic",
                                                     SetChannel<SoundHandler::volumeMusic>, 1};
constinit const Setting<float> Settings::volumeSFX{&Data::volumeSFX, "volumeSFX",
                                                   SetChannel<SoundHandler::volumeSFX>, 1};
constinit const Setting<float> Settings::volumeAmbience{&Data::volumeAmbience, "volumeAmbience",
                                                        SetChannel<SoundHandler::volumeAmbience>, 1};
constinit const Setting<float> Settings::volumeVoice{&Data::volumeVoice, "volumeVoice",
                                                     SetChannel<SoundHandler::volumeVoice>, 1};
constinit const Setting<float> Settings::volumeUI{&Data::volumeUI, "volumeUI",
                                                  SetChannel<SoundHandler::volumeUI>, 1};
constinit const Setting<float> Settings::volumeInstruments{&Data::volumeInstruments, "volumeInstruments",
                                                           SetChannel<SoundHandler::volumeInstruments>, 1};
constinit const Setting<bool> Settings::useStreamerMode{
    &Data::useStreamerMode, "useStreamerMode", [](const bool& use) { MusicManager::UseStreamerMode(use); }};
constinit const Setting<bool> Settings::useMonoSound{
    &Data::useMonoSound, "useMonoSound", [](const bool& use) { SoundHandler::ToggleMonoSound(use); }};

constinit const Setting<std::string> Settings::remapInputSettings{&Data::remapInputSettings,
                                                                  "remapInputSettings"};

static void TellReadability(const bool&)
{
    Messenger::Dispatch(NReadabilityChanged{});
}

constinit const Setting<float> Settings::colorContrast{
    &Data::colorContrast, "colorContrast",
    [](const float& value) { ColorContrastController::AdjustColorContrast(value); }};
// Without a key it has no place in ForEachInFile, so it is neither loaded nor saved.
constinit const Setting<bool> Settings::useColorBlind{
    &Data::useColorBlind, nullptr, [](const bool& use) { ColorBlindController::SetColorBlindMode(use); }};
constinit const Setting<bool> Settings::useSystemCursor{
    &Data::useSystemCursor, "useSystemCursor", [](const bool& use) { CursorManager::UseSystemCursor(use); }};
constinit const Setting<bool> Settings::useDyslexicFont{&Data::useDyslexicFont, "useDyslexicFont",
                                                        TellReadability};
constinit const Setting<bool> Settings::useXLText{&Data::useXLText, "useXLText", TellReadability};
constinit const Setting<bool> Settings::useLongerSpeech{&Data::useLongerSpeech, "useLongerSpeech"};

static void UpdateSkins(const bool&)
{
    Messenger::Dispatch(CUpdateDeluxeSkins{});
}

constinit const Setting<bool> Settings::useMouthPipe{&Data::useMouthPipe, "useMouthPipe", UpdateSkins};
constinit const Setting<bool> Settings::useHatFruit{&Data::useHatFruit, "useHatFruit", UpdateSkins};

// Enum settings have a preference instead of a key; the assignment writes it on each change.
constinit const Setting<SettingsVSyncEnum> Settings::vsync{
    &Data::vsync, nullptr, [](const SettingsVSyncEnum& value) { Window::SetVerticalSync(int(value)); },
    SettingsVSyncEnum::Off, "orvan_vsync"};
constinit const Setting<SettingsFrameRateEnum> Settings::frameRate{
    &Data::frameRate, nullptr, [](const SettingsFrameRateEnum& value) { Window::SetFrameRate(int(value)); },
    SettingsFrameRateEnum(), "orvan_fps"};
// ScaleScreen reads this setting again, which works because the assignment stores the value before
// it applies it. The screen is scaled before the listeners hear of it. Setting the same value
// again does neither.
constinit const Setting<SettingsGraphicEnum> Settings::graphics{
    &Data::graphic,
    nullptr,
    [](const SettingsGraphicEnum& value) {
        Log::Info("Applying " + SettingsGraphicsEnumHelper::GetLocalisationString(value));
        Settings::ScaleScreen();
        state->onGraphicsChanged(value);
    },
    SettingsGraphicEnum::Low,
    "orvan_Graphics",
    true};

/// Those of the file, in its order, except for the language, which comes first.
template <class F>
static void ForEachInFile(F use)
{
    // Whatever is listed here needs a key, as loading, saving and Find use it without a check for
    // null. A setting with a key that is left out would neither be read nor written.
    use(Settings::skipMusicGame);
    use(Settings::skipNonImportantTalk);
    use(Settings::volumeMaster);
    use(Settings::volumeMusic);
    use(Settings::volumeSFX);
    use(Settings::useStreamerMode);
    use(Settings::joystickEnabled);
    use(Settings::useMonoSound);
    use(Settings::volumeAmbience);
    use(Settings::volumeVoice);
    use(Settings::volumeUI);
    use(Settings::volumeInstruments);
    use(Settings::useSystemCursor);
    use(Settings::colorContrast);
    use(Settings::useDyslexicFont);
    use(Settings::useXLText);
    use(Settings::useLongerSpeech);
    use(Settings::remapInputSettings);
    use(Settings::useHatFruit);
    use(Settings::useMouthPipe);
}

// ---- Reading and setting ----

template <class T>
T Setting<T>::value() const
{
    return state->data ? *state->data.*member : beforeLoading;
}

// Stores, then applies. The effect also runs when the value is the same, unless the setting
// applies changes only; ApplySettings relies on that when it assigns each setting its own value.
template <class T>
const Setting<T>& Setting<T>::operator=(const T& value) const
{
    if (!state->data)
        return *this;
    T& stored = *state->data.*member;
    T wanted = value; // may be a part of what is about to change
    bool isChanged = stored != wanted;
    stored = wanted;
    if constexpr (std::is_enum_v<T>) {
        // Only a change is written, so a preference that is missing means that the player still
        // has the default.
        if (isChanged)
            Preferences::SetInt(preference, int(wanted));
    } else {
        state->isDirty |= isChanged;
    }
    // Comes after the storing, so that an effect which reads the setting finds the new value.
    if (apply && (isChanged || !appliesChangesOnly))
        apply(wanted);
    return *this;
}

// The members of Setting are defined in this file, so each type of value needs its line here, or
// other files that use it won't link.
template class Setting<bool>;
template class Setting<float>;
template class Setting<std::string>;
template class Setting<SettingsVSyncEnum>;
template class Setting<SettingsFrameRateEnum>;
template class Setting<SettingsGraphicEnum>;

// ---- Loading and saving ----

void SettingsManager::Initialise(const std::function<void()>& callback)
{
    // The mark is set before loading, so a further call from within Load or its callback doesn't
    // load a second time.
    if (!std::exchange(state->isInitialised, true))
        Load(callback);
    else if (callback)
        callback();
}

bool SettingsManager::isInitialised()
{
    return state->isInitialised;
}

bool SettingsManager::hasSettingsData()
{
    return state->hasSettingsData;
}

// The present value goes in as the fallback, so that an entry the file lacks leaves the default of
// a new game.
static void Read(const Json& json, bool& value)
{
    value = json.AsBool(value);
}

static void Read(const Json& json, float& value)
{
    value = std::clamp(json.AsFloat(value), 0.0f, 1.0f); // all have sliders; beyond, ears and eyes would hurt
}

static void Read(const Json& json, std::string& value)
{
    value = json.AsText(value);
}

/// What an older or newer game kept there may be none of the options.
template <class T>
static void ReadPreference(const Setting<T>& setting)
{
    // The number is cast before it is checked, but it is assigned only when the preference exists
    // and is one of the options. Otherwise the default stays and nothing is applied.
    T stored = T(Preferences::GetInt(setting.preference));
    if (Preferences::Has(setting.preference) && SettingOptions<T>::Has(stored))
        setting = stored;
}

// Each call begins again with the values of a new game; what was set before and not saved is gone.
void SettingsManager::Load(const std::function<void()>& callback)
{
    state->data.emplace();
    state->hasSettingsData = false;
    // The lines after this call read hasSettingsData at once, so they count on the callback having
    // run by then.
    PersistentDataManager::LoadSettings([](bool hasData, const Json& tree) {
        Json settings = tree["settings"];
        // A file without a language counts as no file, and none of its other entries are taken.
        if (!hasData || !settings["language"])
            return;
        state->data->language = settings["language"].AsInt(-1);
        // Writes straight into the fields, past the assignment: nothing takes effect yet and
        // nothing counts as changed. ApplySettings makes up for the effects.
        ForEachInFile(
            [&](const auto& setting) { Read(settings[setting.key], *state->data.*setting.member); });
        state->hasSettingsData = true;
    });
    // They don't depend on the file: a device that needs simple graphics needs them without one too.
    ReadPreference(vsync);
    ReadPreference(frameRate);
    ReadPreference(graphics);
    if (state->hasSettingsData)
        ApplySettings();
    else
        language(); // so that the first screen already speaks the player's
    if (callback)
        callback();
}

void SettingsManager::ApplySettings()
{
    // The language may still be one that isn't implemented; language() then puts another in its
    // place.
    SetLanguage(language());
    // Assigning the value it has already runs the effect without marking the file as changed.
    ForEachInFile([](const auto& setting) { setting = setting.value(); });
    // Without a stored preference nothing has set the rate so far; this brings the default into
    // effect.
    frameRate = frameRate.value();
}

void SettingsManager::Save()
{
    if (!state->data || !state->isDirty)
        return;
    // Starts from the tree that is there, so entries not listed here stay as they are.
    // SaveSettings takes no argument, so what is set here has to reach that tree itself.
    Json settings = PersistentDataManager::settingsData();
    settings.Set("language", state->data->language);
    ForEachInFile([&](const auto& setting) { settings.Set(setting.key, setting.value()); });
    // When the writing fails the change stays noted, and the next Save tries again.
    state->isDirty = !PersistentDataManager::SaveSettings();
}

// Goes through the settings of the file only. The one that holds a text matches neither kind, so
// its key gives an empty result like an unknown one.
AnySetting SettingsManager::Find(std::string_view key)
{
    AnySetting found;
    ForEachInFile([&]<class T>(const Setting<T>& setting) {
        if (setting.key != key)
            return;
        if constexpr (std::is_same_v<T, bool>)
            found.toggle = &setting;
        else if constexpr (std::is_same_v<T, float>)
            found.amount = &setting;
    });
    return found;
}

// Asks the device's preferences, not the settings file.
bool SettingsManager::HasLocalKey(std::string_view key)
{
    return Preferences::Has(key);
}

// ---- Language ----

/// As the table of languages has it.
static std::string GetDisplayNameEnglish(Language language)
{
    // The result is compared letter by letter with the table, so the names must be spelt as they
    // are there.
    switch (language) {
    case Language::Chinese:
    case Language::ChineseSimplified:
        return "Chinese (Simplified)";
    case Language::English:
        return "English (GB)";
    case Language::Portuguese:
    case Language::BrazilianPortuguese:
        return "Brazilian Portuguese";
    case Language::SpanishLA:
        return "Spanish (Latin America)";
    case Language::ChineseTraditional:
        return "Chinese (Traditional)";
    default:
        // Takes the language's number as its place in the list of names, so the two must be in the
        // same order.
        return EnumNames<Language>::all[int(language)].second;
    }
}

// Gives the place in the table of the first implemented language with the system's name, or 0 when
// there is none.
static int GetDefaultSystemLanguage()
{
    const BasePlatformSDK* platform = Platform::SDK();
    std::string name =
        GetDisplayNameEnglish(platform ? platform->GetSystemLanguage() : ToPlatformLanguage(SystemCulture()));
    const std::vector<LocalisationLanguageData>& languages = LocalisationSettings::languageData();
    for (size_t i = 0; i < languages.size(); ++i)
        if (languages[i].displayNameEnglish == name && languages[i].isImplemented)
            return int(i);
    Log::Warning("Failed to find any suitable langauge for " + name + ", reverting to English");
    return 0;
}

// Reading can also set: when the stored language is -1 or not implemented, the system's is chosen
// and stored, which counts as a change for the next Save. Before loading it is returned without
// being kept.
int SettingsManager::language()
{
    if (state->data && LocalisationSettings::IsImplemented(state->data->language))
        return state->data->language;
    int chosen = GetDefaultSystemLanguage();
    SetLanguage(chosen);
    return chosen;
}

void SettingsManager::SetLanguage(int languageIndex)
{
    if (!state->data || !LocalisationSettings::IsImplemented(languageIndex))
        return;
    LocalisationSettings::SetLanguageIndex(languageIndex);
    // exchange gives back the old index, so only a different one counts as a change; |= keeps
    // changes noted earlier.
    state->isDirty |= std::exchange(state->data->language, languageIndex) != languageIndex;
}

// ---- Display ----

Event<SettingsGraphicEnum>& SettingsManager::OnGraphicsChanged()
{
    return state->onGraphicsChanged;
}

void SettingsManager::ScaleScreen()
{
    // On a display of 1920 by 1080 this gives 1344 by 756 for Low, and 1728 by 972 otherwise.
    float share = graphics == SettingsGraphicEnum::Low ? 0.7f : 0.9f;
    Vector2 display = Window::displaySize();
    // Without a known display size the window is left as it is.
    if (display.x > 0)
        Window::ShowFullscreen(int(display.x * share), int(display.y * share));
}

ResolutionData SettingsManager::resolution()
{
    return state->data ? state->data->resolution : ResolutionData();
}

SettingsDisplayModeEnum SettingsManager::displayMode()
{
    return state->data ? state->data->displayMode : SettingsDisplayModeEnum::Fullscreen;
}

std::vector<ResolutionData> SettingsManager::ValidResolutions()
{
    static constexpr float smallestHeight = 500;
    static constexpr float narrowestRatio = 1.45f;
    std::vector<ResolutionData> valid;
    // Several sources can name the same size; only the first is kept.
    auto add = [&](ResolutionData size) {
        if (std::find(valid.begin(), valid.end(), size) == valid.end())
            valid.push_back(size);
    };
    for (Vector2 size : Window::displaySizes())
        if (size.y >= smallestHeight && size.x / size.y >= narrowestRatio)
            add({int(size.x), int(size.y)});
    // The display's own size needs no minimum ratio, only the height.
    if (Vector2 display = Window::displaySize(); display.y > smallestHeight)
        add({int(display.x), int(display.y)});
    // These two are added in any case, so the list is never empty; DefaultResolution relies on it.
    add({1280, 720});
    add({1920, 1080});
    return valid;
}

// Prefers the display's own size. If that isn't in the list, the greatest height wins, and among
// equals the one that comes first.
ResolutionData SettingsManager::DefaultResolution()
{
    std::vector<ResolutionData> valid = ValidResolutions();
    Vector2 display = Window::displaySize();
    auto own = std::find(valid.begin(), valid.end(), ResolutionData{int(display.x), int(display.y)});
    return own != valid.end() ? *own : *std::max_element(valid.begin(), valid.end(), [](auto& a, auto& b) {
        return a.height < b.height;
    });
}
