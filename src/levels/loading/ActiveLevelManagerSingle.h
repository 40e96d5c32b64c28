/*
 * Declares the handler for levels that are loaded whole, with its containers keyed by identifier
 * and hidden behind a forward declaration.
 */
#pragma once

#include "core/save/ISaveDataContainer.h"
#include "levels/loading/ActiveLevelHandler.h"

#include <map>
#include <memory>

/// A level of one fixed set of scenes. Scenes with the same identifier share a save record.
class ActiveLevelManagerSingle : public ActiveLevelHandler {
public:
    ActiveLevelManagerSingle(SingleLevelSettings& settings, LevelStart start);
    // Defined in the source file, because unique_ptr can destroy a SaveableContainer only where
    // the class is complete.
    ~ActiveLevelManagerSingle() override;

    LevelSettings& levelSettings() const override { return *_settings; }
    Scene* curentCenterScene() const override { return _curentCenterScene; }
    void UnloadLevel(bool saving) override;
    ISaveDataContainer* GetSaveDataContainer(const Scene& scene) const override;
    void SaveSaveablesData() override;

protected:
    void OnLoadStartLevelComplete(Scene* scene) override;

private:
    class SaveableContainer;

    SaveableContainer& GetOrCreateContainer(Scene& scene);
    void PlacePlayerAndStart();
    Place FindPlayerStartPosition() const;
    Place FindSpawnPoint() const;
    // Puts the level's name in front so that equal identifiers in two levels don't collide: level
    // "Coast" and identifier "Caves" give "Coast_Caves".
    std::string ChunkId(const std::string& identifier) const
    {
        return _settings->levelName() + "_" + identifier;
    }

    Ref<SingleLevelSettings> _settings;
    Ref<Scene> _curentCenterScene;
    std::map<std::string, std::unique_ptr<SaveableContainer>> _saveables;
};
