/*
 * Keeps the list of enabled renderers and hands their meshes, pictures and lines to a View. Each
 * Draw passes the renderer along with either a mesh or a DrawList, which sprites and lines build
 * anew each time. The base class turns the LocalBounds of a derived one into a box in the world,
 * so whatever changes the shape in Draw has to be matched in LocalBounds.
 */
#include "engine/render/Renderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/Sprite.h"
#include "engine/render/gpu/View.h"
#include "engine/run/PerRun.h"

#include <algorithm>

COMPONENT(Renderer).field("materials", &Renderer::materials).field("sortingOrder", &Renderer::sortingOrder);

COMPONENT(MeshRenderer)
    .base<Renderer>()
    .field("mesh", &MeshRenderer::mesh)
    .field("color", &MeshRenderer::color)
    .field("castsShadow", &MeshRenderer::castsShadow);

COMPONENT(SpriteRenderer)
    .base<Renderer>()
    .field("sprite", &SpriteRenderer::sprite)
    .field("color", &SpriteRenderer::color)
    .field("flipX", &SpriteRenderer::flipX)
    .field("flipY", &SpriteRenderer::flipY);

COMPONENT(LineRenderer)
    .base<Renderer>()
    .field("points", &LineRenderer::points)
    .field("isClosed", &LineRenderer::isClosed)
    .field("width", &LineRenderer::width)
    .field("endWidth", &LineRenderer::endWidth)
    .field("color", &LineRenderer::color)
    .field("endColor", &LineRenderer::endColor)
    .field("texture", &LineRenderer::texture);

// Each renderer in here stands at the index that its _place holds. OnEnable and OnDisable keep
// this so; the order means nothing.
static PerRun<std::vector<Renderer*>> renderers;

const std::vector<Renderer*>& Renderer::all()
{
    return *renderers;
}

void Renderer::OnEnable()
{
    _place = renderers->size();
    renderers->push_back(this);
}

void Renderer::OnDisable()
{
    if (renderers->empty()) // the run is ending
        return;
    // The last one takes the place: whole scenes come and go at once.
    Renderer* last = renderers->back();
    (*renderers)[_place] = last;
    // With four in the list, disabling the one at 1 moves the one from 3 to 1. Code that walks
    // through all() and disables on the way would therefore miss the moved one.
    last->_place = _place;
    renderers->pop_back();
}

const Material* Renderer::MaterialAt(size_t index) const
{
    if (index == 0 && _ownMaterial)
        return _ownMaterial.get();
    return index < materials.size() ? materials[index].get() : nullptr;
}

// Later changes to the first shared material don't reach the copy, and from here on MaterialAt(0)
// answers the copy, even when the list is empty.
Material& Renderer::OwnMaterial()
{
    if (!_ownMaterial) {
        const Material* shared = MaterialAt(0);
        _ownMaterial = shared ? shared->Copy() : std::make_unique<Material>();
    }
    return *_ownMaterial;
}

Bounds Renderer::bounds() const
{
    // A box that was set is already in the world and doesn't follow the transform.
    if (_bounds)
        return *_bounds;
    Bounds local = LocalBounds();
    const Matrix4& m = transform().matrix();
    // Adds up how far each turned and scaled axis reaches, whatever its sign. Half extents of 1
    // turned by 45 degrees about y become about 1.41 in x and z and stay 1 in y.
    Vector3 extents = glm::abs(Vector3(m[0])) * local.extents.x + glm::abs(Vector3(m[1])) * local.extents.y +
                      glm::abs(Vector3(m[2])) * local.extents.z;
    return {Math::Transform(m, local.center), extents};
}

// ---- MeshRenderer ----

void MeshRenderer::Draw(View& view)
{
    if (mesh)
        view.Add(*mesh, *this, color, castsShadow);
}

Bounds MeshRenderer::LocalBounds() const
{
    return mesh ? mesh->bounds() : Bounds();
}

// ---- SpriteRenderer ----

/// Where it stands around the object.
static Rect PlaceOf(const Sprite& sprite)
{
    // 200 by 100 pixels at 100 per unit are 2 by 1. With the pivot at 0.5, 0.5 the place begins at
    // -1, -0.5.
    Vector2 size = sprite.size() / sprite.pixelsPerUnit();
    return {-sprite.pivot().x * size.x, -sprite.pivot().y * size.y, size.x, size.y};
}

void SpriteRenderer::Draw(View& view)
{
    if (!sprite)
        return;
    _list.Clear();
    _list.AddPicture(PlaceOf(*sprite), sprite->uv(), sprite->texture(), color);
    // Mirrors about the object's origin, which is the pivot, so a picture with its pivot at the
    // left edge lands on the other side.
    for (DrawList::Vertex& vertex : _list.vertices)
        vertex.position *= Vector3(flipX ? -1 : 1, flipY ? -1 : 1, 1);
    view.Add(_list, *this);
}

Bounds SpriteRenderer::LocalBounds() const
{
    if (!sprite)
        return {};
    Rect place = PlaceOf(*sprite);
    // Mirroring moves the centre but leaves the size alone.
    Vector2 center = place.center() * Vector2(flipX ? -1 : 1, flipY ? -1 : 1);
    return {Vector3(center, 0), Vector3(place.size() / 2.0f, 0)};
}

// ---- LineRenderer ----

void LineRenderer::SetPoint(size_t index, Vector3 point)
{
    // Points skipped on the way to a high index are filled with default ones.
    if (index >= points.size())
        points.resize(index + 1);
    points[index] = point;
}

void LineRenderer::Draw(View& view)
{
    _list.Clear();
    size_t count = points.size();
    if (count < 2)
        return;
    // The points are in the object's space, so the eye has to be as well.
    Vector3 eye = transform().ToLocal(view.eye);
    // A closed line visits its first point twice, at share 0 and share 1: four points give five
    // pairs of corners and four pieces.
    size_t last = isClosed ? count : count - 1;
    for (size_t i = 0; i <= last; ++i) {
        Vector3 point = points[i % count];
        Vector3 before = i > 0 ? points[i - 1] : isClosed ? points[count - 1] : point;
        Vector3 after = i < last ? points[(i + 1) % count] : isClosed ? points[1] : point;
        // Counted in points, not in length: the middle one of three has 0.5 wherever it lies.
        float share = float(i) / float(last);
        float half = Math::Lerp(width, endWidth < 0 ? width : endWidth, share) / 2;
        // Across both the line and the view, which keeps the flat side to the camera. The
        // direction runs from the point before to the one after, so neighbouring pieces share
        // their corners.
        Vector3 side = half * Math::Normalize(glm::cross(after - before, eye - point));
        Color shade = endColor.r < 0 ? color : Math::Lerp(color, endColor, share);
        _list.vertices.push_back({point - side, {share, 0}, shade});
        _list.vertices.push_back({point + side, {share, 1}, shade});
    }
    // Two triangles for each piece, between one pair of corners and the next: 0, 1, 3 and 0, 3, 2
    // for the first.
    for (uint32_t i = 0; i < last * 2; i += 2)
        _list.indices.insert(_list.indices.end(), {i, i + 1, i + 3, i, i + 3, i + 2});
    _list.parts.push_back({texture, nullptr, 0, uint32_t(_list.indices.size()), false, {}});
    view.Add(_list, *this);
}

Bounds LineRenderer::LocalBounds() const
{
    if (points.empty())
        return {};
    Vector3 low = points[0], high = low;
    for (Vector3 point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    // Grown by half the larger width in each direction, as the line may turn any way. A negative
    // endWidth loses against the width.
    return {(low + high) / 2.0f, (high - low) / 2.0f + std::max(width, endWidth) / 2};
}
