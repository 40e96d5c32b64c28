/*
 * Restores a scene's saved state when its manager starts, announces the scene's behaviours so that
 * they get started, and withdraws them when it is destroyed.
 */
#include "levels/loading/ChunkManagers.h"

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

COMPONENT(LevelParentManager)
    .field("behaviours", &LevelParentManager::_behaviours)
    .field("saveableContainer", &LevelParentManager::_saveableContainer);
COMPONENT(LevelChunkManager).base<LevelParentManager>();

std::vector<IOrvanelBehaviour*> LevelParentManager::Behaviours() const
{
    if (_behaviours.empty())
        return object().scene()->GetAll<IOrvanelBehaviour>(true);
    return {_behaviours.begin(), _behaviours.end()};
}

void LevelParentManager::OnStart()
{
    // Loaded before the announcement, so that the behaviours start from the restored state.
    if (_saveableContainer)
        _saveableContainer->Load(PersistentDataManager::ReadSaveChunk(_saveableContainer->identifier()));
    Messenger::Dispatch(NLevelChunkBehavioursAdd{.behaviours = Behaviours()});
}

void LevelParentManager::OnDestroy()
{
    Messenger::Dispatch(NLevelChunkBehavioursRemove{.behaviours = Behaviours()});
}

void LevelChunkManager::OnStart()
{
    // Sent first, so listeners hear of the chunk before its state is read and its behaviours are
    // announced.
    Messenger::Dispatch(NLevelChunkLoaded{});
    LevelParentManager::OnStart();
}
