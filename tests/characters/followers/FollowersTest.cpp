#include "player/HeroWorld.h"

#include "characters/followers/FennicksGroupController.h"
#include "engine/object/Describe.h"
#include "scripting/CompleteState.h"
#include "scripting/Scripted.h"

/// Something that a zone follows.
struct Bait : Component, CompleteState {
    void Set(bool isOut)
    {
        _isComplete = isOut;
        OnCompleteChanged()();
    }
};
COMPONENT(Bait);

/// Holds the hero up in the air.
struct Swing : Object, IPositionOverrider {
    Vector3 GetNewPosition(Vector3 position, Vector2, float, float&, Vector3&) override
    {
        return {position.x, 1.5f, position.z};
    }
};

class FollowersTest : public HeroWorld {
protected:
    FollowersTest()
    {
        AddFloor({0, 0, 0}, 40, 40).Bake();
        HeroWorld::Begin({-12, 0, 0});
        scene = &Make(R"({"name": "Meadow", "children": [
            {"name": "Group", "components": {"GuidComponent": {"guid": "group"}, "SphereCollider": {"radius": 4, "isTrigger": true},
                "FennicksGroupController": {"groupTargetRadius": 2, "playerSpeedModifier": {"speedModifier": 0.5}}}},
            {"name": "One", "position": [1, 0, 1], "template": "templates/creatures/Fennick"},
            {"name": "Two", "position": [-1, 0, 1], "template": "templates/creatures/Fennick"},
            {"name": "Three", "position": [0, 0, -1], "template": "templates/creatures/Fennick"},
            {"name": "Bait", "position": [0, 0, 12], "components": {"Bait": {}, "SphereCollider": {"radius": 7, "isTrigger": true},
                "FennicksCompleteStateDistractionZone": {"stateProvider": "Bait:Bait", "fennicksFollow": true}}}]})");
        Frames(3);
        BeginLevel(*scene);
        Frames(3);
        group = scene->Find("Group")->Get<FennicksGroupController>();
    }

    Vector3 PlaceOf(const char* name) const { return scene->Find(name)->transform().position(); }
    float FarthestFrom(Vector3 place) const
    {
        float farthest = 0;
        for (const char* each : {"One", "Two", "Three"})
            farthest = std::max(farthest, glm::distance(PlaceOf(each), place));
        return farthest;
    }
    bool isHeldUp() const
    {
        bool maySprint = hero->interactionBlocker()->IsAllowed(PlayerInteraction::Sprint);
        EXPECT_EQ(mover->currentMoveSpeed() < 3, !maySprint);
        return !maySprint;
    }

    SceneObject* scene = nullptr;
    FennicksGroupController* group = nullptr;
};

TEST_F(FollowersTest, TheyFollowWhoCameAndHoldHimUpUntilSomethingDrawsThemOff)
{
    Play(2); // each takes its place
    Vector3 before = PlaceOf("One");
    Play(1);
    EXPECT_LT(glm::distance(PlaceOf("One"), before), 0.01f); // they wait
    EXPECT_FALSE(isHeldUp());

    hero->Teleport({2, 0, 0});
    Play(0.5f);
    hero->Teleport({8, 0, 8});
    Play(3);
    EXPECT_TRUE(isHeldUp());
    EXPECT_LT(glm::distance(PlaceOf("Group"), mover->position()), 0.01f);
    EXPECT_LT(FarthestFrom(mover->position()), 3.2f);
    Vector3 slot = PlaceOf("One");
    Play(0.5f);
    EXPECT_GT(glm::distance(PlaceOf("One"), slot), 0.3f); // around him

    hero->Teleport({4, 0, 12});
    Frames(3);
    scene->Find("Bait")->Get<Bait>()->Set(true);
    Play(2);
    EXPECT_FALSE(isHeldUp());
    EXPECT_LT(glm::distance(PlaceOf("Group"), PlaceOf("Bait")), 0.1f);
    scene->Find("Bait")->Get<Bait>()->Set(false);
    Play(2);
    EXPECT_TRUE(isHeldUp());

    // Also when what drew them off has gone.
    scene->Find("Bait")->Get<Bait>()->Set(true);
    Play(1);
    DestroyNow(scene->Find("Bait"));
    Play(2);
    EXPECT_TRUE(isHeldUp());

    group->Complete({0, 0, -8});
    Play(8);
    EXPECT_FALSE(isHeldUp());
    EXPECT_LT(FarthestFrom({0, 0, -8}), 2.2f);
    EXPECT_TRUE(SavedState(*scene)["group"]["FennicksGroupController"]["complete"].AsBool());
}

TEST_F(FollowersTest, NobodyIsHeldUpByAGroupThatWasSwitchedOff)
{
    hero->Teleport({2, 0, 0});
    for (bool isThere : {true, false, true}) {
        group->object().SetActive(isThere);
        Play(1);
        EXPECT_EQ(isHeldUp(), isThere);
    }
}

TEST_F(FollowersTest, TheyStayOnTheGroundWhileHeIsInTheAir)
{
    hero->Teleport({2, 0, 0});
    Play(2);
    Swing swing;
    mover->SetPositionOverrider(&swing);
    Play(0.5f);
    for (const char* each : {"One", "Two", "Three"})
        EXPECT_LT(PlaceOf(each).y, 0.1f);
}

TEST_F(FollowersTest, TheyGoThroughAPassageWithHim)
{
    hero->Teleport({2, 0, 0});
    Play(1);
    hero->Teleport({-12, 0, -12});
    SceneObject &enter = SceneObject::Create("In"), &exit = SceneObject::Create("Out");
    enter.transform().SetPosition({4, 0, 0});
    exit.transform().SetPosition({-12, 0, -9});
    group->Transfer(&enter, &exit, &exit);
    Play(4);
    EXPECT_LT(FarthestFrom(mover->position()), 3.2f);
}
