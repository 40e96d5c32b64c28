#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/EnumNames.h"

#include <map>

/// The table of texts as it was kept before each text became an entry of its own: one list in one file. The game reads
/// `LocalisationSettings`; this is for texts that still have the old form.
class LocalisationData : public Asset {
public:
    enum class TextStatus {
        Placeholder,
        InProgress,
        PendingApproval,
        NotApproved,
        Approved,
        ReadyForTranslation,
        SentToTranslation
    };
    enum class LocalisationStatus { PendingTranslation, TranslationDone, UpdateNeeded };

    struct TextEntry {
        std::string text;
        std::string changeDate;
        std::string importSource;
    };
    struct TextEntryTranslation : TextEntry {
        LocalisationStatus localisationStatus = LocalisationStatus::PendingTranslation;
    };

    struct EntryData {
        virtual ~EntryData() = default;

        std::string key;
        std::string category;
        bool overrideCharacterLimit = false;
        int characterLimit = 100; // where it overrides that of its category
        TextStatus status = TextStatus::Placeholder;
        std::string description;
        bool explicitlyUsed = false;
        TextEntry value; // in language 0
        std::vector<TextEntryTranslation> translations;

        int characterLimitCount() const;
        static bool AllowEdit(TextStatus status) { return status < TextStatus::PendingApproval; }
        bool allowEdit() const { return AllowEdit(status); }
        /// `filter` has a bit for each status.
        bool HasStatus(int filter) const { return filter & (1 << int(status)); }
        /// None when it was never translated.
        const TextEntry* TryGetLanguageEntry(int languageIndex) const;
    };

    bool HasKey(const std::string& key) const { return Find(key); }
    std::vector<std::string> AllKeys() const;

    // As those of `LocalisationSettings`, for any language.
    bool TryGetText(int languageIndex, const std::string& key, std::string& text,
                    bool includeStatusColor) const;
    /// As it stands, also when it is empty.
    bool EditorTryGetText(int languageIndex, const std::string& key, std::string& text) const;
    std::vector<std::string> TryGetAllTexts(const std::string& key) const; // in the order of the languages
    std::string TryGetDescription(const std::string& key) const;
    TextStatus TryGetTextStatus(const std::string& key) const;
    bool TryGetChangeDate(int languageIndex, const std::string& key, std::string& date) const;

    /// Looks through the list again.
    void ReInit();
    void OnLoaded() override { ReInit(); }

private:
    friend struct Description<LocalisationData>;

    const EntryData* Find(const std::string& key) const;
    const TextEntry* TryGetLanguageEntry(int languageIndex, const std::string& key) const;

    std::vector<EntryData> _textDataList;
    std::map<std::string, size_t> _lookupDict; // places in the list
};
ENUM_NAMES(LocalisationData::TextStatus, {LocalisationData::TextStatus::Placeholder, "Placeholder"},
           {LocalisationData::TextStatus::InProgress, "InProgress"},
           {LocalisationData::TextStatus::PendingApproval, "PendingApproval"},
           {LocalisationData::TextStatus::NotApproved, "NotApproved"},
           {LocalisationData::TextStatus::Approved, "Approved"},
           {LocalisationData::TextStatus::ReadyForTranslation, "ReadyForTranslation"},
           {LocalisationData::TextStatus::SentToTranslation, "SentToTranslation"})
ENUM_NAMES(LocalisationData::LocalisationStatus,
           {LocalisationData::LocalisationStatus::PendingTranslation, "PendingTranslation"},
           {LocalisationData::LocalisationStatus::TranslationDone, "TranslationDone"},
           {LocalisationData::LocalisationStatus::UpdateNeeded, "UpdateNeeded"})
