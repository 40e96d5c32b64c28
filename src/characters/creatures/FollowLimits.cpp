#include "ai/TuneFollower.h"
#include "ai/agents/AgentSpawner.h"
#include "core/utils/CameraUtils.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMover.h"

// Those who follow the hero stay near their homes. Code never asks for these components, so they have no header.

static bool IsOffScreen(const Transform& creature)
{
    constexpr float margin = 0.5f; // of the screen, beyond its edges
    return !CameraUtils::IsOnScreen(creature.position(), margin);
}

/// Sends a creature home that has followed beyond a limit. Its spawner can make it again there, or it begins anew.
struct FollowLimit : Component, IOrvanelBehaviour {
    virtual bool isLimited() const = 0;
    virtual bool IsExceeded() = 0;
    virtual void OnHome() {}

    Routine ManualAwake() override
    {
        _originPosition = transform().position();
        _awake = true;
        co_return;
    }

    void OnUpdate() override
    {
        if (!_awake || !isLimited())
            return;
        bool isFollowing = _tuneFollower->isFollowing();
        _hasStartedFollowing |= isFollowing;
        if (!_hasStartedFollowing)
            return;
        bool isLuredAgain = _returning && isFollowing;
        if (isLuredAgain || (IsExceeded() && isFollowing))
            TurnBack();
        else if (_returning && IsHome())
            ComeHome();
    }

    void TurnBack()
    {
        _tuneFollower->StopFollow();
        _mover->SetTarget(_originPosition, 0);
        _returning = true;
    }

    /// Nobody sees how the rest of the way is skipped.
    bool IsHome() const
    {
        return Math::Same(_mover->targetPos(), _originPosition) &&
               (_mover->isAtTarget() || IsOffScreen(transform()));
    }

    void ComeHome()
    {
        if (_destroyOnReturn)
            return Destroy(&object());
        _mover->Stop();
        _mover->SetPosition(_originPosition, Math::identity, true);
        _mover->SetNullTarget();
        _returning = _hasStartedFollowing = false;
        OnHome();
    }

    Ref<TuneFollower> _tuneFollower;
    Ref<CharacterMover> _mover;
    bool _destroyOnReturn = true;

    Vector3 _originPosition{0};
    bool _awake = false;
    bool _hasStartedFollowing = false;
    bool _returning = false;

    static constexpr auto describe = [](auto& type) {
        type.needs("tuneFollower", &FollowLimit::_tuneFollower)
            .needs("mover", &FollowLimit::_mover)
            .field("destroyOnReturn", &FollowLimit::_destroyOnReturn);
    };
};

/// So many metres from where it began.
struct LimitFollowRadius : FollowLimit {
    bool isLimited() const override { return _maxDistanceFromSpawn > 0; }
    bool IsExceeded() override
    {
        return glm::distance(transform().position(), _originPosition) > _maxDistanceFromSpawn;
    }
    void SetRadius(float maxDistanceFromSpawn) { _maxDistanceFromSpawn = maxDistanceFromSpawn; }

    float _maxDistanceFromSpawn = -1; // without a limit
};
COMPONENT(LimitFollowRadius)
    .with(FollowLimit::describe)
    .field("maxDistanceFromSpawn", &LimitFollowRadius::_maxDistanceFromSpawn);

/// So many minutes since it first followed, with all pauses.
struct LimitFollowTime : FollowLimit {
    bool isLimited() const override { return _maxFollowTime > 0; }
    bool IsExceeded() override
    {
        if (_followStartTime < 0)
            _followStartTime = Time::now();
        return Time::now() - _followStartTime > 60 * _maxFollowTime;
    }
    void OnHome() override { _followStartTime = -1; }

    float _maxFollowTime = -1; // without a limit
    double _followStartTime = -1;
};
COMPONENT(LimitFollowTime)
    .with(FollowLimit::describe)
    .field("maxFollowTime", &LimitFollowTime::_maxFollowTime);

/// Goes once the hero has left it behind where nobody sees it. Its spawner can make it again.
struct AgentMaxFollowDistanceRespawn : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _tuneFollower = Get<TuneFollower>();
        co_return;
    }

    void OnUpdate() override
    {
        const SceneObject* leader = _tuneFollower ? _tuneFollower->tuneTarget() : nullptr;
        if (leader &&
            glm::distance(leader->transform().position(), transform().position()) > _maxDistanceFromPlayer &&
            IsOffScreen(transform()) && !IsInZone())
            ReSpawn();
    }

    /// It has been led to where it was wanted, and stays there.
    bool IsInZone() const
    {
        const auto* agent = Get<Agent>();
        return agent && agent->isOnErrand();
    }

    void ReSpawn() { Destroy(&object()); }

    float _maxDistanceFromPlayer = 12;
    Ref<TuneFollower> _tuneFollower;
};
COMPONENT(AgentMaxFollowDistanceRespawn)
    .field("maxDistanceFromPlayer", &AgentMaxFollowDistanceRespawn::_maxDistanceFromPlayer);

/// Gives all that a spawner makes a radius of its own.
struct AgentSpawnerRadiusSetter : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        _spawner->onAgentSpawned.Add(this, &AgentSpawnerRadiusSetter::OnAgentSpawned);
        co_return;
    }

    void OnAgentSpawned(Agent& agent)
    {
        if (auto* limit = agent.Get<LimitFollowRadius>())
            limit->SetRadius(_maxDistanceFromSpawn);
    }

    Ref<AgentSpawner> _spawner;
    float _maxDistanceFromSpawn = -1;
};
COMPONENT(AgentSpawnerRadiusSetter)
    .needs("spawner", &AgentSpawnerRadiusSetter::_spawner)
    .field("maxDistanceFromSpawn", &AgentSpawnerRadiusSetter::_maxDistanceFromSpawn);

/// Belongs to the part of the level where it stands.
struct ChunkPositionTracker : Component {
    void OnLateUpdate() override
    {
        SceneObject* root =
            LevelManager::isReady() ? LevelManager::GetRootAt(transform().position()) : nullptr;
        if (root && root->scene() != object().scene())
            object().SetParent(root);
    }
};
COMPONENT(ChunkPositionTracker);
