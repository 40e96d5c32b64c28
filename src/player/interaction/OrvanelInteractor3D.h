#pragma once

#include "movement/blocking/InteractionBlocking.h"
#include "player/interaction/InteractionVisualizerBase.h"
#include "player/interaction/ItemCarrier.h"

class JumpInteractDetector;

/// The hero's hands. Of all that can be used around him they choose one, light it, and do with it what the interact
/// button asks: use it, take it, put down or place what is carried, hold on and let go.
///
/// As a requirement it is satisfied while the hands are free.
class OrvanelInteractor3D : public ItemCarrier, public IInteractionRequirement {
public:
    /// Why something can't be chosen. The first of these that applies.
    enum class InteractabilityStatus {
        NotInteractable,
        IncompatibleItem,
        OutOfReach,
        OutOfVerticalRange,
        OutOfViewAngle,
        RaycastBlockedFromInteractor,
        RaycastBlockedFromInteractable,
        Clear,
    };

    bool isSatisfied() const override { return canInteract(); }

    // ---- What is chosen ----

    std::vector<IInteractionObject*> interactionObjects() const { return elements(); }
    InteractabilityStatus GetInteractability(IInteractionObject& object);
    float radius() const;
    bool canInteract() const;
    /// What the interact button would act on; none when there is nothing.
    IInteractionObject* currentInteractable() const { return _currentInteractable; }
    /// What a jump would climb.
    IJumpInteractSpot* currentJumpInteractSpot() const { return _currentJumpInteractSpot; }

    // ---- The interact button ----

    void OnInteractBegin();
    void OnInteractEnd();

    // ---- Holding on and climbing ----

    IGrabable* currentGrabable() const { return _currentGrabbable; }
    void GrabOn(IGrabable& grabbable);
    void Release(bool force) override;
    void Regrab(IGrabable& grabbable) override;

    bool TriggerClimb(IJumpInteractSpot& spot);
    /// Climbs what lies that way; false when there is nothing.
    bool TriggerClimb(Vector3 forward);
    /// The same for who has pushed that way for some seconds.
    bool TriggerAutoClimb(Vector3 direction, float blockedTime);

    void OnCreate() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    friend struct Description<OrvanelInteractor3D>;

    // ---- Choosing ----

    void UpdateCurrentInteractables();
    IInteractionObject* ChooseInteractable();
    template <class T, class Fits>
    T* GetClosestInteractable(Fits fits);
    bool IsWithinVerticalRange(IInteractable& interactable) const;
    IJumpInteractSpot* GetClosestJumpSpot(Vector3 direction) const;
    bool IsAllowed(PlayerInteraction interaction) const;
    bool InteractionBlockedByInteractionRequirement() const override;
    bool ClimbBlockedByInteractionRequirement() const;

    // ---- What designers set ----

    bool _useViewAngle = false;
    float _viewAngle = 90;
    float _minInteractionDistance = 0.1f; // nearer things may be anywhere around
    Vector2 _verticalPickupDistanceRange{-1, 1};
    Ref<JumpInteractDetector> _jumpInteractSpotDetector;
    bool _autoDropItemsOnDropPoints = true;
    std::vector<Ref<IInteractionRequirement>> _pickupRequirements;
    std::vector<Ref<IInteractionRequirement>> _climbRequirements;
    Ref<PlayerInteractionBlockingController> _interactionBlocker;

    // ---- What it remembers ----

    Ref<IInteractionObject> _currentInteractable;
    Ref<IJumpInteractSpot> _currentJumpInteractSpot;
    Ref<IGrabable> _currentGrabbable;

    InteractHighlightActivator _interactionLabel;
    JumpHighlightActivator _jumpLabel;
};
