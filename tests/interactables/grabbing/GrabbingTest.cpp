/*
 * Puts the hero at a bench, a trunk and a cart and works them with the west button and the stick.
 * Add makes a thing, begins the level with its saved state and runs three frames, so that its
 * trigger can notice him. The bench is left by a second press, the trunk wants the button held for
 * a time, and the cart goes with the stick. Whether he is held is read from the position
 * overrider, which must be gone however the hold ends.
 */
#include "player/HeroWorld.h"

#include "engine/animation/Animator.h"
#include "interactables/grabbing/GrabMover.h"
#include "interactables/grabbing/PushSpot.h"
#include "player/interaction/OrvanelInteractor3D.h"
#include "scripting/Scripted.h"

/// The hero at things that he holds on to, by the game's own buttons.
class GrabbingTest : public HeroWorld {
protected:
    GrabbingTest()
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
    }

    SceneObject& Add(const char* authored, const Json& saved = {})
    {
        SceneObject& made = Make(authored);
        BeginLevel(made, saved);
        Frames(3);
        return made;
    }
    static void Hold(bool isDown)
    {
        // The button stays as it is put until the next call. The 0.1 s spent here counts towards a
        // timed push.
        InputFeed::Set("<Gamepad>/buttonWest", {float(isDown), 0});
        Play(0.1f);
    }
    static void Press()
    {
        Hold(true);
        Hold(false);
    }
    bool isAt(Vector3 place) const { return glm::distance(mover->position(), place) < 0.2f; }
};

TEST_F(GrabbingTest, TheHeroSitsUntilTheNextPress)
{
    Add(R"({"name": "Bench", "position": [0, 0, 1], "components": {
        "SphereCollider": {"isTrigger": true}, "GrabOnOffSpot": {"standPosition": "Bench/Seat"}},
        "children": [{"name": "Seat", "position": [0, 0.4, 0.3], "rotation": [0, 90, 0]}]})");
    // The bench's z of 1 plus the seat's own 0.3, and 0.4 up.
    Vector3 seat{0, 0.4f, 1.3f};
    for (int round = 0; round < 3; ++round) {
        Press();
        EXPECT_TRUE(isAt(seat));
        EXPECT_GT(mover->forward().x, 0.9f);
        Push({1, 0});
        Play(0.5f);
        EXPECT_TRUE(isAt(seat));
        Push({0, 0});
        Press();
        EXPECT_FALSE(mover->hasPositionOverrider());
        // Each round starts from the same place and heading, wherever he got up, and the trigger
        // gets time to notice him.
        hero->Teleport({0, 0, 0}, Math::identity);
        Play(0.2f);
    }

    Press();
    hero->Teleport({5, 0, 5}, Math::identity); // caught, or called away
    Frames(2);
    hero->Teleport({0, 0, 0}, Math::identity);
    Play(0.2f);
    // If the bench still took him for seated, this press would get him up and not sit him down.
    Press();
    EXPECT_TRUE(isAt(seat)); // he had got up
    Press();
    hero->Teleport({0, 0, 0}, Math::identity);
    Play(0.2f);

    // Without a button, as from a finger on the screen.
    auto& bench = *Scenes::Get<SimpleGrabableBase>();
    Press();
    // The two calls together do what a press does, so they end the hold.
    hero->interactor()->OnInteractBegin();
    hero->interactor()->OnInteractEnd();
    EXPECT_FALSE(mover->hasPositionOverrider());
    Press();
    EXPECT_TRUE(isAt(seat));
    // Switching the bench off under him must free him without any press.
    bench.object().SetActive(false);
    EXPECT_FALSE(mover->hasPositionOverrider());
}

static const char* const trunk = R"({"name": "Trunk", "position": [0, 0, 1], "components": {
    "GuidComponent": {"guid": "trunk"}, "SphereCollider": {"isTrigger": true},
    "Animator": {}, "PushSpot": {"animator": "Trunk", "pushTime": 1, "standPosition": "Trunk/Far",
        "standPositions": ["Trunk/Near"], "useMirroredAnimBool": "isMirrored"}},
    "children": [{"name": "Far", "position": [0, 0, 1]}, {"name": "Near", "position": [0, 0, -0.6]}]})";

TEST_F(GrabbingTest, ATrunkFallsToWhoeverPushesLongEnough)
{
    // Two bools and a single state are enough, since the test reads the parameters and not the
    // pose.
    AnimatorController life;
    life.parameters = {{"isFalling"}, {"isMirrored"}};
    life.layers.emplace_back().states.emplace_back().name = "Rest";
    life.OnLoaded();
    auto add = [&](const Json& saved) {
        SceneObject& made = Make(trunk);
        // This comes before BeginLevel gets the saved state, so that the bools exist when they are
        // restored.
        made.Get<Animator>()->SetController(&life);
        BeginLevel(made, saved);
        Frames(3);
        return made.Get<PushSpot>();
    };
    PushSpot* spot = add({});
    Hold(true);
    // Far lies at z 2 and Near at 0.4, and he is put at the one nearer to him.
    EXPECT_TRUE(isAt({0, 0, 0.4f}));
    Play(0.8f);
    Hold(false);
    Hold(true);
    // The first push lasted 0.1 + 0.8 = 0.9 s of the 1 s needed, and this one 0.1 + 0.7 = 0.8 s so
    // far. Added up they would be enough, but only an unbroken push counts; 0.4 s more make it 1.2
    // s.
    Play(0.7f);
    EXPECT_FALSE(spot->isComplete()); // the time began anew
    Play(0.4f);
    EXPECT_TRUE(spot->isComplete());
    // He is freed when the trunk falls, though the button is still down.
    EXPECT_FALSE(mover->hasPositionOverrider());
    EXPECT_TRUE(spot->Get<Animator>()->GetBool("isFalling"));
    Hold(false);
    Press();
    EXPECT_FALSE(mover->hasPositionOverrider());

    Json saved = SavedState(spot->object());
    // The old trunk goes first, because the new one bears the same guid.
    DestroyNow(&spot->object());
    spot = add(saved);
    EXPECT_TRUE(spot->isComplete());
    EXPECT_TRUE(spot->Get<Animator>()->GetBool("isFalling"));
    // Nobody has pushed this trunk, so both bools must come from the saved state.
    EXPECT_TRUE(spot->Get<Animator>()->GetBool("isMirrored"));
}

// The handle is 0.8 m before the middle of the cart and 0.5 m below it, so it starts at z 0.7 on
// the floor, where the hero stands.
static const char* const cart = R"({"children": [
    {"name": "Cart", "position": [0, 0.5, 1.5], "components": {"RigidBody": {"isKinematic": true}, "BoxCollider": {"size": [0.8, 0.8, 0.8]}},
     "children": [{"name": "Handle", "position": [0, -0.5, -0.8], "components": {
        "SphereCollider": {"isTrigger": true},
        "GrabMover": {"movingBase": "Cart", "pathStart": "Start", "pathEnd": "End"}}}]},
    {"name": "Start", "position": [1, 0, 1.5]}, {"name": "End", "position": [-2, 0, 5]}]})";

TEST_F(GrabbingTest, ACartGoesAlongItsLineWithTheHero)
{
    SceneObject& cartObject = *Add(cart).Find("Cart");
    auto place = [&] { return cartObject.transform().position(); };
    auto* handle = cartObject.GetInChildren<GrabMover>();
    // The button stays down to the end of the test, so it cannot be what frees him after
    // ForceRelease.
    Hold(true);
    EXPECT_TRUE(isAt({0, 0, 0.7f}));
    Push({1, 0}); // across
    Play(0.5f);
    EXPECT_LT(glm::distance(place(), {0, 0.5f, 1.5f}), 0.01f);
    Push({0, 1});
    Play(0.5f);
    EXPECT_GT(place().z, 2);
    EXPECT_LT(glm::distance(mover->position(), handle->transform().position()), 0.1f);
    Play(2);
    EXPECT_NEAR(place().z, 5, 0.01f); // its end
    Push({0, -1});
    Play(3);
    EXPECT_NEAR(place().z, 1.5f, 0.01f);

    handle->SetPosition(0.5f);
    // Halfway between the ends in z: 1.5 + 0.5 * (5 - 1.5) = 3.25.
    EXPECT_NEAR(place().z, 3.25f, 0.01f);
    handle->ForceRelease();
    EXPECT_FALSE(mover->hasPositionOverrider());
}

TEST_F(GrabbingTest, ACartShovesPeopleButNotWalls)
{
    SceneObject& cartObject = *Add(cart).Find("Cart");
    SceneObject& person = Make(R"({"name": "Person", "position": [0.1, 0, 3], "components": {
        "CapsuleCollider": {"center": [0, 0.75, 0], "radius": 0.3, "height": 1.5},
        "NavigationAgent": {}, "CharacterMoverNavmesh": {}}})");
    Frames(5);
    Hold(true);
    Push({0, 1});
    Play(0.4f);
    float cartZ = cartObject.transform().position().z;
    EXPECT_GT(cartZ, 2.5f);
    // Half the cart is 0.4 and the capsule's radius 0.3, so at 0.8 the person is just ahead of the
    // cart and not inside it.
    EXPECT_NEAR(person.transform().position().z, cartZ + 0.8f, 0.15f); // before it

    Make(
        R"({"name": "Wall", "position": [0, 1, 4.9], "components": {"BoxCollider": {"size": [4, 2, 0.2]}}})");
    // With the person gone only the wall can stop the cart, as the stick is still pushed forward.
    DestroyNow(&person);
    Play(1);
    // The wall's face is at 4.9 - 0.1 = 4.8. Less half the cart and a gap of 0.1 that makes 4.3,
    // well before the end of the path at 5.
    EXPECT_NEAR(cartObject.transform().position().z, 4.8f - 0.4f - 0.1f, 0.02f);
}
