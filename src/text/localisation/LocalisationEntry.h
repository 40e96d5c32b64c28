#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Name.h"

#include <memory>
#include <string>
#include <vector>

/// One text of the game in all its languages. Its key is its name.
class LocalisationEntry : public Asset {
public:
    enum class TextStatus {
        Placeholder,
        InProgress,
        ReadyForApproval,
        PendingApproval,
        NotApproved,
        Approved
    };
    enum class TranslationStatus { PendingTranslation, TranslationDone, UpdateNeeded };

    struct Translation {
        std::string text;
        std::string exportedChangeDate = "never"; // of the base text when it went to be translated
        std::string importDate = "never";
    };

    const std::string& key() const { return name(); }

    /// In language 0.
    const std::string& text() const { return _text; }
    void SetText(const std::string& text);
    /// None when it was never translated.
    const std::string* TryGetText(int languageIndex) const;
    std::vector<std::string> GetAllTexts() const; // in the order of the languages

    TextStatus status() const { return _status; }
    static bool AllowEdit(TextStatus status) { return status < TextStatus::ReadyForApproval; }
    bool allowEdit() const { return AllowEdit(_status); }
    /// `filter` has a bit for each status.
    bool HasStatus(int filter) const { return filter & (1 << int(_status)); }
    /// Of a language above 0.
    TranslationStatus GetTranslationStatus(int languageIndex) const;

    const std::string& description() const { return _description; }
    const std::string& category() const { return _category; }
    int characterLimitCount() const;
    bool explicitlyUsed = false; // tells tools that it is needed, though nothing names it

    /// Reports what can't be read in every language in which the game can be played.
    void CheckLanguages(FieldReader& reader) const;

private:
    friend struct Description<LocalisationEntry>;
    friend struct LocalisationEntries;

    std::string _text;
    std::string _changeDate = "never";
    std::string _category;
    bool _hasOwnCharacterLimit = false;
    int _characterLimit = 100;
    TextStatus _status = TextStatus::Placeholder;
    std::string _description;
    std::vector<Translation> _translations; // the first is language 1
};
ENUM_NAMES(LocalisationEntry::TextStatus, {LocalisationEntry::TextStatus::Placeholder, "Placeholder"},
           {LocalisationEntry::TextStatus::InProgress, "InProgress"},
           {LocalisationEntry::TextStatus::ReadyForApproval, "ReadyForApproval"},
           {LocalisationEntry::TextStatus::PendingApproval, "PendingApproval"},
           {LocalisationEntry::TextStatus::NotApproved, "NotApproved"},
           {LocalisationEntry::TextStatus::Approved, "Approved"})

/// Entries as writers author them. A finished text is just its languages; anything else is said by its
/// fields:
///
///     {
///       "PANEL_PAUSE_RESUME": ["Carry on", "Продолжить"],
///       "PANEL_PAUSE_HINT": { "text": "Rest here?", "status": "Placeholder", "description": "..." }
///     }
struct LocalisationEntries {
    std::vector<std::shared_ptr<LocalisationEntry>> list;

    /// By their keys; or as a list, when whoever owns them gives them their keys.
    void Read(const Json& json, FieldReader& reader);
    Json Write() const;
    /// A finished text, unless it has no languages.
    void Add(const std::string& key, const std::vector<std::string>& languages);
};

template <>
struct Value::Kind<LocalisationEntries> {
    static constexpr const char* form = "each text by its key";
    static void Read(const Json& json, LocalisationEntries& value, FieldReader& reader)
    {
        value.Read(json, reader);
    }
    static Json Write(const LocalisationEntries& value) { return value.Write(); }
    static void Copy(const LocalisationEntries& from, LocalisationEntries& to, const CopyMap&) { to = from; }
};

/// An asset that brings texts with it, as a dialogue does its lines.
class ITextSource {
public:
    virtual ~ITextSource() = default;
    virtual const LocalisationEntries& texts() const = 0;
};

/// A file of texts.
class LocalisationEntriesCache : public Asset, public ITextSource {
public:
    const LocalisationEntries& texts() const override { return _entries; }

private:
    friend struct Description<LocalisationEntriesCache>;

    void Check(FieldReader& reader) const;

    LocalisationEntries _entries;
};
