/*
 * Gives a zone's speed modifier to characters who enter and takes it back when they leave. The
 * filter by actor type is asked on entry, and a later change of the factor is announced by an
 * event instead of adding the modifier again.
 */
#include "movement/overriders/MovementZones.h"

#include "engine/object/Describe.h"
#include "movement/MovingActor.h"

COMPONENT(MovementBlockerZone);
COMPONENT(MovementSpeedModifierZone)
    .field("speedModifier", &MovementSpeedModifierZone::_speedModifier)
    .field("blockSprint", &MovementSpeedModifierZone::_blockSprint)
    .field("movingActorFilter", &MovementSpeedModifierZone::_movingActorFilter)
    .call("SetSpeedModifier", &MovementSpeedModifierZone::SetSpeedModifier);

void MovementSpeedModifierZone::SetSpeedModifier(float speedModifier)
{
    // Stored before the event, so that a listener who asks for the factor gets the new one.
    _speedModifier = speedModifier;
    _onModifierChanged();
}

bool MovementSpeedModifierZone::IsApplyingToMover(IMovementSpeedModifiable& character) const
{
    if (_movingActorFilter.empty())
        return true;
    auto* actor = MovingActor::FetchComponent(&character.sceneObject());
    // Types are compared by value, not by address. An actor without a type fits no filter, and
    // empty entries match nobody.
    return actor && actor->type() &&
           std::any_of(_movingActorFilter.begin(), _movingActorFilter.end(),
                       [&](const Ref<MovingActorType>& each) { return each && *each == *actor->type(); });
}

void MovementSpeedModifierZone::OnAddInternal(IMovementSpeedModifiable& character, Collider&)
{
    if (IsApplyingToMover(character))
        character.AddSpeedModifier(this);
}

void MovementSpeedModifierZone::OnRemoveInternal(IMovementSpeedModifiable& character, Collider*)
{
    character.RemoveSpeedModifier(this); // also from who is no such actor any more
}
