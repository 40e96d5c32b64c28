#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

class IInteractionRequirement;
class SoundEventEmitter;

/// A thunderstorm: it flashes from time to time while its conditions hold, and each time it thunders a little later.
class LightningController : public Component {
public:
    /// Now.
    void TriggerBlink();

    void OnUpdate() override;
    void OnDisable() override;

private:
    friend struct Description<LightningController>;

    float GetNextIntervalDelay() const;
    void Light(float strength);
    Routine Thunder();

    std::vector<Ref<IInteractionRequirement>> _requirements;
    Vector2 _minMaxInterval{8, 20};  // seconds between two flashes
    float _blinkTime = 0.6f;         // seconds of one
    std::vector<Curve> _blinkCurves; // how bright it is from 0 to 1, one by chance; it only fades without any
    float _thunderDelay = 0.5f;      // real seconds
    std::string _shaderProperty = "_Lightning"; // what shaders know it by
    Ref<SoundEventEmitter> _lightningSound;

    float _intervalTimer = 0;
};
