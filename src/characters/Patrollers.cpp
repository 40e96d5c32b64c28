#include "core/contracts/ComponentSetTrigger.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/utils/ListUtils.h"
#include "engine/object/Describe.h"
#include "figures/BaseCharacterAnimation.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/overriders/CharacterMovements.h"
#include "player/PlayerCharacter.h"

// Simple ways to walk for creatures without a mind. Code never asks for these components, so they have no header.

static Vector3 PointAt(const std::vector<Ref<SceneObject>>& points, int index, Vector3 otherwise)
{
    SceneObject* point;
    return ListUtils::TryGetAt(points, index, point) && point ? point->transform().position() : otherwise;
}

/// Goes from point to point, round and round, whenever it has nowhere else to go.
struct SimplePatroller : Component {
    void OnUpdate() override
    {
        if (!_mover || !_mover->isAtTarget() || _patrolPoints.empty())
            return;
        _pathIndex = (_pathIndex + 1) % int(_patrolPoints.size());
        _mover->SetTarget(PointAt(_patrolPoints, _pathIndex, _mover->position()), 0);
    }

    Ref<CharacterMover> _mover;
    std::vector<Ref<SceneObject>> _patrolPoints;
    int _pathIndex = -1;
};

COMPONENT(SimplePatroller)
    .needs("mover", &SimplePatroller::_mover)
    .field("patrolPoints", &SimplePatroller::_patrolPoints);

/// The same for one whom others may send away: it comes back to its round.
struct SimpleTargetOverriderPatroller : Component, ITargetOverrider, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _pathIndex = 0;
        if (!_patrolPoints.empty())
            _mover->SetTargetOverrider(this);
        co_return;
    }

    Vector3 position() const override { return PointAt(_patrolPoints, _pathIndex, transform().position()); }
    float triggerDistance() const override { return 0.2f; }
    void OnHitTarget(CharacterMover&) override { _pathIndex = (_pathIndex + 1) % int(_patrolPoints.size()); }

    Ref<CharacterMover> _mover;
    std::vector<Ref<SceneObject>> _patrolPoints;
    int _pathIndex = -1;
};

COMPONENT(SimpleTargetOverriderPatroller)
    .needs("mover", &SimpleTargetOverriderPatroller::_mover)
    .field("patrolPoints", &SimpleTargetOverriderPatroller::_patrolPoints);

/// A creature follows the hero from when he has come near, for good.
struct FollowPlayerZone : ComponentSetTrigger<PlayerCharacter>, ITargetOverrider {
    void OnAddInternal(PlayerCharacter& player, Collider&) override
    {
        if (_target || !_mover)
            return;
        _target = &player.mover()->object();
        _mover->SetTargetOverrider(this);
    }

    Vector3 position() const override { return (_target ? *_target : object()).transform().position(); }
    float followDistance() const override { return _followDistance; }
    bool acceptPartialPath() const override { return _acceptPartialPath; }
    void OnHitTarget(CharacterMover&) override {}

    float GetSpeedEase(Vector3 position) const override
    {
        return CharacterMovements::EaseNear(position, this->position(), _followDistance, _easingDistance);
    }

    Ref<CharacterMover> _mover;
    float _followDistance = 1.5f;
    float _easingDistance = 1; // before that
    bool _acceptPartialPath = true;
    Ref<SceneObject> _target;
};

COMPONENT(FollowPlayerZone)
    .needs("mover", &FollowPlayerZone::_mover)
    .field("followDistance", &FollowPlayerZone::_followDistance)
    .field("easingDistance", &FollowPlayerZone::_easingDistance)
    .field("acceptPartialPath", &FollowPlayerZone::_acceptPartialPath);

/// Only knows its creature.
struct PimseyCharacterTempController : Component {
    Ref<BaseCharacterAnimation> _anim;
};

COMPONENT(PimseyCharacterTempController).field("anim", &PimseyCharacterTempController::_anim);
