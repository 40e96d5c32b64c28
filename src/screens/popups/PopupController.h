#pragma once

#include "core/events/BlockingEvents.h"
#include "engine/object/Component.h"

class BasePopup;
class InstructionsPopup;
class InstrumentLevelupPopup;
class QuestCompletePopup;
class QuestPopup;
class QuestTaskCompletedPopup;
class QuestTaskUnlockPopup;
class ReceiveItemPopup;
struct CLoadLevel;
struct NAchievementGifted;
struct CTriggerOpenInstructionPopup;
struct NInventoryItemUpdate;
struct NPlayingTuneLevelUp;
struct NQuestComplete;
struct NQuestTaskStatusChanged;
struct NQuestUnlocked;
struct QCoveredEdges;

/// Tells the player of what happens in the game. Every popup first waits for its turn among dialogues and cutscenes.
class PopupController : public Component, public IPopupScreen {
public:
    bool ShowPopup(PopupType popup, const std::string& additionalData, bool stopPlayerInput,
                   Delegate<> onPopupComplete) override;
    void HidePopup(PopupType popup) override;

    /// None where the scene has no such panel.
    BasePopup* GetPopup(PopupType popup) const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<PopupController>;

    void OnInventoryItemUpdate(NInventoryItemUpdate& message);
    void OnOpenInstruction(CTriggerOpenInstructionPopup& message);
    void OnLoadLevel(CLoadLevel& request);
    void ShowOwedCards();
    void OnQuestUnlocked(NQuestUnlocked& message);
    void OnQuestComplete(NQuestComplete& message);
    void OnQuestTaskChanged(NQuestTaskStatusChanged& message);
    void OnTuneLevelUp(NPlayingTuneLevelUp& message);
    void OnAchievementGifted(NAchievementGifted& message);
    void OnGetCoveredEdges(QCoveredEdges& query);
    float ShownHeight() const;

    Ref<ReceiveItemPopup> _receiveItemPopup;
    Ref<InstructionsPopup> _instructionsPopup;
    Ref<QuestPopup> _questPopup;
    Ref<QuestCompletePopup> _questCompletePopup;
    Ref<QuestTaskUnlockPopup> _questTaskUnlockedPopup;
    Ref<QuestTaskCompletedPopup> _questTaskCompletedPopup;
    Ref<InstrumentLevelupPopup> _instrumentLevelupPopup;
    Ref<BasePopup> _achievementPopup;

    float _canCloseDelayTime = 1;
    bool _automaticClosePopup = false; // all of them, after the next
    float _popupDisplayTime = 4;

    bool _isLoadingGame = false; // rather than going through a door
    float _height = 0;           // that they take of the screen, from 0 to 1
};
