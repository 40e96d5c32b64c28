/*
 * Drives a cutscene by a timeline and keeps its film, if there is one, from running ahead.
 * Starting a film halts the timeline until the picture is seen; from then on the update compares
 * both clocks. A dialogue is first noted by PauseForDialogue, then waited for by TryPauseVideo,
 * and its end continues the cutscene. Sections can repeat through the loop methods, and a whole
 * film through `_loopVideo`. When the timeline stops, the cutscene completes, unless a film
 * repeats.
 */
#include "cutscenes/sequence/FullscreenCutsceneSequence.h"

#include "cutscenes/CutscenePanel.h"
#include "cutscenes/StreamedVideoLoader.h"
#include "dialogue/DialogueInstance.h"
#include "dialogue/stage/CutsceneDialoguePanel.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "engine/object/Describe.h"
#include "engine/run/Answer.h"
#include "engine/sequence/Director.h"
#include "engine/video/VideoPlayer.h"
#include "input/InputManager.h"
#include "input/InputMessages.h"

using Sequence = FullscreenCutsceneSequence;

COMPONENT(FullscreenCutsceneSequence)
    .base<FullscreenCutscene>()
    .needs("sequence", &Sequence::_sequence)
    .field("initialVideoplayer", &Sequence::_initialVideoplayer)
    .field("loopVideo", &Sequence::_loopVideo)
    .field("enableCancel", &Sequence::_enableCancel)
    .field("overrideCanHoldSkip", &Sequence::_overrideCanHoldSkip)
    .field("dialogueBgAlpha", &Sequence::_dialogueBgAlpha)
    .field("speechBubbleScale", &Sequence::_speechBubbleScale)
    .field("cutSceneVariantsData", &Sequence::_cutSceneVariantsData)
    .field("doIncludeInDemoBuilds", &Sequence::_doIncludeInDemoBuilds)
    .field("demoOnly", &Sequence::_demoOnly)
    .field("fadeToBlackImmediately", &Sequence::_fadeToBlackImmediately)
    .field("preloadVideo", &Sequence::_preloadVideo)
    .call("PlayVideoSequence", &Sequence::PlayVideoSequence)
    .call("PauseVideoSequenceForInput", &Sequence::PauseVideoSequenceForInput)
    .call("PauseAll", &Sequence::PauseAll)
    .call("PauseVideo", &Sequence::PauseVideo)
    .call("TryPauseVideo", &Sequence::TryPauseVideo)
    .call("ContinueOnVideoEnd", &Sequence::ContinueOnVideoEnd)
    .call("FadeVideoRenderer", &Sequence::FadeVideoRenderer)
    .call("ToggleEnableCancel", &Sequence::ToggleEnableCancel)
    .call("StartLooping", &Sequence::StartLooping)
    .call("OnDestory", &Sequence::Complete);

void Sequence::OnCreate()
{
    // InternalPlay starts it, after it has begun to listen for the stop.
    _sequence->playOnAwake = false;
    SetDialoguePanels();
}

/// The panel comes into view before it plays.
void Sequence::OnStart()
{
    if (!isPlaying())
        _sequence->Evaluate();
}

CutscenePanel* Sequence::panel() const
{
    return GetInParents<CutscenePanel>(true);
}

void Sequence::SetDialoguePanels()
{
    CutscenePanel* screen = panel();
    if (!screen)
        return;
    screen->cutsceneDialoguePanel()->SetBgAlpha(_dialogueBgAlpha);
    screen->cutsceneDialoguePanel()->SetFullscreenCutscene(this);
    screen->cutsceneSpeechBubblePanel()->SetBubbleScale(_speechBubbleScale);
    screen->cutsceneSpeechBubblePanel()->SetFullscreenCutscene(this);
}

void Sequence::HandleVideoPreloading()
{
    // A cutscene that was completed before isn't loaded ahead; its loader asks for the film when
    // it is created.
    if (_preloadVideo && _initialVideoplayer && !CutsceneVideoManager::HasCutsceneCompleted(name()))
        _initialVideoplayer->PreloadVideo();
}

bool Sequence::ReadyToFadeToBlack() const
{
    return _fadeToBlackImmediately || !_initialVideoplayer || _initialVideoplayer->HasFinishedLoading();
}

// ---- Its course ----

void Sequence::InternalPlay()
{
    _currentPauseTime = 0;
    // A second play must not hear the timeline's stop twice.
    _whilePlaying.End();
    _whilePlaying.To(_sequence->OnStopped, this, &Sequence::OnSequenceStopped);
    _sequence->Play();
}

void Sequence::InternalPause()
{
    _sequence->Pause();
    if (!_videoPlayer)
        return;
    // Noted only with a film; InternalContinue compares it with the timeline.
    _currentPauseTime = _sequence->time();
    _videoPlayer->PauseVideo();
}

void Sequence::InternalContinue()
{
    if (!_canContinue || _isTimeLooping || _waitsForDialogue)
        return;
    static constexpr double beyondWhatPausedIt = 0.1;
    // A timeline that stands before the noted time is moved on, so that it doesn't meet the same
    // pause again: paused at 5.0 and now at 4.98, it resumes at 5.08. As floats, tiny differences
    // between the two don't count.
    if (float(_currentPauseTime) > float(_sequence->time()))
        _sequence->SetTime(_sequence->time() + beyondWhatPausedIt);
    _currentPauseTime = 0;
    _sequence->Resume();
    if (_videoPlayer && !_videoPlayer->hasVideoEnded())
        _videoPlayer->ResumeVideo();
}

void Sequence::InternalStop()
{
    _currentPauseTime = 0;
    _sequence->Stop();
    // The member is emptied first, so that whatever the stop sets off finds no film.
    if (StreamedVideoLoader* video = std::exchange(_videoPlayer, nullptr).get()) {
        video->StopVideo();
        video->ReleaseVideo();
    }
    _loopEndReached = false;
    if (CutscenePanel* screen = panel()) {
        screen->cutsceneSpeechBubblePanel()->StopAndHide();
        screen->cutsceneDialoguePanel()->StopAndHide();
    }
}

/// While a film repeats, the end of the timeline ends nothing.
void Sequence::OnSequenceStopped()
{
    if (!_videoPlayer || !_loopVideo)
        Complete();
}

void Sequence::Complete()
{
    // Ended first, because a stop of the timeline would lead through OnSequenceStopped back to
    // here.
    _whilePlaying.End();
    _whileHolding.End();
    // Only one that was playing is noted, under the name that HandleVideoPreloading asks for.
    if (isPlaying())
        CutsceneVideoManager::SetCutsceneCompleted(name());
    FullscreenCutscene::Complete();
}

// ---- Its film ----

VideoPlayer* Sequence::player() const
{
    return _videoPlayer ? _videoPlayer->videoPlayer() : nullptr;
}

void Sequence::PlayVideoSequence(Ref<StreamedVideoLoader> video)
{
    if (!video)
        return;
    SetDialoguePanels();
    _sequence->Pause();
    // Set before the routine starts, which compares it to learn whether another film has taken its
    // place.
    _videoPlayer = video;
    Start(StartVideo(video));
}

Routine Sequence::StartVideo(Ref<StreamedVideoLoader> video)
{
    Answer<bool> shown;
    video->PlayVideoRoutine(shown);
    bool isShown = co_await shown;
    // The cutscene may have ended during the wait, or a later film may have come, whose own
    // routine resumes the timeline.
    if (!isPlaying() || _videoPlayer != video)
        co_return;
    if (!isShown)
        _videoPlayer = nullptr; // the tale goes on without it
    ListenToPlayer();
    _videoTime = -1;
    _sequence->Resume();
}

void Sequence::ListenToPlayer()
{
    CutscenePanel* screen = panel();
    if (!screen)
        return;
    bool loops = _loopVideo && player();
    // A repeating film has no end of its own: a cancel or the submit action completes the
    // cutscene, and holding to skip is off.
    if (loops) {
        player()->SetLoops(true);
        _whilePlaying.To(player()->onEnd, this, [this](VideoPlayer&) { OnVideoEnd(); });
        _whilePlaying.To(InputManager::instance()->input()->UI.Submit.performed, this,
                         [this](const ActionEvent&) { Complete(); });
    }
    if (loops || _enableCancel)
        _whilePlaying.To(screen->onCanceled, this, &Sequence::Complete);
    screen->SetCanCancel(loops || _enableCancel);
    screen->SetCanHoldToSkip(!loops && _overrideCanHoldSkip);
}

void Sequence::OnUpdate()
{
    // Once a repeating film has reached its end, the timeline rests, and would hold the film back
    // for good.
    if (player() && player()->isPlaying() && !_loopEndReached)
        SyncSequenceAndVideo();
}

/// The timeline leads: a film that is ahead of it stands until it has caught up.
void Sequence::SyncSequenceAndVideo()
{
    static constexpr double same = 0.001; // both clocks are sums of frames
    bool isAhead = _sequence->time() < player()->time() - same;
    if (_isTimeLooping) {
        // In a repeating section the film is put right at once rather than held.
        if (isAhead)
            player()->SetTime(_sequence->time());
        return;
    }
    CutscenePanel* screen = panel();
    if (screen &&
        (screen->cutsceneDialoguePanel()->isShowing() || screen->cutsceneSpeechBubblePanel()->isShowing()))
        return;
    if (!isAhead) {
        // -1 means that the film isn't held. One that was held is set to the timeline's time once,
        // then runs freely.
        if (std::exchange(_videoTime, -1) != -1)
            player()->SetTime(_sequence->time());
        return;
    }
    // Timeline at 2.00 and film at 2.10: 2.10 is noted. In the next frame they are at 2.05 and
    // 2.15, and the film goes back to 2.10, until the timeline has reached it.
    if (_videoTime != -1)
        player()->SetTime(_videoTime);
    _videoTime = player()->time();
}

void Sequence::SetVideoToSequenceTime()
{
    // Only forwards; a film that is ahead is left to the update.
    if (player() && _sequence->time() > player()->time())
        player()->SetTime(_sequence->time());
}

void Sequence::PauseVideo(Ref<StreamedVideoLoader> video)
{
    if (video)
        video->PauseVideo();
}

void Sequence::PauseAll(Ref<StreamedVideoLoader> video)
{
    PauseVideo(video);
    PauseForInput();
}

void Sequence::PauseVideoSequenceForInput(Ref<StreamedVideoLoader> video)
{
    // Makes it the current film, so that the later continue resumes it too.
    if (video)
        _videoPlayer = video;
    PauseAll(video);
}

void Sequence::FadeVideoRenderer()
{
    if (_videoPlayer)
        _videoPlayer->FadeVideoRenderer();
}

void Sequence::ContinueOnVideoEnd(Ref<VideoPlayer> player)
{
    if (player)
        _whilePlaying.To(player->onEnd, this, [this](VideoPlayer&) { OnVideoEnd(); });
}

void Sequence::OnVideoEnd()
{
    if (_loopVideo)
        return LoopWhileSequenceStop();
    // Goes before the film is let go, as InternalContinue still asks it whether it has ended.
    // Without a film, the timeline's stop completes the cutscene.
    Continue();
    _videoPlayer = nullptr;
}

/// The film begins anew, and the timeline rests.
void Sequence::LoopWhileSequenceStop()
{
    // Only the first end stops the timeline; each later round of the film returns here.
    if (std::exchange(_loopEndReached, true))
        return;
    _videoTime = -1;
    _currentPauseTime = 0;
    // This doesn't complete the cutscene, as OnSequenceStopped ignores it while a film repeats.
    _sequence->Stop();
    _sequence->Evaluate();
}

void Sequence::ToggleEnableCancel()
{
    // The earlier value is kept while `_loopVideo` allows cancelling, and is put back when this is
    // called without it.
    if (_loopVideo)
        _oriEnableCancel = std::exchange(_enableCancel, true);
    else
        _enableCancel = _oriEnableCancel;
}

// ---- Dialogues ----

void Sequence::PauseForDialogue(std::shared_ptr<DialogueInstance> dialogue, bool useSpeechBubbles)
{
    // Nothing stops yet: the timeline runs on beside the dialogue until TryPauseVideo is called.
    _useSpeechBubbles = useSpeechBubbles;
    _currentDialogueInstance = std::move(dialogue);
    SetVideoToSequenceTime();
}

void Sequence::SetCanContinue(bool canContinue)
{
    _canContinue = canContinue;
    // Set for true as well, since Continue does nothing unless the cutscene is paused.
    _isPaused = true;
}

void Sequence::TryPauseVideo()
{
    // A dialogue that is over by now needs no pause, and speech bubbles never halt the timeline
    // here.
    if (!_currentDialogueInstance || _currentDialogueInstance->hasCompleted() || _useSpeechBubbles)
        return;
    // Makes InternalContinue refuse until OnDialogueEnded, so a press meant for the dialogue can't
    // move the timeline.
    _waitsForDialogue = true;
    InternalPause();
    _currentDialogueInstance->OnComplete.Add(this, [this](DialogueInstance&) { OnDialogueEnded(); });
}

void Sequence::OnDialogueEnded()
{
    _waitsForDialogue = false;
    // TryPauseVideo paused without marking the cutscene as paused; this does so, and Continue is
    // then accepted. The flag above must be down by then.
    PauseForInput();
    Continue();
}

// ---- Sections that repeat ----

void Sequence::SetBothTo(double time)
{
    _sequence->SetTime(time);
    if (player())
        player()->SetTime(time);
}

void Sequence::StartLooping()
{
    // While this is set, InternalContinue does nothing; StopLoopToTime lifts it.
    _isTimeLooping = true;
    _continueFromLoop = false;
    SetVideoToSequenceTime();
}

void Sequence::LoopToTime(double time)
{
    SetBothTo(time);
}

void Sequence::StopLoopToTime(double time)
{
    _continueFromLoop = true;
    _isTimeLooping = false;
    SetBothTo(time);
}

void Sequence::StopLooping()
{
    // Leaves the section without a jump: the timeline keeps its time, and the film is set to it.
    StopLoopToTime(_sequence->time());
}

bool Sequence::continueFromLoop() const
{
    const CutscenePanel* screen = panel();
    // Even when asked to go on, the section repeats until the bubbles are gone and the dialogue is
    // complete. Without a panel the flag alone decides.
    return _continueFromLoop && (!screen || (!screen->cutsceneSpeechBubblePanel()->hasVisibleBubbles() &&
                                             screen->cutsceneDialoguePanel()->currentInstanceComplete()));
}

void Sequence::PauseForHold()
{
    // Halts neither timeline nor film; it withdraws the leave to go on from a repeating section
    // until the submit action has been held.
    _isPausedForHold = true;
    _continueFromLoop = false;
    _whileHolding.End();
    _whileHolding.To<NUiInputSubmitHoldPerformed, &Sequence::OnSubmitHold>(this);
}

void Sequence::OnSubmitHold()
{
    // One hold is enough; later ones must not set the flags again.
    _whileHolding.End();
    _isPausedForHold = false;
    _continueFromLoop = true;
}
