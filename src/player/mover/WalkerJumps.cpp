/*
 * Finds landing places for the walker and starts jumps, on request through DoJump or by itself
 * through HandleBlockedMovement. FindJumpTarget prefers a snap point and otherwise probes the
 * ground along _movement; CanJumpTo has the last word on each candidate. Places found by probing
 * must lie on navigation ground. The searches only report a target, and JumpTo hands it to the
 * jumper.
 */
#include "ai/navigation/MovingPlatform.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "player/mover/CharacterMoverNavmesh.h"
#include "player/mover/JumpSettings.h"
#include "player/mover/JumpSpots.h"

#include <array>

// Where a walker can jump to, and when it does.

static float HorizontalDistance(Vector3 a, Vector3 b)
{
    return glm::distance(Vector2(a.x, a.z), Vector2(b.x, b.z));
}

static bool IsOnTheMove(const Collider& ground)
{
    MovingPlatform* platform = MovingPlatform::FetchComponent(&ground.object());
    return platform && platform->isMoving();
}

bool CharacterMoverNavmesh::AllowJump() const
{
    // On a platform either permission is enough; elsewhere only Jump counts.
    return IsAllowing(PlayerInteraction::Jump) ||
           (_currentPlatform && IsAllowing(PlayerInteraction::JumpFromPlatform));
}

void CharacterMoverNavmesh::DoJump(Vector3 jumpVector)
{
    const MovingPlatform* platform = _currentPlatform;
    bool isHeld = platform && (platform->blockPlayerJump() ||
                               (platform->blockPlayerJumpingWhenMoving() && platform->isMoving()));
    if (hasMovementBlocker() || isHeld || !AllowJump())
        return;
    // With no direction given or no target found, the target stays his own position and he jumps
    // on the spot. Only the length of jumpVector matters here: the search itself follows
    // _movement.
    Vector3 target = position();
    if (glm::length(jumpVector) >= 0.001f)
        FindJumpTarget(true, target);
    JumpTo(target);
}

void CharacterMoverNavmesh::JumpTo(Vector3 position)
{
    _jumper.Start(_anim, *this, position);
}

bool CharacterMoverNavmesh::TryGetJumpTarget(Vector3& target)
{
    return !hasMovementBlocker() && AllowJump() && FindJumpTarget(false, target);
}

bool CharacterMoverNavmesh::FindJumpTarget(bool mayIgnorePath, Vector3& target)
{
    if (IJumpSnapPoint* point = GetJumpSnapPoint()) {
        target = point->targetPosition();
        return true;
    }
    JumpSpot spot;
    // The strict search goes first. Only if it fails, and the caller permits it, are places
    // accepted that he could as well walk to.
    if (!TryGetFarthestJumpSpot(false, spot) && !(mayIgnorePath && TryGetFarthestJumpSpot(true, spot)))
        return false;
    // No farther than needed: to the near edge of that piece of ground.
    NavigationHit edge = Navigation::Raycast(spot.position, position(), NavigationLayers());
    target = edge ? edge.position : spot.position;
    return true;
}

bool CharacterMoverNavmesh::CanJumpTo(Vector3 target, bool ignorePath) const
{
    constexpr float bodyRadius = 0.2f, runUp = 0.25f, worthJumping = 10;
    Vector3 way = target - position(), direction = Math::Normalize(way);
    if (std::abs(way.y) > JumpSettings::maxVerticalJumpDistance())
        return false;
    // The cast starts 0.25 behind the walker and is longer by the same amount, so it still ends
    // above the target.
    Ray flight{position() + _jumpRaycheckOrigin - direction * runUp, direction};
    if (Physics::SphereCast(flight, bodyRadius, glm::length(way) + runUp, _jumpCollisionLayers))
        return false;
    if (ignorePath)
        return true;
    NavigationPath path;
    Navigation::FindPath(position(), target, NavigationLayers(), path);
    // A jump must save a walk. A complete path of 6 makes this false, while one of 14, or no
    // complete path, makes it true.
    return path.status != PathStatus::Complete || path.length() > worthJumping;
}

IJumpSnapPoint* CharacterMoverNavmesh::GetJumpSnapPoint()
{
    constexpr float sameOrigin = 0.5f, nearest = 0.3f, widest = 45;
    Vector3 origin = position() + _jumpRaycheckOrigin;
    // The search runs anew on every third frame, or once he has moved 0.5 or more. In between the
    // last answer is reused, even if it was that there is none.
    if (Time::frame() % 3 != 0 && glm::distance(origin, _lastSnapOriginCache) < sameOrigin)
        return _lastSnapPointCache;

    static std::array<Collider*, 256> around;
    int count = Physics::OverlapSphere(around, origin, JumpSettings::maxHorisontalJumpDistance(), {},
                                       Triggers::Included);
    // Standing still, he has no movement to go by, so the way he faces counts.
    Vector3 direction = _movement == Math::zero ? forward() : _movement;
    IJumpSnapPoint* best = nullptr;
    float bestDistance = Physics::endless;
    for (int i = 0; i < count; ++i) {
        auto* point = around[i]->Get<IJumpSnapPoint>();
        // Several colliders can lead to the same point; the best one so far need not be tested
        // again.
        if (!point || point == best)
            continue;
        Vector3 target = point->targetPosition(), way = target - position();
        float distance = HorizontalDistance(target, position());
        // The cheap tests stand first, so that the cast and path search in CanJumpTo run only for
        // points that would win.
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
bool CharacterMoverNavmesh::TryGetJumpSpotAhead(Reach reach, bool ignorePath, JumpSpot& spot) const
{
    float height = JumpSettings::maxVerticalJumpDistance();
    Vector3 direction = Math::Normalize(_movement), above = position() + Math::up * (height + 0.1f);
    static std::array<Hit, 256> hits;
    // The capsule lies along the line from the shortest to the longest jump and sweeps down. With
    // a height of 2 its axis goes from 2.1 above him to 1.9 below, and its underside, 0.1 lower,
    // covers exactly 2 up to 2 down.
    int count = Physics::CapsuleCastAll(hits, above + direction * _minJumpDistance,
                                        above + direction * JumpSettings::maxHorisontalJumpDistance(), 0.1f,
                                        -Math::up, 2 * height, _jumpRayLayers);
    float best = reach == Reach::Nearest ? Physics::endless : 0;
    for (int i = 0; i < count; ++i) {
        // Ground that is moving is refused as a farthest spot, but a nearest one may be on it.
        if (reach == Reach::Farthest && IsOnTheMove(*hits[i].collider))
            continue;
        NavigationPoint ground = Sample(hits[i].point, 0.5f);
        float distance = HorizontalDistance(ground.position, position());
        bool isBetter = reach == Reach::Nearest ? distance < best : distance > best;
        if (ground && isBetter && CanJumpTo(ground.position, ignorePath)) {
            spot = {ground.position, hits[i].collider};
            best = distance;
        }
    }
    // The collider doubles as the sign of success, so the caller must pass in an empty spot.
    return spot.collider;
}

bool CharacterMoverNavmesh::TryGetFarthestJumpSpot(bool ignorePath, JumpSpot& spot) const
{
    float height = JumpSettings::maxVerticalJumpDistance();
    Vector3 end = position() + Math::Normalize(_movement) * JumpSettings::maxHorisontalJumpDistance();
    // One probe at full jumping distance comes first. If it lands well, nothing farther is
    // possible and the sweep along the line is spared.
    std::optional<Hit> hit =
        Physics::SphereCast({end + Math::up * height, -Math::up}, 0.2f, 2 * height, _jumpRayLayers);
    if (hit && !IsOnTheMove(*hit->collider)) {
        NavigationPoint ground = Sample(hit->point, 0.5f);
        if (ground && CanJumpTo(ground.position, ignorePath)) {
            spot = {ground.position, hit->collider};
            return true;
        }
    }
    return TryGetJumpSpotAhead(Reach::Farthest, ignorePath, spot);
}

// ---- By itself, when it walks against an edge ----

bool CharacterMoverNavmesh::CanAutoJump() const
{
    // The first switch allows it everywhere, the second only when ground of the jump-from layers
    // lies within 0.05 of him.
    return _tryJumpWhenBlockedMovement || (_tryJumpWhenBlockedMovementFromPlatforms &&
                                           Navigation::Nearest(position(), 0.05f, _navMeshJumpFromLayers));
}

void CharacterMoverNavmesh::HandleBlockedMovement(float blockedTime)
{
    if (hasMovementBlocker() ||
        (_canJump && CanAutoJump() && AllowJump() && InitiateJumpFromMovement(blockedTime)))
        return;
    // Reached only when no jump was started or is being waited for. The interactor listens to this
    // to climb.
    onNoAvailableMovement(_movement, blockedTime);
}

bool CharacterMoverNavmesh::InitiateJumpFromMovement(float blockedTime)
{
    JumpSpot spot;
    // The fallback fills in the position only. The collider stays null, and so the general waiting
    // time applies below.
    if (!TryGetJumpSpotAhead(Reach::Nearest, false, spot) && !TryGetJumpTarget(spot.position))
        return false;
    auto* delay = spot.collider ? spot.collider->Get<JumpDelayModifier>() : nullptr;
    // An active modifier on the landing ground replaces the walker's own time. If it asks for 1
    // second and he was blocked for 0.6, he does not jump yet.
    if (blockedTime >= (delay && delay->active ? delay->jumpWaitTime() : _jumpWaitTime))
        JumpTo(spot.position);
    // True even while still waiting, so that the caller does not report blocked movement and set
    // off a climb before the jump.
    return true;
}
