/*
 * Lets animation marks set off other things: a trigger on an animator, a splash where there is a
 * puddle, or a new random pattern on a surface. The first two listen for the NAnimationEvent of
 * one object from OnStart on, while StructureChange is called by name.
 */
#include "figures/AnimationEventTriggers.h"

#include "core/messages/CharacterMessages.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/run/Random.h"
#include "presentation/effects/TrailParticle.h"

COMPONENT(AnimationTriggerFromAnimationEvent)
    .field("messageReceiverObject", &AnimationTriggerFromAnimationEvent::_messageReceiverObject)
    .field("animationEventName", &AnimationTriggerFromAnimationEvent::_animationEventName)
    .field("animator", &AnimationTriggerFromAnimationEvent::_animator)
    .field("animatorTrigger", &AnimationTriggerFromAnimationEvent::_animatorTrigger);

COMPONENT(FennickWaterSplashTrigger)
    .base<AnimationTriggerFromAnimationEvent>()
    .field("groundLayers", &FennickWaterSplashTrigger::_groundLayers);

COMPONENT(StructureEventListener)
    .field("meshRenderer", &StructureEventListener::_meshRenderer)
    .call("StructureChange", &StructureEventListener::StructureChange);

void AnimationTriggerFromAnimationEvent::OnStart()
{
    // The pointer names the base method, but that is virtual, so a FennickWaterSplashTrigger that
    // starts here hears the message in its own override.
    Messenger::AddListener<NAnimationEvent, &AnimationTriggerFromAnimationEvent::OnAnimationEvent>(
        this, _messageReceiverObject.get());
}

void AnimationTriggerFromAnimationEvent::OnAnimationEvent(NAnimationEvent& message)
{
    // The listener gets all marks of that object, so the name has to be compared.
    if (message.eventName == _animationEventName && _animator)
        _animator->SetTrigger(_animatorTrigger);
}

void FennickWaterSplashTrigger::OnAnimationEvent(NAnimationEvent& message)
{
    // Starts 0.2 above the position, so that ground level with it isn't missed; with a length of 1
    // the ray ends 0.8 below.
    Ray down{transform().position() + Math::up * 0.2f, -Math::up};
    std::optional<Hit> hit = Physics::RayCast(down, 1, _groundLayers);
    // No hit, or ground without a TrailParticle, leaves this null and the mark is passed over.
    auto* ground = hit ? hit->collider->Get<TrailParticle>() : nullptr;
    if (ground && ground->ParticleType == TrailParticleType::WaterPuddle)
        AnimationTriggerFromAnimationEvent::OnAnimationEvent(message);
}

void StructureEventListener::StructureChange()
{
    // Set as an override of this one renderer. Two random numbers fill x and y; the rest stays 0.
    if (_meshRenderer && _meshRenderer->enabled())
        _meshRenderer->overrides.SetVector("_Seed", {Random::Value(), Random::Value(), 0, 0});
}
