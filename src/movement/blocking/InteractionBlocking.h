#pragma once

#include "engine/event/Event.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"
#include "movement/blocking/OwnerStack.h"

struct NPopupChangedShowing;

/// What the hero does, as flags.
enum class PlayerInteraction : int {
    None = 0,
    Move = 1,
    Rotate = 2,
    Interact = 4,
    Climb = 8,
    Jump = 16,
    JumpFromPlatform = 32, // from a moving one, even while other jumps are blocked
    Sprint = 64,
    PlayInstrument = 128,
    All = -1
};

ENUM_NAMES(PlayerInteraction, {PlayerInteraction::None, "None"}, {PlayerInteraction::Move, "Move"},
           {PlayerInteraction::Rotate, "Rotate"}, {PlayerInteraction::Interact, "Interact"},
           {PlayerInteraction::Climb, "Climb"}, {PlayerInteraction::Jump, "Jump"},
           {PlayerInteraction::JumpFromPlatform, "JumpFromPlatform"}, {PlayerInteraction::Sprint, "Sprint"},
           {PlayerInteraction::PlayInstrument, "PlayInstrument"}, {PlayerInteraction::All, "All"})

constexpr PlayerInteraction operator|(PlayerInteraction a, PlayerInteraction b)
{
    return PlayerInteraction(int(a) | int(b));
}

/// Whether any of the asked ones is among the allowed.
constexpr bool IsAllowing(PlayerInteraction allowed, PlayerInteraction test)
{
    return int(allowed) & int(test);
}

/// Forbids the hero some things while it is registered. It is an object, and may change its mind at any time.
class IInteractionBlocker {
public:
    virtual ~IInteractionBlocker() = default;
    virtual PlayerInteraction blockedInteractions() const = 0;
};

/// What the hero may do: everything but what some blocker forbids. One that was added twice has to be removed
/// twice. While a panel or a popup wants the player's whole attention, it is nothing.
class PlayerInteractionBlockingController : public Component {
public:
    void AddInteractionBlocker(IInteractionBlocker* blocker);
    void RemoveInteractionBlocker(IInteractionBlocker* blocker);
    bool HasInteractionBlocker(IInteractionBlocker* blocker) const
    {
        return _interactionBlockers.Has(blocker);
    }

    PlayerInteraction allowedInteractions() const;
    /// With several flags, whether any of them is allowed.
    bool IsAllowed(PlayerInteraction interaction) const
    {
        return IsAllowing(allowedInteractions(), interaction);
    }

    /// After every change of the blockers.
    Event<> onAllowedChanged;

    void OnCreate() override;

private:
    struct AllInteractionBlocker : Object, IInteractionBlocker {
        PlayerInteraction blockedInteractions() const override { return PlayerInteraction::All; }
    };

    void OnDialoguePanelOpened();
    void OnDialoguePanelClosed();
    void OnPopupChangedShowing(NPopupChangedShowing& message);

    OwnerStack<IInteractionBlocker> _interactionBlockers;
    AllInteractionBlocker _allInteractionBlocker;
    bool _isInCriticalDialogue = false;
};
