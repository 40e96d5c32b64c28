/*
 * Translates the music events of a tune target into particles. ManualStart subscribes to the
 * target and picks a particle system for each event, and Show plays it: a burst for the scare
 * tune, lasting emission for the others. The end of the music or a completed effect switches the
 * lasting ones off again.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "tunes/TuneTarget.h"

/// Shows how a creature likes what is played to it: as long as the tune is held, or once for each beat of the drum.
struct TuneEnjoyerVFX : Component, IOrvanelBehaviour {
    static constexpr int beat = 5; // particles

    Routine ManualStart() override
    {
        _tuneTarget->OnEnjoyingMusicStart.Add(this, [this](Tune tune) {
            Show(tune, tune == Tune::Scare   ? _enjoyScareMusicParticles
                       : tune == Tune::Sleep ? _enjoySleepMusicParticles
                                             : _enjoyMusicParticles);
        });
        _tuneTarget->OnNotEnjoyingMusicStart.Add(this,
                                                 [this](Tune tune) { Show(tune, _notEnjoyMusicParticles); });
        _tuneTarget->OnEnjoyingMusicMissingInspirationStart.Add(
            this, [this](Tune tune) { Show(tune, _missingInspirationParticles); });
        _tuneTarget->OnMusicEnd.Add(this, &TuneEnjoyerVFX::DisableAllParticleEmission);
        _tuneTarget->OnCurrentEffectComplete.Add(this, &TuneEnjoyerVFX::DisableAllParticleEmission);
        // Nothing may emit before the first event, whatever the particle systems were set to.
        DisableAllParticleEmission();
        co_return;
    }

    void Show(Tune tune, ParticleSystem* particles)
    {
        // Scare takes this way for each of the three events, so a disliked or too weak scare is a
        // burst as well. The held systems aren't touched by it.
        if (tune == Tune::Scare) {
            if (particles)
                particles->Emit(beat);
            return;
        }
        // One held system at most emits afterwards, as the others are switched off in the same
        // pass. If the wanted one isn't set, all of them go silent.
        for (ParticleSystem* each : Held())
            if (each) { // anew
                // Off and on again restarts the system's object, so that a repeated event is seen
                // as a new one.
                each->object().SetActive(false);
                each->object().SetActive(true);
                each->emits = each == particles;
            }
    }

    void DisableAllParticleEmission()
    {
        for (ParticleSystem* each : Held())
            if (each)
                each->emits = false;
    }

    // The scare particles are left out, since they only come in bursts and have no emission to
    // switch off. Entries may be null, so callers check each.
    std::array<ParticleSystem*, 4> Held() const
    {
        return {_enjoyMusicParticles, _enjoySleepMusicParticles, _notEnjoyMusicParticles,
                _missingInspirationParticles};
    }

    Ref<TuneTarget> _tuneTarget;
    Ref<ParticleSystem> _enjoyMusicParticles;
    Ref<ParticleSystem> _enjoySleepMusicParticles;
    Ref<ParticleSystem> _enjoyScareMusicParticles;
    Ref<ParticleSystem> _notEnjoyMusicParticles;
    Ref<ParticleSystem> _missingInspirationParticles;
};

COMPONENT(TuneEnjoyerVFX)
    .needs("tuneTarget", &TuneEnjoyerVFX::_tuneTarget)
    .field("enjoyMusicParticles", &TuneEnjoyerVFX::_enjoyMusicParticles)
    .field("enjoySleepMusicParticles", &TuneEnjoyerVFX::_enjoySleepMusicParticles)
    .field("enjoyScareMusicParticles", &TuneEnjoyerVFX::_enjoyScareMusicParticles)
    .field("notEnjoyMusicParticles", &TuneEnjoyerVFX::_notEnjoyMusicParticles)
    .field("missingInspirationParticles", &TuneEnjoyerVFX::_missingInspirationParticles)
    .call("DisableAllParticleEmission", &TuneEnjoyerVFX::DisableAllParticleEmission);
