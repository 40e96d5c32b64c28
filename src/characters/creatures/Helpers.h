#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/lifetime/RegistryComponent.h"
#include "core/save/Guid.h"
#include "engine/animation/AnimationNames.h"
#include "movement/mover/MoverContracts.h"

#include <functional>
#include <optional>

class BaseCharacterAnimation;
class CharacterMover;
class MovingSpawnable;
class Spawnable;
class TuneFollower;

/// Where a helper stands. It runs to a place that all share, then hops onto its own and is held there, also while that
/// moves.
class HelperPosition : public Component, public IPositionOverrider, public ITargetOverrider {
public:
    AnimationParameter animationBool;   // set once it is there
    std::optional<Vector3> runToTarget; // before its own place

    void SetMoveSpeed(float speed) { _moveSpeed = speed; }

    Vector3 position() const override;
    void OnHitTarget(CharacterMover& mover) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

private:
    float _moveSpeed = 0;
};

/// A small creature that follows the hero's tune and can lend him a hand.
class Helper : public RegistryComponent<Helper> {
public:
    Spawnable* spawnable() const;

    /// It belongs to that place from now on, at once when it snaps there; no tune moves it any more.
    void SetHelperPosition(HelperPosition& position, bool stopChunkUpdating, bool snapToPosition,
                           const AnimationParameter& animationBool, std::optional<Vector3> runToTarget = {});

private:
    friend struct Description<Helper>;

    Ref<CharacterMover> _mover;
    Ref<MovingSpawnable> _spawnController;
    Ref<TuneFollower> _follower;
    Ref<SceneObject> _distanceCollideChecker; // off once it has its place
};

/// Gathers helpers at something heavy that the hero wants to move, and knows them again in a saved game.
class HelperSpot2 : public ComponentSetTrigger<Helper>,
                    public ISaveable,
                    public IOrvanelBehaviour,
                    public virtual IInteractionRequirement {
public:
    /// Enough are there.
    bool isSatisfied() const override;
    /// Each place has its helper.
    bool allPositionsFilled() const { return _activeHelpers.size() >= _helperPositions.size(); }

    /// Takes those who are there, as many as there are places.
    void GrabHelpers();
    void SetHelperSpeed(float speed);

    std::string identifier() const override { return GuidOf(object()); }
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;
    Routine ManualAwake() override;

protected:
    using ComponentSetTrigger::Filter;
    bool Filter(Collider& collider) const override { return !collider.isTrigger(); }
    void OnAddInternal(Helper& helper, Collider&) override;

private:
    friend struct Description<HelperSpot2>;

    void GrabHelper(Helper& helper);
    void Restore(const Json& saved, HelperPosition& position);
    void ShowWhetherFilled();
    Vector3 runToPosition() const;

    std::vector<Ref<HelperPosition>> _helperPositions;
    AnimationParameter _animationBool;
    bool _autoGrabHelpers = false; // each as soon as it comes
    Ref<SceneObject> _runToPosition;
    std::vector<Ref<SceneObject>> _activateObjects; // once all places are filled

    std::vector<Ref<Helper>> _activeHelpers; // in the order of their places
};
