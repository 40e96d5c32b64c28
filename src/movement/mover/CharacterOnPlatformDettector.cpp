/*
 * Binds four effect lists to the names they are authored under; the class triggers one list for
 * each platform event.
 */
#include "movement/mover/CharacterOnPlatformDettector.h"

#include "engine/object/Describe.h"

COMPONENT(CharacterOnPlatformDettector)
    .field("enterEffects", &CharacterOnPlatformDettector::_enterEffects)
    .field("leaveEffects", &CharacterOnPlatformDettector::_leaveEffects)
    .field("landedEffects", &CharacterOnPlatformDettector::_landedEffects)
    .field("jumpedOffEffects", &CharacterOnPlatformDettector::_jumpedOffEffects);
