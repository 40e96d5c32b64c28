/*
 * Loads a level's scenes in two batches, main and then start, and keeps count of those being
 * unloaded. Every load goes through LoadScene, which passes the scene on or, when the level is
 * already going, unloads it again. LoadLevelScenes gathers the reports of a batch into one
 * callback, and DoneUnloadingScene wakes those who wait once the set of names is empty. The rest
 * helps to find the player's place.
 */
#include "levels/loading/ActiveLevelHandler.h"

#include "core/levels/LevelAssetManager.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "engine/navigation/Navigation.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"
#include "levels/culling/CullingSystem.h"

#include <algorithm>
#include <memory>

void ActiveLevelHandler::LoadParentScene()
{
    CullingSystem::SetWaterLine(levelSettings().waterLine());
    LoadLevelScenes(levelSettings().GetMainScenes(), "", [this](bool, Scene* main) {
        if (main)
            Scenes::SetActive(*main);
        std::string start = FindStartScene();
        // Asked for only when all main scenes have reported, whether they loaded or not. The
        // hero's message goes out before the level's own completion step.
        LoadLevelScenes(levelSettings().GetStartScenes(start), start, [this](bool success, Scene* scene) {
            if (!success)
                Log::Error("the level \"" + levelSettings().levelName() +
                           "\" starts without some of its scenes");
            Messenger::Dispatch(NStartChunkLoaded{});
            OnLoadStartLevelComplete(scene);
        });
    });
}

void ActiveLevelHandler::LoadLevelScenes(std::vector<std::string> names, std::string firstScene,
                                         BatchCallback callback)
{
    // A scene may be listed twice; counting them all first lets the batch end only once.
    std::vector<std::string> wanted;
    // "a", "", "b", "a" becomes "a", "b", so two reports are awaited.
    for (std::string& name : names)
        if (!name.empty() && std::find(wanted.begin(), wanted.end(), name) == wanted.end())
            wanted.push_back(std::move(name));
    // Without this nothing would ever report, and the load would stop here.
    if (wanted.empty())
        return callback(true, nullptr);
    if (firstScene.empty())
        firstScene = wanted.front();

    struct Batch {
        size_t outstanding;
        bool success = true;
        Ref<Scene> main = nullptr;
    };
    // Shared by the callbacks of all scenes, as they run after this method has returned.
    auto batch = std::make_shared<Batch>(wanted.size());
    for (const std::string& name : wanted)
        LoadScene(name, [=](Scene* scene) {
            batch->success &= scene != nullptr;
            if (scene)
                Messenger::Dispatch(NLevelSceneLoaded{.scene = scene});
            // The main scene stays none when the one called firstScene fails or isn't in the
            // batch.
            if (scene && scene->name() == firstScene)
                batch->main = scene;
            if (--batch->outstanding == 0)
                callback(batch->success, batch->main);
        });
}

void ActiveLevelHandler::LoadScene(const std::string& sceneName, std::function<void(Scene*)> onLoaded)
{
    auto onArrived = [self = Ref(this), sceneName, onLoaded](bool, Scene* scene) {
        // Once the level is going, onLoaded is not called at all, so an unfinished batch never
        // calls back.
        if (self && !self->_isUnloading)
            return onLoaded(scene);
        auto onGone = [self, sceneName](bool) {
            if (self)
                self->DoneUnloadingScene(sceneName);
        };
        if (scene)
            LevelAssetManager::UnloadScene(sceneName, {nullptr, onGone});
        else
            onGone(false);
    };
    // No owner is given: the callback must run even when the handler has gone, or the scene would
    // stay loaded.
    LevelAssetManager::LoadScene(sceneName, {nullptr, onArrived});
}

void ActiveLevelHandler::UnloadScene(const std::string& sceneName)
{
    if (!LevelAssetManager::GetIsSceneActive(sceneName) || _unloadingScenes.count(sceneName))
        return;
    // One that is still on its way is counted too: it goes when it arrives.
    _unloadingScenes.insert(sceneName);
    // The name is in the set before this call, so an unload that reports at once still finds it
    // there.
    LevelAssetManager::UnloadScene(sceneName,
                                   {this, [this, sceneName](bool) { DoneUnloadingScene(sceneName); }});
}

void ActiveLevelHandler::DoneUnloadingScene(const std::string& sceneName)
{
    // Takes out every entry of that name and does nothing when there is none, so a second report
    // for a scene leaves the set as it is.
    _unloadingScenes.erase(sceneName);
    if (_unloadingScenes.empty())
        _onUnloadedAllLevelScenes.RaiseOnce();
}

void ActiveLevelHandler::WaitForUnloadComplete(Delegate<> callback)
{
    if (_unloadingScenes.empty())
        callback();
    else
        _onUnloadedAllLevelScenes.Add(std::move(callback));
}

std::optional<ActiveLevelHandler::Place> ActiveLevelHandler::RequestedSpawnPoint() const
{
    Place place;
    // An empty name is tried as well; only a point asked for by name is missed in the log.
    if (LevelManager::TryFindSpawnPosition(place.position, place.rotation, _start.spawnPointName))
        return place;
    if (!_start.spawnPointName.empty())
        Log::Error("the level \"" + levelSettings().levelName() + "\" has no spawn point \"" +
                   _start.spawnPointName + "\": the player begins at its start");
    return {};
}

bool ActiveLevelHandler::IsOffGround(Vector3 saved, Vector3 spawnPoint)
{
    constexpr float reach = 5; // within which the player finds ground
    // The spawn point is the cross-check: if no ground is found there either, the search says
    // nothing about the saved place, and that place is kept.
    if (Navigation::Nearest(saved, reach) || !Navigation::Nearest(spawnPoint, reach))
        return false;
    Log::Warning("there is no ground at the saved place any more: the player begins at the level's start");
    return true;
}

void ActiveLevelHandler::PlacePlayer(const Place& place)
{
    Messenger::Dispatch(CPlayerLoadPosition{.position = place.position, .rotation = place.rotation});
}

void CallCriticalAwakes(const Scene& scene)
{
    for (ICriticalAwake* each : scene.GetAll<ICriticalAwake>(true))
        if (!ObjectOf(each)->destroyRequested()) // the saved state may have replaced it
            each->CriticalAwake();
}
