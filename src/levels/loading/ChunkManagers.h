#pragma once

#include "levels/loading/SceneSaveDataContainer.h"

#include <vector>

class IOrvanelBehaviour;

/// In the parent scene of an open world: applies the scene's saved state and has its behaviours started.
class LevelParentManager : public Component {
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    friend struct Description<LevelParentManager>;

    std::vector<IOrvanelBehaviour*> Behaviours() const;

    std::vector<Ref<IOrvanelBehaviour>> _behaviours; // all of the scene when empty
    Ref<SceneSaveDataContainer> _saveableContainer;
};

/// The same in every chunk scene.
class LevelChunkManager : public LevelParentManager {
public:
    void OnStart() override;
};
