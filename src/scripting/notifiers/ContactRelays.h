#pragma once

#include "engine/event/Event.h"
#include "engine/object/Component.h"

// Let others hear of contacts that the engine tells only to the object itself.

class CollisionRelay : public Component {
public:
    Event<const Collision&> onCollisionEnter;
    Event<const Collision&> onCollisionExit;

    void OnCollisionEnter(const Collision& collision) override { onCollisionEnter(collision); }
    void OnCollisionExit(const Collision& collision) override { onCollisionExit(collision); }
};

class TriggerEnterRelay : public Component {
public:
    Event<Collider&> onTriggerEnter;

    void OnTriggerEnter(Collider& other) override { onTriggerEnter(other); }
};
