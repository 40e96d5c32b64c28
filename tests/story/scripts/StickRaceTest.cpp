/*
 * Tests a race between two sticks on a stream: Trigger starts it, arrival at the Mouth decides it,
 * and about 3 seconds later a dialogue tells the result. After a defeat the sticks return to the
 * Spring and the hero may race again; after a victory the race is closed. The first test puts the
 * sticks in place itself, at speed 0, and the second lets them travel.
 */
#include "core/contracts/Contracts.h"
#include "dialogue/TalkWorld.h"
#include "scripting/Scripted.h"
#include "scripting/movers/ObjectPatroll.h"

#include <regex>

class StickRaceTest : public TalkWorld {
protected:
    StickRaceTest()
    {
        // The sticks are authored without a position, so they are first put on the Spring. The
        // race already exists here, as members are initialised before this body runs.
        for (const char* each : {"Big", "Small"})
            Put(each, 0);
    }

    // The share is the part of the way from Spring to Mouth: 0.9 gives x = 9 of 10.
    void Put(const char* stick, float share)
    {
        race.Find(stick)->transform().SetPosition({10 * share, 0, 5});
    }
    Vector3 PlaceOf(const char* stick) const { return race.Find(stick)->transform().position(); }
    bool mayRace() const { return race.Get<IInteractionRequirement>()->isSatisfied(); }
    void Trigger() const { race.Get<ITriggerEffect>()->Trigger(); }

    static SceneObject& MakeRace(const std::string& bigSpeed, const std::string& smallSpeed)
    {
        std::string authored =
            R"({"name": "Race", "components": {"StickGameController": {"bigStick": "Big", "smallStick": "Small",
        "playerTeleportLocation": "Shore", "looseDialogue": "Weather", "winDialogue": "Hello"}},
        "children": [
            {"name": "Stream", "components": {"Path": {"waypoints": ["Spring", "Mouth"], "looping": false}}},
            {"name": "Spring", "position": [0, 0, 5]}, {"name": "Mouth", "position": [10, 0, 5]},
            {"name": "Shore", "position": [4, 0, 1]},
            {"name": "Big", "components": {"RigidBody": {"isKinematic": true}, "ObjectPatrollColliding": {"movingObject": "Big",
                "collisionBody": "Big", "path": "Stream", "endBehaviour": "Stop", "speed": BIG}}},
            {"name": "Small", "components": {"RigidBody": {"isKinematic": true}, "ObjectPatrollColliding": {"movingObject": "Small",
                "collisionBody": "Small", "path": "Stream", "endBehaviour": "Stop", "speed": SMALL}}}]})";
        // Case matters: BIG is replaced, while the names Big and bigStick stay as they are.
        authored = std::regex_replace(authored, std::regex("BIG"), bigSpeed);
        return Make(std::regex_replace(authored, std::regex("SMALL"), smallSpeed).c_str());
    }

    SceneObject& race = MakeRace("0", "0"); // the test moves the sticks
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
    // This makes 2.8 seconds since the decision, with nothing said yet; 0.4 later the dialogue is
    // there. Had the second Trigger begun the wait anew, it would come a second later.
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
    // Both sticks arrive together, and a tie counts as won.
    Put("Small", 1);
    Play(3.2f);
    EXPECT_EQ(shown(), "Hello ");
    EXPECT_FALSE(race.Find("Big")->activeSelf());
    EXPECT_FALSE(mayRace());
}

TEST_F(StickRaceTest, TheSticksWaitAtTheStartBetweenRaces)
{
    // The fixture's own race is in the world too. Helpers such as mayRace and Trigger ask that
    // one, so this test goes through stream.
    SceneObject& stream = MakeRace("8", "4");
    stream.transform().SetPose({1.3f, 0, 0.7f}, Math::Euler({0, 37, 0})); // where nothing is round
    auto way = [&](const char* stick) {
        return stream.Find(stick)->Get<ObjectPatroll>()->normalizedPathPoint();
    };
    Play(1);
    BeginLevel(stream, SavedState(stream)); // saved when they were on their way
    Play(0.5f);
    EXPECT_LT(way("Small"), 0.01f);
    // Big is twice as fast on the same path, so the hero loses both times and may race again.
    for (int i = 0; i < 2; ++i) {
        stream.Get<ITriggerEffect>()->Trigger();
        Play(0.5f);
        EXPECT_GT(way("Small"), 0.1f);
        Play(5.5f);
        ASSERT_EQ(shown(), "Weather ");
        EXPECT_LT(way("Big") + way("Small"), 0.01f) << "they have drifted off";
        EXPECT_TRUE(stream.Get<IInteractionRequirement>()->isSatisfied());
        EndBubble();
    }
}
