/*
 * Writes short plays as text, lets the game load them, and checks what they become or what is
 * logged when they can't be understood. Play lays down a tiny project with two languages, one item
 * and two people, adds the given text as a dialogue and asks the master settings for it by its
 * file name. One test walks through a complete play and follows an answer into the reply nested
 * below it. The other feeds in broken plays and looks for the message that names the problem.
 */
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/Speakers.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/run/Log.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "text/localisation/LocalisationSettings.h"

class PlayTest : public World {
protected:
    // Hands on whatever the lookup gives, so a test that uses the result checks it for null first.
    // The order of the languages matters: index 1 means Russian because "ru" is listed second.
    // Brannock's number has to equal the one in Speakers.
    DialogueSettings* Play(const std::string& text) const
    {
        Author({{"Assets/6. Settings/Localisation Settings.asset.json", R"json({
                     "type": "LocalisationSettings",
                     "languageData": [{"languageCodes": "en"}, {"languageCodes": "ru"}]})json"},
                {"settings/Dialogues.asset.json", R"({"type": "DialogueMasterSettings"})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "pear"})"},
                {"people/Orvanel.person.json", R"({"type": "Person", "number": 1})"},
                {"people/Brannock.person.json", R"({"type": "Person", "number": 392})"},
                {"dialogues/At the bridge.dialogue", text.c_str()}});
        return DialogueMasterSettings::instance()->TryGetDialogue("At the bridge");
    }
};

TEST_F(PlayTest, ReadsAsItIsWritten)
{
    // The first answer contains a colon and must still be read as an answer, not as a speaker. The
    // three answers differ in what follows: nothing, a link to another dialogue, and a reply
    // written in place.
    DialogueSettings* dialogue = Play(R"(importance: Critical
maxOffScreenDistance: [1, 2]

# He has waited long.
Brannock:
    Stop! No song, no bridge.
    Стой!
    [receives 2 Pear]

Orvanel, Left, Cloud:
    Not one?
    Ни одной?

Brannock:
    No.
    Нет.

Answers:
    - I'll play: listen!
      Слушай!
    - Later.
      Позже.
      -> Osk is glad
    - Never!
      Никогда!

      Brannock, Blast:
          Never?
          Никогда?
          [receives Pear]
      Answers:
          - Well...
            Ну...
)");
    ASSERT_TRUE(dialogue);
    EXPECT_EQ(dialogue->importance, DialogueImportance::Critical);
    EXPECT_EQ(dialogue->maxOffScreenDistance, Vector2(1, 2));
    // Brannock speaks twice but is listed once, in the order of first appearance.
    EXPECT_EQ(dialogue->involvedCharacters(),
              (std::vector<CharacterIds>{Speakers::Brannock, CharacterIds::Orvanel}));

    ASSERT_EQ(dialogue->entries().size(), 3u);
    MigratedDialogueEntryData* second = dialogue->entries()[1];
    EXPECT_EQ(second->entrySide(), DialogueEntrySide::Left);
    EXPECT_EQ(second->speechBubbleType, DialogueSpeechBubbleTypes::Cloud);
    LocalisationSettings::SetLanguageIndex(1);
    EXPECT_EQ(second->GetText(*dialogue), "Ни одной?");

    ASSERT_EQ(dialogue->options().size(), 3u);
    EXPECT_EQ(dialogue->options()[0]->GetText(*dialogue), "Слушай!");

    EXPECT_EQ(dialogue->ReplyTo(0), "");
    // No dialogue of this name is authored here, so the name comes back whether or not it leads
    // anywhere.
    EXPECT_EQ(dialogue->ReplyTo(1), "Osk is glad");
    DialogueSettings* reply = DialogueMasterSettings::instance()->TryGetDialogue(dialogue->ReplyTo(2));
    ASSERT_TRUE(reply);
    // The reply has no importance line of its own; it takes over that of the play around it.
    EXPECT_EQ(reply->importance, DialogueImportance::Critical);
    ASSERT_EQ(reply->entries().size(), 1u);
    EXPECT_EQ(reply->entries()[0]->GetText(*reply), "Никогда?");
    EXPECT_TRUE(reply->HasAnyImportantEffects());
    ASSERT_EQ(reply->options().size(), 1u);
    EXPECT_EQ(reply->options()[0]->GetText(*reply), "Ну...");

    EXPECT_TRUE(dialogue->HasAnyImportantEffects());
    // Runs the effects of the first line alone, so the count is 2. The pear in the reply would
    // make it 3.
    dialogue->entries()[0]->TriggerEntryEffects(*dialogue);
    EXPECT_EQ(InventorySaveDataManager::Count(Assets::Load<ItemId>("items/Pear")), 2);
}

TEST_F(PlayTest, SaysWhereItCantBeUnderstood)
{
    struct {
        const char* play;
        const char* problem;
    } cases[] = {
        {"\n    Hello?\n", "line 2: nobody says this"},
        {"Brannock\n", "line 1: needs a speaker"},
        {"Brannock:\n    Hm.\n    [explodes]\n", "line 3: nothing is known to happen by [explodes]"},
        {"Brannock:\n    Hm.\n    [recieves 2 Pear]\n", "[recieves 2 Pear]; do you mean [receives ... ...]?"},
        {"Brannock:\n    Hm.\n    [receives 2 Pear\n", "line 3: what happens stands between two brackets"},
        {"Brannock:\n    Hm.\n    Хм.\n    [receives 2 Peer]\n",
         "line 4, item: there is no asset \"items/Peer\""},
        {"Answers:\n    Yes.\n", "line 2: an answer begins with"},
        {"Answers:\n    -\n", "line 2: an answer needs a text"},
        {"Answer:\n    - Yes.\n", "line 2: answers stand below"},
        {"Answers:\n    - Yes.\n      [receives Pear]\n", "line 3: nothing happens with an answer by itself"},
        {"Answers:\n    - Yes.\n      Brannock:\n        Hm.\n      Right.\n", "line 5: needs a speaker"},
        {"Bronnack:\n    Hello.\n",
         "line 1, character: \"Bronnack\" is not known; do you mean \"Brannock\"?"},
        {"Brannock:\n    Hm.\n    \xd5\xec.\n", "isn't written in UTF-8"},
    };
    for (const auto& each : cases) {
        PerRunBase::ResetAll();
        // Has to exist before Play, because the problems are reported while the text is being
        // loaded.
        Log::Capture log;
        Play(each.play);
        EXPECT_TRUE(log.Has(each.problem)) << each.play;
    }
}
