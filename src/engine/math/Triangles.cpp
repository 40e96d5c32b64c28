/*
 * Gathers triangles from many shapes into one list of points and one of corner indices, three to a
 * triangle. The box and the capsule are built in their own space and handed to Add, which places
 * them and shifts their indices past the points already there. Corners run clockwise seen from
 * outside, so normals point outwards.
 */
#include "engine/math/Triangles.h"

#include <glm/gtc/constants.hpp>

void Triangles::Add(const Matrix4& place, std::span<const Vector3> added,
                    std::span<const uint32_t> addedCorners)
{
    // A mirroring matrix turns clockwise into counterclockwise; swapping the second and third
    // corner turns it back.
    bool isMirrored = glm::determinant(glm::mat3(place)) < 0;
    auto first = uint32_t(points.size());
    for (Vector3 point : added)
        points.push_back(Math::Transform(place, point));
    for (size_t i = 0; i + 2 < addedCorners.size(); i += 3) {
        corners.push_back(first + addedCorners[i]);
        corners.push_back(first + addedCorners[isMirrored ? i + 2 : i + 1]);
        corners.push_back(first + addedCorners[isMirrored ? i + 1 : i + 2]);
    }
}

void Triangles::AddBox(const Matrix4& place, Vector3 center, Vector3 size)
{
    Vector3 box[8];
    // The bits of the index choose the side: 1 for x, 2 for y, 4 for z. Corner 6 is thus left,
    // top, front.
    for (int i = 0; i < 8; ++i)
        box[i] = center + size * Vector3(i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f);
    static constexpr uint32_t sides[] = {2, 6, 7, 2, 7, 3,  // top
                                         0, 1, 5, 0, 5, 4,  // bottom
                                         0, 2, 3, 0, 3, 1,  // back
                                         4, 5, 7, 4, 7, 6,  // front
                                         0, 4, 6, 0, 6, 2,  // left
                                         1, 3, 7, 1, 7, 5}; // right
    Add(place, box, sides);
}

void Triangles::AddCapsule(const Matrix4& place, Vector3 center, float radius, float height)
{
    constexpr int rings = 8, around = 16; // an even number of rings: the middle two carry the straight part
    // Half the straight part, as height includes both caps: height 2 and radius 0.5 leave 0.5. A
    // height below twice the radius gives a sphere.
    float straight = std::max(0.0f, height / 2 - radius);
    std::vector<Vector3> round;
    std::vector<uint32_t> sides;
    for (int ring = 0; ring < rings; ++ring) {
        bool isLower = ring < rings / 2;
        // The lower rings stand at -90, -60, -30 and 0 degrees, the upper ones at 0, 30, 60 and
        // 90. The two at 0 differ just in height, and the band between them is the cylinder.
        float slope = glm::half_pi<float>() * (isLower ? float(ring) / (rings / 2 - 1) - 1
                                                       : float(ring - rings / 2) / (rings / 2 - 1));
        for (int i = 0; i < around; ++i) {
            float angle = glm::two_pi<float>() * float(i) / around;
            round.push_back(center + Vector3(std::sin(angle) * std::cos(slope) * radius,
                                             std::sin(slope) * radius + (isLower ? -straight : straight),
                                             std::cos(angle) * std::cos(slope) * radius));
            if (ring == 0)
                continue;
            // Each ring from the second on is joined to the one below it; the remainder closes the
            // last column onto the first. Indices may run ahead of the points, since Add reads
            // them after the loops.
            uint32_t above = uint32_t(ring * around + i), below = above - around;
            uint32_t nextAbove = uint32_t(ring * around + (i + 1) % around), nextBelow = nextAbove - around;
            sides.insert(sides.end(), {below, nextAbove, above, below, nextBelow, nextAbove});
        }
    }
    Add(place, round, sides);
}
