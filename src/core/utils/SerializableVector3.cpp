/*
 * Reads three floats from a bracketed text, writes them back in that form, and rounds them to
 * decimal places.
 */
#include "core/utils/SerializableVector3.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

SerializableVector3::SerializableVector3(std::string_view text)
{
    std::string numbers(text);
    std::erase_if(numbers, [](char each) { return each == '[' || each == ']' || each == ' '; });
    const char *next = numbers.data(), *end = next + numbers.size();
    for (float* each : {&x, &y, &z}) {
        auto [behind, problem] = std::from_chars(next, end, *each);
        // Only z may end the text; behind x and y there must be a comma. "[1, 2]" fails at y,
        // which meets the end too early.
        if (problem != std::errc() || (behind == end ? each != &z : *behind != ','))
            throw std::invalid_argument("\"" + std::string(text) + "\" aren't three numbers");
        next = behind + 1;
    }
}

std::string SerializableVector3::ToString() const
{
    std::string text = "[";
    for (float each : {x, y, z}) {
        char digits[32];
        text.append(digits, std::to_chars(digits, std::end(digits), each).ptr);
        text += ",";
    }
    // Each number left a comma behind it, and the last one becomes the closing bracket.
    text.back() = ']';
    return text;
}

std::string SerializableVector3::ToString(int floatPrecision) const
{
    SerializableVector3 rounded = *this;
    rounded.Round(floatPrecision);
    return rounded.ToString();
}

void SerializableVector3::Round(int floatPrecision)
{
    // For 1.26 and one place the unit is 10: 12.6 becomes 13, then 1.3.
    double unit = std::pow(10.0, floatPrecision);
    for (float* each : {&x, &y, &z})
        *each = float(std::nearbyint(double(*each) * unit) / unit);
}
