/*
 * Follows the hero through one park: entering and leaving, being caught by a guard, and completing
 * it. Entering blocks saving and leaving allows it again, so every way out has to pass through
 * SetPlayerExitedPark. A catch leads through the scolding and a fade to black to ResetPark, where
 * NParkReset tells others to begin anew. Completion leads through an optional cutscene and a fade
 * to OnShowFadeComplete, which stores the status and saves. Flags keep the two apart: a catch
 * during completion is ignored, and a completion during a catch waits in _isToComplete until the
 * reset is over.
 */
#include "story/parks/Park.h"

#include "audio/AudioUtils.h"
#include "audio/ParameterTriggers.h"
#include "characters/guards/ParkGuardNewAI.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/DialogueMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/save/SaveManager.h"
#include "core/utils/FindHero.h"
#include "cutscenes/IngameCutsceneController.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "levels/screens/UIController.h"
#include "progress/parks/ParkReference.h"
#include "story/parks/ParkAreas.h"
#include "story/parks/ParkCamera.h"
#include "ui/effects/FadeController.h"

#include <algorithm>

COMPONENT(Park)
    .needs("parkReference", &Park::_parkReference)
    .field("checkpoint", &Park::_checkpoint)
    .needs("completePosition", &Park::_completePosition)
    .field("completeIngameCutscene", &Park::_completeIngameCutscene)
    .field("parkArea", &Park::_parkArea)
    .field("parkGuardSafeArea", &Park::_parkGuardSafeArea)
    .field("triggerSignsPopup", &Park::_triggerSignsPopup)
    .field("showSigncounterHud", &Park::_showSigncounterHud)
    .field("postParkElement", &Park::_postParkElement)
    .field("endFadeOutDelay", &Park::_endFadeOutDelay)
    .field("camera", &Park::_camera)
    .field("inParkSoundTrigger", &Park::_inParkSoundTrigger)
    .field("inParkMusic", &Park::_inParkMusic)
    .field("exitParkSoundTrigger", &Park::_exitParkSoundTrigger)
    .field("exitParkMusic", &Park::_exitParkMusic)
    .field("inParkSoundObject", &Park::_inParkSoundObject)
    .field("completeEffects", &Park::_completeEffects)
    .call("SetComplete", &Park::SetComplete)
    .call("SetNewStatus", &Park::SetNewStatus);

// ---- What others ask ----

const std::string& Park::id() const
{
    return _parkReference->parkId();
}

bool Park::isPlayerVisibleByGuard() const
{
    return std::any_of(_guards.begin(), _guards.end(),
                       [](const ParkGuardNewAI* guard) { return guard && guard->isChasingPlayer(); });
}

bool Park::IsPlayerInDangerZone() const
{
    return _parkGuardSafeArea && _parkGuardSafeArea->IsPositionWithinBounds(HeroPosition());
}

bool Park::IsLegalGuardPosition(Vector3 position) const
{
    // Without a safe area guards may go anywhere, while IsPlayerInDangerZone then answers false
    // everywhere.
    return !_parkGuardSafeArea || _parkGuardSafeArea->IsPositionWithinBounds(position);
}

Vector3 Park::GetEntryPosition() const
{
    return _checkpoint ? _checkpoint->entry().transform().position() : transform().position();
}

VirtualCamera* Park::localCamera() const
{
    return _camera ? _camera->camera() : nullptr;
}

void Park::SetCheckpoint(ParkCheckpoint* checkpoint)
{
    _checkpoint = checkpoint;
}

void Park::RegisterGuard(ParkGuardNewAI& guard)
{
    _guards.push_back(&guard);
}

// ---- The hero comes and goes ----

Routine Park::ManualAwake()
{
    if (_inParkSoundObject)
        _inParkSoundObject->SetActive(false);
    if (_parkArea) {
        _parkArea->onEnter.Add(this, &Park::EnterPark);
        _parkArea->onExit.Add(this, &Park::ExitPark);
    }
    co_return;
}

Routine Park::ManualStart()
{
    if (_parkArea) {
        _parkArea->isActivated = true;
        // He may already stand inside when the level starts. If the area reports him as well,
        // _isPlayerInside makes the second EnterPark do nothing.
        if (_parkArea->IsPositionWithinBounds(HeroPosition()))
            EnterPark();
    }
    co_return;
}

void Park::EnterPark()
{
    if (std::exchange(_isPlayerInside, true))
        return;
    if (_camera)
        _camera->Activate();
    Messenger::Dispatch(NParkPlayerEnter{.park = this,
                                         .shouldTriggerSignsAlert = _triggerSignsPopup,
                                         .showSigncounterHud = _showSigncounterHud},
                        this);
    if (_inParkSoundObject)
        _inParkSoundObject->SetActive(true);
    AudioUtils::TriggerParameters(_inParkSoundTrigger);
    AudioUtils::PlaySound(_inParkMusic);
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Park, "park '" + object().path() + "'");
}

void Park::ExitPark()
{
    if (_camera)
        _camera->Deactivate();
    SetPlayerExitedPark();
}

void Park::SetPlayerExitedPark()
{
    Messenger::Dispatch(NParkPlayerExit{.park = this}, this);
    if (_inParkSoundObject)
        _inParkSoundObject->SetActive(false);
    if (_parkReference->status() != ParkStatus::Complete)
        AudioUtils::PlaySound(_exitParkMusic);
    AudioUtils::TriggerParameters(_exitParkSoundTrigger);
    // Lifts the block just when EnterPark had set it. Clearing the flag also lets the next
    // EnterPark run.
    if (std::exchange(_isPlayerInside, false))
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Park);
}

// ---- He is caught ----

void Park::TriggerGuardCaughtPlayer(const DialogueReference& dialogue)
{
    // _isPlayerCaught stays set until ResetPark runs in the black, so one catch gives one scolding
    // however many guards report it.
    if (_isCompleting || std::exchange(_isPlayerCaught, true))
        return; // he has done it, or another guard was faster
    Messenger::Dispatch(NParkGuardCaughtPlayer{.park = this});
    Start(ScoldAndReset(dialogue));
}

void Park::OnCaughtDialogueStarted(DialogueInstance& dialogue)
{
    // A critical dialogue starts the reset as soon as it reports that it is hiding, without
    // waiting for the answer in ScoldAndReset. Whichever comes first wins, through _isResetting.
    if (dialogue.importance() == DialogueImportance::Critical)
        _whileCaught.To<NCriticalDialogueHiding, &Park::OnCaughtDialogueEnded>(this);
}

void Park::OnCaughtDialogueEnded()
{
    FadeToResetPark(0);
}

/// A bubble closes no screen, and some dialogues are never shown. The hero mustn't stand there for good.
Routine Park::ScoldAndReset(DialogueReference dialogue)
{
    Answer<DialogueEnding> said = DialogueManager::Say(
        dialogue, &object(), {.onStarted = {this, &Park::OnCaughtDialogueStarted}, .isForced = true});
    bool wasRefused = (co_await said).wasRefused();
    // The hiding dialogue may have led to a finished reset by now; _isPlayerCaught is false then,
    // and another fade would reset the park a second time. After a refusal the fade begins 0.7
    // seconds later.
    if (_isPlayerCaught)
        FadeToResetPark(wasRefused ? 0.7f : 0);
}

void Park::FadeToResetPark(float fadeDelay)
{
    if (std::exchange(_isResetting, true))
        return;
    _whileCaught.End();
    // Neither the HUD nor the world comes back before all begins anew.
    if (UIController::hasInstance())
        UIController::instance()->TakeOver(*this);
    // While a critical dialogue is up, others may ask whether to fade the black away; until
    // OnResetComplete the answer is no.
    if (DialogueManager::isInCriticalDialogue())
        _whileResetting.To<QCanFadeOutBlack, &Park::OnCanFadeOutQuery>(this);
    FadeController::FadeToBlack(0.5f, {this, &Park::ResetPark}, fadeDelay);
}

void Park::OnCanFadeOutQuery(QCanFadeOutBlack& query)
{
    query.doFadeOut = false;
}

void Park::ResetPark()
{
    _isPlayerCaught = _isResetting = false;
    FadeController::FadeTo(0, {this, &Park::OnResetComplete}, FadeController::usualDuration, 0.7f);
    // GhostParkStateManager, for one, clears its guards on this and starts its stage over if the
    // hero is inside.
    Messenger::Dispatch(NParkReset{.park = this});
}

void Park::OnResetComplete()
{
    _whileResetting.End();
    if (UIController::hasInstance())
        UIController::instance()->EndTakeOver(*this);
    // SetNewStatus put a completion aside while he was caught. ResetPark has cleared
    // _isPlayerCaught, so this time it goes through.
    if (std::exchange(_isToComplete, false))
        SetComplete();
}

// ---- He completes it ----

void Park::SetNewStatus(ParkStatus newStatus)
{
    if (newStatus == _parkReference->status())
        return;
    if (newStatus != ParkStatus::Complete) {
        // Sent before the status is stored, so listeners that look it up still find the old one
        // and must go by the message.
        Messenger::Dispatch(NParkStatusChanged{.id = id(), .status = newStatus});
        if (_parkArea)
            _parkArea->object().SetActive(true);
        return _parkReference->SetStatus(newStatus);
    }
    if (_isPlayerCaught) {
        _isToComplete = true; // what begins anew would undo it
        return;
    }
    // Held until OnShowFadeComplete ends. By then the status is Complete, so a later call already
    // returns at the first test.
    if (std::exchange(_isCompleting, true))
        return;
    AudioUtils::TriggerParameters(_exitParkSoundTrigger);
    if (!_completeIngameCutscene)
        return DoCompleteParkFade();
    _completeIngameCutscene->onCompleted().Add(this, &Park::DoCompleteParkFade);
    _completeIngameCutscene->TryQueueCutscene(FindHero());
}

void Park::DoCompleteParkFade()
{
    // Otherwise the cutscene, if it ran again, would start this fade once more.
    if (_completeIngameCutscene)
        _completeIngameCutscene->onCompleted().Remove(this, &Park::DoCompleteParkFade);
    FadeController::FadeToBlack(0.5f, {this, &Park::OnShowFadeComplete});
    if (_parkArea)
        _parkArea->object().SetActive(false); // the hero leaves it below, and only once
    AudioUtils::TriggerParameters(_exitParkSoundTrigger);
}

/// It goes on when the park has gone.
static Routine EndBlackFade(Ref<SceneObject> postParkElement, float delay)
{
    // Refers to the routine's own copy of the parameter, which lives in its frame through the
    // waits. A missing element counts as there, and just the delay is left.
    auto isThere = [&] { return !postParkElement || postParkElement->activeSelf(); };
    co_await Until{isThere};
    co_await Seconds{delay};
    FadeController::FadeTo(0);
}

void Park::OnShowFadeComplete()
{
    if (_camera)
        _camera->Deactivate();
    Messenger::Dispatch(NParkStatusChanged{
        .id = id(), .status = ParkStatus::Complete, .completePosition = &_completePosition->transform()});
    // The order counts from here: the status first, because SetPlayerExitedPark chooses the exit
    // music by it, and leaving before Save, because the park blocks saving while he is inside.
    _parkReference->SetStatus(ParkStatus::Complete);
    SetPlayerExitedPark();
    for (ParkGuardNewAI* guard : _guards)
        if (guard)
            guard->ResetGuard(); // one may still be about to scold him
    TriggerAll(_completeEffects);
    RoutineHelper::instance().Start(EndBlackFade(_postParkElement, _endFadeOutDelay));
    SaveManager::Save();
    _isCompleting = false;
}
