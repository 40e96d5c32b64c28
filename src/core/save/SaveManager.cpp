#include "core/save/SaveManager.h"

#include "core/levels/GameSettings.h"
#include "core/levels/LevelAssetManager.h"
#include "core/levels/LevelStart.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/ManagerRecords.h"
#include "core/save/Owed.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <ctime>
#include <vector>

using Data = PersistentDataManager;

static const std::string editorSlot = "Editor Slot";

struct SaveState {
    std::string slot = editorSlot; // the one being played
    std::string unwritten;         // its last save, when a full disk had no room for that
    double lastSaveTime = 0;
    bool isGameComplete = false;

    struct Blocker {
        SaveManager::SaveBlocker kind;
        std::string source;
    };
    std::vector<Blocker> blockers;
};

static PerRun<SaveState> state;

static void SaveIndependentSaveDataManagers()
{
    for (const ManagerRecord& record : ManagerRecords())
        record.save(record.isList ? Data::CreateArray(record.key) : Data::Create(record.key));
}

static void LoadIndependentSaveDataManagers()
{
    for (const ManagerRecord& record : ManagerRecords())
        record.load(record.isList ? Data::GetOrCreateArray(record.key) : Data::GetOrCreate(record.key));
}

std::string SaveManager::GetSlotName(int slotIndex)
{
    return "SaveSlot" + std::to_string(slotIndex);
}

// ---- Saving ----

static Vector3 GetPlayerSavePosition()
{
    return Messenger::Ask<QPlayerPosition>().safeSavePosition;
}

/// Everything writes into the live tree, then the records that tell where to go on.
static void UpdateSaveData(const std::string& levelName, bool isEntry, const std::string& entryPoint,
                           Vector3 position)
{
    Messenger::Dispatch(CLevelSave{});
    SaveIndependentSaveDataManagers();

    JSONSaveData level(Data::levelData());
    level.SetString("LevelIdentifier", levelName);
    level.SetBool("Entry", isEntry);
    level.SetString("EntryPoint", entryPoint);
    level.SetVector3("PlayerPosition", position);

    char date[32];
    std::time_t now = std::time(nullptr);
    std::strftime(date, sizeof date, "%Y/%m/%d %H:%M:%S", std::localtime(&now));
    JSONSaveData(Data::saveSlotData()).SetString("Date", date);
}

static bool Write(const std::string& slot)
{
    bool isSaved = Data::Save(slot);
    if (slot == state->slot)
        state->unwritten = isSaved ? "" : Data::GetLiveData();
    Messenger::Dispatch(NGameSaved{.isLost = !isSaved});
    return isSaved;
}

/// For the log.
static std::string NameBlockers()
{
    std::string text = state->isGameComplete ? "it is complete" : "";
    for (const SaveState::Blocker& blocker : state->blockers)
        text += (text.empty() ? "" : ", ") + blocker.source;
    return text;
}

bool SaveManager::Save()
{
    return Save(state->slot, false);
}

bool SaveManager::Save(Vector3 playerPosition)
{
    return Save(state->slot, playerPosition, false, false);
}

/// There may be room by now for what a full disk had none for. False when there still isn't.
static bool WriteLate()
{
    if (!state->unwritten.empty() && Data::WriteFile(state->slot, state->unwritten, true))
        state->unwritten.clear();
    return state->unwritten.empty();
}

bool SaveManager::SaveForLeaving()
{
    bool canSave = !isSavingDisabled() && Messenger::Ask<QCurrentLevel>().level;
    return canSave ? Save() : WriteLate();
}

bool SaveManager::Save(const std::string& slot, bool copyFromActiveSlotIfDisabled)
{
    return Save(slot, GetPlayerSavePosition(), false, copyFromActiveSlotIfDisabled);
}

bool SaveManager::Save(const std::string& slot, Vector3 playerPosition, bool ignoreBlockers,
                       bool copyIfDisabled)
{
    ResetTimeSinceLastSave();
    if (isSavingDisabled() && !ignoreBlockers) {
        Log::Info("the game isn't saved now: " + NameBlockers());
        if (copyIfDisabled && slot != state->slot)
            Data::ReadFile(
                state->slot, "",
                [&](bool found, const std::string& text) {
                    if (found)
                        Data::WriteFile(slot, text, true);
                },
                true);
        return false;
    }
    auto query = Messenger::Ask<QCurrentLevel>();
    if (!query.level)
        return false;
    UpdateSaveData(query.level->levelName(), false, "", playerPosition);
    return Write(slot);
}

bool SaveManager::SaveEntry(const LevelSettings& level, const std::string& entryPoint)
{
    return SaveEntry(state->slot, level, entryPoint);
}

bool SaveManager::SaveEntry(const std::string& slot, const LevelSettings& level,
                            const std::string& entryPoint)
{
    if (state->isGameComplete)
        return false;
    ResetTimeSinceLastSave();
    ClearSaveBlockers();
    UpdateSaveData(level.levelName(), true, entryPoint, Math::zero);
    return Write(slot);
}

static Json LastSave()
{
    return state->unwritten.empty() ? Data::Read(state->slot) : Data::ReadText(state->unwritten);
}

void SaveManager::SetLastingData(const std::string& guid, const std::function<void(SaveData&)>& save)
{
    Data::SetOtherData(guid, "", save);
    Json saved = LastSave();
    if (!saved)
        return;
    Json other = saved["other"];
    if (!other.isObject())
        other = Json::Object();
    JSONSaveData record(other[guid]);
    save(record);
    other.Set(guid, record.data());
    saved.Set("other", other);
    std::string text = saved.ToText();
    state->unwritten = Data::WriteFile(state->slot, text, true) ? "" : text;
}

// ---- Loading ----

/// A save to go on from. It takes its place once the present level, which still writes into its own, has gone.
struct ReadSave {
    Json data;
    std::string file; // where it was read; empty when from nowhere
    std::string slot; // which is played from then on

    void Restore() const
    {
        Data::Replace(data, file);
        state->slot = slot;
        state->isGameComplete = false;
        for (const ManagerRecord& record : ManagerRecords())
            if (record.reset)
                record.reset();
        LoadIndependentSaveDataManagers();
    }

    /// Where it says that the player goes on.
    LevelStart Start() const
    {
        Json level = data["level"], place = level["PlayerPosition"];
        LevelStart start{.restoreSave = [save = *this] { save.Restore(); }};
        Vector3 position = SaveData::ToVector3(place);
        if (place && !SaveData::IsPlace(place))
            Data::ReportDamage("the player is nowhere", file);
        else if (!Math::Same(position, Math::zero))
            start.position = position;
        if (level["Entry"].AsBool())
            start.spawnPointName = level["EntryPoint"].AsText();
        return start;
    }
};

/// Where a new game begins; none without settings.
static LevelSettings* FirstLevel()
{
    GameSettings* settings = GameSettings::instance();
    return settings ? settings->startLevel().level.get() : nullptr;
}

/// What introduces the tale, for whoever left the game before he had set foot in it; else none.
static SceneObject* MissedIntroduction(const Json& save)
{
    LevelSettings* first = FirstLevel();
    bool isMissed = first && !save["chunks"] && save["level"]["Entry"].AsBool() &&
                    save["level"]["LevelIdentifier"].AsText() == first->levelName();
    return isMissed ? GameSettings::instance()->startLevel().cutsceneTemplate : nullptr;
}

static void GoOnFrom(const ReadSave& save, SceneObject* cutscene)
{
    std::string levelName = save.data["level"]["LevelIdentifier"].AsText();
    auto onLoaded = [save, levelName, intro = Ref(cutscene)](bool success, LevelSettings* settings) {
        LevelStart start = save.Start();
        if (!success) { // the hero keeps all he has, and goes on from the beginning of the tale
            Data::ReportDamage("there is no level \"" + levelName + "\"", save.file);
            settings = FirstLevel();
            start = {.restoreSave = start.restoreSave};
        }
        if (settings)
            Messenger::Dispatch(
                CLoadLevel{.level = settings, .start = start, .isFromSave = true, .cutscene = intro});
        else
            Messenger::Dispatch(NLoadingSaveFailed{});
    };
    LevelAssetManager::LoadLevelSettings(levelName, {nullptr, onLoaded});
}

void SaveManager::NewGame(int slotIndex)
{
    LevelSettings* level = FirstLevel();
    if (!level) {
        Log::Content("Game Settings", "names no level to start in");
        return;
    }
    WriteLate();
    Data::ClearData();
    LoadIndependentSaveDataManagers();
    state->isGameComplete = false;
    state->slot = GetSlotName(slotIndex);
    // Without room on the disk the game can be played still, and the next save may succeed.
    SaveEntry(*level, "");
    GoOnFrom({Data::ReadText(Data::GetLiveData()), state->slot, state->slot},
             GameSettings::instance()->startLevel().cutsceneTemplate);
    Messenger::Dispatch(NNewGame{});
}

void SaveManager::LoadLevelFromSlot(int slotIndex)
{
    LoadFromSlot(GetSlotName(slotIndex));
}

void SaveManager::LoadSlotData(int slotIndex, const PersistentDataManager::DataCallback& callback)
{
    Data::LoadSlotData(GetSlotName(slotIndex), callback);
}

static void LoadSlot(const std::string& slot, const Json& data, SceneObject* cutscene)
{
    if (data)
        GoOnFrom({data, slot, slot}, cutscene ? cutscene : MissedIntroduction(data));
    else
        Messenger::Dispatch(NLoadingSaveFailed{});
}

void SaveManager::LoadFromSlot(const std::string& slot, SceneObject* cutscene)
{
    WriteLate();
    if (slot == state->slot)
        return ReLoad(cutscene);
    state->unwritten.clear();
    LoadSlot(slot, Data::Read(slot), cutscene);
}

void SaveManager::ReLoad(SceneObject* cutscene)
{
    LoadSlot(state->slot, LastSave(), cutscene);
}

void SaveManager::LoadFromTestSlot(const std::string& slot, SceneObject* cutscene)
{
    if (Json data = Data::Read(slot))
        GoOnFrom({data, slot, state->slot}, cutscene);
}

void SaveManager::LoadFromText(const std::string& text, SceneObject* cutscene)
{
    if (Json data = Data::ReadText(text))
        GoOnFrom({data, "", state->slot}, cutscene);
}

void SaveManager::DeleteCurrentSlot()
{
    Data::Delete(state->slot);
    LoadIndependentSaveDataManagers();
}

// ---- What forbids saving ----

void SaveManager::DisableSavingUntillReload(SaveBlocker blockingObject, const std::string& debugSource)
{
    state->blockers.push_back({blockingObject, debugSource});
}

void SaveManager::ReEnableSaving(SaveBlocker blockingObject)
{
    auto found = std::find_if(state->blockers.begin(), state->blockers.end(),
                              [&](const SaveState::Blocker& each) { return each.kind == blockingObject; });
    if (found != state->blockers.end())
        state->blockers.erase(found);
}

void SaveManager::ClearSaveBlockers()
{
    state->blockers.clear();
}

bool SaveManager::isSavingDisabled()
{
    return state->isGameComplete || !state->blockers.empty();
}

double SaveManager::timeSinceLastSave()
{
    return Time::realNow() - state->lastSaveTime;
}

void SaveManager::ResetTimeSinceLastSave()
{
    state->lastSaveTime = Time::realNow();
}

void SaveManager::SetGameComplete()
{
    state->isGameComplete = true;
}

void SaveManager::ResetGameComplete()
{
    state->isGameComplete = false;
}

static std::string TempCompleteSlot()
{
    return state->slot + "_temp_complete";
}

bool SaveManager::CreateTempCompleteSaveState()
{
    return Save(TempCompleteSlot(), GetPlayerSavePosition(), true, false);
}

void SaveManager::ReplaceSaveFileWithTempCompleteFile()
{
    Json complete = Data::Read(TempCompleteSlot());
    if (!complete) // or damaged
        return;
    Owed::DropSettled(complete["owed"]); // nobody is told twice
    Data::WriteFile(TempCompleteSlot(), complete.ToText(), true);
    if (Data::ReplaceFile(state->slot, TempCompleteSlot(), true))
        state->unwritten.clear(); // it is older
}
