#pragma once

#include "characters/animation/DirectionControllers.h"
