#pragma once

#include "interactables/climbing/ClimbMesh.h"

class ClimbSpotArea;

// What designers put around a wall, and what its edges lead to.

/// Gives the outline of a wall some of its points.
class IMeshPointSource {
public:
    virtual ~IMeshPointSource() = default;
    virtual std::vector<Vector3> points() const = 0; // in the outline's order
    virtual float Distance(Vector3 position) const = 0;
};

/// A corner.
class ClimbMeshPoint : public Component, public IMeshPointSource {
public:
    std::vector<Vector3> points() const override;
    float Distance(Vector3 position) const override;
};

/// An edge of the outline that leads somewhere.
class OutlineEdge : public Component, public IMeshPointSource, public IEdgeConnectable {
public:
    Line line() const;
    /// What the hero comes to who climbs over it.
    virtual IEdgeConnectable* beyond() = 0;

    std::vector<Vector3> points() const override;
    float Distance(Vector3 position) const override;
    Vector3 GetClosestPoint(Vector3 point) const override;

private:
    friend struct Description<OutlineEdge>;

    Ref<SceneObject> _vertex1, _vertex2;
};

/// Leads off the wall.
class EdgeConnection2 : public OutlineEdge {
public:
    IEdgeConnectable* connection() const { return _connection; }
    IEdgeConnectable* beyond() override { return connection(); }

private:
    friend struct Description<EdgeConnection2>;

    Ref<IEdgeConnectable> _connection;
};

/// Leads on to another wall.
class EdgeAreaConnection2 : public OutlineEdge {
public:
    ClimbSpotArea* connection() const { return _connectedArea; }
    IEdgeConnectable* beyond() override { return this; }

private:
    friend struct Description<EdgeAreaConnection2>;

    Ref<ClimbSpotArea> _connectedArea;
};

/// Leads off a wall that is made of single vertices.
class EdgeConnection : public Component, public IEdgeConnectable {
public:
    int startVertex() const { return _vertex1; }
    int endVertex() const { return _vertex2; }
    IEdgeConnectable* connection() const { return _connection; }
    Vector3 GetClosestPoint(Vector3 point) const override;

private:
    friend struct Description<EdgeConnection>;

    Ref<ClimbMesh> _mesh;
    int _vertex1 = 0, _vertex2 = 0; // of that mesh
    Ref<IEdgeConnectable> _connection;
};

/// A line on the ground where the hero lands.
class LineTarget : public Component, public IEdgeConnectable {
public:
    Vector3 GetClosestPoint(Vector3 point) const override;

private:
    friend struct Description<LineTarget>;

    Ref<SceneObject> _point1, _point2;
};

/// One that belongs to a wall.
class ClimbMeshLineTarget : public LineTarget {
public:
    ClimbSpotArea* targetClimbArea() const { return _targetClimbArea; }

private:
    friend struct Description<ClimbMeshLineTarget>;

    Ref<ClimbSpotArea> _targetClimbArea;
};
