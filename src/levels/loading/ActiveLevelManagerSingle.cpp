/*
 * Runs a level whose scenes are all loaded together. When they are open, their savable objects are
 * gathered into one container per identifier, the saved records are read into them, and the
 * critical awakes follow. A second later the player is placed and the behaviours are announced,
 * which lets OrvanelBehaviourInitializer start them. _saveables holds the containers for the whole
 * life of the level; SaveSaveablesData writes them back, and must do so before the scenes are
 * unloaded.
 */
#include "levels/loading/ActiveLevelManagerSingle.h"

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "core/spawn/SavedObjects.h"
#include "levels/LevelManager.h"

#include <algorithm>

// One save record at run time: the tracked objects and the parent under which spawned ones are
// placed. The parent is created asleep and awakened only after the scene has adopted it, so that
// it never wakes outside that scene.
class ActiveLevelManagerSingle::SaveableContainer : public ISaveDataContainer {
public:
    explicit SaveableContainer(Scene& scene) : _spawnParent(&SceneObject::CreateAsleep("Spawnables"))
    {
        scene.Adopt(*_spawnParent);
        _spawnParent->Awaken();
    }

    SceneObject* spawnParent() override { return _spawnParent; }
    void AddSpawnable(Spawnable& spawnable) override { objects.Add(spawnable); }
    void RemoveSpawnable(Spawnable& spawnable) override { objects.Remove(spawnable); }

    SavedObjects objects;

private:
    Ref<SceneObject> _spawnParent;
};

/// The level's own scenes, not those that stay for the whole run.
static std::vector<Scene*> SavedScenes()
{
    std::vector<Scene*> saved = Scenes::open();
    std::erase_if(saved, [](const Scene* scene) { return scene->name().starts_with("Main - "); });
    return saved;
}

ActiveLevelManagerSingle::ActiveLevelManagerSingle(SingleLevelSettings& settings, LevelStart start)
    : ActiveLevelHandler(std::move(start)), _settings(&settings)
{
}

ActiveLevelManagerSingle::~ActiveLevelManagerSingle() = default;

void ActiveLevelManagerSingle::OnLoadStartLevelComplete(Scene* scene)
{
    _curentCenterScene = scene;
    // Every scene is gathered before any record is read, because scenes may share a container.
    // Reading after the first would miss the objects of the others. The awakes come last and so
    // find the restored state.
    for (Scene* saved : SavedScenes())
        GetOrCreateContainer(*saved).objects.AddAll(*saved);
    for (auto& [identifier, container] : _saveables)
        container->objects.Read(PersistentDataManager::ReadSaveChunk(ChunkId(identifier)),
                                *container->spawnParent());
    for (Scene* saved : SavedScenes())
        CallCriticalAwakes(*saved);

    // The level may be left within that second, so the callback checks that the manager still
    // exists and isn't unloading.
    Ref<ActiveLevelManagerSingle> self = this;
    RoutineHelper::WaitForSeconds(
        1,
        [self] {
            if (self && !self->isUnloading())
                self->PlacePlayerAndStart();
        },
        true);
}

ActiveLevelManagerSingle::SaveableContainer& ActiveLevelManagerSingle::GetOrCreateContainer(Scene& scene)
{
    // Scenes without an identifier share the "Global" record. The spawn parent lands in whichever
    // scene asks first.
    std::unique_ptr<SaveableContainer>& container =
        _saveables[_settings->GetSceneIdentifier(scene).value_or("Global")];
    if (!container)
        container = std::make_unique<SaveableContainer>(scene);
    return *container;
}

void ActiveLevelManagerSingle::PlacePlayerAndStart()
{
    PlacePlayer(FindPlayerStartPosition());
    for (Scene* scene : SavedScenes()) {
        NLevelChunkBehavioursAdd added{.behaviours = scene->GetAll<IOrvanelBehaviour>(true)};
        if (!added.behaviours.empty())
            Messenger::Dispatch(added);
    }
    SetLoadedAllScenesComplete();
}

ActiveLevelHandler::Place ActiveLevelManagerSingle::FindPlayerStartPosition() const
{
    Place spawnPoint = FindSpawnPoint();
    // A saved position is used only while it has ground near the spawn point's standards, as
    // judged by IsOffGround. It carries no rotation, so that stays at the default of Place.
    if (_start.position && !IsOffGround(*_start.position, spawnPoint.position))
        return {*_start.position};
    return spawnPoint;
}

ActiveLevelHandler::Place ActiveLevelManagerSingle::FindSpawnPoint() const
{
    // Tried in order: the requested spawn point, the start scene if it really is the one asked
    // for, then the level's main scene. If none has one, the default Place is returned.
    if (std::optional<Place> requested = RequestedSpawnPoint())
        return *requested;
    Place place;
    bool isStartScene = _curentCenterScene && _curentCenterScene->name() == _start.scene;
    if (isStartScene && LevelManager::TryFindChunkPlayerSpawnPosition(*_curentCenterScene, place.position))
        return place;
    for (const Scene* scene : Scenes::open())
        if (scene->path() == _settings->scene().scenePath)
            LevelManager::TryFindChunkPlayerSpawnPosition(*scene, place.position);
    return place;
}

void ActiveLevelManagerSingle::UnloadLevel(bool saving)
{
    // Writing needs the objects, so it precedes the unloading.
    if (saving)
        SaveSaveablesData();
    StopLoading();
    for (const SceneReferenceField& scene : _settings->allScenes())
        UnloadScene(scene);
}

ISaveDataContainer* ActiveLevelManagerSingle::GetSaveDataContainer(const Scene& scene) const
{
    // Null when the scene has no identifier or no container was made for it.
    std::optional<std::string> identifier = _settings->GetSceneIdentifier(scene);
    auto found = identifier ? _saveables.find(*identifier) : _saveables.end();
    return found == _saveables.end() ? nullptr : found->second.get();
}

void ActiveLevelManagerSingle::SaveSaveablesData()
{
    // If the spawn parent is already gone, the record is skipped and what was saved earlier stays
    // as it is.
    for (auto& [identifier, container] : _saveables)
        if (SceneObject* parent = container->spawnParent())
            PersistentDataManager::WriteSaveChunk(ChunkId(identifier),
                                                  container->objects.Write(*parent, parent->path()));
}
