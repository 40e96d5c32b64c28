/*
 * Plays the hero's instruments through simulated keys and checks what the rest of the game hears.
 * The tests give him items, press keys, let frames pass, and compare the messages that Ears noted
 * with the state of the tune controller and his movement. Tunes are noted by number: 0 for the
 * harmonica, 1 for the flute, 2 for the drum. Many cases concern endings that do not come from the
 * play key, such as blockers, disabled input, forced stops and level changes.
 */
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/TuneMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "player/HeroWorld.h"
#include "player/PlayerInput.h"
#include "player/music/PlayerTuneController.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "tunes/TuneEmitter.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

/// What the hero's music tells the rest of the game.
struct Ears : Object {
    std::vector<std::string> heard;

    Ears()
    {
        Messenger::AddPersistentListener<NPlayerStartPlaying, &Ears::OnStart>(this);
        Messenger::AddPersistentListener<NPlayerPlayPulse, &Ears::OnPulse>(this);
        Messenger::AddPersistentListener<NPlayerStopPlaying, &Ears::OnStop>(this);
        Messenger::AddPersistentListener<NPlayerChangedSelectedTune, &Ears::OnChange>(this);
    }
    void OnStart(NPlayerStartPlaying& message) { Note("start", message.tune); }
    void OnPulse(NPlayerPlayPulse& message) { Note("beat", message.tune); }
    void OnStop(NPlayerStopPlaying& message) { Note("stop", message.tune); }
    void OnChange(NPlayerChangedSelectedTune& message) { Note("choose", message.tune); }
    // An entry joins the event and the tune's number, so starting the flute is noted as "start 1".
    void Note(const std::string& what, Tune tune) { heard.push_back(what + " " + std::to_string(int(tune))); }

    // Leaves the list empty, so the next expectation covers just what came after this call.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }
};

/// Begins a scene in which nobody may play, as soon as it hears music.
struct Stagehand : Component, ITuneReactor, IInteractionBlocker {
    PlayerInteractionBlockingController* stage = nullptr;

    PlayerInteraction blockedInteractions() const override { return PlayerInteraction::PlayInstrument; }
    SceneObject& sceneObject() override { return object(); }
    // Blocks playing from within the tune's own start effect, so the ban arrives while the tune is
    // just beginning.
    void StartTuneEffect(Tune, int, TuneEmitter&) override { stage->AddInteractionBlocker(this); }
    void StopTuneEffect(Tune, TuneEmitter&) override {}
    bool ReactsToTune(Tune) const override { return true; }
    bool keepOutsideTuneRange() const override { return false; }
    bool IsTriggeringLoudEnding(Tune) const override { return false; }
};

/// The hero in an empty level, with the instruments that a test gives him.
class MusicTest : public HeroWorld {
protected:
    MusicTest()
        : HeroWorld({
              {"settings/Tunes/TuneSettings.asset.json", R"({"type": "TuneSettings",
                  "harmonicaData": {"instrument": "Harmonica", "item": "items/Harmonica"},
                  "fluteData": {"instrument": "Flute", "item": "items/Flute", "disableMovement": true},
                  "drumData": {"instrument": "Drum", "item": "items/Drum"}})"},
              {"items/Harmonica.asset.json", R"({"type": "ItemId", "guid": "harmonica"})"},
              {"items/Flute.asset.json", R"({"type": "ItemId", "guid": "flute"})"},
              {"items/Drum.asset.json", R"({"type": "ItemId", "guid": "drum"})"},
          })
    {
        AddFloor({0, 0, 0}, 60, 60).Bake();
        Begin({0, 0, 0});
        music = hero->Get<PlayerTuneController>();
        // Ears is a member and listens before this body runs, so whatever Begin caused is dropped
        // here.
        ears.Take();
    }

    static void Give(const char* item)
    {
        InventorySaveDataManager::AddItem(Assets::Load<ItemId>(std::string("items/") + item), 1);
    }
    // Runs two frames with the key down and two with it up, so that the press and the release are
    // both seen; a held tune thus starts and stops within one call.
    static void Press(const char* control)
    {
        InputFeed::Press(control);
        Frames(2);
        InputFeed::Release(control);
        Frames(2);
    }
    // Is one more than the tune's number: 1 for the harmonica, 3 for the drum.
    int Shown() const { return hero->GetInChildren<Animator>()->GetInteger("instrumentType"); }

    static constexpr const char *play = "<Keyboard>/a", *next = "<Keyboard>/d", *drumKey = "<Keyboard>/3";
    PlayerTuneController* music = nullptr;
    Ears ears;
};

TEST_F(MusicTest, HePlaysOnlyWhatHeHas)
{
    Press(play);
    Press(next);
    Press(drumKey);
    EXPECT_THAT(ears.heard, IsEmpty());
    EXPECT_FALSE(hero->object().Find("Body/Wanderer/Hips/Torso/Drum")->activeSelf());
    Give("Flute");
    music->StartSong(); // the harmonica is still selected
    EXPECT_THAT(ears.heard, IsEmpty());
    Frames();
    EXPECT_THAT(ears.Take(), ElementsAre("choose 1")) << "the display shows what he has";
    Press(play);
    EXPECT_THAT(ears.Take(), ElementsAre("start 1", "stop 1"));
    Press(next);
    EXPECT_THAT(ears.heard, IsEmpty());
    Give("Harmonica");
    // The drum is missing, so the step from 1 passes over 2 and comes round to 0.
    Press(next);
    EXPECT_THAT(ears.Take(), ElementsAre("choose 0"));
}

TEST_F(MusicTest, AHeldTuneSoundsUntilPlayIsLetGoOrForbidden)
{
    Give("Harmonica");
    Give("Drum");
    InputFeed::Press(play);
    Play(0.5f);
    EXPECT_TRUE(music->isPlayingTune());
    EXPECT_FALSE(music->isSatisfied());
    EXPECT_EQ(Shown(), 1);
    Push({0, 1}); // he may walk with it
    Play(0.5f);
    EXPECT_GT(mover->position().z, 1);

    struct : Object, IInteractionBlocker {
        PlayerInteraction blockedInteractions() const override { return PlayerInteraction::All; }
    } cutscene;
    // The controller is given a pointer to a local object, which has to be taken out again before
    // this test returns.
    hero->interactionBlocker()->AddInteractionBlocker(&cutscene);
    EXPECT_THAT(ears.Take(), ElementsAre("start 0", "stop 0"));
    hero->interactionBlocker()->RemoveInteractionBlocker(&cutscene);
    Frames(3);
    EXPECT_FALSE(music->isPlayingTune()); // until it is pressed again
    InputFeed::Release(play);
    Frames(2);

    InputFeed::Press(play);
    Frames(2);
    Press(drumKey); // stops the harmonica, and starts nothing
    EXPECT_THAT(ears.Take(), ElementsAre("start 0", "stop 0", "choose 2"));
    EXPECT_EQ(Shown(), 3);
    InputFeed::Release(play);
    Frames(2);
    Press(play);
    Press(play);
    // The drum reports a beat for each press, with no start or stop.
    EXPECT_THAT(ears.Take(), ElementsAre("beat 2", "beat 2"));
}

TEST_F(MusicTest, TheFluteHoldsHimInPlaceAndLetsHimTurn)
{
    Give("Flute");
    InputFeed::Press(play);
    Frames(2);
    Push({1, 0});
    Play(0.25f);
    // He turns gradually: a quarter of a second brings about half of the right angle, 45 of 90
    // degrees.
    EXPECT_NEAR(Math::Angle(mover->forward(), Math::forward), 45, 8);
    Play(1);
    EXPECT_NEAR(Math::Angle(mover->forward(), Math::right), 0, 1);
    EXPECT_NEAR(mover->position().x, 0, 0.01f);
    hero->Get<PlayerInput>()->DisableInput(); // while the key is still down
    Frames(2);
    EXPECT_FALSE(music->isPlayingTune());
    hero->Get<PlayerInput>()->EnableInput();
    InputFeed::Release(play);
    // The push given before is still in force, so he sets off once the flute no longer holds him.
    Play(0.5f);
    EXPECT_GT(mover->position().x, 1);
}

TEST_F(MusicTest, HeWalksOnWhenHisMusicBeginsAScene)
{
    Give("Flute");
    SceneObject& object = SceneObject::Create("Stagehand");
    object.transform().SetPosition(mover->position() + Vector3(0, 1, 1));
    object.Add<SphereCollider>().SetTrigger(true);
    object.Add<Stagehand>().stage = hero->interactionBlocker();
    Frames(3);
    // The flute forbids movement and the tune is cut off as it begins, so the hold on his feet has
    // to be undone on this path too.
    Press(play);
    EXPECT_FALSE(hero->interactionBlocker()->IsAllowed(PlayerInteraction::PlayInstrument));
    EXPECT_FALSE(music->isPlayingTune());
    Push({1, 0});
    Play(1);
    EXPECT_GT(mover->position().x, 1);
}

TEST_F(MusicTest, HeWalksOnWhenAnotherTuneIsChosenForHimWhileHePlays)
{
    Give("Flute");
    const std::function<void()> choices[] = {[] { Messenger::Dispatch(CPlayerLoadPosition{}); },
                                             [] { Messenger::Dispatch(CForceStopTune{.tune = Tune::Lure}); }};
    for (const auto& choose : choices) {
        // Each round needs the flute again, since the one before leaves Lure selected.
        music->SetSelectedTune(Tune::Sleep);
        InputFeed::Press(play);
        Frames(2);
        ASSERT_TRUE(music->isPlayingTune());
        choose();
        // Read with no frame in between: the message has to change the tune at once.
        EXPECT_EQ(music->selectedTune(), Tune::Lure);
        InputFeed::Release(play);
        Frames(2);
        // Measured anew in each round, as the first one has already moved him.
        float before = mover->position().x;
        Push({1, 0});
        Play(1);
        EXPECT_GT(mover->position().x, before + 1);
        Push({0, 0});
        Frames(2);
    }
}

TEST_F(MusicTest, HisMusicEndsWhenHeLeavesTheLevel)
{
    Give("Harmonica");
    InputFeed::Press(play);
    Frames(2);
    Messenger::Dispatch(NLoadingLevel{});
    Frames(2);
    InputFeed::Release(play);
    // The key stayed down for two frames after the level change, yet there may be one stop and no
    // new start.
    EXPECT_THAT(ears.heard, ElementsAre("start 0", "stop 0"));
}

TEST_F(MusicTest, WhoWasForcedToStopCanPlayAgain)
{
    Give("Harmonica");
    InputFeed::Press(play);
    Frames(2);
    Messenger::Dispatch(CForceStopTune{.tune = Tune::Lure});
    EXPECT_FALSE(music->isPlayingTune());
    // The two answers differ until the key is released, so isPlayingTune alone does not tell that
    // his music is done with.
    EXPECT_FALSE(music->isSatisfied()); // the emitter plays on
    InputFeed::Release(play);
    Frames(2);
    EXPECT_TRUE(music->isSatisfied());
    InputFeed::Press(play);
    Frames(2);
    EXPECT_TRUE(music->isPlayingTune());
}

TEST_F(MusicTest, TheChosenTuneIsSaved)
{
    Give("Drum");
    Press(next);
    ASSERT_TRUE(SaveManager::Save());
    EXPECT_EQ(PersistentDataManager::playerData()["Selected tune"].AsInt(0), 2);
    // 77 matches no tune, so loading has to fall back to Lure instead of taking the number as it
    // stands.
    PersistentDataManager::playerData().Set("Selected tune", 77); // a damaged save
    Messenger::Dispatch(CPlayerLoadPosition{});
    EXPECT_EQ(music->selectedTune(), Tune::Lure);
}
