#pragma once

#include "core/save/PersistentDataManager.h"
#include "engine/math/Math.h"

#include <string>

class LevelSettings;
class SceneObject;

/// Decides when the game is saved and loaded, and into which slot.
class SaveManager {
public:
    /// What forbids saving for a while. The same may be set more than once.
    enum class SaveBlocker { Skarrow, Dialogue, Cutscene, Park, Transporter, SceneLoader };

    static std::string GetSlotName(int slotIndex);

    static void NewGame(int slotIndex);
    static void LoadLevelFromSlot(int slotIndex);
    /// For the menu; the game being played isn't touched.
    static void LoadSlotData(int slotIndex, const PersistentDataManager::DataCallback& callback);
    static void LoadFromSlot(const std::string& slot, SceneObject* cutscene = nullptr);
    /// Back to the last save of the slot being played, also when the disk had no room for it.
    static void ReLoad(SceneObject* cutscene = nullptr);
    /// Another slot's state, while the slot being played stays the same.
    static void LoadFromTestSlot(const std::string& slot, SceneObject* cutscene = nullptr);
    static void LoadFromText(const std::string& text, SceneObject* cutscene = nullptr);
    static void DeleteCurrentSlot();

    // Saves into the slot being played, unless something forbids it. False when nothing was saved.
    static bool Save();
    static bool Save(Vector3 playerPosition);
    /// Before the player leaves. When nothing can be saved now, as in a park or while a level loads, what a full disk had
    /// no room for is written at least. False when he loses something.
    static bool SaveForLeaving();
    /// Into another slot. When saving is forbidden now, the last save of the slot being played can be copied
    /// there.
    static bool Save(const std::string& slot, bool copyFromActiveSlotIfDisabled);
    /// On the way into another level; nothing forbids it but the end of the game.
    static bool SaveEntry(const LevelSettings& level, const std::string& entryPoint);
    /// Other data that going back to the last save doesn't undo: it is written there at once, and nothing else is.
    static void SetLastingData(const std::string& guid, const std::function<void(SaveData&)>& save);

    /// `debugSource` tells the log who it is.
    static void DisableSavingUntillReload(SaveBlocker blockingObject,
                                          const std::string& debugSource = "somebody");
    static void ReEnableSaving(SaveBlocker blockingObject);
    static void ClearSaveBlockers();
    /// By one of these, or because the game is complete.
    static bool isSavingDisabled();

    static double timeSinceLastSave(); // or since the last attempt, in real seconds
    static void ResetTimeSinceLastSave();

    /// The game was played to its end: nothing is saved any more.
    static void SetGameComplete();
    static void ResetGameComplete();
    /// A state from before the end, which takes the slot's place afterwards.
    static bool CreateTempCompleteSaveState();
    static void ReplaceSaveFileWithTempCompleteFile();

private:
    static bool Save(const std::string& slot, Vector3 playerPosition, bool ignoreBlockers,
                     bool copyIfDisabled);
    static bool SaveEntry(const std::string& slot, const LevelSettings& level, const std::string& entryPoint);
};
