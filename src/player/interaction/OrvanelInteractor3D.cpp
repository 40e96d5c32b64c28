/*
 * Chooses what the interact button would act on and carries out its press and release. OnUpdate
 * stores the choice in _currentInteractable, along with the drop target or use spot that
 * ItemCarrier keeps, and OnInteractBegin later acts on these without searching again. What the
 * hands are doing decides the branch: holding on goes before carrying, and carrying before taking
 * something new. Climbing runs beside this, with its own jump spot and label, and ends in GrabOn
 * like other grabbing. _currentGrabbable and _currentPickup are the state that ties these paths
 * together.
 */
#include "player/interaction/OrvanelInteractor3D.h"

#include "core/contracts/Requirements.h"
#include "engine/math/Flat.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "figures/BaseCharacterAnimation.h"
#include "levels/LevelManager.h"
#include "levels/screens/UIController.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/aids/JumpInteractDetector.h"
#include "player/interaction/ButtonPrompt.h"

using Math::Flat;

COMPONENT(OrvanelInteractor3D)
    .base<ItemCarrier>()
    .order(10) // when the hero has moved
    .field("useViewAngle", &OrvanelInteractor3D::_useViewAngle)
    .field("viewAngle", &OrvanelInteractor3D::_viewAngle)
    .field("minInteractionDistance", &OrvanelInteractor3D::_minInteractionDistance)
    .field("verticalPickupDistanceRange", &OrvanelInteractor3D::_verticalPickupDistanceRange)
    .field("jumpInteractSpotDetector", &OrvanelInteractor3D::_jumpInteractSpotDetector)
    .field("autoDropItemsOnDropPoints", &OrvanelInteractor3D::_autoDropItemsOnDropPoints)
    .field("pickupRequirements", &OrvanelInteractor3D::_pickupRequirements)
    .field("climbRequirements", &OrvanelInteractor3D::_climbRequirements)
    .field("interactionBlocker", &OrvanelInteractor3D::_interactionBlocker);

void OrvanelInteractor3D::OnCreate()
{
    ItemCarrier::OnCreate();
    // The mover raises this when it is blocked and no jump of its own is under way or waited for,
    // so an automatic jump goes before an automatic climb.
    _mover->onNoAvailableMovement.Add(this, &OrvanelInteractor3D::TriggerAutoClimb);
}

/// Who is hidden can't use what he stood at.
void OrvanelInteractor3D::OnDisable()
{
    ItemCarrier::OnDisable();
    // The exchange clears the choice and hands the old one to the label in one step, so that its
    // highlight is taken back and a later press finds nothing.
    _interactionLabel.SetTarget(std::exchange(_currentInteractable, nullptr), nullptr);
    _jumpLabel.SetTarget(std::exchange(_currentJumpInteractSpot, nullptr), nullptr);
}

float OrvanelInteractor3D::radius() const
{
    const auto* reach = Get<SphereCollider>();
    // Without a sphere the reach is 0, and only an object's own additionalInteractDistance() still
    // lets it be chosen.
    return reach ? reach->radius() : 0;
}

// ---- What is chosen ----

void OrvanelInteractor3D::OnUpdate()
{
    // While the button is held for an item the choice stays frozen, so neither the target nor its
    // label changes in the middle of the pickup.
    if (!LevelManager::isReady() || UpdatePickup())
        return;

    Ref<IInteractionObject> previous = _currentInteractable;
    UpdateCurrentInteractables();
    _interactionLabel.SetTarget(previous, _currentInteractable);

    Ref<IJumpInteractSpot> previousSpot = _currentJumpInteractSpot;
    _currentJumpInteractSpot = GetClosestJumpSpot(_mover->forward());
    _jumpLabel.SetTarget(previousSpot, _currentJumpInteractSpot);
}

void OrvanelInteractor3D::UpdateCurrentInteractables()
{
    // ChooseInteractable fills these two only on some of its paths. Cleared first, they can't keep
    // a target from the last frame that a press would still use.
    _currentDropTarget = nullptr;
    _currentPickupInteractSpot = nullptr;
    _currentInteractable = _mover->isJumping() ? nullptr : ChooseInteractable();
    // With the automatic drop on, coming into reach of a fitting target is enough: the item is
    // placed here without a press.
    if (_currentDropTarget && _autoDropItemsOnDropPoints)
        PlaceItem(*_currentDropTarget);
}

IInteractionObject* OrvanelInteractor3D::ChooseInteractable()
{
    // Hands that hold on choose nothing new. At most the held thing itself stays chosen, so that
    // its prompt remains.
    if (_currentGrabbable) {
        auto* held = dynamic_cast<IInteractionGrabable*>(_currentGrabbable.get());
        return held && held->keepInteractionPrompt() ? held : nullptr;
    }
    if (!_currentPickup) {
        if (InteractionBlockedByInteractionRequirement())
            return nullptr;
        return GetClosestInteractable<IInteractable>(
            [&](IInteractable& each) { return each.CanInteract(*this) && IsWithinVerticalRange(each); });
    }
    if (_pickupMovementOverrider.isActive())
        return nullptr;
    // Looked up before the requirements are asked, so a carried item can still go to its place
    // while other interaction is blocked.
    _currentDropTarget = GetClosestInteractable<IDropTarget>(
        [&](IDropTarget& each) { return each.IsAcceptingItem(_currentPickup); });
    if (_currentDropTarget)
        return _currentDropTarget;
    if (InteractionBlockedByInteractionRequirement())
        return nullptr;
    // Only when no drop target fits does the carried item look for something to be used on.
    _currentPickupInteractSpot = GetClosestInteractable<IPickupInteractionSpot>(
        [&](IPickupInteractionSpot& each) { return each.AcceptItem(_currentPickup); });
    return _currentPickupInteractSpot;
}

/// What is behind him comes after all that he looks at. Of equally near ones the one that came into reach first.
template <class T, class Fits>
T* OrvanelInteractor3D::GetClosestInteractable(Fits fits)
{
    constexpr float behind = 1000;
    T* closest = nullptr;
    float least = Physics::endless;
    for (IInteractionObject* each : elements()) {
        auto* candidate = dynamic_cast<T*>(each);
        if (!candidate || !fits(*candidate) || GetInteractability(*each) != InteractabilityStatus::Clear)
            continue;
        Vector3 way = each->sceneObject().transform().position() - transform().position();
        float distance = glm::length(way);
        // The penalty sorts without excluding. With the view angle on and the default limits, a
        // thing 0.05 away behind him passes GetInteractability but counts as 1000.05, so one 1.5
        // ahead wins. Worn things are put last in the same way.
        if (each->isWorn() ||
            (_useViewAngle && Math::Angle(Flat(way), Flat(transform().forward())) > _viewAngle))
            distance += behind;
        if (distance >= least)
            continue;
        least = distance;
        closest = candidate;
    }
    return closest;
}

bool OrvanelInteractor3D::IsWithinVerticalRange(IInteractable& interactable) const
{
    float height = interactable.sceneObject().transform().position().y - transform().position().y;
    // Both ends count as inside. With the default range of -1 to 1, a thing 0.8 higher passes and
    // one 1.2 higher does not.
    return height >= _verticalPickupDistanceRange.x && height <= _verticalPickupDistanceRange.y;
}

OrvanelInteractor3D::InteractabilityStatus OrvanelInteractor3D::GetInteractability(IInteractionObject& object)
{
    using enum InteractabilityStatus;
    // The kinds are tested in this order and only the first match is asked. An object of none of
    // these kinds goes straight on to the distance tests.
    if (auto* interactable = dynamic_cast<IInteractable*>(&object)) {
        if (!interactable->CanInteract(*this))
            return NotInteractable;
        if (!IsWithinVerticalRange(*interactable))
            return OutOfVerticalRange;
    } else if (auto* target = dynamic_cast<IDropTarget*>(&object)) {
        if (!target->IsAcceptingItem(_currentPickup))
            return IncompatibleItem;
    } else if (auto* spot = dynamic_cast<IPickupInteractionSpot*>(&object)) {
        if (!spot->AcceptItem(_currentPickup))
            return IncompatibleItem;
    }

    Vector3 here = transform().position(), there = object.sceneObject().transform().position();
    // Reach and angle are measured on the ground plane, so a difference in height does not use up
    // reach.
    Vector3 level = Flat(there - here);
    float distance = glm::length(level);
    if (distance > radius() + object.additionalInteractDistance())
        return OutOfReach;
    // Very near things skip the angle test, since their direction swings widely with each small
    // step: at the default 0.1, something 0.05 away is accepted even behind him.
    if (_useViewAngle && distance > _minInteractionDistance &&
        Math::Angle(level, Flat(transform().forward())) > _viewAngle)
        return OutOfViewAngle;

    LayerMask blocking = object.interactionRaycastBlockingLayers();
    auto isBlocked = [&](Vector3 from, Vector3 to) {
        // An empty mask means that nothing blocks, and no ray is cast at all.
        return blocking.bits &&
               Physics::RayCast({from, Math::Normalize(to - from)}, glm::distance(from, to), blocking);
    };
    // The line must be free in both directions. The status tells from which end the ray was
    // stopped.
    if (isBlocked(here, there))
        return RaycastBlockedFromInteractor;
    return isBlocked(there, here) ? RaycastBlockedFromInteractable : Clear;
}

bool OrvanelInteractor3D::IsAllowed(PlayerInteraction interaction) const
{
    // Without a blocker set, every interaction is allowed.
    return !_interactionBlocker || _interactionBlocker->IsAllowed(interaction);
}

bool OrvanelInteractor3D::InteractionBlockedByInteractionRequirement() const
{
    return !IsAllowed(PlayerInteraction::Interact) || !IsAllSatisfied(_pickupRequirements);
}

bool OrvanelInteractor3D::ClimbBlockedByInteractionRequirement() const
{
    // Asks for Interact only. The Climb permission is tested by GetClosestJumpSpot and
    // TriggerAutoClimb before they look for a spot.
    return !IsAllowed(PlayerInteraction::Interact) || !IsAllSatisfied(_climbRequirements);
}

// ---- The interact button ----

void OrvanelInteractor3D::OnInteractBegin()
{
    if (_mover->isJumping())
        return;
    // A press while holding on is used up here even if the thing does not let go on it, so it
    // can't also drop or take something.
    if (auto* held = dynamic_cast<IInteractionGrabable*>(_currentGrabbable.get())) {
        if (held->releaseOnInteract())
            Release(false);
        return;
    }
    if (_currentPickup) {
        if (_currentDropTarget)
            PlaceItem(*_currentDropTarget);
        else if (_currentPickupInteractSpot)
            InteractItem(*_currentPickupInteractSpot);
        else
            DropItem();
        return;
    }
    if (_pickupMovementOverrider.isPickingUp) // a second press must not take another one from a heap
        return;
    // One thing may be of several kinds, and go with the first.
    Ref<IInteractionObject> chosen = _currentInteractable;
    // A dynamic_cast of null gives null, so with nothing chosen all three blocks are passed over.
    if (auto* activatable = dynamic_cast<IActvatable*>(chosen.get()))
        activatable->OnInteract(*this);
    if (auto* item = dynamic_cast<IPickupable*>(chosen.get())) {
        // An item with a pickup time is only begun here. UpdatePickup carries it on from OnUpdate,
        // and OnInteractEnd ends it if the button comes up while it is still beginning.
        if (item->pickupTime() != 0)
            BeginPickup(*item);
        else
            PickUpItem(*item);
    }
    if (auto* grabbable = dynamic_cast<IInteractionGrabable*>(chosen.get()))
        GrabOn(*grabbable);
}

void OrvanelInteractor3D::OnInteractEnd()
{
    if (isBeginningPickup()) {
        EndPickup();
        ButtonPrompt::SetDuration(-1);
    }
    Ref<IInteractionGrabable> held = dynamic_cast<IInteractionGrabable*>(_currentGrabbable.get());
    if (!held || !held->releaseOnInteractEnd())
        return;
    // Asked for before Release, while the thing is still held.
    std::string animation = held->completeAnimationTrigger();
    Release(false);
    if (!animation.empty())
        _anim->SetState(animation, false);
    ButtonPrompt::SetDuration(-1);
}

// ---- Holding on and climbing ----

void OrvanelInteractor3D::GrabOn(IGrabable& grabbable)
{
    // A second grab is ignored while something is held; Regrab is the way to change over.
    if (_currentGrabbable)
        return;
    _mover->Stop();
    // Set before OnGrab, so that a Release or Regrab called from inside it already finds the new
    // thing.
    _currentGrabbable = &grabbable;
    grabbable.OnGrab(*this);
}

void OrvanelInteractor3D::Release(bool force)
{
    Ref<IGrabable> held = _currentGrabbable;
    // The thing may refuse unless forced, and then stays held. OnRelease may also have made the
    // hero grab something else; the second comparison keeps that from being wiped out.
    if (held && held->OnRelease(*this, force) && _currentGrabbable == held)
        _currentGrabbable = nullptr;
}

void OrvanelInteractor3D::Regrab(IGrabable& grabbable)
{
    // The new thing is entered before the old one is let go, so the hands never count as free in
    // between. The release is forced and its answer is not needed.
    Ref<IGrabable> previous = std::exchange(_currentGrabbable, &grabbable);
    if (previous)
        previous->OnRelease(*this, true);
    grabbable.OnGrab(*this);
}

bool OrvanelInteractor3D::canInteract() const
{
    return !_currentGrabbable && !_currentPickup && !isTaking() && !UIController::isInCriticalDialogue();
}

IJumpInteractSpot* OrvanelInteractor3D::GetClosestJumpSpot(Vector3 direction) const
{
    // No climb is offered while the hands are busy or a pickup movement is still running.
    if (!_jumpInteractSpotDetector || !IsAllowed(PlayerInteraction::Climb) || !canInteract() ||
        _pickupMovementOverrider.isActive())
        return nullptr;
    return _jumpInteractSpotDetector->GetJumpInteractable(direction);
}

bool OrvanelInteractor3D::TriggerClimb(IJumpInteractSpot& spot)
{
    if (ClimbBlockedByInteractionRequirement() || !canInteract() || !spot.interactable())
        return false;
    // canInteract() has just made sure that nothing is held, so GrabOn can't turn this down.
    GrabOn(spot);
    return true;
}

bool OrvanelInteractor3D::TriggerClimb(Vector3 forward)
{
    // An endless blocked time passes any finite waiting time, so the climb starts at once.
    return TriggerAutoClimb(forward, Physics::endless);
}

bool OrvanelInteractor3D::TriggerAutoClimb(Vector3 direction, float blockedTime)
{
    if (!_jumpInteractSpotDetector || !IsAllowed(PlayerInteraction::Climb))
        return false;
    IJumpInteractSpot* spot = _jumpInteractSpotDetector->GetJumpInteractable(direction);
    // If a spot asks for 0.5 seconds and he has pushed for 0.3, this returns false and a later
    // call with a longer time can succeed.
    return spot && blockedTime >= spot->movementWaitTime() && TriggerClimb(*spot);
}
