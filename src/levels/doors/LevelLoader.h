/*
 * Declares the trigger effect of a door, with its target and the choice between a teleport and a
 * load.
 */
#pragma once

#include "core/contracts/Contracts.h"
#include "core/levels/LevelSettings.h"
#include "engine/object/Component.h"
#include "levels/doors/LevelSpawnPoint.h"

class SoundEventEmitter;
struct CTeleportPlayer;

/// A door into another level, or to another place in the same one.
class LevelLoader : public Component, public IResettableTriggerEffect {
public:
    const LevelSettings* targetLevel() const { return _targetLevel; }

    void Trigger() override;
    void ResetToState(bool) override {}

private:
    friend struct Description<LevelLoader>;

    void FadeAndTeleport(CTeleportPlayer teleport);

    Ref<LevelSettings> _targetLevel;
    SpawnPointName _targetSpawnPointName;
    Ref<SceneObject> _cutsceneTemplate;
    // When false, a target in the current level is loaded anew too.
    bool _teleportIfSameLevel = true;
    float _delayBeforeLevelLoad = 1; // real seconds
    Ref<SoundEventEmitter> _changeMusic;

    // Cleared only after a teleport; ResetToState leaves it alone, so a door that has begun a load
    // doesn't fire again.
    bool _isTriggered = false;
};
