#pragma once

#include "engine/navigation/NavigationAreas.h"
#include "engine/object/Layers.h"
#include "movement/mover/JumpMovementOverrider.h"

class CharacterMoverNavmesh;
class Collider;
class IJumpSnapPoint;

/// Where a walker can jump to, and when it does so by itself.
class WalkerJumps {
public:
    explicit WalkerJumps(CharacterMoverNavmesh& mover);

    /// The jump button: to what lies ahead, or on the spot.
    void DoJump(Vector3 jumpVector);
    void JumpTo(Vector3 position);
    /// Whether a jump would lead somewhere now.
    bool TryGetJumpTarget(Vector3& target);

    bool canJump() const { return _canJump; }
    /// Whether it jumps by itself where its way ends.
    bool CanAutoJump() const;
    /// True when there is somewhere to jump to: it does so when it has walked against the edge for long enough.
    bool InitiateJumpFromMovement(float blockedTime);

    JumpMovementOverrider& jumper() { return _jumper; }
    const JumpMovementOverrider& jumper() const { return _jumper; }
    LayerMask groundLayers() const { return _jumpRayLayers; }

private:
    friend struct Description<WalkerJumps>;

    struct JumpSpot {
        Vector3 position{0};
        Collider* collider = nullptr;
    };
    enum class Reach { Nearest, Farthest };

    bool AllowJump() const;
    bool CanJumpTo(Vector3 position, bool ignorePath) const;
    bool FindJumpTarget(bool mayIgnorePath, JumpSpot& spot);
    IJumpSnapPoint* GetJumpSnapPoint();
    bool TryGetJumpSpotAhead(Reach reach, bool ignorePath, JumpSpot& spot) const;
    bool TryGetFarthestJumpSpot(bool ignorePath, JumpSpot& spot) const;

    CharacterMoverNavmesh& _mover;

    bool _canJump = true;
    bool _tryJumpWhenBlockedMovement = true;
    bool _tryJumpWhenBlockedMovementFromPlatforms = true; // else from these areas only
    AreaMask _navMeshJumpFromLayers{0};
    float _jumpWaitTime = 1; // seconds of walking against an edge
    float _minJumpDistance = 0.5f;
    Vector3 _jumpRaycheckOrigin{0, 0.8f, 0};
    LayerMask _jumpCollisionLayers; // what a jump can't pass through
    LayerMask _jumpRayLayers;       // what is ground
    JumpMovementOverrider _jumper;

    Ref<IJumpSnapPoint> _lastSnapPointCache;
    Vector3 _lastSnapOriginCache{0};
};
