/*
 * Tests how texts are found by key and language, how a language is chosen and how objects in a
 * scene follow that choice. A small set of texts is authored in both the present and the older
 * form of table, and both must give the same answers. Tests that need it call AuthorTexts first;
 * the last one turns to the game's real content instead and looks for gaps there.
 */
#include "core/bus/Messenger.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/RectTransform.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/Preferences.h"
#include "engine/text/Label.h"
#include "text/localisation/LocalisationData.h"
#include "text/localisation/LocalisationHelper.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/localisation/LocalisedText.h"

class LocalisationTest : public World {
protected:
    void AuthorTexts() const
    {
        // Index 0 is English, 1 is German, which is not implemented, and 2 is Russian. Both tables
        // hold the same three keys: HELLO is complete, BARE has an empty and a blank translation,
        // and DRAFT has no status and no Russian. The older table also has stray spaces around
        // HELLO, which must not reach the answers.
        Author({{"Assets/6. Settings/Localisation Settings.asset.json", R"json({
                     "type": "LocalisationSettings",
                     "languageData": [
                         {"languageCodes": "en-GB en", "displayNameEnglish": "English (GB)"},
                         {"languageCodes": "de", "displayNameEnglish": "German", "isImplemented": false},
                         {"languageCodes": "ru-RU ru", "displayNameEnglish": "Russian"}
                     ]})json"},
                {"texts/A.texts.json", R"({
                     "type": "LocalisationEntriesCache",
                     "texts": {
                         "HELLO": ["Hello", "Hallo", "Привет"],
                         "BARE": ["Only English", "", " "],
                         "DRAFT": {"text": "Later", "translations": [{"text": "Später"}]}
                     }})"},
                {"Old.asset.json", R"({"type": "LocalisationData", "textDataList": [
                     {"key": "HELLO", "status": "Approved", "value": {"text": " Hello"}, "translations": [
                         {"text": "Hallo"}, {"text": "Привет "}]},
                     {"key": "BARE", "value": {"text": "Only English"}, "translations": [{}, {"text": " "}]},
                     {"key": "DRAFT", "value": {"text": "Later"}, "translations": [{"text": "Später"}]}]})"}});
    }
};

TEST_F(LocalisationTest, AnswersInTheCurrentLanguageOrSaysWhatIsMissing)
{
    AuthorTexts();
    // When nothing is found, the text holds the reason instead. DRAFT is found in German, though
    // that language cannot be chosen, but comes back in red. The blank Russian text of BARE counts
    // as missing.
    struct {
        int language;
        const char* key;
        const char* text;
        bool isFound;
    } cases[] = {
        {0, "HELLO", "Hello", true},
        {2, "HELLO", "Привет", true},
        {1, "DRAFT", "<color=\"red\">Später</color>", true},
        {2, "DRAFT", "Missing language (2) for key: 'DRAFT'", false},
        {2, "BARE", "Missing language (2) for key: 'BARE'", false},
        {0, "NOBODY", "Unknown key: 'NOBODY'", false},
        {0, "", "Empty key", false},
    };
    for (const auto& each : cases) {
        std::string text;
        EXPECT_EQ(LocalisationSettings::TryGetText(each.language, each.key, text, true), each.isFound);
        EXPECT_EQ(text, each.text);
        auto& old = *Assets::Load<LocalisationData>("Old");
        EXPECT_EQ(old.TryGetText(each.language, each.key, text, true), each.isFound);
        EXPECT_EQ(text, each.text) << "in the older table";
    }
}

TEST_F(LocalisationTest, OnlyLanguagesThatAreReadyCanBeChosen)
{
    AuthorTexts();
    int changes = 0;
    // The comparison adds 1 for a message of that name and 0 for another.
    Messenger::Watch([&](const std::string& name) { changes += name == "NLocalisationChange"; });
    // One language that is not implemented, one index past the last of three, and one below zero.
    for (int language : {1, 3, -1})
        LocalisationSettings::SetLanguageIndex(language);
    EXPECT_EQ(changes, 0);
    EXPECT_FALSE(Preferences::Has("Localisation/LanguageIndex"));

    LocalisationSettings::SetLanguageIndex(2);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(LocalisationSettings::GetTextValue("HELLO", true), "Привет");
    EXPECT_EQ(LocalisationSettings::cultureInfo(), "ru-RU");

    Preferences::SetInt("Localisation/LanguageIndex", 7); // from a game with more languages
    setenv("LC_ALL", "ru_RU.UTF-8", 1);
    // The stored 7 lies beyond the three languages, so LoadLanguage has to fall back on the
    // locale. Going to 0 first makes sure that the 2 found afterwards is not left over from above,
    // and 7 is then stored again in case this choice replaced it.
    LocalisationSettings::SetLanguageIndex(0);
    Preferences::SetInt("Localisation/LanguageIndex", 7);
    LocalisationSettings::LoadLanguage();
    unsetenv("LC_ALL");
    EXPECT_EQ(LocalisationSettings::languageIndex(), 2);
}

TEST_F(LocalisationTest, WhatIsShownFollowsTheLanguage)
{
    AuthorTexts();
    Files::Write(Files::content() / "Sign.scene.json", R"({"objects": [
        {"name": "Sign", "components": {"Label": {}, "LocalisationTextLabel": {"key": "HELLO"}}},
        {"name": "Russian", "components": {"EnableForLanguage": {"languageIndex": 2}}}]})");
    Log::Capture log;
    Scenes::Load("Sign");
    Frames(3);
    Label* sign = Scenes::Get<Label>();
    ASSERT_TRUE(sign);
    EXPECT_EQ(sign->text(), "Hello");
    SceneObject* russian = Scenes::active().roots().back();
    for (int i = 0; i < 2; ++i) { // it comes back every time
        EXPECT_FALSE(russian->activeSelf());
        // The object is inactive when the change is announced and must react all the same. No
        // frame passes before the results are checked.
        LocalisationSettings::SetLanguageIndex(2);
        EXPECT_EQ(sign->text(), "Привет");
        EXPECT_TRUE(russian->activeSelf());
        LocalisationSettings::SetLanguageIndex(0);
    }
}

TEST_F(LocalisationTest, MakesKeysAndCleansTexts)
{
    using namespace LocalisationHelper;
    // A run of spaces becomes one underscore, and underscores at the ends go. In the next case the
    // slash, the apostrophe and the exclamation mark leave no trace, so "miller's" turns into
    // MILLERS.
    EXPECT_EQ(GenerateLocalisationPrefixId("__a  b__"), "A_B");
    EXPECT_EQ(GenerateLocalisationPrefixId("To the / miller's mill 2!"), "TO_THE_MILLERS_MILL_2");
    EXPECT_EQ(GenerateLocalisationPrefixId("/ "), "");
    EXPECT_EQ(LocalisationSettings::SanitizeText("  A…\r\nB’s  "), "A...B's");
}

/// The game's own texts: each in every language that can be chosen, with the same marks.
TEST_F(LocalisationTest, TheGameSpeaksAllItsLanguages)
{
    Files::SetContent(CONTENT_DIR);
    // Without this an empty table would pass, as the loop below would have nothing to check.
    ASSERT_GT(LocalisationSettings::GetAllEntries().size(), 50u);
    for (LocalisationEntry* entry : LocalisationSettings::GetAllEntries()) {
        std::string text;
        for (int i = 0; i < int(LocalisationSettings::languageData().size()); ++i)
            EXPECT_TRUE(!LocalisationSettings::IsImplemented(i) ||
                        LocalisationSettings::TryGetText(i, entry->key(), text, false))
                << text;
        EXPECT_FALSE(LocalisationHelper::CheckForRicherTagMismatches(entry->key())) << entry->key();
    }
}
