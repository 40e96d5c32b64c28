#include "cutscenes/CutsceneStep.h"
#include "engine/camera/CameraImpulse.h"
#include "engine/object/Describe.h"
#include "engine/run/Answer.h"
#include "presentation/pans/CameraPanner.h"
#include "presentation/pans/CameraPannerManager.h"
#include "presentation/pans/CameraPannerReference.h"

// What the camera does in cutscenes. Code never asks for these components, so they have no header.

/// The camera goes and shows something, comes back, or both with a rest between. A pan that isn't there is passed over.
struct CutsceneCameraPanner : WaitingCutsceneStep {
    Routine Play(IngameCutsceneController&) override
    {
        CameraPanner* panner =
            _cameraReference ? CameraPannerManager::TryGetCameraPanner(_cameraReference->guid()) : nullptr;
        if (!panner || (!_startPann && !_endPann))
            co_return;
        Answer<> shown;
        if (!_endPann)
            panner->StartPanner(shown);
        else if (!_startPann)
            panner->EndPanner(shown);
        else
            panner->Activate(shown);
        co_await shown;
    }

    Ref<CameraPannerReference> _cameraReference;
    bool _startPann = false;
    bool _endPann = false;
};

COMPONENT(CutsceneCameraPanner)
    .base<CutsceneStep>()
    .field("cameraReference", &CutsceneCameraPanner::_cameraReference)
    .field("startPann", &CutsceneCameraPanner::_startPann)
    .field("endPann", &CutsceneCameraPanner::_endPann);

struct CutsceneCameraShake : InstantCutsceneStep {
    void Act(IngameCutsceneController&) override
    {
        if (_impulseSource)
            _impulseSource->Generate(_impulseForce);
    }

    Ref<CameraImpulse> _impulseSource;
    float _impulseForce = 0.2f;
};

COMPONENT(CutsceneCameraShake)
    .base<CutsceneStep>()
    .needs("impulseSource", &CutsceneCameraShake::_impulseSource)
    .field("impulseForce", &CutsceneCameraShake::_impulseForce);
