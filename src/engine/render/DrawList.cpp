/*
 * Appends a picture as four vertices and two triangles. Parts must cover the indices without gaps,
 * so only the last part can ever grow.
 */
#include "engine/render/DrawList.h"

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

void DrawList::AddPicture(const Rect& place, const Rect& uv, Texture* texture, Color color)
{
    uint32_t first = uint32_t(vertices.size());
    vertices.push_back({{place.x, place.y, 0}, {uv.x, uv.y}, color});
    vertices.push_back({{place.x, place.yMax(), 0}, {uv.x, uv.yMax()}, color});
    vertices.push_back({{place.xMax(), place.yMax(), 0}, {uv.xMax(), uv.yMax()}, color});
    vertices.push_back({{place.xMax(), place.y, 0}, {uv.xMax(), uv.y}, color});

    // Only a plain, unclipped part with the same texture can take the picture in; the colour may
    // differ, as each vertex carries its own.
    bool isAlike = !parts.empty() && parts.back().texture.get() == texture && !parts.back().material &&
                   !parts.back().isClipped;
    if (!isAlike)
        parts.push_back({texture, nullptr, uint32_t(indices.size()), 0, false, {}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    parts.back().indexCount += 6;
}
