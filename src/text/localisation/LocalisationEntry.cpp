/*
 * Holds a text with its translations and reads and writes whole sets of them as JSON.
 * LocalisationEntries::Read takes the short form, an array of languages, through Add, and the long
 * form through ReadEntry, which fills the described fields one by one. The dates tie a translation
 * to its base text: SetText stamps a change, and GetTranslationStatus compares that stamp with the
 * one noted at export. LocalisationEntriesCache::Check then has each entry compare its texts with
 * the languages in LocalisationSettings.
 */
#include "text/localisation/LocalisationEntry.h"

#include "engine/object/Describe.h"
#include "engine/text/Strings.h"
#include "text/localisation/LocalisationSettings.h"

#include <ctime>
#include <iomanip>
#include <sstream>

RECORD(LocalisationEntry::Translation)
    .field("text", &LocalisationEntry::Translation::text)
    .field("exportedChangeDate", &LocalisationEntry::Translation::exportedChangeDate)
    .field("importDate", &LocalisationEntry::Translation::importDate);

ASSET(LocalisationEntry)
    .field("text", &LocalisationEntry::_text)
    .field("changeDate", &LocalisationEntry::_changeDate)
    .field("category", &LocalisationEntry::_category)
    .field("overrideCharacterLimit", &LocalisationEntry::_hasOwnCharacterLimit)
    .field("characterLimit", &LocalisationEntry::_characterLimit)
    .field("status", &LocalisationEntry::_status)
    .field("description", &LocalisationEntry::_description)
    .field("explicitlyUsed", &LocalisationEntry::explicitlyUsed)
    .field("translations", &LocalisationEntry::_translations);

// SetText writes and ReadDate reads with this one form. If it changes, dates stored in the old
// form may no longer be read and then count as no date.
static constexpr const char* dateForm = "%m/%d/%Y %H:%M:%S";

/// 0 for what is no date, such as "never".
static time_t ReadDate(const std::string& text)
{
    std::tm date{};
    std::istringstream stream(text);
    stream >> std::get_time(&date, dateForm);
    return stream.fail() ? 0 : timegm(&date);
}

void LocalisationEntry::SetText(const std::string& text)
{
    // Setting the same text again must not move the date, or translations exported since the last
    // change would be reported as outdated.
    if (text == _text)
        return;
    _text = text;
    std::time_t now = std::time(nullptr);
    std::ostringstream date;
    date << std::put_time(std::localtime(&now), dateForm);
    _changeDate = date.str();
}

const std::string* LocalisationEntry::TryGetText(int languageIndex) const
{
    if (languageIndex == 0)
        return &_text;
    // Language 1 is the first translation: with two of them, 2 is the last valid index and 3 gives
    // none.
    if (languageIndex < 0 || languageIndex > int(_translations.size()))
        return nullptr;
    return &_translations[size_t(languageIndex) - 1].text;
}

std::vector<std::string> LocalisationEntry::GetAllTexts() const
{
    std::vector<std::string> texts = {_text};
    for (const Translation& translation : _translations)
        texts.push_back(translation.text);
    return texts;
}

LocalisationEntry::TranslationStatus LocalisationEntry::GetTranslationStatus(int languageIndex) const
{
    const std::string* text = TryGetText(languageIndex);
    // Language 0 is ruled out here as it has no translation. A text that was found also proves
    // that the index below is within _translations.
    if (languageIndex <= 0 || !text || IsBlank(*text))
        return TranslationStatus::PendingTranslation;
    time_t exported = ReadDate(_translations[size_t(languageIndex) - 1].exportedChangeDate);
    // Without a readable export date, as with "never", there is nothing to compare and any text
    // that isn't blank counts as done. With one, every difference from the base text's date asks
    // for an update, be it earlier or later.
    return exported && exported != ReadDate(_changeDate) ? TranslationStatus::UpdateNeeded
                                                         : TranslationStatus::TranslationDone;
}

int LocalisationEntry::characterLimitCount() const
{
    return _hasOwnCharacterLimit ? _characterLimit : LocalisationSettings::GetCharacterCountLimit(_category);
}

// ---- Reading files of texts ----

Json LocalisationEntries::Write() const
{
    Json json = Json::Object();
    for (const std::shared_ptr<LocalisationEntry>& entry : list) {
        Json record = Json::Object();
        // Goes by the described fields, so a new field is written once it is added to the
        // description above. The short form isn't used here, even for finished texts.
        for (const Field& field : Type::Of<LocalisationEntry>().fields)
            record.Set(field.name, field.write(static_cast<Object*>(entry.get())));
        json.Set(entry->key(), record);
    }
    return json;
}

ASSET(LocalisationEntriesCache)
    .field("texts", &LocalisationEntriesCache::_entries)
    .check(&LocalisationEntriesCache::Check);

static std::shared_ptr<LocalisationEntry> ReadEntry(const Json& authored, FieldReader& reader)
{
    // The authored type may be one derived from LocalisationEntry; without one, it is
    // LocalisationEntry itself.
    const Type* type = Type::Named(authored["type"].AsText("LocalisationEntry"));
    std::shared_ptr<Object> made(type && type->create ? type->create() : nullptr);
    auto entry = std::dynamic_pointer_cast<LocalisationEntry>(made);
    // Catches an unknown type, one that can't be created and one that is no entry. Past this point
    // `type` can't be null.
    if (!entry) {
        reader.Problem("\"" + authored["type"].AsText() + "\" is no kind of text");
        return nullptr;
    }
    for (const auto& [name, value] : authored.members()) {
        FieldReader::Part part(reader, name);
        // Fields are looked up in the type that was made, so those of a derived type are accepted
        // too. "type" and "note" are let through without a field.
        if (const Field* field = type->FindField(name))
            field->read(made.get(), value, reader);
        else if (name != "type" && name != "note")
            reader.Problem("is not known");
    }
    return entry;
}

static std::vector<std::string> Languages(const Json& texts)
{
    std::vector<std::string> languages;
    languages.reserve(texts.size());
    for (const Json& text : texts.items())
        languages.push_back(text.AsText());
    return languages;
}

void LocalisationEntries::Read(const Json& json, FieldReader& reader)
{
    // Input of the wrong shape leaves the old list as it was; from here on it is replaced.
    if (!json.isObject() && !json.isArray())
        return reader.Problem("needs texts");
    list.clear();
    for (const auto& [key, authored] : json.members()) {
        FieldReader::Part text(reader, key);
        if (authored.isArray()) {
            // An entry that can't be made is left out, and reading goes on with the next.
            Add(key, Languages(authored));
        } else if (std::shared_ptr<LocalisationEntry> entry = ReadEntry(authored, reader)) {
            entry->SetName(key);
            list.push_back(std::move(entry));
        }
    }
    // In the list form the entries get no key here; their owner has to name them.
    for (size_t i = 0; i < json.items().size(); ++i) {
        FieldReader::Part text(reader, i);
        if (std::shared_ptr<LocalisationEntry> entry = ReadEntry(json.items()[i], reader))
            list.push_back(std::move(entry));
    }
}

void LocalisationEntries::Add(const std::string& key, const std::vector<std::string>& languages)
{
    // Also keeps the size() - 1 below from wrapping around to a huge number.
    if (languages.empty())
        return;
    auto entry = std::make_shared<LocalisationEntry>();
    entry->SetName(key);
    entry->_status = LocalisationEntry::TextStatus::Approved;
    entry->_text = languages.front();
    entry->_translations.reserve(languages.size() - 1);
    // Only the text is given, so both dates stay "never" and GetTranslationStatus takes a text
    // that isn't blank as done.
    for (size_t i = 1; i < languages.size(); ++i)
        entry->_translations.push_back({languages[i]});
    list.push_back(std::move(entry));
}

void LocalisationEntry::CheckLanguages(FieldReader& reader) const
{
    const std::vector<LocalisationLanguageData>& languages = LocalisationSettings::languageData();
    // Language 0 is among the languages but not among the translations: with three languages, two
    // translations fit and a third is reported. Without any language data this test is skipped.
    if (!languages.empty() && _translations.size() >= languages.size())
        reader.Problem("has more texts than there are languages");
    // Begins at 0, so a blank base text is reported as well if its language is implemented.
    for (size_t i = 0; i < languages.size(); ++i) {
        const std::string* text = TryGetText(int(i));
        if (languages[i].isImplemented && (!text || IsBlank(*text)))
            reader.Problem("is missing in " + languages[i].displayNameEnglish);
    }
}

void LocalisationEntriesCache::Check(FieldReader& reader) const
{
    for (const std::shared_ptr<LocalisationEntry>& entry : _entries.list) {
        FieldReader::Part part(reader, entry->key());
        entry->CheckLanguages(reader);
    }
}
