/*
 * Tests the map panel with real quest data: which places it marks, the note that a marker opens,
 * and the arrow that leads to a followed task. The fixture builds the quest and map panels and the
 * arrow under one UI object, on cleared save data. Tests change a task's status in the save data,
 * open the map and trigger a marker, then check that note and arrow follow later changes of the
 * data.
 */
#include "core/messages/StoryMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/ObjectBuilder.h"
#include "engine/render/Camera.h"
#include "engine/text/Label.h"
#include "levels/screens/UIController.h"
#include "progress/quests/QuestManager.h"
#include "progress/quests/QuestSaveDataManager.h"
#include "progress/quests/QuestSettings.h"
#include "screens/tabs/QuestPanel.h"
#include "screens/tabs/map/MapController.h"
#include "screens/tabs/map/MapPanel.h"
#include "screens/tabs/map/MapQuestInfo.h"
#include "screens/tabs/map/MapQuestMarker.h"
#include "ui/UIWorld.h"

/// The game's own book, with its quests.
class MapTest : public UIWorld {
protected:
    MapTest()
    {
        Files::SetContent(CONTENT_DIR);
        PersistentDataManager::ClearData();
        // Comes after the save data is cleared and before the panels are made, so that they find
        // the quests in their first state.
        QuestManager::Initialise(QuestMasterSettings::instance());
        ObjectBuilder builder("test");
        SceneObject& made = builder.Add(Json::Parse(
            R"({"name": "UI", "components": {"Canvas": {}, "UIController": {}}, "children": [
                {"template": "templates/screens/Quests"}, {"template": "templates/screens/Map"},
                {"template": "templates/ui/Quest Direction"}]})"));
        builder.Finish();
        made.Awaken();
        Frames(2);
        map = UIController::Find<MapPanel>();
        made.GetInChildren<MapController>()->SetMap("Valley");
        arrow = made.Find("Quest Direction/Arrow");
    }

    static void Set(const char* task, QuestTaskStatus status)
    {
        QuestSaveDataManager::SetQuestTaskStatus(quest, task, status);
    }

    void Open()
    {
        UIController::instance()->OpenPanel(map, false);
        Play(0.5f);
    }

    /// The places that are marked.
    std::string Marked() const
    {
        // Each name ends with a full stop and a space, so one marker gives "Windmill. " and none
        // gives an empty string. Comparing the whole string also catches markers that shouldn't be
        // there.
        std::string names;
        for (MapQuestMarker* marker : map->object().GetAllInChildren<MapQuestMarker>())
            names += marker->name() + ". ";
        return names;
    }

    static constexpr const char* quest = "An Answer from the North";
    Ref<MapPanel> map;
    Ref<SceneObject> arrow;
};

TEST_F(MapTest, MarksWhatIsToBeDoneAndLeadsThere)
{
    Open();
    EXPECT_EQ(Marked(), "");
    EXPECT_FALSE(map->IsQuestOnMap(quest));
    UIController::instance()->OnCancel(false);
    Set("Ask the miller", QuestTaskStatus::Unlocked);
    // The answer follows the task's status at once, even though the map was told to close just
    // before.
    EXPECT_TRUE(map->IsQuestOnMap(quest));
    Play(0.5f);
    Open();
    EXPECT_EQ(Marked(), "Windmill. ");

    map->object().GetInChildren<MapQuestMarker>()->TriggerMapQuestInfo();
    Play(0.5f);
    const MapQuestInfo& note = *map->mapQuestInfo();
    EXPECT_TRUE(note.isShowing());
    EXPECT_EQ(note.object().Find("Title")->Get<Label>()->text(), "Ask the miller for the song of the gate");
    EXPECT_TRUE(arrow->activeSelf());
    // The question has an effect: while the note shows, the answer is no and the note begins to
    // close. Half a second later it is gone and the same question is answered with yes. Asking
    // once more here would change what is tested.
    EXPECT_FALSE(map->CanCloseWithCancel()) << "first the note";
    Play(0.5f);
    EXPECT_FALSE(note.isShowing());
    EXPECT_TRUE(map->CanCloseWithCancel());

    // Unlocking a second task of the same quest leaves the arrow alone; it goes only when the task
    // that was followed is completed, and the note then forgets its quest too.
    Set("Read the song", QuestTaskStatus::Unlocked);
    EXPECT_TRUE(arrow->activeSelf()) << "another task";
    Set("Ask the miller", QuestTaskStatus::Completed);
    EXPECT_FALSE(arrow->activeSelf());
    EXPECT_EQ(note.currentQuestId(), "");
}

TEST_F(MapTest, FollowsNoQuestOfAnotherGame)
{
    Set("Ask the miller", QuestTaskStatus::Unlocked);
    Open();
    map->object().GetInChildren<MapQuestMarker>()->TriggerMapQuestInfo();
    EXPECT_EQ(map->mapQuestInfo()->currentQuestId(), quest);
    // Clearing the data must reach the note without the map being closed or opened again.
    PersistentDataManager::ClearData();
    EXPECT_EQ(map->mapQuestInfo()->currentQuestId(), "");
}

TEST_F(MapTest, TheArrowPointsToWhatIsOutOfSight)
{
    Camera& camera = SceneObject::Create("Camera").Add<Camera>(); // looks north
    struct Case {
        Vector3 place;
        Vector2 way; // on the screen; none in sight
    };
    // An empty way stands for a place in sight, where the arrow has to be hidden. The two places
    // with z = -10 are behind the camera, where a plain projection would swap left and right; the
    // arrow must still point to the side on which they lie.
    for (const Case& each : {Case{{0, 0, 10}, {0, 0}}, Case{{100, 0, 10}, {1, 0}}, Case{{-100, 0, 10}, {-1, 0}},
                             Case{{-100, 0, -10}, {-1, 0}}, Case{{100, 0, -10}, {1, 0}}, Case{{0, 50, 10}, {0, 1}}}) {
        // The arrow is put where a place straight ahead appears on the screen, so the expected
        // ways are measured from there: 100 to the east is {1, 0}, 50 up is {0, 1}.
        arrow->transform().SetPosition(Vector3(Vector2(camera.WorldToScreen({0, 0, 10})), 0));
        Messenger::Dispatch(CTriggerQuestDirection{.show = true, .worldPos = each.place});
        Frames();
        EXPECT_EQ(arrow->activeSelf(), each.way != Vector2(0)) << each.place.x << " " << each.place.z;
        if (arrow->activeSelf()) {
            // The arrow's own up axis is its pointing direction, compared with a little room
            // because perspective and rotation are not exact.
            EXPECT_LT(glm::distance(Vector2(arrow->transform().up()), each.way), 0.02f)
                << each.place.x << " " << each.place.z;
        }
    }
}
