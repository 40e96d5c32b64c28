/*
 * Checks what happens between asking a spot for an interaction and its effect. MakeSpot builds a
 * lever whose effect is the TestBang on the same object, and OnInteract gets the hero's own
 * interactor, so he has to walk over the baked floor before the count goes up. Whether he is held
 * is read from the mover's target overrider.
 */
#include "player/HeroWorld.h"

#include "engine/Authored.h"
#include "engine/object/Describe.h"
#include "interactables/spots/InteractSpots.h"
#include "player/interaction/OrvanelInteractor3D.h"

struct TestBang : Component, IResettableTriggerEffect {
    // A count and not a mere yes, so that a second pull by the same use shows.
    int triggers = 0;
    bool isAtEnd = false;

    void Trigger() override { ++triggers; }
    void ResetToState(bool complete) override { isAtEnd = complete; }
};
COMPONENT(TestBang);

/// Levers and knockers that the hero walks to.
class SpotsTest : public HeroWorld {
protected:
    void Begin(Vector3 place)
    {
        HeroWorld::Begin(place);
        hands = hero->interactor();
    }

    static SceneObject& MakeSpot(const std::string& kind, const char* place = "[3, 0, 0]")
    {
        // Here is turned by 90 degrees about y, so whoever stands as it does looks along +x.
        return Make(("{\"name\": \"Lever\", \"components\": {\"TestBang\": {}, \"" + kind +
                     R"(": {"effects": ["Lever"], "standingPosition": "Lever/Here"}}, "children": [
                         {"name": "Here", "rotation": [0, 90, 0], "position": )" +
                     place + "}]}")
                        .c_str());
    }

    OrvanelInteractor3D* hands = nullptr;
};

TEST_F(SpotsTest, HeWalksThereDoesItOnceAndIsFree)
{
    AddFloor({0, 0, 0}, 30, 30).Bake();
    Begin({0, 0, 0});
    SceneObject& lever = MakeSpot("InteractSpot");
    auto& bang = *lever.Get<TestBang>();
    for (int use = 1; use <= 2; ++use) {
        lever.Get<InteractSpot>()->OnInteract(*hands);
        // The effect comes in a later frame, even at the second use, when he already stands there.
        EXPECT_EQ(bang.triggers, use - 1);
        // The 200 frames bound the walk, so a lever that is never pulled fails the test and does
        // not hang it.
        for (int i = 0; i < 200 && bang.triggers < use; ++i)
            Frames();
        Play(0.5f);
        EXPECT_EQ(bang.triggers, use);
        EXPECT_LT(glm::distance(mover->position(), {3, 0, 0}), 0.05f);
        EXPECT_GT(mover->forward().x, 0.9f);
        // He is still held 0.5 s after the effect and free 0.7 s later, so the hold must end
        // between 0.5 and 1.2 s.
        EXPECT_TRUE(mover->hasTargetOverrider());
        Play(0.7f);
        EXPECT_FALSE(mover->hasTargetOverrider());
    }
    lever.Get<InteractSpot>()->OnInteract(*hands);
    Frames(3);
    lever.SetActive(false); // it goes while he is held
    EXPECT_FALSE(mover->hasTargetOverrider());
}

TEST_F(SpotsTest, NobodyIsHeldOnAWayThatEnds)
{
    AddFloor({0, 0, 0}, 4, 4).Bake();
    AddFloor({10, 0, 0}, 4, 4).Bake();
    Begin({0, 0, 0});
    // The first place has floor under it but none that leads there; the second has no floor at
    // all.
    for (const char* place : {"[10, 0, 0]", "[40, 0, 0]"}) {
        SceneObject& lever = MakeSpot("InteractSpot", place);
        lever.Get<InteractSpot>()->OnInteract(*hands);
        // The walk is begun in either case, and within 3 s it must be given up without a pull.
        EXPECT_TRUE(mover->hasTargetOverrider());
        Play(3);
        EXPECT_FALSE(mover->hasTargetOverrider());
        EXPECT_EQ(lever.Get<TestBang>()->triggers, 0);
        EXPECT_FALSE(MakeSpot("SavingInteractSpot", place).Get<SavingInteractSpot>()->CanInteract(*hands));
    }
}

TEST_F(SpotsTest, ASavedLeverIsPulledOnceInAGame)
{
    AddFloor({0, 0, 0}, 30, 30).Bake();
    Begin({0, 0, 0});
    SceneObject& lever = MakeSpot("SavingInteractSpot");
    auto& spot = *lever.Get<SavingInteractSpot>();
    ASSERT_TRUE(spot.CanInteract(*hands));
    spot.OnInteract(*hands);
    spot.Trigger(); // something else is faster
    // He is on his way when the spot is triggered directly; his walk must end and free him without
    // a second pull.
    Play(3);
    EXPECT_EQ(lever.Get<TestBang>()->triggers, 1);
    EXPECT_FALSE(mover->hasTargetOverrider());
    EXPECT_TRUE(spot.isSatisfied());
    EXPECT_FALSE(spot.CanInteract(*hands));

    JSONSaveData record;
    spot.Save(record);
    // This lever was never pulled, so only the record can put it at its end.
    SceneObject& loaded = MakeSpot("SavingInteractSpot");
    loaded.Get<SavingInteractSpot>()->Load(record);
    EXPECT_TRUE(loaded.Get<TestBang>()->isAtEnd);
    EXPECT_FALSE(loaded.Get<SavingInteractSpot>()->CanInteract(*hands));
}

TEST_F(SpotsTest, ACharacterFollowsUntilItIsAskedAgain)
{
    AddFloor({0, 0, 0}, 30, 30).Bake();
    Begin({0, 0, 0});
    SceneObject& goat = Make(R"({"name": "Goat", "position": [8, 0, 0], "components": {
        "NavigationAgent": {}, "CharacterMoverNavmesh": {"walkMoveSpeed": 4}, "InteractToggleFollow": {"mover": "Goat"}}})");
    Frames(3);
    goat.Get<InteractToggleFollow>()->OnInteract(*hands);
    Play(4);
    // From 8 m away at 4 m/s the goat has about 6.5 m to go, some 1.6 s, so 4 s are plenty.
    EXPECT_NEAR(glm::distance(goat.transform().position(), mover->position()), 1.5f, 0.3f);
    goat.Get<InteractToggleFollow>()->OnInteract(*hands);
    Vector3 place = goat.transform().position();
    hero->Teleport({-8, 0, 0});
    // A goat that still followed could come about 4 m nearer in this second.
    Play(1);
    EXPECT_LT(glm::distance(goat.transform().position(), place), 0.1f);
}
