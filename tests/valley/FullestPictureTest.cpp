/*
 * Measures the most draw calls and triangles that a frame takes over a level, and expects both to
 * stay below fixed limits. A test enters a level through a save text, gathers places on its
 * walkable ground, moves the player to each in turn, starts the storm there if the level has one,
 * and notes the cost of a frame. One fixture serves two suites: the first makes up a save from a
 * level's name, the second reads a whole one from a file.
 */
#include "core/levels/LevelSettings.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/math/Flat.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Scene.h"
#include "engine/render/Drawing.h"
#include "engine/render/Light.h"
#include "engine/window/Screen.h"
#include "levels/LevelManager.h"

/// What a phone can draw in time, all over the level and in the worst weather.
class FullestPictureTest : public World, public testing::WithParamInterface<const char*> {
protected:
    static constexpr int mostCalls = 150;
    static constexpr int64_t mostTriangles = 300'000;

    struct Fullest {
        int64_t amount = 0;
        Vector3 place{0};

        void Look(int64_t other, Vector3 at)
        {
            if (other > amount)
                *this = {other, at};
        }
    };

    void TearDown() override { Scenes::Quit(); }

    // For a level named Hut this is {"level": {"LevelIdentifier": "Hut", "Entry": true}}; settings
    // that can't be loaded give an empty text.
    static std::string Beginning(const std::string& level)
    {
        auto* settings = Assets::Load<LevelSettings>("levels/" + level);
        return settings
                   ? R"({"level": {"LevelIdentifier": ")" + settings->levelName() + R"(", "Entry": true}})"
                   : "";
    }

    void Enter(const std::string& save)
    {
        Files::SetPersistentData(folder / "data");
        Screen::SetSize(320, 180); // all is drawn, but quickly
        Scenes::Load("Main - Splash");
        Frames(600);
        SaveManager::LoadFromText(save);
        // Gives up after 3000 frames, so that a level that never gets ready fails below instead of
        // hanging.
        for (int i = 0; i < 3000 && !LevelManager::isReady(); ++i)
            Frames();
        ASSERT_TRUE(LevelManager::isReady());
        Frames(120);
    }

    /// Places all over the level's ground.
    static std::vector<Vector3> Places()
    {
        constexpr float apart = 8;
        std::vector<Vector3> places;
        for (const NavigationSurface* surface : Scenes::GetAll<NavigationSurface>()) {
            if (!surface->mesh())
                continue;
            Vector3 low = surface->mesh()->low(), high = surface->mesh()->high();
            // Begins 2 from the edge rather than 8, so that a narrow surface gets a place too: one
            // 3 wide has a row at 2.
            for (float z = low.z + apart / 4; z < high.z; z += apart)
                for (float x = low.x + apart / 4; x < high.x; x += apart) {
                    Vector3 wanted = surface->transform().ToWorld({x, (low.y + high.y) / 2, z});
                    // Asked from the middle of the mesh's height, it reaches as far as the whole
                    // height and 4 more, so ground at the top and bottom is found: 14 for a mesh
                    // 10 high.
                    NavigationPoint found = Navigation::Nearest(wanted, high.y - low.y + apart / 2);
                    // The nearest ground may lie far to the side, beyond an edge or a hole. What
                    // is 4 or more away is left to the neighbours in the grid, so that one spot
                    // isn't taken for many of them.
                    if (found && Math::FlatDistance(found.position, wanted) < apart / 2)
                        places.push_back(found.position);
                }
        }
        return places;
    }

    /// The thunderstorm that the level may have is at its height.
    static void Storm()
    {
        for (Animator* each : Scenes::GetAll<Animator>())
            if (each->name() == "Thunderstorm") {
                // Begins at 0.3 rather than at the start, so that a single frame is enough for the
                // rain to be full.
                each->Play("Rains", 0, 0.3f);
                Frames();
                EXPECT_EQ(Atmosphere::current().rain, 1);
            }
    }

    Drawing::Cost Look()
    {
        Drawing::SavePicture(folder / "picture.png");
        Frames();
        // Read only after the frame has run, as it tells of the last one drawn.
        return Drawing::LastCost();
    }

    void ExpectDrawnInTime(const char* level)
    {
        // Kept apart, as the most calls and the most triangles may be met at different places.
        Fullest calls, triangles;
        std::vector<Vector3> places = Places();
        ASSERT_FALSE(places.empty());
        for (Vector3 place : places) {
            Messenger::Dispatch(CTeleportPlayer{{}, place, {}});
            Storm();
            Frames(30);
            Drawing::Cost cost = Look();
            calls.Look(cost.calls, place);
            triangles.Look(cost.triangles, place);
        }
        std::printf("%s: at most %d draw calls, at %.0f %.0f, and %d triangles, at %.0f %.0f\n", level,
                    int(calls.amount), calls.place.x, calls.place.z, int(triangles.amount), triangles.place.x,
                    triangles.place.z);
        EXPECT_LT(calls.amount, mostCalls);
        EXPECT_LT(triangles.amount, mostTriangles);
    }
};

TEST_P(FullestPictureTest, IsDrawnInTime)
{
    Files::SetContent(CONTENT_DIR);
    Enter(Beginning(GetParam()));
    ExpectDrawnInTime(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Levels, FullestPictureTest,
                         testing::Values("Cellar", "Clearing", "Dabblemead", "Garden", "Guarded Yard", "Hut",
                                         "Lantern Park", "Night Wood", "Quiet Garden", "Spring", "Valley"),
                         [](const auto& level) {
                             std::string name = level.param;
                             // GoogleTest takes no spaces in the name of a test: "Guarded Yard"
                             // becomes GuardedYard.
                             std::erase(name, ' ');
                             return name;
                         });

using FullestTaleTest = FullestPictureTest;

/// With all who have come to the gate, in the rain and in the evening.
TEST_P(FullestTaleTest, IsDrawnInTime)
{
    Files::SetContent(CONTENT_DIR);
    Enter(Files::Read(std::string("tests/journeys/saves/") + GetParam() + ".json").value());
    ExpectDrawnInTime(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Valley, FullestTaleTest, testing::Values("Everybody Is Coming", "In the Evening"),
                         [](const auto& save) {
                             std::string name = save.param;
                             std::erase(name, ' ');
                             return name;
                         });
