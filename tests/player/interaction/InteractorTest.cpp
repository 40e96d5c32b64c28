#include "player/HeroWorld.h"

#include "core/messages/PlayerMessages.h"
#include "engine/Authored.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"
#include "input/prompts/OrvanelMobilePromptIcon.h"
#include "interactables/pickups/PickupPlacementPos.h"
#include "interactables/pickups/Pickupable.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "player/interaction/SimpleInteractableBase.h"

struct TestLever : SimpleInteractableBase {
    int uses = 0;
    void OnInteract(IInteractor&) override { ++uses; }
};
COMPONENT(TestLever).base<SimpleInteractableBase>();

struct TestLamp : Component, IHighlight {
    bool isLit = false;
    void SetHighlight(bool active) override { isLit = active; }
};
COMPONENT(TestLamp);

/// Fills jars.
struct TestWell : Component, IPickupInteractionSpotFor<Pickupable> {
    int filled = 0;
    SceneObject& sceneObject() override { return object(); }
    bool AcceptItem(Pickupable&) override { return true; }
    void UseItem(Pickupable&) override { ++filled; }
};
COMPONENT(TestWell);

/// The hero's hands, on ground that lies on its own.
class InteractorTest : public HeroWorld {
protected:
    using Status = OrvanelInteractor3D::InteractabilityStatus;

    InteractorTest()
        : HeroWorld({{"catalogue.json", R"({
                          "folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                          "labels": {"Spawnables": ["templates/spawnables/"]}})"},
                     {"scenes/Levels/Ground.scene.json", R"({"objects": [{
                          "name": "Table", "position": [5, 0, 1], "components": {
                              "SphereCollider": {"radius": 0.3, "isTrigger": true},
                              "PickupPlacementPosEvent": {"itemHolder": "Table/Top"}},
                          "children": [{"name": "Top", "position": [0, 0.5, 0]}]}]})"},
                     {"templates/spawnables/Jar.template.json",
                      R"({"name": "Jar", "components": {
                          "GuidComponent": {}, "SphereCollider": {"radius": 0.1, "isTrigger": true},
                          "Pickupable": {"spawnableID": "Jar", "speedModifier": 0.5}}})"},
                     {"templates/spawnables/Heavy Jar.template.json",
                      R"({"name": "Jar", "components": {
                          "GuidComponent": {}, "SphereCollider": {"radius": 0.1, "isTrigger": true},
                          "Pickupable": {"spawnableID": "Heavy Jar", "pickupTime": 1}}})"}})
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
        hands = hero->interactor();
    }

    static Pickupable& AddJar(Vector3 place, const char* kind = "Jar")
    {
        auto& jar = dynamic_cast<Pickupable&>(*SpawnManager::Spawn(kind, place, Math::identity));
        Frames(3);
        return jar;
    }

    void Press(float seconds = 0.1f)
    {
        InputFeed::Set("<Gamepad>/buttonWest", {1, 0});
        Play(seconds);
        InputFeed::Set("<Gamepad>/buttonWest", {0, 0});
        Play(0.8f);
    }

    OrvanelInteractor3D* hands = nullptr;
};

TEST_F(InteractorTest, WhatHeLooksAtGoesBeforeWhatIsNearerBehindHim)
{
    const char* lever = R"({"name": "Lever", "components": {
        "SphereCollider": {"radius": 3, "isTrigger": true}, "TestLever": {}}})";
    SceneObject &ahead = Make(lever), &behind = Make(lever);
    ahead.transform().SetPosition({0, 0.5f, 1});
    behind.transform().SetPosition({0, 0.5f, -0.5f});
    Frames(3);
    EXPECT_EQ(hands->currentInteractable(), ahead.Get<TestLever>());
    ahead.SetActive(false);
    Frames(3);
    EXPECT_EQ(hands->currentInteractable(), behind.Get<TestLever>());
}

TEST_F(InteractorTest, OnlyWhatCanBeReachedIsChosen)
{
    SceneObject& lever = Make(R"({"name": "Lever", "components": {
        "SphereCollider": {"radius": 3, "isTrigger": true}, "TestLever": {}}})");
    auto& use = *lever.Get<TestLever>();
    struct Case {
        Vector3 place;
        Status status;
        bool isWalled = false;
    };
    const Case cases[] = {
        {{0, 0.5f, 1}, Status::Clear},
        {{0, 0.5f, 2}, Status::OutOfReach},
        {{0, 2, 1}, Status::OutOfVerticalRange},
        {{0, 0.5f, -1}, Status::OutOfViewAngle},
        {{0, 0.5f, -0.5f}, Status::Clear}, // so near that it may be behind him
        {{0, 0.5f, 1}, Status::RaycastBlockedFromInteractor, true},
    };
    for (const Case& each : cases) {
        SceneObject* wall = each.isWalled ? &Make(R"({"name": "Wall", "position": [0, 0.5, 0.7],
                                "layer": "Interaction Raycast Blocker",
                                "components": {"BoxCollider": {"size": [1, 1, 0.1]}}})")
                                          : nullptr;
        lever.transform().SetPosition(each.place);
        Frames(3);
        EXPECT_EQ(hands->GetInteractability(use), each.status);
        EXPECT_EQ(bool(hands->currentInteractable()), each.status == Status::Clear);
        int uses = use.uses;
        Press();
        EXPECT_EQ(use.uses - uses, each.status == Status::Clear);
        if (wall)
            DestroyNow(wall);
    }
}

TEST_F(InteractorTest, NothingIsLitForAHiddenHero)
{
    SceneObject& lever = Make(R"({"name": "Lever", "position": [0, 0.5, 1], "components": {
        "SphereCollider": {"isTrigger": true}, "TestLever": {}, "TestLamp": {}}})");
    for (bool isThere : {true, false, true}) {
        hero->object().SetActive(isThere);
        Frames(3);
        EXPECT_EQ(lever.Get<TestLamp>()->isLit, isThere);
    }
}

TEST_F(InteractorTest, WhatIsTakenWeighsOnHimUntilItIsPutDown)
{
    Pickupable& jar = AddJar({0, 0, 0.8f});
    Press();
    ASSERT_EQ(hands->currentPickup(), &jar);
    EXPECT_FALSE(jar.object().activeInHierarchy());
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 2);
    Press();
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_EQ(hands->lastPickup(), &jar);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4);
    EXPECT_LT(glm::distance(jar.transform().position(), {0, 0, 0.95f}), 0.15f);
    Press(); // and it can be taken again
    EXPECT_EQ(hands->currentPickup(), &jar);
}

TEST_F(InteractorTest, InACornerItLandsWhereHeStands)
{
    Pickupable& jar = AddJar({0, 0, 0.4f});
    Press();
    Make(
        R"({"name": "Wall", "position": [0, 0.5, 0.6], "components": {"BoxCollider": {"size": [3, 1, 0.1]}}})");
    Frames();
    Press();
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_LT(glm::distance(jar.transform().position(), mover->position()), 0.01f);
}

TEST_F(InteractorTest, HeavyThingsTakeTheButtonHeld)
{
    Pickupable& jar = AddJar({0, 0, 0.8f}, "Heavy Jar");
    Press(0.6f);
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_FALSE(mover->hasMovementBlocker());
    Press(1.2f);
    EXPECT_EQ(hands->currentPickup(), &jar);
    EXPECT_FALSE(mover->hasMovementBlocker());
    hands->DropItem(true);
    Frames(3);

    InputFeed::Set("<Gamepad>/buttonWest", {1, 0});
    Frames(3);
    EXPECT_TRUE(mover->hasMovementBlocker());
    EXPECT_FALSE(hands->canInteract()); // nor play
    DestroyNow(&jar.object()); // it goes while he pulls
    Frames(3);
    EXPECT_FALSE(mover->hasMovementBlocker());
}

TEST_F(InteractorTest, AnAnimationThatMarksTheMomentTwiceTakesItOnce)
{
    Pickupable& jar = AddJar({0, 0, 0.8f});
    auto mark = [&] {
        Messenger::Dispatch(NAnimationEvent{.eventName = "PICKUP_VISIBILITY_TOGGLE"},
                            &hands->Anim()->object());
    };
    hands->PickUpItem(jar);
    EXPECT_FALSE(hands->canInteract());
    mark();
    mark();
    Play(1);
    hands->DropItem();
    mark();
    mark();
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_FALSE(mover->HasSpeedModifier(&jar));
}

TEST_F(InteractorTest, WhatIsPlacedStaysThereAndCanBeTakenAgain)
{
    hero->Teleport({5, 0, 0});
    Pickupable& jar = AddJar({5.3f, 0, 0.6f});
    Press();
    ASSERT_EQ(hands->currentPickup(), &jar);
    EXPECT_EQ(hands->currentInteractable(), Scenes::Get<PickupPlacementPosEvent>());
    Press();
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_FALSE(hands->lastPickup());
    EXPECT_EQ(jar.object().parent()->name(), "Top");
    Press();
    EXPECT_EQ(hands->currentPickup(), &jar);
}

TEST_F(InteractorTest, HeLooksAsIfHeCarriesJustWhileHeDoes)
{
    auto looks = [&] { return hands->Anim()->object().Get<Animator>()->GetBool("isCarrying"); };
    hero->Teleport({5, 0, 0});
    Pickupable& jar = AddJar({5.3f, 0, 0.6f});
    Press();
    hands->PlaceItem(*Scenes::Get<PickupPlacementPosEvent>());
    DestroyNow(Scenes::Get<PickupPlacementPosEvent>()); // before he reaches it
    Play(1);
    EXPECT_EQ(hands->currentPickup(), &jar);
    EXPECT_TRUE(looks());
    SpawnManager::Despawn(jar);
    Frames(3);
    EXPECT_FALSE(looks());
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4);
}

TEST_F(InteractorTest, WhatIsCarriedLiesOrStandsIsThereOnceAfterALoad)
{
    hero->Teleport({5, 0, 0});
    for (int presses = 1; presses <= 2; ++presses) { // in the hand, on the table
        if (presses == 1)
            AddJar({5.3f, 0, 0.6f});
        Press();
        ASSERT_TRUE(SaveManager::Save());
        SaveManager::LoadLevelFromSlot(0);
        Frames(5);
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        hero = Scenes::Get<PlayerCharacter>();
        ASSERT_TRUE(hero);
        hands = hero->interactor();
        mover = hero->mover();
        std::vector<Pickupable*> jars = Scenes::GetAll<Pickupable>(true);
        ASSERT_EQ(jars.size(), 1u);
        EXPECT_EQ(jars[0]->object().activeInHierarchy(), presses == 2);
        EXPECT_EQ(bool(hands->currentPickup()), presses == 1);
        EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), presses == 1 ? 2 : 4);
        if (presses == 2) {
            EXPECT_LT(glm::distance(jars[0]->transform().position(), {5, 0.5f, 1}), 0.01f);
        }
    }
}

TEST_F(InteractorTest, WhatIsUsedOnSomethingStaysInTheHand)
{
    Pickupable& jar = AddJar({0, 0, 0.8f});
    Press();
    auto& well = *Make(R"({"name": "Well", "position": [0, 0, 1], "components": {
        "SphereCollider": {"isTrigger": true}, "TestWell": {}}})")
                      .Get<TestWell>();
    Frames(3);
    Press();
    EXPECT_EQ(well.filled, 1);
    EXPECT_EQ(hands->currentPickup(), &jar);
}

TEST_F(InteractorTest, TheScreenKnowsWhatTheButtonWouldDo)
{
    struct Ear : Object {
        void OnHint(NPlayerUpdateInteractablesNearby& hint) { icon = hint.iconType; }
        MobileInteractTypes icon{};
    } ear;
    Messenger::AddListener<NPlayerUpdateInteractablesNearby, &Ear::OnHint>(&ear);
    Frames();
    EXPECT_EQ(ear.icon, MobileInteractTypes::None);
    SceneObject& lever = Make(R"({"name": "Lever", "position": [0, 0.5, 1], "components": {
        "SphereCollider": {"isTrigger": true}, "TestLever": {}}})");
    Frames(3);
    EXPECT_EQ(ear.icon, MobileInteractTypes::Talk);
    DestroyNow(&lever);
    AddJar({0, 0, 0.8f});
    EXPECT_EQ(ear.icon, MobileInteractTypes::PickUp);
    Press();
    EXPECT_EQ(ear.icon, MobileInteractTypes::Drop);
}
