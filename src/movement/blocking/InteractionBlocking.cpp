#include "movement/blocking/InteractionBlocking.h"

#include "core/messages/ScreenMessages.h"
#include "engine/object/Describe.h"

COMPONENT(PlayerInteractionBlockingController);

void PlayerInteractionBlockingController::OnCreate()
{
    using Self = PlayerInteractionBlockingController;
    Messenger::AddPersistentListener<NDialoguePanelOpened, &Self::OnDialoguePanelOpened>(this);
    Messenger::AddPersistentListener<NDialoguePanelClosed, &Self::OnDialoguePanelClosed>(this);
    Messenger::AddPersistentListener<NPopupChangedShowing, &Self::OnPopupChangedShowing>(this);
}

void PlayerInteractionBlockingController::AddInteractionBlocker(IInteractionBlocker* blocker)
{
    _interactionBlockers.Push(blocker);
    onAllowedChanged();
}

void PlayerInteractionBlockingController::RemoveInteractionBlocker(IInteractionBlocker* blocker)
{
    _interactionBlockers.Remove(blocker);
    onAllowedChanged();
}

PlayerInteraction PlayerInteractionBlockingController::allowedInteractions() const
{
    int allowed = int(PlayerInteraction::All);
    for (const Ref<IInteractionBlocker>& blocker : _interactionBlockers)
        if (blocker)
            allowed &= ~int(blocker->blockedInteractions());
    return PlayerInteraction(allowed);
}

void PlayerInteractionBlockingController::OnDialoguePanelOpened()
{
    if (!std::exchange(_isInCriticalDialogue, true))
        AddInteractionBlocker(&_allInteractionBlocker);
}

void PlayerInteractionBlockingController::OnDialoguePanelClosed()
{
    if (std::exchange(_isInCriticalDialogue, false))
        RemoveInteractionBlocker(&_allInteractionBlocker);
}

void PlayerInteractionBlockingController::OnPopupChangedShowing(NPopupChangedShowing& message)
{
    if (!message.stopPlayerInput)
        return;
    if (message.isShowing)
        AddInteractionBlocker(&_allInteractionBlocker);
    else
        RemoveInteractionBlocker(&_allInteractionBlocker);
}
