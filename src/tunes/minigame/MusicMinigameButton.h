#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/object/Component.h"

#include <algorithm>

class CanvasGroup;
class MusicMinigame;

/// One of the three buttons as it stands on the screen, for mouse and fingers. It glows when it is time to press it, and
/// goes down with whatever device that is done.
class MusicMinigameButton : public Component, public IPointerDownHandler, public IPointerUpHandler {
public:
    void OnCreate() override { _button = std::clamp(_button, 1, 3); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnUpdate() override;

private:
    friend struct Description<MusicMinigameButton>;

    Ref<MusicMinigame> _musicGame;
    int _button = 1;
    Ref<SceneObject> _face;
    Ref<CanvasGroup> _glow;
};
