#include "story/parks/ParkCamera.h"

#include "core/messages/PlayerMessages.h"
#include "core/utils/FindHero.h"
#include "engine/camera/VirtualCamera.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"

COMPONENT(ParkCamera)
    .needs("boundaryCollider", &ParkCamera::_boundaryCollider)
    .needs("camera", &ParkCamera::_camera);

void ParkCamera::OnCreate()
{
    _camera->SetEnabled(false);
    Messenger::AddListener<NPlayerPositionChange, &ParkCamera::OnPlayerPositionChanged>(this);
}

void ParkCamera::OnPlayerPositionChanged(NPlayerPositionChange& message)
{
    _targetPos = message.position;
}

void ParkCamera::Activate()
{
    if (_camera->enabled())
        return;
    _targetPos = HeroPosition();
    _camera->SetEnabled(true);
}

void ParkCamera::Deactivate()
{
    _camera->SetEnabled(false);
}

/// Where the camera sees a height in a corner of its picture; the origin where it looks over it.
static Vector3 GroundSeen(const Camera& camera, Vector2 corner, float height)
{
    Ray ray = camera.ViewportRay(corner);
    float way = (height - ray.origin.y) / ray.direction.y;
    return ray.direction.y != 0 && way >= 0 ? ray.At(way) : Math::zero;
}

/// The nearest place from which a view of that width stays between two edges; their middle when it is too wide.
static float Inside(float place, float view, float least, float most)
{
    if (most - least < view)
        return (least + most) / 2;
    return std::clamp(place, least + view / 2, most - view / 2);
}

void ParkCamera::OnUpdate()
{
    const Camera* camera = Camera::main();
    if (!camera)
        return;
    Vector3 middle = _boundaryCollider->transform().position() + _boundaryCollider->center();
    Vector3 least = middle - _boundaryCollider->size() / 2.f, most = middle + _boundaryCollider->size() / 2.f;

    Vector3 near = GroundSeen(*camera, {0, 0}, least.y);
    float width = GroundSeen(*camera, {1, 0}, least.y).x - near.x;
    float depth = GroundSeen(*camera, {0, 1}, least.y).z - near.z;
    transform().SetPosition({Inside(_targetPos.x, width, least.x, most.x), _targetPos.y,
                             Inside(_targetPos.z, depth, least.z, most.z)});
}
