/*
 * Plays songs frame by frame and checks what the game answers to presses made at given times.
 * Until does the stepping: it hands the presses to the first step, moves the time on and collects
 * the events. The time carries over from one call to the next, so a test reads as a sequence of
 * moments. Every test runs at several frame rates, since the results must not depend on them.
 */
#include "tunes/minigame/RhythmGame.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using Event = RhythmGame::Event;
using Press = RhythmGame::Press;

// Found by the test library through the type of its argument, so that failures show names instead
// of numbers.
void PrintTo(RhythmGame::Event event, std::ostream* out)
{
    // Indexed by the value of the event, so the order must be that of the enum.
    static const char* names[] = {"Beat",       "Appeared", "Hit",    "HoldStarted",  "HoldEnded",
                                  "HoldFailed", "Wrong",    "Missed", "PhraseSolved", "Won"};
    *out << names[int(event)];
}

/// A song is played at so many frames a second, with a clock of sound that tells what the test wants.
class RhythmGameTest : public World, public testing::WithParamInterface<int> {
protected:
    const float frameTime = 1.0f / float(GetParam());
    // Seconds of sound for each second of frames; 1 means that both agree.
    double clockSpeed = 1;

    void Play(const MinigameBeatsAndDots& song)
    {
        // Replaces any game before it and starts at 0 whatever the time is, so tests that play
        // repeatedly set the time back first.
        game.emplace(song);
        game->Start(0);
    }

    /// One second a beat, four to the bar, and dots are hit up to 20 degrees from the top.
    void PlayNotes(const std::string& notes)
    {
        std::string text =
            R"({"type": "MinigameBeatsAndDots", "guid": "song", "musicPartList": [)" + notes + "]}";
        Author({{"Song.asset.json", text.c_str()}});
        Play(*Assets::Load<MinigameBeatsAndDots>("Song"));
    }

    /// Plays up to a time; answers what happened but for beats and new dots.
    std::vector<Event> Until(double end, std::vector<Press> presses = {})
    {
        std::vector<Event> happened;
        // At least one step is made, even if the end has already been reached. Afterwards the time
        // lies just past the end, so presses given to the next call fall on the first frame after
        // it.
        do {
            for (const auto& [event, dot] : game->Step(frameTime, time * clockSpeed, presses))
                if (event != Event::Beat && event != Event::Appeared)
                    happened.push_back(event);
            presses.clear();
            time += frameTime;
        } while (time <= end);
        return happened;
    }

    std::optional<RhythmGame> game;
    double time = 0;
};

// A frame lasts from about 33 down to 7 milliseconds, so the times in the tests keep some distance
// from the limits.
INSTANTIATE_TEST_SUITE_P(FramesASecond, RhythmGameTest, testing::Values(30, 60, 144),
                         [](const auto& info) { return std::to_string(info.param); });

TEST_P(RhythmGameTest, ADotIsHitWithItsButtonAroundTheTop)
{
    // The dot of beat 0 is at the top after one bar, at 4 seconds. With a turn in four seconds, 20
    // degrees are about 0.22 seconds, so it can be hit from about 3.78 to 4.22.
    const struct {
        double pressedAt;
        int button;
        std::vector<Event> expected;
    } cases[] = {
        {1.5, 2, {}}, // it is still growing
        {3.74, 2, {Event::Wrong}},
        {3.83, 2, {Event::Hit}},
        {4, 1, {Event::Wrong}},
        {4.21, 2, {Event::Hit}},
        {4.27, 2, {Event::Missed}},
    };
    for (const auto& [pressedAt, button, expected] : cases) {
        SCOPED_TRACE(pressedAt);
        time = 0;
        PlayNotes(R"({"musicParts": [{"beatNumber": 0, "dotNumber": 2}]})");
        // Kept as well, since an event can come before the press: at 4.27 the dot has already been
        // missed, and the tap adds nothing.
        std::vector<Event> before = Until(pressedAt);
        std::vector<Event> then = Until(pressedAt + 0.1, {{button, true}, {button, false}}); // a quick tap
        before.insert(before.end(), then.begin(), then.end());
        EXPECT_EQ(before, expected);
    }
}

TEST_P(RhythmGameTest, ALongNoteIsHeldUntilItsTailHasPassed)
{
    // The head is at the top at 4 and the tail of two beats at 6. Letting go at either end of that
    // stretch ends the hold, while a button still held at 6.15 has failed.
    const struct {
        double releasedAt;
        std::vector<Event> expected;
    } cases[] = {
        {4.1, {Event::HoldEnded}},
        {6, {Event::HoldEnded}},
        {6.15, {Event::HoldFailed, Event::Wrong}},
    };
    for (const auto& [releasedAt, expected] : cases) {
        SCOPED_TRACE(releasedAt);
        time = 0;
        PlayNotes(R"({"musicParts": [{"beatNumber": 0, "dotNumber": 2, "noteLength": 2}]})");
        Until(3.9);
        EXPECT_THAT(Until(4, {{2, true}}), ElementsAre(Event::HoldStarted));
        // Releasing button 1 must not end the hold of button 2. The last case shows it, as the
        // hold could not fail later if it had ended here.
        std::vector<Event> held = Until(releasedAt, {{1, false}}); // the finger of another note
        std::vector<Event> then = Until(releasedAt + 0.1, {{2, false}});
        held.insert(held.end(), then.begin(), then.end());
        EXPECT_EQ(held, expected);
    }
}

TEST_P(RhythmGameTest, APhraseIsPlayedUntilAllOfItWasHit)
{
    // Without a dotNumber the dots belong to button 1. Those of the first phrase are at the top at
    // 4 and 6, and again 8 seconds later.
    PlayNotes(
        R"({"musicParts": [{"beatNumber": 0}, {"beatNumber": 2}]}, {"musicParts": [{"beatNumber": 0}]})");
    Until(4);
    EXPECT_THAT(Until(5, {{1, true}}), ElementsAre(Event::Hit));
    EXPECT_THAT(Until(6, {{1, true}}), ElementsAre(Event::Wrong)); // a note too many
    // Both dots have now been hit, but the wrong press at 5 spoils the round.
    EXPECT_THAT(Until(12, {{1, true}}), ElementsAre(Event::Hit));
    EXPECT_EQ(game->phrase(), 0); // the music goes on, and so does the phrase

    EXPECT_THAT(Until(14, {{1, true}}), ElementsAre(Event::Hit));
    // Hits at 12 and 14 with nothing wrong between them solve the phrase.
    EXPECT_THAT(Until(16.1, {{1, true}}), ElementsAre(Event::Hit, Event::PhraseSolved));
    EXPECT_THAT(Until(22), ElementsAre(Event::Missed));
    EXPECT_FALSE(game->isPlaying()); // until its music begins anew
    EXPECT_EQ(game->phrase(), 1);

    game->Start(time);
    double begun = time;
    Until(begun + 4);
    // A single hit wins, so the new start went on with the second phrase and did not return to the
    // first.
    EXPECT_THAT(Until(begun + 8.1, {{1, true}}), ElementsAre(Event::Hit, Event::Won));
}

/// The valley's own songs are won by whoever plays exactly on the beat that he hears, also when sound and pictures
/// don't agree on the time.
TEST_P(RhythmGameTest, WhoPlaysOnTheBeatWins)
{
    Files::SetContent(CONTENT_DIR);
    for (const char* name : {"songs/Cradle Song", "songs/Harvest Dance"}) {
        SCOPED_TRACE(name);
        auto& song = *Assets::Load<MinigameBeatsAndDots>(name);
        // The sound runs one percent ahead, which makes 0.3 seconds after half a minute, more than
        // the time within which a dot can be hit in the tests above.
        clockSpeed = 1.01;
        time = 0;
        Play(song);
        std::vector<Event> heard;
        double lastHit = -1;
        // The limit ends a song that is never won; the checks below then fail.
        while (game->isPlaying() && time < 120) {
            // Counted by the clock of sound, as a player hears it: at 60 beats a minute and 10
            // seconds of frames this is beat 10.1.
            double beat = time * clockSpeed * song.bpm() / 60;
            std::vector<Press> presses;
            for (const RhythmGame::Dot& dot : game->dots()) {
                // The length is rounded down, so a note of 2.5 beats is let go after 2.
                if (game->IsHeld(dot) && beat >= dot.beat + std::floor(dot.note->noteLength))
                    presses.push_back({dot.note->dotNumber, false});
                else if (beat >= dot.beat && dot.beat > lastHit) {
                    presses.push_back({dot.note->dotNumber, true});
                    lastHit = dot.beat;
                }
            }
            // The end is the present time, so this makes exactly one step and the presses are
            // worked out anew for each frame.
            std::vector<Event> now = Until(time, presses);
            heard.insert(heard.end(), now.begin(), now.end());
        }
        EXPECT_THAT(heard, testing::Not(testing::Contains(testing::AnyOf(Event::Wrong, Event::Missed))));
        EXPECT_EQ(heard.back(), Event::Won);
        EXPECT_LT(time, 60);
    }
}
