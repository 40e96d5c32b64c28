#pragma once

#include "movement/blocking/InteractionBlocking.h"

/// Forbids the hero some things as long as its part of the level is there.
class LevelInteractionBlocker : public Component, public IInteractionBlocker {
public:
    PlayerInteraction blockedInteractions() const override { return _blockedInteractions; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    friend struct Description<LevelInteractionBlocker>;

    void Register();

    PlayerInteraction _blockedInteractions = PlayerInteraction::None;
    Ref<PlayerInteractionBlockingController> _controller; // where it is registered
};
