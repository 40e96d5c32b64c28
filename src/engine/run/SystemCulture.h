#pragma once

#include <string>

/// The language and country that the player's system is set to, such as "de-AT"; empty when it tells none.
std::string SystemCulture();
