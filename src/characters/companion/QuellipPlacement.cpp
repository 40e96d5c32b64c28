/*
 * Finds places for the companion and sets him down there. Most candidates pass two steps: a ray
 * downwards finds the floor, then the mover's Sample finds walkable ground near it, and only then
 * does TeleportTo move him. A failed attempt leaves him where he was, so MoveToPlayer can try one
 * after another, from the edge of the picture to a ring around the hero. MoveCloseToScreen takes
 * its place from the hero's footsteps instead, and GetRunawayEndPos only answers a place without
 * moving him.
 */
#include "characters/companion/Quellip.h"
#include "core/utils/Nearest.h"
#include "engine/math/Flat.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/vision/FieldOfView.h"
#include "player/aids/FootStepTracker.h"

#include <array>

// Where the companion appears when he is needed: where the player doesn't see him come out of nothing.

static constexpr float above = 100; // from where ground is looked for

// Keeps him off roofs and other floors: a difference of 1.9 passes, 2 doesn't.
static bool IsLevelWith(Vector3 a, Vector3 b)
{
    return std::abs(a.y - b.y) < 2;
}

// `height` is a height in the world, not a distance above `place`, whose own y is ignored. The ray
// meets the topmost ground first, which may be a roof, so callers that need the hero's floor check
// IsLevelWith afterwards.
static std::optional<Vector3> GroundBelow(Vector3 place, float height, LayerMask ground)
{
    std::optional<Hit> hit =
        Physics::RayCast({{place.x, height, place.z}, -Math::up}, Physics::endless, ground);
    return hit ? std::optional(hit->point) : std::nullopt;
}

/// How far a way leads to a side of the picture; none when it leads elsewhere.
static std::optional<float> WayTo(Frustum::Side side, const Frustum& frustum, Ray way)
{
    // Solves n·(origin + d·direction) + w = 0 for d. For a side at x = -5 with n = (1, 0, 0) and w
    // = 5, a way from x = 0 to the left gives -(0 + 5) / -1 = 5; to the right it gives -5, which
    // is behind the origin and doesn't count.
    Vector4 plane = frustum.plane(side);
    float approach = glm::dot(Vector3(plane), way.direction);
    // A way parallel to the side never meets it, and the division below would blow up.
    if (std::abs(approach) < 1e-6f)
        return {};
    float distance = -(glm::dot(Vector3(plane), way.origin) + plane.w) / approach;
    return distance > 0 ? std::optional(distance) : std::nullopt;
}

void Quellip::TeleportTo(Vector3 position)
{
    _mover->SetPosition(position, _mover->rotation(), true);
}

// ---- To the hero ----

Vector3 Quellip::MoveToPlayer(Vector3 playerPosition, SceneObject* source)
{
    float angle = GetPlayerAngle(playerPosition);
    // The order matters, as the first that succeeds ends the chain. If he is on screen already, he
    // isn't teleported at all and just walks.
    if (isOnScreen() || TryTeleportToEdgeOfScreen(playerPosition) ||
        (source && TryTeleportToPosition(source->transform().position(), 0.5f)) ||
        TryTeleportToEnvironment(playerPosition) || TryTeleportToEdgeOfCardinalScreen(playerPosition)) {
        // The offset follows the world's axes, not the hero's facing. For a hero at (10, 0, 4) he
        // goes to (11.5, 0, 4.5) once unlocked, and to (12.5, 0, 4.5) before.
        Vector3 beside = playerPosition + Vector3(isUnlocked() ? 1.5f : 2.5f, 0, 0.5f);
        _mover->SetTarget(beside);
        return beside;
    }

    auto around = [&](float heading) {
        return playerPosition + Math::Euler({0, heading, 0}) * Math::forward * 3.0f;
    };
    // Nothing out of sight was found, so he is put on a circle of 3 around the hero. Twelve steps
    // of 30 degrees cover it once: from 90 they run to 420, which is 60 again. The small radius of
    // 0.2 rejects headings without ground right there.
    for (int k = 0; k < 12; ++k)
        if (NavigationPoint ground = _mover->Sample(around(angle + 30 * float(k)), 0.2f);
            ground && IsLevelWith(ground.position, playerPosition)) {
            TeleportTo(ground.position);
            return ground.position;
        }
    // The last resort gives up the check of the level and searches wider, then around the hero,
    // and at worst takes the hero's own position, so that there is always an answer.
    NavigationPoint ground = _mover->Sample(around(angle), 1.5f);
    if (!ground)
        ground = _mover->Sample(playerPosition, 1.5f);
    Vector3 place = ground ? ground.position : playerPosition;
    TeleportTo(place);
    return place;
}

// The angle from where he faces to the direction that leads from the hero to him, brought into 0
// to 360: -90 becomes 270.
float Quellip::GetPlayerAngle(Vector3 playerPosition) const
{
    Vector3 way = transform().position() - playerPosition;
    return Math::Repeat(Math::SignedAngle(_mover->forward(), Math::Flat(way), Math::up), 360);
}

/// On the side that he comes from.
bool Quellip::TryTeleportToEdgeOfScreen(Vector3 playerPosition)
{
    Vector3 way = transform().position() - playerPosition;
    Ray out{playerPosition, Math::Normalize(Math::Flat(way))};
    // The direction is zero when he is exactly above, below or at the hero; then no side can be
    // told.
    if (!Camera::main() || out.direction == Math::zero)
        return false;
    Frustum frustum = Camera::main()->frustum();
    std::optional<float> nearest;
    // The nearest crossing is where the way leaves the picture: with the left side at 6 and the
    // top at 14, the point at 6 is taken, and the one at 14 would lie far outside.
    for (auto side : {Frustum::Left, Frustum::Right, Frustum::Bottom, Frustum::Top})
        if (std::optional<float> distance = WayTo(side, frustum, out);
            distance && (!nearest || *distance < *nearest))
            nearest = distance;
    if (!nearest)
        return false;
    std::optional<Vector3> floor = GroundBelow(out.At(*nearest), above, _maskGround);
    NavigationPoint ground = floor ? _mover->Sample(*floor, 0.5f) : NavigationPoint();
    if (!ground || !IsLevelWith(ground.position, playerPosition))
        return false;
    TeleportTo(ground.position);
    return true;
}

/// Straight to the left, the right, the near or the far side, whichever is nearest to the hero.
bool Quellip::TryTeleportToEdgeOfCardinalScreen(Vector3 playerPosition)
{
    if (!Camera::main())
        return false;
    Frustum frustum = Camera::main()->frustum();
    // These are axes of the world, not of the camera. If one leads away from its side, WayTo
    // answers none and the pair drops out.
    const std::pair<Frustum::Side, Vector3> ways[] = {{Frustum::Left, -Math::right},
                                                      {Frustum::Right, Math::right},
                                                      {Frustum::Bottom, -Math::forward},
                                                      {Frustum::Top, Math::forward}};
    std::optional<Vector3> best;
    float least = Physics::endless;
    for (const auto& [side, direction] : ways) {
        Ray out{playerPosition, direction};
        std::optional<float> distance = WayTo(side, frustum, out);
        // Starts only 10 above the hero, so anything higher than that can't catch the ray.
        std::optional<Vector3> floor =
            distance ? GroundBelow(out.At(*distance), playerPosition.y + 10, _maskGround) : std::nullopt;
        if (!floor || glm::distance(*floor, playerPosition) >= least)
            continue;
        NavigationPoint ground = _mover->Sample(*floor, 0.5f);
        if (!ground || !IsLevelWith(ground.position, playerPosition))
            continue;
        // Updated only after the place has passed all tests; a near side without usable ground
        // mustn't shut out a farther one that has it.
        least = glm::distance(*floor, playerPosition);
        best = ground.position;
    }
    if (best)
        TeleportTo(*best);
    return bool(best);
}

/// Beside something that stands near the hero.
bool Quellip::TryTeleportToEnvironment(Vector3 playerPosition)
{
    const SceneObject* nearest = FindNearby(playerPosition, true);
    return nearest && TryTeleportToPosition(nearest->transform().position(), 0.5f);
}

const SceneObject* Quellip::FindNearby(Vector3 playerPosition, bool onHisLevel) const
{
    std::array<Collider*, 256> found;
    // The sphere lies around the hero, but radius and mask are those of the companion's own view.
    // At most 256 colliders are considered.
    int count = Physics::OverlapSphere(found, playerPosition, _fov->viewRadius(), _fov->targetMask(),
                                       Triggers::Included);
    // Only the first `count` entries were filled; the rest of the array is uninitialised and
    // mustn't be read.
    Collider* nearest =
        Nearest(std::span(found).first(size_t(count)), transform().position(), [&](const Collider& each) {
            return !onHisLevel || IsLevelWith(each.transform().position(), playerPosition);
        });
    return nearest ? &nearest->object() : nullptr;
}

// ---- To a place ----

bool Quellip::TryTeleportToPosition(Vector3 position, float sampleDistance)
{
    // The y of `position` plays no part, as the ray starts at the fixed height.
    std::optional<Vector3> floor = GroundBelow(position, above, _maskGround);
    NavigationPoint ground = floor ? _mover->Sample(*floor, sampleDistance) : NavigationPoint();
    if (ground)
        TeleportTo(ground.position);
    return bool(ground);
}

// Casts no ray, so the height of `position` counts: ground must be within 0.5 of the point itself.
// That also works for a place under a roof.
bool Quellip::TryTeleport(Vector3 position)
{
    NavigationPoint ground = _mover->Sample(position, 0.5f);
    if (ground)
        TeleportTo(ground.position);
    return bool(ground);
}

void Quellip::MoveCloseToScreen()
{
    if (isOnScreen() || _doWaitByDuckMom)
        return;
    Vector3 hidden;
    const FootStepTracker* trail = orvanelFootsteps();
    // The same spot is used only once in a row. Otherwise repeated calls would set him back to it
    // before he could walk into the picture.
    if (trail && trail->TryGetPositionCloseOutsideScreen(hidden) &&
        std::exchange(_cameFrom, hidden) != hidden)
        TeleportTo(hidden);
}

// ---- Away ----

Vector3 Quellip::GetRunawayEndPos(int distance) const
{
    // Left and ahead is tried first, then left, right and ahead, and right, all seen from the way
    // he faces. Normalizing keeps the diagonals as long as the others: a distance of 10 gives
    // about (-7.07, 0, 7.07).
    for (Vector3 side : {Vector3(-1, 0, 1), Vector3(-1, 0, 0), Vector3(1, 0, 1), Vector3(1, 0, 0)}) {
        Vector3 end = transform().ToWorld(Math::Normalize(side) * float(distance));
        if (CanRunToEnd(end))
            return end;
    }
    return transform().position();
}

bool Quellip::CanRunToEnd(Vector3 position) const
{
    // The call demands this, but the value isn't used, so a long detour counts as a way too.
    float length = 0;
    return _mover->HasPathTo(position, length);
}
