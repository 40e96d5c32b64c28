#pragma once

#include "core/bus/Messenger.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/run/RoutineSlot.h"
#include "engine/tween/Ease.h"
#include "movement/mover/MoverContracts.h"

class CameraPanner;
class CameraPannerReference;

/// Who shows the pan of that name?
struct QGetCameraPanner : IMessageTo<std::string> {
    CameraPanner* panner = nullptr;
};

/// Shows something away from the hero through a view of its own. He stands and looks there meanwhile.
///
/// Each request calls back once: when it is done, at once when there was nothing to do, or when a newer one takes its
/// place.
class CameraPanner : public Component, public IOrvanelBehaviour, public IMovementBlocker {
public:
    /// There, a while, and back.
    void Activate(Delegate<> callback = {});
    /// There, to stay.
    void StartPanner(Delegate<> callback = {});
    void EndPanner(Delegate<> callback = {});
    /// Stays where it is just now.
    void ClearActiveTween();

    /// Towards the panner.
    Vector3 GetForward(Vector3 oldPosition, Vector3 oldForward, Vector2 input) override;

    Routine ManualAwake() override;
    void OnDisable() override;

private:
    friend struct Description<CameraPanner>;

    bool isPannedIn() const { return _virtualCamera && _virtualCamera->enabled(); }
    void Run(Routine pan, Delegate<> callback);
    Delegate<> Stop();
    Delegate<> Abandon();
    void Complete();
    void HoldHero(bool isHeld);

    Routine WholePan();
    Routine PanIn();
    Routine PanOut();
    Routine BlendIn();
    Routine BlendOut();

    void OnGetCameraPanner(QGetCameraPanner& query) { query.panner = this; }

    Ref<CameraPannerReference> _cameraIdReference;

    float _cameraInDuration = 2; // seconds, as all of these
    Ease _cameraTransitionInEase = Ease::InOutSine;
    float _fadeInDuration = 3; // in which the darkness behind a dialogue goes
    float _waitDuration = 3;
    float _cameraOutDuration = 2;
    Ease _cameraTransitionOutEase = Ease::InOutSine;
    float _fadeOutDuration = 3; // in which it comes back
    Ref<VirtualCamera> _virtualCamera;

    RoutineSlot _routine;
    Delegate<> _callback; // of the request that the routine serves
    bool _isHoldingHero = false;
};
