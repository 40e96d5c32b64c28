#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/save/SaveData.h"
#include "movement/blocking/InteractionBlocking.h"
#include "movement/overriders/MovementHolds.h"
#include "player/interaction/InteractionVisualizerBase.h"

class BaseCharacterAnimation;
class CharacterMoverNavmesh;
class JumpInteractDetector;
class RaycastPositionSource;
struct NLevelUnloading;
struct QPlayerCurrentPickup;

/// The hero's hands. Of all that can be used around him they choose one, light it, and do with it what the interact
/// button asks: use it, take it, put down or place what is carried, hold on and let go.
///
/// As a requirement it is satisfied while the hands are free.
class OrvanelInteractor3D : public ComponentSetTrigger<IInteractionObject>,
                            public IInteractor,
                            public IInteractionRequirement {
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

    SceneObject& sceneObject() override { return object(); }
    CharacterMover* mover() override;
    CharacterAnimation* Anim() override;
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

    // ---- Carrying ----

    IPickupable* currentPickup() const { return _currentPickup; }
    /// What was put down last, unless that was in a place made for it.
    IPickupable* lastPickup() const { return _lastPickup; }
    bool isInPickupAnimation() const
    {
        return _pickupMovementOverrider.isActive() || _pauseMovementOverrider.isActive;
    }

    void PickUpItem(IPickupable& item) override { PickUpItem(item, false); }
    void PickUpItem(IPickupable& item, bool ignoreInteractionBlocker);
    /// Puts it down at a position, or where there is room. At once with `skipOverrider`, else when the animation says
    /// so. Only an interrupting one is heard while the hero is still picking up.
    void DropItem(bool skipOverrider = false, std::optional<Vector3> dropPosition = {},
                  bool isInterupting = false);
    void PlaceItem(IDropTarget& target);
    void InteractItem(IPickupInteractionSpot& spot);
    /// False when nothing can be put down here.
    bool GetDropPosition(Vector3& position, bool allowPlatform, bool allowWater) const;
    /// Puts something into the world, where the level saves it.
    static void OnDropItem(IPickupable& item, Vector3 position, Quaternion rotation, Vector3 forward);

    // The record "holding" of the hero's.
    void Save(SaveData& record) const;
    void Load(const SaveData& record);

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
    void OnLateUpdate() override;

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
    bool InteractionBlockedByInteractionRequirement() const;
    bool ClimbBlockedByInteractionRequirement() const;

    // ---- Carrying ----

    void BeginPickup(IPickupable& item);
    void EndPickup();
    void Act(std::function<void()> action);
    void Take(IPickupable& item);
    void LetGo(IPickupable& item);
    void UpdateDropMarker();
    void OnGetCurrentPickup(QPlayerCurrentPickup& query);
    void OnLevelSave();
    void OnLevelUnloading(NLevelUnloading& message);
    void OnLoadPosition();

    // ---- What designers set ----

    Ref<CharacterMoverNavmesh> _mover;
    Ref<SceneObject> _pickUpAnchor;
    Ref<BaseCharacterAnimation> _anim;
    bool _useViewAngle = false;
    float _viewAngle = 90;
    float _minInteractionDistance = 0.1f; // nearer things may be anywhere around
    Vector2 _verticalPickupDistanceRange{-1, 1};
    Ref<RaycastPositionSource> _dropPosition;
    Ref<SceneObject> _dropMarker;
    float _dropMarkerHideTime = 1; // seconds of walking
    Ref<JumpInteractDetector> _jumpInteractSpotDetector;
    bool _autoDropItemsOnDropPoints = true;
    std::vector<Ref<IInteractionRequirement>> _pickupRequirements;
    std::vector<Ref<IInteractionRequirement>> _climbRequirements;
    Ref<PlayerInteractionBlockingController> _interactionBlocker;
    PickupMovementOverrider _pickupMovementOverrider;

    // ---- What it remembers ----

    Ref<IInteractionObject> _currentInteractable;
    Ref<IDropTarget> _currentDropTarget;
    Ref<IPickupInteractionSpot> _currentPickupInteractSpot;
    Ref<IJumpInteractSpot> _currentJumpInteractSpot;
    Ref<IGrabable> _currentGrabbable;
    Ref<IPickupable> _currentPickup;
    Ref<IPickupable> _lastPickup;

    Ref<IPickupable> _pickupingItem; // the button is held for it
    double _pickupStartTime = 0;
    PauseMovementOverrider _pauseMovementOverrider;
    std::optional<double> _dropMarkerMoveStartTime;

    InteractHighlightActivator _interactionLabel;
    JumpHighlightActivator _jumpLabel;
};
