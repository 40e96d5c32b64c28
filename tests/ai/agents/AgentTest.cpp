/*
 * Checks how agents are found by id and what completing one sets going. The templates are written
 * in the constructor: completing a Moth brings forth a Light, which takes over the Moth's id and
 * rises by the tween vector. An Ear listens for the tutorial step, so a test can count
 * completions. Ids and completion are shared state outside the agents, which is why the tests ask
 * TryGetAgent and AgentSaveManager instead of only the objects in hand.
 */
#include "ai/agents/Agent.h"

#include "core/messages/PlayerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"

/// Moths that become lights.
class AgentTest : public World {
protected:
    AgentTest()
    {
        Author(
            {{"Moth.template.json", R"({"name": "Moth", "components": {
                     "Agent": {"type": "Bee", "spawnAgentTemplate": "asset:Light", "enableTweenVector": [0, 2, 0]}}})"},
             {"Light.template.json", R"({"name": "Light", "components": {"MouseAgent": {"type": "Bee"}}})"}});
        // Both templates have the type Bee, so completing a Moth or a Light should reach this
        // listener.
        Messenger::AddListener<NPlayerTutorialStepComplete, &AgentTest::Ear::OnStep>(
            &ear, QuellipTutorialStates::BeeHive);
    }

    static Agent& Spawn(const char* original, const char* id)
    {
        return Agent::Spawn(Assets::Load<Agent>(original), id, {1, 0, 0}, Math::identity);
    }

    struct Ear : Object {
        void OnStep() { ++steps; }
        int steps = 0;
    } ear;
};

TEST_F(AgentTest, TheFirstWithAnIdKeepsIt)
{
    Agent &first = Spawn("Light", "a"), &second = Spawn("Light", "a");
    EXPECT_EQ(Agent::TryGetAgent("a"), &first);
    // With true the id is taken from its present holder; the plain spawn above left it with the
    // first.
    second.SetId("a", true);
    EXPECT_EQ(Agent::TryGetAgent("a"), &second);
    EXPECT_FALSE(Agent::TryGetAgent(""));
    EXPECT_THROW(Agent::Spawn(nullptr, "b", {}, Math::identity), std::invalid_argument);
}

TEST_F(AgentTest, WhatFollowsItTakesItsIdAndCompletesIt)
{
    Agent& moth = Spawn("Moth", "a");
    moth.Complete();
    Agent* light = Agent::TryGetAgent("a");
    ASSERT_TRUE(light && light != &moth);
    // The follower has the id of a completed agent but must not count as complete itself.
    EXPECT_FALSE(light->isComplete());
    moth.Complete(); // once more changes nothing
    // Two agents are the Moth and one Light; a second Light would make three.
    EXPECT_EQ(Scenes::GetAll<Agent>().size(), 2u);
    Play(1.2f);
    // The Light starts at height 0 and the tween vector adds 2, so after 1.2 seconds it has
    // arrived at 2.
    EXPECT_NEAR(light->transform().position().y, 2, 0.01f);

    light->Complete();
    // One step came from the Moth and one from the Light; the Moth's repeated Complete added none.
    EXPECT_EQ(ear.steps, 2);
    // After Clear the answer can only come from the persistent data, and it turns false once that
    // is cleared too.
    AgentSaveManager::Clear();
    EXPECT_TRUE(AgentSaveManager::IsAgentComplete("a"));
    EXPECT_EQ(PersistentDataManager::GetOtherData("a", "Agents").GetString("MouseAgent"), "Light(Clone)");
    PersistentDataManager::ClearData();
    EXPECT_FALSE(AgentSaveManager::IsAgentComplete("a"));
}

TEST_F(AgentTest, WhoGoesLeavesTheIdToWhoFollowed)
{
    Agent& moth = Spawn("Moth", "a");
    moth.Complete();
    // The Moth goes after the Light has taken the id, so its going must not strike out the Light's
    // entry.
    DestroyNow(&moth.object());
    EXPECT_TRUE(Agent::TryGetAgent("a"));
    DestroyNow(&Agent::TryGetAgent("a")->object());
    EXPECT_FALSE(Agent::TryGetAgent("a"));
}
