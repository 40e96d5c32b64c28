/*
 * Walks a component along a path. `SetDestination` plans at once, and `Move`, called each frame by
 * `Navigation::Step`, turns, picks a pace and either follows the corners or steps out of others'
 * way. `_corner` is the index of the corner ahead; when it passes the last one the agent stands.
 * Enabled agents are listed in `NavigationWorld`, where they find each other to avoid, and its
 * counters tell them when a plan is old.
 */
#include "engine/navigation/NavigationAgent.h"

#include "engine/navigation/Ground.h"
#include "engine/object/Describe.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

#include <DetourObstacleAvoidance.h>

#include <algorithm>

COMPONENT(NavigationAgent)
    .field("areaMask", &NavigationAgent::areaMask)
    .field("speed", &NavigationAgent::speed)
    .field("angularSpeed", &NavigationAgent::angularSpeed)
    .field("acceleration", &NavigationAgent::acceleration)
    .field("radius", &NavigationAgent::radius)
    .field("avoidsOthers", &NavigationAgent::avoidsOthers);

static constexpr float warpReach = 0.5f;
static constexpr float standReach = 0.2f;    // this near to the ground it is on it
static constexpr float changeNotice = 0.25f; // seconds after which it sees that ground or links changed

// Both counters only grow, so their sum changes when either does.
static uint32_t StateOfGround()
{
    const NavigationWorld& world = NavigationWorld::Now();
    return world.version + world.moves;
}

void NavigationAgent::OnEnable()
{
    NavigationWorld::Now().agents.push_back(this);
    _heading = transform().forward();
    _destination = transform().position();
    Warp(_destination);
}

void NavigationAgent::OnDisable()
{
    std::erase(NavigationWorld::Now().agents, this);
    _path.Clear();
    _wantsPath = false;
    _velocity = {};
}

// ---- The way ----

void NavigationAgent::SetDestination(Vector3 point)
{
    // Asking for the same point each frame costs nothing while the plan holds; a point that
    // differs at all is planned anew.
    if (!isActiveAndEnabled() || (_wantsPath && point == _destination && !IsOutdated()))
        return;
    _destination = point;
    _wantsPath = true;
    Plan();
}

bool NavigationAgent::IsOutdated() const
{
    // Ground that changes in every frame must not cause a plan in every frame. Planned at 10.0 and
    // changed at 10.1, it is outdated from 10.25 on.
    return _plannedAt != StateOfGround() && Time::now() >= _planTime + changeNotice;
}

void NavigationAgent::Plan()
{
    Navigation::FindPath(_position, _destination, areaMask, _path);
    // Corner 0 is the start. After a failed search there are no corners, so 1 is already past the
    // end and `Move` stands still.
    _corner = 1;
    _plannedAt = StateOfGround();
    _planTime = Time::now();
}

void NavigationAgent::ClearPath()
{
    if (!isActiveAndEnabled())
        return;
    _path.Clear();
    _wantsPath = false;
}

Vector3 NavigationAgent::pathEnd() const
{
    return _path.corners.empty() ? _position : _path.corners.back();
}

// ---- Where it is ----

void NavigationAgent::Warp(Vector3 point)
{
    if (!isActiveAndEnabled())
        return;
    NavigationPoint ground = Navigation::Nearest(point, warpReach, areaMask);
    // Without ground in reach the point is taken as it is. A shift within `warpReach` keeps the
    // path, a longer one needs a new plan.
    Vector3 before = std::exchange(_position, ground ? ground.position : point);
    if (_wantsPath && glm::distance(before, _position) > warpReach)
        Plan();
}

void NavigationAgent::SetNextPosition(Vector3 position)
{
    if (isActiveAndEnabled())
        _position = position;
}

NavigationSurface* NavigationAgent::surface() const
{
    return isActiveAndEnabled() ? Navigation::Nearest(_position, standReach).surface : nullptr;
}

bool NavigationAgent::isOnLink() const
{
    // Link ends lie near the ground, so being close to a link is not enough: it must also have
    // left the mesh.
    return isActiveAndEnabled() && Navigation::LinkAt(_position) && !isOnMesh();
}

void NavigationAgent::CompleteLink()
{
    if (isOnLink() && _corner < _path.corners.size())
        _position = _path.corners[_corner++];
}

// ---- Playing to walk ----

void NavigationAgent::Move()
{
    float delta = Time::delta();
    if (delta <= 0)
        return;
    if (_wantsPath && IsOutdated())
        Plan();
    if (isStopped || speed <= 0 || _corner >= _path.corners.size()) {
        _velocity = {};
        return;
    }

    Vector3 way = _path.corners[_corner] - _position;
    // What is left of the path matters only within the braking distance, so adding up stops there.
    // With speed 4 and acceleration 8 that is 16 / 16 = 1.
    float left = glm::length(way), braking = speed * speed / (2 * acceleration);
    for (size_t i = _corner + 1; i < _path.corners.size() && left < braking; ++i)
        left += glm::distance(_path.corners[i - 1], _path.corners[i]);

    way.y = 0;
    way = Math::Normalize(way);
    float turn =
        std::clamp(Math::SignedAngle(_heading, way, Math::up), -angularSpeed * delta, angularSpeed * delta);
    _heading = Math::AngleAxis(turn, Math::up) * _heading;
    // Facing away or sideways gives 0, so it slows and turns first. Straight above or below the
    // corner there is no direction to face, and 1 lets it go on.
    float facing = way == Math::zero ? 1 : std::max(0.0f, glm::dot(Math::Normalize(_heading), way));
    // The root is the pace from which it can still stop at the end: with acceleration 8 and 0.25
    // left it is 2, and from 1 on it no longer limits a speed of 4.
    float wanted = std::min(speed * facing, std::sqrt(2 * acceleration * left));
    float pace = Math::MoveTowards(glm::length(_velocity), wanted, acceleration * delta);

    Vector3 free = avoidsOthers ? Avoid(way * pace) : way * pace;
    bool givesWay = glm::distance(free, way * pace) > 0.01f;
    _velocity = free;
    if (!givesWay)
        return Advance(pace * delta);
    // Giving way leads off the planned line, so the ray keeps it on the ground. If the next corner
    // can't be reached straight from there, the old path is of no use.
    _position = Navigation::Raycast(_position, _position + free * delta, areaMask).position;
    if (Navigation::Raycast(_position, _path.corners[_corner], areaMask) && _wantsPath)
        Plan();
}

// Steps are measured seen from above, so slopes don't slow it. What is left after a corner goes
// into the next leg: a step of 0.5 with the corner 0.2 away ends 0.3 beyond it.
void NavigationAgent::Advance(float step)
{
    while (step > 0 && _corner < _path.corners.size()) {
        Vector3 corner = _path.corners[_corner];
        float distance = glm::distance(Vector2(_position.x, _position.z), Vector2(corner.x, corner.z));
        if (distance > step) {
            _position += (corner - _position) * (step / distance);
            break;
        }
        _position = corner;
        step -= distance;
        ++_corner;
    }
    // Corners tell nothing of the hills between them. Beside the ground it is on a link, or has to come back.
    NavigationPoint ground = Navigation::Nearest(_position, groundReach, areaMask);
    Vector3 away = ground.position - _position;
    // Ground less than 0.001 aside counts as straight below or above, and its height is taken.
    // Ground farther aside pulls it back only when it is on no link; otherwise it would be drawn
    // off the link to the edge.
    if (ground && (away.x * away.x + away.z * away.z < 1e-6f || !Navigation::LinkAt(_position)))
        _position = ground.position;
}

/// The velocity nearest to the wish that leads into nobody.
Vector3 NavigationAgent::Avoid(Vector3 wish) const
{
    // One query serves all agents, so it is reset on each call. It holds eight circles; Detour
    // ignores further ones.
    struct Avoidance {
        Avoidance() { query.init(8, 1); }
        dtObstacleAvoidanceQuery query;
    };
    static PerRun<Avoidance> avoidance;
    static constexpr dtObstacleAvoidanceParams params{0.4f, 2, 0.75f, 0.75f, 2.5f, 2.5f, 33, 7, 2, 5};

    dtObstacleAvoidanceQuery& query = avoidance->query;
    query.reset();
    // About as far as it gets in a second: radius 0.5 and speed 3.5 give 4.
    float reach = radius + speed;
    for (const NavigationAgent* other : NavigationWorld::Now().agents) {
        Vector3 away = other->_position - _position;
        if (other != this && std::abs(away.y) < 1 && glm::dot(away, away) < reach * reach)
            query.addCircle(&other->_position.x, other->radius, &other->_velocity.x, &other->_velocity.x);
    }
    // The wish goes back exactly as it came, so `Move` sees no difference and follows the corners.
    if (query.getObstacleCircleCount() == 0)
        return wish;
    Vector3 free{0};
    query.sampleVelocityAdaptive(&_position.x, radius, speed, &_velocity.x, &wish.x, &free.x, &params);
    return free;
}
