/*
 * Declares the trigger effect behind a door, with its target, its delay and the flag that marks a
 * trip under way.
 */
#pragma once

#include "core/level/doors/LevelSpawnPoint.h"
#include "core/level/settings/LevelSettings.h"
#include "engine/object/Component.h"
#include "scripting/contracts/Contracts.h"

class SoundEventEmitter;
struct CTeleportPlayer;

/// A door into another level, or to another place in the same one.
class LevelLoader : public Component, public IResettableTriggerEffect {
public:
    const LevelSettings* targetLevel() const { return _targetLevel; }

    void Trigger() override;
    // Does nothing, so a reset leaves _isTriggered as it is.
    void ResetToState(bool) override {}

private:
    friend struct Description<LevelLoader>;

    // Taken by value, yet the forward declaration is enough here; whoever defines or calls it
    // needs the full type.
    void FadeAndTeleport(CTeleportPlayer teleport);

    Ref<LevelSettings> _targetLevel;
    SpawnPointName _targetSpawnPointName;
    Ref<SceneObject> _cutsceneTemplate;
    bool _teleportIfSameLevel = true;
    float _delayBeforeLevelLoad = 1; // real seconds
    Ref<SoundEventEmitter> _changeMusic;

    bool _isTriggered = false;
};
