#pragma once

#include <string>
#include <string_view>

/// Broken places become U+FFFD.
std::u32string ToCodePoints(std::string_view text);
std::string ToUtf8(std::u32string_view codes);
