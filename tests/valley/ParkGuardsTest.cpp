/*
 * Drives the hero around the park with a random gamepad stick for fifteen minutes on the engine's
 * clock, once per seed, and checks the guards after each step. SetUp starts a new game from a copy
 * of the content. The test body then moves the stick, notes the hero's position in a short trail
 * and hands each guard to Watch, which compares him with his own record. When a guard becomes
 * startled, Watch has the trail tested for a clear line of sight. Catches and resets are counted
 * through messages and compared at the end.
 */
#include "ai/minds/AIController.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "core/messages/ParkMessages.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/World.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/run/Log.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "input/InputManager.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "levels/doors/LevelLoader.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "player/PlayerCharacter.h"
#include "story/parks/Park.h"

#include <deque>
#include <map>

/// The park as it is authored, and a hero who strolls through it without a thought.
class ParkGuardsTest : public World, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        // The content is copied first, so that writing other game settings, with Quiet Garden as
        // the start level, leaves the authored files alone.
        std::filesystem::create_directories(folder);
        std::filesystem::copy(CONTENT_DIR, folder / "content", std::filesystem::copy_options::recursive);
        Files::SetContent(folder / "content");
        Files::Write(folder / "content/settings/Game Settings.asset.json", R"({"type": "GameSettings",
            "playerTemplate": "templates/Hero", "startLevel": {"level": "Quiet Garden"}})");
        SceneObject& managers = SceneObject::Create("Managers");
        Scenes::Keep(managers);
        managers.Add<GameManager>();
        managers.Add<LevelManager>();
        managers.Add<SpawnManager>();
        InputManager::instance();
        // Seeded before the new game begins, so that random draws made while the level loads
        // repeat with the seed as well.
        Random::Seed(uint64_t(GetParam()));
        SaveManager::NewGame(0);
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        // Fetched once and used for the whole stroll, so the hero must not be replaced by a change
        // of level; that is why the doors go.
        hero = Scenes::Get<PlayerCharacter>();
        park = Scenes::Get<Park>();
        ASSERT_TRUE(hero && park && LevelManager::isReady());
        for (LevelLoader* door : Scenes::GetAll<LevelLoader>()) // he strolls nowhere else
            DestroyNow(&door->object());
        Messenger::AddListener<NParkGuardCaughtPlayer, &ParkGuardsTest::Ear::OnCaught>(&ear);
        Messenger::AddListener<NParkReset, &ParkGuardsTest::Ear::OnReset>(&ear);
    }
    void TearDown() override { Scenes::Quit(); }

    struct Ear : Object {
        void OnCaught() { ++caught; }
        void OnReset() { ++reset; }
        int caught = 0, reset = 0;
    } ear;

    /// What a guard is about, and since when he doesn't get on with it.
    struct Watched {
        std::string state;
        double since = 0;
        // Moves along only when the guard is more than 0.5 away from it, so trembling on the spot
        // doesn't count as walking, while slow steps add up.
        Vector3 place{0};
        double restsSince = 0;
        bool hasSeenHero = false; // since he was calm
    };

    void Watch(ParkGuardNewAI& guard);
    void ExpectInSight(ParkGuardNewAI& guard) const;

    PlayerCharacter* hero = nullptr;
    Park* park = nullptr;
    std::deque<Vector3> trail; // of the hero, in the last moments
    std::map<ParkGuardNewAI*, Watched> guards;
};

/// Whoever is startled by the hero could see him just before: near enough, and with no hedge between them.
void ParkGuardsTest::ExpectInSight(ParkGuardNewAI& guard) const
{
    Vector3 eye = guard.mover()->position() + Math::up;
    // One clear view from the last ten positions is enough, since the hero may have slipped behind
    // a hedge by the time the new state is noticed.
    bool wasInSight = std::any_of(trail.begin(), trail.end(), [&](Vector3 place) {
        Vector3 way = place + Math::up - eye;
        float distance = glm::length(way);
        return distance < 6.6f &&
               !Physics::RayCast({eye, Math::Normalize(way)}, distance, {Layers::Mask("Wall")});
    });
    EXPECT_TRUE(wasInSight) << guard.name() << " sees through walls";
}

void ParkGuardsTest::Watch(ParkGuardNewAI& guard)
{
    // A guard met for the first time gets an empty state, so his first real one counts as a change
    // and starts his clock.
    Watched& watched = guards[&guard];
    if (!guard.ai()->curentState())
        return; // he begins anew
    const std::string& state = guard.ai()->curentState()->object().name();
    if (state != watched.state) {
        // Must come before the old state is overwritten. A guard who was searching may be startled
        // again without this check.
        if (state == "Startled" && watched.state != "Searches")
            ExpectInSight(guard);
        // Walks, Startled, Scolds passes, because Startled sets the flag and Scolds keeps it.
        // Walks, Scolds fails, because walking has cleared it.
        watched.hasSeenHero =
            state != "Walks" && (watched.hasSeenHero || state == "Startled" || state == "Chases");
        EXPECT_TRUE(state != "Scolds" || watched.hasSeenHero)
            << guard.name() << " catches whom he hasn't seen";
        watched.state = state;
        watched.since = Time::now();
    }
    bool isCalm = state == "Walks";
    // The forty seconds count for one state at a time: going from Chases to Searches starts them
    // anew. Walking has practically no limit.
    EXPECT_LT(Time::now() - watched.since, isCalm ? 1e9 : 40) << guard.name() << " never gives up: " << state;

    Vector3 place = guard.mover()->position();
    if (glm::distance(place, watched.place) > 0.5f) {
        watched.place = place;
        watched.restsSince = Time::now();
    }
    bool keepsPost = guard.name() == "Bandstand Guard";
    EXPECT_TRUE(keepsPost || Time::now() - watched.restsSince < 30) << guard.name() << " is stuck: " << state;
}

TEST_P(ParkGuardsTest, GuardsAreFairHoweverTheHeroStrolls)
{
    constexpr double duration = 15 * 60;
    double end = Time::now() + duration, turn = 0;
    while (Time::now() < end && !HasFailure()) {
        if (Time::now() >= turn) {
            // Mostly up into the park; sometimes he rests.
            float angle = glm::radians(Random::Range(0.0f, 360.0f));
            Vector2 way{std::sin(angle), std::cos(angle) + 0.15f};
            InputFeed::Set("<Gamepad>/leftStick", Random::Range(0, 5) ? way : Vector2(0));
            turn = Time::now() + Random::Range(0.5f, 4.0f);
        }
        Frames();
        // Noted before the guards are watched, so the trail already holds the position of this
        // step.
        trail.push_back(hero->mover()->position());
        if (trail.size() > 10)
            trail.pop_front();
        for (ParkGuardNewAI* guard : Scenes::GetAll<ParkGuardNewAI>())
            Watch(*guard);
    }
    EXPECT_EQ(guards.size(), 3u);
    EXPECT_GT(ear.caught, 0) << "he never met them";
    // Time may run out between a catch and its reset, so five catches with four resets pass, but
    // five with three fail.
    EXPECT_LE(ear.caught - ear.reset, 1);
    RecordProperty("caught", ear.caught);
}

// The end is left out, so the seeds are 1 to 4.
INSTANTIATE_TEST_SUITE_P(Strolls, ParkGuardsTest, testing::Range(1, 5));
