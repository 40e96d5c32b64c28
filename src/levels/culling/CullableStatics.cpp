#include "levels/culling/CullableStatics.h"

#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "levels/culling/CullableAnimation.h"
#include "levels/culling/CullingSystem.h"

#include <algorithm>

RECORD(BoundingVolume)
    .field("renderers", &BoundingVolume::_renderers)
    .field("animations", &BoundingVolume::_animations)
    .field("drawBelowWaterLine", &BoundingVolume::_drawBelowWaterLine);
COMPONENT(CullableStatics)
    .field("maxLargeVolumes", &CullableStatics::_maxLargeVolumes)
    .field("maxSmallVolumes", &CullableStatics::_maxSmallVolumes)
    .field("volumes", &CullableStatics::_volumes);

static constexpr float LARGE_OBJECT_SIZE = 15;
static constexpr float LONGEST_SHADOW = 2; // for each metre of height

static Bounds Around(const Bounds& one, const Bounds& other)
{
    Vector3 min = glm::min(one.min(), other.min()), max = glm::max(one.max(), other.max());
    return {(min + max) / 2.f, (max - min) / 2.f};
}

static float Longest(const Bounds& box)
{
    return 2 * std::max({box.extents.x, box.extents.y, box.extents.z});
}

// ---- One volume ----

void BoundingVolume::Measure()
{
    bool isFirst = true;
    for (Renderer* each : _renderers) {
        if (!each)
            continue;
        Bounds box = each->bounds();
        if (auto* mesh = dynamic_cast<MeshRenderer*>(each); mesh && mesh->castsShadow) {
            float shadow = 2 * box.extents.y * LONGEST_SHADOW;
            box.extents += Vector3(shadow, 0, shadow);
        }
        _bounds = std::exchange(isFirst, false) ? box : Around(_bounds, box);
    }
}

void BoundingVolume::SetVisible(bool visible)
{
    if (std::exchange(_isInitialised, true) && visible == _isVisible)
        return;
    _isVisible = visible;
    for (Renderer* each : _renderers)
        if (each)
            each->renderingOff = !visible;
    for (CullableAnimation* each : _animations)
        if (each)
            each->SetForceRenderingOff(!visible);
}

// ---- All of them ----

struct Part {
    explicit Part(std::vector<Ref<Renderer>> all)
        : renderers(std::move(all)), box(renderers.front()->bounds())
    {
        for (Renderer* each : renderers)
            box = Around(box, each->bounds());
    }

    /// As far as it can be cut.
    float length() const { return renderers.size() > 1 ? 2 * std::max(box.extents.x, box.extents.z) : 0; }

    /// Keeps one half.
    Part CutOff()
    {
        int axis = box.extents.x > box.extents.z ? 0 : 2;
        auto middle = renderers.begin() + ptrdiff_t(renderers.size() / 2);
        std::nth_element(renderers.begin(), middle, renderers.end(),
                         [axis](const auto& one, const auto& other) {
                             return one->bounds().center[axis] < other->bounds().center[axis];
                         });
        Part other(std::vector<Ref<Renderer>>(middle, renderers.end()));
        renderers.erase(middle, renderers.end());
        *this = Part(std::move(renderers));
        return other;
    }

    std::vector<Ref<Renderer>> renderers;
    Bounds box;
};

/// Cuts the longest part into halves until none is long, or there are as many as may be.
static void AddParts(std::vector<Ref<Renderer>> renderers, int maximum, std::vector<BoundingVolume>& volumes)
{
    if (renderers.empty())
        return;
    std::vector<Part> parts{Part(std::move(renderers))};
    while (int(parts.size()) < maximum) {
        Part& longest = *std::max_element(parts.begin(), parts.end(), [](const Part& one, const Part& other) {
            return one.length() < other.length();
        });
        if (longest.length() <= LARGE_OBJECT_SIZE)
            break;
        Part half = longest.CutOff();
        parts.push_back(std::move(half));
    }
    for (Part& each : parts)
        volumes.emplace_back(std::move(each.renderers));
}

void CullableStatics::Divide()
{
    std::vector<Ref<Renderer>> large, small;
    for (Renderer* each : object().GetAllInChildren<Renderer>(true))
        (Longest(each->bounds()) > LARGE_OBJECT_SIZE ? large : small).push_back(each);
    AddParts(std::move(large), _maxLargeVolumes, _volumes);
    AddParts(std::move(small), _maxSmallVolumes, _volumes);
}

/// Only now everything is where it stays: a part of an open world gets its place after it was enabled.
void CullableStatics::OnStart()
{
    if (_volumes.empty())
        Divide();
    for (BoundingVolume& each : _volumes)
        each.Measure();
    if (!_volumes.empty())
        _combinedVolume.box = _volumes.front().bounds();
    for (const BoundingVolume& each : _volumes)
        _combinedVolume.box = Around(_combinedVolume.box, each.bounds());
    _isStarted = true;
    AddVolumes();
}

void CullableStatics::OnEnable()
{
    if (_isStarted)
        AddVolumes();
}

void CullableStatics::AddVolumes()
{
    if (_volumes.empty())
        return;
    for (BoundingVolume& each : _volumes)
        CullingSystem::AddCullable(each);
    CullingSystem::AddCullable(_combinedVolume);
}

void CullableStatics::OnDisable()
{
    for (BoundingVolume& each : _volumes)
        CullingSystem::RemoveCullable(each);
    CullingSystem::RemoveCullable(_combinedVolume);
}
