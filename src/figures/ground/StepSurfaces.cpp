/*
 * Finds out what lies under a character and reports it only when it changes. StepSurfaceDettector
 * casts a ray at colliders, has SurfaceData translate the material it hits and hands the number to
 * sound emitters. SurfaceParameter asks the navigation mesh instead and sets a bool on animators;
 * its derived types only say whose agent is looked at and when the answer counts.
 */
#include "audio/SoundEventEmitter.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "figures/ground/SurfaceData.h"
#include "movement/mover/CharacterMoverNavmesh.h"

// What characters walk on, told to their sounds and animations. Nobody asks for these components, so they have no
// header.

/// Lets steps sound like the ground.
struct StepSurfaceDettector : Component {
    static constexpr int COMPUTE_FREQUENCY = 10; // frames

    // The upper end is left out, so phases run from 0 to 9. With phase 3 the ray is cast in frames
    // 3, 13 and 23, which spreads the rays of many characters over the frames.
    void OnStart() override { _computePhase = Random::Range(0, COMPUTE_FREQUENCY); }

    void OnUpdate() override
    {
        if (Time::frame() % COMPUTE_FREQUENCY != _computePhase || !_surfaceData)
            return;
        // Begins 0.2 above the feet, so that ground level with them, or slightly higher, is still
        // hit from above.
        Ray down{transform().position() + Math::up * 0.2f, -Math::up};
        std::optional<Hit> hit = Physics::RayCast(down, 1, _groundLayers);
        // Over a gap or in a jump the last surface stays in force.
        if (!hit)
            return;
        auto surface = int(_surfaceData->GetSurface(hit->collider->material()));
        // _currentSurface begins at 0, which is Grass, so grass found first is not sent to the
        // emitters.
        if (std::exchange(_currentSurface, surface) == surface)
            return;
        for (SoundEventEmitter* each : _soundEmitters)
            if (each)
                each->SetParameter("StepSurface", float(surface));
    }

    std::vector<Ref<SoundEventEmitter>> _soundEmitters;
    Ref<SurfaceData> _surfaceData;
    LayerMask _groundLayers;
    int _currentSurface = 0;
    int _computePhase = 0;
};

COMPONENT(StepSurfaceDettector)
    .needs("soundEmitters", &StepSurfaceDettector::_soundEmitters)
    .needs("surfaceData", &StepSurfaceDettector::_surfaceData)
    .field("groundLayers", &StepSurfaceDettector::_groundLayers);

/// A state of animators that holds while a character is on some kinds of walkable ground.
struct SurfaceParameter : Component {
    void OnUpdate() override
    {
        bool value = IsOnSurface();
        // Starts from false, so the animators hear nothing until the character first steps on such
        // ground.
        if (std::exchange(_lastValue, value) == value)
            return;
        for (Animator* each : _animators)
            if (each)
                each->SetBool(_parameterName, _lastValue);
    }

    virtual bool IsOnSurface() const = 0;

    bool IsOnSurface(const NavigationAgent* agent) const
    {
        constexpr float reach = 0.1f;
        // The search keeps to the areas this agent may walk on. No agent, or no ground within
        // reach, leaves an empty point, which counts as not being on the surface.
        NavigationPoint ground =
            agent ? Navigation::Nearest(agent->transform().position(), reach, agent->areaMask)
                  : NavigationPoint();
        return ground && _navMeshLayers.Has(ground.area);
    }

    std::vector<Ref<Animator>> _animators;
    AreaMask _navMeshLayers;
    AnimationParameter _parameterName;
    bool _lastValue = false;

    static constexpr auto describe = [](auto& type) {
        type.needs("animators", &SurfaceParameter::_animators)
            .field("navMeshLayers", &SurfaceParameter::_navMeshLayers)
            .needs("parameterName", &SurfaceParameter::_parameterName);
    };
};

struct StepSurfaceAnimatorParameter : SurfaceParameter {
    // The override hides the base's overload that takes an agent, so the call has to name the
    // base.
    bool IsOnSurface() const override { return SurfaceParameter::IsOnSurface(_navMeshAgent); }

    Ref<NavigationAgent> _navMeshAgent;
};

COMPONENT(StepSurfaceAnimatorParameter)
    .with(SurfaceParameter::describe)
    .needs("navMeshAgent", &StepSurfaceAnimatorParameter::_navMeshAgent);

/// Never while something carries her.
struct DuckMotherSurfaceAnimatorParameter : SurfaceParameter {
    bool IsOnSurface() const override
    {
        return _mover && !_mover->hasPositionOverrider() && SurfaceParameter::IsOnSurface(_mover->agent());
    }

    Ref<CharacterMoverNavmesh> _mover;
};

COMPONENT(DuckMotherSurfaceAnimatorParameter)
    .with(SurfaceParameter::describe)
    .needs("mover", &DuckMotherSurfaceAnimatorParameter::_mover);
