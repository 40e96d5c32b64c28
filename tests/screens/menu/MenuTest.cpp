/*
 * Loads the game's authored scenes and works its menus, alerts, pausing and saving by clicks, key
 * presses and messages. Most tests start with Begin, which opens the scenes and fetches the
 * UIController, or with OpenMenu, which goes on from there to the main menu. Panels are then found
 * by their type, and the checks are mostly about which of them is showing and whether the hero can
 * walk. Save slots are prepared as plain files, and a full disk is simulated for as long as a
 * FullDisk object lives. Screens take time to change, so a wait belongs between an action and its
 * check.
 */
#include "core/messages/ScreenMessages.h"
#include "core/save/SaveManager.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/DialogueSettings.h"
#include "dialogue/stage/CriticalDialoguePanel.h"
#include "engine/Authored.h"
#include "engine/FullDisk.h"
#include "engine/World.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/window/Screen.h"
#include "engine/window/Window.h"
#include "input/InputManager.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "screens/alerts/AlertPanel.h"
#include "screens/hud/BlackBarsPanel.h"
#include "screens/hud/InGameHudPanel.h"
#include "screens/hud/PillarBarsPanel.h"
#include "screens/menu/MainMenuController.h"
#include "screens/menu/MainMenuPanel.h"
#include "screens/menu/SplashPanel.h"
#include "screens/pause/PausePanel.h"
#include "screens/settings/SettingsPanel.h"
#include "screens/tabs/InventoryPanel.h"
#include "text/richer/RicherTags.h"
#include "text/settings/SettingsManager.h"
#include "ui/buttons/StandardButton.h"

/// The game's own screens, as they are authored.
class MenuTest : public World {
protected:
    // The ui pointer is null until this has run, so a test that uses it has to come through here
    // or through OpenMenu.
    void Begin()
    {
        for (const char* scene : {"Main - Managers", "Main - Interface"})
            Open(scene);
        ui = UIController::instance();
    }

    static void Open(const char* scene)
    {
        Scenes::Load(scene);
        // Loading goes on while frames run, so this loop both drives it and waits for it.
        while (Scenes::isLoading())
            Frames();
    }

    void OpenMenu()
    {
        Begin();
        MainMenuController::LoadMainMenuScene();
        // The menu is loaded first and shown only once it reports that it is prepared.
        while (!MainMenuController::isMenuPrepped())
            Frames();
        MainMenuController::ShowMainMenu();
        Play(0.5f);
    }

    void WriteSlot(int index, const char* text) const
    {
        // The text is written as it stands, so a test can leave a broken file behind. Indices
        // count from 0 while the buttons count from 1: index 1 is "Slot 2".
        Files::Write(folder / "data/Saves" / (SaveManager::GetSlotName(index) + ".json"), text);
    }

    static bool IsThere(const char* object) { return Scenes::FindObject(object); }

    static void Click(const char* button)
    {
        // The click is invoked on the button itself, not by a pointer at its position. The wait
        // afterwards gives the screens time to change.
        Scenes::FindObject(button)->Get<StandardButton>()->InvokeClick();
        Play(0.8f);
    }

    // A date alone is enough for a slot to count as a saved game.
    static constexpr const char* saved = R"({ "saveSlot": { "Date": "2026/05/01 12:00:00" } })";
    UIController* ui = nullptr;
};

TEST_F(MenuTest, GamesInLaterPlacesCanGoOnWithoutTheFirst)
{
    WriteSlot(1, saved);
    WriteSlot(2, R"({ "level": { "LevelIdentifier": "Valley" } })"); // has lost its date
    OpenMenu();
    EXPECT_TRUE(IsThere("Continue"));
    Click("Load");
    // The empty first place isn't offered for loading, and the selection starts on the first slot
    // that is.
    EXPECT_FALSE(IsThere("Slot 1"));
    EXPECT_TRUE(IsThere("Slot 2") && IsThere("Slot 3"));
    EXPECT_TRUE(Scenes::FindObject("Slot 2")->Get<StandardButton>()->isSelected());
}

TEST_F(MenuTest, ADamagedSaveIsNotReplacedUnasked)
{
    Log::Capture log;
    // The text breaks off in the middle of a key, so it can't be parsed, but the file exists.
    WriteSlot(0, "{ \"saveSlot\": { \"Da");
    OpenMenu();
    // A damaged save can't be continued, yet its slot counts as taken: a new game suggests the
    // second slot, and choosing the first raises a question.
    EXPECT_FALSE(IsThere("Continue"));
    Click("New Game");
    EXPECT_TRUE(Scenes::FindObject("Slot 2")->Get<StandardButton>()->isSelected()) << "the first free one";
    Click("Slot 1");
    auto* alert = UIController::Find<AlertPanel>();
    EXPECT_TRUE(alert->isShowing());
    EXPECT_TRUE(UIController::Find<MainMenuPanel>()->isShowing());
}

TEST_F(MenuTest, NothingLeadsBehindAQuestion)
{
    // With every slot taken, a new game can't start without the question this test is about.
    for (int slot : {0, 1, 2})
        WriteSlot(slot, saved);
    OpenMenu();
    Click("New Game");
    Click("Slot 2");
    auto* alert = UIController::Find<AlertPanel>();
    ASSERT_TRUE(alert->isShowing());
    auto press = [](const std::string& control) {
        InputFeed::Press(control);
        // The control is held for two frames and then left alone for two, so each press is over
        // before the next begins.
        Frames(2);
        InputFeed::Release(control);
        Frames(2);
    };
    auto isInside = [&] {
        SceneObject* selected = EventSystem::current()->selected();
        // Having nothing selected counts as being outside, because a player with keys or a gamepad
        // would then have no button to go on from.
        return selected && selected->IsBelow(alert->object());
    };
    for (const char* device : {"<Keyboard>/upArrow", "<Keyboard>/downArrow", "<Keyboard>/leftArrow",
                               "<Keyboard>/rightArrow", "<Gamepad>/dpad/up", "<Gamepad>/dpad/down"}) {
        // The second press checks that a further step in the same direction doesn't leave the
        // alert either.
        press(device);
        press(device);
        EXPECT_TRUE(isInside()) << device;
        InputFeed::PointAt({30, 30}); // nothing is selected by a mouse
        press("<Mouse>/leftButton");
        press(device);
        EXPECT_TRUE(isInside()) << device << " after the mouse";
        // The call stands for the window regaining focus, which must not move the selection to a
        // screen behind the alert.
        ui->OnApplicationFocus(true);
        EXPECT_TRUE(isInside()) << device << " after the window came back";
    }
}

TEST_F(MenuTest, ASaveThatCantBeReadLeadsBackToTheMenu)
{
    Log::Capture log;
    WriteSlot(0, saved);
    OpenMenu();
    // The file was whole when the menu opened, so "Continue" is on offer. It is broken only now,
    // and the failure shows up during loading.
    WriteSlot(0, "{");
    auto* menu = UIController::Find<MainMenuPanel>();
    auto* alert = UIController::Find<AlertPanel>();
    Click("Continue");
    EXPECT_TRUE(menu->isShowing());
    EXPECT_EQ(alert->currentAlertType(), AlertTypes::Load_Failure);
    Click("Yes"); // once more
    EXPECT_TRUE(alert->isShowing()) << "it fails again";
    // Declining ends the attempts. The menu must be left at rest, not halfway through an
    // animation.
    Click("No");
    EXPECT_FALSE(alert->isShowing());
    EXPECT_TRUE(menu->isShowing());
    EXPECT_FALSE(menu->isAnimating());
}

TEST_F(MenuTest, NobodyLeavesAGameThatCouldNotBeSavedUnasked)
{
    OpenMenu();
    Click("New Game");
    // The limit on frames keeps a level that never gets ready from hanging the test.
    for (int i = 0; i < 2000 && !LevelManager::isReady(); ++i) // behind the first film
        Frames();
    Play(2);
    ui->TriggerPause();
    Play(0.8f);
    auto* alert = UIController::Find<AlertPanel>();
    Log::Capture log;
    {
        // Saving fails only inside this block, so the last click on "To Main Menu" finds room on
        // the disk again.
        FullDisk disk;
        Click("To Main Menu");
        EXPECT_EQ(alert->currentAlertType(), AlertTypes::Save_Failure);
        Click("Yes"); // once more
        EXPECT_TRUE(alert->isShowing());
    }
    // Escape gives up leaving: the alert closes, while the level and the pause screen stay.
    InputFeed::Press("<Keyboard>/escape");
    Frames();
    InputFeed::Release("<Keyboard>/escape");
    Play(0.5f);
    EXPECT_FALSE(alert->isShowing());
    EXPECT_TRUE(LevelManager::isReady());
    EXPECT_TRUE(UIController::Find<PausePanel>()->isShowing()); // behind the alert, and still there
    // The save succeeds this time, so the game is left without a question.
    Click("To Main Menu");
    EXPECT_FALSE(alert->isShowing());
    EXPECT_FALSE(LevelManager::isReady());
}

TEST_F(MenuTest, WhoPlaysOnWithAFullDiskHearsOfItOnce)
{
    OpenMenu();
    Click("New Game");
    for (int i = 0; i < 2000 && !LevelManager::isReady(); ++i) // behind the first film
        Frames();
    Play(2);
    auto* alert = UIController::Find<AlertPanel>();
    auto* hud = UIController::Find<InGameHudPanel>();
    auto isTold = [&] {
        // Each call makes a new attempt to save and allows the alert time to appear before looking
        // for it.
        SaveManager::Save();
        Play(0.8f);
        return alert->isShowing();
    };
    Log::Capture log;
    // The second round shows that the warning isn't silenced for good: a save that works in
    // between makes the next failure worth telling again.
    for (int time : {1, 2}) {
        EXPECT_FALSE(isTold()) << "it works";
        // It lives until the end of the round, so the first save of the next round works again.
        FullDisk disk;
        SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Park);
        EXPECT_FALSE(isTold()) << "it isn't to be saved now";
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Park);
        Object& song = *ui;
        ui->TakeOver(song);
        EXPECT_FALSE(isTold()) << "something else has his attention";
        // No new save is made after this. The failure from the take-over was kept back, and its
        // alert appears once the player is free.
        ui->EndTakeOver(song);
        Play(1.5f);
        ASSERT_TRUE(alert->isShowing()) << time;
        EXPECT_EQ(alert->currentAlertType(), AlertTypes::Save_Failure);
        EXPECT_TRUE(GameManager::isPaused());
        EXPECT_FALSE(hud->isShowing());
        Click("Yes"); // once more
        EXPECT_TRUE(alert->isShowing());
        // After declining, play goes on with the display and walking restored, and later failures
        // in this round stay silent.
        Click("No");
        Play(0.5f);
        EXPECT_TRUE(hud->isShowing());
        EXPECT_FALSE(GameManager::isPaused());
        EXPECT_TRUE(InputManager::instance()->input()->Roaming.enabled());
        EXPECT_FALSE(isTold()) << "he knows";
    }
}

TEST_F(MenuTest, EscapeClosesAnAlertBeforeItLeavesTheGame)
{
    OpenMenu();
    Screen::SetSize(160, 90); // quickly drawn
    // SDL reads this variable when its video starts, so it must be set before the window opens.
    // The offscreen driver needs no display.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    ASSERT_TRUE(Window::Open("Test"));
    auto* alert = UIController::Find<AlertPanel>();
    alert->TriggerAlert(AlertTypes::Load_Failure);
    Play(0.5f);
    // The first escape is used up by the alert and the window goes on. The second finds no alert
    // to close, so Step returns false.
    for (bool goesOn : {true, false}) {
        InputFeed::Press("<Keyboard>/escape");
        Frames();
        InputFeed::Release("<Keyboard>/escape");
        Play(0.5f);
        EXPECT_FALSE(alert->isShowing());
        EXPECT_EQ(Window::Step(), goesOn);
    }
}

TEST_F(MenuTest, TheSplashWaitsForTheMenuButNotForever)
{
    ObjectBuilder builder("test");
    // No menu scene is loaded in this test, so what the splash waits for never comes.
    SceneObject& object = builder.Add(Json::Parse(R"({ "name": "Splash",
        "components": { "Canvas": {}, "SplashPanel": { "logos": [{ "logo": "Maker" }] } },
        "children": [{ "name": "Maker", "components": { "CanvasGroup": {} } }] })"));
    builder.Finish();
    object.Awaken();
    auto& splash = *object.Get<SplashPanel>();
    splash.Initialise();
    splash.ShowForced();
    // Hiding is put off while the menu is missing. The splash is still there after 28 and gone by
    // 35, so the wait has a limit between the two.
    splash.Hide();
    Play(28);
    EXPECT_TRUE(splash.isShowing());
    Play(7);
    EXPECT_FALSE(splash.isShowing());
}

TEST_F(MenuTest, ScreensOpenOneAtATimeAndGiveTheHeroBack)
{
    Begin();
    auto* hud = UIController::Find<InGameHudPanel>();
    auto* settings = UIController::Find<SettingsPanel>();
    auto* pause = UIController::Find<PausePanel>();
    ActionMap& walking = InputManager::instance()->input()->Roaming;
    hud->Show();
    Play(0.5f);

    ui->TriggerPause();
    Play(0.5f);
    EXPECT_TRUE(pause->isShowing());
    EXPECT_FALSE(hud->isShowing());
    EXPECT_FALSE(walking.enabled());
    // With the pause screen open, a request for another panel is refused and not kept for later.
    ui->OpenPanel(settings, false);
    EXPECT_FALSE(settings->isShowing());

    ui->TriggerPause();
    Play(0.5f);
    EXPECT_FALSE(pause->isShowing());
    EXPECT_TRUE(hud->isShowing());
    EXPECT_TRUE(walking.enabled());
}

/// Whatever has the player to itself closes the menus, none opens while it is there, and afterwards he walks on.
TEST_F(MenuTest, MenusMakeWay)
{
    Begin();
    // The map is one of the menus tried below, so it has to be enabled first.
    UIController::EnableMap();
    auto* hud = UIController::Find<InGameHudPanel>();
    ActionMap& walking = InputManager::instance()->input()->Roaming;
    RootPanel* settings = UIController::Find<SettingsPanel>();
    DialogueSettings silence;
    // The loop below shows this panel without giving it a dialogue, so it receives an empty one
    // here and is hidden again.
    UIController::Find<CriticalDialoguePanel>()->TriggerDialogue(
        std::make_shared<DialogueInstance>(silence, DialogueObjectReferences{}));
    UIController::Find<CriticalDialoguePanel>()->Hide();
    Play(1);
    // The empty name stands for a take-over without any panel of its own, so every menu is tried
    // against five kinds of interruption.
    for (const char* first :
         {"BlackBarsPanel", "CutscenePanel", "CriticalDialoguePanel", "MinigamePanel", ""})
        for (const char* menu : {"InventoryPanel", "QuestPanel", "MapPanel", "PausePanel", "SettingsPanel"}) {
            SCOPED_TRACE(std::string(menu) + " before " + first);
            auto find = [&](const char* type) { return &ui->GetPanelByType(*Type::Named(type)); };
            hud->Show();
            Play(0.5f);
            // The settings are reached through the pause screen, so both menus begin with a pause
            // and the settings need one more click.
            bool isPause = find(menu) == UIController::Find<PausePanel>() || find(menu) == settings;
            isPause ? ui->TriggerPause() : ui->OpenPanel(find(menu), false);
            Play(0.5f);
            if (find(menu) == settings)
                Click("To Settings");
            ASSERT_TRUE(find(menu)->isShowing());

            RootPanel* panel = *first ? find(first) : nullptr;
            // The display's panel only serves as the object that takes over, and the same one must
            // be handed to EndTakeOver below.
            panel ? panel->Show() : ui->TakeOver(*hud);
            Play(0.2f); // it has nothing to tell, and needn't begin
            EXPECT_FALSE(find(menu)->isSeen());
            EXPECT_FALSE(hud->isShowing());
            EXPECT_FALSE(GameManager::isPaused());
            // Neither the pause nor the inventory may open while something else has the player.
            ui->TriggerPause();
            ui->OpenPanel(UIController::Find<InventoryPanel>(), true);
            EXPECT_FALSE(ui->isMenuStillOpen());

            panel ? panel->Hide() : ui->EndTakeOver(*hud);
            ui->TryShowHud();
            Play(1);
            EXPECT_FALSE(ui->isMenuStillOpen());
            EXPECT_TRUE(walking.enabled());
        }
}

TEST_F(MenuTest, NothingOpensOverTheMainMenu)
{
    OpenMenu();
    ui->TriggerPause();
    ui->OpenPanel(UIController::Find<SettingsPanel>(), false);
    Play(0.5f);
    EXPECT_FALSE(UIController::Find<PausePanel>()->isShowing());
    EXPECT_FALSE(UIController::Find<SettingsPanel>()->isShowing());
}

TEST_F(MenuTest, LargerTextIsCalmFromTheFirstRunOn)
{
    Begin();
    // The effects setting is read right after each change, with no frame in between, so it has to
    // follow the text size directly.
    SettingsManager::useXLText = true;
    EXPECT_TRUE(RicherTagsSettings::instance()->skipHardToReadFX());
    SettingsManager::useXLText = false;
    EXPECT_FALSE(RicherTagsSettings::instance()->skipHardToReadFX());
}

TEST_F(MenuTest, TheHudKeepsOutOfTheLetterbox)
{
    Begin();
    auto* hud = UIController::Find<InGameHudPanel>();
    auto* bars = UIController::Find<BlackBarsPanel>();
    hud->Show();
    Play(0.5f);
    bars->Show();
    Play(0.5f);
    EXPECT_FALSE(hud->isShowing());
    // The end of a dialogue must not bring the display back while the bars are still up. Only
    // hiding them does, without another call to Show.
    Messenger::Dispatch(NDialoguePanelClosed{});
    EXPECT_FALSE(hud->isShowing());
    bars->Hide();
    Play(1);
    EXPECT_TRUE(hud->isShowing());
}

TEST_F(MenuTest, TheSidesOfWideScreensAreCovered)
{
    Begin();
    auto* bars = UIController::Find<PillarBarsPanel>();
    auto& left = RectTransform::Of(*Scenes::FindObject("Side Bars/Left"));
    // The size is in canvas units, and the scale factor turns it into screen pixels.
    auto width = [&] { return left.size().x * bars->Get<Canvas>()->scaleFactor(); };
    SceneObject& camera =
        Make(R"({"tag": "MainCamera", "components": {"Camera": {}, "CameraRatioRestrictor": {}}})");
    // At a height of 1000 the picture is 1888 wide, so each side gets (2000 - 1888) / 2 = 56 or
    // (4000 - 1888) / 2 = 1056. 1600 by 900 needs no bars, and its return at the end checks that
    // they go away again.
    for (auto [w, h, side] :
         {std::tuple{1600, 900, 0}, {2000, 1000, 56}, {4000, 1000, 1056}, {1600, 900, 0}}) {
        Screen::SetSize(w, h);
        Frames(3);
        EXPECT_EQ(bars->isShowing(), side > 0) << w;
        if (side > 0)
            EXPECT_NEAR(width(), side, 0.1f) << w;
    }

    // The bars are brought back first, so that their disappearance below can only come from the
    // missing camera.
    Screen::SetSize(2000, 1000);
    Frames(3);
    EXPECT_TRUE(bars->isShowing());
    Destroy(&camera); // the main menu's camera fills the screen
    Frames(3);
    EXPECT_FALSE(bars->isShowing());
}
