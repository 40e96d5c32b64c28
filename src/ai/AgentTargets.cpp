#include "ai/AgentTargets.h"

#include "ai/agents/Agent.h"

void AgentArrival::Reach()
{
    if (std::exchange(complete, true))
        return;
    if (agent && completeAgent)
        agent->Complete();
    if (onReachTarget)
        onReachTarget(agent);
}

static Vector3 PlaceOf(const Ref<SceneObject>& target)
{
    return target ? target->transform().position() : Math::zero;
}

Vector3 AgentMoveToTarget::position() const
{
    return PlaceOf(_target);
}

void AgentCircleTarget::SetTarget(SceneObject* target, std::optional<float> heightOffset)
{
    _target = target;
    _way.heightOffset = heightOffset.value_or(_way.heightOffset);
}

Vector3 AgentCircleTarget::position() const
{
    return _target ? PlaceOf(_target) + Math::up * _way.heightOffset : Math::zero;
}

float AgentCircleTarget::GetSpeedEase(Vector3 position) const
{
    return CharacterMovements::EaseNear(position, this->position(), _way.followDistance, _way.easingDistance);
}

CirclingStep AgentCircleTarget::GetNextPositionAndRotation(Vector3 oldPosition, Vector3 oldForward,
                                                           float moveSpeed)
{
    return CharacterMovements::CircleMovement(position(), _way.radius, oldPosition, oldForward, moveSpeed,
                                              _way.circlingSpeedModifier, _way.direction);
}
