/*
 * Checks that the valley can be walked, first as bare scenes and then as a running game. One
 * fixture opens the parent scene and every chunk, puts the chunks in place and gathers their spawn
 * points, and its tests question the navigation directly. The other creates the managers, starts a
 * new game and runs frames until the level is ready, so that its tests can spawn a pumpkin or
 * steer the hero by the stick.
 */
#include "core/levels/LevelSettings.h"
#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/input/InputFeed.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "input/InputManager.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "levels/doors/LevelLoader.h"
#include "levels/doors/LevelSpawnPoint.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

#include <set>

/// The valley as it is authored, with all its chunks.
class ValleyTest : public World {
protected:
    ValleyTest()
    {
        const auto& valley = *Assets::Load<ChunkedLevelSettings>("Valley");
        Open(valley.sceneParent());
        for (const LevelChunkData& chunk : valley.chunks()) {
            // Only the first root is moved and searched, so whatever belongs to a chunk has to
            // hang below it.
            SceneObject& root = *Open(chunk.scene).roots().front();
            // Must happen before the spawn points are read, or their positions would lack the
            // chunk's offset.
            root.transform().SetPosition(valley.PositionOf(chunk.position()));
            for (LevelSpawnPoint* point : root.GetAllInChildren<LevelSpawnPoint>()) {
                spawnPoints.push_back(point);
                if (point->spawnPointName().empty())
                    start = point->transform().position();
            }
        }
    }

    static Scene& Open(const std::string& name)
    {
        // Loading goes on over several frames, so they have to run before the scene can be looked
        // up by its name.
        Scenes::Load(name);
        while (Scenes::isLoading())
            Frames();
        return *Scenes::Named(name);
    }

    std::vector<LevelSpawnPoint*> spawnPoints;
    // Place of the spawn point without a name, where every path begins. With several of them the
    // last one counts, and with none it stays at the origin.
    Vector3 start{0};
};

TEST_F(ValleyTest, EveryPlaceCanBeWalkedTo)
{
    EXPECT_EQ(Log::contentProblems(), 0);
    EXPECT_GE(spawnPoints.size(), 10u);
    for (NavigationObstacle* each : Scenes::GetAll<NavigationObstacle>())
        each->SetEnabled(false); // the tale opens all ways in the end
    Frames(2);
    NavigationPath path;
    for (const LevelSpawnPoint* point : spawnPoints) {
        Vector3 place = point->transform().position();
        EXPECT_LT(Navigation::Nearest(place, 1).distance, 0.15f) << point->object().path();
        // Finding a path isn't enough: its status must also be complete, so one that ends short of
        // the spawn point fails.
        EXPECT_TRUE(Navigation::FindPath(start, place, {}, path)) << point->object().path();
        EXPECT_EQ(path.status, PathStatus::Complete) << point->object().path();
    }
}

TEST_F(ValleyTest, StonesInTheStreamAndStepsToTheWindmillAreAJumpApart)
{
    // Stones are given in world coordinates, the steps below in those of the hill, so the steps
    // follow when the hill is moved, but the stones must be changed here by hand.
    std::vector<Vector3> stones = {
        {-25, 0.4f, 36}, {-25, 0, 39.2f}, {-24.7f, 0, 41.2f}, {-25.1f, 0, 43.2f}, {-25, 0.4f, 46}};
    const Transform& hill = Scenes::FindObject("Hill Steps")->transform();
    std::vector<Vector3> steps = {hill.ToWorld({0, 0, -17})};
    // Runs from height 0.65 at z -14.7 up to height 3.9 at z -7.7.
    for (int i = 0; i < 6; ++i)
        steps.push_back(hill.ToWorld({0, 0.65f * float(i + 1), -14.7f + 1.4f * float(i)}));
    steps.push_back(hill.ToWorld({0, 4.16f, -6}));

    for (const std::vector<Vector3>& way : {stones, steps})
        for (size_t i = 1; i < way.size(); ++i) {
            EXPECT_TRUE(Navigation::Nearest(way[i], 0.3f)) << i;
            // Walks along the navigation from each side towards the other, so the two ends are the
            // facing edges and what lies between them is the jump. The first two stones are 3.2
            // apart from centre to centre, so more than 1.2 of that must be walkable.
            Vector3 from = Navigation::Raycast(way[i - 1], way[i]).position;
            Vector3 to = Navigation::Raycast(way[i], way[i - 1]).position;
            EXPECT_LT(glm::distance(Vector2(from.x, from.z), Vector2(to.x, to.z)), 2) << i;
            // Only climbing is limited; a drop gives a negative number and passes.
            EXPECT_LT(to.y - from.y, 1) << i;
        }
    EXPECT_FALSE(Navigation::Nearest({-37, -0.7f, 42}, 1)); // the pond
}

/// The game itself, which begins in the valley.
class ValleyPlayedTest : public World {
protected:
    ValleyPlayedTest()
    {
        SceneObject& managers = SceneObject::Create("Managers");
        Scenes::Keep(managers);
        managers.Add<GameManager>();
        managers.Add<LevelManager>();
        managers.Add<SpawnManager>();
        InputManager::instance();
        SaveManager::NewGame(0);
        // Waits for a limited number of rounds. Googletest doesn't allow ASSERT in a constructor,
        // so a test that needs the level checks for itself that it is ready.
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
    }
};

TEST_F(ValleyPlayedTest, APumpkinPressedThroughTheGroundComesUpAgain)
{
    for (float height : {-0.5f, -2.f}) { // something solid lies between them
        // Both places lie below zero, and three seconds later the pumpkin must be above 0.5.
        Vector3 place{12, height, 9};
        const Spawnable* pumpkin =
            SpawnManager::Spawn("Pumpkin", place, Math::identity, "", LevelManager::GetSpawnParentAt(place));
        ASSERT_TRUE(pumpkin);
        Play(3);
        EXPECT_GT(pumpkin->transform().position().y, 0.5f) << height;
    }
}

/// Somebody pushes the stick at random.
TEST_F(ValleyPlayedTest, TheHeroRoamsForTenMinutesAndNeverSticksNorLeavesTheGround)
{
    auto* hero = Scenes::Get<PlayerCharacter>();
    ASSERT_TRUE(hero && LevelManager::isReady());
    CharacterMoverNavmesh& mover = *hero->mover();
    // Going through a door could change the level and take away the hero and the mover held here
    // for all ten rounds.
    for (LevelLoader* door : Scenes::GetAll<LevelLoader>())
        door->object().SetActive(false);

    Random::Seed(3);
    std::set<std::pair<int, int>> chunks;
    for (Vector3 from : {Vector3(0, 0, -8),
                         {0, 0, 90},
                         {40, 4.5f, 80},
                         {-40, 0, 76},
                         {-27, 0, 4},
                         {44, 0, 10},
                         {-30, 0, 28},
                         {42, 0, 28},
                         {0, 0, 60},
                         {0, 0, 30}}) {
        // Each start is only roughly right and is moved to the nearest walkable ground within 3.
        // Ten starts of sixty seconds make the ten minutes.
        hero->Teleport(Navigation::Nearest(from, 3).position, Math::identity);
        Play(1);
        Vector3 push{0};
        // Zero lets the first round choose a direction at once.
        double turnAt = 0;
        float stuckFor = 0;
        for (double end = Time::now() + 60; Time::now() < end;) {
            if (Time::now() >= turnAt) {
                push = Math::AngleAxis(Random::Range(0.0f, 360.0f), Math::up) * Math::forward;
                InputFeed::Set("<Gamepad>/leftStick", Vector2(push.x, push.z));
                turnAt = Time::now() + Random::Range(0.3f, 5.0f);
                // Gives the new direction a frame to take effect before movement is measured, so a
                // turn isn't mistaken for standing still.
                Frames();
            }
            Vector3 before = mover.position();
            Frames();
            Vector3 place = mover.position();
            // Chunks are counted as squares of 40 centred on multiples of 40: x -27 and z 4 give
            // -0.675 and 0.1, hence chunk (-1, 0).
            chunks.insert({Math::Round(place.x / 40), Math::Round(place.z / 40)});
            // A bee may hold him for a while.
            bool isStuck = hero->interactionBlocker()->IsAllowed(PlayerInteraction::Move) &&
                           !mover.isJumping() && glm::distance(place, before) < 0.005f &&
                           !Navigation::Raycast(before, before + push * 0.5f);
            // Adds up only over frames in a row; a single one in which he moves, jumps, is held or
            // faces an edge within half a unit starts the count again.
            stuckFor = isStuck ? stuckFor + Time::delta() : 0;
            ASSERT_LT(stuckFor, 0.8f) << place.x << " " << place.y << " " << place.z;
            // In a jump he may leave the ground, so the distance counts as zero until he lands.
            float offGround = mover.isJumping() ? 0 : Navigation::Nearest(place, 5).distance;
            ASSERT_LT(offGround, 0.01f) << place.x << " " << place.z;
        }
    }
    EXPECT_GE(chunks.size(), 9u); // all, and maybe the land beyond the north gate
    Scenes::Quit();
}
