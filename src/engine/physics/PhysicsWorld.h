#pragma once

#include "engine/object/SceneObject.h"
#include "engine/physics/BulletMath.h"
#include "engine/physics/Collider.h"
#include "engine/physics/FallingBodies.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <unordered_map>

// For this room only.

/// What the world knows of an enabled collider.
struct PhysicsEntry {
    explicit PhysicsEntry(Collider& collider) : collider(collider) {}

    Collider& collider;
    PhysicsShape shape;
    RigidBody* body = nullptr;
    btDbvt* tree = nullptr; // in which it has its leaf
    btDbvtNode* leaf = nullptr;
    std::vector<PhysicsEntry*> inside; // pairs in which one is a trigger volume, noted at both
    bool isChanged = false;            // its form, since the last look
    bool isStirred = false;            // moved or changed since triggers were last compared
    bool isMet = false;                // by the one that is just compared
    SolidForm solid;

    int layer() const { return collider.object().layer(); }
};

/// All enabled colliders, in trees for searching, and who is inside whose trigger volume.
class PhysicsWorld {
public:
    static PhysicsWorld& Current();
    ~PhysicsWorld();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Takes out one that is switched off, and tells whoever met it inside a volume that it has left.
    void Leave(Collider& collider);
    void NoteChange(PhysicsEntry& entry);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void NoteChange(RigidBody& body);

    /// Brings everything to where its object is now.
    void CatchUp();
    void Step();

    /// Visits the entries below nodes that `meets` accepts.
    template <class Meets, class Visit>
    void Search(Meets meets, Visit visit, Triggers triggers = Triggers::Included) const
    {
        if (_solids.m_root)
            Search(*_solids.m_root, meets, visit);
        if (_volumes.m_root && triggers == Triggers::Included)
            Search(*_volumes.m_root, meets, visit);
    }
    template <class Visit>
    void ForAround(Vector3 min, Vector3 max, Visit visit, Triggers triggers = Triggers::Included) const
    {
        btDbvtVolume asked = btDbvtVolume::FromMM(ToBullet(min), ToBullet(max));
        Search([&](const btDbvtVolume& volume) { return Intersect(volume, asked); }, visit, triggers);
    }

    const PhysicsEntry* EntryOf(const Collider& collider) const { return collider._entry; }

private:
    template <class Meets, class Visit>
    static void Search(const btDbvtNode& node, Meets& meets, Visit& visit)
    {
        if (!meets(node.volume))
            return;
        if (node.isleaf())
            return visit(*static_cast<PhysicsEntry*>(node.data));
        Search(*node.childs[0], meets, visit);
        Search(*node.childs[1], meets, visit);
    }

    RigidBody* BodyOf(const SceneObject& object) const;
    void Place(PhysicsEntry& entry);
    void CompareTriggers();
    void TellAll();

    btDbvt _solids, _volumes; // apart, as most casts ignore the trigger volumes, of which there are many
    std::unordered_map<const Transform*, std::vector<PhysicsEntry*>> _entries;
    std::vector<RigidBody*> _bodies;
    std::unordered_map<const SceneObject*, RigidBody*> _bodyOf;
    FallingBodies _falling;
    std::vector<PhysicsEntry*> _changed, _stirred;
    std::vector<Meeting> _meetings; // to be told
    std::vector<Transform*> _moved; // kept for its memory, like the next
    std::vector<PhysicsEntry*> _found;
};
