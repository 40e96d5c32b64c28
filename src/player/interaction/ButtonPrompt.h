#pragma once

#include "core/lifetime/SceneSingleton.h"
#include "player/interaction/FloatingPrompt.h"

class Image;

enum class ButtonPromptStates { Interact };

/// The interact button, floating at what it would act on. A ring around it fills while the button has to be held.
class ButtonPrompt : public SceneSingletonNoTemp<ButtonPrompt, FloatingPrompt> {
public:
    // All of these do nothing where there is no prompt.
    static void Show(SceneObject& target, ButtonPromptStates state);
    static void Hide();
    static void SetScale(float scale);
    /// Seconds until the ring is full; -1 empties it.
    static void SetDuration(float duration);

    void Initialise() override;
    void OnUpdate() override;

protected:
    void InternalHide() override;

private:
    friend struct Description<ButtonPrompt>;

    void ClearCountdown();

    Ref<Image> _countdown;
    float _countdownDuration = -1; // seconds; none when negative
    float _countdownTimer = -1;
};

/// The jump button, floating at what a jump would climb.
class JumpButtonPrompt : public SceneSingletonNoTemp<JumpButtonPrompt, FloatingPrompt> {
public:
    static void Show(SceneObject& target);
    static void Hide();
    static void SetScale(float scale);

    void Initialise() override;
};
