/*
 * Collects the colliders at and below an object as triangles, has a NavigationMesh baked from them
 * or loads one, and puts it into the NavigationWorld as a Ground while the surface is enabled.
 * SetMesh, Join and Leave are the ways in and out, and each joining or leaving raises the world's
 * version. Everything is collected in the space of the object's position and rotation, so the
 * ground can move along with the object without being baked again.
 */
#include "engine/navigation/NavigationSurface.h"

#include "engine/assets/Assets.h"
#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/run/Log.h"

RECORD(NavigationMesh::Walker)
    .field("radius", &NavigationMesh::Walker::radius)
    .field("height", &NavigationMesh::Walker::height)
    .field("climb", &NavigationMesh::Walker::climb)
    .field("slope", &NavigationMesh::Walker::slope)
    .field("cellSize", &NavigationMesh::Walker::cellSize);

COMPONENT(NavigationSurface)
    .property("area", &NavigationSurface::areaName, &NavigationSurface::SetAreaName)
    .field("baked", &NavigationSurface::_baked)
    .field("layers", &NavigationSurface::_layers)
    .field("walker", &NavigationSurface::_walker)
    .check(&NavigationSurface::Check);

COMPONENT(NavigationArea).field("area", &NavigationArea::_area);

NavigationSurface::NavigationSurface() = default;
NavigationSurface::~NavigationSurface() = default;

AreaName NavigationSurface::areaName() const
{
    return NavigationAreas::Name(_area);
}

void NavigationSurface::SetAreaName(const AreaName& name)
{
    _area = NavigationAreas::Named(name);
}

// A mesh that is already set wins. A surface that names no file stays without ground until it gets
// a mesh or is baked.
void NavigationSurface::OnCreate()
{
    if (_baked.empty() || _mesh)
        return;
    if (Assets::Exists(_baked))
        SetMesh(Assets::Load<NavigationMesh>(_baked));
    else
        Bake();
}

void NavigationSurface::OnEnable()
{
    Join();
}

void NavigationSurface::OnDisable()
{
    Leave();
}

void NavigationSurface::Bake()
{
    std::unique_ptr<NavigationMesh> mesh = NavigationMesh::Bake(Collect(), _walker);
    // SetMesh empties _own, so the new mesh may only be put there afterwards.
    SetMesh(mesh.get());
    _own = std::move(mesh);
}

void NavigationSurface::SetMesh(NavigationMesh* mesh)
{
    // The old mesh has to outlive the old ground that was made from it, which Join still takes
    // things over from. Being declared first, it is destroyed last.
    std::unique_ptr<NavigationMesh> old = std::move(_own);
    std::unique_ptr<Ground> before = Leave();
    _mesh = mesh;
    if (isActiveAndEnabled())
        Join(before.get());
}

// Does nothing without a mesh or when it has joined already, so enabling and SetMesh can both call
// it.
void NavigationSurface::Join(const Ground* before)
{
    if (_ground || !_mesh)
        return;
    _ground = std::make_unique<Ground>(*this, *_mesh);
    if (before)
        _ground->TakeOver(*before);
    NavigationWorld& world = NavigationWorld::Now();
    world.grounds.push_back(_ground.get());
    ++world.version;
    // The new ground has none of their holes yet; each obstacle carves again at its next Follow.
    for (NavigationObstacle* obstacle : world.obstacles)
        obstacle->CarveAgain();
    Place();
}

// Hands the ground over to the caller: OnDisable lets it go, SetMesh keeps it for its successor.
// None when it hadn't joined.
std::unique_ptr<Ground> NavigationSurface::Leave()
{
    if (_ground) {
        NavigationWorld& world = NavigationWorld::Now();
        std::erase(world.grounds, _ground.get());
        ++world.version;
    }
    return std::move(_ground);
}

void NavigationSurface::FollowTransform()
{
    if (_ground && _seen != transform().version())
        Place();
}

void NavigationSurface::Place()
{
    _seen = transform().version();
    // Without the scale, just as in Collect, where the scale is already in the triangles.
    _ground->SetPose(transform().position(), transform().rotation());
    ++NavigationWorld::Now().moves;
}

void NavigationSurface::Check(FieldReader& reader) const
{
    if (!_baked.empty() && !Assets::Exists(_baked))
        return reader.Problem("\"" + _baked + "\" isn't baked; ./play does it");
    auto* baked = _baked.empty() ? nullptr : Assets::Load<NavigationMesh>(_baked);
    // A surface without a file is baked here just to see whether any tile comes out of it.
    if (baked ? baked->tiles().empty() : NavigationMesh::Bake(Collect(), _walker)->tiles().empty())
        reader.Problem("has nothing to walk on, or reaches over 2 km");
}

bool NavigationSurface::WriteBaked(const std::string& address, std::string& problem) const
{
    NavigationMesh::Solids solids = Collect();
    std::string ignored;
    Files::Path file = Files::content() / address;
    // A file that is absent or damaged is no problem here; it is simply baked anew. One that still
    // fits is left untouched, which spares the long baking.
    if (std::unique_ptr<NavigationMesh> old = NavigationMesh::Read(file, ignored);
        old && old->IsOf(solids, _walker))
        return true;
    Log::Info("Baking " + address);
    return NavigationMesh::Bake(std::move(solids), _walker)->Write(file, problem);
}

// ---- What stands below the surface's object ----

static void Add(const Mesh& mesh, const Matrix4& place, int area, NavigationMesh::Solids& solids)
{
    // A mesh counts its corners from 0, so they are moved past the points that are there already.
    auto first = int(solids.points.size());
    for (const Mesh::Vertex& vertex : mesh.vertices())
        solids.points.push_back(Math::Transform(place, vertex.position));
    // Mirroring turns triangles inside out, and a floor that faces down counts as too steep.
    // Swapping the last two corners, 0, 2, 1 instead of 0, 1, 2, turns them back.
    bool isMirrored = glm::determinant(glm::mat3(place)) < 0;
    for (size_t i = 0; i + 2 < mesh.indices().size(); i += 3) {
        for (size_t corner : {i, i + 1 + isMirrored, i + 2 - isMirrored})
            solids.corners.push_back(first + int(mesh.indices()[corner]));
        solids.areas.push_back(uint8_t(area));
    }
}

static void Add(const Collider& collider, const Matrix4& toLocal, int area, NavigationMesh::Solids& solids)
{
    using enum MeshShape::Kind;
    const Transform& transform = collider.transform();
    Vector3 stretch = glm::abs(transform.lossyScale());
    auto add = [&](Vector3 center, const std::vector<MeshShape>& shapes) {
        // The pose has no scale because the sizes of the shapes are stretched already.
        Add(Mesh(shapes), toLocal * Math::Pose(transform.ToWorld(center), transform.rotation()), area,
            solids);
    };

    if (const auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
        add(box->center(), {{.kind = Box, .size = box->size() * stretch}});
    } else if (const auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
        // Goes by the widest axis to stay round: a radius of 0.5 under a scale of (1, 2, 1) gives
        // a width of 2.
        float width = 2 * sphere->radius() * std::max({stretch.x, stretch.y, stretch.z});
        add(sphere->center(), {{.kind = Ball, .size = Vector3(width)}});
    } else if (const auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
        float width = 2 * capsule->radius() * std::max(stretch.x, stretch.z);
        // The height includes both round ends: height 2 and radius 0.5 leave a straight part of 1,
        // with balls at 0.5 and -0.5. A capsule lower than it is wide becomes a ball.
        float straight = std::max(0.0f, capsule->height() * stretch.y - width);
        Vector3 end(0, straight / 2, 0);
        add(capsule->center(), {{.kind = Column, .size = {width, straight, width}},
                                {.kind = Ball, .size = Vector3(width), .position = end},
                                {.kind = Ball, .size = Vector3(width), .position = -end}});
    } else if (const auto* formed = dynamic_cast<const MeshCollider*>(&collider); formed && formed->mesh()) {
        Add(*formed->mesh(), toLocal * transform.matrix(), area, solids);
    }
}

NavigationMesh::Solids NavigationSurface::Collect() const
{
    NavigationMesh::Solids solids;
    Matrix4 toLocal = glm::inverse(Math::Pose(transform().position(), transform().rotation()));
    CollectFrom(object(), _area, toLocal, solids);
    return solids;
}

// Goes down the tree; an area holds for everything below it until another enabled NavigationArea
// replaces it. What is left out takes all its children with it. The surface's own object counts
// even when it is inactive.
void NavigationSurface::CollectFrom(const SceneObject& from, int area, const Matrix4& toLocal,
                                    NavigationMesh::Solids& solids) const
{
    // Who walks, what falls, what is carved at run time, and other surfaces are no part of this ground.
    const auto* body = from.Get<RigidBody>();
    bool isOthers = from.Get<NavigationAgent>() || from.Get<NavigationObstacle>() ||
                    (body && !body->isKinematic()) || (&from != &object() && from.Get<NavigationSurface>());
    if (isOthers || (!from.activeSelf() && &from != &object()))
        return;
    if (const auto* own = from.Get<NavigationArea>(); own && own->enabled())
        area = own->area();

    // The layer decides only about the object's own colliders; its children are looked at in any
    // case.
    if (_layers.Has(from.layer()))
        for (const Collider* collider : from.GetAll<Collider>())
            if (collider->enabled() && !collider->isTrigger())
                Add(*collider, toLocal, area, solids);
    for (const SceneObject* child : from.children())
        CollectFrom(*child, area, toLocal, solids);
}
