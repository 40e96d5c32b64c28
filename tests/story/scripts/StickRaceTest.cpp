#include "dialogue/TalkWorld.h"
#include "scripting/contracts/Contracts.h"

class StickRaceTest : public TalkWorld {
protected:
    StickRaceTest()
    {
        for (const char* each : {"Big", "Small"})
            Put(each, 0);
    }

    void Put(const char* stick, float share)
    {
        race.Find(stick)->transform().SetPosition({10 * share, 0, 5});
    }
    Vector3 PlaceOf(const char* stick) const { return race.Find(stick)->transform().position(); }
    bool mayRace() const { return race.Get<IInteractionRequirement>()->isSatisfied(); }
    void Trigger() const { race.Get<ITriggerEffect>()->Trigger(); }

    // The test moves the sticks.
    SceneObject& race =
        Make(R"({"components": {"StickGameController": {"bigStick": "Big", "smallStick": "Small",
        "playerTeleportLocation": "Shore", "looseDialogue": "Weather", "winDialogue": "Hello"}},
        "children": [
            {"name": "Stream", "components": {"Path": {"waypoints": ["Spring", "Mouth"], "looping": false}}},
            {"name": "Spring", "position": [0, 0, 5]}, {"name": "Mouth", "position": [10, 0, 5]},
            {"name": "Shore", "position": [4, 0, 1]},
            {"name": "Big", "components": {"RigidBody": {"isKinematic": true}, "ObjectPatrollColliding": {"movingObject": "Big", "collisionBody": "Big", "path": "Stream", "speed": 0}}},
            {"name": "Small", "components": {"RigidBody": {"isKinematic": true}, "ObjectPatrollColliding": {"movingObject": "Small", "collisionBody": "Small", "path": "Stream", "speed": 0}}}]})");
};

TEST_F(StickRaceTest, TheHeroRacesUntilHeWins)
{
    EXPECT_TRUE(mayRace());
    Trigger();
    EXPECT_FALSE(mayRace());
    Put("Big", 1);
    Put("Small", 0.9f);
    Frames(2);
    Put("Small", 1); // too late
    Play(1);
    Trigger(); // the sticks are still at the end
    EXPECT_FALSE(mayRace());
    Play(1.8f);
    EXPECT_EQ(shown(), "");
    Play(0.4f);
    EXPECT_EQ(shown(), "Weather ");
    EXPECT_LT(PlaceOf("Big").x + PlaceOf("Small").x, 0.1f);
    EXPECT_LT(glm::distance(mover->position(), {4, 0, 1}), 0.3f);
    EXPECT_TRUE(race.Find("Big")->activeSelf());
    EndBubble();

    ASSERT_TRUE(mayRace());
    Trigger();
    Put("Big", 1);
    Put("Small", 1);
    Play(3.2f);
    EXPECT_EQ(shown(), "Hello ");
    EXPECT_FALSE(race.Find("Big")->activeSelf());
    EXPECT_FALSE(mayRace());
}
