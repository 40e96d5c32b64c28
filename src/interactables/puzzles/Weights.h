/*
 * Defines things that weigh something and the volume that weighs them. The events carry no amount:
 * a listener is told that something changed and asks weight() or floatValue() for the new value. A
 * weight that can change while it lies in a volume has to implement the changing interface, as the
 * detector subscribes to nothing else.
 */
#pragma once

#include "core/contracts/ComponentSetTrigger.h"
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"

class CharacterMoverNavmesh;

class IWeightObject {
public:
    virtual ~IWeightObject() = default;
    virtual float weight() const = 0;
};

class IChangingWeightObject : public IWeightObject {
public:
    virtual Event<>& onWeightChanged() = 0;
};

/// Weighs something wherever it lies.
class WeightObject : public Component, public IWeightObject {
public:
    float weight() const override { return _weight; }

private:
    friend struct Description<WeightObject>;
    float _weight = 10;
};

/// Weighs nothing while it jumps.
class CharacterWeightObject : public Component, public IChangingWeightObject, public IOrvanelBehaviour {
public:
    // Beside a stone of 10, a character of 10 takes the volume's total from 20 to 10 for the time
    // of a jump.
    float weight() const override { return _isJumping ? 0 : _weight; }
    Event<>& onWeightChanged() override { return _onWeightChanged; }

    Routine ManualAwake() override;

private:
    friend struct Description<CharacterWeightObject>;

    void OnJumpingChanged(bool isJumping);

    float _weight = 10;
    Ref<CharacterMoverNavmesh> _mover;
    bool _isJumping = false;
    Event<> _onWeightChanged;
};

/// Adds up what is in its volume.
class WeightDettector : public ComponentSetTrigger<IWeightObject>, public INotifyingFloatProvider {
public:
    float totalWeight() const;
    // Summed anew at each call, so there is no stored total to keep in step with the set.
    float floatValue() const override { return totalWeight(); }
    Event<>& onChanged() override { return _onChanged; }

protected:
    void OnAddInternal(IWeightObject& object, Collider& collider) override;
    void OnRemoveInternal(IWeightObject& object, Collider* collider) override;

private:
    void Tell() { _onChanged(); }

    Event<> _onChanged;
};
