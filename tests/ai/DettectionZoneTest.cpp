/*
 * Checks zones that count what is inside their trigger volume, and guards that pick the nearest
 * active point of interest. Objects are placed in or out of the volumes by position, and a few
 * frames are run so that the physics can report the overlaps before anything is expected.
 */
#include "ai/DettectionZones.h"
#include "ai/PointsOfIntrest.h"
#include "engine/Authored.h"
#include "engine/World.h"

struct Goose : Component {};

struct Bell : Component, ITriggerEffect {
    int rung = 0;
    void Trigger() override { ++rung; }
};

struct GooseZone : BaseDettectionZone<Goose> {
    void Wire(float requiredCount, Bell& bell)
    {
        _requiredCount = requiredCount;
        // The empty entry comes first on purpose: the zone has to pass over it and still reach the
        // bell.
        _effects = {nullptr, &bell};
    }
};

class DettectionZoneTest : public World {
protected:
    DettectionZoneTest()
    {
        auto& volume = zone.object().Add<BoxCollider>();
        volume.SetTrigger(true);
        // Reaches from -2 to 2 on each axis, so geese at -1, 0 and 1 are inside and one at 9 is
        // outside.
        volume.SetSize({4, 4, 4});
        zone.onChanged().Add(&zone, [this] { ++changes; });
    }

    static Transform& AddGoose(float x)
    {
        SceneObject& goose = SceneObject::Create("Goose");
        goose.Add<Goose>();
        goose.transform().SetPosition({x, 0, 0});
        goose.Add<SphereCollider>();
        return goose.transform();
    }

    // The members are made before the constructor's body runs, which already adds the volume to
    // the zone.
    GooseZone& zone = SceneObject::Create("Zone").Add<GooseZone>();
    Bell& bell = SceneObject::Create("Bell").Add<Bell>();
    int changes = 0;
};

TEST_F(DettectionZoneTest, WhoeverComesIntoASatisfiedZoneTriggersItsEffects)
{
    zone.Wire(2, bell);
    AddGoose(0);
    Frames(2);
    EXPECT_EQ(changes, 0); // the level hasn't started
    zone.ManualAwake().Step();

    Transform& second = AddGoose(1);
    Frames(2);
    EXPECT_TRUE(zone.isSatisfied());
    // The second goose meets the required count of 2. The third rings again, though the zone was
    // satisfied before, whereas a goose that leaves rings nothing.
    EXPECT_EQ(bell.rung, 1);
    AddGoose(-1);
    Frames(2);
    EXPECT_EQ(bell.rung, 2);
    second.SetPosition({9, 0, 0});
    Frames(2);
    EXPECT_EQ(bell.rung, 2);
    // Two arrivals and one departure since the start; the goose that was already there adds no
    // change.
    EXPECT_EQ(changes, 3);
}

TEST_F(DettectionZoneTest, AZoneNoticesActorsOfOneType)
{
    // Two assets share one guid, so an actor of type "Same Goat" must count as a goat: the guid
    // decides, not the asset.
    Author({{"Goat.asset.json", R"({"type": "MovingActorType", "guid": "goat"})"},
            {"Same Goat.asset.json", R"({"type": "MovingActorType", "guid": "goat"})"},
            {"Hen.asset.json", R"({"type": "MovingActorType", "guid": "hen"})"}});
    SceneObject& yard = Make(R"({"children": [
        {"name": "Any", "components": {"BoxCollider": {"isTrigger": true}, "MovingActorDetectionZone": {}}},
        {"name": "Goats", "components": {
            "BoxCollider": {"isTrigger": true}, "MovingActorDetectionZone": {"actorType": "Goat"}}},
        {"name": "1", "components": {"SphereCollider": {}, "MovingActor": {"actorType": "Same Goat"}}},
        {"name": "2", "components": {"SphereCollider": {}, "MovingActor": {"actorType": "Hen"}}},
        {"name": "3", "components": {"SphereCollider": {}, "MovingActor": {}}}
    ]})");
    Frames(2);
    // Without a type the zone counts every actor, even the one that has none itself.
    EXPECT_EQ(yard.Find("Any")->Get<MovingActorDetectionZone>()->count(), 3);
    EXPECT_EQ(yard.Find("Goats")->Get<MovingActorDetectionZone>()->count(), 1);
}

TEST_F(DettectionZoneTest, GuardsKnowWhatIsInterestingAroundThem)
{
    // The guard at 0 stands in both volumes: Far covers -1 to 5 and Near -4 to 2. Their centres
    // are 2 and 1 away, so Near wins while it is active.
    SceneObject& park = Make(R"({"children": [
        {"name": "Guard", "components": {"SphereCollider": {}, "PointOfIntrestDettector": {}}},
        {"name": "Far", "position": [2, 0, 0], "components": {
            "BoxCollider": {"size": [6, 6, 6], "isTrigger": true}, "PointOfIntrestZone": {}}},
        {"name": "Near", "position": [-1, 0, 0], "components": {
            "BoxCollider": {"size": [6, 6, 6], "isTrigger": true}, "PointOfIntrestZone": {},
            "PoliceOfficerPointOfIntrestTimedEffect": {"time": 1, "poiZone": "Near"}}}
    ]})");
    auto& guard = *park.Find("Guard")->Get<PointOfIntrestDettector>();
    auto& far = *park.Find("Far")->Get<PointOfIntrestZone>();
    far.SetActive(true);
    Frames(2);
    EXPECT_EQ(guard.closest(), &far);
    park.Find("Near")->Get<ITriggerEffect>()->Trigger();
    // No frame has run since the trigger, so the guard has to answer with the new zone at once.
    EXPECT_EQ(guard.closest(), park.Find("Near")->Get<PointOfIntrestZone>());
    // Just longer than the effect's time of 1, after which Near is inactive again and Far is the
    // closest left.
    Play(1.1f);
    EXPECT_EQ(guard.closest(), &far);
    guard.transform().SetPosition({20, 0, 0});
    Frames(2);
    EXPECT_FALSE(guard.hasAny());
}
