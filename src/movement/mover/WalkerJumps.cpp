/*
 * Picks the spot that a walker can jump to and starts the jump there. The button (DoJump), the
 * query (TryGetJumpTarget) and walking against an edge (InitiateJumpFromMovement) share
 * FindJumpTarget, which prefers snap points to the farthest ground ahead; the edge case tries the
 * nearest ground before that. CanJumpTo judges the candidates by height, free flight and the way
 * on foot. The snap point search keeps its last answer and origin between calls, and JumpTo hands
 * the chosen position to the jumper.
 */
#include "movement/mover/WalkerJumps.h"

#include "engine/math/Flat.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/mover/JumpSettings.h"
#include "movement/mover/JumpSpots.h"
#include "movement/navigation/MovingPlatform.h"

#include <array>

RECORD(WalkerJumps)
    .field("canJump", &WalkerJumps::_canJump)
    .field("tryJumpWhenBlockedMovement", &WalkerJumps::_tryJumpWhenBlockedMovement)
    .field("tryJumpWhenBlockedMovementFromPlatforms", &WalkerJumps::_tryJumpWhenBlockedMovementFromPlatforms)
    .field("navMeshJumpFromLayers", &WalkerJumps::_navMeshJumpFromLayers)
    .field("jumpWaitTime", &WalkerJumps::_jumpWaitTime)
    .field("minJumpDistance", &WalkerJumps::_minJumpDistance)
    .field("jumpRaycheckOrigin", &WalkerJumps::_jumpRaycheckOrigin)
    .field("jumpCollisionLayers", &WalkerJumps::_jumpCollisionLayers)
    .field("jumpRayLayers", &WalkerJumps::_jumpRayLayers)
    .field("jumper", &WalkerJumps::_jumper);

WalkerJumps::WalkerJumps(CharacterMoverNavmesh& mover) : _mover(mover)
{
    _jumpRayLayers.bits = Layers::Mask("Ground", "Platform");
    _jumpCollisionLayers.bits = Layers::Mask("Default", "Ground", "Platform", "Wall");
}

static bool IsOnTheMove(const Collider& ground)
{
    MovingPlatform* platform = MovingPlatform::FetchComponent(&ground.object());
    return platform && platform->isMoving();
}

bool WalkerJumps::AllowJump() const
{
    // On a platform either permission is enough; elsewhere only Jump counts.
    return _mover.IsAllowing(PlayerInteraction::Jump) ||
           (_mover.currentPlatform() && _mover.IsAllowing(PlayerInteraction::JumpFromPlatform));
}

// Only the length of jumpVector matters here: the search takes its direction from the mover.
void WalkerJumps::DoJump(Vector3 jumpVector)
{
    const MovingPlatform* platform = _mover.currentPlatform();
    bool isHeld = platform && (platform->blockPlayerJump() ||
                               (platform->blockPlayerJumpingWhenMoving() && platform->isMoving()));
    if (_mover.hasMovementBlocker() || isHeld || !AllowJump())
        return;
    // Starts at the walker's own position, so a vector shorter than 0.001 or a search without
    // result gives a jump on the spot.
    JumpSpot spot{_mover.position(), nullptr};
    if (glm::length(jumpVector) >= 0.001f)
        FindJumpTarget(true, spot);
    JumpTo(spot.position);
}

void WalkerJumps::JumpTo(Vector3 position)
{
    _jumper.Start(_mover.anim(), _mover, position);
}

bool WalkerJumps::TryGetJumpTarget(Vector3& target)
{
    JumpSpot spot;
    // Stricter than DoJump: the path is never ignored, so ground that is a short walk away isn't
    // offered.
    if (_mover.hasMovementBlocker() || !AllowJump() || !FindJumpTarget(false, spot))
        return false;
    target = spot.position;
    _mover.DrawDebugLine(DebugFlags::jump, _mover.position(), target, {0.3f, 1, 1});
    return true;
}

bool WalkerJumps::FindJumpTarget(bool mayIgnorePath, JumpSpot& spot)
{
    // Its spot carries no collider, so InitiateJumpFromMovement falls back on _jumpWaitTime for
    // it.
    if (IJumpSnapPoint* point = GetJumpSnapPoint()) {
        spot = {point->targetPosition(), nullptr};
        return true;
    }
    // The second try, which drops the path test, is made for DoJump alone and only when the first
    // finds nothing.
    if (!TryGetFarthestJumpSpot(false, spot) && !(mayIgnorePath && TryGetFarthestJumpSpot(true, spot)))
        return false;
    // No farther than needed: to the near edge of that piece of ground.
    NavigationHit edge = Navigation::Raycast(spot.position, _mover.position(), _mover.NavigationLayers());
    // The ray ran from the spot back towards the walker; without a hit the spot stays as found.
    if (edge)
        spot.position = edge.position;
    return true;
}

// Refuses a target that is too high or low, then one whose straight flight is blocked. Unless
// ignorePath is set, it also refuses one that is easy to walk to: a complete path of 8 means no
// jump, one of 12 or an incomplete one allows it.
bool WalkerJumps::CanJumpTo(Vector3 target, bool ignorePath) const
{
    constexpr float bodyRadius = 0.2f, runUp = 0.25f, worthJumping = 10;
    Vector3 way = target - _mover.position(), direction = Math::Normalize(way);
    if (std::abs(way.y) > JumpSettings::maxVerticalJumpDistance())
        return false;
    // Starts 0.25 behind the walker, so that a wall right in front of it lies ahead of the sphere.
    // The length grows by the same 0.25, so the cast still ends above the target.
    Ray flight{_mover.position() + _jumpRaycheckOrigin - direction * runUp, direction};
    if (Physics::SphereCast(flight, bodyRadius, glm::length(way) + runUp, _jumpCollisionLayers))
        return false;
    if (ignorePath)
        return true;
    NavigationPath path;
    Navigation::FindPath(_mover.position(), target, _mover.NavigationLayers(), path);
    return path.status != PathStatus::Complete || path.length() > worthJumping;
}

IJumpSnapPoint* WalkerJumps::GetJumpSnapPoint()
{
    constexpr float sameOrigin = 0.5f, nearest = 0.3f, widest = 45;
    Vector3 origin = _mover.position() + _jumpRaycheckOrigin;
    // The last answer, none included, is reused while the origin is less than 0.5 from where it
    // was found, except in every third frame. Without that exception a walker who only turns would
    // keep the old point.
    if (Time::frame() % 3 != 0 && glm::distance(origin, _lastSnapOriginCache) < sameOrigin)
        return _lastSnapPointCache;

    // Shared by all walkers, so its contents count only until the next search.
    static std::array<Collider*, 256> around;
    int count = Physics::OverlapSphere(around, origin, JumpSettings::maxHorisontalJumpDistance(), {},
                                       Triggers::Included);
    // A walker at rest has no movement to go by, so the way it faces is used.
    Vector3 direction = _mover.movement() == Math::zero ? _mover.forward() : _mover.movement();
    IJumpSnapPoint* best = nullptr;
    float bestDistance = Physics::endless;
    for (int i = 0; i < count; ++i) {
        auto* point = around[i]->Get<IJumpSnapPoint>();
        // A point with several colliders can turn up more than once; the present best needs no
        // second test.
        if (!point || point == best)
            continue;
        Vector3 target = point->targetPosition(), way = target - _mover.position();
        float distance = Math::FlatDistance(target, _mover.position());
        // CanJumpTo comes last because it casts and may search a path. The angle ignores height: a
        // point 2 ahead and 1 aside is at about 27 degrees and passes, one 1 ahead and 2 aside is
        // at about 63 and doesn't.
        if (distance >= nearest && distance < bestDistance &&
            Math::Angle({direction.x, 0, direction.z}, {way.x, 0, way.z}) <= widest &&
            CanJumpTo(target, false)) {
            best = point;
            bestDistance = distance;
        }
    }
    _lastSnapPointCache = best;
    _lastSnapOriginCache = origin;
    return best;
}

/// Looks down on a line ahead, as far as one can jump.
bool WalkerJumps::TryGetJumpSpotAhead(Reach reach, bool ignorePath, JumpSpot& spot) const
{
    float height = JumpSettings::maxVerticalJumpDistance();
    Vector3 direction = Math::Normalize(_mover.movement()),
            above = _mover.position() + Math::up * (height + 0.1f);
    static std::array<Hit, 256> hits;
    // With a height limit of 2, the capsule's axis starts 2.1 above the walker and falls 4, to 1.9
    // below. Its radius of 0.1 makes the underside sweep from 2 above to 2 below, the range that
    // CanJumpTo admits.
    int count = Physics::CapsuleCastAll(hits, above + direction * _minJumpDistance,
                                        above + direction * JumpSettings::maxHorisontalJumpDistance(), 0.1f,
                                        -Math::up, 2 * height, _jumpRayLayers);
    float best = reach == Reach::Nearest ? Physics::endless : 0;
    for (int i = 0; i < count; ++i) {
        // A moving platform thus comes up as ground only in the nearest search, when the walker
        // pushes against an edge.
        if (reach == Reach::Farthest && IsOnTheMove(*hits[i].collider))
            continue;
        // On a flat surface the line touches anywhere, also beyond where one can stand.
        Vector3 point = hits[i].point;
        NavigationPoint ground = _mover.Sample(point, 0.5f);
        // Steps back towards the walker until there is ground to stand on. With a minimum of 0.5
        // and a level direction, a hit at 1.6 is tried at 1.6, 1.3, 1.0, 0.7 and 0.4, then given
        // up.
        while (!ground && Math::FlatDistance(point, _mover.position()) > _minJumpDistance) {
            point -= direction * 0.3f;
            ground = _mover.Sample(point, 0.5f);
        }
        float distance = Math::FlatDistance(ground.position, _mover.position());
        bool isBetter = reach == Reach::Nearest ? distance < best : distance > best;
        if (ground && isBetter && CanJumpTo(ground.position, ignorePath)) {
            spot = {ground.position, hits[i].collider};
            best = distance;
        }
    }
    // The collider alone tells whether something was found, so callers must pass a spot whose
    // collider is null.
    return spot.collider;
}

bool WalkerJumps::TryGetFarthestJumpSpot(bool ignorePath, JumpSpot& spot) const
{
    float height = JumpSettings::maxVerticalJumpDistance();
    Vector3 end =
        _mover.position() + Math::Normalize(_mover.movement()) * JumpSettings::maxHorisontalJumpDistance();
    // Tries the very end of the reach first; the whole line is searched only if the ground there
    // is missing, moving or unfit.
    std::optional<Hit> hit =
        Physics::SphereCast({end + Math::up * height, -Math::up}, 0.2f, 2 * height, _jumpRayLayers);
    if (hit && !IsOnTheMove(*hit->collider)) {
        NavigationPoint ground = _mover.Sample(hit->point, 0.5f);
        if (ground && CanJumpTo(ground.position, ignorePath)) {
            spot = {ground.position, hit->collider};
            return true;
        }
    }
    return TryGetJumpSpotAhead(Reach::Farthest, ignorePath, spot);
}

// ---- By itself, when it walks against an edge ----

bool WalkerJumps::CanAutoJump() const
{
    // _canJump bars only the automatic jump here; DoJump and TryGetJumpTarget don't ask it.
    return _canJump && (_tryJumpWhenBlockedMovement ||
                        (_tryJumpWhenBlockedMovementFromPlatforms &&
                         Navigation::Nearest(_mover.position(), 0.05f, _navMeshJumpFromLayers)));
}

bool WalkerJumps::InitiateJumpFromMovement(float blockedTime)
{
    JumpSpot spot;
    if (!CanAutoJump() || !AllowJump())
        return false;
    if (!TryGetJumpSpotAhead(Reach::Nearest, false, spot) && !FindJumpTarget(false, spot))
        return false;
    // An active modifier on the ground to be reached replaces the usual wait. With a wait of 1, a
    // blockedTime of 0.6 returns true without a jump, and 1 starts it.
    auto* delay = spot.collider ? spot.collider->Get<JumpDelayModifier>() : nullptr;
    if (blockedTime >= (delay && delay->active ? delay->jumpWaitTime() : _jumpWaitTime))
        JumpTo(spot.position);
    return true;
}
