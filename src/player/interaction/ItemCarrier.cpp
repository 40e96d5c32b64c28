/*
 * Takes an item into the hand, hides it there and puts it back into the world, by dropping it or
 * giving it to a target. BeginPickup starts the hold, UpdatePickup measures it and calls
 * PickUpItem; the change itself waits in an action passed to Act until the animation asks for it.
 * Much can happen in between, so these actions check _currentPickup again. The marker, the pickup
 * query and Save all depend on that field.
 */
#include "player/interaction/ItemCarrier.h"

#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/ISaveDataContainer.h"
#include "core/save/PersistentDataManager.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/physics/Physics.h"
#include "engine/run/Time.h"
#include "engine/text/Strings.h"
#include "figures/BaseCharacterAnimation.h"
#include "levels/LevelManager.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "movement/navigation/MovingPlatform.h"
#include "player/aids/RaycastPositionSource.h"
#include "player/interaction/ButtonPrompt.h"

COMPONENT(ItemCarrier)
    .needs("mover", &ItemCarrier::_mover)
    .needs("pickUpAnchor", &ItemCarrier::_pickUpAnchor)
    .needs("anim", &ItemCarrier::_anim)
    .needs("dropPosition", &ItemCarrier::_dropPosition)
    .field("dropMarker", &ItemCarrier::_dropMarker)
    .field("dropMarkerHideTime", &ItemCarrier::_dropMarkerHideTime)
    .field("pickupMovementOverrider", &ItemCarrier::_pickupMovementOverrider);

void ItemCarrier::OnCreate()
{
    Messenger::AddPersistentListener<QPlayerCurrentPickup, &ItemCarrier::OnGetCurrentPickup>(this);
    Messenger::AddPersistentListener<CLevelSave, &ItemCarrier::OnLevelSave>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &ItemCarrier::OnLevelUnloading>(this);
    Messenger::AddPersistentListener<CPlayerLoadPosition, &ItemCarrier::OnLoadPosition>(this);
}

void ItemCarrier::OnDisable()
{
    // A hold cut short here has to be ended, or movement would stay paused and the isPickingUp
    // state set.
    ComponentSetTrigger::OnDisable();
    if (_pickupingItem)
        EndPickup();
}

CharacterMover* ItemCarrier::mover()
{
    return _mover;
}

CharacterAnimation* ItemCarrier::Anim()
{
    return _anim;
}

static Spawnable* AsSpawnable(IPickupable* item)
{
    return dynamic_cast<Spawnable*>(item);
}

/// None in scenes that aren't saved.
static ISaveDataContainer* ContainerOf(const Scene* scene)
{
    return LevelManager::GetSaveDataContainer(scene);
}

// ---- Taking ----

void ItemCarrier::BeginPickup(IPickupable& item)
{
    _pickupingItem = &item;
    _pickupStartTime = Time::now();
    item.OnBeginGrab();
    _pauseMovementOverrider.Start(_mover);
    _anim->SetState("isPickingUp", true);
    ButtonPrompt::SetDuration(item.pickupTime());
}

void ItemCarrier::EndPickup()
{
    _pickupingItem = nullptr;
    _pauseMovementOverrider.End();
    _anim->SetState("isPickingUp", false);
}

bool ItemCarrier::UpdatePickup()
{
    if (_pickupingItem.lost())
        EndPickup();
    if (_currentPickup.lost()) { // the story has taken it out of his hand
        _currentPickup = nullptr;
        _anim->SetState("isCarrying", false);
    }
    if (!_pickupingItem)
        return false;
    if (Time::now() - _pickupStartTime >= _pickupingItem->pickupTime()) {
        // EndPickup clears _pickupingItem, so the item is kept here for PickUpItem. A pickupTime()
        // of 0 gets here at the first update after BeginPickup.
        Ref<IPickupable> item = _pickupingItem;
        EndPickup();
        PickUpItem(*item);
    }
    return true;
}

/// When the animation says so.
void ItemCarrier::Act(std::function<void()> action)
{
    _pickupMovementOverrider.Start(*_anim, *_mover, std::move(action));
}

void ItemCarrier::PickUpItem(IPickupable& item, bool ignoreInteractionBlocker)
{
    if (_pickupMovementOverrider.isPickingUp || _currentPickup ||
        (!ignoreInteractionBlocker && InteractionBlockedByInteractionRequirement()))
        return;
    _anim->PickUpItem();
    _anim->SetCarryItem(item.carrySprite(), &item.sceneObject());
    Act([this, taken = Ref(&item)] {
        if (taken && !_currentPickup) // the animation may say it twice
            Take(*taken);
        else if (!_currentPickup) // it has gone meanwhile
            _anim->SetState("isCarrying", false);
    });
    // While this is set, PickUpItem refuses, and DropItem goes on only when it interrupts.
    _pickupMovementOverrider.isPickingUp = true;
}

void ItemCarrier::Take(IPickupable& item)
{
    SceneObject& object = item.sceneObject();
    // What is carried is saved with the player, under "holding", so it leaves the container of its
    // scene; kept in both, it could come back twice after a load.
    if (Spawnable* spawnable = AsSpawnable(&item))
        if (ISaveDataContainer* container = ContainerOf(object.scene()))
            container->RemoveSpawnable(*spawnable);
    object.SetParent(_pickUpAnchor);
    object.transform().SetLocalPosition(Math::zero);
    _currentPickup = &item;
    item.OnPickup();
    object.SetActive(false);
    _mover->AddSpeedModifier(&item);
    Messenger::Dispatch(NPlayerIsPickingUp{.pickup = &item});
}

// ---- Putting down ----

bool ItemCarrier::GetDropPosition(Vector3& position, bool allowPlatform, bool allowWater) const
{
    if (_dropPosition->GetDropPosition(position, allowPlatform, allowWater))
        return true;
    // In a corner it lands where he stands.
    position = _mover->position();
    const MovingPlatform* platform = _mover->currentPlatform();
    if (platform && !platform->allowDropItems())
        return false;
    constexpr float free = 0.5f;
    Collider* blocker = nullptr;
    LayerMask blockers = _dropPosition->dropBlockerLayers();
    // One slot is enough, as it only matters whether anything overlaps. With no blocker layers
    // set, the spot counts as free.
    return !blockers.bits || !Physics::OverlapSphere({&blocker, 1}, position, free, blockers);
}

// Puts the item down with the animation, or at once with skipOverrider. A position that is passed
// in is used unchecked. While another action is active only skipOverrider gets through, and during
// a pickup not even that, unless isInterupting is set.
void ItemCarrier::DropItem(bool skipOverrider, std::optional<Vector3> dropPosition, bool isInterupting)
{
    bool isBusy =
        _pickupMovementOverrider.isPickingUp || (_pickupMovementOverrider.isActive() && !skipOverrider);
    if (!_currentPickup || (isBusy && !isInterupting))
        return;
    Vector3 place = dropPosition.value_or(transform().position());
    if (!dropPosition &&
        !GetDropPosition(place, _currentPickup->allowDropOnPlatform(), _currentPickup->allowDropInWater())) {
        // The normal way may fail and leaves the item in the hand; skipOverrider goes ahead
        // regardless, at his own position.
        if (!skipOverrider)
            return;
        place = transform().position();
    }
    // The place is fixed now, but the drop may run later. If the item has gone by then, or is no
    // longer the one in the hand, nothing happens.
    auto drop = [this, dropped = _currentPickup, place] {
        if (!dropped || _currentPickup != dropped)
            return;
        OnDropItem(*dropped, place, transform().rotation(), _mover->forward());
        _lastPickup = dropped;
        LetGo(*dropped);
    };
    if (skipOverrider) {
        _pickupMovementOverrider.End();
        drop();
    } else {
        Act(drop);
    }
    _anim->DropItem();
}

void ItemCarrier::OnDropItem(IPickupable& item, Vector3 position, Quaternion rotation, Vector3 forward)
{
    // The level at the landing spot decides which scene's container takes the item, not the scene
    // it was picked up in. Without a level there, the active scene does.
    const SceneObject* ground = LevelManager::GetRootAt(position);
    ISaveDataContainer* container = ContainerOf(ground ? ground->scene() : &Scenes::active());
    SceneObject& object = item.sceneObject();
    object.SetParent(container ? container->spawnParent() : nullptr);
    if (Spawnable* spawnable = AsSpawnable(&item); spawnable && container)
        container->AddSpawnable(*spawnable);
    // The pose is set after the new parent, so whatever the change of parent does to the transform
    // is overwritten.
    object.transform().SetPose(position, rotation);
    object.SetActive(true);
    item.OnDrop(forward);
}

void ItemCarrier::PlaceItem(IDropTarget& target)
{
    if (!_currentPickup)
        return;
    Act([this, placed = _currentPickup, target = Ref(&target)] {
        // Does nothing if the item has left the hand before the animation got here, or if the
        // action is called twice.
        if (!placed || _currentPickup != placed)
            return;
        if (!target) // it has gone meanwhile
            return _anim->SetState("isCarrying", true);
        SceneObject& object = placed->sceneObject();
        placed->OnPlace(*target);
        object.SetActive(true);
        target->ReceiveItem(*placed);
        // Unless the target has used it up, it stays there after a load.
        Spawnable* spawnable = AsSpawnable(placed);
        // Looked up only after ReceiveItem, since the target may have moved the item, hidden it or
        // used it up.
        ISaveDataContainer* container = ContainerOf(object.scene());
        if (spawnable && container && object.activeInHierarchy() && !spawnable->destroyRequested())
            container->AddSpawnable(*spawnable);
        _lastPickup = nullptr;
        LetGo(*placed);
    });
    _anim->DropItem();
}

void ItemCarrier::LetGo(IPickupable& item)
{
    // Takes back the modifier that Take or Load added. The hand is emptied before the message goes
    // out, so a listener that asks for the current pickup gets none.
    _mover->RemoveSpeedModifier(&item);
    _currentPickup = nullptr;
    Messenger::Dispatch(NPlayerIsPuttingDown{.pickup = &item});
}

void ItemCarrier::InteractItem(IPickupInteractionSpot& spot)
{
    if (!_currentPickup)
        return;
    spot.UseItem(*_currentPickup);
    if (_currentPickup) // it may look another way now
        _anim->SetCarryItem(_currentPickup->carrySprite(), &_currentPickup->sceneObject());
}

// ---- Where it would land ----

void ItemCarrier::OnLateUpdate()
{
    if (_dropMarker)
        UpdateDropMarker();
}

void ItemCarrier::UpdateDropMarker()
{
    bool isWalking = _mover->idleTime() <= 0;
    if (!isWalking)
        _dropMarkerMoveStartTime = {};
    else if (!_dropMarkerMoveStartTime)
        _dropMarkerMoveStartTime = Time::now();
    // The start time is set whenever he walks, so it can be read here. With a hide time of 3, a
    // walk begun at 10 hides the marker from 13 until he stands.
    bool isTired = isWalking && Time::now() - *_dropMarkerMoveStartTime >= _dropMarkerHideTime;

    Vector3 place;
    // The search for a place comes last, so it runs only when everything else allows a marker;
    // place is read only if it succeeded.
    bool isShown =
        _currentPickup && !_currentDropTarget && !_currentPickupInteractSpot && !_mover->isJumping() &&
        !isTired &&
        GetDropPosition(place, _currentPickup->allowDropOnPlatform(), _currentPickup->allowDropInWater());
    if (isShown)
        _dropMarker->transform().SetPosition(place);
    _dropMarker->SetActive(isShown);
}

// ---- The save ----

void ItemCarrier::OnGetCurrentPickup(QPlayerCurrentPickup& query)
{
    query.pickup = _currentPickup;
}

void ItemCarrier::OnLevelSave()
{
    JSONSaveData record(PersistentDataManager::playerData());
    Save(record);
}

/// Since a door has saved, he may have taken something or put it down.
void ItemCarrier::OnLevelUnloading(NLevelUnloading& message)
{
    if (message.saving)
        OnLevelSave();
}

void ItemCarrier::OnLoadPosition()
{
    Load(ImmutableJSONSaveData(PersistentDataManager::playerData()));
}

void ItemCarrier::Save(SaveData& record) const
{
    JSONSaveData holding;
    if (Spawnable* carried = AsSpawnable(_currentPickup)) {
        Json data = Json::Object();
        carried->Save(data);
        holding.SetString("id", carried->spawnableID());
        holding.SetString("identifier", carried->identifier());
        holding.SetJsonNode("data", data);
    }
    // Written even when the hand is empty, so that an item put down since the last save is
    // overwritten and doesn't return.
    record.SetJsonNode("holding", holding.data());
}

void ItemCarrier::Load(const SaveData& record)
{
    if (!record.hasAny())
        return;
    // What he holds now gives way to the record. Its speed modifier is removed first, while the
    // item still exists.
    if (Spawnable* carried = AsSpawnable(_currentPickup)) {
        _mover->RemoveSpeedModifier(_currentPickup);
        _currentPickup = nullptr;
        SpawnManager::Despawn(*carried);
    }

    ImmutableJSONSaveData holding(record.GetJsonNode("holding"));
    Json data = holding.GetJsonNode("data");
    std::string identifier = holding.GetString("identifier");
    if (IsBlank(identifier) && data.size() > 0) // old saves
        identifier = data.members().begin()->first;
    std::string id = holding.GetString("id");
    // An empty holding just means an empty hand. Only an entry whose template is missing is
    // reported, and loading goes on.
    if (holding.hasAny() && !Spawnables::GetSpawnableTemplate(id))
        PersistentDataManager::ReportDamage("what the hero carried is lost, there is no \"" + id + "\"");
    Spawnable* spawned = SpawnManager::SpawnLocal(id, Math::zero, Math::identity, identifier, _pickUpAnchor);
    _currentPickup = dynamic_cast<IPickupable*>(spawned);
    _anim->SetState("isCarrying", bool(_currentPickup));
    if (!_currentPickup)
        return;
    // From here on it does what Take does, but without OnPickup and the message.
    spawned->Load(data);
    spawned->object().SetActive(false);
    _mover->AddSpeedModifier(_currentPickup);
    _anim->SetCarryItem(_currentPickup->carrySprite(), &_currentPickup->sceneObject());
}
