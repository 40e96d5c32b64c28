#pragma once

#include "characters/followers/FennickFormation.h"
#include "core/save/Guid.h"
#include "core/utils/HeroVolume.h"
#include "engine/math/Curve.h"
#include "engine/navigation/Navigation.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/mover/CharacterMoverNavmesh.h"

#include <array>

class PlayerCharacter;

/// What a group looks at in place of the hero.
class IFennickDistraction : public IPositionProvider {
public:
    virtual bool moveToTarget() const = 0; // the group goes there
    virtual Vector3 target() const = 0;
    Vector3 position() const override { return target(); }
};

/// A band of small creatures that the hero picks up by walking into it. Its own place is an invisible point that runs
/// to him over the ground and then stays with him; each creature has a spot on a disc around it, which turns while they
/// follow. They hold him up: he is slower, and neither climbs nor sprints.
class FennicksGroupController : public HeroVolume<Saver>,
                                public IChangingMovementSpeedModifier,
                                public IInteractionBlocker,
                                public ITransferable,
                                public IMovementSpeedModifiable {
public:
    // What draws them off. When the last one has gone they wait for `cooldown` seconds and run back to him.
    void AddDistraction(IFennickDistraction* distraction);
    void RemoveDistraction(IFennickDistraction* distraction, float cooldown);
    void ClearAllDistractions();
    /// They stay there for good.
    void Complete(Vector3 position);
    bool isComplete() const { return _complete; }

    /// That of its creatures.
    float GetCurrentFennickMoveSpeedModifier() const;
    float speedModifier() const override { return GetCurrentFennickMoveSpeedModifier(); }
    bool blockSprint() const override { return true; }
    Event<>& OnModifierChanged() override { return _onModifierChanged; }
    PlayerInteraction blockedInteractions() const override { return _blockedInteractions; }

    void Transfer(SceneObject* enterPosition, SceneObject* exitPosition,
                  SceneObject* exitTargetPosition) override;

    // For its way to the hero.
    SceneObject& sceneObject() override { return object(); }
    void AddSpeedModifier(IMovementSpeedModifier* modifier) override
    {
        _movementSpeedModifiers.Push(modifier);
    }
    void RemoveSpeedModifier(IMovementSpeedModifier* modifier) override
    {
        _movementSpeedModifiers.Remove(modifier);
    }

    void OnUpdate() override;
    void OnDisable() override
    {
        HeroVolume::OnDisable();
        LeavePlayer();
    }
    void OnTriggerEnter(Collider& other) override;
    void OnHeroEnter() override;

private:
    friend struct Description<FennicksGroupController>;

    /// Corners of a way over the ground.
    struct Corners {
        std::array<Vector3, 100> points;
        int count = 0;

        void Read(const NavigationPath& path) { count = path.GetCorners(points); }
        bool EndsAt(Vector3 place) const { return count > 0 && Math::Same(points[count - 1], place); }
    };

    // ---- The group's own place ----

    void UpdateGroupPosition();
    void BeDistracted(IFennickDistraction& distraction);
    bool CoolDown();
    void MoveToPlayer();
    void MoveByFollowPlayer();
    /// Whether it has come to the end.
    bool MoveFollowPath(const Corners& corners, float speed);
    NavigationHit BetterNavmeshRaycast(Vector3 start, Vector3 end) const;
    void SnapToNavmesh();

    // ---- With the hero ----

    void Arrive();
    void LetPlayerGo();
    void LeavePlayer();
    void ReturnToPlayer(float cooldown);
    void SetMusic(bool isFollowing);
    IFennickDistraction* TryGetFirstDistraction();
    FennickFormation::Disc disc() const
    {
        return {transform().position(), _groupTargetRadius, _refollowPathLayers};
    }

    BasicSpeedModifier _playerSpeedModifier; // for the hero
    PlayerInteraction _blockedInteractions = PlayerInteraction::Climb | PlayerInteraction::Sprint;
    float _groupTargetRadius = 3;
    Curve _fennickFollowSpeedModifier = Curve::Line(0, 1, 1, 1); // by how long they follow
    float _fennickReturnSpeedModifier = 3;
    AreaMask _refollowPathLayers;
    float _minFollowTime = 1; // seconds until the curve's end
    float _returnSpeed = 10;
    float _followDistractionSpeed = 10;

    bool _complete = false;
    FennickFormation _fennicks;
    Ref<PlayerCharacter> _curentPlayer;
    float _cooldownTimer = 0;
    float _followTime = 0;
    bool _movingToPlayer = false;
    bool _audioParameterFollowPlayer = false;
    Event<> _onModifierChanged;
    std::vector<Ref<IFennickDistraction>> _distractions;
    OwnerStack<IMovementSpeedModifier> _movementSpeedModifiers;
    float _currentMoveSpeed = 0;

    NavigationPath _path;
    Corners _corners;
    Corners _lastCompletePathCorners;
    int _currentFollowPathIndex = 0;
};
