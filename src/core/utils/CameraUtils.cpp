#include "core/utils/CameraUtils.h"

#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <utility>
#include <vector>

struct CullingState {
    std::vector<std::pair<std::string, LayerMask>> masks;
    Ref<Camera> camera; // that has the mask
};

static PerRun<CullingState> state;

static auto FindMask(const std::string& maskId)
{
    return std::find_if(state->masks.begin(), state->masks.end(),
                        [&](const auto& each) { return each.first == maskId; });
}

static void UpdateMainCameraCulling()
{
    if (state->camera)
        state->camera->cullingMask = {}; // it may not be the main one any more
    state->camera = Camera::main();
    if (state->camera && !state->masks.empty())
        state->camera->cullingMask = state->masks.back().second;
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
    Camera* camera = Camera::main();
    if (!camera)
        return false;
    Vector3 place = camera->WorldToViewport(worldPosition);
    auto isInside = [&](float share) { return share >= -offscreenPadding && share <= 1 + offscreenPadding; };
    return isInside(place.x) && isInside(place.y);
}

float CameraUtils::DistanceFromScreenCenter(Vector3 worldPosition)
{
    Camera* camera = Camera::main();
    return camera ? glm::distance(Vector2(camera->WorldToViewport(worldPosition)), Vector2(0.5f)) : 0;
}

Vector3 CameraUtils::ScreenToWorldPosition(Vector2 screenPosition, float zDepth)
{
    Camera* camera = Camera::main();
    if (!camera)
        return Math::zero;
    Ray ray = camera->ScreenRay(screenPosition);
    float distance = (zDepth - ray.origin.z) / ray.direction.z;
    return distance > 0 && distance < camera->farClip * 1e3f ? ray.At(distance) : Math::zero;
}
