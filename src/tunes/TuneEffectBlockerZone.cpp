/*
 * Registers the zone as a component, with no fields described here.
 */
#include "tunes/TuneEffectBlockerZone.h"

#include "engine/object/Describe.h"

COMPONENT(TuneEffectBlockerZone);
