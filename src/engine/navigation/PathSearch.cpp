/*
 * Runs an A* search over the polygons of all grounds, each polygon being a node in one flat array,
 * and turns the result into corners. Find has Prepare renumber the nodes and rebuild the exits if
 * the world has changed, then takes the cheapest candidate off a heap and lets Expand reach its
 * neighbours. At the end Trace follows the nodes back to the start and has each stretch of ground
 * pulled straight. Nodes, exits and working lists are members kept between searches, so one search
 * must finish before another begins.
 */
#include "engine/navigation/PathSearch.h"

#include <DetourCommon.h>

#include <algorithm>
#include <cstring>

static constexpr uint32_t none = ~0u;

void PathSearch::Prepare(NavigationWorld& world)
{
    _world = &world;
    // A new version means new numbers: the polygons of each tile get a run of consecutive nodes.
    // If the first ground has tiles with 10, 0 and 5 polygons, their first nodes are 0, 10 and 10,
    // and the next ground begins at 15.
    if (_version != world.version) {
        _version = world.version;
        uint32_t count = 0;
        for (Ground* ground : world.grounds) {
            const dtNavMesh& mesh = ground->mesh;
            ground->firstNode.resize(size_t(mesh.getMaxTiles()));
            for (int i = 0; i < mesh.getMaxTiles(); ++i) {
                ground->firstNode[size_t(i)] = count;
                if (const dtMeshHeader* header = mesh.getTile(i)->header)
                    count += uint32_t(header->polyCount);
            }
        }
        // Fresh nodes carry search 0, and Find raises _search to 1 before it reaches any, so none
        // of them passes for visited.
        _nodes.assign(count, {});
        _search = 0;
        JoinGrounds();
    } else if (_moves != world.moves) {
        // When grounds have only moved, the numbering still holds, but exits store world positions
        // and the polygons that met, so they are made anew.
        JoinGrounds();
    }
    _moves = world.moves;
}

void PathSearch::JoinGrounds()
{
    _exits.clear();
    for (size_t i = 0; i < _world->links.size(); ++i) {
        const NavigationLink& link = _world->links[i].link;
        Place start = _world->Find(link.start, groundReach, {}),
              end = _world->Find(link.end, groundReach, {});
        // A link with an end that finds no ground yields no exits, and stays out of searches until
        // the exits are next rebuilt.
        if (start && end)
            AddExits(start, end, int(i), link.isBidirectional);
    }
    const std::vector<Ground*>& grounds = _world->grounds;
    for (size_t i = 0; i < grounds.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            // Each pair comes up once, as k stays below i. AddSeam samples the outline of its
            // first argument, so the ground with less baked data goes there.
            bool isSmaller = grounds[i]->baked.tiles().size() <= grounds[k]->baked.tiles().size();
            AddSeam(*grounds[isSmaller ? i : k], *grounds[isSmaller ? k : i]);
        }
    // Expand looks exits up by binary search and needs them in node order. Nodes refer to exits by
    // index, so the order must not change while a search runs.
    std::sort(_exits.begin(), _exits.end(), [](const Exit& a, const Exit& b) { return a.node < b.node; });
}

void PathSearch::AddExits(const Place& from, const Place& to, int link, bool isBidirectional)
{
    _exits.push_back({NodeOf(*from.ground, from.polygon), link, from, to});
    if (isBidirectional)
        _exits.push_back({NodeOf(*to.ground, to.polygon), link, to, from});
}

/// Calls `visit` for places along the outline of a ground, just inside.
template <class Visit>
static void VisitOutline(Ground& ground, Visit visit)
{
    constexpr float apart = 0.5f, inside = 0.01f;

    const dtNavMesh& mesh = ground.mesh;
    auto visitPolygon = [&](const dtMeshTile& tile, int index) {
        const dtPoly& polygon = tile.polys[index];
        uint32_t inner = 0; // edges with another polygon behind them
        for (uint32_t link = polygon.firstLink; link != DT_NULL_LINK; link = tile.links[link].next)
            inner |= 1u << tile.links[link].edge;
        Vector3 center;
        dtCalcPolyCenter(&center.x, polygon.verts, polygon.vertCount, tile.verts);
        for (int edge = 0; edge < polygon.vertCount; ++edge) {
            // Links on edges 0 and 2 make inner 5, so of a polygon with four edges only 1 and 3
            // are sampled.
            if (inner >> edge & 1)
                continue;
            Vector3 a, b;
            std::memcpy(&a, &tile.verts[polygon.verts[edge] * 3], sizeof a);
            std::memcpy(&b, &tile.verts[polygon.verts[(edge + 1) % polygon.vertCount] * 3], sizeof b);
            // An edge of length 1.2 gets int(2.4) + 1 = 3 places, at 1/6, 3/6 and 5/6 of its
            // length. They are thus less than 0.5 apart and never on a corner, and a very short
            // edge still gets one in its middle.
            int steps = int(glm::distance(a, b) / apart) + 1;
            for (int step = 0; step < steps; ++step) {
                Vector3 local = a + (b - a) * ((float(step) + 0.5f) / float(steps));
                local = Math::MoveTowards(local, center, inside);
                visit(Place{&ground, mesh.getPolyRefBase(&tile) | dtPolyRef(index), local,
                            ground.ToWorld(local)});
            }
        }
    };
    // Slots without a header hold no tile and are passed over.
    for (int i = 0; i < mesh.getMaxTiles(); ++i)
        if (const dtMeshTile* tile = mesh.getTile(i); tile->header)
            for (int k = 0; k < tile->header->polyCount; ++k)
                visitPolygon(*tile, k);
}

/// Exits along the outline of the smaller ground, wherever it lies over or under the larger one.
void PathSearch::AddSeam(Ground& smaller, Ground& larger)
{
    // A cheap test in the larger ground's space before any sampling. The smaller box counts as a
    // sphere around its middle, which holds however the grounds are turned: a box of 6 by 0 by 8
    // has a diagonal of 10, so its middle may lie 5 plus groundReach outside the larger box.
    Vector3 middle = larger.ToLocal(smaller.ToWorld((smaller.low + smaller.high) / 2.0f));
    float reach = glm::distance(smaller.low, smaller.high) / 2 + groundReach;
    if (glm::any(glm::lessThan(middle, larger.low - reach)) ||
        glm::any(glm::greaterThan(middle, larger.high + reach)))
        return;
    const dtQueryFilter filter = FilterOf({});
    VisitOutline(smaller, [&](const Place& from) {
        // The link number -1 marks a seam, for which Expand checks no link area and applies no
        // cost factor.
        if (Place to = StepOnto(larger, from.world, filter))
            AddExits(from, to, -1, true);
    });
}

uint32_t PathSearch::NodeOf(const Ground& ground, dtPolyRef polygon) const
{
    // Valid only with the numbering that Prepare made: in a tile whose first node is 10, polygon 3
    // is node 13.
    return ground.firstNode[ground.mesh.decodePolyIdTile(polygon)] + ground.mesh.decodePolyIdPoly(polygon);
}

void PathSearch::Find(const Place& from, const Place& to, AreaMask areas, NavigationPath& path)
{
    // Both places must have a ground, as their pointers are followed unchecked below. Preparing
    // comes first because NodeOf depends on it.
    Prepare(NavigationWorld::Now());
    // The new number makes every node count as unreached without clearing the array.
    ++_search;
    _open.clear();
    _targets.clear();
    uint16_t start = 0;
    for (size_t i = 0; i < _world->grounds.size(); ++i) {
        // Entries are kept in the space of their own ground, so the goal is turned into each of
        // these spaces once, to measure distances there.
        _targets.push_back(_world->grounds[i]->ToLocal(to.world));
        if (_world->grounds[i] == from.ground)
            start = uint16_t(i);
    }
    _goal = NodeOf(*to.ground, to.polygon);
    _nearest = none;

    Reach(NodeOf(*from.ground, from.polygon), none, -1, start, from.polygon, from.local, 0);
    while (!_open.empty()) {
        std::pop_heap(_open.begin(), _open.end());
        uint32_t node = _open.back().node;
        _open.pop_back();
        // Reach pushes a node again when it finds a better way instead of changing the old
        // candidate. The best one comes out first, and the stale ones are dropped here.
        if (std::exchange(_nodes[node].isDone, true))
            continue;
        if (node == _goal)
            break;
        Expand(node, areas);
    }

    path.Clear();
    // The loop ends only at the goal or with an empty heap, so a goal that bears this search's
    // number has a finished way leading to it.
    if (_nodes[_goal].search == _search) {
        Trace(_goal, from, to.local, path);
        path.corners.front() = from.world;
        path.corners.back() = to.world;
        path.status = PathStatus::Complete;
    } else {
        // With no way through, the path leads to the reached polygon that came nearest to the
        // goal, and there to the point closest to it. The start was reached too, so _nearest is
        // set even if nothing else was.
        const Node& last = _nodes[_nearest];
        Vector3 end;
        _world->grounds[last.ground]->query.closestPointOnPoly(last.polygon, &_targets[last.ground].x, &end.x,
                                                               nullptr);
        Trace(_nearest, from, end, path);
        path.corners.front() = from.world;
        path.status = PathStatus::Partial;
    }
}

/// Where the straight line to the target crosses an edge, or the end of the edge that is nearest to that.
static Vector3 Crossing(Vector3 from, Vector3 target, Vector3 a, Vector3 b)
{
    // Worked out from above, in x and z only. From (0, 0) to (0, 4) with an edge from (-1, 2) to
    // (3, 2), across is -16 and along is 4 / 16 = 0.25, which gives (0, 2). Parallel lines make
    // across nearly 0, and then the middle of the edge is taken.
    Vector3 way = target - from, edge = b - a;
    float across = way.x * edge.z - way.z * edge.x;
    float along = 0.5f;
    if (std::abs(across) > 1e-6f)
        along = ((a.z - from.z) * way.x - (a.x - from.x) * way.z) / -across;
    return a + edge * std::clamp(along, 0.0f, 1.0f);
}

void PathSearch::Expand(uint32_t index, AreaMask areas)
{
    const Node node = _nodes[index];
    const Ground& ground = *_world->grounds[node.ground];
    const dtMeshTile* tile;
    const dtPoly* polygon;
    ground.mesh.getTileAndPolyByRefUnsafe(node.polygon, &tile, &polygon);

    for (uint32_t i = polygon->firstLink; i != DT_NULL_LINK; i = tile->links[i].next) {
        const dtLink& link = tile->links[i];
        if (!link.ref)
            continue;
        uint32_t next = NodeOf(ground, link.ref);
        // Reach would turn a finished node away as well; asking here saves working out the
        // crossing.
        if (next == node.before || (_nodes[next].search == _search && _nodes[next].isDone))
            continue;
        const dtMeshTile* nextTile;
        const dtPoly* nextPolygon;
        ground.mesh.getTileAndPolyByRefUnsafe(link.ref, &nextTile, &nextPolygon);
        if (!areas.Has(nextPolygon->getArea()))
            continue;

        Vector3 a, b;
        std::memcpy(&a, &tile->verts[polygon->verts[link.edge] * 3], sizeof a);
        std::memcpy(&b, &tile->verts[polygon->verts[(link.edge + 1) % polygon->vertCount] * 3], sizeof b);
        if (link.side != 0xff) { // at a tile's border, where only part of the edge may be open
            Vector3 edge = b - a;
            // The open part is given in 255ths: bmin 51 and bmax 204 leave the stretch from 0.2 to
            // 0.8. The end is set first, while a is still the start of the whole edge.
            b = a + edge * (float(link.bmax) / 255);
            a += edge * (float(link.bmin) / 255);
        }
        // The cost runs from entry point to entry point, so it estimates the length of the way
        // before that is pulled straight.
        Vector3 entry = Crossing(node.entry, _targets[node.ground], a, b);
        Reach(next, index, -1, node.ground, link.ref, entry, node.cost + glm::distance(node.entry, entry));
    }

    auto exit = std::lower_bound(_exits.begin(), _exits.end(), index,
                                 [](const Exit& each, uint32_t node) { return each.node < node; });
    for (; exit != _exits.end() && exit->node == index; ++exit) {
        const NavigationLink* link = exit->link < 0 ? nullptr : &_world->links[size_t(exit->link)].link;
        if (link && !areas.Has(link->area))
            continue;
        const dtMeshTile* nextTile;
        const dtPoly* nextPolygon;
        exit->to.ground->mesh.getTileAndPolyByRefUnsafe(exit->to.polygon, &nextTile, &nextPolygon);
        if (!areas.Has(nextPolygon->getArea()))
            continue;
        auto next = std::find(_world->grounds.begin(), _world->grounds.end(), exit->to.ground);
        // The walk to the exit counts at its length, the crossing at its length times the link's
        // cost: 3 to walk and 5 to cross at cost 2 make 13. A factor below 1 is raised to 1, since
        // a cheaper crossing could cost less than the straight distance that Reach takes as the
        // least still to go.
        float cost =
            glm::distance(node.entry, exit->from.local) +
            glm::distance(exit->from.world, exit->to.world) * (link ? std::max(link->cost, 1.0f) : 1);
        Reach(NodeOf(*exit->to.ground, exit->to.polygon), index, int(exit - _exits.begin()),
              uint16_t(next - _world->grounds.begin()), exit->to.polygon, exit->to.local, node.cost + cost);
    }
}

void PathSearch::Reach(uint32_t index, uint32_t before, int exit, uint16_t ground, dtPolyRef polygon,
                       Vector3 entry, float cost)
{
    float left = glm::distance(entry, _targets[ground]);
    Node& node = _nodes[index];
    // Totals are compared, not costs, because another way may enter the polygon at another point.
    // A node with cost 4 and 6 left withstands cost 5 with 5 left, but yields to cost 5 with 4
    // left.
    if (node.search == _search &&
        (node.isDone || node.cost + glm::distance(node.entry, _targets[node.ground]) <= cost + left))
        return;
    node = {_search, false, ground, polygon, before, exit, cost, entry};
    _open.push_back({cost + left, index});
    std::push_heap(_open.begin(), _open.end());
    // Only the distance left counts here, not the cost. The _nearestDistance of an earlier search
    // does no harm, as it is not read until _nearest is set.
    if (_nearest == none || left < _nearestDistance) {
        _nearest = index;
        _nearestDistance = left;
    }
}

/// Pulls the way straight, one stretch of ground after the other.
void PathSearch::Trace(uint32_t last, const Place& from, Vector3 end, NavigationPath& path)
{
    // The nodes are linked from the end to the start, so the list comes out backwards and is read
    // from its back.
    _way.clear();
    for (uint32_t node = last; node != none; node = _nodes[node].before)
        _way.push_back(node);

    Vector3 start = from.local;
    _corridor.clear();
    for (size_t i = _way.size(); i-- > 0;) {
        const Node& node = _nodes[_way[i]];
        // A node reached by an exit closes the stretch before it: the corridor so far lies on the
        // ground being left and ends where the exit begins. The next stretch starts at the exit's
        // far side with an empty corridor.
        if (node.exit >= 0) {
            const Exit& exit = _exits[size_t(node.exit)];
            AddCorners(*exit.from.ground, start, exit.from.local, path);
            start = exit.to.local;
            _corridor.clear();
        }
        _corridor.push_back(node.polygon);
    }
    AddCorners(*_world->grounds[_nodes[last].ground], start, end, path);
}

void PathSearch::AddCorners(const Ground& ground, Vector3 from, Vector3 to, NavigationPath& path)
{
    // From a corner where polygons meet, Detour loses its way unless it starts in the last of them.
    size_t first = 0;
    // Leading polygons are skipped while the one after them also touches the start, to within
    // 1e-3. The last polygon always stays, so the corridor is never empty.
    for (Vector3 on; first + 1 < _corridor.size(); ++first) {
        ground.query.closestPointOnPoly(_corridor[first + 1], &from.x, &on.x, nullptr);
        if (glm::distance(on, from) > 1e-3f)
            break;
    }
    // Room for both ends and a corner for each polygon.
    _straight.resize(_corridor.size() + 2);
    int count = 0;
    ground.query.findStraightPath(&from.x, &to.x, &_corridor[first], int(_corridor.size() - first),
                                  &_straight[0].x, nullptr, nullptr, &count, int(_straight.size()));
    for (int i = 0; i < count; ++i)
        path.corners.push_back(ground.ToWorld(_straight[size_t(i)]));
}
