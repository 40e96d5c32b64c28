#include "core/messages/CharacterMessages.h"
#include "engine/object/Describe.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "movement/mover/CharacterMover.h"
#include "presentation/effects/ChildMarkers.h"
#include "presentation/effects/TrailParticle.h"

#include <cmath>

/// Dust and footprints where the hero steps, as the ground has them: for each kind of ground an effect below this
/// object, with a `TrailParticle`. How many particles a step stirs up is the effect's `rateOverDistance`.
struct OrvanelTrailParticleController : Component {
    void OnStart() override
    {
        for (const auto& [type, marker] : ChildMarkers<TrailParticle>(object()))
            if (auto* particles = marker->Get<ParticleSystem>()) {
                particles->emits = false;
                _particleDictionary[type] = particles;
            }
    }

    /// Looks what he stands on, and shows a step there. In the air he leaves what he left last.
    void CheckGround()
    {
        Ray down{transform().position() + Math::up * 0.2f, -Math::up};
        if (std::optional<Hit> hit = Physics::RayCast(down, 1, _groundLayers)) {
            auto* ground = hit->collider->Get<TrailParticle>();
            _currentActiveParticle = ground ? ground->ParticleType : TrailParticleType::Default;
        }
        SetParticle(_currentActiveParticle);
    }

    void SetParticle(TrailParticleType type)
    {
        _currentActiveParticle = type;
        auto found = _particleDictionary.find(type);
        if (found == _particleDictionary.end() || !found->second)
            return;
        int count = int(std::nearbyint(found->second->rateOverDistance));
        found->second->Emit(_orvanelMover && _orvanelMover->isSprinting() ? count * 2 : count);
    }

    std::map<TrailParticleType, Ref<ParticleSystem>> _particleDictionary;
    LayerMask _groundLayers;
    Ref<CharacterMover> _orvanelMover;
    TrailParticleType _currentActiveParticle = TrailParticleType::Default;
};

COMPONENT(OrvanelTrailParticleController)
    .field("groundLayers", &OrvanelTrailParticleController::_groundLayers)
    .field("orvanelMover", &OrvanelTrailParticleController::_orvanelMover)
    .call("CheckGround", &OrvanelTrailParticleController::CheckGround);

/// Beside the hero's animations: tells of each step.
struct TrailParticleFromFootStepEvent : Component {
    void OnStart() override
    {
        Messenger::AddListener<NAnimationEvent, &TrailParticleFromFootStepEvent::OnAnimationEvent>(this,
                                                                                                   &object());
    }

    void OnAnimationEvent(NAnimationEvent& message)
    {
        if (message.eventName == "AudioFootstep" && _trailParticleController)
            _trailParticleController->CheckGround();
    }

    Ref<OrvanelTrailParticleController> _trailParticleController;
};

COMPONENT(TrailParticleFromFootStepEvent)
    .needs("trailParticleController", &TrailParticleFromFootStepEvent::_trailParticleController);
