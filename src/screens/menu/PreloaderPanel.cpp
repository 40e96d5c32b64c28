#include "screens/menu/PreloaderPanel.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/object/Describe.h"

COMPONENT(PreloaderPanel)
    .base<PreloaderRootPanel>()
    .field("backgroundBlue", &PreloaderPanel::_backgroundBlue)
    .field("sequenceShow", &PreloaderPanel::_sequenceShow)
    .field("sequenceLoop", &PreloaderPanel::_sequenceLoop)
    .field("sequenceHide", &PreloaderPanel::_sequenceHide)
    .field("loadingScreenHintText", &PreloaderPanel::_loadingScreenHintText);

static constexpr float showTime = 1.4f; // and as long to hide
static constexpr float fadeTime = 0.4f;
static constexpr float introDelay = 0.2f;

static void SetActive(SceneObject* object, bool isActive)
{
    if (object)
        object->SetActive(isActive);
}

static void SetActive(Animator* sequence, bool isActive)
{
    if (sequence)
        sequence->object().SetActive(isActive);
}

static void PlayFromStart(Animator* sequence)
{
    if (!sequence)
        return;
    sequence->object().SetActive(true);
    sequence->SetController(sequence->controller());
}

void PreloaderPanel::Initialise()
{
    if (isInitialised())
        return;
    PreloaderRootPanel::Initialise();
    StopSequences();
    SetActive(_sequenceShow, false);
}

void PreloaderPanel::StopSequences()
{
    SetActive(_backgroundBlue, false);
    SetActive(_sequenceHide, false);
    SetActive(_sequenceLoop, false);
}

/// In place of the fade that goes with the base's tween.
void PreloaderPanel::FadeTo(float alpha, float delay)
{
    Tween::KillAll(&canvasGroup());
    Tween::Fade(canvasGroup(), alpha, fadeTime).SetDelay(delay).SetRealTime();
}

// ---- Showing ----

void PreloaderPanel::ShowTween(float delay, float)
{
    PreloaderRootPanel::ShowTween(delay, showTime);
    FadeTo(1, delay);
}

void PreloaderPanel::OnShowStart()
{
    PreloaderRootPanel::OnShowStart();
    canvasGroup().SetBlocksRaycasts(true);
    StopRoutines();
    SetActive(_loadingScreenHintText, false);
    Start(BeginLoop());
}

Routine PreloaderPanel::BeginLoop()
{
    co_await RealSeconds{introDelay};
    PlayFromStart(_sequenceShow);
    SetActive(_backgroundBlue, true);
    SetActive(_sequenceLoop, true);
}

void PreloaderPanel::OnShowComplete()
{
    PreloaderRootPanel::OnShowComplete();
    SetActive(_sequenceShow, false);
}

// ---- Hiding ----

void PreloaderPanel::HideTween(float delay, float)
{
    PreloaderRootPanel::HideTween(delay, showTime);
    FadeTo(0, delay + showTime - fadeTime);
    StopRoutines();
    Start(EndLoop());
}

Routine PreloaderPanel::EndLoop()
{
    co_await RealSeconds{showTime - fadeTime};
    StopSequences();
    canvasGroup().SetBlocksRaycasts(false); // what a finger can see, it may hold
}

void PreloaderPanel::OnHideStart()
{
    PreloaderRootPanel::OnHideStart();
    PlayFromStart(_sequenceHide);
}

void PreloaderPanel::OnHideComplete()
{
    PreloaderRootPanel::OnHideComplete();
    StopSequences();
}
