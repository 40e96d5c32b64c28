/*
 * Plays events of a small sound bank in virtual time and judges them by their state, the clock and
 * the peak of what was mixed. The fixture writes the bank and puts a real recording beside it; the
 * tests start events, let frames pass and then look. A started sound is heard only once frames
 * have run, so each measurement also moves time on. The last test opens a device, after which real
 * time drives the clock instead of the frames.
 */
#include "engine/World.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundBank.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"

#include <gmock/gmock.h>
#include <thread>

using testing::HasSubstr;

class SoundTest : public World {
protected:
    SoundTest()
    {
        // Each event stands for one feature, and the tests rely on the numbers here, such as
        // fadeOut, maxDistance and the values that choose a layer. Area belongs to the bank as a
        // whole, Surface and Force to their own events.
        Author({{"Test.sounds.json", R"({
            "type": "SoundBank",
            "parameters": [{"name": "Area", "maximum": 5}],
            "events": [
                {"path": "event:/Note", "files": ["harmonica.ogg"], "channel": "vca:/Music"},
                {"path": "event:/Hum", "files": ["harmonica.ogg"], "loop": true, "fadeOut": 0.5},
                {"path": "event:/Far", "files": ["harmonica.ogg"], "loop": true, "is3D": true, "maxDistance": 11},
                {"path": "event:/Step", "parameters": [{"name": "Surface", "maximum": 9}], "layers": [
                    {"files": ["harmonica.ogg"], "parameter": "Surface", "values": [2, 4]}]},
                {"path": "event:/Wind", "loop": true,
                    "parameters": [{"name": "Force", "maximum": 9, "seekSpeed": 1}], "layers": [
                    {"files": ["harmonica.ogg"], "parameter": "Force", "values": [9]}]},
                {"path": "event:/Band", "loop": true, "layers": [
                    {"files": ["harmonica.ogg"], "parameter": "Area", "values": [3]}]},
                {"path": "event:/Rest", "length": 1},
                {"path": "event:/Broken", "files": ["broken.ogg"]},
                {"path": "snapshot:/Quiet", "presets": [{"channel": "vca:/Music", "volume": 0.1}], "fadeOut": 0.2}
            ]})"},
                {"broken.ogg", "OggS, but cut short"}});
        // Copied under the name the bank uses. The copy throws if the target exists, so the
        // content folder must not hold it yet.
        std::filesystem::copy(CONTENT_DIR "/sounds/instruments/harmonica-end.ogg",
                              Files::content() / "harmonica.ogg");
    }

    /// The loudest sample within the next half second.
    static float Loudness()
    {
        // 25 frames of 0.02 seconds. A state checked after this call is therefore that of half a
        // second later.
        float loudest = 0;
        for (int i = 0; i < 25; ++i) {
            Frames();
            loudest = std::max({loudest, Audio::peak().x, Audio::peak().y});
        }
        return loudest;
    }

    static Sound Started(const char* path)
    {
        Sound sound = Sound::Create(path);
        sound.Start();
        return sound;
    }
};

TEST_F(SoundTest, TheClockFollowsVirtualTimeExactly)
{
    Time::SetScale(0);
    for (int frame = 1; frame <= 50; ++frame) {
        Frames();
        // 960 samples are 0.02 seconds at 48000 a second; a time scale of 0 does not hold the
        // clock up.
        ASSERT_EQ(Audio::clock(), frame * 960);
    }
    Audio::PauseAll(true);
    for (int frame = 0; frame < 60; ++frame)
        PlayFrame(1 / 60.0f);
    PlayFrame(2.5f);
    // 50 frames of 0.02 make 1 second, 60 of 1/60 another, and 2.5 come on top, all counted
    // although paused.
    EXPECT_EQ(Audio::clock(), int64_t(4.5 * Audio::sampleRate()));
}

TEST_F(SoundTest, PlaysFromTheCallOfStartToItsEndAndIsThenFreed)
{
    Sound kept = Started("event:/Note"), released = Started("event:/Note");
    // Releasing does not cut the sound off: it plays to its end and only then becomes invalid,
    // while the kept one stays valid and can start again.
    released.Release();
    EXPECT_EQ(kept.state(), Sound::State::Starting);
    EXPECT_GT(Loudness(), 0.2f);
    EXPECT_EQ(kept.state(), Sound::State::Playing);
    EXPECT_EQ(Audio::InstancesOf(*kept.event()).size(), 2u);

    Play(2);
    EXPECT_FALSE(kept.isPlaying());
    EXPECT_TRUE(kept.isValid());
    EXPECT_FALSE(released.isValid());
    EXPECT_EQ(Loudness(), 0);

    kept.Start();
    EXPECT_GT(Loudness(), 0.2f);
}

TEST_F(SoundTest, EventsWithoutFilesLastTheirLength)
{
    Sound rest = Started("event:/Rest");
    // 0.9 is just short of the event's length of 1, and 1.1 just past it.
    Play(0.9f);
    EXPECT_TRUE(rest.isPlaying());
    Play(0.2f);
    EXPECT_FALSE(rest.isPlaying());
}

TEST_F(SoundTest, LoopsPlayUntilTheyAreStopped)
{
    Sound faded = Started("event:/Hum"), cut = Started("event:/Hum");
    Play(20);
    EXPECT_GT(Loudness(), 0.2f);

    // Without a fade the state changes within the call, with no frame in between. The other fades
    // for 0.5 seconds, so it is still stopping after 0.4 and done by 0.6.
    cut.Stop(false);
    EXPECT_EQ(cut.state(), Sound::State::Stopped);
    faded.Stop();
    Play(0.4f);
    EXPECT_EQ(faded.state(), Sound::State::Stopping);
    Play(0.2f);
    EXPECT_EQ(faded.state(), Sound::State::Stopped);
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(SoundTest, WhatIsNotThereIsSilent)
{
    // A path the bank does not know and a sound never created both have to take every call without
    // effect.
    Sound unknown = Started("event:/Nowhere"), none;
    for (Sound sound : {unknown, none}) {
        sound.SetPosition({1, 2, 3});
        sound.SetParameter(1, 1);
        sound.Stop();
        sound.Release();
        EXPECT_FALSE(sound.isValid() || sound.isPlaying() || sound.event());
    }
    Sound::PlayOnce("event:/Nowhere");

    // Has to exist before the start, so that the message about the file falls into it.
    Log::Capture log;
    Sound broken = Started("event:/Broken");
    Frames();
    EXPECT_FALSE(broken.isPlaying());
    EXPECT_THAT(log.text, HasSubstr("broken.ogg"));
}

TEST_F(SoundTest, ParametersChooseWhatIsHeard)
{
    Sound step = Sound::Create("event:/Step");
    step.Start();
    // Surface has not been set and lies outside 2 to 4, so no layer is chosen. The 4 below shows
    // that the upper bound still belongs to the range.
    EXPECT_EQ(Loudness(), 0);
    step.SetParameter(SoundParameter::IdOf("Surface"), 4);
    step.Start();
    EXPECT_GT(Loudness(), 0.2f);

    for (bool ignoreSeekSpeed : {false, true}) {
        Audio::StopAll();
        Frames();
        // At a seek speed of 1, Force does not get to 9 within the half second of listening;
        // ignoring the speed, it is there at once.
        Started("event:/Wind").SetParameter(SoundParameter::IdOf("Force"), 9, ignoreSeekSpeed);
        EXPECT_EQ(Loudness() > 0.1f, ignoreSeekSpeed);
    }

    Audio::StopAll();
    Frames();
    // The returned handle is dropped here, yet the loop plays on and answers when Area changes.
    Started("event:/Band");
    EXPECT_EQ(Loudness(), 0);
    Audio::SetParameter(SoundParameter::IdOf("Area"), 3);
    Frames();
    EXPECT_GT(Loudness(), 0.2f);
}

TEST_F(SoundTest, ChannelsTheBusAndSnapshotsSetTheVolume)
{
    auto loudness = [] {
        Sound note = Started("event:/Note");
        float loudness = Loudness();
        // Cut off and given a frame to fall silent, so that the next measurement hears only its
        // own note.
        note.Stop(false);
        Frames();
        return loudness;
    };
    float full = loudness();
    Audio::SetVolume("vca:/Music", 0.5f);
    Audio::SetVolume("vca:/UI", 0);
    EXPECT_NEAR(loudness(), full * 0.5f, 0.001f);
    // Volumes multiply: 0.5 of the channel times 0.5 of the bus is 0.25, and the snapshot's 0.1
    // makes it 0.025.
    Audio::SetVolume("bus:/", 0.5f);
    EXPECT_NEAR(loudness(), full * 0.25f, 0.001f);

    Sound quiet = Started("snapshot:/Quiet");
    EXPECT_NEAR(loudness(), full * 0.025f, 0.001f);
    quiet.Stop();
    // Outlasts the snapshot's fade of 0.2 seconds, after which its volume no longer counts.
    Play(0.3f);
    EXPECT_NEAR(loudness(), full * 0.25f, 0.001f);
}

TEST_F(SoundTest, SoundsInTheWorldComeFromTheirPlace)
{
    SceneObject& bee = SceneObject::Create("Bee");
    bee.transform().SetPosition({0, 0, 6});
    Sound buzz = Sound::Create("event:/Far");
    buzz.Follow(&bee);
    buzz.Start();
    Frames(10);
    Vector2 ahead = Audio::peak();
    EXPECT_FLOAT_EQ(ahead.x, ahead.y);
    EXPECT_GT(ahead.x, 0);

    SceneObject::Create("Camera").Add<Camera>().transform().SetEuler({0, 90, 0}); // now it is on the left
    Frames(10);
    EXPECT_GT(Audio::peak().x, 2 * Audio::peak().y);

    // Beyond the event's maxDistance of 11. Passing -1 keeps the event's own value, so only the 30
    // further down makes the bee audible at 12.
    bee.transform().SetPosition({0, 0, 12});
    Frames(2);
    EXPECT_EQ(Loudness(), 0);
    buzz.SetDistances(-1, -1); // the event's own
    EXPECT_EQ(Loudness(), 0);
    buzz.SetDistances(-1, 30);
    EXPECT_GT(Loudness(), 0);

    Destroy(&bee);
    Frames(2);
    // Losing the object it follows does not end a sound.
    EXPECT_TRUE(buzz.isPlaying());
}

TEST_F(SoundTest, ASoundDeviceDrivesTheClock)
{
    setenv("ALSOFT_DRIVERS", "null", 1); // keeps time like a real one
    ASSERT_TRUE(Audio::OpenDevice());
    Sound note = Started("event:/Note");
    // 100 virtual seconds would end the note if frames still moved the clock.
    PlayFrame(100);
    EXPECT_TRUE(note.isPlaying());
    int64_t before = Audio::clock();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    Frames();
    // 300 milliseconds are 14400 samples; asking for 4800 leaves room for a late device. The upper
    // bound of 20 seconds stays far below the 100 just played.
    EXPECT_GT(Audio::clock(), before + 4800);
    EXPECT_LT(Audio::clock(), Audio::sampleRate() * 20);
    EXPECT_GT(Audio::peak().x, 0.2f);
}
