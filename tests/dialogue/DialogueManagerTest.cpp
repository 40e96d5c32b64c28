/*
 * Tests how DialogueManager decides whether a dialogue is said now, waits or is turned away, and
 * what it tells whoever asked. Tests ask through callbacks, with Ask, or wait for the Answer that
 * Say returns. They then end what is shown by hand: EndBubble for a bubble, SetComplete for the
 * full screen. In shown() a space after the name stands for a bubble and an exclamation mark for
 * the full screen. Saving and cutscenes are tested on top of that.
 */
#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "cutscenes/IngameCutsceneController.h"
#include "dialogue/Speakers.h"
#include "dialogue/TalkWorld.h"
#include "engine/assets/Assets.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "text/settings/SettingsManager.h"

class DialogueManagerTest : public TalkWorld {
protected:
    /// "started", "failed", or nothing yet.
    std::string Ask(const char* dialogue, bool isForced = false)
    {
        // The callbacks write to a member because they may run long after Ask has returned. A test
        // that got an empty string can look at answer again once the dialogue has had its turn.
        answer.clear();
        auto onStarted = [this](DialogueInstance&) { answer = "started"; };
        auto onFailed = [this] { answer = "failed"; };
        DialogueManager::TryTriggerDialogue(DialogueReference(dialogue), &hero->object(),
                                            {nullptr, onStarted}, {nullptr, onFailed}, isForced);
        return answer;
    }

    std::string answer;
};

TEST_F(DialogueManagerTest, RefusesWhatCantBeSaid)
{
    EXPECT_EQ(Ask(""), "failed");
    EXPECT_EQ(Ask("Unwritten"), "failed");
    EXPECT_EQ(Ask("Nobody"), "failed");

    // Unlike the three above, this tells neither callback anything, and still nothing may be left
    // waiting.
    bubbles->isRefusing = true; // it is off the screen
    EXPECT_EQ(Ask("Hello"), "");
    EXPECT_FALSE(DialogueManager::isAnyQueuedOrRunning());
}

TEST_F(DialogueManagerTest, LetsDialoguesWaitForTheirTurn)
{
    EXPECT_EQ(Ask("Thoughts"), "started");
    EXPECT_EQ(Ask("Thoughts"), "") << "it is being said";
    EXPECT_EQ(Ask("Weather"), "failed") << "the hero says something that matters more";
    EXPECT_EQ(shown(), "Thoughts ");

    EXPECT_EQ(Ask("Secret"), "started");
    EXPECT_EQ(shown(), "Secret!");
    // Both wait for Secret to end. Hello asked first, but Weather is forced and overtakes it.
    EXPECT_EQ(Ask("Hello"), "");
    EXPECT_EQ(Ask("Weather", true), "");
    fullScreen->shown->SetComplete();
    Play(1);
    EXPECT_EQ(shown(), "Weather ") << "a forced one comes next";
    EXPECT_EQ(answer, "started");
}

TEST_F(DialogueManagerTest, WhatTheSceneTiesToALineHappensAlsoWhenSomethingMoreUrgentComes)
{
    struct Bell : Component, ITriggerEffect {
        void Trigger() override { ++rings; }
        int rings = 0;
    };
    auto& bell = SceneObject::Create("Bell").Add<Bell>();
    Ask("Pear");
    // Pear is being said, so Hello and Weather both wait. When Secret comes, Hello has its effect
    // triggered and counts as heard, while Weather, with nothing tied to it, is simply dropped.
    Answer<DialogueEnding> tied =
        DialogueManager::Say(DialogueReference("Hello", {.onTriggerDialogueEffects = {&bell}}), nullptr);
    Answer<DialogueEnding> idle = DialogueManager::Say(DialogueReference("Weather"), nullptr);
    EXPECT_EQ(bell.rings, 0) << "it waits";
    Ask("Secret");
    EXPECT_EQ(bell.rings, 1);
    EXPECT_EQ(tied.value().how, DialogueEnding::How::Heard);
    EXPECT_EQ(idle.value().how, DialogueEnding::How::Gone) << "it can be said another time";
}

TEST_F(DialogueManagerTest, SkipsIdleTalkForThoseWhoDontLikeIt)
{
    SettingsManager::Initialise();
    SettingsManager::skipNonImportantTalk = true;
    EXPECT_EQ(Ask("Hello"), "failed");
    EXPECT_EQ(Ask("Thoughts"), "started");
    EndBubble();
    EXPECT_EQ(Ask("Pear"), "started") << "it gives something";
    EndBubble();

    DialogueManager::StartDialogue(DialogueReference("Pear"), nullptr); // as in a cutscene
    EXPECT_EQ(shown(), "Pear ");
}

TEST_F(DialogueManagerTest, WhoAnswersHearsTheReply)
{
    SettingsManager::Initialise();
    SettingsManager::skipNonImportantTalk = true;
    Ask("Question");
    // Option 0 of Question leads to Weather, which has to come up even though skipping is switched
    // on.
    fullScreen->shown->TriggerDialogueOption(0);
    fullScreen->shown->SetComplete();
    Play(1);
    EXPECT_EQ(shown(), "Weather ");
}

TEST_F(DialogueManagerTest, KeepsGiftsUntilTheHeroHasTimeForThem)
{
    Ask("Thoughts"); // he says something that matters more
    // Weather fails outright when asked during Thoughts. Pear waits instead, and its callback
    // changes answer later without another Ask.
    EXPECT_EQ(Ask("Pear"), "");
    EndBubble();
    EXPECT_EQ(answer, "started");
}

static int saves = 0;
static void OnSave()
{
    ++saves;
}

TEST_F(DialogueManagerTest, SavesAroundWhatChangesTheStoryAndNotWithinIt)
{
    Messenger::AddListener<CLevelSave, OnSave>();
    for (const char* dialogue : {"Secret", "Pear"}) {
        saves = 0;
        Ask(dialogue);
        // One save comes before the dialogue and one after it. In between Save() refuses, so a
        // half-told story is never written by it.
        EXPECT_EQ(saves, 1);
        EXPECT_FALSE(SaveManager::Save());
        // Secret is on the full screen and Pear in a bubble, so each is ended in its own way.
        fullScreen->isOnScreen() ? fullScreen->shown->SetComplete() : EndBubble();
        EXPECT_EQ(saves, 2);
        EXPECT_FALSE(SaveManager::isSavingDisabled());
        Play(1);
    }
    Ask("Hello");
    EXPECT_FALSE(SaveManager::isSavingDisabled());
}

TEST_F(DialogueManagerTest, SilencesACharacterUnlessItIsCritical)
{
    Ask("Hello");
    // Orvanel isn't the one who says Hello, so it goes on.
    DialogueManager::StopDialogueByCharacterID(CharacterIds::Orvanel);
    EXPECT_EQ(shown(), "Hello ");
    DialogueManager::StopDialogueByCharacterID(Speakers::Brannock);
    EXPECT_EQ(shown(), "");

    Ask("Secret");
    DialogueManager::StopDialogueByCharacterID(Speakers::Brannock);
    EXPECT_EQ(shown(), "Secret!");
}

static std::string endings;

// The name is taken by value because the coroutine goes on after its caller has returned. A
// reference to the caller's string would dangle by the time it is added to endings.
static Routine WaitFor(std::string dialogue)
{
    // Indexed by the number of DialogueEnding::How, so these words must stay in the order of that
    // enum.
    static const char* const how[] = {"heard", "skipped", "outranked", "refused", "gone"};
    Answer<DialogueEnding> answer = DialogueManager::Say(DialogueReference(dialogue), nullptr);
    DialogueEnding ending = co_await answer;
    endings += dialogue + " " + how[int(ending.how)] + " " + std::to_string(ending.answer) + ", ";
}

TEST_F(DialogueManagerTest, AnswersWhoeverWaitsHoweverItEnds)
{
    auto ask = [](const char* dialogue) { Routines::Start(nullptr, WaitFor(dialogue)); };
    auto heard = [this] {
        // The frames give waiting routines time to write down their endings. The exchange then
        // empties the string, so each check sees only what is new since the last one.
        Frames(2);
        return std::exchange(endings, "");
    };
    ask("Unwritten");
    ask("Thoughts");
    // The second request joins the Thoughts already being said, and both hear of its end when the
    // bubble closes.
    ask("Thoughts");
    ask("Weather");
    EXPECT_EQ(heard(), "Unwritten refused -1, Weather outranked -1, ");
    EndBubble();
    EXPECT_EQ(heard(), "Thoughts heard -1, Thoughts heard -1, ");

    bubbles->isRefusing = true; // it is off the screen
    ask("Hello");
    EXPECT_EQ(heard(), "Hello gone -1, ");
    bubbles->isRefusing = false;

    ask("Secret");
    ask("Hello");
    // The ending carries the index of the chosen option, here 1. Where nobody answered it is -1.
    fullScreen->shown->TriggerDialogueOption(1);
    fullScreen->shown->SetComplete();
    EXPECT_EQ(heard(), "Secret heard 1, ");
    Messenger::Dispatch(NLevelUnloading{}); // before the other one has had its turn
    EXPECT_EQ(heard(), "Hello gone -1, ");

    SettingsManager::Initialise();
    SettingsManager::skipNonImportantTalk = true;
    ask("Hello");
    EXPECT_EQ(heard(), "Hello skipped -1, ");
}

TEST_F(DialogueManagerTest, ACutsceneWaitsForWhatIsSaidInItAndGoesOnWithoutWhatCantBe)
{
    // Nobody can't be said, so its step is passed over and Thoughts follows within three frames.
    // That step then holds the cutscene until its bubble ends.
    auto& cutscene =
        *Make(R"({"components": {"IngameCutsceneController": {"enableLetterbox": false, "steps": [
        {"type": "CutsceneDialogue", "dialogue": "Nobody"}, {"type": "CutsceneDialogue", "dialogue": "Thoughts"}]}}})")
             .Get<IngameCutsceneController>();
    cutscene.TryQueueCutscene(hero);
    Frames(3);
    EXPECT_EQ(shown(), "Thoughts ");
    EXPECT_FALSE(cutscene.isSatisfied());
    EndBubble();
    Frames(3);
    EXPECT_TRUE(cutscene.isSatisfied());
}

TEST_F(DialogueManagerTest, ACutsceneWaitsForTheReplyToAnAnswer)
{
    auto& cutscene =
        *Make(R"({"components": {"IngameCutsceneController": {"enableLetterbox": false, "steps": [
        {"type": "CutsceneDialogue", "dialogue": "Question"}, {"type": "CutsceneDialogue", "dialogue": "Thoughts"}]}}})")
             .Get<IngameCutsceneController>();
    cutscene.TryQueueCutscene(hero);
    Frames(3);
    ASSERT_EQ(shown(), "Question!");
    // Options count from 0 but the replies are named from 1, so option 1 leads to "Question reply
    // 2". The step lasts until that reply has ended too; only then may Thoughts begin.
    fullScreen->shown->TriggerDialogueOption(1);
    fullScreen->shown->SetComplete();
    Frames(3);
    EXPECT_EQ(shown(), "Question reply 2!");
    fullScreen->shown->SetComplete();
    Frames(3);
    EXPECT_EQ(shown(), "Thoughts ");
}

TEST_F(DialogueManagerTest, WhoLeavesTheGameInTheMiddleKeepsWhatHeWasGiven)
{
    Ask("Pear");
    auto* pear = Assets::Load<ItemId>("items/Pear");
    // The pears are added while Pear is still being said and saving is disabled. Quit has to write
    // them all the same, so slot 0 must hold 2.
    InventorySaveDataManager::AddItem(pear, 2);
    ASSERT_TRUE(SaveManager::isSavingDisabled());
    Scenes::Quit();
    Json saved = PersistentDataManager::Read(SaveManager::GetSlotName(0));
    EXPECT_EQ(saved["inventory"]["Pear"].ToText(), "2");
}
