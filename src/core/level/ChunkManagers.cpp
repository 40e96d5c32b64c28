/*
 * Loads a level part's saved state, then announces its behaviours to the rest of the game, and
 * announces their removal when the part is destroyed. A chunk does the same, but first says that
 * it is loaded.
 */
#include "core/level/ChunkManagers.h"

#include "core/level/IOrvanelBehaviour.h"
#include "core/level/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"

COMPONENT(LevelParentManager)
    .field("behaviours", &LevelParentManager::_behaviours)
    .field("saveableContainer", &LevelParentManager::_saveableContainer);
COMPONENT(LevelChunkManager).base<LevelParentManager>();

std::vector<IOrvanelBehaviour*> LevelParentManager::Behaviours() const
{
    std::vector<IOrvanelBehaviour*> behaviours;
    // Empty references and components of other kinds fail the cast and are skipped.
    for (const Ref<Component>& component : _behaviours)
        if (auto* behaviour = dynamic_cast<IOrvanelBehaviour*>(component.get()))
            behaviours.push_back(behaviour);
    return behaviours;
}

void LevelParentManager::OnStart()
{
    // Saved state goes in before the behaviours are announced, so listeners meet them already
    // restored.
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
    Messenger::Dispatch(NLevelChunkLoaded{});
    LevelParentManager::OnStart();
}
