/*
 * Handles a character's arrival at most once, and works out speed and steps round a target from
 * its position, raised by the height offset.
 */
#include "ai/AgentTargets.h"

#include "ai/agents/Agent.h"

void AgentArrival::Reach()
{
    // Marked before the callbacks run, so that a call from within them returns at once.
    if (std::exchange(complete, true))
        return;
    if (agent && completeAgent)
        agent->Complete();
    if (onReachTarget)
        onReachTarget(agent);
}

void AgentCircleTarget::SetTarget(SceneObject* target, std::optional<float> heightOffset)
{
    _target = target;
    // Without a new offset the old one stays.
    _way.heightOffset = heightOffset.value_or(_way.heightOffset);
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
