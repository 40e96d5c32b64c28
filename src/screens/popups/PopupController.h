#pragma once

#include "core/events/BlockingEvents.h"
#include "engine/object/Component.h"

class BasePopup;
class InstrumentLevelupPopup;
class ReceiveItemPopup;
struct NInventoryItemUpdate;
struct NPlayingTuneLevelUp;

/// Tells the player of what happens in the game. Every popup first waits for its turn among dialogues and cutscenes.
class PopupController : public Component, public IPopupScreen {
public:
    bool ShowPopup(PopupType popup, const std::string& additionalData, bool stopPlayerInput,
                   Delegate<> onPopupComplete) override;

    /// None where the scene has no such panel.
    BasePopup* GetPopup(PopupType popup) const;

    void OnCreate() override;

private:
    friend struct Description<PopupController>;

    void OnInventoryItemUpdate(NInventoryItemUpdate& message);
    void OnTuneLevelUp(NPlayingTuneLevelUp& message);

    Ref<ReceiveItemPopup> _receiveItemPopup;
    Ref<InstrumentLevelupPopup> _instrumentLevelupPopup;

    float _canCloseDelayTime = 1;
    bool _automaticClosePopup = false; // all of them, after the next
    float _popupDisplayTime = 4;
};
