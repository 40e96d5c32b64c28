#pragma once

#include "engine/object/Component.h"

#include "engine/math/Math.h"

#include <memory>

class Mesh;
class PhysicsMaterial;
class RigidBody;
class TriangleMesh;
struct PhysicsEntry;
struct PhysicsShape;

/// Gives its object a form that bodies bump into and queries find, or makes it a trigger volume that only
/// notices what is inside. It follows its object, however that moves. What it meets is told to the components
/// of its object and of its body's object, with each collider on its own.
class Collider : public Component {
public:
    bool isTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);
    const Ref<PhysicsMaterial>& material() const { return _material; }
    void SetMaterial(Ref<PhysicsMaterial> material);

    /// The nearest one on its object or above; none while the collider is disabled.
    RigidBody* body() const;
    /// The box around it along the world's axes.
    Bounds bounds() const;
    /// The point itself when it is inside.
    Vector3 ClosestPoint(Vector3 point) const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    template <class T>
    void Change(T& field, const T& value)
    {
        if (field == value)
            return;
        field = value;
        Changed();
    }
    /// Its form or kind is another one now.
    void Changed();

private:
    friend struct Description<Collider>;
    friend class PhysicsWorld;

    virtual void Form(PhysicsShape& shape) const = 0;

    bool _isTrigger = false;
    Ref<PhysicsMaterial> _material;
    PhysicsEntry* _entry = nullptr; // while enabled
};

class BoxCollider : public Collider {
public:
    Vector3 center() const { return _center; }
    Vector3 size() const { return _size; }
    void SetCenter(Vector3 center);
    void SetSize(Vector3 size);

private:
    void Form(PhysicsShape& shape) const override;

    Vector3 _center{0};
    Vector3 _size{1};
};

/// Stays round: the largest scale counts.
class SphereCollider : public Collider {
public:
    Vector3 center() const { return _center; }
    float radius() const { return _radius; }
    void SetCenter(Vector3 center);
    void SetRadius(float radius);

private:
    void Form(PhysicsShape& shape) const override;

    Vector3 _center{0};
    float _radius = 0.5f;
};

/// Stands along its object's y axis; the height is that from tip to tip.
class CapsuleCollider : public Collider {
public:
    Vector3 center() const { return _center; }
    float radius() const { return _radius; }
    float height() const { return _height; }
    void SetCenter(Vector3 center);
    void SetRadius(float radius);
    void SetHeight(float height);

private:
    void Form(PhysicsShape& shape) const override;

    Vector3 _center{0};
    float _radius = 0.5f;
    float _height = 2;
};

/// The surface of a mesh, solid from both sides. On a body that falls it counts as filled, without hollows.
class MeshCollider : public Collider {
public:
    const Ref<Mesh>& mesh() const { return _mesh; }
    void SetMesh(Ref<Mesh> mesh);

private:
    void Form(PhysicsShape& shape) const override;

    Ref<Mesh> _mesh;
    mutable std::shared_ptr<TriangleMesh> _triangles; // made when first needed at a scale
    mutable Vector3 _scale{1};
};
