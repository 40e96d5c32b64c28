#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Math.h"

#include <functional>
#include <optional>
#include <string>

class LevelEditorSpawnPoint;
class LevelSettings;
class SceneObject;

/// What whoever loads a level asks for; every part may be missing.
struct LevelStart {
    std::string scene;
    std::optional<Vector3> position;
    std::string spawnPointName;
    /// Puts the save that is gone on from in its place, when the old level can't write into it any more.
    std::function<void()> restoreSave;
};

// For those that stand below the level manager.

struct CLoadLevel : IMessage {
    LevelSettings* level = nullptr;
    LevelStart start;
    bool isFromSave = false;
    SceneObject* cutscene = nullptr; // the template of an intro
};

/// None while no level is being played.
struct QCurrentLevel : IMessage {
    LevelSettings* level = nullptr;
};

/// A maker has begun the game in this level, see `StartingLevel`.
struct NStartedWithEditorSpawnPoint : IMessage {};

/// Where makers want to begin in this level; none when they don't care.
struct QGetEditorSpawnPoint : IMessage {
    LevelEditorSpawnPoint* result = nullptr;
};
