#pragma once

#include "core/save/SaveManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/input/InputFeed.h"
#include "engine/navigation/NavigationWorldTest.h"
#include "engine/run/Log.h"
#include "input/InputManager.h"
#include "levels/GameManager.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

#include <map>

/// The game's own hero in an empty level. Ground is added by the tests.
class HeroWorld : public NavigationWorldTest {
protected:
    /// With files of the test's own, or in place of the game's.
    explicit HeroWorld(const std::map<std::string, std::string>& files = {})
    {
        Author({
            {"catalogue.json",
             R"({"folders": {"Assets/1. Scenes/": "scenes/", "Assets/6. Settings/": "settings/", "": "levels/"}})"},
            {"settings/Game Settings.asset.json",
             R"({"type": "GameSettings", "playerTemplate": "asset:templates/Hero", "startLevel": {"level": "Ground"}})"},
            {"settings/Tunes/TuneSettings.asset.json", R"({"type": "TuneSettings"})"},
            {"levels/Ground.asset.json", R"({"type": "SingleLevelSettings", "scene": "Ground"})"},
            {"scenes/Levels/Ground.scene.json", R"({"objects": []})"},
        });
        for (const char* used : {"templates", "input", "settings", "meshes", "materials", "animations", "art",
                                 "items", "carryables", "fonts"})
            std::filesystem::copy(Files::Path(CONTENT_DIR) / used, Files::content() / used,
                                  std::filesystem::copy_options::recursive |
                                      std::filesystem::copy_options::skip_existing);
        for (const auto& [name, text] : files)
            Files::Write(Files::content() / name, text);
        SceneObject& managers = SceneObject::Create("Managers");
        managers.Add<GameManager>();
        managers.Add<LevelManager>();
        managers.Add<SpawnManager>();
        InputManager::instance();
    }

    ~HeroWorld() override { Scenes::Quit(); }

    /// The level begins, and the hero stands at a place.
    void Begin(Vector3 place)
    {
        std::vector<SceneObject*> kept = Scenes::active().roots(); // the load clears the scene
        for (SceneObject* each : kept)
            Scenes::Keep(*each);
        SaveManager::NewGame(0);
        for (int i = 0; i < 500 && !LevelManager::isReady(); ++i)
            Frames();
        hero = Scenes::Get<PlayerCharacter>();
        ASSERT_TRUE(hero && LevelManager::isReady());
        ASSERT_EQ(Log::contentProblems(), 0);
        mover = hero->mover();
        hero->Teleport(place, Math::identity);
        Frames(40);
    }

    static void Push(Vector2 direction) { InputFeed::Set("<Gamepad>/leftStick", direction); }

    /// How far the hero is from where it could stand.
    float OffGround() const
    {
        NavigationPoint ground = Navigation::Nearest(mover->position(), 5);
        return ground ? ground.distance : 5;
    }

    PlayerCharacter* hero = nullptr;
    CharacterMoverNavmesh* mover = nullptr;
};
