/*
 * Registers the detection zones with the fields that designers set, and picks the actors that one
 * of them notices. Counting, events and effects come from the template in the header.
 */
#include "ai/DettectionZones.h"

#include "engine/object/Describe.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"

COMPONENT(PlayerZone)
    .field("requiredCount", &PlayerZone::_requiredCount)
    .field("effects", &PlayerZone::_effects);

COMPONENT(NavMeshMoverDettector)
    .field("requiredCount", &NavMeshMoverDettector::_requiredCount)
    .field("effects", &NavMeshMoverDettector::_effects);

COMPONENT(LightZone);
COMPONENT(LightDettectionZone)
    .field("requiredCount", &LightDettectionZone::_requiredCount)
    .field("effects", &LightDettectionZone::_effects);

COMPONENT(MovingActorDetectionZone)
    .field("requiredCount", &MovingActorDetectionZone::_requiredCount)
    .field("effects", &MovingActorDetectionZone::_effects)
    .field("actorType", &MovingActorDetectionZone::_actorType);

bool MovingActorDetectionZone::Filter(MovingActor& actor) const
{
    // A zone without a type takes everybody; an actor without one passes nowhere else.
    return !_actorType || (actor.type() && *actor.type() == *_actorType);
}

CharacterMover* MovingActorDetectionZone::mover()
{
    // Null while nobody is inside, so callers must check.
    MovingActor* actor = first();
    return actor ? actor->Get<CharacterMover>() : nullptr;
}
