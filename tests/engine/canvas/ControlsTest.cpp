/*
 * Drives a slider, a toggle, a scroll view and a dropdown through the event system and checks what
 * they show and report. The controls are authored as JSON text, loaded as an asset and cloned onto
 * the 800 x 600 canvas, so references by name, such as a handle or a list, are put to the test as
 * well. Pointer positions are pixels from the lower left. Where a result is settled during a
 * frame, Frames or Play has to run before it is read.
 */
#include "engine/assets/Assets.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/controls/Button.h"
#include "engine/canvas/controls/Dropdown.h"
#include "engine/canvas/controls/ScrollView.h"
#include "engine/canvas/controls/Slider.h"
#include "engine/text/Label.h"

#include <functional>

class ControlsTest : public CanvasWorld {
protected:
    // Hands the text to Author as the asset Control, loads it and returns a copy under the canvas.
    // The loaded asset stays a template; the tests work on the clone, which has a canvas above it
    // and can be hit.
    SceneObject& Load(const char* text)
    {
        Author({{"Control.template.json", text}});
        return Clone(*Assets::Load<SceneObject>("Control"), &canvas->object());
    }
};

TEST_F(ControlsTest, SlidersFollowThePointerAndTheDirections)
{
    SceneObject& object = Load(R"({
        "name": "Slider",
        "components": {
            "RectTransform": { "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "sizeDelta": [100, 20] },
            "Image": {}, "Slider": { "maxValue": 10, "wholeNumbers": true, "value": 5, "handle": "Handle" } },
        "children": [ { "name": "Handle", "components": { "RectTransform": { "sizeDelta": [10, 0] } } } ] })");
    auto& slider = *object.Get<Slider>();
    std::vector<float> values;
    slider.onValueChanged.Add(&slider, [&](float value) { values.push_back(value); });
    // The value 5 of 10 puts the handle at half of the width of 100.
    EXPECT_EQ(slider.handle()->transform().position().x, 50);

    // The pointer's share of the width becomes a share of maxValue, rounded to a whole number: 21
    // gives 2.1 and so 2, 84 gives 8.4 and so 8, and 300 is held at the end, 10. The release at
    // the same place reports nothing more.
    events->PressPointer(0, {21, 10});
    events->MovePointer(0, {84, 10});
    events->MovePointer(0, {300, 10});
    events->ReleasePointer(0, {300, 10});
    EXPECT_THAT(values, ElementsAre(2, 8, 10));
    EXPECT_EQ(slider.handle()->transform().position().x, 100);

    // The press has selected the slider, so the direction reaches it and takes one whole step down
    // from 10.
    events->SetMove({-1, 0});
    EXPECT_EQ(slider.value(), 9);
    slider.SetInteractable(false);
    // A usable slider would go to 2 here; this one has to stay where it is.
    Click({21, 10});
    EXPECT_EQ(slider.value(), 9);
}

TEST_F(ControlsTest, TogglesShowTheirMark)
{
    SceneObject& object = Load(R"({
        "name": "Toggle", "components": { "Image": {}, "Toggle": { "isOn": true, "mark": "Mark" } },
        "children": [ { "name": "Mark", "components": { "Image": {} } } ] })");
    auto& toggle = *object.Get<Toggle>();
    Image& mark = *object.Find("Mark")->Get<Image>();
    EXPECT_TRUE(mark.enabled());
    // No rectangle is authored for the toggle, which lies in the middle of the canvas. One click
    // switches both the value and the mark's image.
    Click({400, 300});
    EXPECT_FALSE(toggle.isOn());
    EXPECT_FALSE(mark.enabled());
}

TEST_F(ControlsTest, ScrollViewsMoveByDragWheelAndScrollbarWithinTheirEnds)
{
    SceneObject& object = Load(R"({
        "name": "List",
        "components": {
            "RectTransform": { "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "sizeDelta": [200, 100] },
            "Image": {}, "Mask": {}, "ScrollView": { "content": "Content", "verticalScrollbar": "Bar" } },
        "children": [
            { "name": "Content", "components": { "RectTransform":
                { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0, 1], "sizeDelta": [0, 500] } } },
            { "name": "Bar",
              "components": { "RectTransform": { "anchorMin": [1, 0], "anchorMax": [1, 1], "pivot": [1, 0.5],
                                                 "sizeDelta": [10, 0] },
                              "Image": {}, "Scrollbar": { "direction": "BottomToTop", "handle": "Handle" } },
              "children": [ { "name": "Handle", "components": { "RectTransform": { "sizeDelta": [0, 0] } } } ] } ] })");
    auto& view = *object.Get<ScrollView>();
    auto& bar = *view.verticalScrollbar();
    // The bar takes its size from the view while frames run: 100 of 500 is visible, which makes
    // 0.2 and, on a bar 100 high, a handle of 20. A position of 1 is the top.
    Frames();
    EXPECT_FLOAT_EQ(view.normalizedPosition().y, 1);
    EXPECT_FLOAT_EQ(bar.size(), 0.2f);
    EXPECT_FLOAT_EQ(bar.handle()->size().y, 20);

    // The content is 500 - 100 = 400 longer than the view, so a drag of 40 upwards takes 40 / 400
    // = 0.1 off the position.
    events->PressPointer(0, {50, 20});
    events->MovePointer(0, {50, 60});
    Frames();
    EXPECT_FLOAT_EQ(view.normalizedPosition().y, 0.9f);
    EXPECT_FLOAT_EQ(bar.value(), 0.9f);
    events->ReleasePointer(0, {50, 60});
    Play(5);
    EXPECT_LT(view.normalizedPosition().y, 0.9f); // it glides on
    float rest = view.normalizedPosition().y;
    // Five seconds must be enough for the glide to end, so another second changes nothing.
    Play(1);
    EXPECT_EQ(view.normalizedPosition().y, rest);

    // The wheel brings the view back up and stops exactly at the top, not beyond it.
    events->Scroll({50, 20}, {0, 100});
    Frames();
    EXPECT_FLOAT_EQ(view.normalizedPosition().y, 1);

    events->PressPointer(-1, {195, 90}); // the bar's handle
    // At position 1 the handle covers y 80 to 100. It can travel 100 - 20 = 80, so 40 downwards is
    // half of the way.
    events->MovePointer(-1, {195, 50});
    Frames();
    EXPECT_NEAR(view.normalizedPosition().y, 0.5f, 1e-4f);

    // Content that is moved from outside, far past the lower end, is brought back to that end
    // within the frame.
    view.content()->transform().SetLocalPosition({0, 5000, 0});
    Frames();
    EXPECT_NEAR(view.normalizedPosition().y, 0, 1e-4f);
}

TEST_F(ControlsTest, DropdownsOpenInFrontAndChoose)
{
    SceneObject& object = Load(R"({
        "name": "Drop",
        "components": {
            "RectTransform": { "anchorMin": [0, 0], "anchorMax": [0, 0], "pivot": [0, 0], "sizeDelta": [200, 40],
                               "anchoredPosition": [100, 300] },
            "Image": {},
            "Dropdown": { "options": ["Harmonica", "Flute", "Drum"], "caption": "Caption", "list": "List",
                          "item": "Item" } },
        "children": [
            { "name": "Caption", "components": { "Label": {} } },
            { "name": "List", "active": false,
              "components": {
                  "RectTransform": { "anchorMin": [0, 0], "anchorMax": [1, 0], "pivot": [0, 1], "sizeDelta": [0, 0] },
                  "Image": {}, "VerticalLayoutGroup": { "controlWidth": true, "expandWidth": true } },
              "children": [ { "name": "Item", "active": false,
                              "components": { "RectTransform": { "sizeDelta": [0, 30] }, "Image": {}, "Button": {},
                                              "Label": {} } } ] } ] })");
    Box("Wall", canvas->object(), {0, 0, 800, 600}).Add<Image>().SetColor({1, 1, 1, 0.5f}); // drawn later
    // The wall covers the dropdown but is no raycast target, so clicks go through it.
    canvas->object().Find("Wall")->Get<Image>()->SetRaycastTarget(false);
    auto& dropdown = *object.Get<Dropdown>();
    auto& caption = *object.Find("Caption")->Get<Label>();
    EXPECT_EQ(caption.text(), "Harmonica");

    Click({150, 320});
    Frames();
    ASSERT_TRUE(dropdown.isOpen());
    // Opening selects the row of the current value.
    EXPECT_EQ(events->selected()->Get<Label>()->text(), "Harmonica");
    // The dropdown's lower edge is at 300 and a row is 30 high, so the second one reaches from 240
    // to 270.
    Click({290, 255}); // the second of three rows below it
    EXPECT_EQ(dropdown.value(), 1);
    EXPECT_EQ(caption.text(), "Flute");
    EXPECT_FALSE(dropdown.isOpen());
    EXPECT_EQ(events->selected(), &object);

    const std::pair<const char*, std::function<void()>> waysOut[] = {{"a click beside it",
                                                                      [&] {
                                                                          Click({700, 20});
                                                                      }},
                                                                     {"cancel", [&] { events->Cancel(); }}};
    for (const auto& [what, leave] : waysOut) {
        // Submit goes to the selected object, so the list opens only if the way out before has
        // given the selection back to the dropdown.
        events->Submit();
        Frames();
        ASSERT_TRUE(dropdown.isOpen()) << what;
        leave();
        EXPECT_FALSE(dropdown.isOpen()) << what;
        EXPECT_EQ(events->selected(), &object) << what;
    }

    events->Submit();
    // The dropdown dies while its list is open. The wall must be the one child left on the canvas,
    // so nothing that opening placed there stays behind.
    DestroyNow(&object); // takes its open list along
    EXPECT_EQ(canvas->object().children().size(), 1u);
}
