/*
 * Builds the sorted lists of items that one camera needs for one frame. Gather first sets the
 * camera, its matrices and the shadow matrix, then culls renderers into candidates, runs their
 * hooks, and has the remaining ones call back into Add. Add reads the candidate at work from
 * _current, so it depends on Gather having set it. Sorting waits until everything is in, and the
 * additional lists are copied from the sorted ones. Items hold pointers, not copies, of matrices,
 * meshes and lists.
 */
#include "engine/render/gpu/View.h"

#include "engine/object/ComponentLists.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/gpu/Shaders.h"

#include <algorithm>
#include <iterator>
#include <tuple>

static constexpr float smallShare = 0.1f;  // of the picture's height
static constexpr float tinyShare = 0.007f; // nobody misses what is as small as that

/// "_Color" is part of the vertices, so that things in different colours are still drawn in one go.
static Color TintOf(const Renderer& renderer, const Material* material, Color color = {})
{
    static const ValueName name("_Color");
    Color tint;
    if (renderer.overrides.Has(name))
        tint = renderer.overrides.GetColor(name);
    else if (material)
        tint = material->values.GetColor(name);
    return tint * color;
}

/// None when they are but that colour.
static const ShaderValues* OverridesOf(const Renderer& renderer)
{
    static const ValueName color("_Color");
    const std::vector<ShaderValues::Value>& all = renderer.overrides.all();
    // A lone _Color is already in the tint, and null lets such items compare equal in Gather's
    // sort. With a second value the pointer stays, and the item sorts apart from those of other
    // renderers.
    bool isOnlyColor = all.size() == 1 && all[0].name == color;
    return all.empty() || isOnlyColor ? nullptr : &renderer.overrides;
}

/// Whether it can be told in bytes.
static bool IsShare(Color color)
{
    return std::max({color.r, color.g, color.b, color.a}) <= 1 &&
           std::min({color.r, color.g, color.b, color.a}) >= 0;
}

/// The hook of everything on the object.
static void TellWillRender(Renderer& renderer, Camera& camera)
{
    const std::vector<Component*>& components = renderer.object().components();
    // An index and a freshly read size stay valid even if a hook makes the vector grow, which
    // would break iterators.
    for (size_t i = 0; i < components.size(); ++i)
        if (Component& each = *components[i];
            each.type().hooks & Hook::WillRender && each.isActiveAndEnabled())
            ComponentLists::Guard(each, "OnWillRender", [&] { each.OnWillRender(camera); });
}

void View::Gather(Camera& seeing, float aspect, const std::vector<Flat>& flats)
{
    solid.clear();
    transparent.clear();
    shadows.clear();
    additionalSolid.clear();
    additional.clear();
    _candidates.clear();

    camera = &seeing;
    eye = seeing.transform().position();
    Matrix4 projection = seeing.projection();
    // With a camera aspect of 2 and a target aspect of 1, x is scaled by 2, so the picture isn't
    // squeezed; the height stays as it was.
    projection[0][0] *= seeing.aspect() / aspect; // the target may have other proportions
    toClip = projection * seeing.view();
    // Needs camera and eye from above, and has to come before the sun's frustum is made from
    // toShadow.
    AimShadows();

    Frustum frustum(toClip), sun(toShadow);
    for (Renderer* each : Renderer::all()) {
        if (each->renderingOff || !seeing.cullingMask.Has(each->object().layer()))
            continue;
        Bounds bounds = each->bounds();
        // Without perspective size doesn't shrink with distance, so 1 takes the distance out of
        // the comparisons below.
        float distance = seeing.orthographic ? 1 : glm::distance(bounds.center, eye);
        // With a vertical scale of 1, extents of length 1 at distance 20 give a share of 0.05:
        // seen, big enough for a shadow (over 0.021), yet small (under 0.1).
        float size = glm::length(bounds.extents) * projection[1][1];
        bool isSeen = size > tinyShare * distance && frustum.Sees(bounds);
        bool isInSun = hasShadows && size > 3 * tinyShare * distance && sun.Sees(bounds);
        Candidate candidate{each, isSeen, isInSun, size < smallShare * distance};
        if (candidate.isSeen || candidate.isInSun)
            _candidates.push_back(candidate);
    }
    // A pass of its own, so that every hook has run before the first Draw. What hooks move isn't
    // culled again: the flags are from before.
    for (const Candidate& each : _candidates)
        if (each.isSeen)
            TellWillRender(*each.renderer, seeing);
    for (const Candidate& each : _candidates) {
        if (!each.renderer->isActiveAndEnabled()) // the hook can have changed that
            continue;
        _current = each;
        each.renderer->Draw(*this);
    }
    for (const Flat& each : flats)
        if (seeing.cullingMask.Has(each.layer)) {
            Item item;
            item.list = each.list;
            // Points into the caller's vector, which must therefore outlive the items.
            item.toWorld = &each.toWorld;
            item.sortingOrder = each.sortingOrder;
            item.isHazy = false; // what is to be read stays clear
            AddTransparent(item);
        }

    auto isAlikeFirst = [](const Item& a, const Item& b) {
        auto key = [](const Item& item) {
            // The layer leads, so that all first coats are drawn before any paint that goes over
            // them.
            return std::tuple(item.layer, item.material ? item.material->instanceId() : 0,
                              item.mesh->instanceId(), item.isMirrored, item.overrides);
        };
        return key(a) < key(b);
    };
    std::sort(solid.begin(), solid.end(), isAlikeFirst);
    if (seeing.opaqueSorting == Camera::OpaqueSorting::FrontToBack) {
        for (Item& each : solid)
            each.distance = glm::distance(Vector3((*each.toWorld)[3]), eye);
        std::stable_sort(solid.begin(), solid.end(), [](const Item& a, const Item& b) {
            return a.layer != b.layer ? a.layer < b.layer : a.distance < b.distance;
        });
    }
    std::sort(shadows.begin(), shadows.end(), isAlikeFirst);
    // Sorting order outranks distance: order 1 at distance 50 is drawn after order 0 at distance
    // 2. Being stable, the sort keeps the layers of one mesh in the order they were added.
    std::stable_sort(transparent.begin(), transparent.end(), [](const Item& a, const Item& b) {
        return a.sortingOrder != b.sortingOrder ? a.sortingOrder < b.sortingOrder : a.distance > b.distance;
    });

    auto isAdditional = [](const Item& item) {
        return item.material && Shaders::HasAdditional(item.material->shader);
    };
    std::copy_if(solid.begin(), solid.end(), std::back_inserter(additionalSolid), isAdditional);
    std::copy_if(transparent.begin(), transparent.end(), std::back_inserter(additional), isAdditional);
}

void View::AimShadows()
{
    float reach = Atmosphere::current().shadowDistance;
    const Light* sun = nullptr;
    for (const Light* each : Light::all())
        if (each->kind == Light::Kind::Sun)
            sun = each;
    // When this is false toShadow keeps its old value, so it must be read only along with
    // hasShadows.
    hasShadows = sun && reach > 0 && !camera->orthographic;
    if (!hasShadows)
        return;

    // A ball around the near part of what the camera sees: its size doesn't change as the camera turns.
    Vector3 middle = eye + camera->transform().forward() * (reach / 2);
    // For a reach of 100 the ball is centred 50 ahead with radius 60, covering from 10 behind the
    // eye to 110 ahead.
    float radius = reach * 0.6f;
    // Rotation only, with no position: the grid for the rounding below then stays fixed in the
    // world while the camera moves.
    Matrix4 toLight = glm::inverse(Math::Pose({0, 0, 0}, sun->transform().rotation()));
    middle = Math::Transform(toLight, middle);
    // Whole steps keep the edges of shadows from crawling.
    float step = radius * 2 / 64;
    // With a radius of 60 the step is 1.875, so a middle of 10 becomes 9.375.
    middle = glm::round(middle / step) * step;
    Matrix4 fit(0);
    fit[0][0] = fit[1][1] = 1 / radius;
    fit[2][2] = 1 / (radius * 3); // tall things behind the ball still throw shadows into it
    // The offset is divided by the same scales as the axes, which puts the middle at 0. The ball
    // then fills -1 to 1 across, but only a third of that in depth.
    fit[3] = Vector4(-middle / Vector3(radius, radius, radius * 3), 1);
    toShadow = fit * toLight;
}

void View::Add(const Mesh& mesh, const Renderer& renderer, Color color, bool castsShadow)
{
    const Matrix4& toWorld = renderer.transform().matrix();
    Item item;
    item.mesh = _current.isSmall ? &mesh.coarse() : &mesh;
    item.toWorld = &toWorld;
    // A scale of (-1, 1, 1) has a negative determinant: it turns the winding of the triangles
    // around.
    item.isMirrored = glm::determinant(glm::mat3(toWorld)) < 0;
    item.overrides = OverridesOf(renderer);
    item.sortingOrder = renderer.sortingOrder;
    // What is only seen through where it hides somebody keeps its shadow.
    static const ValueName opening("_Opening");
    bool isWhole = item.overrides && item.overrides->Vector(opening).w > 0;

    size_t index = 0;
    // Runs at least once, so a renderer without materials still yields an item.
    do {
        item.layer = int(index);
        item.material = renderer.MaterialAt(index);
        item.tint = TintOf(renderer, item.material, color);
        // Whatever is painted over it has to meet exactly the same corners.
        item.isBare =
            renderer.materials.size() < 2 && !item.material && !item.overrides && IsShare(item.tint);
        bool isSolid = item.tint.a >= 1 && !(item.material && item.material->transparent);
        // Only the first layer casts, as the others cover the same shape. A renderer that is in
        // the sun but not seen leaves just this item.
        if (_current.isInSun && castsShadow && (isSolid || isWhole) && index == 0) {
            shadows.push_back(item);
            shadows.back().mesh = &mesh.coarse();
        }
        if (_current.isSeen && isSolid)
            solid.push_back(item);
        else if (_current.isSeen)
            AddTransparent(item);
    } while (++index < renderer.materials.size());
}

void View::Add(const DrawList& list, const Renderer& renderer)
{
    Add(list, renderer, renderer.transform().matrix());
}

// Lists always go among the transparent, whatever their alpha, and cast no shadow. The matrix is
// kept by address, so a temporary must not be passed.
void View::Add(const DrawList& list, const Renderer& renderer, const Matrix4& toWorld)
{
    if (!_current.isSeen)
        return;
    Item item;
    item.list = &list;
    item.toWorld = &toWorld;
    item.material = renderer.MaterialAt(0);
    item.overrides = OverridesOf(renderer);
    item.sortingOrder = renderer.sortingOrder;
    item.tint = TintOf(renderer, item.material);
    AddTransparent(item);
}

void View::AddTransparent(Item item)
{
    Vector3 place((*item.toWorld)[3]);
    Camera::Sorting sorting = camera->sorting;
    if (sorting == Camera::Sorting::Default)
        sorting = camera->orthographic ? Camera::Sorting::Depth : Camera::Sorting::Distance;
    // Something 10 ahead and 10 to the side counts as 14.1 by distance but 10 by depth. On the
    // sort axis, what lies farther along it is drawn first.
    item.distance = sorting == Camera::Sorting::Distance ? glm::distance(place, eye)
                    : sorting == Camera::Sorting::Depth ? glm::dot(place - eye, camera->transform().forward())
                                                        : glm::dot(place, camera->sortAxis);
    transparent.push_back(item);
}
