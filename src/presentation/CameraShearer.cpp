/*
 * Skews a camera's view without turning the camera: the picture is shifted and the camera moved
 * aside to match, so that the point of focus keeps its place. CameraShearer does this from two
 * angles and the height seen at the focus, when TriggerUpdate is called, for a plain camera, a
 * virtual one or both. VirtualCameraShearer stores no angles: it works them out from the lens, and
 * brings lens shift and framing offset into step again whenever angles, distance or field of view
 * are set.
 */
#include "presentation/CameraShearer.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "presentation/ShearCamera.h"

#include <cmath>
#include <sstream>

RECORD(CameraShearerData)
    .field("verticalAngle", &CameraShearerData::verticalAngle)
    .field("horisontalAngle", &CameraShearerData::horisontalAngle)
    .field("fov", &CameraShearerData::fov)
    .field("heightAtFocus", &CameraShearerData::heightAtFocus);

COMPONENT(CameraShearer)
    .field("verticalAngle", &CameraShearer::_verticalAngle)
    .field("horisontalAngle", &CameraShearer::_horisontalAngle)
    .field("heightAtFocus", &CameraShearer::_heightAtFocus)
    .field("camera", &CameraShearer::_camera)
    .field("virtualCamera", &CameraShearer::_virtualCamera)
    .field("setVirtualCameraTransfposer", &CameraShearer::_setVirtualCameraTransfposer);

COMPONENT(CameraShearerGizmo)
    .field("camera", &CameraShearerGizmo::_camera)
    .field("virtualCamera", &CameraShearerGizmo::_virtualCamera);

COMPONENT(VirtualCameraShearer).field("fovSetHeight", &VirtualCameraShearer::_fovSetHeight);

static float Tan(float degrees)
{
    return std::tan(glm::radians(degrees));
}

static float MainAspect()
{
    Camera* camera = Camera::main();
    return camera ? camera->aspect() : 1;
}

void CameraShearerData::SetData(const CameraShearer& shearer)
{
    *this = {shearer.verticalAngle(), shearer.horisontalAngle(), shearer.fov(), shearer.heightAtFocus()};
}

CameraShearerData CameraShearerData::Lerp(const CameraShearerData& from, const CameraShearerData& to, float t)
{
    // Angles are blended as plain numbers, not the short way round: halfway from 350 to 10 is 180.
    return {Math::Lerp(from.verticalAngle, to.verticalAngle, t),
            Math::Lerp(from.horisontalAngle, to.horisontalAngle, t), Math::Lerp(from.fov, to.fov, t),
            Math::Lerp(from.heightAtFocus, to.heightAtFocus, t)};
}

std::string CameraShearerData::ToText() const
{
    std::ostringstream text;
    text << "verticalAngle = " << verticalAngle << ", horisontalAngle = " << horisontalAngle
         << ", fov = " << fov << ", heightAtFocus = " << heightAtFocus;
    return text.str();
}

// ---- The shearer ----

float CameraShearer::fov() const
{
    // The plain camera comes first when both are set; SetFov writes to both, which keeps them
    // equal.
    if (_camera)
        return _camera->fieldOfView;
    if (_virtualCamera)
        return _virtualCamera->lens.fieldOfView;
    return Camera::main() ? Camera::main()->fieldOfView : 90;
}

void CameraShearer::SetFov(float degrees)
{
    if (_camera)
        _camera->fieldOfView = degrees;
    if (_virtualCamera)
        _virtualCamera->lens.fieldOfView = degrees;
}

void CameraShearer::SetValues(const CameraShearerData& data)
{
    _verticalAngle = data.verticalAngle;
    _horisontalAngle = data.horisontalAngle;
    _heightAtFocus = data.heightAtFocus;
    // Only the field of view reaches the cameras here. The angles and the height take effect at
    // the next TriggerUpdate.
    SetFov(data.fov);
}

void CameraShearer::TriggerUpdate()
{
    if (!_camera)
        _camera = GetInChildren<Camera>(true);
    if (!_virtualCamera)
        _virtualCamera = GetInChildren<VirtualCamera>(true);
    if (_camera)
        ShearCameraItself();
    if (_virtualCamera)
        ShearVirtualCamera();
}

void CameraShearer::ShearCameraItself()
{
    // The distance at which the view is exactly _heightAtFocus high: a height of 10 at 90 degrees
    // gives 10 / 2 / 1 = 5.
    float distance = _heightAtFocus / 2 / Tan(fov() / 2);
    // Comes before the projection is read, so that the shear is laid on the reset matrix and not
    // on the last sheared one.
    _camera->ResetProjection();
    Vector3 position;
    _camera->SetProjection(Sheer(_camera->projection(), _horisontalAngle, _verticalAngle, distance,
                                 _camera->aspect(), fov(), position));
    _camera->transform().SetLocalPosition(position);
}

void CameraShearer::ShearVirtualCamera()
{
    Vector2 shear(Tan(_horisontalAngle), Tan(_verticalAngle));
    float half = _heightAtFocus / 2;
    Vector3 offset{shear.x * half * MainAspect(), shear.y * half,
                   -half / Tan(_virtualCamera->lens.fieldOfView / 2)};
    _virtualCamera->transform().SetPosition(transform().ToWorld(offset));
    if (_setVirtualCameraTransfposer) {
        _virtualCamera->follow = &object();
        auto* follow = _virtualCamera->Get<CameraFollow>();
        if (!follow) {
            follow = &_virtualCamera->object().Add<CameraFollow>();
            follow->turnsWithTarget = true;
        }
        // The same offset as was just used for the position, so that following the shearer keeps
        // the camera where it was put.
        follow->offset = offset;
    }
    _virtualCamera->lens.shift = shear * -0.5f;
}

Matrix4 CameraShearer::Sheer(Matrix4 projection, float horizontal, float vertical, float distance,
                             float aspect, float fov, Vector3& cameraPosition)
{
    // With 45 degrees across, a field of view of 90, distance 5 and aspect 1, the entry is -1 and
    // the camera steps 5 aside, half the view's width at the focus. Both shifts are the same share
    // of the view and cancel out there.
    projection[2][0] = -Tan(horizontal);
    projection[2][1] = -Tan(vertical);
    float half = distance * Tan(fov / 2);
    cameraPosition = {Tan(horizontal) * half * aspect, Tan(vertical) * half, -distance};
    return projection;
}

void CameraShearer::OnDisable()
{
    if (_camera)
        _camera->ResetProjection();
}

float CameraShearerGizmo::heightAtFocus() const
{
    // Without something to follow there is no distance to measure, so a fixed height stands in.
    if (!_virtualCamera || !_virtualCamera->follow)
        return 10;
    return 2 * Tan(_virtualCamera->lens.fieldOfView / 2) *
           glm::distance(_virtualCamera->transform().position(),
                         _virtualCamera->follow->transform().position());
}

// ---- Angles for a framing camera ----

VirtualCamera& VirtualCameraShearer::virtualCamera() const
{
    // Adds the camera when there is none, so even the const getters that come through here can
    // change the object.
    auto* known = Get<VirtualCamera>();
    return known ? *known : object().Add<VirtualCamera>();
}

ShearFramingTransposer& VirtualCameraShearer::framing() const
{
    return ShearFramingTransposer::Of(object());
}

Vector2 VirtualCameraShearer::angles() const
{
    const Lens& lens = virtualCamera().lens;
    // Undoes SetAngles step by step, so it needs the same field of view and main camera aspect as
    // when the shift was set.
    Vector2 shear = lens.shift * -2.f * Vector2(MainAspect(), 1) * Tan(lens.fieldOfView / 2);
    return glm::degrees(glm::atan(shear));
}

void VirtualCameraShearer::SetAngles(Vector2 degrees)
{
    Lens& lens = virtualCamera().lens;
    Vector2 shear(Tan(degrees.x), Tan(degrees.y));
    // With 45 degrees across, a field of view of 90 and aspect 2, the shift is 1 / 1 / (-2 * 2) =
    // -0.25, and angles() gets 45 back from it. At distance 8 the offset is 8.
    lens.shift = shear / Tan(lens.fieldOfView / 2) / (-2.f * Vector2(MainAspect(), 1));
    framing().offset = Vector3(shear * distance(), 0);
}

float VirtualCameraShearer::distance() const
{
    return framing().distance;
}

void VirtualCameraShearer::SetDistance(float distance)
{
    Vector2 kept = angles();
    framing().distance = distance;
    // The offset grows with the distance, so it has to be worked out anew for the same angles.
    SetAngles(kept);
}

float VirtualCameraShearer::heightAtFocus() const
{
    return 2 * distance() * Tan(fov() / 2);
}

void VirtualCameraShearer::SetHeightAtFocus(float height)
{
    SetDistance(height / 2 / Tan(fov() / 2));
}

float VirtualCameraShearer::fov() const
{
    return virtualCamera().lens.fieldOfView;
}

void VirtualCameraShearer::SetFov(float degrees)
{
    // Angles and height both depend on the field of view, so they are read before it changes.
    Vector2 kept = angles();
    float height = heightAtFocus();
    virtualCamera().lens.fieldOfView = degrees;
    // Keeps the height by moving the camera: from 90 to 60 degrees, a distance of 5 becomes about
    // 8.66 and the height stays 10. With _fovSetHeight the distance stays and the height changes
    // instead.
    if (!_fovSetHeight)
        framing().distance = height / 2 / Tan(degrees / 2);
    SetAngles(kept);
}
