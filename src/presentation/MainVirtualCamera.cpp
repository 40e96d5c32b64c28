#include "presentation/MainVirtualCamera.h"

#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/PerRun.h"

COMPONENT(MainVirtualCamera).field("camera", &MainVirtualCamera::_camera);

static PerRun<Ref<VirtualCamera>> mainCamera;

VirtualCamera* MainVirtualCamera::camera()
{
    return *mainCamera;
}

void MainVirtualCamera::OnStart()
{
    if (!_camera)
        _camera = Get<VirtualCamera>();
    if (!_camera)
        Log::Error(object().path() + ": MainVirtualCamera has no virtual camera");
    *mainCamera = _camera;
}
