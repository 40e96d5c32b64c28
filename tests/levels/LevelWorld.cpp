#include "levels/LevelWorld.h"

#include "engine/object/Describe.h"
#include "engine/run/Restart.h"
#include "levels/doors/LevelLoader.h"

COMPONENT(Wanderer);
COMPONENT(Counting).base<Saver>();

static std::string Chunk(const std::string& x, const std::string& extra = "")
{
    return R"({"objects": [{"name": "Chunk )" + x + R"(", "components": {
        "SceneSaveDataContainer": {}, "LevelChunkManager": {"saveableContainer": "Chunk )" + x + R"(", "behaviours": ["Post )" + x + R"("]}},
        "children": [{"name": "Post )" + x + R"(", "components": {"GuidComponent": {"guid": "post-)" + x + R"("}, "Counting": {}}})" +
           extra + "]}]}";
}

LevelWorld::LevelWorld()
{
    std::string spawnPoint = R"(, {"name": "Start", "position": [1, 0, 2], "components": {"LevelSpawnPoint": {}}})";
    std::string gate = R"(, {"name": "Gate", "position": [3, 0, 3], "components": {"LevelSpawnPoint": {"spawnPointName": "Gate"}}})";
    std::string nest = R"(, {"name": "Nest", "position": [4, 0, 0], "components": {"GuidComponent": {"guid": "nest"}, "Spawner": {"spawnableID": "Nut"}}})";
    auto door = [](std::string to, std::string spawnPointName) {
        return R"(, {"name": "Door", "components": {"LevelLoader": {"targetLevel": "asset:)" + to + R"(", "targetSpawnPointName": ")" + spawnPointName + R"("}}})";
    };
    std::string chunks[3] = {Chunk("0", spawnPoint + door("02 Hut", "Gate")), Chunk("1"),
        Chunk("2", R"(, {"name": "Far", "position": [1, 0, 0], "components": {"LevelSpawnPoint": {"spawnPointName": "Far"}}},
            {"name": "Chest", "active": false, "children": [{"name": "Hidden Nut", "template": "templates/Nut"}]})")};
    std::string controls = *Files::Read(Files::Path(CONTENT_DIR) / "input/New Controls.controls");
    Author({
        {"input/New Controls.controls", controls.c_str()},
        {"catalogue.json", R"({"folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"},
                               "labels": {"Spawnables": ["templates/"]}})"},
        {"settings/Game Settings.asset.json", R"({"type": "GameSettings", "playerTemplate": "asset:Wanderer", "startLevel": {"level": "Valley"}})"},
        {"settings/JumpSettings.asset.json", R"({"type": "JumpSettings"})"},
        {"settings/Tunes/TuneSettings.asset.json", R"({"type": "TuneSettings"})"},
        {"settings/InspirationLevelSettings.asset.json", R"({"type": "InspirationLevelSettings"})"},
        {"Wanderer.template.json", R"({"name": "Wanderer", "components": {"Wanderer": {}}})"},
        {"templates/Nut.template.json", R"({"name": "Nut", "components": {"GuidComponent": {}, "Spawnable": {"spawnableID": "Nut"}, "Counting": {}}})"},
        {"Gate.template.json", R"({"components": {"GuidComponent": {}}, "children": [{"name": "Lever", "components": {"GuidComponent": {}, "Counting": {}}}]})"},
        {"Keeper.template.json", R"({"name": "Keeper", "components": {"IndependentSaveDataHandler": {"identifier": "kept", "saveables": ["Keeper/Lamp"]}},
            "children": [{"name": "Lamp", "components": {"GuidComponent": {"guid": "lamp"}, "Counting": {}}}]})"},
        {"levels/Valley.asset.json", R"({"type": "ChunkedLevelSettings", "sceneParent": "Valley Parent", "sceneStart": "Valley 0", "levelUnloadRectangle": [20, 20],
            "chunks": [{"x": 0, "y": 0, "scene": "Valley 0"}, {"x": 1, "y": 0, "scene": "Valley 1"}, {"x": 2, "y": 0, "scene": "Valley 2"}]})"},
        {"levels/02 Hut.asset.json", R"({"type": "SingleLevelSettings", "scene": "Hut", "areaGroups": [{"name": "Cellar", "scenes": ["Hut Cellar"]}]})"},
        {"scenes/Levels/Valley Parent.scene.json", R"({"objects": []})"},
        {"scenes/Levels/Valley 0.scene.json", chunks[0].c_str()},
        {"scenes/Levels/Valley 1.scene.json", chunks[1].c_str()},
        {"scenes/Levels/Valley 2.scene.json", chunks[2].c_str()},
        {"scenes/Levels/Hut.scene.json", (R"({"objects": [{"name": "Clock", "components": {"GuidComponent": {"guid": "clock"}, "Counting": {}}})" + gate + nest + door("Valley", "") + "]}").c_str()},
        {"scenes/Levels/Hut Cellar.scene.json", R"({"objects": [
            {"name": "Front Gate", "template": "Gate", "components": {"GuidComponent": {"guid": "front"}}},
            {"name": "Back Gate", "template": "Gate", "components": {"GuidComponent": {"guid": "back"}}}]})"},
    });
    Begin();
}

void LevelWorld::Begin()
{
    SceneObject& managers = SceneObject::Create("Managers");
    managers.Add<GameManager>();
    managers.Add<LevelManager>();
    managers.Add<SpawnManager>();
}

void LevelWorld::Restart()
{
    ::Restart();
    Begin();
}

void LevelWorld::GoThroughDoor()
{
    Scenes::Get<LevelLoader>()->Trigger();
    Play(1.1f); // it waits a second
    ASSERT_FALSE(LevelManager::isReady());
    UntilReady();
}
