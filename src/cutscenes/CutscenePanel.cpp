#include "cutscenes/CutscenePanel.h"

#include "audio/MusicManager.h"
#include "core/messages/CutsceneMessages.h"
#include "core/messages/LevelMessages.h"
#include "core/messages/ScreenMessages.h"
#include "core/utils/CameraUtils.h"
#include "cutscenes/CutsceneVideoManager.h"
#include "cutscenes/FullscreenCutscene.h"
#include "dialogue/stage/CutsceneView.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "engine/run/Time.h"
#include "input/InputMessages.h"
#include "input/navigation/InputDeviceDetector.h"
#include "levels/screens/UIController.h"
#include "ui/effects/FadeController.h"
#include "ui/widgets/ProgressWheel.h"

COMPONENT(CutscenePanel)
    .base<RootPanel>()
    .needs("cutsceneContainer", &CutscenePanel::_cutsceneContainer)
    .needs("skipText", &CutscenePanel::_skipText)
    .needs("holdToSkip", &CutscenePanel::_holdToSkip)
    .needs("progressWheel", &CutscenePanel::_progressWheel)
    .needs("cutsceneDialoguePanel", &CutscenePanel::_cutsceneDialoguePanel)
    .needs("cutsceneSpeechBubblePanel", &CutscenePanel::_cutsceneSpeechBubblePanel);

static constexpr float holdTime = 2;       // seconds, as with keys
static constexpr float fingerPause = 0.5f; // a finger that only taps shows no wheel
static constexpr float skipTextTime = 2;   // in which the second press counts
static constexpr float deafTime = 1;       // the press that led here doesn't count

void CutscenePanel::Initialise()
{
    if (isInitialised())
        return;
    RootPanel::Initialise();
    _skipText->SetActive(false);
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
    Destroy(&made);
    return nullptr;
}

void CutscenePanel::PreloadCutscene(CPreloadCutscene& command)
{
    if (!command.owner || !command.cutsceneTemplate || _preloaded.count(command.owner->instanceId()))
        return;
    if (!_preloadTarget) {
        _preloadTarget = &SceneObject::Create("Preloading cache", &object());
        _preloadTarget->SetActive(false);
    }
    _preloaded[command.owner->instanceId()] = Make(*command.cutsceneTemplate, *_preloadTarget);
}

void CutscenePanel::ForgetPreloaded()
{
    for (const auto& [owner, cutscene] : std::exchange(_preloaded, {}))
        if (cutscene)
            Destroy(&cutscene->object());
}

FullscreenCutscene* CutscenePanel::Prepare(SceneObject* original, SceneObject* owner)
{
    auto known = owner ? _preloaded.find(owner->instanceId()) : _preloaded.end();
    FullscreenCutscene* preloaded = known == _preloaded.end() ? nullptr : known->second.get();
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
        return Show(0.1f);
    Log::Error("Failed to load cutscene from " +
               (command.cutsceneTemplate ? command.cutsceneTemplate->name() : "nothing"));
    if (isSeen())
        Hide(0.1f);
    Messenger::Dispatch(NCutsceneComplete{}); // somebody waits for it
}

void CutscenePanel::OnShowStart()
{
    RootPanel::OnShowStart();
    UIController::instance()->ForceClosePanels();
    Messenger::Dispatch(NDialoguePanelOpened{.panel = this});
    _progressWheel->object().SetActive(false);
}

void CutscenePanel::OnShowComplete()
{
    RootPanel::OnShowComplete();
    if (!_cutscene)
        return;
    CameraUtils::SetCulling("CutscenePanel", LayerMask{0}); // nobody sees the world
    _cutscene->OnComplete.Add(this, &CutscenePanel::OnSequenceStopped);
    _cutscene->Play();
    _waitAddListeners.Start(this, WaitAddListeners());
}

void CutscenePanel::OnSequenceStopped()
{
    CutsceneVideoManager::SetCutsceneCompleted(_cutscene->name());
    if (!_autoHideCutscene)
        return;
    _cutsceneSpeechBubblePanel->object().SetActive(false);
    _cutsceneDialoguePanel->object().SetActive(false);
    Hide();
}

void CutscenePanel::OnHideStart()
{
    RootPanel::OnHideStart();
    _waitAddListeners.Stop();
    _whilePlaying.End();
    _isFingerDown = false;
    OnCancelHoldCanceled();
    CameraUtils::ResetCulling("CutscenePanel");
    FadeController::Reset();
    if (_cutscene && _cutscene->earlyComplete())
        Messenger::Dispatch(NCutsceneComplete{});
}

void CutscenePanel::OnHideComplete()
{
    RootPanel::OnHideComplete();
    Messenger::Dispatch(NDialoguePanelClosed{.panel = this});
    bool isAwaited = _cutscene && !_cutscene->earlyComplete();
    Unload();
    if (isAwaited)
        Messenger::Dispatch(NCutsceneComplete{}); // last, as it may start the next one
}

// ---- Skipping it ----

Routine CutscenePanel::WaitAddListeners()
{
    co_await RealSeconds{deafTime};
    _wasSkipped = false;
    _whilePlaying.To<NUiInputCancelPerformed, &CutscenePanel::OnCancel>(this);
    _whilePlaying.To<NUiInputCancelHoldStarted, &CutscenePanel::OnCancelHoldStart>(this);
    _whilePlaying.To<NUiInputCancelHoldCanceled, &CutscenePanel::OnCancelHoldCanceled>(this);
    _whilePlaying.To<NUiInputCancelHoldPerformed, &CutscenePanel::OnCancelHold>(this);
}

void CutscenePanel::OnCancel()
{
    ControllerType device = InputDeviceDetector::currentType();
    if (device == ControllerType::Mouse || device == ControllerType::Touch || _skipText->activeSelf())
        Skip();
    else
        _skipTextRoutine.Start(this, ShowSkipText());
}

Routine CutscenePanel::ShowSkipText()
{
    _skipText->SetActive(true);
    co_await RealSeconds{skipTextTime};
    _skipText->SetActive(false);
}

void CutscenePanel::Skip()
{
    if (_cutscene && !std::exchange(_wasSkipped, true))
        _cutscene->Complete();
}

void CutscenePanel::OnCancelHoldStart()
{
    _progressWheel->object().SetActive(true);
    auto fill = [this](float share) { _progressWheel->SetFill(share, 0); };
    _wheelTween = Tween::Between(this, 0.f, 1.f, holdTime, fill).SetRealTime();
}

void CutscenePanel::OnCancelHoldCanceled()
{
    _wheelTween.Kill();
    _progressWheel->SetFill(0, 0);
    _progressWheel->object().SetActive(false);
}

void CutscenePanel::OnCancelHold()
{
    OnCancelHoldCanceled();
    Skip();
    Messenger::Dispatch(NClosePanel{.panel = this});
    MusicManager::DidSkipCutscene();
}

void CutscenePanel::OnPointerDown(const PointerEvent&)
{
    _isFingerDown = true;
    _fingerTime = 0;
}

void CutscenePanel::OnPointerUp(const PointerEvent&)
{
    _isFingerDown = false;
    OnCancelHoldCanceled();
}

void CutscenePanel::OnUpdate()
{
    if (!_isFingerDown || !_cutscene || !_cutscene->isPlaying())
        return;
    float before = std::exchange(_fingerTime, _fingerTime + Time::delta());
    if (before < fingerPause && _fingerTime >= fingerPause)
        OnCancelHoldStart();
    if (_fingerTime < fingerPause + holdTime)
        return;
    _isFingerDown = false;
    OnCancelHold();
}
