/*
 * Plays small authored timelines through a Director and checks what is heard, in which order, and
 * what is shown. Clip events call Stage, the track reports its clips through Verses, and the
 * listeners set in Make report play, pause and stop. They share one string, heard, so a single
 * comparison covers the order among them. A test calls Make first, which fills director and track,
 * then plays time and compares.
 */
#include "engine/sequence/Director.h"

#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/sequence/SequenceTrack.h"

static std::string heard;

/// What signals call.
struct Stage : Component {
    void Say(std::string what) { heard += what + " "; }
    void Name(Ref<SceneObject> what) { heard += (what ? what->name() : "nobody") + " "; }
    void Halt() { Get<Director>()->Pause(); }
    void End() { Get<Director>()->Stop(); }
};
COMPONENT(Stage)
    .call("Say", &Stage::Say)
    .call("Name", &Stage::Name)
    .call("Halt", &Stage::Halt)
    .call("End", &Stage::End);

struct Verse : SequenceClip {
    std::string name;
    // A negative value means no jump.
    double jumpTo = -1; // when it is stopped
};
RECORD(Verse).base<SequenceClip>().field("name", &Verse::name).field("jumpTo", &Verse::jumpTo);

struct Verses : ClipTrack<Verse> {
    float sum = 0;
    void OnBuilt() override { heard += "built "; }
    void OnClipStarted(Verse& line) override { heard += "+" + line.name + " "; }
    void OnClipStopped(Verse& line) override
    {
        heard += "-" + line.name + " ";
        // The jump is taken out before SetTime, so it happens once. Otherwise a clip that jumps
        // back into itself would repeat for ever.
        if (line.jumpTo >= 0)
            director()->SetTime(std::exchange(line.jumpTo, -1));
    }
    void Mix(double) override
    {
        // Summed anew at each mix, so it holds the weights of the latest moment only.
        sum = 0;
        for (const Verse& line : clips)
            sum += line.weight;
    }
};
COMPONENT(Verses).field("clips", &Verses::clips);

class DirectorTest : public World {
protected:
    DirectorTest()
    {
        heard.clear();
        // Short pauses itself at 0.5 and stops itself at 0.7, so the word at 0.71 must stay
        // unheard.
        Author({{"Tale.json", R"({"type": "AnimationClip", "duration": 1,
            "tracks": [{"path": "Sun", "field": "position", "keys": [[0, [0, 0, 0]], [1, [10, 0, 0]]], "ease": "Linear"}],
            "events": [{"time": 0, "call": "Say", "with": "once"}, {"time": 0.3, "call": "Name", "with": "./Sun"},
                       {"time": 1, "call": "Say", "with": "end"}]})"},
                {"Short.json", R"({"type": "AnimationClip", "duration": 1, "events": [
                    {"time": 0.5, "call": "Halt"}, {"time": 0.7, "call": "End"}, {"time": 0.71, "call": "Say", "with": "never"}]})"}});
    }

    // The text in lines goes unchanged into a JSON array, so it must be objects parted by commas.
    Director& Make(const std::string& clip, const std::string& lines)
    {
        SceneObject& object =
            ::Make((R"({"name": "Tale", "components": {"Stage": {}, "Director": {"clip": ")" + clip +
                    R"(", "playOnAwake": false}}, "children": [{"name": "Sun"},
                                      {"name": "Track", "components": {"Verses": {"clips": [)" +
                    lines + "]}}}]}")
                       .c_str());
        director = object.Get<Director>();
        track = object.GetInChildren<Verses>();
        director->OnPlayed.Add(director, [] { heard += "played "; });
        director->OnPaused.Add(director, [] { heard += "paused "; });
        director->OnStopped.Add(director, [this] {
            // The director must no longer count as playing when it tells of its stop, or the wrong
            // word lands in heard.
            heard += director->isPlaying() ? "too early " : "stopped ";
            director->Stop(); // says nothing more
        });
        return *director;
    }
    float sunAt() const { return director->object().Find("Sun")->transform().localPosition().x; }

    Director* director = nullptr;
    Verses* track = nullptr;
};

TEST_F(DirectorTest, PlaysFieldsSignalsAndTracksToTheirEndAndAgain)
{
    Make(
        "Tale",
        R"({"name": "a", "start": 0.2, "end": 0.6, "easeIn": 0.2}, {"name": "b", "start": 0.4, "end": 1.2})");
    // The longest part decides: the animation lasts 1, but clip b ends at 1.2.
    EXPECT_FLOAT_EQ(director->duration(), 1.2f);
    director->Play();
    EXPECT_EQ(heard, "built played ");
    Play(0.3f);
    EXPECT_NEAR(director->time(), 0.3, 0.001);
    EXPECT_NEAR(sunAt(), 3, 0.01f);
    // Clip a eases in from 0.2 to 0.4, so at 0.3 it has half its weight, and b has not begun.
    EXPECT_NEAR(track->sum, 0.5f, 0.01f);
    Play(1.2f);
    // By time: once at 0, a from 0.2, Sun at 0.3, b from 0.4, a ends at 0.6, end at 1, b ends at
    // 1.2. The event at 0 counts too.
    std::string run = "once +a Sun +b -a end -b stopped ";
    EXPECT_EQ(heard, "built played " + run);

    heard.clear();
    director->Play();
    Play(2);
    EXPECT_EQ(heard, "built played " + run);
}

TEST_F(DirectorTest, PausesJumpsAndGoesOn)
{
    Make("Tale", R"({"name": "a", "start": 0.1, "end": 0.4}, {"name": "b", "start": 0.5, "end": 0.9})");
    director->Play();
    Play(0.2f);
    heard.clear();
    director->Pause();
    director->SetTime(0.6);
    director->Evaluate(); // shows it, and starts nothing
    EXPECT_NEAR(sunAt(), 6, 0.01f);
    EXPECT_FLOAT_EQ(track->sum, 1);
    Play(1);
    // Pausing ends the running clip before it is told, and the second played since then adds
    // nothing.
    EXPECT_EQ(heard, "-a paused ");
    director->Resume();
    Play(0.1f);
    director->SetTime(0.3); // back, where the signal is called anew
    Play(0.06f);
    // Resuming at 0.6 starts b. After the jump to 0.3 the event at exactly 0.3 is called, a starts
    // again, and b is stopped last.
    EXPECT_EQ(heard, "-a paused played +b Sun +a -b ");
    heard.clear();
    director->Stop();
    director->Stop();
    // The second Stop finds nothing to end and is silent.
    EXPECT_EQ(heard, "-a stopped ");
}

TEST_F(DirectorTest, WhatItCallsMayJumpPauseAndStopIt)
{
    Make(
        "Short",
        R"({"name": "loop", "start": 0, "end": 0.2, "jumpTo": 0.1}, {"name": "late", "start": 0.5, "end": 1})");
    director->Play();
    Play(0.25f);
    // The clip ends at 0.2, jumps to 0.1 and starts again, which leaves the time near 0.15.
    EXPECT_EQ(heard, "built played +loop -loop +loop ");
    heard.clear();
    Play(1);
    // The pause at 0.5 comes before the clip that starts at the same time, so late is not heard
    // until the director resumes. The pause is not called a second time then.
    EXPECT_EQ(heard, "-loop paused ");
    director->Resume();
    Play(1);
    EXPECT_EQ(heard, "-loop paused played +late -late stopped ");
}
