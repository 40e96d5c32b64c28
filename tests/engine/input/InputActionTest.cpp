/*
 * Feeds made-up device input into a set of actions parsed from JSON and checks the events and
 * states that come out. The fixture enables the actions and turns what Input::onAction tells into
 * lines such as "Jump started space". A test feeds input, then calls Heard(), which runs a frame
 * and hands over the lines gathered since the last call. The order of the lines matters as much as
 * their content, and an empty list proves that an input was rightly ignored.
 */
#include "engine/World.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

class InputActionTest : public World {
protected:
    // Space is bound to Jump twice on purpose: one press must still perform it once. The parts of
    // a composite follow the line that opens it, and each names the role it fills. The ids are
    // what stored overrides are matched by.
    static constexpr const char* definition = R"json({
        "name": "Test",
        "maps": [{
            "name": "Walk",
            "actions": [
                {"name": "Move", "type": "Value", "processors": "StickDeadzone", "initialStateCheck": true},
                {"name": "Jump", "type": "Button"},
                {"name": "Debug", "type": "Button"},
                {"name": "Skip", "type": "Button"},
                {"name": "Report", "type": "Button"},
                {"name": "Click", "type": "PassThrough"}
            ],
            "bindings": [
                {"id": "m0", "action": "Move", "path": "<Gamepad>/leftStick"},
                {"id": "m1", "action": "Move", "path": "2DVector", "isComposite": true},
                {"id": "m2", "action": "Move", "path": "<Keyboard>/upArrow", "name": "up", "isPartOfComposite": true},
                {"id": "m3", "action": "Move", "path": "<Keyboard>/rightArrow", "name": "right", "isPartOfComposite": true},
                {"id": "j0", "action": "Jump", "path": "<Keyboard>/space"},
                {"id": "j1", "action": "Jump", "path": "<Keyboard>/space"},
                {"id": "j2", "action": "Jump", "path": "<Gamepad>/buttonSouth"},
                {"id": "d0", "action": "Debug", "path": "TwoModifiers", "isComposite": true},
                {"id": "d1", "action": "Debug", "path": "<Gamepad>/leftShoulder", "name": "modifier1", "isPartOfComposite": true},
                {"id": "d2", "action": "Debug", "path": "<Gamepad>/rightShoulder", "name": "modifier2", "isPartOfComposite": true},
                {"id": "d3", "action": "Debug", "path": "<Gamepad>/start", "name": "binding", "isPartOfComposite": true},
                {"id": "s0", "action": "Skip", "path": "<Keyboard>/escape", "interactions": "Hold(duration=2)"},
                {"id": "r0", "action": "Report", "path": "<Touchscreen>/primaryTouch/tap", "interactions": "MultiTap(tapCount=3)"},
                {"id": "c0", "action": "Click", "path": "<Touchscreen>/touch*/press"}
            ]
        }]
    })json";

    // The set has to be enabled, since disabled actions tell nothing.
    InputActionTest()
    {
        std::string problem;
        actions = InputActions::Parse(definition, problem);
        actions->Enable();
        Input::onAction().Add(nullptr, [this](const ActionEvent& event) {
            // Indexed with the number of the phase, so the words must stay in the order of the
            // enumeration.
            static constexpr const char* phases[] = {"started", "performed", "canceled"};
            heard.push_back(event.action.name() + " " + phases[int(event.phase)] + " " +
                            event.control.name());
        });
    }

    // Dereferences what is found, so the name has to be one from the definition.
    InputAction& Action(const char* name) { return *actions->FindAction(name); }

    // The frame comes first, so a check of WasPressedThisFrame right after this call looks at the
    // same frame as the events. Emptying the list keeps one step's events out of the next step's
    // expectation.
    std::vector<std::string> Heard()
    {
        Frames();
        return std::exchange(heard, {});
    }

    std::unique_ptr<InputActions> actions;
    std::vector<std::string> heard;
};

TEST_F(InputActionTest, AButtonPerformsOnEachPressAndIsCanceledWithTheLastRelease)
{
    InputFeed::Press("<Keyboard>/space");
    EXPECT_THAT(Heard(), ElementsAre("Jump started space", "Jump performed space"));
    EXPECT_TRUE(Action("Jump").WasPressedThisFrame());
    // Jump is already started, so a second control adds only another "performed".
    InputFeed::Press("<Gamepad>/buttonSouth");
    EXPECT_THAT(Heard(), ElementsAre("Jump performed buttonSouth"));
    // One of two held controls is let go: no event, and the action stays pressed.
    InputFeed::Release("<Keyboard>/space");
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_TRUE(Action("Jump").isPressed());
    InputFeed::Release("<Gamepad>/buttonSouth");
    EXPECT_THAT(Heard(), ElementsAre("Jump canceled buttonSouth"));
    EXPECT_TRUE(Action("Jump").WasReleasedThisFrame());
    // The release counts for one frame only; the next one must have forgotten it.
    Frames();
    EXPECT_FALSE(Action("Jump").WasReleasedThisFrame());
}

TEST_F(InputActionTest, AValueFollowsTheStrongestControl)
{
    InputFeed::Set("<Gamepad>/leftStick", {0.1f, 0}); // within the dead zone
    EXPECT_THAT(Heard(), IsEmpty());
    InputFeed::Set("<Gamepad>/leftStick", {0.5f, 0});
    EXPECT_THAT(Heard(), ElementsAre("Move started leftStick", "Move performed leftStick"));
    // The key gives a vector of length 1, which beats the stick at 0.5. The value is taken from
    // the stronger one, not added up.
    InputFeed::Press("<Keyboard>/upArrow");
    Frames();
    EXPECT_EQ(Action("Move").Read(), Vector2(0, 1));
    // Up and right together are brought back to length 1, so x is 1/√2 = 0.7071 and not 1.
    InputFeed::Press("<Keyboard>/rightArrow");
    Frames();
    EXPECT_NEAR(Action("Move").Read().x, 0.7071f, 0.001f);
    // With the keys up, the stick leads again. It is still at a raw 0.5, which its dead zone
    // processor makes smaller.
    InputFeed::Release("<Keyboard>/upArrow");
    InputFeed::Release("<Keyboard>/rightArrow");
    Frames();
    EXPECT_LT(Action("Move").Read().x, 0.5f);
    // Drops the events gathered so far, so that only the cancel is left to compare.
    Heard();
    InputFeed::Set("<Gamepad>/leftStick", {0, 0});
    EXPECT_THAT(Heard(), ElementsAre("Move canceled leftStick"));
}

TEST_F(InputActionTest, ModifiersMustBeHeldAndTheLastPressCounts)
{
    // The main button goes down before its modifiers, which alone does nothing. The press that
    // completes the set performs the action, whichever it is, and the event names that control:
    // rightShoulder here, not start.
    InputFeed::Press("<Gamepad>/start");
    InputFeed::Press("<Gamepad>/leftShoulder");
    EXPECT_THAT(Heard(), IsEmpty());
    InputFeed::Press("<Gamepad>/rightShoulder");
    EXPECT_THAT(Heard(), ElementsAre("Debug started rightShoulder", "Debug performed rightShoulder"));
    InputFeed::Release("<Gamepad>/start");
    EXPECT_THAT(Heard(), ElementsAre("Debug canceled start"));
}

TEST_F(InputActionTest, AHoldTakesItsRealTimeAlsoWhilePaused)
{
    // Stops game time; the two seconds of the hold must run on regardless.
    Time::SetScale(0);
    InputFeed::Press("<Keyboard>/escape");
    EXPECT_THAT(Heard(), ElementsAre("Skip started escape"));
    // 1.9 of 2 seconds: let go too early, the hold is canceled without having performed.
    Play(1.9f);
    InputFeed::Release("<Keyboard>/escape");
    EXPECT_THAT(Heard(), ElementsAre("Skip canceled escape"));
    InputFeed::Press("<Keyboard>/escape");
    // 2.1 seconds are enough. The hold performs while the key is still down, and the release
    // afterwards adds no "canceled".
    Play(2.1f);
    InputFeed::Release("<Keyboard>/escape");
    EXPECT_THAT(Heard(), ElementsAre("Skip started escape", "Skip performed escape"));
}

TEST_F(InputActionTest, TapsCountOnlyInAQuickSeries)
{
    // Touch and lift get a frame each; the pause is what separates this tap from the next.
    auto tap = [&](float pause) {
        InputFeed::TouchAt(7, {50, 50});
        Frames();
        InputFeed::LiftTouch(7);
        Frames();
        Play(pause);
    };
    // Click listens to the same touches and would mix its events into the list.
    Action("Click").Disable();
    tap(0.1f);
    // The full second after the second tap ends the series before the third tap comes, so it is
    // canceled.
    tap(1);
    EXPECT_THAT(Heard(), ElementsAre("Report started primaryTouch/tap", "Report canceled primaryTouch/tap"));
    // Three taps with 0.1 seconds between them: the first starts the series, the third performs
    // it.
    tap(0.1f);
    tap(0.1f);
    tap(0);
    EXPECT_THAT(Heard(), ElementsAre("Report started primaryTouch/tap", "Report performed primaryTouch/tap"));
}

TEST_F(InputActionTest, PassThroughTellsEachControlApart)
{
    Action("Report").Disable();
    // All three changes fall before one frame and must still be told singly and in order. A
    // PassThrough action knows no "started" or "canceled": the lift of the first finger is one
    // more "performed" of touch0.
    InputFeed::TouchAt(1, {10, 10});
    InputFeed::TouchAt(2, {20, 20});
    InputFeed::LiftTouch(1);
    EXPECT_THAT(Heard(), ElementsAre("Click performed touch0/press", "Click performed touch1/press",
                                     "Click performed touch0/press"));
}

TEST_F(InputActionTest, NothingStaysPressedWhenItsDeviceOrItsMapGoes)
{
    InputFeed::Press("<Gamepad>/buttonSouth");
    Heard();
    InputFeed::Disconnect("Gamepad");
    EXPECT_THAT(Heard(), ElementsAre("Jump canceled buttonSouth"));
    EXPECT_FALSE(Action("Jump").isPressed());

    InputFeed::Press("<Keyboard>/space");
    InputFeed::Press("<Keyboard>/upArrow");
    Heard();
    // Both actions fall back at once, before a frame has run. Their events come in the order of
    // the definition, Move before Jump, although space was pressed first.
    actions->FindMap("Walk")->Disable();
    EXPECT_EQ(Action("Move").Read(), Vector2(0, 0));
    EXPECT_THAT(Heard(), ElementsAre("Move canceled upArrow", "Jump canceled space"));

    // What is still held moves again, but doesn't jump again.
    actions->FindMap("Walk")->Enable();
    // Move has initialStateCheck set in the definition and so takes up the held key; Jump hasn't
    // and waits for a new press.
    EXPECT_THAT(Heard(), ElementsAre("Move started upArrow", "Move performed upArrow"));
}

TEST_F(InputActionTest, AHandlerMaySwitchItsOwnMapOff)
{
    // Switches everything off in the middle of a press being told. "canceled" then takes the place
    // of "performed", and the arrow key pressed afterwards finds no action enabled.
    Action("Jump").started.Add(nullptr, [this](const ActionEvent&) { actions->Disable(); });
    InputFeed::Press("<Keyboard>/space");
    InputFeed::Press("<Keyboard>/upArrow");
    EXPECT_THAT(Heard(), ElementsAre("Jump started space", "Jump canceled space"));
}

TEST_F(InputActionTest, ACapturedPressReachesNoAction)
{
    std::string captured;
    // Returning true keeps the press from the actions. The callback replaces itself with an empty
    // one, so it takes a single press.
    Input::Capture([&](InputControl& control) {
        captured = control.path();
        Input::Capture({});
        return true;
    });
    InputFeed::Press("<Keyboard>/space");
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(captured, "<Keyboard>/space");
    // The release that belongs to the captured press is silent too; only the next press jumps.
    InputFeed::Release("<Keyboard>/space");
    EXPECT_THAT(Heard(), IsEmpty());
    InputFeed::Press("<Keyboard>/space");
    EXPECT_THAT(Heard(), ElementsAre("Jump started space", "Jump performed space"));
}

TEST_F(InputActionTest, OverridesReplaceControlsAndAreStoredAsText)
{
    // The index counts Jump's own bindings: 0 is j0 and 1 is j1. Both are bound to space, so both
    // must be replaced before space stops jumping.
    Action("Jump").OverrideBinding(0, "<Keyboard>/j");
    Action("Jump").OverrideBinding(1, "<Keyboard>/"); // nothing
    std::string stored = actions->SaveOverrides();
    // Only overridden bindings are stored, so j2 is missing. What an override leaves alone is
    // written as the text "null".
    EXPECT_EQ(
        stored,
        R"({"bindings":[)"
        R"({"action":"Walk/Jump","id":"j0","path":"<Keyboard>/j","interactions":"null","processors":"null"},)"
        R"({"action":"Walk/Jump","id":"j1","path":"<Keyboard>/","interactions":"null","processors":"null"}]})");
    InputFeed::Press("<Keyboard>/space");
    EXPECT_THAT(Heard(), IsEmpty());

    actions->RemoveOverrides();
    EXPECT_EQ(actions->SaveOverrides(), "");
    actions->LoadOverrides(stored);
    InputFeed::Press("<Keyboard>/j");
    EXPECT_THAT(Heard(), ElementsAre("Jump started j", "Jump performed j"));
}

TEST_F(InputActionTest, DamagedOverridesKeepWhatCanBeRead)
{
    Log::Capture log;
    // A number instead of an entry, an unknown id and a path that is no text are passed over one
    // by one; the last entry still takes effect.
    actions->LoadOverrides(R"({"bindings":[4,{"id":"gone","path":"<Keyboard>/x"},{"id":"j0","path":7},)"
                           R"({"id":"j2","path":"<Gamepad>/buttonEast"}]})");
    EXPECT_TRUE(log.Has("gone"));
    EXPECT_EQ(Action("Jump").bindings()[0].effectivePath(), "<Keyboard>/space");
    EXPECT_EQ(Action("Jump").bindings()[2].effectivePath(), "<Gamepad>/buttonEast");

    // Text that breaks off is refused as a whole, and the override loaded before goes with it: j2
    // is back at buttonSouth.
    actions->LoadOverrides(R"({"bindings":[{"id")");
    EXPECT_TRUE(log.Has("default ones"));
    EXPECT_EQ(Action("Jump").bindings()[2].effectivePath(), "<Gamepad>/buttonSouth");
}
