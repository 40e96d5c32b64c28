#pragma once

#include "characters/animation/BodyMotion.h"
