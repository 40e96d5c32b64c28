/*
 * Makes an agent or a saved thing on entering a state and reports completion at once, so the state
 * has nothing to wait for. The two avoid a second one in different ways: the agent is looked up by
 * the id of this object, while the thing relies on a saved flag. Both call onSpawn last, after
 * Show(), so listeners find the new object in place. AgentSpawnNotifier turns the agent's event
 * into a requirement that others can ask for.
 */
#include "ai/agents/AgentSpawner.h"
#include "ai/minds/MindContracts.h"
#include "ai/minds/MindPage.h"
#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SpawnManager.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "levels/LevelManager.h"

// States that make something where they stand, once in a game, and lead on at once.

/// A small creature. While it lives, or once it has done its part, there is no second.
class AgentSpawnerBehaviour : public Component, public IAIBehaviour, public Appearance {
public:
    WiredEvent onSpawn;

    bool hasSpawned() const
    {
        std::string identifier = GuidOf(object());
        // Without an id no earlier agent can be found, so the answer is false; the log tells why.
        if (identifier.empty())
            Log::Error("Identifier is null");
        return !identifier.empty() && Agent::HasSpawned(identifier);
    }

    bool isComplete() const override { return true; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override
    {
        if (!_agentTemplate || hasSpawned())
            return;
        // Made under the same id that hasSpawned() looks up; under another one the next entry
        // wouldn't find it and would make a second.
        Show(Agent::Spawn(_agentTemplate, GuidOf(object()), transform().position(), transform().rotation(),
                          &object().root())
                 .transform());
        onSpawn();
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<AgentSpawnerBehaviour>;
    Ref<Agent> _agentTemplate;
};
COMPONENT(AgentSpawnerBehaviour)
    .with(Appearance::describe)
    .field("agentTemplate", &AgentSpawnerBehaviour::_agentTemplate)
    .field("onSpawn", &AgentSpawnerBehaviour::onSpawn);

/// Holds from the moment at which one has come.
struct AgentSpawnNotifier : Component, INotifyingInteractionRequirement, IOrvanelBehaviour {
    bool isSatisfied() const override { return _isComplete; }
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualStart() override
    {
        _agentSpawnerBehaviour->onSpawn.Add(this, [this] {
            // Set before the event goes out, so that a listener asking isSatisfied() already gets
            // true. Nothing sets it back.
            _isComplete = true;
            _onChanged();
        });
        co_return;
    }

    Ref<AgentSpawnerBehaviour> _agentSpawnerBehaviour;
    bool _isComplete = false;
    Event<> _onChanged;
};
COMPONENT(AgentSpawnNotifier).needs("agentSpawnerBehaviour", &AgentSpawnNotifier::_agentSpawnerBehaviour);

/// A thing that is saved.
class SpawnableSpawnerBehaviour : public Saver, public IAIBehaviour, public Appearance {
public:
    WiredEvent onSpawn;

    bool isComplete() const override { return true; }
    void UpdateBehaviour(AIController&) override {}
    void OnEnterState(AIController&, IAIBehaviour*, IAIEvent*) override
    {
        // The container is needed twice, as the source of the parent and to register the thing
        // afterwards. Without one nothing is made.
        ISaveDataContainer* container =
            _spawnableTemplate && !_spawned ? LevelManager::GetSaveDataContainer(object().scene()) : nullptr;
        if (!container)
            return;
        Spawnable* made = SpawnManager::Spawn(_spawnableTemplate, transform().position(),
                                              transform().rotation(), identifier(), container->spawnParent());
        if (!made)
            return;
        // Set only now that the thing exists; an attempt that failed has left it false, so the
        // next entry tries again.
        _spawned = true;
        container->AddSpawnable(*made);
        Show(made->transform());
        onSpawn();
    }
    void OnExitState(AIController&) override {}

private:
    friend struct Description<SpawnableSpawnerBehaviour>;

    Ref<Spawnable> _spawnableTemplate;
    bool _spawned = false;
};
COMPONENT(SpawnableSpawnerBehaviour)
    .base<Saver>()
    .with(Appearance::describe)
    .field("spawnableTemplate", &SpawnableSpawnerBehaviour::_spawnableTemplate)
    .field("onSpawn", &SpawnableSpawnerBehaviour::onSpawn)
    .saved("spawned", &SpawnableSpawnerBehaviour::_spawned);

static const MindWords words[] = {
    {"brings forth {agentTemplate:asset:templates/}", "AgentSpawnerBehaviour"},
    {"leaves {spawnableTemplate:asset:templates/spawnables/}", "SpawnableSpawnerBehaviour"},
};
