/*
 * Plays sound, music and parameter clips from a Director's tracks and checks what can still be
 * heard when the play head leaves a clip, jumps, pauses or stops, or when the director's object is
 * destroyed. Begin builds and starts a director from JSON, Play moves time on, and Playing counts
 * the running instances of a key. Times add up from Begin or from the last SetTime, so the
 * durations in a test have to be read in order.
 */
#include "audio/MusicManager.h"
#include "audio/SoundWorld.h"
#include "engine/Authored.h"
#include "engine/audio/SoundBank.h"
#include "engine/sequence/Director.h"

class SequenceSoundTracksTest : public SoundWorld {
protected:
    Director& Begin(const std::string& clips, const char* track = "SoundEventTrack")
    {
        // The track name and its clips are spliced into the JSON. With playOnAwake off, it is the
        // explicit Play below that starts the director.
        auto& director = *Make((std::string(R"({"components": {"Director": {"playOnAwake": false}, ")") +
                                track + "\": {\"clips\": [" + clips + "]}}}")
                                   .c_str())
                              .Get<Director>();
        director.Play();
        return director;
    }
};

TEST_F(SequenceSoundTracksTest, ASoundLastsAsLongAsThePlayHeadIsInItsClip)
{
    struct {
        const char* more;
        // Expected creek counts at five moments: inside the clip, after its end, during a pause,
        // after resuming and after the director has ended.
        int inside, behind, paused, resumed, atEnd;
    } const cases[] = {
        {"", 1, 0, 0, 0, 0},
        {R"(, "stopType": "None")", 1, 1, 0, 0, 0},
        {R"(, "triggerOnceOnly": false)", 1, 0, 0, 1, 0},
        {R"(, "triggerOnceOnly": false, "stopType": "None", "playWhilePaused": true)", 1, 1, 1, 1, 1},
    };
    for (const auto& [more, inside, behind, paused, resumed, atEnd] : cases) {
        SCOPED_TRACE(more);
        // The clip without length at 3 keeps the director running beyond the creek's end at 1.5,
        // so it is still under way when "behind" is read at 0.4 + 0.4 + 1 = 1.8 s.
        Director& director =
            Begin(std::string(R"({"eventName": "amb_water_creek", "start": 0.5, "end": 1.5)") + more +
                  R"(}, {"eventName": "uI_menus_back", "start": 3, "end": 3})");
        auto creeks = [] { return Playing("amb_water_creek"); };
        Play(0.4f);
        EXPECT_EQ(creeks(), 0);
        Play(0.4f);
        EXPECT_EQ(creeks(), inside);
        Play(1);
        EXPECT_EQ(creeks(), behind);
        // This leads back into the clip from 0.5 to 1.5. The creek sounds a second time only in
        // the rows that turn triggerOnceOnly off.
        director.SetTime(1); // a loop
        Play(0.1f);
        director.Pause();
        EXPECT_EQ(creeks(), paused);
        director.Resume();
        Play(0.1f);
        EXPECT_EQ(creeks(), resumed);
        Play(3);
        EXPECT_FALSE(director.isPlaying());
        EXPECT_EQ(creeks(), atEnd);
        // In the last row the creek still plays after the director's end, so the loss of the
        // object has to end it.
        DestroyNow(&director.object());
        Play(3);
        EXPECT_EQ(creeks(), 0);
    }
}

TEST_F(SequenceSoundTracksTest, SkippingEndsWhatWouldHaveGoneOn)
{
    static const char* const clip =
        R"({"eventName": "amb_water_creek", "start": 0, "end": 9, "playWhilePaused": true})";
    for (bool fromPause : {false, true}) {
        Director& director = Begin(clip);
        // Both 1 and 8.5 lie before the clip's end at 9, so it is Stop that must silence the
        // creek, also when the director is paused already.
        Play(fromPause ? 8.5f : 1);
        EXPECT_EQ(Playing("amb_water_creek"), 1);
        if (fromPause)
            director.Pause();
        EXPECT_EQ(Playing("amb_water_creek"), 1);
        director.Stop();
        EXPECT_EQ(Playing("amb_water_creek"), 0);
    }
}

TEST_F(SequenceSoundTracksTest, OnlyItsOwnMusicEndsWithIt)
{
    static const char* const clip = R"({"eventName": "music_bonfire", "start": 1, "end": 2})";
    MusicManager::PlayMusic("music_intro", true);
    // The play head hasn't reached the clip at 1, so this director has started no music and must
    // leave the intro alone.
    DestroyNow(&Begin(clip).object()); // before it came to that
    EXPECT_EQ(Playing("music_intro"), 1);

    Director& whole = Begin(clip);
    Play(3); // the music stays when the play head leaves it
    EXPECT_EQ(Playing("music_bonfire"), 1);
    DestroyNow(&whole.object());
    EXPECT_EQ(Playing("music_bonfire"), 0);

    Director& overtaken = Begin(clip);
    Play(3);
    // The intro replaces the bonfire music that the director started, so destroying the director
    // must not end the newer piece.
    MusicManager::PlayMusic("music_intro", true);
    DestroyNow(&overtaken.object());
    EXPECT_EQ(Playing("music_intro"), 1);
}

TEST_F(SequenceSoundTracksTest, AParameterIsSetWhenThePlayHeadHasComeToItOnce)
{
    auto area = [] { return Audio::Parameter(SoundParameter::IdOf("Area")); };
    Director& director = Begin(
        R"({"parameterName": "Area", "value": 2, "start": 1, "end": 1.1}, {"parameterName": "SkarrowProgress", "start": 4, "end": 4})",
        "SoundGlobalParamTrack");
    Play(0.9f);
    EXPECT_EQ(area(), 0);
    // The jump from 0.9 to 3 leaves no frame inside the clip from 1 to 1.1, yet its value 2 has to
    // be applied.
    director.SetTime(3); // over it
    Play(0.1f);
    EXPECT_EQ(area(), 2);
    // A different value set from outside shows whether the clip acts again: after a second pass
    // over 1 to 1.1 it is still 1, not 2.
    SoundHandler::SetSoundParamGlobal("Area", 1);
    director.SetTime(1);
    Play(0.5f);
    EXPECT_EQ(area(), 1);
}
