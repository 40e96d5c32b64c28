#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/event/Listening.h"
#include "engine/object/Layers.h"
#include "engine/run/RoutineSlot.h"
#include "ui/panels/RootPanel.h"

#include <unordered_map>

class CutsceneDialoguePanel;
class CutsceneSpeechBubblePanel;
class FullscreenCutscene;
class ProgressWheel;
struct CPreloadCutscene;
struct CStartCutscene;

/// The screen on which every cutscene runs that fills it. Whoever wants one sends `CStartCutscene`, and hears
/// `NCutsceneComplete` when it is over, whatever came of it.
///
/// The player can skip it: with the cancel action, which a gamepad or a keyboard has to press twice, or by holding that
/// action, or a finger on the screen, for two seconds. In the first second nothing skips it. A cutscene may forbid it.
class CutscenePanel : public RootPanel, public IPointerDownHandler, public IPointerUpHandler {
public:
    /// None when nothing plays.
    FullscreenCutscene* currentCutscene() const { return _cutscene; }
    CutsceneDialoguePanel* cutsceneDialoguePanel() const { return _cutsceneDialoguePanel; }
    CutsceneSpeechBubblePanel* cutsceneSpeechBubblePanel() const { return _cutsceneSpeechBubblePanel; }

    /// The player skips it by pressing.
    Event<> onCanceled;

    // Whether he may; true when a cutscene begins.
    void SetCanCancel(bool canCancel) { _canCancel = canCancel; }
    void SetCanHoldToSkip(bool canHoldToSkip);

    bool coversHud() const override { return true; }
    bool blocksMenus() const override { return true; }

    void Initialise() override;
    void OnLateUpdate() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    void OnShowStart() override;
    void OnShowComplete() override;
    void OnHideStart() override;
    void OnHideComplete() override;

private:
    friend struct Description<CutscenePanel>;

    void StartCutscene(CStartCutscene& command);
    void PreloadCutscene(CPreloadCutscene& command);
    void ForgetPreloaded();
    FullscreenCutscene* Prepare(SceneObject* original, SceneObject* owner);
    Routine ShowWhenReady();
    void Unload();
    void StartSequence();
    void OnSequenceStopped();

    Routine WaitAddListeners();
    void OnButton();
    void OnCancel();
    void OnCancelHoldStart();
    void OnCancelHoldCanceled();
    void OnCancelHold();
    Routine ShowSkipText();

    Ref<SceneObject> _cutsceneContainer;
    Ref<SceneObject> _skipText;     // once more skips it
    Ref<SceneObject> _continueText; // it waits for the player
    Ref<SceneObject> _holdToSkip;   // the hint
    Ref<ProgressWheel> _progressWheel;
    Ref<CutsceneDialoguePanel> _cutsceneDialoguePanel;
    Ref<CutsceneSpeechBubblePanel> _cutsceneSpeechBubblePanel;
    LayerMask _cullingMaskForHide{0}; // what is drawn of the world behind it

    Ref<FullscreenCutscene> _cutscene;
    Ref<FullscreenCutscene> _leaving; // the one that the panel hides with
    bool _autoHideCutscene = true;
    std::unordered_map<int64_t, Ref<FullscreenCutscene>> _preloaded; // by their owners' instance ids
    Ref<SceneObject> _preloadTarget;                                 // inactive: nothing in it runs
    RoutineSlot _showWhenReady;

    Listening _whilePlaying;
    RoutineSlot _waitAddListeners;
    RoutineSlot _skipTextRoutine;
    TweenSlot _wheelTween;
    bool _isInputOpen = false;
    bool _canCancel = true;
    bool _canHoldToSkip = true;
    int64_t _continuedIn = -1; // this frame
    bool _isFingerDown = false;
    float _fingerTime = 0;
};
