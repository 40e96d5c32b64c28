#pragma once

#include "engine/navigation/Navigation.h"
#include "engine/object/Component.h"

/// Finds ways for its object and plays how it would walk them, but never moves or turns it: whoever moves the
/// object follows `nextPosition`, or the path. Disabled, it knows no ground and no way, and every call does
/// nothing.
class NavigationAgent : public Component {
public:
    AreaMask areaMask; // where it may walk
    float speed = 3.5f;
    float angularSpeed = 120; // degrees a second; it turns before it runs
    float acceleration = 8;
    float radius = 0.3f;
    bool avoidsOthers = true;
    bool isStopped = false; // stands still and keeps its path

    /// Finds the way within the call. The same point again changes nothing, unless the path was cleared.
    void SetDestination(Vector3 point);
    Vector3 destination() const { return _destination; }

    const NavigationPath& path() const { return _path; }
    /// It then has no path until a destination is set again.
    void ClearPath();
    /// The last corner; where it is when it has no path.
    Vector3 pathEnd() const;

    /// Puts it on the ground nearest to a point; off the ground at the point itself when there is none within
    /// 0.5. The path stays.
    void Warp(Vector3 point);
    /// Where it plays to be.
    Vector3 nextPosition() const { return _position; }
    void SetNextPosition(Vector3 position);
    Vector3 velocity() const { return _velocity; }

    /// The surface that it is on; none off the ground and on a link.
    NavigationSurface* surface() const;
    bool isOnMesh() const { return surface(); }
    bool isOnLink() const;
    /// Ends the crossing of a link at once.
    void CompleteLink();

    /// The frame's part.
    void Move();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Plan();
    bool IsOutdated() const;
    void Advance(float step);
    Vector3 Avoid(Vector3 wish) const;

    Vector3 _position{0};
    Vector3 _velocity{0};
    Vector3 _heading{0};

    Vector3 _destination{0};
    NavigationPath _path;
    bool _wantsPath = false; // a destination was set, and its path not cleared since
    size_t _corner = 0;      // the one that it walks to
    uint32_t _plannedAt = 0; // state of the ground
    double _planTime = 0;
};
