/*
 * Runs minds written as text pages on creatures that walk a baked floor, and checks the behaviours
 * their states are made of. The goose goes through a whole round of walking, resting, hiding,
 * following, laying and vanishing; the dog only comes and sits. SetUp builds the floor, the pond
 * and the hero's place, and begins the level last, when the path and the mind are there to be
 * found. Other tests call behaviours directly, or begin a second object with saved state to see
 * what is remembered.
 */
#include "ai/agents/Agent.h"
#include "ai/minds/AIController.h"
#include "core/messages/WeatherMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/Authored.h"
#include "player/HeroWorld.h"
#include "scripting/Scripted.h"

// Walks can be left by two events: a stop on the path or thunder. The 2 seconds in Hides count
// from entering it, and "then" leads on when the state's own behaviour is complete.
static const char* const goose = R"(
begins: Walks

Walks:
    follows his path
    enterStateBehaviour: FromLast
    when he comes to a stop -> Rests
    when it thunders -> Hides

Rests:
    waits there
    then -> Walks

Hides:
    waits for a signal
    when 2 seconds have passed -> Comes

Comes:
    follows the hero
    then -> Lays

Lays:
    brings forth Egg
    with GuidComponent {"guid": "egg"}
    then -> Is gone

Is gone:
    is gone
)";

static const char* const dog = R"(
begins: Comes

Comes:
    follows the hero
    followDistance: 2
    then -> Sits

Sits:
    waits for a signal
)";

/// A creature that is no guard, with a path of its own.
class BehavioursTest : public HeroWorld {
protected:
    BehavioursTest()
        : HeroWorld({{"minds/Goose.mind", goose},
                     {"minds/Dog.mind", dog},
                     {"templates/Egg.template.json", R"({"name": "Egg", "components": {"Agent": {}}})"}})
    {
    }

    void SetUp() override
    {
        Begin({0, 0, 0});
        AddFloor({0, 0, 0}, 40, 40).Bake();
        // Nine units from the goose's start, so that following him takes a real walk.
        hero->Teleport({0, 0, -9});
        // The page can't name a path in the scene, so "parts" adds the FollowPathBehaviour to the
        // state Walks from outside. Only waypoint B has a waitTime, so the goose stops there for 1
        // second and passes A without resting.
        SceneObject& pond = Make(R"({"name": "Pond", "children": [
            {"name": "Goose", "components": {"NavigationAgent": {}, "CharacterMoverNavmesh": {"rotationObject": "Goose"}},
                "children": [{"name": "Mind", "template": "minds/Goose",
                    "parts": {"Walks": {"components": {"FollowPathBehaviour": {"pathFollower": "Way"}}}}}]},
            {"name": "Way", "components": {"Path": {"waypoints": ["Way/A", "Way/B"]}, "PathFollowController": {"path": "Way"}},
                "children": [{"name": "A", "position": [0, 0, 3]},
                    {"name": "B", "position": [4, 0, 3], "components": {"WaitPathNodeData": {"waitTime": 1}}}]}]})");
        bird = pond.Find("Goose");
        Frames(3);
        BeginLevel(pond);
    }

    std::string State() const
    {
        // The mind sits on a child of the bird. The current state is used without a check, so the
        // mind must have entered one before this is called.
        return bird->GetInChildren<AIController>(true)->curentState()->object().name();
    }

    SceneObject* bird = nullptr;
};

TEST_F(BehavioursTest, WalksItsPathAndRestsWhereAWaypointSaysSo)
{
    // Bounded, so that a goose that never stops fails the test instead of hanging it.
    for (int i = 0; i < 200 && State() == "Walks"; ++i)
        Frames();
    EXPECT_NEAR(bird->transform().position().x, 4, 0.3f);
    // B waits 1 second: after 0.9 the goose still rests, after 1.2 it walks again.
    Play(0.9f);
    EXPECT_EQ(State(), "Rests");
    Play(0.3f);
    EXPECT_EQ(State(), "Walks");
    Play(0.4f);
    // After B at x = 4 the way leads to A at x = 0, so a falling x shows that the path went on; a
    // goose sent to B again would have stayed near 4.
    EXPECT_LT(bird->transform().position().x, 3) << "on to the next, not back to the first";
}

TEST_F(BehavioursTest, WaitsFollowsAndLeavesOneEggInAGame)
{
    Messenger::Dispatch(NLightning{});
    Frames();
    EXPECT_EQ(State(), "Hides");
    // Just short of the 2 seconds, so the goose must still be hiding.
    Play(1.8f);
    EXPECT_EQ(State(), "Hides");
    for (int i = 0; i < 400 && bird->activeSelf(); ++i)
        Frames();
    // Being gone means inactive, not destroyed, so the reference stays good and the goose can be
    // woken below.
    EXPECT_FALSE(bird->activeSelf());
    EXPECT_LT(glm::distance(bird->transform().position(), hero->transform().position()), 1.5f);
    // The egg is found by the guid that the page gave it.
    EXPECT_TRUE(Agent::TryGetAgent("egg"));

    bird->SetActive(true);
    bird->GetInChildren<AIController>(true)->ResetAI();
    Messenger::Dispatch(NLightning{});
    for (int i = 0; i < 400 && bird->activeSelf(); ++i) {
        Frames();
        // Sends the signal again when the goose is found walking, so the second round doesn't
        // depend on the first signal being heard right after the reset.
        if (State() == "Walks")
            Messenger::Dispatch(NLightning{});
    }
    EXPECT_FALSE(bird->activeSelf());
    // The goose has gone through Lays a second time, yet there is still one egg, because its guid
    // is known already.
    EXPECT_EQ(Scenes::GetAll<Agent>().size(), 1u);
}

TEST_F(BehavioursTest, StandsWhereItHasComeNearTheHero)
{
    // The dog starts 9 units from the hero. It has to stop about 2 away, as its followDistance
    // says; 1.7 leaves room for braking.
    SceneObject& dog = Make(R"({"name": "Dog", "position": [9, 0, -9], "components": {"NavigationAgent": {},
        "CharacterMoverNavmesh": {"rotationObject": "Dog"}}, "children": [{"template": "minds/Dog"}]})");
    BeginLevel(dog);
    Play(10);
    EXPECT_EQ(dog.GetInChildren<AIController>(true)->curentState()->object().name(), "Sits");
    EXPECT_GT(glm::distance(dog.transform().position(), hero->transform().position()), 1.7f);
}

TEST_F(BehavioursTest, LeavesAThingOnceInAGame)
{
    auto lay = [this](const Json& saved) {
        // The guid is the same at each call, so the second nest counts as the first one loaded
        // again.
        SceneObject& nest = Make(R"({"name": "Nest", "components": {"GuidComponent": {"guid": "nest"},
            "SpawnableSpawnerBehaviour": {"spawnableTemplate": "asset:templates/spawnables/Pumpkin"}}})");
        Scenes::Named("Ground")->Adopt(nest);
        BeginLevel(nest, saved);
        // Entering the state twice must leave only one pumpkin. The goose's mind is lent because
        // the call needs some controller.
        for (int i = 0; i < 2; ++i)
            nest.Get<IAIBehaviour>()->OnEnterState(*bird->GetInChildren<AIController>(true), nullptr,
                                                   nullptr);
        return SavedState(nest);
    };
    Json saved = lay({});
    EXPECT_EQ(Scenes::GetAll<Spawnable>().size(), 1u);
    lay(saved);
    // The first nest and its pumpkin are still in the scene, so a count of 1 means that the second
    // nest laid nothing.
    EXPECT_EQ(Scenes::GetAll<Spawnable>().size(), 1u);
}

TEST_F(BehavioursTest, ACharacterKnowsItsHomeAfterALoad)
{
    // The return type is written out because a lambda would otherwise return the object by value.
    auto begin = [](const char* x, const Json& saved) -> SceneObject& {
        SceneObject& dog =
            Make((R"({"name": "Dog", "position": [)" + std::string(x) + R"(, 0, 0], "components": {
            "GuidComponent": {"guid": "dog"}, "OriginalPositionProvider": {}}})")
                     .c_str());
        BeginLevel(dog, saved);
        return dog;
    };
    SceneObject& dog = begin("1", {});
    dog.transform().SetPosition({5, 0, 0});
    // Home was fixed at x = 1 when the level began, and moving the dog to 5 doesn't shift it.
    EXPECT_EQ(dog.Get<IPositionProvider>()->position().x, 1);
    // The second dog is made at x = 5, so an answer of 1 can only come from the saved state.
    EXPECT_EQ(begin("5", SavedState(dog)).Get<IPositionProvider>()->position().x, 1);
}
