/*
 * Builds meshes from simple shapes, joins them, and derives coarser versions for cheaper drawing.
 * Shapes become loose triangles, three corners each, which are scaled, coloured and placed, then
 * merged into indexed vertices with smooth normals. All new triangles go through Set, which drops
 * what was derived from the old ones and measures the bounds. The shapes are kept beside the
 * triangles, because the coarse version is built from them again with fewer sides.
 */
#include "engine/render/Mesh.h"

#include "engine/object/Describe.h"
#include "engine/render/gpu/Gpu.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include <glm/gtc/matrix_inverse.hpp>

RECORD(MeshShape)
    .field("kind", &MeshShape::kind)
    .field("size", &MeshShape::size)
    .field("position", &MeshShape::position)
    .field("rotation", &MeshShape::rotation)
    .field("color", &MeshShape::color)
    .field("topColor", &MeshShape::topColor)
    .field("points", &MeshShape::points)
    .field("rounding", &MeshShape::rounding)
    .field("sides", &MeshShape::sides)
    .field("wobble", &MeshShape::wobble)
    .field("hills", &MeshShape::hills)
    .field("heights", &MeshShape::heights);

ASSET(Mesh).field("shapes", &Mesh::_shapes);

/// Makes the triangles of shapes, then smooths them: edges stay sharp only where surfaces meet at a clear
/// angle.
class MeshBuilder {
public:
    void Add(const MeshShape& shape)
    {
        // Place must touch only the corners of this shape, so their start is noted before any are
        // added.
        size_t first = _corners.size();
        switch (shape.kind) {
        case MeshShape::Kind::Box:
            AddBox();
            break;
        case MeshShape::Kind::Ball:
            // Clamped here already, because AddBall derives its rings from the sides before
            // AddTurned clamps them.
            AddBall(std::clamp(shape.sides, 3, 128));
            break;
        case MeshShape::Kind::Column:
            AddTurned({{0.5f, -0.5f}, {0.5f, 0.5f}}, shape.sides);
            break;
        case MeshShape::Kind::Cone:
            AddTurned({{0.5f, -0.5f}, {0, 0.5f}}, shape.sides);
            break;
        case MeshShape::Kind::Turned:
            AddTurned(Round(shape.points, shape.rounding, false), shape.sides);
            break;
        case MeshShape::Kind::Cut:
            // A cut without depth gets no rim, as its front and back lie in the same plane.
            AddCut(Round(shape.points, shape.rounding, true), shape.size.z != 0);
            break;
        case MeshShape::Kind::Ground:
            AddGround(shape);
            break;
        }
        Place(shape, first);
    }

    // Goes over the corners twice: first to collect the faces that meet at each place, then to
    // make normals from them. The second pass needs the faces of the whole mesh, so it can't be
    // folded into the first.
    void Finish(std::vector<Mesh::Vertex>& vertices, std::vector<uint32_t>& indices) const
    {
        struct Meeting { // everything at one place
            std::vector<Vector3> faces;
            std::vector<uint32_t> vertices;
        };
        auto hash = [](const Vector3& p) {
            size_t result = 0;
            // Rounds to the same grid of 1/4096 as `isSame`. If the two differed, equal places
            // could get different hashes and would no longer find each other.
            for (int i = 0; i < 3; ++i)
                result = result * 0x9E3779B97F4A7C15 + size_t(int64_t(std::round(p[i] * 4096)));
            return result ^ result >> 29;
        };
        auto isSame = [](const Vector3& a, const Vector3& b) {
            return glm::round(a * 4096.0f) == glm::round(b * 4096.0f);
        };
        std::unordered_map<Vector3, Meeting, decltype(hash), decltype(isSame)> meetings(_corners.size(), hash,
                                                                                        isSame);

        auto faceOf = [&](size_t corner) { // its length is twice the area
            // The division drops the remainder: corner 7 leads to 6, the first of the triangle 6,
            // 7, 8.
            const Mesh::Vertex* face = &_corners[corner / 3 * 3];
            return glm::cross(face[1].position - face[0].position, face[2].position - face[0].position);
        };
        for (size_t i = 0; i < _corners.size(); ++i)
            meetings[_corners[i].position].faces.push_back(faceOf(i));

        for (size_t i = 0; i < _corners.size(); ++i) {
            Mesh::Vertex vertex = _corners[i];
            Meeting& meeting = meetings[vertex.position];
            Vector3 own = Math::Normalize(faceOf(i));
            Vector3 sum{0};
            // 0.6 is the cosine of about 53 degrees. The sides of an eight-sided column differ by
            // 45 degrees (0.71) and are smoothed; those of a six-sided one differ by 60 (0.5) and
            // stay sharp, as do a box's edges. Faces are added at their full length, so large ones
            // weigh more.
            for (const Vector3& face : meeting.faces)
                if (glm::dot(Math::Normalize(face), own) > 0.6f)
                    sum += face;
            vertex.normal = Math::Normalize(sum);
            // A vertex is reused only if normal, texture place and colour agree too. Hence sharp
            // edges, and the seam where a turned shape's texture ends, keep separate vertices at
            // one place.
            auto shared = std::find_if(meeting.vertices.begin(), meeting.vertices.end(), [&](uint32_t each) {
                const Mesh::Vertex& other = vertices[each];
                return glm::dot(other.normal, vertex.normal) > 0.999f && other.uv == vertex.uv &&
                       other.color == vertex.color;
            });
            if (shared == meeting.vertices.end()) {
                meeting.vertices.push_back(uint32_t(vertices.size()));
                indices.push_back(uint32_t(vertices.size()));
                vertices.push_back(vertex);
            } else {
                indices.push_back(*shared);
            }
        }
    }

private:
    struct Corner {
        Vector3 position;
        Vector2 uv;
    };

    void Triangle(Corner a, Corner b, Corner c)
    {
        // The comparison is exact, so profiles must reach the axis with an x of precisely 0. A
        // quad at a tip then leaves one triangle.
        if (a.position == b.position || b.position == c.position || c.position == a.position)
            return; // at a tip
        // The colour is filled in by Place and the normal by Finish.
        for (const Corner& each : {a, b, c})
            _corners.push_back({each.position, {}, each.uv, {}});
    }

    // The corners must go round in order, such that the cross product of the first two edges
    // points outwards; Finish takes the normals from it.
    void Quad(Corner a, Corner b, Corner c, Corner d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    void AddBox()
    {
        for (int side = 0; side < 6; ++side) {
            Vector3 out{0}, u{0}, v{0};
            // Sides 0 and 1 face along x, 2 and 3 along y, 4 and 5 along z, the even ones to the
            // negative side. `v` changes its sign along with `out`, which keeps u x v pointing
            // outwards.
            out[side / 2] = side % 2 ? 0.5f : -0.5f;
            u[(side / 2 + 1) % 3] = 0.5f;
            v[(side / 2 + 2) % 3] = side % 2 ? 0.5f : -0.5f;
            Quad({out - u - v, {0, 0}}, {out + u - v, {1, 0}}, {out + u + v, {1, 1}}, {out - u + v, {0, 1}});
        }
    }

    void AddBall(int sides)
    {
        std::vector<Vector2> profile;
        int rings = std::max(2, sides / 2);
        for (int i = 0; i <= rings; ++i) {
            float angle = Math::pi * float(i) / float(rings);
            // The radius at both poles is set to 0, since the sine of pi isn't exactly 0 in floats
            // and the tip would stay open. With 8 sides there are 4 rings, and the radii are 0,
            // 0.35, 0.5, 0.35 and 0.
            profile.push_back({i % rings ? std::sin(angle) / 2 : 0, -std::cos(angle) / 2});
        }
        AddTurned(std::move(profile), sides);
    }

    void AddTurned(std::vector<Vector2> profile, int sides)
    {
        if (profile.size() < 2)
            return;
        sides = std::clamp(sides, 3, 128);
        // The quads below face outwards only if the profile runs from the bottom to the top.
        if (profile.front().y > profile.back().y)
            std::reverse(profile.begin(), profile.end());
        // Open ends are closed.
        if (profile.front().x != 0)
            profile.insert(profile.begin(), {0, profile.front().y});
        if (profile.back().x != 0)
            profile.push_back({0, profile.back().y});

        auto at = [&](int side, Vector2 point) {
            // The last side wraps to angle 0 and so lands exactly on the first, while its share
            // stays 1: the surface closes, and the texture runs on to its edge instead of jumping
            // back.
            float share = float(side) / float(sides),
                  angle = 2 * Math::pi * float(side % sides) / float(sides);
            return Corner{{std::sin(angle) * point.x, point.y, std::cos(angle) * point.x}, {share, point.y}};
        };
        for (size_t i = 0; i + 1 < profile.size(); ++i)
            for (int side = 0; side < sides; ++side)
                Quad(at(side, profile[i]), at(side + 1, profile[i]), at(side + 1, profile[i + 1]),
                     at(side, profile[i + 1]));
    }

    static Corner Front(Vector2 p) { return {Vector3(p, -0.5f), p}; }
    static Corner Back(Vector2 p) { return {Vector3(p, 0.5f), p}; }

    void AddCut(std::vector<Vector2> outline, bool hasRim)
    {
        // Twice the signed area, positive when the outline runs counterclockwise. Points may thus
        // be given either way round.
        float area = 0;
        for (size_t i = 0; i < outline.size(); ++i) {
            Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
            area += a.x * b.y - b.x * a.y;
        }
        if (area > 0) // it goes clockwise from here on
            std::reverse(outline.begin(), outline.end());

        for (size_t i = 0; hasRim && i < outline.size(); ++i) {
            Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
            Quad(Front(a), Back(a), Back(b), Front(b));
        }
        CutFaces(std::move(outline));
    }

    /// Cuts ears off the outline until nothing is left.
    void CutFaces(std::vector<Vector2> outline)
    {
        // Negative when a, b, c turn clockwise, which is an outward corner in an outline that runs
        // clockwise.
        auto cross = [](Vector2 a, Vector2 b, Vector2 c) {
            return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        };
        // `tries` counts the corners refused since the last cut. A whole round without an ear ends
        // the loop, as can happen when the outline crosses itself. `at` moves on after a cut as
        // well, which spreads the cuts around the outline.
        for (size_t at = 0, tries = 0; outline.size() >= 3 && tries <= outline.size(); ++at) {
            size_t count = outline.size();
            size_t middle = at % count;
            Vector2 a = outline[(middle + count - 1) % count], b = outline[middle],
                    c = outline[(middle + 1) % count];
            bool isEar = cross(a, b, c) < 0;
            // A point inside the triangle or on its edge means that the cut would cover what lies
            // outside the outline. Points at the same place as a corner don't count.
            for (Vector2 p : outline)
                if (isEar && p != a && p != b && p != c)
                    isEar = !(cross(a, b, p) <= 0 && cross(b, c, p) <= 0 && cross(c, a, p) <= 0);
            // The last three points are taken without a test. An outline of n points that is used
            // up gives n - 2 triangles for each face.
            if (!isEar && count > 3) {
                ++tries;
                continue;
            }
            Triangle(Front(a), Front(b), Front(c));
            // The back runs the other way round, so that it faces away from the front.
            Triangle(Back(a), Back(c), Back(b));
            outline.erase(outline.begin() + int(middle));
            tries = 0;
        }
    }

    void AddGround(const MeshShape& shape)
    {
        int fields = std::clamp(shape.sides, 1, 512);
        // Heights count only if there is one for each crossing of the grid, row after row along z:
        // 2 fields need 9. With another number they are ignored.
        bool hasHeights = shape.heights.size() == size_t(fields + 1) * size_t(fields + 1);
        auto at = [&](int x, int z) {
            Vector2 share(float(x) / float(fields), float(z) / float(fields));
            Vector3 p(share.x - 0.5f, 0, share.y - 0.5f);
            if (hasHeights)
                p.y = shape.heights[size_t(z * (fields + 1) + x)];
            // A hill is its place in x and y, its radius in z and its height in w, measured from
            // the ground's centre in its full size. It fades out smoothly: at half the radius
            // `near` is 0.75, which leaves 0.75 * 0.75 * 1.5 = 84% of the height. The lower limit
            // keeps a radius of 0 from dividing by zero.
            for (Vector4 hill : shape.hills) {
                Vector2 way(p.x * shape.size.x - hill.x, p.z * shape.size.z - hill.y);
                float near = 1 - std::min(1.0f, glm::dot(way, way) / std::max(1e-6f, hill.z * hill.z));
                p.y += hill.w * near * near * (3 - 2 * near);
            }
            return Corner{p, share};
        };
        for (int z = 0; z < fields; ++z)
            for (int x = 0; x < fields; ++x)
                Quad(at(x, z), at(x, z + 1), at(x + 1, z + 1), at(x + 1, z));
    }

    /// From the unit's shape to its own size, colour and place.
    void Place(const MeshShape& shape, size_t first)
    {
        Vector3 size = shape.size;
        if (shape.kind == MeshShape::Kind::Ground) // hills have their own height
            size.y = 1;
        // Measured before scaling, over this shape only, so that the shading always runs from its
        // own bottom to its own top.
        float low = 1e30f, high = -1e30f;
        for (size_t i = first; i < _corners.size(); ++i) {
            low = std::min(low, _corners[i].position.y);
            high = std::max(high, _corners[i].position.y);
        }
        for (size_t i = first; i < _corners.size(); ++i) {
            Mesh::Vertex& corner = _corners[i];
            // A negative red in the top colour stands for none.
            bool isShaded = shape.topColor.r >= 0;
            corner.color = isShaded ? Math::Lerp(shape.color, shape.topColor,
                                                 Math::InverseLerp(low, high, corner.position.y))
                                    : shape.color;
            Vector3 p = corner.position * size;
            // The shift depends on nothing but the place, so corners that coincide move together
            // and the surface doesn't tear. Adding the shape's position makes equal shapes at
            // different places wobble differently. No axis moves by more than `wobble`.
            if (shape.wobble != 0) {
                Vector3 q = (p + shape.position) * 1.7f;
                p += shape.wobble * Vector3(std::sin(q.y * 1.9f + 1.3f * std::sin(q.z)),
                                            std::sin(q.z * 1.6f + 1.7f * std::sin(q.x)),
                                            std::sin(q.x * 1.8f + 1.1f * std::sin(q.y)));
            }
            // The turn is about the shape's own origin, hence before the move.
            corner.position = shape.position + shape.rotation * p;
        }
    }

    /// Cuts the corners off, time and again.
    static std::vector<Vector2> Round(std::vector<Vector2> points, int times, bool isClosed)
    {
        // Each pass replaces an edge by points at a quarter and three quarters of it and doubles
        // the number of points: 4 become 8, then 16. Five passes at most keep that to 32 times. An
        // open line also keeps its two ends, so a profile still starts and stops where it was
        // drawn.
        for (times = std::min(times, 5); times > 0 && points.size() > 2; --times) {
            std::vector<Vector2> rounder;
            size_t edges = isClosed ? points.size() : points.size() - 1;
            if (!isClosed)
                rounder.push_back(points.front());
            for (size_t i = 0; i < edges; ++i) {
                Vector2 a = points[i], b = points[(i + 1) % points.size()];
                rounder.push_back(glm::mix(a, b, 0.25f));
                rounder.push_back(glm::mix(a, b, 0.75f));
            }
            if (!isClosed)
                rounder.push_back(points.back());
            points = std::move(rounder);
        }
        return points;
    }

    std::vector<Mesh::Vertex> _corners; // three for each triangle
};

Mesh::Mesh(const std::vector<MeshShape>& shapes) : _shapes(shapes)
{
    OnLoaded();
}

Mesh::~Mesh()
{
    Gpu::Forget(*this);
}

void Mesh::OnLoaded()
{
    MeshBuilder builder;
    for (const MeshShape& shape : _shapes)
        builder.Add(shape);
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    builder.Finish(vertices, indices);
    // Set clears the shapes, so they are taken out before and put back after. Without them
    // coarse() would have nothing to build from.
    std::vector<MeshShape> shapes = std::move(_shapes);
    Set(std::move(vertices), std::move(indices));
    _shapes = std::move(shapes);
}

void Mesh::SetUvs(int channel, std::vector<Vector2> values)
{
    // Other channels are ignored without a word.
    if (channel < firstUvs || channel > lastUvs)
        return;
    Gpu::Forget(*this);
    // There must be one value for each vertex: short lists are filled up and long ones cut. The
    // vertices therefore have to be set first.
    values.resize(_vertices.size());
    _moreUvs[size_t(channel - firstUvs)] = std::move(values);
}

static std::unique_ptr<Mesh> JoinAll(const std::vector<Mesh::Part>& parts, bool isCoarse)
{
    std::vector<Mesh::Vertex> vertices;
    std::vector<uint32_t> indices;
    for (const Mesh::Part& part : parts) {
        const Mesh& mesh = isCoarse ? part.mesh->coarse() : *part.mesh;
        // Indices of a part count from its own first vertex. After a part with 24 vertices, index
        // 5 of the next one becomes 29.
        auto first = uint32_t(vertices.size());
        // Normals keep square to surfaces that are scaled unevenly.
        glm::mat3 turn = glm::inverseTranspose(glm::mat3(part.place));
        for (Mesh::Vertex vertex : mesh.vertices()) {
            vertex.position = Math::Transform(part.place, vertex.position);
            vertex.normal = Math::Normalize(turn * vertex.normal);
            vertex.color = vertex.color * part.color;
            vertices.push_back(vertex);
        }
        bool isMirrored = glm::determinant(glm::mat3(part.place)) < 0; // it is not to be inside out
        const std::vector<uint32_t>& corners = mesh.indices();
        // A mirrored part swaps the last two corners of each triangle, 0, 1, 2 to 0, 2, 1, which
        // turns its faces outwards again.
        for (size_t i = 0; i + 2 < corners.size(); i += 3)
            for (size_t corner : {i, isMirrored ? i + 2 : i + 1, isMirrored ? i + 1 : i + 2})
                indices.push_back(first + corners[corner]);
    }
    return std::make_unique<Mesh>(std::move(vertices), std::move(indices));
}

std::unique_ptr<Mesh> Mesh::Join(const std::vector<Part>& parts)
{
    std::unique_ptr<Mesh> whole = JoinAll(parts, false);
    // The joined mesh has no shapes, so its coarse version is joined here from those of the parts;
    // otherwise coarse() would return the full mesh.
    whole->_coarse = JoinAll(parts, true);
    return whole;
}

// Built when first asked for and kept until Set drops it, so the reference shouldn't be held
// across a change. A mesh made of bare triangles stands for itself.
const Mesh& Mesh::coarse() const
{
    if (!_coarse && _shapes.empty())
        return *this;
    if (!_coarse) {
        std::vector<MeshShape> shapes = _shapes;
        for (MeshShape& each : shapes) {
            // What was built with a few sides is meant to show them.
            int fewest = each.kind == MeshShape::Kind::Ball ? 5 : 8;
            // 24 sides become 15, 10 become 8, and a column of 6 stays at 6. The ground keeps its
            // fields, since its heights fit only that number.
            if (each.kind != MeshShape::Kind::Ground)
                each.sides = std::min(each.sides, std::max(fewest, each.sides * 5 / 8));
            // One pass less, but never from some to none: 3 becomes 2, 1 stays 1 and 0 stays 0.
            each.rounding = std::min(each.rounding, std::max(1, each.rounding - 1));
        }
        _coarse = std::make_unique<Mesh>(shapes);
    }
    return *_coarse;
}

void Mesh::Set(std::vector<Vertex> vertices, std::vector<uint32_t> indices)
{
    Gpu::Forget(*this);
    // The old shapes and the coarse mesh no longer match the new triangles.
    _shapes.clear();
    _coarse.reset();
    _vertices = std::move(vertices);
    _indices = std::move(indices);
    _bounds = {};
    if (_vertices.empty())
        return;
    Vector3 low = _vertices[0].position, high = low;
    for (const Vertex& vertex : _vertices) {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    // The centre and half the size: from -1 to 3 gives 1 and 2. A mesh without vertices keeps the
    // empty bounds set above.
    _bounds = {(low + high) / 2.0f, (high - low) / 2.0f};
}
