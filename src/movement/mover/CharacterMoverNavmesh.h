#pragma once

#include "core/contracts/Contracts.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/Tween.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/mover/CharacterMover.h"
#include "movement/mover/DebugFlags.h"
#include "movement/mover/PlatformRider.h"
#include "movement/mover/WalkerJumps.h"

class DistanceCollisionChecker;

/// The mover of all who walk. It keeps its character on the walkable ground, slides along edges and follows
/// paths. The agent beside it only answers where to go.
///
/// As a requirement it is satisfied while nobody has the position and it doesn't sprint.
class CharacterMoverNavmesh : public CharacterMover, public IInteractionRequirement {
public:
    static constexpr float farthestStart = 5; // from all ground; whoever appears farther away can't walk

    Vector3 position() const override;
    Vector3 forward() const override;
    Vector3 right() const;
    Quaternion rotation() const override;
    void SetPosition(Vector3 position, Quaternion rotation, bool doNullTarget) override;
    void SetRotation(Quaternion rotation) override;
    void SetForward(Vector3 forward) override;
    /// Turns to angles in the world, the short way when `fast`, else through all of them.
    Tween TweenRotation(Vector3 rotation, float duration, bool fast);
    void KillRotationTween();
    bool CanMoveToPosition(Vector3 releasePosition, Vector3& actualPosition,
                           float checkDistance) const override;

    using CharacterMover::SetTarget;
    void SetTarget(Vector3 position, bool snapToNavmesh, float stopDistance);
    void Stop() override;
    bool HasPathTo(Vector3 position, float& pathLength) const;
    /// The point itself when it is on the ground or far from any.
    Vector3 SnapToNavmesh(Vector3 target, float snapDistance) const;

    void SetTargetOverrider(ITargetOverrider* overrider) override;
    void SetPositionOverrider(IPositionOverrider* overrider) override;
    void RemovePositionOverrider(IPositionOverrider* overrider,
                                 std::optional<Vector3> position = {}) override;
    void SetMovementBlocker(IMovementBlocker* blocker) override;
    void RemoveMovementBlocker(IMovementBlocker* blocker) override;
    void SetSprinting(bool isSprinting) override;

    // ---- Jumping and riding ----

    WalkerJumps& jumps() { return _jumps; }
    void DoJump(Vector3 jumpVector) { _jumps.DoJump(jumpVector); }
    void JumpTo(Vector3 position) { _jumps.JumpTo(position); }
    bool TryGetJumpTarget(Vector3& target) { return _jumps.TryGetJumpTarget(target); }
    bool isJumping() const { return _jumps.jumper().isInJump(); }
    Event<bool>& onIsJumpingChanged() { return _jumps.jumper().onIsJumpingChanged; }
    MovingPlatform* currentPlatform() const { return _rider.platform(); }

    /// Walking is blocked and no jump helps: where it wanted to go, and for how many seconds.
    Event<Vector3, float> onNoAvailableMovement;

    NavigationAgent* agent() const;
    /// Where it may walk now.
    AreaMask NavigationLayers() const;
    /// The ground there nearest to a point.
    NavigationPoint Sample(Vector3 point, float radius) const;
    bool IsAllowing(PlayerInteraction interaction) const;
    /// Seconds since it moved freely.
    float idleTime() const;
    /// Where it can be put when the game is loaded.
    Vector3 safeSavePosition() const;
    bool isSatisfied() const override { return !hasPositionOverrider() && !isSprinting(); }

    /// For this frame, when makers want to see what the flag stands for.
    void DrawDebugLine(DebugFlags flag, Vector3 start, Vector3 end, Color color) const;

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

protected:
    void OnSetTarget(Vector3 position, float stopDistance) override;

private:
    friend struct Description<CharacterMoverNavmesh>;

    // ---- Coming to the ground, and who has the character ----

    Routine Initialize();
    bool TryGetStartPosition(bool force, Vector3& found) const;
    void UpdateAgent();
    void Release(Vector3 where);
    void ReturnToGround();
    void OnAllowedInteractionsChanged();

    // ---- A frame ----

    void MoveFreely();
    void MoveByInput();
    bool isWaitingForOthers() const;
    void HandleBlockedMovement(float blockedTime);
    void CheckArrival(ITargetOverrider& overrider);
    void AvoidObstacles();
    void Show(float speed, Vector3 forward, bool forceSpeed = false);

    // ---- Steps over the ground ----

    bool MoveWithNavmeshRaycast(Vector3 movement, float& speed, Vector3& forward, bool useJumpTarget);
    void DoNavmeshPath(float& speed, Vector3& forward);
    bool IsCirclingNow(const ICirclingTargetOverrider& overrider) const;
    void Circle(ICirclingTargetOverrider& overrider, float& speed, Vector3& forward);
    bool ChoosePath();
    bool HasValidPath(const NavigationPath& path, bool testEndToTarget) const;
    void ForgetPath();
    Vector3 GetTargetMovePosition(Vector3 delta) const;
    void Move(Vector3 movement);

    // ---- What designers set ----

    bool _extraCheck = false; // looks each frame whether its path still reaches an overrider's goal
    float _minimumInitialMovementNavmeshDistance = 0.1f;
    float _targetOverriderOffMeshMaxSnapDistance = 2;
    AreaMask _navMeshTransportLayers{0}; // only walked on the way to an overrider's goal
    AreaMask _navMeshJumpLayers{0};      // never walked on
    Ref<PlayerInteractionBlockingController> _interactionBlocker;

    bool _shouldAvoidBetter = false; // steps aside for what stands in its way
    bool _shouldAvoidPlayer = false;
    LayerMask _agentAvoidanceLayer;

    DebugFlags _debug = DebugFlags::None;

    WalkerJumps _jumps{*this};

    // ---- What it remembers ----

    mutable Ref<NavigationAgent> _na;
    Ref<DistanceCollisionChecker> _distanceCollideChecker; // below it; often none
    RoutineSlot _initializeRoutine;
    bool _started = false;      // it has come to the ground
    bool _isOverridden = false; // somebody had its position in the last frame
    Vector3 _lastSafeSavePosition{0};
    double _lastFullMovement = 0;
    double _inputSince = 0; // it has been told to walk without a pause

    NavigationPath _lastMovementPath; // the one that it follows
    int _prevCornerIndex = 0;
    Vector3 _lastMoverPosition{0};
    int _notMovedFrameCount = 0;

    struct SideStep {
        Ref<Collider> obstacle;
        Vector3 target; // to go on to afterwards
    };
    std::optional<SideStep> _sideStep;

    PlatformRider _rider{*this};
};
