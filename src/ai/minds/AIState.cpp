#include "ai/minds/AIState.h"

#include "ai/minds/AIController.h"
#include "engine/object/Describe.h"

#include <algorithm>

RECORD(Transition).needs("event", &Transition::_event).needs("nextState", &Transition::_nextStateChooser);

COMPONENT(TransitionCollection).field("transitions", &TransitionCollection::_transitions);

COMPONENT(AIState)
    .field("behaviour", &AIState::_behaviour)
    .field("allowTransitionToSelf", &AIState::_allowTransitionToSelf)
    .field("transitions", &AIState::_transitions)
    .field("sharedTransitions", &AIState::_sharedTransitions)
    .field("nextState", &AIState::_nextStateChooser);

COMPONENT(AIStateChooser)
    .field("states", &AIStateChooser::_states)
    .field("stateChoosers", &AIStateChooser::_stateChoosers);

// ---- Transitions ----

AIState* Transition::nextState() const
{
    return _nextStateChooser ? _nextStateChooser->state() : nullptr;
}

bool Transition::triggered() const
{
    AIState* next = nextState();
    return next && next->isActiveAndEnabled() && _event && _event->isTriggered();
}

bool AIState::Leads(const Transition& transition) const
{
    return transition.triggered() && (_allowTransitionToSelf || transition.nextState() != this);
}

AIState::Next AIState::CheckForTransition() const
{
    for (const Transition& transition : _transitions)
        if (Leads(transition))
            return {transition.nextState(), transition.event()};
    for (const Ref<TransitionCollection>& shared : _sharedTransitions)
        if (shared)
            for (const Transition& transition : shared->transitions())
                if (Leads(transition))
                    return {transition.nextState(), transition.event()};
    bool isComplete = !_behaviour || _behaviour->isComplete();
    return {isComplete && _nextStateChooser ? _nextStateChooser->state() : nullptr};
}

// ---- The state ----

void AIState::InitializeBehaviour(AIController& controller)
{
    _controller = &controller;
    _additionalStateCallbackReceivers.clear();
    for (IAIStateCallbackReceiver* receiver : object().GetAll<IAIStateCallbackReceiver>())
        _additionalStateCallbackReceivers.push_back(receiver);
    if (_behaviour)
        _behaviour->Initialize(controller);
}

void AIState::UpdateBehaviour()
{
    if (_behaviour)
        _behaviour->UpdateBehaviour(*_controller);
}

template <class Act>
void AIState::ForEachReceiver(Act act)
{
    auto tell = [&](const std::vector<Transition>& transitions) {
        for (const Transition& transition : transitions)
            if (auto* receiver = dynamic_cast<IAIStateCallbackReceiver*>(transition.event()))
                act(*receiver);
    };
    tell(_transitions);
    for (const Ref<TransitionCollection>& shared : _sharedTransitions)
        if (shared)
            tell(shared->transitions());
    for (const Ref<IAIStateCallbackReceiver>& receiver : _additionalStateCallbackReceivers)
        if (receiver)
            act(*receiver);
}

void AIState::OnEnterState(IAIBehaviour* lastStateBehaviour, IAIEvent* triggeredEvent)
{
    ForEachReceiver([](IAIStateCallbackReceiver& receiver) { receiver.OnEnterState(); });
    if (_behaviour)
        _behaviour->OnEnterState(*_controller, lastStateBehaviour, triggeredEvent);
}

void AIState::OnExitState()
{
    ForEachReceiver([](IAIStateCallbackReceiver& receiver) { receiver.OnExitState(); });
    if (_behaviour)
        _behaviour->OnExitState(*_controller);
}

// ---- Choosing ----

bool AIState::activeRelativeToController() const
{
    if (!enabled())
        return false;
    const SceneObject* top = _controller ? &_controller->object() : nullptr;
    if (!top || !object().IsBelow(*top))
        return object().activeSelf();
    for (const SceneObject* each = &object(); each != top; each = each->parent())
        if (!each->activeSelf())
            return false;
    return true;
}

AIState* AIStateChooser::state()
{
    for (const Ref<AIState>& state : _states)
        if (state && state->activeRelativeToController())
            return state;
    for (const Ref<IAIStateChooser>& chooser : _stateChoosers)
        if (AIState* state = chooser ? chooser->state() : nullptr;
            state && state->activeRelativeToController())
            return state;
    return nullptr;
}

// ---- Where it can lead ----

static bool IsOrLeadsTo(const IAIStateChooser* next, const IAIStateChooser& asked, bool recurse)
{
    IAIEvent* event = nullptr; // there are none within a choice
    return next &&
           (next == &asked || (recurse && next->HasTransitionToStateChooser(asked, event, false, true)));
}

bool Transition::HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                             bool recurse) const
{
    bool leads = IsOrLeadsTo(_nextStateChooser, asked, recurse);
    event = leads ? _event.get() : nullptr;
    return leads;
}

static bool HaveTransitionTo(const std::vector<Transition>& transitions, const IAIStateChooser& asked,
                             IAIEvent*& event, bool recurse)
{
    return std::any_of(transitions.begin(), transitions.end(), [&](const Transition& each) {
        return each.HasTransitionToStateChooser(asked, event, recurse);
    });
}

bool TransitionCollection::HasTransitionToState(const AIState& state, IAIEvent*& event) const
{
    auto found = std::find_if(_transitions.begin(), _transitions.end(),
                              [&](const Transition& each) { return each.nextState() == &state; });
    event = found == _transitions.end() ? nullptr : found->event();
    return found != _transitions.end();
}

bool TransitionCollection::HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                                       bool recurse) const
{
    event = nullptr;
    return HaveTransitionTo(_transitions, asked, event, recurse);
}

bool AIState::HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                          bool includeStateTransitions, bool recurse) const
{
    event = nullptr;
    if (!includeStateTransitions)
        return false;
    return HaveTransitionTo(_transitions, asked, event, recurse) ||
           std::any_of(_sharedTransitions.begin(), _sharedTransitions.end(),
                       [&](const Ref<TransitionCollection>& each) {
                           return each && each->HasTransitionToStateChooser(asked, event, recurse);
                       }) ||
           IsOrLeadsTo(_nextStateChooser, asked, recurse);
}

bool AIStateChooser::HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event, bool,
                                                 bool recurse) const
{
    event = nullptr;
    return std::any_of(_states.begin(), _states.end(),
                       [&](const Ref<AIState>& each) { return each.get() == &asked; }) ||
           std::any_of(_stateChoosers.begin(), _stateChoosers.end(),
                       [&](const Ref<IAIStateChooser>& each) { return IsOrLeadsTo(each, asked, recurse); });
}
