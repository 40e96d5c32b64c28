/*
 * Answers where one can walk, over all enabled surfaces, and runs the navigation part of the
 * frame. A question first finds a place on some ground, then works in that ground's local space
 * and returns world positions. Straight walks are the involved part: `Stretch` follows one ray to
 * the first edge, the inner `Raycast` carries it past corners on one surface, and the outer one
 * carries it from surface to surface. Links, grounds, agents and obstacles are shared through
 * `NavigationWorld`, whose counters tell agents that their paths may be old.
 */
#include "engine/navigation/Navigation.h"

#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/navigation/PathSearch.h"
#include "engine/run/PerRun.h"

#include <DetourCommon.h>

#include <algorithm>
#include <cstring>

int NavigationPath::GetCorners(std::span<Vector3> buffer) const
{
    size_t count = std::min(buffer.size(), corners.size());
    std::copy_n(corners.begin(), count, buffer.begin());
    return int(count);
}

float NavigationPath::length() const
{
    float length = 0;
    for (size_t i = 1; i < corners.size() && status != PathStatus::Invalid; ++i)
        length += glm::distance(corners[i - 1], corners[i]);
    return length;
}

void NavigationPath::Clear()
{
    status = PathStatus::Invalid;
    corners.clear();
}

namespace Navigation {

static PerRun<PathSearch> search;

// The lookup by reference is unchecked, so the place must come from a query made since the ground
// was last carved.
static NavigationPoint Answer(const Place& place)
{
    if (!place)
        return {};
    const dtMeshTile* tile;
    const dtPoly* polygon;
    place.ground->mesh.getTileAndPolyByRefUnsafe(place.polygon, &tile, &polygon);
    return {place.world, place.distance, polygon->getArea(), &place.ground->surface};
}

NavigationPoint Nearest(Vector3 point, float radius, AreaMask areas, const NavigationSurface* except)
{
    return Answer(NavigationWorld::Now().Find(point, radius, areas, except));
}

// Each ground offers at most one place, whose `distance` is the height between; the smallest wins.
NavigationPoint Below(Vector3 point, AreaMask areas)
{
    dtQueryFilter filter = FilterOf(areas);
    Place found;
    for (Ground* ground : NavigationWorld::Now().grounds)
        if (Place place = StepOnto(*ground, point, filter);
            place && (!found || place.distance < found.distance))
            found = place;
    return Answer(found);
}

static constexpr float nearCorner = 3e-3f; // nearer than that a ray has met the corner itself

/// The polygons that meet at a point.
struct Meeting final : dtPolyQuery {
    // Detour may call this several times for one query, so `count` carries on. What comes after
    // the sixteenth is ignored. `query` and `point` must be set beforehand.
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int found) override
    {
        for (int i = 0; i < found && count < int(std::size(all)); ++i) {
            Vector3 on;
            query->closestPointOnPoly(polygons[i], &point.x, &on.x, nullptr);
            if (glm::distance(Vector2(on.x, on.z), Vector2(point.x, point.z)) < nearCorner)
                all[count++] = {polygons[i], on};
        }
    }

    const dtNavMeshQuery* query;
    Vector3 point;
    std::pair<dtPolyRef, Vector3> all[16]; // with their nearest points
    int count = 0;
};

/// A straight walk from a polygon to the first edge, in the ground's space.
struct Stretch {
    Stretch(const Ground& ground, dtPolyRef polygon, Vector3 from, Vector3 to, const dtQueryFilter& filter)
    {
        // A ray that starts on an edge would be lost between inside and outside, so it runs this much further
        // inside. In return, what ends on an edge has not crossed it.
        constexpr float inside = 5e-4f, onEdge = 1e-4f;

        const dtMeshTile* tile;
        const dtPoly* start;
        ground.mesh.getTileAndPolyByRefUnsafe(polygon, &tile, &start);
        Vector3 inwards;
        dtCalcPolyCenter(&inwards.x, start->verts, start->vertCount, tile->verts);
        inwards -= from;
        inwards.y = 0;
        // At most `inside` long, and never past the centre: with the centre 2 away it is cut to
        // 0.0005, with the centre 0.0002 away it stays whole.
        inwards *= inside / std::max(glm::length(inwards), inside);

        dtPolyRef passed[256];
        dtRaycastHit hit{};
        hit.path = passed;
        hit.maxPath = std::size(passed);
        Vector3 rayStart = from + inwards, rayEnd = to + inwards, way = to - from;
        ground.query.raycast(polygon, &rayStart.x, &rayEnd.x, &filter, 0, &hit);
        // Detour sets `t` to the largest float when the ray reaches its end.
        if (hit.t > 1)
            return;
        normal = Vector3(hit.hitNormal[0], 0, hit.hitNormal[2]);
        bool isLost = normal == Math::zero; // all the same, on its way through a corner
        if (isLost) {
            // Without a wall there is no normal to take, so it points back along the way, and `t`
            // is used as it is.
            normal = -Math::Normalize(Vector3(way.x, 0, way.z));
            share = hit.t;
        } else {
            if (glm::dot(normal, way) > 0)
                normal = -normal;
            Vector3 onWall = rayStart + (rayEnd - rayStart) * hit.t;
            // Measured with the true target, not the shifted one. With a wall at x = 5 and a walk
            // towards larger x, a target at 5 gives 0 and is free, one at 5.01 gives -0.01 and is
            // blocked.
            if (glm::dot(to - onWall, normal) > -onEdge)
                return;
            float steepness = glm::dot(way, normal);
            // Takes the shift out again. From 0 to 10 with a wall at 5, the shifted ray reports
            // 0.49995, but -5 / -10 gives 0.5. Along the wall the division would fail, so `t` has
            // to do.
            share =
                steepness < 0 ? std::clamp(glm::dot(onWall - from, normal) / steepness, 0.0f, 1.0f) : hit.t;
        }
        isBlocked = true;
        end = corner = from + way * share;
        // In a full list the last entry may not be the polygon where the ray ended, so height and
        // corner can't be taken from it.
        if (hit.pathCount == 0 || hit.pathCount == hit.maxPath)
            return;
        dtPolyRef last = passed[hit.pathCount - 1];
        // The height so far is only interpolated between both ends; the polygon gives the real
        // one.
        Vector3 above = end;
        ground.query.closestPointOnPoly(last, &above.x, &end.x, nullptr);
        corner = end;
        if (isLost)
            return;

        const dtPoly* lastPolygon;
        ground.mesh.getTileAndPolyByRefUnsafe(last, &tile, &lastPolygon);
        // The edge runs from the vertex of its index to the next, the last one back to vertex 0.
        // The end that lies ahead is where a grazing walk could get round.
        for (int i : {hit.hitEdgeIndex, (hit.hitEdgeIndex + 1) % lastPolygon->vertCount}) {
            Vector3 point;
            std::memcpy(&point, &tile->verts[lastPolygon->verts[i] * 3], sizeof point);
            if (glm::dot(point - end, way) > 0)
                corner = point;
        }
    }

    bool isBlocked = false;
    float share = 1; // of the way
    Vector3 end{0};
    Vector3 normal{0};
    Vector3 corner{0}; // the end of the edge that it ran into, on ahead
};

/// On one surface only.
static NavigationHit Raycast(const Place& start, Vector3 to, const dtQueryFilter& filter)
{
    const Ground& ground = *start.ground;
    Vector3 target = ground.ToLocal(to);

    Stretch farthest(ground, start.polygon, start.local, target, filter);
    // A way that only grazes a corner goes on behind it, in another of the polygons that meet there.
    Vector3 across = Math::Normalize(glm::cross(Math::up, target - start.local));
    for (bool goesOn = true; goesOn && farthest.isBlocked;) {
        goesOn = false;
        // The corner is so close to the line, seen from above, that the walk is taken up from the
        // corner itself; otherwise from where it stopped.
        bool isGrazed = std::abs(glm::dot(farthest.corner - start.local, across)) < nearCorner;
        Vector3 from = isGrazed ? farthest.corner : farthest.end, reach(0.3f);
        Meeting meeting;
        meeting.query = &ground.query;
        meeting.point = from;
        ground.query.queryPolygons(&from.x, &reach.x, &filter, &meeting);
        for (int i = 0; i < meeting.count && farthest.isBlocked; ++i) {
            Stretch next(ground, meeting.all[i].first, meeting.all[i].second, target, filter);
            // A blocked try has to get at least 0.006 away, or the loop could turn on the spot.
            // Shares count from where a try starts, so they are compared only among tries of this
            // round, not with the stretch before it.
            if (next.isBlocked &&
                (glm::distance(next.end, from) < 2 * nearCorner || (goesOn && next.share <= farthest.share)))
                continue;
            farthest = next;
            goesOn = true;
        }
    }
    if (!farthest.isBlocked)
        return {false, to, {}, glm::distance(start.world, to)};
    // Without headway the start is returned unchanged, so that blocked walks don't shift it by
    // rounding.
    Vector3 end = farthest.end == start.local ? start.world : ground.ToWorld(farthest.end);
    return {true, end, ground.rotation * farthest.normal, glm::distance(start.world, end)};
}

NavigationHit Raycast(Vector3 from, Vector3 to, AreaMask areas)
{
    constexpr float headway = 1e-3f; // less than that is none
    constexpr int most = 8;          // surfaces on one way

    const NavigationWorld& world = NavigationWorld::Now();
    Place start = world.Find(from, groundReach, areas);
    if (!start)
        return {true, from, {}, 0};
    const dtQueryFilter filter = FilterOf(areas);
    NavigationHit hit = Raycast(start, to, filter);
    for (int i = 1; hit && i < most; ++i) {
        start = world.FindAcross(start, hit.position, filter);
        // Without other ground the answer is blocked at distance 0, which is under `headway`, so
        // the loop ends and the former hit stands. The limit on rounds also ends a walk that goes
        // back and forth between overlapping surfaces.
        NavigationHit next = start ? Raycast(start, to, filter) : NavigationHit{true};
        if (next && next.distance < headway)
            break;
        // Each hit measures from its own start: 3 on the first surface and 2 on the second make 5.
        next.distance += hit.distance;
        hit = next;
        if (Place end = hit ? Place() : StepOnto(*start.ground, to, filter))
            hit.position = end.world;
    }
    return hit;
}

// False comes only when an end has no ground within `groundReach`; the path is then cleared, so no
// old corners remain in it.
bool FindPath(Vector3 from, Vector3 to, AreaMask areas, NavigationPath& path)
{
    const NavigationWorld& world = NavigationWorld::Now();
    Place start = world.Find(from, groundReach, areas), end = world.Find(to, groundReach, areas);
    if (!start || !end) {
        path.Clear();
        return false;
    }
    search->Find(start, end, areas, path);
    return true;
}

int AddLink(const NavigationLink& link)
{
    NavigationWorld& world = NavigationWorld::Now();
    world.links.push_back({++world.lastHandle, link});
    // Agents plan again when this changes. Handles count up from 1 and are not given out again on
    // removal, so an old one matches nothing and leaves the counter alone.
    ++world.moves;
    return world.lastHandle;
}

void RemoveLink(int handle)
{
    NavigationWorld& world = NavigationWorld::Now();
    if (std::erase_if(world.links, [&](const NavigationWorld::Link& each) { return each.handle == handle; }))
        ++world.moves;
}

// The first link that fits is returned, by a pointer that holds only until links are added or
// removed. A link of width 2 reaches 1 to each side, a very narrow one still 0.1.
const NavigationLink* LinkAt(Vector3 point)
{
    for (const auto& [handle, link] : NavigationWorld::Now().links) {
        Vector3 way = link.end - link.start;
        // The lower limit keeps a link without length from dividing by zero; its start is then the
        // nearest point.
        float along = glm::dot(point - link.start, way) / std::max(glm::dot(way, way), 1e-9f);
        Vector3 nearest = link.start + way * Math::Clamp01(along);
        if (glm::distance(point, nearest) <= std::max(link.width / 2, 0.1f))
            return &link;
    }
    return nullptr;
}

// The order matters: obstacles report where they are, the grounds are carved, and only then do
// agents move, so they walk on this frame's ground. Each ground that changed raises the version by
// one. None of the lists may grow or shrink while it is walked through.
void Step()
{
    NavigationWorld& world = NavigationWorld::Now();
    for (NavigationObstacle* obstacle : world.obstacles)
        obstacle->Follow();
    for (Ground* ground : world.grounds)
        world.version += ground->Carve();
    for (NavigationAgent* agent : world.agents)
        agent->Move();
}

} // namespace Navigation
