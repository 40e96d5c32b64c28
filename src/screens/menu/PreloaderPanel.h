#pragma once

#include "ui/panels/PreloaderRootPanel.h"

/// The loading screen: covers the game in 0.4 s, plays its animations, and is open again 1.4 s after it was
/// told to hide.
class PreloaderPanel : public PreloaderRootPanel {
public:
    void Initialise() override;

protected:
    void ShowTween(float delay, float duration) override;
    void OnShowStart() override;
    void OnShowComplete() override;
    void HideTween(float delay, float duration) override;
    void OnHideStart() override;
    void OnHideComplete() override;

private:
    friend struct Description<PreloaderPanel>;

    Routine BeginLoop();
    Routine EndLoop();
    void StopSequences();
    void FadeTo(float alpha, float delay);

    Ref<SceneObject> _backgroundBlue; // behind the loop
    Ref<Animator> _sequenceShow;
    Ref<Animator> _sequenceLoop;
    Ref<Animator> _sequenceHide;
    Ref<SceneObject> _loadingScreenHintText;
};
