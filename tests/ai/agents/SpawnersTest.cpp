/*
 * Checks the ways in which agents come into a level: by a direct call, a collider, a tune or a
 * message, or by themselves. A test passes component text to Begin, which builds a one-bush level
 * and begins it; GoOn does the same with the state saved from the present level. That state
 * belongs to the bush's guid, so tests about coming back give it one. The bush pointer is replaced
 * at every Begin, so components fetched before it must not be used afterwards.
 */
#include "ai/agents/AgentSpawner.h"

#include "core/messages/DialogueMessages.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "scripting/Scripted.h"
#include "tunes/TuneReactor.h"

/// Ducks come out of bushes.
class SpawnersTest : public World {
protected:
    SpawnersTest()
    {
        Author({{"catalogue.json", R"({"layers": ["Player"], "tags": ["Player"]})"},
                {"Duck.template.json", R"({"name": "Duck", "components": {"Agent": {"type": "Duckling"}}})"},
                {"Goose.template.json", R"({"name": "Goose", "components": {"Agent": {}}})"}});
    }

    void Begin(const std::string& components, const Json& saved = {})
    {
        // The former level goes first, or its bush and its agents would be counted along with the
        // new ones.
        if (bush)
            DestroyNow(&bush->root());
        bush = &Make((R"({"children": [{"name": "Bush", "components": {)" + components + "}}]}").c_str());
        // Make returns the nameless root; the tests want the bush below it, while saving and
        // beginning go through root().
        bush = bush->children()[0];
        BeginLevel(bush->root(), saved);
        Frames();
    }
    /// The level as it is after leaving and coming back.
    void GoOn(const std::string& components) { Begin(components, SavedState(bush->root())); }
    static std::vector<Agent*> agents() { return Agent::GetAll(); }
    AgentSpawner& spawner() const { return *bush->Get<AgentSpawner>(); }

    SceneObject* bush = nullptr;
};

// Joined to the string literals beside it, so keep a space before it: written directly after a
// closing quote, it would be read as a literal suffix and not as the macro.
#define DUCK R"("agentTemplate": "asset:Duck")"

TEST_F(SpawnersTest, AnAgentComesOnceUntilItIsComplete)
{
    // With an identity, and without one.
    for (std::string guid : {R"("GuidComponent": {"guid": "bush"}, )", ""}) {
        Begin(guid + R"("AgentSpawner": {)" DUCK R"(, "enableTweenVector": [0, 1, 0]})");
        spawner().Trigger();
        spawner().Trigger();
        ASSERT_EQ(agents().size(), 1u);
        // Satisfied here means that the agent has come, not that it is complete.
        EXPECT_TRUE(spawner().isSatisfied());
        Play(1.1f);
        EXPECT_NEAR(agents()[0]->transform().position().y, 1, 0.01f);
        DestroyNow(&agents()[0]->object());
        spawner().Trigger();
        ASSERT_EQ(agents().size(), 1u) << "it was lost";
        // This call is what tells a finished agent from a lost one: the plain destroying above let
        // the next Trigger bring another.
        agents()[0]->IsDestroying();
        DestroyNow(&agents()[0]->object());
        spawner().Trigger();
        // With a guid the completion is remembered and nobody comes; without one there is nothing
        // to remember it by, so one comes again.
        EXPECT_EQ(agents().size(), guid.empty() ? 1u : 0u);
    }
}

TEST_F(SpawnersTest, VariantsCountByTheirOwnIds)
{
    Begin(R"("GuidComponent": {"guid": "bush"}, "AgentSpawner": {)" DUCK "}");
    auto* goose = Assets::Load<Agent>("Goose");
    // The suffix is added to the bush's guid, giving bush1 and bush2. The second call with "1"
    // finds bush1 already there and adds none, so two geese remain.
    spawner().SpawnMulti(goose, "1");
    spawner().SpawnMulti(goose, "1");
    spawner().SpawnMulti(goose, "2");
    EXPECT_TRUE(Agent::TryGetAgent("bush1") && Agent::TryGetAgent("bush2"));
    EXPECT_EQ(agents().size(), 2u);
    Agent::TryGetAgent("bush1")->Complete();
    DestroyNow(&Agent::TryGetAgent("bush1")->object());
    // Unlike Trigger, SpawnMulti brings back a variant that was completed, once the old one is
    // gone.
    spawner().SpawnMulti(goose, "1");
    EXPECT_TRUE(Agent::TryGetAgent("bush1"));
}

TEST_F(SpawnersTest, KeptOnesComeAgain)
{
    Begin(R"("KeepSpawnedAgentSpawner": {)" DUCK "}");
    // Nobody calls Trigger here: the spawner brings its agent by itself, and again within two
    // frames of losing it.
    Play(1);
    ASSERT_EQ(agents().size(), 1u);
    DestroyNow(&agents()[0]->object());
    Frames(2);
    EXPECT_EQ(agents().size(), 1u);
}

TEST_F(SpawnersTest, WhoeverComesLetsItOutOfTheShakingBush)
{
    Begin(R"("SphereCollider": {"isTrigger": true}, "TriggerAgentSpawner": {"tag": "Player", )" DUCK R"(},
        "ContainsAgentShaker": {"triggerAgentSpawner": "Bush", "shakeObject": "Bush"})");
    auto isShaking = [&] { return Tween::AnyOf(bush->transform()); };
    // The hero has the layer but not the tag, so he is near enough to start the shaking but
    // doesn't let the agent out.
    SceneObject& hero = Make(R"({"layer": "Player", "components": {"SphereCollider": {}}})");
    Play(0.9f);
    EXPECT_FALSE(isShaking());
    // The shaking begins between 0.9 and 1.4 seconds, has ended by 2.4 and is back by 4.4, so it
    // comes in bouts with pauses.
    Play(0.5f);
    EXPECT_TRUE(isShaking());
    Play(1);
    EXPECT_FALSE(isShaking());
    EXPECT_TRUE(agents().empty());
    Play(2);
    EXPECT_TRUE(isShaking());
    // This one has the tag but not the layer. The agent comes out, and with the bush empty the
    // shaking ends for good.
    Make(R"({"tag": "Player", "components": {"SphereCollider": {}}})");
    Play(4);
    EXPECT_EQ(agents().size(), 1u);
    EXPECT_FALSE(isShaking());
    DestroyNow(&hero);
}

TEST_F(SpawnersTest, WhoeverStandsThereWhenTheLevelBeginsHasCome)
{
    Make(R"({"layer": "Player", "components": {"SphereCollider": {}}})");
    // No tag is given this time, and a collider with only the Player layer is enough.
    SceneObject& level = Make(
        R"({"components": {"SphereCollider": {"isTrigger": true}, "TriggerAgentSpawner": {)" DUCK R"(}}})");
    Play(0.1f);
    // The two overlap from the start, but nothing may come before the level has begun; then the
    // overlap counts as an arrival.
    EXPECT_TRUE(agents().empty());
    BeginLevel(level, {});
    Frames();
    EXPECT_EQ(agents().size(), 1u);
}

TEST_F(SpawnersTest, ATuneThatWasPlayedStaysPlayed)
{
    const char* flower =
        R"("GuidComponent": {"guid": "bush"}, "TuneReactor": {}, "TuneAgentSpawner": {"tuneRellay": "Bush", )" DUCK
        "}";
    Begin(flower);
    bush->Get<TuneReactor>()->SetComplete(true, nullptr);
    // The agent is there without a frame having passed, so completing the tune spawns it directly.
    ASSERT_EQ(agents().size(), 1u);
    agents()[0]->Complete();
    GoOn(flower);
    EXPECT_TRUE(bush->Get<TuneReactor>()->isComplete());
    // The restored tune is complete, which would call for an agent, but that agent's own
    // completion keeps it away.
    EXPECT_TRUE(agents().empty());
}

TEST_F(SpawnersTest, ADialogueIsRemembered)
{
    const char* friendly =
        R"("GuidComponent": {"guid": "bush"}, "DialogueAgentSpawner": {"dialogueId": "duck", )" DUCK "}";
    Begin(friendly);
    Messenger::Dispatch(CTriggerSpawn{.spawnId = "goose"});
    EXPECT_TRUE(agents().empty());
    Messenger::Dispatch(CTriggerSpawn{.spawnId = "duck"});
    EXPECT_EQ(agents().size(), 1u);
    // No message is sent after the return: the saved state alone must bring the duck.
    GoOn(friendly);
    EXPECT_EQ(agents().size(), 1u);
}

TEST_F(SpawnersTest, ThoseWhoWerentCompleteComeBack)
{
    const char* nest = R"("GuidComponent": {"guid": "bush"}, "AgentSpawnerRepeatable": {)" DUCK "}";
    Begin(nest);
    // Components stand in the order of the text, so index 0 is the GuidComponent and 1 the
    // spawner.
    Component* spawner = bush->components()[1];
    for (int i = 0; i < 3; ++i)
        spawner->type().FindCall("Spawn")->call(static_cast<Object*>(spawner), {});
    ASSERT_EQ(agents().size(), 3u);
    // Copied, because the agent it belongs to doesn't outlast GoOn.
    std::string done = agents()[0]->id();
    agents()[0]->Complete();
    GoOn(nest);
    EXPECT_EQ(agents().size(), 2u);
    EXPECT_FALSE(Agent::TryGetAgent(done));
    // Begins the same level once more with the two still in it; their ids must be recognised.
    BeginLevel(bush->root(), SavedState(bush->root()));
    EXPECT_EQ(agents().size(), 2u) << "those who are there already don't come twice";
}
