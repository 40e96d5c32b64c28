/*
 * Fades a cutscene's dialogue panel in and out and passes the player's progress on to the cutscene
 * beneath it, if there is one. Showing and hiding change the flag and the raycaster at once, while
 * the end of the fade calls the hook that a subclass may override.
 */
#include "dialogue/stage/CutsceneView.h"

#include "dialogue/stage/ContinuePrompt.h"
#include "engine/object/Describe.h"

COMPONENT(CutsceneView)
    .needs("canvasGrp", &CutsceneView::_canvasGrp)
    .needs("raycaster", &CutsceneView::_raycaster)
    .needs("prompt", &CutsceneView::_prompt);

void CutsceneView::OnCreate()
{
    _canvasGrp->SetAlpha(0);
}

void CutsceneView::OnDisable()
{
    _isShowing = false;
    _fade.Kill();
    _canvasGrp->SetAlpha(0);
    _raycaster->SetEnabled(false);
}

// ---- Coming and going ----

void CutsceneView::Show()
{
    _isShowing = true;
    _raycaster->SetEnabled(true);
    Fade(1, &CutsceneView::OnShowComplete);
}

void CutsceneView::Hide()
{
    _isShowing = false;
    _raycaster->SetEnabled(false);
    prompt().Dim();
    Fade(0, &CutsceneView::OnHideComplete);
    OnHideStart();
}

void CutsceneView::Fade(float alpha, void (CutsceneView::*onComplete)())
{
    _fade = Tween::Fade(*_canvasGrp, alpha, 0.6f).SetRealTime().OnComplete(this, onComplete);
}

void CutsceneView::StopAndHide()
{
    // The panel may be hidden or on its way out already; another Hide would start the fade anew
    // and call OnHideStart again.
    if (_isShowing)
        Hide();
}

// ---- The cutscene ----

void CutsceneView::SetCanContinue(bool canContinue)
{
    if (_fullscreenCutscene)
        _fullscreenCutscene->SetCanContinue(canContinue);
}

void CutsceneView::ContinueFromLoop()
{
    if (_fullscreenCutscene)
        _fullscreenCutscene->ContinueFromLoop();
}
