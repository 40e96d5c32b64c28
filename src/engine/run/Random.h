#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>

/// The game's one source of chance. The same seed gives the same run.
namespace Random {
void Seed(uint64_t seed);

uint64_t Next();
float Value();                      // 0 up to 1
float Range(float low, float high); // low up to high
int Range(int low, int high);       // low up to high - 1; low when there is nothing between

/// One of the list's entries; the list must not be empty.
template <class List>
auto& Pick(List& list)
{
    return list[size_t(Range(0, int(std::size(list))))];
}
} // namespace Random
