/*
 * Plays through puzzles that react to what lies in their triggers: a jar that fills under a
 * dripping spring and a plank that tips under weights. Objects start out of reach and are moved in
 * with Put, then time is played so that drops and weights can act. Started wakes a component by
 * hand, which lets the plank test load a record before that happens.
 */
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "interactables/SomeHands.h"
#include "interactables/collectables/Collectable.h"
#include "interactables/pickups/Pickupable.h"
#include "interactables/puzzles/TippingObjectController.h"
#include "interactables/puzzles/WaterJar.h"
#include "interactables/puzzles/Weights.h"
#include "progress/inventory/InventorySaveDataManager.h"

struct TestPerson : Component, IChangingWeightObject {
    float weighs = 10;
    Event<> changed;

    float weight() const override { return weighs; }
    Event<>& onWeightChanged() override { return changed; }
    void Jump(bool isUp)
    {
        // The weight changes before the event is raised, so a listener that asks for it during the
        // call gets the new one. In the air it is 0.
        weighs = isUp ? 0 : 10;
        changed();
    }
};
COMPONENT(TestPerson);

class PuzzlesTest : public World {
protected:
    template <class T>
    static T& Started(SceneObject& object)
    {
        T& component = *object.Get<T>();
        component.Start(component.ManualAwake());
        return component;
    }

    /// A thing that can be put somewhere.
    static SceneObject& MakeThing(const char* component)
    {
        // x = 50 is well away from the plank's detectors, which stand at 3 and -3.
        return Make(
            (std::string(
                 R"({"position": [50, 0, 0], "components": {"SphereCollider": {}, ")") +
             component + "\": {}}}")
                .c_str());
    }

    static void Put(SceneObject& thing, float x)
    {
        thing.transform().SetPosition({x, 0, 0});
        Frames(2);
    }
};

TEST_F(PuzzlesTest, AJarIsFilledDropByDropAndEmptiedIntoTheBag)
{
    Author({{"catalogue.json", R"({"labels": {"ItemId": ["items/"]}})"},
            {"items/Water.asset.json", R"({"type": "ItemId", "guid": "w"})"},
            {"items/Inspiration.asset.json", R"({"type": "ItemId", "guid": "i"})"}});
    ItemIdTransitionHelper::Initialize();
    Ref<SceneObject> jar = &Make(R"({"name": "Jar", "position": [9, 0, 0], "components": {
        "GuidComponent": {"guid": "jar"}, "SphereCollider": {}, "Pickupable": {}, "Collectable": {"itemId": "items/Water"},
        "WaterJar": {"capacity": 2, "pickupable": "Jar", "collectable": "Jar"}}})");
    auto& source = *Make(R"({"name": "Spring", "components": {"GuidComponent": {"guid": "spring"},
        "BoxCollider": {"isTrigger": true},
        "WaterSource": {"dripDellay": 2, "remainingCollectings": 2, "puddleShape": "Spring/Puddle"}},
        "children": [{"name": "Puddle"}]})")
                        .Get<WaterSource>();
    auto& water = Started<WaterJar>(*jar);
    std::vector<float> progress;
    water.OnProgressChanged().Add(&water, [&](float now, float) { progress.push_back(now); });
    // Time for two drips passes while the jar is away at x = 9, so it must report no progress.
    Play(4);
    EXPECT_TRUE(progress.empty());
    Put(*jar, 0);
    Play(6);
    // A drip every 2 seconds and a capacity of 2 give 1/2 and then 2/2 after about 4 seconds. The
    // rest of the 6 seconds must add no further report.
    EXPECT_EQ(progress, (std::vector<float>{0.5f, 1}));
    EXPECT_TRUE(source.isSatisfied());
    EXPECT_FALSE(source.object().Find("Puddle")->activeSelf());

    auto& hand = SceneObject::Create("Hand").Add<SomeHands>();
    // A full jar can no longer be carried, but it can be collected.
    EXPECT_FALSE(jar->Get<Pickupable>()->CanInteract(hand));
    ASSERT_TRUE(jar->Get<Collectable>()->CanInteract(hand));
    jar->Get<Collectable>()->OnInteract(hand);
    Frames(2);
    EXPECT_EQ(InventorySaveDataManager::Count(ItemIdTransitionHelper::GetItemId("Water")), 1);
    EXPECT_FALSE(jar); // nothing is left for the save
}

TEST_F(PuzzlesTest, APlankTipsToTheHeavierSide)
{
    for (bool isMirrored : {false, true}) {
        SceneObject& plank =
            Make((std::string(R"({"name": "Plank", "components": {"GuidComponent": {"guid": "plank"},
                "TippingObjectController": {"tippingTime": 1, "tippingObject": "Plank/Board",
                    "tippedPosition": "Plank/Tipped", "lowerWeightDettector": "Plank/Low", "upperWeightDettector": "Plank/High"}},
            "children": [{"name": "Board", "rotation": [0, 0, )") +
                  (isMirrored ? "20" : "-20") + R"(]}, {"name": "Tipped", "rotation": [0, 0, )" +
                  (isMirrored ? "-20" : "20") + R"(]},
                {"name": "Low", "position": [3, 0, 0], "components": {"BoxCollider": {"isTrigger": true}, "WeightDettector": {}}},
                {"name": "High", "position": [-3, 0, 0], "components": {"BoxCollider": {"isTrigger": true}, "WeightDettector": {}}}]})")
                     .c_str());
        // The game was left while it tipped, and it goes on before the level has begun.
        JSONSaveData halfWay;
        halfWay.SetFloat("TippingT", 0.5f);
        plank.Get<TippingObjectController>()->Load(halfWay);
        Play(1);
        Started<TippingObjectController>(plank);
        Transform& board = plank.Find("Board")->transform();
        // The sign tells which way the board leans: turned by -20 degrees, up().x is about 0.34,
        // and turned by 20 about -0.34.
        float rest = board.up().x;
        auto isTipped = [&] {
            // 1.1 seconds outlast the tippingTime of 1, so the board must be at one of its ends,
            // which lean equally far. A negative product, such as -0.34 * 0.34, means the end
            // opposite to rest.
            Play(1.1f);
            EXPECT_NEAR(std::abs(board.up().x), std::abs(rest), 0.001f);
            return board.up().x * rest < 0;
        };
        // A positive rest puts the raised side at x = -3. In the mirrored pass the sides change,
        // so the detector named Low is on the raised side.
        float high = rest > 0 ? -3 : 3, low = -high; // at rest
        SceneObject &stone = MakeThing("WeightObject"), &person = MakeThing("TestPerson");
        EXPECT_FALSE(isTipped());
        Put(person, high);
        EXPECT_TRUE(isTipped());
        Put(stone, low); // in balance
        EXPECT_TRUE(isTipped());
        // With the person in the air only the stone weighs, and the plank goes back. When he lands
        // they balance again, yet it stays at rest: a balance keeps whichever position the plank
        // has.
        person.Get<TestPerson>()->Jump(true);
        EXPECT_FALSE(isTipped());
        person.Get<TestPerson>()->Jump(false);
        EXPECT_FALSE(isTipped());

        // After a load all comes at once, in any order, and a balance stays.
        for (SceneObject* last : {&stone, &person}) {
            SceneObject* first = last == &stone ? &person : &stone;
            Put(person, 50);
            Put(stone, 50);
            // Set directly and not with Put, whose frames would let one weight act alone before
            // the other arrives.
            first->transform().SetPosition({first == &stone ? low : high, 0, 0});
            last->transform().SetPosition({last == &stone ? low : high, 0, 0});
            EXPECT_FALSE(isTipped());
        }
        // Switched off where it lies, the stone must stop weighing although it has not moved out
        // of the detector.
        stone.SetActive(false); // taken away
        Frames(2);
        EXPECT_TRUE(isTipped());
        // The next pass uses the same names and guid, and the plank's parts are found by paths
        // that begin with its name.
        for (SceneObject* each : {&plank, &stone, &person})
            DestroyNow(each);
    }
}
