/*
 * Turns a list of waypoints into a way that is walked by steps or by progress. A step is a whole
 * number, folded into the period to name a waypoint; a progress becomes steps with a fraction,
 * blended between two neighbours. GetProgressDistance reads a table that CalculateDistances has to
 * fill first.
 */
#include "movement/navigation/Path.h"

#include "engine/math/Line.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"

COMPONENT(Path)
    .needs("waypoints", &Path::_waypoints)
    .field("looping", &Path::_looping)
    .field("pingPong", &Path::_pingPong);

int Path::length() const
{
    return _looping ? count() : (count() - 1) * (_pingPong ? 2 : 1);
}

// ---- Step by step ----

int Path::period() const
{
    // There and back, each end comes once: four waypoints give 0 1 2 3 2 1, so 6. One waypoint
    // would give 0, by which GetWaypoint can't divide.
    return _pingPong && !_looping ? std::max(2 * count() - 2, 1) : count();
}

SceneObject* Path::GetWaypoint(int index) const
{
    if (_waypoints.empty())
        return nullptr;
    // A negative number leaves a negative remainder, so the period is added once more. With four
    // waypoints there and back, -1 becomes 5, and then 6 - 5 = 1.
    index = (index % period() + period()) % period();
    return _waypoints[size_t(index < count() ? index : period() - index)];
}

SceneObject* Path::GetNextWaypoint(int& index) const
{
    if (++index >= period())
        index = 0;
    return GetWaypoint(index);
}

SceneObject* Path::GetRandomWaypoint(int& index, int skipIndex) const
{
    bool skips = skipIndex >= 0 && count() > 1;
    index = Random::Range(0, skips ? count() - 1 : count());
    // The draw had one number fewer, so those from the skipped one on move up: skipping 1, a drawn
    // 1 becomes 2.
    if (skips && index >= skipIndex)
        ++index;
    return GetWaypoint(index);
}

int Path::GetClosestPoint(Vector3 position, const DistanceFunction& distFunc) const
{
    return ClosestWaypoint(_waypoints, position, distFunc);
}

// ---- By progress ----

/// From 0 to the last step; a looping path goes on from its start.
float Path::StepsAt(float progress, bool normalizedProgress) const
{
    float last = float(lastStep());
    if (last <= 0)
        return 0;
    float end = normalizedProgress ? 1 : last;
    progress = _looping ? Math::Repeat(progress, end) : Math::Clamp(progress, 0, end);
    return normalizedProgress ? progress * last : progress;
}

Vector3 Path::PositionOf(int waypoint) const
{
    const Ref<SceneObject>& found = _waypoints[size_t(waypoint % count())];
    return found ? found->transform().position() : transform().position();
}

Vector3 Path::GetPointAtProgress(float progress, bool normalizedProgress) const
{
    if (_waypoints.empty())
        return transform().position();
    float steps = StepsAt(progress, normalizedProgress);
    int from = int(steps);
    // At an open end the second point wraps to the first waypoint, but the fraction is 0 there, so
    // the last one counts.
    return Math::Lerp(PositionOf(from), PositionOf(from + 1), steps - float(from));
}

float Path::GetClosestProgress(Vector3 position, bool normalizedProgress) const
{
    float closest = -1, least = 0;
    for (int i = 0; i < lastStep(); ++i) {
        const Ref<SceneObject>&from = _waypoints[size_t(i)], &to = _waypoints[size_t((i + 1) % count())];
        if (!from || !to)
            continue;
        float t;
        Vector3 point =
            Line{from->transform().position(), to->transform().position()}.GetClosestPointOnLineSegment(
                position, t);
        float distance = glm::distance(position, point);
        // While closest is negative, least holds no distance yet. On a tie the earlier stretch
        // stays.
        if (closest < 0 || distance < least) {
            closest = float(i) + t;
            least = distance;
        }
    }
    return normalizedProgress && lastStep() > 0 ? closest / float(lastStep()) : closest;
}

void Path::CalculateDistances()
{
    // Running sums: stretches of 3 and 4 give 0, 3, 7, so a progress of 1.5 is 5 along. Measure
    // again when waypoints have moved.
    _distances = {0};
    for (int i = 0; i < lastStep(); ++i)
        _distances.push_back(_distances.back() + glm::distance(PositionOf(i), PositionOf(i + 1)));
}

float Path::GetProgressDistance(float progress, bool normalizedProgress) const
{
    if (_distances.empty())
        return 0;
    float steps = StepsAt(progress, normalizedProgress);
    size_t last = _distances.size() - 1, from = std::min(size_t(steps), last);
    return Math::Lerp(_distances[from], _distances[std::min(from + 1, last)], steps - float(from));
}
