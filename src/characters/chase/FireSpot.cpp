/*
 * Switches a small fire between lit and out and keeps colliders, smoke, sound, animator and flames
 * in step with _isLit. ManualStart first shows it as out, then lets it burn if _startLit says so,
 * which Load may have changed before. From then on Light and Extinguish change it and tell
 * listeners, while one tween slot holds the flames' growing or shrinking.
 */
#include "characters/chase/FireSpot.h"

#include "audio/SoundEventEmitter.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(FireSpot)
    .field("startLit", &FireSpot::_startLit)
    .field("fireAnimator", &FireSpot::_fireAnimator)
    .field("colliders", &FireSpot::_colliders)
    .field("smokeParticles", &FireSpot::_smokeParticles)
    .field("extinguishParticles", &FireSpot::_extinguishParticles)
    .field("fireLoopSound", &FireSpot::_fireLoopSound)
    .field("fireRenderers", &FireSpot::_fireRenderers)
    .call("Light", &FireSpot::Light)
    .call("Extinguish", &FireSpot::Extinguish);

Routine FireSpot::ManualStart()
{
    Show(0);
    if (_smokeParticles)
        _smokeParticles->emits = false;
    if (_colliders)
        _colliders->SetActive(false);
    _isInitialized = true; // before anybody is told that it burns
    if (_startLit)
        Burn(false);
    co_return;
}

void FireSpot::OnEnable()
{
    // Restores the look of a lit fire at once when it is enabled again. No event is sent, as
    // _isLit is already true; before ManualStart it is false and nothing happens.
    if (_isLit)
        Burn(false);
}

void FireSpot::Light(bool isAnimating)
{
    // A lit fire ignores an animated call, but Light(false) still goes through and sets it to full
    // flames.
    if (count() == 0 && !(isAnimating && _isLit))
        Burn(isAnimating);
}

/// One that burnt when the game was left burns on, whoever stands beside it by now.
void FireSpot::Burn(bool isAnimating)
{
    if (_colliders)
        _colliders->SetActive(true);
    Show(isAnimating ? 0 : 1);
    if (isAnimating)
        GrowTo(1, 1);
    if (_fireAnimator) {
        _fireAnimator->SetBool("isLit", true);
        if (!isAnimating)
            _fireAnimator->SetTrigger("reset");
    }
    if (_smokeParticles)
        _smokeParticles->emits = true;
    if (_fireLoopSound)
        _fireLoopSound->Play();
    // What is seen and heard above is set even for a fire that was lit already; listeners hear
    // only of the change from out to lit.
    if (std::exchange(_isLit, true))
        return;
    _onComplete();
    _onCompleteChanged();
}

void FireSpot::Extinguish()
{
    if (!std::exchange(_isLit, false))
        return;
    if (_colliders)
        _colliders->SetActive(false);
    // Shrinks from full flames, even if the fire was still growing.
    Show(1);
    GrowTo(0, 0.5f);
    if (_fireAnimator)
        _fireAnimator->SetBool("isLit", false);
    if (_smokeParticles)
        _smokeParticles->emits = false;
    // The burst grows with the radius: 0.5 gives 4 + 2 = 6 particles, and a radius of 0 still
    // gives 2.
    if (_extinguishParticles)
        _extinguishParticles->Emit(int(8 * _extinguishParticles->shape.radius) + 2);
    if (_fireLoopSound)
        _fireLoopSound->Stop();
    _onCompleteChanged();
}

void FireSpot::Show(float share)
{
    // A tween still running would overwrite the value set here on its next step.
    _growing.Kill();
    _dissolveValue = share;
    ShowDissolve();
}

void FireSpot::GrowTo(float share, float duration)
{
    _growing = Tween::Value(this, &FireSpot::_dissolveValue, share, duration).OnUpdate(this, [this] {
        ShowDissolve();
    });
}

void FireSpot::ShowDissolve()
{
    for (const Ref<Renderer>& each : _fireRenderers)
        if (each)
            each->overrides.SetFloat("_Threshold_Position", _dissolveValue);
}

/// Lights fires, one after the other.
struct LightFirespiotsEffect : Component, ITriggerEffect {
    void Trigger() override { Start(LightAll()); }

    Routine LightAll()
    {
        // The routine sleeps between fires, so it keeps a copy of the list. Missing fires cost no
        // time: five present ones are lit within 0.4 seconds.
        for (const Ref<FireSpot>& each : std::vector(_fireSpots)) {
            if (!each)
                continue;
            each->Light(true);
            co_await Seconds{0.1f};
        }
    }

    std::vector<Ref<FireSpot>> _fireSpots;
};

COMPONENT(LightFirespiotsEffect).field("fireSpots", &LightFirespiotsEffect::_fireSpots);
