/*
 * Checks how controls are found by path and how devices keep their state from frame to frame.
 * Devices are added directly or come with the first input fed to them, then a frame is run and the
 * state is read back. Touches and the choice of the current device depend on what happened in
 * which frame, so the Frames() calls are part of what is tested.
 */
#include "engine/World.h"
#include "engine/input/ControlPath.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/input/Touchscreen.h"
#include "engine/run/Time.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

class InputDeviceTest : public World {};

TEST_F(InputDeviceTest, PathsNameControlsByKindNameAndSign)
{
    // The order counts: <Pointer> finds the mouse before the touchscreen because it was added
    // first.
    InputDevices::Add("Mouse");
    InputDevices::Add("Keyboard");
    InputDevices::Add("XInputController");
    InputDevices::Add("Touchscreen");

    // Case doesn't matter, and a general kind finds the special device, whose controls still give
    // their path as <Gamepad>. Incomplete paths find nothing.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"<Gamepad>/buttonSouth", {"<Gamepad>/buttonSouth"}},
        {"<GamePad>/DPAD/up", {"<Gamepad>/dpad/up"}},
        {"<XInputController>/start", {"<Gamepad>/start"}},
        {"<DualShockGamepad>/start", {}},
        {"<Pointer>/position", {"<Mouse>/position", "<Touchscreen>/position"}},
        {"<Touchscreen>/touch1*/Press", {"<Touchscreen>/touch1/press"}},
        {"<Keyboard>/#(S)", {"<Keyboard>/s"}},
        {"<Keyboard>/shift", {"<Keyboard>/shift"}},
        {"<Keyboard>/", {}},
        {"<Keyboard>", {}},
        {"<Gamepad>/leftSL", {}},
        {"", {}},
        {"<", {}},
    };
    for (const auto& [path, expected] : cases) {
        std::vector<std::string> found;
        for (InputControl* control : ControlPath::Find(path))
            found.push_back(control->path());
        EXPECT_EQ(found, expected) << path;
    }
}

TEST_F(InputDeviceTest, AnyButtonHearsEveryDevice)
{
    InputAction any("any", "/*/<button>");
    any.Enable();
    for (const char* path :
         {"<Keyboard>/leftShift", "<Mouse>/rightButton", "<Gamepad>/dpad/up", "<Gamepad>/leftTrigger"}) {
        // Nothing is released in between, so each press must count although earlier ones are still
        // held.
        InputFeed::Press(path);
        Frames();
        EXPECT_TRUE(any.WasPressedThisFrame()) << path;
    }
}

TEST_F(InputDeviceTest, TouchesAreKeptInTheFrameInWhichTheyEnd)
{
    InputFeed::TouchAt(400, {10, 20});
    Frames();
    // Taken after the frame in which the finger came down; later moves must leave startTime at
    // this value.
    double start = Time::realNow();
    InputFeed::TouchAt(400, {30, 40});
    InputFeed::TouchAt(401, {5, 5});
    Frames();
    ASSERT_EQ(Touchscreen::touches().size(), 2u);
    Touch first = Touchscreen::touches()[0];
    EXPECT_EQ(first.id, 0);
    EXPECT_EQ(first.phase, Touch::Phase::Moved);
    EXPECT_EQ(first.startPosition, Vector2(10, 20));
    EXPECT_EQ(first.position, Vector2(30, 40));
    EXPECT_EQ(first.startTime, start);

    // A finger that comes at once gets another id than the one that is just going.
    InputFeed::LiftTouch(400);
    // The fingers 400, 401 and 402 become 0, 1 and 2: 0 is still listed as ended and can't be
    // given away.
    InputFeed::TouchAt(402, {1, 1});
    Frames();
    ASSERT_EQ(Touchscreen::touches().size(), 3u);
    EXPECT_EQ(Touchscreen::touches()[0].phase, Touch::Phase::Ended);
    EXPECT_EQ(Touchscreen::touches()[2].id, 2);
    Frames();
    EXPECT_EQ(Touchscreen::touches().size(), 2u);
    InputFeed::Disconnect("Touchscreen");
    EXPECT_THAT(Touchscreen::touches(), IsEmpty());
}

TEST_F(InputDeviceTest, ADisabledDeviceIsSilentAndTheLatestUsedIsCurrent)
{
    InputDevice& first = *InputDevices::Add("Gamepad");
    InputDevice& second = *InputDevices::Add("DualShockGamepad");
    EXPECT_EQ(InputDevices::Current("Gamepad"), &second);
    // Sent to the control itself, since a path with <Gamepad> would fit both devices.
    Input::Send(*first.Find("start"), {1, 0});
    Frames();
    EXPECT_EQ(InputDevices::Current("Gamepad"), &first);

    // Disabling lets go of the held button at once, without a frame.
    first.SetEnabled(false);
    EXPECT_FALSE(first.Find("start")->isPressed());
    Input::Send(*first.Find("start"), {1, 0});
    Frames();
    EXPECT_FALSE(first.Find("start")->isPressed());
}
