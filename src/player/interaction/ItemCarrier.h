#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/save/SaveData.h"
#include "movement/overriders/MovementHolds.h"
#include "player/interaction/InteractionContracts.h"

class BaseCharacterAnimation;
class CharacterMoverNavmesh;
class RaycastPositionSource;
struct NLevelUnloading;
struct QPlayerCurrentPickup;

/// Hands that carry one thing: taking it, putting it down or in its place, and keeping it in the save. What they reach
/// for is up to the subclass.
class ItemCarrier : public ComponentSetTrigger<IInteractionObject>, public IInteractor {
public:
    SceneObject& sceneObject() override { return object(); }
    CharacterMover* mover() override;
    CharacterAnimation* Anim() override;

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

    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;

protected:
    friend struct Description<ItemCarrier>;

    virtual bool InteractionBlockedByInteractionRequirement() const = 0;

    // For what is taken only after the button was held for a while.
    void BeginPickup(IPickupable& item);
    void EndPickup();
    bool isBeginningPickup() const { return _pickupingItem; }
    /// From the press of the button until something is in the hand.
    bool isTaking() const { return _pickupingItem || _pickupMovementOverrider.isPickingUp; }
    /// Each frame. True while the button is held for something.
    bool UpdatePickup();

    Ref<CharacterMoverNavmesh> _mover;
    Ref<BaseCharacterAnimation> _anim;
    PickupMovementOverrider _pickupMovementOverrider;
    Ref<IPickupable> _currentPickup;
    // In reach: where it fits, or else what it can be used on.
    Ref<IDropTarget> _currentDropTarget;
    Ref<IPickupInteractionSpot> _currentPickupInteractSpot;

private:
    void Act(std::function<void()> action);
    void Take(IPickupable& item);
    void LetGo(IPickupable& item);
    void UpdateDropMarker();
    void OnGetCurrentPickup(QPlayerCurrentPickup& query);
    void OnLevelSave();
    void OnLevelUnloading(NLevelUnloading& message);
    void OnLoadPosition();

    Ref<SceneObject> _pickUpAnchor;
    Ref<RaycastPositionSource> _dropPosition;
    Ref<SceneObject> _dropMarker;
    float _dropMarkerHideTime = 1; // seconds of walking

    Ref<IPickupable> _lastPickup;
    Ref<IPickupable> _pickupingItem; // the button is held for it
    double _pickupStartTime = 0;
    PauseMovementOverrider _pauseMovementOverrider;
    std::optional<double> _dropMarkerMoveStartTime;
};
