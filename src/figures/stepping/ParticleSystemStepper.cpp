/*
 * Keeps particle systems paused and advances them itself by collected time. Each update pauses
 * them again, counts how long rendering has been forced off, and simulates when _stepping is due.
 * For the first five seconds out of sight the particles go on unseen; after that nothing is
 * simulated until rendering is allowed again.
 */
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/run/Time.h"
#include "figures/stepping/Stepping.h"
#include "levels/culling/CullableAnimation.h"
#include "levels/culling/CullingSystem.h"

/// Plays particles in steps, like the figures of an AnimationStepper.
struct ParticleSystemStepper : CullableAnimation {
    static constexpr float FULL_DISABLE_TIME = 5; // real seconds out of sight until nothing happens any more

    void OnStart() override
    {
        HoldStill();
        _stepping.Start(_framerate);
    }

    /// They would go on by themselves whenever somebody plays them.
    void HoldStill()
    {
        for (ParticleSystem* each : _particleSystems)
            if (each)
                each->Pause();
    }

    // Has to follow a change of _framerate, as _stepping was given the old number in OnStart.
    void ChangedFramerate() { _stepping.SetFramerate(_framerate); }

    void OnUpdate() override
    {
        HoldStill();
        if (CullingSystem::isPaused())
            return;
        _disabledCounter = ForceRenderingOff() ? _disabledCounter + Time::realDelta() : 0;
        if (_disabledCounter >= FULL_DISABLE_TIME)
            return;
        // Hidden time past the limit is not collected, so it is not played on return.
        _stepping.Add(Time::delta());
        if (!_stepping.isDue())
            return;
        // Taken once before the loop, so that all active systems advance by the same time; an
        // inactive one misses it.
        float seconds = _stepping.Take(_maxFrameSkip);
        for (ParticleSystem* each : _particleSystems) {
            if (!each || !each->object().activeInHierarchy())
                continue;
            each->Simulate(seconds);
            each->renderingOff = ForceRenderingOff();
        }
    }

    std::vector<Ref<ParticleSystem>> _particleSystems;
    int _framerate = 16;
    int _maxFrameSkip = 4;

    float _disabledCounter = 0;
    Stepping _stepping;
};

COMPONENT(ParticleSystemStepper)
    .needs("particleSystems", &ParticleSystemStepper::_particleSystems)
    .field("framerate", &ParticleSystemStepper::_framerate)
    .field("maxFrameSkip", &ParticleSystemStepper::_maxFrameSkip)
    .call("ChangedFramerate", &ParticleSystemStepper::ChangedFramerate);
