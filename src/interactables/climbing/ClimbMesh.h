#pragma once

#include "engine/math/Triangle.h"
#include "engine/object/Component.h"

#include <optional>

class EdgeConnection;
class IMeshPointSource;

// The surface of a wall that can be climbed all over: triangles in the world, and edges that lead somewhere.

/// What lies beyond an edge.
class IEdgeConnectable {
public:
    virtual ~IEdgeConnectable() = default;
    /// Where the hero lands who leaves the wall near a point.
    virtual Vector3 GetClosestPoint(Vector3 point) const = 0;
};

struct MeshPoint {
    Vector3 position{0};
    Vector3 normal{0};
};

class IClimbMesh {
public:
    virtual ~IClimbMesh() = default;
    /// Zero when there is none.
    virtual Vector3 GetVertexPosition(int index) const = 0;
    /// The nearest point; the given one, without a normal, when there is no surface. `inTriangle` tells whether the
    /// given one lies right above the surface rather than beside it.
    virtual MeshPoint GetClosestPointOnMesh(Vector3 point, bool& inTriangle) const = 0;
    /// A move along the surface that ends at its border. `speed` is how far it really went; `connection` is what lies
    /// beyond the border there, or none.
    virtual void GetMovementOnMesh(Vector3 origPoint, Vector3 movement, Vector3& newPosition, float& speed,
                                   IEdgeConnectable*& connection) const = 0;
};

/// What both kinds of surface do with their triangles.
class TriangleSurface : public Component, public IClimbMesh {
public:
    Vector3 GetVertexPosition(int index) const override { return Vertex(index).value_or(Math::zero); }
    MeshPoint GetClosestPointOnMesh(Vector3 point, bool& inTriangle) const override;
    void GetMovementOnMesh(Vector3 origPoint, Vector3 movement, Vector3& newPosition, float& speed,
                           IEdgeConnectable*& connection) const override;

protected:
    virtual std::optional<Vector3> Vertex(int index) const = 0;
    /// What lies beyond the first edge through a point.
    virtual IEdgeConnectable* FindConnection(Vector3 point) const = 0;
    static bool IsOnEdge(Vector3 point, const Line& edge);

    std::vector<int> _triangles; // three vertices each
};

/// Made of single objects, each a vertex. It moves with them.
class ClimbMesh : public TriangleSurface {
protected:
    std::optional<Vector3> Vertex(int index) const override;
    IEdgeConnectable* FindConnection(Vector3 point) const override;

private:
    friend struct Description<ClimbMesh>;

    std::vector<Ref<SceneObject>> _vertecies;
    std::vector<Ref<EdgeConnection>> _edgeConnectors;
};

/// Made of an outline: points and edges, listed clockwise for who looks along the forward axis. It stays where it was
/// made.
class ClimbMesh2 : public TriangleSurface {
public:
    void OnCreate() override;

protected:
    std::optional<Vector3> Vertex(int index) const override;
    IEdgeConnectable* FindConnection(Vector3 point) const override;

private:
    friend struct Description<ClimbMesh2>;

    std::vector<Vector3> Outline() const;
    void Check(FieldReader& reader) const;

    std::vector<Ref<IMeshPointSource>> _features;
    std::vector<Vector3> _vertecies;
};
