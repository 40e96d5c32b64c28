/*
 * Counts down a random interval while the requirements hold and the game runs, then sets off a
 * flash. `TriggerBlink` announces it, plays the sound, drives a shader value along a curve and
 * starts the routine that announces the thunder. It can also be called by name, which skips the
 * requirements and leaves the timer as it is.
 */
#include "presentation/weather/LightningController.h"

#include "audio/AudioUtils.h"
#include "audio/SoundEventEmitter.h"
#include "core/contracts/Requirements.h"
#include "core/messages/WeatherMessages.h"
#include "engine/object/Describe.h"
#include "engine/render/ShaderValues.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "engine/tween/Tween.h"
#include "levels/GameManager.h"

COMPONENT(LightningController)
    .field("requirements", &LightningController::_requirements)
    .field("minMaxInterval", &LightningController::_minMaxInterval)
    .field("blinkTime", &LightningController::_blinkTime)
    .field("blinkCurves", &LightningController::_blinkCurves)
    .field("thunderDelay", &LightningController::_thunderDelay)
    .field("shaderProperty", &LightningController::_shaderProperty)
    .field("lightningSound", &LightningController::_lightningSound)
    .call("TriggerBlink", &LightningController::TriggerBlink);

void LightningController::OnUpdate()
{
    // The timer stands still meanwhile and goes on from where it was.
    if (!IsAllSatisfied(_requirements) || GameManager::ShuldBePaused(false))
        return;
    _intervalTimer -= Time::delta();
    // The timer starts at 0, so the first flash comes as soon as time passes here.
    if (_intervalTimer >= 0)
        return;
    _intervalTimer = GetNextIntervalDelay();
    TriggerBlink();
}

float LightningController::GetNextIntervalDelay() const
{
    return Random::Range(_minMaxInterval.x, _minMaxInterval.y);
}

void LightningController::TriggerBlink()
{
    Messenger::Dispatch(NLightningBlink());
    AudioUtils::PlaySound(_lightningSound);

    // A flash still running would write the same shader value as the new one.
    Tween::KillAll(this);
    Curve curve = _blinkCurves.empty() ? Curve::Line(0, 1, 1, 0) : Random::Pick(_blinkCurves);
    // The curve is captured by value because the tween outlives this call.
    Tween::Between(this, 0.0f, 1.0f, _blinkTime, [this, curve](float t) {
        Light(curve.At(t));
    }).OnComplete(this, [this] { Light(0); });
    Start(Thunder());
}

void LightningController::Light(float strength)
{
    ShaderValues::global().SetFloat(_shaderProperty, strength);
}

Routine LightningController::Thunder()
{
    co_await RealSeconds{_thunderDelay};
    Messenger::Dispatch(NLightning());
}

/// The storm is over, maybe in the middle of a flash.
void LightningController::OnDisable()
{
    Tween::KillAll(this);
    Light(0);
}
