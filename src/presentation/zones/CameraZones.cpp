#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/PlayerMessages.h"
#include "core/utils/FindHero.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/event/Listening.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "engine/tween/Ease.h"
#include "levels/LevelManager.h"
#include "presentation/CameraBrainController.h"
#include "presentation/MainVirtualCamera.h"
#include "presentation/ShearCamera.h"
#include "presentation/zones/ILocalCamera.h"

// Parts of a level that are seen in another way while the hero is there. Code never asks for these, so they have no
// header.

static bool IsLevelBeginning()
{
    return LevelManager::instance() && !LevelManager::isReady();
}

/// Shows its view while something is active.
struct CameraZone : Component, IOrvanelBehaviour {
    /// Or a level would begin with its view.
    void OnCreate() override { _camera->SetEnabled(false); }

    Routine ManualAwake() override
    {
        _activator->OnActiveChanged().Add(this, &CameraZone::OnActiveChanged);
        OnActiveChanged();
        co_return;
    }

    void OnActiveChanged()
    {
        bool isActive = _activator->isActive();
        if (isActive)
            OnActivate();
        else
            OnDeactivate();
        // Where the hero stands when a level begins it is seen at once.
        float duration = isActive ? _cameraInDuration : _cameraOutDuration;
        CameraBrainController::SetBlendTime(IsLevelBeginning() ? 0 : duration);
        CameraBrainController::SetBlendEase(isActive ? _cameraTransitionInEase : _cameraTransitionOutEase);
        _camera->SetEnabled(isActive);
    }

    virtual void OnActivate() {}
    virtual void OnDeactivate() {}

    Ref<IActiveStateProvider> _activator;
    Ref<RigCamera> _camera;
    float _cameraInDuration = 2; // seconds
    Ease _cameraTransitionInEase = Ease::InOutSine;
    float _cameraOutDuration = 2;
    Ease _cameraTransitionOutEase = Ease::InOutSine;
};

COMPONENT(CameraZone)
    .needs("activator", &CameraZone::_activator)
    .needs("camera", &CameraZone::_camera)
    .field("cameraInDuration", &CameraZone::_cameraInDuration)
    .field("cameraTransitionInEase", &CameraZone::_cameraTransitionInEase)
    .field("cameraOutDuration", &CameraZone::_cameraOutDuration)
    .field("cameraTransitionOutEase", &CameraZone::_cameraTransitionOutEase);

// ---- From the edge to the core ----

/// An area of the ground, by its corners: x, and z as y.
struct GroundArea {
    Vector2 least{0}, most{0};

    Vector2 center() const { return (least + most) / 2.f; }
    float halfWidth() const { return (most.x - least.x) / 2; }

    /// Negative inside.
    float DistanceTo(Vector2 point) const
    {
        Vector2 way = glm::abs(point - center()) - (most - least) / 2.f;
        return std::min(std::max(way.x, way.y), 0.f) + glm::length(glm::max(way, Vector2(0)));
    }
    /// The same for the circle that is as wide.
    float DistanceToCircle(Vector2 point) const { return glm::distance(point, center()) - halfWidth(); }
};

/// 1 in the core, 0 outside, and a slope between.
static float ShareOfWayIn(float toCore, float toOutside)
{
    if (toOutside >= 0)
        return 0;
    return toCore <= 0 ? 1 : 1 - toCore / (toCore - toOutside);
}

/// Mixes the view of its own with the usual one: the deeper the hero is in the zone, the more of it is seen. Its camera
/// is a `MixingCamera` above the two.
struct BlendableCameraZone : CameraZone {
    void OnActivate() override
    {
        _zoneCamera->SetEnabled(true);
        _defaultCamera->SetEnabled(true);
        if (!_collider)
            _collider = Get<Collider>();
        _camera->priority = _cameraPriority;

        if (!_mainCameraOutsideZone)
            _mainCameraOutsideZone = FindMainCamera();
        if (!_mainCameraOutsideZone)
            return Log::Error(object().path() + ": Could not find a default camera for blending zone");
        LookLikeMainCamera();
        SetHeroPosition(HeroPosition()); // he may stand still
        _whileActive.To<NPlayerPositionChange, &BlendableCameraZone::OnPlayerPositionChange>(this);
    }

    void OnDeactivate() override
    {
        _whileActive.End();
        _camera->priority = -100;
    }

    void OnDestroy() override
    {
        if (_camera)
            OnDeactivate();
    }

    VirtualCamera* FindMainCamera() const
    {
        auto* place = GetInParents<ILocalCamera>(true);
        VirtualCamera* local = place ? place->localCamera() : nullptr;
        return local ? local : MainVirtualCamera::camera();
    }

    void LookLikeMainCamera()
    {
        VirtualCamera& main = *_mainCameraOutsideZone;
        if (!main.follow)
            return;
        _defaultCamera->follow = main.follow;
        _defaultCamera->transform().SetRotation(main.transform().rotation());
        auto* shear = main.Get<ShearCamera>();
        if (shear && _defaultShear) {
            _defaultShear->SetFieldOfView(shear->fieldOfView());
            _defaultShear->SetHeightAtFocus(shear->heightAtFocus());
        }
    }

    void OnPlayerPositionChange(NPlayerPositionChange& message) { SetHeroPosition(message.position); }

    void SetHeroPosition(Vector3 position)
    {
        _targetBlend = _collider ? Depth({position.x, position.z}) * _maxBlendValue : 0;
    }

    /// How deep in the zone a place is, 0 to 1.
    float Depth(Vector2 place) const
    {
        Bounds bounds = _collider->bounds();
        GroundArea outer{{bounds.min().x, bounds.min().z}, {bounds.max().x, bounds.max().z}};
        Vector2 band = _zoneBlendDistance * Vector2(1, _zoneBlendDistanceVerticalMultiplier);
        GroundArea inner{glm::max(outer.least + band + _zoneOffset, outer.least),
                         glm::min(outer.most - band + _zoneOffset, outer.most)};
        if (dynamic_cast<SphereCollider*>(_collider.get()))
            return ShareOfWayIn(inner.DistanceToCircle(place), outer.DistanceToCircle(place));
        return ShareOfWayIn(inner.DistanceTo(place), outer.DistanceTo(place));
    }

    void OnUpdate() override
    {
        if (IsLevelBeginning())
            _blendDistanceValue = _targetBlend;
        else
            _blendDistanceValue = Math::SmoothDamp(_blendDistanceValue, _targetBlend, _smoothingVelocity,
                                                   _cameraBlendSmoothingTime, Time::delta());
        if (auto* mix = dynamic_cast<MixingCamera*>(_camera.get())) {
            mix->SetWeight(0, _blendDistanceValue);
            mix->SetWeight(1, 1 - _blendDistanceValue);
        }
    }

    Ref<VirtualCamera> _zoneCamera;            // the first below the mixing one
    Ref<VirtualCamera> _mainCameraOutsideZone; // that of the place or of the level unless set
    Ref<VirtualCamera> _defaultCamera;         // the second; takes after the main one
    Ref<ShearCamera> _defaultShear;
    float _maxBlendValue = 0.7f;                    // how much of the zone's view is seen in its core
    float _zoneBlendDistance = 3;                   // from the edge to the core
    float _zoneBlendDistanceVerticalMultiplier = 1; // the same along z, in proportion
    Vector2 _zoneOffset{0};                         // of the core
    int _cameraPriority = 10;
    float _cameraBlendSmoothingTime = 1;
    Ref<Collider> _collider; // the zone: its own unless set. A sphere makes it round

    float _targetBlend = 0;
    float _blendDistanceValue = 0;
    float _smoothingVelocity = 0;
    Listening _whileActive;
};

COMPONENT(BlendableCameraZone)
    .base<CameraZone>()
    .needs("zoneCamera", &BlendableCameraZone::_zoneCamera)
    .field("mainCameraOutsideZone", &BlendableCameraZone::_mainCameraOutsideZone)
    .needs("defaultCamera", &BlendableCameraZone::_defaultCamera)
    .field("defaultShear", &BlendableCameraZone::_defaultShear)
    .field("maxBlendValue", &BlendableCameraZone::_maxBlendValue)
    .field("zoneBlendDistance", &BlendableCameraZone::_zoneBlendDistance)
    .field("zoneBlendDistanceVerticalMultiplier", &BlendableCameraZone::_zoneBlendDistanceVerticalMultiplier)
    .field("zoneOffset", &BlendableCameraZone::_zoneOffset)
    .field("cameraPriority", &BlendableCameraZone::_cameraPriority)
    .field("cameraBlendSmoothingTime", &BlendableCameraZone::_cameraBlendSmoothingTime)
    .field("collider", &BlendableCameraZone::_collider);
