#pragma once

#include "engine/object/Component.h"

class Agent;
class Animator;
class FieldReader;
class ItemId;
struct NAnimationEvent;

/// Notes of inspiration that the hero has earned: they dance, one after another, and fly into the bar at the edge of
/// the screen. With the last of them all are his.
class InspirationPickup : public Component {
public:
    void OnStart() override;
    void OnDestroy() override;

private:
    friend struct Description<InspirationPickup>;

    void Check(FieldReader& reader) const;
    Routine Dance();
    void OnAnimationEvent(NAnimationEvent& message);
    void FlyToBar(SceneObject& note);
    void OnNoteArrived();

    Ref<ItemId> _inspirationItem;
    int _inspirationCount = 1;
    Ref<Agent> _agent;                     // completed at the end
    std::vector<Ref<Animator>> _animators; // one for each note; the clips end with the mark "DANCE_COMPLETE"
    int _doneDances = 0;
};
