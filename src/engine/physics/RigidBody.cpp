#include "engine/physics/RigidBody.h"

#include "engine/object/Describe.h"
#include "engine/physics/PhysicsWorld.h"

COMPONENT(RigidBody)
    .property("mass", &RigidBody::mass, &RigidBody::SetMass)
    .property("isKinematic", &RigidBody::isKinematic, &RigidBody::SetKinematic)
    .property("usesGravity", &RigidBody::usesGravity, &RigidBody::SetGravity)
    .property("frozen", &RigidBody::frozen, &RigidBody::SetFrozen);

void RigidBody::OnEnable()
{
    PhysicsWorld::Current().Add(*this);
}

void RigidBody::OnDisable()
{
    PhysicsWorld::Current().Remove(*this);
}

void RigidBody::SetMass(float mass)
{
    _mass = std::max(mass, 1e-4f);
    if (_falling)
        PhysicsWorld::Current().NoteChange(*this);
}

void RigidBody::SetKinematic(bool isKinematic)
{
    if (_isKinematic == isKinematic)
        return;
    _isKinematic = isKinematic;
    _velocity = _angularVelocity = Math::zero;
    PhysicsWorld::Current().NoteChange(*this);
}

void RigidBody::SetGravity(bool usesGravity)
{
    _usesGravity = usesGravity;
    _isWoken = true;
}

void RigidBody::SetFrozen(Freeze frozen)
{
    _frozen = frozen;
    _isWoken = true;
}

void RigidBody::SetVelocity(Vector3 velocity)
{
    _velocity = velocity;
    _isWoken = true;
}

void RigidBody::SetAngularVelocity(Vector3 velocity)
{
    _angularVelocity = velocity;
    _isWoken = true;
}

void RigidBody::AddForce(Vector3 force)
{
    _force += force;
    _isWoken = true;
}

Vector3 RigidBody::position() const
{
    return transform().position();
}

Quaternion RigidBody::rotation() const
{
    return transform().rotation();
}
