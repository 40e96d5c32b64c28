/*
 * Runs the real speech bubble panel frame by frame and checks when lines appear, how long they
 * stay and what ends them. The fixture copies part of the game's content into a folder of its own
 * and adds small dialogues. Say then hands one of these to the panel with a chosen object as
 * speaker, and Read and Wait observe the bubbles as a player would. Tests stop, click, interrupt
 * or translate a running dialogue and check that its effects still happen exactly once.
 */
#include "dialogue/bubbles/DialoguePanel.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "dialogue/DialogueManager.h"
#include "dialogue/DialogueMasterSettings.h"
#include "dialogue/Speakers.h"
#include "dialogue/bubbles/DialogueUnit.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/render/Camera.h"
#include "engine/text/Label.h"
#include "presentation/pans/CameraPanner.h"
#include "presentation/pans/CameraPannerManager.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "text/localisation/LocalisationSettings.h"
#include "text/richer/RicherTextfield.h"
#include "text/settings/SettingsManager.h"

#include <algorithm>

/// The game's own panel with dialogues of the test's own, before a camera that looks at everybody from 10 away.
class DialoguePanelTest : public World {
protected:
    DialoguePanelTest()
    {
        std::filesystem::create_directories(folder / "content");
        // The game's dialogues are not among the copied folders, so the ones written below are the
        // ones the tests work with.
        for (const char* each :
             {"art", "fonts", "input", "items", "people", "resources", "settings", "templates", "texts"})
            std::filesystem::copy(Files::Path(CONTENT_DIR) / each, folder / "content" / each,
                                  std::filesystem::copy_options::recursive);
        std::filesystem::copy(CONTENT_DIR "/catalogue.json", folder / "content");
        // Lines that are just "x" fill the place of the Russian text in dialogues that are heard
        // in English alone.
        Write("Eggs",
              "Duck:\n    One egg.\n    x\n\nDuck:\n    Two <pause=1>eggs.\n    x\n    [receives Flute]\n");
        Write("Nest", "Duck:\n    There.\n    x\n    [camera goes to Nest]\n\n"
                      "Duck:\n    My nest.\n    x\n    [camera leaves Nest]\n");
        Write("Hush", "Captain Hush:\n    Oh!\n    Ох!\n");
        Write("Which", "Duck:\n    Which?\n    Который?\n");
        Write("Goslings", "Duck:\n    <trigger-spawn=egg>One<trigger-spawn=egg> gosling, and another.\n"
                          "    <trigger-spawn=egg>Один<trigger-spawn=egg> гусёнок, и ещё один.\n"
                          "    [receives Flute]\n\nDuck:\n    Two.\n    Два.\n");
        Files::Write(folder / "content/pans/Nest.asset.json",
                     R"({"type": "CameraPannerReference", "guid": "nest"})");
        Write("Hint", "importance: Significant\n\nDuck:\n    Mind the eggs.\n    x\n");
        Write("Alarm", "importance: Important\n\nDuck:\n    Three eggs!\n    x\n");
        // Comes after the files are written, so that the new dialogues are there when the content
        // is looked through.
        Files::SetContent(folder / "content");
        SettingsManager::Initialise();

        ObjectBuilder builder("test");
        SceneObject& ui = builder.Add(Json::Parse(R"({"name": "UI",
            "components": {"Canvas": {"referenceSize": [1920, 1080]}, "UIController": {}, "FontManager": {}},
            "children": [{"template": "templates/screens/Speech Bubbles"}]})"));
        builder.Finish();
        ui.Awaken();
        panel = ui.GetInChildren<DialoguePanel>(true);
        SceneObject::Create("Camera").Add<Camera>().transform().SetPosition({0, 0, -10});
        Frames(2);
    }

    // Goes straight to the panel, not through the manager, and gives null if the panel refuses.
    // The override makes the given object speak for the dialogue's first character, so the goose
    // can say the duck's lines. The name must be one that exists, as the lookup isn't checked.
    std::shared_ptr<DialogueInstance> Say(const char* dialogue, SceneObject& speaker, bool isForced = false)
    {
        DialogueSettings& settings = *DialogueMasterSettings::instance()->TryGetDialogue(dialogue);
        auto said = std::make_shared<DialogueInstance>(
            settings, DialogueObjectReferences(), &speaker, isForced,
            DialogueInstance::CharacterOverrides{
                {.character = settings.involvedCharacters().front(), .target = &speaker}});
        return panel->TriggerDialogue(said) ? said : nullptr;
    }

    std::vector<DialogueUnit*> Units() const { return panel->object().GetAllInChildren<DialogueUnit>(false); }

    /// What can be read in all bubbles.
    std::string Read() const
    {
        std::string all;
        for (DialogueUnit* unit : Units())
            for (RicherTextfield* text : unit->object().GetAllInChildren<RicherTextfield>(false))
                if (text->textfield()->visibleCharacters() > text->textfield()->characterCount())
                    all += text->text();
        return all;
    }

    /// How long until that can be read, or can't any more.
    float Wait(const std::string& text, bool isThere = true) const
    {
        // Looks before the first frame passes, so 0 means it was so already. A frame is 0.02
        // seconds, so 50 frames give 1 and the search ends after 20. Infinity then fails the
        // comparisons that call this.
        for (int frame = 0; frame < 1000; ++frame, Frames())
            if ((Read() == text) == isThere)
                return float(frame) * 0.02f;
        return INFINITY;
    }

    DialoguePanel* panel;
    SceneObject& duck = SceneObject::Create("Duck");
    SceneObject& goose = SceneObject::Create("Goose");

private:
    void Write(const char* name, const char* play) const
    {
        Files::Write(folder / "content/dialogues" / (std::string(name) + ".dialogue"), play);
    }
};

TEST_F(DialoguePanelTest, EachLineStaysForAWhileAndMakesWayForTheNext)
{
    auto said = Say("Eggs", duck);
    ASSERT_TRUE(said);
    EXPECT_LT(Wait("One egg."), 1.5f);
    EXPECT_NEAR(Wait("One egg.", false), 2.25f, 0.5f);
    // Allows for the pause of one second inside the line. The tag itself is not part of the text
    // that is read.
    EXPECT_LT(Wait("Two eggs."), 3);
    EXPECT_FALSE(said->hasCompleted());
    Play(2.5f);
    EXPECT_TRUE(said->hasCompleted());
    EXPECT_FALSE(panel->isShowing());
    EXPECT_TRUE(Units().empty());
    EXPECT_FALSE(PersistentDataManager::HasOtherData("CharactersTalkedTo")) << "the hero took no part";
}

TEST_F(DialoguePanelTest, ClicksShowTheRestOfALineAndThenTheNextOne)
{
    Say("Eggs", duck);
    Frames(2);
    DialogueUnit& unit = *Units().front();
    // Without this the line would leave by itself after some two seconds; now it is still there
    // after ten.
    unit.canContinue = false;
    EXPECT_LT(Wait("One egg."), 1.5f);
    Play(10);
    EXPECT_EQ(Read(), "One egg.");
    unit.TriggerClick();
    unit.TriggerClick(); // it is on its way out already
    Play(0.7f);
    EXPECT_EQ(Read(), "");
    // The second line is still being written and so isn't readable yet. This click shows the rest
    // at once, skipping its pause.
    unit.TriggerClick();
    EXPECT_LT(Wait("Two eggs."), 0.2f);
}

TEST_F(DialoguePanelTest, WhatTheStoryNeedsHappensOnceAlsoWhenTheRestIsNotHeard)
{
    auto* flute = Assets::Load<ItemId>("items/Flute");
    // The moments range from before the first frame to long after the dialogue has ended by
    // itself. The flute belongs to the second line, so the early stops must still hand it over and
    // the last one must not do so again.
    for (float heard : {0.0f, 0.1f, 1.5f, 2.9f, 20.0f}) {
        // The flutes add up over the rounds, so each round compares with its own start.
        int before = InventorySaveDataManager::Count(flute);
        auto said = Say("Eggs", duck);
        Play(heard);
        panel->StopAllDialogues();
        EXPECT_TRUE(said->hasCompleted()) << heard;
        EXPECT_EQ(InventorySaveDataManager::Count(flute), before + 1) << heard;
        Play(0.1f);
        EXPECT_FALSE(panel->isShowing());
    }
}

TEST_F(DialoguePanelTest, TheViewComesBackToTheHeroWhenTheRestIsNotHeard)
{
    SceneObject& pan = Make(R"({"name": "Pan", "components": {"VirtualCamera": {"enabled": false},
        "CameraPanner": {"virtualCamera": "Pan", "cameraIdReference": "pans/Nest"}}})");
    pan.Get<CameraPanner>()->ManualAwake().Step();
    Say("Nest", duck);
    Play(1);
    EXPECT_TRUE(CameraPannerManager::hasActivePanner());
    // After one second only the first line, which sends the camera away, has begun. The second one
    // brings it back, and stopping must make up for that.
    panel->StopAllDialogues();
    Play(5);
    EXPECT_FALSE(CameraPannerManager::hasActivePanner());
}

TEST_F(DialoguePanelTest, NobodySpeaksOnIntoTheNextSavedGame)
{
    DialogueManager::Initialise();
    auto said = Say("Eggs", duck);
    // No frame passes before the check, so the dialogue can't have ended by itself.
    Messenger::Dispatch(NLevelUnloading{});
    EXPECT_TRUE(said->hasCompleted());
}

TEST_F(DialoguePanelTest, WhatACutsceneInterruptsIsNotSaidAgain)
{
    // A cutscene that does nothing and lasts until the test raises its event.
    struct Scripted : Component, IBlockingCutscene {
        void StartCutscene() override {}
        Event<>& onCompleted() override { return completed; }
        Event<> completed;
    };
    auto& cutscene = SceneObject::Create("Cutscene").Add<Scripted>();
    for (bool isForced : {false, true}) {
        int started = 0;
        // The callback counts starts. It must still be 1 after the cutscene, which shows that the
        // interrupted dialogue wasn't queued to begin again, forced or not.
        DialogueManager::TryTriggerDialogue(DialogueReference("Alarm"), &duck,
                                            {nullptr, [&](DialogueInstance&) { ++started; }}, {}, isForced);
        Play(0.5f);
        EXPECT_EQ(Units().size(), 1u);
        BlockingEventsManager::TryQueueIngameCutscene(cutscene);
        EXPECT_TRUE(Units().empty()) << "nobody speaks over it";
        Play(0.5f);
        cutscene.completed();
        Play(0.5f);
        EXPECT_TRUE(Units().empty());
        EXPECT_EQ(started, 1);
        // An event still active here would carry over into the second round.
        EXPECT_FALSE(BlockingEventsManager::isInActiveEvent());
    }
}

TEST_F(DialoguePanelTest, OnlyWhatMattersAsMuchInterruptsTheSameSpeaker)
{
    auto eggs = Say("Eggs", duck);
    // Significant outranks a dialogue without a stated importance, so the hint ends the eggs,
    // which then can't come back. Important in turn ends the hint. Being forced lets the hint
    // replace even the alarm.
    auto hint = Say("Hint", duck);
    EXPECT_TRUE(eggs->hasCompleted());
    EXPECT_FALSE(Say("Eggs", duck));
    auto other = Say("Eggs", goose);
    EXPECT_TRUE(Say("Alarm", duck));
    EXPECT_TRUE(hint->hasCompleted());
    EXPECT_TRUE(Say("Hint", duck, true));
    // The goose has a bubble of her own, and nothing the duck says touches it.
    EXPECT_FALSE(other->hasCompleted());
    EXPECT_EQ(Units().size(), 2u);
}

TEST_F(DialoguePanelTest, SpeakersOutOfSightAreNotHeard)
{
    // Far to the side of a camera just 10 away. The hint is refused there, while an important
    // dialogue or a forced one is let through.
    duck.transform().SetPosition({40, 0, 0});
    EXPECT_FALSE(Say("Hint", duck));
    EXPECT_TRUE(Say("Alarm", duck));
    EXPECT_TRUE(Say("Hint", duck, true));

    auto chatter = Say("Eggs", goose);
    Play(1);
    // This is 45 degrees off the camera's axis. An unimportant dialogue must end when its speaker
    // leaves the view, not only be refused at the start.
    goose.transform().SetPosition({10, 0, 0});
    Frames();
    EXPECT_TRUE(chatter->hasCompleted());
}

TEST_F(DialoguePanelTest, WhoStaysBehindTheCameraKeepsHisBubble)
{
    ASSERT_TRUE(Say("Alarm", duck));
    auto place = [&] { return Units()[0]->object().GetInChildren<SpeechBubble>()->transform().position().y; };
    Play(0.5f);
    float before = place();
    // That is 30 behind the camera. A perspective projection mirrors such points back into the
    // picture, so the bubble has to be sent far below instead.
    duck.transform().SetPosition({0, 0, -40});
    Frames(2);
    EXPECT_LT(place(), -1000);
    duck.transform().SetPosition({0, 0, 0});
    Frames(2);
    EXPECT_NEAR(place(), before, 1);
}

TEST_F(DialoguePanelTest, ASpeakerGoesOnInAnotherLanguageAndNothingHappensTwice)
{
    // Counts the events that the trigger-spawn tags in the text send out, two for the first line
    // of "Goslings".
    struct Counter : Component {
        void OnCreate() override { Messenger::AddListener<CTriggerSpawn, &Counter::Count>(this); }
        void Count() { ++events; }
        int events = 0;
    };
    auto& counter = SceneObject::Create("Counter").Add<Counter>();
    auto* flute = Assets::Load<ItemId>("items/Flute");
    auto said = Say("Goslings", duck);
    Play(0.1f);
    LocalisationSettings::SetLanguage("ru"); // while the paper is being painted
    // Stops at the first event, so that the language changes while the line is half told. The
    // limit of 100 frames keeps a missing event from hanging the test.
    for (int i = 0; i < 100 && counter.events == 0; ++i)
        Frames();
    for (const char* language : {"en", "ru"}) { // between one event and the other
        LocalisationSettings::SetLanguage(language);
        // Two frames are too short to reach the second tag, so a count above 1 would mean that
        // starting over in the new language repeated the first.
        Play(0.04f);
        EXPECT_EQ(counter.events, 1);
    }
    EXPECT_LT(Wait("Один гусёнок, и ещё один."), 3);
    EXPECT_EQ(counter.events, 2);
    Play(1);
    LocalisationSettings::SetLanguage("en");
    // The line had been read in Russian and is shown anew in English. Both events are behind it,
    // so the count stays at 2.
    EXPECT_LT(Wait("One gosling, and another."), 1.5f);
    EXPECT_EQ(counter.events, 2);
    EXPECT_NEAR(Wait("One gosling, and another.", false), 2.25f, 0.5f) << "as long as any other line";
    LocalisationSettings::SetLanguage("ru"); // while it goes
    EXPECT_LT(Wait("Два."), 3);
    EXPECT_FALSE(said->hasCompleted());
    Play(3);
    EXPECT_TRUE(said->hasCompleted());
    // The flute belongs to the line that was shown in several languages, and still there is just
    // one.
    EXPECT_EQ(InventorySaveDataManager::Count(flute), 1);
}

TEST_F(DialoguePanelTest, NamesAndWordsStayInOnePieceHoweverShortTheSpeechIs)
{
    // Eight combinations in all. "Hush" has a name longer than its speech, and "Which" is a single
    // word in both languages, so a bubble sized too tightly would break one of them.
    for (const char* language : {"en", "ru"})
        for (bool isDyslexic : {false, true})
            for (const char* dialogue : {"Hush", "Which"}) {
                LocalisationSettings::SetLanguage(language);
                SettingsManager::useDyslexicFont = isDyslexic;
                Say(dialogue, duck);
                Frames(3);
                for (const Label* label : Units().front()->object().GetAllInChildren<Label>(false))
                    EXPECT_EQ(label->lineCount(), 1) << label->text() << isDyslexic;
                // Clears the panel, so that the first unit in the next round belongs to the next
                // dialogue.
                panel->StopAllDialogues();
            }
}

TEST_F(DialoguePanelTest, BubblesGrowWithTheLetters)
{
    Say("Hint", duck);
    Frames(3);
    auto& text = *Units().front()->object().GetInChildren<RicherTextfield>(false)->textfield();
    auto width = [&] { return text.object().parent()->parent()->parent()->Get<RectTransform>()->size().x; };
    // Read before the bubble is stopped, since the label need not keep these values afterwards.
    float usual = width(), size = text.size();
    panel->StopAllDialogues();
    SettingsManager::useXLText = true;
    Say("Hint", duck);
    Frames(3);
    // Fetched anew because width() is bound to the label of the first bubble. The dialogue is the
    // same, so the setting alone accounts for the difference.
    auto& large = *Units().front()->object().GetInChildren<RicherTextfield>(false)->textfield();
    EXPECT_EQ(large.size(), size + 10);
    EXPECT_EQ(large.object().parent()->parent()->parent()->Get<RectTransform>()->size().x, usual + 300);
}
