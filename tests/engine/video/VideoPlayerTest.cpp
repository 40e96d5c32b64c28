/*
 * Plays a film whose pictures and sound both tell their own time, and compares that with the
 * player's clock. Open loads a clip, makes a texture of its size and hands both to the player,
 * which gets plain pointers while the fixture owns them. SeenTime reads the time back from the
 * texture, HeardTime from the loudness. Further tests play damaged files and no film at all.
 */
#include "engine/audio/Audio.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Texture.h"
#include "engine/run/Stopwatch.h"
#include "engine/run/Time.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPlayer.h"
#include "engine/World.h"

#include <cmath>

/// Counting.webm: four seconds of 30 pictures each. Eight squares show a picture's number, the lowest bit at the left;
/// and the samples fall evenly from 0.7 to nothing.
struct VideoPlayerTest : World {
    static constexpr double length = 4;
    const Files::Path file = "tests/engine/video/Counting.webm";

    std::unique_ptr<VideoClip> clip;
    std::unique_ptr<Texture> screen;
    VideoPlayer& player = SceneObject::Create("Film").Add<VideoPlayer>();

    VideoPlayerTest() { Stopwatch::SetVirtual(0.001f); }

    bool Open(const Files::Path& path)
    {
        std::string problem;
        clip = VideoClip::Open(path, problem);
        // There is either a clip or a reason why not, never both or neither.
        EXPECT_EQ(bool(clip), problem.empty());
        if (!clip)
            return false;
        screen = std::make_unique<Texture>(clip->width(), clip->height());
        player.SetClip(clip.get());
        player.SetTargetTexture(screen.get());
        return true;
    }

    /// When the picture that is seen has its time.
    double SeenTime() const
    {
        int frame = 0;
        // Each square is 8 pixels wide and is read at its middle. Picture 45 lights squares 0, 2,
        // 3 and 5 (1 + 4 + 8 + 32), which means 1.5 seconds.
        for (int bit = 0; bit < 8; ++bit)
            frame |= (screen->Pixel(bit * 8 + 4, 4).r > 0.5f) << bit;
        return frame / 30.0;
    }

    /// When the loudest of what was heard in the last frame has its time, which is the frame's beginning.
    static double HeardTime() { return (1 - Audio::peak().x / 0.7) * length; }
};

TEST_F(VideoPlayerTest, PictureAndSoundStayTogetherAtAnyFrameRate)
{
    // Slower than the film's 30 pictures a second, equal to it, and faster.
    for (int rate : {20, 30, 144}) {
        SCOPED_TRACE(rate);
        ASSERT_TRUE(Open(file));
        player.SetLoops(true);
        int ends = 0;
        // The player is the same in each round, and the listener of the round before refers to a
        // counter that is gone.
        player.onEnd.Clear();
        player.onEnd.Add(&player, [&](VideoPlayer&) { ++ends; });

        auto play = [&](double seconds, double from) {
            double begun = Time::now();
            PlayFrame(1.f / rate); // the new place is heard after a few milliseconds
            while (Time::now() - begun < seconds) {
                PlayFrame(1.f / rate);
                // The film loops, so the expected time wraps: from 3, after 1.5 seconds, it is
                // 0.5.
                double expected = std::fmod(from + Time::now() - begun, length);
                ASSERT_NEAR(player.time(), expected, 1e-3);
                // A picture stays for a thirtieth of a second, so the one seen may be that much
                // behind.
                ASSERT_NEAR(SeenTime(), expected, 1 / 30. + 1e-3);
                // Near the seam of the loop the sound is not compared.
                if (expected > 0.1 && expected < 3.8) {
                    ASSERT_NEAR(HeardTime(), expected, 0.02);
                }
            }
        };
        player.Play();
        play(1, 0);
        player.Pause();
        double stoodAt = player.time();
        PlayFrame(0.5f);
        PlayFrame(0.5f);
        // The peak is that of the second paused frame.
        EXPECT_EQ(Audio::peak().x, 0);
        player.Play();
        play(0.5, stoodAt);
        player.SetTime(3);
        play(2, 3);
        // Only the stretch from 3 passes the end, and a looping film tells of it too.
        EXPECT_EQ(ends, 1);
        player.SetTime(0.5);
        play(0.5, 0.5);
        player.Stop();
    }
}

TEST_F(VideoPlayerTest, ADamagedFilmTakesItsTimeOrIsNone)
{
    std::string whole = Files::Read(file).value();
    std::string scratched = whole;
    // The first 2000 bytes stay whole, so the file can still be opened as a film.
    for (size_t i = 2000; i < scratched.size(); i += 97)
        scratched[i] = char(scratched[i] ^ 0x5a);
    struct Case {
        const char* name;
        std::string content;
        bool isFilm;
    } cases[] = {
        {"nothing", "", false},
        {"a text", "No film at all", false},
        {"only its head", whole.substr(0, 300), false},
        {"its first half", whole.substr(0, whole.size() / 2), true},
        {"scratched", scratched, true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        ASSERT_TRUE(Files::Write(folder / "Film.webm", each.content));
        ASSERT_EQ(Open(folder / "Film.webm"), each.isFilm);
        if (!each.isFilm)
            continue;
        player.Play();
        Play(2);
        // The clock must go on at its usual pace, even where pictures can't be read.
        EXPECT_NEAR(player.time(), 2, 0.03);
        player.SetTime(3.5);
        Play(0.6f);
        EXPECT_FALSE(player.isPlaying());
        // From 3.5 another 0.6 passes the end at 4, even for the file that holds only its first
        // half.
        EXPECT_EQ(player.frame(), player.frameCount() - 1);
        // Takes the clip from the player before the next Open replaces and destroys it.
        player.SetClip(nullptr);
    }
}

TEST_F(VideoPlayerTest, WithoutAFilmItHasEnded)
{
    player.Prepare();
    player.Play();
    Play(0.1f);
    EXPECT_FALSE(player.isPlaying());
    EXPECT_GT(player.frame(), player.frameCount() - 3);
}
