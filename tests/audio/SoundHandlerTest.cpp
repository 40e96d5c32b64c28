#include "audio/SoundWorld.h"
#include "engine/assets/Assets.h"
#include "engine/audio/SoundBank.h"
#include "engine/run/Log.h"

#include <set>

class SoundHandlerTest : public SoundWorld {};

/// The key that belongs to a path.
static std::string KeyMadeFrom(std::string path)
{
    size_t scheme = path.find(":/");
    std::string key = path.starts_with("snapshot") ? "snapshot_" : "";
    bool isFirst = true, isJoint = false;
    for (char c : path.substr(scheme + 2)) {
        if (c == '/' || c == ' ') {
            key += '_';
            isFirst = c == '/';
        } else if (c == '-' || c == '_') {
            isJoint = true;
        } else {
            key += char(isJoint ? toupper(c) : isFirst ? tolower(c) : c);
            isFirst = isJoint = false;
        }
    }
    return key;
}

TEST_F(SoundHandlerTest, KnowsEverySoundByTheKeyThatItsPathGives)
{
    EXPECT_EQ(AllSounds::allSounds().size(), 844u);
    for (const auto& [key, path] : AllSounds::allSounds())
        EXPECT_EQ(key, KeyMadeFrom(std::string(path)));

    EXPECT_EQ(SoundHandler::GetAudioPathFromName("nPC_parkGuard_guardAlerted_2"),
              "event:/NPC/ParkGuard/Guard-Alerted 2");
    EXPECT_EQ(SoundHandler::GetAudioPathFromName(SoundNamesSnapshot(0)), "snapshot:/AmbDuck");
    EXPECT_EQ(int(SoundNamesPlayer::player_footSteps), 4);
    EXPECT_EQ(SoundHandler::GetAudioPathFromName("Music_intro"), "");
}

TEST_F(SoundHandlerTest, TheContentHasNoProblemAndNoSoundWithoutAKey)
{
    std::set<std::string_view> paths;
    for (const auto& [key, path] : AllSounds::allSounds())
        paths.insert(path);
    for (const std::string& file : Assets::WithEnding(".sounds.json"))
        for (const SoundEvent& event : Assets::Load<SoundBank>(file)->events)
            EXPECT_TRUE(paths.count(event.path)) << event.path;
    EXPECT_TRUE(Audio::Find("event:/Music/MainMenu"));
    EXPECT_EQ(Log::contentProblems(), 0);
}

TEST_F(SoundHandlerTest, TellsWhatCanBeTurnedInASound)
{
    const std::vector<SoundParameter>& step = SoundHandler::GetSoundParametersByName("player_footSteps");
    ASSERT_EQ(step.size(), 1u);
    EXPECT_EQ(step[0].name, "StepSurface");
    EXPECT_EQ(step[0].maximum, 17);
    EXPECT_TRUE(SoundHandler::GetSoundParametersByName("no_such_key").empty());
    EXPECT_EQ(SoundHandler::GetGlobalSoundParamValues("InstrumentSkillLevel")->maximum, 10);
    EXPECT_FALSE(SoundHandler::GetGlobalSoundParamValues("StepSurface"));
}

TEST_F(SoundHandlerTest, PlaysByKeyAndByPath)
{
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

    SoundHandler::StopAllSoundsFade(2);
    Play(1.9f);
    EXPECT_TRUE(music.isPlaying());
    Play(0.2f);
    EXPECT_FALSE(music.isPlaying());
    EXPECT_FLOAT_EQ(SoundHandler::volumeGlobal, 0.8f);
}
