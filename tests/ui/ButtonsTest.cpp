/*
 * Drives StandardButton, its radio variant, button sounds and navigation through a real event
 * system and checks what the buttons tell. The fixture gives two buttons handlers that append one
 * letter per event to a shared string, so an expected string checks both which events came and in
 * which order. Clicks enter either as pointer events at a screen position or directly through
 * InvokeClick. A button has to be made interactable before it accepts a click, and the late part
 * of a click comes only as frames are played.
 */
#include "UIWorld.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

#include "core/messages/UIRootMessages.h"
#include "ui/buttons/StandardButtonAudio.h"
#include "ui/buttons/StandardRadioButton.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

class ButtonsTest : public UIWorld {
protected:
    // Letters in told: "d" for the direct event, "l" for the delayed one, "x" for a denied click.
    // The handlers can be added here because member initialisers have already built both buttons.
    ButtonsTest()
    {
        for (StandardButton* each : {&button, &other}) {
            each->onClickDirect.Add(each, [this](StandardButton&) { told += "d"; });
            each->onClickDelayed.Add(each, [this](StandardButton&) { told += "l"; });
            each->onClickDenied.Add(each, [this](StandardButton&) { told += "x"; });
        }
    }

    // Press and release go to the same point, so the event system finds the target by position,
    // and a click on the spot of a locked button is still delivered and denied.
    void Click(Vector2 position)
    {
        events->PressPointer(-1, position);
        events->ReleasePointer(-1, position);
    }

    std::string told;
    // The order of these members matters: the buttons are children of panel and are built from it,
    // and root was set by the base constructor.
    Component& panel = root->Add<CanvasGroup>();
    StandardButton& button = AddButton(panel, {100, 100});
    StandardButton& other = AddButton(panel, {300, 100});
};

TEST_F(ButtonsTest, IsInertUntilItsPanelSwitchesItOn)
{
    Frames();
    Click({100, 100});
    // Nobody has called SetInteractable yet, so the click is refused at once.
    EXPECT_EQ(told, "x");
    button.SetInteractable(true);
    Click({100, 100});
    Click({100, 100}); // locked by the first
    // The first accepted click locks the button but has told nothing yet, the second is denied, so
    // the string grows from "x" to "xx" only.
    EXPECT_EQ(told, "xx");
    // With time stopped the click must still finish: three frames bring "d", then "l", and the
    // lock is lifted.
    Time::SetScale(0);
    Frames(3);
    EXPECT_EQ(told, "xxdl");
    EXPECT_TRUE(button.selectable().interactable());

    // While the button component is disabled, switching it on must not reach the selectable.
    button.SetEnabled(false);
    button.SetInteractable(false);
    button.SetInteractable(true);
    EXPECT_FALSE(button.selectable().interactable());
}

TEST_F(ButtonsTest, StaysLockedWhenItsPanelGoesWithTheClick)
{
    Frames();
    button.SetInteractable(true);
    // This handler switches the button off in the middle of its own click. The end of the click
    // normally lifts the lock, and here it must leave the button off.
    button.onClickDirect.Add(&button, [](StandardButton& button) { button.SetInteractable(false); });
    button.InvokeClick();
    Frames(3);
    EXPECT_FALSE(button.selectable().interactable());
    button.SetInteractable(true);
    EXPECT_TRUE(button.selectable().interactable());
}

TEST_F(ButtonsTest, IsNeitherLitNorLockedByWhatWasCutOff)
{
    Frames();
    button.SetInteractable(true);
    events->MovePointer(-1, {100, 100});
    EXPECT_TRUE(button.isHighlighted());
    button.SetInteractable(false); // its panel closes under the mouse
    events->MovePointer(-1, {500, 400});
    EXPECT_FALSE(button.isHighlighted());

    button.SetInteractable(true);
    events->PressPointer(-1, {100, 100});
    // The release comes while the object is inactive, so being switched off has to clear the
    // pressed state itself; otherwise the button would come back still pressed.
    button.object().SetActive(false);
    events->ReleasePointer(-1, {100, 100});
    button.object().SetActive(true);
    EXPECT_FALSE(button.isPressed());

    // A click cut off by deactivation never reaches its normal end, so the lock it took has to be
    // lifted another way.
    button.InvokeClick();
    button.object().SetActive(false);
    button.object().SetActive(true);
    EXPECT_TRUE(button.selectable().interactable());

    button.SetSelected(true);
    button.object().SetActive(false);
    button.object().SetActive(true);
    EXPECT_FALSE(button.isSelected());
}

TEST_F(ButtonsTest, AClickIsToldAgainWhenItsAnimationHasPlayed)
{
    Author({{"Looks.asset.json", R"({ "type": "ButtonTweenSettings", "animationTypes": "LocalScale",
        "clickedData": { "localScale": [2, 2, 1], "sharedParamsData": { "duration": 0.4 } } })"}});
    // The collection is read through the type description from JSON, the way authored data
    // arrives. The settings are named by asset, so Author has to come first.
    Type::Of<StandardButton>()
        .FindField("tweenCollection")
        ->read(&static_cast<Object&>(button), Json::Parse(R"([{ "settings": "Looks" }])"),
               Value::LoggingReader());
    button.SetInteractable(true);
    button.InvokeClick();
    // The delayed event comes between 0.76 and 0.86 seconds, which fits twice the duration of 0.4;
    // the direct one does not wait for the animation.
    Play(0.76f);
    EXPECT_EQ(told, "d");
    Play(0.1f);
    EXPECT_EQ(told, "dl");
}

TEST_F(ButtonsTest, OneOfAGroupIsSelected)
{
    std::vector<StandardRadioButton*> group;
    for (int i = 0; i < 3; ++i)
        group.push_back(&SceneObject::Create("Tab", root).Add<StandardRadioButton>());
    auto selected = [&] {
        std::string text;
        for (StandardRadioButton* each : group)
            text += each->isSelected() ? "x" : "-";
        return text;
    };
    for (StandardRadioButton* each : group)
        each->SetInteractable(true);
    group[0]->InvokeClick();
    EXPECT_EQ(selected(), "x--");
    // The destroyed button is taken out of the vector as well, since selected() follows each
    // pointer. Index 1 is then the former third button, and its click must deselect the first
    // without touching the destroyed one: "-x".
    DestroyNow(&group[1]->object());
    group.erase(group.begin() + 1);
    group[1]->InvokeClick();
    EXPECT_EQ(selected(), "-x");
}

// Joins the name of each audio event it hears into one string.
struct Ear : Component {
    void OnCreate() override { Messenger::AddListener<NButtonAudio, &Ear::Hear>(this); }
    void Hear(NButtonAudio& message) { heard += message.audioEvent; }
    std::string heard;
};

TEST_F(ButtonsTest, SoundsTakeTurns)
{
    Author({{"Sounds.asset.json",
             R"({ "type": "ButtonAudioSettings", "audioClick": { "paths": ["a", "b", "c"] } })"}});
    auto* sounds = Assets::Load<ButtonAudioSettings>("Sounds");
    Ear& ear = root->Add<Ear>();
    // Four clicks over three paths give a, b, c and then a again. Select has no paths here and
    // adds nothing.
    for (int i = 0; i < 4; ++i)
        sounds->TriggerAudio(AudioButtonTypes::Click);
    sounds->TriggerAudio(AudioButtonTypes::Select);
    EXPECT_EQ(ear.heard, "abca");
}

// ---- Directions ----

TEST_F(ButtonsTest, DirectionsHaveOtherWaysToGo)
{
    CustomSelectable& from = button.selectable();
    CustomSelectable& gone = AddButton(panel, {100, 300}).selectable();
    from.SetNavigation({.mode = Navigation::Mode::Explicit, .up = &gone});
    // The explicit target wins while it is active. Once it is inactive, the fallbacks are tried in
    // order: the first is the same inactive button and is passed over, so the second is found.
    from.SetFallback(NavigationDirections::Up, {&gone, &other.selectable()});
    EXPECT_EQ(from.FindSelectableOnUp(), &gone);
    gone.object().SetActive(false);
    EXPECT_EQ(from.FindSelectableOnUp(), &other.selectable());
    // Switching directions off also silences the fallbacks.
    from.DisableNavigation(NavigationDirections::Everything);
    EXPECT_EQ(from.FindSelectableOnUp(), nullptr);
}

// The click animation fades the very object that the panel fades when it hides, so the two must
// not keep each other from finishing. After two seconds the panel is still in its hiding state but
// no longer animating.
TEST_F(ButtonsTest, APanelWhoseOwnPictureIsAButtonCloses)
{
    Author({{"Looks.asset.json", R"({ "type": "ButtonTweenSettings", "animationTypes": "Fade",
        "clickedData": { "sharedParamsData": { "duration": 0.1 } } })"}});
    ObjectBuilder builder("Sheet");
    SceneObject& sheet =
        builder.Add(Json::Parse(R"({ "name": "Sheet", "components": { "Canvas": {}, "Image": {},
        "CustomSelectable": {}, "RootPanel": {},
        "StandardButton": { "tweenCollection": [{ "settings": "Looks", "graphics": ["Sheet"] }] } } })"));
    builder.Finish();
    sheet.Awaken();
    auto& panel = *sheet.Get<RootPanel>();
    panel.Initialise();
    panel.ShowForced();
    sheet.Get<StandardButton>()->InvokeClick();
    Play(2);
    EXPECT_TRUE(panel.isHiding());
    EXPECT_FALSE(panel.isAnimating());
}
