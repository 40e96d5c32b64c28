/*
 * Moves objects that cameras can follow or look at. `SimpleCameraMover` takes the hero's position
 * from messages and passes it through the modifier that a `CameraZMin` sets while the mover is
 * inside. `AddToCameraGroupOnTrigger` puts a target into the camera group while something of its
 * layers is in the volume. `FollowCameraBrainTarget` keeps the hero's last position and moves
 * smoothly after the camera's look-at point in the late update.
 */
#include "core/contracts/ComponentSetTrigger.h"
#include "core/messages/PlayerMessages.h"
#include "engine/camera/CameraBrain.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "presentation/CameraGroup.h"

// What cameras can follow in the hero's place, and look at beside him. Code never asks for these, so they have no
// header.

class ICameraPositionModifier {
public:
    virtual ~ICameraPositionModifier() = default;
    virtual Vector3 ModifyPosition(Vector3 position) const = 0;
};

/// Goes where the hero goes, as far as the zone where it is lets it.
struct SimpleCameraMover : Component {
    void OnCreate() override
    {
        // A load moves it directly, by the same way as a step of the hero.
        Messenger::AddPersistentListener<CPlayerLoadPosition, &SimpleCameraMover::OnLoadPosition>(this);
        Messenger::AddPersistentListener<NPlayerPositionChange, &SimpleCameraMover::OnPositionChange>(this);
    }

    void OnLoadPosition(CPlayerLoadPosition& command) { SetPosition(command.position); }
    void OnPositionChange(NPlayerPositionChange& message) { SetPosition(message.position); }

    void SetPosition(Vector3 position)
    {
        transform().SetPosition(_currentPositionModifier ? _currentPositionModifier->ModifyPosition(position)
                                                         : position);
    }

    void SetPositionModifier(ICameraPositionModifier* modifier)
    {
        _currentPositionModifier = modifier;
        // Applies the limit at once, since no message comes while the hero stands still. When the
        // modifier is taken away the object stays where it is until the next message.
        if (modifier)
            SetPosition(transform().position());
    }

    // Null while no zone limits it.
    Ref<ICameraPositionModifier> _currentPositionModifier;
};

COMPONENT(SimpleCameraMover);

/// Holds those who come into it from going too near to the player.
struct CameraZMin : ComponentSetTrigger<SimpleCameraMover>, ICameraPositionModifier {
    Vector3 ModifyPosition(Vector3 position) const override
    {
        // Only z is limited: with -22, a z of -30 becomes -22 and -10 stays.
        return {position.x, position.y, std::max(position.z, _positionMinZ)};
    }

    void OnAddInternal(SimpleCameraMover& mover, Collider&) override { mover.SetPositionModifier(this); }
    void OnRemoveInternal(SimpleCameraMover& mover, Collider*) override
    {
        mover.SetPositionModifier(nullptr);
    }

    float _positionMinZ = -22;
};

COMPONENT(CameraZMin).field("positionMinZ", &CameraZMin::_positionMinZ);

/// The camera shows the target, too, while the hero is in the volume.
struct AddToCameraGroupOnTrigger : ComponentSetTrigger<Component> {
    using ComponentSetTrigger::Filter;
    // Decides by the layer of the collider's object, by default the player's.
    bool Filter(Collider& collider) const override { return _mask.Has(collider.object().layer()); }

    void OnAddInternal(Component&, Collider&) override
    {
        // A second collider coming in must not add the target again.
        if (!std::exchange(_added, true))
            CameraGroupController::AddTarget(target(), _weight, _radius);
    }

    void OnRemoveInternal(Component&, Collider*) override
    {
        // Only when the last one is out; the others still hold the target in the group.
        if (count() == 0)
            Remove();
    }

    // The volume may go while the hero is in it, and the group must not keep its target.
    void OnDestroy() override { Remove(); }

    void Remove()
    {
        // Does nothing unless the target was added, so leaving first and being destroyed later
        // removes it once.
        if (std::exchange(_added, false))
            CameraGroupController::RemoveTarget(target());
    }

    SceneObject& target() const { return _target ? *_target : object(); }

    float _weight = 1;
    float _radius = 1;
    LayerMask _mask{Layers::Mask("Player")};
    Ref<SceneObject> _target; // itself unless set
    bool _added = false;
};

COMPONENT(AddToCameraGroupOnTrigger)
    .field("weight", &AddToCameraGroupOnTrigger::_weight)
    .field("radius", &AddToCameraGroupOnTrigger::_radius)
    .field("mask", &AddToCameraGroupOnTrigger::_mask)
    .field("target", &AddToCameraGroupOnTrigger::_target);

/// Goes where the camera looks, at the hero's height.
struct FollowCameraBrainTarget : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NPlayerPositionChange, &FollowCameraBrainTarget::OnPlayerPosition>(
            this);
    }

    // Only remembered here; the move itself waits for `OnLateUpdate`.
    void OnPlayerPosition(NPlayerPositionChange& message) { _playerPosition = message.position; }

    void OnLateUpdate() override
    {
        if (!_brain->active())
            return;
        Vector3 goal = _brain->state().lookAt;
        // Height comes from the hero alone: at y = 4 the goal is 6.5 with the default 2.5. The
        // look-at point gives x and z.
        goal.y = _playerPosition.y + _heightAbovePlayer;
        Vector3 position = transform().position();
        // Each axis is damped by itself and keeps its own speed in `_smoothingVelocity` from frame
        // to frame; resetting that would make the motion jerk.
        for (int axis = 0; axis < 3; ++axis)
            position[axis] = Math::SmoothDamp(position[axis], goal[axis], _smoothingVelocity[axis],
                                              _smoothingTime, Time::delta());
        transform().SetPosition(position);
    }

    Ref<CameraBrain> _brain;
    float _heightAbovePlayer = 2.5f;
    float _smoothingTime = 0.1f;

    // Zero until the first message, so the goal's height is counted from the ground level 0 before
    // it.
    Vector3 _playerPosition{0};
    Vector3 _smoothingVelocity{0};
};

COMPONENT(FollowCameraBrainTarget)
    .needs("brain", &FollowCameraBrainTarget::_brain)
    .field("heightAbovePlayer", &FollowCameraBrainTarget::_heightAbovePlayer)
    .field("smoothingTime", &FollowCameraBrainTarget::_smoothingTime);
