/*
 * Turns completion and activity into designers' events, animations, visible objects and movement.
 * Small overloads give both kinds of provider the same shape, so one template can serve either: it
 * subscribes, reads the present state and hands it to Follow, which the derived types fill in. The
 * turning component asks its provider at each update instead of subscribing. The last two
 * components listen for completion alone, and of these the disabling one also looks at the present
 * state when it starts.
 */
#include "core/contracts/Contracts.h"
#include "core/lifetime/IOrvanelBehaviour.h"
#include "engine/animation/AnimationNames.h"
#include "engine/event/WiredEvent.h"
#include "engine/object/Describe.h"
#include "engine/run/Time.h"
#include "movement/mover/CharacterAnimation.h"
#include "movement/mover/CharacterMover.h"

// What designers connect to things that complete or are active. Code never asks for these components, so they have
// no header.

static Event<>& Changes(ICompleteStateProvider& provider)
{
    return provider.OnCompleteChanged();
}

// The provider's type picks the overload at compile time. A further kind of provider needs its own
// Changes and StateOf before StateReactor can use it.
static Event<>& Changes(IActiveStateProvider& provider)
{
    return provider.OnActiveChanged();
}

static bool StateOf(const ICompleteStateProvider& provider)
{
    return provider.isComplete();
}

static bool StateOf(const IActiveStateProvider& provider)
{
    return provider.isActive();
}

/// Does something whenever a state changes, and once when the level starts.
template <class Provider>
struct StateReactor : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // Without a provider there is nothing to follow, and Follow isn't called.
        if (!_provider)
            co_return;
        Changes(*_provider).Add(this, &StateReactor::Refresh);
        // The event tells only of later changes, so the present state has to be applied here once.
        Refresh();
    }

    void Refresh()
    {
        // The event carries no state, so it is read from the provider each time.
        if (_provider)
            Follow(StateOf(*_provider));
    }

    // Called for each announced change without a comparison with the state before, so an
    // implementation has to bear the same state twice in a row.
    virtual void Follow(bool state) = 0;

    Ref<Provider> _provider;
};

// ---- Designers' events ----

template <class Provider>
struct StateReactorEvents : StateReactor<Provider> {
    void Follow(bool state) override
    {
        // The general event comes before the specific one. Both also fire at the level's start: a
        // provider that is inactive then calls _deactivatedEvent although nothing was ever active.
        _changedEvent(state);
        state ? _activatedEvent() : _deactivatedEvent();
    }

    WiredEvent _changedEvent; // hands its calls the state
    WiredEvent _activatedEvent;
    WiredEvent _deactivatedEvent;

    // One list of fields serves both kinds of provider; the registrations below apply it to each
    // alias.
    static constexpr auto describe = [](auto& type) {
        type.needs("stateProvider", &StateReactorEvents::_provider)
            .field("changedEvent", &StateReactorEvents::_changedEvent)
            .field("activatedEvent", &StateReactorEvents::_activatedEvent)
            .field("deactivatedEvent", &StateReactorEvents::_deactivatedEvent);
    };
};

using CompleteStateReactorEvents = StateReactorEvents<ICompleteStateProvider>;
using ActiveStateReactorEvents = StateReactorEvents<IActiveStateProvider>;
COMPONENT(CompleteStateReactorEvents).with(CompleteStateReactorEvents::describe);
COMPONENT(ActiveStateReactorEvents).with(ActiveStateReactorEvents::describe);

// ---- Animations ----

template <class Provider>
struct ToggleAnimation : StateReactor<Provider> {
    void Follow(bool state) override
    {
        // The comparison lets one flag invert the result. With _stateWhenActive true the parameter
        // equals the state; with false an active provider sets it to false and an inactive one to
        // true.
        if (_anim && !_stateName.empty())
            _anim->SetState(_stateName, state == _stateWhenActive);
    }

    AnimationParameter _stateName;
    bool _stateWhenActive = true;
    Ref<CharacterAnimation> _anim;

    static constexpr auto describe = [](auto& type) {
        type.needs("trigger", &ToggleAnimation::_provider)
            .field("stateName", &ToggleAnimation::_stateName)
            .field("stateWhenActive", &ToggleAnimation::_stateWhenActive)
            .field("anim", &ToggleAnimation::_anim);
    };
};

using ToggleAnimationOnActive = ToggleAnimation<IActiveStateProvider>;
using ToggleAnimationOnComplete = ToggleAnimation<ICompleteStateProvider>;
COMPONENT(ToggleAnimationOnActive).with(ToggleAnimationOnActive::describe);
COMPONENT(ToggleAnimationOnComplete).with(ToggleAnimationOnComplete::describe);

// ---- Objects that come and go ----

template <class Provider>
struct ToggleObjects : StateReactor<Provider> {
    void Follow(bool state) override
    {
        // The loop runs over a copy, so it stays valid if switching an object leads to a change of
        // _togleObjects.
        for (const Ref<SceneObject>& each : std::vector(_togleObjects))
            if (each)
                each->SetActive(state == _activeWhen);
    }

    // The state in which the objects are there; in the opposite state they are switched off.
    bool _activeWhen = true;
    std::vector<Ref<SceneObject>> _togleObjects;
};

using ToggleObjectOnActive = ToggleObjects<IActiveStateProvider>;
COMPONENT(ToggleObjectOnActive)
    .needs("trigger", &ToggleObjectOnActive::_provider)
    .field("visibleWhenActive", &ToggleObjectOnActive::_activeWhen)
    .field("togleObjects", &ToggleObjectOnActive::_togleObjects);

/// Unless told otherwise its objects are there until something completes.
struct ToggleObjectOnComplete : ToggleObjects<ICompleteStateProvider> {
    // The flag belongs to the base, so its other default has to be set in the constructor. An
    // incomplete state then gives false == false, which shows the objects, and a complete one
    // hides them.
    ToggleObjectOnComplete() { _activeWhen = false; }

    void Follow(bool state) override
    {
        if (_togleObject)
            _togleObject->SetActive(state == _activeWhen);
        // The qualified name calls the base's version directly, which handles the list; the single
        // object and the list go by the same flag.
        ToggleObjects::Follow(state);
    }

    Ref<SceneObject> _togleObject;
};

COMPONENT(ToggleObjectOnComplete)
    .field("trigger", &ToggleObjectOnComplete::_provider)
    .field("activeOnComplete", &ToggleObjectOnComplete::_activeWhen)
    .field("togleObject", &ToggleObjectOnComplete::_togleObject)
    .field("togleObjects", &ToggleObjectOnComplete::_togleObjects);

/// One object while something is active, another while it isn't.
struct ToggleWhileActive : StateReactor<IActiveStateProvider> {
    // With both objects set they swap places: one is switched on by the same state that switches
    // the other off.
    void Follow(bool state) override
    {
        if (_acitveObject)
            _acitveObject->SetActive(state);
        if (_inacitveObject)
            _inacitveObject->SetActive(!state);
    }

    Ref<SceneObject> _acitveObject;
    Ref<SceneObject> _inacitveObject;
};

COMPONENT(ToggleWhileActive)
    .needs("stateProvider", &ToggleWhileActive::_provider)
    .needs("acitveObject", &ToggleWhileActive::_acitveObject)
    .needs("inacitveObject", &ToggleWhileActive::_inacitveObject);

// ---- Turning ----

/// Gathers speed while something is active, and runs down after it.
struct RotateWhileActive : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // Something already active at the start turns at full speed at once, with no run-up.
        if (_stateProvider->isActive())
            _currentRotationSpeed = _maxRotationSpeed;
        co_return;
    }

    void OnUpdate() override
    {
        // A provider that is missing counts as inactive, so the turning runs down instead of
        // stopping abruptly.
        float goal = _stateProvider && _stateProvider->isActive() ? _maxRotationSpeed : 0;
        // The speed changes by a limited step and doesn't pass its goal. With a maximum of 90 and
        // an acceleration of 45 it takes two seconds to reach full speed, and as long to run down.
        _currentRotationSpeed =
            Math::MoveTowards(_currentRotationSpeed, goal, _rotationAccelleration * Time::delta());
        // This also means that a negative maximum doesn't turn the object; to turn it the other
        // way, reverse the axis.
        if (_currentRotationSpeed <= 0)
            return;
        // Scaling by the frame time keeps the pace independent of the frame rate: 90 degrees a
        // second over a frame of 0.02 seconds is 1.8 degrees.
        Quaternion turn = Math::AngleAxis(_currentRotationSpeed * Time::delta(), _rotationAxis);
        // Multiplying on the right turns about the object's own axis, as already rotated.
        // Normalizing keeps rounding errors from building up over many frames and distorting the
        // rotation.
        transform().SetLocalRotation(glm::normalize(transform().localRotation() * turn));
    }

    Ref<IActiveStateProvider> _stateProvider;
    Vector3 _rotationAxis{0, 1, 0};
    float _maxRotationSpeed = 0;      // degrees a second
    float _rotationAccelleration = 1; // of that, in a second
    float _currentRotationSpeed = 0;
};

COMPONENT(RotateWhileActive)
    .needs("stateProvider", &RotateWhileActive::_stateProvider)
    .field("rotationAxis", &RotateWhileActive::_rotationAxis)
    .field("maxRotationSpeed", &RotateWhileActive::_maxRotationSpeed)
    .field("rotationAccelleration", &RotateWhileActive::_rotationAccelleration);

// ---- Once, on completion ----

/// Its object goes when something completes.
struct DisableOnCompleteReactor : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        if (!_trigger)
            co_return;
        // A trigger that is already complete is dealt with here at once, rather than by waiting
        // for an event that may not come again.
        if (_trigger->isComplete())
            object().SetActive(false);
        else
            _trigger->OnComplete().Add(this, [this] { object().SetActive(false); });
    }

    Ref<ICompletable> _trigger;
};

COMPONENT(DisableOnCompleteReactor).field("trigger", &DisableOnCompleteReactor::_trigger);

/// Sends a character somewhere when something completes; not when that was complete from the start.
struct SetMoverTargetOnComplete : Component, IOrvanelBehaviour {
    Routine ManualAwake() override
    {
        // The place is read when the trigger completes, not when the level starts, so an object
        // moved in the meantime gives its new position. Both references are checked at that moment
        // too.
        _trigger->OnComplete().Add(this, [this] {
            if (_mover && _flyToPos)
                _mover->SetTarget(_flyToPos->transform().position(), 0.1f);
        });
        co_return;
    }

    Ref<SceneObject> _flyToPos;
    Ref<ICompleteStateProvider> _trigger;
    Ref<CharacterMover> _mover;
};

COMPONENT(SetMoverTargetOnComplete)
    .needs("flyToPos", &SetMoverTargetOnComplete::_flyToPos)
    .needs("trigger", &SetMoverTargetOnComplete::_trigger)
    .needs("mover", &SetMoverTargetOnComplete::_mover);
