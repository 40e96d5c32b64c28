#include "core/spawn/SpawnManager.h"

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/LevelMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/assets/Assets.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/text/Strings.h"

#include <algorithm>
#include <unordered_map>

COMPONENT(SpawnManager);

static const std::string recordName = "SpawnManager";
static constexpr int mostDespawns = 100'000; // read from a save

struct SpawnState : Object {
    std::unordered_map<std::string, Spawnable*> templates;
    std::unordered_map<std::string, Ref<Spawnable>> spawnedObjects;  // since the level was loaded
    std::unordered_map<std::string, Ref<Spawnable>> expectedObjects; // authored ones, for their next spawn
    std::vector<std::string> spawnablesToDespawn;                    // refused at their next spawn

    SpawnState()
    {
        // Those of one game must not reach another one's save.
        PersistentDataManager::onLoad().Add(this, [this] { spawnablesToDespawn.clear(); });
    }
};

static PerRun<SpawnState> state;

void Spawnables::Initialize()
{
    state->templates.clear();
    for (const std::string& file : Assets::FilesWithLabel("Spawnables")) {
        auto* original = ObjectAs<Spawnable>(Assets::Find(file));
        if (!original)
            continue;
        const std::string& id = original->spawnableID();
        std::string place = file + ", " + original->name() + ", " + original->type().name + ".spawnableID";
        if (id.empty())
            Log::Content(place, "is needed: saves find the template by it");
        else if (auto [first, isNew] = state->templates.emplace(id, original); !isNew)
            Log::Content(place, "\"" + id + "\" is also that of another template, " + first->second->name());
    }
}

bool Spawnables::IsDeprecated(const std::string& spawnableID)
{
    return spawnableID == "Fennick Group" || spawnableID == "Fennick Character";
}

Spawnable* Spawnables::GetSpawnableTemplate(const std::string& spawnableID)
{
    if (IsDeprecated(spawnableID))
        return nullptr;
    auto found = state->templates.find(spawnableID);
    return found == state->templates.end() ? nullptr : found->second;
}

template <class Message>
static void Announce(const SceneObject& object)
{
    Messenger::Dispatch(Message{.behaviours = object.GetAllInChildren<IOrvanelBehaviour>()});
}

/// Puts the authored object that waits for this spawn in its place; none when there is none.
static Spawnable* BringExpected(const Spawnable& original, Vector3 position, Quaternion rotation,
                                const std::string& identifier, SceneObject* parent)
{
    Spawnable* expected = SpawnManager::GetExpected(identifier);
    if (!expected || expected->spawnableID() != original.spawnableID())
        return nullptr;
    state->expectedObjects.erase(identifier);
    SceneObject& object = expected->object();
    bool stays = object.parent() == parent; // then it may be hidden there
    object.SetParent(parent);
    object.transform().SetPose(position, rotation);
    if (!stays)
        object.SetActive(true);
    return expected;
}

Spawnable* SpawnManager::Spawn(Spawnable* original, Vector3 position, Quaternion rotation,
                               std::string identifier, SceneObject* parent)
{
    if (!original)
        return nullptr;
    if (IsBlank(identifier))
        identifier = NewGuid();
    std::vector<std::string>& refused = state->spawnablesToDespawn;
    if (auto found = std::find(refused.begin(), refused.end(), identifier); found != refused.end()) {
        refused.erase(found);
        return nullptr;
    }

    Spawnable* spawned = BringExpected(*original, position, rotation, identifier, parent);
    if (!spawned) {
        SceneObject& object = original->object().CopyAsleep(parent);
        object.transform().SetPose(position, rotation);
        spawned = object.Get<Spawnable>();
        spawned->SetIdentifier(identifier); // before its hooks, which may look at it
        object.Awaken();
    }
    state->spawnedObjects[identifier] = spawned;
    Announce<NLevelChunkBehavioursAdd>(spawned->object());
    return spawned;
}

bool SpawnManager::Expect(Spawnable& authored)
{
    if (GetExpected(authored.identifier()))
        return false;
    state->expectedObjects[authored.identifier()] = &authored;
    return true;
}

Spawnable* SpawnManager::GetExpected(const std::string& identifier)
{
    auto found = state->expectedObjects.find(identifier);
    Spawnable* expected = found == state->expectedObjects.end() ? nullptr : found->second.get();
    return expected && !expected->destroyRequested() ? expected : nullptr;
}

Spawnable* SpawnManager::Spawn(const std::string& spawnableID, Vector3 position, Quaternion rotation,
                               std::string identifier, SceneObject* parent)
{
    return Spawn(Spawnables::GetSpawnableTemplate(spawnableID), position, rotation, std::move(identifier),
                 parent);
}

Spawnable* SpawnManager::SpawnLocal(const std::string& spawnableID, Vector3 localPosition,
                                    Quaternion rotation, std::string identifier, SceneObject* parent)
{
    Vector3 position = parent ? parent->transform().ToWorld(localPosition) : localPosition;
    return Spawn(spawnableID, position, rotation, std::move(identifier), parent);
}

void SpawnManager::Despawn(const std::string& identifier)
{
    auto found = state->spawnedObjects.find(identifier);
    // Who has got a new identifier since is somebody else.
    Spawnable* spawned = found == state->spawnedObjects.end() ? nullptr : found->second.get();
    if (spawned && !spawned->destroyRequested() && spawned->identifier() == identifier)
        Despawn(*spawned);
    else
        state->spawnablesToDespawn.push_back(identifier);
}

void SpawnManager::Despawn(Spawnable& spawnable)
{
    state->spawnedObjects.erase(spawnable.identifier());
    Announce<NLevelChunkBehavioursRemove>(spawnable.object());
    Destroy(&spawnable.object());
}

void SpawnManager::Initialise()
{
    SceneSingletonNoTemp::Initialise();
    Messenger::AddPersistentListener<NLoadingLevel, &SpawnManager::OnLoadingLevel>(this);
    Messenger::AddPersistentListener<CLevelSave, &SpawnManager::OnSave>(this);
}

void SpawnManager::OnLoadingLevel()
{
    state->spawnedObjects.clear();
    state->expectedObjects.clear();
    state->spawnablesToDespawn.clear();
    ImmutableJSONSaveData record = PersistentDataManager::GetOtherData(recordName);
    for (int i = 0; i < mostDespawns; ++i) {
        std::string identifier = record.GetString("id" + std::to_string(i));
        if (identifier.empty())
            break;
        state->spawnablesToDespawn.push_back(identifier);
    }
}

void SpawnManager::OnSave()
{
    PersistentDataManager::SetOtherData(recordName, "", [](SaveData& data) {
        const std::vector<std::string>& refused = state->spawnablesToDespawn;
        for (size_t i = 0; i < refused.size(); ++i)
            data.SetString("id" + std::to_string(i), refused[i]);
        // A longer list may stand there from before: reading ends here.
        std::string end = "id" + std::to_string(refused.size());
        if (data.HasKey(end))
            data.SetString(end, "");
    });
}
