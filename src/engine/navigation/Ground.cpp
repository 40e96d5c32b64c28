/*
 * Holds the Detour mesh of each surface in that surface's own space and finds places on it. Baked
 * tiles are loaded first; obstacles then leave holes and stale tiles through `SetHole`, and
 * `Carve` bakes those tiles again and swaps them in. Moving a surface changes only its pose, so
 * points are taken into local space for a query and back out afterwards. Searches over all grounds
 * go through `NavigationWorld`, which keeps the list of them.
 */
#include "engine/navigation/Ground.h"

#include "engine/run/PerRun.h"

#include <algorithm>
#include <cstring>

NavigationWorld& NavigationWorld::Now()
{
    static PerRun<NavigationWorld> world;
    return *world;
}

Ground::Ground(NavigationSurface& surface, const NavigationMesh& baked)
    : surface(surface), baked(baked), low(baked.low()), high(baked.high())
{
    // The fewest bits that can number the tiles; polygons get the rest. With 5 tiles that is 3
    // bits, so room for 8 tiles and 1 << 19 polygons in each.
    int tileBits = 0;
    while (1 << tileBits < baked.tileCount())
        ++tileBits;
    dtNavMeshParams params{};
    std::memcpy(params.orig, &low, sizeof params.orig);
    params.tileWidth = params.tileHeight = baked.tileSize();
    params.maxTiles = 1 << tileBits;
    params.maxPolys = 1 << (22 - tileBits); // a reference has 22 bits for both
    mesh.init(&params);
    // A small node pool is enough here: box, nearest-point and ray queries take no search nodes.
    query.init(&mesh, 64);
    for (const NavigationMesh::Tile& tile : baked.tiles())
        SetTile(tile);
}

void Ground::SetTile(const NavigationMesh::Tile& tile)
{
    // Detour refuses a tile where one already is, so the old one goes first. Its polygon
    // references go stale with it.
    if (dtTileRef old = mesh.getTileRefAt(tile.x, tile.z, 0))
        mesh.removeTile(old, nullptr, nullptr);
    if (tile.data.empty())
        return;
    // Detour writes links into the data and later releases it with `dtFree`, so it gets a copy of
    // its own from `dtAlloc`. It owns the copy only once `addTile` succeeds; until then it has to
    // be freed here.
    auto* data = static_cast<uint8_t*>(dtAlloc(tile.data.size(), DT_ALLOC_PERM));
    std::memcpy(data, tile.data.data(), tile.data.size());
    if (dtStatusFailed(mesh.addTile(data, int(tile.data.size()), DT_TILE_FREE_DATA, 0, nullptr)))
        dtFree(data);
}

void Ground::SetHole(const NavigationObstacle& obstacle, const NavigationMesh::Hole* hole)
{
    auto old =
        std::find_if(holes.begin(), holes.end(), [&](const auto& each) { return each.first == &obstacle; });
    if (old != holes.end()) {
        // Compared with the hole on record, not with the last one offered, so small shifts can't
        // add up unnoticed.
        if (hole && hole->IsNear(old->second))
            return; // both moved together
        // Tiles under the old hole have to close and those under the new one have to open, so both
        // sets become stale.
        baked.AddTiles(old->second, staleTiles);
        holes.erase(old);
    }
    if (hole) {
        baked.AddTiles(*hole, staleTiles);
        holes.emplace_back(&obstacle, *hole);
    }
}

bool Ground::Carve()
{
    if (staleTiles.empty())
        return false;
    std::vector<NavigationMesh::Hole> all;
    for (const auto& [obstacle, hole] : holes)
        all.push_back(hole);
    // Every hole is passed along, not just the changed one, because a tile may be cut by several.
    // The former result is dropped first, which leaves one entry for each tile; a tile listed
    // twice is only baked twice.
    for (auto [x, z] : staleTiles) {
        std::erase_if(carved, [x = x, z = z](const auto& tile) { return tile.x == x && tile.z == z; });
        carved.push_back(baked.BakeTile(x, z, all));
        SetTile(carved.back());
    }
    staleTiles.clear();
    return true;
}

static const std::vector<uint8_t>* DataAt(const NavigationMesh& mesh, int x, int z)
{
    for (const NavigationMesh::Tile& tile : mesh.tiles())
        if (tile.x == x && tile.z == z)
            return &tile.data;
    return nullptr;
}

void Ground::TakeOver(const Ground& before)
{
    // Tile coordinates mean the same place only when bounds and tile size agree; otherwise nothing
    // is taken over, not even the holes.
    if (low != before.low || high != before.high || baked.tileSize() != before.baked.tileSize())
        return;
    holes = before.holes;
    staleTiles = before.staleTiles;
    for (const NavigationMesh::Tile& tile : before.carved) {
        const auto *here = DataAt(baked, tile.x, tile.z), *there = DataAt(before.baked, tile.x, tile.z);
        // With the same baked bytes and the same holes the carved tile can be used as it is. When
        // they differ, or one side lacks the tile, it is baked again by the `Carve` below.
        if (here && there && *here == *there) {
            carved.push_back(tile);
            SetTile(tile);
        } else {
            staleTiles.emplace_back(tile.x, tile.z);
        }
    }
    Carve();
}

void Ground::SetPose(Vector3 newPosition, Quaternion newRotation)
{
    position = newPosition;
    rotation = newRotation;
    inverse = glm::inverse(newRotation);
}

/// Keeps the nearest of the polygons that a query comes upon.
struct NearestPolygon final : dtPolyQuery {
    NearestPolygon(const Ground& ground, Vector3 point, float radius)
        : ground(ground), point(point), squared(radius * radius)
    {
    }

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override
    {
        for (int i = 0; i < count; ++i) {
            Vector3 on;
            ground.query.closestPointOnPoly(polygons[i], &point.x, &on.x, nullptr);
            Vector3 away = on - point;
            float distance = glm::dot(away, away);
            // The limit shrinks with each find. A tie counts only for the first one, so that
            // ground exactly at the radius is found: with radius 0 on the ground, 0 < 0 fails but
            // 0 == 0 passes.
            if (distance < squared || (distance == squared && !found)) {
                squared = distance;
                found = polygons[i];
                nearest = on;
            }
        }
    }

    const Ground& ground;
    Vector3 point;
    float squared;
    dtPolyRef found = 0;
    Vector3 nearest{0};
};

/// Without its place in the world.
static Place FindOn(Ground& ground, Vector3 point, float radius, const dtQueryFilter& filter)
{
    // Polygons are looked for a little farther out, as their bounds are coarser than they are.
    constexpr float coarse = 0.3f;

    Vector3 local = ground.ToLocal(point);
    if (glm::any(glm::lessThan(local, ground.low - radius - coarse)) ||
        glm::any(glm::greaterThan(local, ground.high + radius + coarse)))
        return {};
    NearestPolygon nearest(ground, local, radius);
    Vector3 reach(radius + coarse);
    ground.query.queryPolygons(&local.x, &reach.x, &filter, &nearest);
    if (!nearest.found)
        return {};
    return {&ground, nearest.found, nearest.nearest, {}, std::sqrt(nearest.squared)};
}

Place NavigationWorld::Find(Vector3 point, float radius, AreaMask areas,
                            const NavigationSurface* except) const
{
    // What is this near to the ground is on it, but for rounding.
    constexpr float onGround = 1e-4f, nearby = 0.1f;

    dtQueryFilter filter = FilterOf(areas);
    Place found;
    for (Ground* ground : grounds) {
        if (&ground->surface == except)
            continue;
        // Most who ask stand on the ground already, and near to them there are few polygons to compare.
        Place place = FindOn(*ground, point, std::min(radius, nearby), filter);
        // If the small search found something, nothing nearer can be missing from it, so the wide
        // one runs only after it came back empty.
        if (!place && radius > nearby)
            place = FindOn(*ground, point, radius, filter);
        if (!place || (found && place.distance >= found.distance))
            continue;
        found = place;
        // Later grounds have to beat this distance, so their search gets smaller. At equal
        // distance the earlier ground stays.
        radius = found.distance;
    }
    // Going to local space and back rounds a little, so a point already on the ground is returned
    // itself and doesn't creep when asked again and again.
    if (found)
        found.world = found.distance < onGround ? point : found.ground->ToWorld(found.local);
    return found;
}

/// Keeps the polygon that lies straight above or below a point, by the least height. What is nearest may be another
/// one: from the foot of a step that is its edge.
struct PolygonAt final : dtPolyQuery {
    PolygonAt(const Ground& ground, Vector3 point, float height)
        : ground(ground), point(point), height(height)
    {
    }

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override
    {
        constexpr float aside = 0.01f;
        for (int i = 0; i < count; ++i) {
            Vector3 on;
            ground.query.closestPointOnPoly(polygons[i], &point.x, &on.x, nullptr);
            // A point over the polygon keeps its x and z and gets the polygon's height; a sideways
            // shift of more than `aside` means that it lies beside it. `height` starts as the most
            // allowed and shrinks to the best so far.
            float rise = std::abs(on.y - point.y);
            if (rise > height || glm::distance(Vector2(on.x, on.z), Vector2(point.x, point.z)) > aside)
                continue;
            height = rise;
            found = polygons[i];
            place = on;
        }
    }

    const Ground& ground;
    Vector3 point;
    float height;
    dtPolyRef found = 0;
    Vector3 place{0};
};

Place StepOnto(Ground& ground, Vector3 point, const dtQueryFilter& filter)
{
    constexpr float highestStep = 0.35f, aside = 0.01f;

    // On tilted ground that lies a little aside, so it is asked again from its height.
    const bool isTilted = (ground.rotation * Math::up).y < 0.9999f;
    Vector3 from = point;
    for (int tries = isTilted ? 3 : 1; tries > 0; --tries) {
        PolygonAt below(ground, ground.ToLocal(from), highestStep);
        Vector3 reach(aside, highestStep + 0.3f, aside); // polygons may be a little higher than their bounds
        ground.query.queryPolygons(&below.point.x, &reach.x, &filter, &below);
        if (!below.found)
            return {};
        Vector3 place = ground.ToWorld(below.place);
        float rise = std::abs(place.y - point.y);
        if (glm::distance(Vector2(place.x, place.z), Vector2(point.x, point.z)) <= aside)
            return rise <= highestStep ? Place{&ground, below.found, below.place, place, rise} : Place();
        from.y = place.y;
    }
    return {};
}

// Takes the first ground that fits, not the nearest. The ground of `from` is left out, since the
// walk has just ended on it.
Place NavigationWorld::FindAcross(const Place& from, Vector3 point, const dtQueryFilter& filter) const
{
    for (Ground* ground : grounds)
        if (ground != from.ground)
            if (Place place = StepOnto(*ground, point, filter))
                return place;
    return {};
}
