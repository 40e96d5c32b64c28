#pragma once

#include "engine/object/SceneObject.h"
#include "movement/overriders/CharacterMovements.h"

#include <functional>
#include <optional>

class Agent;

/// What happens once, when somebody comes to where he was sent. There may be no agent.
struct AgentArrival {
    Ref<Agent> agent;
    bool completeAgent = false;
    std::function<void(Agent*)> onReachTarget;
    bool complete = false;

    void Reach();
};

/// Where an object is, or was when it went: whoever was sent there stays.
class PlaceOfObject {
public:
    PlaceOfObject(SceneObject* object) : _object(object) { Get(); }

    Vector3 Get() const
    {
        if (_object)
            _last = _object->transform().position();
        return _last;
    }

private:
    Ref<SceneObject> _object;
    mutable Vector3 _last{0};
};

/// Sends an agent to an object.
class AgentMoveToTarget : public Object, public ITargetOverrider {
public:
    AgentMoveToTarget(SceneObject* target, AgentArrival arrival)
        : _target(target), _arrival(std::move(arrival))
    {
    }

    Vector3 position() const override { return _target.Get(); }
    void OnHitTarget(CharacterMover&) override { _arrival.Reach(); }

private:
    PlaceOfObject _target;
    AgentArrival _arrival;
};

/// Lets an agent go round an object, or follow it at a distance.
class AgentCircleTarget : public Object, public ICirclingTargetOverrider {
public:
    struct Way {
        float radius = 1;
        float circlingSpeedModifier = 1;
        float heightOffset = 0;
        CircleDirection direction = CircleDirection::Any;
        float followDistance = 0;
        float easingDistance = 0; // before the follow distance: there it slows down
    };

    AgentCircleTarget(SceneObject* target, Way way, AgentArrival arrival = {})
        : _target(target), _way(way), _arrival(std::move(arrival))
    {
    }

    void SetTarget(SceneObject* target, std::optional<float> heightOffset = {});
    void SetFollowDistance(float distance) { _way.followDistance = distance; }

    Vector3 position() const override { return _target.Get() + Math::up * _way.heightOffset; }
    float triggerDistance() const override { return _way.radius + 0.5f; }
    float followDistance() const override { return _way.followDistance; }
    float GetSpeedEase(Vector3 position) const override;
    CirclingStep GetNextPositionAndRotation(Vector3 oldPosition, Vector3 oldForward,
                                            float moveSpeed) override;
    void OnHitTarget(CharacterMover&) override { _arrival.Reach(); }

private:
    PlaceOfObject _target;
    Way _way;
    AgentArrival _arrival;
};
