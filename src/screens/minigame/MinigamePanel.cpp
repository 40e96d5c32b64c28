#include "screens/minigame/MinigamePanel.h"

#include "core/messages/TuneMessages.h"
#include "engine/object/Describe.h"
#include "input/InputMessages.h"
#include "input/navigation/ControllerType.h"
#include "input/navigation/InputDeviceDetector.h"
#include "levels/screens/UIController.h"
#include "screens/hud/InGameHudPanel.h"
#include "tunes/TuneContracts.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"
#include "tunes/minigame/MusicMinigame.h"
#include "ui/buttons/StandardButton.h"

COMPONENT(MinigamePanel)
    .base<RootPanel>()
    .needs("musicGame", &MinigamePanel::_musicGame)
    .field("btnLeave", &MinigamePanel::_btnLeave)
    .field("holdHint", &MinigamePanel::_holdHint)
    .call("PlaySong", &MinigamePanel::PlaySong);

void MinigamePanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    Messenger::AddPersistentListener<NTriggerMinigameUI, &MinigamePanel::OnTriggerMinigame>(this);
    Messenger::AddPersistentListener<NEndMinigame, &MinigamePanel::OnEndMinigame>(this);
    if (_btnLeave)
        _btnLeave->onClickDirect.Add(this, [this](StandardButton&) { OnCancelHold(); });
}

// ---- Opening ----

bool MinigamePanel::CanStartMusicGame() const
{
    return _minigameToPlay == MinigameToPlay::MusicMinigame && _beatsAndDots &&
           (!_completeOnceOnly || !_beatsAndDots->isPuzzleComplete());
}

void MinigamePanel::OnTriggerMinigame(NTriggerMinigameUI& message)
{
    if (isShowing()) { // one at a time
        if (message.tuneEffect)
            message.tuneEffect->ResetProgress(true);
        return;
    }
    _minigameToPlay = message.minigameToPlay;
    _beatsAndDots = message.beatsAndDots;
    _completeOnceOnly = message.canCompleteGameOnlyOnce;
    _tuneEmitterSource = message.tuneEmitterSource;
    _tuneEffect = message.tuneEffect;
    if (!CanStartMusicGame())
        return;
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->Hide();
    if (_holdHint)
        _holdHint->SetActive(InputDeviceDetector::currentType() != ControllerType::Touch);
    Show();
}

void MinigamePanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    if (UIController::hasInstance())
        UIController::instance()->DisableGameInput(true, true);
    PlayMiniGame();
    _whileShown.To<NUiInputCancelHoldPerformed, &MinigamePanel::OnCancelHold>(this);
}

void MinigamePanel::PlayMiniGame()
{
    if (_minigameToPlay == MinigameToPlay::MusicMinigame)
        _musicGame->StartGame(_beatsAndDots);
}

void MinigamePanel::PlaySong(Ref<MinigameBeatsAndDots> song)
{
    NTriggerMinigameUI request{.minigameToPlay = MinigameToPlay::MusicMinigame, .beatsAndDots = song};
    OnTriggerMinigame(request);
}

// ---- Closing ----

void MinigamePanel::OnHideStart()
{
    _whileShown.End();
    RootPanel::OnHideStart();
}

void MinigamePanel::OnCancelHold()
{
    if (isShowing())
        Messenger::Dispatch(CStopMinigame{});
}

void MinigamePanel::OnEndMinigame(NEndMinigame& message)
{
    if (!dynamic_cast<MusicMinigame*>(message.gameClass))
        return;
    Hide();
    if (auto* hud = UIController::Find<InGameHudPanel>())
        hud->Show();
    if (UIController::hasInstance())
        UIController::instance()->DisableGameInput(false, false);

    if (!_tuneEffect)
        return;
    if (_beatsAndDots && _beatsAndDots->isPuzzleComplete())
        _tuneEffect->SetComplete(true, _tuneEmitterSource);
    else
        _tuneEffect->ResetProgress(true); // he has left, and may try again
}
