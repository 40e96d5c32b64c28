#pragma once

#include "engine/math/Math.h"

#include <memory>
#include <vector>

class Collider;
class RigidBody;
class btCollisionShape;
class btRigidBody;
struct FallingBody;
struct PhysicsEntry;

// For this room only.

/// Two colliders that began or ceased to meet, and how they are told.
struct Meeting {
    enum class Kind { Entered, Left, Touched, Parted };
    Kind kind;
    Collider* a;
    Collider* b;
    Vector3 velocity{0}; // of `b` as seen from `a`, before they touched
};

/// A solid collider as bodies bump into it: on its own, or as a part of a falling body.
struct SolidForm {
    SolidForm();
    SolidForm& operator=(SolidForm&&) noexcept;
    ~SolidForm();

    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btRigidBody> standing;
    FallingBody* falling = nullptr;
};

/// The bodies that fall and tumble, and what stands in their way.
class FallingBodies {
public:
    FallingBodies();
    ~FallingBodies();

    void Add(RigidBody& body);
    void Remove(RigidBody& body);

    /// The entry is at its place and knows its body.
    void Place(PhysicsEntry& entry, bool hasNewSize);
    void Remove(PhysicsEntry& entry);

    /// Its object was moved by others.
    void Moved(RigidBody& body);

    /// Moves the bodies and their objects, and notes what touched or parted.
    void Step(std::vector<Meeting>& meetings);

private:
    void Stand(PhysicsEntry& entry);
    void TakeOut(PhysicsEntry& entry);
    void Wake(const btRigidBody& around);
    void Build(FallingBody& falling);
    void TakeApart(FallingBody& falling);
    void PutAtObject(FallingBody& falling);
    void FindMeetings(std::vector<Meeting>& meetings);

    struct Bullet;
    std::unique_ptr<Bullet> _bullet;
    std::vector<std::unique_ptr<FallingBody>> _bodies;
    std::vector<Meeting> _touching; // sorted by their colliders
};
