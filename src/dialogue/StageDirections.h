#pragma once

#include "engine/json/Json.h"

#include <string>
#include <string_view>

/// The effect that a stage direction such as "receives 2 Pear" stands for, as data; absent when there is none.
Json ReadStageDirection(std::string_view words);
/// The one that may be meant by words that stand for none, as "receives ... ..."; empty when none is like them.
std::string SuggestStageDirection(std::string_view words);
