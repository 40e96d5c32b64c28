#pragma once

#include "cutscenes/CutsceneVideoManager.h"
#include "cutscenes/FullscreenCutscene.h"
#include "dialogue/stage/CutsceneView.h"
#include "engine/event/Listening.h"

class CutscenePanel;
class Director;
class StreamedVideoLoader;
class VideoPlayer;

/// Plays a timeline, mostly in step with a film. Its signals call what this describes: they start films, and wait for
/// dialogues and for the player. Without its film it goes on all the same.
class FullscreenCutsceneSequence : public FullscreenCutscene,
                                   public IPausingCutscene,
                                   public CutsceneVideoManager::ICutSceneDownloader {
public:
    // ---- Signals ----

    /// The timeline waits until the film has begun.
    void PlayVideoSequence(Ref<StreamedVideoLoader> video);
    void PauseVideoSequenceForInput(Ref<StreamedVideoLoader> video);
    void PauseAll(Ref<StreamedVideoLoader> video);
    void PauseVideo(Ref<StreamedVideoLoader> video);
    /// Until the dialogue is over that was triggered last. One in speech bubbles stops nothing: a loop waits for it.
    void TryPauseVideo();
    void ContinueOnVideoEnd(Ref<VideoPlayer> player);
    void FadeVideoRenderer();
    void PauseForHold() override;
    void ToggleEnableCancel();

    // ---- Sections that repeat ----

    void StartLooping();
    void LoopToTime(double time);
    void StopLoopToTime(double time);
    void StopLooping();
    /// Its dialogue is over, or the player has held the submit action.
    bool continueFromLoop() const;

    // ---- Dialogues ----

    void PauseForDialogue(std::shared_ptr<DialogueInstance> dialogue, bool useSpeechBubbles);
    void SetCanContinue(bool canContinue) override;
    void ContinueFromLoop() override { _continueFromLoop = true; }

    const CutsceneVideoManager::CutSceneVariants& cutSceneVariants() const override
    {
        return _cutSceneVariantsData;
    }
    bool includeInDemo() const override { return _doIncludeInDemoBuilds; }
    bool demoOnly() const override { return _demoOnly; }

    // ---- The panel ----

    CutscenePanel* panel() const;
    void HandleVideoPreloading() override;
    bool ReadyToFadeToBlack() const override;
    bool CancelEnabled() const override { return _enableCancel || _loopEndReached; }
    bool endsAtFirstPress() const override { return _loopVideo; }
    void Complete() override;

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

protected:
    void InternalPlay() override;
    void InternalPause() override;
    void InternalContinue() override;
    void InternalStop() override;

private:
    friend struct Description<FullscreenCutsceneSequence>;

    void SetDialoguePanels();
    Routine StartVideo(Ref<StreamedVideoLoader> video);
    void ListenToPlayer();
    void SyncSequenceAndVideo();
    void SetVideoToSequenceTime();
    void SetBothTo(double time);
    void OnVideoEnd();
    void LoopWhileSequenceStop();
    void OnSequenceStopped();
    void OnDialogueEnded();
    void OnSubmitHold();
    /// Of the film that is shown; none without one.
    VideoPlayer* player() const;

    Ref<Director> _sequence;
    Ref<StreamedVideoLoader> _initialVideoplayer;
    bool _loopVideo = false; // until the player wants to go on
    bool _enableCancel = false;
    bool _overrideCanHoldSkip = true;
    float _dialogueBgAlpha = 0.5f;
    float _speechBubbleScale = 1.5f;
    CutsceneVideoManager::CutSceneVariants _cutSceneVariantsData;
    bool _doIncludeInDemoBuilds = false;
    bool _demoOnly = false;
    bool _fadeToBlackImmediately = false; // without waiting for the first film
    bool _preloadVideo = false;

    Ref<StreamedVideoLoader> _videoPlayer; // the film that is shown
    std::shared_ptr<DialogueInstance> _currentDialogueInstance;
    bool _useSpeechBubbles = false;
    bool _waitsForDialogue = false;
    bool _oriEnableCancel = false;
    bool _canContinue = true;
    bool _continueFromLoop = false;
    bool _isTimeLooping = false;
    bool _loopEndReached = false;
    double _currentPauseTime = 0; // of the timeline
    double _videoTime = -1;       // where the film stands until the timeline has caught up
    Listening _whilePlaying;
    Listening _whileHolding;
};
