/*
 * Holds three JSON trees for the run, the live save, the settings and the global data, and moves
 * them between memory and files. A slot's text goes through Parse and FixLargeSaveData, and
 * Replace then makes it the live tree and tells the listeners. Records are reached through Ensure,
 * which makes what is missing, or through Find, which only looks. Both pass what they can't use to
 * ReportDamage, which relies on Replace having noted the slot that the tree came from. Saving
 * turns a whole tree into text and writes it with WriteFile.
 */
#include "core/save/PersistentDataManager.h"

#include "engine/run/Files.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

#include <set>

static const std::string settingsFile = "SettingsData";
static const std::string globalFile = "GlobalData";

struct Trees {
    Json data = Json::Object();
    Json settings = Json::Object();
    Json global = Json::Object();
    Event<> onLoad;
    std::string undamagedSlot;        // the file that the live tree came from, until damage is found in it
    std::set<std::string> toldDamage; // in the live tree, which may be read again and again
};

static PerRun<Trees> trees;

/// An object or array at a key, made anew when something else or nothing is there.
static Json Ensure(Json tree, std::string_view id, Json (*make)(), Json::Kind kind)
{
    Json node = tree[id];
    if (node.kind() == kind)
        return node;
    // A missing record is normal, as in a new game, and is made without a word. Only a value of
    // another kind is reported: a number at "chunks" is logged, then gives way to an empty object.
    if (node)
        PersistentDataManager::ReportDamage("the record \"" + std::string(id) + "\" begins anew");
    node = make();
    tree.Set(id, node);
    // The node is the one in the tree, not a copy, so callers change the save by writing to what
    // they get.
    return node;
}

static Json EnsureObject(Json tree, std::string_view id)
{
    return Ensure(std::move(tree), id, Json::Object, Json::Kind::Object);
}

Json PersistentDataManager::GetOrCreate(std::string_view id)
{
    return EnsureObject(trees->data, id);
}

Json PersistentDataManager::GetOrCreateArray(std::string_view id)
{
    return Ensure(trees->data, id, Json::Array, Json::Kind::Array);
}

// Unlike GetOrCreate, this drops whatever stood at the key, and reports nothing.
Json PersistentDataManager::Create(std::string_view id)
{
    trees->data.Set(id, Json::Object());
    return trees->data[id];
}

Json PersistentDataManager::CreateArray(std::string_view id)
{
    trees->data.Set(id, Json::Array());
    return trees->data[id];
}

Json PersistentDataManager::globalData()
{
    return trees->global;
}

Json PersistentDataManager::settingsData()
{
    // The settings lie one level down in their tree, under a key of their own. LoadSettings hands
    // its callback the tree around them, not this object.
    return EnsureObject(trees->settings, "settings");
}

void PersistentDataManager::SetSettingsData(Json data)
{
    trees->settings.Set("settings", std::move(data));
}

std::string PersistentDataManager::GetLiveData()
{
    return trees->data.ToText();
}

void PersistentDataManager::Replace(Json data, const std::string& slotIdentifier)
{
    trees->data = std::move(data);
    trees->undamagedSlot = slotIdentifier;
    trees->toldDamage.clear();
    // Comes last, because listeners may read the new tree at once: damage that they find must be
    // counted as new and be ascribed to the new slot, not to the one before.
    trees->onLoad();
}

Event<>& PersistentDataManager::onLoad()
{
    return trees->onLoad;
}

// Leaves the tree as it is: a missing record comes back as none without a report, one of the wrong
// kind as none with a report, and the wrong value stays where it was.
static Json Find(const Json& records, std::string_view id, Json::Kind kind)
{
    Json record = records[id];
    if (!record || record.kind() == kind)
        return record;
    PersistentDataManager::ReportDamage("the record \"" + std::string(id) + "\" is none");
    return {};
}

Json PersistentDataManager::RecordIn(const Json& records, std::string_view id)
{
    return Find(records, id, Json::Kind::Object);
}

Json PersistentDataManager::ListIn(const Json& records, std::string_view id)
{
    return Find(records, id, Json::Kind::Array);
}

// ---- Scenes and other records ----

void PersistentDataManager::WriteSaveChunk(const std::string& identifier, Json data)
{
    GetOrCreate("chunks").Set(identifier, std::move(data));
}

Json PersistentDataManager::ReadSaveChunk(const std::string& identifier)
{
    return RecordIn(GetOrCreate("chunks"), identifier);
}

void PersistentDataManager::CleanSaveChunk(const std::string& identifier)
{
    GetOrCreate("chunks").Set(identifier, Json::Null());
}

/// The categorised record where there is one, else the uncategorised.
static Json FindOther(const std::string& guid, const std::string& category)
{
    // Otherwise all objects without a GUID would share the record at the empty key.
    if (guid.empty())
        return {};
    Json other = PersistentDataManager::GetOrCreate("other");
    Json grouped = category.empty() ? Json() : PersistentDataManager::RecordIn(other[category], guid);
    return grouped ? grouped : PersistentDataManager::RecordIn(other, guid);
}

ImmutableJSONSaveData PersistentDataManager::GetOtherData(const std::string& guid,
                                                          const std::string& category)
{
    // When nothing is found, this wraps a new empty object: hasAny() is false and the getters give
    // their fallbacks.
    return ImmutableJSONSaveData(FindOther(guid, category));
}

void PersistentDataManager::LoadOtherData(const std::string& guid, const std::string& category,
                                          const std::function<void(const SaveData&)>& load)
{
    // `load` is called even when there is no record, with an empty one, so it has to tell the two
    // apart by hasAny() if that matters.
    if (!guid.empty() && load)
        load(GetOtherData(guid, category));
}

void PersistentDataManager::SetOtherData(const std::string& guid, const std::string& category,
                                         const std::function<void(SaveData&)>& save)
{
    if (guid.empty())
        return;
    // Works on the record that was found, which is why keys that `save` doesn't touch keep their
    // values.
    JSONSaveData record(FindOther(guid, category));
    if (save)
        save(record);
    // A new record belongs to the tree only from here on. One that was found outside its category
    // is now put under it as well, where FindOther looks first the next time.
    Json other = GetOrCreate("other");
    (category.empty() ? other : EnsureObject(other, category)).Set(guid, record.data());
}

bool PersistentDataManager::HasOtherData(const std::string& identifier)
{
    // Looks at the top level only, so a record that stands under a category isn't found by its
    // GUID.
    return GetOrCreate("other").Has(identifier);
}

// ---- Files ----

static Files::Path FilePath(const std::string& identifier, bool isSynced)
{
    // A synced "A" becomes "Saves/A.json" in the folder for persistent data, any other "A.json"
    // directly in it.
    return (isSynced ? Files::persistentData() / "Saves" : Files::persistentData()) / (identifier + ".json");
}

bool PersistentDataManager::WriteFile(const std::string& identifier, const std::string& text, bool isSynced)
{
    std::string problem;
    if (Files::Write(FilePath(identifier, isSynced), text, &problem))
        return true;
    Log::Error("\"" + identifier + "\" was not saved: " + problem);
    return false;
}

void PersistentDataManager::ReadFile(const std::string& identifier, const std::string& defaultValue,
                                     const std::function<void(bool found, const std::string& text)>& callback,
                                     bool isSynced)
{
    std::optional<std::string> text = Files::Read(FilePath(identifier, isSynced));
    callback(text.has_value(), text.value_or(defaultValue));
}

bool PersistentDataManager::HasFile(const std::string& identifier, bool isSynced)
{
    Files::Path file = FilePath(identifier, isSynced);
    // An empty file counts as none, but one that is there and can't be read counts as something,
    // so that a caller doesn't take its name for unused.
    return !Files::Read(file).value_or("").empty() || Files::IsUnreadable(file);
}

bool PersistentDataManager::DeleteFile(const std::string& identifier, bool isSynced)
{
    std::error_code error;
    std::filesystem::remove(FilePath(identifier, isSynced), error);
    if (error)
        Log::Error("\"" + identifier + "\" was not deleted: " + error.message());
    // A file that wasn't there is no error to std::filesystem::remove, so deleting it twice gives
    // true both times.
    return !error;
}

bool PersistentDataManager::ReplaceFile(const std::string& oldIdentifier,
                                        const std::string& replacingIdentifier, bool isSynced)
{
    std::optional<std::string> replacing = Files::Read(FilePath(replacingIdentifier, isSynced));
    if (!replacing)
        return false;
    std::optional<std::string> old = Files::Read(FilePath(oldIdentifier, isSynced));
    if (!old) {
        Log::Error("\"" + oldIdentifier + "\" can't be replaced: there is no such file");
        return false;
    }
    // The backup comes before the rename, which overwrites the old file: if it can't be written,
    // both files are still as they were. There is one backup for each folder, so the next
    // replacement overwrites it.
    if (!WriteFile("ReplacingBackup", *old, isSynced))
        return false;
    std::error_code error;
    std::filesystem::rename(FilePath(replacingIdentifier, isSynced), FilePath(oldIdentifier, isSynced),
                            error);
    if (error)
        Log::Error("\"" + oldIdentifier + "\" was not replaced: " + error.message());
    return !error;
}

static void KeepDamaged(const std::string& identifier, const std::string& text, bool isSynced)
{
    Files::Path kept = FilePath(identifier + ".damaged", isSynced);
    // A copy that doesn't exist yet compares as different and is written. The same damage met
    // again writes nothing, while another damaged text under this name replaces the copy.
    if (!text.empty() && Files::Read(kept) != text)
        Files::Write(kept, text);
}

void PersistentDataManager::ReportDamage(const std::string& what)
{
    // Each message is told once for a live tree. The first one takes the slot's name away, so that
    // later ones are logged without copying: by then a save may have replaced the file, and its
    // new content would overwrite the copy of the damaged one.
    if (trees->toldDamage.insert(what).second)
        ReportDamage(what, std::exchange(trees->undamagedSlot, ""));
}

void PersistentDataManager::ReportDamage(const std::string& what, const std::string& slotIdentifier)
{
    Log::Warning("the save is damaged: " + what);
    // The copy is made from the file and not from the live tree, in which the damaged record may
    // be about to be replaced. Without a slot, as after LoadFromText, there is only the log.
    if (!slotIdentifier.empty())
        KeepDamaged(slotIdentifier, Files::Read(FilePath(slotIdentifier, true)).value_or(""), true);
}

/// The tree in a file's text.
static Json Parse(const std::string& identifier, const std::string& text, bool isSynced)
{
    std::string problem;
    Json tree = Json::Parse(text, &problem);
    // Valid JSON isn't enough: an array or a plain number parses without a problem and is refused
    // here, with "no object" as the reason.
    if (tree.isObject())
        return tree;
    Log::Error("\"" + identifier +
               "\" is damaged and can't be used: " + (problem.empty() ? "no object" : problem));
    KeepDamaged(identifier, text, isSynced);
    return {};
}

/// Older games listed the seen cutscenes again and again. True when the tree changed.
static bool FixLargeSaveData(const Json& tree)
{
    constexpr size_t suspicious = 50; // entries: the game has fewer cutscenes
    Json record = tree["cutscenes"];
    Json list = record["cutscenesCompleted"];
    // Shorter lists are left alone, even if names repeat in them.
    if (list.size() < suspicious)
        return false;
    // Keeps the first entry of each name in the order of the list: 60 entries with 12 different
    // names become 12.
    std::set<std::string> known;
    Json distinct = Json::Array();
    for (const Json& name : list.items())
        if (known.insert(name.AsText()).second)
            distinct.Add(name);
    record.Set("cutscenesCompleted", distinct);
    return true;
}

static void CallBack(const PersistentDataManager::Callback& callback)
{
    if (callback)
        callback();
}

static bool WriteTree(const std::string& identifier, const Json& tree, bool isSynced,
                      const PersistentDataManager::Callback& callback)
{
    if (!PersistentDataManager::WriteFile(identifier, tree.ToText(), isSynced))
        return false;
    CallBack(callback);
    return true;
}

bool PersistentDataManager::Save(const std::string& slotIdentifier, const Callback& completeCallback)
{
    return WriteTree(slotIdentifier, trees->data, true, completeCallback);
}

Json PersistentDataManager::Read(const std::string& slotIdentifier)
{
    std::optional<std::string> text = Files::Read(FilePath(slotIdentifier, true));
    Json tree = text ? Parse(slotIdentifier, *text, true) : Json();
    // Changes only the tree in memory; the file keeps its long list until the slot is saved again.
    FixLargeSaveData(tree);
    return tree;
}

Json PersistentDataManager::ReadText(const std::string& saveDataText)
{
    std::string problem;
    Json tree = Json::Parse(saveDataText, &problem);
    if (!tree.isObject()) {
        Log::Error("the save can't be used: " + (problem.empty() ? "no object" : problem));
        return {};
    }
    FixLargeSaveData(tree);
    return tree;
}

static bool Accept(Json tree, const std::string& slot, const PersistentDataManager::Callback& callback)
{
    // A slot that can't be read leaves the live tree untouched, and neither the listeners of
    // onLoad nor the callback hear of it.
    if (!tree)
        return false;
    PersistentDataManager::Replace(std::move(tree), slot);
    CallBack(callback);
    return true;
}

bool PersistentDataManager::Load(const std::string& slotIdentifier, const Callback& completeCallback)
{
    return Accept(Read(slotIdentifier), slotIdentifier, completeCallback);
}

bool PersistentDataManager::LoadFromText(const std::string& saveDataText, const Callback& completeCallback)
{
    return Accept(ReadText(saveDataText), "", completeCallback);
}

void PersistentDataManager::LoadSlotData(const std::string& slotIdentifier,
                                         const DataCallback& completeCallback)
{
    std::optional<std::string> text = Files::Read(FilePath(slotIdentifier, true));
    Json tree = text ? Parse(slotIdentifier, *text, true) : Json();
    // This tree never becomes the live one, so no later Save would store the shortened list, and
    // it is written back at once.
    if (FixLargeSaveData(tree))
        WriteFile(slotIdentifier, tree.ToText(), true);
    // Runs in every case, with false when the file is missing, damaged or holds an empty object.
    // It is called without a check, so it must not be empty.
    completeCallback(tree.size() > 0, tree);
}

void PersistentDataManager::Delete(const std::string& slotIdentifier, const Callback& completeCallback)
{
    DeleteFile(slotIdentifier, true);
    // The live tree is emptied whichever slot was named, and the listeners of onLoad run before
    // the callback.
    ClearData();
    CallBack(completeCallback);
}

bool PersistentDataManager::SaveGlobal(const Callback& completeCallback)
{
    return WriteTree(globalFile, trees->global, true, completeCallback);
}

/// Reads a file into one of the trees; false when there is none of use.
static bool LoadTree(const std::string& identifier, bool isSynced, Json& tree)
{
    std::optional<std::string> text = Files::Read(FilePath(identifier, isSynced));
    Json read = text ? Parse(identifier, *text, isSynced) : Json();
    // Only a usable tree replaces the present one, so without a file the values in memory go on to
    // hold.
    if (read)
        tree = read;
    return bool(read);
}

void PersistentDataManager::LoadGlobal(const DataCallback& completeCallback)
{
    // The callback gets true or isn't called at all, as in LoadSettings.
    if (LoadTree(globalFile, true, trees->global) && completeCallback)
        completeCallback(true, trees->global);
}

bool PersistentDataManager::SaveSettings(const Callback& completeCallback)
{
    return WriteTree(settingsFile, trees->settings, false, completeCallback);
}

void PersistentDataManager::LoadSettings(const DataCallback& completeCallback)
{
    // SaveSettings writes outside "Saves", so that place comes first. The file in "Saves" is tried
    // only when the first is missing or can't be used.
    bool loaded =
        LoadTree(settingsFile, false, trees->settings) || LoadTree(settingsFile, true, trees->settings);
    if (loaded && completeCallback)
        completeCallback(true, trees->settings);
}
