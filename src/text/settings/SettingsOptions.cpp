#include "text/settings/SettingsOptions.h"

#include "text/localisation/LocalisationSettings.h"

#include <algorithm>

template <class T>
struct Option {
    T value;
    // Returned as it is by GetLocalisationString, without a translation.
    const char* name;
    const char* text; // a key, or marked-up text
};

/// All that differs between the settings: the options, and what stands for values and places outside of them.
template <class T>
struct Options {
    std::vector<Option<T>> list;
    int unknownIndex;
    T unknownValue;
};

// The argument only selects the overload by its type; its value is ignored. The table is built at
// the first call and lives on, so pointers into it stay valid.
static const Options<SettingsGraphicEnum>& Of(SettingsGraphicEnum)
{
    static const Options<SettingsGraphicEnum> options{
        {{SettingsGraphicEnum::Low, "Low", "PANEL_SETTINGS_OPTION_GRAPHICS_LOW"},
         {SettingsGraphicEnum::High, "High", "PANEL_SETTINGS_OPTION_GRAPHICS_HIGH"}},
        1,
        SettingsGraphicEnum::High};
    return options;
}

static const Options<SettingsFrameRateEnum>& Of(SettingsFrameRateEnum)
{
    // Used both as name and as text, unlike the two numbers, whose text is markup.
    static constexpr const char* unlimited = "PANEL_SETTINGS_OPTION_FRAMERATE_UNLIMITED";
    static const Options<SettingsFrameRateEnum> options{
        {{SettingsFrameRateEnum::Thirty, "Thirty", "<font=\"TalloweeFont SDF\">30</font>"},
         {SettingsFrameRateEnum::Sixty, "Sixty", "<font=\"TalloweeFont SDF\">60</font>"},
         {SettingsFrameRateEnum::Unlimited, unlimited, unlimited}},
        -1,
        SettingsFrameRateEnum::Unlimited};
    return options;
}

static const Options<SettingsVSyncEnum>& Of(SettingsVSyncEnum)
{
    static constexpr const char* keys[] = {"PANEL_SETTINGS_OPTION_VSYNC_OFF",
                                           "PANEL_SETTINGS_OPTION_VSYNC_ON",
                                           "PANEL_SETTINGS_OPTION_VSYNC_HALF"};
    static const Options<SettingsVSyncEnum> options{{{SettingsVSyncEnum::Off, keys[0], keys[0]},
                                                     {SettingsVSyncEnum::On, keys[1], keys[1]},
                                                     {SettingsVSyncEnum::Half, keys[2], keys[2]}},
                                                    0,
                                                    SettingsVSyncEnum::Off};
    return options;
}

static const Options<SettingsDisplayModeEnum>& Of(SettingsDisplayModeEnum)
{
    static constexpr const char* keys[] = {"PANEL_SETTINGS_OPTION_DISPLAY_FULLSCREEN",
                                           "PANEL_SETTINGS_OPTION_DISPLAY_WINDOWED"};
    static const Options<SettingsDisplayModeEnum> options{
        {{SettingsDisplayModeEnum::Fullscreen, keys[0], keys[0]},
         {SettingsDisplayModeEnum::Windowed, keys[1], keys[1]}},
        0,
        SettingsDisplayModeEnum::Fullscreen};
    return options;
}

// Gives a pointer into the table, or null when the value is none of the options.
template <class T>
static const Option<T>* Find(T value)
{
    const std::vector<Option<T>>& list = Of(T()).list;
    auto found =
        std::find_if(list.begin(), list.end(), [&](const Option<T>& each) { return each.value == value; });
    return found == list.end() ? nullptr : &*found;
}

template <class T>
std::vector<std::string> SettingOptions<T>::GetLocalisedData()
{
    std::vector<std::string> texts;
    for (const Option<T>& option : Of(T()).list)
        texts.push_back(*option.text == '<' ? option.text
                                            : LocalisationSettings::GetTextValue(option.text, true));
    return texts;
}

template <class T>
std::string SettingOptions<T>::GetLocalisationString(T value)
{
    const Option<T>* option = Find(value);
    return option ? option->name : "";
}

template <class T>
int SettingOptions<T>::GetIndexFromEnum(T value)
{
    const Option<T>* option = Find(value);
    // The distance from the start of the list is the index: High among the graphics gives 1. This
    // needs Of to return the same list each time, not a copy.
    return option ? int(option - Of(T()).list.data()) : Of(T()).unknownIndex;
}

template <class T>
T SettingOptions<T>::GetEnumFromIndex(int index)
{
    const Options<T>& options = Of(T());
    // Any index is allowed. For vertical sync, 2 gives Half, while 3 or -1 gives Off.
    return index >= 0 && index < int(options.list.size()) ? options.list[size_t(index)].value
                                                          : options.unknownValue;
}

// Meant for numbers cast to the enum, which may match no option.
template <class T>
bool SettingOptions<T>::Has(T value)
{
    return Find(value);
}

// The templates are defined here only, so a new enum needs an overload of Of and a line here.
template struct SettingOptions<SettingsGraphicEnum>;
template struct SettingOptions<SettingsFrameRateEnum>;
template struct SettingOptions<SettingsVSyncEnum>;
template struct SettingOptions<SettingsDisplayModeEnum>;
