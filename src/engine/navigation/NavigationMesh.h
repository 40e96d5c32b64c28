#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Math.h"
#include "engine/run/Files.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

/// Baked walkable ground, in the space of the surface that it is for. It is made tile by tile and keeps the
/// triangles that it was made from, so that single tiles can be made anew around obstacles.
class NavigationMesh final : public Asset {
public:
    /// Who walks there, and how finely the ground is looked at.
    struct Walker {
        float radius = 0.3f;
        float height = 1.5f;
        float climb = 0.35f; // the highest step
        float slope = 45;    // degrees
        float cellSize = 0.15f;
    };

    /// What is walked on and what stands in the way.
    struct Solids {
        std::vector<Vector3> points;
        std::vector<int> corners;   // three for each triangle, clockwise seen from outside
        std::vector<uint8_t> areas; // of each triangle
    };

    /// What an obstacle takes out: everything above a convex outline, from `low` to `high`.
    struct Hole {
        std::vector<Vector3> outline;
        float low = 0, high = 0;

        bool IsNear(const Hole& other) const;
    };

    struct Tile {
        int x = 0, z = 0;
        std::vector<uint8_t> data; // empty where there is nothing to walk on
    };

    static std::unique_ptr<NavigationMesh> Bake(Solids solids, const Walker& walker);

    /// None, and the reason, when the file is damaged or of another version.
    static std::unique_ptr<NavigationMesh> Read(const Files::Path& file, std::string& problem);
    bool Write(const Files::Path& file, std::string& problem) const;

    /// Whether baking this ground would give the same mesh again.
    bool IsOf(const Solids& solids, const Walker& walker) const;

    const std::vector<Tile>& tiles() const { return _tiles; }
    Tile BakeTile(int x, int z, std::span<const Hole> holes) const;
    /// Adds the tiles that a hole changes to a list without repetitions.
    void AddTiles(const Hole& hole, std::vector<std::pair<int, int>>& tiles) const;

    Vector3 low() const { return _low; }
    Vector3 high() const { return _high; }
    float tileSize() const { return float(_tileCells) * _walker.cellSize; }
    int tileCount() const { return _width * _depth; }

private:
    struct File;

    void Layout();
    void SortIntoTiles();
    template <class Visit>
    void VisitTiles(Vector3 low, Vector3 high, Visit visit) const;
    float HeightNear(Vector3 point, int tile) const;
    void PutOnGround(std::vector<uint8_t>& data, int tile) const;

    Walker _walker;
    Solids _solids;
    std::vector<Tile> _tiles;

    // Found from those.
    Vector3 _low{0}, _high{0};
    int _tileCells = 64;
    int _width = 0, _depth = 0;  // in tiles
    std::vector<int> _triangles; // those of each tile and its surroundings, tile by tile
    std::vector<int> _firstTriangle;
};
