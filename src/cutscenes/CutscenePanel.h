#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/event/Listening.h"
#include "engine/run/RoutineSlot.h"
#include "ui/panels/RootPanel.h"

#include <unordered_map>

class CutsceneView;
class FullscreenCutscene;
class ProgressWheel;
struct CPreloadCutscene;
struct CStartCutscene;

/// The screen on which every cutscene runs that fills it. Whoever wants one sends `CStartCutscene`, and hears
/// `NCutsceneComplete` when it is over, whatever came of it.
///
/// The player can skip it: with the cancel action, which a gamepad or a keyboard has to press twice, or by holding that
/// action, or a finger on the screen, for two seconds. In the first second nothing skips it.
class CutscenePanel : public RootPanel, public IPointerDownHandler, public IPointerUpHandler {
public:
    /// None when nothing plays.
    FullscreenCutscene* currentCutscene() const { return _cutscene; }

    void Initialise() override;
    void OnUpdate() override;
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
    void Unload();
    void OnSequenceStopped();

    Routine WaitAddListeners();
    void OnCancel();
    void OnCancelHoldStart();
    void OnCancelHoldCanceled();
    void OnCancelHold();
    void Skip();
    Routine ShowSkipText();

    Ref<SceneObject> _cutsceneContainer;
    Ref<SceneObject> _skipText;   // once more skips it
    Ref<SceneObject> _holdToSkip; // the hint
    Ref<ProgressWheel> _progressWheel;
    Ref<CutsceneView> _cutsceneDialoguePanel;
    Ref<CutsceneView> _cutsceneSpeechBubblePanel;

    Ref<FullscreenCutscene> _cutscene;
    bool _autoHideCutscene = true;
    std::unordered_map<int64_t, Ref<FullscreenCutscene>> _preloaded; // by their owners' instance ids
    Ref<SceneObject> _preloadTarget;                                 // inactive: nothing in it runs

    Listening _whilePlaying;
    RoutineSlot _waitAddListeners;
    RoutineSlot _skipTextRoutine;
    TweenSlot _wheelTween;
    bool _wasSkipped = false;
    bool _isFingerDown = false;
    float _fingerTime = 0;
};
