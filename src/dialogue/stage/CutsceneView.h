#pragma once

#include "dialogue/DialogueViews.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/GraphicRaycaster.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/TweenSlot.h"

class ContinuePrompt;

/// A cutscene that fills the screen, and waits while somebody speaks.
class IPausingCutscene {
public:
    virtual ~IPausingCutscene() = default;
    /// It waits from now on; whether the player may end that.
    virtual void SetCanContinue(bool canContinue) = 0;
    /// The player has gone on from the last line.
    virtual void ContinueFromLoop() = 0;
};

/// A panel over such a cutscene that shows its dialogues. It takes no clicks but while it shows.
class CutsceneView : public Component, public ICutsceneDialogueView {
public:
    void SetFullscreenCutscene(IPausingCutscene* cutscene) { _fullscreenCutscene = cutscene; }

    bool isShowing() const { return _isShowing; }
    bool hasFinishedHiding() const { return !_isShowing && !_fade; }
    /// The cutscene is over, or was skipped.
    void StopAndHide();

    void OnCreate() override;
    void OnDisable() override;

protected:
    friend struct Description<CutsceneView>;

    void Show();
    void Hide();
    virtual void OnShowComplete() {}
    virtual void OnHideStart() {}
    virtual void OnHideComplete() {}

    ContinuePrompt& prompt() const { return *_prompt; }
    void SetCanContinue(bool canContinue);
    void ContinueFromLoop();

private:
    void Fade(float alpha, void (CutsceneView::*onComplete)());

    Ref<CanvasGroup> _canvasGrp;
    Ref<GraphicRaycaster> _raycaster;
    Ref<ContinuePrompt> _prompt;

    Ref<IPausingCutscene> _fullscreenCutscene;
    bool _isShowing = false;
    TweenSlot _fade;
};
