#include "engine/canvas/CanvasPainter.h"

#include "engine/render/Texture.h"

void CanvasPainter::AddQuad(Rect place, Rect uv, Color color, Texture* texture)
{
    BeginPart(texture, 6);
    auto first = uint32_t(_list->vertices.size());
    AddVertex({place.x, place.y, 0}, {uv.x, uv.y}, color);
    AddVertex({place.x, place.yMax(), 0}, {uv.x, uv.yMax()}, color);
    AddVertex({place.xMax(), place.yMax(), 0}, {uv.xMax(), uv.yMax()}, color);
    AddVertex({place.xMax(), place.y, 0}, {uv.xMax(), uv.y}, color);
    for (uint32_t corner : {0, 1, 2, 0, 2, 3})
        _list->indices.push_back(first + corner);
}

void CanvasPainter::AddTriangles(const std::vector<DrawList::Vertex>& vertices,
                                 const std::vector<uint32_t>& indices, Texture* texture)
{
    if (indices.empty())
        return;
    BeginPart(texture, indices.size());
    auto first = uint32_t(_list->vertices.size());
    for (const DrawList::Vertex& each : vertices)
        AddVertex(each.position, each.uv, each.color);
    for (uint32_t index : indices)
        _list->indices.push_back(first + index);
}

void CanvasPainter::Add(const DrawList& list)
{
    auto first = uint32_t(_list->vertices.size());
    for (const DrawList::Vertex& each : list.vertices)
        AddVertex(each.position, each.uv, each.color);
    for (const DrawList::Part& part : list.parts) {
        BeginPart(part.texture, part.indexCount);
        for (uint32_t i = 0; i < part.indexCount; ++i)
            _list->indices.push_back(first + list.indices[part.firstIndex + i]);
    }
}

void CanvasPainter::AddVertex(Vector3 position, Vector2 uv, Color color)
{
    _list->vertices.push_back({Math::Transform(_toCanvas, position), uv, color * _tint});
}

void CanvasPainter::BeginPart(Texture* texture, size_t indexCount)
{
    DrawList::Part* last = _list->parts.empty() ? nullptr : &_list->parts.back();
    if (!last || last->texture.get() != texture || last->material.get() != _material.get() ||
        last->isClipped != _isClipped || last->clip != _clip) {
        auto begin = uint32_t(_list->indices.size());
        last = &_list->parts.emplace_back(DrawList::Part{texture, _material, begin, 0, _isClipped, _clip});
    }
    last->indexCount += uint32_t(indexCount);
}
