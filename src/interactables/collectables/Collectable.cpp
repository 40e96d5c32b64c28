/*
 * Puts items into the hero's inventory when he picks something up. Collectable marks itself
 * collected, adds the item, switches its object off and then raises OnCollected; AgentCollectable
 * completes its agent before that. SpawningCollectable carries the collected and active flags
 * through the save, and its animated kind follows a path when enabled. SpawnedCollectable keeps no
 * such flag: it leaves the save container and despawns.
 */
#include "interactables/collectables/Collectable.h"

#include "ai/agents/Agent.h"
#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Requirements.h"
#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "levels/LevelManager.h"
#include "progress/inventory/InventorySaveDataManager.h"

COMPONENT(Collectable)
    .base<SimpleInteractableBase>()
    .field("itemId", &Collectable::_itemId)
    .field("count", &Collectable::_count)
    .field("pickupSound", &Collectable::_pickupSound)
    .field("interactable", &Collectable::_interactable)
    .call("SetInteractable", &Collectable::SetInteractable);
COMPONENT(AgentCollectable).base<Collectable>().field("agent", &AgentCollectable::_agent);
COMPONENT(SpawningCollectable).base<Collectable>();
COMPONENT(SpawningCollectableAnimated)
    .base<SpawningCollectable>()
    .field("movingTransform", &SpawningCollectableAnimated::_movingTransform)
    .field("path", &SpawningCollectableAnimated::_path)
    .field("easeMode", &SpawningCollectableAnimated::_easeMode)
    .field("duration", &SpawningCollectableAnimated::_duration);
COMPONENT(SpawnedCollectable)
    .base<Spawnable>()
    .field("requirements", &SpawnedCollectable::_requirements)
    .field("otherRequirements", &SpawnedCollectable::_otherRequirements)
    .field("itemId", &SpawnedCollectable::_itemId)
    .field("count", &SpawnedCollectable::_count)
    .field("pickupSound", &SpawnedCollectable::_pickupSound)
    .field("interactable", &SpawnedCollectable::_interactable)
    .call("SetInteractable", &SpawnedCollectable::SetInteractable);

bool Collectable::CanInteract(IInteractor& interactor)
{
    return !_collected && _interactable && SimpleInteractableBase::CanInteract(interactor);
}

void Collectable::OnInteract(IInteractor&)
{
    _collected = true; // before the item: what follows from that may save the game
    InventorySaveDataManager::AddItem(_itemId, _count);
    AudioUtils::PlaySoundInstance(_pickupSound);
    object().SetActive(false);
    OnCollected();
}

void AgentCollectable::OnInteract(IInteractor& interactor)
{
    if (_agent)
        _agent->Complete();
    Collectable::OnInteract(interactor);
}

// ---- Remembered ones ----

std::string SpawningCollectable::identifier() const
{
    return GuidOf(object());
}

void SpawningCollectable::Save(SaveData& data)
{
    data.SetBool("Collected", _collected);
    data.SetBool("Active", object().activeSelf());
}

void SpawningCollectable::Load(const SaveData& data)
{
    _collected = data.GetBool("Collected");
    // A collected one stays off whatever "Active" says. Without an "Active" entry, one not yet
    // collected is shown.
    object().SetActive(!_collected && data.GetBool("Active", true)); // the story may not have shown it yet
}

/// Since the state was loaded, what brings it to light may have done so again.
Routine SpawningCollectable::ManualStart()
{
    // Only ever switches off: one that is not collected keeps the state it has by now.
    if (_collected)
        object().SetActive(false);
    co_return;
}

void SpawningCollectableAnimated::OnEnable()
{
    // Empty slots in the path are skipped. If no place is left, the object stays where it is.
    std::vector<Vector3> places;
    for (const Ref<SceneObject>& each : _path)
        if (each)
            places.push_back(each->transform().position());
    if (!_movingTransform || places.empty())
        return;
    Transform& moving = _movingTransform->transform();
    // Set back to the first place, so that each enabling starts the flight from the beginning.
    moving.SetPosition(places.front());
    Tween::Follow(moving, places, _duration).SetEase(_easeMode);
}

void SpawningCollectableAnimated::OnDisable()
{
    // No flight should run on while the object is off; OnEnable begins a new one.
    if (_movingTransform)
        Tween::FinishAll(_movingTransform->transform());
}

// ---- Made during play ----

bool SpawnedCollectable::CanInteract(IInteractor&)
{
    return _interactable && IsAllSatisfied(_requirements) && IsAllSatisfied(_otherRequirements);
}

void SpawnedCollectable::OnInteract(IInteractor&)
{
    // Comes before AddItem, which may lead to a save: that save would otherwise hold both the item
    // and this object. Without a container the item is still given.
    if (ISaveDataContainer* container = LevelManager::GetSaveDataContainer(object().scene()))
        container->RemoveSpawnable(*this);
    InventorySaveDataManager::AddItem(_itemId, _count);
    AudioUtils::PlaySoundInstance(_pickupSound);
    // Last, because the steps above still read this object's fields.
    SpawnManager::Despawn(*this);
}
