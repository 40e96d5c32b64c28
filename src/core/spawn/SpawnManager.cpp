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
    std::unordered_map<std::string, Ref<Spawnable>> spawnedObjects; // since the level was loaded
    std::vector<std::string> spawnablesToDespawn;                   // refused at their next spawn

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
    for (Object* asset : Assets::WithLabel("Spawnables")) {
        auto* original = ObjectAs<Spawnable>(asset);
        if (!original || original->spawnableID().empty())
            continue;
        if (!state->templates.emplace(original->spawnableID(), original).second)
            Log::Content(original->name(),
                         "has the spawnableID \"" + original->spawnableID() + "\" of another template");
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

    SceneObject& object = original->object().CopyAsleep(parent);
    object.transform().SetPose(position, rotation);
    Spawnable& spawned = *object.Get<Spawnable>();
    spawned.SetIdentifier(identifier); // before its hooks, which may look at it
    object.Awaken();
    state->spawnedObjects[identifier] = &spawned;
    Announce<NLevelChunkBehavioursAdd>(object);
    return &spawned;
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
