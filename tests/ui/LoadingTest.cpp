/*
 * Runs scene and level loading against a small set of authored scenes: one that stays, a splash, a
 * menu and a level with doors. Requests go to LoadManager, LevelManager or a door in the level,
 * and the tests then play time and look at which scenes are open, where the hero stands and which
 * messages were sent. Loads finish over several frames, so nothing can be expected right after a
 * request except that the old state still holds. Where the number of frames is not fixed, a loop
 * with an upper limit waits.
 */
#include "UIWorld.h"
#include "core/lifetime/LoadManager.h"
#include "core/messages/PlayerMessages.h"
#include "engine/assets/Assets.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Describe.h"
#include "input/GameControls.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "levels/doors/FadeAndTeleport.h"
#include "levels/doors/LevelLoader.h"
#include "ui/panels/PreloaderRootPanel.h"
#include "ui/panels/SplashUIRoot.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// Stands in for the player and goes where a teleport message says. The listener is persistent, so
// it outlives a change of scene that removes ordinary ones.
struct Hero : Component {
    void OnCreate() override { Messenger::AddPersistentListener<CTeleportPlayer, &Hero::Go>(this); }
    void Go(CTeleportPlayer& message) { transform().SetPosition(message.position); }
};

class LoadingTest : public UIWorld {
protected:
    // The asset "Hut Level" points to the scene "Hut", and the stairs in that scene lead to the
    // same level again, which makes them a door within a level. The Attic at height 5 is their
    // spawn point. The trapdoor names itself as its target, at the origin.
    LoadingTest()
    {
        Author({{"resources/Data/Load Settings.asset.json",
                 R"({ "type": "LoadSettings", "isPersistentLoadUsingPreloader": false,
                      "persistentScenes": ["Managers"], "mainScene": "Menu", "defaultLevelScene": "Hut" })"},
                {"scenes/Managers.scene.json", R"({ "objects": [{ "name": "Manager" }] })"},
                {"scenes/Splash.scene.json",
                 R"({ "objects": [{ "name": "UI", "components": { "Canvas": {}, "FirstUI": {} },
                      "children": [{ "name": "Logo", "components": { "SplashRootPanel": {} } }] }] })"},
                {"scenes/Menu.scene.json",
                 R"({ "objects": [{ "name": "UI", "components": {
                        "Canvas": {}, "MenuUI": { "inputActionRefCancel": "UI/Cancel" } },
                      "children": [{ "name": "Pause", "components": {
                        "RootPanel": { "setup": ["ControllerCancelHide"] } } }] }] })"},
                {"scenes/Hut.scene.json",
                 R"({ "objects": [
                    { "name": "Attic", "position": [0, 5, 0],
                      "components": { "LevelSpawnPoint": { "spawnPointName": "Attic" } } },
                    { "name": "Stairs", "components": {
                      "LevelLoader": { "targetLevel": "Hut Level", "targetSpawnPointName": "Attic" } } },
                    { "name": "Trapdoor", "components": {
                      "FadeAndTeleport": { "teleportTarget": "Trapdoor" } } }
                 ] })"},
                {"Hut Level.asset.json", R"({ "type": "SingleLevelSettings", "scene": "Hut" })"}});
        AddGameControls();
    }

    // The manager is created first because the static LoadLevel works through it. No spawn point
    // is named.
    static void LoadHut()
    {
        SceneObject::Create("Level Manager").Add<LevelManager>();
        LevelManager::LoadLevel(Assets::Load<LevelSettings>("Hut Level"), {}, false);
    }
};

TEST_F(LoadingTest, ALevelLoadsBehindTheLoadingScreen)
{
    auto& screen = AddPanel<PreloaderRootPanel>("Loading");
    // AddPanel does not initialise the panel, and this test has no UI root, so it is done by hand.
    screen.Initialise();
    LoadHut();
    // By now the loading screen is fully opaque while the level is not open yet: the level must
    // not appear before it is covered.
    Play(3.1f);
    EXPECT_EQ(Scenes::Named("Hut"), nullptr);
    EXPECT_EQ(screen.canvasGroup().alpha(), 1);
    // The limit turns a load that never ends into a failed expectation instead of a hanging test.
    for (int i = 0; i < 200 && !LevelManager::isReady(); ++i)
        Frames();
    EXPECT_TRUE(LevelManager::isReady());
    Play(0.5f);
    EXPECT_FALSE(screen.isShowing() || screen.isAnimating());
}

TEST_F(LoadingTest, DoorsWithinALevelWaitForTheDark)
{
    Hero& hero = SceneObject::Create("Hero").Add<Hero>();
    LoadHut();
    Play(2);
    ASSERT_TRUE(LevelManager::isReady());
    ActionMap& walking = InputManager::instance()->input()->Roaming;

    for (int i = 0; i < 2; ++i) { // it can be used again
        // Back to the floor on each round, or the height of 5 from the first round would hide a
        // second teleport that never came.
        hero.transform().SetPosition({0, 0, 0});
        Scenes::Get<LevelLoader>()->Trigger();
        // Half a second in, the controls are already off but the hero has not moved; at 0.7
        // seconds he is upstairs and can walk again. The move falls into the dark between the two.
        Play(0.5f);
        EXPECT_FALSE(walking.enabled());
        EXPECT_EQ(hero.transform().position().y, 0);
        Play(0.2f);
        EXPECT_TRUE(walking.enabled());
        EXPECT_EQ(hero.transform().position().y, 5);
    }
    // The hero stands at height 5 after the loop, so 0 proves that the trapdoor moved him.
    Scenes::Get<FadeAndTeleport>()->Trigger();
    Play(0.7f);
    EXPECT_EQ(hero.transform().position().y, 0);
}

// Counts how often it is asked for its start panel, instead of showing one.
struct FirstUI : SplashUIRootController<FirstUI> {
    void ShowStartPanel() override { ++starts; }
    int starts = 0;
};

// The registration lets the splash scene name FirstUI among its components.
COMPONENT(FirstUI).base<SplashUIRoot>();

TEST_F(LoadingTest, TheSplashGoesWhenTheStayingScenesAreThere)
{
    Scenes::Load("Splash");
    Frames(3);
    auto& ui = *Scenes::Get<FirstUI>();
    EXPECT_TRUE(ui.GetPanel<SplashRootPanel>()->isShowing());
    // The start panel is asked for once the staying scene is open, with the splash still there.
    // The reference ui points into the splash scene, so starts is read before that scene closes.
    for (int i = 0; i < 100 && !ui.starts; ++i)
        Frames();
    EXPECT_NE(Scenes::Named("Managers"), nullptr);
    EXPECT_NE(Scenes::Named("Splash"), nullptr);
    EXPECT_EQ(ui.starts, 1);
    Play(2);
    EXPECT_EQ(Scenes::Named("Splash"), nullptr);
}

TEST_F(LoadingTest, AnotherSceneTakesThePlaceOfTheActiveOne)
{
    auto open = [] {
        std::string names;
        // Scenes without a path are left out, so only authored ones are listed.
        for (const Scene* scene : Scenes::open())
            if (!scene->path().empty())
                names += scene->name() + " ";
        return names;
    };
    Scenes::Load("Managers");
    Scenes::Load("Hut");
    Frames(3);
    Hero& hero = SceneObject::Create("Hero").Add<Hero>();
    // The hero now listens twice, persistently from OnCreate and in the ordinary way. LoadMain
    // removes the ordinary listener, so the dispatch reaches one.
    Messenger::AddListener<CTeleportPlayer, &Hero::Go>(&hero);
    LoadManager::LoadMain();
    EXPECT_EQ(Messenger::Dispatch(CTeleportPlayer{}), 1) << "only persistent listeners stay";
    LoadManager::LoadLevel("Menu", true); // on its way
    // Both requests come while the menu is still loading. Neither the repeated one nor the one for
    // a scene that does not exist may change the outcome.
    LoadManager::LoadStandaloneScene("Nowhere");
    Play(1);
    EXPECT_EQ(open(), "Managers Menu ");
    EXPECT_EQ(&Scenes::active(), Scenes::Named("Menu"));
    EXPECT_EQ(LoadManager::prevSceneName(), "Hut");

    AddPanel<PreloaderRootPanel>("Loading").Initialise();
    // The ready flag is already set before the load begins, yet the open scenes must stay until
    // the loading screen has covered them for this load.
    LoadManager::SetPreloaderReady(true);
    std::string told;
    Messenger::Watch([&](const std::string& name) { told += name + " "; });
    LoadManager::LoadLevel("", true);
    EXPECT_EQ(open(), "Managers Menu ") << "until the loading screen hides it";
    LoadManager::LoadStandaloneScene("Menu"); // back, while the other is on its way
    Play(6);
    Messenger::Watch({});
    // The second load starts only after the first has completed, so the start message comes again
    // at the end of the sequence and not in between.
    EXPECT_THAT(told,
                testing::StartsWith("NLoadSceneStart NPreloaderReady NLoadSceneComplete NLoadSceneStart"));
    EXPECT_EQ(open(), "Managers Menu ");
}

struct MenuUI : UIRootController<MenuUI> {};
COMPONENT(MenuUI).base<UIRoot>();

TEST_F(LoadingTest, TheCancelActionHidesTheCurrentPanelUntilItsRootIsGone)
{
    Scenes::Load("Menu");
    Frames(3);
    NewControls::Definition().Enable();
    auto& panel = *MenuUI::instance()->GetPanel<RootPanel>();
    panel.ShowForced();
    InputFeed::Press("<Keyboard>/escape");
    Frames();
    EXPECT_TRUE(panel.isHiding());

    // The parent is the object with MenuUI, so the root and its panel both go. The key is released
    // first to make the next press a new one. That press has no expectation: the test passes if
    // nothing reaches for the destroyed objects.
    DestroyNow(Scenes::FindObject("UI/Pause")->parent());
    InputFeed::Release("<Keyboard>/escape");
    Frames();
    InputFeed::Press("<Keyboard>/escape");
    Frames();
}
