#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

#include <algorithm>

/// The world with everything where it is at this moment.
static PhysicsWorld& World()
{
    PhysicsWorld& world = PhysicsWorld::Current();
    world.CatchUp();
    return world;
}

/// Reports what a moving form meets. `report` answers how far to go on looking.
template <class Accept, class Report>
static void CastThrough(const PhysicsWorld& world, const RoundBox& moving, Vector3 direction, float length,
                        Accept accept, Report report)
{
    direction = Math::Normalize(direction);
    if (direction == Math::zero)
        return;
    Vector3 reach = moving.reach();
    auto meets = [&](const btDbvtVolume& volume) {
        float enter, leave = length;
        return MeetsBox(moving.center, direction, FromBullet(volume.Mins()) - reach,
                        FromBullet(volume.Maxs()) + reach, enter, leave);
    };
    auto visit = [&](PhysicsEntry& entry) {
        ShapeHit hit;
        if (accept(entry) && Cast(moving, direction, length, entry.shape, hit))
            length = report(Hit{&entry.collider, hit.distance, hit.point, hit.normal});
    };
    world.Search(meets, visit, Triggers::Ignored);
}

static std::optional<Hit> CastFirst(const RoundBox& moving, Vector3 direction, float length, LayerMask layers)
{
    std::optional<Hit> first;
    CastThrough(
        World(), moving, direction, length, [&](PhysicsEntry& entry) { return layers.Has(entry.layer()); },
        [&](const Hit& hit) {
            first = hit;
            return hit.distance;
        });
    return first;
}

static int Sorted(std::span<Hit> hits)
{
    std::stable_sort(hits.begin(), hits.end(),
                     [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
    return int(hits.size());
}

static int CastAll(std::span<Hit> hits, const RoundBox& moving, Vector3 direction, float length,
                   LayerMask layers)
{
    size_t count = 0;
    CastThrough(
        World(), moving, direction, length,
        [&](PhysicsEntry& entry) { return count < hits.size() && layers.Has(entry.layer()); },
        [&](const Hit& hit) {
            hits[count++] = hit;
            return length;
        });
    return Sorted(hits.first(count));
}

static RoundBox Capsule(Vector3 a, Vector3 b, float radius)
{
    return {(a + b) / 2.0f,
            glm::mat3_cast(Math::FromTo(Math::up, b - a)),
            {0, glm::distance(a, b) / 2, 0},
            radius};
}

namespace Physics {

std::optional<Hit> RayCast(Ray ray, float length, LayerMask layers)
{
    return CastFirst({.center = ray.origin}, ray.direction, length, layers);
}

std::optional<Hit> SphereCast(Ray ray, float radius, float length, LayerMask layers)
{
    return CastFirst({.center = ray.origin, .radius = radius}, ray.direction, length, layers);
}

int RayCastAll(std::span<Hit> hits, Ray ray, float length, LayerMask layers)
{
    return CastAll(hits, {.center = ray.origin}, ray.direction, length, layers);
}

int CapsuleCastAll(std::span<Hit> hits, Vector3 a, Vector3 b, float radius, Vector3 direction, float length,
                   LayerMask layers)
{
    return CastAll(hits, Capsule(a, b, radius), direction, length, layers);
}

int SweepAll(std::span<Hit> hits, const RigidBody& body, Vector3 direction, float length)
{
    PhysicsWorld& world = World();
    size_t count = 0;
    for (const Collider* part : body.object().GetAllInChildren<Collider>()) {
        const PhysicsEntry* own = world.EntryOf(*part);
        if (!own || own->body != &body || part->isTrigger())
            continue;
        CastThrough(
            world, own->shape.box, direction, length,
            [&](PhysicsEntry& entry) { return entry.body != &body; },
            [&](const Hit& hit) {
                auto known = std::find_if(hits.begin(), hits.begin() + count,
                                          [&](const Hit& each) { return each.collider == hit.collider; });
                if (known < hits.begin() + count)
                    *known = hit.distance < known->distance ? hit : *known;
                else if (count < hits.size())
                    hits[count++] = hit;
                return length;
            });
    }
    return Sorted(hits.first(count));
}

int OverlapSphere(std::span<Collider*> found, Vector3 center, float radius, LayerMask layers,
                  Triggers triggers)
{
    size_t count = 0;
    PhysicsShape sphere{.box = {.center = center, .radius = radius}};
    auto visit = [&](PhysicsEntry& entry) {
        if (count < found.size() && layers.Has(entry.layer()) && Overlap(sphere, entry.shape))
            found[count++] = &entry.collider;
    };
    World().ForAround(center - radius, center + radius, visit, triggers);
    return int(count);
}

void Step()
{
    PhysicsWorld::Current().Step();
}

} // namespace Physics
