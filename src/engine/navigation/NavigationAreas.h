#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class Json;
class FieldReader;
class CopyMap;

/// The kinds of ground. A name gets its number when it is first used; there is room for 16. "Walkable" is 0,
/// and "Not Walkable" is ground that only obstructs.
namespace NavigationAreas {
inline constexpr int walkable = 0;
inline constexpr int notWalkable = 1;
inline constexpr int most = 16;

int Named(std::string_view name);
const std::string& Name(int area);
} // namespace NavigationAreas

/// A set of areas that designers choose by name.
struct AreaMask {
    uint32_t bits = ~0u;

    template <class... Names>
    static AreaMask Of(Names... names)
    {
        return {(0u | ... | (1u << NavigationAreas::Named(names)))};
    }

    bool Has(int area) const { return bits >> area & 1; }
    AreaMask Without(AreaMask other) const { return {bits & ~other.bits}; }
};

namespace Value {
template <class T>
struct Kind;

/// A list of area names, or "all".
template <>
struct Kind<AreaMask> {
    static constexpr const char* form = "list of kinds of ground, or \"all\"";
    static void Read(const Json& json, AreaMask& value, FieldReader& reader);
    static Json Write(AreaMask value);
    static void Copy(AreaMask from, AreaMask& to, const CopyMap&) { to = from; }
};
} // namespace Value
