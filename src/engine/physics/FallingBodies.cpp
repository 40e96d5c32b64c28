#include "engine/physics/FallingBodies.h"

#include "engine/physics/BulletMath.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/run/Time.h"

#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>

static constexpr float longestStride = 0.05f; // of a fast body, so that it doesn't pass through thin things

static btTransform Pose(Vector3 position, Quaternion rotation)
{
    return btTransform(btQuaternion(rotation.x, rotation.y, rotation.z, rotation.w), ToBullet(position));
}

SolidForm::SolidForm() = default;
SolidForm& SolidForm::operator=(SolidForm&&) noexcept = default;
SolidForm::~SolidForm() = default;

/// A body that isn't kinematic, as one thing with all its solid colliders.
struct FallingBody {
    RigidBody& body;
    std::vector<PhysicsEntry*> parts;
    std::vector<btTransform> places; // of the parts, from the object
    Vector3 center{0};               // of mass, from the object
    std::unique_ptr<btCompoundShape> shape;
    std::unique_ptr<btRigidBody> bullet; // none until the next step after its parts changed
    uint32_t version = 0;                // of the transform that both agree on
    Vector3 velocity{0};                 // before the present step

    btTransform Origin() const { return Pose(body.position(), body.rotation()); }
};

struct FallingBodies::Bullet {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase pairs;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &pairs, &solver, &configuration};
};

static PhysicsEntry& EntryOf(const btCollisionShape& shape)
{
    return *static_cast<PhysicsEntry*>(shape.getUserPointer());
}

FallingBodies::FallingBodies() : _bullet(std::make_unique<Bullet>())
{
    _bullet->world.setForceUpdateAllAabbs(false); // what stands still needs no look
    // The same functions for every run.
    gCalculateCombinedFrictionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return (a->getFriction() + b->getFriction()) / 2;
    };
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getRestitution(), b->getRestitution());
    };
}

FallingBodies::~FallingBodies() = default;

// ---- Solid colliders ----

static std::unique_ptr<btCollisionShape> MakeShape(PhysicsEntry& entry, bool falls)
{
    const RoundBox& box = entry.shape.box;
    std::unique_ptr<btCollisionShape> shape;
    if (entry.shape.mesh && falls) {
        const std::vector<Vector3>& points = entry.shape.mesh->points();
        shape =
            std::make_unique<btConvexHullShape>(&points.data()->x, int(points.size()), int(sizeof(Vector3)));
    } else if (entry.shape.mesh) {
        shape = std::make_unique<btScaledBvhTriangleMeshShape>(entry.shape.mesh->tree(), btVector3(1, 1, 1));
    } else if (box.radius == 0) {
        shape = std::make_unique<btBoxShape>(ToBullet(box.half));
    } else if (box.half == Math::zero) {
        shape = std::make_unique<btSphereShape>(box.radius);
    } else {
        shape = std::make_unique<btCapsuleShape>(box.radius, 2 * box.half.y);
    }
    shape->setUserPointer(&entry);
    return shape;
}

static btTransform PlaceOf(const PhysicsEntry& entry)
{
    return Pose(entry.shape.box.center, glm::quat_cast(entry.shape.box.axes));
}

static void SetMaterial(btRigidBody& bullet, const PhysicsEntry& entry)
{
    static const PhysicsMaterial plain;
    const PhysicsMaterial* material = entry.collider.material();
    bullet.setFriction((material ? material : &plain)->friction);
    bullet.setRestitution((material ? material : &plain)->bounciness);
}

static bool AreSame(const btTransform& a, const btTransform& b)
{
    static constexpr float tremble = 1e-3f;
    return a.getOrigin().distance(b.getOrigin()) < tremble &&
           (a.getBasis().getColumn(0) - b.getBasis().getColumn(0)).length() < tremble &&
           (a.getBasis().getColumn(1) - b.getBasis().getColumn(1)).length() < tremble;
}

void FallingBodies::Place(PhysicsEntry& entry, bool hasNewSize)
{
    bool isEmpty = entry.shape.mesh && !entry.shape.mesh->tree();
    bool isSolid = !entry.collider.isTrigger() && !isEmpty;
    FallingBody* falling = isSolid && entry.body ? entry.body->_falling : nullptr;
    SolidForm& solid = entry.solid;
    if (hasNewSize || solid.falling != falling)
        TakeOut(entry);
    if (!isSolid)
        return;
    if (!falling)
        return Stand(entry);

    if (!solid.falling) {
        solid.falling = falling;
        falling->parts.push_back(&entry);
        TakeApart(*falling);
    } else if (falling->bullet) {
        size_t index =
            size_t(std::find(falling->parts.begin(), falling->parts.end(), &entry) - falling->parts.begin());
        if (!AreSame(falling->places[index], falling->Origin().inverseTimes(PlaceOf(entry))))
            TakeApart(*falling);
    }
}

void FallingBodies::Stand(PhysicsEntry& entry)
{
    SolidForm& solid = entry.solid;
    btDiscreteDynamicsWorld& world = _bullet->world;
    btTransform place = PlaceOf(entry);
    if (!solid.standing) {
        solid.shape = MakeShape(entry, false);
        btRigidBody::btRigidBodyConstructionInfo info(0, nullptr, solid.shape.get());
        info.m_startWorldTransform = place;
        solid.standing = std::make_unique<btRigidBody>(info);
        SetMaterial(*solid.standing, entry);
        world.addRigidBody(solid.standing.get());
        return;
    }

    btRigidBody& standing = *solid.standing;
    Wake(standing);
    if (!standing.isKinematicObject()) {
        world.removeRigidBody(&standing);
        standing.setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
        world.addRigidBody(&standing);
    }
    if (standing.getWorldTransform().getOrigin().distance(place.getOrigin()) >
        1) // it jumps, and drags nothing along
        standing.setInterpolationWorldTransform(place);
    standing.setWorldTransform(place);
    standing.activate(true);
}

/// Lets those that rest on something notice that it goes.
void FallingBodies::Wake(const btRigidBody& around)
{
    if (_bodies.empty())
        return;
    btVector3 min, max, otherMin, otherMax, margin(0.1f, 0.1f, 0.1f);
    around.getAabb(min, max);
    for (const std::unique_ptr<FallingBody>& each : _bodies) {
        if (!each->bullet || each->bullet->isActive())
            continue;
        each->bullet->getAabb(otherMin, otherMax);
        if (TestAabbAgainstAabb2(min - margin, max + margin, otherMin, otherMax))
            each->bullet->activate();
    }
}

void FallingBodies::TakeOut(PhysicsEntry& entry)
{
    SolidForm& solid = entry.solid;
    if (solid.standing) {
        Wake(*solid.standing);
        _bullet->world.removeRigidBody(solid.standing.get());
    }
    if (solid.falling) {
        TakeApart(*solid.falling);
        std::erase(solid.falling->parts, &entry);
    }
    solid = {};
}

void FallingBodies::Remove(PhysicsEntry& entry)
{
    TakeOut(entry);
    std::erase_if(_touching, [&](const Meeting& each) {
        return each.a == &entry.collider || each.b == &entry.collider;
    });
}

// ---- Bodies ----

void FallingBodies::Add(RigidBody& body)
{
    _bodies.push_back(std::make_unique<FallingBody>(body));
    body._falling = _bodies.back().get();
}

void FallingBodies::Remove(RigidBody& body)
{
    if (!body._falling)
        return;
    TakeApart(*body._falling);
    for (PhysicsEntry* part : body._falling->parts)
        part->solid = {};
    std::erase_if(_bodies, [&](const auto& each) { return each.get() == body._falling; });
    body._falling = nullptr;
}

void FallingBodies::TakeApart(FallingBody& falling)
{
    if (falling.bullet) {
        Wake(*falling.bullet);
        _bullet->world.removeRigidBody(falling.bullet.get());
    }
    falling.bullet = nullptr;
    falling.shape = nullptr;
}

void FallingBodies::Build(FallingBody& falling)
{
    btTransform origin = falling.Origin();
    falling.places.clear();
    btVector3 weighted(0, 0, 0);
    float volume = 0;
    for (PhysicsEntry* part : falling.parts) {
        falling.places.push_back(origin.inverseTimes(PlaceOf(*part)));
        Vector3 size = part->shape.box.size() + 1e-3f;
        volume += size.x * size.y * size.z;
        weighted += falling.places.back().getOrigin() * (size.x * size.y * size.z);
    }
    btVector3 center = volume > 0 ? weighted / volume : weighted;
    falling.center = FromBullet(center);

    falling.shape = std::make_unique<btCompoundShape>();
    for (size_t i = 0; i < falling.parts.size(); ++i) {
        PhysicsEntry& part = *falling.parts[i];
        part.solid.shape = MakeShape(part, true);
        btTransform place = falling.places[i];
        place.setOrigin(place.getOrigin() - center);
        falling.shape->addChildShape(place, part.solid.shape.get());
    }

    float mass = falling.body.mass();
    btVector3 inertia(mass, mass, mass);
    if (falling.parts.size() == 1)
        falling.parts[0]->solid.shape->calculateLocalInertia(mass, inertia);
    else if (!falling.parts.empty())
        falling.shape->calculateLocalInertia(mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, falling.shape.get(), inertia);
    info.m_angularDamping = 0.05f;
    falling.bullet = std::make_unique<btRigidBody>(info);
    falling.bullet->setUserPointer(&falling);
    falling.bullet->setFlags(BT_DISABLE_WORLD_GRAVITY); // each has its own
    if (!falling.parts.empty())
        SetMaterial(*falling.bullet, *falling.parts[0]);
    PutAtObject(falling);
    _bullet->world.addRigidBody(falling.bullet.get());
}

void FallingBodies::PutAtObject(FallingBody& falling)
{
    btTransform place = falling.Origin();
    place.setOrigin(place * ToBullet(falling.center));
    falling.bullet->setWorldTransform(place);
    falling.bullet->setInterpolationWorldTransform(place);
    falling.bullet->activate();
    falling.version = falling.body.transform().version();
}

void FallingBodies::Moved(RigidBody& body)
{
    FallingBody* falling = body._falling;
    if (falling && falling->bullet && falling->version != body.transform().version())
        PutAtObject(*falling);
}

// ---- The step ----

/// Of something that is moved by others. All of it within one stride would push like a blow.
struct Way {
    btRigidBody* body;
    btTransform from, to;

    void Go(float share) const
    {
        body->setWorldTransform(btTransform(from.getRotation().slerp(to.getRotation(), share),
                                            from.getOrigin().lerp(to.getOrigin(), share)));
    }
};

static std::vector<Way> WaysOfMoved(const btDiscreteDynamicsWorld& world)
{
    std::vector<Way> ways;
    const btCollisionObjectArray& objects = world.getCollisionObjectArray();
    for (int i = 0; i < objects.size(); ++i) {
        btRigidBody* body = btRigidBody::upcast(objects[i]);
        if (body->isKinematicObject() &&
            !(body->getInterpolationWorldTransform() == body->getWorldTransform()))
            ways.push_back({body, body->getInterpolationWorldTransform(), body->getWorldTransform()});
    }
    return ways;
}

void FallingBodies::Step(std::vector<Meeting>& meetings)
{
    if (_bodies.empty())
        return _touching.clear();

    float fastest = 0;
    for (const std::unique_ptr<FallingBody>& each : _bodies) {
        if (!each->bullet)
            Build(*each);
        RigidBody& body = each->body;
        btRigidBody& bullet = *each->bullet;
        auto isFree = [&](RigidBody::Freeze axis) { return int(body._frozen) & int(axis) ? 0.0f : 1.0f; };
        using enum RigidBody::Freeze;
        bullet.setLinearFactor({isFree(PositionX), isFree(PositionY), isFree(PositionZ)});
        bullet.setAngularFactor({isFree(RotationX), isFree(RotationY), isFree(RotationZ)});
        bullet.setGravity(ToBullet(body._usesGravity ? RigidBody::gravity : Math::zero));
        bullet.setLinearVelocity(ToBullet(body._velocity) * bullet.getLinearFactor());
        bullet.setAngularVelocity(ToBullet(body._angularVelocity) * bullet.getAngularFactor());
        if (std::exchange(body._isWoken, false))
            bullet.activate();
        each->velocity = body._velocity;
        fastest = std::max(fastest, glm::length(body._velocity));
    }

    int strides = std::clamp(int(std::ceil(fastest * Time::physicsStep / longestStride)), 1, 8);
    std::vector<Way> ways = strides > 1 ? WaysOfMoved(_bullet->world) : std::vector<Way>();
    for (int i = 0; i < strides; ++i) {
        for (const Way& way : ways)
            way.Go(float(i + 1) / float(strides));
        for (const std::unique_ptr<FallingBody>& each : _bodies)
            each->bullet->applyCentralForce(ToBullet(each->body._force));
        _bullet->world.stepSimulation(Time::physicsStep / float(strides), 0);
    }

    for (const std::unique_ptr<FallingBody>& each : _bodies) {
        RigidBody& body = each->body;
        const btRigidBody& bullet = *each->bullet;
        body._force = Math::zero;
        body._velocity = FromBullet(bullet.getLinearVelocity());
        body._angularVelocity = FromBullet(bullet.getAngularVelocity());
        if (!bullet.isActive())
            continue;
        btTransform place = bullet.getWorldTransform();
        btQuaternion turn = place.getRotation();
        body.transform().SetPose(FromBullet(place * -ToBullet(each->center)),
                                 {turn.w(), turn.x(), turn.y(), turn.z()});
        each->version = body.transform().version();
    }
    FindMeetings(meetings);
}

static Collider& ColliderOf(const btCollisionObject& object, int part)
{
    const btCollisionShape* shape = object.getCollisionShape();
    if (shape->isCompound()) {
        auto* compound = static_cast<const btCompoundShape*>(shape);
        shape = compound->getChildShape(std::clamp(part, 0, compound->getNumChildShapes() - 1));
    }
    return EntryOf(*shape).collider;
}

/// Before the blow for what falls; what is moved by others keeps its own.
static Vector3 VelocityOf(const btCollisionObject& object)
{
    auto* falling = static_cast<const FallingBody*>(object.getUserPointer());
    return falling ? falling->velocity : FromBullet(btRigidBody::upcast(&object)->getLinearVelocity());
}

void FallingBodies::FindMeetings(std::vector<Meeting>& meetings)
{
    auto isEarlier = [](const Meeting& x, const Meeting& y) {
        return std::pair(x.a->instanceId(), x.b->instanceId()) <
               std::pair(y.a->instanceId(), y.b->instanceId());
    };
    std::vector<Meeting> now;
    for (int i = 0; i < _bullet->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& contact = *_bullet->dispatcher.getManifoldByIndexInternal(i);
        for (int j = 0; j < contact.getNumContacts(); ++j) {
            const btManifoldPoint& point = contact.getContactPoint(j);
            Collider& a = ColliderOf(*contact.getBody0(), point.m_index0);
            Collider& b = ColliderOf(*contact.getBody1(), point.m_index1);
            Meeting meeting{Meeting::Kind::Touched, &a, &b,
                            VelocityOf(*contact.getBody1()) - VelocityOf(*contact.getBody0())};
            if (b.instanceId() < a.instanceId()) {
                std::swap(meeting.a, meeting.b);
                meeting.velocity = -meeting.velocity;
            }
            now.push_back(meeting);
        }
    }
    std::stable_sort(now.begin(), now.end(), isEarlier);
    now.erase(std::unique(now.begin(), now.end(), [](auto& x, auto& y) { return x.a == y.a && x.b == y.b; }),
              now.end());

    size_t first = meetings.size();
    std::set_difference(_touching.begin(), _touching.end(), now.begin(), now.end(),
                        std::back_inserter(meetings), isEarlier);
    for (size_t i = first; i < meetings.size(); ++i)
        meetings[i].kind = Meeting::Kind::Parted;
    std::set_difference(now.begin(), now.end(), _touching.begin(), _touching.end(),
                        std::back_inserter(meetings), isEarlier);
    _touching = std::move(now);
}
