#include "ai/agents/AgentSpawner.h"
#include "core/save/PersistentDataManager.h"
#include "core/utils/CameraUtils.h"
#include "core/utils/ListUtils.h"
#include "engine/object/Describe.h"
#include "engine/object/NameOf.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMover.h"
#include "movement/navigation/Wandering.h"
#include "tunes/TuneContracts.h"

#include <map>
#include <optional>

// Butterflies that sometimes rise out of flowers, and fly away if nobody lures them. Code never asks for them, so they
// have no header.

// ---- How many are out ----

/// Over all flowers of the level.
struct TriggeredButterflyManager : Object {
    TriggeredButterflyManager()
    {
        PersistentDataManager::onLoad().Add(this, [this] {
            _counters.clear();
            _lastSpawnTime = 0;
        });
    }

    bool CanSpawn(float delay) const
    {
        return delay <= 0 || _lastSpawnTime <= 0 || Time::now() >= _lastSpawnTime + delay;
    }
    /// Answers how many of its kind are out now.
    int AddButterfly(AgentType type)
    {
        _lastSpawnTime = Time::now();
        return ++_counters[type];
    }
    void RemoveButterfly(AgentType type)
    {
        if (_counters[type] > 0)
            --_counters[type];
    }
    int Count(AgentType type) { return _counters[type]; }

private:
    std::map<AgentType, int> _counters;
    double _lastSpawnTime = 0;
};

static PerRun<TriggeredButterflyManager> manager;

// ---- The butterfly ----

/// Hovers from place to place until the hero's tune wins it over. After a while it rises and is gone.
struct FlowerButterfly : Component, IOrvanelBehaviour, ITargetOverrider {
    int maxSpawnNumber() const { return _maxSpawnNumber; }

    void SetWanderingDefinition(IWanderingDefinition* definition) { _wanderingDefinition = definition; }
    /// From now on it counts among those that are out, until it is gone.
    void SetCounted(AgentType type) { _countedAs = type; }

    Routine ManualStart() override
    {
        _characterMover = Get<CharacterMover>();
        if (!_agent)
            _agent = GetInChildren<Agent>();
        if (!_characterMover || !_agent)
            co_return;
        if (_agent->isComplete())
            SetReacting(_followTuneEffect, false);
        else if (!_characterMover->hasTargetOverrider()) // else a zone has it already
            _characterMover->SetTargetOverrider(this);
        _startTime = Time::now();
        _targetPosition = GetGroundPosition(transform().position()) + Math::up * _maxHoverHeight;
        _isFree = true;
    }

    static Vector3 GetGroundPosition(Vector3 position)
    {
        constexpr float high = 1000;
        auto ground =
            Physics::RayCast({position + Math::up * high, -Math::up}, 2 * high, {Layers::Mask("Ground")});
        return ground ? Vector3(position.x, ground->point.y, position.z) : position;
    }

    void SetNewTargetPosition()
    {
        if (_wanderingDefinition)
            _targetPosition = GetGroundPosition(_wanderingDefinition->GetNextTarget()) +
                              Math::up * Random::Range(1.0f, _maxHoverHeight);
        if (Time::now() - _startTime <= _timeBeforeEscape)
            return;
        constexpr float beyondTheTrees = 20;
        _isAscending = true;
        _targetPosition += Math::up * beyondTheTrees;
    }

    Vector3 position() const override { return _targetPosition; }
    bool IsWithinTriggerDistance(Vector3 target, Vector3 position) const override
    {
        return glm::distance(target, position) <= triggerDistance(); // its height counts, too
    }
    void OnHitTarget(CharacterMover&) override
    {
        if (_isAscending)
            Destroy(&object());
        else
            SetNewTargetPosition();
    }

    void OnUpdate() override
    {
        if (!_isFree || GameManager::ShuldBePaused())
            return;
        constexpr float margin = 1; // of the screen, beyond its edges
        if (_characterMover->targetOverrider() != this || _agent->isComplete())
            _isFree = false;
        else if (_isAscending && !CameraUtils::IsOnScreen(transform().position(), margin))
            Destroy(&object());
    }

    void OnDestroy() override
    {
        if (_countedAs)
            manager->RemoveButterfly(*_countedAs);
    }

    float _timeBeforeEscape = 15; // seconds
    float _maxHoverHeight = 2;    // above the ground
    int _maxSpawnNumber = 3;      // of its kind at the same time; any number with 0
    Ref<ITuneEffect> _followTuneEffect;
    Ref<IWanderingDefinition> _wanderingDefinition;
    Ref<Agent> _agent;

    Ref<CharacterMover> _characterMover;
    Vector3 _targetPosition{0};
    double _startTime = 0;
    bool _isFree = false; // nobody has lured it yet
    bool _isAscending = false;
    std::optional<AgentType> _countedAs;
};
COMPONENT(FlowerButterfly)
    .field("timeBeforeEscape", &FlowerButterfly::_timeBeforeEscape)
    .field("maxHoverHeight", &FlowerButterfly::_maxHoverHeight)
    .field("maxSpawnNumber", &FlowerButterfly::_maxSpawnNumber)
    .field("followTuneEffect", &FlowerButterfly::_followTuneEffect)
    .field("wanderingDefinition", &FlowerButterfly::_wanderingDefinition)
    .field("agent", &FlowerButterfly::_agent);

// ---- The flowers ----

/// Lets one out by chance when somebody walks in.
struct ButterflySpawnTrigger : AgentSpawner {
    void OnTriggerEnter(Collider& other) override
    {
        constexpr int chance = 3;
        if (_triggerLayers.Has(other.object().layer()) && manager->CanSpawn(delayBeforeNextPossibleSpawn) &&
            (!_spawnOnThirdChance || Random::Range(0, chance) == 0))
            SpawnOne();
    }

    void SpawnOne()
    {
        ListUtils::Randomise(_butterflies);
        for (const Ref<FlowerButterfly>& each : _butterflies) {
            auto* agent = each ? each->object().GetInChildren<Agent>(true) : nullptr;
            if (!agent || (_notSpawnSameType && manager->Count(agent->agentType()) > 0))
                continue;
            AgentType type = agent->agentType();
            if (each->maxSpawnNumber() > 0 && manager->Count(type) >= each->maxSpawnNumber())
                return;
            int number = manager->AddButterfly(type);
            _isSpawned = false;
            SpawnMulti(agent, NameOf(type) + (_notSpawnSameType ? "" : std::to_string(number)));
            if (!_isSpawned) // that one is still out
                manager->RemoveButterfly(type);
            return;
        }
    }

    void OnSpawnedAgent(Agent& agent) override
    {
        _isSpawned = true;
        auto* butterfly = agent.Get<FlowerButterfly>();
        if (!butterfly)
            return;
        butterfly->SetCounted(agent.agentType());
        if (_butterflyWanderingDefinition)
            butterfly->SetWanderingDefinition(_butterflyWanderingDefinition);
    }

    bool _spawnOnThirdChance = true;
    bool _notSpawnSameType = false; // one of each kind at the same time
    LayerMask _triggerLayers;
    std::vector<Ref<FlowerButterfly>> _butterflies;
    Ref<IWanderingDefinition> _butterflyWanderingDefinition;
    float delayBeforeNextPossibleSpawn = 1; // seconds since the last one anywhere
    bool _isSpawned = false;
};
COMPONENT(ButterflySpawnTrigger)
    .base<AgentSpawner>()
    .field("spawnOnThirdChance", &ButterflySpawnTrigger::_spawnOnThirdChance)
    .field("notSpawnSameType", &ButterflySpawnTrigger::_notSpawnSameType)
    .field("triggerLayers", &ButterflySpawnTrigger::_triggerLayers)
    .field("butterflies", &ButterflySpawnTrigger::_butterflies)
    .field("butterflyWanderingDefinition", &ButterflySpawnTrigger::_butterflyWanderingDefinition)
    .field("delayBeforeNextPossibleSpawn", &ButterflySpawnTrigger::delayBeforeNextPossibleSpawn);

/// One pause for many flowers.
struct ButterflyIntervalController : Component {
    void OnEnable() override
    {
        for (const Ref<ButterflySpawnTrigger>& each : _butterflySpawnTriggers)
            if (each)
                each->delayBeforeNextPossibleSpawn = _delayBeforeNextPossibleSpawn;
    }

    float _delayBeforeNextPossibleSpawn = 3; // seconds
    std::vector<Ref<ButterflySpawnTrigger>> _butterflySpawnTriggers;
};
COMPONENT(ButterflyIntervalController)
    .field("delayBeforeNextPossibleSpawn", &ButterflyIntervalController::_delayBeforeNextPossibleSpawn)
    .field("butterflySpawnTriggers", &ButterflyIntervalController::_butterflySpawnTriggers);
