/*
 * Checks which piece of music plays when several parts of the game ask for one. An unforced
 * request waits until six seconds have passed since the last change, and a later request replaces
 * the waiting one; a forced request goes through at once. A piece can carry a parameter, be
 * replaced by another, or lead into the next by itself. The manager is static, and its Reset
 * forgets what belongs to one game but lets the present piece play on, which several tests rely
 * on.
 */
#include "audio/MusicManager.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "audio/SoundWorld.h"
#include "core/messages/LevelMessages.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/SceneObject.h"
#include "text/settings/SettingsManager.h"

class MusicManagerTest : public SoundWorld {
protected:
    // Longer than the six seconds between changes, so the first request in a test is played at
    // once.
    MusicManagerTest() { Play(10); } // the first piece need not wait

    static constexpr const char* town = "event:/Music/Talloweedale/Talloweedale-General";
    static constexpr const char* quietTown = "event:/Music/Talloweedale/Talloweedale-Quiet";
};

TEST_F(MusicManagerTest, KeepsSixSecondsBetweenUnforcedChanges)
{
    MusicManager::PlayMusic("event:/Music/Intro");
    EXPECT_EQ(Playing("music_intro"), 1);
    Play(1);
    MusicManager::PlayMusic("event:/Music/MainMenu");
    // Takes the place of the waiting main menu, which is therefore never heard.
    MusicManager::PlayMusic("music_bonfire");
    // With the second played before, this makes 5.9 seconds since the intro began; the next 0.2 go
    // past six. Names of the form music_bonfire and event paths mean the same piece.
    Play(4.9f);
    EXPECT_EQ(MusicManager::CurrentEvent(), "event:/Music/Intro");
    Play(0.2f);
    EXPECT_EQ(MusicManager::CurrentEvent(), "event:/Music/Bonfire");
    EXPECT_EQ(Playing("music_intro") + Playing("music_mainMenu"), 0);

    MusicManager::PlayMusic("music_intro");
    // Asking for the piece that is already playing withdraws the intro that was waiting.
    MusicManager::PlayMusic("music_bonfire"); // on second thoughts
    Play(7);
    EXPECT_EQ(Playing("music_bonfire"), 1);

    MusicManager::PlayMusic("event:/Music/MainMenu", true);
    EXPECT_EQ(Playing("music_mainMenu"), 1);
    // An unknown key must not silence what is playing, even when forced.
    MusicManager::PlayMusic("no_such_key", true);
    EXPECT_EQ(Playing("music_mainMenu"), 1);
}

TEST_F(MusicManagerTest, AWaitingPieceKeepsItsParameterAndCanBeForced)
{
    // Reads the parameter from the sound system itself; 0 is the value when no piece has set it.
    auto area = [] { return Audio::Parameter(SoundParameter::IdOf("Area")); };
    MusicManager::PlayMusic("music_intro");
    MusicManager::PlayAndSetParameter("music_bonfire", "Area", 3);
    Play(7);
    EXPECT_EQ(Playing("music_bonfire"), 1);
    EXPECT_EQ(area(), 3);

    MusicManager::PlayAndSetParameter("music_mainMenu", "Area", 5);
    // Forces the very piece that is waiting, without naming the parameter; the waiting 5 must come
    // along.
    MusicManager::PlayMusic("music_mainMenu", true);
    EXPECT_EQ(Playing("music_mainMenu"), 1);
    EXPECT_EQ(area(), 5);

    MusicManager::PlayAndSetParameter("music_bonfire", "Area", 4);
    MusicManager::PlayMusic("music_intro"); // the parameter went with what it was for
    Play(7);
    // Neither the 4 of the dropped bonfire nor the 5 of the main menu may linger.
    EXPECT_EQ(area(), 0);
}

TEST_F(MusicManagerTest, TheTownIsQuietUntilTheIslandIsOver)
{
    MusicManager::PlayMusic(town);
    EXPECT_EQ(MusicManager::CurrentEvent(), quietTown);
    // The change comes without a new request: the manager swaps the version that is playing, and
    // Reset swaps it back.
    MusicManager::SetAfterZibberlingsIsland(true);
    EXPECT_EQ(MusicManager::CurrentEvent(), town);
    MusicManager::Reset();
    EXPECT_EQ(MusicManager::CurrentEvent(), quietTown);
}

TEST_F(MusicManagerTest, SongsLeadIntoEachOther)
{
    MusicManager::PlayMusic("music_lomaIntro");
    MusicManager::PlayMusic("music_intro"); // it will come anyway
    // Far more than six seconds, yet the song isn't cut short: the intro follows when it ends,
    // between 20 and 30 seconds.
    Play(20);
    EXPECT_EQ(Playing("music_lomaIntro"), 1);
    Play(10);
    EXPECT_EQ(Playing("music_intro"), 1);

    // Although forced, the song doesn't start a second time and the intro stays. Reset begins a
    // new game and allows it again.
    MusicManager::PlayMusic("music_lomaIntro", true); // only once in a game
    EXPECT_EQ(Playing("music_intro"), 1);
    MusicManager::Reset();
    MusicManager::PlayMusic("music_lomaIntro", true);
    // Skipping doesn't wait for the song's end but goes on to its successor at once.
    MusicManager::DidSkipCutscene();
    EXPECT_EQ(Playing("music_intro"), 1);

    MusicManager::PlayMusic("music_ending1Brimhollow", true);
    Play(27);
    EXPECT_EQ(Playing("music_ending2Quillmere"), 1);
    // The two ending songs take turns: the second leads back to the first.
    Play(26);
    EXPECT_EQ(Playing("music_ending1Brimhollow"), 1);
}

TEST_F(MusicManagerTest, StreamsHearOnlyWhatTheyMay)
{
    SettingsManager::Initialise();
    SettingsManager::useStreamerMode = true;
    MusicManager::PlayMusic("music_lomaIntro");
    // In this mode the song asked for is exchanged for another piece, so the event differs from
    // the request.
    EXPECT_EQ(MusicManager::CurrentEvent(), "event:/Music/Bonfire");
}

TEST_F(MusicManagerTest, ComesBackWithTheSavedGame)
{
    MusicManager::PlayAndSetParameter("music_bonfire", "Area", 3);
    Json record = Json::Object();
    MusicManager::Save(record);
    EXPECT_EQ(
        record.ToText(0),
        R"({"currentEvent":"event:/Music/Bonfire","currentParameterName":"Area","currentParameterValue":3})");

    MusicManager::PlayMusic("music_mainMenu", true);
    // A piece played without a parameter puts the former one back to 0.
    EXPECT_EQ(Audio::Parameter(SoundParameter::IdOf("Area")), 0);
    Json menu = Json::Object();
    MusicManager::Save(menu);
    // The main menu isn't worth coming back to, so nothing is written and the record stays empty.
    EXPECT_EQ(menu.size(), 0u);

    MusicManager::Reset();
    MusicManager::Load(record);
    // Loading alone changes nothing that is heard; the saved piece starts only when the level is
    // ready.
    EXPECT_EQ(Playing("music_mainMenu"), 1);
    Messenger::Dispatch(NLevelReady{});
    EXPECT_EQ(Playing("music_bonfire"), 1);
    EXPECT_EQ(Audio::Parameter(SoundParameter::IdOf("Area")), 3);

    // A save from before the parameter was set plays without it.
    MusicManager::Reset();
    // The record is empty. Bonfire is still playing from before the Reset and goes on, but its
    // Area of 3 must be gone.
    MusicManager::Load(menu);
    Messenger::Dispatch(NLevelReady{});
    EXPECT_EQ(Playing("music_bonfire"), 1);
    EXPECT_EQ(Audio::Parameter(SoundParameter::IdOf("Area")), 0);
}

TEST_F(MusicManagerTest, EmittersHandMusicOver)
{
    auto& emitter = SceneObject::Create("Radio").Add<SoundEventEmitter>();
    emitter.audioName = "music_bonfire";
    AudioUtils::PlaySound(&emitter);
    EXPECT_EQ(Playing("music_bonfire"), 1);
    emitter.Stop();
    // The music belongs to the manager from then on, so neither stopping nor destroying the
    // emitter ends it.
    Destroy(&emitter);
    Frames(2);
    EXPECT_EQ(Playing("music_bonfire"), 1);

    EXPECT_TRUE(MusicManager::IsMusicEvent("event:/Music/Theatre/Theater"));
    // Neither the folder nor a name beginning with music makes something music for the manager,
    // and empty or very short names must simply give false.
    for (const char* other :
         {"event:/Music/Theatre/Tuba", "music_instruments_drum_drumHit", "uI_menus_back", "", "x"})
        EXPECT_FALSE(MusicManager::IsMusicEvent(other)) << other;
}
