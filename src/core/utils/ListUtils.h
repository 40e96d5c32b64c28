#pragma once

#include "engine/math/Math.h"
#include "engine/run/Random.h"

#include <array>
#include <limits>
#include <ranges>

/// What the lists of the game have in common. Where there is no such element the answer is none, or 0.
namespace ListUtils {
template <class List>
using ElementOf = std::ranges::range_value_t<List>;

template <class List>
ElementOf<List> Random(const List& list)
{
    return std::empty(list) ? ElementOf<List>{} : ::Random::Pick(list);
}

/// Shuffles it.
template <class List>
void Randomise(List& list)
{
    for (int i = 0; i < int(std::size(list)) - 1; ++i)
        std::swap(list[size_t(i)], list[size_t(::Random::Range(i, int(std::size(list))))]);
}

/// Whether the list is that long. What was found may be none all the same.
template <class List, class T>
bool TryGetAt(const List& list, int index, T& value)
{
    bool isThere = index >= 0 && index < int(std::size(list));
    value = isThere ? T(list[size_t(index)]) : T{};
    return isThere;
}

/// The element of which `valueGetter` tells the least; the first of several.
template <class List, class Getter>
ElementOf<List> GetMin(const List& list, Getter valueGetter)
{
    ElementOf<List> least{};
    double leastValue = std::numeric_limits<double>::infinity();
    for (const auto& each : list)
        if (double value = double(valueGetter(each)); value < leastValue) {
            least = each;
            leastValue = value;
        }
    return least;
}

/// Those of a list of references that are there and of that class, one by one as they are asked for. The list must
/// outlive the answer.
template <class T, class List>
auto FilterCast(const List& source)
{
    return source |
           std::views::transform([](const auto& each) { return each ? dynamic_cast<T*>(&*each) : nullptr; }) |
           std::views::filter([](const T* each) { return bool(each); });
}

template <class Set, class List>
void AddRange(Set& set, const List& range)
{
    set.insert(std::begin(range), std::end(range));
}

/// Tells things apart when they are drawn for their makers: seven hues, the strongest first.
inline constexpr std::array<Color, 56> listColourValues = [] {
    std::array<Color, 56> colours;
    size_t next = 0;
    for (float v : {1.f, 0.5f, 0.75f, 0.25f, 0.125f, 0.375f, 0.625f, 0.875f})
        for (Color colour : {Color{v, 0, 0}, Color{0, v, 0}, Color{0, 0, v}, Color{v, v, 0}, Color{v, 0, v},
                             Color{0, v, v}, Color{v, v, v}})
            colours[next++] = colour;
    colours[6] = {0, 0, 0}; // white would be lost on light ground
    return colours;
}();
} // namespace ListUtils
