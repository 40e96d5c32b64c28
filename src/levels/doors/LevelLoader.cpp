/*
 * Takes the player through a door, either by a teleport under a black screen or by loading the
 * target level. Trigger chooses: the teleport needs the current level as target and a spawn point
 * found there, and everything else becomes a load. Both ways take input from the player and block
 * saving, and each has to give input back itself.
 */
#include "levels/doors/LevelLoader.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "levels/LevelManager.h"
#include "ui/effects/FadeController.h"

COMPONENT(LevelLoader)
    .needs("targetLevel", &LevelLoader::_targetLevel)
    .field("targetSpawnPointName", &LevelLoader::_targetSpawnPointName)
    .field("cutsceneTemplate", &LevelLoader::_cutsceneTemplate)
    .field("teleportIfSameLevel", &LevelLoader::_teleportIfSameLevel)
    .field("delayBeforeLevelLoad", &LevelLoader::_delayBeforeLevelLoad)
    .field("changeMusic", &LevelLoader::_changeMusic)
    .call("Trigger", &LevelLoader::Trigger);

static Routine LoadTargetLevel(std::string door, Ref<LevelSettings> level, std::string spawnPoint,
                               Ref<SceneObject> cutscene, float delay);

void LevelLoader::Trigger()
{
    // The flag is set only when the level is ready, so a call that comes too early doesn't use up
    // the door.
    if (!LevelManager::isReady() || std::exchange(_isTriggered, true))
        return;
    AudioUtils::PlaySound(_changeMusic);
    CTeleportPlayer teleport;
    Quaternion rotation = Math::identity;
    bool isHere = _teleportIfSameLevel && _targetLevel == LevelManager::instance()->currentLevelSettings();
    // If the point isn't found, the same level is loaded like any other.
    if (isHere && LevelManager::TryFindSpawnPosition(teleport.position, rotation, _targetSpawnPointName)) {
        teleport.rotation = rotation;
        return FadeAndTeleport(teleport);
    }
    InputManager::DisablePlayerInput();
    // The helper runs the routine, and the door's values are passed along as copies, so nothing in
    // it reaches back to the door.
    RoutineHelper::instance().Start(LoadTargetLevel(object().path(), _targetLevel, _targetSpawnPointName,
                                                    _cutsceneTemplate, _delayBeforeLevelLoad));
}

void LevelLoader::FadeAndTeleport(CTeleportPlayer teleport)
{
    InputManager::DisablePlayerInput();
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::SceneLoader,
                                           "level loader: teleport '" + object().path() + "'");
    // Playing and saving come back even if the door has gone by then.
    auto onBlack = [door = Ref(this), teleport]() mutable {
        if (door) {
            Messenger::Dispatch(teleport);
            Messenger::Dispatch(NPlayerArrival{});
            // The hero stays in the same level, so the door must work again; after a load the flag
            // remains set.
            door->_isTriggered = false;
        }
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::SceneLoader);
        InputManager::EnablePlayerInput();
    };
    FadeController::FadeToBlack(0.5f, {nullptr, onBlack}, 0, true);
}

/// Goes on when the door is switched off meanwhile: else the player would stand there without control.
static Routine LoadTargetLevel(std::string door, Ref<LevelSettings> level, std::string spawnPoint,
                               Ref<SceneObject> cutscene, float delay)
{
    Messenger::Dispatch(NWaitForLevelLoad{});
    // The entry is saved before the block on saving begins. Unlike the teleport, this way doesn't
    // lift that block itself.
    SaveManager::SaveEntry(*level, spawnPoint);
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::SceneLoader,
                                           "level loader: load level '" + door + "'");
    co_await RealSeconds{delay};
    // Undoes the DisablePlayerInput in Trigger, which holds through the delay.
    InputManager::EnablePlayerInput();
    LevelManager::LoadLevel(level, {.spawnPointName = spawnPoint}, false, cutscene);
    // The arrival is announced only when the level is ready, so that the hero is there to hear of
    // it.
    co_await Until{[] { return LevelManager::isReady(); }};
    Messenger::Dispatch(NPlayerArrival{});
}
