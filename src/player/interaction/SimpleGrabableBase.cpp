/*
 * Ties a holder to this object between OnGrab and OnRelease. OnGrab remembers the interactor,
 * makes this object the mover's position overrider and sets the animation state; OnRelease undoes
 * these, unless there is no room at the release position.
 */
#include "player/interaction/SimpleGrabableBase.h"

#include "core/contracts/Requirements.h"
#include "engine/object/Describe.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

COMPONENT(SimpleGrabableBase)
    .field("requirements", &SimpleGrabableBase::_requirements)
    .field("interactionRaycastBlockingLayers", &SimpleGrabableBase::_interactionRaycastBlockingLayers);

bool SimpleGrabableBase::CanInteract(IInteractor&)
{
    return IsAllSatisfied(_requirements);
}

void SimpleGrabableBase::OnGrab(IInteractor& interactor)
{
    _curentInteractor = &interactor;
    CharacterMover* mover = CharacterMover::FetchComponent(&interactor.sceneObject());
    if (!mover)
        return;
    OnSetPositionOverrider(*mover);
    ShowHeld(interactor, true);
}

bool SimpleGrabableBase::OnRelease(IInteractor& interactor, bool force)
{
    CharacterMover* mover = CharacterMover::FetchComponent(&interactor.sceneObject());
    if (!mover) {
        _curentInteractor = nullptr;
        return true;
    }
    constexpr float nearby = 0.5f;
    // A forced release skips the test for room. So does one without a release position, which is
    // the default.
    std::optional<Vector3> place = force ? std::nullopt : releasePosition();
    if (Vector3 actual; place && !mover->CanMoveToPosition(*place, actual, nearby))
        return false;
    ShowHeld(interactor, false);
    OnRemovePositionOverrider(*mover);
    return true;
}

/// Nobody holds on to what is gone.
void SimpleGrabableBase::OnDisable()
{
    Ref<IInteractor> holder = _curentInteractor;
    if (holder)
        holder->Release(true);
    // A release that reached this object has cleared _curentInteractor. If it is still set, the
    // holder's Release did not come here, and the mover must be freed directly.
    if (holder && _curentInteractor) // it holds another thing by now
        OnRelease(*holder, true);
}

void SimpleGrabableBase::ShowHeld(IInteractor& interactor, bool isHeld) const
{
    std::string state = animationBool();
    if (!state.empty() && interactor.Anim())
        interactor.Anim()->SetState(state, isHeld);
}

void SimpleGrabableBase::OnSetPositionOverrider(CharacterMover& mover)
{
    mover.SetPositionOverrider(this);
}

void SimpleGrabableBase::OnRemovePositionOverrider(CharacterMover& mover)
{
    mover.RemovePositionOverrider(this, releasePosition());
    // Cleared last, so an override of releasePosition() can still ask who holds on.
    _curentInteractor = nullptr;
}
