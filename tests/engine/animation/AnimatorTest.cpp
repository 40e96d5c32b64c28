/*
 * Drives an Animator with small clips and controllers written as JSON and checks what moves, which
 * state is current and what is told. The fixture authors the assets first, then builds a hero with
 * an Arm and a Hat whose names match the paths in the clips, and sets the Hero controller last.
 * Clip events and state behaviours append to one shared string, so their order can be compared as
 * text. Time passes in frames of 0.02 seconds, which lets each expected position be worked out
 * from the keys.
 */
#include "engine/animation/Animator.h"

#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"

#include <gmock/gmock.h>

// Shared by components and behaviours that the engine creates, so it can't be a member of the
// fixture. It outlives each test and is therefore cleared in the constructor.
static std::string heard;

/// Stands beside the animator and below it.
struct Ear : Component {
    Color tint;
    // The value at rest. The Walk clip changes it to "left" and "right", and it has to return once
    // Walk is left.
    std::string face = "calm";
    void Step() { heard += "step "; }
    void Say(std::string what) { heard += what + " "; }
};
// The clips refer to these names, as in "Ear.tint" for a track and "Step" for an event.
COMPONENT(Ear)
    .field("tint", &Ear::tint)
    .field("face", &Ear::face)
    .call("Step", &Ear::Step)
    .call("Say", &Ear::Say);

// Writes "+" and the name on entering a state and "-" and the name on leaving it. The machine's
// messages carry no name.
struct Note : StateBehaviour {
    std::string name;
    void OnStateEnter(Animator&) override { heard += "+" + name + " "; }
    void OnStateExit(Animator&) override { heard += "-" + name + " "; }
    void OnStateMachineEnter(Animator&) override { heard += "+machine "; }
    void OnStateMachineExit(Animator&) override { heard += "-machine "; }
};
RECORD(Note).base<StateBehaviour>().field("name", &Note::name);

class AnimatorTest : public World {
protected:
    AnimatorTest()
    {
        heard.clear();
        // Walk takes the arm from 0 to 10 and its red from 1 to 0 within a second and then
        // repeats; the face has no values between and switches at 0.5. Hero has Idle and Walk in
        // one layer and Rest and Wave in the other. The way from Wave to Rest has no condition and
        // is taken when the clip is over. Bad and Lost hold one mistake beside the other for the
        // test of reports.
        Author({{"Walk.json", R"({ "type": "AnimationClip", "duration": 1, "loop": true,
                    "tracks": [
                        { "path": "Arm", "field": "position", "keys": [[0, [0, 0, 0]], [1, [10, 0, 0]]], "ease": "Linear" },
                        { "path": "Arm", "field": "Ear.tint", "keys": [[0, [1, 1, 1]], [1, [0, 1, 1]]], "ease": "Linear" },
                        { "path": "Arm", "field": "Ear.face", "keys": [[0, "left"], [0.5, "right"]] }],
                    "events": [{ "time": 0, "call": "Step" }, { "time": 0.5, "call": "Say", "with": "half" }] })"},
                {"Wave.json", R"({ "type": "AnimationClip", "duration": 0.5,
                    "tracks": [{ "path": "Hat", "field": "rotation", "keys": [[0, [0, 0, 0]], [0.5, [0, 0, 90]]] }] })"},
                {"Hero.json", R"({ "type": "AnimatorController",
                    "parameters": [{ "name": "speed", "kind": "Float" }, { "name": "wave", "kind": "Trigger" },
                                   { "name": "mood", "kind": "Int", "value": 2 }, { "name": "asleep" }],
                    "layers": [
                        { "states": [
                            { "name": "Idle", "behaviours": [{ "type": "Note", "name": "idle" }],
                              "transitions": [{ "to": "Walk", "when": ["speed > 0.5", "!asleep"] }] },
                            { "name": "Walk", "clip": "Walk",
                              "transitions": [{ "to": "Idle", "when": ["speed <= 0.5"], "blend": 0.2 }] }] },
                        { "states": [{ "name": "Rest" },
                                     { "name": "Wave", "clip": "Wave", "transitions": [{ "to": "Rest" }] }],
                          "fromAny": [{ "to": "Wave", "when": ["wave", "mood = 2"] }] }] })"},
                {"Climber.json", R"({"type": "AnimatorController", "layers": [{"states": [
                    {"name": "Walk"},
                    {"name": "Up", "machine": "Climb", "behaviours": [{"type": "Note", "name": "up"}]},
                    {"name": "Across", "machine": "Climb", "behaviours": [{"type": "Note", "name": "across"}]}]}]})"},
                {"Bad.json", R"({ "type": "AnimatorController", "parameters": [{ "name": "a" }],
                "layers": [{ "states": [] }, { "states": [{ "name": "A", "clip": "Lost", "behaviours": [{ "type": "Ear" }],
                    "transitions": [{ "to": "B", "when": ["b", "a > much"] }] }] }] })"},
                {"Lost.json", R"({ "type": "AnimationClip", "tracks": [{ "path": "Tail", "field": "position",
                "keys": [[0, 1]] }, { "path": "", "field": "Ear.tail", "keys": [] }, { "keys": [5] }] })"}});
        SceneObject& hero = SceneObject::Create("Hero");
        arm = &SceneObject::Create("Arm", &hero).Add<Ear>();
        hat = &SceneObject::Create("Hat", &hero);
        // Arm has an Ear as well, yet each event is heard once, so only one of the two is told.
        hero.Add<Ear>();
        animator = &hero.Add<Animator>();
        animator->SetController(Assets::Load<AnimatorController>("Hero"));
    }

    float armAt() const { return arm->transform().localPosition().x; }

    Ear* arm;
    SceneObject* hat;
    Animator* animator;
};

TEST_F(AnimatorTest, PlaysClipsAsItsParametersSay)
{
    animator->SetBool("asleep", true); // before it has ever played
    animator->SetFloat("speed", 1);
    animator->SetFloat("unknown", 1);
    // The speed would already allow Walk, but the transition needs both conditions and "asleep"
    // still holds it back.
    Frames(2);
    EXPECT_EQ(animator->current().name, "Idle");
    animator->SetBool("asleep", false);
    Frames();
    EXPECT_EQ(animator->current().name, "Walk");
    EXPECT_EQ(heard, "+idle -idle ");

    heard.clear();
    // 30 frames bring Walk to 0.6: the arm is at 6, red at 1 - 0.6 = 0.4, and the face is past its
    // switch at 0.5. The event at time 0 is heard only now, not in the frame that entered Walk.
    Play(0.6f);
    EXPECT_NEAR(armAt(), 6, 0.01f);
    EXPECT_NEAR(arm->tint.r, 0.4f, 0.01f);
    EXPECT_EQ(arm->face, "right");
    EXPECT_EQ(heard, "step half ");
    // At 1.1 seconds the clip is 0.1 into its second round, so the arm is back at 1 and the event
    // at time 0 comes again.
    Play(0.5f);
    EXPECT_NEAR(armAt(), 1, 0.01f);
    EXPECT_EQ(heard, "step half step ");

    animator->SetFloat("speed", 0);
    Frames();
    EXPECT_EQ(animator->current().name, "Idle");
    // Idle has no clip, so the arm blends back to where it rests. The blend takes 0.2 seconds:
    // after 0.1 it is still under way, after 0.3 it is over.
    Play(0.1f);
    EXPECT_GT(armAt(), 0); // on its way back to rest
    Play(0.2f);
    EXPECT_EQ(armAt(), 0);
    EXPECT_EQ(arm->face, "calm");
}

TEST_F(AnimatorTest, LayersPlayBesideEachOtherAndTriggersAreUsedOnce)
{
    animator->SetFloat("speed", 1);
    animator->SetTrigger("wave");
    // Wave needs mood 2, which is also the default. With 1 the transition is refused and the
    // trigger stays set until a transition uses it.
    animator->SetInteger("mood", 1);
    Frames(2);
    EXPECT_EQ(animator->current(1).name, "Rest");
    EXPECT_TRUE(animator->GetBool("wave"));
    animator->SetInteger("mood", 2);
    // 14 frames are 0.28 seconds, well inside the 0.5 of Wave. The arm has moved in the same time,
    // as the first layer walks on its own.
    Frames(14);
    EXPECT_EQ(animator->current(1).name, "Wave");
    EXPECT_FALSE(animator->GetBool("wave"));
    EXPECT_GT(hat->transform().localEuler().z, 1);
    EXPECT_GT(armAt(), 0);
    // Past the end of Wave, the hat is back at exactly 0.
    Play(0.4f);
    EXPECT_EQ(animator->current(1).name, "Rest");
    EXPECT_EQ(hat->transform().localEuler().z, 0);
}

TEST_F(AnimatorTest, SteppedByHandAndPlayedFromATime)
{
    // This is the animator's own rate, not the parameter "speed" set in the next line. At 0 not
    // even a transition whose condition holds is taken.
    animator->speed = 0;
    animator->SetFloat("speed", 1);
    Play(1);
    EXPECT_EQ(animator->current().name, "Idle");
    animator->Play("Walk", 0, 0.25f);
    animator->speed = 2;
    // At double speed 0.125 seconds count as 0.25. Added to the start at 0.25 this gives 0.5, half
    // of the way to 10.
    animator->Step(0.125f);
    EXPECT_NEAR(animator->current().time, 0.5f, 1e-5f);
    EXPECT_NEAR(armAt(), 5, 1e-3f);
    animator->Play(Animator::Hash("Idle"));
    EXPECT_EQ(animator->current().name, "Idle");
    // An unknown state leaves the current one playing.
    animator->Play("Nowhere");
    EXPECT_EQ(animator->current().name, "Idle");
}

TEST_F(AnimatorTest, SaysWhatIsWrongWithWhatWasAuthored)
{
    Log::Capture log;
    Animator& lost = SceneObject::Create("Lost").Add<Animator>();
    // Bad names the clip Lost in one of its states, so a single controller brings up the mistakes
    // of both. Its behaviour "Ear" is a registered type, but a component and no StateBehaviour, so
    // it is reported like a missing type.
    lost.SetController(Assets::Load<AnimatorController>("Bad"));
    Frames(2);
    for (const char* part :
         {"has no states", "no state \"B\"", "\"b\" names no parameter", "compares with no number",
          "behaviours[0]: needs a \"type\"", "no \"Tail\" with a field position", "has no keys",
          "needs keys of [time, value]"})
        EXPECT_TRUE(log.Has(part)) << part << "\n" << log.text;
}

TEST_F(AnimatorTest, StatesOfOneMachineTellWhenItIsEnteredAndLeft)
{
    animator->SetController(Assets::Load<AnimatorController>("Climber"));
    // Drops whatever the fixture's controller has said so far.
    heard.clear();
    // Up and Across share the machine Climb, so going from one to the other tells only the states.
    // The machine is entered before its first state and left after its last, when Walk takes over.
    for (const char* state : {"Up", "Across", "Walk"})
        animator->Play(state);
    EXPECT_EQ(heard, "+machine +up -up +across -across -machine ");
}
