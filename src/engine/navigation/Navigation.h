#pragma once

#include "engine/math/Math.h"
#include "engine/navigation/NavigationAreas.h"

#include <cstdint>
#include <span>
#include <vector>

class NavigationSurface;

/// A point on walkable ground.
struct NavigationPoint {
    Vector3 position{0};
    float distance = 0; // from where it was looked for
    int area = 0;
    NavigationSurface* surface = nullptr; // none when there was no ground

    explicit operator bool() const { return surface; }
};

/// How far a straight walk got.
struct NavigationHit {
    bool isBlocked = false;
    Vector3 position{0};
    Vector3 normal{0}; // of the edge, level, towards the walker; zero when the way was free
    float distance = 0;

    explicit operator bool() const { return isBlocked; }
};

enum class PathStatus : uint8_t {
    Complete,
    Partial, // to the nearest place that can be reached
    Invalid,
};

/// A way over the ground. Used again, it allocates nothing.
struct NavigationPath {
    PathStatus status = PathStatus::Invalid;
    std::vector<Vector3> corners; // with both ends

    /// Copies as many corners as fit; answers how many.
    int GetCorners(std::span<Vector3> buffer) const;
    /// From corner to corner; 0 when it is invalid.
    float length() const;
    void Clear();
};

/// A way between two places that no ground joins, like a jump over a gap.
struct NavigationLink {
    Vector3 start{0}, end{0};
    float width = 0;
    float cost = 1; // how much longer it counts than it is
    bool isBidirectional = true;
    int area = 0;
};

// Ground is baked below a NavigationSurface; whoever walks on it has a NavigationAgent.

/// Questions about where one can walk, over all enabled surfaces at once. One walks from one surface to another
/// where they overlap and lie no more than a step apart; elsewhere only links join them. Answers come within the
/// call and allocate nothing.
namespace Navigation {
/// The ground nearest to a point, no farther than `radius`. Ground straight below or above counts by its
/// height alone. A point that is on the ground comes back as it was.
NavigationPoint Nearest(Vector3 point, float radius, AreaMask areas = {},
                        const NavigationSurface* except = nullptr);

/// The ground straight below or above a point, no more than a step away. On steep ground what is nearest may lie back
/// where one came from; this never does.
NavigationPoint Below(Vector3 point, AreaMask areas = {});

/// Walks straight from one point towards another, seen from above, until the ground ends or its area is not
/// wanted. When the way is free it ends at the other point; on another surface, at that one's height.
NavigationHit Raycast(Vector3 from, Vector3 to, AreaMask areas = {});

/// The shortest way. Both ends are first brought to the ground nearby; an end that is on the
/// ground is exactly the last corner. False when there is no way at all, not even part of it.
bool FindPath(Vector3 from, Vector3 to, AreaMask areas, NavigationPath& path);

/// Answers the handle that removes it. An end far from all ground leads nowhere until ground comes.
int AddLink(const NavigationLink& link);
void RemoveLink(int handle); // a stale one is harmless
/// The link that a point off the ground is on; none when there is none.
const NavigationLink* LinkAt(Vector3 point);

/// The frame's part: obstacles take effect, and agents move on.
void Step();
} // namespace Navigation
