#pragma once

#include "engine/object/SceneObject.h"
#include "movement/mover/MoverContracts.h"

/// Leads a character to the entrance, and puts it down at the exit.
class TransferTargetOverrider : public Object, public ITargetOverrider {
public:
    void Set(SceneObject* enterPosition, SceneObject* exitPosition);

    Vector3 position() const override;
    float triggerDistance() const override { return 0.1f; }
    void OnHitTarget(CharacterMover& mover) override;

private:
    Ref<SceneObject> _enterPosition;
    Ref<SceneObject> _exitPosition;
};
