/*
 * Puts simulated fingers on the game's touch controls and checks which input actions, icons and
 * positions result. The fixture sets a fixed screen size, adds an input module to the event system
 * and clones the controls under the root. Button tests go the whole way from a touch at a button's
 * position to the state of an action, while the stick test calls the joystick callback that
 * PlayerInput hands out. Frames have to run between a touch and its check.
 */
#include "ui/UIWorld.h"

#include "core/messages/PlayerMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectTransform.h"
#include "engine/input/InputFeed.h"
#include "engine/input/InputModule.h"
#include "engine/window/Screen.h"
#include "input/InputManager.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "player/PlayerInput.h"
#include "progress/inventory/InventorySaveDataManager.h"
#include "progress/inventory/ItemId.h"
#include "screens/hud/OrvanelMobileJoystick.h"
#include "text/settings/SettingsManager.h"
#include "tunes/Tune.h"

/// The game's own touch controls, worked by fingers.
class TouchControlsTest : public UIWorld {
protected:
    TouchControlsTest()
    {
        Files::SetContent(CONTENT_DIR);
        Screen::SetSize(1920, 1080);
        events->object().Add<InputModule>();
        input = InputManager::instance()->input();
        controls = &Clone(*Assets::Load<SceneObject>("templates/ui/Touch Controls"), root);
        Frames(2);
    }

    // The position is used as a touch point without conversion, so the controls' world coordinates
    // have to match screen pixels.
    Vector2 PlaceOf(const char* name) const { return Vector2(controls->Find(name)->transform().position()); }

    /// Whether a finger on that button presses the action.
    bool Presses(const char* button, const InputAction& action)
    {
        InputFeed::TouchAt(1, PlaceOf(button));
        Frames(2);
        bool isPressed = action.isPressed();
        InputFeed::LiftTouch(1);
        Frames(2);
        // The action must be down under the finger and up again after it lifts, so an action that
        // is stuck down doesn't pass as a press.
        return isPressed && !action.isPressed();
    }

    NewControls* input;
    SceneObject* controls;
};

TEST_F(TouchControlsTest, ButtonsWorkTheGamesActions)
{
    EXPECT_TRUE(Presses("Jump", input->Roaming.Jump));
    EXPECT_TRUE(Presses("Run", input->Roaming.Sprint));

    // There has to be something to do.
    for (auto [nearby, isUseful] : {std::pair(MobileInteractTypes::Jump, false),
                                    {MobileInteractTypes::Talk, true},
                                    {MobileInteractTypes::None, false}}) {
        // None comes after Talk on purpose: the button has to be switched off again, not merely
        // start out that way.
        Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = nearby});
        EXPECT_EQ(Presses("Interact", input->Roaming.Interact), isUseful);
        // The flag converts to a number in this comparison, so a useful button must have an alpha
        // of exactly 1 and a useless one 0.
        EXPECT_EQ(controls->Find("Interact")->Get<CanvasGroup>()->alpha(), isUseful);
    }
}

TEST_F(TouchControlsTest, MusicHasItsButtonsOnceThereIsAnInstrument)
{
    InventorySaveDataManager::Initialise();
    Frames(2);
    EXPECT_FALSE(controls->Find("Music")->activeSelf());
    ItemId* flute = Assets::Load<ItemId>("items/Flute");
    InventorySaveDataManager::AddItem(flute, 1);
    Play(2);
    // The flute is the only instrument added so far, and it is played through the action in the
    // Harmonica map.
    EXPECT_TRUE(Presses("Music/Play", input->Harmonica.Play));
    EXPECT_FALSE(controls->Find("Music/Next")->activeSelf()) << "there is no next one";
    InventorySaveDataManager::AddItem(Assets::Load<ItemId>("items/Drum"), 1);
    Play(2);
    EXPECT_TRUE(Presses("Music/Next", input->Harmonica.NextInstrument));
}

TEST_F(TouchControlsTest, TheInstrumentIsShownThoughItWasChosenWithAnotherDevice)
{
    SceneObject& panel = Clone(*Assets::Load<SceneObject>("templates/screens/Touch"), root);
    ASSERT_FALSE(panel.Find("Touch Controls")->activeSelf());
    auto& icon = *panel.Find("Touch Controls/Music/Play/Instrument")->Get<Image>();
    EXPECT_EQ(icon.sprite(), Assets::Load<ItemId>("items/Harmonica")->guiData().sprite);
    // The controls are inactive and no frame passes before the check, so the icon must change
    // during the dispatch itself.
    Messenger::Dispatch(NPlayerChangedSelectedTune{.tune = Tune::Scare});
    EXPECT_EQ(icon.sprite(), Assets::Load<ItemId>("items/Drum")->guiData().sprite);
}

TEST_F(TouchControlsTest, TheStickIsDrawnWhereTheFingerWorksIt)
{
    Vector2 rest = PlaceOf("Stick/Ring");
    auto& move = PlayerInput::JoystickInputUpdate();
    // The first point is where the finger went down and the second is where it is now. 100 to the
    // side is within the knob's reach, so the knob sits right under the finger.
    move({500, 400}, {600, 400});
    EXPECT_EQ(PlaceOf("Stick/Ring"), Vector2(500, 400));
    EXPECT_EQ(PlaceOf("Stick/Knob"), Vector2(600, 400));
    // The finger is 300 above the ring, but the knob stops at 400 + 140 = 540.
    move({500, 400}, {500, 700});
    EXPECT_EQ(PlaceOf("Stick/Knob"), Vector2(500, 540));
    // Two zero points mean that no finger is on the stick, which sends both parts back to rest.
    move({}, {});
    EXPECT_EQ(PlaceOf("Stick/Ring"), rest);
    EXPECT_EQ(PlaceOf("Stick/Knob"), rest);

    auto* stick = controls->Find("Stick")->Get<OrvanelMobileJoystick>();
    SettingsManager::Initialise();
    SettingsManager::joystickEnabled = false;
    // Show follows the setting: with the joystick off it makes the stick go away, though not at
    // once, so the ring is still active until some time has passed.
    stick->Show();
    EXPECT_TRUE(controls->Find("Stick/Ring")->activeSelf());
    Play(0.6f);
    EXPECT_FALSE(controls->Find("Stick/Ring")->activeSelf());
    SettingsManager::joystickEnabled = true;
    stick->Show();
    Play(0.6f);
    EXPECT_TRUE(controls->Find("Stick/Ring")->activeSelf());
    EXPECT_EQ(controls->Find("Stick")->Get<CanvasGroup>()->alpha(), 1);
}
