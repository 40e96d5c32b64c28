#pragma once

#include <string>

namespace StringUtils {
/// Without tags like "<b>", and with typographic quotes and dots as plain ones.
std::string GetHtmlStrippedText(const std::string& text);
} // namespace StringUtils
