#pragma once

#include "engine/event/WiredEvent.h"
#include "engine/object/Component.h"
#include "movement/mover/MoverContracts.h"

/// A place to which a scene sends characters.
class CharacterTargetOverrider : public Component, public ITargetOverrider {
public:
    Vector3 position() const override;
    float triggerDistance() const override { return _triggerDistance; }
    void OnHitTarget(CharacterMover&) override { onHitTarget(); }

    WiredEvent onHitTarget; // in every frame in which somebody is there

private:
    friend struct Description<CharacterTargetOverrider>;

    float _triggerDistance = 0.2f;
};
