/*
 * Tests a single DialogueInstance without a manager around it: whom it tells when it starts, is
 * answered or completes, where its characters stand, and what its tags set off. The fixture writes
 * one play, Bridge, and each test makes its instances from that. Listeners and effects append
 * words to the shared list seen, so an expected list checks the order of events as well as their
 * content.
 */
#include "dialogue/DialogueInstance.h"

#include "core/messages/DialogueMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/StoryMessages.h"
#include "dialogue/DialogueWorld.h"
#include "dialogue/Speakers.h"
#include "text/richer/RicherTags.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using enum CharacterIds;
using Speakers::Brannock;

// Messenger takes its listeners as template arguments here, so they are functions without state of
// their own and need a static to write to. The fixture empties it before each test.
static std::vector<std::string> seen;

struct Effect : Object, ITriggerEffect {
    explicit Effect(std::string name) : name(std::move(name)) {}
    void Trigger() override { seen.push_back(name); }
    std::string name;
};

class DialogueInstanceTest : public DialogueWorld {
protected:
    DialogueInstanceTest()
    {
        seen.clear();
        // Brannock has two lines, which shows whether a speaker is announced once or once per
        // line. The quest reference joins quest and task with a slash.
        AuthorPlays({{"Bridge", R"(
questReferences: [{"dialogueId": "song", "questReference": "The Long Song/Find the flute"}]

Brannock:
    Stop!
Orvanel:
    Why?
Brannock:
    Hm.
)"}});
    }

    static void OnStarted(NDialogueStarted& message) { seen.push_back(EnumText(message.character)); }
    // Whoever isn't Brannock is called Orvanel, which is enough as long as Bridge has only these
    // two speakers.
    static std::string EnumText(CharacterIds id) { return id == Brannock ? "Brannock" : "Orvanel"; }
};

TEST_F(DialogueInstanceTest, TellsWhoSpeaksThenWhoAskedThenTheScene)
{
    Messenger::AddListener<NDialogueStarted, OnStarted>();
    Effect bell("bell"), gate("gate");
    DialogueObjectReferences references;
    references.onTriggerDialogueEffects = {&bell};
    references.optionEffects = {nullptr, &gate};
    DialogueInstance dialogue(Get("Bridge"), references);
    dialogue.OnStart.Add(nullptr, [](DialogueInstance&) { seen.push_back("asked"); });

    dialogue.TriggerDialogue();
    EXPECT_THAT(seen, ElementsAre("Brannock", "Orvanel", "asked", "bell"));

    seen.clear();
    // Only option 1 has an effect. Option 0 holds null, and -1 and 2 lie outside the list, so all
    // three must pass without a word.
    for (int option : {-1, 0, 1, 2})
        dialogue.TriggerDialogueOption(option);
    EXPECT_THAT(seen, ElementsAre("gate"));
}

TEST_F(DialogueInstanceTest, IsCompleteOnceHoweverOftenItIsSaid)
{
    DialogueInstance dialogue(Get("Bridge"));
    // The flag is still false while listeners run, so it can't be what stops the nested
    // SetComplete(). The instance has to keep its listeners from being called again in some other
    // way, or this one would call itself without end.
    dialogue.OnComplete.Add(nullptr, [](DialogueInstance& ended) {
        seen.push_back(ended.hasCompleted() ? "late" : "complete");
        ended.SetComplete(); // as a view does that makes room for the next
    });
    dialogue.SetComplete();
    dialogue.SetComplete();
    EXPECT_THAT(seen, ElementsAre("complete"));
    EXPECT_TRUE(dialogue.hasCompleted());
}

TEST_F(DialogueInstanceTest, MayBeginOffTheScreenWhenItIsImportant)
{
    // Important turns exactly (0.5, 0.5) into (1, 1). Another value on one axis, as in (0.3, 0.5),
    // is enough to keep the authored pair.
    struct {
        DialogueImportance importance;
        Vector2 authored, expected;
    } cases[] = {
        {DialogueImportance::Important, {0.5f, 0.5f}, {1, 1}},
        {DialogueImportance::Important, {0.3f, 0.5f}, {0.3f, 0.5f}},
        {DialogueImportance::Significant, {0.5f, 0.5f}, {0.5f, 0.5f}},
    };
    for (const auto& each : cases) {
        // Get() hands out the loaded settings themselves, so these changes last into the next
        // round and each case has to set both fields.
        Get("Bridge").importance = each.importance;
        Get("Bridge").maxOffScreenDistance = each.authored;
        EXPECT_EQ(DialogueInstance(Get("Bridge")).maxOffScreenDistance(), each.expected);
    }
}

TEST_F(DialogueInstanceTest, LetsOthersStandInForCharacters)
{
    SceneObject& mask = SceneObject::Create("Mask");
    SceneObject& stone = SceneObject::Create("Stone");
    DialogueObjectReferences references;
    references.characterOverrides = {{Brannock, &stone}, {Orvanel, nullptr}};
    DialogueInstance dialogue(Get("Bridge"), references, nullptr, false,
                              {{Brannock, nullptr}, {Brannock, &mask, false, true}});

    CharacterPlace place = dialogue.TryGetCharacterOverrideTransform(Brannock);
    EXPECT_EQ(place.transform, &mask.transform());
    EXPECT_FALSE(place.useCharacterHeight);
    EXPECT_TRUE(place.isUiPosition);
    EXPECT_FALSE(dialogue.TryGetCharacterOverrideTransform(Orvanel));
    EXPECT_EQ(
        DialogueInstance(Get("Bridge"), references).TryGetCharacterOverrideTransform(Brannock).transform,
        &stone.transform());
}

TEST_F(DialogueInstanceTest, PutsInWhatNamesStandFor)
{
    DialogueInstance dialogue(Get("Bridge"));
    // Only the part before the comma is looked up and replaced; the 2 stays. With true the name
    // becomes quest and task, with false the quest alone.
    std::string value = "song,2";
    EXPECT_TRUE(dialogue.FindQuestReference(value, true));
    EXPECT_EQ(value, "The Long Song,Find the flute,2");
    value = "song,2";
    EXPECT_TRUE(dialogue.FindQuestReference(value, false));
    EXPECT_EQ(value, "The Long Song,2");
    // The value now begins with the quest's title, which is no key among the references, so it is
    // left as it was.
    EXPECT_FALSE(dialogue.FindQuestReference(value, false));
    EXPECT_EQ(value, "The Long Song,2");
}

// ---- Tags ----

static void OnReceive(CTriggerReceiveItem& command)
{
    seen.push_back("receives " + command.optionalValue);
}
static void OnEnd(CShowEndPanel& command)
{
    // Written in tenths as a whole number, so 2.5 reads 25 and not 2.500000.
    seen.push_back("ends after " + std::to_string(int(command.delay * 10)));
}
static void OnSound(NDialoguePlayCharacterSound& message)
{
    seen.push_back(message.soundName);
}
static void OnAnimation(CDialogueSetCharacterAnimation& command)
{
    // Both values are dereferenced unchecked, so a tag that reaches this listener must carry them.
    seen.push_back(command.animationName + " " + command.animationString +
                   (*command.animationBool ? " on " : " off ") +
                   std::to_string(int(*command.animationFloat * 10)));
}
static void OnMood(NDialogueCharacterMoodSet& message)
{
    seen.push_back(message.mood == CharacterMoodsUi::Angry ? "angry" : "?");
}

TEST_F(DialogueInstanceTest, DoesWhatTheTagsOfALineSay)
{
    Messenger::AddListener<CTriggerReceiveItem, OnReceive>();
    Messenger::AddListener<CShowEndPanel, OnEnd>();
    // The last three listen for one character each; what is sent for somebody else never reaches
    // seen.
    Messenger::AddListener<NDialoguePlayCharacterSound, OnSound>(Brannock);
    Messenger::AddListener<CDialogueSetCharacterAnimation, OnAnimation>(Orvanel);
    Messenger::AddListener<NDialogueCharacterMoodSet, OnMood>(Brannock);
    DialogueInstance dialogue(Get("Bridge"));

    // "soon" is no number and "unheard-of" is no known tag, so neither sends a command.
    dialogue.TriggerRicherEvent({"receive-item", "Pear,3"});
    dialogue.TriggerRicherEvent({"open-end-panel", "soon"});
    dialogue.TriggerRicherEvent({"open-end-panel", "2.5"});
    dialogue.TriggerRicherEvent({"unheard-of", "1"});
    EXPECT_THAT(seen, ElementsAre("receives Pear,3", "ends after 25"));

    seen.clear();
    // The third field says who is meant, by name or by number: 392 is the number DialogueWorld
    // gives Brannock. Nobody is no character, so the wave is dropped. The value of move is split
    // at its commas into "walk", 1.5 and true.
    dialogue.OnRicherTriggerCharacterAnim(
        {{"wave", "", "Nobody"}, {"move", "walk, 1.5, true", "Orvanel"}, {"play-sound", "laugh", "392"}});
    // Names and moods are matched whatever their case. A word that is no mood sends nothing, or a
    // "?" would turn up in seen.
    dialogue.OnRicherTriggerCharacterAnimUI({{"furious", "", "brannock"}, {"ANGRY", "", "brannock"}});
    EXPECT_THAT(seen, ElementsAre("move walk on 15", "laugh", "angry"));
}
