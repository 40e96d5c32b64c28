/*
 * Sends tune messages to an authored set of sound emitters and counts which sounds are playing.
 * The fixture wires the flute and drum emitters by path; messages then start, stop or pulse a
 * tune, and frames run before the sounds are counted. The other tests check the inspiration
 * parameter and the lookups from character and mood ids to audio values.
 */
#include "audio/CharacterVoices.h"
#include "audio/SoundWorld.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/Authored.h"
#include "engine/audio/SoundBank.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "tunes/Tune.h"

class InstrumentSoundsTest : public SoundWorld {
protected:
    InstrumentSoundsTest()
    {
        ItemIdTransitionHelper::Initialize();
        Make(R"({"name": "Instruments", "components": {"PlayingTuneAudioHookup": {
                "fluteEmitters": {"playingEmitter": "Instruments/Flute", "loudEndingEmitter": "Instruments/Ending"},
                "drumEmitters": {"playingEmitter": "Instruments/Drum"}}},
            "children": [
                {"name": "Flute", "components": {"SoundEventEmitter": {"audioName": "music_instruments_flute_flutePlay"}}},
                {"name": "Ending", "components": {"SoundEventEmitter": {"audioName": "music_instruments_flute_loudEnd"}}},
                {"name": "Drum", "components": {"SoundEventEmitter": {"audioName": "music_instruments_drum_drumPlay"}}}]})");
        Frames(2);
    }
};

TEST_F(InstrumentSoundsTest, TheHeldTuneSoundsOnceAndEndsLoudly)
{
    Messenger::Dispatch(NPlayerStartPlaying{.tune = Tune::Sleep});
    // A repeated start must not layer a second flute over the first: the count below stays 1.
    Messenger::Dispatch(NPlayerStartPlaying{.tune = Tune::Sleep});
    Frames(2);
    EXPECT_EQ(Playing("music_instruments_flute_flutePlay"), 1);
    Messenger::Dispatch(NPlayerStopPlaying{.tune = Tune::Sleep, .loudEnding = true});
    Frames(2);
    EXPECT_EQ(Playing("music_instruments_flute_flutePlay"), 0);
    EXPECT_EQ(Playing("music_instruments_flute_loudEnd"), 1);
    Messenger::Dispatch(NPlayerStopPlaying{.tune = Tune::Lure, .loudEnding = true}); // has no sounds here

    // Pulses add up where starts do not: three sent with no frame between them give three drum
    // sounds.
    for (int i = 0; i < 3; ++i)
        Messenger::Dispatch(NPlayerPlayPulse{.tune = Tune::Scare});
    Frames();
    EXPECT_EQ(Playing("music_instruments_drum_drumPlay"), 3);
}

TEST_F(InstrumentSoundsTest, InspirationIsHeard)
{
    InventorySaveDataManager::AddItem(ItemIdTransitionHelper::Inspiration(), 1000);
    // Read with no frame in between, so the new amount has to reach the parameter at once.
    EXPECT_GT(Audio::Parameter(SoundParameter::IdOf("InstrumentSkillLevel")), 1);
}

TEST_F(InstrumentSoundsTest, CharactersHaveTheirVoices)
{
    EXPECT_EQ(int(GetAudioCharacterIdValue(CharacterIds(16))), 13);
    EXPECT_EQ(int(GetAudioCharacterIdValue(CharacterIds(130))), 0);
    EXPECT_EQ(int(GetAudioCharacterTuneValue(CharacterIds(394))), 1);
    EXPECT_EQ(int(GetAudioMoodValue(CharacterMoodsUi(6))), 0);
    // Mood 13 keeps its number while 6 and 14 give 0, so the mapping is not a plain cast.
    EXPECT_EQ(int(GetAudioMoodValue(CharacterMoodsUi(13))), 13);
    EXPECT_EQ(int(GetAudioMoodValue(CharacterMoodsUi(14))), 0);
}
