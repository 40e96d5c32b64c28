#include "ai/DettectionZones.h"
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
        _effects = {nullptr, &bell};
    }
};

class DettectionZoneTest : public World {
protected:
    DettectionZoneTest()
    {
        auto& volume = zone.object().Add<BoxCollider>();
        volume.SetTrigger(true);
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
    EXPECT_EQ(bell.rung, 1);
    AddGoose(-1);
    Frames(2);
    EXPECT_EQ(bell.rung, 2);
    second.SetPosition({9, 0, 0});
    Frames(2);
    EXPECT_EQ(bell.rung, 2);
    EXPECT_EQ(changes, 3);
}
