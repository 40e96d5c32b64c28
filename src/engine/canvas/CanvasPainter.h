#pragma once

#include "engine/render/DrawList.h"

/// What a graphic draws with, in the space of its rectangle. The graphic's tint and the canvas groups above
/// it are applied to each colour. Neighbours with the same texture and material are drawn in one go.
class CanvasPainter {
public:
    explicit CanvasPainter(DrawList& list) : _list(&list) {}

    /// A picture, or a flat colour without texture. `uv` counts from the picture's lower left.
    void AddQuad(Rect place, Rect uv, Color color, Texture* texture = nullptr);

    /// Any triangles; the indices count from the first of `vertices`.
    void AddTriangles(const std::vector<DrawList::Vertex>& vertices, const std::vector<uint32_t>& indices,
                      Texture* texture = nullptr);

    /// The triangles of a whole list, each part with its texture.
    void Add(const DrawList& list);

private:
    friend class Canvas;

    void BeginPart(Texture* texture, size_t indexCount);
    void AddVertex(Vector3 position, Vector2 uv, Color color);

    DrawList* _list;
    Matrix4 _toCanvas{1};
    Color _tint;
    Ref<Material> _material;
    bool _isClipped = false;
    Rect _clip;
};
