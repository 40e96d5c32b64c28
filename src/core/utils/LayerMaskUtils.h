#pragma once

#include "engine/object/Layers.h"

#include <initializer_list>

/// Masks made of the numbers of layers.
namespace LayerMaskUtils {
inline LayerMask CreateOnlyIncluding(std::initializer_list<int> layers)
{
    LayerMask mask{0};
    for (int layer : layers)
        mask.bits |= 1u << (layer & 31);
    return mask;
}

inline LayerMask CreateEverythingBut(std::initializer_list<int> layers)
{
    return {~CreateOnlyIncluding(layers).bits};
}
} // namespace LayerMaskUtils
