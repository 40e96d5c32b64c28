#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

/// Beside a camera: how it orders what is see-through. As if seen from the front unless said otherwise.
struct CameraTransparentSortingMode : Component {
    void OnStart() override
    {
        auto* camera = Get<Camera>();
        if (!camera)
            return;
        camera->sorting = _transparencySortMode;
        if (_transparencySortMode == Camera::Sorting::Axis)
            camera->sortAxis = _customSortAxis;
    }

    Camera::Sorting _transparencySortMode = Camera::Sorting::Axis;
    Vector3 _customSortAxis{0, 0, 1};
};

COMPONENT(CameraTransparentSortingMode)
    .field("transparencySortMode", &CameraTransparentSortingMode::_transparencySortMode)
    .field("customSortAxis", &CameraTransparentSortingMode::_customSortAxis);
