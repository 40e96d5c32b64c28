#pragma once

#include "characters/animation/AnimationEventTriggers.h"
