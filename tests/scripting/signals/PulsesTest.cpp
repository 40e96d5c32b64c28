/*
 * Authors small trigger networks as JSON, drives them with set values, simulated time, physics or
 * reflected calls, and counts the pulses that come out. `Begin` builds the network and runs its
 * first frames, so the counters that follow miss whatever was raised while it started. The
 * expected counts depend on how far `Play` or `Frames` has moved time before they are read.
 * Physical tests place bodies in or above colliders; the others call the components directly.
 */
#include "Network.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "scripting/signals/TriggerList.h"

using PulsesTest = Network;

// Positive values are heard as high and the rest as low, with one pulse per change. Of the five
// values 0.3 and 0.7 are high, 0 and -1 are low, and the second -1 changes nothing, hence two of
// each.
TEST_F(PulsesTest, ValuesAreHeardAsPulses)
{
    Begin(R"(
        {"name": "Value", "components": {"Relay": {}}},
        {"name": "High", "components": {"SimpleTriggerRelay": {"trigger": "Value"}}},
        {"name": "Low", "components": {"SimpleTriggerRelay": {
            "trigger": {"component": "Value", "triggerOnHigh": false, "triggerOnLo": true}}}},
        {"name": "Held", "components": {"SRLatch": {"setTrigger": "High", "resetTrigger": "Low"}}},
        {"name": "Turned", "components": {"ToggleGate": {"trigger": "High"}}})");
    int& high = CountPulses("High");
    int& low = CountPulses("Low");
    for (float value : {0.3f, 0.7f, 0.0f, -1.0f, -1.0f})
        Set("Value", value);
    EXPECT_EQ(high, 2);
    EXPECT_EQ(low, 2);
    // The latch was last reset by a low, and the toggle has turned twice, so both are back at 0.
    // The next high is the third, which sets the one and turns the other.
    EXPECT_EQ(ValueOf("Held"), 0);
    EXPECT_EQ(ValueOf("Turned"), 0);
    Set("Value", 1);
    EXPECT_EQ(ValueOf("Held"), 1);
    EXPECT_EQ(ValueOf("Turned"), 1);
    The<TriggersRecieversBase>("Value").SetValue(1, false, false, true); // no news
    EXPECT_EQ(high, 3);
}

// The delay is 1. Pulses at 0 and 0.5 are due at 1 and 1.5: at 1.1 one has come, at 1.6 both, so a
// second pulse neither replaces nor restarts the first. The third starts at 1.6 and is stopped at
// 2.1, before it is due at 2.6.
TEST_F(PulsesTest, EachPulseComesLaterUnlessCancelled)
{
    Begin(R"(
        {"name": "Pulse", "components": {"SimpleDebugTrigger": {}}}, {"name": "Stop", "components": {"SimpleDebugTrigger": {}}},
        {"name": "Late", "components": {"SimpleDelayTrigger": {"trigger": "Pulse", "cancelTrigger": "Stop", "delay": 1}}})");
    // Finds the call by name in the component's type description. Each object asked here has a
    // single component, so asking for a plain `Component` gives the right one.
    auto fire = [&](const char* name) {
        The<Component>(name).type().FindCall("DebugTrigger")->call(&The<Component>(name), {});
    };
    int& late = CountPulses("Late");
    fire("Pulse");
    Play(0.5f);
    fire("Pulse");
    Play(0.6f);
    EXPECT_EQ(late, 1);
    Play(0.5f);
    EXPECT_EQ(late, 2);
    fire("Pulse");
    Play(0.5f);
    fire("Stop");
    Play(1);
    EXPECT_EQ(late, 2);
}

// Occupants are counted by object and filtered by layer: "A" has two colliders but counts once,
// and "Stranger" stands on the plate without counting. The toggle needs two at a time.
TEST_F(PulsesTest, APlateFeelsWhoIsOnIt)
{
    Begin(R"(
        {"name": "Plate", "components": {
            "BoxCollider": {"isTrigger": true}, "TriggerList": {"triggerLayers": ["Player"]},
            "ProximityToggleTrigger": {"triggerList": "Plate", "activationCount": 2}, "ProximityTrigger": {"triggerList": "Plate"}}},
        {"name": "A", "layer": "Player", "components": {"SphereCollider": [{}, {"radius": 0.2}]}},
        {"name": "B", "layer": "Player", "position": [9, 0, 0], "components": {"SphereCollider": {}}},
        {"name": "Stranger", "components": {"SphereCollider": {}}})");
    auto& list = The<TriggerList>("Plate");
    int& arrivals = CountPulses("Plate");
    Frames(2);
    EXPECT_EQ(list.triggeredObjects(), 1);
    EXPECT_EQ(ValueOf("Plate"), 0);
    root->Find("B")->transform().SetPosition({0.4f, 0, 0});
    Frames(2);
    EXPECT_EQ(ValueOf("Plate"), 1);
    // Objects weigh the same however many colliders they have: (0 + 0.4) / 2 = 0.2. Weighed by
    // collider, the two of "A" would pull it to about 0.13.
    EXPECT_EQ(list.AveragePosition(), Vector3(0.2f, 0, 0));
    // Switching the list off and on within a frame must not raise arrivals either, which the count
    // of 1 at the end confirms.
    list.SetEnabled(false);
    list.SetEnabled(true);
    Frames(2);
    EXPECT_EQ(ValueOf("Plate"), 1);    // they never left
    root->Find("A")->SetActive(false); // picked up, say
    Frames(2);
    EXPECT_EQ(ValueOf("Plate"), 0);
    // Being destroyed has to count as leaving, as being deactivated did above; otherwise the list
    // would keep an object that is gone.
    DestroyNow(root->Find("B"));
    Frames(2);
    EXPECT_EQ(list.triggeredObjects(), 0);
    EXPECT_EQ(arrivals, 1); // the first came before anybody listened
}

// Progress is the share of the line from "From" to "To", held between 0 and 1. At x = 3 it is (3 -
// 1) / (5 - 1) = 0.5, and the 2 sideways in z makes no difference. The box is 99 wide so that the
// walker stays inside it at every place tried.
TEST_F(PulsesTest, AWayIsMeasuredByThoseOnIt)
{
    Begin(R"(
        {"name": "Way", "components": {
            "BoxCollider": {"isTrigger": true, "size": [99, 9, 99]}, "TriggerList": {"triggerLayers": ["Player"]},
            "AreaProgressTrigger": {"triggerList": "Way", "startPos": "From", "endPos": "To"}}},
        {"name": "From", "position": [1, 0, 0]}, {"name": "To", "position": [5, 0, 0]},
        {"name": "Walker", "layer": "Player", "components": {"SphereCollider": {}}})");
    const std::pair<Vector3, float> cases[] = {
        {{0, 0, 0}, 0}, {{1, 0, 0}, 0}, {{3, 0, 2}, 0.5f}, {{5, 0, 0}, 1}, {{9, 0, 1}, 1}};
    for (const auto& [place, progress] : cases) {
        root->Find("Walker")->transform().SetPosition(place);
        Frames(3);
        EXPECT_EQ(ValueOf("Way"), progress) << place.x;
    }
}

// With gravity at 9.81 and spheres of radius 0.5, "Soft" falls 1 and lands with a squared speed
// near 20, while "Hard" falls 3 and lands near 59, on either side of the 40 that the gong asks
// for. The drum has no such threshold.
TEST_F(PulsesTest, AHardBlowIsFelt)
{
    Begin(R"(
        {"name": "Drum", "components": {"BoxCollider": {"size": [9, 1, 9]}, "CollisionTrigger": {}}},
        {"name": "Gong", "position": [20, 0, 0], "components": {
            "BoxCollider": {"size": [9, 1, 9]}, "ImpactCollisionTrigger": {"minSqrForceToTrigger": 40}}},
        {"name": "Soft", "position": [19, 2, 0], "components": {"SphereCollider": {}, "RigidBody": {}}},
        {"name": "Hard", "position": [22, 4, 0], "components": {"SphereCollider": {}, "RigidBody": {}}},
        {"name": "Stone", "position": [0, 2, 0], "components": {"SphereCollider": {}, "RigidBody": {}}})");
    int& drum = CountPulses("Drum");
    int& gong = CountPulses("Gong");
    // Long enough for the two lower bodies to land, about 0.45 into the fall, but not for "Hard",
    // which needs about 0.78.
    Play(0.7f);
    EXPECT_EQ(drum, 1);
    EXPECT_EQ(gong, 0);
    Play(0.3f);
    EXPECT_EQ(gong, 1);
}

TEST_F(PulsesTest, AnimationsGiveSignals)
{
    Begin(R"(
        {"name": "Step", "components": {"AnimationEventTrigger": {"eventString": "STEP"}}},
        {"name": "Lid", "components": {"AnimationEventValueTrigger": {"eventString": "OPEN"}}})");
    // The event is JSON text, so a plain string needs its own quotes inside the raw literal.
    auto tell = [&](const char* name, const char* event) {
        auto& component = The<Component>(name);
        component.type().FindCall("TriggerEvent")->call(static_cast<Object*>(&component), Json::Parse(event));
    };
    int& steps = CountPulses("Step");
    tell("Step", R"("STEP")");
    tell("Step", R"("STEP")");
    tell("Step", R"("OPEN")");
    // Two equal events in one frame make one pulse, and another event's name makes none. After a
    // frame has passed the same event counts again.
    EXPECT_EQ(steps, 1);
    Frames();
    tell("Step", R"("STEP")");
    EXPECT_EQ(steps, 2);
    tell("Lid", R"({"stringParameter": "OPEN", "floatParameter": 0.5})");
    tell("Lid", R"({"stringParameter": "STEP", "floatParameter": 1})");
    // An event of another name must not leave its number behind, so the 1 that came with "STEP" is
    // not taken over.
    EXPECT_EQ(ValueOf("Lid"), 0.5f);
}
