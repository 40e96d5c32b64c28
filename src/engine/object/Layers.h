#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The 32 layers that objects are sorted into for physics, cameras and queries. A name gets its number when it is
/// first used; "Default" is 0.
namespace Layers {
int Named(std::string_view name);
const std::string& Name(int layer);

/// A mask with the bits of all named layers.
template <class... Names>
uint32_t Mask(Names... names)
{
    return (0u | ... | (1u << Named(names)));
}
} // namespace Layers

/// A set of layers that designers choose by name.
struct LayerMask {
    uint32_t bits = ~0u;

    bool Has(int layer) const { return bits >> layer & 1; }
};
