#pragma once

#include "engine/event/Event.h"
#include "text/settings/SettingsOptions.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct ResolutionData {
    int width = -1;
    int height = -1;

    bool operator==(const ResolutionData&) const = default;
};

/// All that the player can set, with the values of a new game.
struct SettingsSaveData {
    ResolutionData resolution;
    SettingsVSyncEnum vsync = SettingsVSyncEnum::Off;
    SettingsFrameRateEnum frameRate = SettingsFrameRateEnum::Thirty;
    SettingsGraphicEnum graphic = SettingsGraphicEnum::High;
    SettingsDisplayModeEnum displayMode = SettingsDisplayModeEnum::Fullscreen;
    int language = -1; // none chosen yet
    bool skipMusicGame = false;
    bool skipNonImportantTalk = false;
    bool joystickEnabled = true;
    float volumeMaster = 1;
    float volumeMusic = 1;
    float volumeSFX = 1;
    bool useStreamerMode = false;
    bool useMonoSound = false;
    float volumeAmbience = 1;
    float volumeVoice = 1;
    float volumeUI = 1;
    float volumeInstruments = 1;
    std::string remapInputSettings;
    float colorContrast = 0;
    bool useSystemCursor = false;
    bool useDyslexicFont = false;
    bool useXLText = false;
    bool useLongerSpeech = false;
    bool useColorBlind = false;
    bool useMouthPipe = false;
    bool useHatFruit = false;
};

/// One of them, read and set like a field: `SettingsManager::volumeMusic = 0.5f`. What is set takes effect at
/// once. Before the settings are loaded nothing can be set.
template <class T>
class Setting {
public:
    T value() const;
    operator T() const { return value(); }
    const Setting& operator=(const T& value) const;

    T SettingsSaveData::*member;
    const char* key; // in the settings file, or none
    void (*apply)(const T& value) = nullptr;
    T beforeLoading = T();
    const char* preference = nullptr; // kept on this device under that name rather than in the file
    bool appliesChangesOnly = false;
};

/// A setting that is on or off, or one between little and much; none of both when there is no such one.
struct AnySetting {
    const Setting<bool>* toggle = nullptr;
    const Setting<float>* amount = nullptr;
};

/// The player's settings: loaded once at the start, and saved when the settings screen closes.
class SettingsManager {
public:
    /// Loads and applies them the first time, and calls back always.
    static void Initialise(const std::function<void()>& callback = {});
    static bool isInitialised();
    /// A settings file was read.
    static bool hasSettingsData();

    static void Load(const std::function<void()>& callback = {});
    /// Writes the file when something has changed.
    static void Save();

    /// By its name in the settings file.
    static AnySetting Find(std::string_view key);

    static bool HasLocalKey(std::string_view key);

    /// Chosen by the system's language until the player chooses one.
    static int language();
    static void SetLanguage(int languageIndex);

    static const Setting<bool> skipMusicGame;
    static const Setting<bool> skipNonImportantTalk;
    static const Setting<bool> joystickEnabled;

    static const Setting<float> volumeMaster;
    static const Setting<float> volumeMusic;
    static const Setting<float> volumeSFX;
    static const Setting<float> volumeAmbience;
    static const Setting<float> volumeVoice;
    static const Setting<float> volumeUI;
    static const Setting<float> volumeInstruments;
    static const Setting<bool> useStreamerMode;
    static const Setting<bool> useMonoSound;

    static const Setting<std::string> remapInputSettings;

    static const Setting<float> colorContrast;
    static const Setting<bool> useColorBlind; // for this run only
    static const Setting<bool> useSystemCursor;
    static const Setting<bool> useDyslexicFont;
    static const Setting<bool> useXLText;
    static const Setting<bool> useLongerSpeech;

    static const Setting<bool> useMouthPipe;
    static const Setting<bool> useHatFruit;

    // ---- Display ----

    static const Setting<SettingsVSyncEnum> vsync;
    static const Setting<SettingsFrameRateEnum> frameRate;
    static const Setting<SettingsGraphicEnum> graphics;
    static Event<SettingsGraphicEnum>& OnGraphicsChanged();
    /// Fills the display with as fine a picture as the graphics setting asks for.
    static void ScaleScreen();

    // What the player sees is full screen in any case.
    static ResolutionData resolution();
    static SettingsDisplayModeEnum displayMode();
    static std::vector<ResolutionData> ValidResolutions();
    static ResolutionData DefaultResolution();

private:
    static void ApplySettings();
};
