/*
 * Gives carried things their lasting state. A Pickupable is saved as a Spawnable, with a mark when
 * it is fixed. A NonSpawningPickupable gets its identifier from its home through Initialise, and
 * Complete leaves a record under it, which the home looks up when it starts next time.
 */
#include "interactables/pickups/Pickupable.h"

#include "audio/SoundEventEmitter.h"
#include "core/messages/FlowerMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/object/Describe.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Sprite.h"
#include "interactables/pickups/PickupHomes.h"

COMPONENT(Pickupable).base<Spawnable>().with(Carryable::describe);
COMPONENT(NonSpawningPickupable).with(Carryable::describe);
COMPONENT(KeyPickup).base<NonSpawningPickupable>();
COMPONENT(FruitPickup).base<NonSpawningPickupable>();

void Pickupable::Fix()
{
    _isFixed = true;
    // A PickupSupply despawns by the identifier that it stored in its ring; under a new one this
    // thing is no longer found by it.
    if (!isAuthored())
        SetIdentifier(NewGuid()); // or the heap that it came from would take it back
}

void Pickupable::Save(Json node)
{
    Spawnable::Save(node);
    // Written only when set, so Load relies on a missing entry reading as false.
    if (_isFixed)
        node.Set("isFixed", true);
}

void Pickupable::Load(const Json& node)
{
    Spawnable::Load(node);
    _isFixed = node["isFixed"].AsBool();
}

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
    // Without an identifier there is no key to keep the record under.
    if (_identifier.empty())
        return;
    PersistentDataManager::SetOtherData(_identifier, category, [this](SaveData& record) {
        record.SetBool("Complete", true);
        record.SetString(type().name, object().name());
    });
}

bool NonSpawningPickupable::itemComplete() const
{
    // A thing without an identifier counts as complete, although Complete records nothing for it.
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

bool FruitPickup::CanInteract(IInteractor& interactor)
{
    const auto* body = Get<RigidBody>();
    // Physics doesn't move a kinematic body, which here means that the fruit still hangs. A fruit
    // without a body counts as dropped.
    bool isHanging = body && body->isKinematic();
    return !isHanging && NonSpawningPickupable::CanInteract(interactor);
}

void FruitPickup::OnEnable()
{
    transform().SetRotation(Math::identity);
}

void FruitPickup::OnDestroy()
{
    Messenger::Dispatch(NFlowerFruitDestroyed{.beePollinatingZone = GetInChildren<IPollinatedFlower>(true)});
    NonSpawningPickupable::OnDestroy();
}
