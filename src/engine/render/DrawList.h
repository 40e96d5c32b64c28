#pragma once

#include "engine/math/Math.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <vector>

class Material;
class Texture;

/// Flat coloured triangles with pictures on them: how the canvas and texts hand themselves to the renderer.
/// Whoever fills one keeps it and fills it anew only when something changed. See Drawing.h.
class DrawList {
public:
    struct Vertex {
        Vector3 position{0};
        Vector2 uv{0};
        Color color;
    };

    /// Triangles that are drawn in one go.
    struct Part {
        Ref<Texture> texture;   // white when none
        Ref<Material> material; // the plain one when none
        uint32_t firstIndex = 0;
        uint32_t indexCount = 0;
        bool isClipped = false;
        Rect clip; // in the space of the positions
    };

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Part> parts;

    /// One upright picture with its own part, or in that of the last when both look the same.
    void AddPicture(const Rect& place, const Rect& uv, Texture* texture, Color color);

    void Clear()
    {
        vertices.clear();
        indices.clear();
        parts.clear();
    }
};
