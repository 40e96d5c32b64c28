#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

/// Beside a camera: how it orders what it sees. What is see-through, as if seen from the front unless said otherwise.
struct CameraTransparentSortingMode : Component {
    void OnStart() override
    {
        auto* camera = Get<Camera>();
        if (!camera)
            return;
        camera->sorting = _transparencySortMode;
        if (_transparencySortMode == Camera::Sorting::Axis)
            camera->sortAxis = _customSortAxis;
        camera->opaqueSorting = _opaqueSortMode;
    }

    Camera::Sorting _transparencySortMode = Camera::Sorting::Axis;
    Vector3 _customSortAxis{0, 0, 1};
    Camera::OpaqueSorting _opaqueSortMode = Camera::OpaqueSorting::Default;
};

COMPONENT(CameraTransparentSortingMode)
    .field("transparencySortMode", &CameraTransparentSortingMode::_transparencySortMode)
    .field("customSortAxis", &CameraTransparentSortingMode::_customSortAxis)
    .field("opaqueSortMode", &CameraTransparentSortingMode::_opaqueSortMode);
