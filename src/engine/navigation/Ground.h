#pragma once

// Inside this room only: where the surfaces keep their meshes, and how queries find them.

#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

class NavigationAgent;
class NavigationObstacle;

/// The ground of one surface, in its own space.
struct Ground {
    Ground(NavigationSurface& surface, const NavigationMesh& mesh);

    void SetTile(const NavigationMesh::Tile& tile);
    /// Takes effect with `Carve`; none closes the obstacle's hole again.
    void SetHole(const NavigationObstacle& obstacle, const NavigationMesh::Hole* hole);
    /// Whether anything changed.
    bool Carve();
    /// What is carved into other ground of the surface is at once carved here too; where both are alike, without work.
    void TakeOver(const Ground& before);
    void SetPose(Vector3 position, Quaternion rotation);

    Vector3 ToWorld(Vector3 local) const { return position + rotation * local; }
    Vector3 ToLocal(Vector3 world) const { return inverse * (world - position); }

    NavigationSurface& surface;
    const NavigationMesh& baked;
    dtNavMesh mesh;
    dtNavMeshQuery query;
    Vector3 low, high; // its bounds

    Vector3 position{0};
    Quaternion rotation = Math::identity, inverse = Math::identity;

    /// Polygons of all grounds are numbered in one row for the search; here is the first of each tile.
    std::vector<uint32_t> firstNode;

    std::vector<std::pair<const NavigationObstacle*, NavigationMesh::Hole>> holes;
    std::vector<std::pair<int, int>> staleTiles;
    std::vector<NavigationMesh::Tile> carved;
};

/// A place on a polygon.
struct Place {
    Ground* ground = nullptr;
    dtPolyRef polygon = 0;
    Vector3 local{0};
    Vector3 world{0};
    float distance = 0;

    explicit operator bool() const { return ground; }
};

/// The place on a ground that lies straight above or below a point, no more than a step away.
Place StepOnto(Ground& ground, Vector3 point, const dtQueryFilter& filter);

/// What is enabled at the moment.
struct NavigationWorld {
    struct Link {
        int handle;
        NavigationLink link;
    };

    std::vector<Ground*> grounds;
    std::vector<Link> links;
    std::vector<NavigationAgent*> agents;
    std::vector<NavigationObstacle*> obstacles;
    int lastHandle = 0;
    uint32_t version = 1; // grows when ground came, went or changed; not when a surface only moved
    uint32_t moves = 0;   // grows when some ground moved, and with each change of the links

    static NavigationWorld& Now();
    Place Find(Vector3 point, float radius, AreaMask areas, const NavigationSurface* except = nullptr) const;
    /// The other ground that one can step onto from there.
    Place FindAcross(const Place& from, Vector3 point, const dtQueryFilter& filter) const;
};

/// How far the ends of rays, paths and links may be from the ground.
inline constexpr float groundReach = 1;

inline dtQueryFilter FilterOf(AreaMask areas)
{
    static const dtQueryFilter any; // to make one anew takes far longer than to copy it
    dtQueryFilter filter = any;
    filter.setIncludeFlags(uint16_t(areas.bits));
    return filter;
}
