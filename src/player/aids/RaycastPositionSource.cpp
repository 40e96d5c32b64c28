#include "player/aids/RaycastPositionSource.h"

#include "engine/navigation/Navigation.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "movement/navigation/MovingPlatform.h"
#include "player/interaction/DropPositions.h"

#include <array>

COMPONENT(RaycastPositionSource)
    .field("raycheckOrigin", &RaycastPositionSource::_raycheckOrigin)
    .field("rayRadius", &RaycastPositionSource::_rayRadius)
    .field("minDistance", &RaycastPositionSource::_minDistance)
    .field("layers", &RaycastPositionSource::_layers)
    .field("layersNotNeedingNavmesh", &RaycastPositionSource::_layersNotNeedingNavmesh)
    .field("dropBlockerLayers", &RaycastPositionSource::_dropBlockerLayers)
    .field("waterLayers", &RaycastPositionSource::_waterLayers)
    .field("navMeshCheckRadius", &RaycastPositionSource::_navMeshCheckRadius)
    .field("navMeshMask", &RaycastPositionSource::_navMeshMask)
    .field("platformNavMeshMask", &RaycastPositionSource::_platformNavMeshMask)
    .field("waterNavMeshMask", &RaycastPositionSource::_waterNavMeshMask);

static std::array<Collider*, 256> overlapCache;

/// From the hero to the point ahead.
Vector3 RaycastPositionSource::reach() const
{
    return _raycheckOrigin->transform().position() - transform().position();
}

bool RaycastPositionSource::Refuse(const char* why)
{
    _debugMessage = why;
    return false;
}

bool RaycastPositionSource::Accept(const char* how, Vector3 place, Vector3& position)
{
    _debugMessage = how;
    position = place;
    return true;
}

bool RaycastPositionSource::GetDropPosition(Vector3& position, bool allowPlatform, bool allowWater)
{
    position = Vector3(Physics::endless);
    Vector3 from = transform().position(), way = reach(), direction = Math::Normalize(way);
    Vector3 above = from + way;
    if (std::optional<Hit> wall =
            Physics::SphereCast({from, direction}, _rayRadius, glm::length(way), _layers)) {
        if (wall->distance < _minDistance)
            return Refuse("Spherecast hit too close");
        constexpr float gap = 0.1f;
        above = from + direction * (glm::dot(wall->point - from, direction) - _rayRadius - gap);
    }
    if (IDropSnapPoint* point = TryGetDropSnapPoint())
        return Accept("ok - snap point", point->targetPosition(), position);

    std::optional<Hit> ground = Physics::SphereCast({above, -_raycheckOrigin->transform().up()}, _rayRadius,
                                                    Physics::endless, _layers);
    if (!ground)
        return Refuse("Spherecast no hit downwards");
    if (_dropBlockerLayers.Has(ground->collider->object().layer()))
        return FindBesideBlockers({&ground->collider, 1}, ground->point, position) ||
               Refuse("Hit object in drop blocker layers");
    constexpr float free = 0.5f; // around where it lands
    int blockers = _dropBlockerLayers.bits
                       ? Physics::OverlapSphere(overlapCache, ground->point, free, _dropBlockerLayers)
                       : 0;
    if (blockers > 0)
        return FindBesideBlockers({overlapCache.data(), size_t(blockers)}, ground->point, position) ||
               Refuse("drop position blocked by drop blocker");
    return FindOnGround(*ground, allowPlatform, allowWater, position);
}

bool RaycastPositionSource::FindBesideBlockers(std::span<Collider*> blockers, Vector3 point,
                                               Vector3& position) const
{
    float nearest = Physics::endless;
    for (const Collider* blocker : blockers) {
        auto* alternatives = AlternateDropPositions::FetchComponent(&blocker->object());
        float distance = 0;
        Transform* place = alternatives ? alternatives->TryGetClosestDropPosition(point, distance) : nullptr;
        if (!place || distance >= nearest)
            continue;
        nearest = distance;
        position = place->position();
    }
    return nearest < Physics::endless;
}

bool RaycastPositionSource::FindOnGround(const Hit& ground, bool allowPlatform, bool allowWater,
                                         Vector3& position)
{
    int layer = ground.collider->object().layer();
    if (_layersNotNeedingNavmesh.Has(layer) && (allowWater || !_waterLayers.Has(layer)))
        return Accept("ok - ignored navmesh", ground.point, position);
    AreaMask areas = _navMeshMask;
    if (allowPlatform)
        areas.bits |= _platformNavMeshMask.bits;
    if (allowWater)
        areas.bits |= _waterNavMeshMask.bits;
    NavigationPoint point = Navigation::Nearest(ground.point, _navMeshCheckRadius, areas);
    if (!point)
        return Refuse("No hit on navmesh");
    auto* platform = MovingPlatform::FetchComponent(&ground.collider->object());
    if (platform && !platform->allowDropItems())
        return Refuse("Platform not allowing drop");
    return Accept("ok", point.position, position);
}

IDropSnapPoint* RaycastPositionSource::TryGetDropSnapPoint() const
{
    constexpr float farthestBehind = 0.1f;
    Vector3 here = transform().position(), way = reach(), direction = Math::Normalize(way);
    int count = Physics::OverlapSphere(overlapCache, here, glm::length(way), {}, Triggers::Included);
    IDropSnapPoint* nearest = nullptr;
    float best = Physics::endless;
    for (int i = 0; i < count; ++i) {
        auto* point = overlapCache[size_t(i)]->Get<IDropSnapPoint>();
        if (!point)
            continue;
        Vector3 offset = point->targetPosition() - here;
        offset.y = 0;
        float distance = glm::length(offset);
        bool isBehind = glm::dot(offset, direction) < 0 && distance > farthestBehind;
        if (!isBehind && distance < best) {
            best = distance;
            nearest = point;
        }
    }
    return nearest;
}
