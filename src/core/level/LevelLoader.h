#pragma once

#include "core/level/LevelSettings.h"
#include "scripting/Contracts.h"

/// A door into another level, or to another place in the same one.
class LevelLoader : public Component, public IResettableTriggerEffect {
public:
    void Trigger() override;
    void ResetToState(bool) override {}

private:
    friend struct Description<LevelLoader>;

    Routine LoadTargetLevel();

    Ref<LevelSettings> _targetLevel;
    std::string _targetSpawnPointName;
    Ref<SceneObject> _cutsceneTemplate;
    bool _teleportIfSameLevel = true;
    float _delayBeforeLevelLoad = 1; // real seconds

    bool _isTriggered = false;
};
