/*
 * Checks what happens at the far end of a signal: animator parameters, materials, particles,
 * objects that come and go, and timelines. A test authors the assets first, because the network
 * made by `Begin` refers to them by name, then changes the source and looks at the state of the
 * receiving object. Live changes and those set at once are tried separately, since receivers with
 * an animation or a one-time action treat them differently.
 */
#include "Network.h"

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Material.h"
#include "scripting/signals/PulseElements.h"

using ReceiversTest = Network;

// The one-state receiver fires "go" at the first live change to 1 and never again. Values that
// aren't live put it into a state instead: 0 fires "before" and 1 fires "after", even when "go" is
// already spent. The slider simply copies the value into its parameter.
TEST_F(ReceiversTest, AnimatorsFollow)
{
    // The controller has one state and no transitions, so nothing but the test uses up the
    // triggers.
    Author({{"Moves.asset.json", R"({"type": "AnimatorController", "parameters": [
        {"name": "go", "kind": "Trigger"}, {"name": "before", "kind": "Trigger"}, {"name": "after", "kind": "Trigger"},
        {"name": "share", "kind": "Float"}],
        "layers": [{"states": [{"name": "Rest"}]}]})"}});
    Begin(R"(
        {"name": "In", "components": {"Relay": {}}},
        {"name": "Puppet", "components": {"Animator": {"controller": "Moves"}}},
        {"name": "Once", "components": {"AnimatorOneStateReceiver": {"trigger": "In", "elements": [
            {"animator": "Puppet", "triggerOn": "go", "triggerResetOn": "before", "triggerResetOff": "after"}]}}},
        {"name": "Slider", "components": {"AnimatorSliderReceiver": {"trigger": "In", "elements": [
            {"animator": "Puppet", "paramId": "share"}]}}})");
    auto& puppet = The<Animator>("Puppet");
    // Lists the triggers that are set and clears them, so that the next call tells only of what
    // was fired since. Reading twice without a change in between gives an empty text.
    auto fired = [&] {
        std::string all;
        for (const char* each : {"go", "before", "after"})
            if (puppet.GetBool(each)) {
                all += each;
                puppet.SetBool(each, false);
            }
        return all;
    };
    // The start itself is not live, so it puts the puppet into the state before.
    EXPECT_EQ(fired(), "before");
    Set("In", 0.5f);
    EXPECT_EQ(fired(), "");
    EXPECT_EQ(puppet.GetFloat("share"), 0.5f);
    Set("In", 1);
    EXPECT_EQ(fired(), "go");
    Set("In", 0);
    Set("In", 1);
    EXPECT_EQ(fired(), ""); // once in its life
    The<TriggersRecieversBase>("In").SetValue(1, false, true, true);
    EXPECT_EQ(fired(), "after");
    The<TriggersRecieversBase>("In").SetValue(0, false, true, true);
    EXPECT_EQ(fired(), "before");
}

// One latch drives five kinds of receiver. The glow is the LDR colour times `onValue`: [1, 0.5, 0]
// times 2 gives 2 in red and 1 in green.
TEST_F(ReceiversTest, ThingsComeShineAndSparkle)
{
    Author(
        {{"Glass.asset.json",
          R"({"type": "Material", "values": {"_EmissiveColorLDR": [1, 0.5, 0], "_EmissiveIntensity": 0}})"},
         {"Red.asset.json", R"({"type": "Material"})"},
         {"Blue.asset.json", R"({"type": "Material"})"}});
    Begin(R"(
        {"name": "In", "components": {"SRLatch": {}}},
        {"name": "Glass", "components": {"MeshRenderer": {"materials": ["Glass"]},
            "MaterialEmissiveTween": {"trigger": "In", "onValue": 2, "tweenTime": 1}}},
        {"name": "Sign", "components": {"MeshRenderer": {},
            "MaterialToggleTwoStateReceiver": {"trigger": "In", "onMaterial": "Red", "offMaterial": "Blue"}}},
        {"name": "Burst", "components": {"ParticleSystem": {},
            "ParticleTwoStateReceiver": {"trigger": "In", "particleReceiverType": "burst", "particleSystems": ["Burst"]}}},
        {"name": "Switch", "components": {"SimpleToggleSceneObjectReceiver": {
            "triggerOn": "In", "triggerOff": {"component": "In", "triggerOnHigh": false, "triggerOnLo": true}, "go": "Guest"}}},
        {"name": "Guest"})");
    // Looks the material up at each call, so it reads what the renderer holds at that moment.
    auto glow = [&] { return The<Renderer>("Glass").materials[0]->values.GetColor("_EmissiveColor"); };
    // The latch is at 0 already, so the first round checks what the network made of its start; the
    // other two check a change each way.
    for (bool isOn : {false, true, false}) {
        Set("In", isOn);
        // A little more than the tween's time of 1, so the glow has reached its end when it is
        // read.
        Play(1.1f);
        EXPECT_EQ(glow().r, isOn ? 2 : 0);
        EXPECT_EQ(glow().g, isOn ? 1 : 0);
        EXPECT_EQ(The<Renderer>("Sign").materials[0]->address(), isOn ? "Red" : "Blue");
        EXPECT_EQ(The<ParticleSystem>("Burst").isPlaying(), isOn);
        EXPECT_EQ(root->Find("Guest")->activeSelf(), isOn);
    }

    Set("In", 1);
    Play(0.5f);
    The<TriggersRecieversBase>("In").SetValue(0, false, true, true); // dark at once, and it stays so
    Play(1.1f);
    EXPECT_EQ(glow().r, 0);
    // The renderer loses its materials halfway through a tween. No expectation follows: the tween
    // has to get through its remaining time with nothing to colour.
    Set("In", 1);
    Play(0.5f);
    The<Renderer>("Glass").materials.clear();
    Play(1);
}

// The pulse goes from "Cock" through the receiver to the director on "Sky"; the clip's event at
// 0.5 then calls the trigger beside that director, which shows "Day" by way of "Noon".
TEST_F(ReceiversTest, APulsePlaysATimelineWhichHasPulsesOfItsOwn)
{
    Author({{"Rise.asset.json", R"({"type": "AnimationClip", "duration": 1,
        "tracks": [{"path": "Sun", "field": "position", "keys": [[0, [0, 1, 0]], [1, [0, 5, 0]]]}],
        "events": [{"time": 0.5, "call": "TriggerFromSequencer"}]})"}});
    Begin(R"(
        {"name": "Cock", "components": {"SequencerTrigger": {}}},
        {"name": "Sky", "components": {"Director": {"clip": "Rise"}, "SequencerTrigger": {}}, "children": [{"name": "Sun"}]},
        {"name": "Morning", "components": {"SequencerOneStateReceiver": {"trigger": "Cock", "director": "Sky"}}},
        {"name": "Day", "active": false},
        {"name": "Noon", "components": {"SimpleToggleSceneObjectReceiver": {"triggerOn": "Sky", "go": "Day"}}})");
    auto height = [&] { return root->Find("Sky/Sun")->transform().position().y; };
    Play(1);
    // Nothing has played yet, or the height would be 5. It is the clip's first key, not the 0 of
    // an unplaced object.
    EXPECT_EQ(height(), 1);
    The<SimpleTrigger>("Cock").Trigger();
    // Stops short of the event at 0.5. The next stretch ends at 1.2, past both the event and the
    // end of the clip, where the last key is held.
    Play(0.4f);
    EXPECT_FALSE(root->Find("Day")->activeSelf());
    Play(0.8f);
    EXPECT_TRUE(root->Find("Day")->activeSelf());
    EXPECT_EQ(height(), 5);
    The<SimpleTrigger>("Cock").Trigger(); // once is enough
    // A timeline started again would be near its lower key after 0.2, so a height of 5 shows that
    // it didn't restart.
    Play(0.2f);
    EXPECT_EQ(height(), 5);
}
