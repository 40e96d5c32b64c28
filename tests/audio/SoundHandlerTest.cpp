/*
 * Checks how the game finds its sounds by key and path, and how it plays, fades, pauses and stops
 * them. Lookups go from a key to a path and from there to the event in a sound bank, so the first
 * tests settle the keys and the banks on which the playing tests rest. One test works on a small
 * bank of its own to provoke the messages for bad content. The last one follows the global volume
 * through fades, where each step builds on the one before.
 */
#include "audio/SoundNames.h"
#include "audio/SoundWorld.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/audio/SoundBank.h"
#include "engine/run/Log.h"

class SoundHandlerTest : public SoundWorld {};

TEST_F(SoundHandlerTest, KnowsEverySoundByTheKeyThatItsPathGives)
{
    // Slashes and spaces become underscores, each part between slashes starts with a small letter,
    // and hyphens and underscores vanish and raise a letter that follows. So
    // "NPC/ParkGuard/Guard-Alerted 2" gives nPC_parkGuard_guardAlerted_2. Snapshots get
    // "snapshot_" in front.
    static constexpr const char* rows[][2] = {
        {"amb_beach2D", "event:/Amb/Beach-2D"},
        {"amb_natureWoods", "event:/Amb/natureWoods"},
        {"cutScenes_introOld_dunmarrowParameter1", "event:/Cut-Scenes/Intro-old/Dunmarrow-Parameter-1"},
        {"environment1_env1Ambience", "event:/Environment-1/Env-1_Ambience"},
        {"interactables_breakableLog_break_jump_on", "event:/Interactables/BreakableLog/Break jump on"},
        {"nPC_parkGuard_guardAlerted_2", "event:/NPC/ParkGuard/Guard-Alerted 2"},
        {"snapshot_reverb_revCave", "snapshot:/Reverb/Rev-Cave"},
    };
    for (const auto& [key, path] : rows)
        EXPECT_EQ(SoundHandler::GetAudioPathFromName(key), path);
    // Keys depend on upper and lower case, and an unknown one gives an empty path.
    EXPECT_EQ(SoundHandler::GetAudioPathFromName("Music_intro"), "");
    // This is a lower limit, so that new sounds can be added without touching the test.
    EXPECT_GE(AllSounds::allSounds().size(), 844u);

    // The numbers of the enums are fixed here too: a name inserted before one of these would shift
    // it and fail the test.
    EXPECT_EQ(SoundHandler::GetAudioPathFromName(SoundNamesSnapshot(0)), "snapshot:/AmbDuck");
    EXPECT_EQ(int(SoundNamesPlayer::player_footSteps), 4);
}

TEST_F(SoundHandlerTest, TheSoundBanksHaveNoProblem)
{
    EXPECT_TRUE(Audio::Find("event:/Music/MainMenu"));
    AllSounds::allSounds();
    EXPECT_EQ(Log::contentProblems(), 0);
}

// Derives from World and not from SoundWorld, whose constructor brings in the game's content, so
// that the bank below stands alone.
struct NewSoundTest : World {};

TEST_F(NewSoundTest, ASoundBankIsAllThatItNeeds)
{
    Author(
        {{"sounds/Mill.sounds.json", R"({"type": "SoundBank", "events": [
        {"path": "event:/Mill/Old-Wheel"}, {"path": "event:/Mill/Old_Wheel"}, {"path": "Mill/New"}]})"},
         {"Mill.template.json", R"({"components": {"SoundEventEmitter": {"audioName": "mill_oldWhel"}}})"}});
    // The capture starts after Author and still sees the bank's problems, because they are
    // reported with the lookup below.
    Log::Capture log;
    EXPECT_EQ(SoundHandler::GetAudioPathFromName("mill_oldWheel"), "event:/Mill/Old-Wheel");
    EXPECT_TRUE(log.Has("\"event:/Mill/Old_Wheel\" has the same key as \"event:/Mill/Old-Wheel\""));
    EXPECT_TRUE(log.Has("\"Mill/New\" needs \"event:/\""));

    CheckFile("Mill.template.json");
    EXPECT_TRUE(log.Has("there is no sound \"mill_oldWhel\"; do you mean \"mill_oldWheel\"?"));
}

TEST_F(SoundHandlerTest, TellsWhatCanBeTurnedInASound)
{
    const std::vector<SoundParameter>& step = SoundHandler::GetSoundParametersByName("player_footSteps");
    // An ASSERT, because step[0] must not be read from an empty vector.
    ASSERT_EQ(step.size(), 1u);
    EXPECT_EQ(step[0].name, "StepSurface");
    EXPECT_EQ(step[0].maximum, 17);
    EXPECT_TRUE(SoundHandler::GetSoundParametersByName("no_such_key").empty());
    EXPECT_EQ(SoundHandler::GetGlobalSoundParamValues("InstrumentSkillLevel")->maximum, 10);
    // StepSurface belongs to the footstep event, so a search among the global parameters finds
    // nothing.
    EXPECT_FALSE(SoundHandler::GetGlobalSoundParamValues("StepSurface"));
}

TEST_F(SoundHandlerTest, PlaysByKeyAndByPath)
{
    // A path without "event:", a full path and an enum name all lead to the same event, hence
    // three instances.
    SoundHandler::PlaySound("/UI/Menus/Back");
    SoundHandler::PlaySoundOneShotDirect("event:/UI/Menus/Back");
    SoundHandler::PlaySoundOneShot(SoundNamesUI::uI_menus_back);
    EXPECT_EQ(Playing("uI_menus_back"), 3);

    Sound step = SoundHandler::SetSoundParamAndPlay(SoundNamesPlayer::player_footSteps, {{"StepSurface", 3}});
    EXPECT_TRUE(step.isPlaying());
    EXPECT_FALSE(SoundHandler::SetSoundParamAndPlay("no_such_key", {}).isValid());
    Play(2);
    EXPECT_FALSE(step.isValid());
}

TEST_F(SoundHandlerTest, FadesPausesAndStopsEverything)
{
    SoundHandler::volumeGlobal = 0.8f;
    Sound music = SoundHandler::PlaySound("/Music/MainMenu");
    // The fade takes one second: at 0.5 s something is still heard, at 1.1 s nothing is.
    // volumeGlobal then holds the 0.2 that was passed in, not 0, so the silence comes from the
    // pause.
    SoundHandler::PauseAllSounds(true, true, 1, 0.2f);
    Play(0.5f);
    EXPECT_GT(Audio::peak().x, 0);
    Play(0.6f);
    EXPECT_EQ(Audio::peak().x, 0);
    EXPECT_FLOAT_EQ(SoundHandler::volumeGlobal, 0.2f);

    SoundHandler::PauseAllSounds(false, true, 1, 0.8f);
    Play(1.1f);
    EXPECT_GT(Audio::peak().x, 0);
    EXPECT_FLOAT_EQ(SoundHandler::volumeGlobal, 0.8f);

    // The sound lives through the fade, still playing at 1.9 s of 2 and gone at 2.1 s. The fade
    // leaves volumeGlobal as it was.
    SoundHandler::StopAllSoundsFade(2);
    Play(1.9f);
    EXPECT_TRUE(music.isPlaying());
    Play(0.2f);
    EXPECT_FALSE(music.isPlaying());
    EXPECT_FLOAT_EQ(SoundHandler::volumeGlobal, 0.8f);
}
