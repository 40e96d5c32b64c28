#include "engine/navigation/NavigationSurface.h"

#include "engine/math/Triangles.h"
#include "engine/navigation/Ground.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/object/Describe.h"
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
    .field("walker", &NavigationSurface::_walker);

COMPONENT(NavigationArea).field("area", &NavigationArea::_area);

NavigationSurface::NavigationSurface() = default;
NavigationSurface::~NavigationSurface() = default;

const std::string& NavigationSurface::areaName() const
{
    return NavigationAreas::Name(_area);
}

void NavigationSurface::SetAreaName(const std::string& name)
{
    _area = NavigationAreas::Named(name);
}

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
    SetMesh(mesh.get());
    _own = std::move(mesh);
}

void NavigationSurface::SetMesh(NavigationMesh* mesh)
{
    Leave();
    _own.reset();
    _mesh = mesh;
    if (isActiveAndEnabled())
        Join();
}

void NavigationSurface::Join()
{
    if (_ground || !_mesh)
        return;
    _ground = std::make_unique<Ground>(*this, *_mesh);
    NavigationWorld& world = NavigationWorld::Now();
    world.grounds.push_back(_ground.get());
    ++world.version;
    for (NavigationObstacle* obstacle : world.obstacles)
        obstacle->CarveAgain();
    FollowTransform();
}

void NavigationSurface::Leave()
{
    if (!_ground)
        return;
    NavigationWorld& world = NavigationWorld::Now();
    std::erase(world.grounds, _ground.get());
    ++world.version;
    _ground.reset();
}

void NavigationSurface::FollowTransform()
{
    if (!_ground)
        return;
    _ground->SetPose(transform().position(), transform().rotation());
    ++NavigationWorld::Now().moves;
}

bool NavigationSurface::WriteBaked(std::string& problem) const
{
    if (_baked.empty())
        return true;
    NavigationMesh::Ground ground = Collect();
    std::string ignored;
    Files::Path file = Files::content() / _baked;
    if (std::unique_ptr<NavigationMesh> old = NavigationMesh::Read(file, ignored); old && old->IsOf(ground, _walker))
        return true;
    Log::Info("Baking " + _baked);
    return NavigationMesh::Bake(std::move(ground), _walker)->Write(file, problem);
}

NavigationMesh::Ground NavigationSurface::Collect() const
{
    NavigationMesh::Ground ground;
    Matrix4 toLocal = glm::inverse(Math::Pose(transform().position(), transform().rotation()));
    CollectFrom(object(), _area, toLocal, ground);
    return ground;
}

void NavigationSurface::CollectFrom(const SceneObject& from, int area, const Matrix4& toLocal,
                                    NavigationMesh::Ground& ground) const
{
    // Who walks, what is carved at run time, and other surfaces are no part of this ground.
    bool isOthers = from.Get<NavigationAgent>() || from.Get<NavigationObstacle>() ||
                    (&from != &object() && from.Get<NavigationSurface>());
    if (isOthers || (!from.activeSelf() && &from != &object()))
        return;
    if (const auto* own = from.Get<NavigationArea>(); own && own->enabled())
        area = own->area();

    Triangles world;
    for (const Component* component : from.components())
        if (const auto* geometry = dynamic_cast<const INavigationGeometry*>(component);
            geometry && component->enabled() && _layers.Has(from.layer()))
            geometry->AddTriangles(world);
    auto first = int(ground.points.size());
    for (Vector3 point : world.points)
        ground.points.push_back(Math::Transform(toLocal, point));
    for (uint32_t corner : world.corners)
        ground.corners.push_back(first + int(corner));
    ground.areas.resize(ground.corners.size() / 3, uint8_t(area));

    for (const SceneObject* child : from.children())
        CollectFrom(*child, area, toLocal, ground);
}
