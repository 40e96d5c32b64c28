/*
 * Decides which camera counts as the main one, puts the culling mask in force on it, and converts
 * between world and picture. Each change of the camera or of the masks ends in
 * UpdateMainCameraCulling, which moves the mask to the right camera. The measuring functions ask
 * mainCamera anew each time and return false, 0 or the origin when there is none.
 */
#include "core/utils/CameraUtils.h"

#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {
struct State {
    // In the order in which they were first asked for; the last one is in force. A map would lose
    // that order.
    std::vector<std::pair<std::string, LayerMask>> masks;
    Ref<Camera> masked;
    Ref<Camera> chosen;
    float screenHeightOfOneWorldMeter = -1;
};
} // namespace

static PerRun<State> state;

Camera* CameraUtils::mainCamera()
{
    return state->chosen ? state->chosen.get() : Camera::main();
}

static auto FindMask(const std::string& maskId)
{
    return std::find_if(state->masks.begin(), state->masks.end(),
                        [&](const auto& each) { return each.first == maskId; });
}

static void UpdateMainCameraCulling()
{
    // The camera that had the mask gets the default back first. When it is still the main one, the
    // lines below set its mask again.
    if (state->masked)
        state->masked->cullingMask = {}; // it may not be the main one any more
    state->masked = CameraUtils::mainCamera();
    if (state->masked && !state->masks.empty())
        state->masked->cullingMask = state->masks.back().second;
}

void CameraUtils::SetMainCamera(Camera* camera)
{
    state->chosen = camera;
    UpdateMainCameraCulling();
}

void CameraUtils::SetCulling(const std::string& maskId, LayerMask cullingMask)
{
    if (auto known = FindMask(maskId); known != state->masks.end())
        known->second = cullingMask;
    else
        state->masks.emplace_back(maskId, cullingMask);
    UpdateMainCameraCulling();
}

void CameraUtils::ResetCulling(const std::string& maskId)
{
    auto known = FindMask(maskId);
    if (known == state->masks.end())
        return;
    state->masks.erase(known);
    UpdateMainCameraCulling();
}

bool CameraUtils::IsOnScreen(Vector3 worldPosition, float offscreenPadding)
{
    const Camera* camera = mainCamera();
    if (!camera)
        return false;
    Vector3 place = camera->WorldToViewport(worldPosition);
    // With a padding of 0.1, shares from -0.1 to 1.1 count as inside.
    auto isInside = [&](float share) { return share >= -offscreenPadding && share <= 1 + offscreenPadding; };
    return isInside(place.x) && isInside(place.y);
}

bool OnScreenChecker::isOnScreen(const Transform& transform)
{
    const Camera* camera = CameraUtils::mainCamera();
    if (!camera)
        return false;
    Vector3 place = camera->WorldToViewport(transform.position());
    return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
}

float CameraUtils::DistanceFromScreenCenter(Vector3 worldPosition)
{
    const Camera* camera = mainCamera();
    // The conversion to Vector2 drops the depth. The centre gives 0, the middle of an edge 0.5 and
    // a corner about 0.71.
    return camera ? glm::distance(Vector2(camera->WorldToViewport(worldPosition)), Vector2(0.5f)) : 0;
}

Vector3 CameraUtils::ScreenToWorldPosition(Vector2 screenPosition, float zDepth)
{
    return ScreenToWorldPosition(screenPosition, {0, 0, zDepth}, -Math::forward);
}

Vector3 CameraUtils::ScreenToWorldPosition(Vector2 screenPosition, Vector3 pointOnPlane, Vector3 normal)
{
    const Camera* camera = mainCamera();
    if (!camera)
        return Math::zero;
    Ray ray = camera->ScreenRay(screenPosition);
    // How far along the ray the plane lies: from z = -10 straight along +z to the plane z = 0 it
    // is 10, whichever way the normal points. A ray parallel to the plane divides by zero, and the
    // infinity or NaN fails the test below, as does a plane behind the origin.
    float distance = glm::dot(pointOnPlane - ray.origin, normal) / glm::dot(ray.direction, normal);
    return distance > 0 && distance < camera->farClip * 1e3f ? ray.At(distance) : Math::zero;
}

float CameraUtils::GetScreenHeightOfOneWorldMeter(Vector3 position)
{
    const Camera* camera = mainCamera();
    return camera ? GetScreenHeightOfOneWorldMeter(*camera, position) : 0;
}

float CameraUtils::GetScreenHeightOfOneWorldMeter(const Camera& camera, Vector3 position)
{
    // Kept for any camera that is asked about, not just the main one. When the overload above
    // finds no camera it returns 0 and leaves the kept value alone.
    state->screenHeightOfOneWorldMeter =
        glm::distance(camera.WorldToScreen(position), camera.WorldToScreen(position + Math::up));
    return state->screenHeightOfOneWorldMeter;
}

float CameraUtils::currentScreenHeightOfOneWorldMeter()
{
    return state->screenHeightOfOneWorldMeter;
}
