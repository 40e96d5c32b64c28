#include "core/messages/PlayerMessages.h"
#include "core/utils/HeroVolume.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"

/// A trigger volume with a view of its own: it follows the hero, and looks the farther over the valley the nearer he
/// is to the middle.
struct CameraValleyPanner : HeroVolume<> {
    void OnCreate() override
    {
        if (_virtualCamera)
            _virtualCamera->SetEnabled(false);
    }

    void OnHeroEnter() override { SetActive(true); }
    void OnHeroExit() override { SetActive(false); }

    void OnLateUpdate() override
    {
        if (!isHeroHere())
            return;
        Vector3 way = _targetPos - transform().position();
        way.y = 0;
        float share = _distanceMax > 0 ? std::clamp(glm::length(way) / _distanceMax, 0.f, 1.f) : 1;
        Vector2 offset = _offsetValueMax * _offsetCurve.At(1 - share);
        _virtualCameraTarget->transform().SetPosition(_targetPos + Vector3(offset, 0));
    }

    void SetActive(bool isActive)
    {
        _whileActive.End();
        if (isActive)
            _whileActive.To<NPlayerPositionChange, &CameraValleyPanner::OnPlayerPositionChange>(this);
        if (_virtualCamera)
            _virtualCamera->SetEnabled(isActive);
    }

    void OnPlayerPositionChange(NPlayerPositionChange& message) { _targetPos = message.position; }

    float _distanceMax = 0;
    Vector2 _offsetValueMax{5, 10};
    Curve _offsetCurve; // over 0, at the rim, to 1, in the middle
    Ref<SceneObject> _virtualCameraTarget;
    Ref<VirtualCamera> _virtualCamera;

    Vector3 _targetPos{0};
    Listening _whileActive;
};

COMPONENT(CameraValleyPanner)
    .field("distanceMax", &CameraValleyPanner::_distanceMax)
    .field("offsetValueMax", &CameraValleyPanner::_offsetValueMax)
    .field("offsetCurve", &CameraValleyPanner::_offsetCurve)
    .needs("virtualCameraTarget", &CameraValleyPanner::_virtualCameraTarget)
    .field("virtualCamera", &CameraValleyPanner::_virtualCamera);
