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

/// The same for the triangles of a mesh: all of them, from either side, or those that face the line at least so much.
static bool Meets(const Mesh& mesh, Vector3 from, Vector3 way, float facing)
{
    const std::vector<uint32_t>& corners = mesh.indices();
    auto at = [&](size_t i) { return mesh.vertices()[corners[i]].position; };
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        Vector3 a = at(i), u = at(i + 1) - a, v = at(i + 2) - a;
        Vector3 normal = glm::cross(way, v);
        float size = glm::dot(u, normal);
        if (std::abs(size) < 1e-9f)
            continue;
        float alongU = glm::dot(from - a, normal) / size;
        Vector3 other = glm::cross(from - a, u);
        float alongV = glm::dot(way, other) / size, share = glm::dot(v, other) / size;
        if (alongU >= 0 && alongV >= 0 && alongU + alongV <= 1 && share > 0 && share < 1 &&
            (facing > 0 ? size : std::abs(size)) >= facing * glm::length(way) * glm::length(glm::cross(u, v)))
            return true;
    }
    return false;
}

static bool Meets(const MeshRenderer& thing, Vector3 from, Vector3 way, float facing = 0)
{
    const Transform& place = thing.transform();
    Vector3 start = place.ToLocal(from);
    return Meets(*thing.mesh, start, place.ToLocal(from + way) - start, facing);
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
static bool IsUnderfoot(const MeshRenderer& thing, const Bounds& box, Vector3 feet, Vector3 ahead)
{
    constexpr float step = 0.6f, ankle = 0.25f, below = 0.35f, level = 0.87f;
    Vector3 aside = Math::Normalize(Math::Flat(ahead)) * step, down = Math::up * -(ankle + below);
    for (Vector3 from : {feet, feet + aside})
        if (Meets(box, from + Math::up * ankle, down) && Meets(thing, from + Math::up * ankle, down, level))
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
            each.renderer->color.a = each.alpha * each.share;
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
        auto* solid = dynamic_cast<MeshRenderer*>(each);
        const auto* body = each->GetInParents<Animator>();
        if (!solid || !solid->mesh || IsFollowed(each->object(), body, followed))
            continue;
        if (!isClose && IsOn(kept, &each->object()))
            continue;
        // The room or the bridge that he is on stays whole, up to its edge.
        if (IsUnderfoot(*solid, box, followed.transform().position(), transform().forward()))
            continue;
        // Who only stands beside him stays whole.
        Vector3* end = body ? std::begin(ways) + 1 : std::end(ways);
        auto isMet = [&](Vector3 way) { return Meets(*solid, eye, way); };
        if (!isClose && std::none_of(std::begin(ways), end, isMet))
            continue;
        if (!body) {
            Fade(*solid, isClose ? 0 : opacity);
            if (!isClose)
                continue;
            // So does what hangs on it: a lamp's light without its post is only a blot.
            for (MeshRenderer* part : solid->object().GetAllInChildren<MeshRenderer>())
                if (!part->GetInParents<Animator>())
                    Fade(*part, 0);
            continue;
        }
        // As one, not limb by limb.
        for (MeshRenderer* part : body->object().GetAllInChildren<MeshRenderer>()) {
            Fade(*part, isClose ? 0 : figureOpacity);
            part->overrides.SetVector(opening, isClose ? Vector4(0) : hidden);
        }
    }
}

void ClearSight::Fade(MeshRenderer& renderer, float wanted)
{
    auto known = std::find_if(_pale.begin(), _pale.end(),
                              [&](const Pale& pale) { return pale.renderer == &renderer; });
    if (known == _pale.end())
        known = _pale.insert(known, {&renderer, renderer.color.a});
    known->wanted = std::min(known->wanted, wanted);
}

void ClearSight::OnDisable()
{
    for (const Pale& each : _pale)
        if (each.renderer) {
            each.renderer->color.a = each.alpha;
            each.renderer->overrides.Remove(opening);
        }
    _pale.clear();
}
