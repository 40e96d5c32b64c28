#pragma once

#include "engine/json/Json.h"

#include <string_view>

/// The effect that a stage direction such as "receives 2 Pear" stands for, as data; absent when there is none.
Json ReadStageDirection(std::string_view words);
