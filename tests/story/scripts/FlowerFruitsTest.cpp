/*
 * Checks when a group of flowers counts as finished and how drumming shakes the tree. TestFlower
 * is a flower whose ripeness is set by hand and whose shakes are counted. Ripen asks through a
 * message and reads the answer from that same message. The orchard holds two checkers, one for A
 * to D and one for Other alone, so a checker also has to cope with flowers outside its group.
 */
#include "core/messages/FlowerMessages.h"
#include "core/save/Guid.h"
#include "engine/object/Describe.h"
#include "interactables/scenery/SceneryWorld.h"
#include "tunes/ImpactTuneEffect.h"

struct TestFlower : Component, IPollinatedFlower {
    std::string identifier() const override { return GuidOf(object()); }
    bool isComplete() const override { return isRipe; }
    void OnTreeShakeComplete() override { ++shakes; }

    bool isRipe = false;
    int shakes = 0;
};
COMPONENT(TestFlower);

class FlowerFruitsTest : public SceneryWorld {
protected:
    TestFlower& Flower(const char* name) const { return *thing->Find(name)->Get<TestFlower>(); }
    bool Ripen(const char* name)
    {
        Flower(name).isRipe = true;
        // The answer is read as soon as Dispatch returns, so it must be written into this very
        // object during the call.
        NFlowerFruitCompleted question{.beePollinatingZone = &Flower(name)};
        Messenger::Dispatch(question);
        return question.isCollectionComplete;
    }
};

static const char* const orchard = R"({"name": "Tree",
    "components": {"GuidComponent": {"guid": "tree"}, "Animator": {}, "ImpactTuneEffect": {"playTime": 2, "bpm": 60},
        "DrumShakingObject": {"anim": "Tree", "drumEffect": "Tree"},
        "FlowerFruitsCompleteChecker": {"beePollinatingZone": ["A", "B", "C", "D"], "treeShake": "Tree"}},
    "children": [
        {"name": "A", "components": {"GuidComponent": {"guid": "a"}, "TestFlower": {}}},
        {"name": "B", "components": {"GuidComponent": {"guid": "b"}, "TestFlower": {}}},
        {"name": "C", "components": {"GuidComponent": {"guid": "c"}, "TestFlower": {}}},
        {"name": "D", "components": {"GuidComponent": {"guid": "d"}, "TestFlower": {}}},
        {"name": "Other", "components": {"GuidComponent": {"guid": "other"}, "TestFlower": {},
            "FlowerFruitsCompleteChecker": {"beePollinatingZone": ["Other"]}}}]})";

TEST_F(FlowerFruitsTest, TheLastFlowerOfAGroupCompletesIt)
{
    Begin(orchard);
    EXPECT_TRUE(Ripen("Other")) << "whichever group is asked last";
    EXPECT_FALSE(Ripen("A"));
    // This names no flower, so it must not bring the group any nearer to its end.
    Messenger::Dispatch(NFlowerFruitDestroyed{});
    Messenger::Dispatch(NFlowerFruitDestroyed{.beePollinatingZone = &Flower("B")});
    EXPECT_FALSE(Ripen("A"));
    // B was reported destroyed and C is switched off, so neither is waited for: A and D being ripe
    // finishes the group of four.
    thing->Find("C")->SetActive(false);
    EXPECT_TRUE(Ripen("D"));
    Flower("D").isRipe = false;
    EXPECT_TRUE(Ripen("A")) << "for good";
}

TEST_F(FlowerFruitsTest, TheTreeCanBeShakenAgainAlsoInASavedGame)
{
    Begin(orchard);
    TuneImpactEmitter& drummer = SceneObject::Create("Drummer").Add<TuneImpactEmitter>();
    auto shake = [&] {
        for (int beat = 0; beat < 2; ++beat)
            thing->Get<ITuneImpactEffect>()->TriggerTuneImpact(Tune::Scare, 0, drummer);
    };
    for (int round = 0; round < 2; ++round) {
        shake();
        // The flowers rebuilt by GoOn count from zero, so the second round expects 1 and 2 again.
        EXPECT_EQ(Flower("A").shakes, 1);
        shake();
        EXPECT_EQ(Flower("D").shakes, 2);
        GoOn(orchard);
    }
}
