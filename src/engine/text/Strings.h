#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

bool IsBlank(std::string_view text); // nothing but white space
std::string_view Trimmed(std::string_view text);
/// Every occurrence.
std::string Replaced(std::string text, std::string_view what, std::string_view with);
std::vector<std::string> Split(std::string_view text, char separator); // empty parts too
/// In ASCII only.
std::string Lowered(std::string text);
/// With a point in every language, and nothing else around it than white space.
std::optional<float> ReadNumber(std::string_view text);
