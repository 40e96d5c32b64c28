#pragma once

#include "engine/event/Event.h"
#include "engine/object/SceneObject.h"
#include "engine/run/RoutineSlot.h"

class CanvasGroup;
class StandardButton;
struct ActionEvent;

/// How the player goes on in a full-screen dialogue: by a click or tap anywhere, or a key. It lights up when all of the
/// line is there, and isn't seen before the first time.
class ContinuePrompt : public Component {
public:
    Event<> onContinue;

    /// He must still wait, or would miss a part of the line.
    void Dim();
    void Light();

    void OnCreate() override;

private:
    friend struct Description<ContinuePrompt>;

    void OnAction(const ActionEvent& event);
    void Continue();
    Routine LightAfterPan();

    Ref<StandardButton> _button; // covers the screen
    Ref<CanvasGroup> _promptCG;

    int64_t _continuedIn = -1; // the frame
    RoutineSlot _camPanWaitRoutine;
};
