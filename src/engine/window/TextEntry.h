#pragma once

#include <string>

/// What the system offers to those who write.
namespace TextEntry {
/// Shared with other programs when there is a window.
std::string clipboard();
void SetClipboard(const std::string& text);

/// Devices without keys show some while it is wanted.
void ShowKeyboard(bool isWanted);
} // namespace TextEntry
