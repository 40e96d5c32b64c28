#include "presentation/ClearSight.h"

#include "engine/animation/Animator.h"
#include "engine/camera/TargetGroup.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Time.h"
#include "presentation/MainVirtualCamera.h"

#include <algorithm>

COMPONENT(ClearSight)
    .order(10001) // when the camera is in its place
    .field("height", &ClearSight::height)
    .field("width", &ClearSight::width)
    .field("opacity", &ClearSight::opacity)
    .field("figureOpacity", &ClearSight::figureOpacity)
    .field("closest", &ClearSight::closest)
    .field("fadeTime", &ClearSight::fadeTime)
    .field("largestSize", &ClearSight::largestSize)
    .field("kept", &ClearSight::kept);

/// Who is behind a figure: his middle, and how far he reaches aside.
static const ValueName opening("_Opening");

/// Whether a line from `from` along `way` meets the box before its end.
static bool Meets(const Bounds& box, Vector3 from, Vector3 way)
{
    Vector3 center = from + way / 2.f - box.center, half = glm::abs(way) / 2.f;
    if (glm::any(glm::greaterThan(glm::abs(center), box.extents + half)))
        return false;
    Vector3 across = glm::abs(glm::cross(way, center));
    Vector3 e = box.extents, w = glm::abs(way);
    return across.x <= e.y * w.z + e.z * w.y && across.y <= e.x * w.z + e.z * w.x &&
           across.z <= e.x * w.y + e.y * w.x;
}

/// The same for a triangle: from either side, or only if it faces the line at least so much.
static bool Meets(Vector3 a, Vector3 b, Vector3 c, Vector3 from, Vector3 way, float facing = 0)
{
    Vector3 u = b - a, v = c - a, normal = glm::cross(way, v);
    float size = glm::dot(u, normal);
    if (std::abs(size) < 1e-9f)
        return false;
    float alongU = glm::dot(from - a, normal) / size;
    Vector3 other = glm::cross(from - a, u);
    float alongV = glm::dot(way, other) / size, share = glm::dot(v, other) / size;
    return alongU >= 0 && alongV >= 0 && alongU + alongV <= 1 && share > 0 && share < 1 &&
           (facing > 0 ? size : std::abs(size)) >= facing * glm::length(way) * glm::length(glm::cross(u, v));
}

static bool Meets(const Mesh& mesh, Vector3 from, Vector3 way, float facing)
{
    const std::vector<uint32_t>& corners = mesh.indices();
    auto at = [&](size_t i) { return mesh.vertices()[corners[i]].position; };
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
        if (Meets(at(i), at(i + 1), at(i + 2), from, way, facing))
            return true;
    return false;
}

static bool Meets(const MeshRenderer& thing, Vector3 from, Vector3 way, float facing = 0)
{
    const Transform& place = thing.transform();
    Vector3 start = place.ToLocal(from);
    return thing.mesh && Meets(*thing.mesh, start, place.ToLocal(from + way) - start, facing);
}

/// Lines turn their flat side to the camera.
static bool Meets(const LineRenderer& line, Vector3 from, Vector3 way)
{
    const Transform& place = line.transform();
    Vector3 eye = place.ToLocal(from), sight = place.ToLocal(from + way) - eye;
    for (size_t i = 0; i + 1 < line.points.size(); ++i) {
        Vector3 start = line.points[i], along = line.points[i + 1] - start;
        Vector3 side = Math::Normalize(glm::cross(along, eye - start)) * (line.width / 2);
        Vector3 corners[] = {start - side, start + side, start + along - side, start + along + side};
        if (Meets(corners[0], corners[1], corners[2], eye, sight) ||
            Meets(corners[3], corners[1], corners[2], eye, sight))
            return true;
    }
    return false;
}

static bool Meets(const Renderer& thing, Vector3 from, Vector3 way)
{
    if (auto* line = dynamic_cast<const LineRenderer*>(&thing))
        return Meets(*line, from, way);
    return Meets(static_cast<const MeshRenderer&>(thing), from, way);
}

/// Of what can grow pale; else none.
static Color* ColorOf(Renderer& thing)
{
    if (auto* solid = dynamic_cast<MeshRenderer*>(&thing))
        return &solid->color;
    auto* line = dynamic_cast<LineRenderer*>(&thing);
    return line ? &line->color : nullptr;
}

/// Whether something belongs to whom the view follows, alone or in a group. So does a figure on the same spot: it is
/// shown in his place.
static bool IsFollowed(const SceneObject& object, const Animator* body, const SceneObject& followed)
{
    auto isOf = [&](const SceneObject& somebody) {
        if (object.IsBelow(somebody))
            return true;
        constexpr float sameSpot = 0.4f;
        if (!body)
            return false;
        return Math::FlatDistance(body->transform().position(), somebody.transform().position()) < sameSpot;
    };
    auto* group = followed.Get<TargetGroup>();
    return isOf(followed) ||
           (group && std::any_of(group->members.begin(), group->members.end(),
                                 [&](const auto& each) { return each.target && isOf(*each.target); }));
}

static bool IsOn(LayerMask layers, const SceneObject* object)
{
    while (object && !layers.Has(object->layer()))
        object = object->parent();
    return object;
}

/// Whether somebody stands on it: something level is met just below his feet, or a step before him. So it isn't a tree
/// whose branches hang around him.
static bool IsUnderfoot(const Renderer& thing, const Bounds& box, Vector3 feet, Vector3 ahead)
{
    auto* solid = dynamic_cast<const MeshRenderer*>(&thing);
    if (!solid)
        return false;
    constexpr float step = 0.6f, ankle = 0.25f, below = 0.35f, level = 0.87f;
    Vector3 aside = Math::Normalize(Math::Flat(ahead)) * step, down = Math::up * -(ankle + below);
    for (Vector3 from : {feet, feet + aside})
        if (Meets(box, from + Math::up * ankle, down) && Meets(*solid, from + Math::up * ankle, down, level))
            return true;
    return false;
}

void ClearSight::OnLateUpdate()
{
    VirtualCamera* view = MainVirtualCamera::camera();
    for (Pale& each : _pale)
        each.wanted = 1;
    if (view && view->follow)
        FindWhatIsInTheWay(*view->follow);

    float step = fadeTime > 0 ? Time::delta() / fadeTime : 1;
    for (Pale& each : _pale) {
        each.share = Math::MoveTowards(each.share, each.wanted, step);
        if (each.renderer)
            ColorOf(*each.renderer)->a = each.alpha * each.share;
        if (each.renderer && each.share == 1)
            each.renderer->overrides.Remove(opening);
    }
    std::erase_if(_pale,
                  [](const Pale& each) { return !each.renderer || (each.wanted == 1 && each.share == 1); });
}

void ClearSight::FindWhatIsInTheWay(const SceneObject& followed)
{
    constexpr float bodyDepth = 0.3f; // nothing so close is in front of anybody
    Vector3 seen = followed.transform().position() + Math::up * height;
    Vector3 eye = transform().position(), aside = transform().right() * (width / 2);
    Vector3 ways[] = {seen - eye, seen + aside - eye, seen - aside - eye};
    for (Vector3& way : ways)
        way *= std::max(0.f, 1 - bodyDepth / std::max(glm::length(way), bodyDepth));

    Vector4 hidden{followed.transform().position() + Math::up * (height * 0.7f), height * 0.38f};

    for (Renderer* each : Renderer::all()) {
        Bounds box = each->bounds();
        if (glm::any(glm::greaterThan(box.extents * 2.f, Vector3(largestSize))))
            continue;
        bool isClose = glm::distance(eye, glm::clamp(eye, box.min(), box.max())) < closest;
        if (!isClose &&
            std::none_of(std::begin(ways), std::end(ways), [&](Vector3 way) { return Meets(box, eye, way); }))
            continue;
        const auto* body = each->GetInParents<Animator>();
        if (!ColorOf(*each) || IsFollowed(each->object(), body, followed))
            continue;
        if (!isClose && IsOn(kept, &each->object()))
            continue;
        // The room or the bridge that he is on stays whole, up to its edge.
        if (IsUnderfoot(*each, box, followed.transform().position(), transform().forward()))
            continue;
        // Who only stands beside him stays whole.
        Vector3* end = body ? std::begin(ways) + 1 : std::end(ways);
        auto isMet = [&](Vector3 way) { return Meets(*each, eye, way); };
        if (!isClose && std::none_of(std::begin(ways), end, isMet))
            continue;
        if (!body) {
            Fade(*each, isClose ? 0 : opacity);
            if (!isClose)
                continue;
            // So does what hangs on it: a lamp's light without its post is only a blot.
            for (Renderer* part : each->object().GetAllInChildren<Renderer>())
                if (!part->GetInParents<Animator>())
                    Fade(*part, 0);
            continue;
        }
        // As one, not limb by limb.
        for (Renderer* part : body->object().GetAllInChildren<Renderer>()) {
            if (!ColorOf(*part))
                continue;
            Fade(*part, isClose ? 0 : figureOpacity);
            part->overrides.SetVector(opening, isClose ? Vector4(0) : hidden);
        }
    }
}

void ClearSight::Fade(Renderer& renderer, float wanted)
{
    const Color* color = ColorOf(renderer);
    if (!color)
        return;
    auto known = std::find_if(_pale.begin(), _pale.end(),
                              [&](const Pale& pale) { return pale.renderer == &renderer; });
    if (known == _pale.end())
        known = _pale.insert(known, {&renderer, color->a});
    known->wanted = std::min(known->wanted, wanted);
}

void ClearSight::OnDisable()
{
    for (const Pale& each : _pale)
        if (each.renderer) {
            ColorOf(*each.renderer)->a = each.alpha;
            each.renderer->overrides.Remove(opening);
        }
    _pale.clear();
}
