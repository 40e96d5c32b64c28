/*
 * Answers conditions for interactions from the present state of a mover or a navigation agent.
 * Nothing is stored between calls, and a reference that isn't set counts as not satisfied.
 */
#include "movement/overriders/MovementRequirements.h"

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(PositionOverriderInteractionRequirement)
    .field("mover", &PositionOverriderInteractionRequirement::_mover);
COMPONENT(SprintingInteractionRequirement).field("mover", &SprintingInteractionRequirement::_mover);
COMPONENT(NavMeshInteractionRequirement)
    .field("navMeshLayers", &NavMeshInteractionRequirement::_navMeshLayers)
    .field("agent", &NavMeshInteractionRequirement::_agent);

bool PositionOverriderInteractionRequirement::isSatisfied() const
{
    // A slide, for one, sets itself as position overrider and so fails this until it ends.
    return _mover && !_mover->hasPositionOverrider();
}

bool SprintingInteractionRequirement::isSatisfied() const
{
    return _mover && !_mover->isSprinting();
}

bool NavMeshInteractionRequirement::isSatisfied() const
{
    // Without an agent, or with no surface for it, there is no area to compare.
    const NavigationSurface* surface = _agent ? _agent->surface() : nullptr;
    return surface && _navMeshLayers.Has(surface->area());
}
