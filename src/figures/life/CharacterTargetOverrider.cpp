/*
 * Registers the fields of a place for characters and reports that place as its object's current
 * position.
 */
#include "figures/life/CharacterTargetOverrider.h"

#include "engine/object/Describe.h"

COMPONENT(CharacterTargetOverrider)
    .field("triggerDistance", &CharacterTargetOverrider::_triggerDistance)
    .field("onHitTarget", &CharacterTargetOverrider::onHitTarget);

Vector3 CharacterTargetOverrider::position() const
{
    return transform().position();
}
