/*
 * Drives the heads-up display from the game's content through messages, inventory changes and
 * simulated time, then reads back its texts, fill amounts and active flags. The fixture clears the
 * saved progress, clones the screen under the root and hands over a harmonica, so each test starts
 * from the same state. Tests rarely call the screen itself: they add items or dispatch messages
 * and expect it to follow. Two small listener components take the place of other game parts, one
 * recording level-ups and the other answering position queries.
 */
#include "ui/UIWorld.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/messages/SomePark.h"
#include "core/messages/TuneMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/Authored.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/text/Label.h"
#include "progress/achievements/AchievementManager.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"
#include "tunes/Tune.h"
#include "ui/buttons/StandardButton.h"

#include <gmock/gmock.h>

COMPONENT(SomePark);

/// Keeps the last level that was celebrated.
struct Celebration : Component {
    // Zero means that nothing was celebrated, so a test can put it back to 0 and see whether
    // another level-up arrives.
    int level = 0;

    void OnCreate() override
    {
        Messenger::AddPersistentListener<NPlayingTuneLevelUp, &Celebration::OnLevelUp>(this);
    }
    void OnLevelUp(NPlayingTuneLevelUp& message) { level = message.level; }
};
COMPONENT(Celebration);

struct Walker : Component {
    void OnCreate() override { Messenger::AddPersistentListener<QPlayerPosition, &Walker::Tell>(this); }
    // The answer is written into the query itself and read from the transform at the moment of
    // asking, so moving the object is enough to change the next answer.
    void Tell(QPlayerPosition& query) { query.position = transform().position(); }
};
COMPONENT(Walker);

/// The game's own display, in the hands of a hero with a harmonica.
class HudTest : public UIWorld {
protected:
    HudTest()
    {
        Files::SetContent(CONTENT_DIR);
        PersistentDataManager::ClearData();
        ItemIdTransitionHelper::Initialize();
        hud = &Clone(*Assets::Load<SceneObject>("templates/screens/HUD"), root);
        hud->Get<RootPanel>()->ToggleButtons(true);
        Give("Harmonica");
        Frames(2);
    }

    static void Give(const char* item, int count = 1)
    {
        // The name is looked up through the helper that the constructor initialises, so this can't
        // be used before that step.
        InventorySaveDataManager::AddItem(ItemIdTransitionHelper::GetItemId(item), count);
    }
    const std::string& TextOf(const char* path) const { return hud->Find(path)->Get<Label>()->text(); }
    float fill() const { return hud->Find("Music/Face/Progress")->Get<Image>()->fillAmount(); }

    SceneObject* hud;
    // Its initialiser runs before the constructor's body, so the listener is on the root before
    // the screen exists and before the first item is given.
    Celebration& celebration = root->Add<Celebration>();
};

TEST_F(HudTest, NotesFillTheRingUntilTheNextLevel)
{
    Give("Inspiration"); // levels cost 2, 3, 4 ...
    EXPECT_EQ(TextOf("Music/Level/Number"), "1");
    EXPECT_EQ(fill(), 0.5f);

    // The total is now 3: two finish level 1 and one is left over. The ring stays at 1 for a while
    // instead of going straight to 1/3.
    Give("Inspiration", 2);
    EXPECT_EQ(TextOf("Music/Level/Number"), "2");
    EXPECT_EQ(celebration.level, 2);
    EXPECT_EQ(fill(), 1);
    // With a total of 4, level 2 has 2 of its 3, which the ring shows once the shine is over.
    Give("Inspiration"); // while the ring still shines
    Play(1.7f);
    EXPECT_NEAR(fill(), 2 / 3.0f, 1e-4f);

    // A level that begins nearly done leaves the ring full, until another game is loaded.
    Give("Inspiration", 19 - 4);
    // The total is 19. Levels end at 2, 5, 9 and 14, so 5 of the 6 for the next one are already
    // there, yet the ring still reads 1.
    Play(2);
    EXPECT_EQ(fill(), 1);
    Messenger::Dispatch(CLevelSave{});
    celebration.level = 0;
    Messenger::Dispatch(NStartChunkLoaded{});
    EXPECT_EQ(celebration.level, 0) << "was celebrated before";
    EXPECT_NEAR(fill(), 5 / 6.0f, 1e-4f);
}

TEST_F(HudTest, FullInspirationAndMasterpiecesAreAchievements)
{
    AchievementCollection tale;
    tale.AchievementList = {{AchievementNames::ReachInspirationLevel8},
                            {AchievementNames::FindAllMasterpieces, 3}};
    AchievementManager::Initialise(tale);
    // A second display is made whose button names honey as its masterpiece, so that an ordinary
    // item can be counted as one.
    Make(R"({"template": "templates/screens/HUD", "parts": {"Music": {"components": {
        "MusicButton": {"masterpieceId": "items/Honey"}}}}})")
        .Get<RootPanel>()
        ->ToggleButtons(true);
    Give("Honey", 2);
    // Losing one again must not lower the count, which stays at the 2 that were found.
    InventorySaveDataManager::TryRemoveItem(ItemIdTransitionHelper::GetItemId("Honey"), 1);
    EXPECT_EQ(AchievementManager::all()[1].value, 2);

    // Level 8 takes 2 + 3 + 4 + 5 + 6 + 7 + 8 = 35, so 34 is one short of it.
    Give("Inspiration", 34);
    EXPECT_FALSE(AchievementManager::all()[0].completed());
    Give("Inspiration");
    EXPECT_TRUE(AchievementManager::all()[0].completed());
}

TEST_F(HudTest, AHintTellsWhatTheMusicLacks)
{
    const SceneObject& hint = *hud->Find("Hints/Hint");
    auto title = [&] { return TextOf("Hints/Hint/Hint Title"); };
    Messenger::Dispatch(NPlayingInsufficientLevel{});
    EXPECT_FALSE(hint.activeSelf());
    Play(1.5f);
    EXPECT_TRUE(hint.activeSelf());
    EXPECT_EQ(title(), "Not inspired enough");

    Play(3.5f);
    NPlayingWrongTune wrong{.wrongTune = Tune::Lure, .correctTune = Tune::Sleep};
    // This message comes while the first hint is up. It is dropped, not queued: the hint ends
    // without the other title taking its place.
    Messenger::Dispatch(wrong);
    EXPECT_EQ(title(), "Not inspired enough") << "one at a time";
    Play(6);
    EXPECT_FALSE(hint.activeSelf());

    Messenger::Dispatch(wrong);
    EXPECT_EQ(title(), "Not with this one");
    Play(12);
    // The message is the same as before, but with a flute in the inventory it gets a different
    // title.
    Give("Flute");
    Messenger::Dispatch(wrong);
    EXPECT_EQ(title(), "Another sound");
}

TEST_F(HudTest, TheBadgeWigglesOnceForEachHintAndAlsoWhenNoneComes)
{
    const Transform& badge = hud->Find("Music/Level")->transform();
    auto wiggles = [&] {
        Messenger::Dispatch(NPlayingInsufficientLevel{});
        float farthest = 0;
        // DeltaAngle measures the turn from rest in either direction, so 350 counts as 10.
        // Sampling lasts 100 frames, which also use up part of the time the hint is shown.
        for (int i = 0; i < 100; ++i, Frames())
            farthest = std::max(farthest, std::abs(Math::DeltaAngle(0, badge.localEuler().z)));
        return farthest > 5;
    };
    EXPECT_TRUE(wiggles());
    EXPECT_TRUE(hud->Find("Hints/Hint")->activeSelf());
    EXPECT_FALSE(wiggles()) << "he is reading why";
    Play(4);
    EXPECT_FALSE(hud->Find("Hints/Hint")->activeSelf());
    for (int time : {1, 2})
        EXPECT_TRUE(wiggles()) << "too soon for another hint, " << time;
}

TEST_F(HudTest, HintsWaitForCardsAndNobodyRestsMeanwhile)
{
    const SceneObject& hint = *hud->Find("Hints/Hint");
    const StandardButton& pause = *hud->Find("Pause")->Get<StandardButton>();
    hud->Get<RootPanel>()->Initialise();
    IPark& park = SceneObject::Create("Park").Add<SomePark>();
    Messenger::Dispatch(NPopupChangedShowing{.isShowing = true});
    Messenger::Dispatch(NParkPlayerEnter{.park = &park, .shouldTriggerSignsAlert = true}, ObjectOf(&park));
    // This is far longer than a hint usually takes to appear, so it is the open popup that holds
    // it back.
    Play(8);
    EXPECT_FALSE(hint.activeSelf());
    EXPECT_FALSE(pause.isEnabled());

    Messenger::Dispatch(NPopupChangedShowing{.isShowing = false});
    Play(2);
    EXPECT_TRUE(hint.activeSelf());
    EXPECT_TRUE(pause.isEnabled());

    // A popup that interrupts the hint so early hides it only for now, and it returns when the
    // popup closes.
    Messenger::Dispatch(NPopupChangedShowing{.isShowing = true});
    Play(1);
    EXPECT_FALSE(hint.activeSelf());
    Messenger::Dispatch(NPopupChangedShowing{.isShowing = false});
    Play(4);
    EXPECT_TRUE(hint.activeSelf()) << "nobody had time to read it";
    Play(10);
    EXPECT_FALSE(hint.activeSelf());
    // Now the hint has run its full time, so another closing popup must not bring it back.
    Messenger::Dispatch(NPopupChangedShowing{.isShowing = false});
    Play(2);
    EXPECT_FALSE(hint.activeSelf());
}

TEST_F(HudTest, WalkingIsShownUntilItIsDone)
{
    Walker& hero = SceneObject::Create("Hero").Add<Walker>();
    const SceneObject& hint = *hud->Find("Walking Hint/Shown");
    Messenger::Dispatch(NLevelReady{});
    EXPECT_FALSE(hint.activeSelf());
    Play(2);
    EXPECT_TRUE(hint.activeSelf());
    // The walker reports this new position when asked, and a move of 2 is enough to count as
    // walking.
    hero.transform().SetPosition({0, 0, 2});
    Frames();
    EXPECT_FALSE(hint.activeSelf());
    Messenger::Dispatch(NLevelReady{}); // another door
    Play(2);
    EXPECT_FALSE(hint.activeSelf());
}

TEST_F(HudTest, SignsAreCountedInThePark)
{
    IPark& here = SceneObject::Create("Here").Add<SomePark>();
    IPark& there = SceneObject::Create("There").Add<SomePark>();
    const SceneObject& readout = *hud->Find("Signs");
    EXPECT_FALSE(readout.activeSelf());

    Messenger::Dispatch(NParkRulesUpdated{.activeSignsCount = 5, .totalSignsCount = 5, .park = &here});
    Messenger::Dispatch(NParkPlayerEnter{.park = &here, .shouldTriggerSignsAlert = true}, ObjectOf(&here));
    EXPECT_TRUE(readout.activeSelf());
    EXPECT_THAT(TextOf("Hints/Hint/Hint Text"), testing::HasSubstr("Burn all 5"));
    // The readout counts signs that are done: 5 - 2 = 3 of 5. The other park's update must not
    // replace it with 0 / 1.
    Messenger::Dispatch(NParkRulesUpdated{.activeSignsCount = 2, .totalSignsCount = 5, .park = &here});
    Messenger::Dispatch(NParkRulesUpdated{.activeSignsCount = 1, .totalSignsCount = 1, .park = &there});
    EXPECT_EQ(TextOf("Signs/Count"), "3 / 5");

    // The status names its park by id, here the name of the park's object, and only the park the
    // player is in may hide the readout.
    Messenger::Dispatch(NParkStatusChanged{.id = "There", .status = ParkStatus::Complete});
    EXPECT_TRUE(readout.activeSelf());
    Messenger::Dispatch(NParkStatusChanged{.id = "Here", .status = ParkStatus::Complete});
    EXPECT_FALSE(readout.activeSelf());
}
