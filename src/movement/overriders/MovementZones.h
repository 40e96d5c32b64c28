/*
 * Two trigger zones that act on characters from entry to exit. Each registers itself with whoever
 * comes in and removes itself from whoever leaves; in between it answers through its overrides,
 * one with the old facing, the other with its factor and its ban on sprinting.
 */
#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "movement/mover/CharacterMover.h"

class MovingActorType;

/// Whoever comes in stands still until it ends.
class MovementBlockerZone : public ComponentSetTrigger<CharacterMover>, public IMovementBlocker {
public:
    Vector3 GetForward(Vector3, Vector3 oldForward, Vector2) override { return oldForward; }

protected:
    // Has to stay paired with the removal below, or somebody who left would still be blocked.
    void OnAddInternal(CharacterMover& mover, Collider&) override { mover.SetMovementBlocker(this); }
    void OnRemoveInternal(CharacterMover& mover, Collider*) override { mover.RemoveMovementBlocker(this); }
};

/// Makes characters faster or slower while they are inside.
class MovementSpeedModifierZone : public ComponentSetTrigger<IMovementSpeedModifiable>,
                                  public IChangingMovementSpeedModifier {
public:
    float speedModifier() const override { return _speedModifier; }
    void SetSpeedModifier(float speedModifier);
    bool blockSprint() const override { return _blockSprint; }
    // Raised by SetSpeedModifier, so a new factor can reach those inside without their coming in
    // again.
    Event<>& OnModifierChanged() override { return _onModifierChanged; }

protected:
    void OnAddInternal(IMovementSpeedModifiable& character, Collider&) override;
    void OnRemoveInternal(IMovementSpeedModifiable& character, Collider*) override;

private:
    friend struct Description<MovementSpeedModifierZone>;

    // Asked on entry only, so a change of type inside neither adds nor drops the modifier.
    bool IsApplyingToMover(IMovementSpeedModifiable& character) const;

    float _speedModifier = 1;
    bool _blockSprint = false;
    std::vector<Ref<MovingActorType>> _movingActorFilter; // only these, when there are any
    Event<> _onModifierChanged;
};
