/*
 * Compares the quest markers on the map with the places in the valley's scene that share their
 * names. A place's position is expressed through the reference locations around it, and the same
 * mixture of their spots on the map tells where the marker should be. A marker with no place of
 * its name, or a needed location that the map lacks, ends the test.
 */
#include "core/levels/LevelSettings.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/object/Scene.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/map/MapPlaces.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "screens/tabs/map/MapUI.h"

static Vector2 FromAbove(const Component& place)
{
    Vector3 position = place.transform().position();
    return {position.x, position.z};
}

TEST_F(World, QuestsAreMarkedOnTheMapWhereTheyHappen)
{
    Scenes::Load(Assets::Load<ChunkedLevelSettings>("Valley")->sceneParent());
    while (Scenes::isLoading())
        Frames();
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.Add<Canvas>();
    auto& map = *Clone(*Assets::Load<SceneObject>("templates/map/Valley"), &canvas).Get<MapUI>();

    std::vector<MapReferenceLocation*> known = Scenes::GetAll<MapReferenceLocation>();
    // In the order of known, as Around answers with indexes into this list that are then used for
    // both.
    std::vector<Vector2> points;
    for (const MapReferenceLocation* each : known)
        points.push_back(FromAbove(*each));

    std::vector<MapQuestMarker*> markers = map.object().GetAllInChildren<MapQuestMarker>(true);
    EXPECT_FALSE(markers.empty());
    for (const MapQuestMarker* marker : markers) {
        const QuestReferenceLocation* place = nullptr;
        for (const QuestReferenceLocation* each : Scenes::GetAll<QuestReferenceLocation>())
            if (each->name() == marker->name())
                place = each;
        ASSERT_TRUE(place) << marker->name() << " is no place in the valley";
        Vector3 onMap{0};
        // Corners at 100 and 200 across, with weights of 0.25 and 0.75, put the place at 175.
        for (auto [point, weight] : MapPlaces::Around(FromAbove(*place), points)) {
            std::optional<Vector3> corner = map.TryGetLocation(known[point]->name());
            ASSERT_TRUE(corner) << known[point]->name() << " is not on the map";
            onMap += weight * *corner;
        }
        EXPECT_LT(glm::distance(onMap, marker->transform().position()), 70)
            << marker->name(); // neighbours keep clear of each other
    }
}
