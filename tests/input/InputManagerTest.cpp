/*
 * Checks the game's real controls from the content directory through simulated devices. Input is
 * fed by path, frames are run, and the result is read either from the actions themselves or from
 * the names of the messages sent on the bus, which the fixture collects. The tests cover the
 * completeness of the controls, menu messages, switching player input off, single bindings and the
 * state of the touch device.
 */
#include "input/InputManager.h"
#include "core/bus/Messenger.h"
#include "engine/World.h"
#include "engine/input/InputFeed.h"
#include "input/touch/OrvanelTouchVirtualDevice.h"

#include <gmock/gmock.h>

#include <cstring>
#include <set>

using testing::ElementsAre;
using testing::IsEmpty;

struct GameContent : World {
    // The content is set in this base class because the derived fixture fetches its controls in a
    // member initialiser, which runs before its own constructor body.
    GameContent() { Files::SetContent(CONTENT_DIR); }
};

class InputManagerTest : public GameContent {
protected:
    InputManagerTest()
    {
        Messenger::Watch([this](const std::string& name) { sent.push_back(name); });
    }
    // The watcher holds a pointer to this fixture, so it is replaced before the list of names is
    // destroyed; a message sent during the base class's teardown would otherwise write into it.
    ~InputManagerTest() override { Messenger::Watch({}); }

    std::vector<std::string> Sent(float seconds = 0.02f)
    {
        // Handing out the list also empties it, so each expectation sees only the messages since
        // the last call.
        Play(seconds);
        return std::exchange(sent, {});
    }

    NewControls& controls = *InputManager::instance()->input();
    std::vector<std::string> sent;
};

TEST_F(InputManagerTest, TheControlsAreComplete)
{
    EXPECT_EQ(controls.asset.actions().size(), 38u);
    EXPECT_EQ(controls.asset.bindings().size(), 130u);
    EXPECT_EQ(controls.asset.schemes().size(), 4u);

    // A set drops duplicates, so 130 entries for 130 bindings prove that no two share an id.
    std::set<std::string> ids;
    for (const ActionMap::Place& place : controls.asset.bindings())
        ids.insert(place.binding().id);
    EXPECT_EQ(ids.size(), 130u);

    InputAction* action = nullptr;
    EXPECT_EQ(controls.FindBinding({"Gamepad", "<GamePad>/leftStick"}, action), 0);
    EXPECT_EQ(action, &controls.Roaming.Movement);
    EXPECT_EQ(controls.UI.Questlog.name(), "Quest log");
    EXPECT_THROW(controls.FindAction("Fly", true), std::invalid_argument);
}

TEST_F(InputManagerTest, TellsTheBusWhatIsDoneInMenus)
{
    InputFeed::Press("<Keyboard>/escape");
    // The press reports the start of the hold at once; its completion comes only while the key
    // stays down for the further 2.1 seconds. Letting go after that sends nothing, whereas an
    // early release sends a cancel.
    EXPECT_THAT(Sent(),
                ElementsAre("NUiInputAnyPerformed", "NUiInputCancelPerformed", "NUiInputCancelHoldStarted"));
    EXPECT_THAT(Sent(2.1f), ElementsAre("NUiInputCancelHoldPerformed"));
    InputFeed::Release("<Keyboard>/escape");
    EXPECT_THAT(Sent(), IsEmpty());
    InputFeed::Press("<Gamepad>/buttonSouth");
    // The names sent by the press are thrown away, to leave only those of the release for the next
    // check.
    Sent();
    InputFeed::Release("<Gamepad>/buttonSouth");
    EXPECT_THAT(Sent(), ElementsAre("NUiInputSubmitHoldCanceled"));
}

TEST_F(InputManagerTest, PlayerInputIsSwitchedApartFromMenus)
{
    // Switching off twice and on once must end with player input on, so the calls are not counted
    // against each other.
    InputManager::DisablePlayerInput();
    InputManager::DisablePlayerInput();
    InputFeed::Press("<Keyboard>/space");
    EXPECT_THAT(Sent(), ElementsAre("NUiInputAnyPerformed"));
    // Space drives both actions, which shows that only the player's half is off.
    EXPECT_FALSE(controls.Roaming.Jump.isPressed());
    EXPECT_TRUE(controls.UI.Submit.isPressed());
    InputFeed::Release("<Keyboard>/space");
    InputManager::EnablePlayerInput();
    Frames();
    InputFeed::Press("<Keyboard>/space");
    Frames();
    EXPECT_TRUE(controls.Roaming.Jump.isPressed());
}

TEST_F(InputManagerTest, EveryRebindableControlWorksItsAction)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<Keyboard>/s", "Roaming/Interact"},
        {"<Gamepad>/leftTrigger", "Roaming/Sprint"},
        {"<Keyboard>/rightShift", "Roaming/Sprint"},
        {"<Mouse>/leftButton", "Roaming/Click"},
        {"<Gamepad>/rightTrigger", "Harmonica/Play"},
        {"<Gamepad>/buttonNorth", "Harmonica/Next Instrument"},
        {"<Gamepad>/rightShoulder", "UI/MainTabs"},
        {"<Keyboard>/leftArrow", "UI/SelectableScrollLeft"},
        {"<Gamepad>/dpad/up", "UI/Quest log"},
        {"<Gamepad>/dpad/up", "UI/Navigate"},
        {"<Gamepad>/rightStick/left", "UI/Navigate"},
        {"<Joystick>/stick/left", "UI/Navigate"},
        {"<OrvanelTouchVirtualDevice>/Harmonica", "Harmonica/Harmonica"},
        {"<OrvanelTouchVirtualDevice>/run", "Roaming/Sprint"},
        {"<OrvanelTouchVirtualDevice>/virtualJoystick", "Roaming/Movement"},
    };
    for (const auto& [path, action] : cases) {
        ASSERT_TRUE(InputFeed::Press(path)) << path;
        Frames();
        EXPECT_TRUE(controls.FindAction(action)->isPressed()) << path << " " << action;
        // Several actions occur more than once in the table, Sprint and Navigate three times each.
        // A control left pressed would let a later case pass without its own binding.
        InputFeed::Release(path);
        Frames();
        EXPECT_FALSE(controls.FindAction(action)->isPressed()) << path << " " << action;
    }
}

TEST_F(InputManagerTest, TheTouchDeviceKeepsItsRecord)
{
    // There is no current device until the first input for it arrives.
    EXPECT_EQ(OrvanelTouchVirtualDevice::current(), nullptr);
    InputFeed::Press("<OrvanelTouchVirtualDevice>/buttonJump");
    // This vector is longer than 1, and the record must keep it as it is, neither scaled nor
    // clamped.
    InputFeed::Set("<OrvanelTouchVirtualDevice>/virtualJoystick", {0.5f, -1});
    Frames();

    auto& device = *OrvanelTouchVirtualDevice::current();
    EXPECT_EQ(device.layout().format(), 0x4F52564Eu);
    struct {
        uint32_t buttons;
        float x, y;
    } record;
    // The size is asserted before the copy, which reads exactly that many bytes: four for the
    // buttons and four for each float, 12 in all.
    ASSERT_EQ(device.state().size(), sizeof record);
    memcpy(&record, device.state().data(), sizeof record);
    // Jump is bit 2 of the mask, so with nothing else pressed the value is 4.
    EXPECT_EQ(record.buttons, 1u << 2);
    EXPECT_EQ(record.x, 0.5f);
    EXPECT_EQ(record.y, -1);

    using Button = OrvanelTouchVirtualDevice::OrvanelVirtualButtons;
    EXPECT_EQ(&device[Button::Jump], &device.buttonJump());
    EXPECT_THROW(device[Button::Flute], std::invalid_argument);
}
