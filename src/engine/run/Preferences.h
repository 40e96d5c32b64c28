#pragma once

#include <string>
#include <string_view>

/// Small numbers and texts by name that the game keeps for this device, apart from saves and settings. Written at once.
namespace Preferences {
bool Has(std::string_view key);
int GetInt(std::string_view key, int fallback = 0);
void SetInt(std::string_view key, int value);
std::string GetText(std::string_view key); // empty when there is none
void SetText(std::string_view key, const std::string& value);
} // namespace Preferences
