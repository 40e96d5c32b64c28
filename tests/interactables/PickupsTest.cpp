/*
 * Lets a hero take up, carry, put down and use rocks, signs, keys and kettles, and checks what may
 * be taken and what survives a save. The fixture lays a floor, begins the game and keeps the
 * hero's interactor in hands. Some tests go through the button with Press, others call the
 * interaction methods directly. Saving is tested in two ways: by passing a record to a newly made
 * object, or by LeaveAndGoOn, which goes through a whole save and level load.
 */
#include "player/HeroWorld.h"

#include "core/messages/ParkMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "interactables/pickups/KeyDoor.h"
#include "interactables/pickups/PickupHomes.h"
#include "interactables/pickups/PickupPile.h"
#include "interactables/pickups/RockPickupable.h"
#include "interactables/pickups/SignPickup.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "tunes/TuneEffect.h"

/// Rocks, signs, keys, and heaps of them, with a hero to carry them.
class PickupsTest : public HeroWorld {
protected:
    PickupsTest()
        : HeroWorld({{"catalogue.json", R"({
                          "folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                          "labels": {"Spawnables": ["templates/spawnables/"]},
                          "layers": ["Default", "Player", "Ground", "Platform", "Water"]})"},
                     {"ground/Sand.asset.json", R"({"type": "PhysicsMaterial"})"},
                     {"ground/Grass.asset.json", R"({"type": "PhysicsMaterial"})"},
                     {"ground/Mud.asset.json", R"({"type": "PhysicsMaterial"})"},
                     {"Key.template.json", R"({"name": "Key", "components": {"KeyPickup": {}}})"},
                     {"templates/spawnables/Stone.template.json", R"({"name": "Stone", "components": {
                          "GuidComponent": {}, "SphereCollider": {"radius": 0.1, "isTrigger": true},
                          "RockPickupable": {"spawnableID": "Stone", "waterLayer": ["Water"],
                              "sandMaterial": "ground/Sand", "grassMaterial": "ground/Grass",
                              "waterMuddyMaterial": "ground/Mud"}}})"}})
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
        hands = hero->interactor();
    }

    // Holds the button for the given time, then runs 0.8 seconds more so that taking up or putting
    // down can finish before the test looks. Press(0.5f) thus lasts 1.3 seconds in all.
    void Press(float seconds = 0.1f)
    {
        InputFeed::Set("<Gamepad>/buttonWest", {1, 0});
        Play(seconds);
        InputFeed::Set("<Gamepad>/buttonWest", {0, 0});
        Play(0.8f);
    }

    void LeaveAndGoOn()
    {
        ASSERT_TRUE(SaveManager::Save());
        SaveManager::LoadLevelFromSlot(0);
        Frames(5);
        // Gives up after 500 frames, so a level that does not become ready cannot hang the test.
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        // The player belongs to the newly loaded level, so hands is fetched again. Other pointers
        // and references taken before the call have to be looked up anew by the test.
        hands = Scenes::Get<PlayerCharacter>()->interactor();
    }

    template <class T>
    static void Start(T& component)
    {
        // Awake has to come before start. The qualified name reaches the base class's Start even
        // where T has a Start of its own that hides it.
        component.Component::Start(component.ManualAwake());
        component.Component::Start(component.ManualStart());
        Frames(2);
    }

    template <class T>
    static size_t Count()
    {
        return Scenes::GetAll<T>(true).size();
    }

    OrvanelInteractor3D* hands = nullptr;
};

TEST_F(PickupsTest, ARockKnowsWhatItFallsOn)
{
    struct Case {
        // Pieces of collider JSON, the topmost layer first.
        std::vector<const char*> layersOfGround;
        GroundType expected;
    };
    // Sand wins over grass in either order, so the type does not simply follow the topmost layer.
    // Without a layer the floor is about 2 below the stone, and the ground counts as generic.
    const Case cases[] = {
        {{}, GroundType::Generic},
        {{R"("material": "ground/Grass")"}, GroundType::Grass},
        {{R"("material": "ground/Grass")", R"("material": "ground/Sand")"}, GroundType::Sand},
        {{R"("material": "ground/Sand")", R"("material": "ground/Grass")"}, GroundType::Sand},
    };
    for (const Case& each : cases) {
        std::vector<SceneObject*> ground;
        // Each layer lowers this by 0.02 before using it: the first lies at 2.03, the second at
        // 2.01. Being 0.01 thick they do not touch, and both are within the 0.1 radius of the
        // stone at 2.05.
        float top = 2.05f;
        for (const char* material : each.layersOfGround)
            ground.push_back(
                &Make(("{\"position\": [5, " + std::to_string(top -= 0.02f) +
                       ", 0], \"components\": {\"BoxCollider\": {\"size\": [1, 0.01, 1], " + material + "}}}")
                          .c_str()));
        auto& rock =
            dynamic_cast<RockPickupable&>(*SpawnManager::Spawn("Stone", {5, 2.05f, 0}, Math::identity));
        rock.OnDrop(Math::forward);
        EXPECT_EQ(rock.groundType(), each.expected);
        EXPECT_TRUE(rock.CanInteract(*hands));
        // The next case needs the same spot without these layers.
        for (SceneObject* layer : ground)
            DestroyNow(layer);
    }
}

TEST_F(PickupsTest, ARockStaysInTheWater)
{
    Make(R"({"position": [5, 0, 0], "layer": "Water", "components": {
        "BoxCollider": {"size": [2, 0.1, 2], "material": "ground/Mud"}}})");
    // The water is 0.1 thick around height 0, so its surface is at 0.05, just where the stone is
    // put.
    auto& rock = dynamic_cast<RockPickupable&>(*SpawnManager::Spawn("Stone", {5, 0.05f, 0}, Math::identity));
    EXPECT_TRUE(rock.CanInteract(*hands));
    // An empty record is enough: loading makes the stone find out what it lies on, and only after
    // that is it refused to the hands.
    rock.Load(Json::Object()); // it lay there when the game was saved
    EXPECT_EQ(rock.groundType(), GroundType::WaterMuddy);
    EXPECT_FALSE(rock.CanInteract(*hands));
}

TEST_F(PickupsTest, ItIsNoticedWhenARockLandsInTheWater)
{
    SceneObject& watcher = Make(R"({"name": "Frog", "components": {"RockInWaterNotifier": {}}})");
    auto& notices = *watcher.Get<INotifyingInteractionRequirement>();
    auto put = [&](Vector3 place) {
        auto& rock = dynamic_cast<RockPickupable&>(*SpawnManager::Spawn("Stone", place, Math::identity));
        rock.OnDrop(Math::forward);
        // No hero drops this rock, so the message about putting it down is sent by hand, with time
        // afterwards for the landing to be noticed.
        Messenger::Dispatch(NPlayerIsPuttingDown{.pickup = &rock});
        Play(1.2f);
        return notices.isSatisfied();
    };
    Make(
        R"({"position": [5, 0, 0], "layer": "Water", "components": {"BoxCollider": {"size": [2, 0.1, 2]}}})");
    // The water reaches from x = 4 to 6, so 9 is dry. The dry place comes first, so that no
    // earlier success can influence its answer.
    EXPECT_FALSE(put({9, 0, 0}));
    EXPECT_TRUE(put({5, 0.05f, 0}));
}

TEST_F(PickupsTest, NobodyTakesWhatSomebodyStandsOn)
{
    SceneObject& crate = Make(R"({"name": "Crate", "position": [0, 0, 4], "components": {
            "GuidComponent": {}, "BoxCollider": {"center": [0, 0.25, 0], "size": [2, 0.5, 2]},
            "NavigationSurface": {"area": "Platform"},
            "NavmeshPickupable": {"navMesh": "Crate", "moverDettector": "Crate/Top"}},
        "children": [{"name": "Top", "position": [0, 1, 0], "components": {
            "BoxCollider": {"size": [1, 0.8, 1], "isTrigger": true}, "NavMeshMoverDettector": {}}}]})");
    auto& item = *crate.Get<NavmeshPickupable>();
    EXPECT_TRUE(item.CanInteract(*hands));
    hero->Teleport({0, 0.5f, 4});
    Frames(3);
    // Makes sure that he stands on the crate, whose top is at 0.5, and not on the floor; otherwise
    // the refusal below would prove little.
    EXPECT_NEAR(mover->position().y, 0.5f, 0.05f);
    EXPECT_FALSE(item.CanInteract(*hands));
    hero->Teleport({0, 0, 0});
    Frames(3);
    ASSERT_TRUE(item.CanInteract(*hands));
    item.OnPickup(); // and its top goes with it
    // The search reaches 0.2 around the former top, so the floor 0.5 below cannot answer for it.
    EXPECT_FALSE(Navigation::Nearest({0, 0.5f, 4}, 0.2f));
}

TEST_F(PickupsTest, ASignIsPulledOutAndLiesElsewhere)
{
    SceneObject& home = Make(R"({"name": "Home", "position": [0, 0, 0.8], "components": {
            "GuidComponent": {"guid": "home"}, "ValleySignSpot": {"pickup": "Home/Sign"}},
        "children": [{"name": "Sign", "components": {
            "SphereCollider": {"radius": 0.1, "isTrigger": true},
            "ValleySignPickup": {"pickupTime": 1, "standingVisuals": "Home/Sign/Up", "layingVisuals": "Home/Sign/Flat"}},
            "children": [{"name": "Up"}, {"name": "Flat"}]}]})");
    Start(*home.Get<ValleySignSpot>());
    auto& sign = *home.Find("Sign")->Get<BaseSignPickup>();
    SceneObject &up = *sign.object().Find("Up"), &flat = *sign.object().Find("Flat");
    EXPECT_TRUE(up.activeSelf() && !flat.activeSelf());
    // Pulling the sign out takes 1 second. Half a second must leave it standing, while the 1.2
    // seconds of the next hold are enough.
    Press(0.5f);
    EXPECT_FALSE(hands->currentPickup());
    Press(1.2f);
    ASSERT_EQ(hands->currentPickup(), &sign);
    hero->Teleport({3, 0, 0});
    // Put down away from its spot, the sign shows its laying visuals, and from then on a press of
    // 0.1 seconds takes it up.
    Press();
    EXPECT_TRUE(!up.activeSelf() && flat.activeSelf());
    Press(); // at once now
    ASSERT_EQ(hands->currentPickup(), &sign);

    auto& anyPlace =
        Make(R"({"components": {"PickupPlacementPosEvent": {}}})").Add<PickupPlacementPosEvent>();
    sign.OnPlace(anyPlace);
    EXPECT_TRUE(sign.CanInteract(*hands)); // it can be taken again

    struct Ear : Object {
        void OnBurn(NBonfireBurnSign& message) { burnt = message.sign; }
        BaseSignPickup* burnt = nullptr;
    } ear;
    // The listener has to be there before Complete, which sends the message during the call.
    Messenger::AddListener<NBonfireBurnSign, &Ear::OnBurn>(&ear);
    sign.Complete();
    EXPECT_EQ(ear.burnt, &sign);
    EXPECT_TRUE(home.Get<ValleySignSpot>()->isBurnt());
}

TEST_F(PickupsTest, ADoorKeepsItsKeyAndNoOther)
{
    const char* authored = R"({"name": "Door", "components": {"GuidComponent": {"guid": "door"},
        "KeyDoor": {"itemFilter": "carryables/Kettle"}}})";
    auto& door = *Make(authored).Get<KeyDoor>();
    auto makeKey = [](const char* kind) {
        return Make((std::string(R"({"components": {"KeyPickup": {"id": ")") + kind + "\"}}}").c_str())
            .Get<KeyPickup>();
    };
    EXPECT_FALSE(door.IsAcceptingItem(makeKey("carryables/Lantern")));
    // A Ref turns empty when its object is destroyed, which is how the test sees that the door has
    // used up the key.
    Ref<KeyPickup> key = makeKey("carryables/Kettle");
    // The completion checked below is recorded under this id, not under the kind of key.
    key->Initialise("key", {0, 0, 0});
    ASSERT_TRUE(door.IsAcceptingItem(key));
    door.ReceiveItem(*key);
    Frames();
    EXPECT_TRUE(door.isSatisfied());
    EXPECT_FALSE(key);
    EXPECT_TRUE(NonSpawningPickupable::IsComplete("key"));
    EXPECT_FALSE(door.IsAcceptingItem(makeKey("carryables/Kettle"))); // it may be needed elsewhere

    JSONSaveData record;
    door.Save(record);
    auto& loaded = *Make(authored).Get<KeyDoor>();
    int changes = 0;
    // Attached before Load, so that it counts the single change that loading announces.
    loaded.onChanged().Add(&loaded, [&] { ++changes; });
    loaded.Load(record);
    EXPECT_TRUE(loaded.isSatisfied());
    EXPECT_EQ(changes, 1);
}

TEST_F(PickupsTest, OfAHeapsStonesOnlyTheLatestExist)
{
    const char* authored = R"({"name": "Heap", "position": [0, 0, 0.8], "components": {
        "GuidComponent": {"guid": "heap"}, "SphereCollider": {"radius": 0.1, "isTrigger": true},
        "PickupPile": {"pickupTemplate": "asset:templates/spawnables/Stone", "pickupLimit": 2}}})";
    Ref<SceneObject> heap = &Make(authored);
    Frames(3);
    std::vector<Ref<RockPickupable>> stones;
    for (int i = 0; i < 3; ++i) {
        hero->Teleport({0, 0, 0}, Math::identity);
        Frames(3);
        // Two presses within eight frames have to end with a stone in hand: the second must not
        // put down what the first is taking.
        for (float down : {1, 0, 1, 0}) { // in haste
            InputFeed::Set("<Gamepad>/buttonWest", {down, 0});
            Frames(2);
        }
        Play(0.8f);
        auto* stone = dynamic_cast<RockPickupable*>(hands->currentPickup());
        ASSERT_TRUE(stone);
        stones.push_back(stone);
        // The stones are laid at z = 0, 3 and 6, away from the heap and from each other, so that a
        // press at the heap does not find an old stone.
        hero->Teleport({4, 0, float(i) * 3}, Math::identity);
        Press();
        EXPECT_TRUE(stone->object().activeInHierarchy());
        if (i == 1) { // the game is left and goes on
            // The new heap can learn of the two stones only from the record. Without it the third
            // would not exceed the limit of 2, and the first would stay.
            JSONSaveData record;
            heap->Get<PickupPile>()->Save(record);
            DestroyNow(heap);
            heap = &Make(authored);
            heap->Get<PickupPile>()->Load(record);
        }
    }
    EXPECT_FALSE(stones[0]);
    EXPECT_TRUE(stones[1] && stones[2]);
}

TEST_F(PickupsTest, AHeapOfWhatIsNotSavedRunsOut)
{
    auto& heap = *Make(R"({"name": "Heap", "components": {
        "PickupPile": {"pickupTemplate": "asset:Key", "pickupLimit": 1}}})")
                      .Get<PickupPile>();
    ASSERT_TRUE(heap.CanInteract(*hands));
    heap.OnInteract(*hands);
    Play(0.8f);
    EXPECT_TRUE(dynamic_cast<KeyPickup*>(hands->currentPickup()));
    // With a limit of 1 the heap is now used up, where a heap of stones would go on and remove its
    // oldest.
    EXPECT_FALSE(heap.CanInteract(*hands));
}

TEST_F(PickupsTest, WhatMusicBringsIsSaved)
{
    auto& tree = Make(R"({"name": "Tree", "position": [3, 0, 0], "components": {"TuneEffect": {},
        "PickupPileMusicReactor": {"pickupTemplate": "asset:templates/spawnables/Stone", "trigger": "Tree", "spawnAnimation": "Tree"},
        "SimpleMoveObjectAnimation": {"startPosition": "Tree/Top", "endPosition": "Tree", "animationTime": 0.3}},
        "children": [{"name": "Top", "position": [0, 3, 0]}]})");
    Start(*tree.Get<PickupPileMusicReactor>());
    for (size_t i = 1; i <= 2; ++i) {
        tree.Get<TuneEffect>()->SetComplete(true, nullptr);
        EXPECT_EQ(Count<RockPickupable>(), i);
        // The animation takes 0.3 seconds, so after 0.4 the stone has landed before the next one
        // is called.
        Play(0.4f);
    }
    tree.Get<TuneEffect>()->SetComplete(true, nullptr);
    Frames(2); // the third is still in the air, and mustn't hang there
    LeaveAndGoOn();
    // Three stones existed before the save. The one in the air is left out of it, so two come
    // back.
    EXPECT_EQ(Count<RockPickupable>(), 2u);
}

TEST_F(PickupsTest, WhatIsFixedWhereItWasPlacedStaysAfterALoad)
{
    auto& hook = *Make(R"({"name": "Hook", "position": [0, 0, 0.8], "components": {
        "SphereCollider": {"isTrigger": true}, "PickupPlacementPosEvent": {"disableItemOnPlacement": true}}})")
                      .Get<PickupPlacementPosEvent>();
    hands->PickUpItem(dynamic_cast<IPickupable&>(*SpawnManager::Spawn("Kettle", {0, 0, 3}, Math::identity)));
    Play(0.8f);
    Press();
    EXPECT_FALSE(hands->currentPickup());
    EXPECT_EQ(hook.object().children().size(), 1u);
    // The first round checks the kettle as placed, the second after a save and a load. It is
    // looked up anew each time, because the load brings a new object.
    for (int round = 0; round < 2; ++round) {
        auto* kettle = Scenes::Get<Pickupable>();
        ASSERT_TRUE(kettle);
        EXPECT_FALSE(kettle->CanInteract(*hands));
        EXPECT_NEAR(kettle->transform().position().z, 0.8f, 0.01f);
        LeaveAndGoOn();
    }
}

TEST_F(PickupsTest, AHeapDoesNotTakeBackWhatIsFixedSomewhere)
{
    auto& heap = *Make(R"({"name": "Heap", "position": [6, 0, 6], "components": {
        "PickupPile": {"pickupTemplate": "asset:templates/spawnables/Kettle", "pickupLimit": 1}}})")
                      .Get<PickupPile>();
    auto& hook = *Make(R"({"name": "Hook", "position": [0, 0, 0.8], "components": {
        "SphereCollider": {"isTrigger": true}, "PickupPlacementPosEvent": {"disableItemOnPlacement": true}}})")
                      .Get<PickupPlacementPosEvent>();
    // Called directly because the heap stands at (6, 0, 6), while the hero stays in front of the
    // hook for the press that follows.
    heap.OnInteract(*hands);
    Play(0.8f);
    Press();
    ASSERT_EQ(hook.object().children().size(), 1u);
    heap.OnInteract(*hands);
    Play(0.8f);
    EXPECT_TRUE(hands->currentPickup());
    // The limit of 1 would call the first kettle back, but being fixed on the hook it stays there,
    // and the heap still gives a second.
    EXPECT_EQ(hook.object().children().size(), 1u);
}
