#pragma once

#include "engine/render/Material.h"
#include "engine/render/gpu/Gpu.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>

// What the device's two files share: the things as they lie there, and as they are painted.

static constexpr int shadowSize = 1536;

// Where pictures are bound; those of materials come behind.
enum Unit { MainPicture, Brush, Shadows, Letters, Additional, FirstFree };

struct Gpu::Instance {
    Vector4 toWorld[3]; // rows
    Color tint;
};

struct Gpu::FlatVertex {
    Vector3 position;
    Vector2 uv;
    uint8_t color[4];
    Vector2 local; // where a clipping rectangle is looked at
    uint8_t isHazy, isLetter, unused[2] = {};
};

/// Triangles that differ in nothing but their vertices. Some can show parts of a picture, others letters.
struct Gpu::FlatBatch {
    Texture* picture = nullptr; // the material's own when none
    Texture* letters = nullptr;
    bool hasPicture = false; // some show it
    const Material* material = nullptr;
    const ShaderValues* overrides = nullptr;
    Color tint; // of a part's own material
    Vector4 clip{-1e30f, -1e30f, 1e30f, 1e30f};
    uint32_t firstIndex = 0, indexCount = 0;

    /// False when they can't be drawn in one go.
    bool Join(const FlatBatch& other)
    {
        if (material != other.material || overrides != other.overrides || clip != other.clip ||
            (hasPicture && other.hasPicture && picture != other.picture) ||
            (letters && other.letters && letters != other.letters))
            return false;
        if (other.hasPicture) {
            hasPicture = true;
            picture = other.picture;
        }
        if (other.letters)
            letters = other.letters;
        indexCount += other.indexCount;
        return true;
    }
};

/// A linked program and the values that it wants.
struct Gpu::Program {
    struct Wanted {
        ValueName name;
        GLint place;
        GLenum type;
        int count; // of an array
    };

    GLuint id = 0;
    GLint pictureFormat = -1, haziness = -1, clip = -1, tint = -1;
    std::vector<Wanted> wanted;

    ~Program() { glDeleteProgram(id); }
};

/// Numbers that aren't floats stand for shares of one.
template <class Vertex>
inline void SetAttribute(GLuint index, int count, GLenum type, size_t offset)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, type != GL_FLOAT, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

inline void SetColor(uint8_t (&bytes)[4], Color color)
{
    const float shares[] = {color.r, color.g, color.b, color.a};
    for (int i = 0; i < 4; ++i)
        bytes[i] = uint8_t(std::clamp(shares[i], 0.0f, 1.0f) * 255 + 0.5f);
}

struct Gpu::MeshVertex {
    MeshVertex(Vector3 position, Vector3 normal, Vector2 uv, Color color) : position(position), uv(uv)
    {
        for (int i = 0; i < 3; ++i)
            this->normal[i] = int8_t(std::lround(normal[i] * 127));
        SetColor(this->color, color);
    }

    static void SetAttributes()
    {
        SetAttribute<MeshVertex>(0, 3, GL_FLOAT, offsetof(MeshVertex, position));
        SetAttribute<MeshVertex>(1, 4, GL_BYTE, offsetof(MeshVertex, normal));
        SetAttribute<MeshVertex>(2, 2, GL_FLOAT, offsetof(MeshVertex, uv));
        SetAttribute<MeshVertex>(3, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, color));
    }

    Vector3 position;
    int8_t normal[4] = {};
    Vector2 uv;
    uint8_t color[4];
};
