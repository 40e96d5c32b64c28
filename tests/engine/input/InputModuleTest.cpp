/*
 * Checks that mouse, touch and gamepad input reaches the handlers of canvas objects. The fixture
 * builds an event system with an input module and a canvas covered by one listening image. Input
 * is fed, a frame lets the module pass it on, and the listener's record is compared. The last test
 * replaces the event system with one from an authored scene, whose module is driven by named
 * actions.
 */
#include "engine/input/InputModule.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Image.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class InputModuleTest : public World {
protected:
    // Writes down each call with its pointer id, so a list shows both the order and which pointer
    // it was.
    struct Listener : Component, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
        void OnPointerDown(const PointerEvent& event) override
        {
            heard.push_back("down " + std::to_string(event.pointerId));
        }
        void OnPointerUp(const PointerEvent& event) override
        {
            heard.push_back("up " + std::to_string(event.pointerId));
        }
        void OnPointerClick(const PointerEvent& event) override
        {
            heard.push_back("click " + std::to_string(event.pointerId));
        }

        std::vector<std::string> heard;
    };

    InputModuleTest()
    {
        SceneObject& events = SceneObject::Create("Events");
        events.Add<EventSystem>();
        events.Add<InputModule>();

        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<GraphicRaycaster>();
        SceneObject& area = SceneObject::Create("Area", &canvas);
        // Anchored to all corners with no size of its own added, the area fills the canvas, so the
        // tested points hit it.
        RectTransform::Of(area).SetAnchors({0, 0}, {1, 1});
        RectTransform::Of(area).SetSizeDelta({0, 0});
        area.Add<Image>();
        listener = &area.Add<Listener>();
        Frames(2);
    }

    // Runs the frame that delivers the input, then empties the record for the next check.
    std::vector<std::string> Heard()
    {
        Frames();
        return std::exchange(listener->heard, {});
    }

    Listener* listener;
};

TEST_F(InputModuleTest, TheMouseClicksAlsoWithinOneFrame)
{
    InputFeed::PointAt({50, 50});
    // Press and release fall before the same frame, and neither may swallow the other. The left
    // button is pointer -1, the right one -2.
    InputFeed::Press("<Mouse>/leftButton");
    InputFeed::Release("<Mouse>/leftButton");
    EXPECT_THAT(Heard(), ElementsAre("down -1", "up -1", "click -1"));
    InputFeed::Press("<Mouse>/rightButton");
    EXPECT_THAT(Heard(), ElementsAre("down -2"));
    // A lost device lets go of its button, but that is no click.
    InputFeed::Disconnect("Mouse");
    EXPECT_THAT(Heard(), ElementsAre("up -2"));
}

TEST_F(InputModuleTest, TouchesArePointersOfTheirOwn)
{
    // The pointer ids are counted from 0 and don't follow the numbers 77 and 78 of the fingers.
    InputFeed::TouchAt(77, {50, 50});
    InputFeed::TouchAt(78, {60, 60});
    EXPECT_THAT(Heard(), ElementsAre("down 0", "down 1"));
    InputFeed::LiftTouch(77);
    EXPECT_THAT(Heard(), ElementsAre("up 0", "click 0"));
    InputFeed::Disconnect("Touchscreen");
    EXPECT_THAT(Heard(), ElementsAre("up 1"));
    // After the reconnect the count starts at 0 again, and a touch that ends before the next frame
    // still clicks.
    InputFeed::TouchAt(1, {50, 50});
    InputFeed::LiftTouch(1);
    EXPECT_THAT(Heard(), ElementsAre("down 0", "up 0", "click 0"));
}

TEST_F(InputModuleTest, ShortPressesLeadAndAnswerToo)
{
    struct Control : Component, IMoveHandler, ISubmitHandler {
        void OnMove(MoveDirection direction) override
        {
            // Any other direction leaves a "?" in the text and so fails the comparison.
            told += direction == MoveDirection::Down ? "down " : "? ";
        }
        void OnSubmit() override { told += "submit "; }

        std::string told;
    };
    Author({{"Test.controls", R"({"maps": [{"name": "UI", "actions": [
                {"name": "Navigate", "type": "Value", "expectedControlType": "Vector2"},
                {"name": "Submit", "type": "Button", "expectedControlType": "Button"}], "bindings": [
                {"path": "<Gamepad>/dpad", "action": "Navigate"},
                {"path": "<Gamepad>/buttonSouth", "action": "Submit"}]}]})"},
            {"Test.scene.json", R"({"objects": [{"name": "Pads", "components": {
                "EventSystem": {}, "InputModule": {"actions": "Test.controls"}}}]})"}});
    // The fixture's own event system has to step aside first, so that the loaded one becomes the
    // current one and gets the selection.
    EventSystem::current()->object().SetActive(false);
    Scenes::Load("Test");
    Frames(5);
    Assets::Load<InputActions>("Test.controls")->Enable();
    auto& control = SceneObject::Create("Control").Add<Control>();
    EventSystem::current()->Select(&control.object());
    // Three short presses without a frame between them: two moves and a submit must all arrive, in
    // this order.
    for (const char* each : {"<Gamepad>/dpad/down", "<Gamepad>/dpad/down", "<Gamepad>/buttonSouth"}) {
        InputFeed::Press(each);
        InputFeed::Release(each);
    }
    Frames(60); // nothing is held: nothing repeats
    EXPECT_EQ(control.told, "down down submit ");
}
