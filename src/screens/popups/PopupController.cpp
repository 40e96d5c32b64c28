#include "screens/popups/PopupController.h"

#include "core/events/BlockingEventsManager.h"
#include "core/level/LevelManager.h"
#include "core/messages/StoryMessages.h"
#include "core/messages/TuneMessages.h"
#include "engine/object/Describe.h"
#include "screens/popups/ItemPopups.h"
#include "screens/popups/PopupInstance.h"
#include "story/inventory/ItemId.h"

COMPONENT(PopupController)
    .field("receiveItemPopup", &PopupController::_receiveItemPopup)
    .field("instrumentLevelupPopup", &PopupController::_instrumentLevelupPopup)
    .field("canCloseDelayTime", &PopupController::_canCloseDelayTime)
    .field("automaticClosePopup", &PopupController::_automaticClosePopup)
    .field("popupDisplayTime", &PopupController::_popupDisplayTime);

BasePopup* PopupController::GetPopup(PopupType popup) const
{
    switch (popup) {
    case PopupType::ReceiveItemPopup:
        return _receiveItemPopup;
    case PopupType::InstrumentLevelupPopup:
        return _instrumentLevelupPopup;
    default:
        return nullptr;
    }
}

bool PopupController::ShowPopup(PopupType type, const std::string& additionalData, bool stopPlayerInput,
                                Delegate<> onPopupComplete)
{
    BasePopup* popup = GetPopup(type);
    if (!popup)
        return false;
    popup->stopPlayerInput = stopPlayerInput;
    PopupTimes times{.canCloseDelayTime = _canCloseDelayTime};
    if (_automaticClosePopup)
        times.popupDisplayTime = _popupDisplayTime;
    return PopupInstance::Show(*popup, additionalData, times, std::move(onPopupComplete));
}

// ---- What is worth a popup ----

void PopupController::OnCreate()
{
    using Self = PopupController;
    Messenger::AddPersistentListener<NInventoryItemUpdate, &Self::OnInventoryItemUpdate>(this);
    Messenger::AddPersistentListener<NPlayingTuneLevelUp, &Self::OnTuneLevelUp>(this);
}

void PopupController::OnInventoryItemUpdate(NInventoryItemUpdate& message)
{
    if (!LevelManager::isReady() || message.numItemsDelta <= 0 || !message.itemId ||
        !message.itemId->inventoryData().showGetItemPopup)
        return;
    auto queue = message.itemId->inventoryData().importantPopup
                     ? BlockingEventsManager::QueueImportantPopup
                     : BlockingEventsManager::QueueInsignificantPopup;
    queue(PopupType::ReceiveItemPopup, message.itemId->name() + ",0", false);
}

void PopupController::OnTuneLevelUp(NPlayingTuneLevelUp& message)
{
    if (LevelManager::isReady())
        BlockingEventsManager::QueueImportantPopup(PopupType::InstrumentLevelupPopup,
                                                   std::to_string(message.level), false);
}
