/*
 * Checks how a user picks a control scheme by the devices at hand and by those used. The fixture
 * authors two schemes, Pad and Desk, and connects mouse and keyboard before the scene loads, so
 * the user starts with Desk. The tests then press, move and unplug devices and watch the scheme,
 * the device list and the two events.
 */
#include "engine/input/InputUser.h"
#include "engine/World.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"

class InputUserTest : public World {
protected:
    InputUserTest()
    {
        Author({{"Test.controls", R"({"maps": [], "controlSchemes": [
                    {"name": "Pad", "devices": [{"devicePath": "<Gamepad>", "isOptional": true}]},
                    {"name": "Desk", "devices": [{"devicePath": "<Keyboard>"}, {"devicePath": "<Mouse>"}]}]})"},
                {"Test.scene.json", R"({"objects": [{"name": "User", "components": {
                    "InputUser": {"actions": "Test.controls"}}}]})"}});
        InputFeed::Connect("Mouse");
        InputFeed::Connect("Keyboard");
        Scenes::Load("Test");
        Frames(5);
        user = Scenes::Get<InputUser>();
    }

    InputUser* user = nullptr;
};

TEST_F(InputUserTest, APressChangesTheSchemeButMovementDoesNot)
{
    ASSERT_TRUE(user);
    EXPECT_EQ(user->currentControlScheme(), "Desk");
    EXPECT_EQ(user->devices().size(), 2u);
    // A stick that moves, or a mouse further down, is no press and leaves the scheme alone.
    InputFeed::Set("<Gamepad>/leftStick", {1, 0});
    Frames();
    EXPECT_EQ(user->currentControlScheme(), "Desk");
    InputFeed::Press("<Gamepad>/buttonSouth");
    Frames();
    EXPECT_EQ(user->currentControlScheme(), "Pad");
    InputFeed::PointAt({5, 5});
    Frames();
    EXPECT_EQ(user->currentControlScheme(), "Pad");
    InputFeed::Disconnect("Gamepad"); // there is nothing else to go by
    InputFeed::PointAt({6, 6});
    Frames();
    EXPECT_EQ(user->currentControlScheme(), "Desk");
}

TEST_F(InputUserTest, TellsWhenItsDeviceIsLostAndComesBack)
{
    ASSERT_TRUE(user);
    std::string heard;
    user->onDeviceLost.Add(user, [&] { heard += "lost "; });
    user->onDeviceRegained.Add(user, [&] { heard += "regained "; });
    InputFeed::Press("<Gamepad>/buttonSouth");
    Frames();
    // The user is on Pad, so losing the keyboard isn't told, but it rules out Desk as a way out.
    InputFeed::Disconnect("Keyboard");
    InputFeed::Disconnect("Gamepad");
    EXPECT_TRUE(user->devices().empty());
    // Another kind of gamepad will do as well. Both events have come without a frame.
    InputFeed::Connect("DualShockGamepad");
    EXPECT_EQ(heard, "lost regained ");
}
