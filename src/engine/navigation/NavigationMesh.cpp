/*
 * Turns triangles into walkable polygons with Recast, tile by tile, and keeps them as Detour's
 * tile data, in files too. Both baking and reading go through Layout, which finds the grid of
 * tiles from the triangles alone and lists for each tile the triangles that matter to it. BakeTile
 * depends on that grid and those lists, and can make a single tile anew with holes in it later on.
 * Area numbers are translated on the way: raised by one for Recast, and matched by name when a
 * file is read.
 */
#include "engine/navigation/NavigationMesh.h"

#include "engine/assets/Assets.h"
#include "engine/navigation/NavigationAreas.h"
#include "engine/object/Describe.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include <algorithm>
#include <cmath>
#include <cstring>

ASSET(NavigationMesh);

static const Assets::Loader loader(".navmesh", [](const Files::Path& file, std::string& problem) -> Object* {
    return NavigationMesh::Read(file, problem).release();
});

static constexpr int mostTiles = 4096; // leaves room for 1024 polygons in each
static constexpr float widest = 2000;  // metres; more is a slip of the pen, and would take hours to bake
static constexpr int margin = 3;       // cells beyond the walker's radius that a tile looks at around itself

// Recast keeps 0 for what nobody can walk on.
static uint8_t ToRecast(int area)
{
    // "Walkable", 0, becomes 1, and the last possible area, 15, becomes 16. BakeTile takes the one
    // off again when the polygons are made.
    return area == NavigationAreas::notWalkable ? uint8_t(RC_NULL_AREA) : uint8_t(area + 1);
}

// ---- Baking ----

std::unique_ptr<NavigationMesh> NavigationMesh::Bake(Solids solids, const Walker& walker)
{
    auto mesh = std::make_unique<NavigationMesh>();
    mesh->_walker = walker;
    mesh->_solids = std::move(solids);
    // BakeTile needs the grid and the triangle lists from here. With no triangles, or too wide a
    // ground, width and depth stay 0 and the mesh gets no tiles.
    mesh->Layout();
    // Tiles without data are left out, since reading a file looks for a Detour header in each
    // stored tile.
    for (int z = 0; z < mesh->_depth; ++z)
        for (int x = 0; x < mesh->_width; ++x)
            if (Tile tile = mesh->BakeTile(x, z, {}); !tile.data.empty())
                mesh->_tiles.push_back(std::move(tile));
    return mesh;
}

// Compares exactly, byte by byte for the walker, which is five floats without gaps. The order of
// points and triangles counts too, so the same ground collected in another order is another
// ground.
bool NavigationMesh::IsOf(const Solids& solids, const Walker& walker) const
{
    return std::memcmp(&_walker, &walker, sizeof walker) == 0 && _solids.points == solids.points &&
           _solids.corners == solids.corners && _solids.areas == solids.areas;
}

void NavigationMesh::Layout()
{
    if (_solids.corners.empty())
        return;
    _low = _high = _solids.points[0];
    for (Vector3 point : _solids.points) {
        _low = glm::min(_low, point);
        _high = glm::max(_high, point);
    }
    Vector3 size = _high - _low;
    // Put as a negation so that a size that is not a number is refused as well.
    if (!(size.x <= widest && size.y <= widest && size.z <= widest))
        return;
    auto tilesAlong = [&](float length) { return int(length / tileSize()) + 1; };
    // Tiles double in size until the grid fits. With cells of 0.15 a tile begins at 9.6 m; a
    // ground of 2000 by 2000 m ends at 256 cells, 38.4 m, and 53 by 53 tiles. The same triangles
    // and walker give the same grid again, so the x and z of stored tiles stay right.
    while (double((_high.x - _low.x) / tileSize() + 1) * double((_high.z - _low.z) / tileSize() + 1) >
           mostTiles)
        _tileCells *= 2;
    _width = tilesAlong(_high.x - _low.x);
    _depth = tilesAlong(_high.z - _low.z);
    SortIntoTiles();
}

/// All tiles for which things between two corners matter: those that look at them, too.
template <class Visit>
void NavigationMesh::VisitTiles(Vector3 low, Vector3 high, Visit visit) const
{
    // One cell more than the margin, because BakeTile rounds the radius up to whole cells. By
    // default this is 0.9 m, and the border there 0.75 m.
    float around = _walker.radius + float(margin + 1) * _walker.cellSize;
    // Rounds down rather than towards 0, so that what ends before the grid gets column -1 and
    // visits nothing.
    auto column = [&](float along) { return int(std::floor(along / tileSize())); };
    int lastX = std::min(column(high.x - _low.x + around), _width - 1);
    int lastZ = std::min(column(high.z - _low.z + around), _depth - 1);
    for (int z = std::max(column(low.z - _low.z - around), 0); z <= lastZ; ++z)
        for (int x = std::max(column(low.x - _low.x - around), 0); x <= lastX; ++x)
            visit(x, z);
}

// Needs an outline with at least one point. Heights play no part, as a tile reaches over the whole
// height of the ground.
void NavigationMesh::AddTiles(const Hole& hole, std::vector<std::pair<int, int>>& tiles) const
{
    Vector3 low = hole.outline[0], high = low;
    for (Vector3 point : hole.outline) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    VisitTiles(low, high, [&](int x, int z) {
        if (std::pair tile(x, z); std::find(tiles.begin(), tiles.end(), tile) == tiles.end())
            tiles.push_back(tile);
    });
}

// Corners are compared in order, so the same outline begun at another corner is not near. Outlines
// of different length never are.
bool NavigationMesh::Hole::IsNear(const Hole& other) const
{
    constexpr float near = 0.01f;
    return std::abs(low - other.low) < near && std::abs(high - other.high) < near &&
           std::equal(outline.begin(), outline.end(), other.outline.begin(), other.outline.end(),
                      [](Vector3 a, Vector3 b) { return glm::distance(a, b) < near; });
}

// A counting sort in two passes over the same visits: the first counts the triangles of each tile,
// the second puts them in place. A triangle goes by its bounding box and stands in the list of
// each tile that it may concern.
void NavigationMesh::SortIntoTiles()
{
    auto visit = [&](auto call) {
        for (size_t i = 0; i < _solids.corners.size(); i += 3) {
            const int* corners = &_solids.corners[i];
            Vector3 a = _solids.points[size_t(corners[0])], b = _solids.points[size_t(corners[1])],
                    c = _solids.points[size_t(corners[2])];
            VisitTiles(glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c)),
                       [&](int x, int z) { call(z * _width + x, int(i / 3)); });
        }
    };
    _firstTriangle.assign(size_t(tileCount()) + 1, 0);
    visit([&](int tile, int) { ++_firstTriangle[size_t(tile) + 1]; });
    // Counts become beginnings: tiles with 2, 0 and 3 triangles give 0, 2, 2, 5. A tile's
    // triangles end where the next tile's begin, hence the one entry more than there are tiles.
    for (size_t i = 1; i < _firstTriangle.size(); ++i)
        _firstTriangle[i] += _firstTriangle[i - 1];
    _triangles.resize(size_t(_firstTriangle.back()));
    // A copy moves on while filling; the beginnings themselves must stay.
    std::vector<int> next = _firstTriangle;
    visit([&](int tile, int triangle) { _triangles[size_t(next[size_t(tile)]++)] = triangle; });
}

// Changes nothing in the mesh. The data stays empty when no triangle is near, nothing walkable is
// left or a step of Recast fails. Holes are in the mesh's space, like the triangles.
NavigationMesh::Tile NavigationMesh::BakeTile(int x, int z, std::span<const Hole> holes) const
{
    Tile result{x, z, {}};
    int tile = z * _width + x;
    std::vector<int> corners;
    std::vector<uint8_t> areas;
    for (int i = _firstTriangle[size_t(tile)]; i < _firstTriangle[size_t(tile) + 1]; ++i) {
        auto triangle = size_t(_triangles[size_t(i)]);
        corners.insert(corners.end(), {_solids.corners[triangle * 3], _solids.corners[triangle * 3 + 1],
                                       _solids.corners[triangle * 3 + 2]});
        areas.push_back(ToRecast(_solids.areas[triangle]));
    }
    if (areas.empty())
        return result;

    rcContext context(false);
    float cell = _walker.cellSize, rise = cell / 2;
    // The 0.01 keeps a quotient that is a hair above a whole number from costing another cell: 0.3
    // / 0.15 is to give 2, not 3.
    int radius = int(std::ceil(_walker.radius / cell - 0.01f));
    int border = radius + margin;
    int cells = _tileCells + 2 * border;
    // Height is rounded up and climb down, so that rounding lets nobody through too low a gap or
    // up too high a step. A climb of 0.35 with a rise of 0.075 gives 4 rises, that is 0.3 m.
    // Recast demands a height of at least 3.
    int height = std::max(3, int(std::ceil(_walker.height / rise))), climb = int(_walker.climb / rise);
    // The grid begins a border before the tile, so that erosion and regions at its edge see the
    // same ground as the neighbouring tile does. By default that is 64 + 2 * 5 = 74 cells a side.
    Vector3 low = _low + Vector3(float(x), 0, float(z)) * tileSize() -
                  Vector3(float(border) * cell, rise, float(border) * cell);
    Vector3 high = low + Vector3(float(cells) * cell, 0, float(cells) * cell);
    high.y = _high.y + _walker.height;

    // What is solid, and where one can stand on it.
    const float* points = &_solids.points[0].x;
    int pointCount = int(_solids.points.size()), triangleCount = int(areas.size());
    rcHeightfield solid;
    rcCompactHeightfield open;
    // Takes the area from triangles that are too steep but leaves them solid. The marking
    // counterpart, rcMarkWalkableTriangles, would write Recast's own area over ours.
    rcClearUnwalkableTriangles(&context, _walker.slope, points, pointCount, corners.data(), triangleCount,
                               areas.data());
    if (!rcCreateHeightfield(&context, solid, cells, cells, &low.x, &high.x, cell, rise) ||
        !rcRasterizeTriangles(&context, points, pointCount, corners.data(), areas.data(), triangleCount,
                              solid, climb))
        return result;
    // This has to come before the ledge filter, whose effect it would otherwise undo.
    rcFilterLowHangingWalkableObstacles(&context, climb, solid);
    rcFilterLedgeSpans(&context, height, climb, solid);
    rcFilterWalkableLowHeightSpans(&context, height, solid);
    if (!rcBuildCompactHeightfield(&context, height, climb, solid, open))
        return result;
    // Reaches down by the walker's height, because one can't stand where the head would be in the
    // hole: a hole from 1 to 2 takes out ground from -0.5 to 2 for a walker of 1.5.
    for (const Hole& hole : holes)
        rcMarkConvexPolyArea(&context, &hole.outline[0].x, int(hole.outline.size()),
                             hole.low - _walker.height, hole.high, RC_NULL_AREA, open);
    // Comes after the holes, so that walkers keep their radius away from these just as from walls.
    if (!rcErodeWalkableArea(&context, radius, open))
        return result;

    // Convex polygons, and triangles on them that follow the heights.
    rcContourSet contours;
    rcPolyMesh polygons;
    std::unique_ptr<rcPolyMeshDetail, decltype(&rcFreePolyMeshDetail)> detail(rcAllocPolyMeshDetail(),
                                                                              rcFreePolyMeshDetail);
    // Each step works on the result of the one before; regions need the distance field. The border
    // is cut off here, so the polygons cover the tile alone.
    if (!rcBuildDistanceField(&context, open) || !rcBuildRegions(&context, open, border, 8, 400) ||
        !rcBuildContours(&context, open, 1.1f, 0, contours) ||
        !rcBuildPolyMesh(&context, contours, DT_VERTS_PER_POLYGON, polygons) || polygons.npolys == 0 ||
        !rcBuildPolyMeshDetail(&context, polygons, open, cell * 5, rise, *detail))
        return result;
    for (int i = 0; i < polygons.npolys; ++i) {
        // Back to our numbers, and the flag is the bit that the area has in an AreaMask: area 3
        // gives 8. Flags have 16 bits, which is why there can't be more than 16 areas.
        polygons.areas[i] -= 1;
        polygons.flags[i] = uint16_t(1u << polygons.areas[i]);
    }

    dtNavMeshCreateParams params{};
    params.verts = polygons.verts;
    params.vertCount = polygons.nverts;
    params.polys = polygons.polys;
    params.polyFlags = polygons.flags;
    params.polyAreas = polygons.areas;
    params.polyCount = polygons.npolys;
    params.nvp = polygons.nvp;
    params.detailMeshes = detail->meshes;
    params.detailVerts = detail->verts;
    params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris;
    params.detailTriCount = detail->ntris;
    params.tileX = x;
    params.tileY = z;
    dtVcopy(params.bmin, polygons.bmin);
    dtVcopy(params.bmax, polygons.bmax);
    // Detour takes metres here, where Recast took cells.
    params.walkableHeight = _walker.height;
    params.walkableRadius = _walker.radius;
    params.walkableClimb = _walker.climb;
    params.cs = cell;
    params.ch = rise;
    params.buildBvTree = true;

    uint8_t* data = nullptr;
    int size = 0;
    if (dtCreateNavMeshData(&params, &data, &size)) {
        // Detour's memory has to go back through dtFree, so the tile keeps a copy.
        result.data.assign(data, data + size);
        dtFree(data);
        PutOnGround(result.data, tile);
    }
    return result;
}

// ---- Inside a tile's data ----

/// The parts of a tile's data that we change, found as Detour lays them out.
struct TileParts {
    // Walks through the parts in Detour's order; links and detail meshes are taken only to get
    // past them. The header comes first because it holds the counts for the rest. The data must
    // not be empty, and the pointers hold only until the vector is resized.
    explicit TileParts(std::vector<uint8_t>& data)
    {
        uint8_t* next = data.data();
        auto take = [&](size_t size) { return std::exchange(next, next + dtAlign4(int(size))); };
        header = reinterpret_cast<dtMeshHeader*>(take(sizeof(dtMeshHeader)));
        points = reinterpret_cast<Vector3*>(take(sizeof(Vector3) * size_t(header->vertCount)));
        polygons = reinterpret_cast<dtPoly*>(take(sizeof(dtPoly) * size_t(header->polyCount)));
        take(sizeof(dtLink) * size_t(header->maxLinkCount));
        take(sizeof(dtPolyDetail) * size_t(header->detailMeshCount));
        detailPoints = reinterpret_cast<Vector3*>(take(sizeof(Vector3) * size_t(header->detailVertCount)));
    }

    dtMeshHeader* header;
    Vector3* points;
    dtPoly* polygons;
    Vector3* detailPoints;
};

/// Recast knows heights to a cell only, and always too high. Here they come to lie on the triangles
/// themselves.
void NavigationMesh::PutOnGround(std::vector<uint8_t>& data, int tile) const
{
    TileParts parts(data);
    for (int i = 0; i < parts.header->vertCount; ++i)
        parts.points[i].y = HeightNear(parts.points[i], tile);
    for (int i = 0; i < parts.header->detailVertCount; ++i)
        parts.detailPoints[i].y = HeightNear(parts.detailPoints[i], tile);
}

// Of all triangles of the tile above or below the point, the one closest in height wins, but only
// within two cells, so that another storey doesn't pull the point to itself. With floors at 1 and
// 3, a point at 1.07 goes to 1. Without a match it keeps its height.
float NavigationMesh::HeightNear(Vector3 point, int tile) const
{
    float best = point.y, nearest = _walker.cellSize * 2;
    for (int i = _firstTriangle[size_t(tile)]; i < _firstTriangle[size_t(tile) + 1]; ++i) {
        const int* corners = &_solids.corners[size_t(_triangles[size_t(i)]) * 3];
        float height;
        if (dtClosestHeightPointTriangle(&point.x, &_solids.points[size_t(corners[0])].x,
                                         &_solids.points[size_t(corners[1])].x,
                                         &_solids.points[size_t(corners[2])].x, height) &&
            std::abs(height - point.y) < nearest) {
            nearest = std::abs(height - point.y);
            best = height;
        }
    }
    return best;
}

// ---- Files ----

/// Reads or writes one value after the other: the file's form stands only once, in `All`.
struct NavigationMesh::File {
    // Any change to what All writes, the layout of Walker included, needs a new version, so that
    // Read refuses older files.
    static constexpr uint32_t mark = 0x4e41564c, version = 1;

    bool isReading = false;
    std::string out;
    std::string_view in;
    bool isCutShort = false;

    // When too little is left, the value keeps what it had and only the flag tells, so readers
    // have to look at isCutShort.
    void Bytes(void* data, size_t size)
    {
        if (!isReading) {
            out.append(static_cast<const char*>(data), size);
        } else if (size > in.size()) {
            isCutShort = true;
        } else if (size) {
            std::memcpy(data, in.data(), size);
            in.remove_prefix(size);
        }
    }

    template <class T>
    void Value(T& value)
    {
        Bytes(&value, sizeof value);
    }

    template <class Items>
    void List(Items& list)
    {
        auto count = uint32_t(list.size());
        Value(count);
        // Checked before the resize, so that a wrong count can't ask for gigabytes.
        if (isReading && count * sizeof(list[0]) > in.size())
            isCutShort = true;
        if (isCutShort)
            return;
        list.resize(count);
        Bytes(list.data(), count * sizeof(list[0]));
    }

    // The order of these calls is the order in the file. Tiles can't go through List, as each
    // holds a list of its own.
    void All(NavigationMesh& mesh, std::vector<std::string>& areaNames)
    {
        Value(mesh._walker);
        List(mesh._solids.points);
        List(mesh._solids.corners);
        List(mesh._solids.areas);
        areaNames.resize(NavigationAreas::most);
        for (std::string& name : areaNames)
            List(name);
        auto count = uint32_t(mesh._tiles.size());
        Value(count);
        for (uint32_t i = 0; i < count && !isCutShort; ++i) {
            if (isReading)
                mesh._tiles.emplace_back();
            Value(mesh._tiles[i].x);
            Value(mesh._tiles[i].z);
            List(mesh._tiles[i].data);
        }
    }
};

// FNV-1a over the bytes. The cast keeps bytes above 127 from being widened as negative numbers.
static uint64_t Checksum(std::string_view text)
{
    uint64_t sum = 0xcbf29ce484222325;
    for (char c : text)
        sum = (sum ^ uint8_t(c)) * 0x100000001b3;
    return sum;
}

bool NavigationMesh::Write(const Files::Path& path, std::string& problem) const
{
    std::vector<std::string> areaNames;
    for (int area = 0; area < NavigationAreas::most; ++area)
        areaNames.push_back(NavigationAreas::Name(area));
    File content, whole;
    // All takes a mesh that it may change because it also reads; when writing, it changes nothing.
    content.All(const_cast<NavigationMesh&>(*this), areaNames);
    uint32_t mark = File::mark, version = File::version;
    uint64_t sum = Checksum(content.out);
    whole.Value(mark);
    whole.Value(version);
    whole.Value(sum);
    return Files::Write(path, whole.out + content.out, &problem);
}

std::unique_ptr<NavigationMesh> NavigationMesh::Read(const Files::Path& path, std::string& problem)
{
    std::optional<std::string> text = Files::Read(path);
    if (!text) {
        problem = "can't be read";
        return nullptr;
    }
    File file;
    file.isReading = true;
    file.in = *text;
    uint32_t mark = 0, version = 0;
    uint64_t sum = 0;
    file.Value(mark);
    file.Value(version);
    file.Value(sum);
    // Detour trusts what it is given, so nothing damaged may get that far.
    if (mark != File::mark || version != File::version || sum != Checksum(file.in)) {
        problem = "is damaged or of another version; bake it anew";
        return nullptr;
    }
    auto mesh = std::make_unique<NavigationMesh>();
    std::vector<std::string> areaNames;
    file.All(*mesh, areaNames);
    if (file.isCutShort) {
        problem = "is cut short";
        return nullptr;
    }

    // The same names may have other numbers in this run.
    uint8_t numbers[NavigationAreas::most];
    // If the file calls area 2 "Water" and this run has "Water" as 5, all 2s become 5. Numbers
    // that were unused have an empty name and take up no room here.
    for (size_t i = 0; i < areaNames.size(); ++i)
        numbers[i] = uint8_t(areaNames[i].empty() ? 0 : NavigationAreas::Named(areaNames[i]));
    for (uint8_t& area : mesh->_solids.areas)
        area = numbers[area];
    for (Tile& tile : mesh->_tiles) {
        TileParts parts(tile.data);
        for (int i = 0; i < parts.header->polyCount; ++i) {
            uint8_t area = numbers[parts.polygons[i].getArea()];
            parts.polygons[i].setArea(area);
            // Has to change together with the area, or masks would still go by the old number.
            parts.polygons[i].flags = uint16_t(1u << area);
        }
    }
    // The grid isn't in the file; without it no tile could be baked anew around obstacles.
    mesh->Layout();
    return mesh;
}
