#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/event/Listening.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "movement/navigation/MovingPlatform.h"

// What goes along with a moving platform. Code never asks for these components, so they have no header.

/// A thing that lies on a platform and is carried by it: the one below when it was enabled.
struct MovingPlatformFollower : Component {
    void OnEnable() override { UpdatePlatform(); }
    void OnDisable() override { Follow(nullptr); }

    void UpdatePlatform() { Follow(GetPlatform()); }

    MovingPlatform* GetPlatform() const
    {
        Ray down{transform().position() + Math::up * 0.1f, -Math::up};
        std::optional<Hit> hit = Physics::RayCast(down, 0.3f, _platformLayers);
        if (!hit)
            return nullptr;
        if (MovingPlatform* platform = MovingPlatform::FetchComponent(&hit->collider->object()))
            return platform;
        RigidBody* body = hit->collider->body();
        return body ? MovingPlatform::FetchComponent(&body->object()) : nullptr;
    }

    void Follow(MovingPlatform* platform)
    {
        _whileCarried.End();
        _curentPlatform = platform;
        if (platform)
            _whileCarried.To(platform->OnMoved, this, &MovingPlatformFollower::OnMovingPlatformMoved);
    }

    void OnMovingPlatformMoved(const MoveFunc& move)
    {
        transform().SetPosition(move(transform().position()));
        _onMoved();
    }

    LayerMask _platformLayers;
    WiredEvent _onMoved;
    Ref<MovingPlatform> _curentPlatform;
    Listening _whileCarried;
};

COMPONENT(MovingPlatformFollower)
    .field("platformLayers", &MovingPlatformFollower::_platformLayers)
    .field("onMoved", &MovingPlatformFollower::_onMoved);

/// Looks below itself again once the level has put everything in its place.
struct OrvanelMovingPlatformFollower : MovingPlatformFollower, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        if (isActiveAndEnabled())
            UpdatePlatform();
        co_return;
    }
};

COMPONENT(OrvanelMovingPlatformFollower).base<MovingPlatformFollower>();

/// Shows some things while a platform moves, and others while it rests.
struct MovingPlatformTransformActivator : Component {
    void OnUpdate() override
    {
        bool isMoving = _platform && _platform->isMoving();
        if (isMoving == _currentState)
            return;
        _currentState = isMoving;
        SetActive(_enableOnMove, isMoving);
        SetActive(_disableOnMove, !isMoving);
    }

    static void SetActive(const std::vector<Ref<SceneObject>>& things, bool active)
    {
        for (const Ref<SceneObject>& thing : std::vector(things))
            if (thing)
                thing->SetActive(active);
    }

    Ref<MovingPlatform> _platform;
    std::vector<Ref<SceneObject>> _enableOnMove;
    std::vector<Ref<SceneObject>> _disableOnMove;
    bool _currentState = false;
};

COMPONENT(MovingPlatformTransformActivator)
    .needs("platform", &MovingPlatformTransformActivator::_platform)
    .field("enableOnMove", &MovingPlatformTransformActivator::_enableOnMove)
    .field("disableOnMove", &MovingPlatformTransformActivator::_disableOnMove);
