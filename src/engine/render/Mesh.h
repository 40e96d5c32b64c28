#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"
#include "engine/object/EnumNames.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

/// One of the simple bodies that an authored mesh is put together from.
struct MeshShape {
    enum class Kind {
        Box,
        Ball,
        Column,
        Cone,
        Turned, // `points` are radii and heights, turned about the y axis
        Cut, // `points` are an outline in x and y, cut from a board as thick as the size's z; from paper for 0
        Ground, // a field with hills and heights; the size's y does nothing
    };

    Kind kind = Kind::Box;
    Vector3 size{1};     // around the position; Turned and Cut scale their points by it
    Vector3 position{0}; // of the middle
    Quaternion rotation = Math::identity;
    Color color;
    Color topColor{-1, 0, 0}; // the upper end's colour; the same when negative
    std::vector<Vector2> points;
    int rounding = 0;           // how often the corners of the points are cut off: 2 or 3 make soft shapes
    int sides = 16;             // of round shapes; of a ground, fields along each edge
    float wobble = 0;           // how far the surface strays, as made by hand
    std::vector<Vector4> hills; // x, z, radius and height
    /// Of a ground, added to its hills: one for each corner of its fields, along x, then the next row along
    /// z.
    std::vector<float> heights;
};

ENUM_NAMES(MeshShape::Kind, {MeshShape::Kind::Box, "Box"}, {MeshShape::Kind::Ball, "Ball"},
           {MeshShape::Kind::Column, "Column"}, {MeshShape::Kind::Cone, "Cone"},
           {MeshShape::Kind::Turned, "Turned"}, {MeshShape::Kind::Cut, "Cut"},
           {MeshShape::Kind::Ground, "Ground"})

/// What a mesh is on the graphics device.
struct GpuMesh {
    uint32_t arrays = 0, vertices = 0, indices = 0, uvs = 0;
    int indexCount = 0;
};

/// A solid painted shape. Authored as a list of bodies; their colours are its own, so most need no material.
///
///     { "type": "Mesh", "shapes": [
///         { "kind": "Column", "size": [0.3, 2, 0.3], "color": [0.4, 0.3, 0.3] },
///         { "kind": "Ball", "position": [0, 1.8, 0], "size": [2, 2.4, 2], "color": [0.4, 0.6, 0.4], "wobble": 0.2 } ] }
class Mesh : public Asset {
public:
    struct Vertex {
        Vector3 position{0};
        Vector3 normal{0, 1, 0};
        Vector2 uv{0};
        Color color;
    };

    Mesh() = default;
    Mesh(std::vector<Vertex> vertices, std::vector<uint32_t> indices)
    {
        Set(std::move(vertices), std::move(indices));
    }
    explicit Mesh(const std::vector<MeshShape>& shapes);
    ~Mesh() override;

    /// One of several that become one.
    struct Part {
        const Mesh* mesh;
        Matrix4 place{1};
        Color color; // over its own
    };
    static std::unique_ptr<Mesh> Join(const std::vector<Part>& parts);

    const std::vector<Vertex>& vertices() const { return _vertices; }
    /// Three for each triangle, clockwise where one looks at its front.
    const std::vector<uint32_t>& indices() const { return _indices; }
    const Bounds& bounds() const { return _bounds; }
    void Set(std::vector<Vertex> vertices, std::vector<uint32_t> indices);

    /// Two more numbers for each vertex, which shaders read. Channels are from 2 to 8; others do nothing.
    void SetUvs(int channel, std::vector<Vector2> values);
    const std::vector<Vector2>& uvs(int channel) const { return _moreUvs[size_t(channel - firstUvs)]; }
    static constexpr int firstUvs = 2, lastUvs = 8;

    /// The same bodies with fewer corners, for shadows and for what is small in the picture. Itself when it isn't made
    /// of bodies or joined from such.
    const Mesh& coarse() const;

    void OnLoaded() override;

private:
    friend class Gpu;
    friend struct Description<Mesh>;

    std::vector<MeshShape> _shapes;
    std::vector<Vertex> _vertices;
    std::vector<uint32_t> _indices;
    std::array<std::vector<Vector2>, lastUvs - firstUvs + 1> _moreUvs;
    Bounds _bounds;
    mutable std::unique_ptr<Mesh> _coarse; // made when first needed
    mutable GpuMesh _onGpu;
};
