#pragma once

#include "core/bus/Messenger.h"
#include "text/localisation/LocalisationEntry.h"

#include <string_view>

/// The language has changed: whoever shows a text asks for it again.
struct NLocalisationChange : IMessage {};

/// A language in which the game can be played.
struct LocalisationLanguageData {
    std::string languageCodes; // its cultures, with blanks between; the first one counts
    std::string displayName;
    std::string displayNameEnglish; // by which the system's language finds it
    bool isImplemented = true;

    std::vector<std::string> supportedLanguages() const { return ParseCultureInfo(languageCodes); }
    /// What is no culture's name is left out.
    static std::vector<std::string> ParseCultureInfo(const std::string& codes);
    bool GetContainsLanguage(std::string_view culture) const;
};

/// All texts of the game, by key, in the language that the player chose. The table is loaded when it is first
/// asked for. Each language has an index, its place in the list; language 0 is the one in which the texts are
/// written.
class LocalisationSettings : public Asset {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/Localisation Settings.asset";
    static constexpr const char* PLAYER_PREFS_KEY = "Localisation/LanguageIndex";

    /// Makes this the table in use, unless another one is.
    void Initialise();
    static LocalisationSettings* instance(); // none without content
    static bool hasLoaded() { return instance(); }
    /// Reads the files of texts again.
    static void ReInit();

    // ---- Texts. What can't be found answers with a text that says so; there is no fallback to other
    // languages. ----

    /// With `includeStatusColor`, texts that are not written yet stand out in red.
    static std::string GetTextValue(const std::string& key, bool includeStatusColor);
    static bool TryGetTextValue(const std::string& key, std::string& text, bool includeStatusColor);
    static std::string GetEnglishTextValue(const std::string& key, bool includeStatusColor);
    static bool TryGetText(int languageIndex, const std::string& key, std::string& text,
                           bool includeStatusColor);

    // ---- Entries ----

    static bool HasKey(const std::string& key) { return GetEntry(key); }
    static LocalisationEntry* GetEntry(const std::string& key); // may be none
    /// In the order of their keys.
    static std::vector<LocalisationEntry*> GetAllEntries();
    static std::vector<std::string> GetKeysStartingWith(const std::string& beginning);
    static std::vector<LocalisationEntry*> GetEntriesRegex(const std::string& pattern);
    /// 0 for a category without limit.
    static int GetCharacterCountLimit(const std::string& category);

    // ---- Languages ----

    static int languageIndex();
    static const std::vector<LocalisationLanguageData>& languageData();
    /// Of the current language, such as "en-GB"; empty before one was chosen.
    static const std::string& cultureInfo();
    static bool IsImplemented(int languageIndex);

    /// Changes the language and tells everybody. Others than implemented ones are ignored.
    static void SetLanguageIndex(int languageIndex);
    /// The first language that has the culture, else language 0.
    static void SetLanguage(const std::string& culture);
    /// The one chosen last on this device, else the system's.
    static void LoadLanguage();

    /// Without line breaks and blanks around it, and with plain dots and apostrophes.
    static std::string SanitizeText(std::string text);

    void OnLoaded() override { Initialise(); }

private:
    friend struct Description<LocalisationSettings>;

    struct CharacterCountEntry {
        std::string category;
        int count = 0;
    };
    friend struct Description<CharacterCountEntry>;

    int _languageIndex = 0;
    std::vector<LocalisationLanguageData> _languageData;
    std::vector<CharacterCountEntry> _categoryCounts;
};
