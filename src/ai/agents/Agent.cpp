/*
 * Keeps track of agents by id, so that callers can tell whether one is alive or complete before
 * they make another. Spawn clones a template and registers the clone through SetId. Complete
 * either puts a successor in the agent's place under the same id or marks the id complete in the
 * save. The live agents and the completion answers known so far share one state, which is emptied
 * when a save is loaded.
 */
#include "ai/agents/Agent.h"

#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

#include <stdexcept>
#include <unordered_map>

COMPONENT(Agent)
    .field("type", &Agent::_type)
    .field("spawnAgentTemplate", &Agent::_spawnAgentTemplate)
    .field("enableTweenVector", &Agent::_enableTweenVector)
    .field("enableTweenTime", &Agent::_enableTweenTime)
    .field("anim", &Agent::_anim)
    .field("disableObjectWhenCompleted", &Agent::_disableObjectWhenCompleted)
    .field("id", &Agent::_id)
    .call("Complete", &Agent::Complete);
COMPONENT(MouseAgent).base<Agent>();
COMPONENT(BeeHive);

// Reading and writing share this category; if it changes, records saved before are no longer
// found.
static const char* const category = "Agents";

struct AgentState : Object {
    std::unordered_map<std::string, Ref<Agent>> active; // by id
    std::unordered_map<std::string, bool> isComplete;   // what the save tells, once it was asked

    AgentState()
    {
        PersistentDataManager::onLoad().Add(this, [this] {
            active.clear();
            isComplete.clear();
        });
    }
};

static PerRun<AgentState> state;

Agent& Agent::Spawn(Agent* original, const std::string& id, Vector3 position, Quaternion rotation,
                    SceneObject* parent, bool overrideId)
{
    if (!original)
        throw std::invalid_argument("Spawning agent prefab cannot be null");
    if (!parent)
        parent = LevelManager::GetSpawnParentAt(position);
    SceneObject& object = Clone(original->object(), position, rotation, parent);
    Messenger::Dispatch(NLevelChunkBehavioursAdd{.behaviours = object.GetAllInChildren<IOrvanelBehaviour>()});
    Agent& agent = *object.Get<Agent>();
    // SetId is what enters the clone among the active agents; the id field alone doesn't.
    agent.SetId(id, overrideId);
    return agent;
}

Agent* Agent::TryGetAgent(const std::string& id)
{
    auto found = state->active.find(id);
    return found == state->active.end() ? nullptr : found->second.get();
}

bool Agent::HasSpawned(const std::string& id)
{
    return TryGetAgent(id) || AgentSaveManager::IsAgentComplete(id);
}

void Agent::SetId(const std::string& id, bool overrideOthers)
{
    // Has to come before _id changes, since the entry is looked up under the old id.
    GiveUpId();
    _id = id;
    if (_id.empty())
        return;
    // A new id gets an empty entry here, which counts as free. If another live agent holds it and
    // overrideOthers is false, this one carries the id, but TryGetAgent still returns the other.
    Ref<Agent>& holder = state->active[_id];
    if (!holder || overrideOthers)
        holder = this;
}

void Agent::OnDestroy()
{
    GiveUpId();
}

/// Who followed it, or had the id before, keeps it.
void Agent::GiveUpId()
{
    auto found = state->active.find(_id);
    if (found != state->active.end() && (!found->second || found->second == this))
        state->active.erase(found);
}

bool Agent::isOnErrand() const
{
    const CharacterMover* mover = CharacterMover::FetchComponent(&object());
    ITargetOverrider* leader = mover ? mover->targetOverrider() : nullptr;
    // Having an errand isn't enough: it has to be what leads the mover now.
    return leader && ObjectOf(leader) == errand.get();
}

// ---- Completing ----

void Agent::SetCompleteState()
{
    if (_disableObjectWhenCompleted)
        _disableObjectWhenCompleted->SetActive(false);
}

bool Agent::isComplete() const
{
    return AgentSaveManager::IsAgentComplete(_id);
}

void Agent::IsDestroying()
{
    // Marks the id complete even when a successor is set, and makes none. OnDestroy doesn't do so:
    // being destroyed alone completes nothing.
    AgentSaveManager::SetAgentComplete(*this);
}

void Agent::Complete()
{
    SetCompleteState();
    if (_spawnAgentTemplate) {
        Agent* holder = TryGetAgent(_id);
        // Keeps a repeated call from making a second successor. Once A with id "x" has spawned B,
        // B holds "x" and A stops here; after B has completed, the save answers instead.
        if ((holder && holder != this) || isComplete())
            return;
        SpawnNext();
    } else {
        AgentSaveManager::SetAgentComplete(*this);
    }
    if (_type == AgentType::Inspiration)
        Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::Inspiration);
    else if (_type == AgentType::Bee)
        Messenger::Dispatch(NPlayerTutorialStepComplete{}, QuellipTutorialStates::BeeHive);
}

void Agent::SpawnNext()
{
    // Overrides because this agent still holds the id. The id stays incomplete, for the successor
    // has yet to do its part.
    Transform& next =
        Spawn(_spawnAgentTemplate, _id, transform().position(), transform().rotation(), nullptr, true)
            .transform();
    if (!Math::Same(_enableTweenVector, Math::zero))
        Tween::Move(next, next.position() + _enableTweenVector, _enableTweenTime);
}

bool AgentSaveManager::IsAgentComplete(const std::string& agentGuid)
{
    if (agentGuid.empty())
        return false;
    auto known = state->isComplete.find(agentGuid);
    if (known == state->isComplete.end()) {
        // The save is asked once for each id until the map is cleared. A false is kept too, so
        // SetAgentComplete has to update the map as well as the save.
        bool isComplete = PersistentDataManager::GetOtherData(agentGuid, category).GetBool("Complete");
        known = state->isComplete.emplace(agentGuid, isComplete).first;
    }
    return known->second;
}

void AgentSaveManager::SetAgentComplete(const Agent& agent)
{
    if (agent.id().empty())
        return;
    state->isComplete[agent.id()] = true;
    PersistentDataManager::SetOtherData(agent.id(), category, [&](SaveData& record) {
        record.SetString(agent.type().name, agent.name());
        record.SetBool("Complete", true);
    });
}

void AgentSaveManager::Clear()
{
    state->isComplete.clear();
}
