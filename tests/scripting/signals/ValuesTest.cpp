/*
 * Checks the values that gates, delays and timers give, and when their listeners hear of them.
 * Networks are authored as JSON, changed at their sources and read either directly or through the
 * notes of `Hear`, where a change that isn't live stands out by the added `snap`. Much of it
 * concerns order: a network has to come out the same whichever object is written first, and a
 * listener must not hear a value that is half worked out. Delays are tried with changes that
 * overlap, because that is where pending news must be kept, replaced or dropped.
 */
#include "Network.h"

using ValuesTest = Network;

// And takes the least input but at most 1, or the greatest but at least 0, and multiply has no
// limits, so 0.5 times 3 stays 1.5. With no inputs both and and multiply give 1. In xor equal
// highs cancel in pairs: three ones leave 1, two leave 0.
TEST_F(ValuesTest, GatesReckon)
{
    struct {
        const char* gate;
        std::vector<float> inputs;
        float output;
    } cases[] = {
        {"AndGate", {0.4f, 0.7f}, 0.4f}, {"AndGate", {2, 3}, 1},         {"AndGate", {}, 1},
        {"OrGate", {-1, -0.5f}, 0},      {"OrGate", {0.4f, 0.7f}, 0.7f}, {"MultiplyGate", {0.5f, 3}, 1.5f},
        {"MultiplyGate", {}, 1},         {"XorGate", {1, 1, 1}, 1},      {"XorGate", {1, 1}, 0},
        {"XorGate", {3, -4}, -1},        {"XorGate", {1.5f}, 1.5f},
    };
    // The inputs name no component, so each gate reads their `defaultValue`. `Begin` points `root`
    // at the newest network, and lookups go through it, so the gates of earlier rounds don't get
    // in the way.
    for (const auto& [gate, inputs, output] : cases) {
        Json triggers = Json::Array();
        for (float each : inputs) {
            Json input = Json::Object();
            input.Set("defaultValue", each);
            triggers.Add(input);
        }
        Begin("{\"name\": \"Gate\", \"components\": {\"" + std::string(gate) +
              "\": {\"triggers\": " + triggers.ToText() + "}}}");
        EXPECT_FLOAT_EQ(ValueOf("Gate"), output) << gate << triggers.ToText();
    }

    Begin(R"(
        {"name": "In", "components": {"Relay": {"startValue": 0.49}}},
        {"name": "Not", "components": {"NotGate": {}}},
        {"name": "Enough", "components": {"ValueTrigger": {"trigger": "In", "triggerValue": 0.5}}},
        {"name": "Mapped", "components": {"ValueMapper": {"trigger": "In", "maxInput": 0.5, "minOutput": 10, "maxOutput": 20}}})");
    // Without a trigger the input counts as 0, which the gate turns into 1.
    EXPECT_EQ(ValueOf("Not"), 1);
    EXPECT_EQ(ValueOf("Enough"), 0);
    // 0.49 of at most 0.5 is 0.98 of the way, and 10 + 0.98 * 10 = 19.8.
    EXPECT_NEAR(ValueOf("Mapped"), 19.8f, 0.001f);
    Set("In", 0.5f);
    // The threshold itself is enough; 0.49 was not.
    EXPECT_EQ(ValueOf("Enough"), 1);
}

// Tries all 720 orders of the six parts. The source starts at 1, so "Not" is 0 and hides the
// stones, while "Late" turns that round to 1 and shows the way. "Late" has a delay of 1 but must
// be right straight after `Begin`: a starting value doesn't wait.
TEST_F(ValuesTest, ANetworkStartsRightWhateverComesFirst)
{
    std::vector<std::string> parts = {
        R"({"name": "Source", "components": {"SRLatch": {"startValue": 1}}})",
        R"({"name": "Not", "components": {"NotGate": {"trigger": "Source"}}})",
        R"({"name": "Late", "components": {"Delay": {"trigger": "Not", "flipInput": true, "delay": 1}}})",
        R"({"name": "Door", "components": {"ToggleSceneObjectReceiver": {"trigger": "Late", "go": "Way"}}})",
        R"({"name": "Wall", "components": {"ToggleSceneObjectReceiver": {"trigger": "Not", "go": "Stones"}}})",
        R"({"name": "Way"}, {"name": "Stones"})",
    };
    // `next_permutation` stops after the last order in sorting, so it has to begin with the first
    // to reach them all.
    std::sort(parts.begin(), parts.end());
    do {
        std::string all;
        for (const std::string& part : parts)
            all += (all.empty() ? "" : ",") + part;
        Begin(all);
        ASSERT_EQ(ValueOf("Late"), 1) << all;
        ASSERT_TRUE(root->Find("Way")->activeSelf()) << all;
        ASSERT_FALSE(root->Find("Stones")->activeSelf()) << all;
        // Keeps hundreds of finished networks from piling up in the scene.
        DestroyNow(root);
    } while (std::next_permutation(parts.begin(), parts.end()));
}

// "Never" is a value and its opposite, so it has to stay 0. If it read "Not" before that had
// followed the source, it would see 1 and 1 and raise a short 1. It is written ahead of "Not" to
// invite just that.
TEST_F(ValuesTest, AllWhoHearOfAChangeSeeTheSame)
{
    Begin(R"(
        {"name": "Source", "components": {"SRLatch": {}}},
        {"name": "Never", "components": {"AndGate": {"triggers": ["Source", "Not"]}}},
        {"name": "Not", "components": {"NotGate": {"trigger": "Source"}}})");
    auto& never = Hear("Never");
    auto& opposite = Hear("Not");
    Set("Source", 1);
    Set("Source", 1);
    Set("Source", 0);
    EXPECT_THAT(never, IsEmpty());
    EXPECT_THAT(opposite, ElementsAre(0, 1)); // although "Never" has read it first
}

// "Hide" has no trigger, so it reads 0 and puts the gate away at the start. The gate must pass its
// input on although it has not been active.
TEST_F(ValuesTest, AGateThatIsHiddenFromTheStartStillCounts)
{
    Begin(R"(
        {"name": "In", "components": {"SRLatch": {}}},
        {"name": "Gate", "components": {"OrGate": {"triggers": ["In"]}}},
        {"name": "Hide", "components": {"ToggleSceneObjectReceiver": {"go": "Gate"}}},
        {"name": "Out", "components": {"Relay": {"trigger": "Gate"}}})");
    ASSERT_FALSE(root->Find("Gate")->activeSelf());
    Set("In", 1);
    EXPECT_EQ(ValueOf("Out"), 1);
}

// Three kinds of loop. "Kept" settles, since once at 1 it holds itself there. "Restless" is the
// opposite of itself and has no value to settle at. "Echo" hears itself twice, so its pulses would
// double at every round. The last two have to be cut short and named in the log.
TEST_F(ValuesTest, SignalsThatGoRoundDontEndTheGame)
{
    // Has to listen before `Begin`: no later step touches "Restless", so its message comes from
    // the network's own start.
    Log::Capture log;
    Begin(R"(
        {"name": "Button", "components": {"SRLatch": {}}},
        {"name": "Kept", "components": {"OrGate": {"triggers": ["Button", "Kept"]}}},
        {"name": "Restless", "components": {"Relay": {"trigger": "Restless", "flipInput": true}}},
        {"name": "Echo", "components": {"SimpleTriggerCombiner": {"triggers": ["Echo", "Echo", "Button"]}}})");
    Set("Button", 1);
    Set("Button", 0);
    EXPECT_EQ(ValueOf("Kept"), 1);
    EXPECT_TRUE(log.Has("Network/Echo: feeds itself without end"));
    EXPECT_TRUE(log.Has("Network/Restless: feeds itself without end"));
}

// The delay holds back the listeners, not the value itself, and those in `animatorRecievers` get
// it at once.
TEST_F(ValuesTest, ListenersMayHearLater)
{
    Begin(R"(
        {"name": "Source", "components": {"SRLatch": {"valueChangeDelay": 1, "animatorRecievers": ["Direct"]}}},
        {"name": "Direct", "components": {"Relay": {}}})");
    auto& heard = Hear("Source");
    Set("Source", 1);
    EXPECT_EQ(ValueOf("Direct"), 1);
    Play(0.5f);
    Set("Source", 1); // nothing new, so the news stay on their way
    Play(0.6f);
    // The first change was due at 1 and it is now 1.1. Had the repeated 1 started the wait again,
    // nothing would have been heard before 1.5.
    EXPECT_THAT(heard, ElementsAre(1));

    Set("Source", 0);
    Play(0.5f);
    Set("Source", 1); // in time: nobody hears of the 0
    Play(1.1f);
    // The 0 was replaced before it was due, yet the 1 is told again, although it is also the last
    // value the listener had.
    EXPECT_THAT(heard, ElementsAre(1, 1));
    // A value that isn't live skips the delay and is told even though it equals the present one,
    // hence no `Play` before the check.
    The<TriggersRecieversBase>("Source").SetValue(1, false, true, true);
    EXPECT_THAT(heard, ElementsAre(1, 1, snap + 1));
}

// "Last" keeps one pending change and a newer one replaces it; "Each" lets all of them arrive in
// turn. With 1 set at 0 and 0.5 set at 0.5, at 1.3 "Each" has heard the 1 and "Last" nothing; by
// 1.6 both have the 0.5.
TEST_F(ValuesTest, ADelayFollowsLater)
{
    Begin(R"(
        {"name": "In", "components": {"Relay": {}}},
        {"name": "Last", "components": {"Delay": {"trigger": "In", "delay": 1}}},
        {"name": "Each", "components": {"Delay": {"trigger": "In", "delay": 1, "cancelDelayWhenDeactivated": false}}})");
    auto& last = Hear("Last");
    auto& each = Hear("Each");
    Set("In", 1);
    Play(0.5f);
    Set("In", 0.5f);
    Play(0.8f);
    EXPECT_THAT(last, IsEmpty());
    EXPECT_THAT(each, ElementsAre(1));
    Play(0.3f);
    EXPECT_THAT(last, ElementsAre(0.5f));
    EXPECT_THAT(each, ElementsAre(1, 0.5f));

    Set("In", 1); // there and back
    Set("In", 0.5f);
    Play(1.1f);
    EXPECT_EQ(ValueOf("Last"), 0.5f);
    EXPECT_EQ(ValueOf("Each"), 0.5f);

    Set("In", 1);
    Play(0.1f);
    Set("In", 0.5f);
    The<TriggersRecieversBase>("In").SetValue(0, false, true, true); // at once, and for good
    // Outlasts the changes that were under way, due 1 after they were set. One that had not been
    // dropped would show up here in place of the 0.
    Play(1.2f);
    EXPECT_EQ(ValueOf("Last"), 0);
    EXPECT_EQ(ValueOf("Each"), 0);
}

TEST_F(ValuesTest, TimeMakesSignals)
{
    Begin(R"(
        {"name": "Timed", "components": {"TimedTrigger": {}}},
        {"name": "Sequence", "components": {"SequenceTrigger": {"sequence": [{"time": 1, "value": 0.5}, {"time": 2, "value": 1}]}}},
        {"name": "Pulse", "components": {"PulseTrigger": {"pulseDelay": 0.25}}})");
    int& pulses = CountPulses("Pulse");
    std::string timed, sequence;
    for (int second = 0; second < 10; ++second) {
        // The first half second puts the samples at 0.5, 1.5 and so on, so a change at a full
        // second never falls on one.
        Play(second ? 1 : 0.5f);
        timed += std::to_string(int(ValueOf("Timed")));
        // Doubled so that 0.5 and 1 become the digits 1 and 2. The sequence gives 0.5 for one
        // second and 1 for two, then begins again: 122 122 122 1.
        sequence += std::to_string(int(ValueOf("Sequence") * 2));
    }
    EXPECT_EQ(timed, "0010011110");
    EXPECT_EQ(sequence, "1221221221");
    // 9.5 seconds at one pulse every 0.25 make 38; one more or less is left to the length of the
    // frames.
    EXPECT_NEAR(pulses, 38, 1);

    The<TriggersRecieversBase>("Timed").SetValue(1, false, true, true); // anew, the other way round
    Play(1.9f);
    EXPECT_EQ(ValueOf("Timed"), 1);
    Play(0.2f);
    EXPECT_EQ(ValueOf("Timed"), 0);
}

// "Go" decides whether there is any speed, then "Fast" whether it is 5 or the base of 2. When
// "Fast" goes off while "Go" is off the speed stays 0, so nothing is heard between the 0 and the
// 2. "Free" has neither and gives 1.
TEST_F(ValuesTest, ASpeedIsThatOfTheFirstThatIsOn)
{
    Begin(R"(
        {"name": "Go", "components": {"SRLatch": {"startValue": 1}}}, {"name": "Fast", "components": {"SRLatch": {}}},
        {"name": "Speed", "components": {"TweenPathSpeedController": {
            "movementController": "Go", "baseSpeed": 2, "speedTriggers": [{"trigger": "Fast", "speed": 5}]}}},
        {"name": "Free", "components": {"TweenPathSpeedController": {}}})");
    auto& heard = Hear("Speed");
    EXPECT_EQ(ValueOf("Speed"), 2);
    Set("Fast", 1);
    Set("Go", 0);
    Set("Fast", 0);
    Set("Go", 1);
    EXPECT_THAT(heard, ElementsAre(5, 0, 2));
    EXPECT_EQ(ValueOf("Free"), 1);
}
