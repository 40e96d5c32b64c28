/*
 * Works out late in each frame how far a platform has moved and tilted, and passes that to its
 * riders as a MoveFunc. The last position and up vector are what each frame is measured against,
 * and ResetVelocity overwrites them when the platform is put elsewhere. Enabling registers the
 * platform under the objects of its surface and collider, bakes the surface and turns it on;
 * disabling takes back the registrations and turns the surface off.
 */
#include "movement/navigation/MovingPlatform.h"

#include "engine/navigation/NavigationSurface.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

COMPONENT(MovingPlatform)
    .field("groundCollider", &MovingPlatform::_groundCollider)
    .field("surface", &MovingPlatform::_surface)
    .field("requireEnabledForBaking", &MovingPlatform::_requireEnabledForBaking)
    .field("debugTransforms", &MovingPlatform::_debugTransforms)
    .field("transmitVelocity", &MovingPlatform::_transmitVelocity)
    .field("blockPlayerMovementWhenMoving", &MovingPlatform::_blockPlayerMovementWhenMoving)
    .field("blockPlayerJumpingWhenMoving", &MovingPlatform::_blockPlayerJumpingWhenMoving)
    .field("blockPlayerJump", &MovingPlatform::_blockPlayerJump)
    .field("allowDropItems", &MovingPlatform::_allowDropItems)
    .field("moveSpeedThreshold", &MovingPlatform::_moveSpeedThreshold)
    .field("moveAngleThreshold", &MovingPlatform::_moveAngleThreshold);

void MovingPlatform::OnCreate()
{
    ResetVelocity();
    if (!_groundCollider)
        _groundCollider = Get<Collider>();
}

void MovingPlatform::OnEnable()
{
    RegistryComponent::OnEnable();
    if (_surface) {
        Register(&_surface->object(), this);
        // An object that is off is switched on just for the bake; one that is already on stays
        // untouched.
        bool isBorrowed = _requireEnabledForBaking && !_requireEnabledForBaking->activeSelf();
        if (isBorrowed)
            _requireEnabledForBaking->SetActive(true);
        BuildNavmesh();
        _surface->SetEnabled(true);
        if (isBorrowed)
            _requireEnabledForBaking->SetActive(false);
    }
    if (_groundCollider) {
        _groundCollider->object().SetLayer(Layers::Named("Platform"));
        // The collider's object may be registered already, for instance because the surface sits
        // on it too.
        if (!HasComponent(&_groundCollider->object()))
            Register(&_groundCollider->object(), this);
    }
}

void MovingPlatform::OnDisable()
{
    UnregisterAll(this);
    _currentVelocity = Math::zero; // or it would seem to move, and hold who stands on it, until it is back
    _currentRotationVelocity = Math::identity;
    if (_surface)
        _surface->SetEnabled(false);
}

void MovingPlatform::BuildNavmesh()
{
    if (_surface)
        _surface->Bake();
}

void MovingPlatform::ResetVelocity()
{
    // Call this after the transform is set and before the next OnLateUpdate, which would otherwise
    // take the change for a move and carry the riders along.
    _lastPosition = transform().position();
    _lastUp = transform().up();
    if (_surface)
        _surface->FollowTransform(); // who is put on it next finds it there
}

bool MovingPlatform::isMoving() const
{
    Vector3 angles = Math::ToEuler(_currentRotationVelocity);
    // The velocity is per frame, not per second. With a threshold of 0.01, a shift of 0.2 gives
    // 0.04 and counts, while 0.05 gives 0.0025 and doesn't.
    return glm::dot(_currentVelocity, _currentVelocity) > _moveSpeedThreshold ||
           glm::dot(angles, angles) > _moveAngleThreshold;
}

void MovingPlatform::OnLateUpdate()
{
    Vector3 position = transform().position(), up = transform().up();
    _currentVelocity = position - _lastPosition;
    bool isTilting = !Math::Same(up, _lastUp); // less adds up until it counts
    // Built from the up vectors alone, so a spin about the up axis adds no turn.
    _currentRotationVelocity = isTilting ? Math::FromTo(_lastUp, up) : Math::identity;
    if (_surface)
        _surface->FollowTransform(); // also when it only spins
    if (_currentVelocity != Math::zero || isTilting) {
        // If the platform rises from height 0 to 1 at the origin without tilting, a rider at (2,
        // 0, 0) goes to (2, 1, 0).
        MoveFunc move{_lastPosition, position, _currentRotationVelocity};
        if (_transmitVelocity)
            OnMoved(move);
        for (const Ref<SceneObject>& carried : _debugTransforms)
            if (carried)
                carried->transform().SetPosition(move(carried->transform().position()));
    }
    _lastPosition = position;
    if (isTilting)
        _lastUp = up;
}
