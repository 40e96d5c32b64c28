#include "core/spawn/SavedObjects.h"

#include "core/save/PersistentDataManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

#include <algorithm>

void SavedObjects::AddAll(const Scene& scene)
{
    for (Spawnable* spawnable : scene.GetAll<Spawnable>(true))
        Add(*spawnable);
    for (ISaveable* saveable : scene.GetAll<ISaveable>(true))
        if (!SceneObjectOf(ObjectOf(saveable))->GetInParents<Spawnable>(true)) { // those save themselves
            saveable->identifier(); // settled while it stands where it was authored
            _saveables.push_back(saveable);
        }
}

void SavedObjects::Add(Spawnable& spawnable)
{
    Remove(spawnable);
    _spawnables.push_back(&spawnable);
}

void SavedObjects::Remove(Spawnable& spawnable)
{
    std::erase_if(_spawnables, [&](const auto& each) { return each == &spawnable; });
}

std::vector<ISaveable*> SavedObjects::LiveSaveables() const
{
    std::vector<ISaveable*> live;
    for (const Ref<ISaveable>& saveable : _saveables)
        if (saveable && !ObjectOf(saveable.get())->destroyRequested())
            live.push_back(saveable);
    return live;
}

Json SavedObjects::Write(const SceneObject& parent, const std::string& root) const
{
    Json permanent = Json::Object(), spawnables = Json::Object();
    SaveDataUtils::SaveSaveables(permanent, LiveSaveables(), root);
    for (const Ref<Spawnable>& spawnable : _spawnables) {
        if (!spawnable || spawnable->destroyRequested())
            continue;
        Json saveData = Json::Object();
        spawnable->Save(saveData);
        JSONSaveData entry;
        entry.SetString("spawnableID", spawnable->spawnableID());
        entry.SetString("identifier", spawnable->identifier());
        entry.SetVector3("position", parent.transform().ToLocal(spawnable->transform().position()));
        entry.SetQuaternion("rotation", spawnable->transform().rotation());
        entry.SetJsonNode("saveData", saveData);
        if (!spawnable->object().activeInHierarchy())
            entry.SetString("hiddenAt", spawnable->object().path());
        spawnables.Set(spawnable->identifier(), entry.data());
    }
    return Json::Object({{"permanent", permanent}, {"spawnables", spawnables}});
}

/// The identifier under which an object was saved while something hid it, such as sand. It waits there again, where
/// that can show it. Empty when it wasn't hidden.
static std::string HiddenAs(const Spawnable& spawnable, const Json& saved,
                            const std::vector<std::string>& known)
{
    for (const auto& [key, node] : saved.members()) {
        ImmutableJSONSaveData entry(node);
        if (entry.GetString("hiddenAt") == spawnable.object().path() &&
            entry.GetString("spawnableID") == spawnable.spawnableID() &&
            std::find(known.begin(), known.end(), key) == known.end())
            return key;
    }
    return {};
}

void SavedObjects::Read(const Json& record, SceneObject& parent)
{
    if (!record)
        return;
    Json spawnables = PersistentDataManager::RecordIn(record, "spawnables");
    SaveDataUtils::LoadSaveables(PersistentDataManager::RecordIn(record, "permanent"), LiveSaveables());
    std::vector<std::string> hidden;
    for (const Ref<Spawnable>& spawnable : std::exchange(_spawnables, {})) {
        if (!spawnable)
            continue;
        std::string identifier = HiddenAs(*spawnable, spawnables, hidden);
        if (identifier.empty()) {
            SpawnManager::Despawn(*spawnable);
            continue;
        }
        hidden.push_back(identifier);
        ImmutableJSONSaveData entry(spawnables[identifier]);
        spawnable->transform().SetPose(parent.transform().ToWorld(entry.GetVector3("position")),
                                       entry.GetQuaternion("rotation"));
        spawnable->SetIdentifier(identifier);
        spawnable->Load(PersistentDataManager::RecordIn(spawnables[identifier], "saveData"));
        _spawnables.push_back(spawnable);
    }
    for (const auto& [key, node] : spawnables.members()) {
        if (std::find(hidden.begin(), hidden.end(), key) != hidden.end())
            continue;
        ImmutableJSONSaveData entry(node);
        std::string spawnableID = entry.GetString("spawnableID");
        if (!Spawnables::GetSpawnableTemplate(spawnableID)) {
            if (!Spawnables::IsDeprecated(spawnableID))
                PersistentDataManager::ReportDamage("\"" + key + "\" is lost, there is no \"" + spawnableID +
                                                    "\"");
            continue;
        }
        Spawnable* spawned =
            SpawnManager::SpawnLocal(spawnableID, entry.GetVector3("position"),
                                     entry.GetQuaternion("rotation"), entry.GetString("identifier"), &parent);
        if (!spawned)
            continue;
        if (Json saveData = entry.GetJsonNode("saveData"))
            spawned->Load(saveData);
        _spawnables.push_back(spawned);
    }
}
