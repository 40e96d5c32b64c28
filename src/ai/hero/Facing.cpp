#include "core/utils/FindHero.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "player/PlayerCharacter.h"

// What turns towards something, or goes with the hero. Code never asks for these components, so they have no header.

static SceneObject* HeroObject()
{
    PlayerCharacter* hero = FindHero();
    return hero ? &hero->object() : nullptr;
}

/// Turns about the upright only.
struct RotateLookAt : Component {
    void OnLateUpdate() override
    {
        if (_lookAtTarget)
            LookAt(_lookAtTarget->transform().position());
    }

    void LookAt(Vector3 target)
    {
        Vector3 way = target - transform().position();
        way.y = 0;
        if (!Math::Same(way, Math::zero))
            transform().SetRotation(Math::LookRotation(way));
    }

    Ref<SceneObject> _lookAtTarget;
};

COMPONENT(RotateLookAt).field("lookAtTarget", &RotateLookAt::_lookAtTarget);

struct RotateLookAtPlayer : RotateLookAt {
    void OnLateUpdate() override
    {
        if (!_lookAtTarget)
            _lookAtTarget = HeroObject();
        RotateLookAt::OnLateUpdate();
    }
};

COMPONENT(RotateLookAtPlayer).field("target", &RotateLookAtPlayer::_lookAtTarget);

/// Turns its face to the camera as far as it can about one axis; both are its own directions.
struct RotateToCamera : Component {
    void OnUpdate() override
    {
        Camera* camera = Camera::main();
        if (!camera)
            return;
        Quaternion rotation = transform().rotation();
        Vector3 axis = rotation * _axis;
        Vector3 face = Math::ProjectOnPlane(rotation * _faceNormal, axis);
        Vector3 way = Math::ProjectOnPlane(camera->transform().position() - transform().position(), axis);
        transform().SetRotation(Math::AngleAxis(Math::SignedAngle(face, way, axis), axis) * rotation);
    }

    Vector3 _axis{1, 0, 0};
    Vector3 _faceNormal{0, 1, 0};
};

COMPONENT(RotateToCamera)
    .field("axis", &RotateToCamera::_axis)
    .field("faceNormal", &RotateToCamera::_faceNormal);

/// Goes with the hero from when he is there.
struct ParentToPlayer : Component {
    void OnUpdate() override
    {
        SceneObject* hero = _done ? nullptr : HeroObject();
        if (!hero)
            return;
        _done = true;
        object().SetParent(hero);
        transform().SetLocalPosition(Math::zero);
    }

    bool _done = false;
};

COMPONENT(ParentToPlayer);
