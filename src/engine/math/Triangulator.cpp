/*
 * Cuts a concave outline into triangles. The points are turned flat and linked into a ring, each
 * corner is marked as a dent or not, and the ears wait in a list. A cut shortens the ring and
 * changes the two neighbours, so these are judged again before the next one, until three corners
 * are left.
 */
#include "engine/math/Triangulator.h"

#include <algorithm>

// Ears are cut off one by one. An ear is a corner whose triangle has nothing else of the outline inside.

struct Vertex {
    Vector2 position;
    int index; // of its point
    Vertex *prevVertex, *nextVertex;
    bool isReflex; // a dent
};

using Vertices = std::vector<Vertex*>;

// The sum is twice the signed area, negative for clockwise: (0,0), (0,1), (1,0) gives -1. Zero
// passes too, so a corner on a straight line is no dent and can be cut.
static bool IsTriangleOrientedClockwise(Vector2 a, Vector2 b, Vector2 c)
{
    return a.x * b.y + c.x * a.y + b.x * c.y - a.x * c.y - c.x * b.y - b.x * a.y <= 0;
}

/// The edges don't belong to it.
static bool IsPointInTriangle(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p)
{
    // Zero when the three lie on one line; the divisions then give infinity or NaN, the
    // comparisons fail, and nothing counts as inside.
    float whole = (p2.y - p3.y) * (p1.x - p3.x) + (p3.x - p2.x) * (p1.y - p3.y);
    float a = ((p2.y - p3.y) * (p.x - p3.x) + (p3.x - p2.x) * (p.y - p3.y)) / whole;
    float b = ((p3.y - p1.y) * (p.x - p3.x) + (p1.x - p3.x) * (p.y - p3.y)) / whole;
    float c = 1 - a - b;
    return a > 0 && a < 1 && b > 0 && b < 1 && c > 0 && c < 1;
}

static void CheckIfReflexOrConvex(Vertex& v)
{
    v.isReflex = !IsTriangleOrientedClockwise(v.prevVertex->position, v.position, v.nextVertex->position);
}

// Testing the dents is enough: when the outline reaches into the triangle, one of its dents does.
static bool IsVertexEar(const Vertex& v, const Vertices& remaining)
{
    return !v.isReflex && std::none_of(remaining.begin(), remaining.end(), [&](const Vertex* other) {
        return other->isReflex &&
               IsPointInTriangle(v.prevVertex->position, v.position, v.nextVertex->position, other->position);
    });
}

std::vector<int> Triangulator::TriangulateConcavePolygon(const std::vector<Vector3>& points, Vector3 forward)
{
    size_t count = points.size();
    if (count < 3)
        return {};
    if (count == 3)
        return {0, 1, 2};

    Quaternion flatten = glm::inverse(Math::LookRotation(forward));
    // Sized once, because the ring and both lists hold pointers into it.
    std::vector<Vertex> vertices(count);
    Vertices remaining, ears;
    for (size_t i = 0; i < count; ++i) {
        Vertex& previous = vertices[(i + count - 1) % count];
        Vertex& next = vertices[(i + 1) % count];
        vertices[i] = {Vector2(flatten * points[i]), int(i), &previous, &next, false};
        remaining.push_back(&vertices[i]);
    }
    for (Vertex& each : vertices)
        CheckIfReflexOrConvex(each);
    for (Vertex& each : vertices)
        if (IsVertexEar(each, remaining))
            ears.push_back(&each);

    std::vector<int> triangles;
    auto cut = [&](const Vertex& v) {
        triangles.insert(triangles.end(), {v.index, v.prevVertex->index, v.nextVertex->index});
    };
    while (remaining.size() > 3) {
        if (ears.empty())
            return {};
        Vertex* ear = ears.front();
        cut(*ear);
        std::erase(ears, ear);
        std::erase(remaining, ear);
        Vertex *previous = ear->prevVertex, *next = ear->nextVertex;
        previous->nextVertex = next;
        next->prevVertex = previous;
        // Both get their new marks before either is tested, since the test reads the marks of all
        // that remain.
        for (Vertex* neighbour : {previous, next}) {
            CheckIfReflexOrConvex(*neighbour);
            std::erase(ears, neighbour);
        }
        for (Vertex* neighbour : {previous, next})
            if (IsVertexEar(*neighbour, remaining))
                ears.push_back(neighbour);
    }
    // Any of the last three spans the same triangle with its neighbours. A square gives one cut in
    // the loop and one here.
    cut(*remaining.front());
    return triangles;
}
