#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Renderer.h"

/// A line from where it hangs to what hangs on it.
struct SpiderThread : Component {
    void OnUpdate() override
    {
        if (_threadBottomTarget)
            _lineRenderer->SetPoint(1, transform().ToLocal(_threadBottomTarget->transform().position()));
    }

    Ref<LineRenderer> _lineRenderer;
    Ref<SceneObject> _threadBottomTarget;
};

COMPONENT(SpiderThread)
    .needs("lineRenderer", &SpiderThread::_lineRenderer)
    .needs("threadBottomTarget", &SpiderThread::_threadBottomTarget);

/// A picture that sticks to a part of a figure, without being below it.
struct DecalBoneFollower : Component {
    void OnStart() override
    {
        _startPositionOffset = transform().position() - _followTarget->transform().position();
    }

    void OnLateUpdate() override
    {
        if (!_followTarget)
            return;
        transform().SetPosition(_followTarget->transform().position() + _startPositionOffset);
        transform().SetRotation(_followTarget->transform().rotation());
    }

    Ref<SceneObject> _followTarget;
    Vector3 _startPositionOffset{0};
};

COMPONENT(DecalBoneFollower).needs("followTarget", &DecalBoneFollower::_followTarget);
