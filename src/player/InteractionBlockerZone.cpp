#include "core/contracts/ComponentSetTrigger.h"
#include "engine/object/Describe.h"
#include "player/PlayerCharacter.h"

/// Forbids the hero some things while he is inside.
struct InteractionBlockerZone : ComponentSetTrigger<PlayerCharacter>, IInteractionBlocker {
    PlayerInteraction blockedInteractions() const override { return _blockedInteractions; }

    void OnAddInternal(PlayerCharacter& player, Collider&) override
    {
        if (player.interactionBlocker())
            player.interactionBlocker()->AddInteractionBlocker(this);
    }
    void OnRemoveInternal(PlayerCharacter& player, Collider*) override
    {
        if (player.interactionBlocker())
            player.interactionBlocker()->RemoveInteractionBlocker(this);
    }

    PlayerInteraction _blockedInteractions = PlayerInteraction::None;
};
COMPONENT(InteractionBlockerZone).field("blockedInteractions", &InteractionBlockerZone::_blockedInteractions);
