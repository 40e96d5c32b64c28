/*
 * Carries the flag that a bird's visit sets on a guard, and lets his mind react to it.
 * SetDistracted writes the flag, and the event reads it each time it is asked, once for its
 * beginning and once, inverted, for its end.
 */
#include "characters/guards/ParkGuardBirdTarget.h"

#include "ai/minds/MindPage.h"
#include "ai/minds/OwnPart.h"
#include "engine/object/Describe.h"
#include "engine/object/SceneObject.h"

COMPONENT(ParkGuardBirdTarget)
    .field("birdTarget", &ParkGuardBirdTarget::_birdTarget)
    .field("distractTime", &ParkGuardBirdTarget::_distractTime);

/// A bird harasses him, or has let go of him.
class BirdDistractingEvent : public Component, public IAIEvent {
public:
    bool isTriggered() const override
    {
        const ParkGuardBirdTarget* own = OwnPart(*this, _birdTarget);
        // Plain, it fires while distracted is true; with invert set, while it is false. Without a
        // bird target neither form fires, so a missing part doesn't count as a bird that has left.
        return own && own->distracted() != _invert;
    }

private:
    friend struct Description<BirdDistractingEvent>;

    mutable Ref<ParkGuardBirdTarget> _birdTarget; // the guard's own unless set
    bool _invert = false;
};
COMPONENT(BirdDistractingEvent)
    .field("birdTarget", &BirdDistractingEvent::_birdTarget)
    .field("invert", &BirdDistractingEvent::_invert);

static const MindWords words[] = {
    {"a bird harasses him", "BirdDistractingEvent"},
    {"the bird leaves him", "BirdDistractingEvent", {{"invert", true}}},
};
