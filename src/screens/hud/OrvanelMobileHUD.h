#pragma once

#include "engine/object/Component.h"

class CanvasGroup;
class UIGameplayData;
struct NPlayerUpdateInteractablesNearby;

/// Shows those touch buttons that there is a use for: the interact button while there is something to do with it, and
/// those for music once the hero has an instrument.
class OrvanelMobileHUD : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    friend struct Description<OrvanelMobileHUD>;

    void OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message);

    Ref<CanvasGroup> _interactButton;
    Ref<SceneObject> _harmoicaIcon;         // the buttons for music
    Ref<SceneObject> _nextInstrumentButton; // of no use with one
    Ref<UIGameplayData> _uiGameplayData;
};
