/*
 * Sends one beat of the drum to the reactors in view. EmitPulse shows the area, bursts the
 * particles, tells each reactor once and ends with Flash, which fades the area and pops up the
 * effect. Nothing is held between pulses, so the visibility callbacks only keep the set up to
 * date.
 */
#include "tunes/TuneImpactEmitter.h"

#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(TuneImpactEmitter)
    .with(TuneImpactEmitter::describe)
    .field("policeDistractTime", &TuneImpactEmitter::_policeDistractTime)
    .field("impactEffect", &TuneImpactEmitter::_impactEffect)
    .field("impactTweenTime", &TuneImpactEmitter::_impactTweenTime)
    .field("impactAnimationTrigger", &TuneImpactEmitter::_impactAnimationTrigger);

void TuneImpactEmitter::OnStart()
{
    if (_musicParticles)
        _musicParticles->emits = false;
    if (_area)
        _area->SetVisible(false, true);
}

void TuneImpactEmitter::EmitPulse(int level)
{
    if (_area)
        _area->SetVisible(true, false);
    if (_musicParticles)
        _musicParticles->Emit(5);
    AskWhoWaits();
    for (const Ref<ITuneImpactReactor>& reactor : Reactors(_visibleSet))
        if (reactor)
            reactor->TriggerTuneImpact(_tune, level, *this);
    Flash();
}

void TuneImpactEmitter::Flash()
{
    // The fade value runs from 0 to 1, fast at first, and the area is hidden at the end. Both
    // callbacks check the area again, since it can go away while the tween runs.
    if (_area)
        _impactTween = Tween::Between(this, 0.0f, 1.0f, _impactTweenTime,
                                      [area = _area](float progress) {
                                          if (area)
                                              area->UpdateFade(progress);
                                      })
                           .SetEase(Ease::OutCirc)
                           .OnComplete(this, [this] {
                               if (_area)
                                   _area->SetVisible(false, false);
                           });
    if (!_impactEffect)
        return;
    Transform& effect = _impactEffect->transform();
    // A pop from an earlier pulse may still be running. It is ended first, so that two tweens
    // don't pull at the same scale and each pop grows from 0.5 to 1.2.
    Tween::KillAll(effect);
    _impactEffect->SetActive(true);
    effect.SetLocalScale(Vector3(0.5f));
    Tween::Scale(effect, Vector3(1.2f), _impactTweenTime).SetEase(Ease::OutExpo);
}

void TuneImpactEmitter::OnVisible(ITuneImpactReactor& reactor)
{
    if (!IsHeardBy(reactor))
        _visibleSet.push_back(&reactor);
}

void TuneImpactEmitter::OnNotVisible(ITuneImpactReactor& reactor)
{
    // A pulse has no stop to tell, so leaving the view just forgets the reactor.
    std::erase(_visibleSet, &reactor);
}
