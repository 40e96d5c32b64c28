/*
 * Checks what can take over or limit a character's movement: trigger zones, pauses, pickups,
 * parking, slides and circling. Make() builds objects from JSON and wakes them, MakeZone() puts a
 * trigger around (5, 0, 0), and GoTo() carries the hero in or out. Zones and holds register
 * themselves with the mover or the hero's interaction blocker, and the tests read the effect
 * there. The recurring rule is that whatever was taken hold of is let go exactly once, however the
 * hold ends.
 */
#include "player/HeroWorld.h"

#include "core/messages/CharacterMessages.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/physics/RigidBody.h"
#include "movement/MovingActor.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMoverRigidbody.h"
#include "movement/overriders/CharacterMovements.h"
#include "movement/overriders/MovementHolds.h"
#include "movement/overriders/MovementZones.h"

class OverridersTest : public HeroWorld {
protected:
    // The actor type has to exist as an asset before a zone's filter or a MovingActor can name it.
    OverridersTest()
        : HeroWorld({{"actors/Hero.asset.json", R"({"type": "MovingActorType", "guid": "hero"})"}})
    {
        AddFloor({0, 0, 0}, 30, 30).Bake();
        Begin({0, 0, 0});
    }

    static SceneObject& Make(const std::string& json)
    {
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(json));
        // The objects are finished first and woken after, so that references between them are in
        // place when they start.
        builder.Finish();
        made.Awaken();
        return made;
    }

    /// Four units of ground around a place, that do something.
    static SceneObject& MakeZone(const std::string& components)
    {
        return Make(R"({"name": "Zone", "position": [5, 0, 0], "components": {
            "BoxCollider": {"size": [4, 4, 4], "isTrigger": true}, )" +
                    components + "}}");
    }

    void GoTo(Vector3 place)
    {
        hero->Teleport(place);
        // A few frames, so that physics notices the trigger being entered or left.
        Frames(3);
    }
};

TEST_F(OverridersTest, SpeedZonesWorkWhileOneIsInside)
{
    SceneObject& mud =
        MakeZone(R"("MovementSpeedModifierZone": {"speedModifier": 0.5, "blockSprint": true})");
    mover->SetSprinting(true);
    GoTo({5, 0, 0});
    // 4 * 0.5 = 2, and no sprint although it was asked for. The wish is kept: outside, the speed
    // is 4 * 1.6 = 6.4.
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 2);
    EXPECT_FALSE(mover->isSprinting());
    // A change reaches whoever is already inside at once, without leaving and entering again.
    mud.Get<MovementSpeedModifierZone>()->SetSpeedModifier(0.25f);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 1);
    GoTo({0, 0, 0});
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 6.4f);
    GoTo({5, 0, 0});
    // The hero is moved out while inactive, so the zone has to let go without seeing him walk out.
    hero->object().SetActive(false); // for a scene of the story
    hero->Teleport({0, 0, 0});
    hero->object().SetActive(true);
    Frames(3);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 6.4f);
    GoTo({5, 0, 0});
    // A zone that is switched off lets go at once; no frame runs before the check.
    mud.SetActive(false);
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 6.4f);
}

TEST_F(OverridersTest, SpeedZonesCanBeForCertainActors)
{
    SceneObject& mud = MakeZone(
        R"("MovementSpeedModifierZone": {"speedModifier": 0.5, "movingActorFilter": ["actors/Hero"]})");
    GoTo({5, 0, 0});
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4); // nobody in particular
    GoTo({0, 0, 0});
    SceneObject& tag =
        Make(R"({"name": "Tag", "components": {"MovingActor": {"actorType": "actors/Hero"}}})");
    // Registered while outside, so the filter is asked anew when he enters.
    MovingActor::Register(&hero->object(), tag.Get<MovingActor>());
    GoTo({5, 0, 0});
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 2);
    // The filter no longer matches on the way out, so letting go must depend on what the zone took
    // hold of and not on the filter.
    MovingActor::Unregister(&hero->object()); // it leaves as somebody else
    GoTo({0, 0, 0});
    EXPECT_FLOAT_EQ(mover->currentMoveSpeed(), 4);
    EXPECT_TRUE(mud.activeSelf());
}

// Two zones in the same place each hold the hero. Deactivating the object and disabling just the
// component must both release, and without a frame in between.
TEST_F(OverridersTest, BlockerZonesHoldUntilAllOfThemLetGo)
{
    SceneObject &first = MakeZone(R"("MovementBlockerZone": {})"),
                &second = MakeZone(R"("MovementBlockerZone": {})");
    GoTo({5, 0, 0});
    first.SetActive(false);
    EXPECT_TRUE(mover->hasMovementBlocker());
    second.Get<MovementBlockerZone>()->SetEnabled(false);
    EXPECT_FALSE(mover->hasMovementBlocker());
}

TEST_F(OverridersTest, APauseThatBeginsTwiceEndsOnce)
{
    PauseMovementOverrider pause;
    // Ending what never began does nothing.
    pause.End();
    pause.Start(mover);
    // The mover counts blockers, so a second registration here would survive the single End()
    // below.
    pause.Start(mover);
    EXPECT_TRUE(mover->hasMovementBlocker());
    pause.End();
    EXPECT_FALSE(mover->hasMovementBlocker());
}

// The action runs once per pickup: at the animation event if that comes, otherwise when the pickup
// ends. Movement is blocked until then.
TEST_F(OverridersTest, PickingUpActsWhenTheAnimationSaysSoOrAtItsEnd)
{
    int actions = 0;
    PickupMovementOverrider pickup;
    pickup.End(); // nothing to end
    pickup.Start(*mover->anim(), *mover, [&] { ++actions; });
    Frames(3);
    EXPECT_EQ(actions, 0);
    // Sent for the object of the animator, which is how the pickup knows that the event is its
    // own.
    Messenger::Dispatch(NAnimationEvent{.eventName = "PICKUP_VISIBILITY_TOGGLE"}, &mover->anim()->object());
    EXPECT_EQ(actions, 1);
    Play(0.6f);
    EXPECT_EQ(actions, 1);
    EXPECT_FALSE(mover->hasMovementBlocker());

    pickup.Start(*mover->anim(), *mover, [&] { ++actions; });
    Play(0.6f);
    EXPECT_EQ(actions, 2);
    EXPECT_FALSE(pickup.isActive());
}

TEST_F(OverridersTest, AParkedCharacterWalksToItsSpotAndStaysOnIt)
{
    SceneObject& spot = SceneObject::Create("Spot");
    spot.transform().SetPosition({3, 0, 0});
    TargetAndPositionOverrider park(spot);
    mover->SetTargetOverrider(&park);
    Play(1.5f);
    EXPECT_EQ(mover->position(), Vector3(3, 0, 0));
    // On arrival the target hold is exchanged for a position hold, so from here he follows the
    // spot itself, even up into the air.
    EXPECT_FALSE(mover->hasTargetOverrider());
    spot.transform().SetPosition({3, 1, 0});
    Frames(2);
    EXPECT_EQ(mover->position(), Vector3(3, 1, 0));
    // The spot isn't turned, so he still faces the way he walked, along +x.
    EXPECT_NEAR(mover->forward().x, 1, 1e-4f);
    // Given back before `park` goes out of scope.
    mover->RemovePositionOverrider(&park, Vector3(3, 0, 0));
}

TEST_F(OverridersTest, WhoSlidesGoesOnFartherDownhillAndStaysOnTheGround)
{
    SceneObject& hill = SceneObject::Create("Hill");
    hill.transform().SetPosition({0, 0, 100});
    AddBlock(hill, {0, -0.5f, 0}, {60, 1, 10}, {0, 0, -15}); // down towards +x
    hill.Add<NavigationSurface>().Bake();

    SlideMovementOverrider slide;
    // Starts a slide from a short run in the given direction and returns how far it went along x
    // in 100 frames. The run gives him his facing, and the place is looked up on the ground
    // because the surface of the hill isn't at y = 0.
    auto slideFrom = [&](Vector3 place, float direction) {
        GoTo(Navigation::Nearest(place, 5).position);
        Push({direction, 0});
        Frames(10);
        Push({0, 0});
        slide.Start(mover);
        Vector3 start = mover->position();
        for (int i = 0; i < 100; ++i) {
            Frames();
            EXPECT_LT(OffGround(), 0.05f);
        }
        EXPECT_GT(mover->forward().x * direction, 0.9f);
        slide.End();
        EXPECT_FALSE(mover->hasPositionOverrider());
        return std::abs(mover->position().x - start.x);
    };
    float level = slideFrom({0, 0, 0}, 1), down = slideFrom({0, 0, 100}, 1), up = slideFrom({0, 0, 100}, -1);
    EXPECT_GT(up, 0.5f);
    EXPECT_GT(level, up + 0.5f);
    EXPECT_GT(down, level + 0.5f);
    // The floor ends at x = 15. After the run of 10 frames, up to 0.8, he has little more than 1
    // left, so the slide must stop at the edge.
    EXPECT_LT(slideFrom({13, 0, 0}, 1), 2) << "where the ground ends";
}

// ---- Circling ----

struct Carousel : Object, ICirclingTargetOverrider {
    CircleDirection direction = CircleDirection::CW;
    int hits = 0;

    Vector3 position() const override { return {0, 3, 0}; }
    float followDistance() const override { return 2; }
    void OnHitTarget(CharacterMover&) override { ++hits; }
    CirclingStep GetNextPositionAndRotation(Vector3 place, Vector3 forward, float moveSpeed) override
    {
        return CharacterMovements::CircleMovement(position(), 2, place, forward, moveSpeed, 1, direction);
    }
};

TEST_F(OverridersTest, BodiesHeadForTheirGoalOrCircleIt)
{
    SceneObject& moth = Make(R"({"name": "Moth", "position": [10, 3, 0], "components": {
        "RigidBody": {"isKinematic": true}, "CharacterMoverRigidbody": {"walkMoveSpeed": 4}}})");
    auto& flight = *moth.Get<CharacterMoverRigidbody>();
    flight.SetTarget({6, 3, 0});
    Play(0.5f);
    // From x = 10 at speed 4, half a second makes 2.
    EXPECT_NEAR(flight.position().x, 8, 0.2f);
    Play(1);
    EXPECT_NEAR(glm::distance(flight.position(), {6, 3, 0}), 0, 0.01f);

    for (CircleDirection direction : {CircleDirection::CW, CircleDirection::CCW, CircleDirection::Any}) {
        Carousel carousel;
        carousel.direction = direction;
        flight.SetTargetOverrider(&carousel);
        Play(4);
        Vector3 before = flight.position();
        EXPECT_NEAR(glm::distance(before, {0, 3, 0}), 2, 0.1f);
        Play(0.2f);
        // The centre is on the y axis, so the sign tells the way around: from (2, 3, 0) to (0, 3,
        // -2) it is 4, clockwise from above. In 0.2 s he covers 0.8 on a radius of 2, or 0.4
        // radians, so about 1.6 is expected, well over the 0.5 below.
        float turn = glm::cross(before, flight.position()).y;
        if (direction == CircleDirection::Any)
            EXPECT_GT(std::abs(turn), 0.5f);
        else
            EXPECT_EQ(turn > 0, direction == CircleDirection::CW);
        EXPECT_GT(carousel.hits, 0);
        // The carousel dies at the end of this round, so the moth lets go of it first.
        flight.SetNullTarget();
    }
}

TEST_F(OverridersTest, ZonesForbidTogetherWhatEachDoes)
{
    auto allowed = [&](PlayerInteraction what) { return hero->interactionBlocker()->IsAllowed(what); };
    MakeZone(R"("InteractionBlockerZone": {"blockedInteractions": ["Jump", "Sprint"]})");
    SceneObject& chapel =
        MakeZone(R"("InteractionBlockerZone": {"blockedInteractions": ["PlayInstrument"]})");
    GoTo({5, 0, 0});
    EXPECT_TRUE(!allowed(PlayerInteraction::Jump) && !allowed(PlayerInteraction::PlayInstrument));
    EXPECT_TRUE(allowed(PlayerInteraction::Move));
    // Destroying a zone with the hero inside lifts its own ban at once and leaves the other's in
    // force.
    DestroyNow(&chapel);
    EXPECT_TRUE(!allowed(PlayerInteraction::Jump) && allowed(PlayerInteraction::PlayInstrument));
    GoTo({0, 0, 0});
    EXPECT_TRUE(allowed(PlayerInteraction::Jump));
}
