/*
 * Sends a hero with an item bag into triggers, hands items to doors, nests and bowls, and compares
 * the bag, the effects and the saved state. Each test authors its objects from JSON, while the
 * fixture moves the hero and counts the shared item. A load is imitated by building a second
 * object from the same JSON and giving it the first one's record. What is remembered outside the
 * objects carries over from one to the next within a test.
 */
#include "ai/agents/Agent.h"
#include "core/messages/CharacterMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Collider.h"
#include "interactables/SomeHands.h"
#include "interactables/collectables/Collectable.h"
#include "interactables/collectables/FruitCounter.h"
#include "interactables/collectables/InspirationPickup.h"
#include "interactables/collectables/ItemTriggers.h"
#include "interactables/pickups/PickupHomes.h"
#include "interactables/pickups/Pickupable.h"
#include "progress/inventory/InventorySaveDataManager.h"

using Inventory = InventorySaveDataManager;

// Tells an effect that was played from one that was put straight into its end state: Trigger only
// counts, ResetToState only sets the flag.
struct TestEffect : Component, IResettableTriggerEffect {
    int triggers = 0;
    bool isAtEnd = false;

    void Trigger() override { ++triggers; }
    void ResetToState(bool complete) override { isAtEnd = complete; }
};
COMPONENT(TestEffect);

/// Somebody with a bag, and things that fill it and empty it.
class CollectablesTest : public World {
protected:
    CollectablesTest()
    {
        Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
                {"items/Pear.asset.json", R"({"type": "ItemId", "guid": "p"})"},
                {"items/Inspiration.asset.json", R"({"type": "ItemId", "guid": "i"})"},
                {"Notes.template.json",
                 R"({"name": "Notes", "components": {"Agent": {"type": "Inspiration"}}})"}});
        ItemIdTransitionHelper::Initialize();
        pear = ItemIdTransitionHelper::GetItemId("Pear");
        hero = &Make(
            R"({"name": "Hero", "position": [9, 0, 0], "layer": "Player", "components": {"SphereCollider": {}}})");
        user = &hero->Add<SomeHands>();
    }

    void Come(bool here) const
    {
        // x = 9 is clear of the triggers at the origin. The frames let physics notice the move, so
        // a new entry takes Come(false) and then Come(true).
        hero->transform().SetPosition({here ? 0.f : 9.f, 0, 0});
        Frames(2);
    }

    int Pears() const { return Inventory::Count(pear); }

    static SaveData& Saved(ISaveable& saveable)
    {
        // One record serves all calls, so a reference returned earlier shows the newest contents.
        // Use it before calling again.
        static JSONSaveData record;
        record = JSONSaveData();
        saveable.Save(record);
        return record;
    }

    Ref<ItemId> pear;
    SceneObject* hero = nullptr;
    SomeHands* user = nullptr;
};

TEST_F(CollectablesTest, WhatIsCollectedIsGoneForGood)
{
    const char* authored = R"({"name": "Pears", "components": {
        "SpawningCollectable": {"itemId": "items/Pear", "count": 3}}})";
    auto& pears = *Make(authored).Get<SpawningCollectable>();
    ASSERT_TRUE(pears.CanInteract(*user));
    struct Quest : Object {
        // Saving inside the message shows whether the pears already count as collected when the
        // bag announces them.
        void OnItem() { isSaved = Saved(*pears).GetBool("Collected"); }
        SpawningCollectable* pears;
        bool isSaved = false;
    } quest;
    quest.pears = &pears;
    Messenger::AddListener<NInventoryItemUpdate, &Quest::OnItem>(&quest);
    pears.OnInteract(*user);
    EXPECT_TRUE(quest.isSaved); // else they would stand there again beside those in the bag
    EXPECT_EQ(Pears(), 3);
    EXPECT_FALSE(pears.CanInteract(*user));
    EXPECT_FALSE(pears.object().activeSelf());
    auto& loaded = *Make(authored).Get<SpawningCollectable>();
    loaded.Load(Saved(pears));
    EXPECT_FALSE(loaded.object().activeSelf());
    auto& later = *Make(authored).Get<SpawningCollectable>();
    later.object().SetActive(false); // the story shows it later
    // Nothing was collected here, so loading must leave the object hidden as it was and not switch
    // it on.
    later.Load(Saved(later));
    EXPECT_FALSE(later.object().activeSelf());
    loaded.object().SetActive(true); // the chest that they were in is open again
    // A collected object that something else shows again has to hide itself on start as well as on
    // load.
    loaded.Start(loaded.ManualStart());
    EXPECT_FALSE(loaded.object().activeSelf());
}

TEST_F(CollectablesTest, ADoorTakesOneKey)
{
    auto& door = *Make(R"({"name": "Door", "components": {
        "BoxCollider": {"isTrigger": true}, "KeyCollectableDoor": {"itemFilter": "items/Pear"}}})")
                      .Get<KeyCollectableDoor>();
    Come(true);
    // Without a pear in the bag the visit changes nothing; for this door, satisfied means closed.
    EXPECT_TRUE(door.isSatisfied()); // closed
    Inventory::AddItem(pear, 2);
    Come(false);
    Come(true);
    EXPECT_FALSE(door.isSatisfied());
    // The next visit finds the door open and must not take the other pear: 2 - 1 leaves 1.
    Come(false);
    Come(true);
    EXPECT_EQ(Pears(), 1);
}

TEST_F(CollectablesTest, SomebodyWantsTwoPears)
{
    const char* authored = R"({"name": "Loma", "components": {
        "BoxCollider": {"isTrigger": true}, "TestEffect": {},
        "UseInventoryItemTrigger": {"itemFilter": "items/Pear", "requiredItemCount": 2, "successEffects": ["Loma"]}}})";
    auto& loma = *Make(authored).Get<UseInventoryItemTrigger>();
    Inventory::AddItem(pear, 1);
    Come(true);
    EXPECT_FALSE(loma.isSatisfied());
    // Now the bag holds 3. The first visit of the loop takes 2, and the second must neither take
    // the last one nor trigger again.
    Inventory::AddItem(pear, 2);
    for (int i = 0; i < 2; ++i) {
        Come(false);
        Come(true);
    }
    EXPECT_TRUE(loma.isSatisfied());
    EXPECT_EQ(Pears(), 1);
    EXPECT_EQ(loma.Get<TestEffect>()->triggers, 1);
    auto& loaded = *Make(authored).Get<UseInventoryItemTrigger>();
    loaded.Load(Saved(loma));
    // Loading puts the effect at its end through ResetToState, the only call that sets isAtEnd.
    EXPECT_TRUE(loaded.Get<TestEffect>()->isAtEnd);
}

TEST_F(CollectablesTest, WhatWasUsedUpDoesNotComeHomeAgain)
{
    const char* home = R"({"name": "Tree", "components": {
        "GuidComponent": {"guid": "tree"}, "NonSpawningPickupSpot": {"pickup": "Tree/Branch"}},
        "children": [{"name": "Branch", "components": {"NonSpawningPickupable": {}}}]})";
    auto grow = [&]() -> SceneObject& {
        SceneObject& tree = Make(home);
        // Start is run by hand, and the frame after it lets an unwanted branch disappear before
        // Find looks for it.
        tree.Get<NonSpawningPickupSpot>()->Start(tree.Get<NonSpawningPickupSpot>()->ManualStart());
        Frames();
        return tree;
    };
    auto& branch = *grow().Find("Branch")->Get<NonSpawningPickupable>();
    EXPECT_FALSE(grow().Find("Branch")); // the first is still about
    auto& nest = *Make(R"({"name": "Nest", "components": {"GuidComponent": {"guid": "nest"}, "TestEffect": {},
        "DropPickupTrigger": {"successEffects": ["Nest"]}}})")
                      .Get<DropPickupTrigger>();
    ASSERT_TRUE(nest.IsAcceptingItem(&branch));
    nest.ReceiveItem(branch);
    EXPECT_TRUE(nest.isSatisfied());
    EXPECT_FALSE(nest.IsAcceptingItem(&branch));
    EXPECT_EQ(nest.Get<TestEffect>()->triggers, 1);
    // The branch object is gone now, so its absence from the next tree has to come from the memory
    // that it was used.
    DestroyNow(&branch.object());
    EXPECT_FALSE(grow().Find("Branch"));
}

TEST_F(CollectablesTest, EnoughFruitInspiresOnceInAGame)
{
    const char* authored = R"({"name": "Bowl", "components": {"GuidComponent": {"guid": "bowl"},
        "FruitCounter": {"numberOfFruitSpots": 2, "spawnInspirationTemplate": "asset:Notes"}}})";
    auto feed = [&](FruitCounter& bowl, int count) {
        for (int i = 0; i < count; ++i) {
            auto& fruit = SceneObject::Create("Fruit").Add<FruitPickup>();
            ASSERT_TRUE(bowl.IsAcceptingItem(&fruit));
            bowl.ReceiveItem(fruit);
            Frames();
        }
    };
    auto agents = [] { return Scenes::GetAll<Agent>().size(); };
    auto& bowl = *Make(authored).Get<FruitCounter>();
    feed(bowl, 1);
    EXPECT_EQ(agents(), 0u);
    // That makes 3 fruits for 2 spots. The surplus one is still accepted but brings no second
    // agent.
    feed(bowl, 2);
    EXPECT_EQ(agents(), 1u);

    // The game is left before the notes have reached the hero, then after it.
    for (size_t expected : {1u, 0u}) {
        // In the first pass the notes are not yet complete, so the loaded bowl must leave exactly
        // one agent. The pass ends by completing it, and the second finds none.
        SaveData& record = Saved(*Scenes::Get<FruitCounter>());
        DestroyNow(&Scenes::Get<FruitCounter>()->object());
        auto& again = *Make(authored).Get<FruitCounter>();
        again.Load(record);
        EXPECT_TRUE(again.isSatisfied());
        again.Start(again.ManualStart());
        EXPECT_EQ(agents(), expected);
        if (Agent* notes = Agent::TryGetAgent("inspirationbowl"))
            notes->Complete();
    }
    // This bowl is given no record, so only the completion kept outside it can hold back new
    // notes.
    DestroyNow(&Scenes::Get<FruitCounter>()->object());
    feed(*Make(authored).Get<FruitCounter>(), 2);
    EXPECT_EQ(agents(), 0u);
}

TEST_F(CollectablesTest, NotesAreHisWhenTheLastHasArrived)
{
    struct Ear : Object {
        void OnNote() { ++notes; }
        int notes = 0;
    } ear;
    Messenger::AddListener<NInspirationNotePickedUp, &Ear::OnNote>(&ear);
    const char* authored = R"({"name": "Notes", "components": {"Agent": {"id": "n"}, "InspirationPickup": {
        "inspirationItem": "items/Inspiration", "inspirationCount": 2, "agent": "Notes"}}})";
    auto dance = [](SceneObject& notes) {
        Messenger::Dispatch(NAnimationEvent{.eventName = "DANCE_COMPLETE", .source = &notes.transform()},
                            &notes);
    };
    Ref<SceneObject> notes = &Make(authored);
    Frames(2);
    dance(*notes);
    // Addressed to the hero, this message must not release a second note, so one is counted below.
    Messenger::Dispatch(NAnimationEvent{.eventName = "DANCE_COMPLETE", .source = &notes->transform()}, hero);
    Play(1);
    EXPECT_EQ(ear.notes, 1);
    // The bag gets nothing for the first note alone; both are added once the second has arrived.
    EXPECT_EQ(Inventory::Count(ItemIdTransitionHelper::Inspiration()), 0);
    dance(*notes);
    Play(1);
    EXPECT_EQ(ear.notes, 2);
    EXPECT_EQ(Inventory::Count(ItemIdTransitionHelper::Inspiration()), 2);
    EXPECT_TRUE(AgentSaveManager::IsAgentComplete("n"));
    EXPECT_FALSE(notes);

    SceneObject& lost = Make(authored);
    Frames(2);
    dance(lost);
    // The note is still on its way when its object is destroyed, and it must not be counted later.
    Frames(2);
    DestroyNow(&lost); // the level ends
    Play(1);
    EXPECT_EQ(ear.notes, 2);
}
