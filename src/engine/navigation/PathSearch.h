#pragma once

#include "engine/navigation/Ground.h"

/// Finds the shortest way over the polygons of all grounds and the links between them. One stands for all
/// searches, so that they find their memory ready.
class PathSearch {
public:
    /// Complete or partial: both ends are on the ground.
    void Find(const Place& from, const Place& to, AreaMask areas, NavigationPath& path);

private:
    struct Node {
        uint32_t search = 0; // the last one that reached it
        bool isDone = false;
        uint16_t ground = 0;
        dtPolyRef polygon = 0;
        uint32_t before = 0;
        int exit = -1; // by which it was reached, unless over ground
        float cost = 0;
        Vector3 entry{0}; // where the way comes into the polygon, in its ground's space
    };
    struct Candidate {
        float total;
        uint32_t node;

        bool operator<(const Candidate& other) const { return total > other.total; } // the least on top
    };
    struct Exit {
        uint32_t node;
        int link; // -1 where surfaces overlap
        Place from, to;
    };

    void Prepare(NavigationWorld& world);
    void JoinGrounds();
    void AddExits(const Place& from, const Place& to, int link, bool isBidirectional);
    void AddSeam(Ground& smaller, Ground& larger);
    uint32_t NodeOf(const Ground& ground, dtPolyRef polygon) const;
    void Expand(uint32_t index, AreaMask areas);
    void Reach(uint32_t index, uint32_t before, int exit, uint16_t ground, dtPolyRef polygon, Vector3 entry,
               float cost);
    void Trace(uint32_t last, const Place& from, Vector3 end, NavigationPath& path);
    void AddCorners(const Ground& ground, Vector3 from, Vector3 to, NavigationPath& path);

    NavigationWorld* _world = nullptr;
    uint32_t _version = 0;
    uint32_t _moves = 0;
    std::vector<Node> _nodes;
    std::vector<Exit> _exits; // by node

    // Of the search that runs.
    uint32_t _search = 0;
    std::vector<Candidate> _open;
    std::vector<Vector3> _targets; // the goal as each ground sees it
    uint32_t _goal = 0;
    uint32_t _nearest = 0;
    float _nearestDistance = 0;

    // Of the way found.
    std::vector<uint32_t> _way;
    std::vector<dtPolyRef> _corridor;
    std::vector<Vector3> _straight;
};
