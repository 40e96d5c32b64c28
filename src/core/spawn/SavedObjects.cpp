#include "core/spawn/SavedObjects.h"

#include "core/save/PersistentDataManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"

#include <algorithm>
#include <set>

void SavedObjects::AddAll(const Scene& scene)
{
    for (Spawnable* spawnable : scene.GetAll<Spawnable>(true)) {
        spawnable->SetAuthored();
        Add(*spawnable);
    }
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
        else if (spawnable->object().parent() != &parent)
            entry.SetString("at", spawnable->object().path());
        spawnables.Set(spawnable->identifier(), entry.data());
    }
    return Json::Object({{"permanent", permanent}, {"spawnables", spawnables}});
}

/// The key of an authored object's record: its identifier, or else the place where it was left untouched.
static std::string KeyOf(const Spawnable& authored, const Json& saved, const std::set<std::string>& taken)
{
    std::string path = authored.object().path();
    auto isIts = [&](const std::string& key, const Json& node) {
        ImmutableJSONSaveData entry(node);
        return !taken.count(key) && entry.GetString("spawnableID") == authored.spawnableID() &&
               (key == authored.identifier() || entry.GetString("hiddenAt") == path ||
                entry.GetString("at") == path);
    };
    if (isIts(authored.identifier(), saved[authored.identifier()]))
        return authored.identifier();
    for (const auto& [key, node] : saved.members())
        if (isIts(key, node))
            return key;
    return {};
}

/// Whether some other record has the object with that identifier: the hero's hand, another scene, a helper's place.
static bool IsKept(const Json& tree, const std::string& identifier, const Json& except)
{
    if (tree.Is(except))
        return false;
    if (tree["identifier"].AsText() == identifier)
        return true;
    auto keeps = [&](const Json& each) { return IsKept(each, identifier, except); };
    return std::any_of(tree.items().begin(), tree.items().end(), keeps) ||
           std::any_of(tree.members().begin(), tree.members().end(),
                       [&](const Json::Member& member) { return keeps(member.second); });
}

static bool IsKeptElsewhere(const std::string& identifier, const Json& record)
{
    return IsKept(PersistentDataManager::playerData(), identifier, record) ||
           IsKept(PersistentDataManager::GetOrCreate("chunks"), identifier, record) ||
           IsKept(PersistentDataManager::GetOrCreate("other"), identifier, record);
}

/// Where a saved object belongs: an authored one that nobody took away stays below the object that it was placed in.
static SceneObject* ParentOf(const SaveData& entry, const Spawnable* authored, SceneObject& parent)
{
    if (!authored)
        return &parent;
    const SceneObject& object = authored->object();
    std::string path = object.path();
    bool isAround =
        !object.parent() || object.parent()->activeInHierarchy(); // else nobody would see it again
    bool stays = entry.GetString("hiddenAt") == path || (entry.GetString("at") == path && isAround);
    return stays ? object.parent() : &parent;
}

/// Brings one back: the authored object, or else a copy of its template. None, and a report, when that has gone.
static Spawnable* Restore(const std::string& key, const SaveData& entry, SceneObject& parent)
{
    std::string spawnableID = entry.GetString("spawnableID");
    if (!Spawnables::GetSpawnableTemplate(spawnableID)) {
        if (!Spawnables::IsDeprecated(spawnableID))
            PersistentDataManager::ReportDamage("\"" + key + "\" is lost, there is no \"" + spawnableID +
                                                "\"");
        return nullptr;
    }
    std::string identifier = entry.GetString("identifier");
    Spawnable* spawned =
        SpawnManager::Spawn(spawnableID, parent.transform().ToWorld(entry.GetVector3("position")),
                            entry.GetQuaternion("rotation"), identifier,
                            ParentOf(entry, SpawnManager::GetExpected(identifier), parent));
    if (!spawned)
        return nullptr;
    if (!entry.HasKey("hiddenAt"))
        spawned->object().SetActive(true); // the story may have shown it
    if (Json saveData = entry.GetJsonNode("saveData"))
        spawned->Load(saveData);
    return spawned;
}

void SavedObjects::Read(const Json& record, SceneObject& parent)
{
    if (!record)
        return;
    Json spawnables = PersistentDataManager::RecordIn(record, "spawnables");
    std::vector<Ref<Spawnable>> authored = std::exchange(_spawnables, {});
    std::set<std::string> known;
    for (const Ref<Spawnable>& spawnable : authored) {
        if (!spawnable)
            continue;
        if (std::string key = KeyOf(*spawnable, spawnables, known); !key.empty()) {
            known.insert(key);
            spawnable->SetIdentifier(key);
        }
        if (!SpawnManager::Expect(*spawnable))
            SpawnManager::Despawn(*spawnable);
    }

    SaveDataUtils::LoadSaveables(PersistentDataManager::RecordIn(record, "permanent"), LiveSaveables());
    for (const auto& [key, node] : spawnables.members())
        if (Spawnable* spawned = Restore(key, ImmutableJSONSaveData(node), parent))
            _spawnables.push_back(spawned);

    for (const Ref<Spawnable>& spawnable : authored) {
        if (!spawnable || SpawnManager::GetExpected(spawnable->identifier()) != spawnable)
            continue;
        if (IsKeptElsewhere(spawnable->identifier(), record))
            spawnable->object().SetActive(false); // until that is loaded
        else
            SpawnManager::Despawn(*spawnable);
    }
}
