#include "presentation/ShearCamera.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"

#include <cmath>

COMPONENT(ShearFramingTransposer)
    .base<CameraFraming>()
    .field("horisontalAngle", &ShearFramingTransposer::horisontalAngle)
    .field("verticalAngle", &ShearFramingTransposer::verticalAngle);

COMPONENT(ShearCamera).base<CameraStage>().field("targetForward", &ShearCamera::targetForward);

static float HalfTangent(float fieldOfView)
{
    return std::tan(glm::radians(fieldOfView) / 2);
}

void ShearFramingTransposer::Validate()
{
    auto atLeast = [](float& value, float least) { value = std::max(value, least); };
    atLeast(distance, 0.01f);
    atLeast(deadZoneDepth, 0);
    atLeast(groupSize, 0.001f);
    atLeast(maxDollyIn, 0);
    atLeast(maxDollyOut, 0);
    atLeast(distanceRange.x, 0);
    atLeast(distanceRange.y, distanceRange.x);
    atLeast(fieldOfViewRange.x, 1);
    fieldOfViewRange.y = Math::Clamp(fieldOfViewRange.y, fieldOfViewRange.x, 179);
    atLeast(orthographicSizeRange.x, 0.01f);
    atLeast(orthographicSizeRange.y, orthographicSizeRange.x);
    place = glm::clamp(place, -0.5f, 1.5f);
    deadZone = glm::clamp(deadZone, 0.f, 2.f);
    softZone = glm::clamp(softZone, deadZone, Vector2(2));
    bias = glm::clamp(bias, -0.5f, 0.5f);
}

static Rect Around(Vector2 center, Vector2 size)
{
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

Rect ShearFramingTransposer::softGuideRect() const
{
    return Around(place, deadZone);
}

Rect ShearFramingTransposer::hardGuideRect() const
{
    return Around(place + bias * (softZone - deadZone), softZone);
}

void ShearFramingTransposer::SetSoftGuideRect(Rect rect)
{
    deadZone = rect.size();
    place = rect.center();
    Validate();
}

void ShearFramingTransposer::SetHardGuideRect(Rect rect)
{
    softZone = glm::clamp(rect.size(), 0.f, 2.f);
    deadZone = glm::min(deadZone, softZone);
    Vector2 room = softZone - deadZone, way = rect.center() - place;
    for (int i : {0, 1})
        bias[i] = room[i] < 0.0001f ? 0 : way[i] / room[i];
    Validate();
}

ShearFramingTransposer& ShearFramingTransposer::Of(SceneObject& camera)
{
    auto* known = camera.Get<ShearFramingTransposer>();
    return known ? *known : camera.Add<ShearFramingTransposer>();
}

float ShearCamera::fieldOfView() const
{
    auto* camera = Get<VirtualCamera>();
    return camera ? camera->lens.fieldOfView : Lens().fieldOfView;
}

void ShearCamera::SetFieldOfView(float degrees)
{
    auto* camera = Get<VirtualCamera>();
    if (!camera)
        return;
    float height = heightAtFocus();
    camera->lens.fieldOfView = degrees;
    SetHeightAtFocus(height);
}

float ShearCamera::heightAtFocus() const
{
    return 2 * framing().distance * HalfTangent(fieldOfView());
}

void ShearCamera::SetHeightAtFocus(float height)
{
    framing().distance = height / 2 / HalfTangent(fieldOfView());
}

void ShearCamera::Apply(VirtualCamera&, CameraState& state, float)
{
    Quaternion turn = glm::inverse(state.rotation) * Math::LookRotation(targetForward);
    Vector3 euler = glm::radians(Math::ToEuler(turn));
    float tangent = HalfTangent(state.lens.fieldOfView);
    Camera* shown = Camera::main();
    float aspect = shown ? shown->aspect() : 16 / 9.f;
    state.lens.shift = {-std::tan(euler.y) / tangent / (2 * aspect), -0.5f * std::tan(-euler.x) / tangent};
    state.correction = state.correction * turn;
}
