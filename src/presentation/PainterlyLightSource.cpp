#include "presentation/PainterlyLightSource.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "engine/run/PerRun.h"
#include "levels/LevelManager.h"

#include <algorithm>

COMPONENT(PainterlyLightSource).base<Light>();

COMPONENT(PainterlyLightSourceManager)
    .field("numLights", &PainterlyLightSourceManager::_numLights)
    .field("customCamera", &PainterlyLightSourceManager::_customCamera);

static const Vector4 noLight(999, 999, 999, 0);
static const ValueName lightSources("_GlobalLightSources"), screenPositions("_GlobalLightScreenPositions");

static PerRun<std::vector<PainterlyLightSource*>> allLights;

const std::vector<PainterlyLightSource*>& PainterlyLightSource::lights()
{
    return *allLights;
}

bool PainterlyLightSource::AddLight()
{
    if (std::find(allLights->begin(), allLights->end(), this) != allLights->end())
        return false;
    allLights->push_back(this);
    return true;
}

bool PainterlyLightSource::RemoveLight()
{
    return std::erase(*allLights, this) > 0;
}

void PainterlyLightSource::OnEnable()
{
    Light::OnEnable();
    AddLight();
}

void PainterlyLightSource::OnDisable()
{
    Light::OnDisable();
    RemoveLight();
}

Vector4 PainterlyLightSource::GetLight() const
{
    return {transform().position(), intensity * transform().localScale().x};
}

void PainterlyLightSourceManager::ResetShaders()
{
    ShaderValues::global().SetArray(lightSources, std::vector(size_t(std::max(_numLights, 0)), noLight));
}

void PainterlyLightSourceManager::OnLateUpdate()
{
    if (!LevelManager::hasInstance() || LevelManager::isReady())
        UpdateLightPositions();
}

void PainterlyLightSourceManager::UpdateLightPositions()
{
    const Camera* camera = _customCamera ? _customCamera.get() : Camera::main();
    if (!camera)
        return;

    _sortedLights.clear();
    for (const PainterlyLightSource* each : PainterlyLightSource::lights()) {
        Vector4 light = each->GetLight();
        Vector3 place = camera->WorldToViewport(Vector3(light));
        float distance = glm::distance(Vector2(place), Vector2(0.5f));
        // Those behind the camera come last, and so does what has no place at all: each can be compared.
        bool isBefore = place.z > 0 && std::isfinite(distance);
        _sortedLights.push_back({isBefore ? distance : std::numeric_limits<float>::max(), light});
    }
    std::stable_sort(_sortedLights.begin(), _sortedLights.end(),
                     [](const Seen& a, const Seen& b) { return a.distance < b.distance; });

    std::vector<Vector4> places(size_t(std::max(_numLights, 0)), noLight), pixels;
    for (size_t i = 0; i < std::min(places.size(), _sortedLights.size()); ++i)
        places[i] = _sortedLights[i].light;
    for (const Vector4& each : places)
        pixels.emplace_back(camera->WorldToScreen(Vector3(each)), 0);
    ShaderValues::global().SetArray(lightSources, std::move(places));
    ShaderValues::global().SetArray(screenPositions, std::move(pixels));
}
