#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/object/EnumNames.h"

class CharacterAnimation;

enum class AgentType : int {
    Sibling,
    Bee,
    Bug,
    Firefly,
    Duckling,
    Inspiration,
    RumbelowDropItem,
    FlowerButterflyA,
    FlowerButterflyB,
    FlowerButterflyC,
    Mouse,
};

/// A small creature or thing that is made during play and that the hero leads, lures or collects. By its id it is made
/// once only: whoever makes one asks first whether that is complete, or still alive.
class Agent : public RegistryComponent<Agent> {
public:
    /// Without a parent it belongs to the part of the level at that place. The first with an id keeps it, unless
    /// overridden.
    static Agent& Spawn(Agent* original, const std::string& id, Vector3 position, Quaternion rotation,
                        SceneObject* parent = nullptr, bool overrideId = false);
    /// The live one with an id; none when there is none.
    static Agent* TryGetAgent(const std::string& id);
    /// One with that id lives, or has done its part. There is no second.
    static bool HasSpawned(const std::string& id);

    AgentType agentType() const { return _type; }
    CharacterAnimation* anim() const { return _anim; }
    const std::string& id() const { return _id; }
    void SetId(const std::string& id, bool overrideOthers);

    /// It has done its part. Another may follow it under the same id; else that is complete for good.
    void Complete();
    bool isComplete() const;
    /// Looks as it does when it is complete.
    void SetCompleteState();
    /// Before it is taken away, having served its purpose.
    void IsDestroying();

    void OnDestroy() override;

    /// A zone has it, and nobody leads it away from there.
    bool isOnErrand() const;

    bool isOccupyingZoneSpot = false; // the only one that a zone has
    std::unique_ptr<Object> errand;   // where a zone has sent it, for its mover

private:
    friend struct Description<Agent>;

    void SpawnNext();
    void GiveUpId();

    AgentType _type = AgentType::Sibling;
    Ref<Agent> _spawnAgentTemplate; // follows it
    Vector3 _enableTweenVector{0};  // how far that glides at first
    float _enableTweenTime = 1;
    Ref<CharacterAnimation> _anim;
    Ref<SceneObject> _disableObjectWhenCompleted;
    std::string _id;
};

/// Its own class so that saves tell it apart.
class MouseAgent : public Agent {};

class BeeHive : public RegistryComponent<BeeHive> {};

/// Which agents are complete, by their ids.
class AgentSaveManager {
public:
    static bool IsAgentComplete(const std::string& agentGuid);
    static void SetAgentComplete(const Agent& agent);
    /// What was read is read anew.
    static void Clear();
};

ENUM_NAMES(AgentType, {AgentType::Sibling, "Sibling"}, {AgentType::Bee, "Bee"}, {AgentType::Bug, "Bug"},
           {AgentType::Firefly, "Firefly"}, {AgentType::Duckling, "Duckling"},
           {AgentType::Inspiration, "Inspiration"}, {AgentType::RumbelowDropItem, "RumbelowDropItem"},
           {AgentType::FlowerButterflyA, "FlowerButterflyA"},
           {AgentType::FlowerButterflyB, "FlowerButterflyB"},
           {AgentType::FlowerButterflyC, "FlowerButterflyC"}, {AgentType::Mouse, "Mouse"})
