#pragma once

#include "ai/agents/Agent.h"
#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/animation/AnimationNames.h"
#include "movement/overriders/CharacterMovements.h"

class BaseCharacterAnimation;
class SoundEventEmitter;

/// Where the hero brings agents of one type: it can send each to a place of its own, and is satisfied when it has
/// enough of them.
class AgentZone : public ComponentSetTrigger<Agent>,
                  public virtual INotifyingInteractionRequirement,
                  public IOrvanelBehaviour {
public:
    enum class AgentEnterMode : int {
        None = 0, // they are only counted
        MoveToPositionAndDestroy = 1,
        MoveToPositions = 2, // and stay there, or circle there
    };

    bool isSatisfied() const override { return float(count()) >= _agentCount; }
    Event<>& onChanged() override { return _onChanged; }

    Routine ManualAwake() override;

protected:
    friend struct Description<AgentZone>;

    bool Filter(Agent& agent) const override { return agent.agentType() == _agentType; }
    using ComponentSetTrigger::Filter;
    bool removeOnExitTrigger() const override { return !_keepAgentsOutsideTrigger; }

    virtual void OnAgentEnter(Agent& agent);
    virtual void OnAgentExit(Agent& agent);
    /// It has come to where it is to vanish, which may take a moment.
    virtual void OnAgentServed(Agent&) {}
    /// Where the agent of that number goes. Those beyond the last place share it.
    virtual SceneObject& GetPosition(int index);

    void SetTargetOverrider(Agent& agent, int index);
    /// Sends it there without a word of its arrival.
    void Send(Agent& agent, SceneObject& destination, bool completeAgent,
              std::function<void(Agent*)> onReachTarget);
    void ShowAtPlace(Agent& agent) const;

    /// It has the only spot.
    bool IsHolder(const Agent& agent) const;
    /// Another one has that.
    bool IsTaken(const Agent& agent) const;

    float _agentCount = 0;
    AgentType _agentType = AgentType::Sibling;
    AgentEnterMode _agentEnterMode = AgentEnterMode::None;
    bool _completeAgent = true;
    bool _keepAgentsOutsideTrigger = true;
    Ref<SoundEventEmitter> _agentEnterSound, _agentReachedTargetSound;
    AnimationParameter _agentEnterAnimatorBool, _agentReachedPositionAnimatorBool;
    Ref<BaseCharacterAnimation> _anim; // the zone's own
    AnimationParameter _animTrigger;
    bool _allowOnlyOneAgent = false;
    std::vector<Ref<SceneObject>> _positions;
    Ref<Agent> _occupyingAgent;

private:
    void OnAddInternal(Agent& agent, Collider&) override
    {
        if (_isWatching)
            OnAgentEnter(agent);
    }
    void OnRemoveInternal(Agent& agent, Collider*) override
    {
        if (_isWatching)
            OnAgentExit(agent);
    }

    void ShowArrival();
    void Stay(Agent* agent);
    void Vanish(Agent* agent);
    void DestroyActor(Agent* agent);

    Event<> _onChanged;
    bool _isWatching = false;
};

/// Knows its agents again in a saved game.
class SavingAgentZone : public AgentZone, public ISaveable {
public:
    /// With those who have vanished here.
    int count() const override { return AgentZone::count() + _countedAgents; }

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

protected:
    friend struct Description<SavingAgentZone>;

    void OnAgentServed(Agent& agent) override;
    virtual void OnLoadedAgent(Agent&) {}

private:
    void Check(FieldReader& reader) const;
    void Restore(const std::string& id, int index);

    Ref<Agent> _spawnAgentTemplate;
    int _countedAgents = 0;
};

/// Answers the first agent only.
class OneShotAgentZone : public AgentZone, public ISaveable {
public:
    std::string identifier() const override { return GuidOf(object()); }

protected:
    void OnAgentEnter(Agent& agent) override;

private:
    friend struct Description<OneShotAgentZone>;
    bool _done = false;
};

/// Forgets in each new session who has vanished here.
class ButterflyChaseQuestZone : public SavingAgentZone {
public:
    void Save(SaveData& data) override;
};

/// Mice are complete as soon as there are enough.
class MouseQuestZone : public SavingAgentZone {
protected:
    void OnAgentEnter(Agent& agent) override;
};

/// A place that agents circle.
class CirclingPosition : public RegistryComponent<CirclingPosition> {
public:
    float radius() const { return _radius; }
    CircleDirection direction() const { return _direction; }
    float circlingSpeedModifier() const { return _circlingSpeedModifier; }

private:
    friend struct Description<CirclingPosition>;

    float _radius = 0;
    CircleDirection _direction = CircleDirection::Any;
    float _circlingSpeedModifier = 0.5f;
};

ENUM_NAMES(AgentZone::AgentEnterMode, {AgentZone::AgentEnterMode::None, "None"},
           {AgentZone::AgentEnterMode::MoveToPositionAndDestroy, "MoveToPositionAndDestroy"},
           {AgentZone::AgentEnterMode::MoveToPositions, "MoveToPositions"})
