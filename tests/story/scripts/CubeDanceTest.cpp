/*
 * Watches three cubes move among four places, one cube a beat into the gap. The row is built anew
 * for each test; Dance lets beats pass and writes down where the cubes stand, and Hold completes a
 * cube's tune, which keeps it in place.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "tunes/TuneReactor.h"

class CubeDanceTest : public World {
protected:
    // The cubes start at 1, 2 and 3, so the gap is at 0.
    SceneObject& row =
        Make(R"({"name": "Row", "components": {"ZibberlingCubeDanceController": {"stepTime": 0.2,
        "blocks": [{"block": "A", "tuneReactor": "A"}, {"block": "B", "tuneReactor": "B"}, {"block": "C", "tuneReactor": "C"}],
        "positions": ["0", "1", "2", "3"]}},
        "children": [
            {"name": "0"}, {"name": "1", "position": [1, 0, 0]}, {"name": "2", "position": [2, 0, 0]}, {"name": "3", "position": [3, 0, 0]},
            {"name": "A", "position": [1, 0, 0], "components": {"TuneReactor": {}}},
            {"name": "B", "position": [2, 0, 0], "components": {"TuneReactor": {}}},
            {"name": "C", "position": [3, 0, 0], "components": {"TuneReactor": {}}}]})");

    /// Where the cubes stand after each beat.
    std::string Dance(int beats)
    {
        // One digit for each of A, B and C, rounded because a tween may not have quite ended:
        // "013" has A at 0, B at 1, C at 3 and the gap at 2.
        std::string seen;
        while (beats-- > 0) {
            Play(0.2f);
            for (const char* cube : {"A", "B", "C"})
                seen += std::to_string(int(std::lround(row.Find(cube)->transform().position().x)));
            seen += " ";
        }
        return seen;
    }
    void Hold(const char* cube) { row.Find(cube)->Get<TuneReactor>()->SetComplete(true, nullptr); }
};

TEST_F(CubeDanceTest, TheGapGoesUpAndDown)
{
    Frames(2); // the tween of a beat ends in the next one's first frame
    // The gap goes 1, 2, 3, then back 2, 1, 0, and up again.
    EXPECT_EQ(Dance(8), "023 013 012 013 023 123 023 013 ");
}

TEST_F(CubeDanceTest, TheGapTurnsAtACubeThatWasPlayedTo)
{
    Hold("B");
    Frames(2);
    // B stays at 2, so only A can move, between 0 and 1.
    EXPECT_EQ(Dance(4), "023 123 023 123 ");
    Hold("A");
    // A still takes the step from 1 to 0. Then the gap at 1 has a held cube on either side, and
    // nothing moves.
    EXPECT_EQ(Dance(3), "023 023 023 ");
}
