/*
 * Small helpers for trimming, cutting, replacing and reading text, working byte by byte without
 * regard to language.
 */
#include "engine/text/Strings.h"

#include <algorithm>
#include <charconv>
#include <cmath>

static constexpr std::string_view whiteSpace = " \t\r\n\v\f";

bool IsBlank(std::string_view text)
{
    return Trimmed(text).empty();
}

std::string_view Trimmed(std::string_view text)
{
    size_t begin = text.find_first_not_of(whiteSpace);
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(whiteSpace) + 1 - begin);
}

std::string Replaced(std::string text, std::string_view what, std::string_view with)
{
    // An empty string is found at every place, so the loop below would not end.
    if (what.empty())
        return text;
    // Going on behind what was put in keeps "a" to "aa" from matching its own result.
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    // With <= a separator at the end yields one more empty part: "a," gives "a" and "", and an
    // empty text gives one part.
    for (size_t begin = 0, end; begin <= text.size(); begin = end + 1) {
        end = std::min(text.find(separator, begin), text.size());
        parts.emplace_back(text.substr(begin, end - begin));
    }
    return parts;
}

std::string Lowered(std::string text)
{
    for (char& each : text)
        if (each >= 'A' && each <= 'Z')
            each = char(each - 'A' + 'a');
    return text;
}

std::optional<float> ReadNumber(std::string_view text)
{
    std::string_view number = Trimmed(text);
    float value = 0;
    auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // Refuses leftovers as in "5px", and "inf", which from_chars reads.
    if (error != std::errc() || end != number.data() + number.size() || !std::isfinite(value))
        return {};
    return value;
}
