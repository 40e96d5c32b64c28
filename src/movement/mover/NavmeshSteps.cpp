/*
 * Moves a character over the navigation ground for one frame: by a direction, along a path, or
 * round a goal. Each way starts from currentMoveSpeed() times the frame time, finds where the step
 * may end, and hands the difference to Move, which sets the transform and then the agent. FindEdge
 * decides whether an edge is in the way, and the direction and path steps differ in how they
 * answer it: one slides along, the other jumps or stops. The path methods share _lastMovementPath
 * and _prevCornerIndex, which must be reset together.
 */
#include "core/messages/PlayerMessages.h"
#include "core/utils/DrawUtils.h"
#include "engine/math/Flat.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"

#include <glm/gtx/string_cast.hpp>

// One frame's step over the ground.

using Math::Flat;

static Vector3 Shortened(Vector3 way, float longest)
{
    float length = glm::length(way);
    // A way of 5 with a longest of 2 is scaled by 0.4. A zero way is returned as it is, without
    // dividing by its length.
    return length > longest ? way * (longest / length) : way;
}

/// Where a step to this point ends.
static NavigationPoint GroundAt(Vector3 goal, float reach, AreaMask layers)
{
    // Ground right below is preferred because the nearest point may lie to the side and would bend
    // the step.
    NavigationPoint below = Navigation::Below(goal, layers);
    return below ? below : Navigation::Nearest(goal, reach, layers);
}

/// Walks straight from one point to another. Near corners the edge is chosen that the character can slide
/// along; in a pocket that leaves nowhere to go it faces the walker.
static bool FindEdge(Vector3 start, Vector3 end, AreaMask layers, float sideOffset, NavigationHit& hit)
{
    hit = Navigation::Raycast(start, end, layers);
    if (!hit)
        return false;
    Vector3 direction = Math::Normalize(Flat(end - start));
    auto lookAside = [&](Vector3 from, Vector3 to, NavigationHit& side) {
        side = Navigation::Raycast(from, to, layers);
        return bool(side);
    };
    // Positive when the way along the edge leads to one side, negative when to the other.
    auto lean = [&](const NavigationHit& side) {
        return Math::SignedAngle(side.normal, -direction, Math::up);
    };

    // Only an edge that faces the walker needs the feelers. They look straight to both sides
    // first; unless both sides are walled, they also look ahead from points set off to the side.
    if (glm::dot(direction, hit.normal) <= 0) {
        Vector3 left = Math::Normalize(glm::cross(end - start, Math::up)) * sideOffset;
        NavigationHit a, b;
        bool isLeft = lookAside(start, start + left, a) && glm::dot(left, a.normal) < 0;
        bool isRight = lookAside(start, start - left, b) && glm::dot(-left, b.normal) < 0;
        bool isBoth = isLeft && isRight;
        if (!isBoth) {
            isLeft = isLeft || lookAside(start + left, end, a);
            isRight = isRight || lookAside(start - left, end, b);
        }
        if (lean(a) > 0 && lean(b) < 0) {
            // The two edges lead towards each other, so sliding along either gets nowhere. Facing
            // the walker, the normal makes the slide take away all that leads forward.
            hit.normal = -direction;
            return true;
        }
        // When the chosen feeler met nothing, the edge from the straight ray stays.
        if (const NavigationHit& chosen = (lean(a) > 0) == isBoth ? a : b)
            hit = chosen;
        if (isLeft && isRight)
            return true;
    }
    // An edge on the way doesn't count when the end itself is on the ground, within a millimetre.
    // Then hit is still set although the result is false, so callers must test the result first.
    return !Navigation::Nearest(end, 0.001f, layers);
}

/// Where the points of two edges meet, neither may tell the way along them. Then the character feels for one.
static Vector3 FeelAlong(Vector3 start, Vector3 step, AreaMask layers)
{
    Vector3 best = start;
    float farthest = 0;
    for (float angle = 15; angle < 90; angle += 15)
        for (float side : {-angle, angle}) {
            // The cosine shortens the try as sliding would: at 60 degrees a step of 1 becomes 0.5
            // and gains 0.25 forward.
            Vector3 way = Math::AngleAxis(side, Math::up) * step * std::cos(glm::radians(angle));
            Vector3 end = Navigation::Raycast(start, start + way, layers).position;
            float progress = glm::dot(end - start, step);
            // Only real progress wins, so start itself comes back when every direction fails.
            if (progress > farthest) {
                farthest = progress;
                best = end;
            }
        }
    return best;
}

/// Straight against something narrow: aside, to where the way goes on, rather to the side that it looks to.
/// Nowhere when it is wide.
static Vector3 StepAside(Vector3 start, Vector3 step, Vector3 facing, AreaMask layers)
{
    constexpr float widest = 1.2f, beyond = 0.8f, fromEdge = 0.05f;
    Vector3 direction = Math::Normalize(Flat(step)), right = glm::cross(Math::up, direction);
    // Starts a little behind the edge, so that the rays don't begin on it.
    Vector3 from = start - direction * fromEdge;
    float turned = glm::dot(right, facing);
    auto isOpen = [&](Vector3 aside) {
        // Open means that the way aside is free and, from there, so is the way ahead.
        return !Navigation::Raycast(from, from + aside, layers) &&
               !Navigation::Raycast(from + aside, from + aside + direction * beyond, layers);
    };
    for (Vector3 side : {turned < 0 ? -right : right, turned < 0 ? right : -right})
        for (float width = 0.3f; width <= widest; width += 0.3f)
            if (isOpen(side * width))
                return start + side * glm::length(step) * 0.8f;
    return start;
}

void CharacterMoverNavmesh::DrawDebugLine(DebugFlags flag, Vector3 start, Vector3 end, Color color) const
{
    if (DebugFlagsExtention::Contains(_debug, flag))
        DrawUtils::DrawLine(start, end, color, 0, false);
}

/// The step, bent to the ground ahead.
Vector3 CharacterMoverNavmesh::GetTargetMovePosition(Vector3 delta) const
{
    // Without ground ahead the normal stays upright and the step level.
    Vector3 here = position(), ground = here, normal = Math::up;
    Vector3 ahead = here + Math::Normalize(delta) * 0.25f + Math::up * 0.5f;
    if (std::optional<Hit> below =
            Physics::RayCast({here + Math::up * 0.1f, -Math::up}, 0.3f, _jumps.groundLayers()))
        ground = below->point;
    // The normal is built from the line to the ground ahead and the sideways axis, so only the
    // slope along the way counts, not a tilt across it. On a rise of 45 degrees a step of 1
    // shrinks to about 0.71.
    if (std::optional<Hit> next = Physics::SphereCast({ahead, -Math::up}, 0.05f, 1, _jumps.groundLayers()))
        normal = Math::Normalize(glm::cross(next->point - ground, glm::cross(Math::up, delta)));
    Vector3 target = here + Math::ProjectOnPlane(delta, normal);
    DrawDebugLine(DebugFlags::Draw, here, target, {1, 1, 1});
    return target;
}

void CharacterMoverNavmesh::Move(Vector3 movement)
{
    constexpr float longest = 100; // beyond that something is broken
    // Negated so that a length that is not a number is refused too.
    if (!(glm::length(movement) <= longest))
        return;
    if (DebugFlagsExtention::Contains(_debug, DebugFlags::LogMovement))
        Log::Info(object().path() + " moves by " + glm::to_string(movement));
    transform().SetPosition(position() + movement);
    // The agent has to follow, or its position and the transform's would drift apart.
    if (agent())
        agent()->SetNextPosition(position());
}

/// True when the way is blocked.
bool CharacterMoverNavmesh::MoveWithNavmeshRaycast(Vector3 movement, float& speed, Vector3& forward,
                                                   bool useJumpTarget)
{
    constexpr float sideOffset = 0.01f, steepest = 60;
    speed = 0;
    forward = movement;
    AreaMask layers = NavigationLayers();
    float longest = currentMoveSpeed() * Time::delta();
    Vector3 step = movement * longest;
    float length = glm::length(step), reach = std::max(_minimumInitialMovementNavmeshDistance, length);

    NavigationPoint ground = Navigation::Nearest(position(), reach, layers);
    // Off the ground there is nothing to slide along; this isn't reported as blocked.
    if (!ground) {
        ReturnToGround();
        return false;
    }
    Vector3 start = ground.position;
    Vector3 goal = GetTargetMovePosition(step);
    forward = Math::Normalize(step);
    DrawDebugLine(DebugFlags::Movement, position(), position() + movement, {1, 0.9f, 0.2f});

    NavigationHit hit;
    if (FindEdge(start, goal, layers, sideOffset, hit)) {
        Vector3 jumpTarget;
        // Both the edge and the jump target must lie within 60 degrees of the movement. The
        // character isn't moved here then: speed stays 0 and the way counts as blocked.
        if (useJumpTarget && Math::Angle(-movement, hit.normal) <= steepest && TryGetJumpTarget(jumpTarget) &&
            Math::Angle(movement, Flat(jumpTarget - position())) <= steepest)
            return true;
        DrawDebugLine(DebugFlags::DrawMovement, hit.position, hit.position + hit.normal, {1, 0.2f, 0.2f});
        // Takes off what leads through the edge and keeps what leads along it: with an edge across
        // z = 1, a goal at (0.5, 0, 1.2) becomes (0.5, 0, 1).
        goal -= Math::Project(goal - hit.position, Flat(hit.normal));
        if (NavigationPoint near = Navigation::Nearest(goal, 0.02f, layers))
            goal = near.position;
        goal = position() + Shortened(goal - position(), longest);
        // The slide may meet a second edge, as in a corner, and ends there.
        if (FindEdge(start, goal, layers, sideOffset, hit))
            goal = hit.position;
        // Less than a tenth of the step is as good as stuck, so other directions are tried, and
        // after them a step aside.
        if (glm::length(Flat(goal - start)) < length / 10)
            goal = FeelAlong(start, step, layers);
        if (goal == start)
            goal = StepAside(start, step, this->forward(), layers);
    } else if (!hit) {
        goal = hit.position;
    }

    NavigationPoint target = GroundAt(goal, reach, layers);
    if (!target)
        return true;
    float way = glm::distance(start, target.position);
    if (Navigation::Raycast(start, target.position, layers)) {
        static NavigationPath path;
        Navigation::FindPath(start, target.position, layers, path);
        // With 0.1 straight and a path of 0.25, the target is refused. A short bend round a corner
        // passes.
        if (path.length() > 2 * way) // it lies on another piece of ground
            return true;
    }

    DrawDebugLine(DebugFlags::DrawMovement, position(), target.position, {0.3f, 1, 0.3f});
    forward = target.position - position();
    speed = glm::length(forward) / Time::delta();
    Move(forward);
    SetForward(forward);
    // Blocked also means slowed: of a step of 0.1 only 0.04 was made, so the result is true
    // although the character moved.
    return way < length / 2;
}

// ---- Along a path ----

void CharacterMoverNavmesh::ForgetPath()
{
    _lastMovementPath.Clear();
    _prevCornerIndex = 0;
}

bool CharacterMoverNavmesh::HasValidPath(const NavigationPath& path, bool testEndToTarget) const
{
    if (!_target || path.status == PathStatus::Invalid || path.corners.empty())
        return false;
    if (testEndToTarget &&
        (path.status == PathStatus::Partial || glm::distance(path.corners.back(), *_target) > 0.5f))
        return false;
    // A single corner is a path only while the character isn't standing on it.
    return path.corners.size() > 1 || !Math::Same(path.corners[0], position());
}

/// Decides which path to follow: one to the target before one that only leads towards it. False when there is
/// none.
bool CharacterMoverNavmesh::ChoosePath()
{
    const NavigationPath& planned = agent()->path();
    if (HasValidPath(_lastMovementPath, true))
        return true;
    // A partial path with the same end as the kept one isn't taken again; that would reset the
    // corner index each time and send the walker back.
    bool isKnown = !_lastMovementPath.corners.empty() && !planned.corners.empty() &&
                   planned.corners.back() == _lastMovementPath.corners.back();
    if (HasValidPath(planned, true) || (!isKnown && HasValidPath(planned, false))) {
        _lastMovementPath = planned;
        _prevCornerIndex = 0;
        return true;
    }
    if (HasValidPath(_lastMovementPath, false))
        return true;
    ForgetPath();
    // Without any path the character is at least put back on ground near it.
    if (NavigationPoint ground = Sample(position(), 1))
        Move(ground.position - position());
    return false;
}

void CharacterMoverNavmesh::DoNavmeshPath(float& speed, Vector3& forward)
{
    speed = 0;
    forward = this->forward();
    if (!agent())
        return;
    float left = glm::distance(agent()->destination(), position());
    if (left <= 0.01f)
        return;
    float stop = stopDistance();
    if (hasTargetOverrider() && stop > 0) {
        // On a moving platform it goes up close instead of keeping its distance.
        if (Messenger::Ask<QPlayerOnMovingObject>().currentPlatform)
            stop = 0.1f;
    }
    if (left <= stop || !ChoosePath())
        return;

    auto standsAt = [&](Vector3 point) {
        Vector3 way = point - position();
        // Height is judged loosely, since corners may lie above or below the character's own
        // position.
        return glm::length(way) <= 0.5f && glm::length(Flat(way)) <= 0.01f;
    };
    const std::vector<Vector3>& corners = _lastMovementPath.corners;
    for (size_t i = 1; i < corners.size(); ++i)
        DrawDebugLine(DebugFlags::NavMesh, corners[i - 1], corners[i], {0.3f, 0.6f, 1});
    Vector3 point = agent()->nextPosition();
    // Skips points that are reached or off the ground. The index is kept between frames, so
    // corners already passed aren't visited again.
    for (int i = _prevCornerIndex; i < int(corners.size()) && (standsAt(point) || !Sample(point, 0.01f));
         ++i) {
        point = corners[i];
        _prevCornerIndex = i;
    }

    AreaMask layers = NavigationLayers();
    float longest = currentMoveSpeed() * Time::delta();
    Vector3 toPoint = point - position();
    Vector3 goal = GetTargetMovePosition(Shortened(Flat(toPoint), longest));
    NavigationHit hit;
    if (FindEdge(position(), goal, layers, 0.1f, hit)) {
        float distance = glm::length(toPoint);
        // With the point 2 away and a frame's step of 0.1, the jump waits until the edge is within
        // 0.1. Points nearer than 0.2 aren't worth a jump.
        if (_jumps.canJump() && distance > 0.2f && hit.distance <= std::min(distance * 0.9f, longest)) {
            DrawDebugLine(DebugFlags::pathJump, position(), point, {1, 0.3f, 1});
            JumpTo(point);
            // After landing the path goes on from the corner behind the one jumped to.
            ++_prevCornerIndex;
            return;
        }
        goal = hit.position;
    } else if (!hit) {
        goal = hit.position;
    }
    NavigationPoint ground = GroundAt(goal, 0.1f, layers);
    // Where no ground is found near the goal, it heads straight for the point, still no farther
    // than one step.
    Vector3 step = Shortened(ground ? ground.position - position() : toPoint, longest);
    Move(step);
    speed = glm::length(step) / Time::delta();
    forward = Math::Normalize(Flat(step));
    SetForward(forward);
}

// ---- Round a goal ----

/// Until it is there it follows its path. Who keeps a distance stands where he has come to it.
bool CharacterMoverNavmesh::IsCirclingNow(const ICirclingTargetOverrider& overrider) const
{
    return overrider.followDistance() == 0 &&
           overrider.IsWithinTriggerDistance(overrider.position(), position());
}

void CharacterMoverNavmesh::Circle(ICirclingTargetOverrider& overrider, float& speed, Vector3& forward)
{
    float longest = currentMoveSpeed() * Time::delta();
    CirclingStep next = overrider.GetNextPositionAndRotation(position(), this->forward(), longest);
    // Ends at an edge, so circling never leads off the ground.
    Vector3 goal = Navigation::Raycast(position(), next.position, NavigationLayers()).position;
    NavigationPoint ground = Sample(goal, 0.5f);
    // Without ground within reach it stays in place but still turns.
    Vector3 step = Shortened(ground ? ground.position - position() : Math::zero, longest);
    Move(step);
    // While time stands still longest is 0, which also avoids dividing by a zero frame time.
    speed = longest > 0 ? glm::length(step) / Time::delta() : 0;
    forward = next.forward;
    SetForward(forward);
}
