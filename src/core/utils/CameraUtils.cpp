#include "core/utils/CameraUtils.h"

#include "engine/render/Camera.h"
#include "engine/run/PerRun.h"

#include <algorithm>
#include <utility>
#include <vector>

static PerRun<std::vector<std::pair<std::string, LayerMask>>> cullingMasks;

static auto FindMask(const std::string& maskId)
{
    return std::find_if(cullingMasks->begin(), cullingMasks->end(), [&](const auto& each) { return each.first == maskId; });
}

static void UpdateMainCameraCulling()
{
    if (Camera* camera = Camera::main())
        camera->cullingMask = cullingMasks->empty() ? LayerMask{} : cullingMasks->back().second;
}

void CameraUtils::SetCulling(const std::string& maskId, LayerMask cullingMask)
{
    if (auto known = FindMask(maskId); known != cullingMasks->end())
        known->second = cullingMask;
    else
        cullingMasks->emplace_back(maskId, cullingMask);
    UpdateMainCameraCulling();
}

void CameraUtils::ResetCulling(const std::string& maskId)
{
    auto known = FindMask(maskId);
    if (known == cullingMasks->end())
        return;
    cullingMasks->erase(known);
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
