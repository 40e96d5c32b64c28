#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace StringUtils {
inline constexpr std::string_view EOL = "[EOL]", EOL_WITH_SPACE = "[EOL] ", NEW_LINE = "\n";

/// Line breaks as sheets write them become real ones.
std::string ConvertEOL(const std::string& value);
/// "1 234 567".
std::string AddIntSeparators(int64_t value, std::string_view separator = " ");
/// Whether it is one line break of any system, and nothing else.
bool HasOnlyLineBreak(std::string_view text);
/// Without tags like "<b>", and with typographic quotes and dots as plain ones.
std::string GetHtmlStrippedText(const std::string& text);
} // namespace StringUtils
