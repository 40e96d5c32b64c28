/*
 * Turns scares into conditions that are asked for through isTriggered. For ghosts the event reads
 * the flag that SetScared leaves on a GhostScareTarget; for boars it keeps a flag of its own, set
 * and cleared as colliders enter and leave. The table at the end gives phrases for the ghost
 * event.
 */
#include "ai/Scares.h"

#include "ai/DettectionZones.h"
#include "ai/minds/MindContracts.h"
#include "ai/minds/MindPage.h"
#include "ai/minds/OwnPart.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

COMPONENT(GhostScareTarget);
COMPONENT(BoarScarer).field("includeSubColliders", &BoarScarer::_includeSubColliders);

/// A ghost scares it, or does so no more.
class GhostScareEvent : public Component, public IAIEvent {
public:
    void OnCreate() override { OwnPart(*this, _scareTarget); }
    // Without a target this is false, inverted or not. With one and _invert set, it is true while
    // scared() is false.
    bool isTriggered() const override { return _scareTarget && _scareTarget->scared() != _invert; }

private:
    friend struct Description<GhostScareEvent>;

    Ref<GhostScareTarget> _scareTarget; // the creature's own unless set
    bool _invert = false;
};
COMPONENT(GhostScareEvent)
    .field("scareTarget", &GhostScareEvent::_scareTarget)
    .field("invert", &GhostScareEvent::_invert);

/// Something that scares boars has come into its volume, and nothing of the kind has left it since.
class BoarScaredEvent : public Component, public IAIEvent {
public:
    bool isTriggered() const override { return _isTriggered; }
    // Entering can just set the flag and leaving just clear it; colliders that don't scare change
    // nothing.
    void OnTriggerEnter(Collider& other) override { _isTriggered |= Scares(other); }
    void OnTriggerExit(Collider& other) override { _isTriggered &= !Scares(other); }

private:
    static bool Scares(const Collider& collider)
    {
        if (collider.Get<BoarScarer>())
            return true;
        // Here the scarer isn't on the collider's own object but on its body's, so it counts if it
        // includes sub-colliders.
        auto* scarer = collider.body() ? collider.body()->Get<BoarScarer>() : nullptr;
        return scarer && scarer->includeSubColliders();
    }

    bool _isTriggered = false;
};
COMPONENT(BoarScaredEvent);

/// Notices what scares boars.
struct BoarScarerZone : BaseDettectionZone<BoarScarer> {
    friend struct Description<BoarScarerZone>;
};
COMPONENT(BoarScarerZone)
    .field("requiredCount", &BoarScarerZone::_requiredCount)
    .field("effects", &BoarScarerZone::_effects);

// The strings have to match the component and field names declared above.
static const MindWords words[] = {
    {"a ghost scares him", "GhostScareEvent"},
    {"the ghost is gone", "GhostScareEvent", {{"invert", true}}},
};
