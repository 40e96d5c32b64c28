/*
 * Registers three sprites under the names by which data sets them; the class itself only hands
 * them out.
 */
#include "figures/life/ParkGuardStateSprites.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"

COMPONENT(ParkGuardStateSprites)
    .field("exclaimSprite", &ParkGuardStateSprites::_exclaimSprite)
    .field("questionSprite", &ParkGuardStateSprites::_questionSprite)
    .field("sleepSprite", &ParkGuardStateSprites::_sleepSprite);
