/*
 * Checks how a UI root leads its panels: their timing and callbacks, the history of normal panels,
 * modal panels, the loading screen and the selection. The fixture builds a root with one panel of
 * each kind, and requests go through the root, to a panel directly or in by message. After each
 * request the tests play enough time for the fades and then compare the visible panels, the
 * history and whether the buttons can be used. Requests add up within a test, so later
 * expectations depend on the steps before them.
 */
#include "UIWorld.h"
#include "core/lifetime/LoadManager.h"
#include "core/messages/UIRootMessages.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/input/InputAction.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/run/Time.h"
#include "engine/window/Screen.h"
#include "input/navigation/InputDeviceDetector.h"
#include "ui/panels/PreloaderRootPanel.h"
#include "ui/panels/UIRootController.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

// Gives tests access to settings that are otherwise authored. The type is set directly; the setup
// number goes through the field's own reader, as if it came from a file.
struct TestPanel : RootPanel {
    void SetUp(PanelType type, int setup = 10)
    {
        _panelType = type;
        Type::Of<RootPanel>().FindField("setup")->read(this, Json(setup), Value::LoggingReader());
    }
};
// The root finds panels by class, so each role needs a type of its own even though they add
// nothing.
struct Menu : TestPanel {};
struct Options : TestPanel {};
struct Credits : TestPanel {};
struct Question : TestPanel {};
struct Warning : TestPanel {};
struct LoadingScreen : PreloaderRootPanel {};
struct Hud : TestPanel {};

// The registered base is RootPanel and not TestPanel, which has no registration itself.
COMPONENT(Menu).base<RootPanel>();
COMPONENT(Options).base<RootPanel>();
COMPONENT(Credits).base<RootPanel>();
COMPONENT(Question).base<RootPanel>();
COMPONENT(Warning).base<RootPanel>();
COMPONENT(LoadingScreen).base<PreloaderRootPanel>();
COMPONENT(Hud).base<RootPanel>();

struct TestUI : UIRootController<TestUI> {};
COMPONENT(TestUI).base<UIRoot>();

class PanelsTest : public UIWorld {
protected:
    PanelsTest()
    {
        // Types and the initial selectable are set before the root component is added at the end,
        // so the root never meets half prepared panels.
        question.SetUp(PanelType::Modal, 14);
        warning.SetUp(PanelType::Modal);
        hud.SetUp(PanelType::Permanent);
        start = &AddButton(menu, {100, 100});
        menu.SetInitialSelectable(&start->selectable());
        yes = &AddButton(question, {300, 100});
        ui = &root->Add<TestUI>();
    }

    // Half a second is enough for a panel to fade in, so callers see the finished state.
    template <class P>
    P& Show()
    {
        ui->Show<P>();
        Play(0.5f);
        return *ui->GetPanel<P>();
    }

    // The oldest panel comes first.
    std::vector<std::string> History() const
    {
        std::vector<std::string> names;
        for (const auto& each : ui->CopyPanelHistory())
            names.push_back(each->name());
        return names;
    }

    // Goes by the canvas being enabled, not by the panel's own state, and lists names in the order
    // of the children. A modal panel moves to the end of that order when it shows.
    std::vector<std::string> Shown() const
    {
        std::vector<std::string> names;
        for (RootPanel* each : root->GetAllInChildren<RootPanel>())
            if (each->Get<Canvas>()->enabled())
                names.push_back(each->name());
        return names;
    }

    // The order of declaration is the order of the children under root, which the lists from
    // Shown() follow: "Menu" before "Hud".
    Menu& menu = AddPanel<Menu>("Menu");
    Options& options = AddPanel<Options>("Options");
    Credits& credits = AddPanel<Credits>("Credits");
    Question& question = AddPanel<Question>("Question");
    Warning& warning = AddPanel<Warning>("Warning");
    Hud& hud = AddPanel<Hud>("Hud");
    LoadingScreen& loading = AddPanel<LoadingScreen>("Loading");
    StandardButton* start;
    StandardButton* yes;
    TestUI* ui;
};

TEST_F(PanelsTest, ShowAndHideTakeTheirTimeAlsoWhilePaused)
{
    Time::SetScale(0);
    std::string told;
    menu.onShowStartCallback.Add(&menu, [&](RootPanel&) { told += "a"; });
    menu.onShowCompleteCallback.Add(&menu, [&](RootPanel&) { told += "b"; });
    menu.onHideStartCallback.Add(&menu, [&](RootPanel&) { told += "c"; });
    menu.onHideCompleteCallback.Add(&menu, [&](RootPanel&) { told += "d"; });
    Frames();

    // Drops whatever the first frame told.
    told = "";
    // With a delay of 0.2 the panel counts as showing at once, but the start is told only after
    // the delay: nothing at 0.16 seconds, "a" at 0.36 in the middle of the fade, "ab" at 0.56.
    menu.Show(0.2f);
    EXPECT_TRUE(menu.isShowing());
    EXPECT_EQ(told, "");
    Play(0.16f);
    EXPECT_EQ(told, "");
    Play(0.2f);
    EXPECT_EQ(told, "a");
    EXPECT_GT(menu.canvasGroup().alpha(), 0);
    EXPECT_LT(menu.canvasGroup().alpha(), 1);
    Play(0.2f);
    EXPECT_EQ(told, "ab");
    EXPECT_EQ(menu.canvasGroup().alpha(), 1);
    menu.Show(); // tells again, at once
    EXPECT_EQ(told, "abab");

    menu.Hide();
    Play(0.1f);
    // The hide told "c" and is cut off before its "d"; the show then tells "a" and "b" anew.
    // HideForced tells both "c" and "d" within the call.
    menu.Show(); // a hide that is cut off never completes
    Play(0.5f);
    EXPECT_EQ(told, "ababcab");
    menu.HideForced();
    EXPECT_EQ(told, "ababcabcd");
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(PanelsTest, AOneShotHandlerCanAskForTheNextOne)
{
    int calls = 0;
    auto again = [&](RootPanel&) { ++calls; };
    // The handler adds another to the list that is just being run. The new one must wait for the
    // next hide, so the counts are 1, then 2, and then stay at 2 because it too runs once.
    menu.onHideCompleteOnceCallback.Add(&menu, [&](RootPanel& panel) {
        ++calls;
        panel.onHideCompleteOnceCallback.Add(&panel, again);
    });
    for (int expected : {1, 2, 2}) {
        menu.HideForced();
        EXPECT_EQ(calls, expected);
    }
}

TEST_F(PanelsTest, HidingAPanelLeadsBackToTheOneBefore)
{
    Show<Menu>();
    Show<Options>();
    // Showing the current panel again adds nothing to the history.
    Show<Options>();
    EXPECT_THAT(Shown(), ElementsAre("Options"));
    EXPECT_THAT(History(), ElementsAre("Menu", "Options"));
    // Returning to an earlier panel adds it a second time, so hiding leads back step by step: from
    // Menu to Options, and from there to the first Menu.
    Show<Menu>();
    EXPECT_THAT(History(), ElementsAre("Menu", "Options", "Menu"));
    ui->Hide<Menu>();
    Play(1);
    EXPECT_EQ(ui->currentPanel(), &options);
    ui->Hide<Options>();
    Play(1);
    EXPECT_EQ(ui->currentPanel(), &menu);
    EXPECT_THAT(Shown(), ElementsAre("Menu"));

    // With this setup, showing Credits empties the history, so hiding it leaves no panel to go
    // back to.
    credits.SetUp(PanelType::Normal, 16);
    Show<Credits>();
    EXPECT_THAT(History(), ElementsAre("Credits"));
    EXPECT_TRUE(ui->IsPanelInHistory<Credits>());
    ui->Hide<Credits>();
    Play(1);
    EXPECT_EQ(ui->currentPanel(), nullptr);
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(PanelsTest, OneModalPanelTakesTheControlsAndGivesThemBack)
{
    Show<Menu>();
    EXPECT_TRUE(start->selectable().interactable());
    Show<Question>();
    // The modal panel locks the one below without replacing it: Menu stays current and visible.
    // Question becomes the last child, which draws it on top.
    EXPECT_FALSE(start->selectable().interactable());
    EXPECT_EQ(ui->currentPanel(), &menu);
    EXPECT_EQ(root->children().back(), &question.object());

    // A second modal panel takes the place of the first. Question does not come back when Warning
    // goes; the controls return to Menu.
    Show<Warning>();
    EXPECT_EQ(ui->currentModal(), &warning);
    EXPECT_THAT(Shown(), ElementsAre("Menu", "Warning"));

    ui->Hide<Warning>();
    Play(1);
    EXPECT_EQ(ui->currentModal(), nullptr);
    EXPECT_TRUE(start->selectable().interactable());
}

TEST_F(PanelsTest, TheLoadingScreenHidesAllNormalPanelsForGood)
{
    Show<Hud>();
    Show<Menu>();
    Show<Options>();
    Show<Credits>();
    int answers = 0;
    // Counts the answers that tell a load it may go on.
    Messenger::Watch([&](const std::string& name) { answers += name == "NPreloaderReady"; });

    Messenger::Dispatch(LoadMessages::NLoadSceneStart{});
    // No answer while the screen is still fading in, since the old scene would be seen going away.
    Play(0.2f);
    EXPECT_EQ(answers, 0);
    Play(1);
    EXPECT_EQ(answers, 1);
    // Normal panels are hidden, while the permanent Hud stays.
    EXPECT_THAT(Shown(), ElementsAre("Hud", "Loading"));
    Messenger::Dispatch(LoadMessages::NLoadSceneStart{}); // shown already: answered at once
    EXPECT_EQ(answers, 2);

    // A panel may open behind the loading screen, but its buttons stay locked until the screen is
    // gone.
    ui->Show<Menu>(); // behind it
    Play(0.5f);
    EXPECT_FALSE(start->selectable().interactable());
    Messenger::Dispatch(LoadMessages::NLoadSceneComplete{});
    Play(0.4f);
    EXPECT_TRUE(loading.isSeen());
    Play(0.6f);
    // Only Menu, asked for during the load, is there; Options and Credits do not return.
    EXPECT_THAT(Shown(), ElementsAre("Menu", "Hud"));
    EXPECT_TRUE(start->selectable().interactable());

    // This message shows the screen without a load, so no ready message follows and the count
    // stays at 2.
    Messenger::Dispatch(NUIPreloaderShow{});
    Play(0.5f);
    EXPECT_EQ(answers, 2);
    // The watcher holds a reference to a local variable, so it is removed before the test ends.
    Messenger::Watch({});
}

TEST_F(PanelsTest, AQuestionThatCameBehindTheLoadingScreenCanBeAnsweredAfterIt)
{
    Messenger::Dispatch(LoadMessages::NLoadSceneStart{});
    Play(1);
    // The question opens while the loading screen holds the controls. When the screen goes, they
    // must pass to the modal panel that is still waiting for its answer.
    Show<Question>();
    EXPECT_FALSE(yes->selectable().interactable());
    Messenger::Dispatch(LoadMessages::NLoadSceneComplete{});
    Play(1.5f);
    EXPECT_TRUE(yes->selectable().interactable());
}

TEST_F(PanelsTest, TheLoadingScreenCanShowTheLastFrame)
{
    // Odd sizes show the rounding: half of 2001 by 1001 becomes 1000 by 500.
    Screen::SetSize(2001, 1001);
    SceneObject::Create("Camera").Add<Camera>();
    ObjectBuilder builder("Loading");
    SceneObject& object = builder.Add(Json::Parse(R"({ "name": "Picture", "components": { "RawImage": {},
        "PreloaderRootPanel": { "isUsingScreenshots": true, "screenshotImage": "Picture" } } })"));
    builder.Finish();
    object.SetParent(root);
    object.Awaken();
    auto& loading = *object.Get<PreloaderRootPanel>();
    auto& image = *loading.Get<RawImage>();
    loading.Show();
    // Showing waits for a frame, because the picture has to be taken before the panel covers the
    // screen.
    EXPECT_FALSE(loading.isShowing());
    Frames();
    EXPECT_TRUE(loading.isShowing());
    ASSERT_TRUE(image.texture());
    EXPECT_EQ(image.texture()->size(), Vector2(1000, 500));
    loading.HideForced();
    // The picture is let go as soon as the panel is hidden.
    EXPECT_FALSE(image.texture());
}

TEST_F(PanelsTest, FindsPanelsByClassAndByBase)
{
    // LoadingScreen is found through its base class.
    EXPECT_EQ(ui->GetPanel<PreloaderRootPanel>(), &loading);
    EXPECT_EQ(PreloaderRootPanel::current(), &loading);
    try {
        ui->GetPanel<SplashRootPanel>();
        // Reached only if nothing was thrown.
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Trying to locate 'SplashRootPanel', but it doesn't exist!");
    }
}

// ---- Selection ----

TEST_F(PanelsTest, TheSelectionFollowsTheDeviceInHand)
{
    InputAction press("any", "/*/<button>");
    press.Enable();
    root->Add<InputDeviceDetector>();
    Show<Menu>();
    EXPECT_EQ(events->selected(), nullptr);
    events->MovePointer(-1, {100, 100});
    EXPECT_TRUE(start->isHighlighted());

    std::vector<ControllerType> ready;
    Messenger::Watch([&](const std::string& name) {
        if (name == "NInputDeviceReady")
            ready.push_back(InputDeviceDetector::currentType());
    });
    // Both devices are used within one frame. The keyboard is remembered as the previous one, but
    // the ready message comes once, for the gamepad.
    InputFeed::Press("<Keyboard>/a");
    InputFeed::Press("<Gamepad>/buttonSouth");
    Frames();
    EXPECT_EQ(InputDeviceDetector::prevType(), ControllerType::Keyboard);
    EXPECT_THAT(ready, ElementsAre(ControllerType::Gamepad));
    // The gamepad selects the panel's initial button and takes the highlight away, though the
    // pointer still lies over it. The mouse button then clears the selection.
    EXPECT_EQ(events->selected(), &start->object());
    EXPECT_TRUE(start->isSelected());
    EXPECT_FALSE(start->isHighlighted());

    InputFeed::Press("<Mouse>/leftButton");
    Frames();
    EXPECT_EQ(events->selected(), nullptr);
    Messenger::Watch({});
}

TEST_F(PanelsTest, WhatIsCoveredIsNotLit)
{
    root->Add<InputDeviceDetector>();
    // Created after the panels and larger than the screen, so it lies over the button.
    SceneObject& cover = SceneObject::Create("Cover", root);
    cover.Add<Image>();
    RectTransform::Of(cover).SetSizeDelta({3000, 3000});
    InputFeed::PointAt({100, 100});
    events->MovePointer(-1, {100, 100});
    Frames();
    Show<Menu>();
    EXPECT_FALSE(start->isHighlighted());
    // The pointer does not move when the cover goes; the button under it has to light up by itself
    // within a frame.
    cover.SetActive(false);
    Frames();
    EXPECT_TRUE(start->isHighlighted());
}
