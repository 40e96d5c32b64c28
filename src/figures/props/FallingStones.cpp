/*
 * Turns the progress of a TuneToggleMover into effects: Show sets how things look at a given
 * progress, and OnMoved adds particles and a shake on arrival. ManualStart subscribes to the mover
 * and uses Show alone for a fall that is already over, so that loading a game does not repeat the
 * burst. StalactiteVFXAnimation overrides Show to drive a material as well, and leaves the drips
 * to the base.
 */
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/camera/CameraImpulse.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "tunes/movers/TuneToggleMover.h"

// What music brings down bursts where it lands, and the ground shakes. Nobody asks for these components, so they have
// no header.

struct LandingBurst : Component, IOrvanelBehaviour {
    Routine ManualStart() override
    {
        _tuneToggleMover->OnMoveTweenUpdated.Add(this, &LandingBurst::OnMoved);
        if (_tuneToggleMover->progress() == 1) // it fell before the game was saved
            Show(1);
        co_return;
    }

    void OnMoved(float progress)
    {
        Show(progress);
        // The particles and the shake wait for exactly 1; at 0.99 only Show has run. A later
        // update that reports 1 again sets them off again.
        if (progress != 1)
            return;
        if (_impactParticles)
            _impactParticles->Emit(7);
        if (_shake)
            _shake->Generate(0.2f);
    }

    virtual void Show(float progress)
    {
        // The drips are stopped at 1 and not started again here, even if the progress goes back.
        if (_dripParticles && progress == 1)
            _dripParticles->emits = false;
    }

    Ref<TuneToggleMover> _tuneToggleMover;
    Ref<ParticleSystem> _impactParticles;
    Ref<ParticleSystem> _dripParticles; // come until it falls
    Ref<CameraImpulse> _shake;
};

struct BoulderFallingPlatformVFXAnimation : LandingBurst {};

COMPONENT(BoulderFallingPlatformVFXAnimation)
    .needs("tuneToggleMover", &BoulderFallingPlatformVFXAnimation::_tuneToggleMover)
    .field("impactParticles", &BoulderFallingPlatformVFXAnimation::_impactParticles)
    .field("dripParticles", &BoulderFallingPlatformVFXAnimation::_dripParticles)
    .field("shake", &BoulderFallingPlatformVFXAnimation::_shake);

/// Its material follows the fall, too.
struct StalactiteVFXAnimation : LandingBurst {
    void Show(float progress) override
    {
        // With _invert a progress of 0.25 is written as 0.75, so the property runs from 1 down to
        // 0.
        if (_meshRenderer)
            _meshRenderer->overrides.SetFloat(_materialPropertyName, _invert ? 1 - progress : progress);
        LandingBurst::Show(progress);
    }

    Ref<MeshRenderer> _meshRenderer;
    std::string _materialPropertyName = "_materialProperty";
    bool _invert = false;
};

COMPONENT(StalactiteVFXAnimation)
    .needs("tuneToggleMover", &StalactiteVFXAnimation::_tuneToggleMover)
    .needs("meshRenderer", &StalactiteVFXAnimation::_meshRenderer)
    .field("materialPropertyName", &StalactiteVFXAnimation::_materialPropertyName)
    .field("invert", &StalactiteVFXAnimation::_invert)
    .field("stalactiteImpactParticles", &StalactiteVFXAnimation::_impactParticles)
    .field("stalactiteDripParticles", &StalactiteVFXAnimation::_dripParticles)
    .field("shake", &StalactiteVFXAnimation::_shake);
