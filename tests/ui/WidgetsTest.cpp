/*
 * Tests the smaller widgets: a text carousel, a toggle, growing controls and layout helpers that
 * keep things inside a given space. Objects are mostly built from authored JSON, so the names in
 * it connect a widget to its children as in real content. A Hand component answers the query for
 * the current device, because several widgets act differently for a mouse than for keys or a
 * gamepad. Input arrives through clicks, key presses or the selection, and the results are read
 * from texts, sizes and positions after some frames.
 */
#include "UIWorld.h"
#include "core/messages/ScreenMessages.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "engine/text/Label.h"
#include "engine/window/Screen.h"
#include "input/InputManager.h"
#include "input/navigation/ControllerType.h"
#include "ui/buttons/StandardToggleButton.h"
#include "ui/layout/FittingWidgets.h"
#include "ui/layout/ScrollByNavigate.h"
#include "ui/widgets/GrowingControls.h"
#include "ui/widgets/TextCarousel.h"

/// Says which device is in the player's hand.
struct Hand : Component {
    // A test changes this before it acts; the answer is given afresh on each query.
    ControllerType type = ControllerType::Gamepad;

    void OnCreate() override { Messenger::AddPersistentListener<QConsoleType, &Hand::Answer>(this); }
    // The asker reads the answer from the message itself, so it is written into the query and
    // nothing is sent back.
    void Answer(QConsoleType& query) { query.controllerType = type; }
};

class WidgetsTest : public UIWorld {
protected:
    WidgetsTest()
    {
        Files::SetContent(CONTENT_DIR);
        Screen::SetSize(1000, 500);
        Frames();
    }

    // The object wakes only after the builder has finished, when all its children are in place and
    // can be referred to by name.
    SceneObject& Build(const char* authored)
    {
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(authored), root);
        builder.Finish();
        made.Awaken();
        return made;
    }

    Hand& hand = root->Add<Hand>();
};

// ---- Carousel ----

class CarouselTest : public WidgetsTest {
protected:
    CarouselTest()
    {
        carousel.AddOptions({"a", "b", "c"});
        carousel.onIndexChanged.Add(&carousel, [this](int index) { told = index; });
        carousel.SetInteractable(true);
        Frames();
    }

    // The frames after the release let the step finish before the next press.
    void Press(const char* key)
    {
        InputFeed::Press(key);
        Frames();
        InputFeed::Release(key);
        Frames(10);
    }

    // These members depend on each other in this order: the carousel comes from the object, the
    // arrow from the carousel.
    SceneObject& object = Build(R"({ "name": "Carousel",
        "components": { "TextCarousel": { "btnArrowLeft": "Left", "btnArrowRight": "Right", "txtOption": "Text" } },
        "children": [
            { "name": "Left", "components": { "SelectableNotifying": {}, "StandardButton": {} } },
            { "name": "Text", "components": { "Label": {} } },
            { "name": "Right", "components": { "SelectableNotifying": {}, "StandardButton": {} } }
        ] })");
    TextCarousel& carousel = *object.Get<TextCarousel>();
    StandardButton& right = *carousel.btnArrowRight();
    NewControls* controls = InputManager::instance()->input();
    // Starts at -1, which is no valid index, so an index of 0 can be told from no call at all.
    int told = -1;
};

TEST_F(CarouselTest, StepsAroundItsEnds)
{
    // One step back from index 0 of three wraps to 2, which is "c"; one step forward from there
    // wraps to 0.
    carousel.SetStepValue(-1, false);
    EXPECT_EQ(carousel.txtOption()->text(), "c");
    carousel.SetStepValue(1, false);
    EXPECT_EQ(told, 0);
    carousel.ClearOptions();
    // Without options a placeholder is shown.
    EXPECT_EQ(carousel.txtOption()->text(), "----");
}

TEST_F(CarouselTest, PointersStepWithTheArrows)
{
    hand.type = ControllerType::Mouse;
    right.InvokeClick();
    Frames(10);
    EXPECT_EQ(carousel.index(), 1);
    // New options replace the old ones while the index stays: index 1 of d, e, f is "e". Had they
    // been appended, it would still be "b".
    carousel.AddOptions({"d", "e", "f"});
    EXPECT_EQ(carousel.txtOption()->text(), "e");
    Play(0.3f);
    EXPECT_EQ(carousel.txtOption()->rectTransform().anchoredPosition().x, 0)
        << "it comes to rest where it began";
}

TEST_F(CarouselTest, KeysScrollWhileTheyAreAtAnArrow)
{
    controls->UI.Enable();
    // No arrow is selected, so the key does nothing. With the right arrow selected, two presses
    // lead from 0 to 2.
    Press("<Keyboard>/rightArrow");
    EXPECT_EQ(carousel.index(), 0);
    right.selectable().Select();
    Press("<Keyboard>/rightArrow");
    Press("<Keyboard>/rightArrow");
    EXPECT_EQ(carousel.index(), 2);
    // By default the index stays where it is when the selection leaves.
    events->Select(nullptr);
    Play(0.2f);
    EXPECT_EQ(carousel.index(), 2);
}

TEST_F(CarouselTest, WhatWasNotConfirmedComesBack)
{
    // With this off, a step counts only as a preview. When the selection leaves, the old index
    // comes back after a short wait: still 1 after 0.08 seconds, 0 again after 0.18.
    carousel.useClickedIndex = false;
    right.selectable().Select();
    carousel.SetStepValue(1, false);
    events->Select(nullptr);
    Play(0.08f);
    EXPECT_EQ(told, 1);
    Play(0.1f);
    EXPECT_EQ(told, 0);

    // Keeping the index turns that return off.
    carousel.SetKeepIndex(true);
    right.selectable().Select();
    carousel.SetStepValue(1, false);
    events->Select(nullptr);
    Play(0.2f);
    EXPECT_EQ(carousel.index(), 1);
}

// ---- Switches and sliders ----

TEST_F(WidgetsTest, ASwitchWorksWhileTheGameIsPaused)
{
    SceneObject& object = Build(R"({ "name": "Switch",
        "components": { "CustomSelectable": {}, "StandardToggleButton":
            { "graphic": "Mark", "shouldScale": true, "shouldFade": true, "transitionDuration": 0.2 } },
        "children": [ { "name": "Mark", "components": { "Image": {} } } ] })");
    auto& button = *object.Get<StandardToggleButton>();
    auto& mark = *object.GetInChildren<Image>(true);
    button.InvokeClick();
    EXPECT_FALSE(button.isOn()) << "it is locked";

    Time::SetScale(0);
    button.SetInteractable(true);
    // Turns the switch on and then off. The play of 0.3 seconds outlasts the transition of 0.2, so
    // scale and alpha have reached exactly 1 or 0, which the bool is compared with, and the lock
    // of the click is lifted again.
    for (bool isOn : {true, false}) {
        button.InvokeClick();
        Play(0.3f);
        EXPECT_EQ(button.isOn(), isOn);
        EXPECT_EQ(mark.object().activeSelf(), isOn);
        EXPECT_EQ(mark.transform().localScale().x, isOn);
        EXPECT_EQ(mark.color().a, isOn);
        EXPECT_TRUE(button.selectable().interactable());
    }
}

TEST_F(WidgetsTest, ControlsGrowWhileThePlayerIsAtThem)
{
    SceneObject& wide =
        Build(R"({ "name": "Wide", "components": { "RectTransform": { "sizeDelta": [300, 60] },
        "SelectableScaly": {} } })");
    SceneObject& track = Build(R"({ "name": "Track", "components": { "SliderSelecty": { "handle": "Knob" } },
        "children": [ { "name": "Knob", "components":
            { "RectTransform": { "sizeDelta": [40, 20] }, "CanvasGroup": {} } } ] })");
    RectTransform& knob = *track.Get<SliderSelecty>()->handle();
    // Half transparent until its slider is selected.
    EXPECT_EQ(knob.Get<CanvasGroup>()->alpha(), 0.5f);

    events->Select(&wide);
    Play(0.3f);
    // Grows by 50 in both directions, and goes back to its authored size when the selection moves
    // on. The knob below grows only in width, from 40 to 50.
    EXPECT_EQ(RectTransform::Of(wide).sizeDelta(), Vector2(350, 110));
    events->Select(&track);
    Play(0.3f);
    EXPECT_EQ(RectTransform::Of(wide).sizeDelta(), Vector2(300, 60));
    EXPECT_EQ(knob.sizeDelta(), Vector2(50, 20));
    EXPECT_EQ(knob.Get<CanvasGroup>()->alpha(), 1);
}

// ---- Layout ----

TEST_F(WidgetsTest, BubblesStayInsideTheScreen)
{
    struct Case {
        Vector2 pivot, place, size;
        float scale;
    };
    // The screen is 1000 by 500. In the second case 100 units are left to the right of the pivot
    // and 200 are needed, so the scale is 0.5. Over both edges the tighter one decides: 100 / 125
    // = 0.8 in width, but 50 / 100 = 0.5 in height. The last bubble lies wholly outside, where
    // shrinking would not help, and keeps its scale.
    for (const Case& each : std::initializer_list<Case>{
             {{0.5f, 0}, {500, 100}, {400, 200}, 1},       // inside
             {{0.5f, 0}, {900, 100}, {400, 200}, 0.5f},    // over the right edge
             {{0.5f, 0.5f}, {500, 450}, {100, 200}, 0.5f}, // over the top
             {{0.5f, 0.5f}, {900, 450}, {250, 200}, 0.5f}, // over both
             {{1, 1}, {1200, 600}, {100, 100}, 1},         // quite out of sight
         }) {
        SceneObject& bubble = SceneObject::Create("Bubble", root);
        RectTransform& rect = RectTransform::Of(bubble);
        rect.SetPivot(each.pivot);
        rect.SetSizeDelta(each.size);
        rect.transform().SetPosition(Vector3(each.place, 0));
        auto& fit = bubble.Add<RectFitWithinView>();
        // The fit must measure the unscaled size. If it took the scale already applied into
        // account, the second pass would give a different result.
        for (int time = 0; time < 2; ++time) { // the second one with its scale on
            fit.FitWithinView();
            Frames(2);
            EXPECT_FLOAT_EQ(rect.transform().localScale().x, each.scale)
                << each.place.x << " " << each.place.y;
        }
    }
}

TEST_F(WidgetsTest, ListsShrinkToTheirHeight)
{
    // Lists up to 1000 high keep their scale, and 1500 gives 1000 / 1500. For 2500 the same rule
    // would give 0.4, but the scale does not go below 0.5.
    for (auto [height, scale] : {std::pair(800.0f, 1.0f), {1500, 1000.0f / 1500}, {2500, 0.5f}}) {
        SceneObject& list = SceneObject::Create("List", root);
        // The entry exists before the component is added, because the scale is checked without
        // playing a frame.
        RectTransform::Of(SceneObject::Create("Entry", &list)).SetSizeDelta({100, height});
        list.Add<ScaleToKeepWithinSize>();
        EXPECT_NEAR(list.transform().localScale().x, scale, 1e-3f);
    }
}

TEST_F(WidgetsTest, AFrameFollowsItsText)
{
    SceneObject& frame =
        Build(R"({ "name": "Frame", "components": { "RectTransform": { "sizeDelta": [10, 70] },
        "ContentFitText": { "text": "Text", "minimumSize": [200, -1] } },
        "children": [ { "name": "Text", "components": { "RectTransform": { "sizeDelta": [900, 70] }, "Label": {} } } ] })");
    Frames();
    // The label is empty, so the minimum width of 200 applies, not the authored 10. The height is
    // given as -1 and stays at its authored 70.
    EXPECT_EQ(RectTransform::Of(frame).size(), Vector2(200, 70));
    auto& label = *frame.GetInChildren<Label>();
    label.SetText("Over the hills and far away it goes");
    Frames(3);
    EXPECT_EQ(RectTransform::Of(frame).size(), Vector2(label.renderedSize().x, 70));
}

TEST_F(WidgetsTest, ListsFollowTheSelectionOfKeysButNotOfPointers)
{
    SceneObject& list = Build(R"({ "name": "List",
        "components": { "RectTransform": { "sizeDelta": [100, 100], "pivot": [0.5, 1] },
            "ScrollView": { "content": "Content" }, "ScrollByNavigate": { "scrollRect": "List" } },
        "children": [ { "name": "Content",
            "components": { "RectTransform": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [0, 400] } },
            "children": [ { "name": "Row", "components":
                { "RectTransform": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1],
                    "anchoredPosition": [0, -240], "sizeDelta": [0, 40] }, "SelectableNotifying": {} } } ] } ] })");
    list.transform().SetLocalPosition(Vector3(0));
    RectTransform& content = *list.Get<ScrollView>()->content();
    // A pointer is already at the row it selects, so the list must not move under it.
    hand.type = ControllerType::Mouse;
    events->Select(list.Find("Content/Row"));
    EXPECT_EQ(content.anchoredPosition().y, 0);
    // Deselected first, so that selecting the same row again is a change.
    events->Select(nullptr);
    hand.type = ControllerType::Gamepad;
    events->Select(list.Find("Content/Row"));
    // The row starts 240 below the top of the content, and scrolling by 240 brings it to the top
    // of the view. The content is 400 high in a view of 100, so up to 300 is possible and nothing
    // is cut short.
    EXPECT_EQ(content.anchoredPosition().y, 240);
}
