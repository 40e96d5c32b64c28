#pragma once

#include "engine/assets/AuthoredNames.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/object/Component.h"
#include "engine/object/EnumNames.h"

#include <string>

/// What can happen to an object, for designers to choose from.
enum class SoundEmitterGameEvent {
    None = 0,
    ObjectStart = 1,
    ObjectDestroy = 2,
    TriggerEnter = 3,
    TriggerExit = 4,
    TriggerEnter2D = 5, // what ends in 2D never happens
    TriggerExit2D = 6,
    CollisionEnter = 7,
    CollisionExit = 8,
    CollisionEnter2D = 9,
    CollisionExit2D = 10,
    ObjectEnable = 11,
    ObjectDisable = 12,
    MouseEnter = 13, // a mouse or a finger
    MouseExit = 14,
    MouseDown = 15,
    MouseUp = 16,
    AnimationEvent = 17,
};

ENUM_NAMES(SoundEmitterGameEvent, {SoundEmitterGameEvent::None, "None"},
           {SoundEmitterGameEvent::ObjectStart, "ObjectStart"},
           {SoundEmitterGameEvent::ObjectDestroy, "ObjectDestroy"},
           {SoundEmitterGameEvent::TriggerEnter, "TriggerEnter"},
           {SoundEmitterGameEvent::TriggerExit, "TriggerExit"},
           {SoundEmitterGameEvent::TriggerEnter2D, "TriggerEnter2D"},
           {SoundEmitterGameEvent::TriggerExit2D, "TriggerExit2D"},
           {SoundEmitterGameEvent::CollisionEnter, "CollisionEnter"},
           {SoundEmitterGameEvent::CollisionExit, "CollisionExit"},
           {SoundEmitterGameEvent::CollisionEnter2D, "CollisionEnter2D"},
           {SoundEmitterGameEvent::CollisionExit2D, "CollisionExit2D"},
           {SoundEmitterGameEvent::ObjectEnable, "ObjectEnable"},
           {SoundEmitterGameEvent::ObjectDisable, "ObjectDisable"},
           {SoundEmitterGameEvent::MouseEnter, "MouseEnter"}, {SoundEmitterGameEvent::MouseExit, "MouseExit"},
           {SoundEmitterGameEvent::MouseDown, "MouseDown"}, {SoundEmitterGameEvent::MouseUp, "MouseUp"},
           {SoundEmitterGameEvent::AnimationEvent, "AnimationEvent"})

/// Base of components that turn what happens to their object into sound.
class SoundEventHandler : public Component, public IPointerWitness {
public:
    TagName collisionTag; // only what has this tag, or whose body has it, counts in the trigger volume

    virtual void HandleGameEvent(SoundEmitterGameEvent gameEvent) = 0;
    void OnAnimationEvent();

    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionExit(const Collision& collision) override;
    void OnPointerSeen(PointerAct act) override;

private:
    bool Counts(const Collider& other) const;
};
