#pragma once

#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/save/Guid.h"

#include <optional>

class MovingPlatform;
class SoundEventEmitter;

/// A plank between two weights. It tips when the side that is up at rest gets the heavier one, and back when the other
/// does; in balance it stays as it is. Right and left are as seen along its forward axis, around which it turns.
class TippingObjectController : public Saver, public IOrvanelBehaviour {
public:
    void Save(SaveData& data) override;
    void Load(const SaveData& data) override;

    Routine ManualAwake() override;
    void OnUpdate() override;

private:
    friend struct Description<TippingObjectController>;

    void OnWeightsChanged() { _hasNewWeights = true; }
    void Weigh();
    void RememberRest();
    void Turn();
    void BlockJump(bool block);

    Ref<INotifyingFloatProvider> _lowerWeightDettector; // on its right-hand side
    Ref<INotifyingFloatProvider> _upperWeightDettector; // on its left
    Ref<SceneObject> _tippingObject;
    Ref<SceneObject> _tippedPosition; // turned as that is when it has tipped
    float _tippingTime = 1;
    bool _blockJumpWhileObjectMoves = false; // from its platform
    Ref<MovingPlatform> _platform;
    Ref<SoundEventEmitter> _tippingSound;

    std::optional<Quaternion> _origRotation;
    bool _hasNewWeights = false;
    bool _reversedTipping = false; // it tips to the other side
    bool _isTipped = false;
    float _tippingT = 0; // how far it is, from rest to tipped
    bool _isBlockingJump = false;
};
