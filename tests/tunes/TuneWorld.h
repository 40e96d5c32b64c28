/*
 * Gives tests a small authored game with a loaded level, and a list that records events by name.
 * The constructor writes the content, starts the level manager and lets frames pass until the
 * level is ready; the destructor quits the scenes.
 */
#pragma once

#include "core/levels/LevelSettings.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/assets/Assets.h"
#include "levels/LevelManager.h"
#include "tunes/TuneEmitter.h"
#include "tunes/TuneImpactEmitter.h"

#include <vector>

/// What was heard of events, in order.
struct Heard : std::vector<std::string> {
    /// Hears an event under a name.
    template <class... Args>
    void Note(Event<Args...>& event, const char* name)
    {
        // Keeps pointers to this list and to the name, so both must outlive the events and the
        // list must stay in place.
        event.Add(nullptr, [this, name](Args...) { push_back(name); });
    }
    std::vector<std::string> Take()
    {
        // The cast makes the exchange work on the plain vector, which is returned while this list
        // is left empty.
        return std::exchange(static_cast<std::vector<std::string>&>(*this), {});
    }
};

/// An empty level in which the game plays.
class TuneWorld : public World {
protected:
    /// A folder of the game's own content can come with it.
    explicit TuneWorld(const char* realFolder = nullptr)
    {
        Author({{"catalogue.json", R"({"folders": {"Assets/1. Scenes/": "", "Assets/6. Settings/": ""}})"},
                {"Tunes/TuneSettings.asset.json", R"({"type": "TuneSettings"})"},
                {"InspirationLevelSettings.asset.json", R"({"type": "InspirationLevelSettings"})"},
                {"Song.asset.json", R"({"type": "MinigameBeatsAndDots", "guid": "song"})"},
                {"Meadow.asset.json", R"({"type": "SingleLevelSettings", "scene": "Meadow Scene"})"},
                {"Meadow Scene.scene.json", R"({"objects": []})"}});
        // Null means that the authored files are all the content there is.
        if (realFolder)
            std::filesystem::copy(Files::Path(CONTENT_DIR) / realFolder, folder / "content" / realFolder,
                                  std::filesystem::copy_options::recursive);
        SceneObject::Create("Level Manager").Add<LevelManager>();
        LevelManager::LoadLevel(Assets::Load<LevelSettings>("Meadow"), {}, false);
        // The limit of 200 keeps a level that never gets ready from hanging the test. The check
        // below then fails, but the test body still runs.
        for (int i = 0; i < 200 && !LevelManager::isReady(); ++i)
            Frames();
        EXPECT_TRUE(LevelManager::isReady());
    }

    ~TuneWorld() override { Scenes::Quit(); }
};
