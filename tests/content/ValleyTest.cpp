#include "core/level/LevelSettings.h"
#include "core/level/LevelSpawnPoint.h"
#include "engine/World.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"

/// The valley as it is authored, with all its chunks.
class ValleyTest : public World {
protected:
    ValleyTest()
    {
        const auto& valley = *Assets::Load<ChunkedLevelSettings>("Valley");
        Open(valley.sceneParent());
        for (const LevelChunkData& chunk : valley.chunks()) {
            SceneObject& root = *Open(chunk.scene).roots().front();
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
        Scenes::Load(name);
        while (Scenes::isLoading())
            Frames();
        return *Scenes::Named(name);
    }

    std::vector<LevelSpawnPoint*> spawnPoints;
    Vector3 start{0};
};

TEST_F(ValleyTest, EveryPlaceCanBeWalkedTo)
{
    EXPECT_EQ(Log::contentProblems(), 0);
    EXPECT_GE(spawnPoints.size(), 10u);
    NavigationPath path;
    for (const LevelSpawnPoint* point : spawnPoints) {
        Vector3 place = point->transform().position();
        EXPECT_LT(Navigation::Nearest(place, 1).distance, 0.15f) << point->object().path();
        EXPECT_TRUE(Navigation::FindPath(start, place, {}, path)) << point->object().path();
        EXPECT_EQ(path.status, PathStatus::Complete) << point->object().path();
    }
}

TEST_F(ValleyTest, StonesInTheStreamAndStepsToTheWindmillAreAJumpApart)
{
    std::vector<Vector3> stones = {
        {-25, 0.4f, 36}, {-25, 0, 39.2f}, {-24.7f, 0, 41.2f}, {-25.1f, 0, 43.2f}, {-25, 0.4f, 46}};
    const Transform& hill = Scenes::FindObject("Hill Steps")->transform();
    std::vector<Vector3> steps = {hill.ToWorld({0, 0, -17})};
    for (int i = 0; i < 6; ++i)
        steps.push_back(hill.ToWorld({0, 0.62f * float(i + 1), -14.7f + 1.4f * float(i)}));
    steps.push_back(hill.ToWorld({0, 4.1f, -5.5f}));

    for (const std::vector<Vector3>& way : {stones, steps})
        for (size_t i = 1; i < way.size(); ++i) {
            EXPECT_TRUE(Navigation::Nearest(way[i], 0.3f)) << i;
            Vector3 from = Navigation::Raycast(way[i - 1], way[i]).position;
            Vector3 to = Navigation::Raycast(way[i], way[i - 1]).position;
            EXPECT_LT(glm::distance(Vector2(from.x, from.z), Vector2(to.x, to.z)), 2) << i;
            EXPECT_LT(to.y - from.y, 1) << i;
        }
    EXPECT_FALSE(Navigation::Nearest({-37, -0.7f, 42}, 1)); // the pond
}
