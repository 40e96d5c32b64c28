#pragma once

#include <string>
#include <vector>

enum class SettingsGraphicEnum { Low = 0, High = 1 };
/// Frames a second.
enum class SettingsFrameRateEnum { Unlimited = -1, Thirty = 30, Sixty = 60 };
/// How many of the display's refreshes a frame waits for.
enum class SettingsVSyncEnum { Off = 0, On = 1, Half = 2 };
enum class SettingsDisplayModeEnum { Fullscreen = 0, Windowed = 1 };

/// The values of a setting as a list to choose from.
template <class T>
struct SettingOptions {
    /// What the player reads, in the order of the list.
    static std::vector<std::string> GetLocalisedData();
    static std::string GetLocalisationString(T value);
    static int GetIndexFromEnum(T value);
    static T GetEnumFromIndex(int index);
    static bool Has(T value);
};

using SettingsGraphicsEnumHelper = SettingOptions<SettingsGraphicEnum>;
using SettingsFrameRateEnumHelper = SettingOptions<SettingsFrameRateEnum>;
using SettingsVSyncEnumHelper = SettingOptions<SettingsVSyncEnum>;
using SettingsDisplayModeEnumHelper = SettingOptions<SettingsDisplayModeEnum>;
