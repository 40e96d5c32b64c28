#include "core/messages/PlayerMessages.h"
#include "engine/object/Describe.h"
#include "player/interaction/InteractionContracts.h"
#include "scripting/DialogueRequirement.h"

/// Whether the hero carries a certain kind of thing; without one, whether his hands are empty. Asked in place, by its
/// "type".
struct HoldingItemRequirement : DialogueRequirement {
    bool isSatisfied() const override
    {
        auto query = Messenger::Ask<QPlayerCurrentPickup>();
        return AreSame(query.pickup ? query.pickup->id() : nullptr, _pickupId) != _invert;
    }

    Ref<PickupableId> _pickupId;
    bool _invert = false;
};
RECORD(HoldingItemRequirement)
    .base<DialogueRequirement>()
    .field("pickupId", &HoldingItemRequirement::_pickupId)
    .field("invert", &HoldingItemRequirement::_invert);
