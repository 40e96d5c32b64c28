#include "ai/DettectionZones.h"

#include "engine/object/Describe.h"
#include "player/PlayerCharacter.h"

COMPONENT(PlayerZone)
    .field("requiredCount", &PlayerZone::_requiredCount)
    .field("effects", &PlayerZone::_effects);
