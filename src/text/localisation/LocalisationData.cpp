/*
 * Answers questions about texts from one list that an asset holds. ReInit runs when the asset is
 * loaded and maps each key to its place in the list; the public queries that take a key reach
 * their entry through Find, which uses that map. After a change to the list ReInit has to run
 * again, or keys lead to old places. The wording for a text that can't be shown is left to
 * LocalisationHelper::Answer.
 */
#include "text/localisation/LocalisationData.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/Strings.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/localisation/LocalisationSettings.h"

RECORD(LocalisationData::TextEntry)
    .field("text", &LocalisationData::TextEntry::text)
    .field("changeDate", &LocalisationData::TextEntry::changeDate)
    .field("importSource", &LocalisationData::TextEntry::importSource);

RECORD(LocalisationData::TextEntryTranslation)
    .base<LocalisationData::TextEntry>()
    .field("localisationStatus", &LocalisationData::TextEntryTranslation::localisationStatus);

RECORD(LocalisationData::EntryData)
    .field("key", &LocalisationData::EntryData::key)
    .field("category", &LocalisationData::EntryData::category)
    .field("overrideCharacterLimit", &LocalisationData::EntryData::overrideCharacterLimit)
    .field("characterLimit", &LocalisationData::EntryData::characterLimit)
    .field("status", &LocalisationData::EntryData::status)
    .field("description", &LocalisationData::EntryData::description)
    .field("explicitlyUsed", &LocalisationData::EntryData::explicitlyUsed)
    .field("value", &LocalisationData::EntryData::value)
    .field("translations", &LocalisationData::EntryData::translations);

ASSET(LocalisationData).field("textDataList", &LocalisationData::_textDataList);

// ---- A text ----

int LocalisationData::EntryData::characterLimitCount() const
{
    // The limit of a category that the settings don't list is 0.
    return overrideCharacterLimit ? characterLimit : LocalisationSettings::GetCharacterCountLimit(category);
}

const LocalisationData::TextEntry* LocalisationData::EntryData::TryGetLanguageEntry(int languageIndex) const
{
    if (languageIndex == 0)
        return &value;
    // Language 0 lies in `value`, so translations begin at language 1: with two of them, 2 gives
    // translations[1] and 3 gives none.
    if (languageIndex < 0 || languageIndex > int(translations.size()))
        return nullptr;
    return &translations[size_t(languageIndex) - 1];
}

// ---- The table ----

void LocalisationData::ReInit()
{
    _lookupDict.clear();
    // emplace leaves an existing key alone, so of two entries with one key the first is found and
    // the second is only reported.
    for (size_t i = 0; i < _textDataList.size(); ++i)
        if (!_lookupDict.emplace(_textDataList[i].key, i).second)
            Log::Content(address(), "the key \"" + _textDataList[i].key + "\" stands there twice");
}

const LocalisationData::EntryData* LocalisationData::Find(const std::string& key) const
{
    auto found = _lookupDict.find(key);
    return found == _lookupDict.end() ? nullptr : &_textDataList[found->second];
}

const LocalisationData::TextEntry* LocalisationData::TryGetLanguageEntry(int languageIndex,
                                                                         const std::string& key) const
{
    const EntryData* entry = Find(key);
    return entry ? entry->TryGetLanguageEntry(languageIndex) : nullptr;
}

std::vector<std::string> LocalisationData::AllKeys() const
{
    std::vector<std::string> keys;
    // Sorted, as the map is, and a key that stands twice in the list comes once.
    for (const auto& [key, place] : _lookupDict)
        keys.push_back(key);
    return keys;
}

bool LocalisationData::TryGetText(int languageIndex, const std::string& key, std::string& text,
                                  bool includeStatusColor) const
{
    const EntryData* entry = Find(key);
    const TextEntry* found = TryGetLanguageEntry(languageIndex, key);
    // A missing entry becomes an empty string here. Answer treats blank text as missing, so for a
    // known key both end in the same message.
    std::string trimmed(found ? Trimmed(found->text) : "");
    bool isMarked = includeStatusColor && entry && entry->status == TextStatus::Placeholder;
    return LocalisationHelper::Answer(key, entry, languageIndex, &trimmed, isMarked, text);
}

bool LocalisationData::EditorTryGetText(int languageIndex, const std::string& key, std::string& text) const
{
    const TextEntry* found = TryGetLanguageEntry(languageIndex, key);
    // Emptied on failure, so that nothing the caller had in it remains.
    text = found ? found->text : "";
    return found;
}

std::vector<std::string> LocalisationData::TryGetAllTexts(const std::string& key) const
{
    std::vector<std::string> texts;
    const EntryData* entry = Find(key);
    // The upper bound is included because translations begin at 1: two of them give the indexes 0,
    // 1 and 2. Within this range an entry is always found, so the pointer needs no test. An
    // unknown key gives an empty list.
    for (int i = 0; entry && i <= int(entry->translations.size()); ++i)
        texts.push_back(entry->TryGetLanguageEntry(i)->text);
    return texts;
}

std::string LocalisationData::TryGetDescription(const std::string& key) const
{
    const EntryData* entry = Find(key);
    return entry ? entry->description : "";
}

LocalisationData::TextStatus LocalisationData::TryGetTextStatus(const std::string& key) const
{
    const EntryData* entry = Find(key);
    // This alone doesn't tell an unknown key from a real placeholder; HasKey does.
    return entry ? entry->status : TextStatus::Placeholder;
}

bool LocalisationData::TryGetChangeDate(int languageIndex, const std::string& key, std::string& date) const
{
    const TextEntry* found = TryGetLanguageEntry(languageIndex, key);
    date = found ? found->changeDate : "";
    return found;
}
