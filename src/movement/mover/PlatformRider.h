#pragma once

#include "engine/event/Listening.h"
#include "engine/object/Ref.h"

class CharacterMoverNavmesh;
class CharacterOnPlatformDettector;
class MovingPlatform;
class NavigationSurface;
struct MoveFunc;

/// Keeps a walker on the moving platform that it stands on, and tells the platform who comes and goes.
class PlatformRider : public Object {
public:
    explicit PlatformRider(CharacterMoverNavmesh& mover) : _mover(mover) {}

    /// None on solid ground. During a jump it is still the one that the jump began on.
    MovingPlatform* platform() const { return _currentPlatform; }
    /// The ground that the walker was last seen on.
    NavigationSurface* surface() const { return _curentSurface; }
    /// Whether nobody walks on it just now.
    bool isHeld() const;

    void ReCheckMovingPlatform();
    /// Leaves without telling the platform.
    void Forget();
    void OnJumpingChanged(bool isJumping);

private:
    void SetPlatform(MovingPlatform* platform);
    void OnMovingPlatformMoved(const MoveFunc& move);

    CharacterMoverNavmesh& _mover;
    Ref<NavigationSurface> _curentSurface;
    Ref<MovingPlatform> _currentPlatform;
    Listening _whileRiding;
};
