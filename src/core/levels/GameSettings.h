#pragma once

#include "core/levels/LevelSettings.h"
#include "core/lifetime/SettingsAssetSingleton.h"

/// Who the player is, and where a new game begins.
class GameSettings : public SettingsAssetSingleton<GameSettings> {
public:
    static constexpr const char* assetPath = "Assets/6. Settings/Game Settings.asset";

    struct LevelLoadData {
        Ref<LevelSettings> level;
        Ref<SceneObject> cutsceneTemplate; // an intro; may be none
    };

    SceneObject* playerTemplate() const { return _playerTemplate; }
    const LevelLoadData& startLevel() const { return _startLevel; }

private:
    friend struct Description<GameSettings>;

    Ref<SceneObject> _playerTemplate;
    LevelLoadData _startLevel;
};
