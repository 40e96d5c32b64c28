/*
 * Turns names into loaded level settings and scenes, and answers through callbacks. Loading,
 * unloading and the activity check share one map for the run: an entry appears when a load begins,
 * gets its scene when that succeeds, and goes when it fails or when unloading begins.
 */
#include "core/levels/LevelAssetManager.h"

#include "core/levels/LevelSettings.h"
#include "engine/assets/Assets.h"
#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"

#include <map>

namespace LevelAssetManager {

/// By scene name; an entry without a scene is on its way.
static PerRun<std::map<std::string, Ref<Scene>>> activeScenes;

/// Levels are asked for by the name that a save has, whose asset may be called "03 Forest".
static std::string AddressOf(const std::string& levelName)
{
    // For "Forest", both "03 Forest" and "03 Dark Forest" have the right ending; LevelNameOf makes
    // the second "Dark Forest", so only the first matches. Without a match the name is returned
    // unchanged.
    if (!Assets::Exists(levelName))
        for (const std::string& file : Assets::WithEnding(" " + levelName + ".asset.json"))
            if (std::string address = Assets::AddressOf(file); LevelNameOf(address) == levelName)
                return address;
    return levelName;
}

void LoadLevelSettings(const std::string& levelName, SettingsCallback callback)
{
    Assets::LoadAsync(AddressOf(levelName), {nullptr, [callback](const AssetResult& result) {
                                                 auto* settings =
                                                     dynamic_cast<LevelSettings*>(result.asset.get());
                                                 // An asset of another type fails the cast and counts
                                                 // as a failure, with null settings.
                                                 callback(settings != nullptr, settings);
                                             }});
}

void LoadScene(const std::string& sceneName, SceneCallback callback)
{
    if (auto found = activeScenes->find(sceneName); found != activeScenes->end() && found->second)
        return callback(true, found->second);
    (*activeScenes)[sceneName] = nullptr;
    Scenes::Load(sceneName, {nullptr, [sceneName, callback](const SceneResult& result) {
                                 if (result.scene)
                                     (*activeScenes)[sceneName] = result.scene;
                                 else
                                     activeScenes->erase(sceneName);
                                 // Called after the map is updated, so GetIsSceneActive already
                                 // gives the new answer inside the callback.
                                 callback(bool(result.scene), result.scene);
                             }});
}

void UnloadScene(const std::string& sceneName, UnloadCallback callback)
{
    auto found = activeScenes->find(sceneName);
    if (found == activeScenes->end() || !found->second)
        return;
    Scene* scene = found->second;
    // The entry goes before the unload is asked for, so GetIsSceneActive says no from here on. The
    // scene was copied out first because erasing invalidates the iterator.
    activeScenes->erase(found);
    Scenes::Unload(scene, {nullptr, [callback] { callback(true); }});
}

bool GetIsSceneActive(const std::string& sceneName)
{
    return activeScenes->count(sceneName) > 0;
}

} // namespace LevelAssetManager
