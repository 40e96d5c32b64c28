/*
 * Gathers the texts of all sources into one table by key, answers lookups from it and keeps the
 * current language. The static `table` is shared by all functions here; instance() loads the
 * settings on first use, and Initialise enters them and lets ReInit collect the entries, so code
 * that reads the table calls instance() first. Choosing a language ends in SetLanguageIndex,
 * whether it comes from the stored index, the system's culture or a caller, and that function
 * tells the listeners.
 */
#include "text/localisation/LocalisationSettings.h"

#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Preferences.h"
#include "engine/run/SystemCulture.h"
#include "engine/text/Strings.h"
#include "text/localisation/LocalisationHelper.h"

#include <map>
#include <regex>
#include <strings.h>

RECORD(LocalisationLanguageData)
    .field("languageCodes", &LocalisationLanguageData::languageCodes)
    .field("displayName", &LocalisationLanguageData::displayName)
    .field("displayNameEnglish", &LocalisationLanguageData::displayNameEnglish)
    .field("isImplemented", &LocalisationLanguageData::isImplemented);

RECORD(LocalisationSettings::CharacterCountEntry)
    .field("category", &LocalisationSettings::CharacterCountEntry::category)
    .field("count", &LocalisationSettings::CharacterCountEntry::count);

ASSET(LocalisationSettings)
    .field("languageIndex", &LocalisationSettings::_languageIndex)
    .field("languageData", &LocalisationSettings::_languageData)
    .field("categoryCounts", &LocalisationSettings::_categoryCounts);

struct Table {
    Ref<LocalisationSettings> settings;
    // Plain pointers into the lists of the text sources, which own the entries. When a source
    // reads its list anew or goes away, ReInit has to run before these are used again.
    std::map<std::string, LocalisationEntry*> entries;
    std::string culture;
};

static PerRun<Table> table;

// ---- The table ----

void LocalisationSettings::Initialise()
{
    // The first settings to arrive stay for the run; later ones change nothing.
    if (table->settings)
        return;
    // Has to be set before ReInit. Reading the sources can lead back to instance(), as
    // LocalisationEntry::CheckLanguages does through languageData(), and that must find the
    // settings instead of loading them again.
    table->settings = this;
    ReInit();
}

LocalisationSettings* LocalisationSettings::instance()
{
    // The result of Load isn't used: the settings come back through table->settings, which
    // Initialise fills. It stays empty if the asset doesn't exist, and callers have to allow for
    // that.
    if (!table->settings && Assets::Exists(assetPath))
        Assets::Load<LocalisationSettings>(assetPath);
    return table->settings;
}

void LocalisationSettings::ReInit()
{
    // People, quests and dialogues name things whose texts have to be there already.
    static constexpr const char* endings[] = {".texts.json", ".quest.json", ".person.json", ".dialogue"};

    table->entries.clear();
    for (const char* ending : endings)
        for (const std::string& file : Assets::WithEnding(ending))
            if (auto* source = dynamic_cast<ITextSource*>(Assets::Find(file)))
                for (const std::shared_ptr<LocalisationEntry>& entry : source->texts().list)
                    if (!table->entries.emplace(entry->key(), entry.get()).second)
                        Log::Content(file, entry->key() + " stands in another file already");
}

LocalisationEntry* LocalisationSettings::GetEntry(const std::string& key)
{
    // Called for its effect too: it fills the table before the search below.
    if (!instance())
        return nullptr;
    auto found = table->entries.find(key);
    return found == table->entries.end() ? nullptr : found->second;
}

template <class Test>
static std::vector<LocalisationEntry*> EntriesWith(Test test)
{
    std::vector<LocalisationEntry*> found;
    if (LocalisationSettings::instance())
        for (const auto& [key, entry] : table->entries)
            if (test(key))
                found.push_back(entry);
    return found;
}

std::vector<LocalisationEntry*> LocalisationSettings::GetAllEntries()
{
    return EntriesWith([](const std::string&) { return true; });
}

std::vector<std::string> LocalisationSettings::GetKeysStartingWith(const std::string& beginning)
{
    std::vector<std::string> keys;
    if (instance())
        for (auto each = table->entries.lower_bound(beginning);
             each != table->entries.end() && each->first.starts_with(beginning); ++each)
            keys.push_back(each->first);
    return keys;
}

std::vector<LocalisationEntry*> LocalisationSettings::GetEntriesRegex(const std::string& pattern)
{
    // Both building the expression and searching with it can throw, so both are inside.
    try {
        std::regex expression(pattern);
        // The pattern may match anywhere in the key: "PAUSE" finds "PANEL_PAUSE_HINT", while
        // "^PAUSE" doesn't.
        return EntriesWith([&](const std::string& key) { return std::regex_search(key, expression); });
    } catch (const std::regex_error& error) {
        Log::Error("\"" + pattern + "\" is no pattern for keys: " + error.what());
        return {};
    }
}

int LocalisationSettings::GetCharacterCountLimit(const std::string& category)
{
    // The first limit listed for a category counts. 0 means that none is listed or that there are
    // no settings.
    if (LocalisationSettings* settings = instance())
        for (const CharacterCountEntry& limit : settings->_categoryCounts)
            if (limit.category == category)
                return limit.count;
    return 0;
}

// ---- Texts ----

bool LocalisationSettings::TryGetText(int languageIndex, const std::string& key, std::string& text,
                                      bool includeStatusColor)
{
    // An empty key is answered without loading the settings.
    LocalisationEntry* entry = key.empty() ? nullptr : GetEntry(key);
    bool isMarked =
        includeStatusColor && entry && entry->status() == LocalisationEntry::TextStatus::Placeholder;
    return LocalisationHelper::Answer(key, entry, languageIndex,
                                      entry ? entry->TryGetText(languageIndex) : nullptr, isMarked, text);
}

bool LocalisationSettings::TryGetTextValue(const std::string& key, std::string& text, bool includeStatusColor)
{
    return TryGetText(languageIndex(), key, text, includeStatusColor);
}

std::string LocalisationSettings::GetTextValue(const std::string& key, bool includeStatusColor)
{
    std::string text;
    // The result is dropped on purpose of display: for a missing text the caller gets the message
    // from Answer, not an empty string.
    TryGetTextValue(key, text, includeStatusColor);
    return text;
}

std::string LocalisationSettings::GetEnglishTextValue(const std::string& key, bool includeStatusColor)
{
    std::string text;
    TryGetText(0, key, text, includeStatusColor);
    return text;
}

std::string LocalisationSettings::SanitizeText(std::string text)
{
    // Line breaks are removed, not turned into spaces: "one\ntwo" becomes "onetwo".
    std::erase_if(text, [](char each) { return each == '\r' || each == '\n'; });
    return std::string(Trimmed(LocalisationHelper::FixFormatting(std::move(text))));
}

// ---- Languages ----

int LocalisationSettings::languageIndex()
{
    return instance() ? instance()->_languageIndex : 0;
}

const std::vector<LocalisationLanguageData>& LocalisationSettings::languageData()
{
    // Static because a reference to it is returned, which has to outlive the call.
    static const std::vector<LocalisationLanguageData> none;
    return instance() ? instance()->_languageData : none;
}

const std::string& LocalisationSettings::cultureInfo()
{
    // Empty until SetLanguageIndex has accepted a language; this doesn't load anything.
    return table->culture;
}

bool LocalisationSettings::IsImplemented(int languageIndex)
{
    // The range is tested first, so any number may be asked for, such as the -1 of LoadLanguage.
    return languageIndex >= 0 && languageIndex < int(languageData().size()) &&
           languageData()[size_t(languageIndex)].isImplemented;
}

void LocalisationSettings::SetLanguageIndex(int languageIndex)
{
    // An index that passes also proves that there are settings, so instance() isn't null below.
    if (!IsImplemented(languageIndex))
        return;
    instance()->_languageIndex = languageIndex;
    Preferences::SetInt(PLAYER_PREFS_KEY, languageIndex);
    std::vector<std::string> cultures = languageData()[size_t(languageIndex)].supportedLanguages();
    table->culture = cultures.empty() ? "" : cultures[0];
    // Comes last, as listeners such as EnableForLanguage::Apply read the new index at once. It is
    // sent even if the index is the same as before.
    Messenger::Dispatch(NLocalisationChange{});
}

void LocalisationSettings::SetLanguage(const std::string& culture)
{
    int chosen = 0;
    // Runs backwards without stopping, so the lowest fitting index wins: if 1 and 3 both have the
    // culture, 1 is chosen. If none fits it stays 0.
    for (int i = int(languageData().size()) - 1; i >= 0; --i)
        if (IsImplemented(i) && languageData()[size_t(i)].GetContainsLanguage(culture))
            chosen = i;
    SetLanguageIndex(chosen);
}

void LocalisationSettings::LoadLanguage()
{
    // -1 stands for nothing stored. It fails IsImplemented just as a stored language that is no
    // longer implemented does, and both fall back to the system's culture.
    int stored = Preferences::GetInt(PLAYER_PREFS_KEY, -1);
    if (IsImplemented(stored))
        SetLanguageIndex(stored);
    else
        SetLanguage(SystemCulture());
}

std::vector<std::string> LocalisationLanguageData::ParseCultureInfo(const std::string& codes)
{
    static const std::regex form(
        "([A-Za-z]{2,3}(-[A-Za-z0-9]{2,8})*)?"); // the empty name is the neutral culture
    std::vector<std::string> cultures;
    for (const std::string& name : Split(codes, ' '))
        if (std::regex_match(name, form))
            cultures.push_back(name);
    return cultures;
}

bool LocalisationLanguageData::GetContainsLanguage(std::string_view culture) const
{
    std::vector<std::string> cultures = supportedLanguages();
    return std::any_of(cultures.begin(), cultures.end(), [&](const std::string& each) {
        // Whole names are compared, without regard to case: "EN-gb" fits "en-GB", but "en"
        // doesn't. The sizes are compared first, as strncasecmp alone would take a mere beginning
        // for a match.
        return each.size() == culture.size() && strncasecmp(each.data(), culture.data(), each.size()) == 0;
    });
}

// ---- In the scenes ----

/// Brings a table of texts into the game as soon as its scene is loaded.
struct LocalisationReference : Component {
    // The component has no methods; holding this reference, which the description below lets the
    // scene fill, is all it does.
    Ref<LocalisationSettings> _localisationSettings;
};

COMPONENT(LocalisationReference).field("localisationSettings", &LocalisationReference::_localisationSettings);
