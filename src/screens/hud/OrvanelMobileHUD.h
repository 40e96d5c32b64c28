#pragma once

#include "engine/object/Component.h"

class CanvasGroup;
struct NPlayerUpdateInteractablesNearby;

/// Shows the touch controls' interact button only while there is something to do with it.
class OrvanelMobileHUD : public Component {
public:
    void OnCreate() override;

private:
    friend struct Description<OrvanelMobileHUD>;

    void OnInteractablesNearby(NPlayerUpdateInteractablesNearby& message);

    Ref<CanvasGroup> _interactButton;
};
