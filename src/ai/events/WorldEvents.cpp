/*
 * Gives a creature's mind its triggers from the world around it. Some events note a message or an
 * interaction in a flag when it happens, and isTriggered() reads it later; the others work out
 * their answer from the present state of things on each call. Those that receive state callbacks
 * use them to forget what happened before, so that an old occurrence doesn't end a new state at
 * once. The table at the end gives the phrases by which minds name these events.
 */
#include "ai/events/PointOfIntrestEvent.h"
#include "ai/minds/MindPage.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "core/messages/ParkMessages.h"
#include "core/messages/WeatherMessages.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterMoverNavmesh.h"
#include "player/PlayerCharacter.h"
#include "player/interaction/SimpleInteractableBase.h"
#include "progress/quests/TaskCompletion.h"

#include <optional>

// What creatures notice besides music.

COMPONENT(PointOfIntrestEvent)
    .field("poiDettector", &PointOfIntrestEvent::_poiDettector)
    .field("invert", &PointOfIntrestEvent::_invert);

/// It has thundered.
class LightningEvent : public Component,
                       public IAIEvent,
                       public IAIStateCallbackReceiver,
                       public IOrvanelBehaviour {
public:
    bool isTriggered() const override { return _alerted; }
    Routine ManualAwake() override
    {
        Messenger::AddListener<NLightning, &LightningEvent::OnLightning>(this);
        co_return;
    }
    // Only thunder during the state counts. Without this, a strike from long ago would still be
    // waiting as a trigger.
    void OnEnterState() override { _alerted = false; }
    void OnExitState() override { _alerted = false; }

private:
    void OnLightning() { _alerted = true; }

    bool _alerted = false;
};
COMPONENT(LightningEvent);

/// The hero is in some park. Going straight from one into another doesn't count as leaving.
class PlayerInParkEvent : public Component, public IAIEvent, public ICriticalAwake {
public:
    bool isTriggered() const override
    {
        // The frame of an exit still counts as inside. If he leaves one park in frame 100 and the
        // entry to the next follows in that frame, nobody sees a gap; from frame 101 on only
        // _isWithinPark decides.
        bool isWithinPark = _isWithinPark || _leftInFrame == Time::frame();
        return isWithinPark != _invert;
    }
    void CriticalAwake() override
    {
        // The flag changes nowhere but in these two handlers, so an entry that went unheard would
        // leave the event taking him for outside until he next came in.
        Messenger::AddPersistentListener<NParkPlayerEnter, &PlayerInParkEvent::OnEnter>(this);
        Messenger::AddPersistentListener<NParkPlayerExit, &PlayerInParkEvent::OnExit>(this);
    }

private:
    friend struct Description<PlayerInParkEvent>;

    void OnEnter() { _isWithinPark = true; }
    void OnExit()
    {
        _isWithinPark = false;
        _leftInFrame = Time::frame();
    }

    bool _invert = false;
    bool _isWithinPark = false;
    int64_t _leftInFrame = -1;
};
COMPONENT(PlayerInParkEvent).field("invert", &PlayerInParkEvent::_invert);

/// The hero is so near, and not hidden.
class PlayerInRangeEvent : public Component, public IAIEvent {
public:
    bool isTriggered() const override
    {
        // The distance includes height and is taken from the event's own place. Exactly at the
        // radius counts as near, so the default of 0 asks for the very same spot.
        for (PlayerCharacter* each : PlayerCharacter::GetAll())
            if (glm::distance(each->mover()->position(), transform().position()) <= _catchRadius)
                return !each->isHidden();
        return false;
    }

private:
    friend struct Description<PlayerInRangeEvent>;
    float _catchRadius = 0;
};
COMPONENT(PlayerInRangeEvent).field("catchRadius", &PlayerInRangeEvent::_catchRadius);

/// So long after the state began.
class StateTimerEvent : public Component, public IAIEvent, public IAIStateCallbackReceiver {
public:
    // Outside the state _since is empty and this is false. A state entered at second 50 with the
    // default of 10 triggers from second 60 on, and stays triggered until it is left.
    bool isTriggered() const override { return _since && Time::now() - *_since >= _triggerTime; }
    void OnEnterState() override { _since = Time::now(); }
    void OnExitState() override { _since.reset(); }

private:
    friend struct Description<StateTimerEvent>;

    float _triggerTime = 10; // seconds
    std::optional<double> _since;
};
COMPONENT(StateTimerEvent).field("triggerTime", &StateTimerEvent::_triggerTime);

/// Enough of what a zone notices is there.
class ZoneEvent : public Component, public IAIEvent {
public:
    // Without a zone it is never triggered.
    bool isTriggered() const override { return _zone && _zone->count() >= _minCount; }

private:
    friend struct Description<ZoneEvent>;

    Ref<IDetectionRadius> _zone;
    int _minCount = 1;
};
COMPONENT(ZoneEvent).field("zone", &ZoneEvent::_zone).field("minCount", &ZoneEvent::_minCount);

/// All of these tasks are done.
class QuestCompleteEvent : public Component, public IAIEvent {
public:
    bool isTriggered() const override
    {
        // An empty list counts as done, as std::all_of is true for an empty range.
        return std::all_of(_questTaskReferences.begin(), _questTaskReferences.end(), IsDone);
    }

private:
    friend struct Description<QuestCompleteEvent>;
    std::vector<QuestAndTaskReference> _questTaskReferences;
};
COMPONENT(QuestCompleteEvent).field("questTaskReferences", &QuestCompleteEvent::_questTaskReferences);

/// The hero has used, or talked to, the creature while that waited for it. The place to reach for is the event's own.
class InteractEvent : public SimpleInteractableBase,
                      public IAIEvent,
                      public IAIStateCallbackReceiver,
                      public ITargetProvider {
public:
    bool isTriggered() const override { return _isTriggered; }
    /// Who it was.
    Transform& target() const override { return _target ? _target->transform() : transform(); }

    float additionalInteractDistance() const override { return 1.5f; } // as far as he is noticed
    // The creature can be addressed only between OnEnterState() and OnExitState(), on top of what
    // the base demands.
    bool CanInteract(IInteractor& interactor) override
    {
        return _isActive && SimpleInteractableBase::CanInteract(interactor);
    }
    void OnInteract(IInteractor& interactor) override
    {
        _isTriggered = true;
        _target = &interactor.sceneObject();
    }

    void OnEnterState() override { Listen(true); }
    void OnExitState() override { Listen(false); }
    void OnCreate() override
    {
        // A collider that the object already has is left as it is. Otherwise it gets a trigger,
        // which notices the hero without standing in his way; its radius matches
        // additionalInteractDistance(), and the two should change together.
        if (Get<Collider>())
            return;
        auto& reach = object().Add<SphereCollider>();
        reach.SetTrigger(true);
        reach.SetRadius(1.5f);
    }

private:
    // Clears the flag both ways, so one talk can't trigger a later state. _target is kept, so the
    // state that follows can still ask who it was.
    void Listen(bool isActive)
    {
        _isActive = isActive;
        _isTriggered = false;
    }

    bool _isActive = false;
    bool _isTriggered = false;
    Ref<SceneObject> _target;
};
COMPONENT(InteractEvent).base<SimpleInteractableBase>();

// A name in braces, such as catchRadius, is that of a described field of the component, so
// renaming the field means changing the phrase too. Coming into a park and leaving it are one
// component, told apart by invert.
static const MindWords words[] = {
    {"something is interesting", "PointOfIntrestEvent"},
    {"nothing is interesting", "PointOfIntrestEvent", {{"invert", true}}},
    {"it thunders", "LightningEvent"},
    {"the hero comes into a park", "PlayerInParkEvent"},
    {"the hero leaves the park", "PlayerInParkEvent", {{"invert", true}}},
    {"the hero is within {catchRadius#}", "PlayerInRangeEvent"},
    {"{triggerTime#} seconds have passed", "StateTimerEvent"},
    {"the hero talks to him", "InteractEvent"},
};
