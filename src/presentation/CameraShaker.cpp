/*
 * Moves its object about a resting place by noise that fades, then puts it back there. A command
 * takes the shaker's own values where it gives none, and replaces a shake that is still running.
 * Each late update adds the offset to the stored place, not to the current one, so offsets don't
 * pile up.
 */
#include "presentation/CameraShaker.h"

#include "engine/math/Noise.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"

RECORD(Constraints).field("x", &Constraints::x).field("y", &Constraints::y).field("z", &Constraints::z);

COMPONENT(CameraShaker)
    .field("magnitude", &CameraShaker::_magnitude)
    .field("frequency", &CameraShaker::_frequency)
    .field("duration", &CameraShaker::_duration)
    .field("decayCurve", &CameraShaker::_decayCurve)
    .field("isUsingLocalPosition", &CameraShaker::_isUsingLocalPosition)
    .field("constraints", &CameraShaker::_constraints);

void CameraShaker::OnStart()
{
    _originalPosition = Place();
    Messenger::AddPersistentListener<CTriggerCameraShake, &CameraShaker::OnTriggerCameraShake>(this);
}

void CameraShaker::OnTriggerCameraShake(CTriggerCameraShake& command)
{
    // During a shake the object is off its place; reading it then would make the displaced spot
    // the new resting place.
    if (!_shake)
        _originalPosition = Place();
    CameraShake(command.shakeMagnitude, command.shakeFrequency, command.shakeDuration,
                command.shakeConstraints);
}

void CameraShaker::CameraShake(float magnitudeOverride, float frequencyOverride, float durationOverride,
                               std::optional<Constraints> constraintsOverride)
{
    auto choose = [](float given, float own) { return given == -1 ? own : given; };
    _shake = {choose(magnitudeOverride, _magnitude), choose(frequencyOverride, _frequency),
              choose(durationOverride, _duration), constraintsOverride.value_or(_constraints)};
}

void CameraShaker::OnLateUpdate()
{
    if (!_shake)
        return;
    _shake->time += Time::delta();
    // With the defaults, 0.33 seconds of 0.66 give a share of 0.5 and a magnitude of 2 * (1 - 0.5)
    // = 1. A duration of zero or less counts as fully run.
    float share = _shake->duration > 0 ? _shake->time / _shake->duration : 1;
    float magnitude = _shake->magnitude * (1 - Math::Clamp01(_decayCurve.At(share)));
    if (magnitude <= 0.005f) {
        _shake.reset();
        return SetPlace(_originalPosition);
    }
    SetPlace(_originalPosition + PerlinShake(magnitude));
}

Vector3 CameraShaker::PerlinShake(float magnitude) const
{
    float time = float(Time::now()) * _shake->frequency;
    // Noise from 0 to 1, less a half, reaches half the magnitude either way: a magnitude of 1
    // moves it by 0.5 at most. The y and z axes share one value.
    float across = (Math::Clamp01(Math::Noise(time, 0)) - 0.5f) * magnitude;
    float along = (Math::Clamp01(Math::Noise(0, time)) - 0.5f) * magnitude;
    const Constraints& still = _shake->constraints;
    return {still.x ? 0 : across, still.y ? 0 : along, still.z ? 0 : along};
}

Vector3 CameraShaker::Place() const
{
    return _isUsingLocalPosition ? transform().localPosition() : transform().position();
}

void CameraShaker::SetPlace(Vector3 position)
{
    _isUsingLocalPosition ? transform().SetLocalPosition(position) : transform().SetPosition(position);
}
