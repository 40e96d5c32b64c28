#pragma once

#include <string_view>

/// Small numbers by name that the game keeps for this device, apart from saves and settings. Written at once.
namespace Preferences {
bool Has(std::string_view key);
int GetInt(std::string_view key, int fallback = 0);
void SetInt(std::string_view key, int value);
} // namespace Preferences
