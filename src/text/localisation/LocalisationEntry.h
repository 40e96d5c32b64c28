#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/EnumNames.h"

#include <memory>
#include <string>
#include <vector>

class FieldReader;
class Json;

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

    void Read(const Json& json, FieldReader& reader);
};

/// A file of texts. All those whose names end in ".texts.json" make up the game's table.
class LocalisationEntriesCache : public Asset {
public:
    const std::vector<std::shared_ptr<LocalisationEntry>>& entries() const { return _entries.list; }

private:
    friend struct Description<LocalisationEntriesCache>;

    void Check(FieldReader& reader) const;

    LocalisationEntries _entries;
};
