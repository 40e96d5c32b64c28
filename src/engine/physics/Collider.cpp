#include "engine/physics/Collider.h"

#include "engine/object/Describe.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Mesh.h"

#include <algorithm>

COMPONENT(Collider)
    .property("isTrigger", &Collider::isTrigger, &Collider::SetTrigger)
    .property("material", &Collider::material, &Collider::SetMaterial);

COMPONENT(BoxCollider)
    .base<Collider>()
    .property("center", &BoxCollider::center, &BoxCollider::SetCenter)
    .property("size", &BoxCollider::size, &BoxCollider::SetSize);

COMPONENT(SphereCollider)
    .base<Collider>()
    .property("center", &SphereCollider::center, &SphereCollider::SetCenter)
    .property("radius", &SphereCollider::radius, &SphereCollider::SetRadius);

COMPONENT(CapsuleCollider)
    .base<Collider>()
    .property("center", &CapsuleCollider::center, &CapsuleCollider::SetCenter)
    .property("radius", &CapsuleCollider::radius, &CapsuleCollider::SetRadius)
    .property("height", &CapsuleCollider::height, &CapsuleCollider::SetHeight);

COMPONENT(MeshCollider).base<Collider>().property("mesh", &MeshCollider::mesh, &MeshCollider::SetMesh);

ASSET(PhysicsMaterial)
    .field("friction", &PhysicsMaterial::friction)
    .field("bounciness", &PhysicsMaterial::bounciness);

void Collider::OnEnable()
{
    PhysicsWorld::Current().Add(*this);
}

void Collider::OnDisable()
{
    if (_entry)
        PhysicsWorld::Current().Leave(*this);
}

void Collider::Changed()
{
    if (_entry)
        PhysicsWorld::Current().NoteChange(*_entry);
}

void Collider::SetTrigger(bool isTrigger)
{
    Change(_isTrigger, isTrigger);
}

void Collider::SetMaterial(Ref<PhysicsMaterial> material)
{
    Change(_material, material);
}

RigidBody* Collider::body() const
{
    PhysicsWorld::Current().CatchUp();
    return _entry ? _entry->body : nullptr;
}

Bounds Collider::bounds() const
{
    PhysicsShape shape;
    Form(shape);
    return {shape.box.center, shape.box.reach()};
}

Vector3 Collider::ClosestPoint(Vector3 point) const
{
    PhysicsShape shape;
    Form(shape);
    return ::ClosestPoint(shape, point);
}

// ---- Forms ----

/// How long each of the object's own axes is in the world.
static Vector3 Stretch(const Transform& transform)
{
    const Matrix4& m = transform.matrix();
    return {glm::length(Vector3(m[0])), glm::length(Vector3(m[1])), glm::length(Vector3(m[2]))};
}

static RoundBox BoxAt(const Transform& transform, Vector3 center)
{
    return {transform.ToWorld(center), glm::mat3_cast(transform.rotation())};
}

void BoxCollider::SetCenter(Vector3 center)
{
    Change(_center, center);
}

void BoxCollider::SetSize(Vector3 size)
{
    Change(_size, size);
}

void BoxCollider::Form(PhysicsShape& shape) const
{
    shape.box = BoxAt(transform(), _center);
    shape.box.half = glm::abs(_size) * Stretch(transform()) / 2.0f;
}

void SphereCollider::SetCenter(Vector3 center)
{
    Change(_center, center);
}

void SphereCollider::SetRadius(float radius)
{
    Change(_radius, radius);
}

void SphereCollider::Form(PhysicsShape& shape) const
{
    Vector3 stretch = Stretch(transform());
    shape.box = BoxAt(transform(), _center);
    shape.box.radius = std::abs(_radius) * std::max({stretch.x, stretch.y, stretch.z});
}

void CapsuleCollider::SetCenter(Vector3 center)
{
    Change(_center, center);
}

void CapsuleCollider::SetRadius(float radius)
{
    Change(_radius, radius);
}

void CapsuleCollider::SetHeight(float height)
{
    Change(_height, height);
}

void CapsuleCollider::Form(PhysicsShape& shape) const
{
    Vector3 stretch = Stretch(transform());
    shape.box = BoxAt(transform(), _center);
    shape.box.radius = std::abs(_radius) * std::max(stretch.x, stretch.z);
    shape.box.half.y = std::max(0.0f, std::abs(_height) * stretch.y / 2 - shape.box.radius);
}

void MeshCollider::SetMesh(Ref<Mesh> mesh)
{
    _triangles = nullptr;
    Change(_mesh, mesh);
}

void MeshCollider::Form(PhysicsShape& shape) const
{
    Vector3 scale = Stretch(transform()) * glm::sign(transform().lossyScale());
    if (!_triangles || glm::distance(scale, _scale) > 1e-4f) {
        std::vector<Vector3> points;
        if (_mesh)
            for (const Mesh::Vertex& vertex : _mesh->vertices())
                points.push_back(vertex.position * scale);
        _triangles = std::make_shared<TriangleMesh>(std::move(points),
                                                    _mesh ? _mesh->indices() : std::vector<uint32_t>());
        _scale = scale;
    }
    shape.mesh = _triangles;
    shape.box = BoxAt(transform(), Math::zero);
    shape.box.center += shape.box.axes * _triangles->center();
    shape.box.half = _triangles->half();
}
