/*
 * Checks how zones send ducks to places, count them and restore them from a saved game. Each test
 * passes the JSON of one zone component, which is built into a pond at the origin, then brings
 * ducks by id and lets time run. A continued game is played by saving the level, clearing it away
 * and building it anew from that state.
 */
#include "ai/AgentZones.h"

#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

/// Ducks are led to a pond.
class AgentZonesTest : public HeroWorld {
protected:
    AgentZonesTest()
        : HeroWorld({{"Duck.template.json", R"({"name": "Duck", "components": {
              "Agent": {"type": "Duckling"}, "SphereCollider": {"radius": 0.2},
              "RigidBody": {"isKinematic": true}, "CharacterMoverRigidbody": {"walkMoveSpeed": 3}}})"}})
    {
        HeroWorld::Begin({20, 0, 20});
    }

    void Begin(const std::string& zone, const Json& saved = {})
    {
        // The zone's text becomes one more component of the pond, so it has to be a complete name
        // and value without a trailing comma.
        level = &Make((R"({"name": "Level", "children": [
            {"name": "Pond", "components": {"GuidComponent": {"guid": "pond"},
                "BoxCollider": {"isTrigger": true, "size": [8, 2, 8]}, )" +
                       zone + R"(}},
            {"name": "West", "position": [-2, 0, 0]}, {"name": "East", "position": [2, 0, 0]},
            {"name": "Round", "position": [0, 0, 2], "components": {"CirclingPosition": {"radius": 1}}}]})")
                          .c_str());
        BeginLevel(*level, saved);
        Frames();
    }
    void GoOn(const std::string& zone)
    {
        // The state is taken while the ducks still exist. They are then destroyed one by one,
        // because they don't go with the level.
        Json saved = SavedState(*level);
        for (Agent* each : Agent::GetAll())
            DestroyNow(&each->object());
        DestroyNow(level);
        Begin(zone, saved);
    }
    // The default place is already inside the pond, whose box of 8 by 8 reaches from -4 to 4.
    static Agent& Bring(const char* id, Vector3 place = {0, 0, -3})
    {
        return Agent::Spawn(Assets::Load<Agent>("Duck"), id, place, Math::identity);
    }
    // The lookup is by the base type, so the same helper serves the saving and the one-shot zones.
    AgentZone& pond() const { return *level->Find("Pond")->Get<AgentZone>(); }
    static float Distance(const char* id, Vector3 place)
    {
        return glm::distance(Agent::TryGetAgent(id)->transform().position(), place);
    }

    SceneObject* level = nullptr;
};

TEST_F(AgentZonesTest, EachFindsItsPlaceAndIsThereInASavedGame)
{
    const char* zone =
        R"("SavingAgentZone": {"agentType": "Duckling", "agentCount": 3, "agentEnterMode": "MoveToPositions",
        "spawnAgentTemplate": "asset:Duck", "positions": ["West", "Round", "East"]})";
    Begin(zone);
    for (const char* id : {"a", "b", "c", "d"}) {
        // Asked before the duck is brought: at "d" three have come, which is the required count.
        EXPECT_EQ(pond().isSatisfied(), id[0] == 'd');
        Bring(id);
        Play(0.2f);
    }
    Play(4);
    auto check = [&] {
        EXPECT_LT(Distance("a", {-2, 0, 0}), 0.6f);
        // Its place is the centre of a circle of radius 1, so it should be about 1 away from it
        // and not on it.
        EXPECT_NEAR(Distance("b", {0, 0, 2}), 1, 0.2f) << "it circles";
        EXPECT_LT(Distance("c", {2, 0, 0}), 0.6f);
        EXPECT_LT(Distance("d", {2, 0, 0}), 0.6f) << "they share the last place";
        EXPECT_TRUE(AgentSaveManager::IsAgentComplete("a"));
        EXPECT_EQ(pond().count(), 4);
    };
    check();
    // The second round restores a game that was itself restored, so what is lost or doubled in
    // saving again would show.
    for (int round = 0; round < 2; ++round) {
        GoOn(zone);
        Play(2);
        check();
        EXPECT_EQ(Agent::GetAll().size(), 4u);
    }
}

TEST_F(AgentZonesTest, WhoOutlivesHisZoneStaysAndIsNotMadeAgain)
{
    const char* zone = R"("SavingAgentZone": {"agentType": "Duckling", "agentEnterMode": "MoveToPositions",
        "spawnAgentTemplate": "asset:Duck", "positions": ["East"]})";
    Begin(zone);
    Bring("a");
    Play(3);
    // Saved with the duck in it, while the duck itself lives on after the level is destroyed. The
    // restored zone must recognise it by its id and not spawn a second.
    Json saved = SavedState(*level);
    DestroyNow(level); // that part of the valley alone
    Play(3);
    EXPECT_LT(Distance("a", {2, 0, 0}), 0.6f);
    Begin(zone, saved);
    Play(1);
    EXPECT_EQ(Agent::GetAll().size(), 1u);
    EXPECT_EQ(pond().count(), 1);
}

TEST_F(AgentZonesTest, WhoVanishesCountsOnceAndAtOnce)
{
    const char* zone = R"("SavingAgentZone": {"agentType": "Duckling", "agentCount": 2,
        "agentEnterMode": "MoveToPositionAndDestroy"})";
    Begin(zone);
    int changes = 0, satisfied = 0;
    pond().onChanged().Add(&pond(), [&] {
        ++changes;
        // Adds 1 only when the zone is satisfied at the moment of the event. After the first of
        // two ducks, one change and no satisfaction are expected.
        satisfied += pond().isSatisfied();
    });
    Bring("a");
    Play(2);
    EXPECT_FALSE(Agent::TryGetAgent("a"));
    EXPECT_EQ(pond().count(), 1);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(satisfied, 0);
    // The duck is gone, so the 1 has to come from the saved state; "b" then makes it 2.
    GoOn(zone);
    Bring("b");
    Play(2);
    EXPECT_TRUE(pond().isSatisfied());
}

TEST_F(AgentZonesTest, WhoeverWaitsForAZoneHearsOfTheLastOneThatVanishes)
{
    Begin(
        R"("AgentZone": {"agentType": "Duckling", "agentCount": 1, "agentEnterMode": "MoveToPositionAndDestroy"})");
    bool isOpen = false;
    // Latched, so it is enough that the zone was satisfied during one of its events.
    pond().onChanged().Add(&pond(), [&] { isOpen |= pond().isSatisfied(); });
    Bring("a");
    Play(2);
    EXPECT_TRUE(isOpen);
    EXPECT_FALSE(Agent::TryGetAgent("a"));
}

TEST_F(AgentZonesTest, OneSpotServesOneAfterTheOther)
{
    Begin(
        R"("AgentZone": {"agentType": "Duckling", "agentEnterMode": "MoveToPositions", "allowOnlyOneAgent": true,
        "positions": ["East"]})");
    Agent& first = Bring("a");
    // A head start, so that the first duck has the spot before the second arrives.
    Play(0.1f);
    Agent& second = Bring("b");
    Play(3);
    EXPECT_LT(Distance("a", {2, 0, 0}), 0.6f);
    EXPECT_LT(Distance("b", {0, 0, -3}), 0.1f);
    // The second counts as well, although it has no spot and stays where it was put.
    EXPECT_EQ(pond().count(), 2);
    EXPECT_TRUE(first.isOccupyingZoneSpot && !second.isOccupyingZoneSpot);
    // Destroying the occupant must free the spot, which the next to arrive then takes.
    DestroyNow(&first.object());
    Bring("c");
    Play(3);
    EXPECT_LT(Distance("c", {2, 0, 0}), 0.6f);

    DestroyNow(&Agent::TryGetAgent("c")->object());
    Bring(""); // those of spawners without an identity
    Play(0.1f);
    // Kept by reference, since both ducks have the same id and a lookup couldn't tell them apart.
    // The zone has to do so too and leave this one waiting.
    Agent& last = Bring("");
    Play(3);
    EXPECT_LT(glm::distance(last.transform().position(), {0, 0, -3}), 0.1f);
}

TEST_F(AgentZonesTest, TheOnlySpotIsStillTakenInASavedGame)
{
    const char* zone = R"("SavingAgentZone": {"agentType": "Duckling", "agentEnterMode": "MoveToPositions",
        "allowOnlyOneAgent": true, "spawnAgentTemplate": "asset:Duck", "positions": ["East"]})";
    Begin(zone);
    Bring("a");
    Play(2);
    GoOn(zone);
    // The restored "a" has to hold the spot again, so the newcomer stays at its starting place.
    Bring("b");
    Play(2);
    EXPECT_LT(Distance("b", {0, 0, -3}), 0.1f);
}

TEST_F(AgentZonesTest, AOneShotZoneAnswersOnce)
{
    const char* zone = R"("OneShotAgentZone": {"agentType": "Duckling", "agentEnterMode": "MoveToPositions",
        "positions": ["East"]})";
    Begin(zone);
    Bring("a");
    Play(3);
    EXPECT_LT(Distance("a", {2, 0, 0}), 0.6f);
    // The first round tries the zone that has just answered, the second the same zone after
    // loading. Going on also removes "b", so its id can be used again.
    for (int round = 0; round < 2; ++round) {
        Bring("b");
        Play(1);
        EXPECT_LT(Distance("b", {0, 0, -3}), 0.1f);
        GoOn(zone);
    }
}
