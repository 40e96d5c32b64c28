#include "interactables/pickups/Pickupable.h"

#include "audio/SoundEventEmitter.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "interactables/pickups/PickupHomes.h"

struct CarryableFields {
    template <class Builder>
    void operator()(Builder& builder) const
    {
        builder.field("pickupSprite", &Carryable::_pickupSprite)
            .field("id", &Carryable::_id)
            .field("speedModifier", &Carryable::_speedModifier)
            .field("pickupTime", &Carryable::_pickupTime)
            .field("allowDropOnPlatform", &Carryable::_allowDropOnPlatform)
            .field("allowDropInWater", &Carryable::_allowDropInWater)
            .field("pickupSound", &Carryable::_pickupSound)
            .field("grabSound", &Carryable::_grabSound)
            .field("dropSound", &Carryable::_dropSound)
            .field("placeSound", &Carryable::_placeSound)
            .field("interactable", &Carryable::_interactable)
            .call("SetInteractable", &Carryable::SetInteractable);
    }
};

COMPONENT(Pickupable).base<Spawnable>().with(CarryableFields());
COMPONENT(NonSpawningPickupable).with(CarryableFields());
COMPONENT(FruitPickup).base<NonSpawningPickupable>();

static const char* const category = "Non spawning pickup";

void NonSpawningPickupable::Initialise(const std::string& identifier, Vector3 position)
{
    _identifier = identifier;
    transform().SetPosition(position);
    _startPosition = position;
    _startParent = object().parent();
}

void NonSpawningPickupable::Complete()
{
    if (_identifier.empty())
        return;
    PersistentDataManager::SetOtherData(_identifier, category, [this](SaveData& record) {
        record.SetBool("Complete", true);
        record.SetString(type().name, object().name());
    });
}

bool NonSpawningPickupable::itemComplete() const
{
    return _identifier.empty() || IsComplete(_identifier);
}

bool NonSpawningPickupable::IsComplete(const std::string& identifier)
{
    return PersistentDataManager::GetOtherData(identifier, category).GetBool("Complete");
}

void NonSpawningPickupable::OnDestroy()
{
    if (!_identifier.empty())
        NonSpawningPickupSpot::ReportDestroyedSpawnable(_identifier);
}

void FruitPickup::OnEnable()
{
    transform().SetRotation(Math::identity);
}
