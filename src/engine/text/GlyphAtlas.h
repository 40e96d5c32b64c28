#pragma once

#include "engine/math/Math.h"

#include <cstdint>

class Texture;

/// The pictures of all glyphs in use, whatever their font, as distances to the outline: one picture is sharp
/// at every size. It grows by a page when the last is full.
namespace GlyphAtlas {
inline constexpr int glyphSize = 64; // pixels of the atlas for the font size
inline constexpr int fineness = 2;   // pixels of a shape for one of the atlas, in each direction
inline constexpr int spread = 8;     // pixels around the outline that know their distance

/// How much of each pixel a shape covers, the highest row first.
struct Shape {
    const uint8_t* coverage;
    int width, height;
    int stride;
};

struct Place {
    Texture* texture = nullptr;
    Rect uv;
    Vector2 offset{0}; // from the shape's lower left corner to the picture's, in the shape's pixels
    Vector2 size{0};   // the picture's, in the same
};

/// `growth` moves the outline outwards, in pixels of the atlas.
Place Add(const Shape& shape, int growth);
} // namespace GlyphAtlas
