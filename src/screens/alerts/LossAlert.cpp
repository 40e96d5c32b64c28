#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/PlayerMessages.h"
#include "core/save/SaveManager.h"
#include "engine/object/Describe.h"
#include "input/InputManager.h"
#include "levels/GameManager.h"
#include "levels/screens/UIController.h"
#include "player/PlayerCharacter.h"
#include "player/music/PlayerTuneController.h"
#include "screens/alerts/AlertPanel.h"

/// Tells whoever plays on that the game can't be saved: once, as soon as nothing else has his attention, and again only
/// after it could be saved in between. The game rests meanwhile. It stands beside the panel of the alerts.
struct LossAlert : Component {
    void OnCreate() override { Messenger::AddPersistentListener<NGameSaved, &LossAlert::OnGameSaved>(this); }

    void OnGameSaved(NGameSaved& message)
    {
        if (!message.isLost)
            _isKnown = false;
        _isWaiting = message.isLost && !_isKnown;
    }

    void OnUpdate() override
    {
        if (!_isWaiting)
            return;
        // Who wanted to leave has been told there.
        bool isUp = _alert->isShowing() && _alert->currentAlertType() == AlertTypes::Save_Failure;
        if (!isUp && !IsHeroFree())
            return;
        _isWaiting = false;
        _isKnown = true;
        if (!isUp)
            Tell();
    }

    static bool IsHeroFree()
    {
        const PlayerCharacter* hero = Messenger::Ask<QGetPlayer>().player;
        const auto* music = hero ? hero->GetInChildren<PlayerTuneController>() : nullptr;
        const auto* ui = UIController::instance();
        return music && !music->isPlayingTune() && ui->AllowedToOpen() && !ui->isMenuStillOpen() &&
               !ui->Overlay() && !GameManager::ShuldBePaused(true) &&
               !BlockingEventsManager::isInActiveEvent() && !SaveManager::isSavingDisabled();
    }

    void Tell()
    {
        GameManager::SetPaused(true);
        InputManager::DisablePlayerInput();
        UIController::instance()->TakeOver(*this); // the display gives both back
        _alert->onHideCompleteOnceCallback.Add(
            this, [this](RootPanel&) { UIController::instance()->EndTakeOver(*this); });
        Ask();
    }

    void Ask() { _alert->TriggerAlert(AlertTypes::Save_Failure, {this, &LossAlert::TryAgain}); }

    void TryAgain()
    {
        if (!SaveManager::Save())
            Ask();
    }

    Ref<AlertPanel> _alert;

    bool _isWaiting = false; // to be told
    bool _isKnown = false;
};

COMPONENT(LossAlert).needs("alert", &LossAlert::_alert);
