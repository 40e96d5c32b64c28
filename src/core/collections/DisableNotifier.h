#pragma once

#include "core/lifetime/RegistryComponent.h"
#include "engine/event/Event.h"

/// Tells when its object is disabled, for which no trigger volume reports an exit.
class DisableNotifier : public RegistryComponent<DisableNotifier> {
public:
    Event<DisableNotifier&> OnDisabled;

    void OnDisable() override;
};
