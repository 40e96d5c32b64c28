/*
 * Plays one cutscene at a time on a panel of its own, from the command that starts it to the
 * message that it is over. StartCutscene takes a preloaded copy or makes one, waits until it is
 * ready and shows the panel; once that is seen, StartSequence plays it. Completion hides the panel
 * if the command asked for that, and hiding undoes the input, culling and fade before the copy is
 * destroyed. Keys arrive as messages and pointers as events, and both end in the same skipping
 * methods. `_cutscene` can be gone at many of these points, so they check it anew.
 */
#include "cutscenes/CutscenePanel.h"

#include "audio/MusicManager.h"
#include "core/messages/CutsceneMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/utils/CameraUtils.h"
#include "cutscenes/FullscreenCutscene.h"
#include "dialogue/stage/CutsceneDialoguePanel.h"
#include "dialogue/stage/CutsceneSpeechBubblePanel.h"
#include "engine/object/Describe.h"
#include "engine/object/Scene.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "input/InputMessages.h"
#include "input/navigation/InputDeviceDetector.h"
#include "ui/effects/FadeController.h"
#include "ui/panels/PreloaderRootPanel.h"
#include "ui/widgets/ProgressWheel.h"

COMPONENT(CutscenePanel)
    .base<RootPanel>()
    .needs("cutsceneContainer", &CutscenePanel::_cutsceneContainer)
    .needs("skipText", &CutscenePanel::_skipText)
    .needs("continueText", &CutscenePanel::_continueText)
    .needs("holdToSkip", &CutscenePanel::_holdToSkip)
    .needs("progressWheel", &CutscenePanel::_progressWheel)
    .needs("cutsceneDialoguePanel", &CutscenePanel::_cutsceneDialoguePanel)
    .needs("cutsceneSpeechBubblePanel", &CutscenePanel::_cutsceneSpeechBubblePanel)
    .field("cullingMaskForHide", &CutscenePanel::_cullingMaskForHide);

static constexpr float holdTime = 2;       // seconds, as with keys
static constexpr float fingerPause = 0.5f; // a finger that only taps shows no wheel
static constexpr float skipTextTime = 2;   // in which the second press counts
static constexpr float deafTime = 1;       // the press that led here doesn't count

void CutscenePanel::Initialise()
{
    // A second run would add the listeners again.
    if (isInitialised())
        return;
    RootPanel::Initialise();
    _skipText->SetActive(false);
    _continueText->SetActive(false);
    // These must be heard while the panel is hidden too, unlike those in `_whilePlaying`, which
    // end with each hiding.
    Messenger::AddPersistentListener<CStartCutscene, &CutscenePanel::StartCutscene>(this);
    Messenger::AddPersistentListener<CPreloadCutscene, &CutscenePanel::PreloadCutscene>(this);
    Messenger::AddPersistentListener<NLevelUnloading, &CutscenePanel::ForgetPreloaded>(this);
}

// ---- Loading ----

static FullscreenCutscene* Make(const SceneObject& original, SceneObject& parent)
{
    SceneObject& made = Clone(original, &parent);
    if (auto* cutscene = made.Get<FullscreenCutscene>())
        return cutscene;
    Log::Error("Failed to get FullscreenCutscene from " + original.name());
    // The copy exists before it can be checked, so a useless one has to be removed again.
    Destroy(&made);
    return nullptr;
}

void CutscenePanel::PreloadCutscene(CPreloadCutscene& command)
{
    if (!command.owner || _preloaded.count(command.owner->instanceId()))
        return;
    // This makes the entry even if what follows fails. The owner then counts as known until the
    // level unloads, and Prepare, finding it empty, makes a copy in the usual way.
    Ref<FullscreenCutscene>& preloaded = _preloaded[command.owner->instanceId()];
    if (!command.cutsceneTemplate)
        return Log::Error("Trying to preload cutscene with an invalid cutscene reference!");
    if (!_preloadTarget) {
        _preloadTarget = &SceneObject::Create("Preloading cache", &object());
        // Copies wait below an inactive object, so they aren't active in the scene until Prepare
        // moves them out.
        _preloadTarget->SetActive(false);
    }
    preloaded = Make(*command.cutsceneTemplate, *_preloadTarget);
    if (preloaded)
        preloaded->HandleVideoPreloading();
}

void CutscenePanel::ForgetPreloaded()
{
    // The map is emptied before anything is destroyed. Entries are empty where the copy was
    // already used.
    for (const auto& [owner, cutscene] : std::exchange(_preloaded, {}))
        if (cutscene)
            Destroy(&cutscene->object());
}

FullscreenCutscene* CutscenePanel::Prepare(SceneObject* original, SceneObject* owner)
{
    auto known = owner ? _preloaded.find(owner->instanceId()) : _preloaded.end();
    FullscreenCutscene* preloaded = known == _preloaded.end() ? nullptr : known->second.get();
    // No owner, an unknown owner and a used entry all lead here. A preloaded copy goes before
    // `original`, which then isn't looked at.
    if (!preloaded)
        return original ? Make(*original, *_cutsceneContainer) : nullptr;
    known->second = nullptr; // the next one is made anew
    preloaded->object().SetParent(_cutsceneContainer, false);
    return preloaded;
}

void CutscenePanel::Unload()
{
    if (_cutscene)
        Destroy(&_cutscene->object());
    _cutscene = nullptr;
}

// ---- Its course ----

void CutscenePanel::StartCutscene(CStartCutscene& command)
{
    _autoHideCutscene = command.autoHideCutscene;
    Unload();
    _cutscene = Prepare(command.cutsceneTemplate, command.owner);
    if (_cutscene)
        return _showWhenReady.Start(this, ShowWhenReady());
    // ShowWhenReady also stops waiting when there is no cutscene, so one left from an earlier
    // command would show an empty panel.
    _showWhenReady.Stop();
    Log::Error("Failed to load cutscene from " +
               (command.cutsceneTemplate ? command.cutsceneTemplate->name() : "nothing"));
    if (isSeen())
        Hide(0.1f);
    Messenger::Dispatch(NCutsceneComplete{}); // somebody waits for it
}

Routine CutscenePanel::ShowWhenReady()
{
    co_await Until{[this] { return !_cutscene || _cutscene->ReadyToFadeToBlack(); }};
    Show(0.1f);
}

void CutscenePanel::OnShowStart()
{
    RootPanel::OnShowStart();
    Messenger::Dispatch(NDialoguePanelOpened{.panel = this});
    _progressWheel->object().SetActive(false);
}

void CutscenePanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    if (!_cutscene)
        return;
    auto* splash = Scenes::Get<SplashRootPanel>();
    // Until the splash has gone the sequence waits; StartSequence checks the cutscene again, as it
    // may have been unloaded by then.
    if (splash && splash->isSeen()) // the game begins with a cutscene
        splash->onHideCompleteOnceCallback.Add(this, [this](RootPanel&) { StartSequence(); });
    else
        StartSequence();
    CameraUtils::SetCulling("CutscenePanel", _cullingMaskForHide);
}

void CutscenePanel::StartSequence()
{
    if (!_cutscene)
        return;
    _skipText->SetActive(false);
    _continueText->SetActive(false);
    SetCanCancel(true);
    SetCanHoldToSkip(true);
    // Both are added before Play, so that nothing it reports at once is missed.
    _cutscene->OnComplete.Add(this, &CutscenePanel::OnSequenceStopped);
    _cutscene->OnPausedForInput.Add(this, [this] { _continueText->SetActive(true); });
    _cutscene->Play();
    _waitAddListeners.Start(this, WaitAddListeners());
}

void CutscenePanel::OnSequenceStopped()
{
    // Otherwise the panel stays open, and the message that the cutscene is complete waits until
    // something else hides it.
    if (!_autoHideCutscene)
        return;
    _cutsceneSpeechBubblePanel->object().SetActive(false);
    _cutsceneDialoguePanel->object().SetActive(false);
    Hide();
}

void CutscenePanel::OnHideStart()
{
    RootPanel::OnHideStart();
    // If hidden within the first second, the routine would otherwise open the input of a panel
    // that is leaving.
    _waitAddListeners.Stop();
    _whilePlaying.End();
    _isInputOpen = false;
    _isFingerDown = false;
    OnCancelHoldCanceled();
    CameraUtils::ResetCulling("CutscenePanel");
    FadeController::Reset();
    // Noted before the message below, whose listeners may start another cutscene while this one
    // fades out.
    _leaving = _cutscene;
    if (_cutscene && _cutscene->earlyComplete())
        Messenger::Dispatch(NCutsceneComplete{});
}

void CutscenePanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    Messenger::Dispatch(NDialoguePanelClosed{.panel = this});
    if (!_cutscene || _cutscene != _leaving)
        return; // the next one is on its way
    // Asked before Unload, which clears `_cutscene`. Those that complete early were announced when
    // the hiding began.
    bool isAwaited = !_cutscene->earlyComplete();
    Unload();
    if (isAwaited)
        Messenger::Dispatch(NCutsceneComplete{}); // last, as it may start the next one
}

// ---- Skipping it ----

Routine CutscenePanel::WaitAddListeners()
{
    _isInputOpen = false;
    co_await RealSeconds{deafTime};
    // The flag is for pointer events, which reach the panel without the listeners below.
    _isInputOpen = true;
    // A sequence may start again without a hiding in between; this keeps the listeners from
    // doubling.
    _whilePlaying.End();
    _whilePlaying.To<NUiInputAnyPerformed, &CutscenePanel::OnButton>(this);
    _whilePlaying.To<NUiInputCancelPerformed, &CutscenePanel::OnCancel>(this);
    _whilePlaying.To<NUiInputCancelHoldStarted, &CutscenePanel::OnCancelHoldStart>(this);
    _whilePlaying.To<NUiInputCancelHoldCanceled, &CutscenePanel::OnCancelHoldCanceled>(this);
    _whilePlaying.To<NUiInputCancelHoldPerformed, &CutscenePanel::OnCancelHold>(this);
}

void CutscenePanel::SetCanHoldToSkip(bool canHoldToSkip)
{
    _canHoldToSkip = canHoldToSkip;
    _holdToSkip->SetActive(canHoldToSkip);
}

void CutscenePanel::OnButton()
{
    if (!_cutscene || !_cutscene->isPaused())
        return;
    _cutscene->Continue();
    // The same press can also arrive as a pointer event in this frame. OnPointerDown compares the
    // frame, or it would take the press for the start of a skip.
    _continuedIn = Time::frame();
}

void CutscenePanel::OnCancel()
{
    if (!_isInputOpen || !_canCancel || !_cutscene)
        return;
    ControllerType device = InputDeviceDetector::currentType();
    bool isKey = device != ControllerType::Mouse && device != ControllerType::Touch;
    // With keys the first press only shows the text, and a second one while it is visible skips.
    // Mouse and touch skip at once.
    if (isKey && !_skipText->activeSelf() && !_cutscene->endsAtFirstPress())
        return _skipTextRoutine.Start(this, ShowSkipText());
    // Closed first, so that further presses can't complete it twice.
    _isInputOpen = false;
    onCanceled();
    _cutscene->Complete();
}

Routine CutscenePanel::ShowSkipText()
{
    _skipText->SetActive(true);
    co_await RealSeconds{skipTextTime};
    _skipText->SetActive(false);
}

void CutscenePanel::OnCancelHoldStart()
{
    if (!_canHoldToSkip)
        return;
    _progressWheel->object().SetActive(true);
    auto fill = [this](float share) { _progressWheel->SetFill(share, 0); };
    // Only the picture: the skip itself comes from the hold message or, for a finger, from
    // OnLateUpdate.
    _wheelTween = Tween::Between(this, 0.f, 1.f, holdTime, fill).SetRealTime();
}

// Also called when no hold has begun, as by each hiding and each lifted finger.
void CutscenePanel::OnCancelHoldCanceled()
{
    _wheelTween.Kill();
    _progressWheel->SetFill(0, 0);
    _progressWheel->object().SetActive(false);
}

void CutscenePanel::OnCancelHold()
{
    if (!_canHoldToSkip)
        return;
    OnCancelHoldCanceled();
    if (_cutscene)
        _cutscene->Complete();
    Messenger::Dispatch(NClosePanel{.panel = this});
    MusicManager::DidSkipCutscene();
}

void CutscenePanel::OnPointerDown(const PointerEvent&)
{
    if (!_isInputOpen || !_cutscene || _cutscene->isPausedForHold() || _continuedIn == Time::frame())
        return;
    // A press on a paused cutscene only continues it and doesn't begin a hold.
    if (_cutscene->isPaused())
        return OnButton();
    _isFingerDown = true;
    _fingerTime = 0;
    if (_cutscene->CancelEnabled())
        OnCancel();
}

void CutscenePanel::OnPointerUp(const PointerEvent&)
{
    _isFingerDown = false;
    OnCancelHoldCanceled();
}

void CutscenePanel::OnLateUpdate()
{
    if (!_cutscene)
        return;
    // Looked at in each frame, so the text goes whatever made the cutscene continue.
    if (!_cutscene->isPaused() && _continueText->activeSelf())
        _continueText->SetActive(false);
    if (!_isFingerDown || !_cutscene->isPlaying())
        return;
    float before = std::exchange(_fingerTime, _fingerTime + Time::delta());
    // True only in the frame that crosses the pause, such as from 0.48 to 0.51, so the wheel
    // starts once. The skip follows at 2.5 seconds in all.
    if (before < fingerPause && _fingerTime >= fingerPause)
        OnCancelHoldStart();
    if (_fingerTime < fingerPause + holdTime)
        return;
    // Cleared first, or the next frame would skip again.
    _isFingerDown = false;
    OnCancelHold();
}
