#pragma once

#include "ai/agents/Agent.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"
#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"

class SoundEventEmitter;

/// How far something glides when it has appeared.
struct Appearance {
    Vector3 _enableTweenVector{0};
    float _enableTweenTime = 1; // seconds

    void Show(Transform& made) const;
    /// Lets an agent come and glide away from a place, once in a game. Nothing without a template.
    void SpawnOnce(Agent* original, const std::string& id, const Transform& place) const;

    static constexpr auto describe = [](auto& type) {
        type.field("enableTweenVector", &Appearance::_enableTweenVector)
            .field("enableTweenTime", &Appearance::_enableTweenTime);
    };
};

/// Where an agent comes into being: once in a game, and again as long as it is lost before it was complete. Those that
/// follow from it differ in what makes them spawn.
class AgentSpawner : public Component,
                     public virtual INotifyingInteractionRequirement,
                     public ITriggerEffect,
                     public IOrvanelBehaviour,
                     public Appearance {
public:
    void Spawn();
    /// Something else than usual, under an id of its own. It can be made again even when it was complete.
    void SpawnMulti(Agent* agentTemplate, const std::string& extraId);
    void Trigger() override { Spawn(); }

    /// It lives, or has done its part.
    bool hasSpawned() const;
    bool isSatisfied() const override { return hasSpawned(); }
    Event<>& onChanged() override { return _onChanged; }
    Event<Agent&> onAgentSpawned;

    Routine ManualAwake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    friend struct Description<AgentSpawner>;

    virtual void OnSpawnedAgent(Agent&) {}

private:
    std::string AgentId() const { return GuidOf(object()) + _extraId; }
    Routine SoundAtEndOfFrame();

    Ref<Agent> _agentTemplate;
    Ref<SoundEventEmitter> _canSpawnSound; // as long as it hasn't spawned
    Ref<SoundEventEmitter> _completeSound;
    Ref<SceneObject> _canSpawnIndicator; // shown as long as it hasn't spawned
    Ref<ICompleteStateProvider> _trigger;

    bool _isReady = false;
    std::string _extraId;
    Ref<Agent> _spawned;
    Event<> _onChanged;
};
