#pragma once

#include "core/contracts/Contracts.h"
#include "engine/object/Component.h"

/// Puts the hero elsewhere while the screen is black.
class FadeAndTeleport : public Component, public IResettableTriggerEffect {
public:
    void Trigger() override;
    void ResetToState(bool) override {}

private:
    friend struct Description<FadeAndTeleport>;

    void Teleport();

    Ref<SceneObject> _teleportTarget;
    bool _isTriggered = false;
};
