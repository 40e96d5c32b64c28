#pragma once

#include "engine/event/Event.h"
#include "engine/navigation/NavigationAreas.h"
#include "player/interaction/SimpleGrabableBase.h"

class MovementAnimationController;
class RigidBody;
class SoundEventEmitter;

/// The handle of something heavy that the hero pushes and pulls along a line: a cart, a saw, a log. It stops short of
/// what is in its way, and shoves people aside where they can stand.
class GrabMover : public SimpleGrabableBase {
public:
    Event<IInteractor&> OnInteractGrab;
    Event<IInteractor&> OnInteractRelease; // whatever ended it

    /// Puts the heavy thing at a share of its line.
    void SetPosition(float t);
    /// The hero lets go, whatever he wants.
    void ForceRelease();
    /// Nobody can take it from now on; who holds it may go on.
    void Lock() { _isLocked = true; }
    using SimpleGrabableBase::curentInteractor;

    bool CanInteract(IInteractor& interactor) override;
    bool releaseOnInteract() const override { return !_customRelease; }
    bool releaseOnInteractEnd() const override { return !_customRelease && _requireHold; }

    void OnGrab(IInteractor& interactor) override;
    bool OnRelease(IInteractor& interactor, bool force) override;
    Vector3 GetNewPosition(Vector3 oldPosition, Vector2 input, float delta, float& speed,
                           Vector3& forward) override;

protected:
    std::string animationBool() const override { return "isPushing"; }

private:
    friend struct Description<GrabMover>;
    struct Meeting;

    Vector3 AlongLine(Vector3 offset) const;
    Vector3 ClampToLine(Vector3 point) const;
    Vector3 MakeWay(Vector3 desired) const;
    std::vector<Meeting> FindInWay(Vector3 direction, float way) const;
    float FreeWay(const Meeting& meeting, Vector3 direction, float way) const;
    void PushAside(const std::vector<Meeting>& meetings, Vector3 direction, float way) const;
    bool IsOnGround() const;

    Ref<RigidBody> _movingBase;
    bool _doRigidbodySweepTest = true;
    Ref<SceneObject> _pathStart, _pathEnd;
    float _speedModifier = 1;
    bool _requireHold = true;    // he lets go with the button
    bool _customRelease = false; // somebody else decides when he lets go
    bool _restrictToNavMesh = false;
    AreaMask _navMeshLayers;
    float _positionRayCheckDistance = 0.2f; // above and below the handle, where ground must be
    Ref<MovementAnimationController> _anim; // lets it roll
    Ref<SoundEventEmitter> _movingSound;
    float _sweepSkinWidth = 0.1f; // kept between it and what is in its way

    bool _isLocked = false;
};
