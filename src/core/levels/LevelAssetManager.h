#pragma once

#include "engine/event/Delegate.h"

#include <string>

class LevelSettings;
class Scene;

/// Loads level settings and scenes by name, and knows which scenes it has loaded.
namespace LevelAssetManager {
using SettingsCallback = Delegate<bool /*success*/, LevelSettings*>;
using SceneCallback = Delegate<bool /*success*/, Scene*>;
using UnloadCallback = Delegate<bool /*success*/>;

void LoadLevelSettings(const std::string& levelName, SettingsCallback callback);

/// A scene that is loaded already is answered within the call.
void LoadScene(const std::string& sceneName, SceneCallback callback);
/// Says nothing of a scene that it doesn't have or that is still coming.
void UnloadScene(const std::string& sceneName, UnloadCallback callback = {});
/// Whether the scene is loaded or on its way.
bool GetIsSceneActive(const std::string& sceneName);
} // namespace LevelAssetManager
