#pragma once

#include "characters/animation/BaseCharacterAnimation.h"
