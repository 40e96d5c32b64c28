#pragma once

#include "engine/object/EnumNames.h"

/// The icons of the touch HUD's prompts. Authored files keep the numbers.
enum class MobilePath : int {
    none = 0,
    jump = 1,
    instrument = 2,
    pickUp = 3,
    inventory = 4,
    swapInstrument = 5,
    interact = 6,
    climb = 7,
    running = 8,
    map = 9,
    marker = 10
};
