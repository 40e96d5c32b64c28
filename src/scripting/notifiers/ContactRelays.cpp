/*
 * Registers both relays as components, with no fields to set.
 */
#include "scripting/notifiers/ContactRelays.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collision.h"

COMPONENT(CollisionRelay);
COMPONENT(TriggerEnterRelay);
