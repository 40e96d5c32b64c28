/*
 * Turns signals of the game into particles: an animation mark, a freeze, a falling strength, the
 * scale of a box or the passing of time. The components share no state and don't call each other;
 * they meet only in the particle systems they steer. Those that listen subscribe in `OnStart` and
 * merely react from then on, while the stepped playback does its work in each late update.
 */
#include "core/contracts/Contracts.h"
#include "core/messages/CharacterMessages.h"
#include "engine/animation/AnimationNames.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"

#include <algorithm>
#include <cmath>

// Whatever particles show of the game. Code never asks for these components, so they have no header.

/// Some particles at a mark of its object's animations.
struct ParticleFromAnimationEvent : Component {
    void OnStart() override
    {
        // The object is given as the address, so marks in the animations of other figures don't
        // arrive here.
        Messenger::AddListener<NAnimationEvent, &ParticleFromAnimationEvent::OnAnimationEvent>(this,
                                                                                               &object());
    }

    void OnAnimationEvent(NAnimationEvent& message)
    {
        // Without the first test, a nameless mark would match a field that was left empty and
        // emit.
        if (!message.eventName.empty() && message.eventName == _animationEventName)
            _particleSystem->Emit(_particlesToEmit);
    }

    Ref<ParticleSystem> _particleSystem;
    int _particlesToEmit = 1;
    AnimationMark _animationEventName = "AnimationEvent";
};

COMPONENT(ParticleFromAnimationEvent)
    .needs("particleSystem", &ParticleFromAnimationEvent::_particleSystem)
    .field("particlesToEmit", &ParticleFromAnimationEvent::_particlesToEmit)
    .field("animationEventName", &ParticleFromAnimationEvent::_animationEventName);

/// The hero freezes: he glints and steams, one part of him turns to ice, and his lamp goes out.
struct OrvanelFreezeParticles : Component, ITriggerEffect {
    void Trigger() override
    {
        // The bursts are one emission each, while the loops are switched on and keep going by
        // themselves. A second `Trigger` repeats the bursts but changes nothing else.
        Burst(_glintBurst, 30);
        Burst(_smokeBurst, 20);
        for (ParticleSystem* loop : {_smokeLoop.get(), _glintLoop.get()})
            if (loop)
                loop->emits = true;
        if (_painterlyLightSource)
            _painterlyLightSource->SetActive(false);
        if (_rendererSE) {
            _rendererSE->overrides.SetColor("_Tint", _tintColor);
            _rendererSE->overrides.SetColor("_Knee", _kneeColor);
            _rendererSE->overrides.SetFloat("_KneeLighten", 0);
        }
    }

    // A missing system counts as nothing to do, so a figure may have just some of the four
    // effects.
    static void Burst(ParticleSystem* particles, int count)
    {
        if (particles)
            particles->Emit(count);
    }

    Ref<SceneObject> _painterlyLightSource;
    Ref<Renderer> _rendererSE;
    Color _tintColor{0.4f, 0.9f, 0.8f};
    Color _kneeColor{0.4f, 0.9f, 0.8f};
    Ref<ParticleSystem> _glintBurst, _glintLoop, _smokeBurst, _smokeLoop;
};

COMPONENT(OrvanelFreezeParticles)
    .field("painterlyLightSource", &OrvanelFreezeParticles::_painterlyLightSource)
    .field("rendererSE", &OrvanelFreezeParticles::_rendererSE)
    .field("tintColor", &OrvanelFreezeParticles::_tintColor)
    .field("kneeColor", &OrvanelFreezeParticles::_kneeColor)
    .field("glintBurst", &OrvanelFreezeParticles::_glintBurst)
    .field("glintLoop", &OrvanelFreezeParticles::_glintLoop)
    .field("smokeBurst", &OrvanelFreezeParticles::_smokeBurst)
    .field("smokeLoop", &OrvanelFreezeParticles::_smokeLoop)
    .call("Trigger", &OrvanelFreezeParticles::Trigger);

/// Sweat: the less is left of somebody's strength, the more.
struct OrvanelSweatEmitter : Component {
    void OnStart() override
    {
        _progressProvider->OnProgressChanged().Add(this, [this](float progress, float) { Sweat(progress); });
        // The provider reports changes, not its present value, so full strength is assumed until
        // the first report, which makes the rate 0.
        Sweat(1);
    }

    void Sweat(float progress)
    {
        // Rounded down, so the first drops need a tenth of the strength to be gone: with a maximum
        // of 10, a progress of 0.95 gives 0, 0.75 gives 2 and 0 gives all 10. Progress has to stay
        // within 0 and 1, as more would make the rate negative.
        if (_sweatParticles)
            _sweatParticles->rateOverTime = std::floor((1 - progress) * float(_maxParticleRate));
    }

    Ref<IProgressProvider> _progressProvider;
    Ref<ParticleSystem> _sweatParticles;
    int _maxParticleRate = 10; // a second
};

COMPONENT(OrvanelSweatEmitter)
    .needs("progressProvider", &OrvanelSweatEmitter::_progressProvider)
    .needs("sweatParticles", &OrvanelSweatEmitter::_sweatParticles)
    .field("maxParticleRate", &OrvanelSweatEmitter::_maxParticleRate);

/// Fills its object's box with what drifts in the air, such as pollen.
struct ParticleVolume : Component {
    void OnStart() override
    {
        auto& particles = object().Add<ParticleSystem>();
        particles.Stop(); // until it is as it should be
        particles.shape = {.kind = ParticleShape::Kind::Box};
        // They have no speed of their own; wind and turbulence below are what moves them.
        particles.speed = {0, 0};
        particles.prewarm = true;
        // With the defaults, 30 a second that live 20 seconds keep about 600 in the air. Raising
        // either value raises that number in proportion.
        particles.rateOverTime = _rate;
        particles.texture = _spriteSheet;
        particles.sheet = _spriteSheetLayout;
        particles.lifetime = {_lifeTime, _lifeTime};
        // Only the height of the scale counts. At a scale of 4, 0.2 becomes 0.05, which the
        // object's scale brings back to 0.2. The lower bound keeps a flat or mirrored box from
        // dividing by zero or giving a negative size.
        float size =
            _particleSize / std::max(transform().localScale().y, 0.01f); // the box is larger, not its pollen
        particles.size = {size, size};
        particles.colors = {_tint};
        particles.wind = _wind;
        particles.turbulence = _turbulence;
        // Fades in over the first fifth of a life and out over the last, 4 seconds each by
        // default, so that none pops up or vanishes.
        particles.alphaOverLife = Curve({{0, 0}, {0.2f, 1}, {0.8f, 1}, {1, 0}});
        particles.Play();
    }

    float _rate = 30; // a second
    Ref<Texture> _spriteSheet;
    Vector2 _spriteSheetLayout{1, 1};
    float _lifeTime = 20;
    float _particleSize = 0.2f;
    Color _tint;
    Vector3 _wind{0};
    float _turbulence = 1;
};

COMPONENT(ParticleVolume)
    .field("rate", &ParticleVolume::_rate)
    .field("spriteSheet", &ParticleVolume::_spriteSheet)
    .field("spriteSheetLayout", &ParticleVolume::_spriteSheetLayout)
    .field("lifeTime", &ParticleVolume::_lifeTime)
    .field("particleSize", &ParticleVolume::_particleSize)
    .field("tint", &ParticleVolume::_tint)
    .field("wind", &ParticleVolume::_wind)
    .field("turbulence", &ParticleVolume::_turbulence);

/// Lets the particles of its object move in steps, as drawn by hand. An `AnimationStepper`'s keep the pace of its
/// figures.
struct ParticleFramerate : Component {
    // Simulated time for one step, whatever `fps` is. At 12 steps a second the particles thus run
    // up to 1.2 times as fast as the clock.
    static constexpr float step = 0.1f; // seconds, however fast they follow each other

    void OnEnable() override
    {
        particle = Get<ParticleSystem>();
        // A random lead of less than one interval, so that effects enabled together don't all step
        // in the same frame. `fps` must be above zero, as it divides here and below.
        timeElapsed += Random::Range(0.0f, 1 / float(fps));
    }

    void OnLateUpdate() override
    {
        if (!particle)
            return;
        // Repeated every frame, in case something has played it meanwhile: its time is to pass in
        // the steps below, not with the frames.
        particle->Pause();
        timeElapsed += Time::delta();
        if (timeElapsed - displayTime <= 1 / float(fps))
            return;
        // What exceeds the interval is dropped. At 50 frames a second, a step comes with every
        // fifth frame, after 0.1 seconds instead of 0.083, and a long frame still brings a single
        // step.
        displayTime = timeElapsed;
        for (ParticleSystem* each : particle->object().GetAllInChildren<ParticleSystem>())
            each->Simulate(step);
    }

    int fps = 12;
    Ref<ParticleSystem> particle;
    float timeElapsed = 0;
    float displayTime = 0;
};

COMPONENT(ParticleFramerate).field("fps", &ParticleFramerate::fps);
