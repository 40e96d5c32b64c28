/*
 * Makes things after a template, either for the hand of whoever interacts or for the world when a
 * trigger completes. Both ways go through SpawnPickup: a Spawnable takes a place in a ring of
 * identifiers and despawns the one it replaces, while anything else is copied and counted. The
 * count is what closes a pile. Count, ring and next place are saved together.
 */
#include "interactables/pickups/PickupPile.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/save/Guid.h"
#include "core/save/ISaveDataContainer.h"
#include "core/spawn/SpawnManager.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"

COMPONENT(PickupPile)
    .base<SimpleInteractableBase>()
    .with(PickupSupply::describe)
    .field("pickupSound", &PickupPile::_pickupSound)
    .field("additionalTriggerEffects", &PickupPile::_additionalTriggerEffects);
COMPONENT(PickupPileMusicReactor)
    .with(PickupSupply::describe)
    .needs("trigger", &PickupPileMusicReactor::_trigger)
    .field("spawnAnimation", &PickupPileMusicReactor::_spawnAnimation)
    .field("spawnSound", &PickupPileMusicReactor::_spawnSound);

// ---- What it gives ----

IPickupable* PickupSupply::SpawnPickup()
{
    if (!_pickupTemplate)
        return nullptr;
    Transform& place = source().transform();
    auto* original = dynamic_cast<Spawnable*>(_pickupTemplate.get());
    if (!original) {
        ++_pickedUpCount;
        SceneObject& made = _pickupTemplate->sceneObject().CopyAsleep(&source());
        made.Awaken();
        return made.Get<IPickupable>();
    }

    Spawnable* spawned = SpawnManager::Spawn(original, place.position(), place.rotation(), "", &source());
    // Even with a limit of 0 the ring gets one place, so the modulo below never divides by zero. A
    // place not used yet holds an empty string.
    _spawnedIds.resize(size_t(std::max(_pickupLimit, 1)));
    // With a limit of 5, the first five things fill places 0 to 4 and the index returns to 0; the
    // sixth despawns the first and takes its place.
    std::string& oldest = _spawnedIds[size_t(_pickupIndex) % _spawnedIds.size()];
    if (!oldest.empty())
        SpawnManager::Despawn(oldest);
    oldest = spawned->identifier();
    _pickupIndex = int((size_t(_pickupIndex) + 1) % _spawnedIds.size());
    return dynamic_cast<IPickupable*>(spawned);
}

static std::string KeyOf(int place)
{
    return "Spawned nr" + std::to_string(place);
}

void PickupSupply::Save(SaveData& data)
{
    data.SetInt("pickedUpCount", _pickedUpCount);
    // Before the first spawn the ring may still have no places at all, so those that are missing
    // are written as empty.
    for (int i = 0; i < _pickupLimit; ++i)
        data.SetString(KeyOf(i), size_t(i) < _spawnedIds.size() ? _spawnedIds[size_t(i)] : "");
    data.SetInt("pickupIndex", _pickupIndex);
}

void PickupSupply::Load(const SaveData& data)
{
    _pickedUpCount = data.GetInt("pickedUpCount");
    _spawnedIds.clear();
    for (int i = 0; i < _pickupLimit; ++i)
        _spawnedIds.push_back(data.GetString(KeyOf(i)));
    // Kept within the limit, whatever was saved: a 4 becomes 2 under a limit of 3.
    _pickupIndex = std::clamp(data.GetInt("pickupIndex"), 0, std::max(_pickupLimit - 1, 0));
}

// ---- Into the hand ----

std::string PickupPile::identifier() const
{
    return GuidOf(object());
}

bool PickupPile::CanInteract(IInteractor& interactor)
{
    // Spawnables don't raise the count, so only a pile of other things runs out by being used.
    return !isEmpty() && SimpleInteractableBase::CanInteract(interactor);
}

void PickupPile::OnInteract(IInteractor& interactor)
{
    IPickupable* item = SpawnPickup();
    if (!item)
        return;
    item->sceneObject().SetActive(false); // it is seen when he puts it down
    AudioUtils::PlaySoundInstance(_pickupSound);
    interactor.PickUpItem(*item);
    TriggerAll(_additionalTriggerEffects);
}

// ---- Into the world ----

std::string PickupPileMusicReactor::identifier() const
{
    return GuidOf(object());
}

Routine PickupPileMusicReactor::ManualAwake()
{
    _trigger->OnComplete().Add(this, &PickupPileMusicReactor::OnTriggerComplete);
    co_return;
}

void PickupPileMusicReactor::OnTriggerComplete()
{
    // Reset before the spawn, so that the trigger is ready again even when there is nothing to
    // spawn.
    if (_trigger)
        _trigger->ResetCompleteness();
    IPickupable* item = SpawnPickup();
    if (!item)
        return;
    // The Ref is empty for a thing that isn't a Spawnable, and the thing may also be gone by the
    // time this is called; in both cases nothing is kept.
    auto keep = [this, made = Ref(dynamic_cast<Spawnable*>(item))] {
        if (made && made->object().parent() == &object()) // else the hero has it already
            Keep(*made);
    };
    if (_spawnAnimation)
        _spawnAnimation->Trigger(item->sceneObject().transform(), keep);
    else
        keep();
    AudioUtils::PlaySoundInstance(_spawnSound);
}

/// Only once it lies on the ground: saved on its way, it would stay in the air.
void PickupPileMusicReactor::Keep(Spawnable& made)
{
    if (ISaveDataContainer* container = LevelManager::GetSaveDataContainer(made.object().scene()))
        container->AddSpawnable(made);
}
