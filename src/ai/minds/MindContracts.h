#pragma once

#include "core/contracts/IAIEvent.h"

class AIController;
class AIState;

// What a mind is made of. All of these are components, but for facts, which are events, too.

/// What a creature does while it is in a state.
class IAIBehaviour {
public:
    virtual ~IAIBehaviour() = default;

    /// Its state then leads on, unless an event does so first.
    virtual bool isComplete() const = 0;
    /// Once for every state of the mind, entered or not.
    virtual void Initialize(AIController&) {}
    virtual void UpdateBehaviour(AIController& controller) = 0;
    /// What was done before, and the event that led here; both may be none.
    virtual void OnEnterState(AIController& controller, IAIBehaviour* lastStateBehaviour,
                              IAIEvent* triggeredEvent) = 0;
    virtual void OnExitState(AIController& controller) = 0;
};

/// Hears of the states it stands with: events that begin anew with each, and what a state does besides.
class IAIStateCallbackReceiver {
public:
    virtual ~IAIStateCallbackReceiver() = default;
    virtual void OnEnterState() = 0;
    virtual void OnExitState() = 0;
};

/// Where a transition leads: a state, or a choice among several.
class IAIStateChooser {
public:
    virtual ~IAIStateChooser() = default;
    virtual AIState* state() = 0; // may be none
    /// Whether it can lead there, and by which event; none when that takes no event. With `recurse` also by way of
    /// other choices.
    virtual bool HasTransitionToStateChooser(const IAIStateChooser& asked, IAIEvent*& event,
                                             bool includeStateTransitions, bool recurse) const = 0;
};
