#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/event/Event.h"

/// Tells when its object is disabled. Trigger volumes need none: who is switched off inside has left them.
class DisableNotifier : public RegistryComponent<DisableNotifier> {
public:
    Event<DisableNotifier&> OnDisabled;

    void OnDisable() override
    {
        RegistryComponent::OnDisable();
        OnDisabled(*this);
    }
};
