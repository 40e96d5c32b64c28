#pragma once

#include "core/bus/Messenger.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/object/Component.h"

#include <optional>

/// Axes on which nothing shakes.
struct Constraints {
    bool x = false, y = false, z = false;
};

/// Shakes every `CameraShaker`. What is left at -1, or out, is the shaker's own.
struct CTriggerCameraShake : IMessage {
    float shakeMagnitude = -1;
    float shakeFrequency = -1;
    float shakeDuration = -1;
    std::optional<Constraints> shakeConstraints;
};

/// Shakes its object, a camera or what carries one, until the shake has faded. It never ends up elsewhere.
class CameraShaker : public Component {
public:
    void CameraShake(float magnitudeOverride = -1, float frequencyOverride = -1, float durationOverride = -1,
                     std::optional<Constraints> constraintsOverride = {});

    void OnStart() override;
    void OnLateUpdate() override;

private:
    friend struct Description<CameraShaker>;

    struct Shake {
        float magnitude, frequency, duration;
        Constraints constraints;
        float time = 0;
    };

    void OnTriggerCameraShake(CTriggerCameraShake& command);
    Vector3 PerlinShake(float magnitude) const;
    Vector3 Place() const;
    void SetPlace(Vector3 position);

    float _magnitude = 2;  // units from end to end at the start
    float _frequency = 15; // a second
    float _duration = 0.66f;
    Curve _decayCurve = Curve::Line(0, 0, 1, 1); // the share of the magnitude that has gone
    bool _isUsingLocalPosition = false;
    Constraints _constraints;

    std::optional<Shake> _shake;
    Vector3 _originalPosition{0};
};
