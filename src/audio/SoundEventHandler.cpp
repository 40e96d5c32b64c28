/*
 * Translates the engine's callbacks into `SoundEmitterGameEvent` values and hands them to
 * `HandleGameEvent`, where each derived component decides what to do. It keeps no state besides
 * the tag that filters trigger volumes.
 */
#include "audio/SoundEventHandler.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

COMPONENT(SoundEventHandler).field("collisionTag", &SoundEventHandler::collisionTag);

void SoundEventHandler::OnAnimationEvent()
{
    HandleGameEvent(SoundEmitterGameEvent::AnimationEvent);
}

void SoundEventHandler::OnEnable()
{
    HandleGameEvent(SoundEmitterGameEvent::ObjectEnable);
}

void SoundEventHandler::OnDisable()
{
    HandleGameEvent(SoundEmitterGameEvent::ObjectDisable);
}

bool SoundEventHandler::Counts(const Collider& other) const
{
    // An empty tag lets everything count. The collider may be a part without the tag, so its
    // body's object is asked too, if it has a body.
    return collisionTag.empty() || other.object().tag() == collisionTag ||
           (other.body() && other.body()->object().tag() == collisionTag);
}

void SoundEventHandler::OnTriggerEnter(Collider& other)
{
    if (Counts(other))
        HandleGameEvent(SoundEmitterGameEvent::TriggerEnter);
}

void SoundEventHandler::OnTriggerExit(Collider& other)
{
    if (Counts(other))
        HandleGameEvent(SoundEmitterGameEvent::TriggerExit);
}

void SoundEventHandler::OnCollisionEnter(const Collision&)
{
    HandleGameEvent(SoundEmitterGameEvent::CollisionEnter);
}

void SoundEventHandler::OnCollisionExit(const Collision&)
{
    HandleGameEvent(SoundEmitterGameEvent::CollisionExit);
}

void SoundEventHandler::OnPointerSeen(PointerAct act)
{
    // Relies on `PointerAct` counting from 0 in the order enter, exit, down, up: act 2 becomes 13
    // + 2 = 15, MouseDown.
    HandleGameEvent(SoundEmitterGameEvent(int(SoundEmitterGameEvent::MouseEnter) + int(act)));
}
