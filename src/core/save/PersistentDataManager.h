#pragma once

#include "core/save/SaveData.h"
#include "engine/event/Event.h"

#include <functional>
#include <string>

/// Owns all that the game stores as JSON: the live save tree of the slot being played, the settings and the
/// global tree, and their files. Every operation has finished when it returns, its callback included.
/// Callbacks tell of success only, unless they take a flag; what went wrong is in the log.
class PersistentDataManager {
public:
    using Callback = std::function<void()>;
    using DataCallback = std::function<void(bool hasData, Json data)>;

    // ---- The live tree: its top-level records are made when they are first asked for ----

    static Json GetOrCreate(std::string_view id);
    static Json GetOrCreateArray(std::string_view id);
    static Json Create(std::string_view id);
    static Json CreateArray(std::string_view id);

    static Json playerData() { return GetOrCreate("player"); }
    static Json levelData() { return GetOrCreate("level"); }
    static Json saveSlotData() { return GetOrCreate("saveSlot"); }

    static Json globalData();
    static Json settingsData();
    static void SetSettingsData(Json data);

    static std::string GetLiveData();
    static void ClearData() { Replace(Json::Object()); }
    /// `slotIdentifier` names the file that the new tree was read from, if there is one.
    static void Replace(Json data, const std::string& slotIdentifier = "");
    /// The live tree was replaced: what was remembered of the old one is void.
    static Event<>& onLoad();

    /// Something in the live tree can't be used: logs it, and keeps the slot's file as "NAME.damaged.json"
    /// before a save replaces it.
    static void ReportDamage(const std::string& what);
    /// The same of a tree that has just been read from that slot.
    static void ReportDamage(const std::string& what, const std::string& slotIdentifier);

    /// The record at a key; none when there is none, and a report of damage when something else is there.
    static Json RecordIn(const Json& records, std::string_view id);
    /// The same of a list.
    static Json ListIn(const Json& records, std::string_view id);

    // ---- Scenes ----

    static void WriteSaveChunk(const std::string& identifier, Json data);
    static Json ReadSaveChunk(const std::string& identifier);
    static void CleanSaveChunk(const std::string& identifier);

    // ---- Records of anything else, by GUID and optionally grouped under a category ----

    static ImmutableJSONSaveData GetOtherData(const std::string& guid, const std::string& category = "");
    static void LoadOtherData(const std::string& guid, const std::string& category,
                              const std::function<void(const SaveData&)>& load);
    /// Keys that are written change the record; others stay.
    static void SetOtherData(const std::string& guid, const std::string& category,
                             const std::function<void(SaveData&)>& save);
    static bool HasOtherData(const std::string& identifier);

    // ---- Files. `isSynced` ones stand in the folder "Saves" ----

    static bool WriteFile(const std::string& identifier, const std::string& text, bool isSynced);
    static void ReadFile(const std::string& identifier, const std::string& defaultValue,
                         const std::function<void(bool found, const std::string& text)>& callback,
                         bool isSynced);
    /// Whether there is anything, though it may be of no use.
    static bool HasFile(const std::string& identifier, bool isSynced);
    static bool DeleteFile(const std::string& identifier, bool isSynced);
    /// The second file takes the first one's place, whose content goes to "ReplacingBackup.json".
    static bool ReplaceFile(const std::string& oldIdentifier, const std::string& replacingIdentifier,
                            bool isSynced);

    static bool Save(const std::string& slotIdentifier, const Callback& completeCallback = {});
    static bool Load(const std::string& slotIdentifier, const Callback& completeCallback = {});
    static bool LoadFromText(const std::string& saveDataText, const Callback& completeCallback = {});
    /// What these two would load; none when it can't be used.
    static Json Read(const std::string& slotIdentifier);
    static Json ReadText(const std::string& saveDataText);
    /// For previews: the live tree stays.
    static void LoadSlotData(const std::string& slotIdentifier, const DataCallback& completeCallback);
    static void Delete(const std::string& slotIdentifier, const Callback& completeCallback = {});
    static bool SaveGlobal(const Callback& completeCallback = {});
    static void LoadGlobal(const DataCallback& completeCallback = {});
    static bool SaveSettings(const Callback& completeCallback = {});
    static void LoadSettings(const DataCallback& completeCallback = {});
};
