#include "HeroWorld.h"

#include "ai/DettectionZones.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/ScreenMessages.h"
#include "engine/Authored.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/canvas/Image.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "levels/doors/LevelLoader.h"
#include "player/PlayerInput.h"
#include "text/settings/SettingsManager.h"

/// What the player does with the hero. The camera looks straight down on 12 metres of ground.
class PlayerTest : public HeroWorld {
protected:
    PlayerTest()
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Screen::SetSize(1600, 800);
        SceneObject& camera = SceneObject::Create("Camera");
        camera.transform().SetPose({0, 20, 0}, Math::Euler({90, 0, 0}));
        auto& lens = camera.Add<Camera>();
        lens.orthographic = true;
        lens.orthographicSize = 6;
        Begin({0, 0, 0});
    }

    static Vector2 OnScreen(Vector3 place) { return Vector2(Camera::main()->WorldToScreen(place)); }
};

TEST_F(PlayerTest, KeysWalkAndSprint)
{
    InputFeed::Press("<Keyboard>/upArrow");
    Play(1);
    EXPECT_NEAR(mover->position().z, 4, 0.2f);
    InputFeed::Press("<Keyboard>/shift");
    Play(1);
    EXPECT_NEAR(mover->position().z, 4 + 6.4f, 0.3f);
    InputFeed::Release("<Keyboard>/upArrow");
    Frames(2);
    Vector3 there = mover->position();
    Play(1);
    EXPECT_EQ(mover->position(), there);
}

TEST_F(PlayerTest, TheMousePointsTheWayAndClicksGoThere)
{
    InputFeed::PointAt(OnScreen({3, 0, 2}));
    Frames();
    InputFeed::Press("<Mouse>/leftButton");
    Frames(3);
    InputFeed::Release("<Mouse>/leftButton");
    Play(2);
    EXPECT_NEAR(glm::distance(mover->position(), {3, 0, 2}), 0, 0.15f);

    InputFeed::PointAt(OnScreen({-5, 0, 2}));
    InputFeed::Press("<Mouse>/leftButton");
    Play(0.8f);
    EXPECT_LT(mover->position().x, 2);
    InputFeed::Release("<Mouse>/leftButton");
    Frames(2);
    Vector3 there = mover->position();
    Play(1);
    EXPECT_EQ(mover->position(), there); // that was no click
}

TEST_F(PlayerTest, FingersWorkTheStickOrPointTheWay)
{
    Vector2 told{-1};
    PlayerInput::JoystickInputUpdate().Add(nullptr, [&](Vector2, Vector2 now) { told = now; });
    InputFeed::TouchAt(1, {300, 200});
    Frames();
    InputFeed::TouchAt(1, {300, 500});
    Play(1);
    EXPECT_EQ(told, Vector2(300, 500));
    EXPECT_NEAR(mover->position().z, 4, 0.3f);
    InputFeed::LiftTouch(1);
    Frames(3);
    EXPECT_EQ(told, Vector2(0));

    Vector3 there = mover->position();
    InputFeed::TouchAt(1, {1500, 200}); // beside the stick's part of the screen
    Play(0.5f);
    InputFeed::LiftTouch(1);
    Frames(2);
    EXPECT_EQ(mover->position(), there);

    SettingsManager::Initialise();
    SettingsManager::joystickEnabled = false;
    InputFeed::TouchAt(1, OnScreen({2, 0, 1}));
    Frames(4);
    InputFeed::LiftTouch(1);
    Play(2);
    EXPECT_NEAR(glm::distance(mover->position(), {2, 0, 1}), 0, 0.15f);
}

/// A way out leads to the place before it, as between two caves that are both entered upwards.
TEST_F(PlayerTest, WhoStillWalksAsHeCameIsNotThrownBackAndForth)
{
    Make(R"({"position": [0, 0, 12.5], "rotation": [0, 180, 0],
        "components": {"LevelSpawnPoint": {"spawnPointName": "Here"}}})");
    Make(R"({"position": [0, 0, 14.5], "components": {
        "BoxCollider": {"isTrigger": true, "size": [30, 2, 2]}, "PlayerZone": {"effects": ["."]},
        "LevelLoader": {"targetLevel": "asset:Ground", "targetSpawnPointName": "Here"}}})");
    Scenes::Get<PlayerZone>()->ManualAwake().Step();
    Camera::main()->transform().SetPosition({0, 20, 10});
    int arrivals = 0;
    Messenger::Watch([&](const std::string& name) { arrivals += name == "NPlayerArrival"; });

    using Hold = std::function<void(bool)>;
    auto key = [](const char* name) -> Hold {
        return [name](bool isHeld) { isHeld ? InputFeed::Press(name) : InputFeed::Release(name); };
    };
    auto stick = [](bool isHeld) { Push({0, isHeld ? 1.0f : 0.0f}); };
    auto thumb = [](bool isHeld) { // it stays on the stick, and another finger on "Run"
        InputFeed::TouchAt(1, {300, 200});
        InputFeed::TouchAt(2, {1500, 200});
        Frames();
        if (isHeld)
            InputFeed::TouchAt(1, {300, 500});
    };
    InputFeed::PointAt(OnScreen({0, 0, 15}));
    for (const Hold& hold :
         {key("<Keyboard>/upArrow"), key("<Mouse>/leftButton"), Hold(stick), Hold(thumb)}) {
        hero->Teleport({0, 0, 11}, Math::identity);
        arrivals = 0;
        hold(true);
        Play(6);
        EXPECT_EQ(arrivals, 1);
        hold(false);
        Play(0.5f);
        hold(true);
        Play(2);
        EXPECT_EQ(arrivals, 2) << "he may go back";
        hold(false);
        Play(1);
    }
    InputFeed::LiftTouch(1);
    InputFeed::LiftTouch(2);

    Push({-0.5f, 0.87f});
    Play(6);
    EXPECT_NEAR(glm::distance(mover->position(), {0, 0, 10}), 0, 0.1f) << "a few steps out, and no farther";
    arrivals = 0;
    for (Vector2 way : {Vector2(0.7f, 0.7f), Vector2(1, 0)}) { // without letting go
        float before = mover->position().x;
        Push(way);
        Play(0.3f);
        EXPECT_GT(mover->position().x, before + 0.2f) << "he may steer aside";
    }
    EXPECT_EQ(arrivals, 0);
    Push({0, 0});
    Messenger::Watch({});
}

TEST_F(PlayerTest, TheJumpIconJumpsOnceForEachFinger)
{
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.Add<Canvas>();
    canvas.Add<GraphicRaycaster>();
    SceneObject::Create("Events").Add<EventSystem>();
    SceneObject& icon = SceneObject::Create("Icon", &canvas);
    RectTransform::Of(icon).SetAnchors({0, 0}, {0.2f, 1});
    icon.Add<Image>();
    icon.Add<OrvanelMobilePromptIcon>();
    Messenger::Dispatch(NPlayerUpdateInteractablesNearby{.iconType = MobileInteractTypes::Jump});
    int jumps = 0;
    mover->onIsJumpingChanged().Add(nullptr, [&](bool starts) { jumps += starts; });

    InputFeed::TouchAt(1, {100, 300});
    Play(2);
    InputFeed::TouchAt(1, {600, 300}); // it doesn't steer either
    Play(1);
    EXPECT_EQ(jumps, 1);
    EXPECT_NEAR(glm::length(mover->position()), 0, 0.01f);
}

TEST_F(PlayerTest, PanelsAndPopupsHoldTheHero)
{
    auto walks = [&] {
        Vector3 before = mover->position();
        Frames(5);
        return mover->position() != before;
    };
    Push({0.3f, 0});
    Frames();
    EXPECT_TRUE(walks());
    Messenger::Dispatch(NDialoguePanelOpened{});
    Messenger::Dispatch(NDialoguePanelOpened{});
    EXPECT_FALSE(walks());
    Messenger::Dispatch(NDialoguePanelClosed{});
    EXPECT_TRUE(walks());
    for (bool isShowing : {true, true, false}) {
        Messenger::Dispatch(NPopupChangedShowing{.isShowing = isShowing, .stopPlayerInput = true});
        Messenger::Dispatch(NPopupChangedShowing{.isShowing = !isShowing, .stopPlayerInput = false});
        EXPECT_FALSE(walks());
    }
    Messenger::Dispatch(NPopupChangedShowing{.isShowing = false, .stopPlayerInput = true});
    EXPECT_TRUE(walks());
    GameManager::SetPaused(true);
    EXPECT_FALSE(walks());
}

TEST_F(PlayerTest, LevelBlockersEndWithTheirChunk)
{
    auto* blocker = hero->interactionBlocker();
    ObjectBuilder builder("test");
    SceneObject& swamp = builder.Add(Json::Parse(
        R"({"name": "Swamp", "components": {"LevelInteractionBlocker": {"blockedInteractions": ["Jump", "Sprint"]}}})"));
    builder.Finish();
    swamp.Awaken(); // the level is ready long since
    Messenger::Dispatch(NLevelReady{});
    EXPECT_FALSE(blocker->IsAllowed(PlayerInteraction::Jump));
    EXPECT_TRUE(blocker->IsAllowed(PlayerInteraction::Jump | PlayerInteraction::Move));
    DestroyNow(&swamp);
    EXPECT_EQ(blocker->allowedInteractions(), PlayerInteraction::All);
}

TEST_F(PlayerTest, ItTellsWhereItIsWhenThatChanges)
{
    int told = 0;
    Messenger::Watch([&](const std::string& name) { told += name == "NPlayerPositionChange"; });
    Frames(5);
    EXPECT_EQ(told, 0);
    Messenger::Dispatch(CTeleportPlayer{.position = mover->position(), .rotation = {}});
    EXPECT_EQ(told, 1);
    Push({1, 0});
    Frames(5);
    EXPECT_GT(told, 3);
    Messenger::Watch({});
}
