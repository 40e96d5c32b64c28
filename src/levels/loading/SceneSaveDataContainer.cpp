/*
 * Keeps the save record of one scene and makes it findable by that scene. OnCreate gathers the
 * objects, OnStart registers the container and subscribes to the messages that call for saving.
 * Loading is started from outside, by LevelParentManager.
 */
#include "levels/loading/SceneSaveDataContainer.h"

#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/PerRun.h"

#include <unordered_map>

COMPONENT(SceneSaveDataContainer);

/// By the scene's instance id: each load is a scene of its own.
static PerRun<std::unordered_map<int64_t, Ref<SceneSaveDataContainer>>> containers;

SceneSaveDataContainer* SceneSaveDataContainer::Of(const Scene& scene)
{
    auto found = containers->find(scene.instanceId());
    return found == containers->end() ? nullptr : found->second.get();
}

std::string SceneSaveDataContainer::identifier() const
{
    return IdentifierOf(object().scene()->path());
}

std::string SceneSaveDataContainer::IdentifierOf(const std::string& scenePath)
{
    // "Assets/1. Scenes/Levels/North/A1" becomes "North/A1"; a path from elsewhere is kept whole.
    static const std::string levels = "Assets/1. Scenes/Levels/";
    return scenePath.starts_with(levels) ? scenePath.substr(levels.size()) : scenePath;
}

void SceneSaveDataContainer::OnCreate()
{
    _objects.AddAll(*object().scene());
}

void SceneSaveDataContainer::OnStart()
{
    Scene* scene = object().scene();
    // The first container of a scene stays registered; a later one takes over only when that
    // reference is empty.
    Ref<SceneSaveDataContainer>& known = (*containers)[scene->instanceId()];
    if (!known)
        known = this;
    Messenger::AddPersistentListener<NLevelUnloading, &SceneSaveDataContainer::OnLevelUnloading>(this);
    // Bound to the own scene, so another chunk's unloading doesn't cause a save here.
    Messenger::AddPersistentListener<NLevelChunkUnload, &SceneSaveDataContainer::Save>(this, scene);
    Messenger::AddPersistentListener<CLevelSave, &SceneSaveDataContainer::Save>(this);
}

void SceneSaveDataContainer::OnLevelUnloading(NLevelUnloading& message)
{
    if (message.saving)
        Save();
}

void SceneSaveDataContainer::Save()
{
    SceneObject* parent = object().parent();
    PersistentDataManager::WriteSaveChunk(identifier(),
                                          _objects.Write(object(), parent ? parent->path() : ""));
}
