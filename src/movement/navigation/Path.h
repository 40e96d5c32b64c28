#pragma once

#include "movement/navigation/Waypoints.h"

/// A way that designers lay through waypoints: round and round, to its end, or there and back.
///
/// How far somebody is on it is a progress: 2.25 is a quarter of the way from the third waypoint to the fourth.
/// Normalised, it goes from 0 to 1 over the whole path.
class Path : public Component {
public:
    const Waypoints& waypoints() const { return _waypoints; }
    int count() const { return int(_waypoints.size()); }
    /// Steps until the walk repeats.
    int length() const;

    /// The waypoint of a step: on a way there and back, steps go on counting on the way back.
    SceneObject* GetWaypoint(int index) const;
    /// Takes the next step.
    SceneObject* GetNextWaypoint(int& index) const;
    /// Any but the one at `skipIndex`; any at all when that is negative.
    SceneObject* GetRandomWaypoint(int& index, int skipIndex = -1) const;

    Vector3 GetPointAtProgress(float progress, bool normalizedProgress) const;
    int GetClosestPoint(Vector3 position, const DistanceFunction& distFunc = {}) const;
    /// -1 without any stretch between two waypoints; normalised, that is divided too.
    float GetClosestProgress(Vector3 position, bool normalizedProgress) const;

    /// Measures the path for `GetProgressDistance`.
    void CalculateDistances();
    /// How long the way is up to there; 0 before it was measured.
    float GetProgressDistance(float progress, bool normalizedProgress) const;

private:
    friend struct Description<Path>;

    int lastStep() const { return _looping ? count() : count() - 1; } // where progress ends
    int period() const;
    float StepsAt(float progress, bool normalizedProgress) const;
    Vector3 PositionOf(int waypoint) const;

    Waypoints _waypoints;
    bool _looping = true;          // a last stretch leads back to the first waypoint
    bool _pingPong = false;        // without that: back the same way
    std::vector<float> _distances; // up to each waypoint, and back to the first
};
