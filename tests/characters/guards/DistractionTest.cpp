#include "GuardWorld.h"

#include "ai/PointsOfIntrest.h"
#include "characters/guards/ParkGuardBirdTarget.h"
#include "core/contracts/Contracts.h"
#include "movement/vision/FieldOfView.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"

// What draws a guard from his duty, and what others learn of it.

static const char* const distracted = R"(
begins: Stands

Stands:
    stands there
    when he hears the drum -> Comes
    when he hears the flute -> Sleeps
    when something is interesting -> Stares
    when a bird harasses him -> Fights

Comes:
    goes to see what it was
    then -> Wonders

Wonders:
    stands bewildered for 0.5 seconds
    then -> Stands

Sleeps:
    notices nothing
    with InteractionRequirementStateAddon
    when the flute is silent -> Stands

Stares:
    looks at it closely
    then -> Stands

Fights:
    fights off a bird
    when the bird leaves him -> Stands
)";

class DistractionTest : public GuardWorld {
protected:
    DistractionTest() : GuardWorld({{"minds/Distracted.mind", distracted}}) {}
};

TEST_F(DistractionTest, MusicMovesHim)
{
    ParkGuardNewAI& guard = AddGuard("Distracted");
    hero->Teleport({0, 0, 3});
    Frames(5);
    hero->GetInChildren<TuneImpactEmitter>(true)->EmitPulse(0);
    Play(0.1f);
    EXPECT_EQ(State(guard), "Comes");
    hero->Teleport({8, 0, 0});
    Play(0.9f);
    EXPECT_EQ(State(guard), "Wonders");
    EXPECT_NEAR(guard.mover()->position().z, 2.5f, 0.2f) << "to where the drummer stood";
    Play(0.5f);
    EXPECT_EQ(State(guard), "Stands");

    auto* sleeps = guard.ai()->object().Find("Sleeps")->Get<INotifyingInteractionRequirement>();
    auto& relay = *guard.Get<ITuneReactor>();
    auto& flute = *hero->GetInChildren<TuneEmitter>(true);
    relay.StartTuneEffect(Tune::Sleep, 0, flute);
    Frames(2);
    EXPECT_EQ(State(guard), "Sleeps");
    EXPECT_FALSE(guard.fov()->isActiveAndEnabled());
    EXPECT_TRUE(sleeps->isSatisfied());
    relay.StopTuneEffect(Tune::Sleep, flute);
    Frames(2);
    EXPECT_EQ(State(guard), "Stands");
    EXPECT_TRUE(guard.fov()->isActiveAndEnabled());
    EXPECT_FALSE(sleeps->isSatisfied());
}

TEST_F(DistractionTest, HeLooksAtWhatIsInterestingAsLongAsItLasts)
{
    ParkGuardNewAI& guard = AddGuard("Distracted");
    guard.object().Add<PointOfIntrestDettector>();
    SceneObject& zone = Make(R"({"name": "Zone", "components": {
        "SphereCollider": {"radius": 6, "isTrigger": true},
        "PointOfIntrestZone": {"standingTarget": "Zone/Here", "lookAtTarget": "Zone/There"}},
        "children": [{"name": "Here", "position": [3, 0, 0]}, {"name": "There", "position": [3, 0, -2]}]})");
    Frames(3);
    EXPECT_EQ(State(guard), "Stands");
    zone.Get<PointOfIntrestZone>()->SetActive(true);
    Play(1.5f);
    EXPECT_EQ(State(guard), "Stares");
    EXPECT_NEAR(guard.mover()->position().x, 3, 0.01f);
    EXPECT_NEAR(Heading(guard), 180, 0.5f);
    zone.Get<PointOfIntrestZone>()->SetActive(false);
    Frames(3);
    EXPECT_EQ(State(guard), "Stands");
    EXPECT_FALSE(guard.mover()->hasPositionOverrider());
}

TEST_F(DistractionTest, ABirdKeepsHimBusy)
{
    ParkGuardNewAI& guard = AddGuard("Distracted");
    auto& bird = guard.object().Add<ParkGuardBirdTarget>();
    bird.SetDistracted(true);
    Frames(2);
    EXPECT_EQ(State(guard), "Fights");
    bird.SetDistracted(false);
    Frames(2);
    EXPECT_EQ(State(guard), "Stands");
}
