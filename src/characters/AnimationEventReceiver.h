#pragma once

#include "characters/animation/AnimationEventReceiver.h"
