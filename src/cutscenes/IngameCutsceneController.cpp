/*
 * Runs a list of steps one after the other and keeps one controller on record as the running one.
 * A request shuts off saving and enters the queue of blocking events. Once its turn comes, each
 * step gets a delegate that leads to the next, until none is left and the end is handled. The end,
 * the removal from the queue and the destruction share the request's pending flag, which tells
 * whether the block on saving is still to be lifted.
 */
#include "cutscenes/IngameCutsceneController.h"

#include "audio/MusicManager.h"
#include "audio/SoundEventEmitter.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/LevelMessages.h"
#include "core/save/SaveManager.h"
#include "cutscenes/Letterbox.h"
#include "engine/object/Describe.h"
#include "levels/LevelManager.h"
#include "player/PlayerCharacter.h"

COMPONENT(IngameCutsceneController)
    .field("steps", &IngameCutsceneController::_steps)
    .field("blockedPlayerActions", &IngameCutsceneController::_blockedPlayerActions)
    .field("enableLetterbox", &IngameCutsceneController::_enableLetterbox)
    .field("startNewMusicAfterCutscene", &IngameCutsceneController::_startNewMusicAfterCutscene)
    .field("resumeMusicAfterCutscene", &IngameCutsceneController::_resumeMusicAfterCutscene)
    .field("stopAnySaving", &IngameCutsceneController::_stopAnySaving);

/// The one that runs.
static PerRun<Ref<IngameCutsceneController>> running;

bool IngameCutsceneController::isRunning() const
{
    return *running == this;
}

void IngameCutsceneController::TryQueueCutscene(PlayerCharacter* player)
{
    // Must come before the block below, as nothing is saved from there on until the cutscene is
    // over.
    if (!_stopAnySaving)
        SaveManager::Save();
    SaveManager::DisableSavingUntillReload(SaveManager::SaveBlocker::Cutscene,
                                           "cutscene '" + object().path() + "'");
    // It may begin within the call, or be refused because it runs: then nothing of that run may change.
    Request before = std::exchange(_request, {player, MusicManager::CurrentEvent(), true});
    if (BlockingEventsManager::TryQueueIngameCutscene(*this))
        return;
    // A refused request leaves the earlier one whole: a running cutscene must still find the
    // player whose interactions it blocked.
    _request = before;
    SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Cutscene);
}

// ---- Its course ----

void IngameCutsceneController::StartCutscene()
{
    *running = this;
    _whileRunning.To<NLevelUnloading, &IngameCutsceneController::Abandon>(this);
    if (player())
        player()->interactionBlocker()->AddInteractionBlocker(this);
    // Also makes isSatisfied() false again for a cutscene that has run before.
    _stepIndex = -1;
    if (_enableLetterbox)
        Letterbox::Show();
    TriggerNextStep();
}

void IngameCutsceneController::TriggerNextStep()
{
    if (!isRunning())
        return; // its level has gone
    Delegate<> next(this, &IngameCutsceneController::TriggerNextStep);
    // A step that is done calls back here through `next`; false means that there was no step left
    // to run.
    if (!RunNextStep(_steps, _stepIndex, *this, next))
        OnCutsceneEnded();
}

void IngameCutsceneController::OnCutsceneEnded()
{
    *running = nullptr;
    // Ended before the events are told: a level that unloads in answer to them must not lead to
    // Abandon, which would clear `running` although the next cutscene may own it.
    _whileRunning.End();
    if (player())
        player()->interactionBlocker()->RemoveInteractionBlocker(this);
    _onChanged();
    _onCompleted();

    // The next cutscene may have begun by now. The bars are its own then, and the music waits for its end.
    IngameCutsceneController* next = *running;
    if (_enableLetterbox && !(next && next->_enableLetterbox))
        Letterbox::Hide();
    // Music from before the first of several cutscenes is handed on. If A was asked for during "x"
    // and B begins at A's end, B brings back "x" and not what played during A.
    if (!next)
        ChangeMusic();
    else if (_resumeMusicAfterCutscene)
        next->_request.musicBefore = _request.musicBefore;

    _request.isPending = false;
    SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Cutscene);
    if (LevelManager::isReady() && !_stopAnySaving)
        SaveManager::Save();
}

void IngameCutsceneController::ChangeMusic()
{
    if (_startNewMusicAfterCutscene)
        _startNewMusicAfterCutscene->Play();
    else if (_resumeMusicAfterCutscene && !_request.musicBefore.empty())
        MusicManager::PlayMusic(_request.musicBefore);
}

// ---- Without an end ----

/// The level goes: no step follows any more, and nothing of the cutscene stays.
void IngameCutsceneController::Abandon()
{
    *running = nullptr;
    _whileRunning.End();
    if (_enableLetterbox)
        Letterbox::Remove();
}

void IngameCutsceneController::OnDestroy()
{
    // Another controller may be the running one, and must stay on record when this one goes.
    if (*running == this)
        Abandon();
    OnRemovedFromQueue();
}

void IngameCutsceneController::OnRemovedFromQueue()
{
    // Lowering the flag while reading it makes a second call do nothing, such as the one from
    // OnDestroy after a regular end.
    if (std::exchange(_request.isPending, false))
        SaveManager::ReEnableSaving(SaveManager::SaveBlocker::Cutscene);
}
