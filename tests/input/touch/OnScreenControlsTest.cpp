/*
 * Presses, drags and hides the controls of a small authored HUD and checks what reaches the input
 * actions and the layout. The fixture loads the scene and keeps the shared controls pointer. The
 * tests call the pointer handlers directly and let frames run between such a call and the reading
 * of an action.
 */
#include "engine/World.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/window/Screen.h"
#include "input/GameControls.h"
#include "input/InputManager.h"
#include "input/touch/OnScreenButtons.h"
#include "input/touch/OrvanelVirtualJoystick.h"
#include "input/touch/UIPositioner.h"

class OnScreenControlsTest : public World {
protected:
    OnScreenControlsTest()
    {
        Author({{"Hud.scene.json", R"({"objects": [
                    {"name": "Jump", "components": {"OrvanelOnScreenButton": {"controlPath": "<OrvanelTouchVirtualDevice>/buttonJump"}}},
                    {"name": "Play", "components": {"OrvanelVirtualButton": {"controlPath": "<OrvanelTouchVirtualDevice>/buttonPlayMusic"}}},
                    {"name": "Stick", "components": {"OrvanelVirtualJoystick": {"controlPath": "<OrvanelTouchVirtualDevice>/virtualJoystick"}}},
                    {"name": "Canvas", "components": {"Canvas": {}}, "children": [
                        {"name": "Map", "components": {"RectTransform": {}, "UIPositioner": {
                            "screenPos": "bottomRight", "relativePosition": [-50, 50]}}}]}]})"}});
        AddGameControls();
        // The size is set before the scene loads; the coordinates expected of the positioned
        // element come from it.
        Screen::SetSize(1920, 1080);
        controls = InputManager::instance()->input();
        Scenes::Load("Hud");
        Frames(5);
    }

    template <class T>
    T& The()
    {
        return *Scenes::Get<T>(true);
    }

    NewControls* controls = nullptr;
};

TEST_F(OnScreenControlsTest, ButtonsPressAndNeverStayPressed)
{
    auto& button = The<OrvanelOnScreenButton>();
    InputAction& jump = controls->Roaming.Jump;
    button.OnPointerDown({});
    Frames();
    EXPECT_TRUE(jump.isPressed());
    button.OnPointerDown({}); // a second finger presses anew
    Frames();
    EXPECT_TRUE(jump.WasPressedThisFrame());
    // Neither press was released, so hiding the button has to end them.
    button.object().SetActive(false);
    Frames();
    EXPECT_FALSE(jump.isPressed());
}

TEST_F(OnScreenControlsTest, AClickIsDownForOneFrame)
{
    The<OrvanelVirtualButton>().Click();
    Frames();
    EXPECT_TRUE(controls->Harmonica.Play.isPressed());
    // No release is sent here; the click ends by itself when the next frame runs.
    Frames();
    EXPECT_FALSE(controls->Harmonica.Play.isPressed());
}

TEST_F(OnScreenControlsTest, TheJoystickFollowsTheFirstFinger)
{
    auto& stick = The<OrvanelVirtualJoystick>();
    auto movement = [&] {
        Frames(2);
        return controls->Roaming.Movement.Read();
    };
    PointerEvent first{.pointerId = 0, .pressPosition = {100, 100}};
    stick.OnPointerDown(first);
    // 270 pixels is a quarter of the 1080 screen height, and it is expected to give full
    // deflection.
    first.position = {100, 100 + 270}; // straight up
    stick.OnPointerMove(first);
    EXPECT_EQ(movement(), Vector2(0, 1));

    // This finger pulls 500 pixels down, so a stick that followed it would no longer read (0, 1).
    PointerEvent second{.pointerId = 1, .position = {500, 0}, .pressPosition = {500, 500}};
    stick.OnPointerDown(second);
    stick.OnPointerMove(second);
    EXPECT_EQ(movement(), Vector2(0, 1));

    // A designer's event lets go for both.
    for (int finger : {0, 1})
        stick.type().FindCall("OnPointerExit")->call(static_cast<Object*>(&stick), Json(finger));
    EXPECT_EQ(movement(), Vector2(0, 0));
    stick.OnPointerDown(first);
    stick.OnPointerMove(first);
    EXPECT_EQ(movement(), Vector2(0, 1));

    // The touch HUD hides under the fingers.
    stick.object().SetActive(false);
    EXPECT_EQ(movement(), Vector2(0, 0));
    stick.object().SetActive(true);
    // Showing the stick again must not bring back the old deflection, though no finger was
    // reported lifted.
    EXPECT_EQ(movement(), Vector2(0, 0));
}

TEST_F(OnScreenControlsTest, APositionedElementHangsOnItsCorner)
{
    RectTransform& place = RectTransform::Of(The<UIPositioner>().object());
    // The bottom right corner lies at (960, -540) from the centre of the screen; adding (-50, 50)
    // gives (910, -490).
    EXPECT_EQ(place.anchoredPosition(), Vector2(910, -490));
}
